/*
 * Finds and appends named values, numbered from 1.
 */
#include "groundwork/u_var_array.h"

#include <algorithm>

long u_var_array::findvar(const String& name) const {
    const auto found =
        std::ranges::find_if(elements, [&](const st_elem_var& element) { return bool(element.var_name == name); });
    return found == elements.end() ? -1 : long(found - elements.begin()) + 1;
}

int u_var_array::add_elem(const String& name) {
    // Names aren't compared here: of two equal ones, findvar returns the first.
    elements.emplace_back().var_name = name;
    return int(elements.size());
}
