/*
 * Stands in for the user while tests run. Desk::start() points the program's hooks at functions
 * that take prepared answers from queues and record what was shown, and Desk::finish() reports
 * leftovers, closes the windows and clears those hooks. All of this lives in one shared Afternoon
 * that exists between the two calls. Control returns to the test through settle(), which runs
 * posted events until none wait. sweepFailures() uses the same parts to repeat a posting with a
 * different statement failing each time.
 */
#include "runtime/testing/desk.h"

#include "runtime/testing/fingers.h"
#include "runtime/testing/saboteur.h"
#include "runtime/window/hooks.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QAction>
#include <QCoreApplication>
#include <QMenu>
#include <QTemporaryDir>
#include <deque>

namespace {
using Steps = std::function<void(Window&)>;

// The queues hold what the test has prepared and are emptied from the front; the lists and
// counters below them only grow until the next start().
struct Afternoon {
    std::deque<int> answers;
    std::deque<Steps> steps;
    std::deque<QString> files;
    std::deque<std::vector<Any>> arguments;
    std::deque<QString> menuItems;
    std::function<void()> drop;

    QList<Desk::Box> boxes;
    int surprises = 0;
    int beeps = 0;
    QStringList opened, pages;
    QTemporaryDir paper;
    bool forgiving = false; // boxes that nobody foresaw are answered by the way out
};

std::unique_ptr<Afternoon> afternoon;
std::function<void(const QString&)> tell;

Afternoon& now() {
    if (!afternoon)
        qFatal("Desk::start() comes first");
    return *afternoon;
}

// No value means that nothing was prepared. That differs from a prepared empty value, such as the
// "" that cancels a file dialog.
template <class T>
std::optional<T> take(std::deque<T>& queue) {
    if (queue.empty())
        return {};
    std::optional<T> first = std::move(queue.front());
    queue.pop_front();
    return first;
}

int buttonCount(Buttons buttons) { return buttons == Buttons::OK ? 1 : buttons == Buttons::YesNoCancel ? 3 : 2; }

long messageBox(const QString& caption, const QString& text, Icon icon, Buttons buttons, int defaultButton) {
    Script::Loop loop; // posted events run while a box is open
    // Comes before the answer is taken, so a box that a posted event opens meanwhile uses up the
    // earlier answer.
    Desk::settle();
    auto& desk = now();
    desk.boxes.append({caption, text, icon, buttons, defaultButton});
    const int wayOut = buttonCount(buttons); // the last button changes nothing
    const auto answer = take(desk.answers);
    if (!answer) {
        if (!desk.forgiving)
            Desk::fail(QStringLiteral("unforeseen message box “%1”: %2").arg(caption, text));
        // Counted over the whole afternoon. A script that asks again until it gets another answer
        // would otherwise loop forever on the way out.
        if (++desk.surprises > 200)
            qFatal("message box without end: %s", qPrintable(text));
        return wayOut;
    }
    if (*answer < 1 || *answer > wayOut)
        Desk::fail(QStringLiteral("message box “%1” has no button %2: %3").arg(caption).arg(*answer).arg(text));
    return *answer;
}

void modalOpened(Window& window) {
    const QString name = window.ClassName();
    // Taken before events are settled, unlike the answer to a message box: if a posted event opens
    // another modal window, that one gets the next steps and not these.
    const auto steps = take(now().steps);
    Desk::settle();
    if (steps && !window.isClosed()) {
        (*steps)(window);
        Desk::settle();
    } else if (!steps && !window.isClosed()) {
        // A window without steps is a failure only if it is still open; one that has closed itself
        // by now needs none.
        Desk::fail(QStringLiteral("unforeseen window %1 “%2”").arg(name, window.Title()));
    } else if (steps) {
        Desk::fail(QStringLiteral("window %1 closed before the test could use it").arg(name));
    }
    if (!window.isClosed())
        Close(window);
}
} // namespace

void Desk::onFailure(std::function<void(const QString&)> report) { tell = std::move(report); }

// When the reporter returns, so does this, which is why callers still go on to give back some
// value. Without a reporter the program is aborted.
void Desk::fail(const QString& what) {
    if (!tell)
        qFatal("%s", qPrintable(what));
    tell(what);
}

void Desk::start() {
    // A fresh one drops all answers and records of an earlier test. The hooks below look it up
    // through now() at each call and keep no reference to it.
    afternoon = std::make_unique<Afternoon>();
    Hooks::messageBox = messageBox;
    Hooks::modalOpened = modalOpened;
    Hooks::mistake = fail;
    Hooks::beep = [](long times) { now().beeps += static_cast<int>(times); };
    Hooks::openFile = [](const QString& url) { now().opened.append(url); };
    Hooks::printFolder = [] { return now().paper.path(); };
    Hooks::pagePrinted = [](const QString& text) { now().pages.append(text); };
    Hooks::fileDialog = [](const QString& title) {
        const auto path = take(now().files);
        if (!path)
            fail(QStringLiteral("unforeseen file dialog “%1”").arg(title));
        return path.value_or(QString());
    };
    Hooks::arguments = [](std::vector<Any>& arguments) {
        const auto given = take(now().arguments);
        if (!given)
            fail("unforeseen question for retrieval arguments");
        else
            arguments = *given;
        // False for a question that nobody foresaw, too, so nothing is retrieved with arguments
        // left as they were.
        return given && !given->empty(); // {} cancels
    };
    Hooks::menu = [](QMenu& menu) {
        const auto wanted = take(now().menuItems);
        if (!wanted)
            return fail("unforeseen pop-up menu");
        for (QAction* action : menu.actions())
            if (action->text().startsWith(*wanted) && action->isEnabled())
                return action->trigger();
        if (!wanted->isEmpty())
            fail(QStringLiteral("the pop-up menu has no “%1”").arg(*wanted));
    };
    dataObjectMissing = [](const QString& name) {
        fail(QStringLiteral("there is no DataWindow object “%1”").arg(name));
    };
    Hooks::drag = [] {
        // Emptied before it runs, so one drag drops once, and dropOn() can tell from the empty
        // function that it happened.
        if (const auto drop = std::exchange(now().drop, {}))
            drop();
    };
}

