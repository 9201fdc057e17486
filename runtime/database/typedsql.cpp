/*
 * Converts the values in a tokenized SQL statement by changing the text in place of its tokens and
 * around them. A Value is a range of tokens with a type and a list of the constants and parameters
 * still open in it. Both together, which picks a type for values that meet, and store, which takes
 * the type of a column, go through become. That settles the open tokens or wraps a finished
 * expression in a conversion. All changes must be made before written joins the tokens.
 */
#include "runtime/database/typedsql.h"

#include "runtime/database/connection.h"
#include "runtime/values/functions.h"

namespace {
// A text constant among texts may still meet a date.
bool isOpenText(const TypedSql::Value& value, Schema::Type type) {
    return type == Schema::Text && value.type == Schema::Text && !value.open.empty();
}
} // namespace

TypedSql::TypedSql(const QString& sql, bool embedded) : sql(sql), embedded(embedded), tokens(tokenize(sql)) {
    int count = 0;
    for (Token& token : tokens)
        if (token.kind == Token::Parameter) {
            // Indexes count from 0, as `parameters` does, while the embedded placeholders count
            // from 1: the second parameter has the text 1 and the output ?2.
            token.text = QString::number(count++); // its index
            if (embedded)
                token.output = QString("?%1").arg(count);
        }
    parameters.resize(count);
}

DateTime TypedSql::momentOf(const Any& value, Type type) {
    return type == Schema::Date ? DateTime(value.toDate()) : value.toDateTime();
}

bool TypedSql::take(const char* word) {
    if (!at(word))
        return false;
    ++position;
    return true;
}

void TypedSql::need(const char* word) {
    if (!take(word))
        fail();
}

QString TypedSql::name() {
    if (!here().isName())
        fail("a name is missing");
    return tokens[position++].text;
}

void TypedSql::fail(const QString& why) const {
    throw DatabaseError(
        QString("SQL: %1 at '%2'").arg(why, here().kind == Token::End ? sql : sql.mid(here().position, 40)));
}

void TypedSql::write(int token, const QString& text) {
    if (embedded)
        tokens[token].output = text;
}

// A later wrap goes outside an earlier one that shares its first or last token, so a part must be
// converted before the whole that contains it.
void TypedSql::wrap(const Value& value, const QString& before, const QString& after) {
    if (!embedded)
        return;
    tokens[value.first].before.prepend(before);
    tokens[value.last].after += after;
}

QString TypedSql::written() const {
    QString text;
    for (const Token& token : tokens) {
        if (!text.isEmpty() && !token.output.isEmpty())
            text += ' ';
        text += token.before + token.output + token.after;
    }
    return text;
}

bool TypedSql::isWhole(const Value& value) const {
    return value.open.size() == 1 && value.first == value.last && isWhole(tokens[value.first]);
}

void TypedSql::settle(int index, Schema::Type type, int places) {
    Token& token = tokens[index];
    if (token.kind == Token::Parameter) {
        auto& parameter = parameters[token.text.toInt()];
        parameter.type = type;
        parameter.places = places;
        return;
    }
    const QString text = token.kind == Token::Text ? token.text.mid(1, token.text.size() - 2) : token.text;
    const bool number = token.kind == Token::Number || bool(IsNumber(text));
    if (type == Schema::Amount || type == Schema::Integer) {
        if (!number && !text.trimmed().isEmpty())
            fail(QString("'%1' meets a number").arg(text));
        // 12.346 with two places is rounded to 12.35 and written as 12350000.
        if (type == Schema::Amount)
            write(index, QString::number(Round(Decimal(text), places).toMillionths()));
        else
            write(index, number ? text : QString("0"));
    } else if (isMoment(type)) {
        write(index, '\'' + String(momentOf(String(text), type)).text() + '\'');
    } else if (type == Schema::Text && token.kind == Token::Number) {
        write(index, '\'' + text + '\'');
    }
}

void TypedSql::become(Value& value, Schema::Type type, int places) {
    if (!value.open.empty()) {
        for (int index : value.open)
            settle(index, type, places);
        value.open.clear();
    } else if (type == Schema::Amount && value.type == Schema::Integer) {
        // An integer 3 becomes 3000000 millionths. It has no places, so storing it needs no
        // rounding afterwards.
        wrap(value, "((", ") * 1000000)");
        places = 0;
    } else if (type == Schema::Amount && value.type && value.type != Schema::Amount) {
        fail("a text or date meets an amount before this place");
    } else if (type == Schema::Text && value.type == Schema::Amount) {
        wrap(value, "amount_text(", ")");
    } else if (!value.type || value.type == type) {
        return;
    }
    // A Date turns into a DateTime by this label alone, as a date column holds midnights already.
    value.type = type;
    value.places = type == Schema::Amount ? places : 0;
}

void TypedSql::store(Value value, const Value& column) {
    if (!column.type)
        return;
    // Must be read before become, which replaces the value's type with the column's.
    const bool losesTime = column.type == Schema::Date && value.type == Schema::DateTime;
    become(value, *column.type, column.type == Schema::Amount ? column.places : 6);
    if (column.type == Schema::Amount && value.places > column.places)
        wrap(value, "amount_round(", QString(", %1)").arg(column.places));
    else if (column.type == Schema::Integer && value.type == Schema::Amount)
        wrap(value, "((", ") / 1000000)");
    else if (losesTime)
        wrap(value, "substr(", ", 1, 10) || ' 00:00:00'");
}

// An Amount wins wherever it stands, then the first fixed type, and only then the type of an open
// constant. Beside an amount column, an integer 3 is therefore multiplied to 3000000 and a
// constant 0.5 is written as 500000. The list must not be empty.
TypedSql::Value TypedSql::together(const std::vector<Value*>& values) {
    Type type;
    for (const Value* value : values)
        if (value->type == Schema::Amount)
            type = Schema::Amount;
    for (const Value* value : values)
        if (!type && value->type && value->open.empty())
            type = value->type;
    for (const Value* value : values)
        if (!type && value->type)
            type = value->type;

    // While no value has a fixed type, the result hands the open tokens on, so that two text
    // constants can still become dates when the whole meets a date column. This is worked out
    // before the loop because become clears the open lists.
    const bool open = std::none_of(values.begin(), values.end(),
                                   [](const Value* value) { return value->type && value->open.empty(); });
    Value all;
    all.first = values.front()->first;
    all.last = values.back()->last;
    for (Value* value : values) {
        if (type && (type == Schema::Amount || !value->open.empty()) && !isOpenText(*value, *type))
            become(*value, *type == Schema::Date ? Schema::DateTime : *type); // only what is stored loses its time
        all.places = std::max(all.places, value->places);
        if (open)
            all.open.insert(all.open.end(), value->open.begin(), value->open.end());
    }
    all.type = type;
    return all;
}
