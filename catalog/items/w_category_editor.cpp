/*
 * Edits a tree of categories, all held in dw_2, while dw_1 shows a copy of the chosen row. What is
 * typed goes through keep() back into dw_2 and the label in the tree; dw_1 itself is never stored.
 * Changes wait in dw_2 for save(), except that deleting an area stores at once. Before storing,
 * renumber() gives fresh codes to new rows whose codes were used meanwhile, and afterwards
 * readAnew() fetches what others have stored. The two records near the end set tables, columns and
 * rules for the two windows.
 */
#include "catalog/items/w_category_editor.h"

#include "catalog/controls/nextcode.h"
#include "common/numbers.h"
#include "common/rows.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/window/popupmenu.h"

w_category_editor::w_category_editor(const Categories& categories)
    : w_tree_window(categories.title, categories.form), dw_2(categories.list), categories(categories) {
    const QString& object = categories.object;
    dw_toolbar.of_add("增加" + object, "us_addxiaji", "增加" + object);
    dw_toolbar.of_add("删除" + object, "us_delfenlei", "删除" + object);
    dw_toolbar.of_add("保存" + object, "us_save", "保存" + object);
    dw_toolbar.of_add();
    dw_toolbar.of_add("展开分类", "ue_tv_list", "展开分类");
    dw_toolbar.of_add();
    if (!categories.areAreas)
        dw_toolbar.of_add("设置", "ue_set_dwcolumn", "提示文字：设置记录");
    dw_toolbar.of_add("导出", "ue_daochu", "导出");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭");
    dw_toolbar.enterAt("保存" + object);

    dw_1.enterAsTab();
    // At both events the new text isn't in the buffer of dw_1 yet, so it is handed over instead of
    // being read from the row. Listening to editchanged lets the label in the tree follow each
    // keystroke.
    const auto keepTyped = [this](long, const DwObject& field, const String& text) { keep(field, text); };
    dw_1.editchanged += keepTyped;
    dw_1.itemchanged += keepTyped;
    // A click on the item that is already chosen raises no selectionchanged, yet it must end the
    // run of additions, so the clicks are heard as well.
    for (Event<long>* const choice : {&tv_1.clicked, &tv_1.rightclicked})
        *choice += [this](long) { wasAdded = false; };
    tv_1.selectionchanged += [this](long, long) { wasAdded = false; };
    if (categories.areAreas)
        tv_1.rightclicked += [this](long handle) {
            if (handle > 0)
                showMenu();
        };
}

void w_category_editor::open() {
    w_tree_window::open();
    dw_2.SetTransObject(sqlca);
    dw_2.Retrieve();
    fill();
    tv_1.SetFocus();
}

void w_category_editor::fill() {
    // Filling can raise selectionchanged, whose handler clears wasAdded; the rollback restores the
    // value from before.
    const QScopedValueRollback nobodyClicked(wasAdded);
    tv_1.fill("所有分类", dw_2, categories.code, categories.name);
}

void w_category_editor::readAnew() {
    // Without a result, tree and form stay as they are. Otherwise the order matters: the codes are
    // settled before the tree is built from them, and the column is remembered first because
    // showing a category resets the form.
    const auto outdone = readUnderChanges(dw_2);
    if (!outdone)
        return;
    const int column = dw_1.GetColumn();
    renumber();
    fill();
    dw_1.SetColumn(column);
    tellOutdone(outdone);
}

bool w_category_editor::showCategory() {
    dw_1.Reset();
    // The root has no row in dw_2, so the form stays empty for it. Leaving a category is never
    // refused, since what was typed there is in dw_2 already.
    if (const long row = rowOf(tv_1.code(tv_1.current())); row > 0)
        dw_2.RowsCopy(row, row, Buffer::Primary, dw_1, 1, Buffer::Primary);
    return true;
}

void w_category_editor::keep(const DwObject& field, const String& text) {
    dw_2.SetItem(rowOf(tv_1.code(tv_1.current())), field.name, text);
    if (field.name == categories.name)
        tv_1.rename(tv_1.current(), text);
}

void w_category_editor::us_addxiaji() {
    // Adding twice in a row gives two siblings, not a chain. With A chosen, the first new item
    // goes below A and becomes the chosen one; the second sees wasAdded and a new row, and goes
    // below A again. After a click on the new item, or once it is stored, the next one goes below
    // it.
    const bool isBeside = wasAdded && dw_2.isNewRow(rowOf(tv_1.code(tv_1.current())));
    const long above = isBeside ? tv_1.FindItem(TreeView::ParentTreeItem, tv_1.current()) : tv_1.current();
    const String code = nextCode(dw_2, categories.table, categories.code, "0000");
    const String name = "新建项";
    const long row = dw_2.InsertRow();
    dw_2.SetItem(row, categories.code, code);
    dw_2.SetItem(row, categories.name, name);
    dw_2.SetItem(row, "fatherid", tv_1.code(above));
    // Selecting shows the new row in the form, so the row must be complete by now. It also clears
    // wasAdded by way of selectionchanged, which is why the flag is set last.
    tv_1.SelectItem(tv_1.add(above, code, name));
    dw_1.enterRow(1);
    wasAdded = true;
}

