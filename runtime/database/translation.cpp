/*
 * Rewrites an SQL statement for the embedded database or the server and finds the types of its
 * parameters and result columns. The reading descends from statements through conditions, sums and
 * products to single factors; each level returns a Value with its span of tokens, its type and the
 * open tokens whose type may still be settled. Types start at the schema's columns and spread
 * wherever values are compared, stored or combined. Changes are made on the tokens, and the text
 * is put together at the end. Translation::Parameter::converted then fits a bound value to the
 * type found.
 */
#include "runtime/database/translation.h"

#include "runtime/database/connection.h"
#include "runtime/database/typedsql.h"
#include "runtime/values/functions.h"

#include <QHash>

namespace {
using Type = TypedSql::Type;

// A column of a table or one that a select delivers. The name may be empty, as for a computed
// value without an alias.
struct Column {
    QString name;
    TypedSql::Value value;
    bool listed = true; // by itself, not by `*`
};

// What `from` names: a table or a select in brackets. An alias takes the place of the table's
// name.
struct Source {
    QString name;
    bool stored = false; // a table of the schema
    std::vector<Column> columns;
};

// outer leads to the select around this one. Scopes live on the stack of the running calls, so
// none may be kept beyond its call.
struct Scope {
    std::vector<Source> sources;
    const Scope* outer = nullptr;
};

// Reads the statement from its whole down to single values, giving each its type on the way.
class Translator : TypedSql {
public:
    Translator(const QString& sql, const Schema& schema, Translation::Target target)
        : TypedSql(sql, target == Translation::Embedded), schema(schema) {}

    Translation run() {
        // Only a select fills result.columns. delivered may still change tokens, so it has to run
        // before written.
        if (at("select")) {
            auto columns = select(nullptr);
            for (Column& column : columns)
                result.columns.push_back(delivered(column));
        } else if (at("insert")) {
            insert();
        } else if (at("update")) {
            update();
        } else if (at("delete")) {
            remove();
        } else {
            // Any other statement, such as `create table`, goes through as it stands and counts as
            // writing.
            result.sql = sql;
            result.parameters = parameters;
            result.writes = true;
            return result;
        }
        // One closing semicolon is allowed; a second statement behind it is refused.
        take(";");
        if (here().kind != Token::End)
            fail();
        result.sql = written();
        result.parameters = parameters;
        return result;
    }

private:
    // Gives the type in which a column is read and settles what the statement itself left open. In
    // the embedded text a bare `getdate()`, three tokens long, becomes `getdate(1)`, the form with
    // milliseconds.
    Type delivered(Column& column) {
        Value& value = column.value;
        // A column from `*` has no tokens in this list, so first and last mark nothing here and
        // only its type is passed on.
        if (!column.listed)
            return value.type;
        // Constants that met no typed value are settled here: 1 comes as an integer, 2.5 as an
        // amount.
        if (!value.type && !value.open.empty()) {
            bool whole = true;
            for (int index : value.open)
                whole = whole && isWhole(tokens[index]);
            if (whole)
                return Schema::Integer;
            if (tokens[value.open.front()].kind == Token::Number)
                become(value, Schema::Amount);
        }
        // Only what is read has fractions of a second; what is stored or compared hasn't.
        if (tokens[value.first].is("getdate") && value.last == value.first + 2 && embedded)
            tokens[value.first + 1].after = "1";
        return value.type;
    }
    // ---- statements

