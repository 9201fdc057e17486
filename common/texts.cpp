/*
 * Formats amounts and cleans or escapes texts for messages, searches and DataWindow expressions.
 * Four of the functions are also entered in GlobalFunctions when the program starts, so that they
 * can be called by name.
 */
#include "common/texts.h"

#include "runtime/datawindow/expression.h"
#include "runtime/values/functions.h"
#include "runtime/values/gbk.h"

#include <utility>

bool isBlank(const String& text) { return Trim(text).isEmpty(); }
String unlessBlank(const String& text) { return isBlank(text) ? String("") : text; }

QString yuan(const Decimal& amount) { return String(amount, "#,##0.00").text(); }

QString sizeOf(const Decimal& amount) { return yuan(amount < 0 ? -amount : amount); }

String gf_remove_error_msg(const String& msg) {
    const qsizetype trailer = msg.text().indexOf("No changes made to database.");
    return trailer < 0 ? msg : String(msg.text().left(trailer));
}

String gf_report_scan_string(const String& st) {
    if (st.isNull())
        return st;
    // The tildes must be doubled first; afterwards the one put before each quote would be doubled
    // too. "a~b'c" becomes "a~~b~'c".
    return QString(st.text()).replace('~', "~~").replace('\'', "~'");
}

String gf_delete_percent(const String& string_data) {
    // Splitting without empty parts drops outer and repeated signs alike: "%ab%%c%" becomes
    // "ab%c".
    const QString tidy = Trim(string_data).text().split('%', Qt::SkipEmptyParts).join('%');
    return tidy.isEmpty() ? " " : tidy;
}

long gf_parsestringtoarray(const String& as_text, std::vector<String>& as_list) {
    QStringList pieces = QString(as_text.text()).replace(';', ',').split(',');
    // split gives at least one piece, so last() exists. "a,,b;" yields "a", "" and "b": only the
    // last empty piece goes, while an empty text leaves the list untouched.
    if (pieces.last().isEmpty()) // nothing stands behind the last separator
        pieces.removeLast();
    // The list only grows. Elements behind the new pieces keep their old values, so a caller who
    // reuses a list can't take its size for the number of pieces.
    if (as_list.size() < size_t(pieces.size()))
        as_list.resize(pieces.size());
    for (qsizetype i = 0; i < pieces.size(); ++i)
        as_list[i] = Trim(pieces[i]);
    return 1;
}

String gf_ascii(const String& name) {
    constexpr uchar offset = 7;
    QString shifted;
    // Works on bytes, not characters, so a Chinese character gives two. The subtraction wraps
    // around: byte 3 becomes 252.
    for (const char byte : Gbk::encode(Trim(name).text()))
        shifted += QLatin1Char(char(uchar(byte) - offset));
    return shifted;
}

[[maybe_unused]] static const bool registered = [] {
    const std::pair<const char*, String (*)(const String&)> functions[] = {
        {"gf_remove_error_msg", gf_remove_error_msg},
        {"gf_report_scan_string", gf_report_scan_string},
        {"gf_delete%", gf_delete_percent},
        {"gf_ascii", gf_ascii},
    };
    for (const auto& [name, function] : functions)
        GlobalFunctions::add(name, [function](const std::vector<Any>& arguments) -> Any {
            // A call without arguments is treated like one with null; arguments after the first
            // are ignored.
            return function(arguments.empty() ? String(Null) : arguments.front().toString());
        });
    return true;
}();
