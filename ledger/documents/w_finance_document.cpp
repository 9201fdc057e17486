#include "ledger/documents/w_finance_document.h"

#include "common/globals.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

w_finance_document::w_finance_document(const FinanceDocument& document) : document(document) {
    Title(document.title);
    Resize(document.size.width(), document.size.height());
    MaxBox(false);
    Resizable(false);
    st_sh.Font("Arial", 18, true);
    st_sh.TextColor(Look::danger);
    st_sh.Align(Qt::AlignRight | Qt::AlignVCenter); // above the buttons
    st_sh.Visible(false);

    dw_button.of_add("pics\\wtb_add.bmp", " 新单", "ue_add", "新单");
    dw_button.of_add("pics\\wtb_clear.bmp", "删单", "ue_delete", "删单");
    dw_button.of_add("pics\\wtb_save.bmp", "保存", document.saveEvent, "保存");
    dw_button.of_add("pics\\wtb_print.bmp", "打印", "ue_print", "打印");
    dw_button.of_add();
    dw_button.of_add("pics\\wtb_find.bmp", "打开", "ue_find", "打开");
    dw_button.of_add("pics\\check.bmp", "审核", "ue_sh", "审核");
    dw_button.of_add();
    dw_button.of_add("pics\\exit.bmp", "关闭", "ue_close", "关闭");
    dw_button.igo_event = this;
}

// Beginning ----------------------------------------------------------------------------------------------

void w_finance_document::open() {
    w_public_window::open();
    dw_1.SetTransObject(sqlca);
    dw_2.SetTransObject(sqlca);
    dw_button.of_setenabled("审核", false);
    begin(sqlca.ServerNow());
}

void w_finance_document::resize(long type, long width, long height) {
    w_public_window::resize(type, width, height);
    dw_1.Resize(int(width) - dw_1.X(), dw_1.Height());
    dw_2.Resize(int(width) - dw_2.X(), int(height) - dw_2.Y());
}

void w_finance_document::ue_add() {
    showAudited(false);
    PostEvent("ue_open");
}

void w_finance_document::ue_open() {
    w_public_window::ue_open();
    dw_1.Reset();
    dw_2.Reset();
    begin(Today());
    dw_2.InsertRow(0);
    st_sh.Text("未 审 核");
    st_sh.Visible(false);
}

void w_finance_document::begin(const DateTime& date) {
    const long row = dw_1.InsertRow(0);
    dw_1.SetItem(row, document.numbers.column, wf_get_code());
    dw_1.SetItem(row, "czr", gs_operid);
    dw_1.SetItem(row, document.date, date);
    dw_1.SetItemStatus(row, 0, Buffer::Primary, NotModified); // nothing to be saved yet
}

String w_finance_document::wf_get_code() const {
    const DateTime date = dw_1.GetItemDateTime(dw_1.GetRow(), document.date);
    return document.numbers.next(date.isNull() ? DateTime(Today()) : date);
}

// State --------------------------------------------------------------------------------------------------

bool w_finance_document::isMissing(const QString& column) const { return Trim(header(column)).isEmpty(); }

String w_finance_document::storedNumber() const {
    const long row = dw_1.GetRow();
    const bool isStored = row > 0 && !isNew(dw_1.GetItemStatus(row, 0));
    return isStored ? dw_1.GetItemString(row, document.numbers.column, Buffer::Primary, true) : String();
}

void w_finance_document::refuseAudited(Posting& posting) const {
    Long audited;
    posting.select("select by_5 from " + document.numbers.table + " where " + document.numbers.column + " = ?",
                   {storedNumber()}, audited);
    if (audited == 1)
        posting.refuse("：该单据已经审核，不能再修改或删除。");
}

void w_finance_document::showAudited(bool audited) {
    dw_1.set_edit_protect(audited);
    dw_2.set_edit_protect(audited);
    for (const char* const caption : {"删单", "保存", "审核"})
        dw_button.of_setenabled(caption, !audited);
    st_sh.Text(audited ? "已 审 核" : "未 审 核");
    st_sh.Visible(audited);
}

// Saving -------------------------------------------------------------------------------------------------

