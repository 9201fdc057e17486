#pragma once

#include "workshop/framework/win_base.h"

// A small window that helps to fill one field of a DataWindow. It opens under the field, or above it when
// there is no room, and closes on Esc and as soon as another window is used.
class win_help_base : public win_base {
    Q_OBJECT

public:
    win_help_base();

public slots:
    void open() override;
    void deactivate() override { Close(*this); }
    void key(long code, long flags) override;
    virtual void change_size() {} // the last moment to choose a size

protected:
    st_position_for_help_window st;
};
