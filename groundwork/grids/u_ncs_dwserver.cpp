/*
 * Answers what grids and their services ask about a DataWindow that each call hands in: names of
 * its objects, headings, single items. The methods keep nothing between calls, so the answers
 * depend on that DataWindow alone. Items go out as text or as they are, and text goes back in by
 * the same row and column.
 */
#include "groundwork/grids/u_ncs_dwserver.h"

#include "groundwork/grids/fields.h"
#include "runtime/window/messagebox.h"

#include <QRegularExpression>

// The list is emptied first, so names from an earlier call don't mix in. Upper and lower case
// count as the same in the pattern, but not in the type.
int u_ncs_dwserver::uf_get_objects(const DataWindow& dw, QStringList& names, const String& type,
                                   const String& pattern) const {
    const auto wanted = QRegularExpression::fromWildcard(pattern.text(), Qt::CaseInsensitive);
    names.clear();
    for (const LayoutObject& object : dw.layout().objects) {
        // A column may be placed more than once in a layout. The object that the search by number,
        // such as "#3", returns counts as the real one; others with that number are passed over.
        const bool isRepeated = object.kind == LayoutObject::Column && // in a heading
                                dw.layout().find('#' + QString::number(object.column)) != &object;
        if (!isRepeated && object.kindName() == type.text() && wanted.match(object.name).hasMatch())
            names << object.name;
    }
    return int(names.size());
}

String u_ncs_dwserver::uf_get_headerlabel(DataWindow& dw, const String& column) const {
    return Field::headingOf(dw, column.text());
}

void u_ncs_dwserver::uf_db_error(const u_transaction&, const String& error) const {
    MessageBox("数据库错误", error, Icon::StopSign);
}

String u_ncs_dwserver::uf_getitem(DataWindow& dw, long row, const String& column) const {
    return String(dw.at(row, column));
}

int u_ncs_dwserver::uf_setitem(DataWindow& dw, long row, const String& column, const String& text) const {
    return int(dw.SetItem(row, column, text));
}

Any u_ncs_dwserver::uf_getitemany(DataWindow& dw, long row, const String& column) const { return dw.at(row, column); }
