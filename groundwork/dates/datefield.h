#pragma once

#include "runtime/look/inputrule.h"

#include <QDate>
#include <QLineEdit>
#include <optional>

// A date to type, from the beginning or part by part; Up and Down change the part at the cursor. It always holds a
// date: what is typed counts as soon as it is one, and what is none is gone when the field is left.
class DateField : public QLineEdit {
    Q_OBJECT

public:
    DateField(QWidget* parent, const QDate& date);

    QDate date() const { return held; }
    void setDate(const QDate& date);
    void setDisplayFormat(const QString& format); // while nobody types in it

signals:
    void dateChanged();

protected:
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    void hold(const QDate& date);
    void write(); // the date that it holds
    void shape();
    int part() const; // year, month or day at the cursor: 0 to 2
    void selectPart(int number);

    InputRule rule;
    QDate held;
    QString format = typing;
    struct Part {
        int before, behind; // characters
    };
    std::optional<Part> chosen; // that typing replaces
    QString accepted;           // the text after the last change that the rule let through
    static constexpr auto typing = "yyyy-MM-dd";
};
