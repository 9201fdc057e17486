/*
 * Lets the user pick a customer from a list, or enter and save one in a form, and returns his code
 * to the caller. Retail and repair customers share the window: kind points to the current
 * description, and show() exchanges list, form and rights together. Typing a name filters the list
 * and may switch to the other kind. isTouched guards unsaved entries, while ofForm tells choose()
 * whether the customer in the form or the one in the list is meant.
 */
#include "ledger/settlement/w_sale_sel_4s.h"

#include "common/globals.h"
#include "common/parties/vehiclecard.h"
#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/datawindow/posting.h"
#include "runtime/datawindow/query.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

#include <QKeyEvent>
#include <algorithm>

static WindowClass<w_sale_sel_4s> registered("w_sale_sel_4s");

const w_sale_sel_4s::Kind w_sale_sel_4s::retail{Partners::retailCustomers,
                                                "dw_salecustomer_info_list",
                                                "dw_salecustomer_info_input_qx",
                                                requiredOfRetailCustomers,
                                                {"w_basic_lingshou_customer_list_weihu"}};
// Two windows where these customers are maintained: access to either is enough for followRights()
// to allow editing.
const w_sale_sel_4s::Kind w_sale_sel_4s::repair{
    Partners::repairCustomers,
    "dw_customer_info_list_choose",
    "dw_customer_info_input_qx",
    {{"mc", "车牌号码不能为空,请输入车牌号码!"}, {"cz", "车主不能为空,请输入车主!"}},
    {"w_basic_customer_info_list_weihu", "w_basic_customer_saleinfo_list_weihu"}};

w_sale_sel_4s::w_sale_sel_4s() : Window(Response) {
    Title("客户选择");
    Resize(4516, 2184);
    ControlMenu(false);
    for (StaticText* const hint : {&st_1, &st_3})
        hint->TextColor(Look::faint);
    dw_3.Border(false);
    rb_2.Checked(true);
    dw_free.TabOrder(2); // behind the list, before what keeps it
    cb_save.TabOrder(3);
    cb_select.TabOrder(4);
    for (CommandButton* const button : {&cb_1, &cb_2, &cb_modify, &cb_cancel})
        button->TabOrder(5);

    dw_3.editchanged += [this](long, const DwObject&, const String& typed) {
        if (!dw_grid.isPressed())
            search(typed);
    };
    cb_2.clicked += [this] {
        const QString before = dw_grid.filterCriteria();
        OpenWithParm("w_set_dwfilter", &dw_grid);
        if (dw_grid.filterCriteria() != before) // the name doesn't count any more
            dw_3.SetItem(1, 1, "");
    };
    rb_2.clicked += [this] { show(retail); };
    rb_1.clicked += [this] { show(repair); };
    cb_select.clicked += [this] { choose(); };
    // Leaves without touching istr_select, so the caller gets it as it stands.
    cb_cancel.Cancel(true);
    cb_cancel.clicked += [this] {
        if (mayDropForm())
            leave();
    };
    cb_modify.clicked += [this] {
        if (kind == &retail && !mayAddRetailCustomers())
            return;
        if (mayDropForm())
            add();
        // Reached after a refusal too, which puts the user back at the entries that were kept.
        dw_free.SetFocus();
    };
    cb_1.clicked += [this] { refresh(); };
    cb_save.clicked += [this] {
        if (save())
            cb_select.SetFocus();
    };
    keepPlatesAlike(dw_free, "mc");
    dw_free.enterAsTab();
    // editchanged tells of typing that isn't accepted yet, itemchanged also of values chosen
    // without typing.
    dw_free.editchanged += [this] { touchForm(); };
    dw_free.itemchanged += [this] { touchForm(); };
    // Enter means what is being done.
    const auto makeMain = [this](bool isForm) {
        cb_save.Default(isForm);
        cb_select.Default(!isForm);
    };
    dw_free.getfocus += [=] { makeMain(true); };
    dw_3.getfocus += [=] { makeMain(false); };
    dw_grid.getfocus += [=] { makeMain(false); };
    cb_select.getfocus += [=] { makeMain(false); };
    makeMain(false);

    dw_grid.rowfocuschanged += [this] { followList(); };
    dw_grid.emptied += [this] { followList(); };
    // True when load() was refused, so that the click goes no further.
    dw_grid.clicked += [this](long, long, long row, const DwObject&) { return !load(row); };
    dw_3.keydown += [this](long code, long) -> long {
        if (code != Keyboard::Up && code != Keyboard::Down)
            return 0;
        // followList() sees no change when the row stays the same, as at the end of the list, so
        // the arrow key itself turns the choice back to the list.
        ofForm.reset();
        code == Keyboard::Up ? dw_grid.ScrollPriorRow() : dw_grid.ScrollNextRow();
        return 1;
    };
    dw_grid.keydown += [this](long code, long) {
        if (code >= Keyboard::PageUp && code <= Keyboard::Down)
            ofForm.reset();
    };
    dw_grid.searched();
    dw_grid.SetRowFocusIndicator(true); // Enter takes it while the name is typed
    dw_grid.rowpicked += [this] { choose(); };
    dw_grid.on("uo_presskey") += [this] { choose(); };
    for (DataWindow* const list : {&dw_3, static_cast<DataWindow*>(&dw_grid)})
        list->keyenter += [this] {
            choose();
            return 1;
        };
    followRights();
}

