/*
 * Runs an entry form whose table, fields, number and layout come from an AgencyCard. open()
 * settles which record is meant and whether it may be changed, and the ue_new, ue_edit and ue_brow
 * handlers prepare the form for adding, changing or viewing. Choosing a customer copies his data
 * into the fields, while brought remembers what came from him, so that typed text can be told from
 * it. Saving checks the required fields first, then audit state or number just before writing.
 */
#include "agency/w_agency_card.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "common/parties/vehiclecard.h"
#include "common/rows.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"

w_agency_card::w_agency_card(const AgencyCard& card) : card(card) {
    Title(card.title);
    savedNote = card.note;
    Resize(card.size.width(), card.size.height());
    dw_1.setDataObject(card.form);
    dw_print.setDataObject(card.print);
    // The plate field is recognised by its source column mc, because its name differs from card to
    // card: 车牌号 on one, 车辆代码 on another.
    for (const auto& [field, ofCustomer] : card.customer)
        if (ofCustomer == "mc")
            keepPlatesAlike(dw_1, field);
    cb_select.Resize(card.choice.width(), card.choice.height());
    // open() moves the button into the area of the form, which would otherwise cover it.
    cb_select.BringToTop();
    cb_select.TabOrder(2); // Enter goes from the last field to the buttons below
    cb_select.clicked += [this] { chooseCustomer(); };

    dw_1.ue_new += [this] {
        // Left over from the previous record, these values would make text typed into the new one
        // pass as brought by a customer.
        brought.clear();
        draw("");
        firstEntry.wait();
        begin("【新增】");
        cb_select.SetFocus(); // everything begins with the customer
    };
    dw_1.ue_edit += [this] {
        cb_select.Visible(true);
        dw_1.Retrieve(is_code);
        begin("【修改】");
    };
    dw_1.ue_brow += [this] {
        dw_1.Retrieve(is_code);
        begin("【浏览】");
        cb_save.Visible(false);
        cb_select.Visible(false);
        dw_1.Modify("datawindow.readonly=yes");
    };
    dw_1.ue_close += [this] { CloseWithReturn(*this, is_update); };
    dw_1.ue_retrieve += [this] { dw_print.ue_retrieve(); };
    // The printed form shares no rows with dw_1 but reads the record itself, by the number that
    // dw_1 shows.
    dw_print.ue_retrieve += [this] { dw_print.Retrieve(number()); };
}

void w_agency_card::open() {
    auto opening = Message.parm<::str_bw_open>();
    // Comes before isAudited(), which looks up by record once that is set, and before the base
    // open(), so that the narrowed select is in place for any later retrieval.
    find(opening);
    if (Upper(opening.model) == "MODI" && isAudited(opening.code)) {
        opening.model = "BROW";
        // opening is only a local copy, so the changed mode has to go back into Message.
        Message = messageOf(opening);
    }
    w_base_parent_input_jxc::open();
    // card.choice is relative to the form, hence the offset of dw_1.
    cb_select.Move(dw_1.X() + card.choice.x(), dw_1.Y() + card.choice.y());
}

void w_agency_card::find(const ::str_bw_open& opening) {
    const DataWindow* const list = opening.dw_fresh;
    // The row of the list is trusted only if the list shows the expected object and the row bears
    // the wanted number. Otherwise record stays null and the number alone decides.
    if (Upper(opening.model) == "NEW" || !list || card.list.isEmpty() || list->dataObject() != card.list ||
        list->GetItemString(list->GetRow(), card.number).text() != opening.code.text())
        return;
    record = list->record(list->GetRow()).identity;
    // Of several records with the same number, form and print then read only the one picked in the
    // list.
    for (DataWindow* const form : {&dw_1, &dw_print})
        form->setSelect(narrowed(form->select().text(), card.identity + " = :value_1"), {record});
}

void w_agency_card::begin(const QString& mode) {
    dw_1.Modify("t_1.text='" + card.heading + mode + "'");
    dw_1.SetFocus();
    dw_1.SetColumn(1);
}

void w_agency_card::draw(const QString& typed) {
    wf_get_code();
    const Any now = card.isTimed ? Any(sqlca.ServerNow()) : Any(Today());
    // A time that the user types himself is not overwritten. An empty name matches no field, so
    // all moments are set.
    for (const QString& moment : card.moments)
        if (moment != typed)
            dw_1.SetItem(dw_1.GetRow(), moment, now);
}

