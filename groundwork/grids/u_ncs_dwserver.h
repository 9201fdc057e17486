#pragma once

#include "runtime/view/datawindow.h"

// What grids and the services around them ask of any DataWindow.
class u_ncs_dwserver {
public:
    // Its objects of a type, such as "column", whose names match a pattern, "*" for all; their number
    int uf_get_objects(const DataWindow& dw, QStringList& names, const String& type, const String& pattern) const;
    String uf_get_headerlabel(DataWindow& dw, const String& column) const;
    void uf_db_error(const u_transaction& transaction, const String& error) const;

    // Items as text that uf_setitem takes back; dates are yyyy-mm-dd. Null stays null.
    String uf_getitem(DataWindow& dw, long row, const String& column) const;
    int uf_setitem(DataWindow& dw, long row, const String& column, const String& text) const; // -1: impossible
    Any uf_getitemany(DataWindow& dw, long row, const String& column) const;

    Event<DataWindow*, DwObject, long> uf_selectcode; // a row was double-clicked to choose it
};
