/*
 * Lists running balances by party and leads from one of them to its items. The search matches mark
 * and name as patterns, and ue_find() hands the party of the current row to the detail window,
 * whether that has to be opened or is open already.
 */
#include "ledger/ledgers/w_general_ledger.h"

#include "ledger/ledgers/w_detail_ledger.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/values/width.h"

w_general_ledger::w_general_ledger(const LedgerKind& kind)
    : w_ledger(kind.general.title, kind.general.object, 424), kind(kind) {
    dw_button.of_add("明细账", "ue_find", "明细账");
    dw_button.of_add();
    dw_button.of_add("打印", "ue_print", "打印");
    dw_button.of_add("导出", "ue_daochu", "导出");
    dw_button.of_add("排序", "ue_sort", "排序");
    dw_button.of_add();
    dw_button.of_add("关闭", "ue_close", "关闭");

    for (StaticText* const label : {&st_1, &st_2})
        label->Align(Qt::AlignRight);
    st_3.TextColor(Look::faint);
    dw_1.sayWhenEmpty("请先点“检索”，再选中一行，点“明细账”。");
    sle_1.SetFocus();
    cb_1.Default(true);
    cb_1.clicked += [this] {
        const long shown = dw_1.RowCount();
        dw_1.Retrieve("%" + halfWidth(Trim(sle_1.Text()).text()) + "%", "%" + Trim(sle_2.Text()) + "%");
        dw_1.askedFor({{this->kind.markLabel, sle_1.Text()}, {this->kind.general.nameLabel, sle_2.Text()}});
        if (dw_1.RowCount() > shown)
            dw_1.ScrollToRow(1);
    };
}

void w_general_ledger::ue_sort() {
    // Noted before sorting, because the current row may move with its data. If row 1 ends up as
    // row 7, the selection returns to the top; a row further down that was current stays so.
    const bool isFirst = dw_1.GetRow() == 1;
    w_ledger::ue_sort();
    if (isFirst && dw_1.GetRow() > 1) // nobody has chosen it
        dw_1.ScrollToRow(1);
}

void w_general_ledger::ue_find() {
    if (!dw_1.requireRow())
        return;
    const long row = dw_1.GetRow();
    const LedgerParty party{dw_1.GetItemString(row, kind.general.party), dw_1.GetItemString(row, kind.general.mark)};
    // Asked before OpenWithParm, as afterwards the window exists in either case. One already open
    // is told the party directly through showAll(). The cast relies on ledgers.cpp registering
    // this name for w_detail_ledger.
    Window* const open = openWindow(kind.detail.window);
    OpenWithParm(kind.detail.window, party, this);
    if (open) // it only came to the front
        static_cast<w_detail_ledger*>(open)->showAll(party);
}
