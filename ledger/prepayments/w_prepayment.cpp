/*
 * Turns what the clerk enters, a party in the header and amounts in the lines, into items for the
 * books. An edit in either half ends in derive, which fills the other columns of the lines from
 * the header and the chosen direction and then renews the total. The audit first runs prepare,
 * which checks the document and derives once more, and then books the lines in one posting. The
 * signed total from due needs a chosen direction, so it is for documents that have passed
 * isComplete.
 */
#include "ledger/prepayments/w_prepayment.h"

#include "common/rows.h"
#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "runtime/values/functions.h"

w_prepayment::w_prepayment(const PrepaymentKind& kind) : w_finance_document(kind.document, kind.face), kind(kind) {
    dw_1.buttonclicked += [this] { pick(); };
    dw_1.dropdown += [this]() -> long {
        if (dw_1.GetColumnName() != this->kind.party.header.code)
            return uo_comctl_month_fordw::drop(dw_1);
        // In the code of the party the picker takes the place of the list that would drop down,
        // and 1 is returned for it; other columns leave the result to the month control.
        pick();
        return 1;
    };
    dw_2.enterAsTab();
    // An amount or direction that still waits in the other half counts, too: it is on screen.
    dw_1.postmodify_user += [this] {
        dw_2.AcceptText();
        derive();
    };
    dw_2.postmodify_user += [this] {
        if (dw_1.GetColumnName() == "szfs") // a wrong date may wait, which is asked about when all is saved
            dw_1.AcceptText();
        derive();
    };
    // While the clerk types, the row still holds the old amount, so only the difference is added.
    // With a total of 250 and a line changed from 100 to 130, 30 more gives 280.
    dw_2.editchanged += [this](long line, const DwObject& column, const String& typed) {
        if (column.name == this->kind.amount)
            showTotal(Dec(typed) - amountOf(line));
    };
    // The party is renamed first, because derive copies its name from the header into the lines.
    // Total and amounts may so far have been shown without being marked as changed; setting them
    // to their own value marks them, so that they are stored.
    document.completing += [this] {
        this->kind.party.rename(document);
        derive();
        // Now these are changes.
        dw_1.SetItem(dw_1.GetRow(), "bcje", dw_1.GetItemDecimal(dw_1.GetRow(), "bcje"));
        for (long line = 1; line <= dw_2.RowCount(); ++line)
            dw_2.SetItem(line, this->kind.amount, dw_2.GetItemDecimal(line, this->kind.amount));
    };
    // An audited document keeps its stored total. An unchanged draft is only added up, because
    // derive would write into its lines and turn mere opening into a change.
    document.showing += [this] {
        showOwed();
        if (!document.isAudited())
            document.hasChanges() ? derive() : showTotal();
    };
}

void w_prepayment::pick() {
    if (document.isAudited() || !document.accept())
        return;
    const auto party = kind.party.ask(dw_1.soughtText());
    if (!party)
        return;
    chooseFor(*party, kind.party);
    kind.party.enter(*party, document);
    // The lines take code and name from the header, so this has to come after the party is entered
    // there.
    derive();
}

// The lines ----------------------------------------------------------------------------------------------

const PrepaymentKind::Money* w_prepayment::money() const {
    if (isAdvance())
        return &kind.money.front();
    const String direction = document.text("szfs");
    for (const PrepaymentKind::Money& each : kind.money)
        if (direction == each.direction)
            return &each;
    return nullptr;
}

// What other programs store as typed has lost its cents, but not its sign.
void w_prepayment::showOwed() {
    for (long line = 1; line <= dw_2.RowCount(); ++line) {
        // The sign of the stored debt comes from the direction, so only its size is used, with the
        // sign of the typed column. A debt of -12.35 beside a typed 12 shows 12.35, beside -12 it
        // shows -12.35. An amount changed since loading is left alone.
        const Decimal owed = orZero(dw_2.GetItemDecimal(line, kind.books.items.due)), amount = owed < 0 ? -owed : owed;
        if (owed != 0 && dw_2.GetItemStatus(line, kind.amount) == NotModified)
            showOnly(dw_2, line, kind.amount, amountOf(line) < 0 ? -amount : amount);
    }
}

Decimal w_prepayment::amountOf(long line) const { return orZero(dw_2.GetItemDecimal(line, kind.amount)); }

void w_prepayment::showTotal(const Decimal& more) {
    Decimal total = more;
    for (long line = 1; line <= dw_2.RowCount(); ++line)
        total += amountOf(line);
    showOnly(dw_1, dw_1.GetRow(), "bcje", total);
}

void w_prepayment::derive() {
    for (long line = 1; line <= dw_2.RowCount() && dw_1.GetRow() > 0; ++line)
        derive(line);
    // The total comes last because each line has just been rounded to cents.
    showTotal();
}

