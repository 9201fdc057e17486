#include "host/start/settings.h"

#include "runtime/values/functions.h"

#include <QDir>
#include <QSettings>
#include <QStandardPaths>

namespace {
QString folder() { return QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation); }
QString remembered() { return folder() + "/remembered.ini"; }
QString file() { return folder() + "/settings.ini"; }
} // namespace

void Settings::enterFolder() {
    QDir().mkpath(folder());
    if (!QFile::exists("app.ini"))
        QDir::setCurrent(folder());
}

// A connection string is read as it stands, with its semicolons.
QString Settings::database() {
    const String source = ProfileString(file(), "database", "source", "");
    if (!source.isEmpty())
        return source.text();
    return "file:" + QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/business.db";
}

QString Settings::keepSecret() {
    constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    if (!database().contains("pwd", Qt::CaseInsensitive) && !database().contains("password", Qt::CaseInsensitive))
        return {};
    if (!(QFile::permissions(file()) & others))
        return {};
    const QString found = "设置文件里有数据库密码，这台电脑的其他用户原来也能读取：\n" + file() + "\n\n";
    return found + (QFile::setPermissions(file(), QFile::ReadOwner | QFile::WriteOwner)
                        ? "现在只有您能读取。如果其他人可能已经看过，请更换密码。"
                        : "无法改变它的权限，请管理员处理。");
}

QString Settings::lastUser() { return QSettings(remembered(), QSettings::IniFormat).value("user").toString(); }

void Settings::setLastUser(const QString& code) {
    QSettings(remembered(), QSettings::IniFormat).setValue("user", code);
}
