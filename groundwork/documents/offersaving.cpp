/*
 * Guards the moments at which unsaved input would be lost or overlooked: closing, saving and
 * printing. Where a save is needed, the caller passes it as a function and goes on by the result;
 * a save that fails holds the caller back.
 */
#include "groundwork/documents/offersaving.h"

#include "runtime/view/datawindow.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"

long offerSaving(const std::function<bool()>& save, int defaultButton, const String& caption, const String& question) {
    switch (MessageBox(caption, question, Icon::Question, Buttons::YesNoCancel, defaultButton)) {
    case 1: {
        bool isSaved = false;
        Script::run([&] { isSaved = save(); }); // after a fault, which it tells, it isn't
        return !isSaved;
    }
    case 2:
        return 0;
    default:
        return 1;
    }
}

bool acceptTyped(DataWindow& dw) {
    const bool isAccepted = dw.AcceptText() == 1;
    if (!isAccepted)
        dw.SetFocus();
    return isAccepted;
}

bool saveForPaper(const std::function<bool()>& save, const String& what) {
    // No ends it here without calling save(); after Yes the answer is that of save().
    return MessageBox("打印", what + "有内容还没有保存，打印前需要先保存。现在保存吗?", Icon::Question,
                      Buttons::YesNo) == 1 &&
           save();
}
