#include "ledger/prepayments/w_prepayment.h"

#include "common/rows.h"
#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "runtime/values/functions.h"

w_prepayment::w_prepayment(const PrepaymentKind& kind) : w_finance_document(kind.document, kind.face), kind(kind) {
    dw_1.buttonclicked += [this] { pick(); };
    dw_1.dropdown += [this]() -> long {
        if (dw_1.GetColumnName() != this->kind.party.header.code)
            return uo_comctl_month_fordw::drop(dw_1);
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
    dw_2.editchanged += [this](long, const DwObject& column, const String& typed) {
        if (column.name == this->kind.amount)
            put(dw_1, dw_1.GetRow(), "bcje", Dec(typed));
    };
    document.completing = [this] {
        this->kind.party.rename(document);
        derive();
    };
    document.showing += [this] {
        if (dw_2.RowCount() < 1) // the item of an older document may have been deleted when it was taken off the books
            addLine();
        else if (dw_2.SetRow(1) == 1 && document.hasChanges())
            derive();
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
    derive();
}

// The line -----------------------------------------------------------------------------------------------

const PrepaymentKind::Money* w_prepayment::money() const {
    const String direction = document.text("szfs");
    for (const PrepaymentKind::Money& each : kind.money)
        if (direction == each.direction)
            return &each;
    return nullptr;
}

void w_prepayment::addLine() {
    const Decimal amount = dw_1.GetItemDecimal(dw_1.GetRow(), "bcje");
    dw_2.SetItem(dw_2.InsertRow(0), kind.amount, amount);
    derive();
    for (DataWindow* const part : {&dw_1, &dw_2})
        part->SetItemStatus(1, 0, Buffer::Primary, NotModified); // nothing was typed
}

void w_prepayment::derive() {
    const long row = dw_1.GetRow(), line = dw_2.GetRow();
    if (row < 1 || line < 1)
        return;
    const Decimal typed = Round(dw_2.GetItemDecimal(line, kind.amount), 2), amount = orZero(typed);
    put(dw_2, line, kind.amount, typed);
    put(dw_1, row, "bcje", amount);
    if (const PrepaymentKind::Money* const money = this->money()) {
        put(dw_2, line, kind.code, money->code);
        put(dw_2, line, kind.word, money->word);
        for (const QString& column : kind.due)
            put(dw_2, line, column, amount * money->sign);
    }
    const PartyChoice::Columns& party = kind.party.header;
    kind.party.line.write(dw_2, line, {.code = document.text(party.code), .name = document.text(party.name)});
    for (const QString& column : kind.dates)
        put(dw_2, line, column, dw_1.GetItemDateTime(row, kind.document.date));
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
    if (dw_2.GetItemDecimal(dw_2.GetRow(), kind.amount) < 0)
        return refuseAmount("金额请输入正数，应收还是应付由单据的收支方式决定。");
    derive();
    return true;
}

bool w_prepayment::refuseAmount(const char* why) {
    MessageBox("提示", why);
    dw_2.SetFocus();
    dw_2.SetColumn(kind.amount);
    return false;
}

long w_prepayment::ue_save(long abswitch) {
    w_finance_document::ue_save(abswitch);
    if (!save())
        return -1;
    offerAudit();
    return 1;
}

void w_prepayment::ue_sh() {
    if (!prepare())
        return;
    if (orZero(dw_2.GetItemDecimal(dw_2.GetRow(), kind.amount)) == 0)
        return void(refuseAmount("金额为空或为零，不能审核！"));
    const Posted done = document.audit([this](Posting& posting) {
        const PartyChoice::Columns& party = kind.party.header;
        Party::require(posting, document.text(party.code), document.text(party.name), kind.party.keeper);
        kind.books.book(posting, dw_2.GetItemNumber(dw_2.GetRow(), "xh"), "挂账");
    });
    if (!done) {
        MessageBox("错误", "单据审核失败：" + done.why, Icon::StopSign);
        return;
    }
    showState();
    MessageBox("提示", kind.audited);
}