void w_prepayment::derive(long line) {
    put(dw_2, line, kind.amount, Round(dw_2.GetItemDecimal(line, kind.amount), 2));
    if (const PrepaymentKind::Money* const money = this->money()) {
        put(dw_2, line, kind.code, money->code);
        put(dw_2, line, kind.word, money->word);
        // These columns get the same signed amount: 100 with the sign -1 is written as -100 in
        // each of them.
        for (const QString& column : kind.due)
            put(dw_2, line, column, amountOf(line) * money->sign);
    }
    // On a new item nothing is paid, whatever another program has stored.
    for (const QString& column : {kind.books.items.received, kind.books.items.discounted})
        put(dw_2, line, column, 0);
    const PartyChoice::Columns& party = kind.party.header;
    kind.party.line.write(dw_2, line, {.code = document.text(party.code), .name = document.text(party.name)});
    // While the header has no date yet, the lines keep theirs.
    if (const DateTime date = dw_1.GetItemDateTime(dw_1.GetRow(), kind.document.date); !date.isNull())
        for (const QString& column : kind.dates)
            put(dw_2, line, column, date);
    if (!kind.maker.isEmpty())
        put(dw_2, line, kind.maker, document.text(kind.document.numbers.maker));
}

// Saving and auditing ------------------------------------------------------------------------------------

bool w_prepayment::prepare() {
    const bool isReady = isComplete();
    if (!isReady && dw_2.GetColumnName() != kind.amount)
        dw_2.SetColumn(kind.amount); // Enter leads on there from what is missing in the header
    return isReady;
}

bool w_prepayment::isComplete() {
    const auto refuse = [this](const char* why, const char* column) {
        MessageBox("提示", why);
        dw_1.SetFocus();
        dw_1.SetColumn(column);
        return false;
    };
    // Accepting comes first, so that the checks below see what was still being typed.
    if (!document.accept() || !document.isFilled(kind.party.header.code, kind.party.field))
        return false;
    if (dw_1.GetItemDateTime(dw_1.GetRow(), "fk_date").isNull())
        return refuse("请填写付款时间！", "fk_date");
    if (!money())
        return refuse("请先选择收支方式！", "szfs");
    if (!document.isFilled(kind.document.numbers.column, "单号"))
        return false;
    if (dw_2.RowCount() < 1) {
        MessageBox("提示", "无账款信息无法保存");
        return false;
    }
    // The direction alone gives the sign. A typed -50 with the sign -1 would become a debt of 50,
    // the opposite of what the document says.
    for (long line = 1; line <= dw_2.RowCount(); ++line)
        if (amountOf(line) < 0)
            return refuseAmount(line, QString("金额请输入正数，应收还是应付由单据的收支方式决定。") +
                                          (isAdvance() ? "\n要退款，请在结算单中勾选原来的那笔预付款。" : ""));
    // Here a direction is certain, so code, word and signed amounts are written in every line.
    derive();
    return true;
}

bool w_prepayment::refuseAmount(long line, const QString& why) {
    MessageBox("提示", why);
    dw_2.enterRow(line);
    dw_2.SetColumn(kind.amount);
    return false;
}

// Returns -1 when nothing was saved, and then no audit is offered. Once saved it is 1, whatever
// the clerk answers to the offer.
long w_prepayment::ue_save(long abswitch) {
    w_finance_document::ue_save(abswitch);
    if (!save())
        return -1;
    offerAudit();
    return 1;
}

QString w_prepayment::effectOfAudit() {
    const bool hasDebt = !isAdvance() && due() != 0;
    return hasDebt ? "\n\n审核后：" + kind.books.debt(document.text(kind.document.party), due()) + "。" : "";
}

void w_prepayment::ue_print() {
    document.print([this] { return saveAndTell(); });
}

void w_prepayment::ue_sh() {
    if (!prepare())
        return;
    // Negative amounts have been refused by now, so a total of zero means that no line has an
    // amount. Single empty lines beside a filled one are let through and skipped when booking.
    if (dw_1.GetItemDecimal(dw_1.GetRow(), "bcje") == 0)
        return void(refuseAmount(dw_2.GetRow(), "金额为空或为零，不能审核！"));
    // The party is checked in the same posting and before the first item is booked.
    const Posted done = document.audit([this](Posting& posting) {
        const PartyChoice::Columns& party = kind.party.header;
        Party::require(posting, document.text(party.code), document.text(party.name), kind.party.keeper);
        for (long line = 1; line <= dw_2.RowCount(); ++line)
            if (amountOf(line) != 0) // an item of nothing could never be settled
                kind.books.book(posting, dw_2.GetItemNumber(line, "xh"), "挂账");
    });
    if (!done) {
        MessageBox("错误", "单据审核失败：" + done.why, Icon::StopSign);
        return;
    }
    showState();
    // A date of payment had to be filled in, but nothing is paid yet.
    const QString debt = kind.books.newDebt(document.text(kind.document.party), due());
    MessageBox("提示", kind.audited + (isAdvance() ? "" : "\n" + debt));
}
