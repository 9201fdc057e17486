/*
 * Shows booked items and lets the user pay them, add money or take them back. The grid is filled
 * in two ways: search() matches patterns from the fields, while show() and showAll() pin one party
 * in alone, which later searches keep until a field is changed. Actions work on the current row:
 * seen() records what the grid shows, the books or a payment dialog do the work, and the row is
 * then read again or removed. The snapshot is compared with the stored item to notice changes made
 * by others.
 */
#include "ledger/ledgers/w_detail_ledger.h"

#include "common/globals.h"
#include "common/texts.h"
#include "groundwork/lists/readcurrent.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"
#include "runtime/values/width.h"
#include "runtime/window/popupmenu.h"

w_detail_ledger::w_detail_ledger(const LedgerKind& kind)
    : w_ledger(kind.detail.title, kind.detail.object, 352), kind(kind) {
    dw_button.of_add("查询", "ue_search", kind.detail.tipOfFilter);
    dw_button.of_add();
    dw_button.of_add("导出", "ue_daochu", "导出");
    dw_button.of_add("排序", "ue_sort", "排序");
    dw_button.of_add("自定义打印", "ue_print", "自定义打印");
    dw_button.of_add();
    dw_button.of_add("打印单据", "ue_printview", "打印单据");
    dw_button.of_add();
    dw_button.of_add("关闭", "ue_close", "关闭");

    for (StaticText* const label : {&st_1, &st_2, &st_3})
        label->Align(Qt::AlignRight);
    st_4.Align(Qt::AlignCenter);
    uo_1.style(uo_comctl_datetime::ShowNone);
    uo_1.date(Null);
    dw_1.SetFocus();
    cb_1.Default(true);
    cb_1.clicked += [this] { search(); };
    ddlb_1.Visible(kind.hasList);
    st_5.Visible(kind.hasList);
    ddlb_1.SelectItem(1);
    // The condition ignores the empty second entry of the list, so choosing that leaves the layout
    // as it is.
    ddlb_1.selectionchanged += [this](long) {
        if (ddlb_1.Text() == this->kind.detail.title)
            dw_1.setDataObject(this->kind.detail.object);
    };
    // Pressing the right button makes the row under the pointer current before releasing it opens
    // the menu, because the actions work on the current row.
    dw_1.rbuttondown += [this](long, long, long row, const DwObject&) {
        if (row > 0)
            dw_1.SetRow(row);
    };
    dw_1.rbuttonup += [this](long, long, long row, const DwObject&) {
        if (row > 0)
            showMenu();
    };
}

void w_detail_ledger::open() {
    // The message decides what is shown first. A LedgerParty is shown as it is, and a plain string
    // other than "%" is taken for a mark with a null name, so that ofMark applies. Anything else
    // searches with the fields as they stand.
    w_ledger::open();
    if (Message.has<LedgerParty>())
        showAll(Message.parm<LedgerParty>());
    else if (!Message.StringParm.isEmpty() && Message.StringParm != "%")
        showAll({Null, Message.StringParm});
    else
        search();
}

// Reading ------------------------------------------------------------------------------------------------

void w_detail_ledger::search() {
    // With both fields untouched, just the dates can differ, so the exact condition on the party
    // is kept instead of patterns that might also match others.
    if (alone && sle_1.Text() == alone->mark && sle_2.Text() == alone->name)
        return retrieveAlone();
    // Must run before alone is reset, since it compares the fields with it.
    if (alone)
        leaveUntouched();
    alone.reset();
    const Period period(uo_1, uo_2);
    // For customers nobody reads "无客户名": the label "客户名称" without its last character, after "无".
    // Typing this asks for items with an empty or null name, which a pattern can't express, so the
    // condition goes into the select.
    const bool isNobody = bool(Trim(sle_2.Text()) == nobody);
    const String mark = "%" + halfWidth(Trim(sle_1.Text()).text()) + "%",
                 name = isNobody ? "%" : "%" + Trim(sle_2.Text()) + "%";
    // Starts from the select of the definition, not from the one last set, so conditions of
    // earlier searches don't pile up.
    const QString& all = dw_1.definition()->select;
    dw_1.setSelect(isNobody ? narrowed(all, "isnull(" + kind.books.items.party + ", '') = ''") : all);
    dw_1.Retrieve(period.first, period.next, kind.nameFirst ? name : mark, kind.nameFirst ? mark : name);
    tellAsked();
}

