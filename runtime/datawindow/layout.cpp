/*
 * Evaluates attributes and colours, finds objects in a layout and shifts its columns when widths
 * or visibility change. Objects that name a column in `follows`, such as its heading, move and
 * resize with it. setColumnWidth and setColumnShown both push the columns to the right through
 * moveColumnsBehind, and fillWidth builds on setColumnWidth to spread spare room. The order
 * matters in both: the shift is worked out from the old width and visibility, so it comes before
 * the change.
 */
#include "runtime/datawindow/layout.h"

#include <QRegularExpression>

QString Attribute::text(const ExpressionContext& context, long row) const {
    return expression.isEmpty() ? value : expression.value(context, row).toString().text();
}

// Any number but 0 is true, so "2" is true and "0.0" false. Of the words, just "yes" and "true"
// count; an empty text is false.
bool Attribute::isTrue(const ExpressionContext& context, long row) const {
    const QString text = this->text(context, row).trimmed().toLower();
    bool isNumber;
    const double number = text.toDouble(&isNumber);
    return isNumber ? number != 0 : text == "yes" || text == "true";
}

QColor colorOf(qint64 value) {
    constexpr qint64 buttonFace = 0x04, transparent = 0x20; // high bytes of system colours
    if (value >> 24 == transparent)
        return Qt::transparent;
    if (value >> 24 == buttonFace)
        return QColor(240, 240, 240);
    // Red is in the lowest byte: 255 is pure red and 65280 pure green.
    return QColor(value & 0xFF, value >> 8 & 0xFF, value >> 16 & 0xFF);
}

