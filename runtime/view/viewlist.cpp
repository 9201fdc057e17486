/*
 * Opens, fills, steers and closes the drop-down list of the current cell. openList lets the
 * scripts refuse, then turns either the cell's codes or the rows of its child DataStore into one
 * set of callbacks, DropList::Entries, so that the list needn't know which it shows. Entries count
 * from 1, and 0 stands for none. What the user moves to or picks comes back as such a number, and
 * valueOf turns it into the value to store. The member list is set only while one is open.
 */
#include "runtime/view/view.h"
#include "runtime/window/script.h"

#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr int scrollBar = 16; // room for it

// Closes the list as soon as something else is clicked or the window moves.
class ClosesElsewhere : public QObject {
public:
    // The list is the parent, so the filter goes when the list does.
    ClosesElsewhere(DropList* list, QWidget* control, std::function<void()> close)
        : QObject(list), list(list), control(control), close(std::move(close)) {
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override {
        auto* widget = qobject_cast<QWidget*>(receiver);
        if (!widget || !list->isVisible()) // closed, it lives until the running script has ended: in a dialog, for long
            return false;
        // A press on the control itself counts as inside: its own press handler notes that the
        // list was open before closing it, and would otherwise open it again at once.
        const bool isInside =
            widget == list || list->isAncestorOf(widget) || widget == control || control->isAncestorOf(widget);
        const bool isOver = (event->type() == QEvent::MouseButtonPress && !isInside) ||
                            ((event->type() == QEvent::Move || event->type() == QEvent::WindowDeactivate ||
                              event->type() == QEvent::Hide) &&
                             widget == control->window());
        if (isOver)
            close();
        // The event is never swallowed, so the click that closes the list still does its work
        // where it lands.
        return false;
    }

private:
    DropList* list;
    QWidget* control;
    std::function<void()> close;
};
} // namespace

void DataWindow::View::toggleList() {
    if (list)
        closeList();
    else
        openList();
}

void DataWindow::View::closeList() {
    if (!list)
        return;
    auto* old = list.data();
    // Cleared before hiding, so that a closeList reached again meanwhile finds nothing to do.
    list = nullptr;
    old->hide();
    // The list's own chosen callback leads here, so the widget must outlast this call.
    Script::destroy(old);
    dw.viewport()->update();
}

void DataWindow::View::openList() {
    const auto* cell = currentCell();
    if (!cell)
        return;
    // A copy, since the script fired next may change the layout and leave cell pointing nowhere.
    const auto name = cell->name;
    if (dw.fire(dw.dropdown) == 1)
        return;
    // The script may have gone to another cell or opened a list itself; then this one is no longer
    // wanted.
    cell = currentCell();
    if (!cell || cell->name != name || list)
        return;

    DropList::Entries entries;
    DataStore* child = nullptr;
    if (cell->edit.kind == EditStyle::Codes && !cell->edit.codes.empty()) {
        entries = codeEntries(*cell);
    } else if (cell->edit.kind == EditStyle::List) {
        dw.refreshList(cell->column);
        child = dw.child(cell->column);
        if (!child || !child->definition())
            return;
        entries = storeEntries(*cell, *child);
    } else {
        return;
    }
    const auto field = objectPlace(dw.GetRow(), *cell);
    // listWidth is a percentage of the field, and less than 100 counts as 100: a field of 200 with
    // 150 gives 300, with 50 it gives 200. Wider entries still win.
    entries.width = std::max(entries.width, field.width() * std::max(100, cell->edit.listWidth) / 100);
    entries.chosen = [this](long entry) {
        chooseEntry(entry);
        closeList();
    };
    entries.moved = [this](long entry) { goToEntry(entry); };
    // This also moves the child to the row it finds, so list and child start at the same entry.
    const long current = entryOfValue(*cell, child);
    hasChosen = false;
    // The record is kept rather than its row number, which may change while the list is open.
    listRecord = dw.record(dw.GetRow());
    listColumn = cell->column;
    list = new DropList(&dw, std::move(entries));
    new ClosesElsewhere(list, &dw, [this] { closeList(); });
    list->open(QRect(dw.viewport()->mapToGlobal(field.topLeft()), field.size()), current);
    dw.viewport()->update();
}

