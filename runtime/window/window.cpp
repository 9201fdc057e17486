/*
 * Gives scripts the functions of a window and turns Qt's events into calls of its event slots. The
 * state sits in a Life object shared with WindowLife, which opens, activates, places and closes;
 * much here stores a value there or passes the call on. Places are kept in layout units, and
 * pixels are worked out from them. Key, mouse and timer events reach script code through
 * Script::run, and a closed window gets none of them. A registry of factories, keyed by name in
 * lower case, is what createWindow() makes windows from.
 */
#include "runtime/window/window.h"

#include "runtime/window/commandbutton.h"
#include "runtime/window/input.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/windowlife.h"

#include <QKeyEvent>
#include <QMenuBar>
#include <QTimerEvent>

Window::Window(Kind kind) : ScriptObject(this), life(std::make_unique<Life>()) {
    setKind(kind);
    setMouseTracking(true);
    Input::watch();
}

// WindowLife keeps bare pointers in its lists, so the window has to leave them before it is gone.
Window::~Window() { WindowLife::forget(*this); }

Window::Kind Window::kind() const { return life->kind; }

// Overwrites the boxes, the resizing and the maximized state, so settings that differ from the
// kind's own have to follow this call.
void Window::setKind(Kind kind) {
    life->kind = kind;
    const bool document = kind != Response && kind != Popup;
    life->minBox = life->maxBox = life->resizable = document;
    life->maximized = kind == Frame;
    setMinimumSize(0, 0); // another kind may have fixed it
    setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
}

QString Window::Title() const { return windowTitle(); }
void Window::Title(const String& title) { setWindowTitle(title.text()); }

int Window::X() const { return life->place.x(); }
int Window::Y() const { return life->place.y(); }
int Window::Width() const { return life->place.width(); }
int Window::Height() const { return life->place.height(); }

void Window::Move(int x, int y) {
    life->place.moveTo(x, y);
    // Keeps WindowLife::show() from centring the window.
    life->placed = true;
    WindowLife::applyPlace(*this);
}

void Window::Resize(int width, int height) {
    life->place.setSize({width, height});
    WindowLife::applyPlace(*this);
}

int Window::WorkSpaceX() const { return 0; }
int Window::WorkSpaceY() const { return Units::y(life->menuHeight()); }
int Window::WorkSpaceWidth() const { return Units::x(width()); }
int Window::WorkSpaceHeight() const { return Units::y(height() - life->menuHeight()); }
int Window::PointerX() const { return Units::x(mapFromGlobal(QCursor::pos()).x()); }
int Window::PointerY() const { return Units::y(mapFromGlobal(QCursor::pos()).y()); }

void Window::Timer(double seconds) {
    if (life->timer)
        killTimer(life->timer);
    // A new call replaces the running timer, and a closed window starts none. 1.5 seconds become
    // 1500 ms.
    life->timer = seconds > 0 && !isClosed() ? startTimer(qRound(seconds * 1000)) : 0;
}

void Window::Maximized(bool maximized) { life->maximized = maximized; }

void Window::centre() {
    const QRect room = desktop();
    Move(room.x() + (room.width() - Width()) / 2, room.y() + (room.height() - Height()) / 2);
}

QRect Window::desktop() const {
    // Before the window is visible its opener stands in for it. When that isn't visible either,
    // the screen at the origin of the desktop is taken.
    const Window* const shown = isVisible() || !life->opener ? this : life->opener.data();
    // A sheet lies inside its frame, so the geometry on the desktop is that of the top-level
    // widget.
    const QRect place = shown->QWidget::window()->geometry();
    return shown->isVisible() ? Units::screenAt({Units::x(place.center().x()), Units::y(place.center().y())})
                              : Units::screenAt({});
}

void Window::BackColor(const QColor& color) {
    QPalette colors = palette();
    colors.setColor(QPalette::Window, color);
    setPalette(colors);
}

void Window::Visible(bool visible) {
    life->visible = visible;
    // In other states the wish is just kept; WindowLife::show() reads it when the window opens.
    if (life->state == Life::Open)
        QWidget::setVisible(visible);
}

void Window::TitleBar(bool shown) { life->titleBar = shown, WindowLife::applyPlace(*this); }
void Window::ControlMenu(bool shown) { life->controlMenu = shown; }
void Window::MinBox(bool shown) { life->minBox = shown; }
void Window::MaxBox(bool shown) { life->maxBox = shown; }
void Window::Resizable(bool resizable) { life->resizable = resizable; }

QString Window::ClassName() const {
    return life->className.isEmpty() ? QString::fromUtf8(metaObject()->className()) : life->className;
}

Window* Window::ParentWindow() const { return life->opener; }

QList<Control*> Window::controls() const {
    QList<Control*> own;
    // The list holds the parts of user objects too; what has another parent than the window is
    // left out.
    for (Control* control : life->controls)
        if (control->widget()->parentWidget() == this)
            own.append(control);
    return own;
}

void Window::setMenuBar(QMenuBar* menu) {
    life->menu = menu;
    menu->setParent(this);
    // A menu bar taken over by the desktop would have no place in the window, and the workspace
    // begins below it.
    menu->setNativeMenuBar(false);
    WindowLife::arrangeMenu(*this);
    // setParent() has hidden it.
    menu->show();
}

void Window::placeObject(Control& object, int x, int y) {
    object.moveInto(*this);
    object.Move(x, y);
    object.BringToTop();
    object.Visible(true);
    // Runs last, so that the script finds the object placed and visible.
    object.TriggerEvent("constructor");
}

