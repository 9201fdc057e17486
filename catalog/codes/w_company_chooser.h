#pragma once

#include "catalog/codes/w_code_list.h"

// A list of companies that also hands one to its opener: a double-click answers the name in the current row,
// wherever it hits. What is still being typed there counts.
class w_company_chooser : public w_code_list {
    Q_OBJECT

public:
    w_company_chooser(const String& title, const QString& object, const CodeListOptions& options)
        : w_code_list(title, object, options) {
        dw_main.doubleclicked += [this] { choose(); };
    }

protected:
    virtual void choose() {
        if (dw_main.AcceptText() == 1 && dw_main.GetRow() > 0)
            CloseWithReturn(*this, dw_main.GetItemString(dw_main.GetRow(), "mc"));
    }
};

class w_insurance_chooser : public w_company_chooser {
    Q_OBJECT

public:
    using w_company_chooser::w_company_chooser;

protected:
    void choose() override {
        if (dw_main.GetRow() == 0)
            MessageBox("温馨提示", "没有数据");
        w_company_chooser::choose();
    }
};
