/*
 * Speaks to SQL Server through ODBC. OdbcSession owns the driver's connection, turns the driver's
 * errors into DatabaseError and remembers how the transaction stands; OdbcConnection and its
 * statements share it. A statement is translated when it is prepared, takes its values as text in
 * bind(), goes to the server at the first step() and then hands out rows that were read one ahead.
 * When the line breaks, check() drops the connection and the next handle opens a new one; outside
 * a transaction a statement is then tried once more, inside one the transaction counts as lost
 * until rollback().
 */
#include "runtime/database/odbcconnection.h"

#include "runtime/database/translation.h"

#include <QRandomGenerator>
#include <QRegularExpression>
#include <QStringEncoder>
#include <clocale>
#include <langinfo.h>
#include <sql.h>
#include <sqlext.h>

namespace {

// A server's own settings could hide counts, end transactions at small errors or refuse tables with filtered indexes.
const QString opening = "set lock_timeout 5000; "
                        "set nocount off; set xact_abort off; set implicit_transactions off; "
                        "set quoted_identifier, ansi_nulls, ansi_padding, ansi_warnings, arithabort, "
                        "concat_null_yields_null on; set numeric_roundabort off";
// Waits until no other program writes, as the embedded database does: what a posting has read holds.
const QString turn = "if object_id('schema_version') is not null update schema_version set version = version";

// Seconds. A line may break without a sign, and the system notices only after 15 minutes. The driver takes twice as
// long, for it also waits for an answer to its asking the server to stop.
constexpr SQLULEN usualPatience = 60;

SQLWCHAR* wide(const QString& text) { return const_cast<SQLWCHAR*>(reinterpret_cast<const SQLWCHAR*>(text.utf16())); }

QString valueOf(const QString& connectionString, const QString& key) {
    // A value in braces may hold semicolons: {a;b} gives a;b. The key must be followed by its
    // equals sign, so User doesn't find User ID.
    const QRegularExpression pattern("(?:^|;)\\s*" + key + "\\s*=\\s*(\\{[^}]*\\}|[^;]*)",
                                     QRegularExpression::CaseInsensitiveOption);
    QString value = pattern.match(connectionString).captured(1).trimmed();
    if (value.startsWith('{'))
        value = value.mid(1, value.size() - 2);
    return value;
}

// The columns that an error names, as the embedded database writes them: "table.column, table.column".
QString columnsIn(const QString& message) {
    static const QRegularExpression quoted("['\"“]([^'\"“”]+)['\"”]");
    QStringList names;
    for (auto found = quoted.globalMatch(message); found.hasNext();)
        names += found.next().captured(1).section('.', -1);
    for (const QString& name : names) {
        const Schema::Table* table = Schema::current().table(name);
        if (!table)
            continue;
        // The narrowest name wins: a column that the message quotes, else the columns of a quoted
        // index, else the table's key. For a table t with the key a, b and no other name quoted,
        // the result is "t.a, t.b".
        QStringList columns = table->key;
        for (const auto& index : table->indexes)
            if (names.contains(table->nameOf(index), Qt::CaseInsensitive))
                columns = index.columns;
        for (const auto& column : table->columns)
            if (names.contains(column.name, Qt::CaseInsensitive))
                columns = QStringList(column.name);
        return columns.replaceInStrings(QRegularExpression("^"), table->name + '.').join(", ");
    }
    return {};
}

QString explain(int number, const QString& text, const QString& columns) {
    switch (number) {
    case 2601:
    case 2627:
        return "已有相同的记录：" + columns;
    case 515:
        return "不能为空：" + columns;
    case 2628:
    case 8152:
        return columns.isEmpty() ? "内容太长，请缩短后再保存。" : "内容太长，请缩短后再保存：" + columns;
    case 1205:
        return "与其他用户的操作冲突，请再试一次。";
    case 1222:
        return "数据库正被其他程序占用，请稍后再试。";
    default:
        return text;
    }
}

// Drivers take the encoding of texts from the process, which may have been started without one for Chinese.
void speakUtf8() {
    if (qstrcmp(nl_langinfo(CODESET), "UTF-8") != 0)
        setlocale(LC_CTYPE, "C.UTF-8");
}

} // namespace

