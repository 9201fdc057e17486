/*
 * Paints one month as six weeks of days and reports the day that is picked. The month shown is
 * that of current, which keys, arrows and the wheel move through go(); chosen stays what it was at
 * the start and is just marked. Painting and mouse handling take their places from the same
 * cell(), arrow() and footer(), so what is drawn is what is hit. The view doesn't close itself:
 * whoever owns it does that on picked or dismissed.
 */
#include "groundwork/dates/monthview.h"

#include "runtime/look/look.h"
#include "runtime/values/clock.h"
#include "runtime/values/format.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>

namespace {
// Heights in pixels; the weeks share the rest. At 166 high that is 166 - 27 - 18 - 22 = 99, or 16
// for a week.
constexpr int top = 27;   // month and arrows
constexpr int names = 18; // days of the week
constexpr int foot = 22;  // today
constexpr int weeks = 6;

QDate today() { return Clock::workstation().date(); }
} // namespace

MonthView::MonthView(QWidget* parent, const QDate& chosen)
    : QWidget(parent), chosen(chosen), current(chosen.isValid() ? chosen : today()) {
    setFocusPolicy(Qt::StrongFocus);
    // Without tracking, moves would arrive only while a button is held, and nothing would light up
    // under the mouse.
    setMouseTracking(true);
    resize(sizeHint());
}

void MonthView::go(const QDate& day) {
    // Moving beyond the usual dates leaves current where it is.
    if (Format::isUsual(day))
        current = day;
    update();
}

QDate MonthView::firstShown() const {
    const QDate first(current.year(), current.month(), 1);
    // The Monday on or before the first. 1 January 2017 is a Sunday, day 7, so the view starts 6
    // days earlier, on 26 December. At most 6 + 31 = 37 cells are needed of the 42.
    return first.addDays(1 - first.dayOfWeek());
}

QRect MonthView::cell(int index) const {
    const int rowHeight = (height() - top - names - foot) / weeks;
    // Multiplying before dividing spreads the rounding and leaves no gaps: at a width of 180 the
    // columns begin at 0, 25, 50 and 76, before the 1 for the border.
    const int left = index % 7 * (width() - 2) / 7;
    const int right = (index % 7 + 1) * (width() - 2) / 7;
    return {1 + left, top + names + index / 7 * rowHeight, right - left, rowHeight};
}

QDate MonthView::dayAt(QPoint place) const {
    for (int index = 0; index < weeks * 7; ++index)
        if (cell(index).contains(place))
            return firstShown().addDays(index);
    // The headings, the arrows and the footer belong to no day.
    return {};
}

QRect MonthView::arrow(int number) const {
    // Numbers 0 and 1 stand at the left edge, 2 and 3 at the right: at a width of 180 they begin
    // at 2, 22, 138 and 158.
    return {number < 2 ? 2 + number * 20 : width() - 2 - (4 - number) * 20, 3, 20, top - 6};
}

QRect MonthView::footer() const { return {1, height() - foot, width() - 2, foot - 1}; }

