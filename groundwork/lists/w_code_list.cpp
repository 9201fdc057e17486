/*
 * Edits a list of entries and checks it before it is stored. The constructor fits window, grid and
 * toolbar to the options, which stay fixed from then on. ue_save lets mayBeSaved look for rows
 * that lack a needed value or repeat a unique one, then stores, tells the result and reads the
 * list anew. A list without a unique column whose save option is Common leaves storing to the base
 * window once the checks have passed.
 */
#include "groundwork/lists/w_code_list.h"

#include "common/rows.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/grids/fields.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/values/functions.h"

#include <QHash>
#include <algorithm>

w_code_list::w_code_list(const String& title, const QString& object, const CodeListOptions& options)
    : options(options) {
    Title(title);
    Resize(options.size.width() > 0 ? options.size.width() : Width(),
           options.size.height() > 0 ? options.size.height() : Height());
    if (options.modal) {
        setKind(Response);
        MinBox(false);
    }
    if (!options.scrolls) {
        dw_main.HScrollBar(false);
        dw_main.VScrollBar(false);
    }
    dw_main.setDataObject(object);
    // A cell that was emptied gets its column's initial value back; a column without an initial
    // value stays null.
    dw_main.postmodify_user += [this](long row, const DwObject& column, const String&) {
        const Definition& definition = *dw_main.definition();
        // column() counts from 1, the vector from 0.
        const Any& initial = definition.columns[size_t(definition.column(column.name)) - 1].initial;
        if (!initial.isNull() && dw_main.at(row, column.name).isNull()) // an emptied amount is 0
            dw_main.SetItem(row, column.name, initial);
    };
    // Where nothing can be typed, a new row would stay empty.
    const bool isEnterable =
        std::ranges::any_of(dw_main.layout().objects, [](const auto& each) { return each.tab > 0; });
    dw_toolbar.of_setproperty("增加", "visible", isEnterable);
    dw_toolbar.of_setproperty("删除", "visible", isEnterable || !isWithheld("ue_del"));
    // This comes after the lines that show buttons by what can be entered, so that it has the last
    // word on them.
    if (!options.home.isEmpty() && isWithheld(options.home)) {
        dw_main.Modify("datawindow.readonly=yes");
        dw_main.SetRowFocusIndicator(true); // no cell shows where one stands
        for (const char* const caption : {"增加", "删除", "保存", "撤销"})
            dw_toolbar.of_setproperty(caption, "visible", false);
    }
}

long w_code_list::ue_save() {
    if (!acceptTyped(dw_main) || !mayBeSaved())
        return -1;
    // A unique column leads past the base window's save even under Common, because its list has to
    // be read anew in that column's order.
    if (options.save == CodeListOptions::Common && options.unique.isEmpty())
        return w_base_template_basic_other::ue_save();
    // An unchanged list counts as saved, without a message and without another retrieve.
    if (!dw_main.hasChanges())
        return 1;
    const bool saved = store();
    if (options.save == CodeListOptions::WithWarning)
        tellWithWarning(saved);
    else
        MessageBox("提示", saved ? "数据保存成功！" : "数据保存失败！");
    if (!saved)
        return -1; // what was typed stays for another try
    readAnew();
    return 1;
}

void w_code_list::tellWithWarning(bool saved) {
    if (saved)
        MessageBox("提示", "数据保存成功!");
    else
        MessageBox("警告!", "数据保存失败！\r\n有可能是输入的记录重复，请检查！", Icon::StopSign);
}

bool w_code_list::mayBeSaved() {
    // Always answers false, so that a check can show the message, put the cursor into the cell and
    // return in one statement.
    const auto refuse = [this](long row, const QString& column, const String& caption, const String& why) {
        MessageBox(caption, why, Icon::StopSign);
        dw_main.ScrollToRow(row);
        dw_main.SetColumn(column);
        dw_main.SetFocus();
        return false;
    };
    trimNames(dw_main);
    if (const long row = incomplete(); row > 0)
        return refuse(row, options.needed, "提示",
                      "第" + String(row) + "行还没有填写“" + Field::headingOf(dw_main, options.needed) + "”。");
    // This has to precede repeated(), which counts only the rows held here: a value stored by
    // somebody else must be read in before it can count twice.
    if (isAddedElsewhere()) { // then it stands here, too
        tellOutdone(readUnderChanges(dw_main));
        enableSaving(true);
    }
    const long row = repeated();
    return row == 0 || refuse(row, options.unique, "注意", "有重复数据.");
}

