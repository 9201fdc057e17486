#pragma once

#include "groundwork/grids/columnposition.h"
#include "workshop/framework/win_base.h"

// A small window that helps to fill one field of a DataWindow. It opens under the field, or above it when
// there is no room, and closes on Esc and as soon as another window is used.
//   OpenWithParm("win_help_date", currentField(dw_1));
class win_help_base : public win_base {
    Q_OBJECT

public:
    win_help_base();

public slots:
    void open() override;
    void deactivate() override { Close(*this); }
    virtual void change_size() {} // the last moment to choose a size

protected:
    void paintEvent(QPaintEvent*) override; // a thin frame
    bool type(const String& text);          // puts it into the field, in place of what is being typed there
    bool fill(const String& text);          // … and leaves it there; false: refused

    st_position_for_help_window st;
};
