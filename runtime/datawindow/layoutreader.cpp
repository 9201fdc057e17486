/*
 * Builds the look of a DataWindow from its YAML definition. One pass runs in a fixed order: style
 * and paper, the fields, the free objects, the placing of the fields by the form or table reader,
 * then band heights and tab order. Later steps work on what earlier ones left in the layout: a
 * band without a height of its own reaches as far as its objects, and tab numbers follow the
 * drawing order. Names given to new objects are remembered, so that objects still outside the
 * layout do not collide.
 */
#include "runtime/datawindow/layoutreader.h"

#include "runtime/datawindow/formreader.h"
#include "runtime/datawindow/tablereader.h"

namespace {

constexpr const char* headingColor = "12639424"; // rgb(192,220,192)

// These serve twice: readInlineCell allows no other keys, and readCell takes a map with one entry
// for a column and its span unless the key is listed here. A key added here can therefore no
// longer be a column name in that short form.
const QStringList cellKeys = {"value", "label", "text", "name",    "span",  "format",  "align",  "size",
                              "bold",  "color", "tag",  "visible", "press", "picture", "button", "width"};
const QStringList objectKeys = {"text",    "value",  "line",       "rectangle", "picture", "button",
                                "report",  "name",   "band",       "at",        "under",   "size",
                                "bold",    "color",  "background", "align",     "border",  "tag",
                                "visible", "format", "arguments",  "thickness"};

} // namespace

// The table reader knows whether the definition is a form, so both readers are built, but readAll
// runs on just one of them.
void LayoutReader::read(const YamlNode& root, Definition& definition) {
    TableReader table(root, definition);
    FormReader form(root, definition);
    LayoutReader& reader = table.isForm ? static_cast<LayoutReader&>(form) : table;
    reader.readAll();
}

void LayoutReader::readAll() {
    layout.style = definition.kind == Definition::Composite            ? Layout::Composite
                   : isForm                                            ? Layout::Form
                   : isPaper || definition.kind == Definition::Tabular ? Layout::Tabular
                                                                       : Layout::Grid;
    layout.across = root["across"] ? root["across"].number() : 1;
    readPaper();
    // Fields come before objects: readValue looks its columns up among them, and freeName avoids
    // their names.
    readFields();
    readObjects();
    placeFields();
    // Must follow placeFields, because lowerEdge measures the objects that are in the layout by
    // now.
    readBands();
    setTabs();
}

// Tries the wanted name first, then counts up behind it: "t", "t_1", "t_2". Letter case makes no
// difference to the names given before.
QString LayoutReader::freeName(const QString& wanted) {
    QString name = wanted;
    for (int n = 1; given.contains(name.toLower()) || layout.find(name) || find(name); ++n)
        name = wanted + "_" + QString::number(n);
    // Remembered at once: the caller's object is not in the layout yet, and a second request would
    // get the same name.
    given << name.toLower();
    return name;
}

void LayoutReader::add(LayoutObject object, Band band, int group) {
    object.band = band;
    object.group = group;
    layout.objects.push_back(std::move(object));
}

// The node is either the plain words or a map with "text" and its look. Defaults are set before
// readLook, so that the definition can override them.
LayoutObject LayoutReader::title(int top, int width) {
    const YamlNode node = root["title"];
    if (node.isMap())
        node.allowKeys({"text", "size", "color", "bold", "align", "name", "at"});
    LayoutObject object = textObject("t_title", node.isMap() ? node["text"].text() : node.text());
    object.fontSize = isPaper ? 16 : 12;
    object.bold = true;
    if (isPaper)
        object.align = Qt::AlignHCenter | Qt::AlignVCenter;
    if (node.isMap()) {
        readLook(node, object);
        if (node["name"])
            object.name = node["name"].text();
    }
    // Leaves 36 units free on either side: a width of 1000 gives 928. Longer words win over the
    // width, so this has to come after readLook, which may change the font size.
    object.place = {36, top, std::max(width - 72, widthOf(object.text.value, object.fontSize) + 64), titleHeight};
    if (node["at"])
        object.place = place(node["at"]);
    return object;
}

FormLines LayoutReader::readLines(const YamlNode& node, bool onPaper) {
    FormLines lines;
    for (const YamlNode& line : node.items()) {
        lines.emplace_back();
        for (const YamlNode& cell : line.items())
            lines.back().push_back(readCell(cell, onPaper));
    }
    return lines;
}

