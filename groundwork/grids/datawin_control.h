#pragma once

#include "groundwork/grids/u_dw.h"

// A panel of buttons and switches, drawn by its object: whatever is named button_… there is a button.
class datawin_control : public u_dw {
    Q_OBJECT

public:
    datawin_control(QWidget* parent, const QString& dataObject, const QRect& place);

    void setDataObject(const QString& name) override; // the panel's one row stands at once

    Event<String> buttonpressed; // its name
    bool isWalked() const;       // the keys go to the buttons, not to a field or another control

protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override; // behind the last field arrows walk along the buttons, Enter presses
    void focusOutEvent(QFocusEvent* event) override;

private:
    QStringList buttons() const;
    int lastField() const; // its column, 0: there is none

    bool hasLeftFields = false;
    int walked = 0; // the button that Enter presses
};
