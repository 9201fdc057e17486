/*
 * Turns the wishes of fields into rectangles, for a grid of columns and for a form of lines. Both
 * describe a row of segments with wanted sizes and hand it to edgesOf(), which returns
 * whole-numbered edges and meets the positions the definition prescribes. The grid needs this
 * once, across; the form measures its cells, tightens its lines if the height is short, computes
 * edges across and down, and then places line after line. Wishes for texts come from widthOf(),
 * which counts GBK bytes. In a grid an x, width or height of 0 counts as not prescribed, in a form
 * a null rectangle does.
 */
#include "runtime/datawindow/arrange.h"

#include "runtime/values/fault.h"
#include "runtime/values/gbk.h"

#include <numeric>

namespace {

// Units to a pixel. The int constants below drop the fraction: margin is 54.86 and becomes 54,
// arrow is 91.43 and becomes 91.
constexpr double pixel = 32 / 7.0;
constexpr int usualFont = 9;            // points, 12 pixels
constexpr int margin = 12 * pixel;      // left and right of a text in its field
constexpr int arrow = 20 * pixel;       // of a list
constexpr int box = 20 * pixel;         // of a check box
constexpr int labelGap = 2 * pixel;     // between label and field
constexpr int smallest = 16 * pixel;    // field
constexpr int usualPlace = 150 * pixel; // around a printed table
// Limits for a form that has to be squeezed, see moveTogether().
constexpr int lowestField = 68, lowestGap = 4;
constexpr int lowerMargin = 20;

// Texts are rarely as long as their column allows.
int usualBytes(const Definition::Column& column) {
    switch (column.type) {
    case Schema::Integer:
        return 7;
    case Schema::Amount:
        return 10;
    case Schema::Date:
        return 11;
    case Schema::DateTime:
        return 20;
    case Schema::Blob:
        return 4;
    case Schema::Text:
        break;
    }
    // A size of 0 gives nothing to go by and counts as 20 bytes. Above 20 the wish grows by one
    // byte for 12 of size: 80 gives 25, and from 164 on it stays at 32.
    if (column.size == 0)
        return 20;
    return column.size <= 20 ? std::max(4, column.size) : std::min(32, 20 + (column.size - 20) / 12);
}

struct Segment {
    double size;
    bool stretches = false;
};

// Edges of segments in a row, from `start`. Between prescribed edges the stretching ones take up the difference,
// or all of them when none stretches.
std::vector<int> edgesOf(const std::vector<Segment>& segments, int start, const std::map<size_t, int>& prescribed) {
    // Edge i is the left of segment i and the right of segment i - 1, so there is one more edge
    // than segments. The keys of `prescribed` are such edge numbers and must not exceed the number
    // of segments.
    std::vector<int> edges{start};
    // Appends the edges from the last one known up to `to`. Segments of 100 (stretching) and 50,
    // from 0 to a target of 180, have 30 extra: the edges become 130 and 180. If neither
    // stretched, they would be 120 and 180.
    auto place = [&](size_t to, std::optional<int> target) {
        const size_t from = edges.size() - 1;
        double size = 0, stretching = 0;
        for (size_t i = from; i < to; ++i) {
            size += segments[i].size;
            stretching += segments[i].stretches ? segments[i].size : 0;
        }
        const double extra = target ? *target - edges.back() - size : 0;
        // The unrounded position is carried along, so that rounding doesn't add up from segment to
        // segment.
        double edge = edges.back();
        for (size_t i = from; i < to; ++i) {
            const Segment& segment = segments[i];
            if (stretching > 0)
                edge += segment.size + (segment.stretches ? extra * segment.size / stretching : 0);
            else
                edge += segment.size + (size > 0 ? extra * segment.size / size : 0);
            edges.push_back(qRound(edge));
        }
    };
    // The map yields its edges in ascending order, which place() needs because it can't go back.
    // Edge 0 is `start` itself and is skipped.
    for (const auto& [edge, target] : prescribed) {
        if (edge > 0)
            place(edge, target);
    }
    // Segments behind the last prescribed edge get the size they want; if that edge was the end,
    // nothing is added.
    place(segments.size(), {});
    return edges;
}

// QRect::isNull() means that width and height are both 0, so a position without a size isn't a
// place.
bool hasPlace(const LayoutObject& object) { return !object.place.isNull(); }

bool hasLabel(const LabelledField& field) { return field.label.text.isSet(); }

} // namespace

