#pragma once

#include "runtime/values/values.h"

// Script functions on values. Positions and lengths count GBK bytes, a Chinese character is two;
// a cut through the middle of a character drops that character. Null in, null out.

Long Len(const String&);
String Mid(const String&, Long from); // to the end
String Mid(const String&, Long from, Long length);
String Left(const String&, Long length);
String Right(const String&, Long length);
Long Pos(const String& text, const String& part, Long from = 1);
String Trim(const String&); // blanks only
String Upper(const String&);
String Lower(const String&);

Boolean IsNumber(const String&);
Boolean IsDate(const String&);
Decimal Dec(const String&);
Long Integer(const String&);

inline bool IsNull(const auto& value) { return value.isNull(); }

Date Today(); // workstation clock
Time Now();   // workstation clock
Date RelativeDate(const Date&, Long days);
Long Year(const Date&);
Long Month(const Date&);
Long Day(const Date&);
Long DayNumber(const Date&); // 1 Sunday to 7 Saturday

// `value` as it stands between quotes in a filter, find, sort or Modify text
String Escape(const String& value);

String ProfileString(const String& file, const String& section, const String& key, const String& otherwise);
