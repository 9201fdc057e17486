#pragma once

#include "runtime/database/tokenizer.h"
#include "runtime/database/translation.h"

// A statement in the server's dialect while it is translated: read token by token, its values converted where
// they meet others. What is written in place of a token counts for the embedded database only.
class TypedSql {
public:
    using Type = std::optional<Schema::Type>;

    // A part of the statement with a value. Its constants and parameters have no type of their own: they wait
    // for the value they meet.
    struct Value {
        int first = 0, last = 0; // tokens
        Type type;
        int places = 0;        // of an amount
        std::vector<int> open; // constants and parameters that still take a type
    };

    static bool isMoment(Type type) { return type == Schema::Date || type == Schema::DateTime; }
    static DateTime momentOf(const Any& value, Type type); // a date column holds midnights

protected:
    TypedSql(const QString& sql, bool embedded);

    // Reading. All of them throw DatabaseError that names the place.
    const Token& here() const { return tokens[position]; }
    bool at(const char* word) const { return here().is(word); }
    bool take(const char* word); // moves on when it is here
    void need(const char* word);
    QString name();
    [[noreturn]] void fail(const QString& why = "isn't understood") const;

    // Writing
    void write(int token, const QString& text);
    void wrap(const Value& value, const QString& before, const QString& after);
    QString written() const;

    // Types
    static bool isNumber(const Value& value) { return value.type == Schema::Amount || value.type == Schema::Integer; }
    static bool isWhole(const Token& token) { return token.kind == Token::Number && !token.text.contains('.'); }
    bool isWhole(const Value& value) const; // a constant without places
    bool isInteger(const Value& value) const { return value.type == Schema::Integer || isWhole(value); }
    void become(Value& value, Schema::Type type, int places = 6); // converts it
    void store(Value value, const Value& column);                 // fits it into the column
    // Values that are compared, added or stand for one another agree on a type.
    Value together(const std::vector<Value*>& values);

    const QString sql;
    const bool embedded;
    std::vector<Token> tokens;
    int position = 0;
    std::vector<Translation::Parameter> parameters;

private:
    void settle(int token, Schema::Type type, int places); // a constant or parameter takes a type
};
