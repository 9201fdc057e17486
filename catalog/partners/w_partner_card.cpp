/*
 * Runs a card in one of three modes, new, change or view, each of which fills the form and lets
 * begin set the title. ue_check_save tests the required fields, and store replaces a code that
 * another record has taken. The title also serves as the mode: isNew reads it back.
 */
#include "catalog/partners/w_partner_card.h"

#include "common/globals.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"

w_partner_card::w_partner_card(const PartnerCard& card) : card(card) {
    Resize(card.size.width() > 0 ? card.size.width() : Width(), card.size.height());
    dw_1.setDataObject(card.form);
    dw_print.setDataObject(card.print);

    dw_1.ue_new += [this] {
        const long row = dw_1.GetRow();
        dw_1.SetItem(row, this->card.partners.enteredBy, gs_opername);
        dw_1.SetItem(row, "custarea", is_code); // suppliers have none
        wf_get_code();
        begin(this->card.titleOfNew);
    };
    dw_1.ue_edit += [this] {
        dw_1.Retrieve(is_code);
        begin(this->card.titleOfChange);
    };
    dw_1.ue_brow += [this] {
        dw_1.Retrieve(is_code);
        begin(this->card.titleOfView);
        if (!this->card.canChangeInView) {
            cb_save.Visible(false);
            dw_1.Modify("datawindow.readonly=yes");
        }
    };
    // The list that opened the card takes a result above zero as the sign to read its row again.
    dw_1.ue_close += [this] { CloseWithReturn(*this, is_update); };
    dw_1.ue_retrieve += [this] { dw_print.ue_retrieve(); };
    dw_print.ue_retrieve += [this] { dw_print.Retrieve(code()); };
}

void w_partner_card::begin(const QString& title) {
    Title(title);
    dw_1.enterRow(dw_1.GetRow());
}

String w_partner_card::wf_get_code() {
    const String code = card.partners.nextCode();
    dw_1.SetItem(dw_1.GetRow(), card.partners.code, code);
    return code;
}

long w_partner_card::ue_check_save() { return acceptTyped(dw_1) && isComplete(dw_1, card.required) ? 1 : -1; }

// Somebody may have used the code of a new record meanwhile.
bool w_partner_card::store() {
    if (isCodeOfAnother())
        wf_get_code();
    // Another save can take the code between the check above and this one. Only then is a new code
    // drawn and the save tried again; a failure for another reason ends the loop.
    while (!w_base_parent_input::store()) {
        if (!isCodeOfAnother())
            return false;
        wf_get_code();
    }
    return true;
}

// After a lost answer, it is this question that reveals that the record itself is stored: so its status comes last.
bool w_partner_card::isCodeOfAnother() const {
    return isNew() && card.partners.isTaken(code()) && dw_1.isNewRow(dw_1.GetRow());
}

// titleOfNew must differ from the other two titles, or a changed record would count as new.
bool w_partner_card::isNew() const { return Title() == card.titleOfNew; }

bool w_partner_card::isRepeated(const QString& column, const String& value) {
    Long found;
    sqlca.Read("已有资料",
               QStringLiteral("select count(*) from %1 where %2 = ? and %3 <> ?")
                   .arg(card.partners.table, column, card.partners.code),
               {Trim(value), code()}, found);
    if (!(found > 0))
        return false;
    MessageBox("提示", "该" + value + "已存在，不允许出现多个。", Icon::StopSign);
    return true;
}
