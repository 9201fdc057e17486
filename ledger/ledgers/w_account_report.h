#pragma once

#include "groundwork/documents/w_report_class.h"

// Accounts of customers or suppliers in a period: what they owe, have paid and paid in advance.
class w_account_report : public w_report_class {
    Q_OBJECT

public:
    struct Kind {
        QString title, party;
        struct Report {
            QString name, object;
            QString note = {}; // what isn't in it
        };
        std::vector<Report> reports;
        QString first;  // object shown before one is chosen
        bool nameFirst; // among the arguments
    };
    explicit w_account_report(const Kind& kind);

private:
    const Kind& kind;

public:
    StaticText st_4{this, "报表", {46, 240, 130, 64}};
    DropDownListBox ddlb_1{this, {}, {196, 228, 560, 88}};
    StaticText st_3{this, kind.party, {2470, 240, 240, 64}};
    SingleLineEdit sle_1{this, "", {2730, 228, 640, 88}};
    StaticText st_5{this, "", {46, 344, 4200, 64}};

public slots:
    void ue_print() override; // under the name of the report

private:
    void choose();
    void retrieve();
};
