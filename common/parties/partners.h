#pragma once

#include "runtime/values/values.h"

#include <vector>

// A kind of business partners: the table that keeps them, and how their codes are drawn.
struct Partners {
    QString prefix; // of the codes: QXKH-240305-01-0001
    QString table;
    QString code, name, address; // columns
    QString enteredBy;           // column of the operator's name; "" where the system draws no codes
    QString taxNumber, bank;     // columns that suppliers have

    // Documents that name partners by their codes
    struct Document {
        QString table, code;
        QString word, draft; // of those that are still to be booked: what they are called, and the condition
    };
    std::vector<Document> documents;

    bool owns(const String& code) const; // by its beginning
    String nextCode() const;             // today's by the server's clock, counted for each operator
    // By a partner, or by documents of one who is gone
    bool isTaken(const String& code) const;

    static const Partners repairCustomers, retailCustomers, vehicleCustomers, suppliers;
};
