#pragma once

#include <QDate>
#include <QWidget>

// A month to pick a day from, by mouse or keys: arrows go by days and weeks, Page Up and Down by months,
// with Ctrl by years; Home is today, Enter picks.
class MonthView : public QWidget {
    Q_OBJECT

public:
    MonthView(QWidget* parent, const QDate& chosen);

    QSize sizeHint() const override { return {180, 166}; }

signals:
    void picked(const QDate& day);
    void dismissed(); // Esc and Tab, and digits, which then go into the field

protected:
    bool event(QEvent* event) override; // while it is open, no key does anything else
    bool focusNextPrevChild(bool) override { return false; }
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void go(const QDate& day);
    QDate firstShown() const;
    QRect cell(int index) const;
    QDate dayAt(QPoint place) const; // invalid: none
    QRect arrow(int number) const;   // a year or a month back, a month or a year on
    QRect footer() const;

    QDate chosen; // may be invalid
    QDate current;
    QPoint mouse{-1, -1};
};