// A cell is a column's name, a map from the name to its span, or a map that describes the cell
// itself. "{city: 3}" is the column city over three places, while "{text: Total}" goes to
// readInlineCell, as does a map with several entries.
FormCell LayoutReader::readCell(const YamlNode& node, bool onPaper) {
    FormCell cell;
    QString name = node.text(QString());
    if (node.isMap()) {
        const auto entries = node.entries();
        if (entries.size() != 1 || cellKeys.contains(entries[0].key))
            return readInlineCell(node);
        name = entries[0].key;
        cell.span = entries[0].value.number();
        if (cell.span < 1 || cell.span > 12)
            node.fail("a field takes 1 to 12 places");
    }
    // Leaves the places empty: the cell has a span but no field.
    if (name == "_")
        return cell;
    // Without a title in the definition the word is looked up as a column like any other name. The
    // place is cleared, so neither the default of title() nor an "at" counts in a line of cells.
    if (name == "title" && root["title"]) {
        cell.field = LabelledField{title(0, 0), {}, 0};
        cell.field->object.place = {};
        return cell;
    }
    const LabelledField* field = find(name);
    if (!field)
        node.failUnknown("column", name,
                         fieldNames() << "title"
                                      << "_");
    // A copy, so the changes below to visibility and alignment stay in this cell.
    cell.field = *field;
    LayoutObject& object = cell.field->object;
    // A hidden field without a label is shown once a line names it; one that has a label stays
    // hidden.
    if (!object.isShown() && !field->label.text.isSet())
        object.visible.value = "1";
    if (!onPaper)
        cell.field->label.align = Qt::AlignRight | Qt::AlignVCenter;
    else
        object.align = Qt::AlignLeft | (object.align & Qt::AlignVertical_Mask);
    return cell;
}

// What the cell holds is decided by the first key found, in the order press, button, value;
// otherwise it is text.
FormCell LayoutReader::readInlineCell(const YamlNode& node) {
    node.allowKeys(cellKeys);
    FormCell cell;
    cell.span = node["span"] ? node["span"].number() : 1;
    LabelledField field;
    LayoutObject& object = field.object;
    // Returns before readLook, so of the other keys only "text", "picture" and "span" have an
    // effect here.
    if (const YamlNode press = node["press"]) {
        object = textObject("button_" + press.text(), "");
        // The object itself has no words; caption and picture are kept under its name. Two places
        // with the same press text share one entry, and the later one replaces it.
        presses[object.name] = {node["text"].text(), node["picture"].text()};
        // Caption 200 units wide with a picture: 200 + (91 + 18) + 2 * 37 + 9 = 392.
        field.width =
            widthOf(node["text"].text()) + (node["picture"] ? pictureWidth + pictureGap : 0) + 2 * pressMargin + 9;
        cell.field = field;
        return cell;
    }
    if (const YamlNode button = node["button"]) {
        object = textObject(freeName("b"), button.text());
        object.kind = LayoutObject::Button;
        object.align = Qt::AlignHCenter | Qt::AlignVCenter;
    } else if (const YamlNode value = node["value"]) {
        object = readValue(value);
        object.align = Qt::AlignLeft | Qt::AlignVCenter;
        if (node["label"])
            field.label = textObject(freeName(object.name + "_t"), node["label"].text());
        // The label stands in for a tag; one given in the cell is read afterwards by readLook.
        if (object.tag.isEmpty())
            object.tag = withoutColon(field.label.text.value);
    } else {
        // A label without a value is plain text too.
        const QString text = node["text"] ? node["text"].text() : node["label"].text();
        object = textObject(freeName("t"), text);
    }
    readLook(node, object);
    // After readLook, so that the label takes the visibility the cell asks for.
    field.label.visible = object.visible;
    if (node["name"])
        object.name = node["name"].text();
    // An explicit width wins. Plain text is measured in its final font size; buttons and values
    // get 500.
    field.width = node["width"]                       ? node["width"].number()
                  : object.kind == LayoutObject::Text ? widthOf(object.text.value, object.fontSize) + 27
                                                      : 500;
    cell.field = field;
    return cell;
}

