/*
 * A small modal dialog that makes sure a reason is given. The list offers the stored reasons, the
 * picture button fetches one from the window of reasons, and free text is accepted too; confirm()
 * checks whatever stands in the field.
 */
#include "ledger/ledgers/w_car_cw_frzsm.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

static WindowClass<w_car_cw_frzsm> w_car_cw_frzsm_("w_car_cw_frzsm");

w_car_cw_frzsm::w_car_cw_frzsm() {
    setKind(Response);
    Title("反入账说明");
    Resize(1484, 584);
    centre();
    cb_1.Default(true);
    cb_2.Cancel(true);
    pb_1.setToolTip("原因列表");

    ddlb_1.AllowEdit(true);
    auto reasons = sqlca.Open("select distinct frzyy from BA_qxqp_repair_frzyy_info where frzyy <> ''");
    String reason;
    while (reasons.Fetch(reason))
        ddlb_1.AddItem(reason);

    pb_1.clicked += [this] {
        OpenWithParm("w_basic_frzyy_info_list", ClassName(), this);
        // An empty answer means that nothing was picked, and what was typed is kept.
        if (!Message.StringParm.isEmpty())
            ddlb_1.Text(Message.StringParm);
        ddlb_1.SetFocus();
    };
    cb_1.clicked += [this] { confirm(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_car_cw_frzsm::confirm() {
    const String reason = Trim(ddlb_1.Text());
    if (reason.isEmpty()) {
        MessageBox("提示", "请输入或选择反入账说明。");
        ddlb_1.SetFocus();
        return;
    }
    // Len is compared with 200 where the message says 100 Chinese characters, so one of them
    // counts as two.
    if (Len(reason) > 200) {
        MessageBox("提示", "反入账说明太长，最多 100 个汉字。");
        ddlb_1.setFocus(); // the text stays to be shortened
        return;
    }
    CloseWithReturn(*this, reason);
}
