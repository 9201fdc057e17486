#pragma once

#include "common/books/openitem.h"
#include "common/parties/partners.h"
#include "common/texts.h"
#include "runtime/datawindow/posting.h"

#include <QStringList>
#include <optional>

// The books of the customers or of the suppliers: their items, one for each document that is owed for, and the
// running balance, which at any time is the sum of the booked items. An item is booked once it has a status; one of
// a document that isn't audited yet has none and counts nowhere.
//
// The verbs belong inside a posting. Each writes the item, the running balance and the word on the document that the
// item stands for, or throws a Fault, which ends the posting and says why.
class Books {
public:
    static const Books customers, suppliers;

    // An item on which nothing is paid yet
    struct NewItem {
        String code, party, plate;
        String document, kind;
        DateTime date;
        Decimal due;
    };
    // Stores an item and books it.
    void add(Posting& posting, const NewItem& item, const String& status) const;
    // Books an item that has been stored without a status. A document is booked once.
    void book(Posting& posting, const Long& item, const String& status) const;
    // Books money and discount on an item that still is as it was seen. At 0 it is closed. The item says how it was
    // paid in the end; money paid in advance keeps the way it came.
    void settle(Posting& posting, const OpenItem& seen, const Decimal& money, const Decimal& discount,
                const String& method = "") const;
    // Takes an item off the books as if it had never been there, while it still is as it was seen. A document whose
    // audit booked it can then be corrected and audited again. What a statement set off against others stays.
    void takeBack(Posting& posting, const OpenItem& seen) const;
    // Makes such a document unaudited; false: it is already.
    bool reopen(Posting& posting, const String& document, const String& kind) const;

    // Assignments to a work order that gets this state: the days on which it was finished and settled.
    static QString daysOfOrder(const QString& state);

    // What is booked under a supplier's name alone becomes his who has it. So does, when the posting ends, what is
    // booked under the name that he has by then.
    void adopt(Posting& posting, const String& code, const String& name) const;
    // A customer's opening amount hangs on his name, so it follows him to another one.
    void moveOpening(Posting& posting, const String& before, const String& now) const;
    // Gives an item the code of its party, if it was booked without one.
    void assign(Posting& posting, const Long& item, const String& code) const;

    struct Holder { // of an account, as documents and items name him
        String code, name, plate;
    };
    // What a party owes: its opening amount and what is open on its booked items. A party is found by its code, else
    // by its name and plate; without any it is nobody and owes nothing. The vehicles of one owner are one party.
    Decimal owed(const Holder& party) const;
    Decimal openingOf(const Holder& party) const;
    // What is open of it on other items, which a statement could set off; below 10 yuan nobody writes one. Who is
    // called as anybody may be has one card alone.
    Decimal openBeside(const Long& item, const Holder& party) const;

    // An item, whose it is and what it stands for
    struct Entry : OpenItem {
        Holder party;
        String document, kind, status;
        Decimal total; // of the document when it was booked; null: as much as is due

        bool isBooked() const { return !isBlank(status); }
        bool isPaid() const { return isClosed() || status.text().trimmed() == "已付清"; } // other programs leave a rest
    };
    std::optional<Entry> item(const Long& identity) const; // none when it isn't on the books
    // The booked item of a document, none when it isn't booked. Kinds that mean the same document count as one.
    std::optional<Entry> itemOf(const String& document, const String& kind) const;
    // The open items that a party has for a document, those under its name alone included. There may be several:
    // documents of other programs share numbers. Those of the date come first.
    std::vector<Long> openItemsOf(const String& document, const String& kind, const Holder& party,
                                  const DateTime& date) const;
    // The condition for items that are booked and not settled. What was paid at the counter is 付讫, even beyond its
    // total, and open while it has a rest.
    QString isOpen() const;
    QString left() const; // on an item, in SQL
    struct TakingBack {
        Decimal settled; // by audited statements
        QString whyKept; // "": the item can be taken back
    };
    TakingBack takingBack(const Long& item) const; // what to know before
    // Of a party, "" where names alone are known. Who is called otherwise by now is known by his latest item.
    String codeOf(const String& name) const;

