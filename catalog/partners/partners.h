#pragma once

#include "runtime/values/values.h"

// A kind of business partners: the table that keeps them, and how their codes are drawn.
struct Partners {
    QString prefix; // of the codes: QXKH-240305-01-0001
    QString table;
    QString code;      // column of the code
    QString enteredBy; // column of the operator's name

    // The next free code: today's by the server's clock, counted for each operator. Nobody else is kept from
    // drawing it, too, so a save that finds it taken draws again.
    String nextCode() const;
    bool isTaken(const String& code) const;

    static const Partners repairCustomers, retailCustomers, suppliers;
};
