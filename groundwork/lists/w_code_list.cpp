#include "groundwork/lists/w_code_list.h"

#include <QSet>
#include <algorithm>

w_code_list::w_code_list(const String& title, const QString& object, const CodeListOptions& options)
    : options(options) {
    Title(title);
    Resize(options.size.width() > 0 ? options.size.width() : Width(),
           options.size.height() > 0 ? options.size.height() : Height());
    if (options.modal) {
        setKind(Response);
        MinBox(false);
    }
    if (!options.scrolls) {
        dw_main.HScrollBar(false);
        dw_main.VScrollBar(false);
    }
    dw_main.setDataObject(object);
    // Where nothing can be typed, a new row would stay empty.
    const bool isEnterable =
        std::ranges::any_of(dw_main.layout().objects, [](const auto& each) { return each.tab > 0; });
    dw_toolbar.of_setproperty("增加", "visible", isEnterable);
}

long w_code_list::ue_save() {
    if (options.save == CodeListOptions::Common && options.unique.isEmpty())
        return w_base_template_basic_other::ue_save();
    if (dw_main.AcceptText() != 1)
        return -1;
    if (!dw_main.hasChanges())
        return 1;
    if (const long row = repeated(); row > 0) {
        MessageBox("注意", "有重复数据.", Icon::StopSign);
        dw_main.ScrollToRow(row);
        dw_main.SetColumn(options.unique);
        dw_main.SetFocus();
        return -1;
    }
    const bool saved = store();
    if (options.save == CodeListOptions::WithWarning)
        tellWithWarning(saved);
    else
        MessageBox("提示", saved ? "数据保存成功！" : "数据保存失败！");
    if (!saved)
        return -1; // what was typed stays for another try
    readAnew();
    return 1;
}

void w_code_list::tellWithWarning(bool saved) {
    if (saved)
        MessageBox("提示", "数据保存成功!");
    else
        MessageBox("警告!", "数据保存失败！\r\n有可能是输入的记录重复，请检查！", Icon::StopSign);
}

long w_code_list::repeated() const {
    QSet<QString> values;
    for (const Buffer buffer : {Buffer::Filter, Buffer::Primary}) {
        const long rows = buffer == Buffer::Primary ? dw_main.RowCount() : dw_main.FilteredCount();
        for (long row = 1; row <= rows && !options.unique.isEmpty(); ++row) {
            const String value = dw_main.GetItemString(row, options.unique, buffer);
            if (!value.isNull() && buffer == Buffer::Primary && values.contains(value.text()))
                return row;
            if (!value.isNull())
                values << value.text();
        }
    }
    return 0;
}

void w_code_list::readAnew() {
    if (dw_main.arguments().size() == dw_main.definition()->arguments.size()) // else the user left the question open
        dw_main.retrieve(dw_main.arguments());
}
