/*
 * Edits one row in a dialog: opening retrieves it or starts a blank one, and the save button and
 * the question on closing both run the same save. Saving accepts typed text, fills in zgs, posts
 * the row and then lets the running program take up the new data.
 */
#include "common/enterprise.h"
#include "common/globals.h"
#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/grids/u_dw.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/controls.h"

// The enterprise record, whose lines stand on all printed documents.
class w_enterprise : public w_public_respone {
public:
    w_enterprise() {
        Title("企业资料");
        Resize(2700, 1180);
        dw_1.Border(false);
        dw_1.enterAsTab();
        cb_ok.Default(true);
        cb_cancel.Cancel(true);
        cb_ok.clicked += [this] {
            // A failed save leaves the dialog open, so the typed text can be corrected.
            if (save())
                Close(*this);
        };
        cb_cancel.clicked += [this] { Close(*this); };
    }

    StaticText st_1{this, "这些内容印在单据和报表的抬头。", {100, 64, 2400, 64}};
    u_dw dw_1{this, "d_enterprise", {100, 160, 2500, 720}};
    CommandButton cb_ok{this, "保存(&S)", {1680, 920, 420, 108}};
    CommandButton cb_cancel{this, "取消", {2140, 920, 420, 108}};

    void open() override {
        w_public_respone::open();
        dw_1.SetTransObject(sqlca);
        // Row 1 has to exist, because nameHeadCompany reads and sets it without asking.
        if (dw_1.Retrieve() == 0)
            dw_1.InsertRow(0);
        dw_1.SetFocus();
    }
    long closequery() override {
        return dw_1.hasChanges() ? offerSaving([this] { return save(); }) : 0;
    }

private:
    // Documents are headed by it. A business that is part of no other is its own.
    void nameHeadCompany() {
        const String head = dw_1.GetItemString(1, "zgs");
        // The last argument asks for gs as it was retrieved. With gs changed from A to B, a zgs of
        // A follows to B, while a zgs of C stays.
        if (head.isEmpty() || head == dw_1.GetItemString(1, "gs", Buffer::Primary, true))
            dw_1.SetItem(1, "zgs", dw_1.GetItemString(1, "gs"));
    }
    bool save() {
        if (!acceptTyped(dw_1))
            return false;
        // Must come before the post, or the filled-in zgs would miss this save.
        nameHeadCompany();
        const Posted saved = post(sqlca, [this](Posting& posting) { posting.save(dw_1); });
        if (!saved) {
            MessageBox("错误", "数据保存失败" + saved.why);
            followStored(dw_1);
            return false;
        }
        gf_ini();
        gf_gs();
        if (w_main)
            w_main->TriggerEvent("ue_status");
        return true;
    }
};

static WindowClass<w_enterprise> w_enterprise_("w_enterprise");
