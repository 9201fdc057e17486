#pragma once

#include "common/structures.h"
#include "groundwork/grids/u_dw.h"
#include "ledger/settlement/settlement.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"

#include <set>

// Takes at the counter what a customer still owes for one document: saves, audits and prints the statement in one
// step. It is opened with a st_fk and answers nothing. The head of the statement is kept out of sight.
class w_car_cw_ysjsd_customer_public : public Window {
    Q_OBJECT

public:
    w_car_cw_ysjsd_customer_public();

    CommandButton cb_3{this, "打印单据", {992, 1460, 352, 104}};
    CommandButton cb_2{this, "取消", {2489, 1456, 315, 112}};
    CommandButton cb_1{this, "保存", {2142, 1456, 315, 112}};
    StaticText st_1{
        this, "温馨提示：本次没有收完的款，以后可以在“财务 - 客户结算单”中选择这位客户结算。", {96, 104, 2734, 100}};
    DataWindow dw_2{this, "dw_car_cw_ysjsd_customer_public_detail", {105, 344, 2700, 984}};
    u_dw dw_1{this, "dw_car_cw_ysjsd_customer_public_total", {0, 1676, 3973, 636}};
    StaticText st_sh{this, "已    审    核", {96, 1456, 700, 112}};
    CommandButton cb_select{this, "...", {3163, 1616, 137, 96}};
    GroupBox gb_1{this, "结算单收款说明", {64, 36, 2771, 212}};
    GroupBox gb_2{this, "客户付款情况", {64, 276, 2771, 1084}};

    String wf_get_code() const { return document.nextNumber(); }

public slots:
    void open() override;
    long closequery() override; // asks before typed amounts are dropped
    void ue_open();             // a new statement; what is on screen is dropped
    void ue_add();
    void ue_saveall();
    void ue_save();
    void ue_sh();
    void ue_other() { settlement.showSettled(); }
    void ue_delete();
    void ue_find();
    void ue_print();
    void ue_close() { Close(*this); }

private:
    void settle(); // saves, audits and offers to print
    void pick();
    Decimal amount(long row, const String& typed) const;
    void typing(long row, const QString& column, const String& text);
    void payRest(long row, const Decimal& discount);
    using Cell = std::pair<qint64, QString>; // item and column
    Cell cell(long row, const QString& column) const;
    bool isTyped(long row, const QString& column) const { return typed.contains(cell(row, column)); }
    bool isPayable(); // method and number are filled
    bool isCustomerKnown() const;
    bool isMeant() const;                      // asks where money moves that needn't
    using Words = std::pair<QString, QString>; // caption and text
    void save(const QString& field, const Words& saved, const Words& failed);
    bool saveAll();
    void showState();

    st_fk ist_fk;
    std::set<Cell> typed; // amounts
    Document document{counterSettlement.document, dw_1, dw_2};
    Settlement settlement{counterSettlement, document};
};
