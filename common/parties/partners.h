#pragma once

#include "runtime/values/values.h"

#include <vector>

class Books;
class DataStore;
class Posting;

// A kind of business partners: the table that keeps them, and how their codes are drawn.
struct Partners {
    QString prefix; // of the codes: QXKH-240305-01-0001
    QString table;
    QString code, name, address; // columns
    QString enteredBy;           // column of the operator's name; "" where the system draws no codes
    QString taxNumber, bank;     // columns that suppliers have
    QString plate;               // column of the vehicle, where each has a card; the cards of one name are one owner's
    const Partners* meantFirst = nullptr; // by a name that both have

    // What names partners. The first are the items of the books.
    struct Document {
        QString table, code, party, plate; // columns; "": it says none
        QString word, draft; // of those that are still to be booked: what they are called, and the condition
        QString due;         // what a draft must say, too, before money is owed for it; "": nothing
    };
    std::vector<Document> documents;
    const Books* books = nullptr;

    // Whether these are the customers that a code belongs to: by its beginning. Other programs begin theirs as they
    // like; such a code belongs to whoever alone has it. Who has it in several lists under one name is one person and
    // belongs to the first.
    bool owns(const String& code) const;
    bool isOurs(const String& code) const; // as the system draws them here
    String nextCode() const;               // today's by the server's clock, counted for each operator
    // By a partner, or by documents of one who is gone
    bool isTaken(const String& code) const;

    // The condition by which a document b belongs to a card a: by its code; without one by name and plate together. The
    // name decides alone where the document says no plate, and only one has it. The rule stands in other words, for
    // their own purposes, in Party::ofOwner, Books::owed, Books::openItemsOf and the objects d_open_customer_items and
    // d_open_supplier_items.
    QString isHis(const Document& document, const QString& a = "a", const QString& b = "b") const;
    // Counts what is open or waits to be booked of the partner with a code.
    QString countOf(const Document& document, bool isDue) const;
    // Before a card gets another name or plate: what belongs to it without a code gets the code, and what isn't booked
    // yet the new name. So does whatever knows him by his name alone, which may be taken off the books again.
    void keepDocuments(Posting& posting, const String& code, const String& newName) const;
    // Before the card of a customer is stored: under another name he keeps these, and his opening amount, which nobody
    // else takes over.
    void rename(Posting& posting, const DataStore& card) const;
    bool isOnly(const String& code, const String& name) const; // whom a name alone means

    static const Partners repairCustomers, retailCustomers, vehicleCustomers, suppliers;
};
