#pragma once

#include "runtime/window/singlelineedit.h"

// A field for a number. The mask says how many places it takes and how it shows: "####", "###,###.00".
class EditMask : public SingleLineEdit {
    Q_OBJECT

public:
    EditMask(QWidget* parent, const QString& mask, const QRect& place);

    using SingleLineEdit::Text;
    void Text(const String& number);
    Decimal Number() const; // null when empty

protected:
    void left() override;
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    bool isEntered = false; // by the click that is still going on
};
