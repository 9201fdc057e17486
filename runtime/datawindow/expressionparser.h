#pragma once

#include "runtime/datawindow/expressionterm.h"

// Reads the text of an expression, from the loosest operators to single values.
class ExpressionParser {
public:
    ExpressionParser(const QString& text, const ExpressionScope& scope);
    Term parse(); // throws Fault with the place of the mistake

    std::vector<int> columns; // read
    bool readsOtherRows = false;

private:
    struct Token {
        enum Kind { End, Sign, Name, Value } kind = End;
        QString text;
        Any value;
        qsizetype place = 0;
    };
    struct Function;

    void split(const QString& text);
    qsizetype splitText(const QString& text, qsizetype at);
    qsizetype splitNumber(const QString& text, qsizetype at);

    bool isNext(const char* word) const;
    bool take(const char* word); // moves on when it is next
    void expect(const char* word);
    [[noreturn]] void refuse(const QString& why) const;

    Term alternatives();
    Term conditions();
    Term condition();
    Term sum();
    Term product();
    Term factor();
    Term name(const QString& name);
    Term call(const QString& name);
    Term aggregate(bool counts);
    static const std::vector<Function>& functions();

    const ExpressionScope& scope;
    std::vector<Token> tokens;
    size_t next = 0;
    int depth = 0;
    int reads = 0;     // values met so far that depend on the row or the moment
    int surprises = 0; // of these, those that change without any row changing
};
