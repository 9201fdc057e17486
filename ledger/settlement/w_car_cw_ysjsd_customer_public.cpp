/*
 * Runs the counter window in which open items are paid, audited and printed. open() reads the
 * parameter, begins a statement and has settlement fill the lines; editing then keeps payment,
 * discount and total in step, and settle() checks the entries before the audit. dw_1 holds the
 * head unseen, dw_2 shows the lines, and document and settlement work on both. The set of typed
 * cells decides whether a payment may be recalculated and whether closing asks first.
 */
#include "ledger/settlement/w_car_cw_ysjsd_customer_public.h"

#include "common/texts.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/message.h"

static WindowClass<w_car_cw_ysjsd_customer_public> registered("w_car_cw_ysjsd_customer_public");

w_car_cw_ysjsd_customer_public::w_car_cw_ysjsd_customer_public() : Window(Response) {
    Title("客户结算单");
    Resize(2926, 1728);
    // showState() brings st_sh back once the statement is audited.
    for (Control* const hidden : std::initializer_list<Control*>{&cb_3, &dw_1, &cb_select, &st_sh})
        hidden->Visible(false);
    st_1.setWordWrap(true);
    st_1.TextColor(Look::faint);
    st_sh.Font("Arial", 18, true);
    st_sh.TextColor(Look::danger);
    dw_2.Border(false);
    cb_1.Default(true);
    cb_2.Cancel(true);

    dw_2.on("ue_sum") += [this] { settlement.sum(); };
    dw_2.editchanged +=
        [this](long row, const DwObject& column, const String& text) { typing(row, column.name, text); };
    dw_2.itemchanged += [this](long row, const DwObject& column, const String& data) {
        // The user can't reach the hidden head, so the method chosen on a line is copied to fkfs,
        // which isPayable() checks.
        if (column.name == counterSettlement.method)
            dw_1.SetItem(dw_1.GetRow(), "fkfs", data);
        else if (column.name == counterSettlement.receipt || column.name == counterSettlement.discount)
            dw_2.SetItem(row, column.name, amount(row, data));
        // An emptied payment beside a typed discount is calculated again: with 100 payable and a
        // discount of 10 it becomes 90.
        if (column.name == counterSettlement.receipt && data.isEmpty() && isTyped(row, counterSettlement.discount))
            payRest(row, settlement.line(row).discount);
        dw_2.PostEvent("ue_sum"); // once the value is stored
    };
    dw_2.enterAsTab();
    cb_1.clicked += [this] { settle(); };
    cb_2.clicked += [this] { Close(*this); };
    cb_3.clicked += [this] { ue_print(); };
    cb_select.clicked += [this] { pick(); };
}

void w_car_cw_ysjsd_customer_public::open() {
    Window::open();
    centre();
    ist_fk = Message.parm<st_fk>();
    // Without a document and an item, SettledItems would stand for everything the customer has
    // open.
    if (ist_fk.yw_code.isEmpty() && ist_fk.item == 0) { // of no document
        MessageBox("提示", settlement.nothingIsOpen());
        Close(*this);
        return;
    }
    // Has to come before take(): beginning a statement drops what is on screen, and so would drop
    // the new lines.
    ue_open();
    // Who bought over the counter may have no card.
    const Party party = Party::read(ist_fk.khcode).value_or(Party{.code = ist_fk.khcode, .name = ist_fk.khmc});
    if (!settlement.take(party, {ist_fk.yw_code, ist_fk.item}) || dw_2.RowCount() < 1) { // the user was told why
        Close(*this);
        return;
    }
    // The parameter may bring no name; the line has the one that was booked.
    if (document.text("kh_name").isEmpty())
        dw_1.SetItem(1, "kh_name", dw_2.GetItemString(1, counterSettlement.name));
    // itemchanged reports just what the user chooses, so a method that the line already has must
    // be copied here.
    if (dw_2.RowCount() > 0)
        dw_1.SetItem(1, "fkfs", dw_2.GetItemString(dw_2.GetRow(), counterSettlement.method));
    dw_2.SetFocus();
}

// A result of 1 keeps the window open. Amounts that were filled in without typing don't raise the
// question.
long w_car_cw_ysjsd_customer_public::closequery() {
    return !typed.empty() && document.hasChanges() && !isYes("提示", "输入的金额还没有入账，要放弃吗?");
}

