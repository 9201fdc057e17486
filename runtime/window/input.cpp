#include "runtime/window/input.h"

#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QStyleHints>
#include <QTabBar>
#include <QWindow>

namespace {
QPointer<Input> input;
constexpr long keyPressed = 256;
} // namespace

void Input::watch() {
    if (!input)
        input = new Input(qApp);
}

Input::Input(QObject* application) : QObject(application) {
    application->installEventFilter(this);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) { focusMoved(now); });

    typedAhead.setSingleShot(true);
    typedAhead.setInterval(atOnce);

    // Between two of our own windows the application may seem inactive for a moment.
    elsewhere.setSingleShot(true);
    elsewhere.setInterval(200);
    connect(&elsewhere, &QTimer::timeout, this, [] { WindowLife::setActive(nullptr); });
    connect(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            elsewhere.stop();
        else
            elsewhere.start();
    });
}

bool Input::isDown(long code) { return input && input->down.contains(code); }

void Input::awaitKeyboard(const QWidget& dialog) {
    watch();
    QEventLoop loop;
    connect(qApp, &QGuiApplication::focusWindowChanged, &loop, [&](const QWindow* now) {
        if (now == dialog.windowHandle())
            loop.quit();
    });
    connect(dialog.windowHandle(), &QWindow::visibleChanged, &loop, &QEventLoop::quit); // it may close itself
    QTimer patience;
    connect(&patience, &QTimer::timeout, &loop, &QEventLoop::quit);
    patience.start(300); // the desktop may refuse
    if (dialog.isVisible() && !dialog.isActiveWindow())
        loop.exec(QEventLoop::ExcludeUserInputEvents);
    if (input->wasComposed) { // and more is to come: an input method knows a new window only after a while
        patience.start(200);
        loop.exec(QEventLoop::ExcludeUserInputEvents);
    }
    input->typedAhead.start();
}

// A copy may come late; its time tells what it is a copy of.
bool Input::isTypedAhead(const QKeyEvent& key) {
    return input && isByHand(key) &&
           (input->typedAhead.isActive() || (key.timestamp() > 0 && key.timestamp() == input->aheadTime));
}

// Only scripts know no time.
bool Input::isByHand(const QKeyEvent& key) { return key.spontaneous() || key.timestamp() > 0; }

bool Input::isPressed(const QWidget& control) {
    return input && QGuiApplication::mouseButtons() && input->pressed.target == &control;
}

bool Input::hasCutWord() { return input && input->cutWord; }

// Alt leads to a button or a menu. Some input methods would keep the letter behind it.
static bool isForLetters(const QKeyEvent& key) {
    return (key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock && key.key() != Qt::Key_Alt) ||
           key.key() == Qt::Key_AltGr;
}

bool Input::eventFilter(QObject* receiver, QEvent* event) {
    switch (event->type()) {
    case QEvent::KeyRelease:
        down.remove(Keyboard::code(*static_cast<QKeyEvent*>(event)));
        break;
    case QEvent::MouseButtonDblClick:
        return receiver->isWindowType() && swallows;
    case QEvent::MouseButtonRelease:
        return receiver->isWindowType() && std::exchange(swallows, false);
    case QEvent::MouseButtonPress: // activates, also where no window manager sees to it
        if (receiver->isWindowType()) {
            if ((swallows = isStray(receiver, *static_cast<QMouseEvent*>(event))))
                return true;
            cutWord = composing.end();
        }
        wasComposed = false;
        WindowLife::expectNews(focused);
        if (Window* window = receiver->isWidgetType() ? WindowLife::windowOf(receiver) : nullptr)
            WindowLife::setActive(window);
        break;
    case QEvent::Wheel: // else the word would go on in another record
        return composing.isGoingOn();
    case QEvent::Close:
        if (receiver == QGuiApplication::focusWindow()) // a tip closes, too
            composing.end();
        break;
    case QEvent::FocusAboutToChange:
        if (receiver == QGuiApplication::focusWindow())
            composing.end(200); // another program's window has had the keyboard for a tenth of a second
        break;
    case QEvent::ApplicationDeactivate:
        down.clear();
        break;
    case QEvent::InputMethod: {
        const auto& letters = *static_cast<QInputMethodEvent*>(event);
        if (!composing.follow(receiver, letters))
            return true;
        wasComposed |= !letters.commitString().isEmpty();
        break;
    }
    case QEvent::ShortcutOverride: { // the first that is heard of a key; the input method has no use for it
        const auto& key = *static_cast<QKeyEvent*>(event);
        if (receiver->isWindowType()) {
            keyTime = key.timestamp();
            if (!isForLetters(key)) {
                const bool isBehindAlt = key.key() != Qt::Key_Alt && key.modifiers() == Qt::AltModifier;
                // F12 or Home, say, may just have taken them back.
                cutWord = composing.end(key.text().isEmpty() ? 20 : 0) || (cutWord && isBehindAlt);
            }
        }
        if (!isTypedAhead(key))
            break;
        aheadTime = key.timestamp();
        typedAhead.start();
        event->accept(); // as an access key it would press a button that nobody has read
        return true;
    }
    case QEvent::KeyPress: {
        auto& key = *static_cast<QKeyEvent*>(event);
        // While an on-screen keyboard or a screen reader listens, only a copy arrives, which says neither when it was
        // typed nor that a hand did.
        if (receiver->isWindowType() && key.timestamp() == 0)
            key.setTimestamp(keyTime);
        const bool isText = !key.text().isEmpty() && key.text().front().isPrint();
        wasComposed = false;
        if (receiver->isWindowType() && isTypedAhead(key))
            typedAhead.start();
        down.insert(Keyboard::code(key));
        WindowLife::expectNews(focused);
        Control* control = controlOf(receiver);
        // In a dialog a blank presses and Enter accepts nothing. It leads from cell to cell, unless it is still down
        // since it has opened the dialog.
        const bool isEnter = Keyboard::code(key) == Keyboard::Enter;
        const bool presses = isEnter || (key.key() == Qt::Key_Space && qobject_cast<QAbstractButton*>(receiver));
        if (presses && isTypedAhead(key) && WindowLife::windowOf(receiver)) {
            if (isEnter && !key.isAutoRepeat() && control && control->hasNextCell())
                Send(Handle(*control), keyPressed, Keyboard::Tab);
            return true;
        }
        // An unused key climbs from the editor inside to the control around it: that is still one press.
        if (!control || (receiver == control->widget() && control->widget()->focusWidget() &&
                         control->widget()->focusWidget() != receiver))
            break;
        if (!control->keepsKey(Keyboard::code(key)) &&
            control->fire(control->keydown, Keyboard::code(key), Keyboard::flags(key)) == 1)
            return true;
        if (key.modifiers() != Qt::AltModifier || !isText)
            break;
        event->ignore(); // an access key that nobody has is no text
        return true;
    }
    case QEvent::Shortcut: { // at once, where Qt would first show the button pressed for a while
        auto* button = dynamic_cast<Control*>(receiver) ? qobject_cast<QAbstractButton*>(receiver) : nullptr;
        if (!button || static_cast<QShortcutEvent*>(event)->isAmbiguous())
            break;
        if (button->focusPolicy() & Qt::ClickFocus)
            button->setFocus(Qt::ShortcutFocusReason);
        button->click();
        return true;
    }
    default:
        break;
    }
    return false;
}

