/*
 * Draws the objects, bands and band pieces of a layout, and measures and answers their texts by
 * the rules it draws with. Control runs from band() to piece(), which fills the band's colour,
 * goes through the layout's objects in order and hands those of the band to object(); that one
 * works out the Face, the ground and the ink before it branches to the painter for the kind. A
 * nested report starts the same path again with a context of its own. Layout units become pixels
 * through Units, while the painter's pen carries the ink from object() on to the words. Fonts and
 * photographs are kept between calls.
 */
#include "runtime/view/painter.h"

#include "runtime/look/field.h"
#include "runtime/look/pictures.h"
#include "runtime/view/choices.h"
#include "runtime/view/words.h"
#include "runtime/window/units.h"

#include <QImageReader>
#include <QPainter>
#include <QPixmapCache>

namespace {

// Amounts and dates are never cut: half of one would read like another.
bool isFigure(const Painter::Context& context, const LayoutObject& object) {
    // A computed value has no column type to ask, so its alignment to the right decides.
    if (object.kind == LayoutObject::Compute)
        return object.align & Qt::AlignRight;
    if (object.kind != LayoutObject::Column || !context.store.definition())
        return false;
    // Columns count from 1: number 3 is found at index 2. A Column object must therefore carry a
    // number from 1 up to the count of columns.
    const auto type = context.store.definition()->columns[static_cast<size_t>(object.column - 1)].type;
    return type != Schema::Text && type != Schema::Blob;
}

// An amount in a grid that says nothing.
bool isZero(const Painter::Context& context, const LayoutObject& object, const QString& text) {
    // The first character is tested before the costlier questions, and it also rules out an empty
    // text, for which all_of would be true. "0.00" passes, "0.50" and "-0.00" don't.
    return text.startsWith('0') && !context.onPaper && context.store.layout().style == Layout::Grid &&
           object.align & Qt::AlignRight && isFigure(context, object) &&
           std::ranges::all_of(text, [](QChar c) { return c == '0' || c == '.'; });
}

// Relative luminance, from 0 to 1.
double light(const QColor& color) {
    // Undoes the sRGB curve, since the weights below hold for linear light only: a part of 0.5
    // becomes about 0.21.
    const auto linear = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    // The weights add up to 1, so black gives 0 and white gives 1.
    return 0.2126 * linear(color.redF()) + 0.7152 * linear(color.greenF()) + 0.0722 * linear(color.blueF());
}

// The contrast ratio of WCAG, from 1 for equal colours to 21 for black on white (1.05 / 0.05). The
// order of the two doesn't matter.
double contrast(const QColor& a, const QColor& b) {
    return (std::max(light(a), light(b)) + 0.05) / (std::min(light(a), light(b)) + 0.05);
}

// The ink for whatever brings no usable colour of its own: white on dark grounds, black on
// middling ones, Look::text on light ones. A grey of 128 has a luminance of about 0.22 and gets
// black.
QColor usualOn(const Painter::Context& context, const QColor& ground) {
    const double light = ::light(ground);
    // Printers without colours break grey up into dots.
    return light < 0.18 ? Qt::white : light < 0.5 || context.onPaper ? Qt::black : Look::text;
}

// Transparent means that the object leaves what is behind it as it is. That holds in a selected
// row, without a background, with a background mode of "1" and for a colour that can't be parsed.
QColor groundOf(const Painter::Context& context, const LayoutObject& object, long row) { // alpha 0: none
    if (context.selected || !object.background.isSet() ||
        (object.backgroundMode.isSet() && object.backgroundMode.text(context.values, row) == QLatin1String("1")))
        return Qt::transparent;
    const auto color = parseColor(object.background.text(context.values, row));
    const QColor ground = color ? colorOf(*color) : QColor(Qt::transparent);
    // White and transparent grounds stay as they are; fading concerns real colours only.
    return context.faded && ground.alpha() && ground != Qt::white ? Look::faded(ground) : ground;
}

// Needs the ground that the words will really stand on, so callers settle that first. Black counts
// as no choice, which lets it turn white on a dark ground.
QColor inkOf(const Painter::Context& context, const LayoutObject& object, long row, const QColor& ground) {
    const auto color = object.color.isSet() ? parseColor(object.color.text(context.values, row)) : std::nullopt;
    if (!color || colorOf(*color) == Qt::black)
        return usualOn(context, ground);
    // Colours chosen for white paper vanish on a coloured row.
    const auto ink = colorOf(*color);
    // Pure blue on black has a contrast of (0.0722 + 0.05) / 0.05, about 2.4, and is replaced. On
    // light grounds the chosen colour stays however pale it is, and ink equal to its ground stays
    // too, so the words remain invisible there.
    return ink != ground && light(ground) < 0.5 && contrast(ink, ground) < 2.5 ? usualOn(context, ground) : ink;
}

// Decides for painting and for measuring alike, so that a row gets the height its text is then
// drawn with.
bool wraps(const LayoutObject& object, const QFont& font, const QRectF& place, const QString& text) {
    if (text.contains('\n'))
        return true;
    if (object.edit.lines > 1)
        return true;
    // Without a line break or an edit of several lines, text wraps only where about two lines find
    // room: a font of 13 pixels needs a place 34 high. The font's size must be set in pixels,
    // because pixelSize() answers -1 for one set in points and any height would then pass.
    return object.kind != LayoutObject::Button && place.height() >= 2.6 * font.pixelSize() &&
           QFontMetricsF(font).horizontalAdvance(text) > place.width() - 2;
}

// The half pixel puts the line on the middle of the outermost pixels, inside the place. The brush
// is cleared because drawRect would otherwise fill the ground with the last one used.
void frame(QPainter& painter, const QRectF& place, const QColor& color) {
    painter.setPen(Look::hairline(painter, color));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(place.adjusted(0.5, 0.5, -0.5, -0.5));
}

void button(QPainter& painter, const Painter::Context& context, const LayoutObject& object, const QRectF& place,
            const QString& text) {
    // Smoothing, pen and brush are for the rounded shape alone; the words after restore() are
    // drawn with the caller's settings.
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Compared by name and not by address, since piece() may pass a grown copy of the object.
    const bool down = context.pressed && context.pressed->name == object.name;
    painter.setPen(QPen(down ? Look::accent : Look::line.darker(115), 1));
    painter.setBrush(down ? Look::selection : Look::paper);
    painter.drawRoundedRect(place.adjusted(0.5, 0.5, -0.5, -0.5), 4, 4);
    painter.restore();
    // Chosen against the ground of the button at rest, so the words keep their colour while it is
    // held down.
    painter.setPen(inkOf(context, object, 0, Look::paper));
    Words{text, Painter::font(object), place, Qt::AlignHCenter, 2}.paint(painter);
}

// A report inside: its heading, as many rows as fit, and what follows them.
void report(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
            const QRectF& place) {
    // The context holds its store as const, but the nested report is fetched through a store that
    // isn't. No report, or one without a definition, leaves the place empty.
    auto* inner = const_cast<DataStore&>(context.store).nestedReport(row, object.name);
    if (!inner || !inner->definition())
        return;
    // Only paper and ground are passed on. The other members take their defaults, so the outer
    // row's selection, pressed button, calendars and fading don't reach inside.
    Painter::Context within{*inner, inner->context(), context.onPaper, context.behind};
    const auto& layout = inner->layout();
    painter.save();
    painter.setClipRect(place, Qt::IntersectClip);
    double y = place.top();
    // Draws one band over the full width at y and moves y below it, so the calls must follow the
    // order from top to bottom. A band without height is skipped.
    const auto strip = [&](Band band, long at) {
        const double height = Units::pixelsY(Painter::bandLayout(layout, band).height);
        if (height > 0)
            Painter::band(painter, within, band, 0, at, {place.left(), y, place.width(), height});
        y += height;
    };
    strip(Band::Header, 1);
    // Stops at the first row that would begin below the place, so a long report costs no more than
    // what shows. With a place of 100, a header of 20 and rows of 30, rows begin at 20, 50 and 80,
    // and the clip cuts the third.
    for (long n = 1; n <= inner->RowCount() && y < place.bottom(); ++n)
        strip(Band::Detail, n);
    // Follows directly on the last row drawn; when the rows have filled the place, the clip hides
    // this and the footer.
    strip(Band::Summary, inner->RowCount());
    strip(Band::Footer, inner->RowCount());
    painter.restore();
}

// Asks for row 0 whatever row is drawn, so that the header and the rows agree on where the columns
// are.
bool isGridColumn(const Painter::Context& context, const LayoutObject& object) {
    return object.band == Band::Detail &&
           (object.kind == LayoutObject::Column || object.kind == LayoutObject::Compute) &&
           Painter::isVisible(context, object, 0);
}

// The part of a grid's band that belongs to its columns: without titles above the headings.
QRectF tableOf(const Painter::Context& context, Band band, const QRectF& place) {
    const auto& layout = context.store.layout();
    QRect columns;
    // A header's table starts at its highest heading, an object that follows a column. In a header
    // of 40 with a title at 0 and headings at 22, the table is the lower 18 pixels. Without
    // headings top stays at the bottom, and nothing is left.
    int top = band == Band::Header ? qFloor(place.height()) : 0;
    for (const auto& object : layout.objects) {
        if (isGridColumn(context, object))
            columns |= Painter::place(object);
        if (band == Band::Header && object.band == band && !object.follows.isEmpty())
            top = std::min(top, Painter::place(object).top());
    }
    // The product with 1.0 makes the width a double, as the braces accept no narrowing from int.
    return {place.left() + columns.left(), place.top() + top, columns.width() * 1.0, place.height() - top};
}

// The lines of a grid: under the band and behind each column.
void gridLines(QPainter& painter, const Painter::Context& context, Band band, const QRectF& place) {
    const bool isList = context.store.definition() && context.store.definition()->kind == Definition::List;
    if (isList || (band == Band::Footer && !context.onPaper))
        return;
    const auto color = context.onPaper ? Look::inked : band == Band::Header ? Look::line.darker(112) : Look::line;
    painter.setPen(Look::hairline(painter, color));
    const auto table = tableOf(context, band, place).adjusted(0.5, 0, -0.5, -0.5);
    // A header without headings has a table of no height, which the half pixel above has made
    // negative.
    if (table.height() < 0)
        return;
    if (band == Band::Header || band == Band::Detail) {
        for (const auto& object : context.store.layout().objects)
            if (isGridColumn(context, object)) {
                // QRect::right() is left + width - 1: a column that starts at 10 and is 50 wide
                // has its line at 59.5.
                const double edge = place.left() + Painter::place(object).right() + 0.5; // the last pixel inside
                painter.drawLine(QPointF(edge, table.top()), QPointF(edge, table.bottom()));
            }
        // A band draws its lower line only, which serves as the upper line of the next. On paper
        // the left side and the top of the header are still open and are closed here.
        if (context.onPaper) {
            painter.drawLine(table.topLeft(), table.bottomLeft());
            if (band == Band::Header)
                painter.drawLine(table.topLeft() + QPointF(0, 0.5), table.topRight() + QPointF(0, 0.5));
        }
    }
    painter.drawLine(table.bottomLeft(), table.bottomRight());
}

// What an object looks like where it stands.
struct Face {
    // The order counts: isField is built on inTable, and that on isEnabled.
    Face(const Painter::Context& context, const LayoutObject& object, long row) {
        const auto style = context.store.layout().style;
        const bool isChoice = object.edit.kind == EditStyle::CheckBox || object.edit.kind == EditStyle::Radio;
        isEditor = object.kind == LayoutObject::Column && !object.isPicture;
        // Paper keeps just isEditor, which still decides the padding of the words and the branch
        // for check boxes and radio buttons. All frames and arrows fall away with the rest.
        if (context.onPaper)
            return;
        // Row 0 stands for no row and is ruled out before the store is asked.
        isEnabled = isEditor && context.enabled && row > 0 && context.store.isEnterable(row, object.column);
        inTable = style == Layout::Tabular && isEnabled && object.border == 0;
        // In a form closed fields count too, with a flat ground; in a tabular layout only those
        // that take input do.
        isField = isEditor && !isChoice && object.band == Band::Detail && (style == Layout::Form || inTable);
        isRaised = object.kind == LayoutObject::Text && object.border == 6;
        // A label takes Look::label, so it must have neither a colour nor a size of its own and
        // must stand on a ground light enough for Look::text.
        isLabel = object.kind == LayoutObject::Text && style == Layout::Form && !object.color.isSet() &&
                  object.fontSize == 0 && usualOn(context, context.behind) == Look::text;
    }

