#pragma once

#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QMdiSubWindow>
#include <QMenuBar>
#include <QPointer>

struct Window::Life {
    enum State { Created, Opening, Open, Closing, Closed };

    State state = Created;
    Kind kind = Main;
    QString className;
    QPointer<Window> opener;
    QList<Control*> controls; // also those inside user objects

    QRect place{0, 0, 2400, 1600}; // with the frame, in units
    bool placed = false;           // a script chose the position
    bool placing = false;          // it moves because we say so, not because the user drags it
    bool titleBar = true, controlMenu = true, minBox = true, maxBox = true, resizable = true;
    bool maximized = false;
    bool visible = true;
    QSize reported; // client size of the latest resize event, in pixels
    bool tabsArranged = false;
    int timer = 0;

    Script::Loop* loop = nullptr; // of an open response window
    bool answered = false;        // by CloseWithReturn
    bool inCloseEvent = false;
    bool closedInVain = false; // its closequery ended in a fault
    int closings = 0;          // begun so far
    MessageObject answer;

    bool leftForAnother = false;
    QPointer<QMenuBar> menu;
    QPointer<QMdiSubWindow> sub; // around a sheet
    QPointer<QWidget> usedLast;  // control that had the focus when the user did something

    int menuHeight() const { return menu ? menu->height() : 0; }
};

// Opening, closing and activation: the order in which a window's events run.
class WindowLife {
public:
    static long open(const QString& name, const Parameter& parameter, Window* opener, Window* frame = nullptr);
    static void close(Window& window);
    static void closeWithReturn(Window& window, const Parameter& answer);
    static void abandonAll();                   // closes without asking and without scripts
    static const QList<Window*>& openWindows(); // the one used latest is the last

    // `activate` and `deactivate` are raised here, not by the window manager. Boxes, menus and lists are no
    // windows in this sense. Null: another application is active.
    static void setActive(Window* window);
    static Window* active(); // while another application is, the one used latest
    static void showWhoAsks();
    // The user did something, with the focus there: what the window system reports next is his doing.
    static void expectNews(QWidget* focused);
    static void focusAgain(Window& sheet); // where the user was in it

    static void putAbove(QWidget& dialog, const Window* window); // of the desktop's windows

    static Window* windowOf(const QObject* object); // the innermost around it
    static void add(Control& control, QWidget* parent);
    static void remove(Control& control);
    static void tabOrderChanged(Window* window);

private:
    friend class Window;
    friend std::unique_ptr<Window> createWindow(const QString& name);

    static void named(Window& window, const QString& className);
    static void forget(Window& window);
    static void closeByUser(Window& window); // unless it has no close box
    static void applyPlace(Window& window);
    static void applyFrame(Window& window);
    static void shrinkToScreen(Window& window);
    static void fitScreen(Window& window); // with scroll bars for what doesn't
    static void arrangeMenu(Window& window);
    static void arrangeButtons(Window& window);
    static bool fillsFrame(const Window& window);
    static Window* frameOf(Window* window);
    static void showSheet(Window& window);
    static QList<Window*> activeWith(Window* window);
    static void show(Window& window);
    static bool mayClose(Window& window, QList<Window*>& agreed);
    static void stay(Window& window, Window::Life::State state);
    static void end(Window& window);
    static void finish(Window& window);
    static void resized(Window& window);
    static void moved(Window& window);
    static void bringToFront(Window& window);
    static void activatedByUser(Window& window);
    static void arrangeTabs(Window& window);
    static QList<QWidget*> tabStops(const Window& window, const QWidget* parent);
};
