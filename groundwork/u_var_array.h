#pragma once

#include "common/structures.h"

#include <vector>

// Named values; the first has number 1.
class u_var_array {
public:
    void empty_elem() { elements.clear(); }
    long findvar(const String& name) const; // -1: none
    int add_elem(const String& name);       // its number
    st_elem_var& elemarray(long number) { return elements.at(size_t(number - 1)); }

private:
    std::vector<st_elem_var> elements;
};