    std::vector<Column> select(const Scope* outer) {
        // 0 only if the select is the whole statement; within an insert, a union or brackets it is
        // greater.
        const int start = position;
        // aggregated speaks of one select at a time. It is put aside here and brought back at the
        // end, so a sum in an inner select doesn't count for the outer one.
        const bool aggregatedOutside = std::exchange(aggregated, false);
        need("select");
        bool grouped = take("distinct");
        QString limit;
        // In the embedded text `top 5` is blanked out and comes back as ` limit 5` behind the
        // select's last token.
        if (take("top")) {
            if (here().kind != Token::Number)
                fail();
            limit = " limit " + here().output;
            write(position - 1, "");
            write(position++, "");
        }

        // The tables give the columns their types, so they are read first.
        const int columnsStart = position;
        Scope scope;
        scope.outer = outer;
        // position jumps ahead to the tables, back to the columns and then on behind the tables.
        position = findFrom();
        const int columnsEnd = position;
        if (take("from"))
            from(scope);
        const int behindTables = position;
        position = columnsStart;
        std::vector<Column> columns = selectColumns(scope);
        // The columns have to end exactly where findFrom stopped; anything left between is an
        // error.
        if (position != columnsEnd)
            fail();
        position = behindTables;

        if (take("where"))
            condition(scope);
        if (take("group")) {
            grouped = true;
            need("by");
            do
                value(scope);
            while (take(","));
        }
        if (take("having"))
            condition(scope);
        if (take("union")) {
            // A rowid of one table can't order the rows of a union.
            grouped = true;
            take("all");
            // A limit would stand behind the last select and cut the whole union instead of one
            // select.
            if (!limit.isEmpty() || at("(") || tokens[position + 1].is("top"))
                fail("top doesn't go with union");
            // Reads the rest of the chain, including further unions and a final `order by`.
            auto others = select(outer);
            if (others.size() != columns.size())
                fail("the selects of a union differ in their number of columns");
            // Columns pair up by place and share one type, so both selects deliver the same kind
            // of value. Those from `*` have no tokens that could be adapted.
            for (size_t i = 0; i < columns.size(); ++i)
                if (columns[i].listed && others[i].listed) {
                    const Value both = together({&columns[i].value, &others[i].value});
                    columns[i].value.type = both.type;
                    columns[i].value.places = both.places;
                }
        }
        if (take("order")) {
            need("by");
            do {
                value(scope);
                if (!take("desc"))
                    take("asc");
            } while (take(","));
        } else if (start == 0 && embedded && !grouped && !aggregated && isStored(scope)) {
            // Without an order the rows come as they were entered, whatever index is used.
            tokens[position - 1].after += " order by " + scope.sources.front().name + ".rowid";
        }
        // Goes to the same token as the order by rowid and has to be appended after it, since
        // limit comes last: ` order by orders.rowid limit 5`.
        if (embedded)
            tokens[position - 1].after += limit;
        aggregated = aggregatedOutside;
        return columns;
    }

    // Looks at the first source alone, because the order uses its rowid. A select in brackets
    // doesn't count as stored.
    static bool isStored(const Scope& scope) { return !scope.sources.empty() && scope.sources.front().stored; }

    // Finds this select's `from`, or the end of its columns if it has none. In `select (select
    // max(x) from b) from a` the first `from` lies at depth 1 and is passed over. A closing
    // bracket at depth 0 belongs to what surrounds this select. A name [from] doesn't match, since
    // Token::is looks at words and symbols only.
    int findFrom() const {
        int depth = 0;
        for (int i = position;; ++i) {
            const Token& token = tokens[i];
            if (token.kind == Token::End)
                return i;
            if (token.is("("))
                ++depth;
            else if (token.is(")") && --depth < 0)
                return i;
            else if (depth == 0 &&
                     (token.is("from") || token.is("where") || token.is("union") || token.is("order") || token.is(";")))
                return i;
        }
    }

    void from(Scope& scope) {
        source(scope);
        while (true) {
            if (take(",")) {
                source(scope);
                continue;
            }
            const int start = position;
            if (take("left") || take("right"))
                take("outer");
            else if (!take("inner"))
                take("cross");
            if (!take("join")) {
                // Words such as `left` or `inner` demand a `join`; if none was read, the list of
                // tables is over.
                if (position != start)
                    fail();
                return;
            }
            // The source enters the scope before `on` is read, so the condition can use its
            // columns.
            source(scope);
            if (take("on"))
                condition(scope);
        }
    }

