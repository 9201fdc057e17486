/*
 * Builds the functions an expression is evaluated with. A term pairs a value type with one of four
 * kinds of std::function, and the operators wrap the functions of their operands in a new one, so
 * an expression becomes a nest of closures. Types are checked while terms are built, by throwing
 * Fault; after that a Frame with the context and a row passes down the nest and the values come
 * back up. Texts come back as views that may point into the room the caller handed in, so that
 * string has to outlive them.
 */
#include "runtime/datawindow/expressionterm.h"

#include "runtime/values/likepattern.h"
#include "runtime/values/textorder.h"

#include <algorithm>
#include <set>

namespace {
[[noreturn]] void refuse(const char* why) { throw Fault(QString::fromUtf8(why)); }

QString unicode(std::string_view utf8) { return QString::fromUtf8(utf8.data(), static_cast<qsizetype>(utf8.size())); }

bool isTime(const Term& term) { return term.type == Any::TimeType; }

// Has to run before truth() is called: on another kind std::get would throw
// std::bad_variant_access instead of a Fault with a reason.
void requireTruth(const Term& term) {
    if (term.kind() != Term::Truth)
        refuse("a condition is expected");
}

// Both terms must be of one kind, which comparison() checks first: the left one picks the branch
// and the right one is read as the same.
template <class Operation>
Term compared(const Term& left, const Term& right, Operation operation) {
    switch (left.kind()) {
    case Term::Number:
        return {Any::BooleanType, [a = left.number(), b = right.number(), operation](const Frame& frame) {
                    return operation(a(frame), b(frame));
                }};
    case Term::Moment:
        return {Any::BooleanType, [a = left.moment(), b = right.moment(), operation](const Frame& frame) {
                    return operation(a(frame), b(frame));
                }};
    case Term::Text:
        return {Any::BooleanType, [a = left.text(), b = right.text(), operation](const Frame& frame) {
                    std::string roomA, roomB;
                    // A null on either side makes the answer null. Otherwise the result of compare
                    // is set against 0, so "less" holds when it is negative.
                    const auto textA = a(frame, roomA), textB = b(frame, roomB);
                    return textA && textB ? Boolean(operation(TextOrder::compare(*textA, *textB), 0)) : Boolean::null();
                }};
    default:
        refuse("conditions can't be compared");
    }
}

// A total over many rows is kept while they stay the same.
template <class Total>
NumberCode aggregate(Terms::Range range, int group, bool repeatable, Total total) {
    struct Kept {
        quint64 version = 0;
        std::pair<long, long> rows;
        Decimal value;
    };
    // The closure is const when called and may be copied, so the kept result lies behind a shared
    // pointer, and copies of the term find the same one.
    return [=, kept = std::make_shared<Kept>()](const Frame& frame) -> Decimal {
        const ExpressionContext& context = frame.context;
        const std::pair<long, long> rows = range == Terms::Range::All    ? std::pair(1L, context.rowCount())
                                           : range == Terms::Range::Page ? context.rowsOfPage(frame.row)
                                                                         : context.rowsOfGroup(frame.row, group);
        // Version 0 means that nothing is kept and the total is calculated anew. One result is
        // kept, not one per group: with rows 1 to 5 kept, row 6 of the next group asks for other
        // rows and replaces it, and row 7 of that group can use it again.
        const quint64 version = repeatable ? context.version() : 0;
        if (version && kept->version == version && kept->rows == rows)
            return kept->value;
        const Decimal value = total(context, rows);
        *kept = {version, rows, value};
        return value;
    };
}

// Conditions up to the first that decides the answer.
Term chain(std::vector<Term> conditions, bool decisive) {
    // A single condition passes through unchecked, so a lone number or text comes out of any() or
    // all() as it is.
    if (conditions.size() == 1)
        return std::move(conditions.front());
    std::vector<TruthCode> codes;
    for (const Term& condition : conditions) {
        requireTruth(condition);
        codes.push_back(condition.truth());
    }
    // Runs from left to right and stops at the first decisive condition. A null is remembered but
    // doesn't end the search: for any(), null then true gives true, null then false gives null,
    // and two falses leave the starting value false.
    return {Any::BooleanType, [codes = std::move(codes), decisive](const Frame& frame) {
                Boolean result = !decisive;
                for (const TruthCode& code : codes) {
                    const Boolean truth = code(frame);
                    if (truth.isNull())
                        result = truth;
                    else if (static_cast<bool>(truth) == decisive)
                        return truth;
                }
                return result;
            }};
}

// Other kinds go through value(), which needs the type besides the code, so the whole term is
// captured.
TextCode asText(const Term& term) {
    if (term.kind() == Term::Text)
        return term.text();
    return Term::of(Any::StringType, [term](const Frame& frame) { return term.value(frame); }).text();
}

std::function<bool(const Frame&)> nullTest(const Term& term) {
    return std::visit(
        [](const auto& code) -> std::function<bool(const Frame&)> {
            if constexpr (std::is_same_v<std::decay_t<decltype(code)>, TextCode>)
                return [code](const Frame& frame) {
                    std::string room;
                    return !code(frame, room);
                };
            else
                return [code](const Frame& frame) { return code(frame).isNull(); };
        },
        term.code);
}
} // namespace

