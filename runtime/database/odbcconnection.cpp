#include "runtime/database/odbcconnection.h"

#include "runtime/database/translation.h"

#include <QRegularExpression>
#include <clocale>
#include <langinfo.h>
#include <sql.h>
#include <sqlext.h>

namespace {

// What servers word differently.
struct Wording {
    QString opening, savepoint, back, release, identity, tables, depth; // depth: of transactions
    QString turn; // waits until no other program writes, as the embedded database does: what a posting has read holds
};
const Wording server = {"set lock_timeout 5000 "
                        // without these a server refuses to write tables with filtered indexes
                        "set quoted_identifier, ansi_nulls, ansi_padding, ansi_warnings, arithabort, "
                        "concat_null_yields_null on set numeric_roundabort off",
                        "save transaction one",
                        "rollback transaction one",
                        "",
                        "select @@identity",
                        "select count(*) from information_schema.tables",
                        "select @@trancount",
                        "if object_id('schema_version') is not null update schema_version set version = version"};
const Wording sqlite = {"",
                        "savepoint one",
                        "rollback to one",
                        "release one",
                        "select last_insert_rowid()",
                        "select count(*) from sqlite_master",
                        "",
                        ""};

SQLWCHAR* wide(const QString& text) { return const_cast<SQLWCHAR*>(reinterpret_cast<const SQLWCHAR*>(text.utf16())); }

QString valueOf(const QString& connectionString, const QString& key) {
    const QRegularExpression pattern("(?:^|;)\\s*" + key + "\\s*=\\s*(\\{[^}]*\\}|[^;]*)",
                                     QRegularExpression::CaseInsensitiveOption);
    QString value = pattern.match(connectionString).captured(1).trimmed();
    if (value.startsWith('{'))
        value = value.mid(1, value.size() - 2);
    return value;
}

// Drivers take the encoding of texts from the process, which may have been started without one for Chinese.
void speakUtf8() {
    if (qstrcmp(nl_langinfo(CODESET), "UTF-8") != 0)
        setlocale(LC_CTYPE, "C.UTF-8");
}

} // namespace

struct OdbcSession {
    ~OdbcSession() {
        if (connection) {
            SQLDisconnect(connection);
            SQLFreeHandle(SQL_HANDLE_DBC, connection);
        }
        if (environment)
            SQLFreeHandle(SQL_HANDLE_ENV, environment);
    }

    void check(SQLRETURN code, SQLSMALLINT kind, SQLHANDLE handle) const {
        if (SQL_SUCCEEDED(code) || code == SQL_NO_DATA)
            return;
        SQLWCHAR state[6] = {}, message[1024] = {};
        SQLINTEGER number = 0;
        SQLSMALLINT length = 0;
        SQLGetDiagRecW(kind, handle, 1, state, &number, message, std::size(message), &length);
        QString text = QString::fromUtf16(reinterpret_cast<const char16_t*>(message));
        text.remove(QRegularExpression("^(\\[[^\\]]*\\])+\\s*")); // names of the driver's layers
        for (const QString& secret : secrets)
            text.replace(secret, "***");
        DatabaseError error = DatabaseError::ofDatabase(text, number);
        error.duplicate = number == 2601 || number == 2627;
        throw error;
    }
    void check(SQLRETURN code) const { check(code, SQL_HANDLE_DBC, connection); }

    SQLHENV environment = nullptr;
    SQLHDBC connection = nullptr;
    QStringList secrets;
    Wording words = server;
    bool inTransaction = false;
    bool lost = false; // the transaction, though nobody ended it

    // Some errors make a server give up the whole transaction by itself. What follows must not be written
    // without what came before.
    void noteFailure() {
        if (inTransaction && !words.depth.isEmpty())
            lost = lost || number(words.depth) == 0;
    }
    void checkTransaction() const {
        if (lost)
            throw DatabaseError("数据库已撤销这次操作，请重新保存。");
    }

