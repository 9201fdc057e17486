/*
 * Leads windows from creation through showing and activation to their end. open() runs the open
 * event, shows the window and, for a response window, waits in a loop that finish() ends. close()
 * first gathers consent with mayClose() and then ends those that agreed, or puts them back when
 * one refuses. The lists of open and active windows are shared by these steps, and the state in
 * each window's Life decides which still apply. Further down, places in units and pixels are kept
 * in step and the tab order is worked out.
 */
#include "runtime/window/windowlife.h"

#include "runtime/window/commandbutton.h"
#include "runtime/window/groupbox.h"
#include "runtime/window/hooks.h"
#include "runtime/window/input.h"
#include "runtime/window/mdiclient.h"
#include "runtime/window/overflow.h"
#include "runtime/window/picture.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QTimer>
#include <QWindow>

namespace {
QList<Window*> opened;         // the one used latest is the last
QList<Window*> activeWindows;  // a frame and its sheet, or one window
Window* beingClosed = nullptr; // it may ask
QPointer<const Window> shown;  // the sheet whose tab is in front
QPointer<Window> awaited;      // shown or raised by us; the window system will say so

// What the desktop draws around a window, as the sizes of scripts count it.
constexpr QSize frameSize(4, 25);

void freeSize(Window& window) {
    window.setMinimumSize(0, 0);
    window.setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
}
} // namespace

long WindowLife::open(const QString& name, const Parameter& parameter, Window* opener, Window* frame) {
    // A response window may be open several times. Another kind just comes to the front, and its
    // parameter isn't handed over.
    if (Window* window = openWindow(name); window && window->kind() != Window::Response) {
        setActive(window);
        return 1;
    }
    Script::Hold hold;
    // Set before the window is made, so that its constructor finds the parameter as well as its
    // open event.
    Message = messageOf(parameter);
    std::unique_ptr<Window> created = createWindow(name);
    if (!created)
        return -1;

    // The unique_ptr gives up ownership here; finish() hands the window to Script::destroy.
    Window& window = *created.release();
    auto& life = *window.life;
    life.opener = opener ? opener : active();
    if (!frame && fillsFrame(window))
        frame = frameOf(life.opener);
    if (frame) {
        life.kind = Window::Sheet;
        // A window opened from a sheet gets the frame as its opener, not that sheet. frameOf(),
        // showSheet() and mayClose() find the frame and its sheets by this link.
        life.opener = frame;
    }
    life.state = Window::Life::Opening;
    // In front, as it hasn't been used yet; setActive() moves it to the end. It is listed before
    // its open event, so openWindow() finds it from there.
    opened.prepend(&window);
    Script::run([&] { window.open(); });

    if (window.kind() != Window::Response) {
        // The open event may have closed it already. The result is 1 all the same, because the
        // window did exist.
        if (!window.isClosed())
            show(window);
        return 1;
    }
    if (!window.isClosed()) {
        // If the next call throws, the window would stay in the lists with nobody waiting for it.
        auto abandon = qScopeGuard([&] { finish(window); });
        Script::aboutToWait(window.Title());
        abandon.dismiss();
        Script::Loop loop;
        // Known before the window shows, because finish() and forget() end the waiting through
        // this pointer.
        life.loop = &loop;
        show(window);
        if (Hooks::modalOpened) {
            Hooks::modalOpened(window);
        } else {
            Input::awaitKeyboard(window);
            loop.exec();
        }
        life.loop = nullptr;
        if (!window.isClosed()) // the application ends
            finish(window);
    }
    // Other scripts may have changed Message during the wait, so the caller gets the answer put
    // back last.
    Message = life.answer;
    return 1;
}

// What is worked in beside others, and no dialog or help for one field, becomes a sheet when a frame is there.
bool WindowLife::fillsFrame(const Window& window) {
    return window.kind() == Window::Main || (window.kind() == Window::Popup && window.life->maximized);
}

// Finds the frame from a sheet or from the frame itself; null for a window that stands alone.
Window* WindowLife::frameOf(Window* window) {
    if (window && window->kind() == Window::Sheet)
        window = window->ParentWindow();
    return window && window->kind() == Window::Frame ? window : nullptr;
}