// A column shows as its field does; anything else is computed.
LayoutObject LayoutReader::readValue(const YamlNode& node) {
    LayoutObject object;
    // Only the bare name of a column counts. The copy keeps format and edit style but drops
    // visibility, background, place and border, which belong to the original's position, and is
    // for display only.
    if (const LabelledField* field = find(node.text().trimmed()); field && field->object.kind == LayoutObject::Column) {
        object = field->object;
        object.visible = {"1", {}};
        object.background = {};
        object.place = {};
        object.border = 0;
        object.edit.displayOnly = true;
    } else {
        object.kind = LayoutObject::Compute;
        object.name = "compute";
        object.text.expression = expression(node);
        object.align =
            (Any::isNumber(object.text.expression.type()) ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter;
    }
    // The original field holds its name already, so a second showing of city becomes "city_1".
    object.name = freeName(object.name);
    return object;
}

void LayoutReader::readObjects() {
    for (const YamlNode& node : root["objects"].items()) {
        const LayoutObject object = readObject(node);
        // Objects that stand under a column are kept apart with their node; they are not in the
        // layout yet when readObjects ends.
        if (node["under"])
            footers.push_back({object, node["under"]});
        else
            layout.objects.push_back(object);
    }
}

// The first key that matches decides the kind, with "value" before "text". Look, name and an
// explicit place are applied afterwards, the same way for every kind.
LayoutObject LayoutReader::readObject(const YamlNode& node) {
    node.allowKeys(objectKeys);
    LayoutObject object;
    if (node["value"]) {
        object = readValue(node["value"]);
    } else if (node["text"]) {
        object = textObject("t", node["text"].text());
    } else if (const YamlNode line = node["line"]) {
        object.kind = LayoutObject::Line;
        object.name = "l";
        const auto ends = line.numbers(4);
        // Corner and difference, not a normalized rectangle: [100, 50, 20, 50] gives x 100, y 50,
        // width -80 and height 0.
        object.place = {ends[0], ends[1], ends[2] - ends[0], ends[3] - ends[1]};
    } else if (const YamlNode rectangle = node["rectangle"]) {
        object.kind = LayoutObject::Rectangle;
        object.name = "r";
        object.place = place(rectangle);
    } else if (node["picture"]) {
        object.kind = LayoutObject::Picture;
        object.name = "p";
        object.text.value = node["picture"].text();
    } else if (node["button"]) {
        object.kind = LayoutObject::Button;
        object.name = "b";
        object.text.value = node["button"].text();
        object.align = Qt::AlignHCenter | Qt::AlignVCenter;
    } else if (node["report"]) {
        object.kind = LayoutObject::Report;
        object.name = node["report"].text();
        object.report = node["report"].text();
        for (const YamlNode& argument : node["arguments"].items())
            object.reportArguments.push_back(expression(argument));
    } else {
        node.fail("say what stands here: text, value, line, rectangle, picture, button or report");
    }
    readLook(node, object);
    // A name from the definition is taken as written; just the default ones are made unique.
    object.name = node["name"] ? node["name"].text() : freeName(object.name);
    if (node["thickness"])
        object.thickness = node["thickness"].number();
    // Overrides the place a line or rectangle brought along. Other kinds have none of their own
    // and must have "at" or "under".
    if (node["at"])
        object.place = place(node["at"]);
    else if (object.place.isNull() && !node["under"])
        node.fail("'" + object.name + "' needs a place, such as 'at: [10, 10, 400, 80]'");
    readBandOf(node, object);
    return object;
}

// Hidden objects do not count, and a band without visible objects gives 0.
int LayoutReader::lowerEdge(Band band, int group) const {
    int edge = 0;
    for (const LayoutObject& object : layout.objects) {
        if (object.band == band && object.group == group && object.isShown())
            edge = std::max(edge, object.place.y() + object.place.height());
    }
    return edge;
}

// The height comes from the node if it is written there, else from what is set already, else from
// the contents. With contents of 80, "height: 120" gives 120.
void LayoutReader::readBand(const YamlNode& node, BandLayout& band, int contents) {
    if (!band.height)
        band.height = contents;
    if (!node.isMap())
        return;
    if (node["height"])
        band.height = node["height"].number();
    if (node["color"])
        band.color = {color(node["color"]), {}};
}

void LayoutReader::readBands() {
    if (layout.style == Layout::Grid && !root["heading"]["color"])
        layout.header.color.value = headingColor;
    readBand(root["heading"], layout.header, 0);
    // A heading is never lower than its objects: 60 in the definition with objects down to 104
    // gives 104. The detail band, by contrast, keeps a smaller height when one is written.
    layout.header.height = std::max(layout.header.height, lowerEdge(Band::Header));
    readBand(root["detail"], layout.detail, lowerEdge(Band::Detail));
    layout.footer.height = lowerEdge(Band::Footer);
    layout.summary.height = lowerEdge(Band::Summary);
    int level = 0;
    for (const YamlNode& node : root["groups"].items()) {
        // The index counts from 0 and the level from 1, hence the increment before lowerEdge is
        // asked. The groups must already be in the layout, one for each node.
        Layout::Group& group = layout.groups[size_t(level++)];
        readBand(node["header"], group.header, lowerEdge(Band::GroupHeader, level));
        readBand(node["trailer"], group.trailer, lowerEdge(Band::GroupTrailer, level));
    }
}

// Leaving the size empty means A4, so that word sets nothing; any other word is refused.
void LayoutReader::readPaper() {
    const YamlNode paper = root["paper"];
    if (!paper)
        return;
    paper.allowKeys({"size", "landscape"});
    if (paper["size"].isList()) {
        const auto size = paper["size"].numbers(2);
        layout.paper = {0, 0, size[0], size[1]};
    } else if (paper["size"] && paper["size"].text() != "A4") {
        paper["size"].fail("write A4 or [width, height] in units");
    }
    layout.landscape = paper["landscape"].flag();
}

// Reading order, unless the definition prescribes another.
void LayoutReader::setTabs() {
    // Where nothing is entered, each tab stays 0, even a prescribed one.
    const bool none = definition.kind == Definition::List || isPaper || definition.kind == Definition::Store ||
                      root["readonly"].flag();
    int tab = 0;
    for (LayoutObject& object : layout.objects) {
        if (object.kind != LayoutObject::Column || none)
            continue;
        // A prescribed number does not move the counter: for a, b with 5 prescribed, and c, the
        // tabs are 10, 5 and 20. A hidden column without one stays at 0 and uses up no number.
        const auto prescribed = tabs.find(object.name);
        if (prescribed != tabs.end())
            object.tab = prescribed->second;
        else if (object.isShown())
            object.tab = tab += 10;
    }
}
