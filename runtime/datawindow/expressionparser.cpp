/*
 * Compiles the text of an expression into a Term that can be run for each row. The constructor
 * splits the text into tokens; parse then descends through alternatives, conditions, condition,
 * sum, product and factor, from the loosest binding to the tightest, and each moves the shared
 * position next past what it has read. On the way the parser collects the columns used and whether
 * other rows are read. Two counters, reads and surprises, tell which parts can be calculated at
 * once and which totals can be kept.
 */
#include "runtime/datawindow/expressionparser.h"

#include "runtime/datawindow/quotedtext.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"

#include <QRegularExpression>

namespace {
// Limits both the nesting and the operators in one chain, since each operator wraps the term
// before it: a sum takes 200 signs and refuses the 201st.
constexpr int deepest = 200;

bool beginsName(QChar character) { return character.isLetter() || character == u'_'; }
// A percent sign inside a name belongs to it, so a%b is one name.
bool continuesName(QChar character) { return character.isLetterOrNumber() || character == u'_' || character == u'%'; }
} // namespace

// A function of values alone. `takes` has a letter for each argument: t text, n number, m moment, x anything;
// those behind | may be left out.
struct ExpressionParser::Function {
    const char* name;
    const char* takes;
    Any::Type type;
    // call checks the number and kinds of the arguments first, so run may index those that are
    // required; for an optional one it has to test the size.
    Any (*run)(const std::vector<Any>&);
};

const std::vector<ExpressionParser::Function>& ExpressionParser::functions() {
    using Values = const std::vector<Any>&;
    // Names stand in lower case, as call compares them with a lowered one. The last entry weighs
    // its arguments by 1, 256 and 65536: rgb(1, 2, 3) is 1 + 512 + 196608 = 197121.
    static const std::vector<Function> all = {
        {"upper", "t", Any::StringType, [](Values a) -> Any { return Upper(a[0].toString()); }},
        {"lower", "t", Any::StringType, [](Values a) -> Any { return Lower(a[0].toString()); }},
        {"trim", "t", Any::StringType, [](Values a) -> Any { return Trim(a[0].toString()); }},
        {"len", "t", Any::LongType, [](Values a) -> Any { return Len(a[0].toString()); }},
        {"left", "tn", Any::StringType, [](Values a) -> Any { return Left(a[0].toString(), a[1].toLong()); }},
        {"right", "tn", Any::StringType, [](Values a) -> Any { return Right(a[0].toString(), a[1].toLong()); }},
        {"mid", "tn|n", Any::StringType,
         [](Values a) -> Any {
             return a.size() < 3 ? Mid(a[0].toString(), a[1].toLong())
                                 : Mid(a[0].toString(), a[1].toLong(), a[2].toLong());
         }},
        {"pos", "tt|n", Any::LongType,
         [](Values a) -> Any { return Pos(a[0].toString(), a[1].toString(), a.size() < 3 ? Long(1) : a[2].toLong()); }},
        {"string", "x|t", Any::StringType,
         [](Values a) -> Any { return a.size() < 2 ? a[0].toString() : String(a[0], a[1].toString().text()); }},
        {"number", "x", Any::DecimalType, [](Values a) -> Any { return a[0].toDecimal(); }},
        {"date", "x", Any::DateType, [](Values a) -> Any { return a[0].toDate(); }},
        {"relativedate", "mn", Any::DateType,
         [](Values a) -> Any { return RelativeDate(a[0].toDate(), a[1].toLong()); }},
        {"time", "x", Any::TimeType, [](Values a) -> Any { return a[0].toTime(); }},
        {"datetime", "x|m", Any::DateTimeType,
         [](Values a) -> Any { return a.size() < 2 ? a[0].toDateTime() : DateTime(a[0].toDate(), a[1].toTime()); }},
        {"round", "nn", Any::DecimalType,
         [](Values a) -> Any {
             return a[1].isNull() ? Any() : Round(a[0].toDecimal(), static_cast<int>(a[1].toLong().toInt()));
         }},
        {"mod", "nn", Any::DecimalType,
         [](Values a) -> Any {
             const Decimal number = a[0].toDecimal(), divisor = a[1].toDecimal();
             // A zero divisor gives null before anything is divided.
             if (number.isNull() || divisor.isNull() || divisor == 0)
                 return Null;
             return number - divisor * Decimal((number / divisor).toInt());
         }},
        {"rgb", "nnn", Any::LongType,
         [](Values a) -> Any { return a[0].toLong() + Long(256) * a[1].toLong() + Long(65536) * a[2].toLong(); }},
    };
    return all;
}