    void source(Scope& scope) {
        Source source;
        if (take("(")) {
            // Gets the outer scope and not this one: a select in `from` doesn't see the tables
            // beside it.
            source.columns = select(scope.outer);
            // The inner types are final here. Clearing open keeps the outer statement from
            // changing tokens inside the brackets.
            for (Column& column : source.columns) {
                column.value.type = delivered(column);
                column.value.open.clear();
            }
            need(")");
        } else {
            source = table(name());
        }
        // After `from orders o` the source answers to o only, so orders.total finds no type.
        if (take("as") || here().isName())
            source.name = name();
        scope.sources.push_back(source);
    }

    // A table that the schema lacks gives a source without columns. That is no error here: its
    // values stay untyped and the database judges the name.
    Source table(const QString& name) const {
        Source source;
        source.name = name;
        const Schema::Table* table = schema.table(name);
        source.stored = table;
        if (table)
            for (const Schema::Column& column : table->columns) {
                Column known;
                known.name = column.name;
                known.value.type = column.type;
                known.value.places = column.type == Schema::Amount ? column.size : 0;
                source.columns.push_back(known);
            }
        return source;
    }

    std::vector<Column> selectColumns(const Scope& scope) {
        std::vector<Column> columns;
        do {
            const bool qualified = tokens[position + 1].is(".") && tokens[position + 2].is("*");
            if (at("*") || qualified) {
                const QString owner = qualified ? here().text : QString();
                position += qualified ? 3 : 1;
                // Expands the star by sources and then by columns, the order in which the database
                // delivers them.
                for (const Source& source : scope.sources)
                    if (!qualified || source.name.compare(owner, Qt::CaseInsensitive) == 0)
                        for (Column column : source.columns) {
                            column.listed = false;
                            columns.push_back(column);
                        }
                // Goes on to the loop's condition, so a comma behind the star is still taken.
                continue;
            }
            Column column;
            column.value = value(scope);
            // Both `total` and `o.total` name the column total; an alias read below replaces that.
            if (column.value.first == column.value.last || tokens[column.value.last - 1].is("."))
                column.name = tokens[column.value.last].text;
            if (take("as") || here().isName() || here().kind == Token::Text) {
                column.name = here().text;
                ++position;
            }
            columns.push_back(column);
        } while (take(","));
        return columns;
    }

    void insert() {
        result.writes = true;
        need("insert");
        need("into");
        const Source target = table(name());
        std::vector<Column> columns;
        if (take("(")) {
            // An unknown name gives an empty column, which still holds its place so that the later
            // ones meet their own values.
            do
                columns.push_back(columnOf(target, name()));
            while (take(","));
            need(")");
        } else {
            columns = target.columns;
        }
        if (take("default")) {
            need("values");
        } else if (at("select")) {
            auto values = select(nullptr);
            // Values and columns pair up by place; what exceeds the shorter side gets no type from
            // here.
            for (size_t i = 0; i < std::min(values.size(), columns.size()); ++i)
                if (values[i].listed)
                    store(values[i].value, columns[i].value);
        } else {
            need("values");
            do {
                need("(");
                size_t i = 0;
                do {
                    // The empty scope has no columns, so a name used among the values stays
                    // untyped.
                    const Value given = value({});
                    if (i < columns.size())
                        store(given, columns[i].value);
                    ++i;
                } while (take(","));
                need(")");
            } while (take(","));
        }
    }

    void update() {
        result.writes = true;
        need("update");
        Scope scope;
        // The same table serves the assigned values and `where`, so `set total = total + ?` knows
        // the type of total.
        scope.sources.push_back(table(name()));
        need("set");
        do {
            const Column column = columnOf(scope.sources.front(), name());
            need("=");
            store(value(scope), column.value);
        } while (take(","));
        if (take("where"))
            condition(scope);
    }

    void remove() {
        result.writes = true;
        need("delete");
        need("from");
        Scope scope;
        scope.sources.push_back(table(name()));
        if (take("where"))
            condition(scope);
    }