struct OdbcSession {
    explicit OdbcSession(const QString& source) : source(source) {
        for (const char* key : {"UID", "PWD", "User", "Password", "User ID"})
            if (const QString secret = valueOf(source, key); !secret.isEmpty())
                secrets += secret;
        speakUtf8();
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
        SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
    }
    ~OdbcSession() {
        disconnect();
        SQLFreeHandle(SQL_HANDLE_ENV, environment);
    }

    bool isOpen() const { return connection != nullptr; }
    void connect();
    void disconnect() {
        if (!isOpen())
            return;
        SQLDisconnect(connection);
        SQLFreeHandle(SQL_HANDLE_DBC, connection);
        connection = nullptr;
        // The statement handles went with the connection; the count tells each OdbcHandle made
        // before that its own is gone and must be neither used nor freed.
        ++dropped;
    }

    void check(SQLRETURN code, SQLSMALLINT kind, SQLHANDLE handle);

    // A connection that drops while nothing is pending is made anew, and nobody notices.
    void onOpenConnection(const std::function<void()>& request) {
        const bool wasOpen = isOpen();
        try {
            request();
        } catch (const DatabaseError&) {
            // Repeats only if the connection was open before, is gone now and no transaction was
            // under way. A connection that had to be opened for this request has had its try, an
            // error on a living one would come again, and in a transaction the earlier writes are
            // lost.
            if (!wasOpen || isOpen() || transaction != None)
                throw;
            request();
        }
    }

    void run(const QString& sql); // each of its statements, none left out
    qint64 number(const QString& sql);

    // Some errors make a server give up the whole transaction by itself. What follows must not be written
    // without what came before.
    void noteFailure() {
        // After a deadlock, for example, the server has rolled back and @@trancount is 0. Then
        // Pending becomes Lost, and the next writing statement or commit() is refused by
        // checkTransaction() instead of being stored on its own.
        if (transaction == Pending && isOpen() && number("select @@trancount") == 0)
            transaction = Lost;
    }
    void checkTransaction() const {
        if (transaction == Lost)
            throw DatabaseError("数据库已撤销这次操作，请重新保存。");
    }

    const QString source;
    QStringList secrets;
    SQLHENV environment = nullptr;
    SQLHDBC connection = nullptr;
    SQLULEN patience = usualPatience;                // 0: no limit
    int dropped = 0;                                 // connections so far; their statements went with them
    enum { None, Pending, Lost } transaction = None; // Lost: ended, though nobody here ended it
    qint64 latestCommit = 0;                         // its row in last_commit
};

namespace {

// A statement of the driver; opens the connection when there is none.
class OdbcHandle {
public:
    explicit OdbcHandle(OdbcSession& session) : session(session) {
        if (!session.isOpen())
            session.connect();
        madeAfter = session.dropped;
        session.check(SQLAllocHandle(SQL_HANDLE_STMT, session.connection, &handle), SQL_HANDLE_DBC, session.connection);
        // Counts for this handle alone: a change by limitWaiting() reaches only handles made
        // later.
        SQLSetStmtAttr(handle, SQL_ATTR_QUERY_TIMEOUT, reinterpret_cast<SQLPOINTER>(session.patience), 0);
    }
    ~OdbcHandle() {
        if (isUsable())
            SQLFreeHandle(SQL_HANDLE_STMT, handle);
    }
    OdbcHandle(const OdbcHandle&) = delete;

