#include "host/frame/startpage.h"
#include "runtime/window/window.h"

// The start page once more, beside the sheets that cover it.
class w_start : public Window {
public:
    w_start() : Window(Sheet) { Title("首页"); }

    void open() override { new StartPage(this, existing(ParentWindow())); }
};

static WindowClass<w_start> w_start_("w_start");