// A GBK byte takes 6 pixels at 9 points: 10 bytes want 274 units, and 366 at 12 points. A font
// size of 0 stands for the usual one.
int widthOf(const QString& text, int fontSize) {
    return qRound(Gbk::length(text) * 6 * pixel * (fontSize ? fontSize : usualFont) / usualFont);
}

// The edit style decides what is measured: known codes replace the usual text of the type by their
// own shown texts, and room for box, arrow and margin is added.
int widthOf(const Definition::Column& column, const LayoutObject& object) {
    const EditStyle& edit = object.edit;
    int text = qRound(usualBytes(column) * 6 * pixel);
    const bool isSideBySide = edit.kind == EditStyle::Radio && edit.lines == 1;
    switch (edit.kind) {
    case EditStyle::CheckBox:
        return box + (edit.text.isEmpty() ? 0 : widthOf(edit.text) + margin / 2);
    case EditStyle::Codes:
    case EditStyle::Radio:
        if (!edit.codes.empty())
            text = 0;
        // Side by side the choices add up, each with its own margin and box. Otherwise the widest
        // one decides, and margin and box or arrow are added once.
        for (const EditStyle::Code& code : edit.codes)
            text = isSideBySide ? text + widthOf(code.shown) + margin + box : std::max(text, widthOf(code.shown));
        return isSideBySide ? text : text + margin + (edit.kind == EditStyle::Radio ? box : arrow);
    case EditStyle::List:
        return text + margin + arrow;
    case EditStyle::Mask:
    case EditStyle::Edit:
        break;
    }
    if (object.isPicture)
        return 100 * pixel;
    return text + margin;
}

int arrangeGrid(std::vector<LayoutObject>& objects, std::vector<LabelledField> columns, const GridStyle& style) {
    std::vector<Segment> widths;
    for (LabelledField& column : columns) {
        // A heading can widen its column unless the width is prescribed. It does so even when the
        // style shows no headings.
        if (hasLabel(column) && !column.object.place.width())
            column.width = std::max(column.width, widthOf(column.label.text.value) + margin);
        const int width = column.object.place.width() ? column.object.place.width() : column.width;
        // A hidden column keeps a segment of size 0, so that edge numbers go on matching column
        // numbers. Check boxes keep their size as long as another column can stretch.
        widths.push_back({column.object.isShown() ? double(width) : 0, column.object.edit.kind != EditStyle::CheckBox});
        column.width = width;
    }
    const int start = columns.empty() ? 0 : columns.front().object.place.x();
    std::map<size_t, int> prescribed;
    // The x of the first column is already `start`, so the prescribed edges begin with the second.
    for (size_t i = 1; i < columns.size(); ++i) {
        if (columns[i].object.place.x())
            prescribed[i] = columns[i].object.place.x();
    }
    // The right edge is counted from 0, not from `start`: with a start of 10 and a width of 500
    // the columns share 490.
    if (style.width)
        prescribed[columns.size()] = style.width;
    const std::vector<int> edges = edgesOf(widths, start, prescribed);

    for (size_t i = 0; i < columns.size(); ++i) {
        LabelledField& column = columns[i];
        // A prescribed width holds even if the edges leave more or less room, and a hidden column
        // keeps its width although its segment is empty.
        const bool keepsWidth = column.object.place.width() || !column.object.isShown();
        const int width = keepsWidth ? column.width : edges[i + 1] - edges[i];
        const int height = column.object.place.height() ? column.object.place.height() : style.rowHeight;
        column.object.place = {edges[i], column.object.place.y(), width, height};
        if (style.headings && hasLabel(column)) {
            column.label.place = {edges[i], style.headingTop, width, style.headingHeight};
            objects.push_back(column.label);
        }
    }
    for (const LabelledField& column : columns)
        objects.push_back(column.object);
    // This is the edge of the last segment; a last column that keeps a width of its own may end
    // elsewhere.
    return edges.back();
}

namespace {

// Lays out one form, once: measure() appends to `down` and moveTogether() shrinks it, so a second
// arrange() would start from changed sizes. Lines and style are held by reference and have to
// outlive the object.
class Form {
public:
    Form(FormLines& lines, const FormStyle& style) : lines(lines), style(style), fieldHeight(style.fieldHeight) {}

