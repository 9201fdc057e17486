#pragma once

#include "runtime/window/statictext.h"
#include "runtime/window/window.h"

// A strip with a line of text, until the next key. It stands where the status bar of its opener is, so that it covers
// neither buttons nor rows.
class w_message_free : public Window {
    Q_OBJECT

public:
    w_message_free();

    StaticText st_1{this, "提示信息", {23, 8, 2254, 76}};

public slots:
    void open() override;
    void key(long, long) override { Close(*this); }
};
