#pragma once

#include "runtime/values/values.h"

#include <optional>

// One formatter for String(value, format), display formats and computed fields.
namespace Format {
// "#,##0.00", "yyyy-mm-dd hh:mm", "[general]" …; null gives "". An empty format is the default text.
QString text(const Any& value, const QString& format);
QString text(QDate date);
QString text(QTime time);

// The texts that scripts and users write: 2017-1-5, 2017/01/05, either with a time; nothing else is a date.
std::optional<DateTime> parseDateTime(QStringView text);
// What people answer when asked for a day: also 2017.1.5, 2017年1月5日, 20170105, 昨天, and 1月5日 without a year: a
// day over half a year ahead was last year.
std::optional<Date> parseDay(const QString& text);
// Where a date is refused: "请写成 2026-12-28。", with the day that was meant as far as one can tell. "": it was
// written so, but there is no such day.
QString dayAdvice(const QString& typed);
std::optional<QTime> parseTime(QStringView text);
bool isUsual(const QDate& date); // of the years 1900 to 2999: another one that somebody enters is a slip
} // namespace Format