// Rows that are neither new nor changed are passed over, so an old gap doesn't block saving.
// Blanks alone count as empty, and without a needed column the loop doesn't start.
long w_code_list::incomplete() const {
    for (long row = 1; row <= dw_main.RowCount() && !options.needed.isEmpty(); ++row)
        if (isModified(dw_main.GetItemStatus(row, 0)) && Trim(dw_main.GetItemString(row, options.needed)).isEmpty())
            return row;
    return 0;
}

// Counts the values of shown and filtered rows, then looks from the bottom for a changed cell
// whose value occurs more than once. With A, B and a newly typed A, the count of A is 2 and the
// answer is 3; had the first A been the changed one, it would be 1.
long w_code_list::repeated() const {
    if (options.unique.isEmpty())
        return 0;
    QHash<QString, int> uses;
    const auto value = [this](long row, Buffer buffer = Buffer::Primary) {
        return dw_main.GetItemString(row, options.unique, buffer);
    };
    const auto count = [&](long rows, Buffer buffer) {
        for (long row = 1; row <= rows; ++row)
            if (!value(row, buffer).isNull())
                ++uses[value(row, buffer).text()];
    };
    count(dw_main.RowCount(), Buffer::Primary);
    count(dw_main.FilteredCount(), Buffer::Filter);
    for (long row = dw_main.RowCount(); row > 0; --row) // the latest is the one too many
        if (isModified(dw_main.GetItemStatus(row, options.unique)) && uses.value(value(row).text()) > 1)
            return row;
    return 0;
}

// Retrieves the list a second time and takes away the rows already known here by their original
// values; what remains was stored by others. If A, B and C are stored, A and B were read here and
// C is typed in a new row, C keeps a count of 1 and the answer is true.
bool w_code_list::isAddedElsewhere() const {
    if (options.unique.isEmpty() || dw_main.ModifiedCount() == 0)
        return false;
    DataStore stored(dw_main.dataObject());
    stored.SetTransObject(sqlca);
    stored.retrieve(dw_main.arguments());
    QHash<QString, long> added;
    for (long row = 1; row <= stored.RowCount(); ++row)
        ++added[stored.GetItemString(row, options.unique).text()];
    // New rows aren't stored yet and so aren't subtracted. Filtered and deleted rows are, since
    // they still stand in the database; without them they would look like somebody else's.
    const auto subtractKnown = [&](long rows, Buffer buffer) {
        for (long row = 1; row <= rows; ++row)
            if (!dw_main.isNewRow(row, buffer))
                --added[dw_main.GetItemString(row, options.unique, buffer, true).text()];
    };
    subtractKnown(dw_main.RowCount(), Buffer::Primary);
    subtractKnown(dw_main.FilteredCount(), Buffer::Filter);
    subtractKnown(dw_main.DeletedCount(), Buffer::Delete);
    for (long row = 1; row <= dw_main.RowCount(); ++row) {
        const String value = dw_main.GetItemString(row, options.unique);
        if (isModified(dw_main.GetItemStatus(row, 0)) && !value.isEmpty() && added.value(value.text()) > 0)
            return true;
    }
    return false;
}

void w_code_list::readAnew() {
    if (!options.unique.isEmpty())
        dw_main.SetSort(options.unique + " A");
    if (dw_main.arguments().size() != dw_main.definition()->arguments.size()) // the user left the question open
        return;
    // Must be asked before the retrieve, which replaces the rows. It tells whether the user stood
    // in a blank new row and should get one again.
    const bool isBegun = isUntouched(dw_main.GetRow());
    dw_main.retrieve(dw_main.arguments());
    if (!isBegun)
        return;
    ue_add(); // or the next name would be typed over a stored one
    enableSaving(false);
}
