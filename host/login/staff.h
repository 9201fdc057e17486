#pragma once

#include <QString>
#include <functional>

class Posting;

// The people who work with the program, who log in with their code or their name. All of it throws Fault when
// the database fails. Objections are texts for the user, "" when there is nothing to object to.
namespace Staff {
struct Admission {
    QString code; // of the user
    QString objection;
};
Admission admit(const QString& user, const QString& password);

bool nobodyHasPassword(); // the program has just been installed
// The first one may do everything. Only one can be the first.
QString addFirst(const QString& name, const QString& code, const QString& password);
// Refuses steps that would leave nobody who can log in and manage the users.
void keepManager(Posting& posting, const std::function<void()>& steps);
void setPassword(const QString& code, const QString& password);

QString objection(const QString& name, const QString& code, const QString& operid);
// For document numbers: above `given` and all that users and documents have ever had.
QString freeOperid(qint64 given = 0);

void begin(const QString& code); // this user works from now on: sets the globals
} // namespace Staff
