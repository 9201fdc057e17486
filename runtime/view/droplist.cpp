/*
 * Shows a list in a window of its own beside a field and reports what the user picks. Entries
 * supplies the texts, the painting and the callbacks: `moved` when keys or letters change the
 * highlighted entry, `chosen` when the mouse is released on one. Entries count from 1, and 0 means
 * none. The list takes no focus, so the owner has to pass keys to key and letters to search. place
 * sets size and scroll range, and move relies on both.
 */
#include "runtime/view/droplist.h"

#include "runtime/look/look.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QScrollBar>

namespace {
constexpr int mostRows = 12;
constexpr int frame = 1;
} // namespace

// The parameter hides the member of the same name and has been moved from: code in this body that
// needs the entries must say this->entries.
DropList::DropList(QWidget* owner, Entries entries) : QAbstractScrollArea(owner), entries(std::move(entries)) {
    setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setFocusPolicy(Qt::NoFocus);
    viewport()->setFocusPolicy(Qt::NoFocus);
    viewport()->setMouseTracking(true);
    setFrameStyle(QFrame::Box | QFrame::Plain); // around the scroll bar, too
    setLineWidth(frame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    QPalette edge = palette();
    edge.setColor(QPalette::WindowText, Look::faint);
    setPalette(edge);
    // The bar counts entries, not pixels: its value is the number of entries hidden above.
    verticalScrollBar()->setSingleStep(1);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, viewport(), qOverload<>(&QWidget::update));
}

// place comes before move, which can scroll only within the range that place has set.
void DropList::open(const QRect& from, long current) {
    field = from;
    highlighted = current;
    place();
    show();
    move(current);
}

void DropList::refresh(long current) {
    highlighted = current;
    typed.clear();
    place();
    move(current);
}

// Below the field, above it where there is more room, and always on its screen.
void DropList::place() {
    const auto* screen = QGuiApplication::screenAt(field.center());
    const auto room = (screen ? screen : this->screen())->availableGeometry();
    const int below = room.bottom() - field.bottom(), above = field.top() - room.top();
    const int edges = entries.headingHeight + 2 * frame;
    // An empty list keeps one row, for the text that says so.
    const auto wanted = static_cast<int>(std::clamp<long>(entries.count(), 1, mostRows));
    // With rows of 20, edges of 2 and 30 entries, 12 rows need 242 pixels. With 150 below and 400
    // above, the list opens above with all 12; with 200 below and 100 above it stays below and
    // gets 198 / 20 = 9.
    const bool fitsBelow = wanted * entries.rowHeight + edges <= below || below >= above;
    const int rows = std::clamp(((fitsBelow ? below : above) - edges) / entries.rowHeight, 1, wanted);
    if (entries.spread)
        entries.width = entries.spread(entries.width);
    const QSize size(std::clamp(entries.width, 40, room.width()), rows * entries.rowHeight + edges);
    // right() is the last pixel inside, hence the 1. On a screen from 0 to 1919 a list 300 wide
    // begins at 1620 at most.
    const int left = std::clamp(field.left(), room.left(), room.right() + 1 - size.width());
    setGeometry({{left, fitsBelow ? field.bottom() + 1 : field.top() - size.height()}, size});
    // shownRows reads the height, so this must follow setGeometry. Of 30 entries with 12 shown, 18
    // are hidden, and the bar goes from 0 to 18.
    const auto hidden = std::max<long>(0, entries.count() - shownRows());
    verticalScrollBar()->setRange(0, static_cast<int>(hidden));
    verticalScrollBar()->setPageStep(shownRows());
    viewport()->update();
}

// Nothing is left to do, as place sets the bar itself after each change of size.
void DropList::resizeEvent(QResizeEvent*) {}

int DropList::shownRows() const {
    return std::max(1, (height() - entries.headingHeight - 2 * frame) / entries.rowHeight);
}

void DropList::move(long entry) {
    highlighted = std::clamp<long>(entry, 0, entries.count());
    auto* bar = verticalScrollBar();
    // Scrolls no further than needed: for entry 15 with 12 rows the value must lie between 3 and
    // 14, so 0 becomes 3 and 10 stays. Entry 0 only takes the highlight away.
    if (highlighted > 0)
        bar->setValue(static_cast<int>(std::clamp<long>(bar->value(), highlighted - shownRows(), highlighted - 1)));
    viewport()->update();
}

