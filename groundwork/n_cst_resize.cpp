/*
 * Records each control's place and rule, then shifts or stretches it by the window's growth since
 * the original size; of_setorigsize and of_register belong before the first pfc_resize.
 */
#include "groundwork/n_cst_resize.h"

void n_cst_resize::of_register(Control& control, const String& rule) {
    const QString text = rule.text();
    controls.push_back({control.widget(),
                        &control,
                        {control.X(), control.Y(), control.Width(), control.Height()},
                        text.startsWith("Fixed", Qt::CaseInsensitive),
                        text.contains("Right", Qt::CaseInsensitive),
                        text.contains("Bottom", Qt::CaseInsensitive)});
}

void n_cst_resize::pfc_resize(long, int width, int height) {
    for (const Registered& each : controls) {
        // The plain control pointer may be used only while its widget lives.
        if (!each.widget)
            continue;
        // From 1000 to 1200 wide, a control bound to the right moves or widens by 200; a smaller
        // window gives a negative number.
        const int x = each.right ? width - original.width() : 0;
        const int y = each.bottom ? height - original.height() : 0;
        if (each.moves)
            each.control->Move(each.place.x() + x, each.place.y() + y);
        else
            each.control->Resize(each.place.width() + x, each.place.height() + y);
    }
}
