#include "runtime/datawindow/expression.h"

std::optional<std::string_view> ExpressionContext::itemText(long row, int column, std::string& room) const {
    const Any value = item(row, column);
    if (value.isNull())
        return {};
    room = value.toString().text().toStdString();
    return room;
}
