#include "ledger/settlement/w_statement.h"

#include "groundwork/structures.h"
#include "ledger/documents/customer.h"
#include "runtime/values/functions.h"

w_statement::w_statement(const Kind& statement) : w_finance_document(statement.document), statement(statement) {
    cb_select.TabOrder(dw_button.TabOrder()); // a statement begins with the customer

    cb_1.clicked += [this] { tickAll(true); };
    cb_2.clicked += [this] { tickAll(false); };
    cb_select.clicked += [this] { pick(); };

    dw_2.on("ue_sum") += [this] { sum(); };
    dw_2.editchanged += [this] { dw_2.PostEvent("ue_sum"); };
    dw_2.itemchanged += [this](long row, const DwObject& column, const String& data) -> long {
        return changing(row, column.name, data);
    };
}

void w_statement::showAudited(bool audited) {
    w_finance_document::showAudited(audited);
    cb_1.Enabled(!audited);
    cb_2.Enabled(!audited);
}

// Taking open items --------------------------------------------------------------------------------------

void w_statement::pick() {
    OpenWithParm("w_sale_sel_4s", "S");
    const auto chosen = Message.parm<str_select>();
    if (!chosen.isChosen())
        return;
    const auto customer = Customer::read(chosen.code());
    DataStore items(statement.openItems);
    items.SetTransObject(sqlca);
    items.dberror += [] { return 1; }; // the message below says so
    Long unaudited;
    if (!customer || items.Retrieve(customer->code) < 0 ||
        !sqlca.Select(QStringLiteral("select count(*) from %1 where %2 = ? and %3 = ? and by_5 = 0")
                          .arg(statement.document.numbers.table, statement.party, statement.partyName),
                      {customer->code, customer->name}, unaudited)) {
        MessageBox("提示", "读取不到该客户的资料，请重新选择！");
        return;
    }
    if (unaudited > 0) {
        MessageBox("提示", "该客户还有没有审核的结算单，请审核后再做结算操作！");
        return;
    }

    if (dw_1.isEditProtected()) { // an audited statement stays as it is
        showAudited(false);
        ue_open();
    }
    const long row = dw_1.GetRow();
    dw_1.SetItem(row, "po_no", wf_get_code());
    dw_1.SetItem(row, statement.party, customer->code);
    dw_1.SetItem(row, statement.partyName, customer->name);
    dw_1.SetItem(row, statement.address, customer->address);
    take(items, customer->code);
    if (dw_2.RowCount() < 1)
        MessageBox("提示", "您和此客户没有账款信息，或你们往来帐已平衡！");
}

void w_statement::take(const DataStore& items, const String& party) {
    dw_2.SetRedraw(false);
    for (long row = dw_2.RowCount(); row > 0; --row)
        dw_2.DeleteRow(row); // the next save removes those that were stored
    for (long item = 1; item <= items.RowCount(); ++item) {
        const long row = dw_2.InsertRow(0);
        for (const auto& column : items.definition()->columns)
            dw_2.SetItem(row, column.name, items.at(item, column.name));
        dw_2.SetItem(row, statement.party, party);
        dw_2.SetItem(row, statement.receipt, 0);
        dw_2.SetItem(row, statement.discount, 0);
    }
    dw_2.ScrollToRow(1);
    dw_2.SetRedraw(true);
    sum();
}

// Typing -------------------------------------------------------------------------------------------------

long w_statement::changing(long row, const QString& column, const String& data) {
    const bool isAmount = column == statement.receipt || column == statement.discount;
    const bool isRefused = isAmount && !data.isEmpty() && wf_check_input_dwrow(column, Dec(data), row) == 0;
    if (isRefused)
        dw_2.SetItem(row, column, 0);
    else if (column == "xz")
        tick(row, bool(data == "1"));
    dw_2.PostEvent("ue_sum"); // once the value is stored
    return isRefused;
}