// All buttons are of one height, with room around their words; pictures laid over them take that away.
void WindowLife::arrangeButtons(Window& window) {
    constexpr int usual = 28, lowest = 20, highest = 32, narrowest = 48; // pixels; those beside a field are narrower
    for (Control* control : window.life->controls) {
        auto* button = dynamic_cast<CommandButton*>(control);
        if (!button)
            continue;
        // A button 22 pixels high and 80 wide moves up by 3 and becomes 28 high, so its middle
        // stays where it was. One 40 wide keeps its size.
        if (const int height = button->height();
            height >= lowest && height <= highest && button->width() >= narrowest) {
            button->Move(button->X(), button->Y() - Units::y(usual - height) / 2);
            button->Resize(button->Width(), Units::y(usual));
        }
        // Geometries can be compared just between widgets of one parent. A picture that is enabled
        // stays, as it may be there to be clicked.
        for (Control* other : window.life->controls)
            if (auto* picture = dynamic_cast<Picture*>(other);
                picture && !picture->Enabled() && picture->parentWidget() == button->parentWidget() &&
                button->geometry().contains(picture->geometry().center()))
                picture->Visible(false);
    }
}

void WindowLife::show(Window& window) {
    auto& life = *window.life;
    arrangeButtons(window);
    if (!life.placed && life.kind != Window::Sheet)
        window.centre();
    // Changing window flags hides a widget, so the frame has to be settled before anything is
    // shown.
    if (life.kind != Window::Sheet)
        applyFrame(window);
    if (life.resizable && life.kind != Window::Sheet)
        shrinkToScreen(window);
    applyPlace(window);
    // Compares real pixels and so needs the size that applyPlace() has just set.
    if (life.kind == Window::Response && !life.resizable)
        fitScreen(window);
    arrangeTabs(window);
    // Counts as open but isn't activated, and gets no resize event here.
    if (!life.visible) {
        life.state = Window::Life::Open;
        return;
    }
    if (!window.focusWidget())
        window.QWidget::setFocus(); // until the posted events have run
    if (life.kind == Window::Sheet) {
        showSheet(window);
    } else if (life.maximized) {
        // On a screen of 1600 by 1200 pixels both margins are 100, which leaves 1400 by 1000 as
        // the normal size.
        const QRect screen = Units::toPixels(window.desktop());
        const int side = screen.width() / 16, above = screen.height() / 12; // for when it is made smaller
        window.setGeometry(screen.adjusted(side, above, -side, -above));
        window.showMaximized();
        // With the window as its context, the timer is dropped when the window is deleted first.
        QTimer::singleShot(300, &window, [&window] { // some desktops forget it
            if (window.isVisible() && !window.isMaximized())
                window.showMaximized();
        });
    } else {
        window.QWidget::show();
    }
    // resized() ignores a window that isn't open yet, so the sizes Qt reported during the showing
    // are made up for by the call below.
    life.state = Window::Life::Open;
    resized(window);
    // The resize script may have closed it.
    if (window.isClosed())
        return;
    setActive(&window);
    // Put off so that a script that sets the focus itself has its way; otherwise the first usable
    // tab stop gets it.
    Script::post(&window, [&window] {
        if (window.kind() == Window::Sheet || (window.focusWidget() && window.focusWidget() != &window))
            return;
        for (QWidget* stop : tabStops(window, &window))
            if (stop->isEnabled() && stop->isVisible())
                return stop->setFocus(Qt::TabFocusReason);
    });
}

void WindowLife::showSheet(Window& window) {
    Window* frame = window.ParentWindow();
    MdiClient* client = frame ? frame->findChild<MdiClient*>() : nullptr;
    if (!client)
        throw Fault(QStringLiteral("%1: a sheet needs a frame").arg(window.ClassName()), 20502);
    // A size fixed earlier would keep the area from stretching the sheet.
    freeSize(window);
    window.life->sub = client->addSheet(window);
    // Noted here, so that setActive() doesn't treat the new sheet as one that comes back from
    // behind another tab.
    shown = &window;
}