// What was typed over one of them doesn't go with the other. Beside a vehicle alone, a name narrows.
void w_detail_ledger::leaveUntouched() {
    if (alone->party.name.isNull() || Trim(sle_1.Text()).isEmpty() || Trim(sle_2.Text()).isEmpty())
        return;
    // If A with plate P was shown and the plate is changed to Q, the name A is cleared and Q is
    // searched alone. If both were changed, both stay.
    if (sle_2.Text() == alone->name)
        sle_2.Text("");
    else if (sle_1.Text() == alone->mark)
        sle_1.Text("");
}

void w_detail_ledger::tellAsked() {
    askedFor(
        {{"日期", Period(uo_1, uo_2).words}, {kind.markLabel, sle_1.Text()}, {kind.detail.nameLabel, sle_2.Text()}});
}

void w_detail_ledger::show(const LedgerParty& party) {
    // A null name stands for a mark alone, and the name field stays blank. An empty name is a real
    // condition, items without one, and is shown as nobody.
    if (party.name.isNull())
        alone = {party, kind.detail.ofMark, party.mark, ""};
    else
        alone = {party, kind.detail.ofParty, party.mark, party.name.isEmpty() ? String(nobody) : party.name};
    retrieveAlone();
}

void w_detail_ledger::retrieveAlone() {
    // The two values are bound in the order name, mark, as :value_1 and :value_2 in LedgerKind.
    // They do the selecting, so the patterns passed to Retrieve below are left open.
    dw_1.setSelect(narrowed(dw_1.definition()->select, alone->items),
                   {alone->party.name.text(), alone->party.mark.text()});
    // The fields must hold just what alone holds, or the next search() would take them for
    // changed.
    sle_1.Text(alone->mark);
    sle_2.Text(alone->name);
    const Period period(uo_1, uo_2);
    dw_1.Retrieve(period.first, period.next, "%", "%");
    tellAsked();
}

void w_detail_ledger::showAll(const LedgerParty& party) {
    dw_1.setDataObject(kind.detail.object); // without the order and filter of the last party
    uo_1.date(Null);
    uo_2.date(Date(2100, 1, 1));
    show(party);
    // The far end of 2100 serves for reading alone. Afterwards the field shows today or the date
    // of the first row, whichever is later: if today is 5 March and that row is dated 10 March, it
    // becomes 10 March.
    uo_2.date(dw_1.RowCount() > 0 ? std::max(Today(), dw_1.GetItemDate(1, "yw_date")) : Today());
    // Tells the period again, as retrieveAlone() did so while the field still said 2100.
    tellAsked();
}

void w_detail_ledger::ue_search() { OpenWithParm("w_set_dwfilter", static_cast<DataWindow*>(&dw_1), this); }

void w_detail_ledger::showMenu() {
    PopupMenu menu(*this);
    for (const LedgerKind::Action& action : kind.actions)
        if (!isWithheld(action.right))
            menu.add(action.caption, action.event);
    // The cursor position is global and in pixels, while PopMenu gets window coordinates in units,
    // so it is converted twice.
    const QPoint at = QWidget::window()->mapFromGlobal(QCursor::pos());
    menu.PopMenu(Units::x(at.x()), Units::y(at.y()));
}

// The current item ---------------------------------------------------------------------------------------

String w_detail_ledger::text(const QString& column) const { return dw_1.GetItemString(dw_1.GetRow(), column); }

OpenItem w_detail_ledger::seen() const {
    // An amount that is null counts as 0, so the comparison with the stored item works on plain
    // numbers.
    const auto amount = [this](const QString& column) { return orZero(dw_1.GetItemDecimal(dw_1.GetRow(), column)); };
    const Books::Items& items = kind.books.items;
    return {dw_1.GetItemNumber(dw_1.GetRow(), "xh"), amount(items.due), amount(items.received),
            amount(items.discounted)};
}