    int arrange(std::vector<LayoutObject>& objects) {
        // moveTogether() needs the line heights that measure() collects, and the edges have to
        // wait for both, since they aren't computed again.
        measure();
        moveTogether();
        x = edgesOf(across, style.left, fixedAcross);
        y = edgesOf(down, style.top, fixedDown);
        for (size_t n = 0; n < lines.size(); ++n)
            placeLine(n, objects);
        return y.back();
    }

private:
    // Edges of a place, as numbers for `x`
    static size_t labelOf(size_t place) { return place * 3; }
    // The field of place 1 lies between edges 4 and 5, the gap behind it between 5 and 6.
    static size_t fieldOf(size_t place) { return place * 3 + 1; }
    static size_t endOf(size_t place) { return place * 3 + 2; }

    const QRect* areaBehind(const LayoutObject& object) const {
        // Keys of `behind` have to be in lower case to be found here.
        const auto found = style.behind.find(object.name.toLower());
        return found == style.behind.end() ? nullptr : &found->second;
    }

    void measure() {
        // The line with the most places, spans included, sets the number for the whole form.
        for (const auto& line : lines) {
            size_t count = 0;
            for (const FormCell& cell : line)
                count += size_t(cell.span);
            places = std::max(places, count);
        }
        across.resize(places * 3);
        for (size_t place = 0; place < places; ++place) {
            // The field is the part that stretches, so labels and gaps keep their size between
            // prescribed edges that have a field between them. The last gap is 0, and the form
            // ends with its last field.
            across[fieldOf(place)] = {double(style.lastFills ? usualPlace : smallest), true};
            across[endOf(place)] = {place + 1 < places ? double(style.columnGap) : 0, false};
        }
        for (size_t n = 0; n < lines.size(); ++n) {
            int textLines = 1;
            size_t place = 0;
            for (const FormCell& cell : lines[n]) {
                if (cell.field) {
                    measure(cell, place, n + 1);
                    textLines = std::max(textLines, cell.field->object.edit.lines);
                }
                place += size_t(cell.span);
            }
            // The tallest field of the line decides: three text lines in the usual style give 88 +
            // 2 * 76 = 240, and with the gap a segment of 264.
            const int lineHeight = style.fieldHeight + (textLines - 1) * textLine;
            down.push_back({double(lineHeight + style.gap), false});
        }
        // Leaves the same margin on the right as on the left.
        if (style.width && !fixedAcross.contains(across.size()))
            fixedAcross[across.size()] = style.width - style.left;
    }

    // `line` is an edge number of `down`, 1 for the first line, because segment 0 is the upper
    // margin.
    void measure(const FormCell& cell, size_t place, size_t line) {
        const LabelledField& field = *cell.field;
        double& label = across[labelOf(place)].size;
        double& width = across[fieldOf(place)].size;
        if (hasLabel(field)) {
            const int room = style.lastFills ? margin : margin / 2;
            const double wanted = widthOf(field.label.text.value, field.label.fontSize) + room;
            label = std::max(label, wanted);
        }
        // A field over several places widens none of them and has to make do with their sum.
        if (cell.span == 1)
            width = std::max(width, double(field.width));

        // The place ends where the area ends, and keepClear() later cuts the field off in front of
        // the area. The line moves so that a field of one text line is centred on it. For the
        // edges this goes before a place of the field's own.
        if (const QRect* area = areaBehind(field.object)) {
            fixedAcross[endOf(place + size_t(cell.span) - 1)] = area->x() + area->width();
            fixedDown[line] = area->center().y() - style.fieldHeight / 2;
        } else if (hasPlace(field.object)) {
            fixedAcross[fieldOf(place)] = field.object.place.x();
            fixedDown[line] = field.object.place.y();
        }
    }