DropList::Entries DataWindow::View::codeEntries(const LayoutObject& cell) {
    DropList::Entries entries;
    // The callbacks outlive this call and perhaps the cell, so they hold copies of codes and font.
    const auto codes = cell.edit.codes;
    const auto font = Painter::font(cell);
    entries.count = [codes] { return static_cast<long>(codes.size()); };
    // Entry 1 reads codes[0]; the number must lie between 1 and codes.size().
    entries.text = [codes](long entry) { return codes[static_cast<size_t>(entry - 1)].shown; };
    entries.code = [codes](long entry) { return codes[static_cast<size_t>(entry - 1)].stored; };
    entries.paint = [codes, font](QPainter& painter, long entry, const QRectF& place, bool) {
        painter.setFont(font);
        painter.setPen(Look::text);
        painter.drawText(place.adjusted(Words::padding - 1, 0, -Words::padding, 0), Qt::AlignVCenter | Qt::AlignLeft,
                         codes[static_cast<size_t>(entry - 1)].shown);
    };
    const QFontMetrics metrics(font);
    // A text 80 pixels wide asks for 80 + 12 of padding + 16 for the scroll bar, 108 in all.
    for (const auto& code : codes)
        entries.width = std::max(entries.width, metrics.horizontalAdvance(code.shown) + 2 * Words::padding + scrollBar);
    return entries;
}

namespace {
using Widths = std::map<QString, QHash<QString, double>>; // of the texts of each object

// Columns of names are as wide as the longest: two may differ in nothing but their ends. While one types, most names
// stay, and needn't be measured again.
int spread(const DataStore& rows, Widths& measured, int width) {
    const Painter::Context context{rows, rows.context()};
    auto& layout = DataWindow::View::places(rows);
    // No filling while the columns are measured; the list's width is filled once they have their
    // new widths.
    layout.fillWidth(0);
    for (auto& column : layout.objects) {
        if (!column.grows || !column.isShown())
            continue;
        double longest = 0;
        // Raises longest to the widest text of the object in rows 1 to last. Ten characters at 12
        // pixels can't exceed 120, so once longest is 130 such a text is passed over without even
        // a look into the cache.
        const auto measure = [&](const LayoutObject& object, long last) {
            const QFont font = Painter::font(object);
            const QFontMetricsF metrics(font);
            auto& widths = measured[object.name];
            for (long row = 1; row <= last; ++row)
                if (const QString text = Painter::text(context, object, row);
                    text.size() * font.pixelSize() > longest) { // no character is wider than it is high
                    auto width = widths.constFind(text);
                    if (width == widths.cend())
                        width = widths.insert(text, metrics.horizontalAdvance(text));
                    longest = std::max(longest, *width);
                }
        };
        // Headings that follow the column have one text, so row 1 is enough for them.
        for (const auto& heading : layout.objects)
            if (heading.follows == column.name)
                measure(heading, 1);
        measure(column, rows.RowCount());
        // A longest text of 80.3 pixels becomes 81 + 12 of padding + 1, so 94.
        layout.setColumnWidth(column, Units::x(std::ceil(longest) + 2 * Words::padding + 1));
    }
    layout.fillWidth(Units::x(width - scrollBar));
    // Never less than the width asked for: at 250, columns that take 300 make the list 316 wide.
    return std::max(width, Units::pixelsX(layout.width()) + scrollBar);
}
} // namespace

// The rows of a drop-down DataWindow, drawn like any other.
DropList::Entries DataWindow::View::storeEntries(const LayoutObject& cell, DataStore& child) {
    DropList::Entries entries;
    // The callbacks keep only this pointer, so the child must outlive them. They read its rows at
    // each call and thus follow any change to them.
    const auto* rows = &child;
    const auto context = [rows](bool isCurrent) {
        Painter::Context context{*rows, rows->context()};
        context.selected = isCurrent;
        if (isCurrent)
            context.behind = Look::selection;
        return context;
    };
    entries.count = [rows] { return rows->RowCount(); };
    // Makes the reader for one column; what is shown and what is stored differ only in the
    // column's name.
    const auto value = [rows](const QString& name) {
        return [rows, name](long entry) { return rows->at(entry, name).toString().text(); };
    };
    entries.text = value(cell.edit.show);
    entries.code = value(cell.edit.store);
    entries.paint = [context](QPainter& painter, long entry, const QRectF& place, bool isCurrent) {
        Painter::band(painter, context(isCurrent), Band::Detail, 0, entry, place);
    };
    entries.paintHeading = [context](QPainter& painter, const QRectF& place) {
        Painter::band(painter, context(false), Band::Header, 0, 1, place);
    };
    entries.rowHeight = std::max(18, Units::pixelsY(child.layout().detail.height));
    entries.headingHeight = Units::pixelsY(child.layout().header.height);
    // The measured widths live inside the callback, hence mutable, and serve its later calls.
    entries.spread = [&child, measured = Widths()](int width) mutable { return spread(child, measured, width); };
    entries.empty = child.definition()->empty;
    // Without rows the message must fit instead.
    if (child.RowCount() == 0)
        entries.width = std::max(entries.width, dw.fontMetrics().horizontalAdvance(entries.empty) + scrollBar);
    return entries;
}

