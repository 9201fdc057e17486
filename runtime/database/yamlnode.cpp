/*
 * Wraps yaml-cpp nodes so that each carries its file and a line, and a wrong value raises a Fault
 * that names the place. parse loads the text and returns the root, from which operator[], items
 * and entries hand out child nodes that share the file name. text, number, flag and numbers check
 * a value as they convert it, and changing lays one tree over another. The errors all end in fail,
 * which puts file and line before the message.
 */
#include "runtime/database/yamlnode.h"

#include "runtime/values/fault.h"

#include <algorithm>

namespace {

// Letters to change, insert or drop to get from one word to the other.
int distance(const QString& a, const QString& b) {
    // One row of the edit-distance table is kept; `diagonal` saves the value up and to the left
    // before it is overwritten. Case doesn't count. From "ab" to "b" the row goes 0 1, then 1 1,
    // then 2 1, and its last value, 1, is the distance.
    std::vector<int> row(b.size() + 1);
    for (int j = 0; j <= b.size(); ++j)
        row[j] = j;
    for (int i = 1; i <= a.size(); ++i) {
        int diagonal = std::exchange(row[0], i);
        for (int j = 1; j <= b.size(); ++j) {
            int changed = diagonal + (a[i - 1].toLower() != b[j - 1].toLower());
            diagonal = std::exchange(row[j], std::min({changed, row[j] + 1, row[j - 1] + 1}));
        }
    }
    return row.back();
}

// Only maps are merged, key by key; a list, text or null among the changes replaces what the base
// has. {a: 1, b: {c: 2, d: 3}} changed by {b: {d: 4}} gives {a: 1, b: {c: 2, d: 4}}.
YAML::Node merged(const YAML::Node& base, const YAML::Node& changes) {
    if (!base.IsMap() || !changes.IsMap())
        return changes;
    // Copies of a yaml-cpp node share their data, so without the clone the assignments below would
    // alter the base too.
    YAML::Node all = YAML::Clone(base);
    for (const auto& change : changes) {
        const YAML::Node old = std::as_const(base)[change.first.Scalar()];
        all[change.first.Scalar()] = old ? merged(old, change.second) : change.second;
    }
    return all;
}

} // namespace

YamlNode::YamlNode(const YAML::Node& node, const std::shared_ptr<QString>& file, int line)
    : node(node), file(file), line(line) {}

YamlNode YamlNode::parse(const QString& yaml, const QString& file) {
    YamlNode root(YAML::Node(), std::make_shared<QString>(file), 1);
    try {
        root.node.reset(YAML::Load(yaml.toStdString()));
    } catch (const YAML::Exception& error) {
        root.line = error.mark.line + 1;
        root.fail(QString::fromStdString(error.msg));
    }
    return root;
}

QString YamlNode::text() const {
    if (isNull())
        return {};
    if (!node.IsScalar())
        fail("a text is expected here");
    return QString::fromStdString(node.Scalar());
}

QString YamlNode::text(const QString& otherwise) const { return isText() ? text() : otherwise; }

int YamlNode::number() const {
    bool ok;
    // A null node has an empty text, which fails here instead of passing for 0.
    int value = text().toInt(&ok);
    if (!ok)
        fail("'" + text() + "' is no whole number");
    return value;
}

bool YamlNode::flag() const {
    if (!isSet())
        return false;
    if (text() != "true" && text() != "false")
        fail("'" + text() + "': write true or false");
    return text() == "true";
}

std::vector<int> YamlNode::numbers(size_t count) const {
    std::vector<int> values;
    for (const YamlNode& item : items())
        values.push_back(item.number());
    if (values.size() != count)
        fail(QString("%1 numbers are expected here").arg(count));
    return values;
}

YamlNode YamlNode::operator[](const QString& key) const {
    if (isMap()) {
        for (const auto& pair : node) {
            if (pair.first.IsScalar() && QString::fromStdString(pair.first.Scalar()) == key)
                return {pair.second, file, pair.first.Mark().line + 1};
        }
    }
    // A missing key is no error yet. The result keeps the line of this node, so that a later
    // complaint still has a place to name.
    YamlNode missing;
    missing.file = file;
    missing.line = line;
    return missing;
}

std::vector<YamlNode> YamlNode::items() const {
    std::vector<YamlNode> all;
    if (isList()) {
        for (const auto& item : node)
            all.push_back({item, file, item.Mark().line < 0 ? line : item.Mark().line + 1});
    } else if (!isNull()) {
        // A single value reads as a list of one, so `a: x` and `a: [x]` give the same items.
        all.push_back(*this);
    }
    return all;
}

std::vector<YamlNode::Entry> YamlNode::entries() const {
    std::vector<Entry> all;
    if (isNull())
        return all;
    if (!isMap())
        fail("names with values are expected here, such as 'mc: 名称'");
    for (const auto& pair : node) {
        YamlNode value(pair.second, file, pair.first.Mark().line + 1);
        if (!pair.first.IsScalar())
            value.fail("a name is expected before the colon");
        all.push_back({QString::fromStdString(pair.first.Scalar()), value});
    }
    return all;
}

YamlNode YamlNode::changing(const YamlNode& base) const { return {merged(base.node, node), file, line}; }

void YamlNode::allowKeys(const QStringList& keys) const {
    QStringList seen;
    for (const Entry& entry : entries()) {
        if (!keys.contains(entry.key))
            entry.value.failUnknown("key", entry.key, keys);
        // Two equal keys would be read in two ways: operator[] takes the first, merged keeps the
        // last.
        if (seen.contains(entry.key))
            entry.value.fail("'" + entry.key + "' stands here twice");
        seen << entry.key;
    }
}

void YamlNode::fail(const QString& message) const {
    throw Fault(QString("%1:%2: %3").arg(file ? *file : QString()).arg(line).arg(message));
}

void YamlNode::failUnknown(const QString& what, const QString& name, const QStringList& known) const {
    QString message = "unknown " + what + " '" + name + "'";
    auto nearest = std::min_element(known.begin(), known.end(), [&](const QString& a, const QString& b) {
        return distance(name, a) < distance(name, b);
    });
    // The distance allowed is 1 for names of up to three letters, 2 for four to eight, and a third
    // of the length beyond that, so 12 letters allow 4. "widht" is 2 away from "width" and gets
    // the suggestion.
    if (nearest != known.end() && distance(name, *nearest) <= std::max<int>(name.size() > 3 ? 2 : 1, name.size() / 3))
        message += ", did you mean '" + *nearest + "'?";
    else if (known.size() <= 30)
        message += "; known are " + known.join(", ");
    fail(message);
}
