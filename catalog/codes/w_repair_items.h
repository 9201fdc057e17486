#pragma once

#include "catalog/codes/w_code_list.h"
#include "groundwork/f_get_py.h"
#include "runtime/values/functions.h"

// Repair items of a category that the user is asked for. Their pinyin code follows the name while it is typed.
class w_repair_items : public w_code_list {
    Q_OBJECT

public:
    w_repair_items(const String& title, const QString& object, const CodeListOptions& options)
        : w_code_list(title, object, options) {
        dw_main.editchanged += [this](long row, const DwObject& column, const String& text) {
            if (column.name == "mc")
                dw_main.SetItem(row, "pycode", Left(f_get_py(text), 30));
        };
    }
};
