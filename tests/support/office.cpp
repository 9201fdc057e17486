/*
 * Builds the surroundings of a test and takes them down again: clocks, database, optional server
 * and the globals of the login. The helpers for SQL work on sqlca and report errors as test
 * failures instead of throwing. Those for payments send keys to the dialog, as a user would.
 */
#include "tests/support/office.h"

#include "common/globals.h"
#include "runtime/database/installation.h"
#include "runtime/testing/saboteur.h"
#include "runtime/values/clock.h"

static void startServer(std::unique_ptr<TestServer>& server) {
    static std::atomic<bool> strikes;
    server = std::make_unique<TestServer>();
    server->mishap = [](const QString&) {
        // The exchange takes the flag back in one step, so one strike hits a single statement even
        // when several server threads ask at once.
        return strikes.exchange(false) ? TestServer::deadlock() : TestServer::Mishap();
    };
    Saboteur::strike = [] { strikes = true; }; // at the statement that follows
}

void Office::open() {
    Clock::setWorkstation(QDateTime({2017, 1, 6}, {10, 0}));
    Clock::setServer(QDateTime({2017, 1, 6}, {10, 1}));
    // Ends any earlier connection before its server is replaced, since open may run again within a
    // test.
    sqlca.Disconnect();
    if (onServer)
        startServer(server);
    ASSERT_TRUE(sqlca.Connect(server ? server->source() : "memory:")) << sqlca.SQLErrText.toStdString();
    Installation::prepare(sqlca, ":/database");

    // Globals outlive a test, so they are set anew each time.
    gs_operid = "01";
    gs_opername = "王芳";
    g_ry_code = "wf";
    gs_organ = "总部";
    g_dqrq = Date(2017, 1, 6);
    pjjj_right = true;
    use_pycode = 1;
    gi_rowcount = 0;
    gs_zgs = gs_gs = gs_sh = gs_my = "";
    is_报表标题 = "远行汽车维修";
}

void Office::close() {
    // Disconnects while the server still exists to hear it.
    sqlca.Disconnect();
    server.reset();
    Saboteur::strike = {};
    Clock::setWorkstation({});
    Clock::setServer({});
}

Any Office::value(const QString& sql, const std::vector<Any>& arguments) {
    Any found;
    sqlca.Select(sql, arguments, found);
    if (sqlca.SQLCode < 0)
        ADD_FAILURE() << sqlca.SQLErrText.toStdString() << ": " << sql.toStdString();
    return found;
}

void Office::execute(const QString& sql, const std::vector<Any>& arguments) {
    sqlca.Execute(sql, arguments);
    // After a failed statement no commit is tried.
    if (sqlca.SQLCode < 0 || !sqlca.Commit())
        ADD_FAILURE() << sqlca.SQLErrText.toStdString() << ": " << sql.toStdString();
}

int Office::count(const QString& from, const std::vector<Any>& arguments) {
    return int(value("select count(*) from " + from, arguments).toLong().toInt());
}

std::string Office::row(const QString& table, const QString& columns, const QString& where) {
    const QString from = table + " where " + where;
    EXPECT_EQ(count(from), 1) << from.toStdString();
    QStringList found;
    // Each column gets its own query, and the names are split at blanks, so an expression with a
    // blank in it can't be passed.
    for (const QString& column : columns.split(' '))
        found << value("select " + column + " from " + from).toString().text();
    return found.join(' ').toStdString();
}

void Office::typePayment(Window& dialog, const char* amount) {
    Desk::type(dialog, amount);
    Desk::press(dialog, Qt::Key_Return);
    chooseCash(dialog);
}

void Office::chooseCash(Window& dialog) {
    for (const int key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Down}) // open, 支票, 现金
        Desk::press(dialog, key);
    // Return moves on from field to field until a button has the focus, which isn't pressed here.
    // The limit of four keeps a dialog without a button from looping forever.
    for (int field = 0; field < 4 && !qobject_cast<QPushButton*>(dialog.focusWidget()); ++field)
        Desk::press(dialog, Qt::Key_Return);
}