void WindowLife::close(Window& window) {
    // A script that calls Close again during its closequery or close event ends up here, which
    // keeps the closing from starting over.
    if (!window.isOpen() || window.life->state == Window::Life::Closing)
        return;
    Script::Hold hold;
    QList<Window*> agreed;
    const bool isRefused = !mayClose(window, agreed);
    // Parts were added before the window they belong to, so sheets end before their frame. After a
    // refusal, those that had agreed become open again.
    for (Window* each : agreed)
        isRefused ? stay(*each, Window::Life::Open) : end(*each);
}

// Asks it, and then the sheets of a frame or the pop-ups for a field. When one stays, all do.
bool WindowLife::mayClose(Window& window, QList<Window*>& agreed) {
    auto& life = *window.life;
    // Window::keyPressEvent compares this count to see whether a key script has tried to close.
    ++life.closings;
    const auto before = std::exchange(life.state, Window::Life::Closing);
    long refused = 0;
    {
        // While it is set, showWhoAsks() can bring this window to the front for its question.
        const QScopedValueRollback asking(beingClosed, &window);
        // It may have been about to ask for unsaved work. From the second time on, the user decides.
        if (!Script::run([&] { refused = window.closequery(); }))
            refused = !std::exchange(life.closedInVain, true) || !isYes("提示", "仍要关闭吗?");
    }
    // Goes through a copy, since the scripts may open or close windows. After a refusal no further
    // part is asked, and those already closing are skipped.
    for (Window* part : QList(opened))
        if (refused != 1 && part->ParentWindow() == &window && part->isOpen() &&
            part->life->state != Window::Life::Closing &&
            (part->kind() == Window::Sheet || part->kind() == Window::Popup))
            refused = !mayClose(*part, agreed);
    if (refused == 1)
        stay(window, before);
    else
        agreed.append(&window);
    return refused != 1;
}

void WindowLife::stay(Window& window, Window::Life::State state) {
    window.life->state = state;
    // Otherwise the answer of the refused attempt would count as the first one at the next
    // CloseWithReturn.
    window.life->answered = false;
}

void WindowLife::end(Window& window) {
    // The close event of a window ended before it may have closed this one, too.
    if (window.isClosed())
        return;
    const QScopedValueRollback asking(beingClosed, &window);
    auto& life = *window.life;
    const bool modal = life.kind == Window::Response;
    // The close event finds the answer in Message and may change it; what stands there afterwards
    // is what open() returns. Without an answer it starts from an empty one.
    if (modal)
        Message = life.answered ? life.answer : MessageObject();
    life.inCloseEvent = true;
    Script::run([&] { window.close(); });
    if (modal)
        life.answer = Message;
    finish(window);
}

// Without a control menu the user can't close the window, neither by its title bar nor by Esc.
void WindowLife::closeByUser(Window& window) {
    if (window.isOpen() && window.life->controlMenu)
        close(window);
}

void WindowLife::closeWithReturn(Window& window, const Parameter& answer) {
    auto& life = *window.life;
    if (!window.isOpen())
        return;
    if (!std::exchange(life.answered, true)) {
        life.answer = messageOf(answer);
        // end() has already copied the answer to Message and reads it back after the event, so one
        // given within the event has to go there directly.
        if (life.inCloseEvent && life.kind == Window::Response)
            Message = life.answer;
    }
    // During a closequery or close event this returns at once, and just the answer has been noted.
    close(window);
}

// Off the screen and out of all lists; running scripts may still use the object.
void WindowLife::finish(Window& window) {
    auto& life = *window.life;
    window.Timer(0);
    // Set before setActive() below runs scripts of other windows, which then find this one closed.
    life.state = Window::Life::Closed;
    opened.removeOne(&window);
    if (!life.sub)
        window.hide(); // else the window system may give it the keyboard back
    // A window that wasn't active leaves the activation alone. Otherwise its opener follows or,
    // when that isn't open, the window used latest.
    if (activeWindows.removeOne(&window)) {
        Window* next = life.opener && life.opener->isOpen() ? life.opener.data() : nullptr;
        if (!next && !opened.isEmpty())
            next = opened.last();
        setActive(next);
    }
    if (life.sub) {
        window.hide();
        life.sub->hide();
        Script::destroy(life.sub);
    }
    if (life.loop)
        life.loop->quit();
    Script::destroy(&window);
}

