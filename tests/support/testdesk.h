#pragma once

#include "runtime/testing/desk.h"

#include <gtest/gtest.h>

// A desk without a database.
class TestDesk : public testing::Test {
protected:
    void SetUp() override { Desk::start(); }
    void TearDown() override { Desk::finish(); }
};
