/*
 * Lets repair items be edited in a grid beside their category tree. Edits stay in dw_1 until
 * save() has them checked by mayBeSaved, posts them and reads the rows again. Dialogs and refused
 * deletions end in readAnew as well, which carries unsaved edits over to the fresh rows. What
 * would hide or replace rows calls acceptTyped first, so that a value still being typed is either
 * taken over or stops the step.
 */
#include "catalog/items/w_basic_car_repair_xiangmu_list_new.h"

#include "catalog/controls/needs.h"
#include "common/rows.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/f_get_py.h"
#include "groundwork/lists/readinplace.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/values/functions.h"

static WindowClass<w_basic_car_repair_xiangmu_list_new>
    w_basic_car_repair_xiangmu_list_new_("w_basic_car_repair_xiangmu_list_new");

w_basic_car_repair_xiangmu_list_new::w_basic_car_repair_xiangmu_list_new()
    : w_tree_window("修理项目设置", "dw_basic_car_repair_xiangmu_weihu") {
    Resize(3890, 2264);
    dw_toolbar.of_add("增加分类", "ue_add", "增加分类");
    dw_toolbar.of_add("修改分类", "ue_modify", "修改分类");
    dw_toolbar.of_add("删除分类", "ue_del", "删除分类");
    dw_toolbar.of_add("展开分类", "ue_tv_list", "展开分类");
    dw_toolbar.of_add();
    dw_toolbar.of_add("增加修理项目", "ue_addcomm", "增加项目");
    dw_toolbar.of_add("删除修理项目", "ue_dellevel", "删除项目");
    dw_toolbar.of_add("保存修理项目", "ue_save", "保存项目");
    dw_toolbar.of_add();
    dw_toolbar.of_add("导出", "ue_daochu", "导出");
    dw_toolbar.of_add("排序", "ue_sort", "排序");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭");
    followWithPinyin(dw_1, "mc");
    dw_1.keyenter += [this] { return dw_1.enterNextText({}); };
    dw_1.rowpicked += [this] { openDialog("w_basic_car_xmmx_info_update", dw_1.GetItemNumber(dw_1.GetRow(), "xh")); };
}

void w_basic_car_repair_xiangmu_list_new::open() {
    w_tree_window::open();
    dw_1.Retrieve("%");
    readCategories();
    tv_1.SetFocus();
}

// Items and categories may have been changed elsewhere.
void w_basic_car_repair_xiangmu_list_new::activate() {
    w_tree_window::activate();
    // The categories are left as they are when the rows couldn't be read.
    if (wasLeftForAnother() && readInPlace(dw_1))
        readCategories();
}

void w_basic_car_repair_xiangmu_list_new::wf_tree(const String&, long) {
    if (!acceptTyped(dw_1))
        return;
    readAnew();
    tv_1.SelectItem(CategoryTree::root);
}

void w_basic_car_repair_xiangmu_list_new::readAnew() {
    // Rows and tree are exchanged out of sight. Drawing is on again before tellOutdone, so that
    // its message appears over the contents it speaks of.
    dw_1.SetRedraw(false);
    const auto outdone = readUnderChanges(dw_1);
    readCategories();
    dw_1.SetRedraw(true);
    tellOutdone(outdone);
}

void w_basic_car_repair_xiangmu_list_new::readCategories() {
    tv_1.follow(dw_1, "lb", "所有信息", "dw_basic_car_repair_xiangmuleibie", "bh", "mc", "");
}

long w_basic_car_repair_xiangmu_list_new::rowOf(const Long& item) const {
    // Searches the rows in sight only: below 1 means that the item is filtered out or gone.
    return dw_1.Find("xh = " + String(item), 1, dw_1.RowCount());
}

bool w_basic_car_repair_xiangmu_list_new::showCategory() {
    if (!acceptTyped(dw_1)) // what is typed there isn't right yet
        return false;
    trimNames(dw_1); // while they are in sight
    tv_1.filter(dw_1, "lb");
    return true;
}

void w_basic_car_repair_xiangmu_list_new::openDialog(const QString& name, const Parameter& parameter) {
    if (!acceptTyped(dw_1))
        return;
    // The dialog's result isn't looked at, so the rows are read again after a cancelled one, too.
    OpenWithParm(name, parameter, this);
    readAnew();
}

void w_basic_car_repair_xiangmu_list_new::ue_add() { openDialog("w_basic_car_xmlb_info_list", {}); }

void w_basic_car_repair_xiangmu_list_new::ue_modify() {
    // Only what lies beyond the root is a category; the root has no record to change.
    if (tv_1.current() > CategoryTree::root)
        openDialog("w_basic_car_xmlb_info_update", tv_1.code(tv_1.current()));
    else
        MessageBox("提示", "请选择要修改的修理类别！");
}

void w_basic_car_repair_xiangmu_list_new::ue_del() {
    static const Needs needs = {{"select count(*) from BA_qxqp_repair_xiangmu_info where lb = ?", "提示",
                                 "该大类别下有详细修理记录 ,不能删除！如要删除请删除该类别下所有详细记录后再删除"}};
    if (tv_1.current() == CategoryTree::root) {
        MessageBox("提示", "请选择要删除的修理类别！");
        return;
    }
    const String code = tv_1.code(tv_1.current());
    const DataStore& shown = tv_1.source();
    // The record is found by the category's code, not by its position in the tree.
    const auto remove = [&](Posting& posting) { posting.remove(shown, shown.record(findRow(shown, "bh", code))); };
    // A refusal may come from changes made elsewhere, so everything is read again. After success
    // it is enough to take the category out of the tree.
    if (release(needs, {code}, remove) != Released::Yes)
        return readAnew();
    MessageBox("提示", "数据删除保存成功！");
    tv_1.remove(tv_1.current());
}

