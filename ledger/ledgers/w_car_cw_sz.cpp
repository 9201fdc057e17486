/*
 * Shows the cash journal for a period, summed up or in detail. The list picks the layout and the
 * button reads the data, starting from the first of the month.
 */
#include "ledger/ledgers/w_car_cw_sz.h"

#include "runtime/look/look.h"

static WindowClass<w_car_cw_sz> w_car_cw_sz_("w_car_cw_sz");

w_car_cw_sz::w_car_cw_sz() : w_ledger("财务日记账", "dw_car_repair_cw_sz_huizong", 424) {
    dw_button.of_add("导出", "ue_daochu", "导出");
    dw_button.of_add();
    dw_button.of_add("自定义打印", "ue_print", "自定义打印");
    dw_button.of_add();
    dw_button.of_add("打印单据", "ue_printview", "打印单据");
    dw_button.of_add();
    dw_button.of_add("关闭", "ue_close", "关闭");

    st_1.Align(Qt::AlignRight);
    st_2.Align(Qt::AlignCenter);
    uo_1.style(uo_comctl_datetime::ShowNone);
    uo_1.date(firstOfMonth());
    st_3.TextColor(Look::faint);
    ddlb_1.SelectItem(1);
    ddlb_1.SetFocus();
    cb_1.Default(true);
    cb_1.clicked += [this] {
        // The period is read from the fields at each click, and its wording goes along to
        // askedFor() so that both describe the same days.
        const Period period(uo_1, uo_2);
        dw_1.Retrieve(period.first, period.next);
        askedFor({{"日期", period.words}});
    };
    ddlb_1.selectionchanged += [this](long) {
        // Any text other than the summary's gives the detailed layout.
        dw_1.setDataObject(ddlb_1.Text() == "日记账汇总表" ? "dw_car_repair_cw_sz_huizong"
                                                           : "dw_car_repair_cw_sz_mingxi");
    };
}
