/*
 * Runs the window tests in one Qt application, prepared for offscreen work before it is
 * constructed, with failures of the desk reported as test failures.
 */
#include "runtime/look/look.h"
#include "runtime/testing/desk.h"
#include "runtime/testing/offscreen.h"
#include "runtime/window/application.h"

#include <gtest/gtest.h>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    Offscreen::prepare();
    Application application(argc, argv);
    // Tests close their last window and go on.
    application.setQuitOnLastWindowClosed(false);
    Look::apply(application);
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });
    return RUN_ALL_TESTS();
}
