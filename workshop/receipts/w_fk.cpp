/*
 * Runs the payment dialog from the opener's parameter to the closing answer. ue_new compares the
 * document with the stored one, works out the amounts and fills a single DataWindow row. Typing
 * then changes amounts, and show copies them to the row, so the row follows amounts and not the
 * other way round. confirm works on a copy, passes it through isRefused and isMeant, and posts it
 * with book or settle. stored and booked keep what the user was shown, which later checks compare
 * against, so ue_new has to run before anything is confirmed.
 */
#include "workshop/receipts/w_fk.h"

#include "common/globals.h"
#include "common/parties/party.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/database/collation.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

// Gives an empty text unless the total is known and exactly 0, as a null total means that no
// amount has been entered yet. The sum of the lines is added only where there is one.
QString whatZeroMeans(const std::optional<Books::Document>& document) {
    if (!document || document->total.isNull() || document->total != 0)
        return {};
    return "这张单据的金额是 0 元，入账后即为结清。" +
           (document->lines.isNull() ? "" : "\n明细合计是 " + yuan(document->lines) + " 元，这部分不再收付。");
}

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
    dw_1.editchanged += [this](long, const DwObject& column, const String& text) { typing(column.name, text); };
    dw_1.itemfocuschanged += [this](long, const DwObject&) { show(amounts); };
    // While a field is still being edited its text isn't accepted yet, and writing the amounts
    // back now would replace what the user is typing.
    dw_1.losefocus += [this] {
        if (!dw_1.isEditing())
            show(amounts);
    };
    dw_1.enterAsTab();
    cb_1.clicked += [this] { confirm(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_fk::open() {
    win_respones_base::open();
    ist_fk = Message.parm<st_fk>();
    dw_1.SetTransObject(sqlca);
    // Posted, so that it runs once open has returned; ist_fk and the transaction must be set by
    // then, since ue_new reads both.
    PostEvent("ue_new");
}

long w_fk::closequery() {
    // True keeps the window open, which happens only when amounts were typed and the user declines
    // to drop them. After a late booking there is nothing to lose, so nothing is asked.
    return !bookedLate && amounts.isTyped() && !isYes("提示", "输入的金额还没有入账，要放弃吗?");
}

void w_fk::leave() {
    // Cleared before closing, because closequery asks as long as amounts hold something typed.
    amounts = {};
    Close(*this);
}

String w_fk::itemKind() const { return dialog.kind.isEmpty() ? ist_fk.zt : String(dialog.kind); }

void w_fk::ue_new() {
    // Text still in the edit control has to reach the row first; the method and remark are read
    // from that row just below, before Reset removes it. This matters when showChanged runs ue_new
    // a second time.
    dw_1.AcceptText();
    const auto entered = [this](const QString& column) { // before, when it is filled in anew
        const long row = dw_1.definition()->column(column) ? dw_1.GetRow() : 0;
        return row > 0 ? dw_1.GetItemString(row, column) : String(Null);
    };
    const String method = entered(form.method), typedRemark = entered("bz");
    dw_1.Reset();
    String code, plate, remark;
    QString news;
    try {
        if (dialog.paysBooked && !findBooked()) {
            leave();
            return;
        }
        // Has to come before the plate and code are read, as takeStored may replace the party,
        // code, plate and total in ist_fk.
        if (!dialog.paysBooked)
            news = takeStored(books.document(ist_fk.yw_code, itemKind()));
        plate = ist_fk.cp;
        code = unlessBlank(ist_fk.khcode);
        if (code.isEmpty() && !books.masters.code.isEmpty())
            code = books.codeOf(ist_fk.khmc);
        // He may have been renamed since the document was written.
        if (const auto party = Party::read(code, books.masters.keeper))
            ist_fk.khmc = party->name;
        // Vehicles that already have a row in the balance list are passed over. Among the rest,
        // those carrying this customer's code sort first, then the lowest xh.
        if (plate.isEmpty() && dialog.looksUpPlate && !Partners::retailCustomers.owns(code))
            plate = lookUp("select mc from BA_qxqp_repair_repaircustomer_info a where cz = ? and not exists "
                           "(select 1 from HY_qxqp_CW_YS_list b where b.cz = a.cz) "
                           "order by case when customer_id = ? then 0 else 1 end, xh",
                           {ist_fk.khmc, code});
        if (dialog.paysBooked)
            remark = lookUp("select bz from " + books.items.table + " where xh = ?", {booked.identity});
        const bool isNobody = code.isEmpty() && ist_fk.khmc.isEmpty();
        // The booked item is part of what the party owes, so its open amount is taken out and
        // shown on its own. If 500 is owed and 200 of it is this item, the opening balance is 300.
        amounts.opening = isNobody ? Decimal(0) : books.owed({code, ist_fk.khmc, plate}) - booked.open();
        unsettled = hasDocument() ? books.openBeside(booked.identity, {code, ist_fk.khmc, plate}) : Decimal(0);
    } catch (const Fault& fault) {
        MessageBox("提示", fault.text());
        leave();
        return;
    }
    amounts.due = dialog.paysBooked ? booked.payable() : Round(orZero(ist_fk.zje), 2);
    amounts.hasDocument = hasDocument();
    // A due amount of 123.45 starts with 0.45 waived. takeCents in confirm deals with the cents
    // again before posting.
    if (form.waivesCents)
        amounts.waived = cents(amounts.due);

    const long row = dw_1.InsertRow(0);
    if (row < 1)
        return;
    // Setting a column that these books lack does nothing.
    dw_1.SetItem(row, books.items.party, ist_fk.khmc);
    dw_1.SetItem(row, books.items.code, code);
    dw_1.SetItem(row, books.items.plate, plate);
    dw_1.SetItem(row, "yw_code", ist_fk.yw_code);
    dw_1.SetItem(row, books.items.kind, itemKind());
    dw_1.SetItem(row, form.method, method);
    if (ist_fk.zd_date > DateTime())
        dw_1.SetItem(row, "yw_date", ist_fk.zd_date);
    dw_1.SetItem(row, "lrr", gs_opername);
    // A remark typed before a refill wins over the one stored with the item.
    dw_1.SetItem(row, "bz", typedRemark.isEmpty() ? remark : typedRemark);
    show(amounts);
    dw_1.SetColumn(books.items.received);
    dw_1.SetFocus();
    if (!news.isEmpty())
        MessageBox("提示", news);
}

String w_fk::lookUp(const QString& sql, const u_transaction::Values& keys) {
    String found;
    sqlca.Read("往来账款", sql, keys, found);
    return found;
}

// The code tells namesakes apart, and stays when a name is corrected. Where it isn't known, name and plate do. What is
// the same to the database is the same.
static bool isOther(const Books::Document& document, const Books::Document& seen) {
    const auto differs = [&](String Books::Document::*part) {
        return compareTexts((document.*part).text().toStdString(), (seen.*part).text().toStdString()) != 0;
    };
    // One missing code is enough to fall back to name and plate, and then a difference in either
    // makes it another party.
    return document.code.isEmpty() || seen.code.isEmpty()
               ? differs(&Books::Document::party) || differs(&Books::Document::plate)
               : differs(&Books::Document::code);
}

// With what the other one says where it says nothing
static Books::Document completed(Books::Document document, const Books::Document& other) {
    for (const auto part : {&Books::Document::party, &Books::Document::plate})
        if ((document.*part).isEmpty())
            document.*part = other.*part;
    if (document.total.isNull())
        document.total = other.total;
    return document;
}

// A document is paid as it is stored, whatever its opener shows.
QString w_fk::takeStored(const std::optional<Books::Document>& document) {
    // Taken before ist_fk is overwritten below. On a refill it holds what the previous run left
    // there, not what the opener passed.
    const Books::Document said{
        .party = ist_fk.khmc, .code = ist_fk.khcode, .plate = ist_fk.cp, .total = Round(ist_fk.zje, 2)};
    // seen is the document from the previous run and is empty on the first one; that decides below
    // what the new one is compared with.
    const auto seen = std::exchange(stored, document);
    // Settled at 0, it would refuse the total that comes later.
    if (hasDocument() && (!stored || stored->total.isNull()) && orZero(said.total) == 0)
        throw Fault("这张单据还没有金额，录入后才能结算。");
    if (!stored)
        return {};
    Books::Document now = completed(*stored, said);
    // On the first run the stored document is compared with the opener's, each filling its blanks
    // from the other, so a name or plate missing on one side is no difference. Later runs compare
    // the two stored versions directly.
    const bool isOtherParty = seen ? isOther(*stored, *seen) : isOther(now, completed(said, now));
    if (isOtherParty)
        now.plate = stored->plate; // the other one is somebody else's
    // A stored total of 300 against 280 from the opener is news. A stored total that is null was
    // filled from the opener above and so raises none.
    const bool isNews = isOtherParty || now.total != said.total;
    if (isOtherParty) {
        const auto owner = itemKind() == "jsd" ? Party::askOwner(stored->party, stored->plate) : std::nullopt;
        ist_fk.khcode = owner ? owner->code : stored->code;
    } else if (ist_fk.khcode.isEmpty())
        ist_fk.khcode = stored->code;
    ist_fk.khmc = now.party;
    ist_fk.cp = now.plate;
    ist_fk.zje = now.total;
    return isNews ? "这张单据已被他人更改，现在是 " + Trim(now.party.text() + " " + now.plate.text()).text() + "，" +
                        yuan(now.total) + " 元，请核对。"
                  : "";
}

bool w_fk::findBooked() {
    // The item's own number is used when the opener gives one; otherwise the item is found by
    // document number and kind.
    const auto found = ist_fk.item > 0 ? books.item(ist_fk.item) : books.itemOf(ist_fk.yw_code, itemKind());
    if (found && !found->isPaid()) {
        booked = *found;
        if (booked.open() < 0)
            nameRefund();
        return true;
    }
    MessageBox("提示", found ? isPaidOff(books) : "这笔账款已不存在，可能已被其他人取消入账。");
    return false;
}

void w_fk::nameRefund() {
    Title("供应商退款");
    dw_1.Modify(form.net + "_t.text='本次应退' " + books.items.received + "_t.text='本次收款' " + books.items.open +
                "_t.text='未退余额'");
}

// Typing -------------------------------------------------------------------------------------------------

void w_fk::show(const PaidAmounts& amounts) {
    // Remembered so that typing can return to these amounts when an edit is taken back.
    shown = amounts;
    const long row = dw_1.GetRow();
    // The index serves as both column and PaidAmounts::Field, so the order of columns must match
    // that enum.
    for (int field = 0; field < columns.size(); ++field)
        dw_1.SetItem(row, columns[field], amounts[PaidAmounts::Field(field)]);
    dw_1.SetItem(row, form.total, amounts.total());
    dw_1.SetItem(row, form.opening, amounts.opening);
    dw_1.SetItem(row, form.closing, amounts.closing());
}

// What is typed as it stood stands, too: 0 for who pays later. The screen follows as soon as the field is left.
void w_fk::typing(const QString& column, const String& text) {
    const auto field = PaidAmounts::Field(columns.indexOf(column));
    if (!columns.contains(column))
        return;
    if (!dw_1.isEditing()) // taken back
        amounts = shown;
    else if (text.isEmpty())
        amounts.empty(field);
    else
        amounts.type(field, orZero(dw_1.GetItemDecimal(dw_1.GetRow(), column)));
}

long w_fk::typed(long row, const QString& column, const String& text) {
    if (row < 1)
        return 1;
    if (column == form.method)
        amounts.settlesAll = text == "0" || text == "1"; // 支票, 现金
    else if (!columns.contains(column))
        return 0;
    else if (!text.isEmpty())
        amounts.type(PaidAmounts::Field(columns.indexOf(column)), Round(Dec(text), 2));
    // Also reached with an empty text: typing has emptied the field in amounts already, and this
    // brings the dependent columns into line.
    show(amounts);
    return 0;
}

// Confirming ---------------------------------------------------------------------------------------------

void w_fk::confirm() {
    const long row = dw_1.GetRow();
    if (row < 1 || !acceptTyped(dw_1))
        return Beep(5);
    show(amounts);
    // A copy, so that a refusal, a declined question or a failed posting leaves amounts as the
    // user typed them, without the change made by takeCents.
    PaidAmounts paid = amounts;
    paid.takeCents();
    if (isRefused(paid))
        return;
    if (dw_1.GetItemString(row, form.method).isEmpty()) {
        MessageBox(dialog.noMethodCaption, dialog.noMethod);
        dw_1.SetFocus();
        dw_1.SetColumn(form.method);
        return;
    }
    if (!isMeant(paid)) {
        dw_1.SetFocus();
        dw_1.SetColumn(books.items.received);
        return;
    }

    show(paid);
    bool isOutdated = false;
    if (const Posted done = post(sqlca,
                                 [&](Posting& posting) {
                                     // An earlier try whose answer was lost may turn out to be
                                     // booked while this one runs. Stopping here keeps the same
                                     // payment from being booked twice; the branch below then
                                     // finishes with the earlier amounts.
                                     posting.require(!bookedLate, ""); // it may be known by now
                                     // Read again inside the posting, so a change made while the
                                     // dialog stood open stops the booking. A booked item isn't
                                     // compared here; settle receives it as it was read at the
                                     // start.
                                     isOutdated = !dialog.paysBooked && hasChanged();
                                     posting.require(!isOutdated, "");
                                     dialog.paysBooked ? settle(posting, paid) : book(posting, paid);
                                 });
        !done) {
        if (bookedLate)
            return finish(*bookedLate, paid);
        // The outcome isn't known yet, so the amounts of this try are kept by value for when it
        // turns out to be stored. The dialog may be gone by then, which the QPointer shows, and an
        // amount set earlier is not replaced.
        if (sqlca.isUndecided())
            sqlca.whenStored.push_back([dialog = QPointer(this), paid] {
                if (dialog && !dialog->bookedLate) // later tries have sent nothing
                    dialog->bookedLate = paid;
            });
        // Takes back show(paid) from above, so the row again shows what was typed.
        show(amounts);
        if (isOutdated)
            showChanged();
        else
            MessageBox("正在存盘...", "存盘失败,请稍候再试!\n" + done.why);
        return;
    }
    finish(paid, paid);
}

void w_fk::finish(const PaidAmounts& paid, const PaidAmounts& typed) {
    amounts = paid;
    show(paid);
    MessageBox("正在存盘...", "存盘成功!");
    // These differ only when a late answer booked an earlier try and the user has changed the
    // amounts since.
    if (paid.paid() != typed.paid() || paid.discount() != typed.discount())
        MessageBox("提示", "入账的是连接中断前输入的 " + yuan(paid.paid()) + " 元，之后的改动没有保存。",
                   Icon::Exclamation);
    amounts = {}; // nothing is left to ask for
    static const char* const answers[] = {"1", "-1", "0"};
    // The state is the index into answers: settled gives 1, partly paid -1, unpaid 0. For an item
    // booked before, partly paid is turned into unpaid, so any rest answers 0.
    const PaidAmounts::State state = paid.state();
    CloseWithReturn(*this,
                    answers[dialog.paysBooked && state == PaidAmounts::PartlyPaid ? PaidAmounts::Unpaid : state]);
}

bool w_fk::hasChanged() const {
    const auto now = books.document(ist_fk.yw_code, itemKind());
    // A document that has appeared or vanished counts as changed. A null total equals 0 here, so
    // entering a total of 0 is no change.
    return now.has_value() != stored.has_value() ||
           (now && (orZero(now->total) != orZero(stored->total) || isOther(*now, *stored)));
}

void w_fk::showChanged() {
    if (books.document(ist_fk.yw_code, itemKind()))
        return ue_new();
    MessageBox("提示", "这张单据已被他人删除，不能再付款。");
    leave();
}

// The first rule that applies gives the message, so the order matters: cases without a document
// come before the comparisons with its total. The products test signs, so refunds pass by the same
// rules. With 100 due, a discount of 120 gives 120 * -20 and is refused; with -100 due, a discount
// of -20 gives -20 * -80 and passes.
bool w_fk::isRefused(const PaidAmounts& paid) {
    const Decimal discount = paid.discount();
    QString why;
    if (!hasDocument() && paid.hasTypedDiscount())
        why = "没有单据，不能优惠。请取消，选中要付的单据，用“付款”录入优惠。";
    else if (!hasDocument() && paid.net() == 0 && paid.paid() == 0)
        why = "没有输入应付或付款金额，没有入账。";
    else if (!dialog.paysBooked && hasDocument() && discount * (paid.due - discount) < 0)
        why = "优惠金额应在 0 和单据金额之间，请重新输入!";
    else if (stored && paid.due == 0 && paid.paid() != 0)
        why = "这张单据的金额是 0 元，不能收付款，请先录入金额!";
    else if (!dialog.paysBooked && paid.due * paid.paid() < 0)
        why = "付款金额不能为负数，请重新输入!";
    else if (!dialog.mayOverpay && paid.paid() > paid.net())
        why = "收款金额大于应收金额，请重新输入!";
    else if (dialog.paysBooked && !booked.takes(paid.paid(), discount))
        why = "付款金额加优惠金额不能超过未付金额，请重新输入!";
    if (!why.isEmpty())
        MessageBox("提示", why);
    return !why.isEmpty();
}

// Such as money paid in advance, or goods returned that were never paid for.
QString w_fk::whatSetsOff(const PaidAmounts& paid) {
    // Only an open amount of the opposite sign can set off the payment.
    if (paid.paid() * unsettled >= 0)
        return {};
    const Decimal rest = paid.net() + unsettled;
    // With 100 net, 100 paid and -30 unsettled, 70 is enough, so the user is told. With -150
    // unsettled the rest is -50, against the direction of payment, and 0 is needed. Paying 60
    // where 70 is needed raises nothing.
    const Decimal needed = rest * paid.paid() > 0 ? rest : Decimal(0);
    if ((paid.paid() - needed) * paid.paid() <= 0)
        return {};
    return (unsettled < 0 ? books.statements.credit : books.statements.debt) + sizeOf(unsettled) +
           " 元。\n要抵扣的，请把" + label(books.items.received) + "改为 " + sizeOf(needed) + "，入账后再开“财务 - " +
           books.statements.name + "”。";
}

bool w_fk::isMeant(const PaidAmounts& paid) {
    QStringList says;
    if (const QString zero = whatZeroMeans(stored); !zero.isEmpty())
        says << zero;
    if (hasDocument() && paid.isOverpaid())
        says << label(books.items.received) + "大于" + label(form.net) + "。";
    // Asks when the method says that not all is paid but the money covers everything. Paying 40 of
    // 100 leaves 60 * 40, above 0, and passes; paying 100 leaves 0 and is asked about.
    if (!paid.settlesAll && paid.paid() != 0 && paid.open() * paid.paid() <= 0)
        says << "按入账方式没有付款，" + label(books.items.received) + "却是 " + yuan(paid.paid()) + "。";
    if (const QString setOff = whatSetsOff(paid); !setOff.isEmpty())
        says << setOff;
    for (const auto& [field, amount] : paid.replaced())
        says << "先前输入的" + label(columns[field]) + " " + yuan(amount) + " 已变为 " + yuan(paid[field]) + "。";
    if (says.isEmpty())
        return true;
    // The full list of amounts is added only when something above needs confirming; an ordinary
    // payment is booked without a question.
    QStringList all;
    for (int field = 0; field < columns.size(); ++field)
        all << label(columns[field]) + " " + yuan(paid[PaidAmounts::Field(field)]);
    says << "将入账：" + all.join("，") + "。"
         << "要这样入账吗?";
    return isYes("请核对", says.join("\n"));
}

void w_fk::book(Posting& posting, PaidAmounts& paid) {
    // Runs in the same posting and before the item is saved, so a refusal there stops the booking
    // as well.
    if (dialog.prepare)
        dialog.prepare(posting, ist_fk.yw_code);
    const long row = dw_1.GetRow();
    const String code = dw_1.GetItemString(row, books.items.code);
    const String plate = books.items.plate.isEmpty() ? String() : dw_1.GetItemString(row, books.items.plate);
    paid.opening = books.owed({code, ist_fk.khmc, plate}); // others book meanwhile
    // The row is what gets saved, so the fresh opening balance and the closing one that follows
    // from it must be in it before posting.save.
    show(paid);
    posting.save(dw_1);
    // xh is read after the save, from the saved row, to name the item to the books.
    books.book(posting, dw_1.GetItemNumber(row, "xh"), dialog.status[paid.state()]);
}

// The item keeps its amounts and dates; how it was paid in the end and the remark are the latest.
void w_fk::settle(Posting& posting, const PaidAmounts& paid) {
    const long row = dw_1.GetRow();
    books.settle(posting, booked, paid.paid(), paid.discount(), dw_1.GetItemString(row, form.method));
    posting.execute("update " + books.items.table + " set bz = ? where xh = ?",
                    {dw_1.GetItemString(row, "bz"), booked.identity});
}
