/*
 * Lets the user mark warehouses in a list and answers with an SQL condition that joins them by
 * "or". Space toggles the current row; the confirm button gathers the marked rows into chosen, and
 * close() hands that over in Message.StringParm. Cancelling leaves chosen without a condition.
 */
#include "workshop/purchasing/w_kcpd_choose.h"

#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

static WindowClass<w_kcpd_choose> w_kcpd_choose_("w_kcpd_choose");

w_kcpd_choose::w_kcpd_choose() {
    Title("选择盘点仓库");
    Resize(1220, 1196);
    dw_1.of_setrowselect(true);
    dw_1.setSelectionColor({102, 147, 251}); // as other choosers show what they take
    dw_1.set_edit_protect(true);
    dw_1.SetRowFocusIndicator(true);
    dw_1.dwnkey += [this](long code, long) -> long {
        const long row = dw_1.GetRow();
        if (code == Keyboard::Space && row > 0)
            dw_1.SelectRow(row, !dw_1.IsSelected(row));
        else if (code == Keyboard::Enter)
            chooseCurrent();
        else
            return 0;
        return 1;
    };
    cb_1.Default(true);
    cb_2.Cancel(true);
    cb_1.clicked += [this] {
        QStringList conditions;
        for (long row = 1; row <= dw_1.RowCount(); ++row)
            if (dw_1.IsSelected(row))
                conditions << "ck = '" + Escape(dw_1.GetItemString(row, "mc")).text() + "'";
        chosen = conditions.join(" or ");
        Close(*this);
    };
    cb_2.clicked += [this] { Close(*this); };
}

// Unless some are marked
void w_kcpd_choose::chooseCurrent() {
    bool isAnySelected = false;
    for (long row = 1; row <= dw_1.RowCount(); ++row)
        isAnySelected = isAnySelected || dw_1.IsSelected(row);
    // With A and B marked, Enter on C answers A and B only; with nothing marked it answers C. A
    // click on the button itself doesn't add the current row.
    if (!isAnySelected)
        dw_1.SelectRow(dw_1.GetRow(), true);
    cb_1.click();
}

void w_kcpd_choose::close() {
    // The answer is set after the base class has closed, so it is what Message holds last.
    win_respones_base::close();
    Message.StringParm = chosen;
}

void w_kcpd_choose::open() {
    win_respones_base::open();
    dw_1.SetTransObject(sqlca);
    dw_1.Retrieve();
    dw_1.SetFocus();
}
