/*
 * Builds the layout of a table from its YAML description: columns are chosen and put side by side,
 * and headings, rows, totals and free lines are spread over the bands. placeFields() drives the
 * rest, and its steps build on objects added before: lowerEdge() tells how far a band is filled,
 * and layout.find() gives the column under which a total stands. The steps share tableWidth, which
 * on paper is set before the first line is placed and may grow once the grid is arranged.
 */
#include "runtime/datawindow/tablereader.h"

#include "runtime/values/fault.h"

// With a "screen" list the named columns come first, in its order, and the rest follow hidden
// instead of being dropped. Without one the order of the fields stays, but for the row number.
std::vector<LabelledField> TableReader::columnsOnScreen() {
    std::vector<LabelledField> shown;
    std::vector<LabelledField> rest = fields;
    if (const YamlNode screen = root["screen"]) {
        for (const YamlNode& name : screen.items()) {
            const LabelledField* field = find(name.text());
            if (!field)
                name.failUnknown("column", name.text(), fieldNames());
            shown.push_back(*field);
            // Naming a hidden column is enough to show it, unless the text of its label is set.
            if (shown.back().object.visible.value == "0" && !shown.back().label.text.isSet())
                shown.back().object.visible.value = "1";
            std::erase_if(rest, [&](const LabelledField& one) { return one.object.name == field->object.name; });
        }
        for (LabelledField& field : rest)
            field.object.visible = field.label.visible = {"0", {}};
    } else {
        // The row number stands in front.
        std::stable_partition(rest.begin(), rest.end(),
                              [](const LabelledField& field) { return isRowNumber(field.object); });
    }
    shown.insert(shown.end(), rest.begin(), rest.end());
    return shown;
}

void TableReader::placeFields() {
    std::vector<LabelledField> columns = columnsOnScreen();
    GridStyle style;
    const bool isList = definition.kind == Definition::List;
    style.headings = root["heading"] ? root["heading"].text("") != "none" : !isList;
    // The shown column with the most lines sets the height of all rows: three lines add two
    // textLine. A height under "detail" replaces this.
    for (const LabelledField& column : columns)
        if (column.object.isShown())
            style.rowHeight =
                std::max(style.rowHeight, GridStyle().rowHeight + (column.object.edit.lines - 1) * textLine);
    if (root["detail"]["height"])
        style.rowHeight = root["detail"]["height"].number();
    // Two lines give 32 + 2 * 64 = 160. A height given as well wins, since it is read afterwards.
    if (root["heading"]["lines"])
        style.headingHeight = 32 + root["heading"]["lines"].number() * 64;
    if (root["heading"]["height"])
        style.headingHeight = root["heading"]["height"].number();

    int wanted = 0;
    for (LabelledField& column : columns) {
        column.label.follows = column.object.name;
        column.label.align = isPaper ? Qt::AlignHCenter | Qt::AlignVCenter : column.object.align;
        column.label.bold = isPaper;
        if (column.object.isShown())
            wanted += std::max(column.width, widthOf(column.label.text.value) + 55);
    }
    if (isPaper) {
        // Unless the description decides, a table is turned only when it is more than a tenth too
        // wide for upright paper; paper with a width of its own isn't turned.
        if (!root["paper"]["landscape"])
            layout.landscape = !layout.paper.width() && wanted > uprightWidth * 1.1;
        tableWidth = style.width = layout.paper.width()
                                       ? layout.paper.width() - layout.margins.left() - layout.margins.right()
                                   : layout.landscape ? acrossWidth
                                                      : uprightWidth;
    }

    int top = 0;
    if (root["title"]) {
        add(title(12, tableWidth), Band::Header);
        top = titleHeight + 24;
    }
    top = placeLines(root["head"], Band::Header, 0, top);
    Band headingBand = Band::Header;
    // The groups are read before the grid is arranged, because the headings stand below whatever
    // the header of their group already holds.
    const int headingGroup = readGroups();
    if (headingGroup) {
        headingBand = Band::GroupHeader;
        top = lowerEdge(headingBand, headingGroup);
    }
    style.headingTop = top;

    std::vector<LayoutObject> placed;
    const int width = arrangeGrid(placed, std::move(columns), style);
    tableWidth = std::max(tableWidth, width);
    // Headings are told from cells by follows, which was set on the labels above. Cells go to the
    // rows, headings to their own band.
    for (const LayoutObject& object : placed) {
        if (object.follows.isEmpty())
            add(object, Band::Detail);
    }
    for (int n = 0; n < layout.across; ++n) {
        // The heading is a copy, so each round starts from the first place and name. With three
        // across, "name" is followed by "name_2" and "name_3", each a layout width further right.
        for (LayoutObject heading : placed) {
            if (heading.follows.isEmpty())
                continue;
            heading.place.translate(n * layout.width(), 0);
            heading.name += n ? "_" + QString::number(n + 1) : QString();
            add(heading, headingBand, headingGroup);
        }
    }
    if (isPaper)
        ruleTable(headingBand, headingGroup, style);

    // Needs the columns in the layout. The lines for foot and closing come after it, since the
    // totals may already fill the upper part of either band.
    placeFooters();
    placeLines(root["foot"], Band::Footer, 0, lowerEdge(Band::Footer));
    placeLines(root["closing"], Band::Summary, 0, lowerEdge(Band::Summary));
    layout.detail.height = std::max(style.rowHeight, lowerEdge(Band::Detail));
}

