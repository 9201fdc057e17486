#pragma once

#include "runtime/values/values.h"

// Ask for a file: 1 when the user confirmed one, 0 otherwise, and then `path` and `name` stay as they were.
// `filter` is a list like "HTML Files (*.htm),*.html,*.htm"; `extension` completes a name without one.
long GetFileSaveName(const String& title, String& path, String& name, const String& extension = "",
                     const String& filter = "");
long GetFileOpenName(const String& title, String& path, String& name, const String& extension = "",
                     const String& filter = "");
