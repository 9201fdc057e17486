#pragma once

#include "runtime/print/pages.h"
#include "runtime/view/datawindow.h"

// The sheets of paper that cover a DataWindow control while its layout's preview is on. It has its own
// scroll bars and no focus: keys go to the control first.
class Preview : public QAbstractScrollArea {
public:
    // The control passes on its changes; the preview comes and goes with the layout's switch.
    static void follow(DataWindow& control, DataStore::Change change, long row);
    static Preview* of(const DataWindow& control); // null while it is off

    void showRow(long row);
    void showPage(int page);     // or the nearest there is
    long scrollPages(int pages); // first row of the page now shown, -1 when there is none further
    int page() const;            // from 1, 0: there is none
    int count() const;
    bool key(const QKeyEvent& event); // true: used for scrolling

protected:
    bool eventFilter(QObject* object, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    explicit Preview(DataWindow& control);
    void arrange() const; // the pages, when something has changed, and the scroll bars
    double scale() const;
    QRectF sheet(int page) const; // on the viewport
    void paintRulers(QPainter& painter) const;

    DataWindow& control;
    const DataStore& store;               // the same
    mutable std::unique_ptr<Pages> pages; // null after a change
    // The page that was turned to last counts while nobody scrolls, though others may be seen as well.
    struct {
        int page = 0, scrolled = 0;
    } turned;
};