    // A low form gives up its gaps first, then some height of its fields.
    void moveTogether() {
        if (!style.height || lines.empty())
            return;
        // Five usual lines want 1 + 5 * 112 + 24 + 20 - 24 = 581, as the lower margin replaces the
        // last gap. A height of 531 lacks 50, which is 10 for each line, and gaps shrink from 24
        // to 14. At 431 it is 30 for each: gaps lose 20 and fields 10.
        const double wanted = std::accumulate(down.begin(), down.end(), double(style.top + lowerMargin - style.gap),
                                              [](double sum, const Segment& line) { return sum + line.size; });
        const int missing = int(std::ceil((wanted - style.height) / double(lines.size())));
        const int spare = style.gap - lowestGap;
        const int most = spare + style.fieldHeight - lowestField;
        // The height named in the message is the one at which `missing` just equals `most`.
        if (missing > most)
            throw Fault(QString("%1 lines don't fit into a height of %2; give it at least %3")
                            .arg(lines.size())
                            .arg(style.height)
                            .arg(style.height + (missing - most) * int(lines.size())));
        if (missing <= 0)
            return;
        fieldHeight -= std::max(0, missing - spare);
        // Starts behind the upper margin, which isn't shortened. The segment of a line holds field
        // and gap, so it loses the whole amount.
        for (size_t i = 1; i < down.size(); ++i)
            down[i].size -= missing;
    }

    void placeLine(size_t n, std::vector<LayoutObject>& objects) {
        size_t place = 0;
        for (FormCell& cell : lines[n]) {
            // The last cell is recognised by its address, which is why the loop has to take cells
            // by reference.
            const bool fills = style.lastFills && &cell == &lines[n].back();
            const size_t last = fills ? places - 1 : place + size_t(cell.span) - 1;
            if (cell.field) {
                placeField(*cell.field, x[labelOf(place)], x[fieldOf(place)], x[endOf(last)], n);
                if (hasLabel(*cell.field))
                    objects.push_back(cell.field->label);
                objects.push_back(cell.field->object);
            }
            place += size_t(cell.span);
        }
    }

    void placeField(LabelledField& field, int left, int start, int end, size_t line) {
        LayoutObject& object = field.object;
        // What is neither labelled nor a column begins where the labels do and uses their width as
        // well.
        const bool startsLeft = !hasLabel(field) && object.kind != LayoutObject::Column;
        if (!hasPlace(object)) {
            const int top = y[line + 1];
            // Buttons and empty text objects fill the line down to its gap, for instance beside a
            // tall field. Others are as high as their own text lines.
            const bool isButton = object.kind == LayoutObject::Button ||
                                  (object.kind == LayoutObject::Text && object.text.value.isEmpty());
            const int height = isButton ? std::max(fieldHeight, y[line + 2] - top - style.gap)
                                        : fieldHeight + (object.edit.lines - 1) * textLine;
            object.place = {startsLeft ? left : start, top, end - (startsLeft ? left : start), height};
            // Has to come before the limit for check boxes: with an area behind the field it sets
            // the width anew and would undo that limit.
            keepClear(object);
            if (object.edit.kind == EditStyle::CheckBox)
                object.place.setWidth(std::min(object.place.width(), field.width));
        }
        const QRect& place = object.place;
        // The label follows the object, prescribed or not, and is at most one field high, so it
        // stands beside the first text line of a tall field.
        field.label.place = {left, place.y(), place.x() - labelGap - left, std::min(fieldHeight, place.height())};
    }

    void keepClear(LayoutObject& object) {
        int end = object.place.x() + object.place.width();
        if (const QRect* area = areaBehind(object))
            end = area->x() - 1;
        // Areas are tested against the uncut rectangle, and the width is set once afterwards. Of
        // several in the way the leftmost decides.
        for (const QRect& free : style.free) {
            if (object.place.intersects(free))
                end = std::min(end, free.x() - labelGap * 2);
        }
        object.place.setWidth(end - object.place.x());
        // Also catches a negative width, when an area begins to the left of the object.
        if (object.place.width() < smallest)
            throw Fault("there is no room for '" + object.name +
                        "'; put it into another line, or leave more places empty with _");
    }

    FormLines& lines;
    const FormStyle& style;
    size_t places = 1;                    // side by side
    std::vector<Segment> across;          // for each place: label, field, gap
    // The margin stretches, so it alone takes up the difference when a line is prescribed, and the
    // lines above that one keep their height.
    std::vector<Segment> down{{1, true}}; // upper margin, then the lines
    std::map<size_t, int> fixedAcross, fixedDown;
    std::vector<int> x, y; // edges of the segments
    int fieldHeight;
};

} // namespace

// `lines` is taken by value because placing writes into its fields.
int arrangeForm(std::vector<LayoutObject>& objects, FormLines lines, const FormStyle& style) {
    return Form(lines, style).arrange(objects);
}
