#pragma once

#include "runtime/database/yamlnode.h"
#include "runtime/datawindow/arrange.h"

// Reads how columns and computed values look. They wait in `fields` until they get a place.
class FieldReader {
protected:
    FieldReader(const YamlNode& root, Definition& definition);

    void readFields();

    void readLook(const YamlNode& node, LayoutObject& object);
    void readBandOf(const YamlNode& node, LayoutObject& object);
    Attribute attribute(const YamlNode& node); // a value or an expression
    Expression expression(const YamlNode& node);
    QString color(const YamlNode& node);
    QRect place(const YamlNode& node);
    LabelledField* find(const QString& name);
    QStringList fieldNames() const;

    static QString withoutColon(QString label);
    static LayoutObject textObject(const QString& name, const QString& text);
    static bool isRowNumber(const LayoutObject& object); // getrow()

    const YamlNode& root;
    Definition& definition;
    Layout& layout;
    const bool isForm, isPaper;

    std::vector<LabelledField> fields; // result columns first, then computed ones
    struct Footer {
        LayoutObject object;
        YamlNode under; // the column it stands below
    };
    std::vector<Footer> footers;
    std::map<QString, int> tabs; // as prescribed, by name

private:
    void readColumn(int number, const YamlNode& node);
    EditStyle readEditStyle(const YamlNode& node, const Definition::Column& column);
    EditStyle readList(const YamlNode& node, const Definition::Column& column);
    void readComputed();
    void readCurrentRow();
    Qt::Alignment align(const YamlNode& node);

    DefinitionScope scope;
};
