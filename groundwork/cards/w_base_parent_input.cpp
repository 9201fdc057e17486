/*
 * Runs the window in which one record is added, changed or looked at. open takes over the
 * parameters, and begin fires the event of the mode, with which the card fills dw_1. Saving goes
 * from the button through save, keep and store to write, which runs within a posting; keep also
 * serves closing and printing, so the same checks apply there. is_update counts the successful
 * saves and goes back to the opener when the window closes.
 */
#include "groundwork/cards/w_base_parent_input.h"
#include "common/enterprise.h"
#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/grids/fields.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/values/functions.h"

namespace {
constexpr int designWidth = 2569;
constexpr int designHeight = 1440;
} // namespace

w_base_parent_input::w_base_parent_input() {
    setKind(Response);
    Title("登记录入父类");
    Resize(designWidth, designHeight);
    dw_button.Visible(false);
    cb_new.Visible(false);
    dw_print.Visible(false);
    dw_1.Border(false);
    cb_exit.Cancel(true);

    cb_save.clicked += [this] { dw_1.ue_save(); };
    cb_print.clicked += [this] { ue_print(); };
    cb_exit.clicked += [this] { Close(*this); };

    dw_1.ue_new += [this] {
        cb_print.Visible(false);
        il_currentrow = dw_1.InsertRow(0);
        dw_1.enterRow(il_currentrow);
    };
    dw_1.ue_edit += [this] {
        cb_print.Visible(false);
        dw_1.Modify("datawindow.readonly=no");
        // With the save button already in sight there is nothing to rearrange. Otherwise it takes
        // the place of the print button, which was hidden just before.
        if (cb_save.Visible())
            return;
        cb_save.Move(cb_print.X(), cb_print.Y()); // until now the record was only looked at
        cb_save.Visible(true);
        cb_save.Default(true);
    };
    dw_1.ue_save += [this] { save(); };
    dw_1.enterAsTab();
    // The 1 suppresses the DataWindow's own message; keep shows the reason that store has noted.
    dw_1.dberror += [] { return 1; }; // the save says so
    dw_1.itemerror += [this](long, const DwObject&, const String& typed) {
        const QString column = dw_1.GetColumnName();
        MessageBox("数据类型不匹配",
                   "请在“" + Field::headingOf(dw_1, column) + "”中输入正确的内容!" + dw_1.advice(column, typed.text()));
        // Rejects the value without the standard message, as the user has just been told.
        return 1;
    };
    dw_1.itemfocuschanged += [this](long, const DwObject& field) {
        if (is_flag == "NEW" || is_flag == "MODI")
            dw_1.ue_color(field.name);
    };
    dw_print.ue_retrieve += [this] { dw_print.Modify("t_1.text='" + Escape(gf_gs()) + "'"); };
}

void w_base_parent_input::open() {
    fitControls();
    centre();
    is_update = 0;
    str_bw_open = Message.parm<::str_bw_open>();
    is_flag = str_bw_open.model;
    is_code = str_bw_open.code;
    is_organ = str_bw_open.organ;
    dw_fresh = str_bw_open.dw_fresh;
    dw_1.SetTransObject(sqlca);
    dw_print.SetTransObject(sqlca);

    // The events fired here may use is_code and the other parameters, so these are set before. The
    // buttons are placed afterwards because the events show and hide them.
    begin();
    placeButtons();
}

void w_base_parent_input::begin() {
    const String mode = Upper(is_flag);
    if (mode == "NEW")
        return beginNew();
    if (mode == "MODI")
        dw_1.ue_edit();
    else if (mode == "BROW")
        dw_1.ue_brow();
    else
        return;
    // By now the event should have loaded the record. If there is none, the opener gets 1, as
    // after a save, although nothing was stored.
    if (dw_1.RowCount() == 0) {
        tellMissing(dw_1);
        CloseWithReturn(*this, 1); // its opener still shows it
    }
}

void w_base_parent_input::beginNew() {
    dw_1.ue_new();
    // Default values set by ue_new would make the row count as modified, and closing an untouched
    // form would ask about saving.
    if (dw_1.GetRow() > 0) // nobody misses it before something was entered
        dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, New);
}

// The form grows with the card and the buttons stay at its lower edge, unless the card has moved them. A card
// too small for its form becomes larger.
void w_base_parent_input::fitControls() {
    const Layout& form = std::as_const(dw_1).layout();
    // Compares the form with the width that dw_1 will have once it has grown with the window. A
    // form of 2600 in a dw_1 of 2373 and an unchanged window lacks 2632 - 2373 = 259, so the
    // window becomes 2828 wide and dw_1 2632.
    const int missingWidth = form.width() + 32 - (dw_1.Control::Width() + Width() - designWidth);
    const int missingHeight = form.detail.height - (dw_1.Control::Height() + Height() - designHeight);
    Resize(Width() + std::max(0, missingWidth), Height() + std::max(0, missingHeight));

    const int wider = Width() - designWidth;
    const int higher = Height() - designHeight;
    const auto grow = [&](Control& control, int width, int height) {
        // Only a control that still has its design size grows; one that the card has sized itself
        // is left alone.
        if (control.Width() == width && control.Height() == height)
            control.Resize(width + wider, height + higher);
    };
    grow(dw_1, 2373, 1028);
    grow(gb_1, 2432, 1168);
    gb_1.Visible(!gb_1.Text().isEmpty());
    if (dw_1.X() == 41 && !gb_1.Visible())
        dw_1.Move((WorkSpaceWidth() - form.width()) / 2, dw_1.Y());
}

