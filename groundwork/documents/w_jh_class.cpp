#include "groundwork/documents/w_jh_class.h"

#include "groundwork/documents/offersaving.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

w_jh_class::w_jh_class() {
    Title("单据");
    Resize(3653, 2020);
    for (u_dw* const hidden : {&dw_3, &dw_4, &dw_5, &dw_time})
        hidden->Visible(false);

    dw_button.of_add("wtb_new.bmp", "新单", "ue_insertdw1", "Insert");
    dw_button.of_add("wtb_add.bmp", "增加明细", "ue_insertdw2", "在最后一行按向下键");
    dw_button.of_add("wtb_del.bmp", "删除明细", "ue_deletedw2", "删除当前明细");
    dw_button.of_add("wtb_del.bmp", "删除", "ue_delete", "Delete");
    dw_button.of_add();
    dw_button.of_add("wtb_save.bmp", "保存", "ue_save", "F12");
    dw_button.of_add("wtb_check.bmp", "入账", "ue_fk", "F4");
    dw_button.of_add("wtb_print.bmp", "打印", "ue_print", "F8");
    dw_button.of_add();
    dw_button.of_add("wtb_find.bmp", "查找", "ue_find", "F3");
    dw_button.of_add("wtb_refresh.bmp", "刷新", "ue_retrievedw1", "F5");
    dw_button.of_add();
    dw_button.of_add("wtb_exit.bmp", "关闭", "ue_close", "Esc");

    dw_1.getfocus += [this] { ii_win = 1; };
    dw_2.getfocus += [this] { ii_win = 2; };
    dw_2.belowlast += [this] {
        ue_insertdw2(true);
        return 1;
    };
}

void w_jh_class::open() {
    Script::post(this, [this] {
        ue_open();
        TriggerEvent("ue_zbs");
        dw_1.Retrieve(Date(1901, 1, 1), Date(2050, 1, 1));
    });
}

void w_jh_class::ue_open() {
    for (u_dw* const dw : {&dw_1, &dw_2, &dw_time})
        dw->SetTransObject(sqlca);
    ldw_child = dw_2.child("pjmc");
}

long w_jh_class::closequery() {
    if (!dw_1.hasChanges() && !dw_2.hasChanges())
        return 0;
    return offerSaving([this] { return ue_save(1) == 1; });
}

// What no control has used: while a cell is edited, Insert and Delete belong to its text.
void w_jh_class::key(long code, long) {
    static const std::map<long, const char*> commands = {
        {Keyboard::Esc, "ue_close"},     {Keyboard::Insert, "ue_insertdw1"},
        {Keyboard::Delete, "ue_delete"}, {Keyboard::F3, "ue_find"},
        {Keyboard::F4, "ue_fk"},         {Keyboard::F5, "ue_retrievedw1"},
        {Keyboard::F7, "ue_kucun"},      {Keyboard::F8, "ue_print"},
        {Keyboard::F12, "ue_save"},
    };
    if (code == Keyboard::F1)
        dw_1.popup_help_window({});
    else if (const auto found = commands.find(code); found != commands.end())
        TriggerEvent(found->second);
}

void w_jh_class::ue_find() {
    ue_prefind();
    OpenWithParm("w_query", istr_query, this);
}

void w_jh_class::ue_insertdw2(bool) { dw_2.enterRow(dw_2.InsertRow(0)); }

void w_jh_class::ue_presave() {
    const String code = dw_1.GetItemString(dw_1.GetRow(), "yw_code");
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (isModified(dw_2.GetItemStatus(row, 0)))
            dw_2.SetItem(row, "yw_code", code);
}

void w_jh_class::ue_sum() {
    Decimal total;
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        total += orZero(dw_2.GetItemDecimal(row, "sl") * dw_2.GetItemDecimal(row, "dj"));
    dw_1.SetItem(dw_1.GetRow(), "zje", total);
}

void w_jh_class::ue_deletedw1() {
    if (dw_1.GetRow() > 0)
        remove([this] {
            while (dw_2.RowCount() > 0)
                dw_2.DeleteRow(1);
            dw_1.DeleteRow(0);
        });
}

void w_jh_class::ue_deletedw2() {
    if (dw_2.GetRow() > 0)
        remove([this] { dw_2.DeleteRow(0); });
}

// What is stored goes at once, both controls together; while something else waits to be saved, with the save.
void w_jh_class::remove(const std::function<void()>& rows) {
    if (MessageBox("提示", "真的要删除这一行吗?", Icon::Question, Buttons::YesNo, 2) != 1)
        return;
    rows();
    if (dw_1.DeletedCount() + dw_2.DeletedCount() == 0 || dw_1.ModifiedCount() + dw_2.ModifiedCount() > 0)
        return;
    const Posted deleted = post(sqlca, [this](Posting& posting) {
        posting.save(dw_2);
        posting.save(dw_1);
    });
    if (deleted)
        return;
    MessageBox("提示", "数据删除失败" + deleted.why, Icon::StopSign);
    TriggerEvent("ue_retrievedw1"); // nothing else is lost
}