LedgerParty w_detail_ledger::party() const {
    const Books::Items& items = kind.books.items;
    // The mark is the plate where the books have such a column, otherwise the code.
    return {text(items.party).text(), text(items.plate.isEmpty() ? items.code : items.plate).text()};
}

// Paying -------------------------------------------------------------------------------------------------

void w_detail_ledger::ue_fukuan() {
    if (!dw_1.requireRow("请先选择一个要入账的客户"))
        return;
    // Taken before the dialog opens, so that hasChanged() can tell afterwards whether the books
    // have moved on.
    const OpenItem item = seen();
    if (item.isClosed() || Trim(text(kind.books.items.status)) == "已付清") { // other programs leave a rest
        // Points to the action that will accept this item: ue_frz refuses one without a document
        // number.
        const QString undo = text("yw_code").isEmpty() ? "删除" : "反入账";
        MessageBox("提示", "这张单据已付清。要更正，请用“" + undo + "”。");
        return;
    }
    const auto booked = kind.books.item(item.identity);
    // An item that is no longer found gives no warning here. An outdated one may still be paid at
    // its booked amount if the user agrees.
    const QString outdated = booked ? kind.books.whyOutdated(*booked) : "";
    if (!outdated.isEmpty() && !isYes("提示", outdated + "\n仍按入账金额结算吗?"))
        return;
    const Books::Items& items = kind.books.items;
    OpenWithParm(kind.payment,
                 st_fk{.khmc = text(items.party),
                       .yw_code = text(items.document),
                       .zje = item.open(),
                       .cp = items.plate.isEmpty() ? String() : text(items.plate),
                       .zt = text(items.kind),
                       .zd_date = DateTime(Today(), Now()),
                       .khcode = text(items.code),
                       .item = item.identity},
                 this);
    // Even without an answer from the dialog, the row is read again if the stored item differs
    // from what was seen.
    if (!Message.StringParm.isEmpty() || hasChanged(item))
        readCurrent(dw_1);
}

void w_detail_ledger::ue_insert() {
    w_ledger::ue_insert();
    if (refuseWithheld(kind.newPayment) || !dw_1.requireRow("请先选择一个要入账的客户"))
        return;
    // Without a payment dialog this doesn't insert anything: it narrows the grid to the vehicle of
    // the current row, or to the party if there is no plate.
    if (kind.newPayment.isEmpty()) {
        const LedgerParty his = party();
        show(his.mark.isEmpty() ? his : LedgerParty{Null, his.mark}); // the vehicle, whoever had it
        return;
    }
    const Books::Items& items = kind.books.items;
    OpenWithParm(kind.newPayment,
                 st_fk{.khmc = text(items.party),
                       .yw_code = "",
                       .zje = 0,
                       .zt = kind.books.auditedAs(text(items.kind)) ? String(kind.usualKind) : text(items.kind),
                       .zd_date = DateTime(Today(), Now()),
                       .khcode = text(items.code)},
                 this);
    if (Message.StringParm.isEmpty())
        return;
    dw_1.rereadRow(dw_1.GetRow()); // the payment gives him his code
    // party() reads the code from the row, so the row had to be read again first. With the old
    // empty code, ofParty would leave out items that now carry one.
    showAll(party());
}

// Taking back --------------------------------------------------------------------------------------------

bool w_detail_ledger::requireItem() {
    if (dw_1.RowCount() > 0)
        return dw_1.requireRow();
    MessageBox("警告", "没有数据不能删除!");
    return false;
}

