#include "runtime/datawindow/arrange.h"

#include "runtime/values/fault.h"
#include "runtime/values/gbk.h"

#include <numeric>

namespace {

constexpr double pixel = 32 / 7.0;
constexpr int usualFont = 9;          // points, 12 pixels
constexpr int margin = 12 * pixel;    // left and right of a text in its field
constexpr int arrow = 20 * pixel;     // of a list
constexpr int box = 20 * pixel;       // of a check box
constexpr int labelGap = 2 * pixel;   // between label and field
constexpr int columnGap = 14 * pixel; // between a field and the next label
constexpr int smallest = 24 * pixel;  // field
constexpr int textLine = 64;          // each further line of a tall field
constexpr int lowestField = 76, lowestGap = 4;

// Texts are rarely as long as their column allows.
int usualBytes(const Definition::Column& column) {
    switch (column.type) {
    case Schema::Integer:
        return 7;
    case Schema::Amount:
        return 10;
    case Schema::Date:
        return 10;
    case Schema::DateTime:
        return 17;
    case Schema::Blob:
        return 4;
    case Schema::Text:
        break;
    }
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
    std::vector<int> edges{start};
    auto place = [&](size_t to, std::optional<int> target) {
        const size_t from = edges.size() - 1;
        double size = 0, stretching = 0;
        for (size_t i = from; i < to; ++i) {
            size += segments[i].size;
            stretching += segments[i].stretches ? segments[i].size : 0;
        }
        const double extra = target ? *target - edges.back() - size : 0;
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
    for (const auto& [edge, target] : prescribed) {
        if (edge > 0)
            place(edge, target);
    }
    place(segments.size(), {});
    return edges;
}

bool hasPlace(const LayoutObject& object) { return !object.place.isNull(); }

bool hasLabel(const LabelledField& field) { return field.label.text.isSet(); }

} // namespace

int widthOf(const QString& text, int fontSize) {
    return qRound(Gbk::length(text) * 6 * pixel * (fontSize ? fontSize : usualFont) / usualFont);
}

int widthOf(const Definition::Column& column, const LayoutObject& object) {
    const EditStyle& edit = object.edit;
    int text = qRound(usualBytes(column) * 6 * pixel);
    switch (edit.kind) {
    case EditStyle::CheckBox:
        return box + (edit.text.isEmpty() ? 0 : widthOf(edit.text) + margin / 2);
    case EditStyle::Codes:
    case EditStyle::Radio:
        if (!edit.codes.empty())
            text = 0;
        for (const EditStyle::Code& code : edit.codes)
            text = std::max(text, widthOf(code.shown));
        return text + margin + (edit.kind == EditStyle::Radio ? box : arrow);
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
        if (hasLabel(column) && !column.object.place.width())
            column.width = std::max(column.width, widthOf(column.label.text.value) + margin);
        const int width = column.object.place.width() ? column.object.place.width() : column.width;
        widths.push_back({column.object.isShown() ? double(width) : 0, column.object.edit.kind != EditStyle::CheckBox});
        column.width = width;
    }
    const int start = columns.empty() ? 0 : columns.front().object.place.x();
    std::map<size_t, int> prescribed;
    for (size_t i = 1; i < columns.size(); ++i) {
        if (columns[i].object.place.x())
            prescribed[i] = columns[i].object.place.x();
    }
    if (style.width)
        prescribed[columns.size()] = style.width;
    const std::vector<int> edges = edgesOf(widths, start, prescribed);

    for (size_t i = 0; i < columns.size(); ++i) {
        LabelledField& column = columns[i];
        const bool keepsWidth = column.object.place.width() || !column.object.isShown();
        const int width = keepsWidth ? column.width : edges[i + 1] - edges[i];
        const int height = column.object.place.height() ? column.object.place.height() : style.rowHeight;
        column.object.place = {edges[i], column.object.place.y(), width, height};
        if (style.headings && !hasPlace(column.label))
            column.label.place = {edges[i], style.headingTop, width, style.headingHeight};
    }
    if (style.headings) {
        for (const LabelledField& column : columns) {
            if (hasPlace(column.label) && hasLabel(column))
                objects.push_back(column.label);
        }
    }
    for (const LabelledField& column : columns)
        objects.push_back(column.object);
    return edges.back();
}

int arrangeForm(std::vector<LayoutObject>& objects, FormLines lines, const FormStyle& style) {
    size_t places = 1;
    for (const auto& line : lines) {
        size_t count = 0;
        for (const FormCell& cell : line)
            count += size_t(cell.span);
        places = std::max(places, count);
    }

    // Across: a label, its field and a gap for each place.
    std::vector<Segment> across(places * 3);
    for (size_t i = 0; i < places; ++i)
        across[i * 3 + 2] = {i + 1 < places ? double(columnGap) : 0, false};
    std::map<size_t, int> fixedAcross, fixedDown;
    std::vector<Segment> down{{1, true}};
    int tallest = 0;
    for (size_t n = 0; n < lines.size(); ++n) {
        int textLines = 1;
        size_t place = 0;
        for (const FormCell& cell : lines[n]) {
            Segment& label = across[place * 3];
            Segment& field = across[place * 3 + 1];
            const size_t last = place + size_t(cell.span) - 1;
            place += size_t(cell.span);
            if (!cell.field)
                continue;
            const LabelledField& one = *cell.field;
            textLines = std::max(textLines, one.object.edit.lines);
            const int labelWidth = hasLabel(one) ? widthOf(one.label.text.value, one.label.fontSize) +
                                                       (style.lastFills ? margin : margin / 2)
                                                 : 0;
            if (style.labelsAbove)
                field.size = std::max(field.size, double(labelWidth));
            else if (one.object.kind != LayoutObject::Text)
                label.size = std::max(label.size, double(labelWidth));
            if (cell.span == 1)
                field.size = std::max({field.size, double(one.width), double(smallest)});
            field.stretches = true;

            const auto area = style.behind.find(one.object.name.toLower());
            if (area != style.behind.end()) {
                fixedAcross[last * 3 + 2] = area->second.x() + area->second.width();
                fixedDown[n + 1] = area->second.center().y() - style.fieldHeight / 2;
            } else if (hasPlace(one.object)) {
                if (!style.labelsAbove)
                    fixedAcross[last * 3 + 1 - (size_t(cell.span) - 1) * 3] = one.object.place.x();
                fixedDown[n + 1] = one.object.place.y() - (style.labelsAbove && hasLabel(one) ? textLine : 0);
            }
        }
        tallest += textLines - 1;
        down.push_back({double(style.fieldHeight + (textLines - 1) * textLine + style.gap), false});
        if (style.labelsAbove)
            down.back().size += textLine;
    }
    for (size_t i = 0; i < places; ++i) {
        across[i * 3 + 1].size = std::max(across[i * 3 + 1].size, double(smallest));
        across[i * 3 + 1].stretches = true;
    }
    if (style.width && !fixedAcross.contains(places * 3))
        fixedAcross[places * 3] = style.width - style.left;

    // A low form moves its lines together.
    int fieldHeight = style.fieldHeight;
    if (style.height && !lines.empty()) {
        const double wanted = std::accumulate(down.begin(), down.end(), 0.0,
                                              [](double sum, const Segment& line) { return sum + line.size; });
        const int missing = int(std::ceil((wanted - style.gap + style.top + 8 - style.height) / double(lines.size())));
        const int most = style.gap - lowestGap + style.fieldHeight - lowestField;
        if (missing > most)
            throw Fault(QString("%1 lines don't fit into a height of %2; give it at least %3")
                            .arg(lines.size())
                            .arg(style.height)
                            .arg(style.height + (missing - most) * int(lines.size())));
        if (missing > 0) {
            fieldHeight -= std::max(0, missing - (style.gap - lowestGap));
            for (size_t i = 1; i < down.size(); ++i)
                down[i].size -= missing;
        }
    }
    const std::vector<int> x = edgesOf(across, style.left, fixedAcross);
    const std::vector<int> y = edgesOf(down, style.top, fixedDown);

    for (size_t n = 0; n < lines.size(); ++n) {
        size_t place = 0;
        for (size_t c = 0; c < lines[n].size(); ++c) {
            FormCell& cell = lines[n][c];
            const bool fills = style.lastFills && c + 1 == lines[n].size();
            const size_t last = fills ? places - 1 : place + size_t(cell.span) - 1;
            const int left = x[place * 3];
            int start = x[place * 3 + 1];
            int end = x[last * 3 + 2];
            place += size_t(cell.span);
            if (!cell.field)
                continue;
            LabelledField& field = *cell.field;
            LayoutObject& object = field.object;
            LayoutObject& label = field.label;
            int top = y[n + 1];
            const int height = fieldHeight + (object.edit.lines - 1) * textLine;
            if (style.labelsAbove) {
                start = left;
                top += hasLabel(field) ? textLine : 0;
            } else if (!hasLabel(field) && object.kind != LayoutObject::Column) {
                start = left;
            }
            const auto area = style.behind.find(object.name.toLower());
            if (area != style.behind.end())
                end = area->second.x() - 1;
            if (!hasPlace(object)) {
                for (const QRect& free : style.free) {
                    if (QRect(start, top, end - start, height).intersects(free))
                        end = free.x() - labelGap * 2;
                }
                if (end - start < smallest)
                    throw Fault("there is no room for '" + object.name +
                                "'; put it into another line, or leave more places empty with _");
                if (object.edit.kind == EditStyle::CheckBox)
                    end = std::min(end, start + field.width);
                object.place = {start, top, end - start, height};
            }
            if (hasLabel(field)) {
                if (!hasPlace(label)) {
                    if (style.labelsAbove)
                        label.place = {object.place.x(), object.place.y() - textLine, object.place.width(), textLine};
                    else
                        label.place = {left, object.place.y(), object.place.x() - labelGap - left,
                                       std::min(fieldHeight, object.place.height())};
                }
                objects.push_back(label);
            }
            objects.push_back(object);
        }
    }
    return y.back();
}
