/*
 * One window class serves several kinds of remarks, told apart by a row of the kinds table that
 * gives title, list and printing. open() takes the order's number from the message and limits the
 * list to it; ue_insert() writes that number into each new remark of such a list.
 */
#include "workshop/repair/w_note_editor.h"

#include "runtime/values/functions.h"

namespace {
const w_note_editor::Kind kinds[] = {
    {"w_wtdmx_gzfx", "本单分析", "d_wtdmx_gzfx", "故障分析"},
    {"w_wtdmx_yyfx", "原因分析", "d_wtdmx_yyfx", "原因分析"},
    {"w_wtd_bz", "通用备注", "d_wtd_bz", ""},
    {"w_jsd_bz", "结算单备注", "d_jsdmx_bz", "", false},
};

// Each factory and window keeps a reference into kinds, which therefore has to be static and stand
// above this.
const bool registered = [] {
    for (const auto& kind : kinds)
        WindowFactory(kind.window, [&kind] { return new w_note_editor(kind); });
    return true;
}();
} // namespace

w_note_editor::w_note_editor(const Kind& kind) : kind(kind) {
    Title(kind.title);
    dw_1.setDataObject(kind.object);
    if (kind.printTitle.isEmpty())
        for (const QString part : {"button_", "p_", "t_"}) // the last button takes the place
            dw_2.Modify(part + "print.visible=0 " + part + "exit.x=" + dw_2.Describe(part + "print.x"));
}

void w_note_editor::open() {
    is_yw_code = Message.StringParm;
    if (!kind.printTitle.isEmpty())
        sqlca.Select("select cp from HY_qxqp_wtd_repair_main where yw_code = ?", {is_yw_code}, plate);
    // A list without arguments ignores the number given to Retrieve, so a filter narrows it
    // instead.
    if (kind.ofOrder && dw_1.definition()->arguments.empty()) // it reads the notes of all orders
        dw_1.SetFilter("yw_code='" + Escape(is_yw_code) + "'");
    w_fb_type::open();
}

bool w_note_editor::lacksOrder() const { return kind.ofOrder && Trim(is_yw_code).isEmpty(); }

// Notes without a number belong to no order.
long w_note_editor::ue_retrieve() { return lacksOrder() ? 0 : dw_1.Retrieve(is_yw_code); }

long w_note_editor::ue_insert() {
    if (!kind.ofOrder)
        return w_fb_type::ue_insert();
    if (lacksOrder()) { // nobody would find the note again
        Beep(1);
        return -1;
    }
    w_fb_type::ue_insert();
    dw_1.SetItem(dw_1.GetRow(), "yw_code", is_yw_code);
    if (!kind.printTitle.isEmpty())
        dw_1.SetItem(dw_1.GetRow(), "cp", plate);
    // Filling in the number and plate would otherwise make an empty remark count as a change.
    dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, NotModified); // until something is typed
    return 1;
}

void w_note_editor::ue_printpreview() {
    istr_print.name = kind.printTitle;
    istr_print.dw = &dw_1;
    // The layout for paper is found by name: d_wtdmx_gzfx prints with d_wtdmx_gzfx_print.
    istr_print.dw_object = kind.object + "_print";
}
