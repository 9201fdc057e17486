/*
 * Makes GoogleTest show Qt strings as quoted text and gives tests a desk that is started before
 * and finished after each.
 */
#pragma once

#include "runtime/testing/desk.h"

#include <gtest/gtest.h>

#include <ostream>

// GoogleTest finds PrintTo through the namespace of its argument, hence that of Qt.
QT_BEGIN_NAMESPACE
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }
QT_END_NAMESPACE

// A desk without a database.
class TestDesk : public testing::Test {
protected:
    void SetUp() override { Desk::start(); }
    void TearDown() override { Desk::finish(); }
};
