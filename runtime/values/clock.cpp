/*
 * Answers a fixed moment once a valid one is set, otherwise the computer's time. Each clock is set
 * on its own and stands still while fixed.
 */
#include "runtime/values/clock.h"

namespace {
QDateTime fixedWorkstation, fixedServer;
QDateTime read(const QDateTime& fixed) { return fixed.isValid() ? fixed : QDateTime::currentDateTime(); }
} // namespace

QDateTime Clock::workstation() { return read(fixedWorkstation); }
QDateTime Clock::server() { return read(fixedServer); }
void Clock::setWorkstation(const QDateTime& moment) { fixedWorkstation = moment; }
void Clock::setServer(const QDateTime& moment) { fixedServer = moment; }