void WindowLife::abandonAll() {
    for (Window* window : QList(opened))
        window->life->state = Window::Life::Closing; // no activation, no further scripts
    // finish() takes each window out of the list, which ends the loop. Neither closequery nor the
    // close event is run.
    while (!opened.isEmpty())
        finish(*opened.last());
}

const QList<Window*>& WindowLife::openWindows() { return opened; }

// A sheet is active together with its frame.
QList<Window*> WindowLife::activeWith(Window* window) {
    if (!window)
        return {};
    // The frame stands first in the result: setActive() raises the first, activates in this order
    // and deactivates in the reverse one.
    if (window->kind() == Window::Sheet)
        return {window->ParentWindow(), window};
    if (window->kind() == Window::Frame)
        for (auto other = opened.crbegin(); other != opened.crend(); ++other)
            if ((*other)->kind() == Window::Sheet && (*other)->ParentWindow() == window)
                return {window, *other};
    return {window};
}

// Prefers the widget noted by expectNews(), then the one Qt remembers for the sheet, then the
// sheet itself.
void WindowLife::focusAgain(Window& sheet) {
    QWidget* last = sheet.life->usedLast;
    if (!last)
        last = sheet.focusWidget();
    (last ? last : &sheet)->setFocus(Qt::OtherFocusReason);
}

void WindowLife::setActive(Window* window) {
    if (window && !window->isOpen())
        return;
    const QList<Window*> now = activeWith(window);
    // Nothing changes, so no event is repeated.
    if (now == activeWindows)
        return;
    // Replaced before any script runs, so that a call from within one compares with the new state.
    const QList<Window*> before = std::exchange(activeWindows, now);
    const bool isSmall = window && window->kind() == Window::Popup && !window->life->maximized; // over another one
    // Response windows and small pop-ups don't count as leaving; what lies below them keeps its
    // mark as it was.
    if (window && window->kind() != Window::Response && !isSmall)
        for (const Window* other : opened)
            if (!now.contains(other))
                other->life->leftForAnother = true;
    if (window) {
        opened.removeOne(window);
        opened.append(window);
        for (Window* const sheet : now)
            if (QMdiSubWindow* sub = sheet->life->sub) {
                sub->mdiArea()->setActiveSubWindow(sub);
                sub->showMaximized();                     // the area makes it small when the one before has closed
                if (std::exchange(shown, sheet) != sheet) // another tab has hidden it, which takes the focus away
                    focusAgain(*sheet);
            }
        // Between two sheets of one frame the frame has been active already and isn't raised
        // again.
        if (!before.contains(now.first()))
            bringToFront(*now.first());
    }
    // Going from sheet A to sheet B of one frame, A is deactivated and B activated, while the
    // frame gets neither event.
    for (auto old = before.crbegin(); old != before.crend(); ++old)
        if (!now.contains(*old) && (*old)->isOpen())
            Script::run([old] { (*old)->deactivate(); });
    for (Window* fresh : now)
        if (!before.contains(fresh) && fresh->isOpen()) {
            Script::run([fresh] { fresh->activate(); });
            // Cleared after the event, whose script reads it through wasLeftForAnother().
            fresh->life->leftForAnother = false;
        }
}

void WindowLife::bringToFront(Window& window) {
    if (window.isMinimized())
        window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    // Must come before `awaited` is set: no activation would follow to clear it, and the user's
    // next one would be taken for ours.
    if (window.isActiveWindow())
        return;
    awaited = &window;
    window.raise();
    window.activateWindow();
}

// What a window asks before it closes is asked over itself, not over another document.
void WindowLife::showWhoAsks() {
    const Window* front = active();
    // A response window in front stays there, since it is modal for the whole application.
    if (beingClosed && front != beingClosed && !(front && front->kind() == Window::Response))
        setActive(beingClosed);
}