// The order matters. Sabotage ends before the windows close, so that closing can't run into a
// planned failure. The hooks stay until the events posted by closing are done, as those may still
// open boxes, and the Afternoon goes last because the hooks use it.
void Desk::finish() {
    auto& desk = now();
    const auto unused = [](size_t count, const char* what) {
        if (count)
            fail(QStringLiteral("%1 %2 not needed").arg(count).arg(QLatin1String(what)));
    };
    unused(desk.answers.size(), "answers to message boxes were");
    unused(desk.steps.size(), "steps in modal windows were");
    unused(desk.files.size(), "answers to file dialogs were");
    unused(desk.arguments.size(), "lists of arguments were");
    unused(desk.menuItems.size(), "choices from menus were");
    Saboteur::rest();
    settle();
    WindowLife::abandonAll();
    settle();
    Hooks::messageBox = {};
    Hooks::modalOpened = {};
    Hooks::mistake = {};
    Hooks::beep = {};
    Hooks::openFile = {};
    Hooks::printFolder = {};
    Hooks::pagePrinted = {};
    Hooks::fileDialog = {};
    Hooks::arguments = {};
    Hooks::menu = {};
    Hooks::drag = {};
    afternoon.reset();
}

void Desk::answer(int button) { now().answers.push_back(button); }
QList<Desk::Box> Desk::boxes() { return now().boxes; }

Desk::Box Desk::lastBox() {
    if (now().boxes.isEmpty()) {
        fail("no message box was shown");
        return {};
    }
    return now().boxes.last();
}

void Desk::inNextWindow(std::function<void(Window&)> steps) { now().steps.push_back(std::move(steps)); }
void Desk::answerFile(const QString& path) { now().files.push_back(path); }
void Desk::answerArguments(const std::vector<Any>& arguments) { now().arguments.push_back(arguments); }
void Desk::chooseFromMenu(const QString& caption) { now().menuItems.push_back(caption); }

void Desk::settle() {
    // What scripts post may post again; a chain without end shall not hang a test.
    for (int round = 0; round < 10000; ++round) {
        QCoreApplication::processEvents();
        // A script that is still running further up may yet use a window it has closed, so
        // deletion waits until none runs.
        if (!Script::isRunning()) // no event loop runs here that would delete closed windows
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!Script::isWaiting())
            return;
    }
    fail("posted events never end");
}

int Desk::beeps() { return now().beeps; }
QStringList Desk::openedFiles() { return now().opened; }
QStringList Desk::printedPages() { return now().pages; }

void Desk::dropOn(TreeView& tree, long handle, const std::function<void()>& drag) {
    // Holds the tree by reference until the drag; it is cleared below in any case, so it can't
    // outlive this call.
    now().drop = [&tree, handle] { Fingers::drop(tree, handle); };
    drag();
    settle();
    // Still there after settling: the drag hook was never reached.
    if (std::exchange(now().drop, {}))
        fail("nothing was dragged");
}

void Desk::failWrite(const QString& table) { Saboteur::fail(table); }
void Desk::failWrite(int nth) { Saboteur::fail(nth); }

// With a posting of two statements, rounds 1 and 2 make one of them fail, and in round 3 nothing
// is struck, which ends the sweep after checking that the posting succeeded. Each failing round
// checks three things: the tables are as before, no success is reported, and a second try works.
void Desk::sweepFailures(const std::function<void()>& prepare, const std::function<void()>& act,
                         const std::function<bool()>& succeeded) {
    for (int nth = 1; nth < 1000; ++nth) {
        prepare();
        // Taken after `prepare`, whose own writing belongs to the starting state.
        const QString before = Saboteur::contents();
        Saboteur::fail(nth);
        // How many boxes a failure brings depends on the statement, so those without an answer
        // take the last button instead of failing the test.
        now().forgiving = true;
        act();
        now().forgiving = false;
        // Answers that the failed run didn't reach would otherwise go to the wrong boxes in the
        // next one.
        now().answers.clear();
        const bool failed = Saboteur::hasStruck();
        Saboteur::rest();
        if (!failed) { // fewer statements than that: the sweep is complete
            if (!succeeded())
                fail("the posting does not succeed even when no statement fails");
            if (nth == 1)
                fail("the posting writes nothing");
            return;
        }
        const QString statement = Saboteur::victim();
        if (Saboteur::contents() != before)
            fail(QStringLiteral("statement %1 failed and left changes behind: %2").arg(nth).arg(statement));
        if (succeeded())
            fail(QStringLiteral("statement %1 failed and success was reported: %2").arg(nth).arg(statement));
        // Nothing is forgiven here and the queue is empty, so `act` itself has to supply the
        // answers for each of its boxes.
        act();
        if (!succeeded())
            fail(QStringLiteral("after statement %1 had failed, a second try fails, too: %2").arg(nth).arg(statement));
    }
}
