#include "groundwork/documents/offersaving.h"

#include "runtime/window/messagebox.h"

long offerSaving(const std::function<bool()>& save, int defaultButton) {
    switch (MessageBox("正在关闭...", "保存所做的改变吗?", Icon::Question, Buttons::YesNoCancel, defaultButton)) {
    case 1:
        return !save();
    case 2:
        return 0;
    default:
        return 1;
    }
}
