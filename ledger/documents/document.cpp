#include "ledger/documents/document.h"

#include "common/rows.h"
#include "common/structures.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"
#include "runtime/window/message.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

// Beginning and finding ----------------------------------------------------------------------------------

void Document::begin() {
    for (DataWindow* const part : {&header, &lines}) {
        part->SetTransObject(sqlca);
        part->Reset();
        part->InsertRow(0);
    }
    header.SetItem(1, kind.date, sqlca.ServerNow());
    header.SetItem(1, kind.numbers.maker, *kind.numbers.operatorName);
    if (!kind.isNumberedBySave)
        renumber();
    if (kind.fill)
        kind.fill(header, lines);
    for (DataWindow* const part : {&header, &lines})
        if (part->RowCount() > 0)
            part->SetItemStatus(1, 0, Buffer::Primary, NotModified); // nothing to be saved yet
    protect(false);
}

bool Document::open(const String& number) {
    if (header.Retrieve(number) < 1)
        return false;
    lines.Retrieve(number);
    protect(isAudited());
    return true;
}

bool Document::find() {
    OpenWithParm(kind.finder, str_query{kind.choices, &header});
    const String number = Message.StringParm;
    if (number.isEmpty())
        return false;
    if (!open(number))
        begin();
    return true;
}

String Document::nextNumber() const {
    const String direction = kind.numbers.prefixes.empty() ? String() : text("szfs");
    return kind.numbers.next(header.GetItemDateTime(header.GetRow(), kind.date), direction);
}

void Document::renumber() {
    const long row = header.GetRow();
    header.SetItem(row, kind.numbers.column, nextNumber());
    header.SetItem(row, kind.numbers.maker, *kind.numbers.operatorName);
}

// State --------------------------------------------------------------------------------------------------

bool Document::isAudited() const {
    const AuditMark& mark = kind.audit;
    if (mark.flag.isEmpty())
        return !text(mark.auditor).isEmpty();
    return bool(header.GetItemNumber(header.GetRow(), mark.flag) == 1);
}

void Document::protect(bool protect) {
    header.setEditProtected(protect);
    lines.setEditProtected(protect);
}

bool Document::mayBeDropped() {
    return !hasChanges() ||
           MessageBox("询问", "您已经修改或录入新的数据，请先保存单据!", Icon::Question, Buttons::YesNo, 2) != 1;
}

bool Document::accept() { return header.AcceptText() == 1 && lines.AcceptText() == 1; }

bool Document::isFilled(const QString& column, const QString& name) {
    if (!Trim(text(column)).isEmpty())
        return true;
    MessageBox("正在存盘...", "'" + name + "' 字段不能为空!", Icon::StopSign);
    header.SetFocus();
    header.SetColumn(column);
    return false;
}

String Document::storedNumber() const {
    const long row = header.GetRow();
    const bool isStored = row > 0 && !isNew(header.GetItemStatus(row, 0));
    return isStored ? header.GetItemString(row, kind.numbers.column, Buffer::Primary, true) : String();
}

void Document::refuseAudited(Posting& posting) const {
    const String stored = storedNumber();
    if (stored.isEmpty())
        return;
    const auto refuseIf = [&](const QString& table, const QString& column, const QString& condition) {
        Long found;
        posting.select(QStringLiteral("select count(*) from %1 where %2 = ? and %3").arg(table, column, condition),
                       {stored}, found);
        if (found > 0)
            posting.refuse("该单据已经审核，不能再修改或删除。");
    };
    const AuditMark& mark = kind.audit;
    refuseIf(kind.numbers.table, kind.numbers.column,
             mark.flag.isEmpty() ? mark.auditor + " <> ''" : mark.flag + " = 1");
    if (!kind.lineStatus.isEmpty())
        refuseIf(kind.lineTable, kind.lineNumber, kind.lineStatus + " <> ''");
}

// Saving -------------------------------------------------------------------------------------------------

namespace {
// What a refused save leaves as it was: which items count as changed, and the number on the rows.
class Marks {
public:
    Marks(DataStore& rows, const QString& number) : rows(rows), number(number) {
        for (long row = 1; row <= rows.RowCount(); ++row) {
            Row& mark = marks.emplace_back(Row{rows.GetItemString(row, number), rows.GetItemStatus(row, 0), {}});
            for (int column = 1; column <= columns(); ++column)
                if (rows.GetItemStatus(row, column) == DataModified)
                    mark.changed.push_back(column);
        }
    }

    void restore() {
        for (long row = 1; row <= rows.RowCount(); ++row) {
            const Row& mark = marks[size_t(row - 1)];
            put(rows, row, number, mark.number);
            if (mark.status == NewModified)
                continue;
            rows.SetItemStatus(row, 0, Buffer::Primary, NotModified);
            if (mark.status == DataModified)
                for (const int column : mark.changed)
                    rows.SetItemStatus(row, column, Buffer::Primary, DataModified);
        }
    }

private:
    int columns() const { return int(rows.definition()->columns.size()); }