Any Term::value(const Frame& frame) const {
    switch (kind()) {
    case Truth:
        return truth()(frame);
    // Numbers are calculated as Decimal whatever their type, and a LongType turns whole only here.
    // Null is passed on before toInt() is reached.
    case Number: {
        const Decimal result = number()(frame);
        return result.isNull() || type == Any::DecimalType ? Any(result) : Any(result.toInt());
    }
    case Moment: {
        const DateTime result = moment()(frame);
        return type == Any::DateType ? Any(::Date(result)) : type == Any::TimeType ? Any(::Time(result)) : Any(result);
    }
    case Text: {
        std::string room;
        const auto result = text()(frame, room);
        return result ? Any(unicode(*result)) : Any();
    }
    }
    return {};
}

// Evaluates at row 0 of a context without rows. The ranges from 1 to 0 are empty, so loops over
// them don't run. The temporary context lives until value() has returned, as long as the Frame
// refers to it.
Any Term::constantValue() const {
    struct Nothing : ExpressionContext {
        Any item(long, int) const override { return {}; }
        Any computed(long, const QString&) const override { return {}; }
        long rowCount() const override { return 0; }
        long currentRow() const override { return 0; }
        bool isRowModified(long) const override { return false; }
        std::pair<long, long> rowsOfPage(long) const override { return {1, 0}; }
        std::pair<long, long> rowsOfGroup(long, int) const override { return {1, 0}; }
    };
    return value({Nothing(), 0});
}

Term Term::of(Any::Type type, AnyCode code) {
    switch (type) {
    case Any::BooleanType:
        return {type, [code = std::move(code)](const Frame& frame) { return code(frame).toBoolean(); }};
    case Any::LongType:
    case Any::DecimalType:
        return {type, [code = std::move(code)](const Frame& frame) { return code(frame).toDecimal(); }};
    case Any::DateType:
    case Any::TimeType:
    case Any::DateTimeType:
        return {type, [code = std::move(code)](const Frame& frame) { return code(frame).toDateTime(); }};
    default:
        return {type, TextCode([code = std::move(code)](const Frame& frame, std::string& room) {
                    const String text = code(frame).toString();
                    // The string made here is gone on return, so the answer is a view of the
                    // caller's room and holds until that room is written again.
                    room = text.text().toStdString();
                    return text.isNull() ? std::nullopt : std::optional<std::string_view>(room);
                })};
    }
}

// The kind comes from of(); then the value is converted once and the code replaced by one that
// hands out the result. A null text keeps the first code, which answers nothing.
Term Term::constantOf(const Any& value, Any::Type type) {
    Term term = of(type, [value](const Frame&) { return value; });
    if (term.kind() == Text && !value.isNull()) {
        // The string belongs to the closure, so the view needs no room and holds while this code
        // exists.
        term.code = TextCode([text = value.toString().text().toStdString()](const Frame&, std::string&) {
            return std::optional<std::string_view>(text);
        });
    } else if (term.kind() == Number) {
        term.code = [number = value.toDecimal()](const Frame&) { return number; };
    } else if (term.kind() == Moment) {
        term.code = [moment = value.toDateTime()](const Frame&) { return moment; };
    }
    term.constant = true;
    return term;
}

