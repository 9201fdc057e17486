/*
 * Gives an SQLite connection the text order, clock and amount arithmetic that the tables and
 * translated statements call by name. addServerFunctions registers the callbacks; SQLite then
 * hands each one its arguments and a context that takes the result. Amounts come and go as 64-bit
 * counts of millionths, with products formed in 128 bits and checked before narrowing. A callback
 * that sets no result answers null, which is how nulls pass through the arithmetic.
 */
#include "runtime/database/sqlitefunctions.h"

#include "runtime/database/collation.h"
#include "runtime/values/clock.h"
#include "runtime/values/values.h"

#include <algorithm>

namespace {

constexpr int perUnit = 1000000;

int collate(void*, int sizeA, const void* a, int sizeB, const void* b) {
    return compareTexts({static_cast<const char*>(a), static_cast<size_t>(sizeA)},
                        {static_cast<const char*>(b), static_cast<size_t>(sizeB)});
}

void answer(sqlite3_context* context, const QString& text) {
    const QByteArray utf8 = text.toUtf8();
    // SQLITE_TRANSIENT makes SQLite take its own copy, since utf8 is gone when this returns.
    sqlite3_result_text(context, utf8.constData(), static_cast<int>(utf8.size()), SQLITE_TRANSIENT);
}

// Half away from zero.
void answerQuotient(sqlite3_context* context, __int128 dividend, __int128 divisor) {
    // Division truncates toward zero, so half the divisor with the dividend's sign is added first:
    // 5 / 2 gives (5 + 1) / 2 = 3 and -5 / 2 gives (-5 - 1) / 2 = -3. The divisor must not be
    // zero.
    if (divisor < 0) {
        dividend = -dividend;
        divisor = -divisor;
    }
    const __int128 half = dividend < 0 ? -(divisor / 2) : divisor / 2;
    const __int128 result = (dividend + half) / divisor;
    if (result > INT64_MAX || result < INT64_MIN)
        sqlite3_result_error(context, "amount out of range", -1);
    else
        sqlite3_result_int64(context, static_cast<sqlite3_int64>(result));
}

bool anyNull(int count, sqlite3_value** arguments) { // leaves the result null
    return std::any_of(arguments, arguments + count,
                       [](sqlite3_value* value) { return sqlite3_value_type(value) == SQLITE_NULL; });
}

// The argument's value isn't read; its presence alone asks for milliseconds.
void getdate(sqlite3_context* context, int count, sqlite3_value**) {
    answer(context, Clock::server().toString(count ? "yyyy-MM-dd HH:mm:ss.zzz" : "yyyy-MM-dd HH:mm:ss"));
}

// The product carries the factor of a million twice and has to lose one: 1.5 * 2 is 1500000 *
// 2000000 / 1000000 = 3000000.
void amountProduct(sqlite3_context* context, int count, sqlite3_value** arguments) {
    if (!anyNull(count, arguments))
        answerQuotient(context,
                       static_cast<__int128>(sqlite3_value_int64(arguments[0])) * sqlite3_value_int64(arguments[1]),
                       perUnit);
}

void amountQuotient(sqlite3_context* context, int count, sqlite3_value** arguments) {
    // Comes before the test of the divisor, so null / 0 is null and no error.
    if (anyNull(count, arguments))
        return;
    // The dividend is scaled up to keep the quotient in millionths: 1 / 3 is 1000000 * 1000000 /
    // 3000000 = 333333.
    const sqlite3_int64 divisor = sqlite3_value_int64(arguments[1]);
    if (divisor == 0)
        sqlite3_result_error(context, "division by zero", -1);
    else
        answerQuotient(context, static_cast<__int128>(sqlite3_value_int64(arguments[0])) * perUnit, divisor);
}

void amountRound(sqlite3_context* context, int count, sqlite3_value** arguments) {
    if (!anyNull(count, arguments))
        sqlite3_result_int64(
            context, Round(Decimal::fromMillionths(sqlite3_value_int64(arguments[0])), sqlite3_value_int(arguments[1]))
                         .toMillionths());
}

void amountText(sqlite3_context* context, int count, sqlite3_value** arguments) {
    if (!anyNull(count, arguments))
        answer(context, Decimal::fromMillionths(sqlite3_value_int64(arguments[0])).toText());
}

// The number that a text of digits spells, else null.
void wholeNumber(sqlite3_context* context, int, sqlite3_value** arguments) {
    if (sqlite3_value_type(arguments[0]) == SQLITE_INTEGER) {
        sqlite3_result_value(context, arguments[0]);
        return;
    }
    // ' 42 ' gives 42. '-5' parses but fails the test for digits, and a number beyond 64 bits
    // doesn't parse; both answer null, as null itself does.
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(arguments[0]));
    const QByteArray digits = QByteArray(text).trimmed();
    bool valid = false;
    const qint64 number = digits.toLongLong(&valid);
    if (valid && std::all_of(digits.begin(), digits.end(), [](char c) { return c >= '0' && c <= '9'; }))
        sqlite3_result_int64(context, number);
}

void add(sqlite3* database, const char* name, int arguments, void (*function)(sqlite3_context*, int, sqlite3_value**),
         int traits = SQLITE_DETERMINISTIC) {
    sqlite3_create_function(database, name, arguments, SQLITE_UTF8 | SQLITE_INNOCUOUS | traits, nullptr, function,
                            nullptr, nullptr);
}

} // namespace

// Functions and collations belong to one connection, so each needs this before it touches a column
// declared `collate server`.
void addServerFunctions(sqlite3* database) {
    sqlite3_create_collation(database, "server", SQLITE_UTF8, nullptr, collate);
    // The 0 takes away SQLITE_DETERMINISTIC, as the clock's answer changes from call to call.
    add(database, "getdate", 0, getdate, 0);
    add(database, "getdate", 1, getdate, 0);
    add(database, "amount_product", 2, amountProduct);
    add(database, "amount_quotient", 2, amountQuotient);
    add(database, "amount_round", 2, amountRound);
    add(database, "amount_text", 1, amountText);
    add(database, "whole_number", 1, wholeNumber);
}
