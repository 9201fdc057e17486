/*
 * Shows a greeting, the date and a card for each menu with the entries this user may open. The
 * constructor chooses the entries once, resizeEvent places the cards in columns, and painting and
 * mouse handling both work from those places. Places are in page coordinates: painting subtracts
 * the value of the scroll bar, and finding the entry under the mouse adds it. The cards point into
 * the static table of mainMenus().
 */
#include "host/frame/startpage.h"

#include "common/globals.h"
#include "host/frame/m_main.h"
#include "runtime/look/look.h"
#include "runtime/values/clock.h"

#include <QCoreApplication>
#include <QEvent>
#include <QLocale>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace {
constexpr int margin = 48, gap = 20;
constexpr int cardWidth = 216, lineHeight = 27, headingHeight = 46, padding = 12;
// The greeting and the date end at 88, and the cards begin below them.
constexpr int top = 112;

// Each limit belongs to the later greeting: 5 is still night, 6 is morning, 12 afternoon and 18
// evening.
QString greeting(int hour) { return hour < 6 ? "夜深了" : hour < 12 ? "早上好" : hour < 18 ? "下午好" : "晚上好"; }
} // namespace

StartPage::StartPage(QWidget* parent, Window& frame) : QWidget(parent), frame(frame) {
    // Without tracking, moves would arrive only while a button is held, and no line would light up
    // under the mouse.
    setMouseTracking(true);
    connect(&down, &QScrollBar::valueChanged, this, qOverload<>(&QWidget::update));
    Rights rights;
    for (const MainMenu& menu : mainMenus()) {
        // Cuts the access key off the caption, so "维修(&R)" becomes "维修".
        Card card{menu.caption.section('(', 0, 0), {}, {}};
        // Entries of submenus and the one that ends the program are left out. A menu that consists
        // of submenus alone therefore gets no card.
        for (const MenuGroup& group : menu.groups)
            for (const MenuEntry& entry : group.entries)
                if (group.caption.isEmpty() && !entry.window.isEmpty() && isOffered(entry, rights))
                    card.entries.push_back(&entry);
        if (!card.entries.empty() && isOffered(menu, rights))
            cards.push_back(card);
    }
    // The page follows the size of its parent through the filter and lies below its siblings, so
    // windows opened there cover it.
    parent->installEventFilter(this);
    resize(parent->size());
    lower();
}

bool StartPage::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Resize)
        resize(static_cast<QWidget*>(watched)->size());
    // False lets the parent handle its own resizing as well.
    return false;
}

// Each card goes below the shortest column.
void StartPage::resizeEvent(QResizeEvent*) {
    // The last column needs no gap after it, hence the added one: a width of 1020 gives 944 / 236
    // = 4 columns, 1019 gives 3. One column remains however narrow the page is.
    const int columns = std::max(1, (width() - 2 * margin + gap) / (cardWidth + gap));
    std::vector<int> bottoms(size_t(columns), top);
    for (Card& card : cards) {
        // Of equally short columns the leftmost is taken. A first card with 3 entries is 46 + 81 +
        // 12 = 139 high, so its column then ends at 112 + 139 + 20 = 271.
        const auto shortest = std::min_element(bottoms.begin(), bottoms.end());
        const int height = headingHeight + int(card.entries.size()) * lineHeight + padding;
        card.place = {margin + int(shortest - bottoms.begin()) * (cardWidth + gap), *shortest, cardWidth, height};
        *shortest += height + gap;
    }
    // Negative when everything fits; the range then shrinks to 0, which also scrolls the page back
    // to its top.
    const int hidden = *std::max_element(bottoms.begin(), bottoms.end()) - height();
    down.setGeometry(width() - down.sizeHint().width(), 0, down.sizeHint().width(), height());
    down.setRange(0, hidden);
    down.setPageStep(height());
    down.setSingleStep(lineHeight);
    down.setVisible(hidden > 0);
}

void StartPage::wheelEvent(QWheelEvent* event) { QCoreApplication::sendEvent(&down, event); }

QRect StartPage::lineOf(const Card& card, int line) {
    // The third line of a card at 48, 112 starts at 56, 212 and is 200 wide. Painting and entryAt
    // share this, so what lights up is what opens.
    return {card.place.x() + 8, card.place.y() + headingHeight + line * lineHeight, cardWidth - 16, lineHeight};
}

const MenuEntry* StartPage::entryAt(const QPoint& point) const {
    for (const Card& card : cards)
        for (size_t i = 0; i < card.entries.size(); ++i)
            if (lineOf(card, int(i)).contains(point + QPoint(0, down.value())))
                return card.entries[i];
    return nullptr;
}

void StartPage::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // Filled before the shift, so the background covers the widget however far the page is
    // scrolled.
    painter.fillRect(rect(), Look::window);
    painter.translate(0, -down.value());
    const QDateTime now = Clock::workstation();
    painter.setPen(Look::text);
    painter.setFont(Look::font("黑体", 20, true));
    painter.drawText(QRect(margin, 20, width() - margin, 40), Qt::AlignVCenter,
                     gs_opername.text() + "，" + greeting(now.time().hour()));
    painter.setPen(Look::faint);
    painter.setFont(Look::font("宋体", 10, false));
    painter.drawText(QRect(margin, 64, width() - margin, 24), Qt::AlignVCenter,
                     QLocale(QLocale::Chinese).toString(now.date(), "yyyy年M月d日 dddd"));

    for (const Card& card : cards) {
        QPainterPath edge;
        // Half a pixel inward, the thin line falls on whole pixels and stays sharp under
        // antialiasing.
        edge.addRoundedRect(QRectF(card.place).adjusted(0.5, 0.5, -0.5, -0.5), 8, 8);
        painter.fillPath(edge, Look::paper);
        painter.setPen(Look::line);
        painter.drawPath(edge);
        painter.setPen(Look::accent);
        painter.setFont(Look::font("黑体", 11, true));
        // The intersection cuts the card down to its heading, so the text is centred there and not
        // in the whole card.
        painter.drawText(card.place.adjusted(20, 4, 0, 0).intersected({0, 0, width(), card.place.y() + headingHeight}),
                         Qt::AlignVCenter, card.heading);
        painter.setFont(Look::font("宋体", 10, false));
        for (size_t i = 0; i < card.entries.size(); ++i) {
            const QRect line = lineOf(card, int(i));
            if (card.entries[i] == pointed) {
                painter.setPen(Qt::NoPen);
                painter.setBrush(Look::selection);
                painter.drawRoundedRect(line.adjusted(0, 1, 0, -1), 5, 5);
            }
            painter.setPen(Look::text);
            painter.drawText(line.adjusted(12, 0, 0, 0), Qt::AlignVCenter, card.entries[i]->caption);
        }
    }
}

void StartPage::pointAt(const MenuEntry* entry) {
    // Moves within one line end here, without a repaint. Null means that no entry is under the
    // mouse.
    if (std::exchange(pointed, entry) == entry)
        return;
    setCursor(entry ? Qt::PointingHandCursor : Qt::ArrowCursor);
    update();
}

void StartPage::mouseMoveEvent(QMouseEvent* event) { pointAt(entryAt(event->position().toPoint())); }
void StartPage::leaveEvent(QEvent*) { pointAt(nullptr); }

void StartPage::mouseReleaseEvent(QMouseEvent* event) {
    // The place where the button is released decides, and beside the lines nothing opens.
    if (const MenuEntry* entry = entryAt(event->position().toPoint()))
        openEntry(*entry, frame);
}