    qint64 number(const QString& sql) const {
        SQLHSTMT handle = nullptr;
        check(SQLAllocHandle(SQL_HANDLE_STMT, connection, &handle));
        const auto free = qScopeGuard([&] { SQLFreeHandle(SQL_HANDLE_STMT, handle); });
        check(SQLExecDirectW(handle, wide(sql), SQL_NTS), SQL_HANDLE_STMT, handle);
        check(SQLFetch(handle), SQL_HANDLE_STMT, handle);
        qint64 number = 0;
        SQLLEN length = 0;
        check(SQLGetData(handle, 1, SQL_C_SBIGINT, &number, sizeof number, &length), SQL_HANDLE_STMT, handle);
        return number;
    }
};

namespace {

class OdbcStatement : public Statement {
public:
    OdbcStatement(std::shared_ptr<OdbcSession> shared, const QString& sql, const Connection& connection)
        : session(std::move(shared)), sql(sql), connection(connection),
          meaning(Translation::of(sql, Schema::current(), Translation::Server)), given(meaning.parameters.size()) {
        session->check(SQLAllocHandle(SQL_HANDLE_STMT, session->connection, &handle));
        const SQLRETURN code = SQLPrepareW(handle, wide(meaning.sql), SQL_NTS);
        try {
            check(code);
        } catch (...) {
            SQLFreeHandle(SQL_HANDLE_STMT, handle);
            throw;
        }
    }
    ~OdbcStatement() override { SQLFreeHandle(SQL_HANDLE_STMT, handle); }

    void bind(int index, const Any& bound) override {
        if (index < 1 || index > static_cast<int>(given.size()))
            throw DatabaseError(QString("SQL: there is no ? number %1 in %2").arg(index).arg(sql));
        reset();
        const auto& parameter = meaning.parameters[index - 1];
        const Any value = parameter.converted(bound);
        Schema::Type type = parameter.type.value_or(typeOf(value));
        if (type == Schema::Integer && value.toDecimal() != Int(value.toDecimal()))
            type = Schema::Amount; // `count > 2.5`
        Given& place = given[index - 1];
        place.text = written(value, type, parameter.pattern);
        place.length = value.isNull() ? SQL_NULL_DATA : place.text.size() * static_cast<SQLLEN>(sizeof(char16_t));
        const auto size = static_cast<SQLULEN>(std::max<qsizetype>(place.text.size(), 1));

        SQLSMALLINT sqlType = SQL_WVARCHAR, places = 0;
        SQLULEN precision = size;
        switch (type) {
        case Schema::Integer:
            sqlType = SQL_BIGINT;
            precision = 19;
            break;
        case Schema::Amount:
            sqlType = SQL_DECIMAL;
            precision = 25;
            places = 6;
            break;
        case Schema::Date:
        case Schema::DateTime:
            sqlType = SQL_TYPE_TIMESTAMP;
            precision = 19;
            break;
        case Schema::Text:
        case Schema::Blob:
            break;
        }
        check(SQLBindParameter(handle, static_cast<SQLUSMALLINT>(index), SQL_PARAM_INPUT, SQL_C_WCHAR, sqlType,
                               precision, places, wide(place.text), place.length < 0 ? 0 : place.length,
                               &place.length));
    }

    bool step() override {
        if (!running) {
            if (connection.starting)
                connection.starting(sql, meaning.writes);
            if (meaning.writes)
                session->checkTransaction();
            try {
                check(SQLExecute(handle));
            } catch (const DatabaseError&) {
                session->noteFailure();
                throw;
            }
            running = true;
            SQLLEN rows = 0;
            SQLRowCount(handle, &rows);
            hit = rows;
            SQLSMALLINT columns = 0;
            SQLNumResultCols(handle, &columns);
            row.resize(columns);
        }
        if (row.empty())
            return false;
        const SQLRETURN code = SQLFetch(handle);
        check(code);
        if (code == SQL_NO_DATA)
            return false;
        for (size_t column = 0; column < row.size(); ++column)
            read(column);
        return true;
    }

