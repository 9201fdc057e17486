/*
 * Builds a Definition from the YAML text of a DataWindow object. The constructor merges in what
 * the object shares with another through 'same'; read() then goes through the parts in a fixed
 * order, since later ones use the tables, columns and arguments found by earlier ones. The readers
 * share `definition`, `sources` (the tables that are read) and `selected` (one entry of the SELECT
 * for each column). Mistakes are reported at the YAML node that holds them.
 */
#include "runtime/datawindow/definitionreader.h"

#include "runtime/datawindow/cells.h"
#include "runtime/datawindow/layoutreader.h"

#include <QRegularExpression>

namespace {

// What an object may say at its top level. read() passes this list to allowKeys, so a new key must
// be entered here as well as read somewhere.
const QStringList objectKeys = {"kind",     "table",     "from",     "writes",  "select", "where",  "order",
                                "distinct", "arguments", "sort",     "key",     "test",   "rows",   "readonly",
                                "current",  "title",     "heading",  "detail",  "screen", "across", "groups",
                                "paper",    "columns",   "computed", "objects", "head",   "foot",   "closing",
                                "free",     "size",      "same",     "empty",   "totals"};

const QStringList columnKeys = {"heading",  "from",   "sql",      "type",   "written", "initial", "width", "lines",
                                "align",    "format", "mask",     "check",  "codes",   "radio",   "list",  "picture",
                                "readonly", "tab",    "required", "nocase", "visible", "protect", "color", "background",
                                "tag",      "at",     "border",   "size",   "bold",    "passed",  "latin"};

// In the order of Definition::Kind, because readKind casts the index into the enumeration; a new
// kind goes to the same place in both.
const QStringList kinds = {"grid", "list", "store", "form", "print", "tabular", "panel", "composite"};

// The value as rows of this column hold it.
Any converted(const YamlNode& node, const Definition::Column& column) {
    // Goes through text whatever the YAML looks like, so that initial values and rows obey the
    // same conversion. A null node becomes an empty Any before the column's type is considered.
    const auto value = convert(column, node.isNull() ? Any() : Any(node.text()));
    if (!value)
        node.fail("'" + node.text() + "' is no value for column '" + column.name + "'");
    return *value;
}

// With what it shares with another object.
YamlNode complete(const YamlNode& own) {
    const YamlNode other = own["same"];
    if (!other)
        return own;
    const auto found = Definition::find(other.text());
    if (!found)
        other.failUnknown("object", other.text(), Definition::all());
    // The other's YAML is its own text, with its 'same' still unresolved, hence the recursion: if
    // a is the same as b and b the same as c, b is completed from c before a is laid over it.
    return own.changing(complete(YamlNode::parse(found->yaml, found->name + ".yaml")));
}

} // namespace

DefinitionReader::DefinitionReader(const QString& yaml, const QString& name)
    : root(complete(YamlNode::parse(yaml, name + ".yaml"))) {
    definition.name = name;
    // The text as written, not the merged one: complete() parses it again for objects that refer
    // to this one, and resolves its 'same' then.
    definition.yaml = yaml;
}

// The order matters: readColumns looks up its columns in the sources of readTables, readSelect
// joins what readColumns collected and checks the arguments, and readWriting and readRows need the
// finished columns. The definition is moved out at the end, so a reader can be used only once.
Definition DefinitionReader::read() {
    root.allowKeys(objectKeys);
    readKind();
    readTables();
    readArguments();
    readColumns();
    readSelect();
    readWriting();
    readRows();
    LayoutReader::read(root, definition);
    return std::move(definition);
}

void DefinitionReader::readKind() {
    const YamlNode kind = root["kind"];
    if (!kind)
        return;
    if (!kinds.contains(kind.text()))
        kind.failUnknown("kind", kind.text(), kinds);
    // The position is the value: 'store' stands at index 2, which is Definition::Store. Without
    // the key the kind stays Grid.
    definition.kind = Definition::Kind(kinds.indexOf(kind.text()));
}

void DefinitionReader::readTables() {
    const YamlNode select = root["select"];
    // 'from' says what is read, joins included, and 'table' what is written; where only 'table' is
    // given, it serves for both. A whole SELECT goes before either.
    const YamlNode from = root["from"] ? root["from"] : root["table"];
    const YamlNode& node = select ? select : from;
    // Neither is given: the object has rows in memory only, and its columns must state their types
    // themselves.
    if (!node)
        return;
    // Sources knows nothing of the YAML, so its Fault is raised anew at the node where the text
    // stands.
    try {
        sources = select ? Sources::ofSelect(select.text()) : Sources(from.text());
    } catch (const Fault& fault) {
        node.fail(fault.text());
    }
}

