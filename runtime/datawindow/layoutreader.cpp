#include "runtime/datawindow/layoutreader.h"

#include "runtime/values/fault.h"

#include <QRegularExpression>

namespace {

// Printable area of an A4 sheet in units, upright and across.
constexpr int uprightWidth = 3282, acrossWidth = 4786;
constexpr int headingHeight = 96, titleHeight = 104;
constexpr const char* headingColor = "12639424"; // rgb(192,220,192)

const QStringList cellKeys = {"value", "label", "text", "name",    "span",  "format",  "align",  "size", "bold",
                              "color", "font",  "tag",  "visible", "press", "picture", "button", "width"};
const QStringList objectKeys = {"text",   "value", "line",    "rectangle", "picture",    "button",
                                "report", "name",  "band",    "group",     "at",         "under",
                                "size",   "bold",  "font",    "color",     "background", "align",
                                "border", "tag",   "visible", "format",    "arguments",  "thickness"};

bool isYes(const YamlNode& node) { return node && node.flag(); }

bool isNumber(const Definition::Column& column) {
    return column.type == Schema::Integer || column.type == Schema::Amount;
}

bool isNumber(const Expression& expression) {
    return expression.type() == Any::LongType || expression.type() == Any::DecimalType ||
           expression.type() == Any::DoubleType;
}

QString withoutColon(QString label) {
    label = label.trimmed();
    while (label.endsWith(':') || label.endsWith(QChar(0xFF1A)))
        label.chop(1);
    return label;
}

LayoutObject textObject(const QString& name, const QString& text) {
    LayoutObject object;
    object.name = name;
    object.text.value = text;
    object.align = Qt::AlignLeft | Qt::AlignVCenter;
    return object;
}

} // namespace

LayoutReader::LayoutReader(const YamlNode& root, Definition& definition)
    : root(root), definition(definition), layout(definition.layout), scope(definition),
      isForm(definition.kind == Definition::Form || definition.kind == Definition::Panel ||
             (root["screen"].isList() && root["screen"].items().front().isList())),
      isPaper(definition.kind == Definition::Print) {}

void LayoutReader::read() {
    layout.style = definition.kind == Definition::Composite            ? Layout::Composite
                   : isForm                                            ? Layout::Form
                   : isPaper || definition.kind == Definition::Tabular ? Layout::Tabular
                                                                       : Layout::Grid;
    layout.across = root["across"] ? root["across"].number() : 1;
    readPaper();
    readComputed();
    const auto computed = std::exchange(fields, {});
    int number = 0;
    for (const auto& [name, node] : root["columns"].entries())
        readColumn(++number, node);
    fields.insert(fields.end(), computed.begin(), computed.end());
    readCurrentRow();

    readObjects();
    if (isForm)
        placeForm();
    else
        placeTable();
    readBands();
    setTabs();
}

// Texts and expressions

Attribute LayoutReader::attribute(const YamlNode& node) {
    const QString text = node.text().trimmed();
    if (text.isEmpty())
        return {};
    if (text == "true" || text == "false")
        return {text == "true" ? "1" : "0", {}};
    if (const auto color = parseColor(text))
        return {QString::number(*color), {}};
    return {"", expression(node)};
}

Expression LayoutReader::expression(const YamlNode& node) {
    try {
        return Expression(node.text(), scope);
    } catch (const Fault& fault) {
        node.fail("'" + node.text() + "': " + fault.text());
    }
}

QString LayoutReader::color(const YamlNode& node) {
    const auto color = parseColor(node.text());
    if (!color)
        node.fail("'" + node.text() + "' is no colour; write \"rgb(192,220,192)\", a number or a name such as red");
    return QString::number(*color);
}