    bool isUsable() const { return madeAfter == session.dropped; }
    SQLRETURN check(SQLRETURN code) const {
        session.check(code, SQL_HANDLE_STMT, handle);
        return code;
    }
    // The connection is free for others at the end of the answer, and an error may stand there.
    void finish() const {
        // Errors of later statements in a batch show only when their results are reached: with
        // three updates of which the second fails, SQLExecDirectW can succeed and the failure
        // comes from here.
        while (check(SQLMoreResults(handle)) != SQL_NO_DATA)
            ;
    }
    operator SQLHSTMT() const { return handle; }

private:
    OdbcSession& session;
    SQLHSTMT handle = nullptr;
    int madeAfter = 0;
};

} // namespace

void OdbcSession::connect() {
    // From here on isOpen() is true, so the handles made by run() and number() below use this
    // connection and don't call connect() again. When a check below throws, disconnect() makes it
    // null again.
    SQLAllocHandle(SQL_HANDLE_DBC, environment, &connection);
    try {
        SQLSetConnectAttrW(connection, SQL_LOGIN_TIMEOUT, reinterpret_cast<SQLPOINTER>(10), 0);
        check(SQLDriverConnectW(connection, nullptr, wide(source), SQL_NTS, nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT),
              SQL_HANDLE_DBC, connection);
        SQLWCHAR version[32] = {};
        SQLGetInfoW(connection, SQL_DBMS_VER, version, sizeof version, nullptr);
        if (QString::fromUtf16(reinterpret_cast<const char16_t*>(version)).section('.', 0, 0).toInt() < 11)
            throw DatabaseError("数据库服务器的版本太旧：需要 SQL Server 2012 或更新的版本。");
        run(opening);
        const QString ours = "select count(*) from sys.databases where database_id = db_id() and ";
        // In a LIKE pattern _ stands for any character, so [_] means the underscore itself; _CI_
        // asks for a collation that ignores case, as compareTexts() does.
        if (number(ours + "(collation_name like 'Chinese[_]PRC%[_]CI[_]%' or "
                          "collation_name like 'Chinese[_]Simplified[_]Pinyin%[_]CI[_]%')") == 0)
            throw DatabaseError("数据库不支持中文：请用中文排序规则（Chinese_PRC_90_CI_AS）建立数据库。");
        // A writer holds its locks until its transaction ends; with this setting readers get the
        // last committed rows instead of waiting for it.
        if (number(ours + "is_read_committed_snapshot_on = 1") == 0)
            throw DatabaseError("请先为数据库打开 read_committed_snapshot，否则各工作站会互相等待。");
    } catch (const DatabaseError&) {
        disconnect();
        throw;
    }
}

void OdbcSession::check(SQLRETURN code, SQLSMALLINT kind, SQLHANDLE handle) {
    if (SQL_SUCCEEDED(code) || code == SQL_NO_DATA)
        return;
    SQLWCHAR state[6] = {}, message[1024] = {};
    SQLINTEGER number = 0;
    SQLSMALLINT length = 0, record = 0;
    do // remarks may stand before the error
        code = SQLGetDiagRecW(kind, handle, ++record, state, &number, message, std::size(message), &length);
    while (SQL_SUCCEEDED(code) && state[0] == '0' && state[1] == '1');
    QString text = QString::fromUtf16(reinterpret_cast<const char16_t*>(message));
    // Also brings a schema rule's number to the front, where ofDatabase() looks for it:
    // "[driver][server]-267 …" becomes "-267 …".
    text.remove(QRegularExpression("^(\\[[^\\]]*\\])+\\s*")); // names of the driver's layers
    const QString columns = columnsIn(text);                  // while their names are whole: a user may be called sa
    for (const QString& secret : secrets)
        text.replace(secret, "***");

    SQLUINTEGER dead = SQL_CD_FALSE;
    SQLGetConnectAttrW(connection, SQL_ATTR_CONNECTION_DEAD, &dead, 0, nullptr);
    if (QString::fromUtf16(reinterpret_cast<const char16_t*>(state)) == "HYT00" && number == 0)
        dead = SQL_CD_TRUE; // nothing was heard; when the server itself gives up waiting for a lock, it has a number
    if (kind == SQL_HANDLE_DBC) {
        text = "连接不上数据库服务器。\n" + text;
    } else if (dead == SQL_CD_TRUE) {
        // A statement handle passed in is gone after this, so nothing below may use it; what the
        // driver had to say has been read above.
        disconnect();
        text = transaction == None ? "与数据库的连接中断，请再试一次。"
                                   : "与数据库的连接中断，这次的内容没有保存。请重新保存。";
        if (transaction != None)
            transaction = Lost;
    }
    DatabaseError error = DatabaseError::ofDatabase(explain(number, text, columns), number);
    error.duplicate = number == 2601 || number == 2627;
    throw error;
}

