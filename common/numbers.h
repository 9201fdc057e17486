#pragma once

#include "runtime/values/values.h"

// Numbers of documents and codes of customers and suppliers end in a serial of four digits. `last` is the one to
// count on from. Nobody else is kept from drawing the next one, too, so a save that finds it taken draws again.
String nextNumber(const QString& table, const QString& column, const String& beginning, const String& last);
bool isTaken(const QString& table, const QString& column, const String& number); // "" never is
