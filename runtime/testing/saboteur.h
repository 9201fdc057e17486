#pragma once

#include <QString>
#include <functional>

// Makes one writing statement fail on purpose, and tells what the database holds.
namespace Saboteur {
void fail(const QString& table); // the next that touches it
void fail(int nth);              // the nth from now
bool hasStruck();
QString victim(); // the statement that failed
void rest();

inline std::function<void()> strike; // lets it reach the database and fail there

QString contents(); // of all tables, as text to compare
} // namespace Saboteur