Posted w_finance_document::store(const std::function<void(Posting&)>& further) {
    const QString& column = document.numbers.column;
    const long row = dw_1.GetRow();
    const String drawn = header(column);
    const Posted done = post(sqlca, [&](Posting& posting) {
        refuseAudited(posting);
        if (drawn.text() != storedNumber().text() && document.numbers.isTaken(drawn))
            dw_1.SetItem(row, column, wf_get_code());
        // All of it, so that a value that another window has stored meanwhile is noticed.
        dw_1.SetItemStatus(row, 0, Buffer::Primary, DataModified);
        for (long line = 1; line <= dw_2.RowCount(); ++line) {
            dw_2.SetItem(line, document.lineNumber, header(column));
            dw_2.SetItemStatus(line, 0, Buffer::Primary, DataModified);
        }
        posting.save(dw_1);
        posting.save(dw_2);
        if (further)
            further(posting);
    });
    if (!done)
        dw_1.SetItem(row, column, drawn);
    else if (header(column).text() != drawn.text())
        MessageBox("提示", "单号 " + drawn + " 已被占用，本单改用新单号 " + header(column) + "。");
    return done;
}

Posted w_finance_document::audit(const std::function<void(Posting&)>& further) {
    DateTime now;
    const Posted done = store([&](Posting& posting) {
        further(posting);
        now = sqlca.ServerNow();
        posting.execute("update " + document.numbers.table + " set by_5 = 1, shr = ?, sh_date = ? where " +
                            document.numbers.column + " = ?",
                        {gs_opername, now, header(document.numbers.column)});
    });
    if (!done)
        return done;
    const long row = dw_1.GetRow();
    dw_1.SetItem(row, "by_5", 1);
    dw_1.SetItem(row, "shr", gs_opername);
    dw_1.SetItem(row, "sh_date", now);
    dw_1.ResetUpdate();
    showAudited(true);
    return done;
}

void w_finance_document::offerAudit() {
    dw_button.of_setenabled("审核", true);
    if (isWithheld("ue_sh")) {
        MessageBox("提示", "存盘成功!");
        return;
    }
    const String question = "存盘成功!是否立即审核" + Title() +
                            "?\n选择<是>--该单据将会立即生效;\n"
                            "选择<否>--只保存当前单据但不生效，只到审核后，该单据才会生效！\n"
                            "在下次打开未审核的单据时，您可以进行审核！";
    if (MessageBox("正在存盘...", question, Icon::Question, Buttons::YesNo, 2) == 1) {
        TriggerEvent("ue_sh");
        return;
    }
    MessageBox("提示", "存盘成功!");
}

// Finding, deleting, printing ----------------------------------------------------------------------------

void w_finance_document::ue_find() {
    w_public_window::ue_find();
    OpenWithParm(document.finder, str_query{document.choices, &dw_1});
    const String number = Message.StringParm;
    if (number.isEmpty())
        return; // what is on screen stays
    if (dw_1.Retrieve(number) < 1)
        return ue_open();
    dw_2.Retrieve(number);
    showAudited(bool(dw_1.GetItemNumber(1, "by_5") == 1));
}

void w_finance_document::ue_delete() {
    w_public_window::ue_delete();
    if (dw_1.RowCount() < 1)
        return;
    if (header(document.numbers.column).isEmpty()) {
        MessageBox("提示", "单号为空不能删除");
        return;
    }
    if (MessageBox("删除确认...", "真的要删除这条 '" + Title() + " '吗?", Icon::Question, Buttons::YesNo) != 1)
        return;
    const Posted done = post(sqlca, [&](Posting& posting) {
        const String number = storedNumber();
        if (number.isEmpty())
            return; // it was never saved
        refuseAudited(posting);
        const auto remove = [&](const QString& table, const QString& column) {
            posting.tryExecute("delete from " + table + " where " + column + " = ?", {number});
        };
        remove(document.numbers.table, document.numbers.column);
        remove(document.lineTable, document.lineNumber);
    });
    if (!done) {
        MessageBox("错误", "数据删除失败" + done.why, Icon::StopSign);
        return;
    }
    dw_1.Reset();
    dw_2.Reset();
    MessageBox("提示", "数据删除成功");
    PostEvent("ue_open");
}

void w_finance_document::ue_print() {
    w_public_window::ue_print();
    if (dw_1.RowCount() < 1) {
        MessageBox("提示", "没有数据不能打印");
        return;
    }
    str_print print;
    print.retrieve1 = header(document.numbers.column);
    print.retrieve5 = document.printKind;
    print.dw_object = document.layout;
    print.name = document.title;
    gi_rowcount = int(dw_2.RowCount()) + 3;
    OpenWithParm("win_report_choose_ckdj", print);
}

long w_finance_document::closequery() {
    if (!dw_1.hasChanges() && !dw_2.hasChanges())
        return 0;
    return offerSaving([this] { return ue_save(1) == 1; });
}

void w_finance_document::ue_close() {
    w_public_window::ue_close();
    Close(*this);
}