// The whole list, not the one in the form
void w_category_editor::ue_daochu() {
    // Accepting the text raises itemchanged, which carries it into dw_2 before the rows are
    // copied.
    if (!acceptTyped(dw_1))
        return;
    DataWindow list(this, categories.list, {});
    list.Visible(false);
    dw_2.RowsCopy(1, dw_2.RowCount(), Buffer::Primary, list, 1, Buffer::Primary);
    exportRows(list);
}

void w_category_editor::us_delfenlei() {
    renumber(); // or somebody else's would be asked for and deleted
    const long chosen = tv_1.current();
    if (chosen == CategoryTree::root) {
        MessageBox("提示：", "您选中的是根目录，故不能删除！");
        return;
    }
    // Taken after renumber(), so these are the codes that the rows have now. The chosen category
    // and all below it are checked against the needs before the user is asked.
    const std::vector<String> branch = tv_1.branch(chosen);
    TreeViewItem category;
    tv_1.GetItem(chosen, category);
    if (release(categories.needs, branch) != Released::Yes ||
        !isYes("提示：", "您确定要删除 " + category.Label + (branch.size() > 1 ? " 及其子节点" : "") + " 吗？"))
        return;
    // Each row is looked up by its code just before it goes, because every deletion shifts the
    // numbers of the rows behind it.
    const auto deleteRows = [&] {
        for (const String& code : branch)
            dw_2.DeleteRow(rowOf(code));
    };
    const auto deleteBranch = [&](Posting& posting) {
        posting.keep(dw_2);
        deleteRows();
        posting.save(dw_2); // what else waits goes with it
        adoptOrphans(posting);
    };
    // Part categories only leave dw_2 here, and save() checks their needs once more. Areas are
    // checked and stored in one go, so the tree loses the branch only after that has succeeded.
    if (!categories.areAreas)
        deleteRows();
    else if (release(categories.needs, branch, deleteBranch) != Released::Yes) {
        readAnew(); // what somebody else has changed would stand in the way for ever
        return;
    }
    tv_1.remove(chosen);
    if (categories.areAreas) {
        MessageBox("数据", "数据保存成功！");
        readAnew();
    }
}

bool w_category_editor::save() {
    if (!acceptTyped(dw_1))
        return false;
    trimNames(dw_2);
    if (!isNamed())
        return false;
    // Orphans are a reason to save even if no row has changed. With neither, the save counts as
    // successful and says nothing.
    if (!dw_2.hasChanges() && !hasOrphans())
        return true;
    renumber();
    // The deleted rows wait in the Delete buffer, perhaps for long, and somebody may have used
    // their codes since they were checked. So the needs are asked again as part of the save.
    std::vector<String> deleted;
    for (long row = 1; row <= dw_2.DeletedCount(); ++row)
        deleted.push_back(dw_2.GetItemString(row, categories.code, Buffer::Delete));
    const Released outcome = release(
        categories.needs, deleted,
        [&](Posting& posting) {
            posting.save(dw_2);
            adoptOrphans(posting);
        },
        "数据保存失败！");
    if (outcome == Released::Needed) // so it comes back, and the rest can be saved
        dw_2.RowsMove(1, dw_2.DeletedCount(), Buffer::Delete, dw_2, dw_2.RowCount() + 1, Buffer::Primary);
    if (outcome == Released::Yes)
        MessageBox("提示", "数据保存成功！");
    readAnew(); // after a failure, too: what somebody else has changed would stand in the way for ever
    return outcome == Released::Yes;
}

// What lost the category above it, perhaps to somebody else, moves to the top, where the trees show it.
void w_category_editor::adoptOrphans(Posting& posting) const {
    // Runs after the rows are posted, so it sees the new state. If 0005 is gone, a row with
    // fatherid 0005 gets 0000. A null fatherid is adopted too: isnull turns it into an empty text,
    // and no code equals null.
    posting.tryExecute(QStringLiteral("update %1 set fatherid = '0000' where isnull(fatherid, '') <> '0000' and not "
                                      "exists (select 1 from %1 above where above.%2 = %1.fatherid)")
                           .arg(categories.table, categories.code));
}

bool w_category_editor::hasOrphans() const {
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (const String above = dw_2.GetItemString(row, "fatherid"); above.text() != "0000" && rowOf(above) < 1)
            return true;
    return false;
}

