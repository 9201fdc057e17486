#pragma once

#include "groundwork/lists/w_base_template.h"

// A list whose rows are edited in the grid. A whole code list is its title and its object:
//
//   w_colours() { Title("颜色"); dw_main.setDataObject("dw_colours"); }
//
// It reads when it opens, and all changes wait for the save. A list that guards its deletions overrides
// ue_del and calls this one when the row may go; a list with its own save overrides ue_save and doesn't
// call this one. A list that declares a slot ue_modify gets a button for it.
//
// Enter and Tab go through the fields and on to a new row. One that nobody has typed into isn't stored, and a save that
// checks the rows leaves it out: isUntouched.
class w_base_template_basic : public w_base_template {
    Q_OBJECT

public:
    w_base_template_basic();

    struct ::str_bw_open str_bw_open; // for the card, when there is one

public slots:
    void open() override;
    long closequery() override; // offers to save
    void ue_add() override;     // an empty row at the end
    void ue_removeline();       // the current row; only a stored one needs the right to delete
    virtual void ue_del();      // the current row
    virtual long ue_save();     // everything, with a message; -1 failed
    virtual void ue_retrieve(); // as stored, dropping what was changed

protected:
    virtual long enter(); // 1: the key is used
    virtual bool addsByEnter() const;
    bool isUntouched(long row) const { return dw_main.GetItemStatus(row, 0) == New; }
    bool store(); // writes them; for a save of one's own
    void enableSaving(bool enabled);
};