// Finds the entry whose stored value is the cell's, or the text being edited if a list cell is in
// the middle of that. Without a match, codes give 0; a child gives its current row if the cell
// takes typing and the value isn't empty, else 0.
long DataWindow::View::entryOfValue(const LayoutObject& cell, DataStore* child) const {
    const bool isWaiting = isList(cell) && dw.isEditing();
    const auto stored = isWaiting ? dw.GetText().text() : dw.item(dw.GetRow(), cell.column).toString().text();
    if (!child) {
        const auto& codes = cell.edit.codes;
        for (size_t n = 0; n < codes.size(); ++n)
            if (codes[n].stored == stored)
                return static_cast<long>(n) + 1;
        return 0;
    }
    const int column = child->definition()->column(cell.edit.store);
    // Column 0 means that the child has no such column; then no row is compared.
    for (long row = 1; column && row <= child->RowCount(); ++row)
        if (child->item(row, column).toString().text() == stored) {
            child->SetRow(row);
            return row;
        }
    // What isn't there any more highlights no other entry, or the keys couldn't choose that one.
    return stored.isEmpty() || !cell.edit.typing ? 0 : child->GetRow();
}

// While typing: the first entry that begins with the text, else where the list stands.
long DataWindow::View::entryOfText(const LayoutObject& cell, const QString& text) {
    auto* child = dw.child(cell.column);
    if (!child || !child->definition())
        return 0;
    const int column = child->definition()->column(cell.edit.show);
    // The first match wins, whatever the case: "b" among Adam, Bea and Ben gives 2. An empty text
    // matches nothing here, though every text begins with it.
    for (long row = 1; column && !text.isEmpty() && row <= child->RowCount(); ++row)
        if (child->item(row, column).toString().text().startsWith(text, Qt::CaseInsensitive)) {
            child->SetRow(row);
            return row;
        }
    return child->GetRow();
}

// The entry must exist, and a cell of another kind than Codes must have a child: neither is
// checked here.
QString DataWindow::View::valueOf(const LayoutObject& cell, long entry) const {
    if (cell.edit.kind == EditStyle::Codes)
        return cell.edit.codes[static_cast<size_t>(entry - 1)].stored;
    return dw.child(cell.column)->at(entry, cell.edit.store).toString().text();
}

// Only proposes the entry's value, as the user moves through the list; chooseEntry is what accepts
// one.
void DataWindow::View::goToEntry(long entry) {
    const auto* cell = currentCell();
    if (!cell)
        return;
    hasChosen = true;
    dw.enter([&] {
        if (auto* child = dw.child(cell->column))
            child->SetRow(entry);
        // Scripts narrow the list by what is typed beside it, but not by what is chosen from it.
        dw.propose(valueOf(*cell, entry), cell->edit.typing);
    });
    sync();
}

void DataWindow::View::chooseEntry(long entry) {
    const auto* cell = currentCell();
    // Entry 0 means that nothing was picked, and the cell keeps its value.
    if (!cell || entry < 1)
        return;
    const auto data = valueOf(*cell, entry);
    // Picking the stored value again changes nothing, unless an edit is under way: its text may
    // differ and has to be settled.
    if (data != dw.item(dw.GetRow(), cell->column).toString().text() || dw.isEditing())
        choose(data);
}

// The entry that the letters lead to waits to be accepted, as do letters that lead nowhere: then they are refused.
void DataWindow::View::seek(const QString& letters) {
    if (letters.isEmpty()) {
        undo();
        // With the letters gone, the highlight returns to the entry of the cell's value.
        if (const auto* cell = list ? currentCell() : nullptr)
            list->refresh(entryOfValue(*cell, dw.child(cell->column)));
    } else if (!list->search(letters)) {
        // Only letters that the list can't find get here, and they are handed on as typed.
        hasChosen = true;
        dw.enter([&] { dw.seek(letters); });
        sync();
    }
}