    bool isEditor = false;
    bool isEnabled = false; // takes input
    bool isField = false;   // stands in a frame of its own
    bool inTable = false;   // the frame is shared with the neighbours
    bool isRaised = false;  // a text that works as a button
    bool isLabel = false;
};

void straightLine(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
                  QPointF origin) {
    const auto usual = context.onPaper ? Look::inked : Look::line;
    auto pen = Look::hairline(painter, object.color.isSet() ? inkOf(context, object, row, context.behind) : usual);
    // The hairline stays up to one pixel; a thicker pen takes over its colour.
    if (const int thick = Units::pixelsY(object.thickness); thick > 1)
        pen = QPen(pen.color(), thick);
    painter.setPen(pen);
    const auto at = [&](int x, int y) { return origin + QPointF(Units::pixelsX(x) + 0.5, Units::pixelsY(y) + 0.5); };
    const auto& place = object.place;
    // From one corner of the place to the opposite one: no height makes a level line, no width an
    // upright one. Such places are empty, which is why object() draws lines before it turns empty
    // places away.
    painter.drawLine(at(place.x(), place.y()), at(place.x() + place.width(), place.y() + place.height()));
}

// What the words stand on then.
QColor paintGround(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
                   const QRectF& place, const Face& face) {
    // The object's own background comes first. A field without one takes the row's colour when
    // selected, else paper or, closed to input, the flat colour.
    auto ground = groundOf(context, object, row);
    if (!ground.alpha() && face.isField)
        ground = context.selected ? context.behind : face.isEnabled ? Look::paper : Look::flat;
    if (face.isField && !face.inTable) {
        // A closed field gets an edge in the colour of its ground, so no frame is seen.
        Look::field(painter, place, ground, face.isEnabled ? Look::fieldEdge : ground);
        return ground;
    }
    // Nothing is filled then, but the caller still learns what the words stand on and can choose a
    // readable ink.
    if (!ground.alpha())
        ground = context.behind;
    else if (!context.onPaper || ground != context.behind) // it would cover the line above
        painter.fillRect(place, ground);
    if (face.isField) {
        // One pixel larger to the right and below, so that neighbours share a line: a field from 0
        // to 80 and the next from 80 both draw it at 80.5.
        frame(painter, place.adjusted(0, 0, 1, 1), Look::fieldEdge);
    } else if (object.kind == LayoutObject::Rectangle && object.border == 0) {
        frame(painter, place, object.color.isSet() ? inkOf(context, object, row, ground) : Look::inked);
    } else if (object.border && object.edit.kind != EditStyle::CheckBox && object.edit.kind != EditStyle::Radio) {
        frame(painter, place, context.onPaper ? Look::inked : object.border == 5 ? Look::accent : Look::fieldEdge);
    }
    return ground;
}

// A user's photograph, read only as large as it is shown.
QPixmap photograph(const QString& path, const QSize& room) {
    // The room belongs to the key because the picture is kept at its reduced size; another room
    // needs another reading.
    const QString key = QStringLiteral("%1 %2x%3").arg(path).arg(room.width()).arg(room.height());
    QPixmap photograph;
    if (!path.isEmpty() && !QPixmapCache::find(key, &photograph)) {
        QImageReader reader(path);
        reader.setAutoTransform(true);
        // Set before the reading, so that the reader delivers the small picture and the full one
        // needn't be kept. The proportions stay, so one side may be shorter than the room.
        reader.setScaledSize(reader.size().scaled(room, Qt::KeepAspectRatio));
        photograph = QPixmap::fromImageReader(&reader);
        QPixmapCache::insert(key, photograph);
    }
    return photograph;
}

void picture(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
             const QRectF& place) {
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    if (object.isPicture) {
        // Twice the size of the place, which leaves detail for a painter that is scaled up: a
        // place of 60 by 40 asks for at most 120 by 80.
        const QPixmap picture =
            photograph(context.store.item(row, object.column).toString().text(), place.size().toSize() * 2);
        // A photograph keeps its proportions and is centred, whereas the named pictures below fill
        // the whole place.
        QRectF shown({}, QSizeF(picture.size()).scaled(place.size(), Qt::KeepAspectRatio));
        shown.moveCenter(place.center());
        if (!picture.isNull())
            painter.drawPixmap(shown, picture, picture.rect());
    } else if (const QPixmap picture = Pictures::find(object.text.text(context.values, row), qRound(place.height()));
               !picture.isNull()) {
        painter.drawPixmap(place, picture, picture.rect());
    }
}

// A list without entries only tells of its arrow, which brings a calendar to a date.
bool drops(const Painter::Context& context, const LayoutObject& object) {
    return object.edit.kind == EditStyle::List || Painter::hasCalendar(context, object) ||
           (object.edit.kind == EditStyle::Codes && (!object.edit.codes.empty() || isFigure(context, object)));
}

constexpr int sortMark = 14; // room in a heading

// By the column under this heading: 1 upwards, -1 downwards, 0 the rows aren't sorted by it first.
int sortingOf(const Painter::Context& context, const LayoutObject& object) {
    if (context.onPaper || object.band != Band::Header || object.kind != LayoutObject::Text ||
        object.follows.isEmpty() || context.store.layout().style != Layout::Grid)
        return 0;
    // Only the first criterion earns a mark. From "amount D, name A" this takes "amount D", whose
    // name is compared without regard to case and whose final D gives -1.
    const QString first = context.store.sortCriteria().section(',', 0, 0);
    if (object.follows.compare(first.section(' ', 0, 0), Qt::CaseInsensitive) != 0)
        return 0;
    return first.endsWith('D') ? -1 : 1;
}

void mark(QPainter& painter, const QPointF& middle, int direction) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Look::accent);
    // y grows downwards, so a direction of 1 puts the base below the middle and the tip above it;
    // -1 mirrors both.
    painter.drawPolygon(QPolygonF{middle + QPointF(-4, 2.5 * direction), middle + QPointF(4, 2.5 * direction),
                                  middle + QPointF(0, -2.5 * direction)});
    painter.restore();
}

