/*
 * Lays a DataStore out on sheets of paper, then draws them or reads their texts. Flow walks the
 * rows once and collects one flat list of strips, nested reports included; fill() deals these out
 * to sheets, repeats headings and cuts what is higher than a page. Painting and text both go
 * through visit(), which turns the strips of a sheet back into bands with a place and a visible
 * piece. The layout is made once, in the constructor, and keeps references to the store and
 * pointers to its nested reports, so these must outlive it.
 */
#include "runtime/print/pages.h"

#include "runtime/print/paper.h"
#include "runtime/window/units.h"

#include <QPainter>

namespace {

// A piece of a band that is never split over two pages, unless it is higher than a page.
struct Strip {
    DataStore* store = nullptr; // of the nested report, null: the one that is printed
    Band band = Band::Detail;
    int group = 0;
    long row = 0;
    long last = 0;    // several rows side by side
    long mainRow = 0; // of the printed store
    double x = 0;
    double from = 0; // top and bottom of the piece inside its band
    double to = 0;
    double whole = 0; // height of the band
    // An index and not a pointer, because the list may move while it grows. A heading names its
    // own outer heading in the same way, and -1 ends that chain.
    int heading = -1; // strip that is repeated above this one at the top of a page
    // Set on headings, so that they don't end a page alone, and on whatever stands before a
    // closing band.
    bool keepWithNext = false;

    double height() const { return to - from; }
};

struct Placed {
    int strip;
    // y counts from below the page header, from and to inside the strip's band. A strip that is
    // cut has an entry on each sheet it reaches.
    double y, from, to;
};

struct Sheet {
    std::vector<Placed> strips;
    double bottom = 0; // of the last strip
    // Rows of the printed store, counted from 1; 0 until note() has recorded one.
    long first = 0, last = 0;
};

// What expressions see on a page.
class PageContext : public ExpressionContext {
public:
    PageContext(const DataStore& store, long number, long count, std::pair<long, long> rows)
        : store(store), inner(store.context()), number(number), count(count), rows(rows) {}

    Any item(long row, int column) const override { return inner.item(row, column); }
    Decimal itemNumber(long row, int column) const override { return inner.itemNumber(row, column); }
    DateTime itemMoment(long row, int column) const override { return inner.itemMoment(row, column); }
    std::optional<std::string_view> itemText(long row, int column, std::string& room) const override {
        return inner.itemText(row, column, room);
    }
    quint64 version() const override { return inner.version(); } // totals are added up once for all pages
    // The expression is evaluated against this object and not the inner context, so that a
    // computed field that uses another one still gets this page's number and rows all the way
    // down.
    Any computed(long row, const QString& name) const override {
        const auto* object = store.layout().find(name);
        return object && !object->text.expression.isEmpty() ? object->text.expression.value(*this, row)
                                                            : inner.computed(row, name);
    }
    long rowCount() const override { return inner.rowCount(); }
    long currentRow() const override { return 0; } // nobody stands on paper
    bool isRowModified(long row) const override { return inner.isRowModified(row); }
    // The same range whichever row asks. For a nested report visit() passes all its rows, as its
    // pages aren't tracked separately.
    std::pair<long, long> rowsOfPage(long) const override { return rows; }
    std::pair<long, long> rowsOfGroup(long row, int level) const override { return inner.rowsOfGroup(row, level); }
    long page() const override { return number; }
    long pageCount() const override { return count; }

private:
    const DataStore& store;
    const ExpressionContext& inner;
    long number, count;
    std::pair<long, long> rows;
};

// In pixels: four layout units make one vertically, while widths below are multiplied by 7/32, so
// that 3200 units give 700 pixels.
double bandHeight(const Layout& layout, Band band, int group = 0) {
    return Painter::bandLayout(layout, band, group).height / 4.0;
}

// The footer's totals follow the last row; what stands below them keeps to the foot of the page.
double endOfTotals(const Layout& layout) {
    double end = 0;
    for (const auto& object : layout.objects)
        if (object.band == Band::Footer && object.text.expression.readsOtherRows())
            end = std::max(end, Painter::place(object).bottom() + 1.0);
    // A total with its bottom at 20 gives an end of 21. An object from 18 to 30 would be cut
    // there, so the end moves to 31, and the objects are checked again because the new end may cut
    // another. Each move makes the end larger, so the loop stops.
    for (bool moved = end > 0; moved;) { // never through an object
        moved = false;
        for (const auto& object : layout.objects) {
            const auto place = Painter::place(object);
            if (object.band == Band::Footer && place.top() < end && place.bottom() + 1 > end) {
                end = place.bottom() + 1.0;
                moved = true;
            }
        }
    }
    // Without totals this is 0, and the whole footer stays at the foot of the page.
    return std::min(end, bandHeight(layout, Band::Footer));
}

// Collects the strips of a store from its first row to the last.
class Flow {
public:
    explicit Flow(std::vector<Strip>& strips) : strips(strips) {}

