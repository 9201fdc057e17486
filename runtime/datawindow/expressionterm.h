#pragma once

#include "runtime/datawindow/expression.h"

#include <variant>

// The compiled parts of an expression: functions over the rows, one kind for each kind of value, so that
// nothing is converted while rows are tested.
struct Frame {
    const ExpressionContext& context;
    long row;
};

using TruthCode = std::function<Boolean(const Frame&)>;
using NumberCode = std::function<Decimal(const Frame&)>;
using MomentCode = std::function<DateTime(const Frame&)>;
// UTF-8, nothing for null; a text that is kept nowhere else is put into the room.
using TextCode = std::function<std::optional<std::string_view>(const Frame&, std::string& room)>;
using AnyCode = std::function<Any(const Frame&)>;

struct Term {
    enum Kind { Truth, Number, Moment, Text };

    Any::Type type;
    std::variant<TruthCode, NumberCode, MomentCode, TextCode> code;
    bool constant = false;
    bool noCase = false;

    Kind kind() const { return static_cast<Kind>(code.index()); }
    const TruthCode& truth() const { return std::get<TruthCode>(code); }
    const NumberCode& number() const { return std::get<NumberCode>(code); }
    const MomentCode& moment() const { return std::get<MomentCode>(code); }
    const TextCode& text() const { return std::get<TextCode>(code); }

    Any value(const Frame& frame) const;
    Any constantValue() const; // of a constant: no row is needed

    static Term of(Any::Type type, AnyCode code); // converts what the code answers
    static Term constantOf(const Any& value, Any::Type type);
    static Term column(const ExpressionScope::Name& name);
};

// The operators. They throw Fault when the types don't suit.
namespace Terms {
Term any(std::vector<Term> conditions); // a or b or …
Term all(std::vector<Term> conditions); // a and b and …
Term negation(const Term& condition);
Term comparison(const Term& left, const QString& sign, const Term& right);
Term like(const Term& text, const Term& pattern);
Term arithmetic(const Term& left, QChar sign, const Term& right);
Term joined(const Term& left, const Term& right);
Term isNull(const Term& term);
Term choice(const Term& condition, const Term& yes, const Term& no);
Term shifted(const Term& term, long rows); // of an earlier or later row
enum class Range { All, Page, Group };
Term sum(const Term& term, Range range, int group, bool repeatable);
Term count(const Term& term, Range range, int group, bool repeatable);
Term countDistinct(const Term& term, Range range, int group, bool repeatable); // equal values once
} // namespace Terms
