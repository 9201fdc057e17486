#pragma once

#include "groundwork/grids/u_dw.h"

// A panel of buttons and switches, drawn by its object: whatever is named button_… there is a button.
class datawin_control : public u_dw {
    Q_OBJECT

public:
    datawin_control(QWidget* parent, const QString& dataObject, const QRect& place);

    void setDataObject(const QString& name) override; // the panel's one row stands at once

    Event<String> buttonpressed; // its name

protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override; // arrows walk along the buttons, Enter presses

private:
    QStringList buttons() const;

    int walked = 0; // the button that Enter presses
};