    // Calls itself through detail() for reports inside reports. `heading` is the strip to repeat
    // above everything added here, `mainRow` the row of the printed store that a nested report
    // belongs to. The header of the printed store makes no strip, since visit() draws it on every
    // page.
    void add(const DataStore& store, DataStore* nested, double x, int heading, long mainRow) {
        const auto& layout = store.layout();
        // A composite has no rows of its own, only reports.
        const long rows = store.definition()->kind == Definition::Composite ? 1 : store.RowCount();
        const int outside = heading;
        Strip strip{nested, Band::Header, 0, std::min(rows, 1L), 0, mainRow, x};
        if (nested)
            heading = band(layout, strip, heading);

        // An end of 0 lies before row 1, so every group opens at the first row. headings[0] is the
        // heading outside all groups, headings[n] the one for group level n, counted from 1.
        std::vector<long> groupEnds(layout.groups.size(), 0);
        std::vector<int> headings{heading};
        const auto growing = growingObjects(store);
        for (long row = 1; row <= rows;) {
            strip.mainRow = nested ? mainRow : row;
            for (size_t level = 0; level < groupEnds.size(); ++level)
                if (groupEnds[level] < row) {
                    groupEnds[level] = store.context().rowsOfGroup(row, static_cast<int>(level) + 1).second;
                    // Forgets the old heading of this group and of the groups inside it, so that
                    // the new one hangs on the heading just outside.
                    headings.resize(level + 1);
                    strip.band = Band::GroupHeader;
                    strip.group = static_cast<int>(level) + 1;
                    strip.row = row;
                    // A group without a header band repeats its outer heading here, which keeps
                    // the list at one entry per level.
                    headings.push_back(band(layout, strip, headings.back()));
                }
            const long end = groupEnds.empty() ? rows : groupEnds.back();
            strip.band = Band::Detail;
            strip.group = 0;
            strip.row = row;
            // Rows side by side don't cross the end of the innermost group: with three across, row
            // 4 and a group that ends at 5, the strip holds rows 4 and 5 and the next one starts
            // at 6.
            strip.last = std::min(end, row + std::max(1, layout.across) - 1);
            detail(store, strip, headings.back(), growing);
            row = strip.last + 1;

            strip.band = Band::GroupTrailer;
            // `row` is already the next one to lay out, so the trailers are evaluated on the last
            // row of their group.
            strip.row = row - 1;
            // From the innermost group outwards, up to the first one that goes on.
            for (auto level = groupEnds.size(); level > 0 && groupEnds[level - 1] < row; --level) {
                strip.group = static_cast<int>(level);
                // The heading outside the group: a trailer that moves to a new page doesn't bring
                // its group's header along.
                closing(layout, strip, headings[level - 1]);
            }
        }
        strip.band = Band::Summary;
        strip.group = 0;
        strip.row = rows;
        strip.mainRow = nested ? mainRow : rows;
        closing(layout, strip, outside);
        // Only here does a footer become a strip that stands once, at the end. Otherwise visit()
        // draws the printed store's footer on each page.
        if (nested || layout.style == Layout::Grid) {
            strip.band = Band::Footer;
            closing(layout, strip, outside);
        }
    }

private:
    // The heading for what follows: this band, or the outer one where there is none.
    int band(const Layout& layout, Strip strip, int heading) {
        // `strip` is a copy, so the height and the flags set here don't reach the caller's next
        // band.
        strip.to = strip.whole = bandHeight(layout, strip.band, strip.group);
        if (strip.to <= 0)
            return heading;
        strip.last = strip.row;
        strip.heading = heading;
        strip.keepWithNext = true;
        strips.push_back(strip);
        return static_cast<int>(strips.size()) - 1;
    }