// Used by object() to paint and by hiddenText() to find out what is cut, so the two agree on font,
// room and wrapping.
Words wordsOf(const Painter::Context& context, const LayoutObject& object, long row, QRectF place, const Face& face) {
    // Must match the condition under which object() draws the arrow. The words give up 16 of its
    // 20 pixels: a field that ends at 100 leaves them room up to 84.
    if (face.isField && face.isEnabled && drops(context, object))
        place.setRight(place.right() - Painter::arrowWidth + 4);
    Words words{Painter::text(context, object, row), Painter::font(object), place, object.align};
    const bool isFigure = ::isFigure(context, object);
    // Comes after the place was narrowed, since wrapping is measured against the room that is
    // left. Figures stay on one line.
    words.isWrapped = !isFigure && wraps(object, words.font, place, words.text);
    // Numbers and totals stand in line with the fields of their column.
    const bool inColumn = face.isEditor || (isFigure && object.align & Qt::AlignRight) ||
                          context.store.layout().style == Layout::Grid || !object.follows.isEmpty() ||
                          (object.kind == LayoutObject::Compute && object.band == Band::Detail);
    words.room = inColumn ? Words::padding : 2;
    // The first case that holds wins: on paper even figures shrink, and on the screen a figure in
    // a field condenses before the rule for fields could cut it.
    words.tight = context.onPaper ? Words::Shrinks
                  : isFigure      ? Words::Condenses
                  : face.isEditor ? Words::Cuts
                                  : Words::TakesMargins;
    const bool isTotal = isFigure && object.kind == LayoutObject::Compute && object.band != Band::Detail;
    if (context.onPaper && isTotal)
        words.leastRoom = 3; // no line keeps them apart
    words.inMiddle = context.onPaper && object.band == Band::Detail && context.store.layout().style != Layout::Form;
    return words;
}

} // namespace

