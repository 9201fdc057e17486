#pragma once

#include "groundwork/grids/datawin_control.h"
#include "workshop/framework/win_respones_base.h"

// Edits one flat list. A descendant gives the list its object; rows are added, copied and deleted in the
// window and written by one save.
class w_fb_type : public win_respones_base {
    Q_OBJECT

public:
    w_fb_type();

    datawin_base dw_1{this, "", {0, 192, 3480, 1240}};
    datawin_control dw_2{this, "d_fb_gys_type_button", {0, 0, 3480, 192}};

public slots:
    void open() override;
    void resize(long type, long width, long height) override;
    long closequery() override { return keepChanges("正在关闭..."); }
    long ue_retrieve() override; // drops what was changed
    long ue_insert() override;   // an empty row at the end
    long ue_copy() override;     // the current row again, not written unless it is edited; without one as ue_insert
    long ue_delete() override;   // the current row
    long ue_save(int abswitch) override; // 1 only when something was written; `abswitch` 1: no message then
    long ue_print() override;            // what ue_printpreview has put into istr_print
    long ue_find() override { return 1; }
    void ue_close() override { Close(*this); }

protected:
    str_print istr_print;

private:
    void press(const String& button);
    long keepChanges(const String& caption); // offers to save; 1: the user wants to go on with them
    long appendRow();
};
