/*
 * Turns the YAML of columns and computed fields into layout objects. readFields() is the way in:
 * computed fields come first, as their names and types go into the scope that later expressions
 * are compiled with, then the columns, and last the background of the current row, which needs the
 * finished list. Objects gather with their labels in fields, except that a computed one with a
 * band, or with a place but no heading, goes straight into the layout, and one under another field
 * into the footers. Mistakes are reported through the node they stand in.
 */
#include "runtime/datawindow/fieldreader.h"

#include "runtime/values/fault.h"

#include <QRegularExpression>

namespace {

// Fields in several lines, not the columns of a table
bool hasLines(const YamlNode& screen) {
    const auto items = screen.items();
    // The first item alone decides; an empty or absent screen has no lines.
    return !items.empty() && items.front().isList();
}

bool holdsNumbers(const Definition::Column& column) {
    return column.type == Schema::Integer || column.type == Schema::Amount;
}

} // namespace

FieldReader::FieldReader(const YamlNode& root, Definition& definition)
    : root(root), definition(definition), layout(definition.layout),
      isForm(definition.kind == Definition::Form || definition.kind == Definition::Panel || hasLines(root["screen"])),
      isPaper(definition.kind == Definition::Print), scope(definition) {}

void FieldReader::readFields() {
    readComputed(); // their names may stand in the expressions of columns
    // Set aside so that the columns come first in the list, with the computed fields behind them.
    // Columns are numbered from 1 in the order of the YAML, which must be that of
    // definition.columns.
    const auto computed = std::exchange(fields, {});
    int number = 0;
    for (const auto& [name, node] : root["columns"].entries())
        readColumn(++number, node);
    fields.insert(fields.end(), computed.begin(), computed.end());
    readCurrentRow();
}

bool FieldReader::isRowNumber(const LayoutObject& object) {
    return object.text.expression.text().simplified().toLower() == "getrow()";
}

LayoutObject FieldReader::textObject(const QString& name, const QString& text) {
    LayoutObject object;
    object.name = name;
    object.text.value = text;
    object.align = Qt::AlignLeft | Qt::AlignVCenter;
    return object;
}

// Fixed values are stored as text, the rest as an expression: true becomes "1", a colour its
// number, and an empty node leaves the attribute unset. Colours are tried before expressions, so a
// colour name isn't taken for the name of a field.
Attribute FieldReader::attribute(const YamlNode& node) {
    const QString text = node.text().trimmed();
    if (text.isEmpty())
        return {};
    if (text == "true" || text == "false")
        return {text == "true" ? "1" : "0", {}};
    if (const auto color = parseColor(text))
        return {QString::number(*color), {}};
    return {"", expression(node)};
}

// Names are looked up in the scope as it is at this moment. A Fault is reported again through the
// node, with the expression in front of the reason.
Expression FieldReader::expression(const YamlNode& node) {
    try {
        return Expression(node.text(), scope);
    } catch (const Fault& fault) {
        node.fail("'" + node.text() + "': " + fault.text());
    }
}

QString FieldReader::color(const YamlNode& node) {
    const auto color = parseColor(node.text());
    if (!color)
        node.fail("'" + node.text() + "' is no colour; write \"rgb(192,220,192)\", a number or a name such as red");
    return QString::number(*color);
}

