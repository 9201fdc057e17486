#pragma once

#include <QAbstractScrollArea>
#include <functional>

// The list that drops down from a cell. It never takes the focus: the cell's control hands it the keys.
class DropList : public QAbstractScrollArea {
public:
    struct Entries {
        std::function<long()> count;
        std::function<void(QPainter&, long entry, const QRectF& place, bool isCurrent)> paint; // from 1
        std::function<void(QPainter&, const QRectF& place)> paintHeading;
        std::function<QString(long entry)> text, code; // shown and stored: keys find either
        std::function<void(long entry)> moved;         // another entry is highlighted
        std::function<void(long entry)> chosen;        // by mouse or Enter
        int rowHeight = 24;
        int headingHeight = 0;
        int width = 0;
        QString empty; // said while there are none
    };

    DropList(QWidget* owner, Entries entries);

    void open(const QRect& field, long current); // in pixels of the screen
    void refresh(long current);                  // the entries have changed
    long current() const { return highlighted; }
    void move(long entry);                 // highlights it and brings it into view
    bool key(QKeyEvent& event);            // true: used
    bool search(const QString& beginning); // highlights the first entry that begins so

protected:
    void paintEvent(QPaintEvent*) override;
    bool viewportEvent(QEvent* event) override;
    void resizeEvent(QResizeEvent*) override;

private:
    void place();
    long entryAt(int y) const;
    int shownRows() const;

    Entries entries;
    QRect field;
    long highlighted = 0;
    QString typed;
    qint64 typedAt = 0;
};
