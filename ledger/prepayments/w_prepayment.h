#pragma once

#include "common/books/books.h"
#include "ledger/documents/partychoice.h"
#include "ledger/documents/w_finance_document.h"

// What prepayments or fees of customers or suppliers have of their own. Each line is an item of the books.
struct PrepaymentKind {
    struct Money { // by the 收支方式 of the header
        QString direction;
        QString code, word; // of the item
        int sign;           // 1: the party owes it; for suppliers: it is owed to them
    };

    DocumentKind document;
    PartyChoice party;
    const Books& books;
    std::vector<Money> money;

    // Columns of the line
    QString amount, code, word; // as typed; the others show what it is
    QStringList due, dates;     // signed amounts; when it happened
    QString maker;              // "": there is none

    DocumentFace face;
    QString audited; // what is said then
};

// Money paid in advance, or a fee. The clerk chooses the party and types one amount; the audit books it. A document of
// another program may have several lines.
class w_prepayment : public w_finance_document {
    Q_OBJECT

public:
    explicit w_prepayment(const PrepaymentKind& kind);

public slots:
    long ue_save(long abswitch) override;
    void ue_sh() override;
    void ue_print() override; // as a receipt, so the audit is offered before

protected:
    bool prepare() override;
    QString effectOfAudit() override;

private:
    void pick();
    bool isComplete(); // or the user is told what is missing
    bool refuseAmount(long line, const QString& why);
    void showOwed();                                          // as the amount of stored lines
    bool isAdvance() const { return kind.money.size() == 1; } // a fee goes either way
    const PrepaymentKind::Money* money() const;               // null: not chosen yet
    Decimal amountOf(long line) const;                        // as typed; 0: none yet
    void derive();                                            // the lines and their total from what the clerk sees
    void derive(long line);
    Decimal due() const { return orZero(dw_1.GetItemDecimal(dw_1.GetRow(), "bcje")) * money()->sign; }
    // In the header, where it is no change of its own; `more`: than what the lines hold
    void showTotal(const Decimal& more = 0);

    const PrepaymentKind& kind;
};