// Lines around the cells of headings and rows, each inside its band.
void TableReader::ruleTable(Band headingBand, int headingGroup, const GridStyle& style) {
    constexpr int pixelAcross = 5, pixelDown = 4;
    auto rule = [&](Band band, int group, int x, int y, int width, int height) {
        LayoutObject line;
        line.kind = LayoutObject::Line;
        line.place = {x, y, width, height};
        add(line, band, group);
    };
    // Gathered before any line is drawn, as the lines go into layout.objects too. The last edge
    // serves as the right end of the table, so the cells have to be listed from left to right.
    std::vector<int> edges{0};
    for (const LayoutObject& object : layout.objects) {
        if (object.kind != LayoutObject::Report && object.band == Band::Detail && object.isShown())
            edges.push_back(std::min(object.place.x() + object.place.width(), tableWidth - pixelAcross));
    }
    if (edges.size() == 1)
        return;
    if (style.headings) {
        rule(headingBand, headingGroup, 0, style.headingTop, edges.back(), 0);
        rule(headingBand, headingGroup, 0, style.headingTop + style.headingHeight - pixelDown, edges.back(), 0);
    }
    for (int x : edges) {
        if (style.headings)
            rule(headingBand, headingGroup, x, style.headingTop, 0, style.headingHeight - pixelDown);
        // With a row height of 80 this runs from -4 to 76, where the line below the row is drawn.
        rule(Band::Detail, 0, x, -pixelDown, 0, style.rowHeight); // from the line above
    }
    rule(Band::Detail, 0, 0, style.rowHeight - pixelDown, edges.back(), 0);
    // Rows that don't follow their headings need a line above the first one.
    const int groups = int(layout.groups.size());
    // This is so when the headings stand on the page or in an outer group, and the innermost
    // header has something in it.
    if (headingGroup < groups && lowerEdge(Band::GroupHeader, groups))
        rule(Band::GroupHeader, groups, 0, lowerEdge(Band::GroupHeader, groups) - pixelDown, edges.back(), 0);
}

// On paper the totals stand once, after the last row, unless they are to be on every page.
void TableReader::placeFooters() {
    if (const YamlNode totals = root["totals"]; totals && totals.text() != "repeated")
        totals.failUnknown("place of totals", totals.text(), {"repeated"});
    for (Footer& footer : footers) {
        const LayoutObject* column = layout.find(footer.under.text());
        if (!column)
            footer.under.failUnknown("column", footer.under.text(), fieldNames());
        LayoutObject& object = footer.object;
        object.follows = column->name;
        // A total aligned to the right looks like the numbers above it unless it brings its own
        // format.
        if (object.format.isEmpty() && object.align & Qt::AlignRight)
            object.format = column->format;
        // A sentence may use the room up to the next one.
        int right = column->place.x() + column->place.width();
        // For a column from 100 to 300 and another footer at 600, next becomes 600 and the wish is
        // 100 + 800 = 900, so the text ends at 600.
        if (object.align & Qt::AlignLeft) {
            int next = std::max(tableWidth, right);
            for (const Footer& other : footers) {
                const LayoutObject* its = layout.find(other.under.text());
                if (its && its->place.x() > column->place.x())
                    next = std::min(next, its->place.x());
            }
            right = std::min(next, std::max(right, column->place.x() + 800));
        }
        object.place = QRect(column->place.x(), 0, right - column->place.x(), 88);
        add(object, isPaper && !root["totals"] ? Band::Summary : Band::Footer);
    }
}

// Returns the level whose header carries the headings, 0: the page's.
int TableReader::readGroups() {
    int headings = 0;
    for (const YamlNode& node : root["groups"].items()) {
        node.allowKeys({"by", "header", "trailer"});
        Layout::Group group;
        for (const YamlNode& name : node["by"].items()) {
            group.by.push_back(definition.column(name.text()));
            if (!group.by.back())
                name.failUnknown("column", name.text(), fieldNames());
        }
        // Added before its lines are placed, because the level is the count of groups so far: the
        // first one listed is level 1.
        layout.groups.push_back(group);
        const int level = int(layout.groups.size());
        for (const auto& [key, band] :
             {std::pair("header", Band::GroupHeader), std::pair("trailer", Band::GroupTrailer)}) {
            const YamlNode part = node[key];
            if (part.isMap())
                part.allowKeys({"lines", "headings", "height", "color"});
            placeLines(part.isMap() ? part["lines"] : part, band, level, 0);
            // Where several parts ask for the headings, the last one read gets them.
            if (part["headings"].flag())
                headings = level;
        }
    }
    return headings;
}

int TableReader::placeLines(const YamlNode& node, Band band, int group, int top) {
    // Nothing to place leaves the edge as it was, without any margin, so callers needn't check for
    // a missing node.
    if (node.items().empty())
        return top;
    FormStyle style;
    style.top = top + (band == Band::GroupHeader ? 28 : 8);
    style.left = 0;
    style.width = tableWidth;
    style.fieldHeight = 76;
    style.gap = band == Band::Summary ? 28 : 4; // room to sign
    style.lastFills = true;
    FormLines lines = readLines(node, true);
    std::vector<LayoutObject> placed;
    int edge = top;
    try {
        edge = arrangeForm(placed, std::move(lines), style);
    } catch (const Fault& fault) {
        // The fault is raised anew through the node whose lines didn't fit the form.
        node.fail(fault.text());
    }
    for (LayoutObject& object : placed) {
        // Moved only after the form is arranged, so the lower edge that is returned doesn't
        // change.
        if (object.edit.lines > 1)
            object.place.translate(0, -12); // the first line stands beside the label
        add(object, band, group);
    }
    return edge + 8;
}