ExpressionParser::ExpressionParser(const QString& text, const ExpressionScope& scope) : scope(scope) { split(text); }

Term ExpressionParser::parse() try {
    Term term = alternatives();
    if (tokens[next].kind != Token::End)
        refuse(QStringLiteral("something is left over"));
    return term;
} catch (const Fault& fault) {
    // A Fault with a code, as refuse throws, already names its place. One without a code gets the
    // place of the current token added.
    if (fault.code)
        throw;
    refuse(fault.text());
}

void ExpressionParser::refuse(const QString& why) const {
    const Token& token = tokens[next];
    const QString place = token.kind == Token::End
                              ? QStringLiteral("at the end")
                              : QStringLiteral("at \"%1\", character %2").arg(token.text).arg(token.place + 1);
    throw Fault(why + u' ' + place, 1);
}

void ExpressionParser::split(const QString& text) {
    for (qsizetype at = 0; at < text.size();) {
        const QChar character = text[at];
        if (character.isSpace()) {
            ++at;
        } else if (beginsName(character)) {
            const qsizetype start = at;
            while (at < text.size() && continuesName(text[at]))
                ++at;
            tokens.push_back({Token::Name, text.mid(start, at - start), {}, start});
        } else if (character == u'\'' || character == u'"') {
            at = splitText(text, at);
        } else if (character.isDigit() || (character == u'.' && at + 1 < text.size() && text[at + 1].isDigit())) {
            at = splitNumber(text, at);
        } else {
            // Two characters are tried first, or <= would become < and =. Any other character
            // becomes a sign of its own, and the parser refuses it where it fits nothing.
            const QString pair = text.mid(at, 2);
            const bool isPair = pair == u"<>" || pair == u"<=" || pair == u">=";
            tokens.push_back({Token::Sign, isPair ? pair : QString(character), {}, at});
            at += isPair ? 2 : 1;
        }
    }
    // The closing token lets the parser look at tokens[next] without testing for the end; isNext
    // matches only names and signs, so take never steps beyond it.
    tokens.push_back({Token::End, {}, {}, text.size()});
}

qsizetype ExpressionParser::splitText(const QString& text, qsizetype at) {
    const qsizetype start = at;
    const auto value = readQuotedText(text, at);
    if (!value)
        throw Fault(QStringLiteral("the text that begins at character %1 doesn't end").arg(start + 1), 1);
    tokens.push_back({Token::Value, text.mid(start, at - start), *value, start});
    return at;
}

// A number, or a date or a time, which are written without quotes.
qsizetype ExpressionParser::splitNumber(const QString& text, qsizetype at) {
    // Tried in the order date, time, number, since a date begins like a number. So 2024-1-5 is a
    // date; with spaces around the signs it is a subtraction. 2024-1-123 is no date, as no digit
    // may follow the day, and only 2024 is read here.
    static const QRegularExpression date(
        QStringLiteral(R"(\d{4}-\d{1,2}-\d{1,2}(?!\d)(\s+\d{1,2}:\d{1,2}(:\d{1,2}(\.\d+)?)?)?)")),
        time(QStringLiteral(R"(\d{1,2}:\d{1,2}(:\d{1,2}(\.\d+)?)?)")), number(QStringLiteral(R"(\d*\.?\d*)"));
    const auto match = [&](const QRegularExpression& pattern) {
        return pattern.match(text, at, QRegularExpression::NormalMatch,
                             QRegularExpression::AnchorAtOffsetMatchOption |
                                 QRegularExpression::DontCheckSubjectStringMatchOption);
    };
    Any value;
    QString written;
    if (const auto found = match(date); found.hasMatch()) {
        written = found.captured();
        // What has the shape of a date but can't be parsed leaves value null and is refused below.
        if (const auto moment = Format::parseDateTime(written))
            value = found.captured(1).isEmpty() ? Any(Date(*moment)) : Any(*moment);
    } else if (const auto found = match(time); found.hasMatch()) {
        written = found.captured();
        if (const auto moment = Format::parseTime(written))
            value = Time(*moment);
    } else {
        written = match(number).captured();
        // Without a point the number is whole, the only kind that a row shift in brackets accepts.
        value = written.contains(u'.') ? Any(Decimal(written)) : Any(Decimal(written).toInt());
    }
    if (value.isNull())
        throw Fault(QStringLiteral("there is no %1, character %2").arg(written).arg(at + 1), 1);
    tokens.push_back({Token::Value, written, value, at});
    return at + written.size();
}