void w_car_cw_ysjsd_customer_public::showState() {
    const bool audited = document.isAudited();
    st_sh.Visible(audited);
    cb_1.Enabled(!audited);
    cb_2.Text(audited ? "关闭" : "取消");
}

// Passes no SettledItems, so unlike open() it lists whatever the chosen customer has open.
void w_car_cw_ysjsd_customer_public::pick() {
    const auto party = counterSettlement.party.ask(dw_1.soughtText());
    if (party && settlement.take(*party))
        showState();
}

// In cents, a refund without its minus, too
Decimal w_car_cw_ysjsd_customer_public::amount(long row, const String& typed) const {
    // With -80 open, a typed 30.456 becomes -30.46.
    return withSignOf(settlement.line(row).open(), Round(Dec(typed), 2));
}

// What is typed on a line goes for the statement. A discount leaves the rest to be paid, unless a payment was typed.
void w_car_cw_ysjsd_customer_public::typing(long row, const QString& column, const String& text) {
    const bool isDiscount = column == counterSettlement.discount;
    // Tested before the empty text, so that clearing the remark clears it in the head as well. An
    // emptied amount no longer counts as typed and may be calculated again.
    if (column == "bz")
        dw_1.SetItem(dw_1.GetRow(), "bz", text);
    else if (text.isEmpty())
        typed.erase(cell(row, column));
    else if (isDiscount || column == counterSettlement.receipt)
        typed.insert(cell(row, column));
    // Follows the keystrokes: with 200 payable, typing 15 as the discount sets the payment to 199
    // after the first digit and to 185 after the second.
    if (isDiscount && !isTyped(row, counterSettlement.receipt)) {
        payRest(row, amount(row, text));
        settlement.sum();
    }
}

void w_car_cw_ysjsd_customer_public::payRest(long row, const Decimal& discount) {
    // Not limited to zero: a discount of 120 on 100 payable leaves -20. settle() checks the line
    // with fits() before it audits.
    dw_2.SetItem(row, counterSettlement.receipt, settlement.line(row).payable() - discount);
}

w_car_cw_ysjsd_customer_public::Cell w_car_cw_ysjsd_customer_public::cell(long row, const QString& column) const {
    // Keyed by the item and not the row, so a mark stays with its item when dropped lines move the
    // others up.
    return {dw_2.GetItemNumber(row, "item").toInt(), column};
}

// Settling -----------------------------------------------------------------------------------------------

bool w_car_cw_ysjsd_customer_public::isPayable() {
    if (document.isFilled("fkfs", "付款方式"))
        return document.isFilled("po_no", "单号");
    dw_2.SetFocus(); // where it is chosen
    dw_2.SetColumn(counterSettlement.method);
    return false;
}

// A buyer without a code is accepted if the window was opened for one particular item, which then
// tells what is being paid.
bool w_car_cw_ysjsd_customer_public::isCustomerKnown() const {
    return !document.text("kh_code").isEmpty() || ist_fk.item > 0;
}

bool w_car_cw_ysjsd_customer_public::isMeant() const {
    if (!settlement.isMeant())
        return false;
    // Negative when the customer has credit beside this item. The question then comes if he pays
    // more than would remain after setting it off.
    const Decimal beside = Books::customers.openBeside(dw_2.GetItemNumber(1, "item"),
                                                       {document.text("kh_code"), document.text("kh_name"), ist_fk.cp});
    const StatementLine line = settlement.line(1);
    // With 100 payable, no discount and -30 beside, 70 remain: a payment of 70 passes, one of 100
    // is asked about. With -150 beside the limit is 0, so any positive payment is asked about.
    const Decimal rest = line.payable() - line.discount + beside; // once all is set off
    return beside >= 0 || line.receipt <= std::max(rest, Decimal(0)) ||
           isYes("请核对", Books::customers.statements.credit + sizeOf(beside) +
                               " 元。\n要抵扣的，请选<否>并取消，用“财务 - 客户结算单”。\n要这样入账吗?");
}

