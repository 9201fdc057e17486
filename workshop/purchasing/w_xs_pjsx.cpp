/*
 * Shows a part with its interchangeable parts and its kits, and returns the one that is picked.
 * Moving to a row in dw_1 fills dw_2 and dw_3 for that part; a choice in either list goes through
 * choose() into ist_pjsx, which ue_close() returns. Cancelling takes the same way with ist_pjsx
 * still empty.
 */
#include "workshop/purchasing/w_xs_pjsx.h"

#include "groundwork/finders/choice.h"

static WindowClass<w_xs_pjsx> w_xs_pjsx_("w_xs_pjsx");

w_xs_pjsx::w_xs_pjsx() : w_passing(Response) {
    TitleBar(false);
    Move(9, 940);
    Resize(3630, 1368);
    BackColor(QColor(255, 251, 240));
    st_1.TextColor(Qt::blue);
    cb_1.Cancel(true);
    cb_1.clicked += [this] { ue_close(); };

    dw_1.set_edit_protect(true);
    dw_1.rowfocuschanged += [this](long row) {
        const String part = dw_1.GetItemString(row, "pjbm");
        dw_2.Retrieve(part);
        dw_3.Retrieve(part);
    };
    offerChoice(dw_2, [this] { choose(dw_2, "fb_hhj_hhjbm", "fb_hhj_hhjmc"); });
    offerChoice(dw_3, [this] { choose(dw_3, "fb_tj_tjbm", "fb_tj_tjmc"); });
}

// The two lists name code and name differently, so these are passed in; the other three columns
// have the same names in both.
void w_xs_pjsx::choose(const u_dw& parts, const QString& code, const QString& name) {
    const auto text = [&](const QString& column) { return parts.GetItemString(parts.GetRow(), column); };
    ist_pjsx = {text(code), text(name), text("fb_pjsx_cd"), text("fb_pjsx_cx"), text("fb_pjsx_dw")};
    ue_close(); // at once: the window mustn't lose the focus before
}

void w_xs_pjsx::open() {
    const String part = Message.StringParm;
    if (part.isNull())
        return;
    for (u_dw* const dw : {&dw_1, &dw_2, &dw_3})
        dw->SetTransObject(sqlca);
    // The row focus handler has to fill the other two lists during this call, as the next line
    // already counts the rows of dw_2.
    dw_1.Retrieve(part);
    (dw_2.RowCount() > 0 ? dw_2 : dw_3).SetFocus();
}
