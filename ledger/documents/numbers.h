#pragma once

#include "runtime/values/values.h"

// Where documents of one kind are stored, and how their numbers begin.
struct NumberSeries {
    QString prefix, table, column;

    // The next free number: prefix, date, operator and a serial that runs on from the operator's highest number.
    // Nobody else is kept from drawing it, too, so a save that finds it taken draws again.
    String next(const DateTime& date) const;
    bool isTaken(const String& number) const;
};
