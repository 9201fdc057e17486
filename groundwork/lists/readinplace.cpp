#include "groundwork/lists/readinplace.h"

#include <QScrollBar>

static bool isWorkedOn(const DataWindow& list) {
    bool isWorkedOn = list.isEditing() || list.ModifiedCount() + list.DeletedCount() > 0;
    for (long row = 1; row <= list.RowCount() && !isWorkedOn; ++row)
        isWorkedOn = list.GetItemStatus(row, 0) == New;
    return isWorkedOn;
}

bool readInPlace(DataWindow& list) { return readInPlace(list, list.arguments()); }

bool readInPlace(DataWindow& list, const std::vector<Any>& arguments) {
    const bool isAsked = list.definition() && arguments.size() == list.definition()->arguments.size();
    const auto stored = isAsked && !isWorkedOn(list) ? list.readAside(arguments) : nullptr;
    if (!stored)
        return false;
    const bool isMarked = list.IsSelected(list.GetRow());
    const int left = list.horizontalScrollBar()->value(), top = list.verticalScrollBar()->value();
    list.takeRowsInPlace(*stored);
    if (isMarked && list.GetRow() > 0)
        list.SelectRow(list.GetRow(), true);
    list.horizontalScrollBar()->setValue(left);
    list.verticalScrollBar()->setValue(top);
    return true;
}
