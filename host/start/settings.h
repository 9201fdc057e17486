#pragma once

#include <QDir>

// What belongs to this workstation. Its folder is also the program's working directory, where app.ini is looked
// for; an app.ini in the folder from which the program is started goes first.
namespace Settings {
void enterFolder(); // after the paths of the command line have been read

// Where the database is: from settings.ini, section "database", key "source"; without that file a file among the
// user's data. Throws Fault when settings.ini names none, so that nobody works in another one unawares.
QString database();
// A source as somebody wrote it, a relative path starting at the folder. Throws Fault when it names no database.
QString located(const QString& written, const QDir& folder);

// Takes a settings.ini with a database password away from other users of the machine. "", or what the user should know.
QString keepSecret();

QString lastUser();
void setLastUser(const QString& code);
} // namespace Settings
