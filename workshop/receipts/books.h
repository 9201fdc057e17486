#pragma once

#include "runtime/values/values.h"

#include <QStringList>

// How customers' and suppliers' books name the same things. What one of them lacks has no name there.
struct Books {
    // An open item, and the table of them
    QString items;
    QString party, code, plate;
    QString due, discount, net, paid, open, opening, closing;
    QString method, status, kind;

    // The running balance
    QString balance; // DataWindow object, read by the party's name
    QString balanceParty, balanceCode, balancePlate;
    QString incurred, settled, left, before, after;

    // Where the latest closing balance is found; the first object that has rows counts.
    struct Ledger {
        QString object, closing;
    };
    std::vector<Ledger> ledgers;
    QString openingAmount; // of a party without any, by name
    QString codeOfParty;   // by name; none: only the opener knows it

    bool waivesCents = false; // the part of a total below one yuan is a discount from the start
};

extern const Books customers;
extern const Books suppliers;