    struct Row {
        String number;
        ItemStatus status;
        std::vector<int> changed;
    };
    DataStore& rows;
    const QString number;
    std::vector<Row> marks;
};

// All items of all rows, so that a value that another window has stored meanwhile is noticed.
void saveAll(Posting& posting, DataStore& rows) {
    for (long row = 1; row <= rows.RowCount(); ++row)
        for (const ItemStatus status : {NotModified, DataModified})
            rows.SetItemStatus(row, 0, Buffer::Primary, status);
    posting.save(rows);
}
} // namespace

Posted Document::write(const std::function<void(Posting&)>& steps) {
    Marks marks[] = {{header, kind.numbers.column}, {lines, kind.lineNumber}};
    const Posted done = post(sqlca, steps);
    if (!done)
        for (Marks& each : marks)
            each.restore();
    return done;
}

void Document::save(Posting& posting) {
    refuseForeignLines(posting);
    for (long line = 1; line <= lines.RowCount(); ++line)
        put(lines, line, kind.lineNumber, number());
    saveAll(posting, header);
    saveAll(posting, lines);
}

void Document::refuseForeignLines(Posting& posting) const {
    const String stored = storedNumber();
    if (stored.isEmpty())
        return;
    long known = lines.DeletedCount();
    for (long line = 1; line <= lines.RowCount(); ++line)
        known += !isNew(lines.GetItemStatus(line, 0));
    Long found;
    posting.select(QStringLiteral("select count(*) from %1 where %2 = ?").arg(kind.lineTable, kind.lineNumber),
                   {stored}, found);
    posting.require(bool(found <= known), "其他用户已在本单中增加了明细，请重新打开单据后再操作。");
}

Posted Document::store(const std::function<void(Posting&)>& further) {
    const String drawn = number();
    const Posted done = write([&](Posting& posting) {
        refuseAudited(posting);
        if (drawn.isEmpty() || (drawn.text() != storedNumber().text() && kind.numbers.isTaken(drawn)))
            header.SetItem(header.GetRow(), kind.numbers.column, nextNumber());
        save(posting);
        if (further)
            further(posting);
    });
    if (done && !drawn.isEmpty() && number().text() != drawn.text())
        MessageBox("提示", "单号 " + drawn + " 已被占用，本单改用新单号 " + number() + "。");
    return done;
}

Posted Document::confirm(const std::function<void(Posting&)>& further) {
    if (!isStored() || hasChanges())
        return {false, "屏幕上的内容还没有保存，请先保存或重新打开单据。"};
    return write([&](Posting& posting) {
        save(posting); // changes nothing
        further(posting);
    });
}

Posted Document::audit(const std::function<void(Posting&)>& further) {
    const AuditMark& mark = kind.audit;
    DateTime now;
    const Posted done = store([&](Posting& posting) {
        further(posting);
        now = sqlca.ServerNow();
        posting.execute(QStringLiteral("update %1 set %2%3 = ?, %4 = ? where %5 = ?")
                            .arg(kind.numbers.table, mark.flag.isEmpty() ? "" : mark.flag + " = 1, ", mark.auditor,
                                 mark.date, kind.numbers.column),
                        {gs_opername, now, number()});
    });
    if (!done)
        return done;
    const long row = header.GetRow();
    if (!mark.flag.isEmpty())
        header.SetItem(row, mark.flag, 1);
    header.SetItem(row, mark.auditor, gs_opername);
    header.SetItem(row, mark.date, now);
    header.ResetUpdate();
    protect(true);
    return done;
}

// Deleting and printing ----------------------------------------------------------------------------------

bool Document::remove() {
    if (header.RowCount() < 1)
        return false;
    if (number().isEmpty()) {
        MessageBox("提示", "单号为空不能删除");
        return false;
    }
    if (MessageBox("删除确认...", "真的要删除这条 '" + kind.title + " '吗?", Icon::Question, Buttons::YesNo) != 1)
        return false;
    const Posted done = post(sqlca, [&](Posting& posting) {
        const String stored = storedNumber();
        if (stored.isEmpty())
            return; // it was never saved
        refuseAudited(posting);
        const auto remove = [&](const QString& table, const QString& column) {
            posting.tryExecute("delete from " + table + " where " + column + " = ?", {stored});
        };
        remove(kind.numbers.table, kind.numbers.column);
        remove(kind.lineTable, kind.lineNumber);
    });
    if (!done) {
        MessageBox("错误", "数据删除失败：" + done.why, Icon::StopSign);
        return false;
    }
    header.Reset();
    lines.Reset();
    MessageBox("提示", "数据删除成功");
    return true;
}

void Document::print(const std::function<bool()>& save) {
    if (header.RowCount() < 1) {
        MessageBox("提示", "没有数据不能打印");
        return;
    }
    const bool isOnPaper = isStored() && !hasChanges();
    if (!isOnPaper && !saveForPaper(save))
        return;
    str_print print;
    print.retrieve1 = number();
    print.retrieve5 = kind.print.kind;
    print.dw_object = kind.print.layout;
    print.name = kind.print.name;
    gi_rowcount = int(lines.RowCount()) + 3;
    OpenWithParm("win_report_choose_ckdj", print);
}
