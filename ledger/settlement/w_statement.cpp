/*
 * Lets a clerk settle one party's open items: pick() chooses the party and fills the lines, ticks
 * and typed amounts pass through the settlement, and saving and auditing check the result before
 * it is handed on. The constructor wires the controls to these methods; changing() handles one
 * typed field, tickAll() a whole column, and both leave the sums to ue_sum. What is still being
 * typed has to be accepted before anything is checked or replaced. With face.isPublic amounts
 * aren't checked while typing or saving, just by the audit.
 */
#include "ledger/settlement/w_statement.h"

#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

// Both arguments are kept as references, so they have to live as long as the window.
w_statement::w_statement(const SettlementKind& kind, const StatementFace& face)
    : w_finance_document(kind.document, face.document), kind(kind), face(face) {
    for (CommandButton* const button : {&cb_select, &cb_1, &cb_2})
        button->TabOrder(dw_button.TabOrder() + 1); // Enter goes from the form to the lines, and then to the toolbar
    besideForm.insert(besideForm.begin(), {{&cb_2, face.second.place}, {&cb_1, face.first.place}});

    // Within the constructor a plain `face` is the parameter, which a lambda capturing `this`
    // alone can't use; this->face is the member.
    cb_1.clicked += [this] { tickAll(this->face.first.ticks); };
    cb_2.clicked += [this] { tickAll(this->face.second.ticks); };
    // Calls the base's beginTyping() by name, because the one of this class would put the focus
    // back on this button.
    cb_select.clicked += [this] {
        if (pick())
            w_finance_document::beginTyping();
    };
    cb_select.Visible(!face.choose.isEmpty());
    dw_1.buttonclicked += [this] { pick(); };
    dw_1.dropdown += [this]() -> long {
        // Returns 1 for the party's column whether or not pick() took somebody.
        const bool isParty = dw_1.GetColumnName() == this->kind.party.header.code;
        if (isParty)
            pick();
        return isParty;
    };

    document.completing += [this] {
        this->kind.party.rename(document);
        settlement.payBy(document.text("fkfs"));
    };
    document.showing += [this] {
        document.hasChanges() ? settlement.sum() : settlement.showTotal();
        document.isAudited() ? settlement.showSettled() : settlement.showTicks();
    };

    dw_2.keyenter += [this] { // from a tick to the payment; down to the last line, where it goes on to the next field
        const bool goesOn = dw_2.GetColumnName() == "xz" || dw_2.GetRow() == dw_2.RowCount();
        if (goesOn)
            Send(Handle(dw_2), 256, Keyboard::Tab);
        return goesOn;
    };
    // What was received isn't given away: keys lead from the form and from payment to payment.
    const auto goToPayment = [this] {
        const QString column = dw_2.GetColumnName();
        const bool isBeside = column == "xz" || column == this->kind.discount;
        // Row 0 means there is no current line. The focus change that SetColumn() causes doesn't
        // repeat this, since the payment column isn't one of those beside it.
        if (isBeside && dw_2.GetRow() > 0 && !dw_2.isEditing() && !dw_2.isPressed())
            dw_2.SetColumn(this->kind.receipt);
    };
    dw_1.losefocus += goToPayment;
    // Tab with a modifier, another key or a mouse press clears the flag, so the tick and the
    // discount can still be reached by clicking or going backwards.
    dw_2.keydown += [this](long code, long flags) { isTabbing = code == Keyboard::Tab && flags == 0; };
    dw_2.lbuttondown += [this] { isTabbing = false; };
    dw_2.itemfocuschanged += [this, goToPayment] {
        if (isTabbing)
            goToPayment();
    };
    dw_2.on("ue_sum") += [this] { settlement.sum(); };
    dw_2.editchanged += [this] { dw_2.PostEvent("ue_sum"); };
    dw_2.itemchanged += [this](long row, const DwObject& column, const String& data) -> long {
        return changing(row, column.name, data);
    };
}

void w_statement::open() {
    w_finance_document::open();
    // Where the audit isn't offered by this button, ue_saveall() offers it after storing.
    dw_button.of_setenabled("审核", face.isPublic);
}

void w_statement::showState() {
    w_finance_document::showState();
    cb_1.Enabled(!document.isAudited());
    cb_2.Enabled(!document.isAudited());
}

void w_statement::beginTyping() {
    if (cb_select.Visible())
        cb_select.SetFocus(); // a statement begins with the customer
    else
        w_finance_document::beginTyping();
}

void w_statement::beginReading() {
    dw_2.SetFocus();
    dw_2.SetColumn(kind.receipt);
}

