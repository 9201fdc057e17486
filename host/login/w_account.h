#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// A dialog of a few fields below each other that objects until they are right. Answers a text, "" when cancelled.
class w_account : public Window {
    Q_OBJECT

public:
    struct Field {
        QString label;
        bool hidden = false; // what is typed
        int limit = 0;       // in bytes
    };
    w_account(const String& title, const String& heading, const String& hint, const QList<Field>& fields,
              const String& confirm);

    StaticText st_heading{this, "", {184, 80, 1500, 120}};
    StaticText st_hint{this, "", {184, 208, 1500, 152}};
    std::vector<std::unique_ptr<StaticText>> labels;
    std::vector<std::unique_ptr<SingleLineEdit>> fields;
    StaticText st_objection{this, "", {184, 0, 1500, 152}};
    CommandButton cb_ok{this, "", {920, 0, 366, 112}};
    CommandButton cb_cancel{this, "取消", {1318, 0, 366, 112}};

protected:
    QString typed(int field) const { return fields[size_t(field)]->text(); }
    // Tries what was typed; "" closes the dialog with `answer`.
    virtual QString objection() = 0;
    virtual void refused() { fields[wrong]->SetFocus(); } // after an objection was shown
    size_t wrong = 0;                                     // the field that it is about
    String answer;

private:
    void confirm();
};
