#include "runtime/database/sqliteconnection.h"

#include "runtime/database/filemark.h"
#include "runtime/database/sqlitefunctions.h"
#include "runtime/database/translation.h"

#include <QCoreApplication>
#include <QDir>
#include <QMultiHash>
#include <QRegularExpression>
#include <QScopeGuard>
#include <csignal>
#include <sqlite3.h>

namespace {

// A statement ready to run, kept for the next time.
struct Prepared {
    ~Prepared() { sqlite3_finalize(handle); }

    QString sql;
    Translation meaning;
    std::vector<char> amounts; // by result column
    sqlite3_stmt* handle = nullptr;
};

constexpr int preparedKept = 200;
constexpr qint64 perUnit = 1000000;

QString explain(int code, const QString& text) {
    if (code == SQLITE_READONLY_DBMOVED)
        return "数据库文件已被移走或替换，不能保存。请关闭程序，放回文件后再打开。";
    switch (code & 0xFF) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return "数据库正被其他程序占用，请稍后再试。";
    case SQLITE_READONLY:
    case SQLITE_PERM:
        return "数据库文件是只读的，不能保存。";
    case SQLITE_FULL:
        return "磁盘空间已满，不能保存。";
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        return "数据库文件已损坏，或者不是数据库文件。";
    case SQLITE_CANTOPEN:
        return "无法打开数据库文件。";
    case SQLITE_IOERR:
        return "读写数据库文件时出错。请检查磁盘、U 盘或共享文件夹是否正常，然后重新启动程序。";
    case SQLITE_CONSTRAINT:
        switch (code) {
        case SQLITE_CONSTRAINT_UNIQUE:
        case SQLITE_CONSTRAINT_PRIMARYKEY:
            return "已有相同的记录：" + text.section(": ", 1);
        case SQLITE_CONSTRAINT_NOTNULL:
            return "不能为空：" + text.section(": ", 1);
        default:
            return text;
        }
    default:
        return text;
    }
}

} // namespace

struct SqliteSession {
    ~SqliteSession() {
        qDeleteAll(idle);
        sqlite3_close(database);
    }

    [[noreturn]] void fail(int code) const {
        const QString text = database ? QString::fromUtf8(sqlite3_errmsg(database)) : sqlite3_errstr(code);
        int systemError = 0; // a disk that can't be read for a moment looks like a damaged file
        if ((code & 0xFF) == SQLITE_CORRUPT || (code & 0xFF) == SQLITE_NOTADB)
            sqlite3_file_control(database, "main", SQLITE_FCNTL_LAST_ERRNO, &systemError);
        if (systemError != 0)
            code = SQLITE_IOERR;
        DatabaseError error = DatabaseError::ofDatabase(explain(code, text), code & 0xFF);
        error.duplicate = code == SQLITE_CONSTRAINT_UNIQUE || code == SQLITE_CONSTRAINT_PRIMARYKEY;
        throw error;
    }
    void check(int code) const {
        if (code != SQLITE_OK)
            fail(sqlite3_extended_errcode(database));
    }
    void run(const char* sql) const { check(sqlite3_exec(database, sql, nullptr, nullptr, nullptr)); }

    std::unique_ptr<Prepared> prepare(const QString& sql) {
        if (Prepared* waiting = idle.take(sql))
            return std::unique_ptr<Prepared>(waiting);
        auto prepared = std::make_unique<Prepared>();
        prepared->sql = sql;
        prepared->meaning = Translation::of(sql, Schema::current());
        const QByteArray utf8 = prepared->meaning.sql.toUtf8();
        check(sqlite3_prepare_v3(database, utf8.constData(), static_cast<int>(utf8.size()), SQLITE_PREPARE_PERSISTENT,
                                 &prepared->handle, nullptr));
        auto& columns = prepared->meaning.columns;
        const auto count = static_cast<size_t>(sqlite3_column_count(prepared->handle));
        if (!columns.empty() && columns.size() != count)
            throw DatabaseError("SQL: `*` takes columns of a table that the schema lacks: " + sql);
        columns.resize(count);
        for (const auto& type : columns)
            prepared->amounts.push_back(type == Schema::Amount);
        return prepared;
    }
    void keep(std::unique_ptr<Prepared> prepared) {
        sqlite3_reset(prepared->handle);
        sqlite3_clear_bindings(prepared->handle);
        if (idle.size() < preparedKept)
            idle.insert(prepared->sql, prepared.get()), void(prepared.release());
    }

    // A full disk makes the database give up the whole transaction by itself. What follows must not be
    // written without what came before.
    void checkTransaction() const {
        if (inTransaction && sqlite3_get_autocommit(database))
            throw DatabaseError("数据库已撤销这次操作，请重新保存。", SQLITE_ABORT);
    }

    sqlite3* database = nullptr;
    std::unique_ptr<FileMark> mark;
    bool inTransaction = false;
    QMultiHash<QString, Prepared*> idle;
};