Window* WindowLife::active() {
    // With no active window all open ones are searched. From a frame with its sheet the sheet is
    // found first, as it stands last; null when none is visible.
    const auto& windows = activeWindows.isEmpty() ? opened : activeWindows;
    const auto latest = std::find_if(windows.crbegin(), windows.crend(), std::mem_fn(&QWidget::isVisible));
    return latest == windows.crend() ? nullptr : *latest;
}

// The window system reports late: only what we didn't cause ourselves is news.
void WindowLife::activatedByUser(Window& window) {
    // The first report after our own raising is used up here. While another window is awaited,
    // reports are ignored. Sheets aren't top-level windows and don't count.
    if (awaited == &window)
        awaited = nullptr;
    else if (!awaited && window.life->state == Window::Life::Open && window.isWindow())
        setActive(&window);
}

void WindowLife::expectNews(QWidget* focused) {
    // From here on, activations are taken as the user's again, even when the focus went to no
    // window of ours.
    awaited = nullptr;
    if (Window* const window = windowOf(focused)) // of a toolbar one of its buttons
        window->life->usedLast = focused->focusPolicy() == Qt::NoFocus ? window->focusWidget() : focused;
}

void WindowLife::named(Window& window, const QString& className) { window.life->className = className; }

void WindowLife::forget(Window& window) {
    opened.removeOne(&window);
    activeWindows.removeOne(&window);
    // A window destroyed without finish() would otherwise leave open() waiting.
    if (window.life->loop)
        window.life->loop->quit();
}

void WindowLife::applyFrame(Window& window) {
    const auto& life = *window.life;
    const bool owned = life.kind == Window::Response || life.kind == Window::Popup;
    Qt::WindowFlags flags = owned ? Qt::Dialog : Qt::Window;
    // Turns off Qt's default title bar and buttons, so that the flags below decide alone.
    flags |= Qt::CustomizeWindowHint;
    flags.setFlag(Qt::FramelessWindowHint, !life.titleBar);
    flags.setFlag(Qt::WindowTitleHint, life.titleBar);
    flags.setFlag(Qt::WindowSystemMenuHint, life.titleBar && life.controlMenu);
    flags.setFlag(Qt::WindowCloseButtonHint, life.titleBar && life.controlMenu);
    flags.setFlag(Qt::WindowMinimizeButtonHint, life.titleBar && life.minBox);
    flags.setFlag(Qt::WindowMaximizeButtonHint, life.titleBar && life.maxBox);
    window.setWindowFlags(flags);
    window.setWindowModality(life.kind == Window::Response ? Qt::ApplicationModal : Qt::NonModal);

    if (owned || (life.opener && life.opener->kind() == Window::Response))
        putAbove(window, life.opener);
}

// So a modal window leaves what it opened usable, too.
void WindowLife::putAbove(QWidget& dialog, const Window* window) {
    // Creates the native window, without which windowHandle() is null.
    dialog.winId();
    if (window && window->isVisible())
        dialog.windowHandle()->setTransientParent(window->window()->windowHandle());
}

void WindowLife::arrangeMenu(Window& window) {
    // On a narrow window the menu may wrap into more lines, so its height follows from the width.
    if (QMenuBar* menu = window.life->menu)
        menu->setGeometry(0, 0, window.width(), menu->heightForWidth(window.width()));
}

void WindowLife::applyPlace(Window& window) {
    auto& life = *window.life;
    // A sheet in its area is sized by that and not by its own place.
    if (life.state == Window::Life::Closed || life.sub)
        return;
    // Keeps moved() from writing rounded pixels back into the place.
    const QScopedValueRollback placing(life.placing, true);
    const QSize frame = life.titleBar ? frameSize : QSize(0, 0);
    // The place includes the frame, Qt's size doesn't: 640 by 400 units are 140 by 100 pixels,
    // which leaves 136 by 75 inside.
    const QSize client = QSize(Units::pixelsX(life.place.width()), Units::pixelsY(life.place.height())) - frame;
    // A maximized window has to stay free, as a fixed size would stop it from filling the screen.
    if (life.kind != Window::Sheet && !life.resizable && !life.maximized) {
        window.setFixedSize(client.expandedTo({1, 1}));
    } else {
        freeSize(window);
        window.QWidget::resize(client.expandedTo({1, 1}));
    }
    window.move(Units::pixelsX(life.place.x()), Units::pixelsY(life.place.y()));
}

