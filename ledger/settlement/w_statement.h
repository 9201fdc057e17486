#pragma once

#include "ledger/documents/w_finance_document.h"
#include "ledger/settlement/openitems.h"
#include "runtime/window/commandbutton.h"

// Settles the open items of a customer: the clerk ticks them or types what is received and granted, saves, and
// audits, which books all of it at once.
class w_statement : public w_finance_document {
    Q_OBJECT

public:
    // What the statements of customers or suppliers have of their own.
    struct Kind {
        FinanceDocument document;
        const Books& books;

        QString openItems; // reads what a party hasn't settled, under the names of the line's columns

        // What messages say: 客户 or 供货商, 收 or 付
        QString partyWord, moneyWord;
        // Columns of the header and the lines
        QString party, partyName, address;
        QString method, kind;
        QString due, received, discounted, open; // of the item so far
        QString receipt, discount;               // with this statement
    };
    explicit w_statement(const Kind& statement);

private:
    const Kind& statement;

public:
    CommandButton cb_1{this, "全选", {4210, 460, 343, 112}};
    CommandButton cb_2{this, "反选", {4210, 612, 343, 112}};
    CommandButton cb_select{this, "...", {1417, 372, 137, 96}};

    // 1: the amount fits the line; 0: it doesn't, and the user was told.
    int wf_check_input_dwrow(const String& as_dwo_name, const Decimal& ad_money, long al_row);

public slots:
    void ue_saveall(); // and offers the audit
    long ue_save(long abswitch) override;
    long ue_checkdate(); // 1: no line settles more than is open
    void ue_sh() override;
    void ue_other() override; // adds what was settled to what the lines show

protected:
    void showAudited(bool audited) override;

private:
    void pick();
    void take(const DataStore& items, const String& party);
    long changing(long row, const QString& column, const String& data);
    void tickAll(bool ticked);
    void tick(long row, bool ticked);
    void sum();

    bool accept();                                            // what is being typed
    bool isFilled(const QString& column, const String& name); // or the user is told
    bool tidy();                                              // drops lines that settle nothing; false: none is left
    void payBy(const String& method);
    StatementLine line(long row) const;
    Decimal amount(long row, const QString& column) const; // 0 when it was emptied
};
