/*
 * Numbers pages from 1 for scripts while Qt counts from 0; the first page added raises
 * selectionchanged with 0 and 1.
 */
#include "runtime/window/tab.h"

Tab::Tab(QWidget* parent, const QRect& place) : QTabWidget(parent), Control(this, parent, place) {
    // Qt's signal tells only the new page, so the connection remembers the old one.
    connect(this, &QTabWidget::currentChanged, this,
            [this, old = 0L](int page) mutable { fire(selectionchanged, std::exchange(old, page + 1L), page + 1L); });
}

QWidget* Tab::addPage(const String& text) {
    auto* page = new QWidget;
    addTab(page, text.text());
    return page;
}

void Tab::SelectTab(int number) { setCurrentIndex(number - 1); }
