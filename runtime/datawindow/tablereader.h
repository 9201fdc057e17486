#pragma once

#include "runtime/datawindow/layoutreader.h"

// Columns side by side under their headings: grids, lists, and printed tables with what surrounds them.
class TableReader : public LayoutReader {
public:
    using LayoutReader::LayoutReader;

private:
    void placeFields() override;
    std::vector<LabelledField> columnsOnScreen();
    void ruleTable(Band headingBand, int headingGroup, const GridStyle& style);
    int readGroups();
    int placeLines(const YamlNode& node, Band band, int group, int top); // returns the lower edge
    void placeFooters();

    int tableWidth = 0;
};
