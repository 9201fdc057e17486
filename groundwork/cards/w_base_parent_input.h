#pragma once

#include "groundwork/cards/u_dw_card.h"
#include "groundwork/documents/w_public_window.h"
#include "groundwork/structures.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/controls.h"

// A record card: one record in a form, to add, change or look at, opened with a str_bw_open. Saving,
// printing and leaving are here. A card adds what is its own:
//
//   w_sample_card() {
//       Title("样品");
//       dw_1.setDataObject("d_sample");
//       dw_print.setDataObject("d_sample_print");
//       dw_1.ue_new += [this] { …start values… };                   // the empty row stands already
//       dw_1.ue_edit += [this] { dw_1.Retrieve(is_code); };
//       dw_1.ue_close += [this] { CloseWithReturn(*this, is_update); };
//       dw_print.ue_retrieve += [this] { dw_print.Retrieve(is_code); };
//   }
//   long ue_check_save() override { …; return 1; }                  // 1: may be saved
//
// Controls that a card doesn't move keep their places at its edges when it is smaller or larger.
class w_base_parent_input : public w_public_window {
    Q_OBJECT

public:
    w_base_parent_input();

    CommandButton cb_save{this, "保存(&S)", {1474, 1200, 300, 100}};
    CommandButton cb_exit{this, "退出(&X)", {2114, 1200, 300, 100}};
    u_dw_card dw_1{this, "", {41, 52, 2373, 1028}};
    CommandButton cb_new{this, "新增", {1303, 1008, 270, 100}};
    CommandButton cb_print{this, "打印(&P)", {1794, 1200, 300, 100}};
    GroupBox gb_1{this, "", {5, 0, 2432, 1168}};
    u_dw_card dw_print{this, "", {498, 212, 1157, 952}};

    long il_currentrow = 0; // the row of a new record
    String is_flag;         // NEW, MODI or BROW
    String is_code;         // key of the record
    String is_organ;
    struct ::str_bw_open str_bw_open;
    long is_update = 0;             // records saved since the card opened
    DataWindow* dw_fresh = nullptr; // the opener's list, which goes to each new record
    int ii_saveexit = 0;            // outcome of the last of_savedw

    int of_savedw(DataWindow& dw); // without messages: 1 saved, -1 not

public slots:
    void open() override;
    long closequery() override; // offers to save
    void close() override;      // answers how many records were saved
    void ue_print() override;
    virtual long ue_check_save() { return 0; }
    virtual void ue_updata() {}

protected:
    virtual bool store();                 // in one transaction; a card may mend its record and try again
    virtual void write(Posting& posting); // the form's changes, and what goes with them
    String failure;                       // why the last save failed
    QString savedNote;                    // what else to know after one that succeeded

private:
    void fitControls();
    void begin();
    void placeButtons();
    void beginNew();
    bool keep(); // checks and stores the record; else the user is told
    void save(); // and goes on to the next, or leaves
    void showInList();
};