void OdbcSession::run(const QString& sql) {
    const OdbcHandle handle(*this);
    handle.check(SQLExecDirectW(handle, wide(sql), SQL_NTS));
    handle.finish();
}

qint64 OdbcSession::number(const QString& sql) {
    const OdbcHandle handle(*this);
    handle.check(SQLExecDirectW(handle, wide(sql), SQL_NTS));
    handle.check(SQLFetch(handle));
    qint64 number = 0;
    SQLLEN length = 0;
    handle.check(SQLGetData(handle, 1, SQL_C_SBIGINT, &number, sizeof number, &length));
    handle.finish();
    return number;
}

namespace {

class OdbcStatement : public Statement {
public:
    // The translation is made against the schema that is current now, and `given` gets its size
    // here for good: the driver is handed addresses inside its elements.
    OdbcStatement(std::shared_ptr<OdbcSession> shared, const QString& sql, const Connection& connection)
        : session(std::move(shared)), sql(sql), connection(connection),
          meaning(Translation::of(sql, Schema::current(), Translation::Server)), given(meaning.parameters.size()) {}

    void bind(int index, const Any& bound) override {
        if (index < 1 || index > static_cast<int>(given.size()))
            throw DatabaseError(QString("SQL: there is no ? number %1 in %2").arg(index).arg(sql));
        reset();
        const auto& parameter = meaning.parameters[index - 1];
        const Any value = parameter.converted(bound);
        Schema::Type type = parameter.type.value_or(typeOf(value));
        // The type known from the SQL comes first, the value's own type only where the SQL tells
        // none. For 2.5 against an integer, Int gives 2, the two differ, and it goes as an amount,
        // so the server compares with 2.5 and not with 2.
        if (type == Schema::Integer && value.toDecimal() != Int(value.toDecimal()))
            type = Schema::Amount; // `count > 2.5`
        Given& place = given[index - 1];
        place.text = written(value, type, parameter.pattern).toStdU16String();
        place.length = value.isNull() ? SQL_NULL_DATA : static_cast<SQLLEN>(place.text.size() * sizeof(char16_t));
        place.type = serverType(type, place.text.size());
    }

    // Reads one row ahead, so that with the last one the whole answer is there: an error behind it counts, and nested
    // statements find the connection free.
    bool step() override {
        try {
            if (!running)
                start();
            // With two rows, start() reads the first into `next`; this call hands it out and reads
            // the second, the second call hands that out and meets the end, and the third returns
            // false. `running` stays true, so a further step() doesn't send the statement again
            // before reset().
            row = std::exchange(next, {});
            if (!row.empty())
                fetch();
            return !row.empty();
        } catch (const DatabaseError&) {
            // Comes before noteFailure(), which asks the server with a statement of its own and
            // needs the connection free for it.
            reset();
            session->noteFailure();
            throw;
        }
    }

    void reset() override {
        if (running && handle && handle->isUsable()) // it is gone where the server couldn't be reached again
            SQLFreeStmt(*handle, SQL_CLOSE);
        running = false;
    }

