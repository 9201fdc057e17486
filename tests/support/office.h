#pragma once

#include "tests/support/testdesk.h"

#include "runtime/database/u_transaction.h"
#include "tests/server/testserver.h"

// A working place on Friday, 2017-01-06: a fresh database with the rows every business starts with, somebody
// logged in, and clocks that stand still. The server is a minute ahead of the workstation.
class Office : public TestDesk {
public:
    static void open(); // afresh, also in the middle of a test
    static void close();

    // The first column of the first row, null when there is none; a wrong statement is a failure.
    static Any value(const QString& sql, const std::vector<Any>& arguments = {});
    static void execute(const QString& sql, const std::vector<Any>& arguments = {}); // and commits
    static int count(const QString& from, const std::vector<Any>& arguments = {});   // rows: "qx_user where tybz = 1"
    // These columns of the only row, with blanks between them; several rows or none are a failure.
    static std::string row(const QString& table, const QString& columns, const QString& where = "1 = 1");

    // Into a payment dialog, by keyboard alone: the amount, "现金" in the list, and on to the button.
    static void typePayment(Window& dialog, const char* amount);
    static void chooseCash(Window& dialog);

    // The business stands on a server, which ends transactions by deadlocks where failures are wanted.
    static inline bool onServer = qEnvironmentVariableIsSet("OFFICE_ON_SERVER");
    static inline std::unique_ptr<TestServer> server;

protected:
    void SetUp() override {
        TestDesk::SetUp();
        open();
    }
    void TearDown() override {
        TestDesk::TearDown();
        close();
    }
};
