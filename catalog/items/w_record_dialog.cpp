/*
 * Runs a small dialog around a single record, kept in row 1 of dw_1. begin() lets the subclass
 * load it; cb_1 calls keep(), which checks, posts and reports, and cb_2 closes with "M". Where the
 * dialog adds, each successful save begins the next record. Closing with unsaved changes offers
 * the same keep().
 */
#include "catalog/items/w_record_dialog.h"

#include "common/rows.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/datawindow/posting.h"

namespace {
constexpr int margin = 46;
constexpr QSize frame(18, 100); // around the window, with its title
} // namespace

w_record_dialog::w_record_dialog(const RecordDialog& dialog)
    : dw_1(this, dialog.form, {{margin, margin}, dialog.size}), dialog(dialog) {
    Title(dialog.title);
    // The buttons are set from the right edge. For a form 1000 wide, right is 46 + 1000 = 1046,
    // cb_2 starts at 1046 - 293 = 753 and cb_1 at 753 - 293 - 46 = 414.
    const int right = dw_1.Control::X() + dialog.size.width();
    const int y = dw_1.Control::Y() + dialog.size.height() + margin;
    cb_2.Move(right - cb_2.Width(), y);
    cb_1.Move(cb_2.X() - cb_1.Width() - margin, y);
    Resize(right + margin + frame.width(), y + cb_1.Height() + margin + frame.height());
    dw_1.Border(false);
    dw_1.enterAsTab();
    cb_1.Default(true);
    cb_2.Cancel(true);
    cb_1.clicked += [this] {
        if (keep() && this->dialog.adds) // the next one; corrections are made where stored records are changed
            begin();
    };
    cb_2.clicked += [this] { CloseWithReturn(*this, "M"); };
}

void w_record_dialog::open() {
    w_response::open();
    dw_1.SetTransObject(sqlca);
    begin();
    if (dw_1.RowCount() == 0) {
        tellMissing(dw_1);
        Close(*this);
    }
}

void w_record_dialog::begin() {
    load();
    if (dialog.adds) // nobody misses it before something was typed
        dw_1.SetItemStatus(1, 0, Buffer::Primary, New);
    dw_1.SetFocus();
}

long w_record_dialog::closequery() {
    return dw_1.hasChanges() ? offerSaving([this] { return keep(); }) : 0;
}

bool w_record_dialog::keep() {
    // Typed text is accepted first, or hasChanges() would miss it. An unchanged record gives false
    // as well, so a click on an untouched form doesn't begin another one.
    if (!acceptTyped(dw_1) || dw_1.RowCount() == 0 || !mayBeSaved() || !dw_1.hasChanges())
        return false;
    const Posted done = post(sqlca, [this](Posting& posting) { posting.save(dw_1); });
    if (!done) {
        MessageBox("警告!", "数据保存失败！\r\n有可能是输入的记录重复，请检查！\r\n" + done.why, Icon::StopSign);
        if (!dialog.adds)
            followStored(dw_1);
        return false;
    }
    MessageBox("提示", "数据保存成功!");
    return true;
}

bool w_record_dialog::mayBeSaved() {
    trimNames(dw_1);
    for (const FieldRule& rule : dialog.rules) {
        const String value = dw_1.GetItemString(1, rule.column);
        // The table is asked only for a filled field whose rule has a text for repetition; a null
        // one means that repeating is allowed.
        const bool isRepeated = !value.isEmpty() && !rule.repeated.isNull() && !otherWith(rule.column, value).isNull();
        if (!value.isEmpty() && !isRepeated)
            continue;
        MessageBox("提示", isRepeated ? rule.repeated : rule.missing, Icon::StopSign);
        dw_1.SetFocus();
        dw_1.SetColumn(rule.column);
        return false;
    }
    return isComplete(dw_1, {});
}

String w_record_dialog::otherWith(const QString& column, const String& value) {
    // isnull makes another record without a name come back as an empty text, so that null is left
    // to mean that there is none. A stored record is excluded by its key, or it would find itself.
    QString sql = QStringLiteral("select isnull(mc, '') from %1 where %2 = ?").arg(dialog.table, column);
    u_transaction::Values values{value};
    if (!dw_1.isNewRow(1)) {
        sql += " and " + dialog.key + " <> ?";
        values.push_back(own());
    }
    String name = Null;
    sqlca.Read("已有资料", sql, values, name);
    return name;
}