namespace {
// QWidget::find doesn't know the window of a cell's list.
QWidget* widgetOf(const QObject* window) {
    for (QWidget* const top : QApplication::topLevelWidgets())
        if (top->windowHandle() == window)
            return top;
    return nullptr;
}

// The control or part at a place of a desktop's window; each tab has its own button, and a cell's list is no part of
// the control that it covers.
QWidget* targetAt(QWidget& window, const QPoint& place) {
    QWidget* const found = window.childAt(place);
    if (!found || window.windowType() == Qt::ToolTip)
        return &window;
    Control* const control = qobject_cast<QTabBar*>(found->parentWidget()) ? nullptr : controlOf(found);
    return control ? control->widget() : found;
}
} // namespace

bool Input::isStray(QObject* window, const QMouseEvent& press) {
    QWidget* const top = widgetOf(window);
    const QPoint within = press.position().toPoint();
    if (!top || !top->rect().contains(within)) // beside an open list or menu, which it only closes
        return false;
    QWidget* const target = targetAt(*top, within);
    const bool inBox = qobject_cast<QDialog*>(top);
    const QPoint place = press.globalPosition().toPoint(), way = place - pressed.place;
    const QStyleHints& hints = *QGuiApplication::styleHints();
    // Whoever answers a box slowly means no more by his second click.
    const int latest = hints.mouseDoubleClickInterval() * (pressed.inBox && !inBox ? 2 : 1);
    const auto passed = press.timestamp() - pressed.time;
    if (target != pressed.target && passed < quint64(latest) && !QApplication::activePopupWidget() &&
        std::max(std::abs(way.x()), std::abs(way.y())) <= hints.mouseDoubleClickDistance())
        return true;
    pressed = {target, inBox, place, press.timestamp()};
    return false;
}

// Losing the focus to a message box, a menu or another application is no event.
void Input::focusMoved(QWidget* now) {
    if (!now || !qobject_cast<Window*>(now->window()))
        return;
    Control* fresh = controlOf(now);
    QWidget* widget = fresh ? fresh->widget() : nullptr;
    if (widget == focused)
        return;
    Control* old = focused ? controlOf(focused) : nullptr;
    focused = widget;
    if (old) {
        old->left();
        old->fire(old->losefocus);
    }
    if (fresh && focused == widget)
        fresh->fire(fresh->getfocus);
}

bool KeyDown(long code) { return Input::isDown(code); }

namespace {
// Controls that were handed out as a number.
std::vector<QPointer<QObject>>& handles() {
    static std::vector<QPointer<QObject>> all;
    return all;
}

QWidget* receiver(long handle) {
    const size_t index = static_cast<size_t>(handle - 1);
    auto* widget = index < handles().size() ? qobject_cast<QWidget*>(handles()[index]) : nullptr;
    return widget && widget->focusWidget() ? widget->focusWidget() : widget;
}
} // namespace

long Handle(const ScriptObject& object) {
    auto& all = handles();
    const auto known = std::find(all.begin(), all.end(), object.object());
    if (known != all.end())
        return known - all.begin() + 1;
    all.emplace_back(object.object());
    return static_cast<long>(all.size());
}

long Send(long handle, long message, long code, long) {
    QPointer<QWidget> widget = receiver(handle);
    if (!widget || message != keyPressed)
        return 0;
    const int key = Keyboard::key(code);
    QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier);
    QCoreApplication::sendEvent(widget, &press);
    if (widget) {
        QKeyEvent release(QEvent::KeyRelease, key, Qt::NoModifier);
        QCoreApplication::sendEvent(widget, &release);
    }
    return 0;
}

long Post(long handle, long message, long code, long) {
    Script::post(receiver(handle), [=] { Send(handle, message, code); });
    return 1;
}