    // Totals don't stand on a page without a row.
    void closing(const Layout& layout, Strip strip, int heading) {
        strip.to = strip.whole = bandHeight(layout, strip.band, strip.group);
        if (strip.to <= 0)
            return;
        strip.last = strip.row;
        strip.heading = heading;
        // Ties this band to the strip before it, whichever band or report that came from.
        if (!strips.empty())
            strips.back().keepWithNext = true;
        strips.push_back(strip);
    }

    void detail(const DataStore& store, Strip strip, int heading, const std::vector<const LayoutObject*>& growing) {
        strip.heading = heading;
        strip.to = strip.whole = bandHeight(store.layout(), Band::Detail);
        const Painter::Context context{store, store.context(), true};
        for (long row = strip.row; row <= strip.last; ++row)
            for (const auto* object : growing) {
                if (!Painter::isVisible(context, *object, row))
                    continue;
                const int more = Painter::neededHeight(context, *object, row) - Painter::place(*object).height();
                // The highest text of all rows side by side decides: in a band of 20 pixels, a
                // text placed 16 high that needs 48 asks for 32 more and makes the strip 52 high.
                strip.to = strip.whole = std::max(strip.to, bandHeight(store.layout(), Band::Detail) + more);
            }
        for (const auto& object : store.layout().objects)
            if (object.kind == LayoutObject::Report && object.band == Band::Detail &&
                Painter::isVisible(context, object, strip.row))
                if (auto* report = const_cast<DataStore&>(store).nestedReport(strip.row, object.name);
                    report && report->definition()) {
                    // What stands above the report, the report with all its rows, what stands below it.
                    const auto place = Painter::place(object);
                    // Starts at strip.from, the end of the previous report in this row, so that
                    // several reports cut the band into successive pieces. Where a report begins
                    // higher than that, there is no piece between them.
                    auto above = strip;
                    above.to = place.top();
                    if (above.height() > 0)
                        strips.push_back(above);
                    // Adds to the same list that `above` went into, which puts the report's strips
                    // between the two pieces of the row.
                    add(*report, report, strip.x + place.left(), heading, strip.mainRow);
                    strip.from = std::min<double>(place.bottom() + 1, strip.whole);
                }
        // Nothing is left when the report reaches down to the end of the band.
        if (strip.height() <= 0)
            return;
        if (strip.from > 0 && !strips.empty()) // what ends the row doesn't begin a page without the end of its report
            strips.back().keepWithNext = true;
        strips.push_back(strip);
    }

    // Texts on the last line of the row, so that nothing stands in the way below.
    static std::vector<const LayoutObject*> growingObjects(const DataStore& store) {
        std::vector<const LayoutObject*> result;
        const int last = Painter::lastLine(store.layout());
        for (const auto& object : store.layout().objects)
            if (object.band == Band::Detail && object.kind == LayoutObject::Column && !object.isPicture &&
                object.place.bottom() >= last &&
                store.definition()->columns[static_cast<size_t>(object.column) - 1].type == Schema::Text)
                result.push_back(&object);
        return result;
    }

