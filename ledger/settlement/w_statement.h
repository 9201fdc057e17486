#pragma once

#include "ledger/documents/w_finance_document.h"
#include "ledger/settlement/settlement.h"
#include "runtime/window/commandbutton.h"

// What the windows of statements have of their own, besides the settlement.
struct StatementFace {
    struct Button {
        QString text;
        QRect place;
        bool ticks; // all lines, or none
    };

    DocumentFace document;
    Button first, second;
    QRect choose;                        // the button that chooses the party; none: it is part of the form
    QString moneyWord;                   // what messages say: 收 or 付
    std::pair<QString, QString> audited; // caption and text
    std::pair<QString, QString> unsaved; // the same, before the reason; "": the usual advice
    bool keepsAudited = false;           // no other party is chosen on an audited one
    // Checks amounts by the audit alone, which wants money on every line and isn't offered by the button to save.
    bool isPublic = false;
};

// Settles the open items of a customer or supplier: the clerk ticks them or types money and discounts, saves, and
// audits, which books all of it at once.
class w_statement : public w_finance_document {
    Q_OBJECT

public:
    w_statement(const SettlementKind& kind, const StatementFace& face);

private:
    const SettlementKind& kind;
    const StatementFace& face;

public:
    CommandButton cb_1{this, face.first.text, face.first.place};
    CommandButton cb_2{this, face.second.text, face.second.place};
    CommandButton cb_select{this, "...", face.choose};

    // 1: the amount fits the line; 0: it doesn't, and the user was told.
    int wf_check_input_dwrow(const String& as_dwo_name, const Decimal& ad_money, long al_row);

public slots:
    void open() override;
    void ue_saveall(); // and offers the audit
    long ue_save(long abswitch) override;
    long ue_checkdate(); // 1: no line settles more than is open
    void ue_sh() override;
    void ue_other() override { settlement.showSettled(); }

protected:
    bool prepare() override;
    void requireCurrent(Posting& posting) override { settlement.requireCurrent(posting); }
    void showState() override;
    void beginTyping() override;
    void beginReading() override;

private:
    bool pick(); // false: nobody was chosen, and nothing has changed
    bool mayTakeFrom(const Party& party);
    long changing(long row, const QString& column, const String& data);
    void tickAll(bool ticked);
    bool isPayable(); // method and number are filled
    bool isPaidThroughout();

    bool isTabbing = false; // through the lines, onwards
    Settlement settlement{kind, document};
};
