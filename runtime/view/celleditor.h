#pragma once

#include "runtime/look/inputrule.h"

#include <QWidget>
#include <functional>

class QLineEdit;
class QPlainTextEdit;

// The text field on the current cell: one line or several, with the rule of its column.
class CellEditor : public QWidget {
public:
    struct Owner {
        std::function<bool(QKeyEvent&)> key; // offered first; true: used
        std::function<void(const QString&)> typed;
        std::function<void()> arrow;
        std::function<void(QMouseEvent&)> mouse; // also told of every click, in pixels of the parent
    };

    CellEditor(QWidget* parent, const InputRule& rule, int lines, bool hasArrow, Owner owner);

    const QString& text() const { return accepted; }
    void begin(const QString& text);          // what is typed next replaces it, but for several lines; tells nobody
    void goOn();                              // behind the text, which was typed before there was an editor
    void refused();                           // so does what follows a wrong number or date; words are mended
    bool isTyped() const { return hasTyped; } // into, since it began
    void select(const QPoint& from, const QPoint& to); // the text between two points of the parent
    bool canUndo() const;
    void setLook(const QFont& font, Qt::Alignment align);
    bool isAtStart() const; // nothing selected, nothing left of the cursor
    bool isAtEnd() const;
    bool hasLines() const { return lines; }
    void clicked(const QPoint& point); // by the click that brought it, at a point of the parent

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;
    void resizeEvent(QResizeEvent*) override;
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent*) override;

private:
    QString shown() const; // also what isn't accepted
    void selectAll();
    void noteSelection();
    void restore(); // as the last key found it
    void shape();
    bool compose(QInputMethodEvent& event);                      // true: done with
    bool takesAll() const;                                       // a click that selects nothing by itself
    bool tellMouse(QWidget& receiver, const QMouseEvent& event); // false: the editor is gone

    InputRule rule;
    Owner owner;
    QLineEdit* line = nullptr;
    QPlainTextEdit* lines = nullptr;
    bool hasArrow;
    QString accepted; // the text as it was given, or after the last change that the rule let through
    bool hasTypedCommas = false;
    int from = 0, marked = 0; // where the last key found the cursor, or what was selected, and how much
    bool wasSelected = false; // all of it, then
    bool wasBegun = false;    // and not by the user
    bool hasTyped = false;
    bool isComposing = false;                     // letters that are no text yet
    bool isClicked = false, isFirstClick = false; // since it began
};