bool ExpressionParser::isNext(const char* word) const {
    const Token& token = tokens[next];
    // Quoted text is a Value token, so 'and' in quotes isn't taken for the word.
    return (token.kind == Token::Sign || token.kind == Token::Name) &&
           !token.text.compare(QLatin1String(word), Qt::CaseInsensitive);
}

bool ExpressionParser::take(const char* word) {
    const bool found = isNext(word);
    next += found;
    return found;
}

void ExpressionParser::expect(const char* word) {
    if (!take(word))
        refuse(QStringLiteral("%1 is missing").arg(QLatin1String(word)));
}

// or binds loosest: a or b and c becomes a or (b and c), as conditions() reads each part.
Term ExpressionParser::alternatives() {
    std::vector<Term> terms{conditions()};
    while (take("or"))
        terms.push_back(conditions());
    return Terms::any(std::move(terms));
}

Term ExpressionParser::conditions() {
    std::vector<Term> terms{condition()};
    while (take("and"))
        terms.push_back(condition());
    return Terms::all(std::move(terms));
}

Term ExpressionParser::condition() {
    // not covers the whole comparison that follows: not a = b means not (a = b).
    if (take("not"))
        return Terms::negation(condition());
    const Term left = sum();
    // Each sign is a whole token, so the order of this list doesn't matter. In a = b = c the
    // second sign is left over and refused.
    for (const char* sign : {"=", "<>", "<", ">", "<=", ">="}) {
        if (take(sign))
            return Terms::comparison(left, QString::fromLatin1(sign), sum());
    }
    // This not stands after the left side, as in a not in (1, 2), and turns the finished result
    // around below.
    const bool negated = take("not");
    Term result;
    if (take("like")) {
        result = Terms::like(left, sum());
    } else if (take("between")) {
        // sum() stops before the word and, which leaves it to part the limits. x between 1 and 5
        // becomes x >= 1 and x <= 5, both ends included.
        const Term from = sum();
        expect("and");
        result = Terms::all({Terms::comparison(left, QStringLiteral(">="), from),
                             Terms::comparison(left, QStringLiteral("<="), sum())});
    } else if (take("in")) {
        std::vector<Term> terms;
        expect("(");
        // a in (1, 2) becomes a = 1 or a = 2. The list needs at least one value.
        do
            terms.push_back(Terms::comparison(left, QStringLiteral("="), sum()));
        while (take(","));
        expect(")");
        result = Terms::any(std::move(terms));
    } else {
        if (negated)
            refuse(QStringLiteral("like, between or in is missing"));
        return left;
    }
    return negated ? Terms::negation(result) : result;
}

Term ExpressionParser::sum() {
    Term left = product();
    for (int length = 0; isNext("+") || isNext("-"); ++length) {
        if (length == deepest)
            refuse(QStringLiteral("the expression is too long"));
        const QChar sign = tokens[next++].text[0];
        const Term right = product();
        // One text among the two is enough to make + join instead of add.
        const bool joins = sign == u'+' && (left.kind() == Term::Text || right.kind() == Term::Text);
        left = joins ? Terms::joined(left, right) : Terms::arithmetic(left, sign, right);
    }
    return left;
}

