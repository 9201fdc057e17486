/*
 * Sets up a report window over voucher lines: the constructor lays out the search fields and
 * button and names the data object, and a click on the button runs retrieve(), which hands the
 * period and both texts to dw_report and then tells it, in words, what was asked for.
 */
#include "ledger/vouchers/w_car_cw_pz_find.h"

#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "runtime/values/functions.h"

static WindowClass<w_car_cw_pz_find> w_car_cw_pz_find_("w_car_cw_pz_find");

w_car_cw_pz_find::w_car_cw_pz_find()
    : w_report_class({{"导出", "ue_daochu", "导出"},
                      {},
                      {"自定义打印", "ue_print", "自定义打印"},
                      {},
                      {"打印单据", "ue_printview", "打印单据"},
                      {},
                      {"关闭", "ue_close", "关闭"}}) {
    Title("凭证报表统计");
    Resize(4741, 2648);
    Maximized(true);
    st_2.Text("到");
    for (StaticText* const label : {&st_3, &st_4})
        label->Align(Qt::AlignRight);
    sle_1.SetFocus();
    cb_1.Text("检索");
    cb_1.Move(3420, cb_1.Y());
    cb_1.clicked += [this] { retrieve(); };
    dw_report.setDataObject("d_car_repair_cw_find");
}

void w_car_cw_pz_find::retrieve() {
    // Read as a pattern, the %% of an empty field fits any text; " 12 " gives %12%.
    const auto containing = [](const SingleLineEdit& field) { return "%" + Trim(field.Text()) + "%"; };
    const Period period = this->period();
    dw_report.Retrieve(period.first, period.next, containing(sle_1), containing(sle_2));
    dw_report.askedFor({{"日期", period.words}, {"单号", sle_1.Text()}, {"会计科目", sle_2.Text()}});
}

void w_car_cw_pz_find::ue_printview() { gf_dw_printpreview_popup(dw_report); }
