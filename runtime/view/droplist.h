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
        std::function<void(long entry)> moved;         // the keys have gone to another entry
        std::function<void(long entry)> chosen;        // by mouse or Enter
        int rowHeight = 24;
        int headingHeight = 0;
        int width = 0;
        std::function<int(int)> spread; // lays the entries out over a width or more; answers how much they take
        QString empty;                  // said while there are none
    };

    DropList(QWidget* owner, Entries entries);

    void open(const QRect& field, long current); // in pixels of the screen
    void refresh(long current);                  // the entries have changed
    long current() const { return highlighted; }
    void move(long entry);      // highlights it and brings it into view
    bool key(QKeyEvent& event); // true: used
    // Moves to the entry that is or begins so, else to the only name that two letters or more are part of. false: there
    // is none.
    bool search(const QString& letters);
    const QString& letters() const { return typed; } // of the last search, "" when the arrows have moved on

protected:
    void paintEvent(QPaintEvent*) override;
    bool viewportEvent(QEvent* event) override;
    void resizeEvent(QResizeEvent*) override;

private:
    void place();
    long onlyNameWith(const QString& letters) const; // 0: none, or several
    long entryAt(const QPoint& point) const;         // 0: none that shows
    int shownRows() const;

    Entries entries;
    QRect field;
    long highlighted = 0;
    long hovered = 0; // under the mouse, which chooses by a click only
    QString typed;
};