void w_car_cw_ysjsd_customer_public::settle() {
    const auto refuse = [](const QString& why) { MessageBox("温馨提示", why); };
    const auto refuseAmount = [this](const QString& caption, const QString& why) {
        MessageBox(caption, why);
        dw_2.SetFocus();
        dw_2.SetColumn(counterSettlement.receipt);
    };
    // accept() comes first, so that an amount still being typed is in the line when the checks
    // below read it.
    if (!document.accept() || !isPayable())
        return;
    if (dw_1.GetRow() < 1)
        return refuse("主单没有数据，不能审核");
    if (!isCustomerKnown())
        return refuse("客户编码为空，不能审核");
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (!settlement.line(row).fits()) {
            dw_2.ScrollToRow(row);
            return refuseAmount("温馨提示", "收款金额大于欠款金额，不能保存。");
        }
    if (!settlement.settlesAny())
        return refuseAmount("提示", "无账款信息无法保存");
    // Asked after the checks that refuse, so nobody confirms a statement that is then turned down.
    if (!isMeant())
        return;
    if (const Posted done = settlement.audit(); !done) {
        MessageBox("错误", "数据保存失败：" + done.why, Icon::StopSign);
        return;
    }
    showState();
    // Belongs after a successful audit, once: showSettled() adds the settled amounts to those on
    // the lines, and a second call would count them twice.
    TriggerEvent("ue_other");
    const QString question = "存盘成功!是否立即打印?\n选择<是>--该单据将会立即打印;\n选择<否>--当前单据仅保存！\n"
                             "可以下次在财务管理客户结算中打印！";
    if (isYes("正在存盘...", question))
        ue_print();
    else
        MessageBox("正在存盘...", "存盘成功!");
}

void w_car_cw_ysjsd_customer_public::ue_sh() {
    const auto refuse = [](const QString& why) { MessageBox("温馨提示", why); };
    if (dw_1.GetRow() < 1)
        return refuse("主单没有数据，不能审核");
    if (!isCustomerKnown())
        return refuse("没有客户信息，不能审核");
    if (!document.accept())
        return;
    if (!settlement.settlesAny())
        return refuse("没有明细数据，不能审核");
    if (!isMeant())
        return;
    if (const Posted done = settlement.audit(); !done) {
        MessageBox("错误", "单据审核失败：" + done.why, Icon::StopSign);
        return;
    }
    showState();
    TriggerEvent("ue_other");
    MessageBox("提示", "审核成功，数据不能再调整");
}

// Documents ----------------------------------------------------------------------------------------------

void w_car_cw_ysjsd_customer_public::ue_open() {
    document.begin();
    showState();
}

// The event is posted, so the new statement begins after the current event has ended.
void w_car_cw_ysjsd_customer_public::ue_add() {
    if (document.mayBeDropped([this] { return saveAll(); }))
        PostEvent("ue_open");
}

void w_car_cw_ysjsd_customer_public::ue_saveall() {
    save("客户名称", {"提示", "数据保存成功"}, {"错误", "数据保存失败："});
}

// ue_saveall() returns nothing, so success is read from the document: it is stored and has no
// changes left.
bool w_car_cw_ysjsd_customer_public::saveAll() {
    ue_saveall();
    return document.isStored() && !document.hasChanges();
}

void w_car_cw_ysjsd_customer_public::ue_save() { save("客户", {"正在存盘...", "存盘成功!"}, {"存盘失败...", ""}); }

// Stores the statement without auditing it. The callers differ just in the name of the customer
// field and the messages.
void w_car_cw_ysjsd_customer_public::save(const QString& field, const Words& saved, const Words& failed) {
    if (!document.accept() || !document.isFilled("kh_code", field) || !isPayable())
        return;
    if (!settlement.settlesAny()) {
        MessageBox("提示", "无账款信息无法保存");
        return;
    }
    if (const Posted done = document.store())
        MessageBox(saved.first, saved.second);
    else
        MessageBox(failed.first, document.whyUnsaved(done, failed.second), Icon::StopSign);
}

void w_car_cw_ysjsd_customer_public::ue_print() {
    document.print([this] { return saveAll(); });
}

void w_car_cw_ysjsd_customer_public::ue_delete() {
    if (document.remove())
        PostEvent("ue_open");
}

void w_car_cw_ysjsd_customer_public::ue_find() {
    if (document.find())
        showState();
}