QRect FieldReader::place(const YamlNode& node) {
    const auto numbers = node.numbers(4);
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

Qt::Alignment FieldReader::align(const YamlNode& node) {
    const QStringList names = {"left", "center", "right"};
    if (!names.contains(node.text()))
        node.failUnknown("alignment", node.text(), names);
    // In the order of the names above, as the index of one is used for the other.
    constexpr Qt::Alignment all[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    return all[names.indexOf(node.text())] | Qt::AlignVCenter;
}

// Ignores case. The pointer leads into the list of fields and may dangle once a field is added.
LabelledField* FieldReader::find(const QString& name) {
    for (LabelledField& field : fields) {
        if (field.object.name.compare(name, Qt::CaseInsensitive) == 0)
            return &field;
    }
    return nullptr;
}

QStringList FieldReader::fieldNames() const {
    QStringList names;
    for (const LabelledField& field : fields)
        names << field.object.name;
    return names;
}

QString FieldReader::withoutColon(QString label) {
    label = label.trimmed();
    while (label.endsWith(':') || label.endsWith(QChar(0xFF1A)))
        label.chop(1);
    return label;
}

// Overwrites just what the node names, so callers must set their defaults before this call;
// afterwards they would undo what the user wrote.
void FieldReader::readLook(const YamlNode& node, LayoutObject& object) {
    if (node["size"])
        object.fontSize = node["size"].number();
    if (node["bold"])
        object.bold = node["bold"].flag();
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

void FieldReader::readBandOf(const YamlNode& node, LayoutObject& object) {
    // The index in this list is cast to Band below, so both must keep the same order.
    static const QStringList names = {"header", "detail", "summary", "footer"};
    object.band = isPaper && !isForm ? Band::Header : Band::Detail;
    if (const YamlNode band = node["band"]) {
        // A group is one digit: "header.1" gives the header of group 1, while "header.12" is
        // refused and a plain "header" is found in the list above.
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

void FieldReader::readColumn(int number, const YamlNode& node) {
    const Definition::Column& column = definition.columns[size_t(number) - 1];
    // In the short form the node is the heading itself, without a map around it.
    const YamlNode heading = node.isMap() ? node["heading"] : node;
    const bool hasField = heading.isText() || node["at"];

    LabelledField field;
    LayoutObject& object = field.object;
    object.kind = LayoutObject::Column;
    object.name = column.name;
    object.column = number;
    object.edit = readEditStyle(node, column);
    const bool isCheckBox = object.edit.kind == EditStyle::CheckBox;
    // A number shown through codes or a check box appears as words or a mark, so it isn't aligned
    // to the right as other numbers are.
    const bool showsWords = isCheckBox || object.edit.kind == EditStyle::Codes;
    object.align = holdsNumbers(column) && !showsWords ? Qt::AlignRight : Qt::AlignLeft;
    if (isCheckBox && object.edit.text.isEmpty() && !isForm)
        object.align = Qt::AlignHCenter;
    object.align |= object.edit.lines > 1 ? Qt::AlignTop : Qt::AlignVCenter;
    constexpr int shortText = 10; // codes: wide enough as they are
    object.grows = column.type == Schema::Text && object.edit.kind != EditStyle::Radio && !isCheckBox &&
                   (column.size == 0 || column.size > shortText);
    object.isPicture = node["picture"].flag();
    object.tag = withoutColon(heading.text());
    // A column with neither heading nor place still becomes a field, but a hidden one. A visible
    // in the node replaces this in readLook().
    if (!hasField)
        object.visible.value = "0";
    // Decimals beyond the second are optional digits: a size of 4 gives "#,##0.00##", one of 2 or
    // less plain "#,##0.00".
    if (column.type == Schema::Amount && object.edit.kind == EditStyle::Edit)
        object.format = column.size > 2 ? "#,##0.00" + QString(column.size - 2, '#') : "#,##0.00";
    readLook(node, object);
    if (node["protect"])
        object.protect = attribute(node["protect"]);
    // A read-only column gets 0 even when the node has a tab as well.
    if (node["readonly"].flag())
        tabs[column.name] = 0;
    else if (node["tab"])
        tabs[column.name] = node["tab"].number();
    object.isPassed = node["passed"].flag();
    if (node["at"])
        object.place = place(node["at"]);
    // The width is worked out from the object too, so its look and edit style must have been read
    // by now.
    field.width = node["width"] ? node["width"].number() : widthOf(column, object);
    if (node["width"] && !isForm && !isPaper && !node["at"])
        object.place.setWidth(field.width);

    // Copied after readLook(), so that the label is shown and hidden under the same condition as
    // its column.
    if (!heading.text().isEmpty()) {
        field.label = textObject(column.name + "_t", heading.text());
        field.label.visible = object.visible;
    }
    fields.push_back(field);
}

// One style per column: check comes before codes, then radio, list and mask, and those further
// down are ignored without a message.
EditStyle FieldReader::readEditStyle(const YamlNode& node, const Definition::Column& column) {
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
        // A map goes from stored to shown value, and the pair is kept the other way round. In a
        // plain list both are the same.
        if (codes.isMap()) {
            for (const auto& [stored, shown] : codes.entries())
                edit.codes.push_back({shown.text(), stored});
        } else {
            for (const YamlNode& both : codes.items())
                edit.codes.push_back({both.text(), both.text()});
        }
        // One line per button, unless lines says otherwise below. With more than one, readColumn()
        // aligns the field to the top.
        if (edit.kind == EditStyle::Radio)
            edit.lines = int(edit.codes.size());
    } else if (node["list"]) {
        edit = readList(node["list"], column);
    } else if (const YamlNode mask = node["mask"]) {
        // A mask of nothing but ! isn't kept as a mask: "!!!!" becomes an ordinary edit field in
        // capitals, while "!!-##" stays a mask.
        edit.upper = mask.text().count('!') == mask.text().size();
        edit.kind = edit.upper ? EditStyle::Edit : EditStyle::Mask;
        edit.mask = edit.upper ? "" : mask.text();
    }
    if (node["lines"])
        edit.lines = node["lines"].number();
    edit.latin = node["latin"].flag();
    return edit;
}

EditStyle FieldReader::readList(const YamlNode& node, const Definition::Column& column) {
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
        edit.typing = node["typing"].flag();
        edit.filledByScript = node["script"].flag();
    }
    // Without the list its columns can't be checked, so show and store stay as they were written.
    const auto list = Definition::find(edit.list);
    if (!list) // of a library that isn't loaded
        return edit;
    // The stored column is the first of these that exists: store, show, a column of the list with
    // this column's own name, the first shown column of the list. The shown one falls back to the
    // stored one, so for a column dept and a list that has dept, both become dept.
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
        if (!list->column(name))
            node.failUnknown("column of " + list->name, name, list->columnNames());
    }
    return edit;
}

void FieldReader::readComputed() {
    for (const auto& [name, node] : root["computed"].entries()) {
        if (definition.column(name))
            node.fail("there is a column '" + name + "' already");
        if (!node.isMap() || !node["value"])
            node.fail("'" + name + "' needs a value, such as 'value: sum(bcje for all)'");
        node.allowKeys({"value", "heading", "under", "band", "at", "width", "format", "align", "size", "bold", "color",
                        "background", "visible", "tag", "border"});
        LabelledField field;
        LayoutObject& object = field.object;
        object.kind = LayoutObject::Compute;
        object.name = name;
        // Compiled before the rest, as the type of the result decides the alignment and goes into
        // the scope.
        object.text.expression = expression(node["value"]);
        object.align =
            (Any::isNumber(object.text.expression.type()) ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter;
        // From here on later computed fields and the columns can use the name; its own expression
        // and the earlier ones were compiled without it. Column 0 marks it as no real column,
        // since those count from 1.
        scope.add(name, {0, object.text.expression.type(), false});
        const YamlNode named = node["heading"]; // {text: 序号, name: t_1}
        const YamlNode heading = named.isMap() ? named["text"] : named;
        object.tag = withoutColon(heading.text());
        readLook(node, object);
        // A footer takes its look along, but band, place and width aren't read for it.
        if (node["under"]) {
            footers.push_back({object, node["under"]});
            continue;
        }
        if (node["at"])
            object.place = place(node["at"]);
        // These skip the list of fields, so find() doesn't see them and readCurrentRow() gives
        // them no background. With a heading and a place but no band, the object stays a field.
        if (node["band"] || (!heading && node["at"])) {
            readBandOf(node, object);
            layout.objects.push_back(object);
            continue;
        }
        // Room for 5 digits in a row number and 10 in other fields, measured on zeros, plus a
        // fixed margin.
        const int digits = isRowNumber(object) ? 5 : 10;
        field.width = node["width"] ? node["width"].number() : widthOf(QString(digits, '0')) + 55;
        if (heading) {
            field.label = textObject(named["name"].text(name + "_t"), heading.text());
            field.label.visible = object.visible;
        } else {
            object.visible.value = "0"; // unless `screen` names it
        }
        fields.push_back(field);
    }
}

void FieldReader::readCurrentRow() {
    const YamlNode current = root["current"];
    if (!current)
        return;
    static const QHash<QString, QString> colors = {{"blue", "rgb(102,147,251)"}, {"teal", "rgb(32,178,190)"}};
    QString here = current.isMap() ? current["color"].text() : current.text();
    // Names that aren't in the table stay as they are, to be checked by parseColor() below.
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
    // Without stripes the other rows are white. With two, mod(getrow(),2)=1 picks the first for
    // rows 1, 3 and 5 and the second for rows 2, 4 and 6. The colours are pasted in as text, so
    // they must be written in a form that expressions can read.
    const QString others = stripes.size() == 1 ? stripes[0] : "if(mod(getrow(),2)=1," + stripes.join(',') + ")";
    const Expression background("if(getrow()=currentrow()," + here + "," + others + ")", scope);
    for (LabelledField& field : fields) {
        // A background of the field's own wins over the colours of the rows, and so does a name
        // under except, compared in lower case.
        if (!field.object.background.isSet() && !except.contains(field.object.name.toLower()))
            field.object.background.expression = background;
    }
}