    void reset() override {
        if (running)
            SQLFreeStmt(handle, SQL_CLOSE);
        running = false;
    }

    qint64 rowsHit() const override { return hit; }
    int columnCount() const override { return static_cast<int>(row.size()); }
    bool isNull(int column) const override { return row[column].null; }
    qint64 integer(int column) const override { return number(column).toInt(); }
    qint64 millionths(int column) const override { return number(column).toMillionths(); }
    double real(int column) const override { return number(column).toDouble(); }
    std::string_view utf8(int column) const override { return row[column].text; }

    Any value(int column, Schema::Type type) const override {
        if (isNull(column))
            return Null;
        const QString text = QString::fromStdString(row[column].text);
        switch (type) {
        case Schema::Integer:
            return integer(column);
        case Schema::Amount:
            return number(column);
        case Schema::Date:
            return Any(DateTime(String(text))).toDate();
        case Schema::DateTime:
            return DateTime(String(text));
        case Schema::Text:
        case Schema::Blob:
            break;
        }
        return text;
    }
    Any value(int column) const override {
        const bool known = meaning.columns.size() == row.size() && meaning.columns[column];
        return value(column, known ? *meaning.columns[column] : typeOf(column));
    }

private:
    struct Given { // a bound value; the driver reads it when the statement runs
        QString text;
        SQLLEN length = 0;
    };
    struct Item {
        std::string text;
        bool null = true;
    };

    void check(SQLRETURN code) const { session->check(code, SQL_HANDLE_STMT, handle); }

    static Schema::Type typeOf(const Any& value) {
        switch (value.type()) {
        case Any::BooleanType:
        case Any::LongType:
            return Schema::Integer;
        case Any::DecimalType:
        case Any::DoubleType:
            return Schema::Amount;
        case Any::DateType:
        case Any::DateTimeType:
            return Schema::DateTime;
        default:
            return Schema::Text;
        }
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
        if (isPattern)
            text.replace("[", "[[]"); // an ordinary character
        return text;
    }

    void read(size_t column) {
        Item& item = row[column];
        QString text;
        std::array<char16_t, 512> part;
        while (true) {
            SQLLEN length = 0;
            const SQLRETURN code = SQLGetData(handle, static_cast<SQLUSMALLINT>(column + 1), SQL_C_WCHAR, part.data(),
                                              sizeof part, &length);
            check(code);
            item.null = length == SQL_NULL_DATA;
            if (item.null || code == SQL_NO_DATA)
                break;
            text += QString::fromUtf16(part.data());
            if (code != SQL_SUCCESS_WITH_INFO)
                break;
        }
        item.text = text.toStdString();
    }

    Decimal number(int column) const { return Decimal(QString::fromStdString(row[column].text)); }

