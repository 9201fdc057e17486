#pragma once

#include "runtime/window/statictext.h"
#include "runtime/window/window.h"

struct os_size {
    long l_cx = 0;
    long l_cy = 0;
};

// A bubble for a short help text. It opens out of sight; who opens it fills, measures, places and shows it.
class w_bubblehelp : public Window {
    Q_OBJECT

public:
    w_bubblehelp();

    StaticText st_help{this, "", {0, 0, 2039, 1080}};

    // How much room a text takes, in pixels. The only font here is that of st_help.
    unsigned long getdc(unsigned long hwnd) { return hwnd; }
    unsigned long selectobject(unsigned long hdc, unsigned long font);
    bool gettextextentpoint32a(unsigned long hdc, const String& lpstring, long ncount, os_size& size);
    long releasedc(unsigned long /*hwnd*/, unsigned long /*hdcr*/) { return 1; }

private:
    unsigned long selected = 0;
};