void MonthView::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(rect(), Look::paper);
    painter.setPen(Look::line);
    // Half a pixel inwards, the antialiased line covers one row of pixels instead of blurring over
    // two.
    painter.drawRect(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5));
    painter.drawLine(QPointF(8, height() - foot - 0.5), QPointF(width() - 8, height() - foot - 0.5));

    const auto write = [&](const QRect& place, const QString& text, const QColor& color) {
        painter.setPen(color);
        painter.drawText(place, Qt::AlignCenter, text);
    };
    write({0, 0, width(), top}, current.toString("yyyy年M月"), Look::text);
    const QString arrows[] = {"«", "‹", "›", "»"};
    for (int number = 0; number < 4; ++number)
        write(arrow(number), arrows[number], arrow(number).contains(mouse) ? Look::accent : Look::faint);
    for (int day = 0; day < 7; ++day)
        write({cell(day).left(), top, cell(day).width(), names}, QString("一二三四五六日").mid(day, 1), Look::faint);
    write(footer(), "今天 " + today().toString("yyyy-MM-dd"), footer().contains(mouse) ? Look::accent : Look::text);

    for (int index = 0; index < weeks * 7; ++index) {
        const QDate day = firstShown().addDays(index);
        const QRectF place = QRectF(cell(index)).adjusted(1.5, 0.5, -1.5, -0.5);
        QColor ink = day.month() == current.month() ? Look::text : Look::faint.lighter(150);
        // write() leaves its own pen behind, so the frame's pen is set anew for each day.
        painter.setPen(day == today() ? QPen(Look::accent) : QPen(Qt::NoPen));
        painter.setBrush(Qt::NoBrush);
        // current goes before chosen: when both are the same day, it has the stronger mark.
        if (day == current) {
            painter.setBrush(Look::accent);
            ink = Look::paper;
        } else if (day == chosen || cell(index).contains(mouse)) {
            painter.setBrush(Look::selection);
        }
        painter.drawRoundedRect(place, 3, 3);
        write(cell(index), QString::number(day.day()), ink);
    }
}

bool MonthView::event(QEvent* event) {
    if (event->type() != QEvent::ShortcutOverride)
        return QWidget::event(event);
    // Once the override is accepted, Qt delivers the key as a normal key press and triggers no
    // shortcut with it.
    event->accept();
    return true;
}

void MonthView::keyPressEvent(QKeyEvent* event) {
    const bool byYear = event->modifiers() & Qt::ControlModifier;
    switch (event->key()) {
    case Qt::Key_Left:
        return go(current.addDays(-1));
    case Qt::Key_Right:
        return go(current.addDays(1));
    case Qt::Key_Up:
        return go(current.addDays(-7));
    case Qt::Key_Down:
        return go(current.addDays(7));
    case Qt::Key_PageUp:
        // From 31 March a month back is the last day of February, as QDate shortens the day to
        // fit.
        return go(byYear ? current.addYears(-1) : current.addMonths(-1));
    case Qt::Key_PageDown:
        return go(byYear ? current.addYears(1) : current.addMonths(1));
    case Qt::Key_Home:
        return go(today());
    case Qt::Key_Return:
    case Qt::Key_Enter:
        emit picked(current);
        return;
    case Qt::Key_Escape:
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        emit dismissed();
        return;
    default:
        break;
    }
    if (event->text().isEmpty() || !event->text().front().isDigit())
        return;
    // The owner must have closed the view before the focus is asked for, or the digit would not
    // find the field. Selecting all lets it replace the old date.
    emit dismissed(); // the date is typed after all
    QWidget* const field = QApplication::focusWidget();
    if (auto* const line = qobject_cast<QLineEdit*>(field))
        line->selectAll();
    if (field)
        QCoreApplication::sendEvent(field, event);
}

void MonthView::mousePressEvent(QMouseEvent* event) {
    const QPoint place = event->position().toPoint();
    // In the order of arrow(): a year back, a month back, a month on, a year on.
    const QDate moved[] = {current.addYears(-1), current.addMonths(-1), current.addMonths(1), current.addYears(1)};
    for (int number = 0; number < 4; ++number)
        if (arrow(number).contains(place))
            return go(moved[number]);
    if (footer().contains(place))
        emit picked(today());
    else if (const QDate day = dayAt(place); day.isValid())
        emit picked(day);
}

void MonthView::mouseMoveEvent(QMouseEvent* event) {
    mouse = event->position().toPoint();
    update();
}

void MonthView::leaveEvent(QEvent*) {
    // This point lies in no cell, arrow or footer, so nothing stays lit.
    mouse = {-1, -1};
    update();
}

// Turning the wheel up goes back a month.
void MonthView::wheelEvent(QWheelEvent* event) { go(current.addMonths(event->angleDelta().y() > 0 ? -1 : 1)); }