    qint64 rowsHit() const override { return hit; }
    int columnCount() const override { return static_cast<int>(row.size()); }
    bool isNull(int column) const override { return row[column].null; }
    qint64 integer(int column) const override { return number(column).toInt(); }
    qint64 millionths(int column) const override { return number(column).toMillionths(); }
    std::string_view utf8(int column) const override { return row[column].text; }

    Any value(int column) const override { return Statement::value(column, types[column]); }

private:
    struct Given { // a bound value; the driver reads it when the statement runs
        std::u16string text;
        SQLLEN length = SQL_NULL_DATA;
        SQLSMALLINT type = SQL_WVARCHAR;
    };
    struct Item {
        std::string text;
        bool null = true;
    };

    void start() {
        if (connection.starting)
            connection.starting(sql, meaning.writes);
        if (meaning.writes)
            session->checkTransaction();
        session->onOpenConnection([this] {
            // On a second try the old handle is unusable and a new one is made, which opens the
            // connection. The values are bound each time because a new handle has none and bind()
            // may have moved the texts.
            if (!handle || !handle->isUsable())
                handle.emplace(*session);
            sendValues();
            running = true;
            handle->check(SQLExecDirectW(*handle, wide(meaning.sql), SQL_NTS)); // prepared, it would go twice
        });
        SQLSMALLINT columns = 0;
        SQLNumResultCols(*handle, &columns);
        types.resize(columns);
        for (int column = 0; column < columns; ++column)
            types[column] = typeOf(column);
        if (columns > 0)
            return fetch();
        SQLLEN rows = 0;
        // SQLRowCount speaks of the current result, so it is read before finish() goes on to the
        // next.
        SQLRowCount(*handle, &rows);
        hit = rows;
        handle->finish();
    }

    void sendValues() {
        SQLUSMALLINT index = 0;
        for (Given& each : given) {
            // An amount goes as decimal(25,6), with the six places that written() rounds to. The
            // buffers are only lent: the driver reads them at execution, so `given` must not
            // change between here and SQLExecDirectW.
            const SQLULEN size = each.type == SQL_WLONGVARCHAR ? 1 << 30 : each.type == SQL_DECIMAL ? 25 : longest;
            handle->check(SQLBindParameter(*handle, ++index, SQL_PARAM_INPUT, SQL_C_WCHAR, each.type, size,
                                           each.type == SQL_DECIMAL ? 6 : 0, each.text.data(), 0, &each.length));
        }
    }

    void fetch() {
        if (handle->check(SQLFetch(*handle)) == SQL_NO_DATA) {
            next.clear();
            return handle->finish();
        }
        next.resize(types.size());
        for (size_t column = 0; column < next.size(); ++column)
            read(column);
    }

    static Schema::Type typeOf(const Any& value) {
        switch (value.type()) {
        case Any::BooleanType:
        case Any::LongType:
            return Schema::Integer;
        case Any::DecimalType:
            return Schema::Amount;
        case Any::DateType:
        case Any::DateTimeType:
            return Schema::DateTime;
        default:
            return Schema::Text;
        }
    }

    // The server cuts what is longer than its type.
    static constexpr size_t longest = 4000;
    static SQLSMALLINT serverType(Schema::Type type, size_t length) {
        switch (type) {
        case Schema::Integer:
            return SQL_BIGINT;
        case Schema::Amount:
            return SQL_DECIMAL;
        case Schema::Date:
        case Schema::DateTime:
            return SQL_TYPE_TIMESTAMP;
        case Schema::Text:
        case Schema::Blob:
            break;
        }
        return length > longest ? SQL_WLONGVARCHAR : SQL_WVARCHAR;
    }