std::optional<qint64> parseColor(const QString& text) {
    bool isNumber;
    const qint64 number = text.trimmed().toLongLong(&isNumber);
    // A plain number is returned as it stands, including the high byte that colorOf looks at.
    if (isNumber)
        return number;
    static const QRegularExpression rgb(R"(^\s*rgb\s*\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*\)\s*$)",
                                        QRegularExpression::CaseInsensitiveOption);
    const auto match = rgb.match(text);
    QColor color(text.trimmed());
    if (match.hasMatch())
        color = QColor(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
    // Components above 255 make the colour invalid, so rgb(300, 0, 0) gives no result. rgb(255,
    // 128, 0) becomes 255 + 256 * 128 = 33023.
    if (!color.isValid())
        return {};
    return color.red() + 256 * color.green() + 65536 * color.blue();
}

// An expression counts as shown whatever it would yield, because its result can differ from row to
// row.
bool LayoutObject::isShown() const { return !visible.expression.isEmpty() || visible.value != "0"; }

QString LayoutObject::kindName() const {
    constexpr const char* names[] = {"text", "column", "compute", "line", "rectangle", "bitmap", "button", "report"};
    return names[kind];
}

QString LayoutObject::bandName() const {
    // Indexed by the band's number, so the order must match the enum. "header" occurs twice
    // because group headers are a band of their own; with group 2 the name becomes "header.2".
    constexpr const char* names[] = {"header", "detail", "summary", "footer", "header", "trailer"};
    return names[int(band)] + (group ? '.' + QString::number(group) : QString());
}

LayoutObject* Layout::find(const QString& name) { return const_cast<LayoutObject*>(std::as_const(*this).find(name)); }

const LayoutObject* Layout::find(const QString& name) const {
    // "#3" looks for column 3 and prefers its object in the detail band; failing that, the first
    // one in another band is returned. Without a valid number the whole text is compared as a
    // name.
    const int number = name.startsWith('#') ? name.mid(1).toInt() : 0;
    const LayoutObject* above = nullptr; // the column again, in a heading
    for (const LayoutObject& object : objects) {
        if (number ? object.kind != LayoutObject::Column || object.column != number
                   : object.name.compare(name, Qt::CaseInsensitive) != 0)
            continue;
        if (!number || object.band == Band::Detail)
            return &object;
        above = above ? above : &object;
    }
    return above;
}

// Returns the columns shown in group bands but not in the detail band, each once and by ascending
// group level. Level 0 runs first just to mark the detail columns as known. The pointers lead into
// `objects` and become invalid when that vector reallocates.
std::vector<const LayoutObject*> Layout::groupColumns() const {
    std::vector<const LayoutObject*> found;
    std::vector<int> known;
    for (int level = 0; level <= int(groups.size()); ++level) { // 0: the rows themselves
        for (const LayoutObject& object : objects) {
            const bool isInBand = level ? object.group == level : object.band == Band::Detail;
            if (!isInBand || object.kind != LayoutObject::Column || !object.isShown() ||
                std::find(known.begin(), known.end(), object.column) != known.end())
                continue;
            known.push_back(object.column);
            if (level)
                found.push_back(&object);
        }
    }
    return found;
}

int Layout::width() const {
    constexpr int gap = 64; // between rows side by side
    int right = 0;
    for (const LayoutObject& object : objects) {
        // With rows side by side, the width is that of one row plus the gap, so other bands, which
        // may be wider, don't count.
        if (object.isShown() && (across == 1 || object.band == Band::Detail))
            right = std::max(right, object.place.x() + object.place.width());
    }
    return across == 1 ? right : right + gap;
}

namespace {
bool belongsTo(const LayoutObject& object, const LayoutObject& column) {
    return &object == &column || object.follows.compare(column.name, Qt::CaseInsensitive) == 0;
}

void moveColumnsBehind(std::vector<LayoutObject>& objects, const LayoutObject& column, int distance) {
    // Hidden columns stand where the next one that shows does.
    const auto order = [](const LayoutObject& object) {
        // At the same x a hidden column sorts before a shown one, and the address settles what is
        // still equal.
        return std::tuple(object.place.x(), object.isShown(), &object);
    };
    // The columns are collected before any is moved, since moving changes the x that order
    // compares. Followers are left out here and move along with their column, so they aren't
    // shifted twice.
    std::vector<const LayoutObject*> behind;
    for (const LayoutObject& next : objects)
        if (next.band == Band::Detail && next.follows.isEmpty() && order(next) > order(column))
            behind.push_back(&next);
    for (const LayoutObject* next : behind) {
        for (LayoutObject& object : objects) {
            if (belongsTo(object, *next))
                object.place.translate(distance, 0);
        }
    }
}
} // namespace

void Layout::setColumnWidth(LayoutObject& column, int width) {
    if (column.isShown())
        moveColumnsBehind(objects, column, width - column.place.width());
    for (LayoutObject& object : objects) {
        if (belongsTo(object, column))
            object.place.setWidth(width);
    }
}

void Layout::fillWidth(int width) {
    std::vector<LayoutObject*> growing;
    int taken = 0;
    for (LayoutObject& object : objects) {
        // Takes back the growth of the previous call first, so repeated calls start from the
        // original widths and don't add up.
        if (const int grown = std::exchange(object.grown, 0))
            setColumnWidth(object, object.place.width() - grown);
        if (object.grows && object.isShown() && object.band == Band::Detail) {
            growing.push_back(&object);
            taken += object.place.width();
        }
    }
    int free = width - this->width();
    for (LayoutObject* column : growing) {
        if (free <= 0 || taken <= 0)
            return;
        const int own = column->place.width();
        // Each share is taken from what remains, so rounding leaves no gap: with 100 free and
        // widths 100 and 200, the first grows by 100 * 100 / 300 = 33 and the second by 67 * 200 /
        // 200 = 67.
        column->grown = int(qint64(free) * own / taken);
        setColumnWidth(*column, own + column->grown);
        free -= column->grown;
        taken -= own;
    }
}

void Layout::setColumnShown(LayoutObject& column, bool shown) {
    // A hidden column keeps its width but takes no room.
    if (column.isShown() != shown)
        moveColumnsBehind(objects, column, shown ? column.place.width() : -column.place.width());
    for (LayoutObject& object : objects) {
        // The constant replaces a visibility expression. Followers outside the header band keep
        // their own visibility.
        if (&object == &column || (object.band == Band::Header && belongsTo(object, column)))
            object.visible = {shown ? "1" : "0", {}};
    }
}