int w_statement::wf_check_input_dwrow(const String& as_dwo_name, const Decimal& ad_money, long al_row) {
    const bool isDiscount = bool(as_dwo_name == statement.discount);
    const Decimal open = line(al_row).open();
    const bool owes = bool(open > 0);
    const QString received = "实" + statement.moneyWord + "金额";
    const QString name = isDiscount ? "优惠金额" : received;
    const QString beyond = (owes ? "大于未" : "小于未") + statement.moneyWord + "金额，";
    QString why;
    switch (misfit(open, ad_money, amount(al_row, isDiscount ? statement.receipt : statement.discount))) {
    case Misfit::None:
        return 1;
    case Misfit::WrongSign:
        why = "本张单据总额应向客户" + (owes ? statement.moneyWord : "付") + "款（这时输入金额应该为" +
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
    if (dw_2.AcceptText() != 1) // a discount being typed counts
        return;
    dw_2.SetRedraw(false);
    for (long row = 1; row <= dw_2.RowCount(); ++row) {
        dw_2.SetItem(row, "xz", ticked ? 1 : 0);
        tick(row, ticked);
    }
    dw_2.SetRedraw(true);
    dw_2.TriggerEvent("ue_sum");
}

// A ticked line settles all that is open but for the discount.
void w_statement::tick(long row, bool ticked) {
    const StatementLine taken = line(row);
    dw_2.SetItem(row, statement.receipt, ticked ? taken.open() - taken.discount : Decimal(0));
}

void w_statement::sum() {
    Decimal total;
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        total += amount(row, statement.receipt);
    dw_1.SetItem(dw_1.GetRow(), "bcje", total);
}

Decimal w_statement::amount(long row, const QString& column) const { return orZero(dw_2.GetItemDecimal(row, column)); }

StatementLine w_statement::line(long row) const {
    return {.due = amount(row, statement.due),
            .received = amount(row, statement.received),
            .discounted = amount(row, statement.discounted),
            .receipt = amount(row, statement.receipt),
            .discount = amount(row, statement.discount)};
}

// Saving -------------------------------------------------------------------------------------------------

void w_statement::ue_saveall() {
    if (!accept() || !isFilled(statement.party, statement.partyWord + "名称") || !isFilled("fkfs", "付款方式") ||
        !isFilled("po_no", "单号"))
        return;
    if (!tidy()) {
        MessageBox("提示", "无账款信息无法保存");
        return;
    }
    payBy(header("fkfs"));
    if (const Posted done = store())
        offerAudit();
    else
        MessageBox("错误", "数据保存失败" + done.why, Icon::StopSign);
}

long w_statement::ue_save(long abswitch) {
    w_finance_document::ue_save(abswitch);
    if (!accept() || !isFilled(statement.party, statement.partyWord) || !isFilled("fkfs", "付款方式"))
        return -1;
    if (dw_2.RowCount() < 1) {
        MessageBox("提示", "无账款信息无法保存");
        return -1;
    }
    tidy();
    if (ue_checkdate() < 0) {
        Beep(5);
        return -1;
    }
    if (const Posted done = store(); !done) {
        MessageBox("存盘失败...", "请检查输入是否正确!\n" + done.why, Icon::StopSign);
        return -1;
    }
    MessageBox("正在存盘...", "存盘成功!");
    return 1;
}

long w_statement::ue_checkdate() {
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (line(row).isExceeded()) {
            MessageBox("温馨提示", "您录入优惠金额加上收款金额大于应收金额，请修改后在保存。");
            return -1;
        }
    return dw_2.RowCount() > 0 ? 1 : -1;
}

bool w_statement::accept() { return dw_1.AcceptText() == 1 && dw_2.AcceptText() == 1; }

bool w_statement::isFilled(const QString& column, const String& name) {
    if (!isMissing(column))
        return true;
    MessageBox("正在存盘...", "'" + name + "' 字段不能为空!", Icon::StopSign);
    dw_1.SetFocus();
    dw_1.SetColumn(column);
    return false;
}

bool w_statement::tidy() {
    dw_2.SetRedraw(false);
    for (long row = dw_2.RowCount(); row > 0; --row) {
        const StatementLine settled = line(row);
        if (!settled.isTouched()) {
            dw_2.DeleteRow(row);
            continue;
        }
        dw_2.SetItem(row, statement.receipt, settled.receipt);
        dw_2.SetItem(row, statement.discount, settled.discount);
    }
    dw_2.SetRedraw(true);
    sum();
    return dw_2.RowCount() > 0;
}

void w_statement::payBy(const String& method) {
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        dw_2.SetItem(row, statement.method, method);
}

// Auditing -----------------------------------------------------------------------------------------------

void w_statement::ue_sh() {
    const auto refuse = [](const String& why) { MessageBox("温馨提示", why); };
    if (dw_1.GetRow() < 1)
        return refuse("主单没有数据，不能审核");
    if (header(statement.party).isEmpty())
        return refuse("没有" + statement.partyWord + "信息，不能审核");
    if (dw_2.RowCount() < 1)
        return refuse("没有明细数据，不能审核");
    if (!accept() || !isFilled("fkfs", "付款方式") || !isFilled("po_no", "单号"))
        return;
    if (!tidy())
        return refuse("没有明细数据，不能审核");
    payBy(header("fkfs"));

    const Posted done = audit([this](Posting& posting) {
        for (long row = 1; row <= dw_2.RowCount(); ++row)
            settle(posting, statement.books,
                   {dw_2.GetItemNumber(row, "item"), dw_2.GetItemString(row, statement.party),
                    dw_2.GetItemString(row, "yw_code"), dw_2.GetItemString(row, statement.kind), line(row)});
    });
    if (!done) {
        MessageBox("错误", "单据审核失败" + done.why, Icon::StopSign);
        return;
    }
    TriggerEvent("ue_other");
    MessageBox("系统提示", "单据审核成功。");
}

void w_statement::ue_other() {
    w_finance_document::ue_other();
    dw_2.SetRedraw(false);
    for (long row = 1; row <= dw_2.RowCount(); ++row) {
        const StatementLine settled = line(row);
        dw_2.SetItem(row, statement.received, settled.received + settled.receipt);
        dw_2.SetItem(row, statement.discounted, settled.discounted + settled.discount);
        dw_2.SetItem(row, statement.open, settled.rest());
    }
    dw_2.ResetUpdate(); // only shown
    dw_2.SetRedraw(true);
}
