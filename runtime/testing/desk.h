#pragma once

#include "runtime/view/datawindow.h"
#include "runtime/window/dropdownlistbox.h"
#include "runtime/window/treeview.h"
#include "runtime/window/window.h"

#include <functional>

// A user's afternoon for tests: open, type, click, answer, look at the table. Nothing waits for a person:
// a box or modal window that the test didn't foresee is a failure that names it.
namespace Desk {
struct Box {
    QString caption, text;
    Icon icon;
    Buttons buttons;
    int defaultButton;
};

void onFailure(std::function<void(const QString&)> report); // once, before the first start()
void fail(const QString& what);

void start();  // everything below empty, no window open
void finish(); // closes what is open; unused answers are failures

// Answers for the next message boxes, in order.
void answer(int button);
QList<Box> boxes(); // shown so far
Box lastBox();      // the latest, a failure when there was none

// Runs inside the next modal window once it is open; the window is closed afterwards if it still is.
void inNextWindow(std::function<void(Window&)> steps);
void answerFile(const QString& path);                    // next file dialog; "" cancels
void answerArguments(const std::vector<Any>& arguments); // next question for retrieval arguments
void chooseFromMenu(const QString& caption);             // next pop-up menu, by how the item begins; "" dismisses

// Input, as a person makes it. All of them leave posted events done.
void type(QWidget& widget, const QString& text); // into what has the focus there
void press(QWidget& widget, int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier);
void click(Control& control);
void clickCell(DataWindow& dw, long row, const ColumnName& column, Qt::MouseButton button = Qt::LeftButton);
void doubleClickCell(DataWindow& dw, long row, const ColumnName& column);
void clickHeading(DataWindow& dw, const ColumnName& column);
void clickObject(DataWindow& dw, const QString& object);
void enter(DataWindow& dw, long row, const ColumnName& column, const QString& text); // click, replace, leave by Tab
void clickItem(TreeView& tree, long handle, Qt::MouseButton button = Qt::LeftButton);
// `drag` moves the mouse until something is dragged, which then is dropped on the item.
void dropOn(TreeView& tree, long handle, const std::function<void()>& drag);
void pullCell(DataWindow& dw, long row, const ColumnName& column); // what begins a drag
void choose(DropDownListBox& list, long index);
void activate(Window* window); // by a click on it; null: another application
void closeBox(Window& window); // the one in the title bar
void settle();                 // posted events, timers that are due

// Counters since start().
int beeps();
QStringList openedFiles();
QStringList printedPages(); // texts of each page printed

// Failures on purpose: the next writing statement that touches `table` fails, or the nth one from now.
void failWrite(const QString& table);
void failWrite(int nth);

// Makes the first, second, … last statement of a posting fail in turn. `prepare` makes a fresh business
// and the window, `act` lets the user confirm; after each failure all tables must be as before, and a
// second `act` must succeed.
void sweepFailures(const std::function<void()>& prepare, const std::function<void()>& act,
                   const std::function<bool()>& succeeded);

QImage picture(QWidget& widget);
} // namespace Desk
