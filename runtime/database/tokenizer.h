#pragma once

#include <QString>
#include <vector>

// The words, numbers, texts and symbols of an SQL statement.
struct Token {
    enum Kind { Word, Name, Number, Text, Parameter, Symbol, End };

    Kind kind = End;
    QString text; // as written; a [name] without its brackets
    qsizetype position = 0;

    // What the translator writes in its place.
    QString output;
    QString before, after;

    bool is(const char* word) const {
        return (kind == Word || kind == Symbol) && text.compare(QLatin1String(word), Qt::CaseInsensitive) == 0;
    }
    bool isName() const; // of a table or column
};

bool isReservedWord(const QString& word); // names nothing unless it stands in brackets

// Ends with a token End. Throws DatabaseError for an open quote.
std::vector<Token> tokenize(const QString& sql);
