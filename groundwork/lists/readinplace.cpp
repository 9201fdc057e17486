/*
 * Replaces the rows of a list by what is stored now without the user losing his place. The rows
 * are first read aside, so a failure leaves the list untouched. Then selection, scroll positions
 * and the record in sight are noted, the rows exchanged, and the notes applied to the new rows.
 * Nothing happens while the user has work in the list.
 */
#include "groundwork/lists/readinplace.h"

#include <QScrollBar>
#include <algorithm>

static bool isWorkedOn(const DataWindow& list) {
    bool isWorkedOn = list.isEditing() || list.ModifiedCount() + list.DeletedCount() > 0;
    // An added row that nobody has typed into isn't among the modified ones, so its status is
    // looked for separately. Column 0 means the row as a whole.
    for (long row = 1; row <= list.RowCount() && !isWorkedOn; ++row)
        isWorkedOn = list.GetItemStatus(row, 0) == New;
    return isWorkedOn;
}

// The first column in the layout serves as a measure for the row. Without any column the answer is
// 0, and no distance results.
static int topOf(const DataWindow& list, long row) {
    const auto& objects = list.layout().objects;
    const auto field = std::ranges::find(objects, LayoutObject::Column, &LayoutObject::kind);
    return field == objects.end() ? 0 : list.cellRect(row, field->name).top();
}

bool readInPlace(DataWindow& list) { return readInPlace(list, list.arguments()); }

bool readInPlace(DataWindow& list, const std::vector<Any>& arguments, std::vector<Record> staying) {
    const bool isAsked = list.definition() && arguments.size() == list.definition()->arguments.size();
    const auto stored = isAsked && !isWorkedOn(list) ? list.readAside(arguments) : nullptr;
    if (!stored)
        return false;
    // A record that the new rows lack is read again by itself, and is dropped from those that stay
    // unless exactly one row comes back.
    std::erase_if(staying, [&](const Record& record) {
        return stored->rowOf(record) == 0 && list.rereadRow(list.rowOf(record)) != 1;
    });
    const bool isMarked = list.IsSelected(list.GetRow());
    const int left = list.horizontalScrollBar()->value(), top = list.verticalScrollBar()->value();
    const bool showsFirst = top == 0 && std::as_const(list).layout().style == Layout::Grid; // also a newer one
    const long first = list.firstRowOnPage();
    const Record inSight = list.record(showsFirst ? 0 : first);
    list.takeRowsInPlace(*stored, staying);
    if (isMarked && list.GetRow() > 0)
        list.SelectRow(list.GetRow(), true);
    list.horizontalScrollBar()->setValue(left);
    // Both tops are measured after the exchange, so their difference is the way the record has
    // moved. If it was row 10 and is now row 12, with rows 20 pixels high, the bar goes 40 further
    // down. If it can't be found, the old position is used.
    const long now = list.rowOf(inSight);
    list.verticalScrollBar()->setValue(now > 0 ? top + topOf(list, now) - topOf(list, first) : top);
    return true;
}