void DefinitionReader::readArguments() {
    static const QHash<QString, Any::Type> types = {{"text", Any::StringType},
                                                    {"number", Any::LongType},
                                                    {"amount", Any::DecimalType},
                                                    {"date", Any::DateType},
                                                    {"datetime", Any::DateTimeType}};
    for (const auto& [name, node] : root["arguments"].entries()) {
        if (node.isMap())
            node.allowKeys({"type", "label", "initial"});
        // Two forms are allowed: 'name: type' alone, where the name is also the label, or a map
        // with type, label and initial.
        const YamlNode type = node.isMap() ? node["type"] : node;
        if (!types.contains(type.text()))
            type.failUnknown("type", type.text(), types.keys());
        definition.arguments.push_back({name, types[type.text()], node.isMap() ? node["label"].text() : name,
                                        node.isMap() ? node["initial"].text() : QString()});
    }
}

void DefinitionReader::readColumns() {
    const auto entries = root["columns"].entries();
    QStringList inSelect;
    if (const YamlNode select = root["select"]) {
        inSelect = Sources::columnsOfSelect(select.text());
        // Columns are matched to the SELECT by position, the third entry to the third expression.
        // With unequal counts, values would end up under the wrong names.
        if (inSelect.size() != qsizetype(entries.size()))
            select.fail(
                QString("the SELECT has %1 columns, 'columns' lists %2").arg(inSelect.size()).arg(entries.size()));
    }
    for (const auto& [name, node] : entries) {
        // The lookup ignores letter case, so 'Name' and 'name' count as the same column.
        if (definition.column(name))
            node.fail("there are two columns '" + name + "'; name one of them otherwise and say 'from: " + name + "'");
        Definition::Column column;
        column.name = name;
        if (node.isMap())
            node.allowKeys(columnKeys);
        // The column isn't in the list yet, so the size is its own index from 0. Without a SELECT
        // the list is empty and value() gives an empty string. The order of the three calls counts
        // too: readType may override what the schema said, and readInitial converts to the final
        // type.
        readSource(node, column, inSelect.value(qsizetype(definition.columns.size())));
        readType(node, column);
        readInitial(node, column);
        column.noCase = node["nocase"].flag();
        column.required = node["required"].flag();
        definition.columns.push_back(column);
    }
}

// Finds where a column comes from and adds exactly one entry to `selected`, unless it fails. A
// column whose source stays empty is computed or in memory only: readType then insists on a type,
// and readWriting never marks it as written.
void DefinitionReader::readSource(const YamlNode& node, Definition::Column& column, const QString& inSelect) {
    if (const YamlNode sql = node["sql"]) {
        selected.push_back(sql.text() + " as " + column.name);
        return;
    }
    // An explicit 'from' goes first, then the expression at this position of the SELECT, then the
    // column's own name.
    const QString wanted = node["from"] ? node["from"].text() : inSelect.isEmpty() ? column.name : inSelect;
    Sources::Column source;
    try {
        source = sources.find(wanted);
    } catch (const Fault& fault) {
        node.fail(fault.text());
    }
    if (!source.column) {
        // The empty entry never gets into a statement: readSelect joins the entries only when
        // there is no SELECT but a table to read.
        if (root["select"] || !(root["table"] || root["from"])) // computed there, or rows in memory only
            return selected.push_back({});
        node.failUnknown("column", wanted, sources.columnNames());
    }
    column.source = source.written;
    column.type = source.column->type;
    column.size = source.column->size;
    column.identity = source.column->identity;
    column.unique = source.table->isUnique(source.column->name);
    // An alias is needed only where the names differ by more than letter case: c.name for column
    // 'title' gives 'c.name as title', for column 'Name' just 'c.name'.
    const bool renamed = source.column->name.compare(column.name, Qt::CaseInsensitive) != 0;
    selected.push_back(column.source + (renamed ? " as " + column.name : QString()));
}

void DefinitionReader::readType(const YamlNode& node, Definition::Column& column) {
    const YamlNode type = node["type"];
    if (!type) {
        // Without a type of its own the column keeps what readSource took from the schema, so
        // there must have been a source.
        if (column.source.isEmpty())
            node.fail("the schema doesn't know column '" + column.name +
                      "'; give it a type, such as 'type: text(20)' or 'type: amount(2)'");
        return;
    }
    static const QRegularExpression form(R"(^(text|number|amount|date|datetime)(?:\((\d+)\))?$)");
    const auto match = form.match(type.text());
    if (!match.hasMatch())
        type.fail("'" + type.text() + "' is no type; write text(20), number, amount(2), date or datetime");
    static const QHash<QString, Schema::Type> types = {{"text", Schema::Text},
                                                       {"number", Schema::Integer},
                                                       {"amount", Schema::Amount},
                                                       {"date", Schema::Date},
                                                       {"datetime", Schema::DateTime}};
    column.type = types[match.captured(1)];
    // No number in brackets gives 0: 'text(20)' has size 20, 'text' is unlimited.
    column.size = match.captured(2).toInt();
    // Asks for the missing number rather than for 0, so 'amount' gets 2 places while 'amount(0)'
    // keeps none.
    if (match.captured(1) == "amount" && match.captured(2).isEmpty())
        column.size = 2;
}