bool DropList::key(QKeyEvent& event) {
    // The key counts as used even at either end, where nothing moves and `moved` isn't called.
    // With nothing highlighted, Down and Up both lead to the first entry.
    const auto step = [&](long by) {
        const long entry = std::clamp<long>(highlighted + by, 1, entries.count());
        if (entries.count() > 0 && entry != highlighted) {
            typed.clear();
            move(entry);
            entries.moved(entry);
        }
        return true;
    };
    switch (event.key()) {
    case Qt::Key_Down:
        return step(1);
    case Qt::Key_Up:
        return step(-1);
    case Qt::Key_PageDown:
        return step(shownRows());
    case Qt::Key_PageUp:
        return step(-shownRows());
    default:
        return false;
    }
}

// A whole match goes before a beginning, wherever it stands: "1" finds the code 1 even below a 10.
// Without a match the highlight goes, and `moved` isn't called.
bool DropList::search(const QString& letters) {
    typed = letters;
    const auto find = [this](const auto& fits) {
        for (long entry = 1; entry <= entries.count(); ++entry)
            if (fits(entries.text(entry)) || fits(entries.code(entry)))
                return entry;
        return 0L;
    };
    long found = find([this](const QString& name) { return name.compare(typed, Qt::CaseInsensitive) == 0; });
    if (found == 0)
        found = find([this](const QString& name) { return name.startsWith(typed, Qt::CaseInsensitive); });
    if (found == 0)
        found = onlyNameWith(typed);
    move(found);
    if (found > 0)
        entries.moved(found);
    return found > 0;
}

// Many firms begin with their town, and are known by what follows.
long DropList::onlyNameWith(const QString& letters) const {
    long found = 0;
    // One letter is too little here. The exchange gives back the earlier match, so a second one
    // ends the search with 0: an ambiguous part finds nothing.
    for (long entry = 1; letters.size() > 1 && entry <= entries.count(); ++entry)
        if (entries.text(entry).contains(letters, Qt::CaseInsensitive) && std::exchange(found, entry) > 0)
            return 0;
    return found;
}

long DropList::entryAt(const QPoint& point) const {
    if (point.y() < entries.headingHeight || !viewport()->rect().contains(point))
        return 0;
    // With 3 entries scrolled away, a heading of 20 and rows of 20, y = 65 gives 3 + 45 / 20 + 1 =
    // 6. Below the last entry the result is 0.
    const long entry = verticalScrollBar()->value() + (point.y() - entries.headingHeight) / entries.rowHeight + 1;
    return entry <= entries.count() ? entry : 0;
}

void DropList::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), Look::paper);
    const double width = viewport()->width();
    double y = entries.headingHeight;
    for (long entry = verticalScrollBar()->value() + 1; entry <= entries.count() && y < viewport()->height(); ++entry) {
        const QRectF place(0, y, width, entries.rowHeight);
        const bool isMarked = entry == highlighted || entry == hovered;
        // An entry both highlighted and under the mouse gets the full colour, not the faded one.
        if (isMarked)
            painter.fillRect(place, entry == highlighted ? Look::selection : Look::faded(Look::selection));
        entries.paint(painter, entry, place, isMarked);
        y += entries.rowHeight;
    }
    if (entries.count() == 0) {
        painter.setPen(Look::faint);
        painter.drawText(QRectF(8, y, width - 16, entries.rowHeight), Qt::AlignVCenter, entries.empty);
    }
    if (entries.headingHeight)
        entries.paintHeading(painter, {0, 0, width, double(entries.headingHeight)});
}

bool DropList::viewportEvent(QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseMove:
        hovered = entryAt(static_cast<QMouseEvent*>(event)->pos());
        viewport()->update();
        return true;
    // A press is only used up. The release chooses, and on the heading or below the entries it
    // does nothing.
    case QEvent::MouseButtonPress:
        return true;
    case QEvent::MouseButtonRelease:
        if (const long entry = entryAt(static_cast<QMouseEvent*>(event)->pos()))
            entries.chosen(entry);
        return true;
    default:
        return QAbstractScrollArea::viewportEvent(event);
    }
}
