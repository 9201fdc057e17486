#pragma once

#include "runtime/values/values.h"

#include <QHash>

// Which items of a grid's pop-up menu are enabled; all are at first.
class u_ncs_menuenattrib {
public:
    void uf_setmenuenabled(const String& item, bool enabled) { items[item.text().toLower()] = enabled; }
    bool isEnabled(const String& item) const { return items.value(item.text().toLower(), true); }

private:
    QHash<QString, bool> items;
};
