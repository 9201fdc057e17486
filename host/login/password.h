#pragma once

#include <QString>

// Passwords are kept as salted hashes that take long to compute, so that a stolen database tells none.
namespace Password {
QString hash(const QString& password); // another one each time
bool matches(const QString& password, const QString& hash);
// What speaks against a new password, typed twice; "" when nothing does.
QString objection(const QString& password, const QString& repeated);
} // namespace Password