    std::vector<Strip>& strips;
};

} // namespace

struct Pages::Book {
    explicit Book(const DataStore& store) : store(store) {
        // Without a definition there are no sheets, and count() is 0.
        if (!store.definition())
            return;
        const auto& layout = store.layout();
        // At least one unit wide, since the scale below divides by it. With 3200 units and two
        // rows across, the width is 1400 pixels.
        width = std::max(1, layout.width()) * 7 / 32.0 * std::max(1, layout.across);
        paper = Paper::of(layout, width);
        // Shrinks and never enlarges. Strips keep the layout's own scale, so room() divides the
        // height of the body: at a scale of 0.5, 1000 pixels of paper hold 2000 of layout.
        scale = std::min(1.0, paper.body().width() / width);
        headerHeight = bandHeight(layout, Band::Header);
        const bool isGrid = layout.style == Layout::Grid; // its totals stand once, as closing lines do
        footerHeight = isGrid ? 0 : bandHeight(layout, Band::Footer);
        totalsHeight = isGrid ? 0 : endOfTotals(layout);
        // Just where a band closes the table on its last page. The place also reserves height in
        // room(), so it has to be set before fill().
        if (layout.summary.height > 0 || (isGrid && layout.footer.height > 0)) {
            continued.text.value = QStringLiteral("接下页");
            continued.align = Qt::AlignRight | Qt::AlignVCenter;
            continued.place = {0, 0, Units::x(width), 80};
        }
        Flow(strips).add(store, nullptr, 0, -1, 0);
        fill();
    }

    double room() const {
        const double lastLine = Painter::place(continued).height();
        // Room for strips on one sheet, the same on all. The minimum of 40 makes sure that place()
        // gets further with each new sheet, even when header and footer fill the paper.
        return std::max(40.0, paper.body().height() / scale - headerHeight - footerHeight - lastLine);
    }

    // Where a page says that the totals are still to come; without it they might seem to be missing.
    std::optional<QPointF> continuation(int page) const {
        // The last page has the totals themselves.
        if (continued.place.isEmpty() || page >= static_cast<int>(sheets.size()))
            return {};
        return QPointF(0, headerHeight + sheet(page)->bottom + totalsHeight);
    }

    void fill() {
        // The first sheet exists before any strip does, so a store without rows still gives one
        // page.
        sheets.emplace_back();
        const int end = static_cast<int>(strips.size());
        for (int n = 0; n < end;) {
            int next = n + 1;
            double height = at(n).height();
            // Gathers the chain that starts at n: a group header of 30 and a row of 20 count as
            // 50, and with 870 of 900 used both move to the next sheet.
            for (; at(next - 1).keepWithNext && next < end; ++next)
                height += at(next).height();
            if (height > room()) // can't be kept together
                next = n + 1;
            // `height` may still be the sum of a chain that was given up above, hence the strip's
            // own height in that case. The 0.01 absorbs rounding, and a sheet without strips is
            // never left behind blank.
            if (sheets.back().bottom + (next > n + 1 ? height : at(n).height()) > room() + 0.01 &&
                !sheets.back().strips.empty())
                newSheet(n);
            for (; n < next; ++n)
                place(n);
        }
    }

    const Strip& at(int n) const { return strips[static_cast<size_t>(n)]; }

    void newSheet(int before) {
        sheets.emplace_back();
        std::vector<int> headings;
        double height = 0;
        // Goes from the innermost heading outwards, so they are placed in reverse below.
        for (int n = at(before).heading; n >= 0; n = at(n).heading) {
            headings.push_back(n);
            height += at(n).height();
        }
        // All headings or none: they are left out where the strip would no longer fit beneath
        // them.
        if (height + at(before).height() < room())
            for (auto n = headings.rbegin(); n != headings.rend(); ++n)
                place(*n, true);
    }

