#include "host/start/opening.h"

#include "common/books/books.h"
#include "host/sample/sample.h"
#include "runtime/database/installation.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

namespace {
// Older versions, and other programs, left running balances as they were when something was booked or paid.
void balanceBooks(u_transaction&) {
    Books::customers.balance();
    Books::suppliers.balance();
}

// Statements used to forget which items they had settled.
void linkStatements(u_transaction&) {
    Books::customers.linkStatements();
    Books::suppliers.linkStatements();
}

// A file may be opened and read though nothing can be saved in it.
void tryToWrite() {
    sqlca.Execute("update sys_setting set value = value where name = 'override_user'");
    const int code = sqlca.SQLCode;
    const QString why = sqlca.SQLErrText;
    sqlca.Rollback();
    if (code < 0)
        throw Fault(why);
}

// Other users of the machine have no business with customers and passwords. What is there stays as it is.
void makePrivate(const QString& file) {
    const QString folder = QFileInfo(file).absolutePath();
    if (!QFileInfo::exists(folder) && QDir().mkpath(folder))
        QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    QFile(file).open(QFile::NewOnly, QFile::ReadOwner | QFile::WriteOwner);
}
} // namespace

bool openDatabase(const QString& source, bool empty) {
    if (source.startsWith("file:"))
        makePrivate(source.mid(5));
    try {
        if (!sqlca.Connect(source))
            throw Fault(sqlca.SQLErrText);
        Installation::Steps steps{{3, linkStatements}, {7, balanceBooks}};
        if (!empty)
            steps[0] = addSample;
        Installation::prepare(sqlca, ":/database", steps);
        tryToWrite();
        Long users; // without one, nobody has worked with it, and the sample business brings some
        sqlca.Read("用户资料", "select count(*) from qx_user", {}, users);
        return bool(users == 0);
    } catch (...) {
        sqlca.Disconnect();
        throw;
    }
}

QString databaseName(const QString& source) {
    if (!source.startsWith("odbc:"))
        return source.section(':', 1);
    static const QRegularExpression named("(?:^|;)\\s*(?:server|database)\\s*=\\s*([^;]*)",
                                          QRegularExpression::CaseInsensitiveOption);
    QStringList names;
    for (auto found = named.globalMatch(source.mid(5)); found.hasNext();)
        names += found.next().captured(1);
    return names.join(" / ");
}