Term ExpressionParser::product() {
    Term left = factor();
    for (int length = 0; isNext("*") || isNext("/"); ++length) {
        if (length == deepest)
            refuse(QStringLiteral("the expression is too long"));
        const QChar sign = tokens[next++].text[0];
        left = Terms::arithmetic(left, sign, factor());
    }
    return left;
}

Term ExpressionParser::factor() {
    // Brackets, minus signs and function arguments come through here again, so this bounds their
    // recursion.
    if (++depth > deepest)
        refuse(QStringLiteral("the expression is nested too deeply"));
    Term term;
    const Token& token = tokens[next];
    if (token.kind == Token::Value) {
        ++next;
        term = Term::constantOf(token.value, token.value.type());
    } else if (take("-")) {
        const int before = reads;
        // A minus is 0 minus the next factor, so it binds tighter than * and /: -2 * 3 is (0 - 2)
        // * 3.
        term = Terms::arithmetic(Term::constantOf(0, Any::LongType), u'-', factor());
        // Nothing was read from a row or the context, so the value can't change and is calculated
        // now, once.
        if (reads == before)
            term = Term::constantOf(term.constantValue(), term.type);
    } else if (take("(")) {
        term = alternatives();
        expect(")");
    } else if (token.kind == Token::Name) {
        ++next;
        if (take("(")) {
            const int before = reads;
            term = call(token.text.toLower());
            // The same for calls: upper('a') becomes the constant A, while a call with a column or
            // today() in it is run each time.
            if (reads == before)
                term = Term::constantOf(term.constantValue(), term.type);
        } else {
            term = name(token.text);
        }
    } else {
        refuse(QStringLiteral("a value is missing"));
    }
    --depth;
    return term;
}

Term ExpressionParser::name(const QString& name) {
    const ExpressionScope::Name* found = scope.find(name);
    if (!found) {
        // Goes back to the name, which factor has already passed, so that the message points at
        // it.
        --next;
        refuse(QStringLiteral("unknown name"));
    }
    ++reads;
    Term term;
    if (found->column) {
        term = Term::column(*found);
        if (std::find(columns.begin(), columns.end(), found->column) == columns.end())
            columns.push_back(found->column);
    } else {
        // The name is copied, because the term outlives the parser. Without a row a computed field
        // is null, while an argument still has its value.
        term = Term::of(found->type, [name, isArgument = found->isArgument](const Frame& frame) {
            return frame.row > 0 || isArgument ? frame.context.computed(frame.row, name) : Any();
        });
    }
    if (take("[")) {
        // x[-1] reads the row before, x[1] the one after. The minus is a token of its own, so the
        // number carries no sign.
        const bool back = take("-");
        const long rows = tokens[next].value.toLong().toInt();
        if (tokens[next].value.type() != Any::LongType)
            refuse(QStringLiteral("a number of rows is missing"));
        ++next;
        expect("]");
        readsOtherRows = true;
        term = Terms::shifted(term, back ? -rows : rows);
    }
    return term;
}

