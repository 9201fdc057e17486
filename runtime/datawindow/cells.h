#pragma once

#include "runtime/database/connection.h"
#include "runtime/datawindow/definition.h"

#include <optional>
#include <string_view>

// A stored row, whatever its place among the others.
using Slot = quint32;

// The values of one result column for every stored row, packed: eight bytes for a number, an amount or a
// date, and a text as its UTF-8 in one common store.
class Cells {
public:
    explicit Cells(const Definition::Column& column);

    bool isText() const { return kind == Text; }
    bool sameType(const Cells& other) const { return kind == other.kind; }

    void grow(); // one more row, null
    void clear();
    void squeeze(); // gives back what was reserved for more rows

    bool isNull(Slot slot) const;
    Any value(Slot slot) const;
    // The same without the way through Any
    Decimal number(Slot slot) const;
    ::DateTime moment(Slot slot) const;
    std::optional<std::string_view> utf8(Slot slot, std::string& room) const; // as ExpressionContext::itemText
    void set(Slot slot, const Any& value);                                    // as `convert` made it
    void read(Slot slot, const Statement& row, int column);                   // of a null row, or the next one

    // The order of rows: nulls first, texts by their GBK bytes.
    int compare(Slot a, Slot b) const;
    // Begins the order: where two keys differ, the rows compare alike.
    quint64 sortKey(Slot slot) const;
    bool isWholeInKey(Slot slot) const; // rows that are, with equal keys, are equal

private:
    enum Kind { Text, Integer, Amount, Date, DateTime };
    static Kind kindOf(const Definition::Column& column);
    std::string_view text(Slot slot) const;
    void setText(Slot slot, std::string_view text);
    void collectGarbage();

    Kind kind;
    std::vector<qint64> numbers;
    std::vector<quint32> places; // of texts in the store, 0: null
    QByteArray store;            // each text behind its length; quicker to fill than a std::string
    size_t garbage = 0;
};

// `value` as one of the column's type, rounded to its places; nothing when it can't become one. An empty
// text is null in any but a text column.
std::optional<Any> convert(const Definition::Column& column, const Any& value);
