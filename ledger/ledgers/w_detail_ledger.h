#pragma once

#include "ledger/ledgers/ledgers.h"
#include "ledger/ledgers/w_ledger.h"

// The booked items. What can be done with one of them is in its menu.
class w_detail_ledger : public w_ledger {
    Q_OBJECT

public:
    explicit w_detail_ledger(const LedgerKind& kind);

    void showAll(const LedgerParty& party); // from the first item on

private:
    const LedgerKind& kind;
    const int left = kind.hasList ? 749 : 0;
    const int behind = left + (kind.hasList ? 2315 : 2590); // the mark: numbers of suppliers are longer than plates
    const QString nobody = "无" + kind.detail.nameLabel.chopped(1); // in the field of the name: items without one

public:
    DropDownListBox ddlb_1{this, {kind.detail.title, ""}, {196, 228, 549, 88}};
    StaticText st_5{this, "报表", {46, 240, 130, 64}};
    StaticText st_3{this, "日期从", {left + 30, 240, 240, 64}};
    uo_comctl_datetime uo_1{this, {left + 290, 228, 570, 88}};
    StaticText st_4{this, "到", {left + 870, 240, 90, 64}};
    uo_comctl_datetime uo_2{this, {left + 970, 228, 480, 88}};
    StaticText st_1{this, kind.markLabel, {left + 1470, 240, 320, 64}};
    SingleLineEdit sle_1{this, "", {left + 1810, 228, behind - left - 1830, 88}};
    StaticText st_2{this, kind.detail.nameLabel, {behind, 240, 320, 64}};
    SingleLineEdit sle_2{this, "", {behind + 340, 228, 600, 88}};
    CommandButton cb_1{this, "检索", {behind + 980, 222, 340, 100}};

public slots:
    void open() override;
    void ue_search();
    void ue_fukuan(); // what is left to pay on the item
    void ue_insert() override;
    void ue_frz(); // takes it off the books, its document is unposted again
    void ue_delete() override;

protected:
    uo_comctl_datetime* lastDay() override { return &uo_2; }

private:
    void search();
    void show(const LedgerParty& party); // in the period
    void retrieveAlone();
    void leaveUntouched(); // of its fields, the one that another party was not typed into
    void tellAsked();      // what the fields say now
    void showMenu();

    // The one party or vehicle in the grid. Searching again stays with it until one of the fields is changed.
    struct Alone {
        LedgerParty party;
        QString items;     // its condition
        String mark, name; // in the fields
    };
    std::optional<Alone> alone;

    // The current item
    String text(const QString& column) const;
    OpenItem seen() const;
    LedgerParty party() const;
    bool requireItem();                                               // to take back, or says that there is none
    bool confirmTakingBack(const QString& caption, QString question); // false, too: he was told why not
    bool takeBack(const String& why);
    void explain(DataStore& log, const String& why) const;
    bool hasChanged(const OpenItem& seen) const; // by somebody else
};