Term ExpressionParser::call(const QString& name) {
    // These two have a syntax of their own inside the brackets, which the list of arguments below
    // can't read.
    if (name == u"sum" || name == u"count")
        return aggregate(name == u"count");

    // Index of the first token behind the bracket. The function's name stands two before it, where
    // mistaken() puts the position for the message.
    const size_t place = next;
    std::vector<Term> arguments;
    if (!take(")")) {
        do
            arguments.push_back(alternatives());
        while (take(","));
        expect(")");
    }
    const auto mistaken = [&](const QString& why) {
        next = place - 2;
        refuse(why);
    };
    const auto takes = [&](size_t least, size_t most) {
        if (arguments.size() < least || arguments.size() > most)
            mistaken(QStringLiteral("wrong number of arguments"));
    };

    if (name == u"if") {
        takes(3, 3);
        return Terms::choice(arguments[0], arguments[1], arguments[2]);
    }
    if (name == u"isnull") {
        takes(1, 1);
        return Terms::isNull(arguments[0]);
    }

    for (const Function& function : functions()) {
        if (name != QLatin1String(function.name))
            continue;
        // For mid, tn|n gives the kinds tnn with the bar at 2, so two to three arguments are
        // taken.
        const QString kinds = QString::fromLatin1(function.takes).remove(u'|');
        const qsizetype optional = QString::fromLatin1(function.takes).indexOf(u'|');
        takes(optional < 0 ? kinds.size() : optional, kinds.size());
        for (size_t i = 0; i < arguments.size(); ++i) {
            const QChar kind = kinds[i];
            const Term::Kind given = arguments[i].kind();
            // Types are checked here and not converted: left('abc', '2') is refused. x lets
            // anything pass.
            if ((kind == u't' && given != Term::Text) || (kind == u'n' && given != Term::Number) ||
                (kind == u'm' && given != Term::Moment))
                mistaken(QStringLiteral("argument %1 is of the wrong type").arg(i + 1));
        }
        return Term::of(function.type, [run = function.run, arguments](const Frame& frame) {
            std::vector<Any> values;
            values.reserve(arguments.size());
            for (const Term& argument : arguments)
                values.push_back(argument.value(frame));
            return run(values);
        });
    }

    // What depends on the row or on the moment
    struct Question {
        const char* name;
        Any::Type type;
        Any (*run)(const Frame&);
    };
    static const Question questions[] = {
        {"getrow", Any::LongType, [](const Frame& frame) -> Any { return frame.row; }},
        {"currentrow", Any::LongType, [](const Frame& frame) -> Any { return frame.context.currentRow(); }},
        {"isrowmodified", Any::BooleanType,
         [](const Frame& frame) -> Any { return frame.row > 0 && frame.context.isRowModified(frame.row); }},
        {"page", Any::LongType, [](const Frame& frame) -> Any { return frame.context.page(); }},
        {"pagecount", Any::LongType, [](const Frame& frame) -> Any { return frame.context.pageCount(); }},
        {"today", Any::DateType, [](const Frame&) -> Any { return Today(); }},
        {"now", Any::TimeType, [](const Frame&) -> Any { return Now(); }},
    };
    for (const Question& question : questions) {
        if (name != QLatin1String(question.name))
            continue;
        takes(0, 0);
        ++reads;
        // Only getrow depends on nothing but the row. The others can change while the rows stay as
        // they are, so a total over them must not be kept.
        surprises += name != u"getrow";
        readsOtherRows |= name == u"currentrow" || name == u"isrowmodified";
        return Term::of(question.type, question.run);
    }

    const GlobalFunctions::Function* global = GlobalFunctions::find(name);
    if (!global || !scope.allowsGlobalFunctions())
        mistaken(QStringLiteral("unknown function"));
    // What such a function returns may differ from call to call, so it is neither folded into a
    // constant nor kept in a total.
    ++reads;
    ++surprises;
    return Term::of(Any::StringType, [global, arguments](const Frame& frame) {
        std::vector<Any> values;
        for (const Term& argument : arguments)
            values.push_back(argument.value(frame));
        return (*global)(values);
    });
}

Term ExpressionParser::aggregate(bool counts) {
    // Compared at the end: if the count is unchanged, the term depends on the rows alone, and
    // Terms is told that the total may be kept.
    const int before = surprises;
    const Term term = alternatives();
    Terms::Range range = Terms::Range::All;
    int group = 0;
    // for all says the same as no for.
    if (take("for") && !take("all")) {
        if (take("page")) {
            range = Terms::Range::Page;
        } else {
            expect("group");
            range = Terms::Range::Group;
            group = static_cast<int>(tokens[next].value.toLong().toInt());
            if (group < 1)
                refuse(QStringLiteral("the number of the group is missing"));
            ++next;
        }
    }
    // Stands after the range, as in count(x for all distinct). sum doesn't take the word, so
    // expect then refuses it.
    const bool isDistinct = counts && take("distinct");
    expect(")");
    // Even with a constant inside, the result depends on the rows, as in count(1), and must not be
    // folded.
    ++reads;
    readsOtherRows = true;
    return (isDistinct ? Terms::countDistinct
            : counts   ? Terms::count
                       : Terms::sum)(term, range, group, surprises == before);
}
