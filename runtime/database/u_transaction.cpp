/*
 * Runs SQL over one connection and turns database errors into SQLCode and the fields beside it.
 * Execute goes through forWriting, which begins a transaction on demand; Open goes through
 * forReading and copies the whole result into a Cursor. report ends a transaction that has nothing
 * to keep, while Commit and Rollback share end. When the outcome of a commit is lost, `undecided`
 * is set, and decide must settle it before forReading or forWriting hands out the connection
 * again.
 */
#include "runtime/database/u_transaction.h"

u_transaction sqlca;
std::function<bool(const QString&)> waitForServer;
std::function<void(const QString&)> tellNews;

u_transaction::~u_transaction() { Disconnect(); }

bool u_transaction::Connect(const QString& source) {
    Disconnect();
    try {
        connection = Connection::open(source);
    } catch (const DatabaseError& error) {
        report(-1, &error);
        return false;
    }
    connection->starting = [this](const QString& sql, bool writes) {
        if (log)
            log->append(sql);
        if (!writes || !beforeWrite)
            return;
        try {
            beforeWrite(sql);
        } catch (const DatabaseError&) {
            throw;
        } catch (const std::exception& error) {
            // Other exceptions from the hook become a DatabaseError, the only kind that Execute
            // and Open catch.
            throw DatabaseError(QString::fromUtf8(error.what()));
        }
    };
    report(0);
    return true;
}

void u_transaction::Disconnect() {
    if (writing)
        Rollback();
    connection.reset();
}

std::unique_ptr<Statement> u_transaction::prepare(Connection& connection, const QString& sql, const Values& arguments) {
    auto statement = connection.prepare(sql);
    try {
        for (size_t i = 0; i < arguments.size(); ++i)
            statement->bind(static_cast<int>(i) + 1, arguments[i]);
    } catch (const DatabaseError&) {
        // Passes unchanged, with its duplicate and undecided flags.
        throw;
    } catch (const Fault& fault) { // an amount too large
        throw DatabaseError(fault.text(), fault.code);
    }
    return statement;
}

bool u_transaction::Execute(const QString& sql, const Values& arguments) {
    try {
        const auto statement = prepare(forWriting(), sql, arguments);
        while (statement->step()) {
        }
        const bool inserts = sql.trimmed().startsWith("insert", Qt::CaseInsensitive);
        // An insert counts as done whatever rowsHit says. An update that hits no row gives 100,
        // and if it was the one that began the transaction, report rolls that back.
        report(inserts || statement->rowsHit() > 0 ? 0 : 100);
    } catch (const DatabaseError& error) {
        report(-1, &error);
    }
    return SQLCode == 0;
}

u_transaction::Cursor u_transaction::Open(const QString& sql, const Values& arguments) {
    Cursor cursor;
    cursor.owner = this;
    try {
        const auto statement = prepare(forReading(), sql, arguments);
        while (statement->step()) {
            std::vector<Any> row;
            for (int column = 0; column < statement->columnCount(); ++column)
                row.push_back(statement->value(column));
            cursor.rows.push_back(std::move(row));
        }
        note(0);
    } catch (const DatabaseError& error) {
        note(-1, &error);
    }
    return cursor;
}

void u_transaction::requireRead(const QString& what) const {
    if (SQLCode < 0)
        throw Fault("读取" + what + "失败：" + SQLErrText);
}

bool u_transaction::Cursor::next(size_t columns) {
    if (position == rows.size()) {
        // The -1 of a failed Open stays, so that requireRead can tell a failure from the end of
        // the rows.
        if (owner->SQLCode == 0)
            owner->SQLCode = 100;
        return false;
    }
    if (columns > rows[position].size())
        throw Fault(QString("the select delivers %1 columns, not %2").arg(rows[position].size()).arg(columns));
    ++position;
    owner->note(0);
    return true;
}

const Any& u_transaction::Cursor::item(int column) const { return rows[position - 1][column]; }

bool u_transaction::Commit() {
    if (end(&Connection::commit) || !undecided)
        return SQLCode == 0;
    const DatabaseError unknown(SQLErrText, SQLDBCode);
    // Without waitForServer, or once it answers false, decide gets one last try; if that fails
    // too, the loop ends with the commit still undecided.
    for (bool waits = true; undecided;) {
        try {
            decide();
        } catch (const DatabaseError&) {
            if (!waits)
                break;
            waits = waitForServer && waitForServer(unknown.text());
        }
    }
    const DatabaseError lost("与数据库的连接中断，这次的内容没有保存。请重新保存。");
    note(wasStored ? 0 : -1, wasStored ? nullptr : undecided ? &unknown : &lost);
    return wasStored;
}

void u_transaction::decide() {
    wasStored = connection->wasCommitted();
    undecided = false;
    // The list is emptied and `undecided` cleared before the calls, so that a call may use the
    // database or add entries without starting this decision again. If the commit was lost, the
    // entries are dropped without being run.
    for (const auto& follow : std::exchange(whenStored, {}))
        if (wasStored)
            follow();
}

bool u_transaction::Rollback() { return end(&Connection::rollback); }

bool u_transaction::end(void (Connection::*ending)()) {
    try {
        if (writing && ending == &Connection::commit && beforeWrite)
            beforeWrite("commit");
        if (writing)
            (connection.get()->*ending)();
        writing = needed = false;
        SQLCode = 0;
    } catch (const DatabaseError& error) {
        note(-1, &error);
        undecided = error.undecided;
        wasStored = false;
        // After an ordinary failure the transaction still counts as open and Rollback can end it;
        // after an undecided commit there is none left to end.
        writing = writing && !undecided;
    }
    return SQLCode == 0;
}

DateTime u_transaction::ServerNow() {
    DateTime now = Null;
    Select("select getdate() from sysobjects", {}, now);
    return now;
}

Connection& u_transaction::forReading() {
    if (!connection)
        throw DatabaseError("没有连接数据库。");
    if (undecided) {
        decide();
        if (wasStored && tellNews)
            tellNews("现已查明：连接中断前的那次保存是成功的。");
    }
    return *connection;
}

Connection& u_transaction::forWriting() {
    Connection& open = forReading();
    if (!writing)
        open.begin();
    // Set only after begin has succeeded, or a failed begin would leave a transaction to roll back
    // that never started.
    writing = true;
    return open;
}

void u_transaction::Begin() {
    forWriting();
    needed = true;
}

void u_transaction::report(int code, const DatabaseError* error) {
    if (code == 0)
        needed = writing;
    else if (writing && !needed)
        Rollback(); // nothing is pending: other programs may write
    // Must follow the Rollback, which sets SQLCode itself and would hide the outcome of the
    // statement.
    note(code, error);
}

void u_transaction::note(int code, const DatabaseError* error) {
    SQLCode = code;
    SQLDBCode = error ? error->code : 0;
    SQLErrText = error ? error->text() : QString();
    duplicate = error && error->duplicate;
}
