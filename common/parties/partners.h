#pragma once

#include "runtime/values/values.h"

// A kind of business partners: the table that keeps them, and how their codes are drawn.
struct Partners {
    QString prefix; // of the codes: QXKH-240305-01-0001
    QString table;
    QString code, name, address; // columns
    QString enteredBy;           // column of the operator's name; "" where the system draws no codes
    QString taxNumber, bank;     // columns that suppliers have

    String nextCode() const; // today's by the server's clock, counted for each operator
    bool isTaken(const String& code) const;

    static const Partners repairCustomers, retailCustomers, vehicleCustomers, suppliers;
};
