#pragma once

#include "runtime/look/inputrule.h"

#include <QLineEdit>

// Beeps and says how much fits, when that is why the rule took less than was typed.
void tellWhatFits(QWidget& field, const InputRule& rule, const QString& typed, const QString& taken);

// A text field of its own, whose rule puts in shape what is typed. What the rule refuses changes nothing: what was
// selected still is, and the next key replaces it.
class RuledEdit : public QLineEdit {
public:
    RuledEdit(const QString& text, QWidget* parent);

protected:
    bool event(QEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;

    // What typing made of `accepted`; a descendant may give it another meaning first.
    virtual void shape(QString& text, int& cursor) { rule.shape(accepted, text, cursor); }

    InputRule rule;
    QString accepted; // the text before the change that is being typed

private:
    void edited();

    struct {
        int start = -1, length = 0;
    } selected; // when the last key came
};