QRect LayoutReader::place(const YamlNode& node) {
    const auto numbers = node.numbers(4);
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

Qt::Alignment LayoutReader::align(const YamlNode& node) {
    const QStringList names = {"left", "center", "right"};
    if (!names.contains(node.text()))
        node.failUnknown("alignment", node.text(), names);
    constexpr Qt::Alignment all[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    return all[names.indexOf(node.text())] | Qt::AlignVCenter;
}

QString LayoutReader::freeName(const QString& wanted) {
    QString name = wanted;
    for (int n = 1; layout.find(name); ++n)
        name = wanted + "_" + QString::number(n);
    return name;
}

Field* LayoutReader::find(const QString& name) {
    for (Field& field : fields) {
        if (field.object.name.compare(name, Qt::CaseInsensitive) == 0)
            return &field;
    }
    return nullptr;
}

QStringList LayoutReader::fieldNames() const {
    QStringList names;
    for (const Field& field : fields)
        names << field.object.name;
    return names;
}

void LayoutReader::add(LayoutObject object, Band band, int group) {
    object.band = band;
    object.group = group;
    layout.objects.push_back(std::move(object));
}

// Fields

void LayoutReader::readLook(const YamlNode& node, LayoutObject& object) {
    if (node["size"])
        object.fontSize = node["size"].number();
    if (node["bold"])
        object.bold = node["bold"].flag();
    if (node["font"])
        object.font = node["font"].text();
    if (node["align"])
        object.align = align(node["align"]);
    if (node["border"])
        object.border = node["border"].number();
    if (node["format"])
        object.format = node["format"].text();
    if (node["tag"])
        object.tag = node["tag"].text();
    if (node["color"])
        object.color = attribute(node["color"]);
    if (node["background"])
        object.background = attribute(node["background"]);
    if (node["visible"])
        object.visible = attribute(node["visible"]);
}

void LayoutReader::readColumn(int number, const YamlNode& node) {
    const Definition::Column& column = definition.columns[size_t(number) - 1];
    const YamlNode heading = node.isMap() ? node["heading"] : node;
    const bool hasField = heading.isText() || node["at"];

    Field field;
    LayoutObject& object = field.object;
    object.kind = LayoutObject::Column;
    object.name = column.name;
    object.column = number;
    object.edit = readEditStyle(node, column);
    object.align = (isNumber(column) && object.edit.kind != EditStyle::Codes ? Qt::AlignRight : Qt::AlignLeft);
    if (object.edit.kind == EditStyle::CheckBox && object.edit.text.isEmpty() && !isForm)
        object.align = Qt::AlignHCenter;
    object.align |= object.edit.lines > 1 ? Qt::AlignTop : Qt::AlignVCenter;
    object.border =
        isForm && !isPaper && object.edit.kind != EditStyle::CheckBox && object.edit.kind != EditStyle::Radio ? 5 : 0;
    object.required = column.required;
    object.isPicture = isYes(node["picture"]);
    object.tag = withoutColon(heading.text());
    if (!hasField)
        object.visible.value = "0";
    readLook(node, object);
    if (node["protect"])
        object.protect = attribute(node["protect"]);
    object.edit.displayOnly = isYes(node["readonly"]);
    if (node["tab"])
        tabs[column.name] = node["tab"].number();
    if (node["at"])
        object.place = place(node["at"]);
    field.width = node["width"] ? node["width"].number() : widthOf(column, object);
    if (node["width"] && !isForm && !node["at"])
        object.place.setWidth(field.width);

    if (!heading.text().isEmpty()) {
        field.label = textObject(column.name + "_t", heading.text());
        field.label.visible = object.visible;
        if (node["label_at"])
            field.label.place = place(node["label_at"]);
    }
    fields.push_back(field);
}

EditStyle LayoutReader::readEditStyle(const YamlNode& node, const Definition::Column& column) {
    EditStyle edit;
    if (const YamlNode check = node["check"]) {
        edit.kind = EditStyle::CheckBox;
        if (check.isMap()) {
            check.allowKeys({"text", "on", "off"});
            edit.on = check["on"] ? check["on"].text() : "1";
            edit.off = check["off"] ? check["off"].text() : "0";
            edit.text = check["text"].text();
        } else {
            edit.text = check.text();
        }
    } else if (const YamlNode codes = node["codes"] ? node["codes"] : node["radio"]) {
        edit.kind = node["codes"] ? EditStyle::Codes : EditStyle::Radio;
        if (codes.isMap()) {
            for (const auto& [stored, shown] : codes.entries())
                edit.codes.push_back({shown.text(), stored});
        } else {
            for (const YamlNode& both : codes.items())
                edit.codes.push_back({both.text(), both.text()});
        }
        if (edit.kind == EditStyle::Radio)
            edit.lines = int(edit.codes.size());
    } else if (node["list"]) {
        edit = readList(node["list"], column);
    } else if (const YamlNode mask = node["mask"]) {
        edit.upper = mask.text().count('!') == mask.text().size();
        edit.kind = edit.upper ? EditStyle::Edit : EditStyle::Mask;
        edit.mask = edit.upper ? "" : mask.text();
    }
    if (node["lines"])
        edit.lines = node["lines"].number();
    return edit;
}

EditStyle LayoutReader::readList(const YamlNode& node, const Definition::Column& column) {
    EditStyle edit;
    edit.kind = EditStyle::List;
    if (!node.isMap()) {
        edit.list = node.text();
    } else {
        node.allowKeys({"object", "show", "store", "width", "typing", "script"});
        edit.list = node["object"].text();
        edit.show = node["show"].text();
        edit.store = node["store"].text();
        edit.listWidth = node["width"] ? node["width"].number() : 100;
        edit.typing = isYes(node["typing"]);
        edit.filledByScript = isYes(node["script"]);
    }
    const auto list = Definition::find(edit.list);
    if (!list) // of a library that isn't loaded
        return edit;
    if (edit.store.isEmpty())
        edit.store = edit.show;
    if (edit.store.isEmpty() && list->column(column.name))
        edit.store = column.name;
    for (const LayoutObject& object : list->layout.objects) {
        if (edit.store.isEmpty() && object.kind == LayoutObject::Column && object.isShown())
            edit.store = object.name;
    }
    if (edit.show.isEmpty())
        edit.show = edit.store;
    for (const QString& name : {edit.show, edit.store}) {
        QStringList known;
        for (const Definition::Column& one : list->columns)
            known << one.name;
        if (!list->column(name))
            node.failUnknown("column of " + list->name, name, known);
    }
    return edit;
}

void LayoutReader::readComputed() {
    for (const auto& [name, node] : root["computed"].entries()) {
        if (definition.column(name))
            node.fail("there is a column '" + name + "' already");
        if (!node.isMap() || !node["value"])
            node.fail("'" + name + "' needs a value, such as 'value: sum(bcje for all)'");
        node.allowKeys({"value", "heading", "under", "band", "group", "at", "width", "format", "align", "size", "bold",
                        "font", "color", "background", "visible", "tag", "border"});
        Field field;
        LayoutObject& object = field.object;
        object.kind = LayoutObject::Compute;
        object.name = name;
        object.text.expression = expression(node["value"]);
        object.align = (isNumber(object.text.expression) ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter;
        scope.add(name, {0, object.text.expression.type(), false});
        object.tag = withoutColon(node["heading"].text());
        readLook(node, object);
        if (node["under"]) {
            footers.push_back({object, node["under"]});
            continue;
        }
        if (node["at"])
            object.place = place(node["at"]);
        if (node["band"] || (!node["heading"] && node["at"])) {
            readBandOf(node, object);
            layout.objects.push_back(object);
            continue;
        }
        const bool isRowNumber = object.text.expression.text().simplified().toLower() == "getrow()";
        field.width = node["width"] ? node["width"].number() : widthOf(QString(isRowNumber ? 5 : 10, '0')) + 55;
        if (node["heading"]) {
            field.label = textObject(name + "_t", node["heading"].text());
            field.label.visible = object.visible;
        } else {
            object.visible.value = "0"; // unless `screen` names it
        }
        fields.push_back(field);
    }
}

void LayoutReader::readCurrentRow() {
    const YamlNode current = root["current"];
    if (!current)
        return;
    static const QHash<QString, QString> colors = {{"blue", "rgb(102,147,251)"}, {"teal", "rgb(32,178,190)"}};
    QString here = current.isMap() ? current["color"].text() : current.text();
    here = colors.value(here, here);
    QStringList stripes = {"rgb(255,255,255)"};
    QStringList except;
    if (current.isMap()) {
        current.allowKeys({"color", "except", "stripes"});
        for (const YamlNode& name : current["except"].items()) {
            if (!find(name.text()))
                name.failUnknown("column", name.text(), fieldNames());
            except << name.text().toLower();
        }
        if (const auto own = current["stripes"].items(); !own.empty()) {
            if (own.size() != 2)
                current["stripes"].fail("two colours are expected here, of odd and of even rows");
            stripes = {own[0].text(), own[1].text()};
        }
    }
    if (!parseColor(here))
        current.fail("'" + here + "' is no colour; write blue, teal or \"rgb(255,240,194)\"");
    const QString others = stripes.size() == 1 ? stripes[0] : "if(mod(getrow(),2)=1," + stripes.join(',') + ")";
    const Expression background("if(getrow()=currentrow()," + here + "," + others + ")", scope);
    for (Field& field : fields) {
        if (!field.object.background.isSet() && !except.contains(field.object.name.toLower()))
            field.object.background.expression = background;
    }
}

// Tables: grids, lists and what is printed as one

std::vector<Field> LayoutReader::columnsOnScreen() {
    std::vector<Field> shown;
    std::vector<Field> rest = fields;
    if (const YamlNode screen = root["screen"]) {
        for (const YamlNode& name : screen.items()) {
            const Field* field = find(name.text());
            if (!field)
                name.failUnknown("column", name.text(), fieldNames());
            shown.push_back(*field);
            if (shown.back().object.visible.value == "0" && !shown.back().label.text.isSet())
                shown.back().object.visible.value = "1";
            std::erase_if(rest, [&](const Field& one) { return one.object.name == field->object.name; });
        }
        for (Field& field : rest)
            field.object.visible = field.label.visible = {"0", {}};
    } else {
        // The row number stands in front.
        std::stable_partition(rest.begin(), rest.end(), [](const Field& field) {
            return field.object.text.expression.text().simplified().toLower() == "getrow()";
        });
    }
    shown.insert(shown.end(), rest.begin(), rest.end());
    return shown;
}

LayoutObject LayoutReader::title(int top, int width) {
    const YamlNode node = root["title"];
    if (node.isMap())
        node.allowKeys({"text", "size", "color", "bold", "font", "align", "name", "at"});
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
    object.place = {36, top, std::max(width - 72, widthOf(object.text.value, object.fontSize) + 64), titleHeight};
    if (node["at"])
        object.place = place(node["at"]);
    return object;
}

void LayoutReader::placeTable() {
    std::vector<Field> columns = columnsOnScreen();
    GridStyle style;
    const bool isList = definition.kind == Definition::List;
    style.headings = root["heading"].text(isList ? "none" : "") != "none";
    if (root["detail"]["height"])
        style.rowHeight = root["detail"]["height"].number();
    if (root["heading"]["lines"])
        style.headingHeight = 32 + root["heading"]["lines"].number() * 64;

    int wanted = 0;
    for (Field& column : columns) {
        column.label.follows = column.object.name;
        column.label.align = isPaper ? Qt::AlignHCenter | Qt::AlignVCenter : column.object.align;
        column.label.bold = isPaper;
        if (column.object.isShown())
            wanted += std::max(column.width, widthOf(column.label.text.value) + 55);
    }
    if (isPaper) {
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
    const int headingGroup = readGroups();
    if (headingGroup) {
        headingBand = Band::GroupHeader;
        top = lowerEdge(headingBand, headingGroup);
    }
    style.headingTop = top;

    std::vector<LayoutObject> placed;
    const int width = arrangeGrid(placed, std::move(columns), style);
    tableWidth = std::max(tableWidth, width);
    if (layout.across > 1)
        layout.rowWidth = width + 64;
    for (const LayoutObject& object : placed) {
        if (object.follows.isEmpty()) {
            add(object, Band::Detail);
            continue;
        }
        add(object, headingBand, headingGroup);
        for (int n = 1; n < layout.across; ++n) {
            LayoutObject again = object;
            again.name += "_" + QString::number(n + 1);
            again.place.translate(n * layout.rowWidth, 0);
            add(again, headingBand, headingGroup);
        }
    }
    if (isPaper)
        ruleTable(headingBand, headingGroup, style);

    placeFooters();
    placeLines(root["foot"], Band::Footer, 0, lowerEdge(Band::Footer));
    placeLines(root["closing"], Band::Summary, 0, lowerEdge(Band::Summary));
    layout.detail.height = style.rowHeight;
}

// Lines around the cells of headings and rows.
void LayoutReader::ruleTable(Band headingBand, int headingGroup, const GridStyle& style) {
    auto rule = [&](Band band, int group, int x1, int y1, int x2, int y2) {
        LayoutObject line;
        line.kind = LayoutObject::Line;
        line.place = QRect(QPoint(x1, y1), QPoint(x2, y2));
        add(line, band, group);
    };
    std::vector<int> edges{0};
    for (const LayoutObject& object : layout.objects) {
        if (object.band == Band::Detail && object.isShown())
            edges.push_back(object.place.x() + object.place.width());
    }
    const int top = style.headingTop, bottom = top + style.headingHeight;
    if (style.headings) {
        rule(headingBand, headingGroup, 0, top, tableWidth, top);
        rule(headingBand, headingGroup, 0, bottom, tableWidth, bottom);
        for (int x : edges)
            rule(headingBand, headingGroup, x, top, x, bottom);
    }
    for (int x : edges)
        rule(Band::Detail, 0, x, 0, x, style.rowHeight);
    rule(Band::Detail, 0, 0, style.rowHeight, tableWidth, style.rowHeight);
}

void LayoutReader::placeFooters() {
    for (Footer& footer : footers) {
        const LayoutObject* column = layout.find(footer.under.text());
        if (!column)
            footer.under.failUnknown("column", footer.under.text(), fieldNames());
        LayoutObject& object = footer.object;
        object.follows = column->name;
        if (object.format.isEmpty() && object.align & Qt::AlignRight)
            object.format = column->format;
        // A sentence may use the room up to the next one.
        int right = column->place.x() + column->place.width();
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
        add(object, Band::Footer);
    }
}

// Returns the level whose header carries the headings, 0: the page's.
int LayoutReader::readGroups() {
    int headings = 0;
    for (const YamlNode& node : root["groups"].items()) {
        node.allowKeys({"by", "header", "trailer"});
        Layout::Group group;
        for (const YamlNode& name : node["by"].items()) {
            group.by.push_back(definition.column(name.text()));
            if (!group.by.back())
                name.failUnknown("column", name.text(), fieldNames());
        }
        layout.groups.push_back(group);
        const int level = int(layout.groups.size());
        for (const auto& [key, band] :
             {std::pair("header", Band::GroupHeader), std::pair("trailer", Band::GroupTrailer)}) {
            const YamlNode part = node[key];
            if (part.isMap())
                part.allowKeys({"lines", "headings", "height", "color"});
            placeLines(part.isMap() ? part["lines"] : part, band, level, 0);
            if (part["headings"] && part["headings"].flag())
                headings = level;
        }
    }
    return headings;
}

int LayoutReader::placeLines(const YamlNode& node, Band band, int group, int top) {
    if (!node)
        return top;
    FormStyle style;
    style.top = top + 8;
    style.left = 0;
    style.width = tableWidth;
    style.fieldHeight = 76;
    style.gap = 4;
    style.lastFills = true;
    std::vector<LayoutObject> placed;
    int edge = top;
    try {
        edge = arrangeForm(placed, readLines(node, true), style);
    } catch (const Fault& fault) {
        node.fail(fault.text());
    }
    for (const LayoutObject& object : placed)
        add(object, band, group);
    return edge + 8;
}

// Forms

void LayoutReader::placeForm() {
    FormStyle style;
    const YamlNode size = root["size"];
    if (size) {
        const auto both = size.numbers(2);
        style.width = both[0];
        style.height = both[1];
    } else if (isPaper) {
        style.width = tableWidth = uprightWidth;
    }
    if (const YamlNode labels = root["labels"]) {
        if (labels.text() != "above" && labels.text() != "left")
            labels.failUnknown("place of labels", labels.text(), {"above", "left"});
        style.labelsAbove = labels.text() == "above";
    }
    for (const YamlNode& node : root["free"].items()) {
        if (!node.isMap()) {
            style.free.push_back(place(node));
            continue;
        }
        node.allowKeys({"behind", "at"});
        if (!find(node["behind"].text()))
            node.failUnknown("column", node["behind"].text(), fieldNames());
        style.behind[node["behind"].text().toLower()] = place(node["at"]);
    }
    Lines lines = root["screen"] ? readLines(root["screen"], isPaper) : usualLines();
    std::vector<QString> shown;
    for (auto& line : lines) {
        for (Cell& cell : line) {
            if (cell.field)
                shown.push_back(cell.field->object.name);
        }
    }
    if (root["title"] && std::find(shown.begin(), shown.end(), title(0, 0).name) == shown.end()) {
        add(title(16, style.width), Band::Detail);
        style.top = 16 + titleHeight;
    }
    std::vector<LayoutObject> placed;
    int edge = 0;
    try {
        edge = arrangeForm(placed, std::move(lines), style);
    } catch (const Fault& fault) {
        (root["screen"] ? root["screen"] : root).fail(fault.text());
    }
    for (const LayoutObject& object : placed)
        add(object, Band::Detail);

    for (Field& field : fields) {
        if (std::find(shown.begin(), shown.end(), field.object.name) != shown.end())
            continue;
        const bool hasPlace = !field.object.place.isNull();
        if (!hasPlace) {
            field.object.visible = field.label.visible = {"0", {}};
            field.object.place = {0, 0, field.width, style.fieldHeight};
        } else if (field.label.place.isNull()) {
            const int width = widthOf(field.label.text.value) + 27;
            field.label.place = {field.object.place.x() - width - 9, field.object.place.y(), width,
                                 std::min(style.fieldHeight, field.object.place.height())};
        }
        if (field.label.text.isSet())
            add(field.label, Band::Detail);
        add(field.object, Band::Detail);
    }
    layout.detail.height = size ? style.height : std::max(edge, lowerEdge(Band::Detail)) + 8;
}

// Columns with labels, in as many places side by side as their number asks for.
Lines LayoutReader::usualLines() {
    std::vector<Field> labelled;
    std::copy_if(fields.begin(), fields.end(), std::back_inserter(labelled),
                 [](const Field& field) { return field.object.isShown() && field.object.place.isNull(); });
    const size_t places = labelled.size() > 15 ? 3 : labelled.size() > 6 ? 2 : 1;
    Lines lines;
    size_t taken = places;
    for (const Field& field : labelled) {
        const size_t span = field.object.edit.lines > 1 ? places : 1;
        if (taken + span > places) {
            lines.emplace_back();
            taken = 0;
        }
        lines.back().push_back({field, int(span)});
        taken += span;
    }
    return lines;
}

Lines LayoutReader::readLines(const YamlNode& node, bool onPaper) {
    Lines lines;
    for (const YamlNode& line : node.items()) {
        lines.emplace_back();
        for (const YamlNode& cell : line.items())
            lines.back().push_back(readCell(cell, onPaper));
    }
    return lines;
}

Cell LayoutReader::readCell(const YamlNode& node, bool onPaper) {
    Cell cell;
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
    if (name == "_")
        return cell;
    if (name == "title" && root["title"]) {
        cell.field = Field{title(0, 0), {}, 0};
        cell.field->object.place = {};
        return cell;
    }
    const Field* field = find(name);
    if (!field)
        node.failUnknown("column", name,
                         fieldNames() << "title"
                                      << "_");
    cell.field = *field;
    LayoutObject& object = cell.field->object;
    if (!object.isShown() && !field->label.text.isSet())
        object.visible.value = "1";
    if (!onPaper)
        cell.field->label.align = Qt::AlignRight | Qt::AlignVCenter;
    else
        object.align = Qt::AlignLeft | (object.align & Qt::AlignVertical_Mask);
    return cell;
}

Cell LayoutReader::readInlineCell(const YamlNode& node) {
    node.allowKeys(cellKeys);
    Cell cell;
    cell.span = node["span"] ? node["span"].number() : 1;
    Field field;
    LayoutObject& object = field.object;
    if (const YamlNode value = node["value"]) {
        object = readValue(value);
        object.align = Qt::AlignLeft | Qt::AlignVCenter;
        if (node["label"])
            field.label = textObject(freeName(object.name + "_t"), node["label"].text());
    } else {
        const QString text = node["text"] ? node["text"].text() : node["label"].text();
        object = textObject(freeName("t_1"), text);
    }
    readLook(node, object);
    if (node["name"])
        object.name = node["name"].text();
    field.width = node["width"]                       ? node["width"].number()
                  : object.kind == LayoutObject::Text ? widthOf(object.text.value, object.fontSize) + 27
                                                      : 500;
    cell.field = field;
    return cell;
}

// A column shows as its field does; anything else is computed.
LayoutObject LayoutReader::readValue(const YamlNode& node) {
    LayoutObject object;
    if (const Field* field = find(node.text().trimmed()); field && field->object.kind == LayoutObject::Column) {
        object = field->object;
        object.visible = {"1", {}};
        object.background = {};
        object.place = {};
        object.border = 0;
        object.edit.displayOnly = true;
    } else {
        object.kind = LayoutObject::Compute;
        object.name = "compute_1";
        object.text.expression = expression(node);
        object.align = (isNumber(object.text.expression) ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter;
    }
    object.name = freeName(object.name);
    return object;
}

// Anything else

LayoutObject LayoutReader::readObject(const YamlNode& node) {
    node.allowKeys(objectKeys);
    LayoutObject object;
    if (node["value"]) {
        object = readValue(node["value"]);
    } else if (node["text"]) {
        object = textObject("t_1", node["text"].text());
    } else if (const YamlNode line = node["line"]) {
        object.kind = LayoutObject::Line;
        object.name = "l_1";
        const auto ends = line.numbers(4);
        object.place = QRect(QPoint(ends[0], ends[1]), QPoint(ends[2], ends[3]));
    } else if (const YamlNode rectangle = node["rectangle"]) {
        object.kind = LayoutObject::Rectangle;
        object.name = "r_1";
        object.place = place(rectangle);
    } else if (node["picture"]) {
        object.kind = LayoutObject::Picture;
        object.name = "p_1";
        object.text.value = node["picture"].text();
    } else if (node["button"]) {
        object.kind = LayoutObject::Button;
        object.name = "b_1";
        object.text.value = node["button"].text();
        object.align = Qt::AlignHCenter | Qt::AlignVCenter;
    } else if (node["report"]) {
        object.kind = LayoutObject::Report;
        object.name = node["report"].text();
        object.report = node["report"].text();
        object.slides = true;
        for (const YamlNode& argument : node["arguments"].items())
            object.reportArguments.push_back(expression(argument));
    } else {
        node.fail("say what stands here: text, value, line, rectangle, picture, button or report");
    }
    readLook(node, object);
    object.name = node["name"] ? node["name"].text() : freeName(object.name);
    if (node["thickness"])
        object.thickness = node["thickness"].number();
    if (node["at"])
        object.place = place(node["at"]);
    else if (object.place.isNull() && !node["under"])
        node.fail("'" + object.name + "' needs a place, such as 'at: [10, 10, 400, 80]'");
    readBandOf(node, object);
    return object;
}

void LayoutReader::readBandOf(const YamlNode& node, LayoutObject& object) {
    static const QStringList names = {"header", "detail", "summary", "footer"};
    object.band = isPaper && !isForm ? Band::Header : Band::Detail;
    if (const YamlNode band = node["band"]) {
        static const QRegularExpression ofGroup(R"(^(header|trailer)\.(\d)$)");
        const auto match = ofGroup.match(band.text());
        if (match.hasMatch()) {
            object.band = match.captured(1) == "header" ? Band::GroupHeader : Band::GroupTrailer;
            object.group = match.captured(2).toInt();
        } else if (names.contains(band.text())) {
            object.band = Band(names.indexOf(band.text()));
        } else {
            band.failUnknown("band", band.text(),
                             QStringList(names) << "header.1"
                                                << "trailer.1");
        }
    }
}

void LayoutReader::readObjects() {
    for (const YamlNode& node : root["objects"].items()) {
        const LayoutObject object = readObject(node);
        if (node["under"])
            footers.push_back({object, node["under"]});
        else
            layout.objects.push_back(object);
    }
}

int LayoutReader::lowerEdge(Band band, int group) const {
    int edge = 0;
    for (const LayoutObject& object : layout.objects) {
        if (object.band == band && object.group == group && object.isShown())
            edge = std::max(edge, object.place.y() + object.place.height());
    }
    return edge;
}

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
    readBand(root["heading"], layout.header, lowerEdge(Band::Header));
    readBand(root["detail"], layout.detail, lowerEdge(Band::Detail));
    readBand(root["footer"], layout.footer, lowerEdge(Band::Footer));
    readBand(root["summary"], layout.summary, lowerEdge(Band::Summary));
    int level = 0;
    for (const YamlNode& node : root["groups"].items()) {
        Layout::Group& group = layout.groups[size_t(level++)];
        readBand(node["header"], group.header, lowerEdge(Band::GroupHeader, level));
        readBand(node["trailer"], group.trailer, lowerEdge(Band::GroupTrailer, level));
    }
}

void LayoutReader::readPaper() {
    const YamlNode paper = root["paper"];
    if (!paper)
        return;
    paper.allowKeys({"size", "landscape", "margins"});
    if (paper["size"].isList()) {
        const auto size = paper["size"].numbers(2);
        layout.paper = {0, 0, size[0], size[1]};
    } else if (paper["size"] && paper["size"].text() != "A4") {
        paper["size"].fail("write A4 or [width, height] in units");
    }
    layout.landscape = paper["landscape"] && paper["landscape"].flag();
    if (paper["margins"]) {
        const auto margins = paper["margins"].numbers(4);
        layout.margins = {margins[0], margins[1], margins[2], margins[3]};
    }
}

// Reading order, unless the definition prescribes another.
void LayoutReader::setTabs() {
    const bool none = definition.kind == Definition::List || isPaper || definition.kind == Definition::Store ||
                      (root["readonly"] && root["readonly"].flag());
    int tab = 0;
    for (LayoutObject& object : layout.objects) {
        if (object.kind != LayoutObject::Column || object.edit.displayOnly || none)
            continue;
        const auto prescribed = tabs.find(object.name);
        if (prescribed != tabs.end())
            object.tab = prescribed->second;
        else if (object.isShown())
            object.tab = tab += 10;
    }
}