namespace {

class SqliteStatement : public Statement {
public:
    SqliteStatement(std::shared_ptr<SqliteSession> session, const QString& sql, const Connection& connection)
        : session(std::move(session)), prepared(this->session->prepare(sql)), handle(prepared->handle),
          connection(connection) {}
    ~SqliteStatement() override { session->keep(std::move(prepared)); }

    void bind(int index, const Any& value) override {
        if (index < 1 || index > static_cast<int>(prepared->meaning.parameters.size()))
            throw DatabaseError(QString("SQL: there is no ? number %1 in %2").arg(index).arg(prepared->sql));
        reset();
        const auto& parameter = prepared->meaning.parameters[index - 1];
        if (value.isNull())
            session->check(sqlite3_bind_null(handle, index));
        else if (parameter.type)
            bindAs(index, parameter.converted(value), *parameter.type);
        else
            bindAsIs(index, value);
    }

    bool step() override {
        if (!running) {
            if (prepared->meaning.writes)
                session->checkTransaction();
            if (connection.starting)
                connection.starting(prepared->sql, prepared->meaning.writes);
            running = true;
        }
        const int code = sqlite3_step(handle);
        if (code == SQLITE_ROW)
            return true;
        if (code != SQLITE_DONE) {
            running = false;
            sqlite3_reset(handle); // tells the reason
            session->fail(sqlite3_extended_errcode(session->database));
        }
        hit = prepared->meaning.writes ? sqlite3_changes64(session->database) : 0;
        return false;
    }

    void reset() override {
        if (running)
            sqlite3_reset(handle);
        running = false;
    }

    qint64 rowsHit() const override { return hit; }
    int columnCount() const override { return static_cast<int>(prepared->amounts.size()); }
    bool isNull(int column) const override { return sqlite3_column_type(handle, column) == SQLITE_NULL; }
    qint64 integer(int column) const override {
        const qint64 number = sqlite3_column_int64(handle, column);
        return prepared->amounts[column] ? number / perUnit : number;
    }
    qint64 millionths(int column) const override {
        if (prepared->amounts[column])
            return sqlite3_column_int64(handle, column);
        if (sqlite3_column_type(handle, column) == SQLITE_INTEGER)
            return sqlite3_column_int64(handle, column) * perUnit;
        return Decimal(QString::fromUtf8(text(column))).toMillionths();
    }
    std::string_view utf8(int column) const override {
        if (!prepared->amounts[column])
            return text(column);
        written = Decimal::fromMillionths(sqlite3_column_int64(handle, column)).toText().toStdString();
        return written;
    }

