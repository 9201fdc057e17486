#pragma once

#include "ledger/settlement/statementline.h"
#include "runtime/datawindow/posting.h"

#include <QStringList>

// One open item, and what is settled of it.
struct SettledItem {
    Long identity; // 0: only party, document and kind are known, as a stored statement has them
    String party, document, kind;
    StatementLine amounts;
};

// The open items of customers or suppliers, and the documents that they stand for.
struct OpenItems {
    // Columns of the items
    QString table, party, document, kind, status;
    QString due, received, discounted, open;

    // Documents of these kinds get a word when a part of them or all is paid.
    struct Source {
        QStringList kinds;
        QString table, number;
        QString change; // of their columns; takes the word
        QString partlyPaid, paid;
    };
    std::vector<Source> sources;

    // Books what is settled and marks the document, which may be gone. Refuses when the item is gone or no longer
    // as it was when the statement took it.
    void settle(Posting& posting, const SettledItem& item) const;

private:
    Long identify(Posting& posting, const SettledItem& item) const;
};

extern const OpenItems customerItems;