    void place(int n, bool repeated = false) {
        double from = at(n).from;
        // With room for 900, a strip of 1000 on an empty sheet becomes a piece from 0 to 900 and
        // one from 900 to 1000.
        while (at(n).to - from > room() - sheets.back().bottom + 0.01) { // higher than a page
            const double part = room() - sheets.back().bottom;
            if (part > 0) {
                sheets.back().strips.push_back({n, sheets.back().bottom, from, from + part});
                sheets.back().bottom += part;
            }
            note(n, repeated);
            from += std::max(0.0, part);
            // Not newSheet(): the rest of a cut strip goes on at the top without repeated
            // headings.
            sheets.emplace_back();
        }
        sheets.back().strips.push_back({n, sheets.back().bottom, from, at(n).to});
        sheets.back().bottom += at(n).to - from;
        note(n, repeated);
    }

    void note(int n, bool repeated) {
        const auto& strip = at(n);
        // A repeated heading carries the row where its group began, which stands on an earlier
        // sheet and would pull `first` back. Row 0 comes from a store without rows.
        if (repeated || strip.mainRow == 0)
            return;
        auto& sheet = sheets.back();
        // Just the printed store's own rows stand side by side in its numbering; in a nested strip
        // `last` counts the report's rows and must not be mixed in.
        const bool several = !strip.store && strip.band == Band::Detail;
        sheet.first = sheet.first ? sheet.first : strip.mainRow;
        sheet.last = std::max(sheet.last, several ? strip.last : strip.mainRow);
    }

    const Sheet* sheet(int page) const {
        return page >= 1 && page <= static_cast<int>(sheets.size()) ? &sheets[static_cast<size_t>(page) - 1] : nullptr;
    }

    // Calls for every band on the page: context, band, group, row, its place on the layout's scale, and the
    // piece of it that is seen.
    void visit(int page, const auto& call) const {
        const auto* sheet = this->sheet(page);
        if (!sheet)
            return;
        const auto& layout = store.layout();
        const PageContext values(store, page, static_cast<long>(sheets.size()), {sheet->first, sheet->last});
        const Painter::Context context{store, values, true};
        const int across = std::max(1, layout.across);
        // A grid with several rows across gets its header above each of them.
        const int headers = layout.style == Layout::Grid ? across : 1;
        if (headerHeight > 0)
            for (int n = 0; n < headers; ++n)
                call(context, Band::Header, 0, sheet->first,
                     QRectF(n * width / headers, 0, width / headers, headerHeight), 0.0, headerHeight);
        for (const auto& placed : sheet->strips) {
            const auto& strip = at(placed.strip);
            // Top of the whole band, which for a later piece lies above the sheet: a piece from
            // 900 placed at 0 under a header of 40 gives -860, so that its visible part begins at
            // 40.
            const double y = headerHeight + placed.y - placed.from;
            if (strip.store) {
                // Page number and count are those of the printed store.
                const PageContext inner(*strip.store, page, static_cast<long>(sheets.size()),
                                        {1, strip.store->RowCount()});
                call(Painter::Context{*strip.store, inner, true}, strip.band, strip.group, strip.row,
                     QRectF(strip.x, y, strip.store->layout().width() * 7 / 32.0, strip.whole), placed.from, placed.to);
                continue;
            }
            const bool several = strip.band == Band::Detail && across > 1;
            for (long row = strip.row; row <= strip.last; ++row)
                call(context, strip.band, strip.group, row,
                     QRectF(static_cast<double>(row - strip.row) * width / across, y, several ? width / across : width,
                            strip.whole),
                     placed.from, placed.to);
        }
        const auto footer = [&](double y, double from, double to) {
            // The rectangle is that of the whole footer, moved up so that the piece starts at y.
            // With a footer of 60, totals of 20 and a body of 1000, the totals follow the last
            // strip and the other 40 start at 960.
            if (to > from)
                call(context, Band::Footer, 0, sheet->last, QRectF(0, y - from, width, footerHeight), from, to);
        };
        footer(headerHeight + sheet->bottom, 0, totalsHeight);
        footer(paper.body().height() / scale - (footerHeight - totalsHeight), totalsHeight, footerHeight);
    }

