#pragma once

#include "runtime/values/values.h"

#include <vector>

class Books;
class Posting;

// A kind of business partners: the table that keeps them, and how their codes are drawn.
struct Partners {
    QString prefix; // of the codes: QXKH-240305-01-0001
    QString table;
    QString code, name, address; // columns
    QString enteredBy;           // column of the operator's name; "" where the system draws no codes
    QString taxNumber, bank;     // columns that suppliers have

    // Documents name partners by their codes, some by their names alone. The first are the items of the books.
    struct Document {
        QString table, code, party;
        QString word, draft; // of those that are still to be booked: what they are called, and the condition
        QString due;         // what a draft must say, too, before money is owed for it; "": nothing
    };
    std::vector<Document> documents;
    const Books* books = nullptr;

    bool owns(const String& code) const; // by its beginning
    String nextCode() const;             // today's by the server's clock, counted for each operator
    // By a partner, or by documents of one who is gone
    bool isTaken(const String& code) const;

    // Counts the open items or the drafts of the partner with a code. What is known by a name alone is his, unless
    // another card has that name.
    QString countOf(const Document& document, bool isDue) const;
    // What names a partner by his name alone and isn't booked yet follows him to another one.
    void rename(Posting& posting, const String& code, const String& before, const String& now) const;

    static const Partners repairCustomers, retailCustomers, vehicleCustomers, suppliers;
};