// Numbers, moments and texts swap the code over Any for the typed access of the context, which
// saves a conversion per row; a truth stays with item(). A row of 0 or below means no row and
// gives null.
Term Term::column(const ExpressionScope::Name& name) {
    const int column = name.column;
    Term term = of(name.type, [column](const Frame& frame) {
        return frame.row > 0 ? frame.context.item(frame.row, column) : Any();
    });
    term.noCase = name.noCase;
    if (term.kind() == Number) {
        term.code = NumberCode([column](const Frame& frame) {
            return frame.row > 0 ? frame.context.itemNumber(frame.row, column) : Decimal(Null);
        });
    } else if (term.kind() == Moment) {
        term.code = MomentCode([column](const Frame& frame) {
            return frame.row > 0 ? frame.context.itemMoment(frame.row, column) : DateTime(Null);
        });
    } else if (term.kind() == Text) {
        term.code = TextCode([column](const Frame& frame, std::string& room) {
            return frame.row > 0 ? frame.context.itemText(frame.row, column, room) : std::nullopt;
        });
    }
    return term;
}

Term Terms::any(std::vector<Term> conditions) { return chain(std::move(conditions), true); }
Term Terms::all(std::vector<Term> conditions) { return chain(std::move(conditions), false); }

Term Terms::negation(const Term& condition) {
    requireTruth(condition);
    return {Any::BooleanType, [code = condition.truth()](const Frame& frame) { return !code(frame); }};
}

// Dates, times and datetimes are all of the kind Moment, so times are told apart by type: a date
// can be compared with a datetime, but not with a time.
Term Terms::comparison(const Term& left, const QString& sign, const Term& right) {
    if (left.kind() != right.kind() || isTime(left) != isTime(right))
        refuse("values of different types can't be compared");
    // One side without case is enough, but this covers only = and <>. Both sides are read as texts
    // here, so noCase may be set on texts only.
    if ((left.noCase || right.noCase) && (sign == u"=" || sign == u"<>")) {
        return {Any::BooleanType, [a = left.text(), b = right.text(), equal = sign == u"="](const Frame& frame) {
                    std::string roomA, roomB;
                    const auto textA = a(frame, roomA), textB = b(frame, roomB);
                    return textA && textB ? Boolean(equalWithoutCase(*textA, *textB) == equal) : Boolean::null();
                }};
    }
    if (sign == u"=")
        return compared(left, right, std::equal_to<>());
    if (sign == u"<>")
        return compared(left, right, std::not_equal_to<>());
    if (sign == u"<")
        return compared(left, right, std::less<>());
    if (sign == u"<=")
        return compared(left, right, std::less_equal<>());
    // What is left counts as >=, so the caller must keep out signs other than these six.
    return sign == u">" ? compared(left, right, std::greater<>()) : compared(left, right, std::greater_equal<>());
}

Term Terms::like(const Term& text, const Term& pattern) {
    if (text.kind() != Term::Text || pattern.kind() != Term::Text)
        refuse("like compares texts only");
    const bool noCase = text.noCase;
    // A constant pattern is prepared once for all rows; one that depends on the row needs a new
    // LikePattern at each call.
    if (pattern.constant) {
        const std::string fixed = pattern.constantValue().toString().text().toStdString();
        return {Any::BooleanType, [code = text.text(), matcher = LikePattern(fixed, noCase)](const Frame& frame) {
                    std::string room;
                    const auto value = code(frame, room);
                    return value ? Boolean(matcher.matches(*value)) : Boolean::null();
                }};
    }
    return {Any::BooleanType, [code = text.text(), pattern = pattern.text(), noCase](const Frame& frame) {
                std::string room, patternRoom;
                const auto value = code(frame, room), wanted = pattern(frame, patternRoom);
                return value && wanted ? Boolean(LikePattern(*wanted, noCase).matches(*value)) : Boolean::null();
            }};
}

Term Terms::arithmetic(const Term& left, QChar sign, const Term& right) {
    if (left.kind() != Term::Number || right.kind() != Term::Number)
        refuse("only numbers can be calculated with");
    // Long with long stays long except in a division: 7 / 2 is to give 3.5, and value() would make
    // a LongType whole.
    const bool whole = left.type == Any::LongType && right.type == Any::LongType && sign != u'/';
    auto calculated = [&](auto operation) {
        return Term{whole ? Any::LongType : Any::DecimalType,
                    [a = left.number(), b = right.number(), operation](const Frame& frame) -> Decimal {
                        return operation(a(frame), b(frame));
                    }};
    };
    switch (sign.toLatin1()) {
    case '+':
        return calculated(std::plus<>());
    case '-':
        return calculated(std::minus<>());
    case '*':
        return calculated(std::multiplies<>());
    default:
        // A divisor of 0 gives null. Signs other than +, - and * end up here too.
        return calculated([](const Decimal& a, const Decimal& b) { return b == 0 ? Decimal(Null) : a / b; });
    }
}

