#pragma once

#include "common/books/books.h"

// A party as a row of a ledger tells it: by name and a customer's plate, or by name and a supplier's code. Without a
// name, null, it is whoever has the mark.
struct LedgerParty {
    String name, mark;
};

// In what the ledgers of customers and suppliers differ.
struct LedgerKind {
    const Books& books;
    struct General {
        QString window, title, object;
        QString nameLabel;
        QString party, mark; // columns of a LedgerParty
        QString note;        // what its headings mean, what isn't in it, and how it gets there
    } general;
    struct Detail {
        QString window, title, object;
        QString nameLabel, tipOfFilter;
        QString ofParty; // items of :value_1 its name and :value_2 its mark
        QString ofMark;  // items of :value_2 alone
    } detail;
    QString markLabel;
    bool nameFirst; // among the arguments of the items
    bool hasList;   // a list of layouts, which holds one

    struct Action { // on an item
        QString event, caption;
        QString right = event; // the event or dialog that may be withheld
    };
    std::vector<Action> actions;
    QString settled[2];      // what statements did with its money, and with a refund
    QString payment;         // dialog that pays the rest of an item
    QString newPayment;      // dialog for money without a document; none: ue_insert shows the party alone
    QString usualKind;       // of such money, where the current item is a document's of its own: a fee or prepayment
    QStringList manualKinds; // of items that may be deleted though they have a document
    QString notManual;       // says that others may not
    QString explanation;     // dialog that asks why an item is taken back, for the log; none: nobody asks
};

extern const LedgerKind receivables, payables;