    // Compares names without regard to case. If nothing matches, the empty column has no type, and
    // column() tells by the empty name that it has to look further.
    static Column columnOf(const Source& source, const QString& name) {
        for (const Column& column : source.columns)
            if (column.name.compare(name, Qt::CaseInsensitive) == 0)
                return column;
        return {};
    }

    // ---- conditions

    Value condition(const Scope& scope) {
        // `or` binds loosest, then `and`, then `not`, hence three levels. If none occurs, the
        // first Value comes back untouched, which is why factor can read `(a + b)` through here.
        Value first = conjunction(scope);
        while (take("or"))
            join(first, conjunction(scope));
        return first;
    }

    Value conjunction(const Scope& scope) {
        Value first = test(scope);
        while (take("and"))
            join(first, test(scope));
        return first;
    }

    static void join(Value& first, const Value& next) {
        // The span grows to the last test, and what remains is a truth value: no type, and nothing
        // open that a later type could reach.
        first.last = next.last;
        first.type = {};
        first.open.clear();
    }

    // A comparison, or a value alone.
    Value test(const Scope& scope) {
        const int start = position;
        Value truth;
        truth.first = start;
        if (take("not")) {
            // Takes one test only, so `not a = 1 and b = 2` negates just the first comparison.
            test(scope);
        } else if (take("exists")) {
            need("(");
            // With this scope as the outer one, the inner select can use columns of the present
            // statement.
            select(&scope);
            need(")");
        } else {
            Value left = value(scope);
            // No comparison followed, so this is a plain value, and its type and open tokens have
            // to survive.
            if (!compare(left, scope))
                return left;
        }
        truth.last = position - 1;
        return truth;
    }

    // Tells whether a comparison was read. On false nothing was taken and left is the whole test.
    bool compare(Value& left, const Scope& scope) {
        // The tokenizer keeps `<=` in one token, so it can't be mistaken for `<`, which is tried
        // earlier.
        for (const char* comparison : {"=", "<>", "!=", "<", ">", "<=", ">="})
            if (take(comparison)) {
                Value right = value(scope);
                // Settles one type for both sides, so in `price > ?` the parameter is bound as an
                // amount.
                together({&left, &right});
                return true;
            }
        if (take("is")) {
            take("not");
            need("null");
            return true;
        }
        const bool negated = take("not");
        if (take("like")) {
            become(left, Schema::Text);
            Value pattern = value(scope);
            become(pattern, Schema::Text);
            // Only a parameter that is the whole pattern gets the mark, not one within `? + '%'`.
            // At this point the text of its token is its index in parameters.
            if (pattern.first == pattern.last && tokens[pattern.first].kind == Token::Parameter)
                parameters[tokens[pattern.first].text.toInt()].pattern = true;
        } else if (take("between")) {
            Value low = value(scope);
            // value stops before `and`, so the word is taken here and never reaches conjunction.
            need("and");
            Value high = value(scope);
            together({&left, &low, &high});
        } else if (take("in")) {
            need("(");
            std::vector<Value> values;
            if (at("select"))
                values.push_back(onlyColumn(select(&scope)));
            else
                do
                    values.push_back(value(scope));
                while (take(","));
            need(")");
            // The left side and all listed values settle on one type together, not pair by pair.
            std::vector<Value*> all = {&left};
            for (Value& one : values)
                all.push_back(&one);
            together(all);
        } else {
            // `not` was taken, but neither like, between nor in came behind it.
            if (negated)
                fail();
            return false;
        }
        return true;
    }

    Value onlyColumn(const std::vector<Column>& columns) const {
        if (columns.size() != 1)
            fail("a select inside a statement has one column");
        return columns.front().value;
    }

    // ---- values

    Value value(const Scope& scope) {
        Value left = product(scope);
        while (at("+") || at("-")) {
            const int sign = position++;
            Value right = product(scope);
            // Embedded dates are texts, with which `+` can't count days.
            if (isMoment(left.type) || isMoment(right.type))
                fail("count the days before binding the date");
            const bool joins = left.type == Schema::Text || right.type == Schema::Text;
            if (joins) {
                if (!tokens[sign].is("+"))
                    fail("texts can't be subtracted");
                // For a text and a number the server's `+` would try to add, while the embedded
                // `||` would join them.
                if (isNumber(left) || isNumber(right))
                    fail("convert the number to varchar before joining it");
                // One text operand is enough to make the other a text as well, so `name + ?` binds
                // a text.
                write(sign, "||");
                become(left, Schema::Text);
                become(right, Schema::Text);
            }
            left = together({&left, &right});
        }
        return left;
    }