void Window::CloseUserObject(Control* object) {
    if (!object)
        return;
    object->Visible(false);
    Script::destroy(object->widget());
}

bool Window::wasLeftForAnother() const { return life->leftForAnother; }

// Opening and closing count as open, so the scripts of both events can still use the window.
bool Window::isOpen() const { return life->state != Life::Created && life->state != Life::Closed; }
bool Window::isClosed() const { return life->state == Life::Closed; }

// The user closes it: title bar, Alt+F4, the end of the session.
void Window::closeEvent(QCloseEvent* event) {
    event->setAccepted(isClosed());
    WindowLife::closeByUser(*this);
    // When closequery refuses or there is no control menu, the event stays ignored and Qt leaves
    // the window on the screen.
    event->setAccepted(isClosed());
}

void Window::resizeEvent(QResizeEvent*) { WindowLife::resized(*this); }

// Esc goes to the cancel button and Enter to the default one, if they are visible and enabled. Any
// other key, or one without such a button, goes to the script's key event, and Esc may close the
// window after that.
void Window::keyPressEvent(QKeyEvent* event) {
    const auto marked = [this](bool (CommandButton::*isMarked)() const) -> CommandButton* {
        for (Control* control : life->controls)
            if (auto* button = dynamic_cast<CommandButton*>(control);
                button && (button->*isMarked)() && button->isVisible() && button->isEnabled())
                return button;
        return nullptr;
    };
    // QWidget would ignore the key and let it travel on to the parent, from a sheet towards its
    // frame.
    event->accept();
    if (isClosed())
        return;
    CommandButton* button = nullptr;
    if (event->key() == Qt::Key_Escape) {
        button = marked(&CommandButton::isCancel);
    } else if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) {
        button = marked(&CommandButton::isDefault);
        // Who has gone to another button means that one.
        if (auto* focused = qobject_cast<CommandButton*>(focusWidget()))
            button = focused;
    }
    if (button)
        return button->click();
    // A key script that tries to close raises this count, even when closequery refuses. The
    // comparison below keeps one Esc from asking twice.
    const int attempts = life->closings;
    Script::run([&] { key(Keyboard::code(*event), Keyboard::flags(*event)); });
    if (event->key() == Qt::Key_Escape && kind() != Frame && life->closings == attempts)
        WindowLife::closeByUser(*this);
}

void Window::mouseMoveEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (isOpen())
        Script::run([&] { mousemove(event->buttons(), Units::x(at.x()), Units::y(at.y())); });
}

bool Window::event(QEvent* event) {
    switch (event->type()) {
    case QEvent::WindowActivate:
        WindowLife::activatedByUser(*this);
        break;
    case QEvent::Move:
        WindowLife::moved(*this);
        break;
    default:
        break;
    }
    return QWidget::event(event);
}

void Window::timerEvent(QTimerEvent* event) {
    // Timer ids from Qt aren't 0, so without a running timer everything goes to QWidget.
    if (event->timerId() != life->timer)
        return QWidget::timerEvent(event);
    // One that fails would fail again before anybody could close the window.
    if (isOpen() && !Script::run([this] { timer(); }))
        Timer(0);
}

long Open(const QString& name, Window* parent) { return WindowLife::open(name, {}, parent); }

long OpenWithParm(const QString& name, const Parameter& parameter, Window* parent) {
    return WindowLife::open(name, parameter, parent);
}

long OpenSheet(const QString& name, Window& frame, const Parameter& parameter) {
    return WindowLife::open(name, parameter, &frame, &frame);
}

void Close(Window& window) { WindowLife::close(window); }
void CloseWithReturn(Window& window, const Parameter& answer) { WindowLife::closeWithReturn(window, answer); }

// The case of the name doesn't matter. The list starts with the windows used longest ago, so of
// several with one name the one used least recently is found.
Window* openWindow(const QString& name) {
    for (Window* window : WindowLife::openWindows())
        if (window->ClassName().compare(name, Qt::CaseInsensitive) == 0)
            return window;
    return nullptr;
}

bool mayAllClose() {
    const auto isWilling = [](Window* window) {
        // Stays 1 when closequery fails, which counts as a refusal.
        long refused = 1;
        Script::run([&] { refused = window->closequery(); });
        return refused != 1;
    };
    bool areWilling = false;
    // Works on a copy, as a closequery script may change the list. The first refusal ends the
    // asking.
    withoutMessages([&] { areWilling = std::ranges::all_of(QList(WindowLife::openWindows()), isWilling); });
    return areWilling;
}

namespace {
struct Registered {
    QString name;
    std::function<Window*()> create;
};

// Made on first use: libraries register before main.
std::map<QString, Registered>& registry() {
    static std::map<QString, Registered> classes;
    return classes;
}
} // namespace

WindowFactory::WindowFactory(const QString& name, std::function<Window*()> create) {
    // The key is in lower case, while the given spelling is kept for ClassName(). A name
    // registered again replaces the earlier entry.
    registry()[name.toLower()] = {name, std::move(create)};
}

std::unique_ptr<Window> createWindow(const QString& name) {
    // " W_Sample " finds w_sample.
    const auto found = registry().find(name.trimmed().toLower());
    if (found == registry().end())
        return nullptr;
    std::unique_ptr<Window> window(found->second.create());
    // Comes after the constructor, in which ClassName() still falls back on the name from the meta
    // object.
    WindowLife::named(*window, found->second.name);
    return window;
}

QStringList windowNames() {
    QStringList names;
    // In the order of the lower-case keys, as the map sorts them.
    for (const auto& [key, registered] : registry())
        names.append(registered.name);
    return names;
}
