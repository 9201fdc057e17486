#include "runtime/database/schema.h"

#include "runtime/database/yamlnode.h"
#include "runtime/values/textfile.h"

#include <QRegularExpression>
#include <algorithm>

namespace {

Schema::Column readType(const YamlNode& node, const QString& word) {
    static const QRegularExpression sized("^(t|d)([1-9][0-9]*)$");
    Schema::Column column;
    const auto match = sized.match(word);
    if (match.hasMatch()) {
        column.type = match.captured(1) == "t" ? Schema::Text : Schema::Amount;
        column.size = match.captured(2).toInt();
        if (column.type == Schema::Amount && column.size > 6)
            node.fail("an amount has at most 6 places");
    } else if (word == "id") {
        column.type = Schema::Integer;
        column.identity = column.notNull = true;
    } else if (word == "n") {
        column.type = Schema::Integer;
    } else if (word == "dt") {
        column.type = Schema::DateTime;
    } else if (word == "date") {
        column.type = Schema::Date;
    } else if (word == "blob") {
        column.type = Schema::Blob;
    } else {
        node.fail(QString("unknown type '%1'; use id, n, t50, d2, dt, date or blob").arg(word));
    }
    return column;
}

// "t20 not null default '' unique where filled"
void readColumn(const QString& name, const YamlNode& node, Schema::Table& table) {
    static const QRegularExpression traits("\\s+(?:(key)|(not null)|default ('[^']*'|-?[0-9.]+)|"
                                           "(unique where filled)|(unique)|(index))(?=\\s|$)");
    const QString text = node.text();
    const QString type = text.section(' ', 0, 0);
    Schema::Column column = readType(node, type);
    column.name = name;

    qsizetype position = type.size();
    while (position < text.size()) {
        const auto match = traits.match(text, position, QRegularExpression::NormalMatch,
                                        QRegularExpression::AnchorAtOffsetMatchOption);
        if (!match.hasMatch())
            node.fail(QString("'%1' isn't understood; behind the type may stand key, not null, default …, unique, "
                              "unique where filled, index")
                          .arg(text.mid(position).trimmed()));
        position = match.capturedEnd();
        switch (match.lastCapturedIndex()) {
        case 1:
            table.key = QStringList(name);
            column.notNull = true;
            break;
        case 2:
            column.notNull = true;
            break;
        case 3:
            column.defaultValue = match.captured(3);
            break;
        case 4:
            table.indexes.push_back({{name}, true, true});
            break;
        case 5:
            table.indexes.push_back({{name}, true, false});
            break;
        case 6:
            table.indexes.push_back({{name}, false, false});
            break;
        }
    }
    table.columns.push_back(column);
}

// "(key): [menu_id, user_id]"
void readColumnList(const QString& name, const YamlNode& node, Schema::Table& table) {
    QStringList columns;
    for (const YamlNode& item : node.items()) {
        const auto column = std::find_if(table.columns.begin(), table.columns.end(), [&](const auto& column) {
            return column.name.compare(item.text(), Qt::CaseInsensitive) == 0;
        });
        if (column == table.columns.end())
            item.fail(QString("'%1' is no column above this line").arg(item.text()));
        if (name == "(key)")
            column->notNull = true;
        columns += column->name;
    }
    if (name == "(key)")
        table.key = columns;
    else if (name.startsWith("(unique"))
        table.indexes.push_back({columns, true, false});
    else if (name.startsWith("(index"))
        table.indexes.push_back({columns, false, false});
    else
        node.fail(QString("unknown '%1'; use (key), (unique) or (index)").arg(name));
}

Schema::Table readTable(const QString& name, const YamlNode& node) {
    Schema::Table table;
    table.name = name;
    bool identity = false;
    for (const auto& [column, value] : node.entries()) {
        if (column.startsWith('(')) {
            readColumnList(column, value, table);
            continue;
        }
        if (table.column(column))
            value.fail(QString("column '%1' stands twice").arg(column));
        readColumn(column, value, table);
        if (table.columns.back().identity && std::exchange(identity, true))
            value.fail("a table has only one id");
    }
    if (identity == !table.key.isEmpty())
        node.fail(QString("table '%1' needs either an id or a key").arg(name));
    return table;
}

Schema& shared() {
    static Schema schema;
    return schema;
}

} // namespace

const Schema::Column* Schema::Table::column(const QString& name) const {
    for (const Column& column : columns)
        if (column.name.compare(name, Qt::CaseInsensitive) == 0)
            return &column;
    return nullptr;
}

bool Schema::Table::isUnique(const QString& column) const {
    const QStringList alone{column};
    return identity() == column || key == alone ||
           std::ranges::any_of(indexes, [&](const Index& index) { return index.unique && index.columns == alone; });
}

QString Schema::Table::identity() const {
    for (const Column& column : columns)
        if (column.identity)
            return column.name;
    return {};
}

Schema Schema::load(const QString& path) {
    const YamlNode root = YamlNode::parse(readTextFile(path), path);
    root.allowKeys({"version", "tables", "rules"});

    Schema schema;
    schema.number = root["version"].number();
    for (const auto& [name, node] : root["tables"].entries()) {
        if (schema.table(name))
            node.fail(QString("table '%1' stands twice").arg(name));
        schema.byName[name.toLower()] = static_cast<int>(schema.all.size());
        schema.all.push_back(readTable(name, node));
    }
    for (const auto& [name, node] : root["rules"].entries()) {
        node.allowKeys({"embedded", "server"});
        if (!node["embedded"] || !node["server"])
            node.fail("a rule needs its SQL for both `embedded` and `server`");
        schema.refusals.push_back({name, node["embedded"].text(), node["server"].text()});
    }
    return schema;
}

const Schema::Table* Schema::table(const QString& name) const {
    const auto found = byName.constFind(name.toLower());
    return found == byName.constEnd() ? nullptr : &all[*found];
}

const Schema& Schema::current() { return shared(); }

void Schema::setCurrent(Schema schema) { shared() = std::move(schema); }