void DefinitionReader::readInitial(const YamlNode& node, Definition::Column& column) {
    const YamlNode initial = node["initial"];
    // Only a date or datetime column takes 'today' and 'now' as words; in a text column they are
    // ordinary text. They are kept as a kind, not as a value, because the definition stays loaded
    // and a day worked out here would grow old.
    const bool isMoment = column.type == Schema::Date || column.type == Schema::DateTime;
    if (isMoment && initial.text() == "today")
        column.initialKind = Definition::Column::Today;
    else if (isMoment && initial.text() == "now")
        column.initialKind = Definition::Column::Now;
    else
        column.initial = converted(initial, column);
}

// Takes the SELECT as written or puts one together from the other keys. Columns id and name of
// table t, with 'where: id = :id', give 'select id, name from t where id = :id', followed by the
// order.
void DefinitionReader::readSelect() {
    const YamlNode select = root["select"];
    if (select) {
        definition.select = select.text().trimmed();
    } else if (const YamlNode from = root["from"] ? root["from"] : root["table"]) {
        const bool distinct = root["distinct"].flag();
        QString sql = distinct ? "select distinct " : "select ";
        sql += QStringList(selected.begin(), selected.end()).join(", ") + " from " + from.text().simplified();
        if (const YamlNode where = root["where"])
            sql += " where " + where.text().trimmed();
        if (const YamlNode order = root["order"])
            sql += " order by " + order.text();
        else if (const QStringList entry = sources.identities(); !entry.isEmpty() && !distinct)
            sql += " order by " + entry.join(", ");
        definition.select = sql;
    }

    // Quoted text is matched first and so swallowed whole, with nothing captured: in "a = '12:30'
    // and b = :nr" only 'nr' is taken for an argument. The Unicode option lets names contain
    // letters beyond ASCII.
    static const QRegularExpression argument("'[^']*'|:(\\w+)", QRegularExpression::UseUnicodePropertiesOption);
    for (auto found = argument.globalMatch(definition.select); found.hasNext();) {
        const QString name = found.next().captured(1);
        // Compared with letter case, unlike the names of columns: ':Nr' doesn't find the argument
        // 'nr'.
        const bool isKnown = name.isEmpty() || std::any_of(definition.arguments.begin(), definition.arguments.end(),
                                                           [&](const auto& known) { return known.name == name; });
        if (isKnown)
            continue;
        QStringList known;
        for (const Definition::Argument& one : definition.arguments)
            known << one.name;
        (select ? select : root["where"]).failUnknown("argument", name, known);
    }
    definition.sort = root["sort"].text();
    definition.empty = root["empty"].text();
}

void DefinitionReader::readWriting() {
    const YamlNode writes = root["writes"];
    if (writes && writes.text() != "deletions")
        writes.fail("only 'writes: deletions' can be said; leave out `table` to write nothing");
    const YamlNode table = root["table"];
    // Lists and print objects may name a table to read from, but get no update table, so Update
    // fails on them.
    if (table && definition.kind != Definition::List && definition.kind != Definition::Print) {
        const Schema::Table* known = Schema::current().table(table.text());
        if (!known)
            table.fail("there is no table '" + table.text() + "' in the schema");
        definition.updateTable = known->name;
        for (Definition::Column& column : definition.columns) {
            // Cuts off a table name or alias: 'c.name' becomes 'name'. Without a dot lastIndexOf
            // gives -1, and the text is taken from 0, that is whole.
            const QString name = column.source.mid(column.source.lastIndexOf('.') + 1);
            const YamlNode written = root["columns"][column.name.toUtf8()]["written"];
            const bool belongs = !column.source.isEmpty() && known->column(name);
            if (belongs)
                column.source = name;
            // Identity columns are left out even if the file says 'written'. With 'writes:
            // deletions' no column is written, yet the update table stays set. Otherwise a column
            // of the table is written unless its own flag says no.
            column.written = belongs && !writes && !column.identity && (!written || written.flag());
        }
    }

    for (const YamlNode& key : root["key"].items()) {
        const int number = definition.column(key.text());
        if (!number)
            key.failUnknown("column", key.text(), definition.columnNames());
        definition.columns[size_t(number) - 1].key = true;
    }
    // Only without a 'key' do the identity columns tell records apart. If there are none either,
    // no column is marked and Definition::key() falls back to the first.
    if (!root["key"]) {
        for (Definition::Column& column : definition.columns)
            column.key = column.identity;
    }

    if (const YamlNode test = root["test"]) {
        if (test.text() != "updatable")
            test.failUnknown("test", test.text(), {"updatable"});
        definition.testsAll = true;
    }
}

void DefinitionReader::readRows() {
    for (const YamlNode& row : root["rows"].items()) {
        const auto items = row.items();
        // Must come before the loop, which writes by index into a vector as long as the columns.
        if (items.size() > definition.columns.size())
            row.fail(QString("a row has at most %1 values, one for each column").arg(definition.columns.size()));
        // Made in full length, so a short row is filled up: two values for three columns leave the
        // third an empty Any.
        std::vector<Any> values(definition.columns.size());
        for (size_t i = 0; i < items.size(); ++i)
            values[i] = converted(items[i], definition.columns[i]);
        definition.rows.push_back(values);
    }
}