    Any value(int column) const override {
        if (const auto type = prepared->meaning.columns[column])
            return Statement::value(column, *type);
        switch (sqlite3_column_type(handle, column)) {
        case SQLITE_NULL:
            return Null;
        case SQLITE_INTEGER:
            return integer(column);
        case SQLITE_FLOAT:
            return Decimal(QString::fromUtf8(text(column)));
        default:
            return QString::fromUtf8(text(column));
        }
    }

private:
    void bindAs(int index, const Any& value, Schema::Type type) {
        switch (type) {
        case Schema::Amount:
            return bindNumber(index, value.toDecimal().toMillionths());
        case Schema::Date:
        case Schema::DateTime:
            return bindText(index, String(value.toDateTime()).text());
        case Schema::Text:
            return bindText(index, value.toString().text());
        case Schema::Integer:
            return bindAsIs(index, value);
        case Schema::Blob: {
            const QByteArray bytes = value.toString().text().toUtf8();
            session->check(
                sqlite3_bind_blob(handle, index, bytes.constData(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT));
        }
        }
    }
    void bindAsIs(int index, const Any& value) {
        switch (value.type()) {
        case Any::BooleanType:
        case Any::LongType:
            return bindNumber(index, value.toLong().toInt());
        case Any::DecimalType: {
            const Decimal number = value.toDecimal();
            if (number == Decimal(number.toInt()))
                return bindNumber(index, number.toInt());
            session->check(sqlite3_bind_double(handle, index, number.toDouble()));
            return;
        }
        case Any::DateType:
        case Any::DateTimeType:
            return bindText(index, String(value.toDateTime()).text());
        default:
            return bindText(index, value.toString().text());
        }
    }
    void bindNumber(int index, qint64 number) { session->check(sqlite3_bind_int64(handle, index, number)); }
    void bindText(int index, const QString& text) {
        const QByteArray utf8 = text.toUtf8();
        session->check(
            sqlite3_bind_text(handle, index, utf8.constData(), static_cast<int>(utf8.size()), SQLITE_TRANSIENT));
    }

    std::string_view text(int column) const {
        const auto* start = reinterpret_cast<const char*>(sqlite3_column_text(handle, column));
        return start ? std::string_view(start, sqlite3_column_bytes(handle, column)) : std::string_view();
    }

    std::shared_ptr<SqliteSession> session;
    std::unique_ptr<Prepared> prepared;
    sqlite3_stmt* handle;
    const Connection& connection;
    qint64 hit = 0;
    bool running = false;
    mutable std::string written;
};

} // namespace

SqliteConnection::SqliteConnection(const QString& path) : session(std::make_shared<SqliteSession>()) {
    const int code = sqlite3_open_v2(
        path.toUtf8().constData(), &session->database,
        SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE, nullptr);
    if (code != SQLITE_OK)
        throw DatabaseError(explain(code, sqlite3_errstr(code)) + '\n' + path, code & 0xFF);
    sqlite3_busy_timeout(session->database, patience);
    sqlite3_db_config(session->database, SQLITE_DBCONFIG_DQS_DML, 0, nullptr); // "a" is a column, never a text
    addServerFunctions(session->database);
    const QFileInfo file(this->path());
    if (file.exists())
        session->mark = std::make_unique<FileMark>(file.canonicalFilePath()); // and no link to it
    try {
        if (syncFolder(file.canonicalPath()))
            session->run("pragma synchronous = extra"); // else the power may take back what has just been committed
        session->run("pragma temp_store = memory;"
                     "pragma cache_size = -65536;"         // a long list, read again, is still there
                     "select count(*) from sqlite_master;" // a damaged file shows itself here
                     "create temp view sysobjects as select 1 as id");
    } catch (const DatabaseError& error) {
        throw DatabaseError(error.text() + '\n' + path, error.code);
    }
}

SqliteConnection::~SqliteConnection() = default;

std::unique_ptr<Statement> SqliteConnection::prepare(const QString& sql) {
    return std::make_unique<SqliteStatement>(session, sql, *this);
}

void SqliteConnection::begin() {
    if (session->mark)
        session->mark->claim();
    session->run("begin immediate");
    session->inTransaction = true;
}

void SqliteConnection::commit() {
    session->checkTransaction();
    session->run("commit");
    session->inTransaction = false;
}

void SqliteConnection::rollback() {
    session->inTransaction = false;
    if (!sqlite3_get_autocommit(session->database))
        session->run("rollback");
}

qint64 SqliteConnection::lastIdentity() { return sqlite3_last_insert_rowid(session->database); }

void SqliteConnection::run(const QString& script) { session->run(script.toUtf8().constData()); }

int SqliteConnection::number(const char* sql) {
    sqlite3_stmt* statement = nullptr;
    session->check(sqlite3_prepare_v2(session->database, sql, -1, &statement, nullptr));
    const int code = sqlite3_step(statement);
    const int result = sqlite3_column_int(statement, 0);
    sqlite3_finalize(statement);
    if (code != SQLITE_ROW)
        session->fail(sqlite3_extended_errcode(session->database));
    return result;
}

int SqliteConnection::version() { return number("pragma user_version"); }

void SqliteConnection::setVersion(int version) { run(QString("pragma user_version = %1").arg(version)); }

bool SqliteConnection::isEmpty() { return number("select count(*) from sqlite_master") == 0; }

QString SqliteConnection::path() const { return sqlite3_db_filename(session->database, "main"); }

// business.db.1234.part, by the program that makes it
QString SqliteConnection::backUp() {
    if (path().isEmpty())
        return {};
    const QString copy = QString("%1.%2.part").arg(path()).arg(QCoreApplication::applicationPid());
    QFile::remove(copy);
    auto tidy = qScopeGuard([&] { QFile::remove(copy); });
    QFile(copy).open(QFile::NewOnly, QFileInfo(path()).permissions()); // as private as the original
    run("vacuum into '" + QString(copy).replace('\'', "''") + '\'');
    tidy.dismiss();
    return copy;
}

QString SqliteConnection::keep(const QString& copy) {
    const QFileInfo file(path());
    for (int i = 1;; ++i) {
        const QString kept = QString("%1/%2-v%3%4.%5")
                                 .arg(file.path(), file.completeBaseName())
                                 .arg(version())
                                 .arg(i == 1 ? QString() : QString("-%1").arg(i), file.suffix());
        if (QFile::rename(copy, kept))
            return kept;
        if (!QFileInfo::exists(kept))
            throw DatabaseError("无法保存升级前的备份：\n" + kept);
    }
}

void SqliteConnection::removeAbandonedCopies() {
    const QFileInfo file(path());
    static const QRegularExpression unfinished("^\\.([1-9][0-9]*)\\.part");
    for (const QFileInfo& each : path().isEmpty() ? QFileInfoList() : file.dir().entryInfoList(QDir::Files)) {
        if (!each.fileName().startsWith(file.fileName()))
            continue;
        const auto found = unfinished.match(each.fileName().mid(file.fileName().size()));
        if (found.hasMatch() && kill(found.captured(1).toInt(), 0) != 0 && errno == ESRCH) // no such program
            QFile::remove(each.filePath());
    }
}
