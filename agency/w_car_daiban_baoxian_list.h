#pragma once

#include "groundwork/lists/w_base_template_basic_list.h"

class Posting;

// The insurances arranged for customers. An audited one is owed for.
class w_car_daiban_baoxian_list : public w_base_template_basic_list {
    Q_OBJECT

public:
    w_car_daiban_baoxian_list();

    u_dw dw_print{this, "dw_car_daiban_baoxian_list_print", {0, 196, 3022, 1472}}; // the rows on paper

public slots:
    void ue_search_all_add() { filter({}); }
    void ue_search_uncheck() { filter({"未审核", "是否审核 = '0'"}); }
    void ue_search_check() { filter({"已审核", "是否审核 = '1'"}); }
    void ue_search_today_add();
    void ue_add() override;
    void ue_modify() override;
    void ue_print() override;
    void ue_check();
    void ue_uncheck();

private:
    void filter(const Limit& limit);
    void openCard(const String& model, const String& number);
    String text(const QString& column) const; // of the current row, null without one
    Decimal amount() const;                   // that it comes to

    bool isStillThere(); // the current record, as it is stored now; or says that it is gone
    // Asks about the current record, books, and shows the outcome.
    void confirm(const QString& step, const std::function<void(Posting&)>& book, const QString& success);
};
