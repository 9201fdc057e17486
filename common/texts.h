#pragma once

#include "runtime/values/values.h"

#include <vector>

// Small helpers on texts.

bool isBlank(const String& text);               // empty, null or spaces alone
String unlessBlank(const String& text);         // "" where it is
QString yuan(const Decimal& amount);            // as messages say it: 1,234.50
QString sizeOf(const Decimal& amount);          // the same without its sign
String gf_remove_error_msg(const String& msg);  // up to "No changes made to database."
String gf_report_scan_string(const String& st); // ' and ~ escaped for a DataWindow expression
// Called "gf_delete%" by name. Tidies a part of a `like` pattern: no % at its ends, none twice; " " when
// nothing is left.
String gf_delete_percent(const String& string_data);
// Trimmed pieces between commas and semicolons, into the first elements of the list. Always 1.
long gf_parsestringtoarray(const String& as_text, std::vector<String>& as_list);
String gf_ascii(const String& name); // each GBK byte lowered by a fixed offset, one character for each
