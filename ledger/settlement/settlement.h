#pragma once

#include "common/books/books.h"
#include "ledger/documents/partychoice.h"
#include "ledger/settlement/statementline.h"

// What the statements of customers or suppliers have of their own.
struct SettlementKind {
    DocumentKind document;
    PartyChoice party;
    const Books& books;
    QString openItems;         // reads what a party hasn't settled, under the names of the line's columns
    bool allowsDrafts = false; // several unaudited statements of a party
    bool restarts = false;     // choosing a party on a stored statement begins another
    // What to do when an item isn't what it was. A line left out would change what the others come to.
    QString whenChanged = "删除本单后重新结算";
    QString whenReversed; // asks whether %1 yuan go the other way

    // Columns of the lines
    QString method, name, kind;              // name: of the party, as it was booked
    QString due, received, discounted, open; // of the item so far
    QString status;
    QString receipt, discount; // with this statement
};

extern const SettlementKind customerSettlement, counterSettlement;

// Which of a party's open items are settled: all, those of one document, or just one.
struct SettledItems {
    String document;
    Long item = 0;
};

// The lines of a statement settle open items of one party; the audit books all of them at once.
class Settlement {
public:
    Settlement(const SettlementKind& kind, Document& document) : kind(kind), document(document) {
        document.completing += [this] { tidy(); };
    }

    // Puts the party on the document, and a line for each item that he hasn't settled. Chosen again, he keeps the lines
    // of items that are as they were, with what was typed there. false: nothing has changed, and the user was told why.
    bool take(Party party, const SettledItems& which = {});
    bool isStoredFor(const Party& party) const; // whoever is on screen by now
    QString nothingIsOpen() const;              // to be told

    StatementLine line(long row) const;
    void tick(long row, bool ticked); // settles all that is open but for the discount, or nothing
    void sum();                       // the head shows what the lines add up to …
    void showTotal();                 // … where that is no change of its own
    bool settlesAny() const;
    void tidy();                      // drops lines that settle nothing; the others have a method
    void showTicks();                 // of a stored draft that doesn't keep them
    void payBy(const String& method); // all lines

    // What was booked at other amounts than the documents have now, for a question; "": nothing
    QString whyOutdated() const;
    bool isMeant() const; // asks before an audit moves money the other way
    Posted audit();
    void showSettled(); // adds what was settled to what the lines show
    // Nobody has changed or settled the items since they were listed.
    void requireCurrent(Posting& posting) const;

private:
    String draftOf(const Party& party) const;       // its number, "": there is none
    QStringList unlisted(const Party& party) const; // what else there is of a party, to be told
    // With open items of which this is true, that have his name
    QString otherCards(const Party& party, const QString& condition) const;
    QString stateOf(const DataStore& rows, long row) const; // of an open item, or the one that a line settles
    void restore();                                         // whom it was stored for, and his lines
    void listItems(const DataStore& items, const Party& party);
    // The items that the lines settle, as they are now, or ends the posting
    void eachItem(Posting& posting, const QString& whenChanged,
                  const std::function<void(long row, const Books::Entry&)>& use) const;
    // That the line settles, as it is now and none of those settled already; none: somebody has changed it
    std::optional<Books::Entry> itemOf(long row, const std::vector<Long>& settled) const;
    Decimal amount(long row, const QString& column) const; // 0 when it was emptied
    Decimal total() const;

    const SettlementKind& kind;
    Document& document;
    DataWindow& lines = document.lines;
};
