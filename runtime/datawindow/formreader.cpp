/*
 * Lays out a form's fields in the detail band and sets that band's height. placeFields drives it:
 * it takes lines from the screen node or has usualLines build them, lets arrangeForm place them by
 * the style from readStyle, and adds the results. Fields the lines left out go through
 * placeOthers, and objects with an entry in presses through addPress. The height comes last
 * because it depends on what was added.
 */
#include "runtime/datawindow/formreader.h"

#include "runtime/values/fault.h"

void FormReader::placeFields() {
    FormStyle style = readStyle();
    FormLines lines = root["screen"] ? readLines(root["screen"], isPaper) : usualLines();
    // The names are gathered before lines is moved into arrangeForm; placeOthers needs them
    // afterwards to tell which fields are still without a place.
    QStringList shown;
    for (const auto& line : lines) {
        for (const FormCell& cell : line) {
            if (cell.field)
                shown << cell.field->object.name;
        }
    }
    // title(0, 0) is built just for its name, so that a title already standing in one of the lines
    // isn't added a second time.
    if (root["title"] && !shown.contains(title(0, 0).name)) {
        add(title(16, style.width), Band::Detail);
        style.top = 16 + titleHeight + (isPaper ? 48 : 0);
    }

    std::vector<LayoutObject> placed;
    int edge = 0;
    try {
        edge = arrangeForm(placed, std::move(lines), style);
    } catch (const Fault& fault) {
        (root["screen"] ? root["screen"] : root).fail(fault.text());
    }
    for (const LayoutObject& object : placed) {
        if (const auto press = presses.find(object.name); press != presses.end())
            addPress(object, press->second);
        else
            add(object, Band::Detail);
    }
    placeOthers(shown, style.fieldHeight);
    // A bar gets the same margin below as above. Elsewhere a prescribed height makes the band
    // follow its lowest object plus 8; without one the band also reaches at least to the edge
    // arrangeForm returned.
    if (isBar())
        layout.detail.height = lowerEdge(Band::Detail) + style.top;
    else
        layout.detail.height = style.height ? lowerEdge(Band::Detail) + 8 : std::max(edge, lowerEdge(Band::Detail) + 8);
}

FormStyle FormReader::readStyle() {
    FormStyle style;
    if (isBar()) { // like the toolbars
        style.top = 24;
        style.left = 27;
        style.fieldHeight = 144;
        style.columnGap = 9;
    }
    if (const YamlNode size = root["size"]) {
        const auto both = size.numbers(2);
        style.width = both[0];
        style.height = both[1];
    } else if (isPaper) {
        style.width = layout.landscape ? acrossWidth : uprightWidth;
    }
    // An entry is either a bare rectangle or a map that ties the rectangle to a known column; the
    // column's name is stored in lower case.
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
    return style;
}

// Fields with a prescribed place, and hidden ones that scripts may show.
void FormReader::placeOthers(const QStringList& shown, int fieldHeight) {
    for (LabelledField& field : fields) {
        if (shown.contains(field.object.name))
            continue;
        QRect& place = field.object.place;
        // Neither a line nor the definition gave this field a place, so it is hidden by a
        // constant, which also replaces a visibility expression, and gets a size at the origin.
        if (place.isNull()) {
            field.object.visible = field.label.visible = {"0", {}};
            place = {0, 0, field.width, fieldHeight};
        }
        if (field.label.text.isSet()) {
            const int width = widthOf(field.label.text.value) + 27;
            // The label ends 9 units left of the field: with a field at x 500 and a text 173 wide,
            // it is 200 wide and starts at 291. Its height is capped at one field height, so
            // beside a tall field it stays at the top.
            field.label.place = {place.x() - width - 9, place.y(), width, std::min(fieldHeight, place.height())};
            field.label.align = Qt::AlignRight | Qt::AlignVCenter;
            add(field.label, Band::Detail);
        }
        add(field.object, Band::Detail);
    }
}

// A text without words lies over picture and caption and takes the click.
void FormReader::addPress(const LayoutObject& button, const Press& press) {
    constexpr int pictureHeight = 80;
    const QRect& place = button.place;
    int x = place.x() + pressMargin;
    if (!press.picture.isEmpty()) {
        LayoutObject picture;
        picture.kind = LayoutObject::Picture;
        picture.name = "p_" + button.name.mid(int(strlen("button_")));
        picture.text.value = press.picture;
        picture.place = {x, place.y() + (place.height() - pictureHeight) / 2, pictureWidth, pictureHeight};
        add(picture, Band::Detail);
        x += pictureWidth + pictureGap;
    }
    LayoutObject caption = textObject("t_" + button.name.mid(int(strlen("button_"))), press.caption);
    caption.color.value = "0"; // a label would be fainter
    // The caption takes what is left up to the button's right edge, so its width shrinks by the
    // margin and, if there is one, the picture with its gap.
    caption.place = {x, place.y(), place.x() + place.width() - x, place.height()};
    add(caption, Band::Detail);
    // The button is added last so that it lies above the picture and caption.
    add(button, Band::Detail);
}

// Columns with labels, in as many places side by side as their number asks for.
FormLines FormReader::usualLines() {
    std::vector<LabelledField> labelled;
    std::copy_if(fields.begin(), fields.end(), std::back_inserter(labelled),
                 [](const LabelledField& field) { return field.object.isShown() && field.object.place.isNull(); });
    // Up to 6 fields stand in one column, 7 to 15 in two, 16 or more in three.
    const size_t places = labelled.size() > 15 ? 3 : labelled.size() > 6 ? 2 : 1;
    FormLines lines;
    // Starting with a full line makes the first field open one, so lines.back() is valid. A field
    // with several text lines spans the full width: with two places and one taken, 1 + 2 exceeds
    // 2, and it moves to a new line.
    size_t taken = places;
    for (const LabelledField& field : labelled) {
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