    static QString written(const Any& value, Schema::Type type, bool isPattern) {
        if (value.isNull())
            return {};
        switch (type) {
        case Schema::Integer:
            return QString::number(value.toLong().toInt());
        case Schema::Amount:
            return Round(value.toDecimal(), 6).toText();
        case Schema::Date:
        case Schema::DateTime:
            return String(value.toDateTime()).text();
        default:
            break;
        }
        QString text = value.toString().text();
        // In LIKE, [ opens a set of characters: a[1] would find a1. It becomes a[[]1], which finds
        // a[1] itself; % and _ keep their meaning.
        if (isPattern)
            text.replace("[", "[[]"); // an ordinary character
        return text;
    }

    void read(size_t column) {
        Item& item = next[column];
        item.text.clear();
        // A character of two UTF-16 units may be cut by the end of a part; the encoder keeps its
        // first half for the next part, and nothing may remain from another column.
        encoder.resetState();
        std::array<char16_t, 512> part;
        while (true) {
            SQLLEN length = 0;
            const SQLRETURN code = SQLGetData(*handle, static_cast<SQLUSMALLINT>(column + 1), SQL_C_WCHAR, part.data(),
                                              sizeof part, &length);
            handle->check(code);
            item.null = length == SQL_NULL_DATA;
            if (item.null || code == SQL_NO_DATA)
                break;
            // Each part ends with a zero, so at most 511 units come at once: 1200 units take three
            // calls, of 511, 511 and 178, the first two with SQL_SUCCESS_WITH_INFO.
            const QStringView units(part.data());
            const size_t before = item.text.size();
            item.text.resize(before + size_t(encoder.requiredSpace(units.size())));
            const char* const end = encoder.appendToBuffer(item.text.data() + before, units);
            item.text.resize(size_t(end - item.text.data()));
            if (code != SQL_SUCCESS_WITH_INFO)
                break;
        }
    }

    Decimal number(int column) const { return Decimal(QString::fromStdString(row[column].text)); }

    Schema::Type typeOf(int column) const {
        // The translation's types come from the schema, but its list counts only when it has as
        // many columns as the answer. Otherwise the driver's description decides, where dates
        // without a time also become DateTime.
        if (meaning.columns.size() == types.size() && meaning.columns[column])
            return *meaning.columns[column];
        SQLWCHAR name[256] = {};
        SQLSMALLINT length = 0, type = 0, places = 0, nullable = 0;
        SQLULEN size = 0;
        SQLDescribeColW(*handle, static_cast<SQLUSMALLINT>(column + 1), name, std::size(name), &length, &type, &size,
                        &places, &nullable);
        switch (type) {
        case SQL_DECIMAL:
        case SQL_NUMERIC:
        case SQL_DOUBLE:
        case SQL_FLOAT:
        case SQL_REAL:
            return Schema::Amount;
        case SQL_INTEGER:
        case SQL_BIGINT:
        case SQL_SMALLINT:
        case SQL_TINYINT:
        case SQL_BIT:
            return Schema::Integer;
        case SQL_TYPE_TIMESTAMP:
        case SQL_TYPE_DATE:
            return Schema::DateTime;
        default:
            return Schema::Text;
        }
    }

    // Keeps the session alive as long as the statement is; `handle`, declared later, is destroyed
    // earlier and can still ask it. `connection` is a plain reference, so a statement may run only
    // while its OdbcConnection exists.
    std::shared_ptr<OdbcSession> session;
    QString sql;
    const Connection& connection;
    Translation meaning;
    std::vector<Given> given;
    std::vector<Schema::Type> types; // of the columns
    std::vector<Item> row, next;
    QStringEncoder encoder{QStringEncoder::Utf8};
    std::optional<OdbcHandle> handle;
    qint64 hit = 0;
    bool running = false;
};

} // namespace

OdbcConnection::OdbcConnection(const QString& source) : session(std::make_shared<OdbcSession>(source)) {
    session->connect();
}

OdbcConnection::~OdbcConnection() = default;

std::unique_ptr<Statement> OdbcConnection::prepare(const QString& sql) {
    return std::make_unique<OdbcStatement>(session, sql, *this);
}

