#pragma once

#include "runtime/database/yamlnode.h"
#include "runtime/datawindow/arrange.h"

// Reads how an object looks; its columns must be known.
class LayoutReader {
public:
    LayoutReader(const YamlNode& root, Definition& definition);

    void read();

private:
    // Fields wait in `fields` until they get a place.
    void readColumn(int number, const YamlNode& node);
    void readComputed();
    void readLook(const YamlNode& node, LayoutObject& object);
    EditStyle readEditStyle(const YamlNode& node, const Definition::Column& column);
    EditStyle readList(const YamlNode& node, const Definition::Column& column);
    void readCurrentRow();

    void placeTable();
    void ruleTable(Band headingBand, int headingGroup, const GridStyle& style);
    void placeFooters();
    int readGroups();
    // Lines of texts and values around a printed table; returns the lower edge.
    int placeLines(const YamlNode& node, Band band, int group, int top);
    std::vector<Field> columnsOnScreen();

    void placeForm();
    Lines usualLines();
    Lines readLines(const YamlNode& node, bool onPaper);
    Cell readCell(const YamlNode& node, bool onPaper);
    Cell readInlineCell(const YamlNode& node);
    LayoutObject readValue(const YamlNode& node);

    void readObjects();
    LayoutObject readObject(const YamlNode& node);
    void readBandOf(const YamlNode& node, LayoutObject& object);
    void readBand(const YamlNode& node, BandLayout& band, int contents);
    void readBands();
    void readPaper();
    void setTabs();
    LayoutObject title(int top, int width);
    int lowerEdge(Band band, int group = 0) const;

    Attribute attribute(const YamlNode& node);
    QString color(const YamlNode& node);
    Expression expression(const YamlNode& node);
    QRect place(const YamlNode& node);
    Qt::Alignment align(const YamlNode& node);
    Field* find(const QString& name);
    QStringList fieldNames() const;
    QString freeName(const QString& wanted);
    void add(LayoutObject object, Band band, int group = 0);

    const YamlNode& root;
    Definition& definition;
    Layout& layout;
    DefinitionScope scope;
    const bool isForm, isPaper;

    std::vector<Field> fields; // result columns first, then computed ones
    struct Footer {
        LayoutObject object;
        YamlNode under; // the column it stands below
    };
    std::vector<Footer> footers;
    std::map<QString, int> tabs; // as prescribed, by name
    int tableWidth = 0;
};
