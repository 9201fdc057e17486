#pragma once

#include "runtime/values/values.h"

// Where documents of one kind are stored, and how their numbers begin.
struct NumberSeries {
    QString prefix, table, column;

    // Prefix, date, operator and a serial that runs on from the operator's highest number.
    String next(const DateTime& date) const;
    bool isTaken(const String& number) const;
};