void OdbcConnection::begin() {
    // The state is still None here, so a connection that broke while idle is opened again. Only
    // afterwards it becomes Pending, and from then on a break loses the transaction.
    session->onOpenConnection([this] { session->run("begin transaction"); });
    session->transaction = OdbcSession::Pending;
    try {
        // The update locks the version's row until commit or rollback, so writers take turns; who
        // waits longer than the lock_timeout of 5000 ms gets error 1222 and leaves here with
        // nothing open.
        session->run(turn);
    } catch (const DatabaseError&) {
        rollback();
        throw;
    }
}

void OdbcConnection::commit() {
    session->checkTransaction();
    // When the connection drops now, this row tells whether all was stored.
    const auto mark = static_cast<qint64>(QRandomGenerator::global()->generate64() >> 1);
    // Goes into the same transaction as the content, so both are stored or neither. The shift
    // keeps the number from being negative in 64 bits, and the row of the commit before is
    // replaced.
    session->run(QString("delete from last_commit where token = %1; insert into last_commit values (%2)")
                     .arg(session->latestCommit)
                     .arg(mark));
    session->latestCommit = mark;
    try {
        session->run("commit transaction");
    } catch (DatabaseError& error) {
        if (session->isOpen())
            throw;
        // The caught object itself is changed, and throw passes it on with `undecided` set. An
        // error on an open connection is an ordinary refusal and goes on as it is.
        error = DatabaseError("与数据库的连接在保存的一刻中断，还不知道这次的内容是否已经保存；再次保存前会先查明。");
        error.undecided = true;
        throw;
    }
    session->transaction = OdbcSession::None;
}

bool OdbcConnection::wasCommitted() {
    rollback();
    // begin() waits for the lock that the old transaction may still hold, so the row isn't counted
    // while the server is still at it. If it throws, latestCommit stands and the question can be
    // put again.
    begin(); // once the server has ended the old transaction
    const bool found =
        session->number("select count(*) from last_commit where token = " + QString::number(session->latestCommit)) > 0;
    rollback();
    return found;
}

void OdbcConnection::rollback() {
    // Comes first, so that a break noticed by check() in here doesn't mark the transaction Lost
    // again.
    session->transaction = OdbcSession::None;
    if (!session->isOpen())
        return;
    try {
        session->run("if @@trancount > 0 rollback transaction");
    } catch (const DatabaseError&) {
        session->disconnect(); // then the server does it by itself
    }
}

// @@identity is the latest of the whole connection, whichever table it came from, so it must be
// asked right after the insert.
qint64 OdbcConnection::lastIdentity() { return session->number("select @@identity"); }

void OdbcConnection::run(const QString& script) {
    // `go` is known to the client tools, not to the server, and some statements must be first in
    // their batch. Only a line that holds nothing else separates.
    static const QRegularExpression separator("^go\\s*$", QRegularExpression::MultilineOption |
                                                              QRegularExpression::CaseInsensitiveOption);
    for (const QString& part : script.split(separator, Qt::SkipEmptyParts))
        if (!part.trimmed().isEmpty())
            session->run(part);
}

int OdbcConnection::version() {
    // Asked first, because selecting from a missing table would be an error; Installation tells
    // the two cases apart with isEmpty().
    if (session->number("select count(*) from information_schema.tables where table_name = 'schema_version'") == 0)
        return 0; // empty, or somebody else's
    return static_cast<int>(session->number("select max(version) from schema_version"));
}

void OdbcConnection::limitWaiting(bool limited) { session->patience = limited ? usualPatience : 0; }

// An update changes only what is there, so the table must have its row before.
void OdbcConnection::setVersion(int version) { run(QString("update schema_version set version = %1").arg(version)); }

bool OdbcConnection::isEmpty() { return session->number("select count(*) from information_schema.tables") == 0; }
