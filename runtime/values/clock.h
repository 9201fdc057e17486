#pragma once

#include <QDateTime>

// The two clocks of the system. Tests and the server connection set them.
namespace Clock {
QDateTime workstation();
QDateTime server();                           // what getdate() of the embedded database answers
void setWorkstation(const QDateTime& moment); // an invalid moment: the real clock again
void setServer(const QDateTime& moment);
} // namespace Clock