String w_agency_card::wf_get_code() {
    // For prefix DB, operator 007 and 15 March 2024 this is "DB-240315-007-", 14 characters, so
    // the first 14 of each stored number are compared. The highest match is the base for the next
    // number. Nothing is reserved by this, which is why write() checks again.
    const String beginning = card.prefix + "-" + String(Today(), "yymmdd") + "-" + gs_operid + "-";
    String last;
    sqlca.Read("已用单号",
               QStringLiteral("select max(%1) from %2 where left(%1, %3) = ?")
                   .arg(card.number, card.table)
                   .arg(beginning.text().size()),
               {beginning}, last);
    const String number = nextNumber(card.table, card.number, beginning, last);
    dw_1.SetItem(dw_1.GetRow(), card.number, number);
    return number;
}

void w_agency_card::chooseCustomer() {
    OpenWithParm("w_bus_sel", "S");
    const auto chosen = Message.parm<str_select>();
    DataStore customer("dw_customer_info_input_qx");
    customer.SetTransObject(sqlca);
    // Without a choice or a stored customer the form stays untouched.
    if (!chosen.isChosen() || customer.Retrieve(chosen.code()) < 1)
        return;
    firstEntry.begin();
    const long row = dw_1.GetRow();
    const auto stored = [&](const QString& field) {
        return dw_1.GetItemString(row, field, Buffer::Primary, true).text();
    };
    const auto shown = [&](const QString& field) {
        // The field being edited may hold text that is not accepted yet, so it is read from the
        // edit control.
        return (dw_1.GetColumnName() == field ? dw_1.GetText() : dw_1.GetItemString(row, field)).text();
    };
    const auto said = [&](const auto& each) { return customer.GetItemString(1, each.second).text(); };
    const auto isHis = [&](const auto& fieldOf) {
        return std::any_of(card.customer.begin(), card.customer.end(), [&](const auto& each) {
            // Only the field card.same decides, and an empty value matches nobody.
            return each.first == card.same && !fieldOf(each.first).isEmpty() && fieldOf(each.first) == said(each);
        });
    };
    // What a field held before any typing: what the last customer brought, or else what was read
    // from the database.
    const auto before = [&](const QString& field) { return brought.value(field, stored(field)); };
    const bool isSame = isHis(before), isStoredForHim = isHis(stored);
    const QString question = card.heading + " " + number().text() + "（" + stored("客户名称") +
                             "）已经保存。要把它改成 " + customer.GetItemString(1, "cz").text() + " " +
                             customer.GetItemString(1, "mc").text() + " 的吗?";
    if (!dw_1.isNewRow(row) && !isSame && !isStoredForHim && !isYes("提示", question))
        return;
    for (const auto& each : card.customer) {
        const auto& [field, ofCustomer] = each;
        const QString present = shown(field);
        // What was typed stays, whoever is chosen. But who he is and what he drives, his card says.
        const bool isOfCard = ofCustomer == "cz" || (ofCustomer == "mc" && !isSame && !said(each).isEmpty());
        // If the last customer brought the phone 111 and the field now says 222, the 222 stays; if
        // it still says 111, the new customer's number replaces it.
        const bool isTyped = !isOfCard && !present.isEmpty() && present != before(field);
        // Choosing the customer for whom the record was stored brings back the stored values
        // rather than those on his card, except for his name.
        const bool isStored = ofCustomer != "cz" && isStoredForHim && !stored(field).isEmpty();
        const QString his = isStored ? stored(field) : said(each), now = isTyped ? present : his;
        if (now != present)
            dw_1.SetItem(row, field, now);
        else if (now.isEmpty())
            put(dw_1, row, field, now);                            // no null, which would spread
        // The field card.same keeps his value even when typed over, because isHis(before) compares
        // against it at the next choice.
        brought[field] = isTyped && field != card.same ? "" : his; // so that it still counts as typed
    }
    dw_1.SetFocus();
}

// Saving -------------------------------------------------------------------------------------------------

long w_agency_card::ue_check_save() { return isComplete(dw_1, card.required) ? 1 : -1; }

// Somebody may have used the number of a new record meanwhile, or audited a stored one.
void w_agency_card::write(Posting& posting) {
    if (!dw_1.isNewRow(dw_1.GetRow()))
        posting.require(!isAudited(number()), "该单已经审核，不能再修改。");
    else if (isTaken(card.table, card.number, number()))
        wf_get_code();
    w_base_parent_input_jxc::write(posting);
}

bool w_agency_card::isAudited(const String& number) const {
    String audited;
    // Once record is known, the number is not used for the lookup, since several records may share
    // it.
    sqlca.Read("审核状态",
               QStringLiteral("select 是否审核 from %1 where %2 = ?")
                   .arg(card.table, record.isNull() ? card.number : card.identity),
               {record.isNull() ? Any(number) : Any(record)}, audited);
    return bool(audited == "1");
}
