/*
 * Runs a list that is edited in its grid, from reading to saving. Typing, adding and deleting
 * change only the grid and enable the buttons for saving and undoing; a save accepts what is being
 * typed, writes everything and tells the result. After a failed save the rows are read anew under
 * the changes, so that the next attempt starts from what is stored now. Closing the window goes
 * through the same save.
 */
#include "groundwork/lists/w_base_template_basic.h"

#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/window/keyboard.h"

#include <QAbstractButton>

w_base_template_basic::w_base_template_basic() {
    // The captions also serve as keys: buttons are later found by them to be hidden, enabled or
    // asked about. A changed caption must be changed there too.
    dw_toolbar.of_add("增加", "ue_add", "增加一行");
    dw_toolbar.of_add("修改", "ue_modify", "修改当前行");
    dw_toolbar.of_add("删除", "ue_removeline", "删除当前行");
    dw_toolbar.of_add();
    dw_toolbar.of_add("保存", "ue_save", "保存所有修改");
    dw_toolbar.of_add("撤销", "ue_retrieve", "放弃未保存的修改");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭");

    dw_main.keyenter += [this] { return enter(); };
    // Tab is used here only without a modifier and in the last cell; elsewhere the answer is 0.
    dw_main.dwnkey += [this](long code, long flags) { // in a chooser, too, where Enter may choose
        return code == Keyboard::Tab && flags == 0 && !dw_main.hasNextCell() && w_base_template_basic::enter();
    };
    // Typing enables the buttons at once, before the field is accepted. A reading sets them by the
    // changes that are left.
    dw_main.editchanged += [this] { enableSaving(true); };
    dw_main.retrieveend += [this] { enableSaving(dw_main.ModifiedCount() + dw_main.DeletedCount() > 0); };
    dw_main.dberror += [this](long, const String&, const String&, Buffer buffer, long row) {
        if (buffer == Buffer::Primary && row > 0)
            dw_main.ScrollToRow(row); // this one was refused
    };
}

void w_base_template_basic::open() {
    dw_toolbar.of_setproperty("修改", "visible", hasEvent("ue_modify"));
    dw_main.SetTransObject(sqlca);
    dw_main.Retrieve();
    dw_main.SetFocus();
}

long w_base_template_basic::closequery() {
    // 0 lets the window close without a question. Otherwise the save counts as done only if it
    // didn't fail and no change is left over.
    if (!dw_main.hasChanges())
        return 0;
    return offerSaving(
        [this] { return ue_save() != -1 && !dw_main.hasChanges(); }); // it may drop what it couldn't save
}

// Where rows can't be added, an empty function is handed over instead of the call to ue_add.
long w_base_template_basic::enter() {
    return dw_main.enterNextText(addsByEnter() ? [this] { ue_add(); } : std::function<void()>());
}

bool w_base_template_basic::addsByEnter() const { return !dw_toolbar.button("增加")->isHidden(); }

void w_base_template_basic::ue_add() {
    // Row 0 means behind the last one. The buttons are enabled only if the new row could be
    // entered.
    if (dw_main.enterRow(dw_main.InsertRow(0)) == 1)
        enableSaving(true);
}

void w_base_template_basic::ue_removeline() {
    if (!dw_main.requireRow())
        return;
    // A row that was never stored is removed by a direct call, a stored one through the event's
    // name.
    if (dw_main.isNewRow(dw_main.GetRow()))
        ue_del();
    else
        TriggerEvent("ue_del");
}

void w_base_template_basic::ue_del() {
    if (dw_main.DeleteRow(0) != 1)
        return;
    enableSaving(true);
    // A list without a save button has nothing else that would write the deletion.
    if (dw_toolbar.button("保存")->isHidden())
        ue_save();
}

long w_base_template_basic::ue_save() {
    // What is still in the edit field has to be accepted first, or hasChanges would overlook it.
    // Without changes the answer is 1 and no message appears.
    if (!acceptTyped(dw_main))
        return -1;
    if (!dw_main.hasChanges())
        return 1;
    const bool saved = store();
    MessageBox("提示", saved ? "数据保存成功！" : "数据保存失败！");
    return saved ? 1 : -1;
}

// After a failure the buttons stay enabled for another try. The message about foreign changes
// comes from here, so a caller's own message follows it.
bool w_base_template_basic::store() {
    const bool saved = dw_main.commitChanges();
    if (!saved) // what somebody else has changed would stand in the way for ever
        tellOutdone(readUnderChanges(dw_main));
    enableSaving(!saved);
    return saved;
}

void w_base_template_basic::ue_retrieve() { dw_main.how_retrieve(); }

void w_base_template_basic::enableSaving(bool enabled) {
    dw_toolbar.of_setenabled("保存", enabled);
    dw_toolbar.of_setenabled("撤销", enabled);
}