void WindowLife::shrinkToScreen(Window& window) {
    const QRect screen = window.desktop();
    QRect& place = window.life->place;
    // The size comes first: with a window wider than the screen the upper limit of the clamp would
    // lie below the lower one, which std::clamp doesn't allow. On a screen of 0 to 4000 units, a
    // window 1000 wide at 3500 moves to 3000.
    place.setSize(place.size().boundedTo(screen.size()));
    place.moveLeft(std::clamp(place.x(), screen.x(), screen.x() + screen.width() - place.width()));
    place.moveTop(std::clamp(place.y(), screen.y(), screen.y() + screen.height() - place.height()));
}

void WindowLife::fitScreen(Window& window) {
    const QRect screen = Units::toPixels(window.desktop());
    // The width and height of the window leave out its frame, so the room has to do so as well.
    const QSize room = screen.size() - frameSize;
    if (window.width() <= room.width() && window.height() <= room.height())
        return;
    new Overflow(window, room);
    window.move(std::max(window.x(), screen.x()), std::max(window.y(), screen.y()));
}

void WindowLife::resized(Window& window) {
    auto& life = *window.life;
    // The menu is laid out first because the workspace height reported below depends on it.
    arrangeMenu(window);
    const bool isShown = life.state == Window::Life::Open || &window == beingClosed; // which comes forward to ask
    // Each new size is reported once, though both Qt's event and show() lead here.
    if (!isShown || life.reported == window.size())
        return;
    life.reported = window.size();
    const QSize size = window.size() + (life.titleBar ? frameSize : QSize(0, 0));
    // Overwritten just when the pixels differ. A script's width of 643 units is 140 pixels, which
    // would come back as 640.
    if (Units::pixelsX(life.place.width()) != size.width())
        life.place.setWidth(Units::x(size.width()));
    if (Units::pixelsY(life.place.height()) != size.height())
        life.place.setHeight(Units::y(size.height()));
    Script::run(
        [&] { window.resize(window.isMaximized() ? 2 : 0, window.WorkSpaceWidth(), window.WorkSpaceHeight()); });
}

void WindowLife::moved(Window& window) {
    auto& life = *window.life;
    // Moves made by applyPlace() or before the opening are no news, and a sheet's position in its
    // area isn't its place.
    if (life.state != Window::Life::Open || life.sub || life.placing)
        return;
    if (Units::pixelsX(life.place.x()) != window.x())
        life.place.moveLeft(Units::x(window.x()));
    if (Units::pixelsY(life.place.y()) != window.y())
        life.place.moveTop(Units::y(window.y()));
}

// Begins with the object itself and takes the nearest window above it, so something in a sheet
// finds the sheet and not the frame.
Window* WindowLife::windowOf(const QObject* object) {
    for (; object; object = object->parent())
        if (const auto* window = qobject_cast<const Window*>(object))
            return const_cast<Window*>(window);
    return nullptr;
}

void WindowLife::add(Control& control, QWidget* parent) {
    if (Window* window = windowOf(parent)) {
        // Parts of user objects are listed with the window as well; tabStops() tells the levels
        // apart by their parents.
        window->life->controls.append(&control);
        tabOrderChanged(window);
    }
}

void WindowLife::remove(Control& control) {
    if (Window* window = windowOf(control.widget()->parentWidget()))
        window->life->controls.removeOne(&control);
}

void WindowLife::tabOrderChanged(Window* window) {
    // The first change after an arrangement clears the flag and posts one new arrangement; changes
    // until that runs add none. Before the first arrangement nothing is posted, as show() makes
    // it.
    if (!window || !std::exchange(window->life->tabsArranged, false))
        return;
    Script::post(window, [window] { arrangeTabs(*window); });
}