Term Terms::joined(const Term& left, const Term& right) {
    return {Any::StringType, [a = asText(left), b = asText(right)](const Frame& frame, std::string& room) {
                // Both parts may write into their room, so each gets its own: in a shared one the
                // second would overwrite what the first view points to.
                std::string roomA, roomB;
                const auto textA = a(frame, roomA), textB = b(frame, roomB);
                if (!textA || !textB)
                    return std::optional<std::string_view>();
                room.assign(*textA).append(*textB);
                return std::optional<std::string_view>(room);
            }};
}

// Results of one kind but different types take the wider type: long and decimal give decimal, date
// and datetime give datetime. The flags constant and noCase don't pass on from the branches.
Term Terms::choice(const Term& condition, const Term& yes, const Term& no) {
    requireTruth(condition);
    if (yes.kind() != no.kind() || isTime(yes) != isTime(no))
        refuse("both results of if must be of one type");
    Term result;
    result.type = yes.type == no.type ? yes.type : yes.kind() == Term::Number ? Any::DecimalType : Any::DateTimeType;
    std::visit(
        [&](const auto& first) {
            using Code = std::decay_t<decltype(first)>;
            // std::get can't fail, as the kinds were found equal. The room is a parameter pack
            // because TextCode alone takes that second argument.
            result.code =
                Code([test = condition.truth(), first, second = std::get<Code>(no.code)](
                         const Frame& frame, auto&... room) { return (test(frame) ? first : second)(frame, room...); });
        },
        yes.code);
    return result;
}

// Only the row moves; type and flags stay. With 10 rows, row 10 shifted by 1 asks for 11 and gets
// 0, and row 1 shifted by -1 gets 0 as well, for which columns answer null.
Term Terms::shifted(const Term& term, long rows) {
    Term result = term;
    std::visit(
        [&](const auto& code) {
            using Code = std::decay_t<decltype(code)>;
            result.code = Code([code, rows](const Frame& frame, auto&... room) {
                const long row = frame.row + rows;
                return code({frame.context, row <= frame.context.rowCount() ? row : 0}, room...);
            });
        },
        term.code);
    return result;
}

// Nulls are left out and the sum starts as null, not 0: 5, null and 7 give 12, but rows without a
// number give null.
Term Terms::sum(const Term& term, Range range, int group, bool repeatable) {
    if (term.kind() != Term::Number)
        refuse("only numbers can be added up");
    return {term.type, aggregate(range, group, repeatable, [code = term.number()](const auto& context, auto rows) {
                Decimal sum = Null;
                for (long row = rows.first; row <= rows.second; ++row) {
                    const Decimal number = code({context, row});
                    if (!number.isNull())
                        sum = sum.isNull() ? number : sum + number;
                }
                return sum;
            })};
}

Term Terms::count(const Term& term, Range range, int group, bool repeatable) {
    return {Any::LongType,
            aggregate(range, group, repeatable, [isNull = nullTest(term)](const auto& context, auto rows) {
                long count = 0;
                for (long row = rows.first; row <= rows.second; ++row)
                    count += !isNull({context, row});
                return Decimal(count);
            })};
}

// Values of all kinds are compared as texts, and those that TextOrder finds equal count once.
// Nulls aren't counted.
Term Terms::countDistinct(const Term& term, Range range, int group, bool repeatable) {
    return {Any::LongType, aggregate(range, group, repeatable, [code = asText(term)](const auto& context, auto rows) {
                const auto isBefore = [](const std::string& a, const std::string& b) {
                    return TextOrder::compare(a, b) < 0;
                };
                std::set<std::string, decltype(isBefore)> found;
                std::string room;
                // The room is used again for the next row, so the set stores copies. A wrong hint
                // costs time but doesn't change the result.
                for (long row = rows.first; row <= rows.second; ++row)
                    if (const auto text = code({context, row}, room))
                        found.emplace_hint(found.end(), *text); // rows are often in this order
                return Decimal(qint64(found.size()));
            })};
}

Term Terms::isNull(const Term& term) {
    return {Any::BooleanType, [isNull = nullTest(term)](const Frame& frame) { return Boolean(isNull(frame)); }};
}
