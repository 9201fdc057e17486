#pragma once

#include "common/structures.h"
#include "runtime/window/control.h"

// The status bar of the frame: six panes, of which the first takes the room that the others leave.
class u_microhelp : public QWidget, public Control {
    Q_OBJECT

public:
    u_microhelp(QWidget* parent, const QRect& place);
    using Control::window;

    void read_default_status(st_microhelp_status& status) const;
    void set_default_status();
    void change_default_status(const st_microhelp_status& status); // what the panes show when no sheet says otherwise

    // Panes count from 1; another number does nothing.
    void set_item_text(int pane, const String& text);
    void set_item_color(int pane, int color);
    void set_item_width(int pane, int width);
    void arrange_item() { update(); }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    st_microhelp_status usual, shown;
};
