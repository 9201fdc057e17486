#pragma once

#include "runtime/values/values.h"

// May the user open this menu? A row in safe_menu_right withholds it. With nobody logged in and when the
// rights can't be read: no.
bool gf_rz_right(const String& menu_id);