    Value product(const Scope& scope) {
        Value left = factor(scope);
        while (at("*") || at("/") || at("%")) {
            const int sign = position++;
            Value right = factor(scope);
            const bool divides = tokens[sign].is("/");
            if (tokens[sign].is("%") && (left.type == Schema::Amount || right.type == Schema::Amount))
                fail("an amount has no remainder");
            Value both = left;
            both.last = right.last;
            // No amount is known yet, so the result takes whichever type there is. A product of a
            // whole constant and an open operand stays open: if the parameter of `2 * ?` becomes
            // an amount later, 2 * 1500000 = 3000000 still has the right scale. `? * ?` is closed,
            // because two scaled factors would give a million times too much; so is `2 / ?`, where
            // the scale would cancel out.
            if (left.type != Schema::Amount && right.type != Schema::Amount) {
                if (!left.type)
                    both.type = right.type;
                if (!isWhole(right))
                    both.open = isWhole(left) && !divides ? right.open : std::vector<int>();
            } else if (!divides && (isInteger(left) || isInteger(right))) {
                // An amount times an integer is in millionths already: 1.5 * 2 is 1500000 * 2 =
                // 3000000, without a function.
                both.type = Schema::Amount;
                both.places = std::max(left.places, right.places);
                both.open.clear();
            } else {
                // Both sides are put in millionths and `a * b` becomes `amount_product(a, b)`. The
                // plain operators would spoil the scale: 3000000 / 2000000 is 1 and not 1500000.
                become(left, Schema::Amount);
                become(right, Schema::Amount);
                both.type = Schema::Amount;
                // A product or quotient of amounts may use all six places that millionths have.
                both.places = 6;
                both.open.clear();
                write(sign, ",");
                wrap(both, divides ? "amount_quotient(" : "amount_product(", ")");
            }
            // The span now runs from the first factor to the last, so in `a / b / c` the second
            // call encloses the first.
            left = both;
        }
        return left;
    }
    Value factor(const Scope& scope) {
        const int start = position;
        if (take("-") || take("+")) {
            Value value = factor(scope);
            // The span has to include the sign, or text wrapped around the value would land behind
            // it.
            value.first = start;
            return value;
        }
        Value result;
        bool computed = false;
        const Token& token = here();
        if (token.kind == Token::Number || token.kind == Token::Parameter || token.kind == Token::Text) {
            if (token.kind == Token::Text)
                result.type = Schema::Text;
            // Remembers the token, so that a typed neighbour can still decide how it is written or
            // bound. A quoted text has its type already.
            result.open = {position++};
        } else if (take("(")) {
            if (at("select")) {
                result = onlyColumn(select(&scope));
                // The inner tokens were settled within their own select and aren't offered to the
                // outside.
                result.open.clear();
                computed = true;
            } else {
                // Brackets may hold a condition or a plain value; condition reads both and keeps
                // the type of a value.
                result = condition(scope);
            }
            need(")");
        } else if (take("case")) {
            result = choice(scope);
            computed = true;
        } else if (take("null")) {
        } else if (here().kind == Token::Word && tokens[position + 1].is("(")) {
            // Only a plain word before a bracket is a function, not a name in square brackets.
            // `left(` arrives here although `left` is reserved.
            result = call(scope);
            computed = true;
        } else {
            result = column(scope);
        }
        // Widens the span to the brackets or the whole call, so that later changes enclose them
        // too.
        result.first = start;
        result.last = position - 1;
        // SQLite compares a computed text byte by byte unless told otherwise, so `upper(name) =
        // 'X'` needs the server's collation added.
        if (computed && result.type == Schema::Text)
            wrap(result, "", " collate server"); // columns have it by themselves
        return result;
    }

