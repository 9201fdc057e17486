#pragma once

#include "runtime/window/rulededit.h"

#include <QDate>
#include <optional>

// A date to type, from the beginning or part by part; Up and Down change the part at the cursor. While it is being
// typed, it may be none.
class DateField : public RuledEdit {
    Q_OBJECT

public:
    DateField(QWidget* parent, const QDate& date);

    QDate date() const; // what stands there; invalid: no date
    QDate lastDate() const { return date().isValid() ? date() : held; }
    void setDate(const QDate& date);
    bool isOutdated() const;                      // it was set to today, which is another day by now
    void selectWhole();                           // for another date to be typed
    void setDisplayFormat(const QString& format); // while nobody types in it
    void tell();                                  // of another date than the last time

signals:
    void dateChanged(); // typed to the end, or given
    void refused();     // typing ended, and what stands there is no date

protected:
    void shape(QString& text, int& cursor) override;
    bool focusNextPrevChild(bool next) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    void hold(const QDate& date);
    void write();     // as it is shown
    int part() const; // year, month or day at the cursor: 0 to 2
    void selectPart(int number);

    QDate held;      // as written last
    QString written; // anything else was typed
    QDate told;
    QDate setOn; // the day of then
    QString format = typing;
    struct Part {
        int before, behind; // characters
    };
    std::optional<Part> chosen; // that typing replaces
    static constexpr auto typing = "yyyy-MM-dd";
};
