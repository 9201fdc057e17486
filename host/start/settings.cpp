#include "host/start/settings.h"

#include "runtime/values/functions.h"

#include <QDir>
#include <QSettings>
#include <QStandardPaths>

namespace {
QString folder() { return QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation); }
QString remembered() { return folder() + "/remembered.ini"; }
} // namespace

void Settings::enterFolder() {
    QDir().mkpath(folder());
    if (!QFile::exists("app.ini"))
        QDir::setCurrent(folder());
}

// A connection string is read as it stands, with its semicolons.
QString Settings::database() {
    const String source = ProfileString(folder() + "/settings.ini", "database", "source", "");
    if (!source.isEmpty())
        return source.text();
    return "file:" + QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/business.db";
}

QString Settings::lastUser() { return QSettings(remembered(), QSettings::IniFormat).value("user").toString(); }

void Settings::setLastUser(const QString& code) {
    QSettings(remembered(), QSettings::IniFormat).setValue("user", code);
}