bool w_statement::pick() {
    if ((document.isAudited() && face.keepsAudited) || !document.accept()) // what is being typed counts
        return false;
    const auto party = kind.party.ask(dw_1.soughtText());
    if (!party || !mayTakeFrom(*party))
        return false;
    // Read between the two calls: mayTakeFrom() may have opened or begun another statement, and
    // take() may leave the audited one, whose disabled buttons then have to be set anew.
    const bool wasAudited = document.isAudited(); // by now
    if (!settlement.take(*party))
        return false;
    if (wasAudited)
        showState(); // of another statement
    return true;
}

// Another party's items replace the lines, and with them what was typed.
bool w_statement::mayTakeFrom(const Party& party) {
    if (document.isAudited() || document.text(kind.party.header.code).text() == party.code.text())
        return true; // it stays
    // Nothing worth keeping was entered, so the party is changed without a question.
    if (!dw_2.hasChanges() || !settlement.settlesAny()) {
        chooseFor(party, kind.party);
        return true;
    }
    const QString his = party.name.text();
    const QString otherwise =
        settlement.isStoredFor(party) ? "它仍是 " + his + " 的单据。" : "为 " + his + " 另开新单。";
    const PartyChoice::Columns& shown = kind.party.header;
    // Distinguishes a changed party from changed amounts: stored for A and switched to B, the
    // question says that it now belongs to B; otherwise it just mentions changes.
    const bool becomesAnothers = document.stored(shown.code).text() != document.text(shown.code).text();
    const QString change = becomesAnothers ? "已改成 " + document.text(shown.name).text() + " 的，" : "有改动";
    const QString question =
        document.named() + change + "还没有保存。现在保存吗?\n选择<否>--放弃这些改动，" + otherwise;
    if (offerSaving([this] { return saveAndTell(); }, 3, "提示", question) != 0)
        return false;
    // Asked again instead of remembered, since saving can change the answer. Stored for A,
    // switched to B, and A is chosen again: if the changes are dropped, A's statement is reopened;
    // if they were saved, it is B's now, and a new one begins for A.
    if (settlement.isStoredFor(party))
        document.open(document.stored(kind.document.numbers.column));
    else
        beginNext(kind.party);
    return true;
}

// Typing -------------------------------------------------------------------------------------------------

long w_statement::changing(long row, const QString& column, const String& data) {
    const bool isDiscount = column == kind.discount;
    const Decimal typed = orZero(Round(Dec(data), 2));
    // What the tick has paid follows the discount.
    const StatementLine before = settlement.line(row);
    // Payable 100, discount 10 and receipt 90 on a ticked line: 90 is 100 - 10, so the receipt
    // follows. When the discount becomes 20, the receipt is set to 0 first, or else 20 + 90 would
    // be refused as more than 100; tick() then pays the line again. A typed receipt of 50 doesn't
    // match and stays.
    const bool follows = isDiscount && bool(dw_2.GetItemNumber(row, "xz") == 1) &&
                         bool(before.receipt == before.payable() - before.discount);
    if (follows)
        dw_2.SetItem(row, kind.receipt, 0);
    const bool isAmount = !data.isEmpty() && (column == kind.receipt || isDiscount);
    const bool isRefused = isAmount && !face.isPublic && wf_check_input_dwrow(column, typed, row) == 0;
    // A refused amount is replaced by 0. An emptied field isn't checked, but an emptied discount
    // is stored as 0 when the receipt follows it.
    if (isAmount || follows)
        dw_2.SetItem(row, column, isRefused ? Decimal(0) : typed); // as it is shown
    if (follows)
        settlement.tick(row, true);
    else if (column == "xz")
        settlement.tick(row, bool(data == "1"));
    dw_2.PostEvent("ue_sum"); // once the value is stored
    return isRefused;
}

int w_statement::wf_check_input_dwrow(const String& as_dwo_name, const Decimal& ad_money, long al_row) {
    const bool isDiscount = bool(as_dwo_name == kind.discount);
    const StatementLine taken = settlement.line(al_row);
    // A negative amount is money owed the other way, so the messages turn around: with -100 open,
    // -120 is beyond it by being smaller.
    const Decimal open = taken.payable();
    const bool owes = bool(open > 0);
    const QString received = "实" + face.moneyWord + "金额";
    const QString name = isDiscount ? "优惠金额" : received;
    const QString beyond = (owes ? "大于未" : "小于未") + face.moneyWord + "金额，";
    QString why;
    // The typed amount is weighed together with the other one already on the line: 100 open, 90
    // received and a discount of 20 make 110, too much together though 20 alone would fit.
    switch (misfit(open, ad_money, isDiscount ? taken.receipt : taken.discount)) {
    case Misfit::None:
        return 1;
    case Misfit::WrongSign:
        why = "本张单据总额应向客户" + (owes ? face.moneyWord : "付") + "款（这时输入金额应该为" +
              (owes ? "正" : "负") + "数），请输入正确金额！";
        break;
    case Misfit::TooMuch:
        why = name + beyond + "请输入正确" + name + "！";
        break;
    case Misfit::TooMuchTogether:
        why = received + "加优惠金额" + beyond + "请确认输入！";
        break;
    }
    MessageBox("软件提醒您", why);
    return 0;
}

