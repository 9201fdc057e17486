/*
 * Shows partners in a grid and hands adding, changing and viewing to a card window. openCard
 * passes the mode, a code and the grid through the global str_bw_open, and the card's result comes
 * back in Message. Deleting stays here: ue_del checks the row, then gives deleteCurrent the guards
 * and the text about an opening amount.
 */
#include "catalog/partners/w_partner_list.h"

#include "common/books/books.h"
#include "common/globals.h"
#include "common/texts.h"
#include "groundwork/lists/readcurrent.h"

w_partner_list::w_partner_list(const PartnerList& list) : w_base_template_basic3(!list.guards.empty()), list(list) {
    Title(list.title);
    Resize(list.size.width(), list.size.height());
    dw_main.setDataObject(list.object);
    dw_main.of_set_sortbycolumn(true);
    dw_main.of_setfilter(true);
    dw_main.of_setfind(true);
    dw_main.rowpicked += [this] { browse(); };
}

void w_partner_list::open() {
    w_base_template_basic3::open();
    dw_main.Retrieve();
    dw_main.SetFocus();
}

void w_partner_list::ue_add() { add(""); }

void w_partner_list::add(const String& area) {
    if (!list.mayAdd())
        return;
    openCard("NEW", area); // shows in the list what it adds
    ue_insert_row();
}

void w_partner_list::ue_modify() {
    if (!dw_main.requireRow())
        return;
    const String code = codeOf(dw_main.GetRow());
    if (code.isEmpty())
        MessageBox("温馨提示", list.cannotChange);
    if (code.isEmpty())
        return;
    openCard("MODI", code);
    readCurrent(dw_main);
    ue_insert_row();
}

void w_partner_list::browse() {
    const long row = dw_main.GetRow();
    const String code = codeOf(row);
    if (code.isEmpty())
        return;
    openCard("BROW", code);
    if (bool(Message.DoubleParm.toLong() > 0)) // changed there after all
        readCurrent(dw_main);
}

void w_partner_list::ue_del() {
    if (list.guards.empty() || !dw_main.requireRow("没有数据不能删除"))
        return;
    const String code = codeOf(dw_main.GetRow());
    // If cannotDelete is null, a row without a code goes on to deleteCurrent with that empty code.
    if (code.isEmpty() && !list.cannotDelete.isNull()) {
        Beep(5);
        MessageBox("提示", list.cannotDelete);
        return;
    }
    deleteCurrent(dw_main, list.guards, code, list.called, openingOf(code));
}

// Suppliers have it on their cards.
QString w_partner_list::openingOf(const String& code) const {
    const Books& books = *list.partners.books;
    // Books whose master table has no code column can't be asked by code, so the opening amount
    // counts as zero and nothing is said.
    const Decimal opening = books.masters.code.isEmpty() ? Decimal(0) : books.openingOf({.code = code});
    return opening == 0 ? QString() : "\n账上还有期初金额 " + yuan(opening) + " 元，会一起删除。";
}

void w_partner_list::openCard(const String& model, const String& code) {
    // For NEW the second value is the area of the new partner, for MODI and BROW the partner's
    // code.
    str_bw_open = {model, code, gs_organ, &dw_main};
    OpenWithParm(list.card, str_bw_open, this);
}

String w_partner_list::codeOf(long row) const {
    return row < 1 ? String(Null) : dw_main.GetItemString(row, list.partners.code);
}
