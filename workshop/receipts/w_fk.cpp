#include "workshop/receipts/w_fk.h"

#include "common/globals.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

static const QString alreadyBooked = "这张单据已经入账，不能重复入账。";

w_fk::w_fk(const Dialog& dialog) : dialog(dialog) {
    Title(dialog.title);
    Resize(dialog.size.width(), dialog.size.height());
    for (StaticText* text : {&st_1, &st_2, &st_3, &st_4}) {
        text->Visible(!text->Text().isEmpty());
        text->TextColor(Look::faint);
    }
    for (Picture* picture : {&p_1, &p_2}) {
        picture->Enabled(false);
        picture->OriginalSize(true);
    }
    gb_2.Visible(!dialog.formFrame.isEmpty());
    dw_1.Border(false);
    dw_1.HScrollBar(false);
    dw_1.VScrollBar(false);
    dw_2.Visible(false);
    dw_2.dberror += [] { return 1; }; // the posting says so

    dw_1.TabOrder(10);
    cb_1.TabOrder(20);
    cb_2.TabOrder(30);
    cb_2.Cancel(true);

    dw_1.itemchanged_user +=
        [this](long row, const DwObject& column, const String& text) -> long { return typed(row, column.name, text); };
    // Enter goes from field to field and stops at the last: only the button confirms.
    dw_1.keyenter += [this] {
        if (dw_1.GetColumnName() == books.method)
            return 0;
        Send(Handle(dw_1), 256, Keyboard::Tab);
        return 1;
    };
    for (CommandButton* button : {&cb_1, &cb_2})
        button->keydown += [button](long key, long) {
            if (key == Keyboard::Enter)
                button->click();
        };
    cb_1.clicked += [this] { confirm(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_fk::open() {
    win_respones_base::open();
    ist_fk = Message.parm<st_fk>();
    dw_1.SetTransObject(sqlca);
    dw_2.SetTransObject(sqlca);
    PostEvent("ue_new");
}

void w_fk::ue_new() {
    Settlement amounts{.due = orZero(ist_fk.zje)};
    String code = ist_fk.khcode, plate = ist_fk.cp;
    try {
        amounts.opening = closingBalance();
        if (code.isEmpty() && !books.codeOfParty.isEmpty())
            code = lookUp<String>(books.codeOfParty);
        if (plate.isEmpty() && dialog.looksUpPlate)
            plate = lookUp<String>("select mc from BA_qxqp_repair_repaircustomer_info where cz = ? order by xh");
    } catch (const Fault& fault) {
        MessageBox("提示", "读取往来余额失败:" + fault.text());
        Close(*this);
        return;
    }
    if (books.waivesCents)
        amounts.discount = cents(amounts.due);

    const long row = dw_1.InsertRow(0);
    if (row < 1)
        return;
    // Setting a column that these books lack does nothing.
    dw_1.SetItem(row, books.party, ist_fk.khmc);
    dw_1.SetItem(row, books.code, code);
    dw_1.SetItem(row, books.plate, plate);
    dw_1.SetItem(row, "yw_code", ist_fk.yw_code);
    dw_1.SetItem(row, books.kind, dialog.kind.isEmpty() ? ist_fk.zt : String(dialog.kind));
    if (ist_fk.zd_date > DateTime())
        dw_1.SetItem(row, "yw_date", ist_fk.zd_date);
    dw_1.SetItem(row, "lrr", gs_opername);
    dw_1.SetItem(row, books.due, amounts.due);
    show(amounts);
    dw_1.SetColumn(books.paid);
    dw_1.SetFocus();
}

template <class Value>
Value w_fk::lookUp(const QString& sql) {
    Value found;
    sqlca.Select(sql, {ist_fk.khmc}, found);
    if (sqlca.SQLCode < 0)
        throw Fault(sqlca.SQLErrText);
    return found;
}

// What the party owed after its latest document.
Decimal w_fk::closingBalance() {
    for (const auto& [object, closing] : books.ledgers) {
        DataStore ledger(object);
        ledger.dberror += [] { return 1; };
        ledger.SetTransObject(sqlca);
        const long last = ledger.Retrieve(ist_fk.khmc);
        if (last < 0)
            throw Fault(sqlca.SQLErrText);
        if (last > 0)
            return orZero(ledger.GetItemDecimal(last, closing));
    }
    return orZero(lookUp<Decimal>(books.openingAmount));
}

// Typing -------------------------------------------------------------------------------------------------

Settlement w_fk::amounts() const {
    const auto amount = [this](const QString& column) { return orZero(dw_1.GetItemDecimal(dw_1.GetRow(), column)); };
    return {amount(books.due), amount(books.discount), amount(books.paid), amount(books.opening)};
}

void w_fk::show(const Settlement& amounts) {
    const long row = dw_1.GetRow();
    dw_1.SetItem(row, books.discount, amounts.discount);
    dw_1.SetItem(row, books.net, amounts.net());
    dw_1.SetItem(row, books.paid, amounts.paid);
    dw_1.SetItem(row, books.open, amounts.open());
    dw_1.SetItem(row, books.opening, amounts.opening);
    dw_1.SetItem(row, books.closing, amounts.closing());
}

long w_fk::typed(long row, const QString& column, const String& text) {
    if (row < 1)
        return 1;
    Settlement changed = amounts();
    if (column == books.discount)
        changed.typeDiscount(Dec(text));
    else if (column == books.net)
        changed.typeNet(Dec(text));
    else if (column == books.paid)
        changed.typePaid(Dec(text));
    else if (column == books.open)
        changed.typeOpen(Dec(text));
    else
        return 0;
    show(changed);
    return 0;
}

// Confirming ---------------------------------------------------------------------------------------------

void w_fk::confirm() {
    const long row = dw_1.GetRow();
    if (row < 1 || dw_1.AcceptText() != 1)
        return Beep(5);
    const Settlement before = amounts();
    if (!dialog.mayOverpay && before.paid > before.net()) {
        MessageBox("提示", "收款金额大于应收金额，请重新输入!");
        return;
    }
    if (dw_1.GetItemString(row, books.method).isEmpty()) {
        MessageBox(dialog.noMethodCaption, dialog.noMethod);
        dw_1.SetFocus();
        dw_1.SetColumn(books.method);
        return;
    }

    const String status = dw_1.GetItemString(row, books.status);
    if (const Posted done = post(sqlca, [this](Posting& posting) { book(posting); }); !done) {
        show(before);
        dw_1.SetItem(row, books.status, status);
        MessageBox("正在存盘...", done.why == alreadyBooked ? done.why : "存盘失败,请稍候再试!\n" + done.why);
        return;
    }
    MessageBox("正在存盘...", "存盘成功!");
    static const char* const answers[] = {"1", "-1", "0"};
    CloseWithReturn(*this, answers[amounts().state()]);
}

void w_fk::book(Posting& posting) {
    // Somebody else may have had the same document in front of him. Payments without a document have no number.
    Long booked = 0;
    if (!ist_fk.yw_code.isEmpty())
        posting.select("select count(*) from " + books.items + " where yw_code = ?", {ist_fk.yw_code}, booked);
    posting.require(bool(booked == 0), alreadyBooked);

    Settlement amounts = this->amounts();
    amounts.opening = closingBalance(); // another document may have been booked meanwhile
    show(amounts);
    dw_1.SetItem(dw_1.GetRow(), books.status, dialog.status[amounts.state()]);
    if (dialog.movesBalance && !ist_fk.khmc.isEmpty())
        moveBalance(posting, amounts);
    posting.save(dw_1);
}

// Customers have a row for each plate, suppliers one.
void w_fk::moveBalance(Posting& posting, const Settlement& amounts) {
    const long rows = dw_2.Retrieve(ist_fk.khmc);
    posting.require(rows >= 0, sqlca.SQLErrText);
    const bool byPlate = !books.balancePlate.isEmpty();
    const String plate = byPlate ? dw_1.GetItemString(dw_1.GetRow(), books.plate) : String();
    const auto isOther = [&](const String& known) { // as the database compares them
        return known.text().trimmed().compare(plate.text().trimmed(), Qt::CaseInsensitive) != 0;
    };
    long row = 1;
    while (row <= rows && byPlate && isOther(dw_2.GetItemString(row, books.balancePlate)))
        ++row;
    if (row > rows) {
        row = dw_2.InsertRow(0);
        dw_2.SetItem(row, books.balanceParty, ist_fk.khmc);
        dw_2.SetItem(row, books.balancePlate, plate);
        dw_2.SetItem(row, books.balanceCode, dw_1.GetItemString(dw_1.GetRow(), books.code));
        dw_2.SetItem(row, "zjys", amounts.due);
        dw_2.SetItem(row, "cz_date", Today());
        dw_2.SetItem(row, "czr", gs_opername);
    }
    const auto add = [&](const QString& column, const Decimal& amount) {
        dw_2.SetItem(row, column, orZero(dw_2.GetItemDecimal(row, column)) + amount);
    };
    add(books.incurred, amounts.net());
    add(books.settled, amounts.paid);
    add(books.left, amounts.open());
    dw_2.SetItem(row, books.before, amounts.opening);
    dw_2.SetItem(row, books.after, amounts.closing());
    posting.save(dw_2);
}
