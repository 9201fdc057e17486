#pragma once

#include "runtime/values/values.h"

#include <vector>

// What the user may do at this moment: for whoever asks about several menus, since all of it is read at the first
// question. A row in safe_menu_right withholds a menu. With nobody logged in and when the rights can't be read: no.
class Rights {
public:
    bool allow(const String& menu_id);

private:
    bool isRead = false;
    std::vector<std::string> withheld;
};

bool gf_rz_right(const String& menu_id);