    Schema::Type typeOf(int column) const {
        SQLWCHAR name[256] = {};
        SQLSMALLINT length = 0, type = 0, places = 0, nullable = 0;
        SQLULEN size = 0;
        SQLDescribeColW(handle, static_cast<SQLUSMALLINT>(column + 1), name, std::size(name), &length, &type, &size,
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

    std::shared_ptr<OdbcSession> session;
    QString sql;
    const Connection& connection;
    Translation meaning;
    std::vector<Given> given;
    std::vector<Item> row;
    SQLHSTMT handle = nullptr;
    qint64 hit = 0;
    bool running = false;
};

} // namespace

OdbcConnection::OdbcConnection(const QString& connectionString) : session(std::make_shared<OdbcSession>()) {
    for (const char* key : {"UID", "PWD", "User", "Password", "User ID"})
        if (const QString secret = valueOf(connectionString, key); !secret.isEmpty())
            session->secrets += secret;
    speakUtf8();
    SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &session->environment);
    SQLSetEnvAttr(session->environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
    SQLAllocHandle(SQL_HANDLE_DBC, session->environment, &session->connection);
    SQLSetConnectAttrW(session->connection, SQL_LOGIN_TIMEOUT, reinterpret_cast<SQLPOINTER>(10), 0);
    session->check(SQLDriverConnectW(session->connection, nullptr, wide(connectionString), SQL_NTS, nullptr, 0, nullptr,
                                     SQL_DRIVER_NOPROMPT));
    SQLWCHAR product[64] = {};
    SQLGetInfoW(session->connection, SQL_DBMS_NAME, product, sizeof product, nullptr);
    if (QString::fromUtf16(reinterpret_cast<const char16_t*>(product)).contains("sqlite", Qt::CaseInsensitive))
        session->words = sqlite;
    if (!session->words.opening.isEmpty())
        run(session->words.opening);

    // A database without Chinese texts would turn every one of them into question marks.
    const auto probe = prepare("select '已'");
    if (!probe->step() || probe->utf8(0) != "已")
        throw DatabaseError("数据库不支持中文：请用中文排序规则（Chinese_PRC_CI_AS）建立数据库。");
}

OdbcConnection::~OdbcConnection() = default;

std::unique_ptr<Statement> OdbcConnection::prepare(const QString& sql) {
    return std::make_unique<OdbcStatement>(session, sql, *this);
}

void OdbcConnection::begin() {
    session->check(SQLSetConnectAttrW(session->connection, SQL_ATTR_AUTOCOMMIT,
                                      reinterpret_cast<SQLPOINTER>(SQL_AUTOCOMMIT_OFF), 0));
    session->inTransaction = true;
    try {
        run(session->words.turn);
    } catch (const DatabaseError& error) {
        rollback();
        constexpr int timeout = 1222;
        if (error.code == timeout)
            throw DatabaseError("数据库正被其他程序占用，请稍后再试。", timeout);
        throw;
    }
}

void OdbcConnection::end(short how) {
    if (!session->inTransaction)
        return;
    if (how == SQL_COMMIT)
        session->checkTransaction();
    session->lost = false;
    session->check(SQLEndTran(SQL_HANDLE_DBC, session->connection, how));
    session->inTransaction = false;
    session->check(SQLSetConnectAttrW(session->connection, SQL_ATTR_AUTOCOMMIT,
                                      reinterpret_cast<SQLPOINTER>(SQL_AUTOCOMMIT_ON), 0));
}

void OdbcConnection::commit() { end(SQL_COMMIT); }
void OdbcConnection::rollback() { end(SQL_ROLLBACK); }

void OdbcConnection::savepoint() { run(session->words.savepoint); }
void OdbcConnection::rollbackToSavepoint() {
    run(session->words.back);
    releaseSavepoint();
}
void OdbcConnection::releaseSavepoint() {
    if (!session->words.release.isEmpty())
        run(session->words.release);
}

qint64 OdbcConnection::lastIdentity() { return session->number(session->words.identity); }

void OdbcConnection::run(const QString& script) {
    static const QRegularExpression separator("^go\\s*$", QRegularExpression::MultilineOption |
                                                              QRegularExpression::CaseInsensitiveOption);
    for (const QString& part : script.split(separator, Qt::SkipEmptyParts)) {
        if (part.trimmed().isEmpty())
            continue;
        SQLHSTMT handle = nullptr;
        session->check(SQLAllocHandle(SQL_HANDLE_STMT, session->connection, &handle));
        const auto free = qScopeGuard([&] { SQLFreeHandle(SQL_HANDLE_STMT, handle); });
        session->check(SQLExecDirectW(handle, wide(part), SQL_NTS), SQL_HANDLE_STMT, handle);
    }
}

int OdbcConnection::version() {
    return isEmpty() ? 0 : static_cast<int>(session->number("select max(version) from schema_version"));
}

void OdbcConnection::setVersion(int version) { run(QString("update schema_version set version = %1").arg(version)); }

bool OdbcConnection::isEmpty() { return session->number(session->words.tables) == 0; }

QString OdbcConnection::backUp() { return {}; }
