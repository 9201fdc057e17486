#include "workshop/receipts/w_fk.h"

#include "common/globals.h"
#include "common/parties/party.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

w_fk::w_fk(const Dialog& dialog) : dialog(dialog) {
    Title(dialog.title);
    Resize(dialog.size.width(), dialog.size.height());
    for (StaticText* text : {&st_1, &st_2, &st_3, &st_4}) {
        text->Visible(!text->Text().isEmpty());
        text->TextColor(Look::faint);
    }
    gb_2.Visible(!dialog.formFrame.isEmpty());
    dw_1.Border(false);
    dw_1.HScrollBar(false);
    dw_1.VScrollBar(false);

    cb_1.Default(true);
    cb_2.Cancel(true);

    dw_1.itemchanged_user +=
        [this](long row, const DwObject& column, const String& text) -> long { return typed(row, column.name, text); };
    // An amount that is typed as it stood changes nothing, and stays all the same: 0 for who pays later.
    dw_1.editchanged += [this](long, const DwObject& column, const String&) {
        isPaidTyped = isPaidTyped || column.name == books.items.received;
    };
    dw_1.enterAsTab();
    cb_1.clicked += [this] { confirm(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_fk::open() {
    win_respones_base::open();
    ist_fk = Message.parm<st_fk>();
    dw_1.SetTransObject(sqlca);
    PostEvent("ue_new");
}

String w_fk::itemKind() const { return dialog.kind.isEmpty() ? ist_fk.zt : String(dialog.kind); }

void w_fk::ue_new() {
    dw_1.Reset();
    PaidAmounts amounts;
    String code, plate = ist_fk.cp, remark;
    try {
        if (dialog.paysBooked && !findBooked()) {
            Close(*this);
            return;
        }
        if (!dialog.paysBooked)
            takeStored(books.document(ist_fk.yw_code, itemKind()));
        code = Party::isGone(ist_fk.khcode) ? String() : ist_fk.khcode;
        if (code.isEmpty() && !books.masters.code.isEmpty())
            code = books.codeOf(sqlca, ist_fk.khmc);
        if (plate.isEmpty() && dialog.looksUpPlate && !Partners::retailCustomers.owns(code))
            plate = lookUp("select mc from BA_qxqp_repair_repaircustomer_info a where cz = ? and not exists "
                           "(select 1 from HY_qxqp_CW_YS_list b where b.cz = a.cz) order by xh",
                           ist_fk.khmc);
        if (dialog.paysBooked)
            remark = lookUp("select bz from " + books.items.table + " where xh = ?", ist_fk.item);
        amounts.opening = books.owed(code, ist_fk.khmc) - booked.open();
    } catch (const Fault& fault) {
        MessageBox("提示", fault.text());
        Close(*this);
        return;
    }
    amounts.due = dialog.paysBooked ? booked.payable() : Round(orZero(ist_fk.zje), 2);
    if (form.waivesCents)
        amounts.discount = cents(amounts.due);

    const long row = dw_1.InsertRow(0);
    if (row < 1)
        return;
    // Setting a column that these books lack does nothing.
    dw_1.SetItem(row, books.items.party, ist_fk.khmc);
    dw_1.SetItem(row, books.items.code, code);
    dw_1.SetItem(row, books.items.plate, plate);
    dw_1.SetItem(row, "yw_code", ist_fk.yw_code);
    dw_1.SetItem(row, books.items.kind, itemKind());
    if (ist_fk.zd_date > DateTime())
        dw_1.SetItem(row, "yw_date", ist_fk.zd_date);
    dw_1.SetItem(row, "lrr", gs_opername);
    dw_1.SetItem(row, "bz", remark);
    dw_1.SetItem(row, form.total, amounts.due);
    isPaidTyped = false;
    show(amounts);
    dw_1.SetColumn(books.items.received);
    dw_1.SetFocus();
}

String w_fk::lookUp(const QString& sql, const Any& key) {
    String found;
    sqlca.Read("往来账款", sql, {key}, found);
    return found;
}

// A document is paid as it is stored, whatever its opener shows.
void w_fk::takeStored(const std::optional<Books::Document>& document) {
    stored = document;
    if (!stored)
        return;
    const bool isOtherParty = bool(stored->party != ist_fk.khmc);
    if (isOtherParty || stored->total != Round(orZero(ist_fk.zje), 2))
        MessageBox("提示", "这张单据已被他人更改，现在是 " + stored->party + "，" + String(stored->total, "#,##0.00") +
                               " 元，请核对。");
    if (isOtherParty) {
        const auto owner = books.masters.vehicles ? Party::ofOwner(stored->party, ist_fk.cp) : std::nullopt;
        ist_fk.khcode = stored->code.isEmpty() && owner ? owner->code : stored->code;
    }
    ist_fk.khmc = stored->party;
    ist_fk.zje = stored->total;
}

bool w_fk::findBooked() {
    const auto found = books.item(ist_fk.item);
    if (found && !found->isClosed()) {
        booked = *found;
        if (booked.open() < 0)
            nameRefund();
        return true;
    }
    MessageBox("提示", found ? "这张单据已付清。" : "这笔账款已不存在，可能已被其他人取消入账。");
    return false;
}

void w_fk::nameRefund() {
    Title("供应商退款");
    dw_1.Modify(form.net + "_t.text='本次应退' " + books.items.received + "_t.text='本次收款' " + books.items.open +
                "_t.text='未退余额'");
}

// Typing -------------------------------------------------------------------------------------------------

PaidAmounts w_fk::amounts() const {
    const auto amount = [this](const QString& column) { return orZero(dw_1.GetItemDecimal(dw_1.GetRow(), column)); };
    return {amount(form.total), amount(form.discount), amount(books.items.received), amount(form.opening), isPaidTyped};
}

void w_fk::show(const PaidAmounts& amounts) {
    const long row = dw_1.GetRow();
    dw_1.SetItem(row, form.discount, amounts.discount);
    dw_1.SetItem(row, form.net, amounts.net());
    dw_1.SetItem(row, books.items.received, amounts.paid);
    dw_1.SetItem(row, books.items.open, amounts.open());
    dw_1.SetItem(row, form.opening, amounts.opening);
    dw_1.SetItem(row, form.closing, amounts.closing());
}

long w_fk::typed(long row, const QString& column, const String& text) {
    if (row < 1)
        return 1;
    PaidAmounts changed = amounts();
    const Decimal amount = Round(Dec(text), 2);
    if (column == form.discount)
        changed.typeDiscount(amount);
    else if (column == form.net)
        changed.typeNet(amount);
    else if (column == books.items.received)
        changed.typePaid(amount);
    else if (column == books.items.open)
        changed.typeOpen(amount);
    else
        return 0;
    isPaidTyped = changed.isTyped;
    show(changed);
    return 0;
}

// Confirming ---------------------------------------------------------------------------------------------

void w_fk::confirm() {
    const long row = dw_1.GetRow();
    if (row < 1 || dw_1.AcceptText() != 1)
        return Beep(5);
    const PaidAmounts before = amounts();
    PaidAmounts paid = before;
    if (form.waivesCents)
        paid.takeCents();
    if (isRefused(paid))
        return;
    if (dw_1.GetItemString(row, form.method).isEmpty()) {
        MessageBox(dialog.noMethodCaption, dialog.noMethod);
        dw_1.SetFocus();
        dw_1.SetColumn(form.method);
        return;
    }

    show(paid);
    bool isOutdated = false;
    if (const Posted done = post(sqlca,
                                 [&](Posting& posting) {
                                     isOutdated = !dialog.paysBooked && hasChanged();
                                     posting.require(!isOutdated, "");
                                     dialog.paysBooked ? settle(posting) : book(posting);
                                 });
        !done) {
        show(before);
        if (isOutdated)
            showChanged();
        else
            MessageBox("正在存盘...", "存盘失败！\n" + done.why);
        return;
    }
    MessageBox("正在存盘...", "存盘成功!");
    static const char* const answers[] = {"1", "-1", "0"};
    const PaidAmounts::State state = amounts().state();
    CloseWithReturn(*this,
                    answers[dialog.paysBooked && state == PaidAmounts::PartlyPaid ? PaidAmounts::Unpaid : state]);
}

bool w_fk::hasChanged() const {
    const auto now = books.document(ist_fk.yw_code, itemKind());
    return now.has_value() != stored.has_value() ||
           (now && (now->total != stored->total || now->party != stored->party));
}

void w_fk::showChanged() {
    if (books.document(ist_fk.yw_code, itemKind())) {
        const String method = dw_1.GetItemString(dw_1.GetRow(), form.method);
        const String remark = dw_1.definition()->column("bz") ? dw_1.GetItemString(dw_1.GetRow(), "bz") : "";
        ue_new();
        dw_1.SetItem(dw_1.GetRow(), form.method, method);
        dw_1.SetItem(dw_1.GetRow(), "bz", remark);
        return;
    }
    MessageBox("提示", "这张单据已被他人删除，不能再付款。");
    Close(*this);
}

bool w_fk::isRefused(const PaidAmounts& amounts) {
    QString why;
    if (!dialog.paysBooked && amounts.due * amounts.net() < 0)
        why = "优惠金额不能超过单据金额，请重新输入!";
    else if (!dialog.paysBooked && amounts.due * amounts.paid < 0)
        why = "付款金额不能为负数，请重新输入!";
    else if (!dialog.mayOverpay && amounts.paid > amounts.net())
        why = "收款金额大于应收金额，请重新输入!";
    else if (dialog.paysBooked && !booked.takes(amounts.paid, amounts.discount))
        why = "付款金额加优惠金额不能超过未付金额，请重新输入!";
    if (!why.isEmpty())
        MessageBox("提示", why);
    return !why.isEmpty();
}

void w_fk::book(Posting& posting) {
    const QString why = dialog.refusal ? dialog.refusal(ist_fk) : "";
    posting.require(why.isEmpty(), why);
    const long row = dw_1.GetRow();
    const String code = dw_1.GetItemString(row, books.items.code);
    posting.require(!Party::isGone(code), ist_fk.khmc.text() + " 的资料已被删除，请关闭本窗口，重新付款。");
    PaidAmounts amounts = this->amounts();
    amounts.opening = books.owed(code, ist_fk.khmc); // others book meanwhile
    show(amounts);
    posting.save(dw_1);
    books.book(posting, dw_1.GetItemNumber(row, "xh"), dialog.status[amounts.state()]);
}

// The item keeps its amounts and dates; how it was paid in the end and the remark are the latest.
void w_fk::settle(Posting& posting) {
    const long row = dw_1.GetRow();
    const PaidAmounts paid = amounts();
    books.settle(posting, booked, paid.paid, paid.discount);
    if (paid.paid != 0)
        books.payBy(posting, booked.identity, dw_1.GetItemString(row, form.method));
    posting.execute("update " + books.items.table + " set bz = ? where xh = ?",
                    {dw_1.GetItemString(row, "bz"), booked.identity});
}
