#include "runtime/datawindow/layout.h"

#include <QRegularExpression>

QString Attribute::text(const ExpressionContext& context, long row) const {
    return expression.isEmpty() ? value : expression.value(context, row).toString().text();
}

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
    return QColor(value & 0xFF, value >> 8 & 0xFF, value >> 16 & 0xFF);
}

std::optional<qint64> parseColor(const QString& text) {
    bool isNumber;
    const qint64 number = text.trimmed().toLongLong(&isNumber);
    if (isNumber)
        return number;
    static const QRegularExpression rgb(R"(^\s*rgb\s*\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*\)\s*$)",
                                        QRegularExpression::CaseInsensitiveOption);
    const auto match = rgb.match(text);
    QColor color(text.trimmed());
    if (match.hasMatch())
        color = QColor(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
    if (!color.isValid())
        return {};
    return color.red() + 256 * color.green() + 65536 * color.blue();
}

bool LayoutObject::isShown() const { return !visible.expression.isEmpty() || visible.value != "0"; }

QString LayoutObject::kindName() const {
    constexpr const char* names[] = {"text", "column", "compute", "line", "rectangle", "bitmap", "button", "report"};
    return names[kind];
}

QString LayoutObject::bandName() const {
    constexpr const char* names[] = {"header", "detail", "summary", "footer", "header", "trailer"};
    return names[int(band)] + (group ? '.' + QString::number(group) : QString());
}

LayoutObject* Layout::find(const QString& name) { return const_cast<LayoutObject*>(std::as_const(*this).find(name)); }

const LayoutObject* Layout::find(const QString& name) const {
    const int number = name.startsWith('#') ? name.mid(1).toInt() : 0;
    for (const LayoutObject& object : objects) {
        if (number ? object.kind == LayoutObject::Column && object.column == number
                   : object.name.compare(name, Qt::CaseInsensitive) == 0)
            return &object;
    }
    return nullptr;
}

int Layout::width() const {
    constexpr int gap = 64; // between rows side by side
    int right = 0;
    for (const LayoutObject& object : objects) {
        if (object.isShown() && (across == 1 || object.band == Band::Detail))
            right = std::max(right, object.place.x() + object.place.width());
    }
    return across == 1 ? right : right + gap;
}

namespace {
bool belongsTo(const LayoutObject& object, const LayoutObject& column) {
    return &object == &column || object.follows.compare(column.name, Qt::CaseInsensitive) == 0;
}

// Columns stand in `objects` from left to right.
void moveColumnsBehind(std::vector<LayoutObject>& objects, const LayoutObject& column, int distance) {
    for (const LayoutObject* next = &column + 1; next != objects.data() + objects.size(); ++next) {
        if (next->band != Band::Detail || !next->follows.isEmpty())
            continue;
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

void Layout::setColumnShown(LayoutObject& column, bool shown) {
    // A hidden column keeps its width but takes no room.
    if (column.isShown() != shown)
        moveColumnsBehind(objects, column, shown ? column.place.width() : -column.place.width());
    for (LayoutObject& object : objects) {
        if (&object == &column || (object.band == Band::Header && belongsTo(object, column)))
            object.visible = {shown ? "1" : "0", {}};
    }
}