namespace {
// As the eye goes: line by line from the left, where a frame holds together what stands on it.
void arrangeByEye(QList<Control*>& controls) {
    const auto place = [](const Control* control) { return control->widget()->geometry(); };
    // Sorts by top, then cuts off line by line whatever begins no lower than the middle of the
    // line's first control. If that stands at 10 and is 21 high, its middle is 20: one at 18
    // belongs to the line, one at 21 starts the next.
    const auto orderLines = [&](auto begin, auto end, const auto& placeOf) {
        std::stable_sort(begin, end, [&](auto* a, auto* b) { return placeOf(a).top() < placeOf(b).top(); });
        while (begin != end) {
            // The centre of a rectangle without height can lie above its top. The first control
            // would then miss its own line, and the loop wouldn't move on.
            const int middle = std::max(placeOf(*begin).top(), placeOf(*begin).center().y()); // some have no height
            const auto next = std::find_if(begin, end, [&](auto* one) { return placeOf(one).top() > middle; });
            std::stable_sort(begin, next, [&](auto* a, auto* b) { return placeOf(a).left() < placeOf(b).left(); });
            begin = next;
        }
    };
    std::map<const Control*, const Control*> frames;
    // A control belongs to the first group box that contains its centre. Group boxes themselves
    // belong to none.
    for (const Control* control : controls)
        for (const Control* frame : controls)
            if (dynamic_cast<const GroupBox*>(frame) && frame != control && !frames.contains(control) &&
                !dynamic_cast<const GroupBox*>(control) && place(frame).contains(place(control).center()))
                frames[control] = frame;
    const auto placeInWindow = [&](const Control* control) {
        const auto frame = frames.find(control);
        return place(frame == frames.end() ? control : frame->second);
    };
    // Controls in a group box are sorted by the place of the box, which brings them together. The
    // loop below then orders each such run by the controls' own places.
    orderLines(controls.begin(), controls.end(), placeInWindow);
    for (auto begin = controls.begin(); begin != controls.end();) {
        const auto frame = frames.find(*begin);
        // A control outside the boxes forms a run of its own.
        const auto end = std::find_if(begin + 1, controls.end(), [&](const Control* other) {
            return frame == frames.end() || !frames.contains(other) || frames[other] != frame->second;
        });
        orderLines(begin, end, place);
        begin = end;
    }
}
} // namespace

// Controls in their tab order, the parts of a user object in its place.
QList<QWidget*> WindowLife::tabStops(const Window& window, const QWidget* parent) {
    QList<Control*> siblings;
    for (Control* control : window.life->controls)
        if (control->widget()->parentWidget() == parent && control->TabOrder() > 0)
            siblings.append(control);
    arrangeByEye(siblings);
    // Being stable, this keeps the order of the eye among controls with the same number.
    std::stable_sort(siblings.begin(), siblings.end(),
                     [](const Control* a, const Control* b) { return a->TabOrder() < b->TabOrder(); });
    QList<QWidget*> stops;
    for (const Control* control : siblings) {
        // A control that passes the focus to a proxy is a stop even if it doesn't take the Tab key
        // itself.
        if (control->widget()->focusPolicy() & Qt::TabFocus || control->widget()->focusProxy())
            stops.append(control->widget());
        stops.append(control->innerTabStops());
        // The parts follow their user object directly, sorted among themselves.
        stops.append(tabStops(window, control->widget()));
    }
    return stops;
}

void WindowLife::arrangeTabs(Window& window) {
    window.life->tabsArranged = true;
    const QList<QWidget*> stops = tabStops(window, &window);
    // An editor that comes and goes would take its control's place in the order away with it.
    std::map<QWidget*, QWidget*> editors;
    // setTabOrder() would put the proxy in place of its control, so proxies without a tab focus
    // are taken off until the order is made.
    for (QWidget* const stop : stops)
        if (QWidget* const proxy = stop->focusProxy(); proxy && !(proxy->focusPolicy() & Qt::TabFocus)) {
            editors[stop] = proxy;
            stop->setFocusProxy(nullptr);
        }
    // Links each stop to the one before; the pairs have to be set from first to last to form one
    // chain.
    for (qsizetype n = 1; n < stops.size(); ++n)
        QWidget::setTabOrder(stops[n - 1], stops[n]);
    for (const auto& [stop, editor] : editors)
        stop->setFocusProxy(editor);
}