void w_basic_car_repair_xiangmu_list_new::ue_addcomm() {
    if (tv_1.current() <= CategoryTree::root) {
        MessageBox("提示", "请选择具修理类别后再添加维修项目！");
        return;
    }
    // The highest item number in sight, 0 for an empty list. If it is 40 before the dialog and 41
    // after, item 41 was added and is scrolled to. This relies on new items getting higher numbers
    // than those shown.
    const auto latest = [this] {
        Long item = 0;
        for (long row = 1; row <= dw_1.RowCount(); ++row)
            item = std::max(item, dw_1.GetItemNumber(row, "xh"));
        return item;
    };
    const Long before = latest();
    openDialog("w_basic_car_xmmx_info_add", tv_1.code(tv_1.current()));
    if (const Long added = latest(); added > before)
        dw_1.ScrollToRow(rowOf(added));
}

void w_basic_car_repair_xiangmu_list_new::ue_dellevel() {
    if (!dw_1.requireRow())
        return;
    const long row = dw_1.GetRow();
    const QString code = dw_1.GetItemString(row, "xmbh").text();
    const QString name = dw_1.GetItemString(row, "mc").text();
    // Taken before the question, so that the deletion goes by the record and not by a row number.
    const Record shown = dw_1.record(row);
    if (!isYes("询问", "是否删除 编码为" + code + "名称为" + name + "的记录吗？"))
        return;
    if (release({}, {}, [&](Posting& posting) { posting.remove(dw_1, shown); }) != Released::Yes)
        return readAnew();
    // Looked up again, as the row's number may have changed since the question was asked.
    const long gone = dw_1.rowOf(shown);
    dw_1.SetItemStatus(gone, 0, Buffer::Primary, New); // nothing is left to delete at the next save
    dw_1.DeleteRow(gone);
}

bool w_basic_car_repair_xiangmu_list_new::save() {
    if (!acceptTyped(dw_1))
        return false;
    // Trimming can itself change a row, so it comes before the question whether there is anything
    // to save.
    trimNames(dw_1);
    if (!dw_1.hasChanges())
        return true;
    if (!mayBeSaved())
        return false;
    const Posted done = post(sqlca, [this](Posting& posting) { posting.save(dw_1); });
    MessageBox("提示", done ? "数据保存成功！" : "数据保存失败！\r\n" + done.why);
    readAnew(); // after a failure, too: a row that is gone would stand in the way of the others
    return bool(done);
}

// Checks the edited rows and stops at the first one that fails, before anything is posted. Rows
// outside the chosen category count as well, since edits made there are saved along with the
// others.
bool w_basic_car_repair_xiangmu_list_new::mayBeSaved() {
    // Always answers false, so that the checks below can return it directly. A row out of sight is
    // brought back by choosing the root and filtering anew; its number is then asked for again,
    // because it has changed.
    const auto refuse = [this](const Long& item, const String& caption, const String& why) {
        MessageBox(caption, why, Icon::StopSign);
        if (rowOf(item) < 1) { // it is of another category, or filtered out
            tv_1.SelectItem(CategoryTree::root);
            showCategory();
        }
        dw_1.ScrollToRow(rowOf(item));
        dw_1.SetFocus();
        return false;
    };
    QStringList codes;
    for (const Buffer buffer : {Buffer::Primary, Buffer::Filter}) {
        const long rows = buffer == Buffer::Primary ? dw_1.RowCount() : dw_1.FilteredCount();
        for (long row = 1; row <= rows; ++row) {
            // New items are added through their dialog, so only stored rows that were edited need
            // the check.
            if (dw_1.GetItemStatus(row, 0, buffer) != DataModified)
                continue;
            const Long item = dw_1.GetItemNumber(row, "xh", buffer);
            const String code = dw_1.GetItemString(row, "xmbh", buffer);
            if (code.isEmpty())
                return refuse(item, "提示", "编号未输入");
            if (dw_1.GetItemString(row, "mc", buffer).isEmpty())
                return refuse(item, "提示", "类别名称未输入");
            if (const RequiredField* const lost = lostChoice(dw_1, row, buffer))
                return refuse(item, "提示", lost->missing);
            Long others;
            // The row's own number is left out, or an item would clash with itself.
            sqlca.Read("已有项目",
                       "select count(*) from BA_qxqp_repair_xiangmu_info where xmbh = ? and xmbh <> '' and xh <> ?",
                       {code, item}, others);
            // The query sees only what is stored; codes catches two edits of this round. If items
            // 5 and 9 both become "A1", the second is refused. Swapping the codes of two items is
            // refused, too, as the table still holds the old ones.
            if (others > 0 || codes.contains(code.text()))
                return refuse(item, "注意", "有重复数据.");
            codes << code.text();
        }
    }
    return true;
}

long w_basic_car_repair_xiangmu_list_new::closequery() {
    // 0 lets the window close. With changes pending the answer comes from offerSaving, which can
    // call save() and learns from its result whether the rows were stored.
    return dw_1.hasChanges() ? offerSaving([this] { return save(); }) : 0;
}
