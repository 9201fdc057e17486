#include "runtime/window/overflow.h"

#include "runtime/window/control.h"
#include "runtime/window/window.h"

#include <QApplication>

Overflow::Overflow(Window& window, const QSize& room)
    : QObject(&window), window(window), across(Qt::Horizontal, &window), down(Qt::Vertical, &window) {
    const QSize content = window.size();
    const int thickness = down.sizeHint().width();
    const bool isTall = content.height() > room.height(), isWide = content.width() > room.width();
    const QSize size = (content + QSize(isTall ? thickness : 0, isWide ? thickness : 0)).boundedTo(room);
    window.setFixedSize(size);

    const auto place = [&](QScrollBar& bar, const QRect& rectangle, int hidden, int page) {
        bar.setGeometry(rectangle);
        bar.setRange(0, hidden);
        bar.setPageStep(page);
        bar.setSingleStep(page / 10);
        bar.setVisible(hidden > 0);
        connect(&bar, &QScrollBar::valueChanged, this, [this] { scrollTo({across.value(), down.value()}); });
    };
    const QSize page = size - QSize(isTall ? thickness : 0, isWide ? thickness : 0);
    const QSize hidden = (content - page).expandedTo({0, 0});
    place(across, {0, page.height(), page.width(), thickness}, hidden.width(), page.width());
    place(down, {page.width(), 0, thickness, page.height()}, hidden.height(), page.height());
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, const QWidget* now) {
        if (now && this->window.isAncestorOf(now))
            show(now);
    });
}

void Overflow::show(const QWidget* part) {
    const QRect place(part->mapTo(&window, QPoint()) + shown, part->size());
    const auto reach = [](QScrollBar& bar, int from, int to) {
        const int page = bar.pageStep();
        if (to <= page) // with the labels before it
            from = 0;
        if (to - from <= page)
            bar.setValue(std::min(std::max(bar.value(), to - page), from));
    };
    reach(across, place.left(), place.right() + 1);
    reach(down, place.top(), place.bottom() + 1);
}

void Overflow::scrollTo(const QPoint& point) {
    for (Control* control : window.controls())
        control->widget()->move(control->widget()->pos() + shown - point);
    shown = point;
}
