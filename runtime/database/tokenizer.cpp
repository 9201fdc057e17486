/*
 * Cuts an SQL statement into the tokens that the translator reads and rewrites. tokenize drops
 * blanks and comments, picks the kind of the next token by its first character and has an endOf
 * function find where it stops. A token End closes the list, so a reader can look for it instead
 * of counting.
 */
#include "runtime/database/tokenizer.h"

#include "runtime/database/connection.h"

namespace {
// A character outside the basic plane comes as two surrogates, neither of which counts as a letter
// alone.
bool isNamePart(QChar c) {
    return c.isLetterOrNumber() || c == '_' || c == '@' || c == '#' || c == '$' || c.isSurrogate();
}

// Behind the closing quote; a doubled quote stands for itself.
qsizetype endOfQuote(const QString& sql, qsizetype start, QChar quote) {
    // In 'it''s' the quote at 3 has another behind it, so both are passed over; the one at 6
    // closes the text and 7 is returned.
    for (qsizetype i = start + 1; i < sql.size(); ++i) {
        if (sql[i] != quote)
            continue;
        if (i + 1 < sql.size() && sql[i + 1] == quote)
            ++i;
        else
            return i + 1;
    }
    throw DatabaseError(QString("SQL: nothing closes the quote before %1").arg(sql.mid(start, 40)));
}

qsizetype endOfWord(const QString& sql, qsizetype i) {
    while (i < sql.size() && isNamePart(sql[i]))
        ++i;
    return i;
}

qsizetype endOfNumber(const QString& sql, qsizetype i) {
    while (i < sql.size() && (sql[i].isDigit() || sql[i] == '.'))
        ++i;
    return i;
}

qsizetype endOfSymbol(const QString& sql, qsizetype i) {
    // Any other character makes a symbol of length one, so tokenize always moves on.
    static const QStringList pairs = {"<>", "<=", ">=", "!="};
    return i + (pairs.contains(sql.mid(i, 2)) ? 2 : 1);
}

qsizetype skipBlanks(const QString& sql, qsizetype i) {
    // A line comment stops at its line break, which the next round skips as a blank. A comment
    // that nothing closes reaches to the end.
    while (i < sql.size()) {
        if (sql[i].isSpace())
            ++i;
        else if (sql.mid(i, 2) == "--")
            i = sql.indexOf('\n', i) < 0 ? sql.size() : sql.indexOf('\n', i);
        else if (sql.mid(i, 2) == "/*")
            i = sql.indexOf("*/", i) < 0 ? sql.size() : sql.indexOf("*/", i) + 2;
        else
            break;
    }
    return i;
}
} // namespace

bool isReservedWord(const QString& word) {
    // Many of these can follow a value or a table, where a plain name is taken as an alias:
    // without `where` in the list, `from orders where` would give the table the name where.
    static const QStringList words = {"select", "from", "where", "group", "order",  "having", "union", "on",
                                      "inner",  "left", "right", "join",  "cross",  "as",     "and",   "or",
                                      "not",    "in",   "like",  "is",    "asc",    "desc",   "set",   "values",
                                      "when",   "then", "else",  "end",   "between"};
    return words.contains(word, Qt::CaseInsensitive);
}

bool Token::isName() const { return kind == Name || (kind == Word && !isReservedWord(text)); }

std::vector<Token> tokenize(const QString& sql) {
    std::vector<Token> tokens;
    for (qsizetype i = skipBlanks(sql, 0); i < sql.size(); i = skipBlanks(sql, i)) {
        const QChar c = sql[i];
        Token token;
        token.position = i;
        qsizetype end;
        if (c == '\'') {
            token.kind = Token::Text;
            end = endOfQuote(sql, i, c);
        } else if (c == '[' || c == '"') {
            token.kind = Token::Name;
            end = endOfQuote(sql, i, c == '[' ? QChar(']') : c);
        } else if (c == '?') {
            token.kind = Token::Parameter;
            end = i + 1;
        } else if (c.isDigit() || (c == '.' && i + 1 < sql.size() && sql[i + 1].isDigit())) {
            // Digits are name parts too, so numbers have to be tried before words.
            token.kind = Token::Number;
            end = endOfNumber(sql, i);
        } else if (isNamePart(c)) {
            token.kind = Token::Word;
            end = endOfWord(sql, i);
        } else {
            token.kind = Token::Symbol;
            end = endOfSymbol(sql, i);
        }
        token.output = sql.mid(i, end - i);
        // Cuts off the outer pair only: [order] gives order, while a doubled bracket inside stays
        // doubled.
        token.text = token.kind == Token::Name ? token.output.mid(1, end - i - 2) : token.output;
        tokens.push_back(token);
        i = end;
    }
    Token last;
    last.position = sql.size();
    tokens.push_back(last);
    return tokens;
}
