/*
 * Guards the deletion and the saving of owners with opening amounts, then leaves the work to the
 * base class. Deleting a stored row asks first when its stored qc isn't zero. Saving compares the
 * names in stored order and refuses a changed row that has an amount under a repeated name, with
 * the cursor put on that amount.
 */
#include "catalog/codes/w_owner_types.h"

#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"

#include <QHash>
#include <algorithm>
#include <limits>
#include <numeric>

// His debt leaves the books with him, so what is stored counts, whatever was typed since.
void w_owner_types::ue_del() {
    const long row = dw_main.GetRow();
    if (row > 0 && !dw_main.isNewRow(row)) {
        const Decimal opening = orZero(dw_main.GetItemDecimal(row, "qc", Buffer::Primary, true));
        const QString name = dw_main.GetItemString(row, "mc", Buffer::Primary, true).text();
        if (opening != 0 && !isYes("提示", (name.isEmpty() ? "这一行" : name + " ") + "的期初金额是 " + yuan(opening) +
                                               " 元，会一起删除。真的要删除吗?"))
            return;
    }
    w_code_list::ue_del();
}

long w_owner_types::ue_save() {
    if (!acceptTyped(dw_main))
        return -1;
    std::vector<long> rows(size_t(dw_main.RowCount())); // as they are stored, new ones last
    std::iota(rows.begin(), rows.end(), 1);
    // New rows count as the largest number and the stable sort keeps their grid order: with xh 7,
    // new and 3 in rows 1 to 3, the order is 3, 1, 2.
    std::ranges::stable_sort(rows, {}, [this](long row) {
        return dw_main.isNewRow(row) ? std::numeric_limits<qint64>::max() : dw_main.GetItemNumber(row, "xh").toInt();
    });
    QHash<QString, long> first;
    for (const long row : rows) {
        const String name = Trim(dw_main.GetItemString(row, "mc"));
        const QString meant = Upper(name).text();
        const auto known = first.constFind(meant);
        if (known == first.constEnd()) {
            first.insert(meant, row);
            continue;
        }
        // A change in either row is enough, because renaming the first can turn an untouched later
        // row into a repetition. Old repetitions that nobody touched don't block the save.
        const bool isChanged =
            isModified(dw_main.GetItemStatus(row, 0)) || isModified(dw_main.GetItemStatus(*known, 0));
        if (!isChanged || name.isEmpty() || orZero(dw_main.GetItemDecimal(row, "qc")) == 0)
            continue;
        MessageBox("提示", "“" + name + "”的期初金额应填在第" + String(*known) +
                               "行，那里是这个名称的第一行，其它行的不计算。");
        dw_main.ScrollToRow(row);
        dw_main.SetColumn("qc");
        dw_main.SetFocus();
        return -1;
    }
    return w_code_list::ue_save();
}
