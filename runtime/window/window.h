#pragma once

#include "runtime/window/message.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/scriptobject.h"
#include "runtime/window/units.h"

#include <QColor>
#include <QPointer>
#include <QWidget>
#include <functional>

class Control;
class QMenuBar;

// A window of the application. Its events are slots, found by name; a descendant that extends one calls
// its ancestor's first. Positions and sizes of scripts are layout units (functions with a capital),
// Qt's own stay pixels.
class Window : public QWidget, public ScriptObject {
    Q_OBJECT

public:
    enum Kind { Main, Popup, Response, Sheet, Frame };

    explicit Window(Kind kind = Main);
    ~Window() override;

    Kind kind() const;
    void setKind(Kind kind); // a descendant may change it in its constructor

    QString Title() const;
    void Title(const String& title);
    int X() const;
    int Y() const;
    int Width() const;
    int Height() const;
    void Move(int x, int y);
    void Resize(int width, int height);
    int WorkSpaceX() const; // the area for controls: without title bar, frame and menu
    int WorkSpaceY() const;
    int WorkSpaceWidth() const;
    int WorkSpaceHeight() const;
    int PointerX() const;
    int PointerY() const;
    void Timer(double seconds);     // 0 stops
    void Maximized(bool maximized); // in the constructor: the state the window opens in
    void centre();
    QRect desktop() const; // the screen that it stands on, or its opener does
    void BackColor(const QColor& color);
    void Visible(bool visible); // in the constructor: whether it opens on screen

    // The frame. Set before opening; a response window has no minimise and maximise box to begin with.
    void TitleBar(bool shown);
    void ControlMenu(bool shown); // with it the close box
    void MinBox(bool shown);
    void MaxBox(bool shown);
    void Resizable(bool resizable);

    // The name it was registered under, which tells members of a family apart.
    QString ClassName() const;
    Window* ParentWindow() const;     // the window that opened it
    QList<Control*> controls() const; // in order of creation
    void setMenuBar(QMenuBar* menu);  // stands above the workspace
    // Opens an object inside the window while it is open: an existing one that isn't placed yet, or a new one,
    // made with the window as its parent. Its event `constructor` runs then; it finds the parameter in Message.
    template <class Object>
    long OpenUserObjectWithParm(QPointer<Object>& object, const Parameter& parameter, int x, int y) {
        Message = messageOf(parameter);
        if (!object)
            object = new Object(this);
        placeObject(*object, x, y);
        return 1;
    }
    void CloseUserObject(Control* object); // wherever it lives; null does nothing

    // In its activate event: other tabs or main windows of this program were used meanwhile. The click that comes back
    // from another program, a dialog or a small window over this one means something here, where it stands: nothing is
    // read anew under it.
    bool wasLeftForAnother() const;

    bool isOpen() const;   // from its open event until it has closed
    bool isClosed() const; // takes no more events; deleted when the running scripts have ended

    using QWidget::resize;

public slots:
    virtual void open() {}
    virtual long closequery() { return 0; } // 1: stays open
    virtual void close() {}                 // the event; scripts close with Close(window)
    virtual void activate() {}
    virtual void deactivate() {}
    virtual void resize(long /*type*/, long /*width*/, long /*height*/) {} // client size in units
    // Keys that no control used. Esc closes the window, unless this has done so.
    virtual void key(long /*code*/, long /*flags*/) {}
    virtual void mousemove(long /*flags*/, long /*x*/, long /*y*/) {} // over its own surface
    virtual void timer() {}

protected:
    void closeEvent(QCloseEvent*) override;
    void resizeEvent(QResizeEvent*) override;
    void keyPressEvent(QKeyEvent*) override;
    void mouseMoveEvent(QMouseEvent*) override;
    bool event(QEvent*) override;
    void timerEvent(QTimerEvent*) override;

private:
    void placeObject(Control& object, int x, int y);

    friend class WindowLife;
    struct Life;
    std::unique_ptr<Life> life;
};

// Windows are opened by class name. Response windows return when they have closed. 1, or -1 when there is no
// such window. A non-modal window that is open already comes to the front.
long Open(const QString& name, Window* parent = nullptr);
long OpenWithParm(const QString& name, const Parameter& parameter, Window* parent = nullptr);
long OpenSheet(const QString& name, Window& frame, const Parameter& parameter = {});
void Close(Window& window);
void CloseWithReturn(Window& window, const Parameter& answer); // the first answer counts
Window* openWindow(const QString& name);                       // the open one of this class, or null
bool mayAllClose();                                            // without a question; asks and closes none

// Each library registers its windows when it is loaded:
//   static WindowClass<w_sample> w_sample_("w_sample");
//   static WindowFactory other("w_other", [] { return new Family(differences); });
struct WindowFactory {
    WindowFactory(const QString& name, std::function<Window*()> create);
};
template <class Class>
struct WindowClass : WindowFactory {
    explicit WindowClass(const QString& name) : WindowFactory(name, [] { return new Class; }) {}
};
std::unique_ptr<Window> createWindow(const QString& name); // null when unknown
QStringList windowNames();