void w_statement::tickAll(bool ticked) {
    if (dw_2.RowCount() < 1 || !acceptTyped(dw_2)) // a discount being typed counts
        return;
    // Redrawing is off during the loop and the sums are worked out once after it, not for each
    // line. tick() is called here for every line, as changing() does for a single one.
    dw_2.SetRedraw(false);
    for (long row = 1; row <= dw_2.RowCount(); ++row) {
        dw_2.SetItem(row, "xz", ticked ? 1 : 0);
        settlement.tick(row, ticked);
    }
    dw_2.SetRedraw(true);
    dw_2.TriggerEvent("ue_sum");
}

// Saving -------------------------------------------------------------------------------------------------

void w_statement::ue_saveall() {
    if (face.isPublic) {
        ue_save(1);
        return;
    }
    if (!prepare())
        return;
    // requireCurrent() takes part in the posting, so what it refuses isn't stored. The audit is
    // offered only after success.
    if (const Posted done = document.store([this](Posting& posting) { requireCurrent(posting); }))
        offerAudit();
    else
        MessageBox(face.unsaved.first, document.whyUnsaved(done, face.unsaved.second), Icon::StopSign);
}

long w_statement::ue_save(long abswitch) {
    w_finance_document::ue_save(abswitch);
    if (!save())
        return -1;
    tellSaved("正在存盘...");
    return 1;
}

bool w_statement::prepare() {
    if (!document.accept() || !document.isFilled(kind.party.header.code, kind.party.field) || !isPayable())
        return false;
    if (!settlement.settlesAny()) {
        MessageBox("提示", "无账款信息无法保存");
        return false;
    }
    // The order matters: typed values are accepted first, then the form is checked, then the
    // lines. A public statement skips the check of amounts here.
    if (face.isPublic || ue_checkdate() > 0)
        return true;
    Beep(5);
    return false;
}

bool w_statement::isPayable() { return document.isFilled("fkfs", "付款方式") && document.isFilled("po_no", "单号"); }

long w_statement::ue_checkdate() {
    // Goes over the lines as they stand, while changing() sees just what is typed. The first line
    // that doesn't fit ends it; having no lines gives -1 without a message.
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (!settlement.line(row).fits()) {
            MessageBox("温馨提示", "您录入优惠金额加上" + face.moneyWord + "款金额大于应" + face.moneyWord +
                                       "金额，请修改后在保存。");
            return -1;
        }
    return dw_2.RowCount() > 0 ? 1 : -1;
}

// Auditing -----------------------------------------------------------------------------------------------

void w_statement::ue_sh() {
    const auto refuse = [](const String& why) { MessageBox("温馨提示", why); };
    // The form needs a row before the party can be read from it.
    if (dw_1.GetRow() < 1)
        return refuse("主单没有数据，不能审核");
    if (document.text(kind.party.header.code).isEmpty())
        return refuse("没有" + kind.party.word + "信息，不能审核");
    if (dw_2.RowCount() < 1)
        return refuse("没有明细数据，不能审核");
    if (!document.accept() || !isPayable() || !isPaidThroughout())
        return;
    // Asked after accept(), because the value being typed may be the only one that settles
    // something.
    if (!settlement.settlesAny())
        return refuse("没有明细数据，不能审核");
    const QString outdated = settlement.whyOutdated();
    // An empty reason means there is nothing to ask. Declining here leaves the statement
    // unaudited, and isMeant() is then not asked at all.
    const bool isAgreed = outdated.isEmpty() || isYes("提示", outdated + "\n仍按入账金额结算吗?");
    if (!isAgreed || !settlement.isMeant())
        return;

    const Posted done = settlement.audit();
    if (!done) {
        MessageBox("错误", "单据审核失败：" + done.why, Icon::StopSign);
        return;
    }
    // The window shows the audited state before the message opens, which holds the user until it
    // is answered.
    showState();
    TriggerEvent("ue_other");
    MessageBox(face.audited.first, face.audited.second);
}

// Untouched lines aren't part of it, unless all are.
bool w_statement::isPaidThroughout() {
    // When something is settled, a touched line without a receipt is refused and untouched ones
    // are passed over. When nothing is, the comparison turns around and the first untouched line
    // is refused. For statements that aren't public the loop doesn't run.
    const bool settlesAny = settlement.settlesAny();
    for (long row = 1; face.isPublic && row <= dw_2.RowCount(); ++row)
        if (const StatementLine line = settlement.line(row); line.receipt == 0 && line.isTouched() == settlesAny) {
            dw_2.ScrollToRow(row);
            MessageBox("提示", "单据金额为零，不允许审核！");
            return false;
        }
    return true;
}
