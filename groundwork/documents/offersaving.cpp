#include "groundwork/documents/offersaving.h"

#include "runtime/window/messagebox.h"

long offerSaving(const std::function<bool()>& save, int defaultButton, const String& caption, const String& question) {
    switch (MessageBox(caption, question, Icon::Question, Buttons::YesNoCancel, defaultButton)) {
    case 1:
        return !save();
    case 2:
        return 0;
    default:
        return 1;
    }
}
