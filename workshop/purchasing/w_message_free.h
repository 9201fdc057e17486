#pragma once

#include "runtime/window/statictext.h"
#include "runtime/window/window.h"

// A strip with a line of text, until the next key.
class w_message_free : public Window {
    Q_OBJECT

public:
    w_message_free();

    StaticText st_1{this, "提示信息", {23, 16, 2254, 92}};

public slots:
    void open() override { st_1.Text(Message.StringParm); }
    void key(long, long) override { Close(*this); }
};