// Somebody else may have used the codes of new categories meanwhile.
void w_category_editor::renumber() {
    String chosen = tv_1.code(tv_1.current());
    bool isChanged = false;
    for (long row = 1; row <= dw_2.RowCount(); ++row) {
        const String taken = dw_2.GetItemString(row, categories.code);
        const auto isStored = [&] { return !dw_2.isNewRow(row); };
        // After a lost answer, it is the question to the database that reveals that the row itself is stored.
        if (isStored() || !isTaken(categories.table, categories.code, taken) || isStored())
            continue;
        const String code = nextCode(dw_2, categories.table, categories.code, "0000");
        dw_2.SetItem(row, categories.code, code);
        // Only new rows follow to the new code. If a new 0007 has a new child and somebody has
        // stored another 0007 meanwhile, both rows here change, while stored rows below 0007
        // belong to the other one and keep their fatherid.
        for (long below = 1; below <= dw_2.RowCount(); ++below)
            if (dw_2.isNewRow(below) && bool(dw_2.GetItemString(below, "fatherid") == taken))
                dw_2.SetItem(below, "fatherid", code);
        if (chosen == taken)
            chosen = code;
        isChanged = true;
    }
    if (isChanged) {
        const QScopedValueRollback nobodyClicked(wasAdded);
        // The tree still holds the old codes, so it is built anew and the chosen item is found
        // again by its code, which may itself have changed.
        fill();
        tv_1.SelectItem(tv_1.find(chosen));
    }
}

bool w_category_editor::isNamed() {
    const long shown = rowOf(tv_1.code(tv_1.current()));
    // Areas skip the loop and may be nameless. For parts, only changed rows and the shown one
    // count, so an old nameless category that nobody touched doesn't block the save. The first one
    // found is selected, so that the form shows it.
    for (long row = 1; row <= dw_2.RowCount() && !categories.areAreas; ++row) {
        const bool counts = row == shown || dw_2.GetItemStatus(row, 0) != NotModified;
        if (!counts || !dw_2.GetItemString(row, categories.name).isEmpty())
            continue;
        tv_1.SelectItem(tv_1.find(dw_2.GetItemString(row, categories.code)));
        MessageBox("信息提示", "配件大类名称不能为空,请输入配件大类名称!");
        dw_1.SetFocus();
        return false;
    }
    return true;
}

long w_category_editor::closequery() {
    // Asking dw_2 is enough: editchanged has brought even unfinished typing there.
    if (!dw_2.hasChanges())
        return 0;
    return offerSaving([this] { return save(); }, 1, "温馨提示：",
                       "数据发生修改，只有保存后你增加或者删除的数据才有效，是否保存？");
}

void w_category_editor::us_textmode() {
    // Steps through the modes 0, 1, 2 and back: from 2, (2 + 1) % 3 gives 0. The button is
    // measured afterwards, as its height is that of the new mode.
    dw_toolbar.of_settextmode((dw_toolbar.hl_textmode + 1) % 3);
    us_rect button;
    dw_toolbar.of_getrect(1, button);
    dw_toolbar.Resize(dw_toolbar.Width(), Units::y(button.bottom - button.top + 4));
}

long w_category_editor::rowOf(const String& code) const { return findRow(dw_2, categories.code, code); }

// At the mouse; below the item when it was called by a key.
void w_category_editor::showMenu() {
    PopupMenu menu(*this);
    menu.add("增加[&A]", "us_addxiaji");
    menu.add("删除[&D]", "us_delfenlei", !isWithheld("us_delfenlei"));
    menu.add("展开[&E]", "ue_expand");
    menu.add("展开所有[&X]", "ue_expandall");
    menu.add("折叠[&C]", "ue_collapse");
    const QRect item = tv_1.itemRect(tv_1.current());
    const QPoint mouse = tv_1.viewport()->mapFromGlobal(QCursor::pos());
    const QPoint at = tv_1.viewport()->mapTo(QWidget::window(), item.contains(mouse) ? mouse : item.bottomLeft());
    menu.PopMenu(Units::x(at.x()), Units::y(at.y()));
}

namespace {
// With no object, the captions are bare: 增加, 删除, 保存.
const Categories areas{.title = "客户区域设置",
                       .table = "fb_qy",
                       .code = "qy_code",
                       .name = "qy_name",
                       .form = "dw_basic_customer_area_fenlei_add",
                       .list = "dw_basic_customer_qy",
                       .needs = needsOfAreas,
                       .areAreas = true};

// As areAreas stays false, deletions wait for the save, names are required and the toolbar has its
// settings button. Each need counts the rows that use a category's code, in the stock and on the
// part cards.
const Categories partCategories{.title = "配件大类设置",
                                .object = "分类",
                                .table = "sys_sp_type",
                                .code = "sptype",
                                .name = "spname",
                                .form = "dw_basic_qxqp_part_leibei",
                                .list = "dw_basic_qxqp_part_leibei_list",
                                .needs = {{"select count(*) from HY_qxqp_qipei_KC_kucun_main where 所属类型 = ?",
                                           "提示", "该配件分类已经在库存中使用 ,不能删除"},
                                          {"select count(*) from ba_car_partinfo_list where 商品类别 = ?", "提示",
                                           "该配件分类已经在配件基础资料中使用 ,不能删除"}}};

const WindowFactory editors[] = {
    {"w_basic_customer_area_fenlei_add", [] { return new w_category_editor(areas); }},
    {"w_basic_qxqp_part_fenlei_add", [] { return new w_category_editor(partCategories); }},
};
} // namespace