    // A document as it is stored; none: it isn't kept here, or is gone. Its plate is called as that of the items.
    struct Document {
        String party, code, plate;
        Decimal lines; // what they come to; null: nothing yet
        Decimal total; // in cents; where other programs left it out, of its lines; null: there is none yet
    };
    std::optional<Document> document(const String& number, const String& kind) const;
    // What to tell when the item was booked at another total than its document has now, "" otherwise
    QString whyOutdated(const Entry& item, const QString& called = "这张单据") const;
    QString takeBackFirst() const;                                  // advice, without a full stop
    QString debt(const String& party, const Decimal& due) const;    // who owes whom so much, without a full stop
    QString newDebt(const String& party, const Decimal& due) const; // the same, and where it is paid

    // Makes the running balances anew from what the items were due, discounted and received.
    void balance() const;
    // Lines of audited statements that don't know their items yet find them by what they say.
    void linkStatements() const;

    // The documents behind the items, and the words that tell how far one is paid.
    struct Source {
        QStringList kinds; // of the items that stand for it
        QString table, number, column;
        QString unposted, unpaid, partlyPaid, paid;
        QString paidAtOnce = paid; // when it is booked
        bool isWorkOrder = false;  // which also has a state of its own
        bool marksPartRefunds = false;
        QString party, code; // columns of the document; none: it keeps neither these nor a total
        QString lines;       // what its lines come to, in SQL; the document is a

        bool has(const String& kind) const { return kinds.contains(kind.text().trimmed()); }
    };

    const QString ledger; // as the menu calls it

    // Columns of the items
    struct Items {
        QString table, code, party, plate, document, kind, status;
        QString due, received, discounted, open;
        QString total;    // of the document when it was booked
        QString incurred; // due less discounts, where it is kept apart
        QString date, method;
        QString before, after; // balance of the party
        QString advance;       // kind of money paid in advance
    } const items;

    // The running balance: a row for each plate of a customer, one for each supplier
    struct Balances {
        QString table, identity, code, party, plate;
        QString incurred, settled, left, before, after;
        QString first; // total of the first document
    } const balances;

    // Where the parties' opening amounts are kept; customers are known there by name alone
    struct Masters {
        QString table, code, party, opening;
        const Partners* vehicles = nullptr; // cards, several of which may be one owner's
        const Partners* keeper = nullptr;   // of all the parties; null: their codes tell
    } const masters;

    const std::vector<Source> sources;

    // Statements that settle items
    struct Statements {
        QString name; // as the menu calls them
        QString table, lines;
        QString number, party; // columns of a line: its statement, and the name on the item
        QString fee;           // the document that makes up for what can't be taken back
        QString credit, debt;  // how messages call what they could set off
    } const statements;

    // Documents whose audit books an item
    struct Audited {
        QStringList kinds; // of the items
        QString table, number;
        QString flag = "by_5", auditor = "shr", date = "sh_date";
        bool isLine = true; // the item is the document's only line and stays with it
    };
    const std::vector<Audited> audited;
    const Audited* auditedAs(const String& kind) const; // null: its document is booked without an audit

private:
    bool isOwedToUs(const Decimal& due) const { return (this == &suppliers) == bool(due < 0); }
    struct Share;
    Share shareOf(const Holder& party) const;
    Share shareOfSupplier(const Holder& party) const;
    Share shareOfCustomer(const Holder& party) const;
    // Whose items count together: a supplier's by his code, or by a name that leads to none; a customer's by name and
    // plate
    Holder accountOf(const Holder& party) const;
    // The same, once what is booked under the name alone has got the code that it leads to
    Holder ownAccountOf(const Holder& party) const;
    QString nameOf(const Holder& account) const;
    // Has the balance of an account added up anew when the posting ends: his booked items decide, whoever wrote them.
    void addUpAtEnd(Posting& posting, const Holder& party) const;
    void addUp(const Holder& account) const;
    // In the balances of the suppliers only one can have a name. Who has none, or one that is another's, is called by
    // his code there.
    QString calledByCode(const String& code) const;
    void freeName(const String& name) const;
    Long addBalance(Holder account, bool hasCard, const Decimal& first) const;
    void claim(const String& code, const String& name) const;
    void leaveBehind(const Holder& owner) const;
    void requireRoom(const Entry& entry) const;

    // Ends the posting when it fails; false: it hit no row.
    static bool execute(const QString& sql, const u_transaction::Values& values = {});
    std::optional<Entry> find(const Long& item) const; // booked or not
    Entry read(const Long& item) const;                // ends the posting when it is gone
    QString isAsSeen() const;                          // the condition, for what is due, received and discounted
    QStringList kindsOf(const String& kind) const;

    enum class Word { Unposted, Booked, Settled };
    void mark(const Entry& entry, Word word) const;
};