namespace Painter {

QRect place(const LayoutObject& object) { return Units::toPixels(object.place); }

const BandLayout& bandLayout(const Layout& layout, Band band, int group) {
    static const BandLayout none;
    // Groups count from 1. A group of 0 wraps round to the largest size_t and fails the tests
    // below like a level past the last one, so both answer the empty band.
    const auto level = static_cast<size_t>(group - 1);
    switch (band) {
    case Band::Header:
        return layout.header;
    case Band::Detail:
        return layout.detail;
    case Band::Summary:
        return layout.summary;
    case Band::Footer:
        return layout.footer;
    case Band::GroupHeader:
        return level < layout.groups.size() ? layout.groups[level].header : none;
    case Band::GroupTrailer:
        return level < layout.groups.size() ? layout.groups[level].trailer : none;
    }
    return none;
}

QFont font(const LayoutObject& object) {
    struct Key {
        int size;
        bool bold, underline;
        bool operator==(const Key&) const = default;
    };
    // Kept for the life of the program and not locked, so fonts must be asked for from one thread.
    static std::vector<std::pair<Key, QFont>> known; // a handful
    const Key key{object.fontSize, object.bold, object.underline};
    for (const auto& [is, font] : known)
        if (is == key)
            return font;
    auto font = Look::font();
    // Pixels, so that a scaled painter scales text like everything else.
    if (object.fontSize > 0)
        font.setPixelSize(qRound(object.fontSize * 96 / 72.0));
    font.setBold(object.bold);
    font.setUnderline(object.underline);
    known.emplace_back(key, font);
    return font;
}

bool hasCalendar(const Context& context, const LayoutObject& object) {
    constexpr int narrowest = 100; // for a day and an arrow
    const bool isTyped = object.edit.kind == EditStyle::Edit || object.edit.kind == EditStyle::Mask ||
                         (object.edit.kind == EditStyle::Codes && object.edit.codes.empty());
    // The arrow would have nothing to bring up, or would leave the date too little room. The test
    // for a column also comes before its number is used as an index.
    if (!context.calendars || object.kind != LayoutObject::Column || place(object).width() < narrowest || !isTyped)
        return false;
    const auto type = context.store.definition()->columns[static_cast<size_t>(object.column - 1)].type;
    return type == Schema::Date || type == Schema::DateTime;
}

bool isVisible(const Context& context, const LayoutObject& object, long row) {
    // Spares the evaluation for an object that is simply visible.
    if (object.visible.expression.isEmpty() && object.visible.value == QLatin1String("1"))
        return true;
    return object.visible.isTrue(context.values, row);
}

QString text(const Context& context, const LayoutObject& object, long row) {
    switch (object.kind) {
    case LayoutObject::Text:
    case LayoutObject::Button:
        return object.text.text(context.values, row);
    case LayoutObject::Compute: {
        // Without an expression the fixed value is shown. It is wrapped in Any so that both
        // branches have the same type.
        const auto value = object.text.expression.isEmpty() ? Any(object.text.value)
                                                            : object.text.expression.value(context.values, row);
        return (object.format.isEmpty() ? String(value) : String(value, object.format)).text();
    }
    case LayoutObject::Column:
        return row > 0 ? context.store.displayText(row, object) : QString();
    default:
        return {};
    }
}

void arrow(QPainter& painter, const QRectF& field, const QColor& color) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // The middle of the strip of 20: in a field that ends at 100 the tip is at 90. The arms rise 4
    // pixels from it, so 2 below the centre line puts the arrow in the middle.
    const QPointF tip(field.right() - arrowWidth / 2.0, field.center().y() + 2);
    painter.setPen(QPen(color, 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF points[]{tip + QPointF(-4, -4), tip, tip + QPointF(4, -4)};
    painter.drawPolyline(points, 3);
    painter.restore();
}

void object(QPainter& painter, const Context& context, const LayoutObject& object, long row, QPointF origin) {
    if (!isVisible(context, object, row))
        return;
    if (object.kind == LayoutObject::Line)
        return straightLine(painter, context, object, row, origin);
    const QRectF place = QRectF(Painter::place(object)).translated(origin);
    if (place.isEmpty())
        return;

    const Face face(context, object, row);
    // Buttons bring their own ground and frame, so they leave before paintGround().
    if (object.kind == LayoutObject::Button || face.isRaised)
        return button(painter, context, object, place, text(context, object, row));
    const auto ground = paintGround(painter, context, object, row, place, face);
    // Set after the ground is painted, because that changes the pen and because the ink depends on
    // the ground.
    painter.setPen(face.isLabel ? Look::label : inkOf(context, object, row, ground));
    if (face.isEditor && object.edit.kind == EditStyle::CheckBox)
        Choices::paintCheckBox(painter, context, object, row, place, face.isEnabled);
    else if (face.isEditor && object.edit.kind == EditStyle::Radio)
        Choices::paintRadioButtons(painter, context, object, row, place, face.isEnabled);
    else if (object.kind == LayoutObject::Report)
        report(painter, context, object, row, place);
    else if (object.kind == LayoutObject::Picture || object.isPicture)
        picture(painter, context, object, row, place);
    else if (object.kind != LayoutObject::Rectangle) {
        auto words = wordsOf(context, object, row, place, face);
        if (const int direction = sortingOf(context, object)) {
            // The mark stands at the end away from the words: on the left of a heading aligned to
            // the right, else on the right.
            const double right = object.align & Qt::AlignRight ? place.left() + sortMark : place.right();
            mark(painter, QPointF(right - sortMark / 2.0, place.center().y()), direction);
            // The words yield 10 of the mark's 14 pixels, on the side where it stands.
            words.place.adjust(object.align & Qt::AlignRight ? sortMark - 4 : 0, 0,
                               object.align & Qt::AlignRight ? 0 : 4 - sortMark, 0);
        }
        // Only a zero in the usual ink changes; one with a colour of its own, or on a dark ground,
        // keeps it.
        if (isZero(context, object, words.text) && painter.pen().color() == Look::text)
            painter.setPen(Look::inked);
        if (!words.text.isEmpty())
            words.paint(painter);
        if (face.isField && face.isEnabled && drops(context, object))
            arrow(painter, place, Look::faint);
    }
}

void band(QPainter& painter, const Context& context, Band band, int group, long row, const QRectF& place) {
    piece(painter, context, band, group, row, place, 0, place.height());
}

void piece(QPainter& painter, const Context& context, Band band, int group, long row, const QRectF& place, double from,
           double to) {
    const auto& layout = context.store.layout();
    // The tolerance absorbs rounding, so a piece that covers the band to within a hundredth of a
    // pixel is drawn without a clip.
    const bool whole = from <= 0 && to >= place.height() - 0.01;
    const QRectF seen(place.left(), place.top() + from, place.width(), to - from);
    if (!whole) {
        painter.save();
        painter.setClipRect(seen, Qt::IntersectClip);
    }
    // A copy, so that the band's colour counts as the ground for its own objects and lines and not
    // for the caller's next band.
    auto within = context;
    const auto& color = bandLayout(layout, band, group).color;
    if (color.isSet() && !context.selected)
        if (const auto value = parseColor(color.text(context.values, row)))
            if (const auto ground = ::colorOf(*value); ground.alpha()) {
                // On paper the colour of a grid's band stays within its columns and off the titles
                // above the headings.
                const bool isTable = context.onPaper && layout.style == Layout::Grid;
                painter.fillRect(isTable ? seen & tableOf(context, band, place) : seen, ground);
                within.behind = ground;
            }
    // What the row has grown beyond the band's design, in units; 0 or less means that no object is
    // changed.
    const int more = Units::y(place.height()) - bandLayout(layout, band, group).height;
    const int lastLine = more > 0 ? Painter::lastLine(layout) : 0;
    for (const auto& object : layout.objects) {
        if (object.band != band || object.group != group)
            continue;
        // Reaching the top of the lowest object is enough. With that top at 90, an object from 10
        // with a height of 70 ends at 79 and stays, one with a height of 100 ends at 109 and
        // grows.
        const bool grows = more > 0 && object.place.bottom() >= lastLine;
        if (!whole) {
            const auto at = Painter::place(object);
            // Leaves out what lies wholly outside the piece, counting the growth. An object across
            // a page break is drawn in both pieces, and the clip gives each its part.
            if (at.top() >= to || at.bottom() + 1 + (grows ? Units::pixelsY(more) : 0) <= from)
                continue;
        }
        if (!grows) {
            Painter::object(painter, within, object, row, place.topLeft());
            continue;
        }
        // Changed as a copy, since the layout serves the other rows too.
        auto taller = object;
        if (object.kind == LayoutObject::Line && object.place.height() == 0)
            taller.place.translate(0, more); // closes the row
        else
            taller.place.setHeight(object.place.height() + more);
        Painter::object(painter, within, taller, row, place.topLeft());
    }
    // After the objects, whose grounds would cover the lines, and before restore(), so that the
    // piece's clip still holds.
    if (layout.style == Layout::Grid)
        gridLines(painter, within, band, place);
    if (!whole)
        painter.restore();
}

int lastLine(const Layout& layout) {
    int top = 0;
    // Lines don't count: one that closes the row at the bottom would become the last line itself,
    // and the texts above it would no longer grow. Without objects the answer is 0.
    for (const auto& object : layout.objects)
        if (object.band == Band::Detail && object.isShown() && object.kind != LayoutObject::Line)
            top = std::max(top, object.place.top());
    return top;
}

int neededHeight(const Context& context, const LayoutObject& object, long row) {
    const auto place = Painter::place(object);
    Words words{text(context, object, row), font(object), place};
    const bool fits = QFontMetricsF(words.font).horizontalAdvance(words.text) <= place.width() - 2;
    // Never less than the designed height. Text that fits on one line keeps it; where wrapped text
    // takes 46.2 pixels in a place of 20, the answer is 47.
    return fits && !wraps(object, words.font, place, words.text) ? place.height()
                                                                 : std::max(place.height(), qCeil(words.height()));
}

QString hiddenText(const Context& context, const LayoutObject& object, long row) {
    // Pictures, check boxes and radio buttons show no words that could be cut.
    const bool hasWords = object.kind == LayoutObject::Text || object.kind == LayoutObject::Compute ||
                          (object.kind == LayoutObject::Column && !object.isPicture &&
                           object.edit.kind != EditStyle::CheckBox && object.edit.kind != EditStyle::Radio);
    if (!hasWords)
        return {};
    const auto words = wordsOf(context, object, row, place(object), Face(context, object, row));
    return words.areCut() ? words.text : QString();
}

} // namespace Painter