void w_sale_sel_4s::open() {
    Window::open();
    centre();
    dw_grid.SetTransObject(sqlca);
    dw_grid.Retrieve();
    dw_free.SetTransObject(sqlca);
    // Without a row there would be no field to type the name in.
    dw_3.InsertRow(0);
    dw_3.SetFocus();
    if (Message.has<str_sought>())
        dw_3.type(Message.parm<str_sought>().typed.text());
    else
        search("");
}

// Swallows Escape pressed together with a modifier; Escape alone and other keys take the usual
// way.
void w_sale_sel_4s::keyPressEvent(QKeyEvent* event) {
    if (event->key() != Qt::Key_Escape || Keyboard::flags(*event) == 0)
        Window::keyPressEvent(event);
}

// The list ------------------------------------------------------------------------------------------------

void w_sale_sel_4s::show(const Kind& shown) {
    // The click has already moved the radio button; on refusal it goes back to the kind that is
    // still shown.
    if (!mayDropForm()) {
        (kind == &repair ? rb_1 : rb_2).Checked(true);
        return;
    }
    isTouched = false;
    ofForm.reset();
    kind = &shown;
    dw_grid.setDataObject(shown.list);
    dw_free.setDataObject(shown.form);
    // A new data object comes with a read-only setting of its own, so the rights are applied
    // again.
    followRights();
    // Setting a data object drops the transaction, and Retrieve() would fail without one.
    dw_grid.SetTransObject(sqlca);
    dw_free.SetTransObject(sqlca);
    dw_grid.Retrieve();
    filter(dw_3.GetText());
    dw_3.SetFocus();
}

void w_sale_sel_4s::search(const String& typed) {
    ofForm.reset();
    filter(typed);
    // The list is a copy from its last reading, so a name missing there is looked up in the
    // database before the other kind is tried.
    if (dw_grid.RowCount() < 1 && hasAnybody(*kind, typed)) // a colleague has just added him
        dw_grid.Retrieve();
    const bool isRetail = kind == &retail;
    // Switching kinds would first ask about unsaved entries, so a touched form prevents it. show()
    // calls filter() and not search(), so two kinds can't keep switching to each other.
    if (dw_grid.RowCount() > 0 || isTouched || !hasAnybody(isRetail ? repair : retail, typed))
        return;
    (isRetail ? rb_1 : rb_2).Checked(true);
    show(isRetail ? repair : retail);
}

static String named(const String& typed) {
    const String name = Trim(typed);
    // A blank name gives a condition that is true for every row, which lifts the filter.
    return name.isEmpty() ? String("1=1") : "(cz like '%" + Escape(name) + "%') ";
}

void w_sale_sel_4s::filter(const String& name) {
    dw_grid.SetFilter(named(name));
    dw_grid.Filter();
    // An exact match wins over the first row: typed AB selects AB even if ABC stands above it.
    // Without one, the first row becomes current.
    const long called = isBlank(name) ? 0 : findRow(dw_grid, "cz", Trim(name)); // others' names may contain it
    dw_grid.ScrollToRow(std::max(1L, called));
}

bool w_sale_sel_4s::hasAnybody(const Kind& other, const String& name) {
    DataStore first(other.list);
    first.SetTransObject(sqlca);
    // Reuses the query of the list. mid(6) cuts off its leading word, which must be "select":
    // "select a from b" becomes "select top 1 a from b", as one row is enough for the answer.
    const QString named = narrowed(first.select().text(), "cz like :value_1");
    first.setSelect("select top 1" + named.mid(6), {"%" + Trim(name) + "%"});
    return first.Retrieve() > 0;
}

// Whoever is current now is meant, if he wasn't before.
void w_sale_sel_4s::followList() {
    // Reading or filtering the list may leave the same customer current; comparing the codes keeps
    // ofForm then.
    if (const String before = std::exchange(listed, current()); before.text() != listed.text())
        ofForm.reset();
}

void w_sale_sel_4s::choose() {
    // Settled before mayDropForm(), because saving sets ofForm: a customer meant in the list
    // remains the choice even if the form is saved on the way.
    const bool isInList = !ofForm;
    if (isInList && dw_grid.isUnseen())
        return;
    const String inList = current(); // saving the form makes its customer current
    if (!mayDropForm())
        return;
    // ofForm is read after the saving, which has replaced the Null of a new customer by his stored
    // code.
    const String code = isInList ? inList : *ofForm;
    if (code.isNull()) { // nobody, or somebody who isn't to be stored
        // Still touched means that a new customer was entered but not saved: the form starts
        // afresh and the window stays open.
        if (isTouched)
            add();
        return Beep(1);
    }
    istr_select.s_code = {code};
    leave();
}

