/*
 * Edits a list in memory and writes it when saved. The button bar dw_2 sends its button names to
 * press(), which raises the matching ue_ event or moves through the rows of dw_1. Adding, copying
 * and deleting change only the grid until ue_save() commits. Retrieving by button and closing both
 * go through keepChanges() first, because either would lose what is unsaved.
 */
#include "workshop/framework/w_fb_type.h"

#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"

static WindowClass<w_fb_type> w_fb_type_("w_fb_type");

w_fb_type::w_fb_type() {
    Title("供应商类型定义");
    Resize(3560, 1432);
    dw_2.buttonpressed += [this](const String& button) {
        press(button);
        return 1;
    };
    dw_1.keyenter += [this] { return dw_1.enterNextText([this] { ue_insert(); }); };
}

void w_fb_type::press(const String& button) {
    if (button == "button_retrieve" && keepChanges("提示"))
        return;
    if (button == "button_delete" && dw_1.isNewRow(dw_1.GetRow())) { // which needs no right
        ue_delete();
        return;
    }
    // Only names that raiseOf() doesn't know get past here, which leaves the four buttons for
    // moving.
    if (raiseOf(button))
        return;
    if (button == "button_first")
        dw_1.ScrollToRow(1);
    else if (button == "button_last")
        dw_1.ScrollToRow(dw_1.RowCount());
    else if (button == "button_next")
        dw_1.ScrollNextRow();
    else if (button == "button_prev")
        dw_1.ScrollPriorRow();
}

void w_fb_type::resize(long type, long width, long height) {
    win_respones_base::resize(type, width, height);
    dw_2.Resize(int(width), dw_2.Height());
    // The button bar keeps its height, and the list takes all that is left below its own top edge.
    dw_1.Resize(int(width), int(height) - dw_1.Y());
}

void w_fb_type::open() {
    win_respones_base::open();
    dw_1.SetTransObject(sqlca);
    ue_retrieve();
}

long w_fb_type::keepChanges(const String& caption) {
    if (!dw_1.hasChanges())
        return 0;
    // Success is judged by what is left unsaved and not by the answer of ue_save(), which is -1
    // also when there was nothing to write.
    const auto save = [this] {
        ue_save(0);
        return !dw_1.hasChanges();
    };
    return offerSaving(save, 3, caption);
}

long w_fb_type::ue_retrieve() { return dw_1.Retrieve(); }

long w_fb_type::appendRow() {
    const long row = dw_1.InsertRow(0);
    dw_1.enterRow(row);
    return row;
}

long w_fb_type::ue_insert() {
    appendRow();
    return 1;
}

long w_fb_type::ue_copy() {
    const long source = dw_1.GetRow();
    if (source < 1)
        return ue_insert();
    const long row = appendRow();
    dw_1.copyRow(source, row);
    // This comes after copyRow, so that filling in the copied values does not by itself count as
    // an edit.
    dw_1.SetItemStatus(row, 0, Buffer::Primary, NotModified);
    return 1;
}

long w_fb_type::ue_delete() {
    const long row = dw_1.GetRow();
    if (row < 1 || row > dw_1.RowCount())
        return -1;
    // A new row that nobody has touched has no name to show, so the question speaks of "this row"
    // instead.
    const QString name = dw_1.GetItemStatus(row, 0) == New ? "" : nameOf(dw_1, row);
    const QString question = "真的要删除" + (name.isEmpty() ? "这一行" : "“" + name + "”") + "吗?";
    // Row 0 stands for the current row. The answer below is 1 even when the user declines.
    if (isYes("删除确认...", question))
        dw_1.DeleteRow(0);
    return 1;
}

long w_fb_type::ue_save(int abswitch) {
    // What is still being typed has to be accepted first, or hasChanges() would not see it.
    if (!acceptTyped(dw_1) || !dw_1.hasChanges())
        return -1;
    if (!dw_1.commitChanges()) {
        MessageBox("正在存盘...", "存盘失败,请稍候再试!", Icon::Exclamation);
        tellOutdone(readUnderChanges(dw_1));
        return -1;
    }
    // An abswitch of 1 silences only the message of success; a failure is reported in any case.
    if (abswitch != 1)
        MessageBox("正在存盘...", "存盘成功!");
    return 1;
}

long w_fb_type::ue_print() {
    // The base event is empty, so a descendant has to fill istr_print there. As long as its name
    // is empty, nothing is printed and the answer is -1.
    ue_printpreview();
    if (istr_print.name.isEmpty() || !acceptTyped(dw_1))
        return -1;
    OpenWithParm("win_report_bz", istr_print);
    return 1;
}
