#include "groundwork/lists/readcurrent.h"

#include "runtime/view/datawindow.h"

void readCurrent(DataWindow& list) {
    const long row = list.GetRow();
    const QString filter = list.filterCriteria();
    const bool isGone = row < 1 || list.rereadRow(row) == 0;
    if (isGone || (!filter.isEmpty() && list.Find(filter, row, row) != row)) {
        list.retrieve(list.arguments());
        return;
    }
    list.SetTransObject(sqlca); // the card may have added to what its drop-down lists show
    if (!list.sortCriteria().isEmpty())
        list.Sort();
}