void w_detail_ledger::ue_frz() {
    if (!requireItem())
        return;
    if (text("yw_code").isEmpty()) {
        MessageBox("提示", "这笔款项没有单据，请用“删除”取消。");
        return;
    }
    const OpenItem item = seen();
    QString question = "确实要取消原业务单为" + text("yw_code").text() + "的入账吗?";
    if (item.received != 0)
        question += "\n已支付的 " + sizeOf(item.received) + " 也一并取消，重新入账后要再录入。";
    // The checks and the question come before the dialog for the reason, so nobody explains an
    // item that can't be taken back.
    if (!confirmTakingBack("询问", question))
        return;
    // An empty reason has two meanings. Here it means that this kind of ledger keeps no log;
    // further down it means that the dialog was cancelled, and nothing is taken back.
    if (kind.explanation.isEmpty()) {
        takeBack("");
        return;
    }
    Open(kind.explanation, this);
    const String why = Message.StringParm;
    if (!why.isEmpty() && takeBack(why))
        MessageBox("提示", "操作成功");
}

// What statements settled on the item stays in their reports.
bool w_detail_ledger::confirmTakingBack(const QString& caption, QString question) {
    Books::TakingBack known;
    // If the books can't be read, the error text becomes the reason for refusing, so nothing is
    // taken back unchecked.
    try {
        known = kind.books.takingBack(seen().identity);
    } catch (const Fault& fault) {
        known.whyKept = fault.text();
    }
    if (!known.whyKept.isEmpty()) {
        MessageBox("提示", known.whyKept);
        return false;
    }
    // The sign picks the wording: 50 settled reads "收取" for a customer, -50 reads "退还".
    if (known.settled != 0)
        question += "\n其中 " + sizeOf(known.settled) + " 已由结算单" + kind.settled[known.settled < 0 ? 1 : 0] + "。";
    return isYes(caption, question);
}

void w_detail_ledger::ue_delete() {
    w_ledger::ue_delete();
    if (!requireItem())
        return;
    // Items without a document number can be deleted whatever their kind. With one, the kind must
    // be among manualKinds, which payables leaves empty.
    if (!text("yw_code").isEmpty() && !kind.manualKinds.contains(text(kind.books.items.kind).text())) {
        MessageBox("警告", kind.notManual);
        return;
    }
    if (confirmTakingBack("警告", "是否确定删除数据？"))
        takeBack("");
}

bool w_detail_ledger::takeBack(const String& why) {
    const OpenItem item = seen();
    DataStore log("dw_car_repair_cw_frz");
    log.SetTransObject(sqlca);
    // Without a reason the log stays empty, and saving it below has no row to write. The log
    // copies the current row, so it must be filled before that row is deleted.
    if (!why.isEmpty())
        explain(log, why);
    const Posted done = post(sqlca, [&](Posting& posting) {
        posting.save(log);
        kind.books.takeBack(posting, item);
    });
    if (done) {
        // Row 0 stands for the current row.
        dw_1.DeleteRow(0);
        dw_1.ResetUpdate(); // it is gone already
        return true;
    }
    MessageBox("错误", "取消入账失败：" + done.why, Icon::StopSign);
    // The failure may come from a change by somebody else; then the row is refreshed to show the
    // present state.
    if (hasChanged(item))
        readCurrent(dw_1);
    return false;
}

void w_detail_ledger::explain(DataStore& log, const String& why) const {
    // The store is new, so the row added here is row 1, which the lines below fill.
    log.InsertRow(0);
    for (const char* const column :
         {"yw_date", "yw_code", "kh", "cp", "qc", "ysje", "bcfse", "bcsk", "bcye", "qm", "by_3", "zt"})
        log.SetItem(1, column, dw_1.at(dw_1.GetRow(), column));
    // The one value of the item whose column has another name in the log.
    log.SetItem(1, "rzfs", text("rzfangshi"));
    log.SetItem(1, "sc_date", Today());
    log.SetItem(1, "scr", gs_opername);
    log.SetItem(1, "yysm", why);
}

bool w_detail_ledger::hasChanged(const OpenItem& seen) const {
    try {
        // An item that is gone from the books gives an empty result, which is unequal to any item
        // and so counts as changed.
        return kind.books.item(seen.identity) != seen;
    } catch (const Fault&) {
        return false; // nothing can be read, the grid keeps what it shows
    }
}