    const DataStore& store;
    Paper paper;
    double width = 0, scale = 1;
    double headerHeight = 0, footerHeight = 0, totalsHeight = 0;
    LayoutObject continued; // without a place: nothing closes the table
    std::vector<Strip> strips;
    std::vector<Sheet> sheets;
};

Pages::Pages(const DataStore& store) : book(std::make_unique<Book>(store)) {}

// Defined here, where Book is complete, as unique_ptr needs that to delete it.
Pages::~Pages() = default;

int Pages::count() const { return static_cast<int>(book->sheets.size()); }

QSizeF Pages::size() const { return book->paper.size; }

QPageLayout Pages::pageLayout() const { return book->paper.pageLayout(); }

void Pages::paint(QPainter& painter, int page) const {
    painter.save();
    painter.translate(book->paper.body().topLeft());
    painter.scale(book->scale, book->scale);
    // Comes after scaling, so the offset is in layout pixels. It is 0 when the table was shrunk to
    // the width of the body.
    if (book->store.layout().style == Layout::Grid) // in the middle of the page
        painter.translate((book->paper.body().width() / book->scale - book->width) / 2, 0);
    book->visit(page, [&](const auto&... piece) { Painter::piece(painter, piece...); });
    if (const auto at = book->continuation(page))
        Painter::object(painter, {book->store, book->store.context(), true}, book->continued, 0, *at);
    painter.restore();
}

QString Pages::text(int page) const {
    struct Word {
        double x, y;
        QString text;
    };
    std::vector<Word> words;
    book->visit(page, [&](const Painter::Context& context, Band band, int group, long row, const QRectF& place,
                          double from, double to) {
        for (const auto& object : context.store.layout().objects) {
            const auto at = Painter::place(object);
            // An object belongs to the piece in which its top lies, so a text cut by a page break
            // is listed once, on the page where it begins.
            if (object.band != band || object.group != group || at.top() < from - 0.01 || at.top() >= to ||
                !Painter::isVisible(context, object, row))
                continue;
            if (const auto text = Painter::text(context, object, row); !text.isEmpty())
                words.push_back({place.left() + at.left(), place.top() + at.center().y(), text});
        }
    });
    if (const auto at = book->continuation(page))
        words.push_back({at->x(), at->y() + Painter::place(book->continued).center().y(), book->continued.text.value});
    // Texts whose middles lie within half a line of each other read as one line.
    std::ranges::stable_sort(words, {}, &Word::y);
    QStringList lines;
    for (auto begin = words.begin(); begin != words.end();) {
        // Measured from the first word of the line and not from the previous one: middles at 100,
        // 104 and 108 give one line with the first two and another with the third.
        const auto end = std::find_if(begin, words.end(), [&](const Word& word) { return word.y > begin->y + 6; });
        std::stable_sort(begin, end, [](const Word& a, const Word& b) { return a.x < b.x; });
        QStringList line;
        for (; begin != end; ++begin)
            line << begin->text;
        lines << line.join(' ');
    }
    return lines.join('\n');
}

// Both are 0 for a page that doesn't exist or shows no row.
std::pair<long, long> Pages::rows(int page) const {
    const auto* sheet = book->sheet(page);
    return sheet ? std::pair(sheet->first, sheet->last) : std::pair(0L, 0L);
}

// A row that is cut over several pages is found on the first of them; a row past the end gives the
// last page.
int Pages::pageOfRow(long row) const {
    for (int page = 1; page <= count(); ++page)
        if (row <= rows(page).second)
            return page;
    return count();
}