    Value column(const Scope& scope) {
        QString owner, column = name();
        if (take(".")) {
            owner = column;
            column = name();
        }
        // Searches from the inside out, so a column of the inner select hides one of the same name
        // outside. Without an owner the first source that has the column wins.
        for (const Scope* level = &scope; level; level = level->outer)
            for (const Source& source : level->sources)
                if (owner.isEmpty() || source.name.compare(owner, Qt::CaseInsensitive) == 0) {
                    const Column found = columnOf(source, column);
                    if (!found.name.isEmpty())
                        return found.value;
                }
        return {}; // the database knows it or says what is wrong
    }

    // case when … then … else … end
    Value choice(const Scope& scope) {
        // `case x when 1` compares x with each value, whereas `case when x = 1` tests conditions.
        const bool compares = !at("when");
        std::vector<Value> tested, values;
        if (compares)
            tested.push_back(value(scope));
        while (take("when")) {
            if (compares)
                tested.push_back(value(scope));
            else
                condition(scope);
            need("then");
            values.push_back(value(scope));
        }
        if (take("else"))
            values.push_back(value(scope));
        need("end");
        // The value behind `case` and all those behind `when` share one type; the results below
        // share another.
        if (compares)
            together(pointers(tested));
        if (values.empty())
            fail();
        return together(pointers(values));
    }
    // The pointers lead into the vector itself, so nothing may be added to it while they are in
    // use.
    static std::vector<Value*> pointers(std::vector<Value>& values) {
        std::vector<Value*> result;
        for (Value& value : values)
            result.push_back(&value);
        return result;
    }

    Value call(const Scope& scope) {
        enum Result { SameAsArguments, AText, AnInteger, AMoment };
        // Maps each allowed function to its embedded name and to the way its result gets a type.
        static const QHash<QString, std::pair<QString, Result>> functions = {
            {"count", {"count", AnInteger}},
            {"sum", {"sum", SameAsArguments}},
            {"min", {"min", SameAsArguments}},
            {"max", {"max", SameAsArguments}},
            {"abs", {"abs", SameAsArguments}},
            {"isnull", {"ifnull", SameAsArguments}},
            {"nullif", {"nullif", SameAsArguments}},
            {"coalesce", {"coalesce", SameAsArguments}},
            {"len", {"length", AnInteger}},
            {"left", {"substr", AText}},
            {"substring", {"substr", AText}},
            {"upper", {"upper", AText}},
            {"lower", {"lower", AText}},
            {"ltrim", {"ltrim", AText}},
            {"rtrim", {"rtrim", AText}},
            {"getdate", {"getdate", AMoment}}};

        const QString function = here().text.toLower();
        if (function == "convert")
            return convert(scope);
        if (function == "round")
            return round(scope);
        const auto found = functions.constFind(function);
        if (found == functions.constEnd())
            fail("the function isn't available");
        // A select that sums up has no single row behind its result, so it gets no order by rowid.
        aggregated = aggregated || function == "count" || function == "sum" || function == "min" || function == "max";
        write(position++, found->first);
        need("(");
        std::vector<Value> arguments;
        if (function == "count" && take("*")) {
        } else if (!at(")")) {
            take("distinct");
            do {
                arguments.push_back(value(scope));
                // substr wants a start as well: `left(name, 3)` becomes `substr(name, 1, 3)`.
                if (function == "left" && at(","))
                    write(position, ", 1,");
            } while (take(","));
        }
        need(")");

        Value result;
        switch (found->second) {
        case SameAsArguments:
            if (arguments.empty())
                fail("an argument is missing");
            // The arguments and the result share one type, so the second argument of
            // `isnull(price, ?)` is an amount like the first.
            result = together(pointers(arguments));
            break;
        case AText:
            if (arguments.empty())
                fail("an argument is missing");
            // Only the first argument is a text; any others are positions and lengths.
            become(arguments.front(), Schema::Text);
            result.type = Schema::Text;
            break;
        case AnInteger:
            result.type = Schema::Integer;
            break;
        case AMoment:
            result.type = Schema::DateTime;
            break;
        }
        return result;
    }

