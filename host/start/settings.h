#pragma once

#include <QString>

// What belongs to this workstation. Its folder is also the program's working directory, where app.ini is looked
// for; an app.ini in the folder from which the program is started goes first.
namespace Settings {
void enterFolder(); // after the paths of the command line have been read

// Where the database is: from settings.ini, section "database", key "source", else a file among the user's data.
QString database();

// Takes a settings.ini with a database password away from other users of the machine. "", or what the user should know.
QString keepSecret();

QString lastUser();
void setLastUser(const QString& code);
} // namespace Settings