// Side by side below the form, ending where it ends; a card may have moved some away.
void w_base_parent_input::placeButtons() {
    (cb_save.Visible() ? cb_save : cb_print).Default(true);
    int right = dw_1.X() + std::as_const(dw_1).layout().width();
    // Goes from right to left. If the form ends at 2400 and the exit button is 300 wide, that
    // stands at 2100 and the next one ends at 2080. A button that is hidden or no longer at its
    // design position is skipped and leaves no gap.
    for (const auto& [button, x] : {std::pair(&cb_exit, 2114), {&cb_print, 1794}, {&cb_save, 1474}}) {
        if (!button->Visible() || button->X() != x || button->Y() != 1200)
            continue;
        right -= button->Width();
        button->Move(right, WorkSpaceHeight() - button->Height() - 80);
        right -= 20;
    }
}

bool w_base_parent_input::keep() {
    // The text still in the edit field has to reach the row first, or the check and the save would
    // miss it.
    if (!acceptTyped(dw_1) || ue_check_save() != 1)
        return false;
    if (!store()) {
        MessageBox("信息提示", "保存数据错误!\n" + failure);
        if (is_flag != "NEW")
            followStored(dw_1);
        return false;
    }
    ++is_update;
    if (is_flag == "NEW")
        showInList();
    return true;
}

void w_base_parent_input::save() {
    // An existing record without changes ends here silently. A new one goes on even when nothing
    // was entered, so that the check can say what is missing. acceptTyped comes first because
    // hasChanges doesn't see a text that is still being typed.
    if (!acceptTyped(dw_1) || (is_flag != "NEW" && !dw_1.hasChanges()) || !keep())
        return;
    const QString question = "数据保存成功，你确定要打印吗?" + (savedNote.isEmpty() ? "" : "\n\n" + savedNote);
    // The 2 makes No the default button. Printing has to come before the Reset below, while the
    // saved record is still in the form.
    if (MessageBox("提示信息", question, Icon::Exclamation, Buttons::YesNo, 2) == 1)
        ue_print();
    // After a new record the form is emptied for the next one; after a change the card decides in
    // ue_close what follows.
    if (is_flag == "NEW") {
        dw_1.Reset();
        beginNew();
    } else {
        dw_1.ue_close();
    }
}

void w_base_parent_input::showInList() {
    const Definition* const list = dw_fresh ? dw_fresh->definition() : nullptr;
    // Reading the list again would discard changes that aren't saved yet.
    if (!list || dw_fresh->hasChanges()) // which wait there to be saved
        return;
    Record added;
    // Collects the key of the new record from the form, by the names of the list's key columns. If
    // the form lacks one of them, the row couldn't be found again and the list stays as it is.
    for (const int column : list->key()) {
        const QString& name = list->columns[size_t(column) - 1].name;
        if (dw_1.definition()->column(name) == 0) // it shows something else
            return;
        added.key.push_back(dw_1.at(dw_1.GetRow(), name));
    }
    dw_fresh->retrieve(dw_fresh->arguments());
    // The new record may be missing only because the user has limited the rows; then the limit is
    // lifted before the search below.
    if (auto* const limited = dynamic_cast<datawin_base*>(dw_fresh); limited && limited->rowOf(added) < 1)
        limited->limitRows({});
    if (const long row = dw_fresh->rowOf(added); row > 0)
        dw_fresh->ScrollToRow(row);
}

bool w_base_parent_input::store() {
    // All that write does belongs to one posting, and its reason for failing is kept for the
    // message in keep.
    const Posted done = post(sqlca, [this](Posting& posting) { write(posting); });
    failure = done.why;
    return bool(done);
}

void w_base_parent_input::write(Posting& posting) { posting.save(dw_1); }

long w_base_parent_input::closequery() {
    // 0 lets the window close. With changes the answer of offerSaving decides, which may save
    // through keep.
    return dw_1.hasChanges() ? offerSaving([this] { return keep(); }) : 0;
}

void w_base_parent_input::close() { CloseWithReturn(*this, is_update); }

void w_base_parent_input::ue_print() {
    w_public_window::ue_print();
    // dw_print loads its record by itself in ue_retrieve, so changes have to be stored first to
    // appear on paper.
    if (dw_1.hasChanges() && !saveForPaper([this] { return keep(); }, "资料"))
        return;
    dw_print.SetTransObject(sqlca);
    dw_print.Reset(); // rather no paper than an old one
    dw_print.ue_retrieve();
    gf_dw_printpreview_popup(dw_print);
}

// Saves a further DataWindow directly, without ue_check_save and without a posting. If the typed
// text isn't accepted, the answer is -1 and ii_saveexit keeps its former value.
int w_base_parent_input::of_savedw(DataWindow& dw) {
    if (!acceptTyped(dw))
        return -1;
    ii_saveexit = dw.commitChanges() ? 1 : -1;
    return ii_saveexit;
}
