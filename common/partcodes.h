#pragma once

#include "runtime/values/values.h"

// Codes of parts are typed in either width, and older ones are stored so. What is stored already is meant; only a new
// code is put into half width.
namespace PartCodes {
String onCard(const String& typed);  // as its card has it; null: none does
String inStock(const String& typed); // the same of the stock
String of(const String& typed);      // the part's code, or what it will be
} // namespace PartCodes
