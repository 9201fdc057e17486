/*
 * Holds a compiled expression and runs it for a row. The constructor has ExpressionParser turn the
 * text into a Term and keeps that with the columns it reads; copies of an Expression share this
 * code, which isn't changed afterwards. value and holds run the term in a Frame of context and row
 * and catch a Fault. The functions that the parser finds by global name are registered here, too.
 */
#include "runtime/datawindow/expression.h"

#include "runtime/datawindow/expressionparser.h"

#include <map>

struct Expression::Code {
    Term term;
    std::vector<int> columns;
    bool readsOtherRows;
};

Expression::Expression(const QString& text, const ExpressionScope& scope) : source(text) {
    if (text.trimmed().isEmpty())
        return;
    ExpressionParser parser(text, scope);
    const Term term = parser.parse();
    code = std::make_shared<Code>(Code{term, parser.columns, parser.readsOtherRows});
}

Any::Type Expression::type() const { return code ? code->term.type : Any::NullType; }

// What can't be calculated is null: a row is drawn or tested whatever stands in it.
Any Expression::value(const ExpressionContext& context, long row) const try {
    return code ? code->term.value({context, row}) : Any();
} catch (const Fault&) {
    return {};
}

bool Expression::holds(const ExpressionContext& context, long row) const try {
    if (!code)
        return false;
    const Frame frame{context, row};
    // A truth term is asked directly, without the way through Any; null counts as false.
    return static_cast<bool>(code->term.kind() == Term::Truth ? code->term.truth()(frame)
                                                              : code->term.value(frame).toBoolean());
} catch (const Fault&) {
    return false;
}

const std::vector<int>& Expression::columns() const {
    static const std::vector<int> none;
    return code ? code->columns : none;
}

bool Expression::readsOtherRows() const { return code && code->readsOtherRows; }

std::optional<std::string_view> ExpressionContext::itemText(long row, int column, std::string& room) const {
    const Any value = item(row, column);
    if (value.isNull())
        return {};
    room = value.toString().text().toStdString();
    // The view points into room, so the caller's string must outlive it and stay unchanged.
    return room;
}

namespace {
std::map<QString, GlobalFunctions::Function>& globalFunctions() {
    // Built at the first call, so functions may be added while other static objects are still
    // being set up.
    static std::map<QString, GlobalFunctions::Function> functions;
    return functions;
}
} // namespace

void GlobalFunctions::add(const QString& name, Function function) {
    globalFunctions()[name.toLower()] = std::move(function);
}

const GlobalFunctions::Function* GlobalFunctions::find(const QString& name) {
    const auto found = globalFunctions().find(name.toLower());
    return found == globalFunctions().end() ? nullptr : &found->second;
}