    Value round(const Scope& scope) {
        write(position++, "amount_round");
        need("(");
        Value result = value(scope);
        become(result, Schema::Amount);
        need(",");
        // The places become part of the result's type, so they have to be known while translating
        // and can't come from a parameter or a column.
        if (!isWhole(here()))
            fail("round to a constant number of places");
        result.places = tokens[position++].text.toInt();
        need(")");
        return result;
    }

    // convert(integer, x) counts only texts made of digits; all others are null.
    Value convert(const Scope& scope) {
        const int start = position++;
        need("(");
        const int type = position;
        QString length;
        const bool whole = take("integer") || take("int") || take("bigint");
        if (!whole) {
            if (!take("varchar") && !take("nvarchar"))
                fail("convert to integer or varchar only");
            if (take("(")) {
                length = tokens[position++].text;
                need(")");
            }
        }
        // position stands on the comma here, so the loop blanks the type and the comma together.
        // It has to run before need moves on.
        for (int i = type; i <= position; ++i)
            write(i, "");
        need(",");
        Value argument = value(scope);
        if (take(",")) { // style of a date: the embedded text is the ODBC one
            write(position - 1, "");
            write(position++, "");
        }
        need(")");

        Value result;
        result.type = whole ? Schema::Integer : Schema::Text;
        if (!whole) {
            // Without its name the call is just brackets around the text. A length cuts it:
            // `convert(varchar(20), x)` becomes `(substr(x, 1, 20))`.
            write(start, "");
            become(argument, Schema::Text);
            if (!length.isEmpty())
                wrap(argument, "substr(", ", 1, " + length + ')');
        } else if (argument.type == Schema::Amount) {
            // Whole millionths are divided as integers, which drops the fraction: 2.7 is 2700000 /
            // 1000000 = 2.
            write(start, "");
            wrap(argument, "(", ") / 1000000");
        } else {
            // Both functions answer null for a text that is no number, where a plain convert on
            // the server would raise an error.
            tokens[start].output = embedded ? "whole_number" : "try_convert";
        }
        return result;
    }

    const Schema& schema;
    bool aggregated = false; // the present select sums up
    Translation result;
};
} // namespace

Any Translation::Parameter::converted(const Any& value) const {
    // A parameter that met no typed value is bound as it was given.
    if (!type || value.isNull())
        return value;
    const bool isText = value.type() == Any::StringType;
    // A blank text passes the checks below and goes on to the conversion, so an empty input field
    // doesn't throw.
    const bool isBlank = isText && value.toString().text().trimmed().isEmpty();
    const bool isDate = Any::isDate(value.type());
    const auto require = [&](bool fits, const char* kind) {
        if (!fits && !isBlank)
            throw DatabaseError(QString("SQL: '%1' meets a %2").arg(value.toString().text(), kind));
    };
    switch (*type) {
    case Schema::Integer:
    case Schema::Amount: {
        // '12a' throws, and so does a date; values that are neither text nor date count as
        // numbers.
        require(isText ? bool(IsNumber(value.toString())) : !isDate, "number");
        const Decimal number = value.toDecimal();
        // An amount is rounded to the places of its column, so with two places 1.239 is stored or
        // compared as 1.24.
        return *type == Schema::Amount ? Round(number, places) : number;
    }
    case Schema::Date:
    case Schema::DateTime:
        // Takes a date or a text that reads as one; a number throws.
        require(isText ? bool(IsDate(value.toString())) : isDate, "date");
        return TypedSql::momentOf(value, type);
    case Schema::Text:
        return value.toString();
    case Schema::Blob:
        break;
    }
    return value;
}

Translation Translation::of(const QString& sql, const Schema& schema, Target target) {
    // A Translator changes its tokens while reading, so each statement gets a new one.
    return Translator(sql, schema, target).run();
}
