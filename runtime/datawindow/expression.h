#pragma once

#include "runtime/values/values.h"

#include <QHash>
#include <QStringList>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What an expression reads. The DataWindow engine implements it; rows count from 1.
class ExpressionContext {
public:
    virtual ~ExpressionContext() = default;

    virtual Any item(long row, int column) const = 0; // result columns, from 1
    virtual Any computed(long row, const QString& name) const = 0;
    virtual long rowCount() const = 0;
    virtual long currentRow() const = 0;
    virtual bool isRowModified(long row) const = 0;
    virtual std::pair<long, long> rowsOfPage(long row) const = 0; // first and last
    virtual std::pair<long, long> rowsOfGroup(long row, int level) const = 0;
    virtual long page() const { return 1; }
    virtual long pageCount() const { return 1; }

    // The values of result columns without the way through Any, which filters over many rows take.
    virtual Decimal itemNumber(long row, int column) const { return item(row, column).toDecimal(); }
    virtual DateTime itemMoment(long row, int column) const { return item(row, column).toDateTime(); }
    // UTF-8, nothing for null; valid until the row changes. A text that is kept otherwise is put into `room`.
    virtual std::optional<std::string_view> itemText(long row, int column, std::string& room) const;
    // Another number after every change of a value or of the order, never used before by any context;
    // while it stays, a total over all rows is added up once. 0: unknown.
    virtual quint64 version() const { return 0; }
};

// The names an expression may use and their types, checked when it is compiled.
class ExpressionScope {
public:
    struct Name {
        int column = 0; // from 1; 0: a computed field or an argument
        Any::Type type = Any::StringType;
        bool noCase = false;
        bool isArgument = false; // which has a value without any row, too
    };
    virtual ~ExpressionScope() = default;
    virtual const Name* find(const QString& name) const = 0; // any letter case
    virtual bool allowsGlobalFunctions() const { return true; }
};

// An expression compiled once and run per row. Cheap to copy.
class Expression {
public:
    Expression() = default; // empty
    // Throws Fault that says what is wrong and where.
    Expression(const QString& text, const ExpressionScope& scope);

    bool isEmpty() const { return !code; }
    const QString& text() const { return source; }
    Any::Type type() const;

    Any value(const ExpressionContext& context, long row) const;
    bool holds(const ExpressionContext& context, long row) const; // true, not null
    // Column numbers read, for deciding what to repaint.
    const std::vector<int>& columns() const;
    bool readsOtherRows() const; // aggregates, [-1], currentrow(), isrowmodified()

    struct Code;

private:
    QString source;
    std::shared_ptr<const Code> code;
};

// Functions that print layouts and computed fields call by name, such as gf_zgs().
namespace GlobalFunctions {
using Function = std::function<Any(const std::vector<Any>&)>;
void add(const QString& name, Function function);
const Function* find(const QString& name);
} // namespace GlobalFunctions
