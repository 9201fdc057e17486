#include "groundwork/cards/requiredfields.h"

#include "runtime/window/messagebox.h"

bool isComplete(DataWindow& form, const RequiredFields& fields) {
    for (const auto& [column, missing] : fields) {
        if (!form.GetItemString(form.GetRow(), column).isEmpty())
            continue;
        MessageBox("信息提示", missing);
        form.SetFocus();
        form.SetColumn(column);
        return false;
    }
    return true;
}