String w_sale_sel_4s::current() const {
    const long row = dw_grid.GetRow();
    return row < 1 ? String(Null) : dw_grid.GetItemString(row, kind->partners.code);
}

void w_sale_sel_4s::leave() {
    ib_clicked = true;
    CloseWithReturn(*this, istr_select);
}

// The form ------------------------------------------------------------------------------------------------

void w_sale_sel_4s::followRights() {
    // One home that isn't withheld is enough for editing. A kind without homes would be read-only,
    // as all_of is true for an empty range.
    const bool isReadOnly = std::ranges::all_of(kind->homes, isWithheld);
    dw_free.Modify(isReadOnly ? "datawindow.readonly=yes" : "datawindow.readonly=no");
    for (CommandButton* const button : {&cb_modify, &cb_save})
        button->Enabled(!isReadOnly);
}

// ofForm has three states: empty means the customer in the list, Null a new one in the form that
// has no stored record, and a code the stored one being edited there.
void w_sale_sel_4s::touchForm() {
    const long row = dw_free.GetRow();
    isTouched = true;
    ofForm = row < 1 || dw_free.isNewRow(row) ? String(Null) : dw_free.GetItemString(row, kind->partners.code);
}

bool w_sale_sel_4s::load(long row) {
    if (row < 1)
        return true;
    const String code = dw_grid.GetItemString(row, kind->partners.code); // saving reads the list again
    if (!mayDropForm()) {
        // Row 0 stands for the whole list: the highlight is cleared, then put back on the row that
        // is still current.
        dw_grid.SelectRow(0, false);
        if (dw_grid.GetRow() > 0)
            dw_grid.SelectRow(dw_grid.GetRow(), true);
        return false;
    }
    dw_free.Retrieve(code);
    isTouched = false;
    ofForm.reset();
    return true;
}

bool w_sale_sel_4s::mayDropForm() {
    // An untouched form goes without a question; otherwise 0 is the one answer that lets the
    // caller continue.
    return !isTouched || offerSaving([this] { return save(); }, 1, "提示") == 0;
}

void w_sale_sel_4s::add() {
    dw_free.Reset();
    const long row = dw_free.InsertRow(0);
    dw_free.SetColumn(1);
    dw_free.SetItem(row, kind->partners.enteredBy, gs_opername);
    wf_get_code();
    // The name of the user and the code were filled in by the window, so they don't count as
    // entries worth saving.
    isTouched = false;
}

String w_sale_sel_4s::wf_get_code() {
    const String code = kind->partners.nextCode();
    dw_free.SetItem(dw_free.GetRow(), kind->partners.code, code);
    return code;
}

void w_sale_sel_4s::refresh() {
    dw_grid.Retrieve();
    // A form that already has a row is left alone, so entries in progress outlast the refresh.
    if (kind == &repair && dw_free.RowCount() < 1 && cb_modify.Enabled())
        add();
}

bool w_sale_sel_4s::save() {
    const long row = dw_free.GetRow();
    if (row < 1 || !acceptTyped(dw_free)) {
        Beep(5);
        return false;
    }
    if (!isComplete(dw_free, kind->required))
        return false;
    VehicleCard vehicle(dw_free);
    // Checked before the posting begins, so a refusal here has written nothing.
    if (kind == &repair && !vehicle.mayBeStored())
        return false;

    const Posted done = post(sqlca, [&](Posting& posting) {
        if (kind == &repair)
            vehicle.prepare(posting);
        else
            kind->partners.rename(posting, dw_free);
        // Somebody may have used the code meanwhile.
        if (dw_free.isNewRow(row) && kind->partners.isTaken(dw_free.GetItemString(row, kind->partners.code)))
            wf_get_code();
        // Comes last, so that prepare() or rename() sees the form with its changes pending and a
        // replaced code is saved with the rest.
        posting.save(dw_free);
    });
    if (!done) {
        MessageBox("提示", "数据保存失败！\n" + done.why);
        if (!dw_free.isNewRow(row))
            followStored(dw_free);
        return false;
    }
    MessageBox("提示", "数据保存成功！");

    // Ready to be chosen
    const String saved = dw_free.GetItemString(row, kind->partners.code);
    // Searches anew at each call, since reading and filtering move the rows.
    const auto find = [&] { return findRow(dw_grid, kind->partners.code, saved); };
    dw_grid.Retrieve();
    // The typed name may filter out the customer just saved; the filter is then lifted.
    if (find() < 1) {
        dw_3.SetItem(1, 1, "");
        filter("");
    }
    dw_grid.ScrollToRow(find());
    add();
    // Has to stay last: moving through the list runs followList(), which may clear it. choose()
    // now takes the saved customer although the form is blank again.
    ofForm = saved;
    return true;
}
