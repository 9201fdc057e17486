#pragma once

#include <QString>
#include <QStringList>
#include <memory>
#include <vector>
#include <yaml-cpp/yaml.h>

// A place in a YAML file. What is wrong there is thrown as a Fault with file, line and remedy.
class YamlNode {
public:
    YamlNode() = default; // not there
    YamlNode(const YamlNode&) = default;
    YamlNode& operator=(const YamlNode&) = delete; // yaml-cpp would change the document
    static YamlNode parse(const QString& yaml, const QString& file);

    bool isSet() const { return node.IsDefined(); }
    bool isNull() const { return !isSet() || node.IsNull(); }
    bool isText() const { return isSet() && node.IsScalar(); }
    bool isList() const { return isSet() && node.IsSequence(); }
    bool isMap() const { return isSet() && node.IsMap(); }
    explicit operator bool() const { return isSet(); }

    QString text() const;                         // "" when null
    QString text(const QString& otherwise) const; // when it isn't a single value
    int number() const;
    bool flag() const; // false when it isn't there
    std::vector<int> numbers(size_t count) const;

    YamlNode operator[](const QString& key) const;
    std::vector<YamlNode> items() const; // a single value is a list of one
    struct Entry;
    std::vector<Entry> entries() const;
    YamlNode changing(const YamlNode& base) const; // the base with what is said here in place of its own
    void allowKeys(const QStringList& keys) const;

    [[noreturn]] void fail(const QString& message) const;
    // fail() with "did you mean …?" when one of `known` is similar
    [[noreturn]] void failUnknown(const QString& what, const QString& name, const QStringList& known) const;

private:
    YamlNode(const YAML::Node& node, const std::shared_ptr<QString>& file, int line);

    YAML::Node node{YAML::NodeType::Undefined};
    std::shared_ptr<QString> file;
    int line = 1;
};

struct YamlNode::Entry {
    QString key;
    YamlNode value;
};
