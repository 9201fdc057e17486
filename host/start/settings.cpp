/*
 * Finds the database this workstation uses and remembers its last user, with both files in the
 * user's configuration folder. database reads the source and passes it through located, which
 * turns file paths into absolute ones, while keepSecret looks at the same source for a password.
 */
#include "host/start/settings.h"

#include "runtime/values/functions.h"

#include <QSettings>
#include <QStandardPaths>

namespace {
QString folder() { return QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation); }
QString remembered() { return folder() + "/remembered.ini"; }
QString file() { return folder() + "/settings.ini"; }
// A connection string is read as it stands, with its semicolons.
QString written() { return ProfileString(file(), "database", "source", "").text(); }
} // namespace

void Settings::enterFolder() {
    QDir().mkpath(folder());
    if (!QFile::exists("app.ini"))
        QDir::setCurrent(folder());
}

QString Settings::database() {
    // Only a missing file leads to the default. A file without a usable source makes located
    // throw, and the message is extended below.
    if (!QFile::exists(file()))
        return "file:" + QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/business.db";
    try {
        return located(written(), folder());
    } catch (const Fault& fault) {
        throw Fault("设置文件没有说明要使用哪个数据库：\n" + file() + "\n\n" + fault.text() +
                    "\n\n它应该是 UTF-8 文本，例如：\n[database]\nsource=file:business.db");
    }
}

QString Settings::located(const QString& written, const QDir& folder) {
    if (written.startsWith("odbc:"))
        return written;
    const QString path = written.startsWith("file:") ? written.mid(5).trimmed() : QString();
    if (path.isEmpty())
        throw Fault("数据库要写成 file:文件名 或 odbc:连接字符串。");
    // "business.db" becomes a path inside the folder, while an absolute path stays as it is.
    return "file:" + folder.absoluteFilePath(path);
}

QString Settings::keepSecret() {
    constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    if (!written().contains("pwd", Qt::CaseInsensitive) && !written().contains("password", Qt::CaseInsensitive))
        return {};
    if (!(QFile::permissions(file()) & others))
        return {};
    const QString found = "设置文件里有数据库密码，这台电脑的其他用户原来也能读取：\n" + file() + "\n\n";
    // The user is told even when this succeeds, since the password could be read until now.
    return found + (QFile::setPermissions(file(), QFile::ReadOwner | QFile::WriteOwner)
                        ? "现在只有您能读取。如果其他人可能已经看过，请更换密码。"
                        : "无法改变它的权限，请管理员处理。");
}

QString Settings::lastUser() { return QSettings(remembered(), QSettings::IniFormat).value("user").toString(); }

void Settings::setLastUser(const QString& code) {
    QSettings(remembered(), QSettings::IniFormat).setValue("user", code);
}
