#pragma once

#include "groundwork/lists/w_code_list.h"

// A list that also hands one entry to its opener: a double-click or Enter answers the unique column of the
// current row. What is still being typed there counts.
class w_code_chooser : public w_code_list {
    Q_OBJECT

public:
    w_code_chooser(const String& title, const QString& object, const CodeListOptions& options)
        : w_code_list(title, object, options) {
        dw_main.rowpicked += [this] { choose(); };
    }

protected:
    long enter() override {
        if (dw_main.isEditing() || isUntouched(dw_main.GetRow()))
            return w_code_list::enter();
        choose();
        return 1;
    }
    virtual void choose() {
        if (dw_main.AcceptText() == 1 && dw_main.GetRow() > 0)
            CloseWithReturn(*this, dw_main.GetItemString(dw_main.GetRow(), options.unique));
    }
};

class w_insurance_chooser : public w_code_chooser {
    Q_OBJECT

public:
    w_insurance_chooser(const String& title, const QString& object, const CodeListOptions& options)
        : w_code_chooser(title, object, options) {
        dw_main.doubleclicked += [this] {
            if (dw_main.GetRow() == 0)
                choose();
            return 1;
        };
    }

protected:
    void choose() override {
        if (dw_main.GetRow() == 0)
            MessageBox("温馨提示", "没有数据");
        w_code_chooser::choose();
    }
};
