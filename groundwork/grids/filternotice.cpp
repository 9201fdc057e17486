#include "groundwork/grids/filternotice.h"

#include "runtime/look/look.h"
#include "runtime/window/control.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

FilterNotice::FilterNotice(QWidget* grid, const QString& conditions, const std::function<void()>& showAll)
    : QWidget(grid), words(new QLabel("已过滤：" + conditions, this)) {
    setAutoFillBackground(true);
    QPalette colors = palette();
    colors.setColor(QPalette::Window, Look::selection.lighter(106));
    setPalette(colors);

    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(8, 2, 4, 2);
    words->setTextFormat(Qt::PlainText);
    words->setToolTip(words->text());
    words->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    line->addWidget(words, 1);
    auto* all = new QPushButton("显示全部", this);
    all->setFocusPolicy(Qt::NoFocus);                                         // who works in the grid goes on there
    connect(all, &QPushButton::clicked, grid, showAll, Qt::QueuedConnection); // it takes the line away
    line->addWidget(all);
}

void FilterNotice::leaveCursor() {
    setFocusPolicy(Qt::ClickFocus); // or the click would go on to the grid
    const auto follow = [this](QWidget*, QWidget* cursor) {
        if (Control* const control = controlOf(cursor)) // whose editors come and go
            setFocusProxy(control->widget());
    };
    follow(nullptr, QApplication::focusWidget());
    connect(qApp, &QApplication::focusChanged, this, follow);
}

// Dots say where the words are cut; the bubble has them all.
void FilterNotice::resizeEvent(QResizeEvent*) {
    words->setText(words->fontMetrics().elidedText(words->toolTip(), Qt::ElideRight, words->width()));
}
