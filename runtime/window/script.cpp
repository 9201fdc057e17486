/*
 * Runs event scripts, catches their faults and puts off work until they have ended. Each waiting
 * box or modal window puts a Level on top; its depth tells outermost scripts from nested ones,
 * while `running` counts holds over all levels and keeps doomed objects alive. Posted scripts
 * leave one queue one by one, and a level that has ended or makes them wait stops it until another
 * level is on top. Loops must be destroyed in reverse order of their making, since each puts back
 * the level it found.
 */
#include "runtime/window/script.h"

#include "runtime/database/u_transaction.h"
#include "runtime/window/hooks.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

#include <QApplication>
#include <QEventLoop>
#include <QPointer>
#include <deque>

namespace {
struct Entry {
    QPointer<QObject> owner;
    // Tells an entry made without an owner from one whose owner has been deleted: the pointer is
    // null in both.
    bool owned;
    std::function<void()> script;

    bool isDue() const;
};
} // namespace

// Scripts that run directly in one event loop.
struct Script::Loop::Level {
    Level* outer = nullptr;
    int depth = 0;
    bool ended = false;
    bool postsWait = false;
    std::vector<Entry> restores;
    std::unique_ptr<QEventLoop> events;
};

namespace {
using Level = Script::Loop::Level;

Level ground;
Level* level = &ground;
int running = 0; // scripts on all levels
std::deque<Entry> posted;
bool scheduled = false;
std::vector<QPointer<QObject>> doomed;

// A closed window takes no more events, though it lives until the running scripts have ended.
bool Entry::isDue() const {
    if (owned && !owner)
        return false;
    for (const QObject* object = owner; object; object = object->parent())
        if (const auto* window = qobject_cast<const Window*>(object))
            return !window->isClosed();
    return true;
}

void schedule();

void runNextPosted() {
    scheduled = false;
    if (posted.empty() || level->ended || level->postsWait)
        return;
    const Entry next = std::move(posted.front());
    posted.pop_front();
    // Queued before the script runs, so that the rest go on if it opens a loop and waits there.
    schedule();
    if (next.isDue())
        Script::run(next.script);
}

void schedule() {
    if (scheduled || posted.empty() || !qApp)
        return;
    scheduled = true;
    QMetaObject::invokeMethod(qApp, runNextPosted, Qt::QueuedConnection);
}

void deleteDoomed() {
    for (const auto& object : std::exchange(doomed, {}))
        if (object)
            object->deleteLater();
}

void runRestores() {
    for (const auto& [owner, owned, restore] : std::exchange(level->restores, {}))
        if (!owned || owner)
            restore();
}

// Nothing that a script leaves open is ever finished: the next event may be tomorrow's.
void endTransaction(QString& fault) {
    if (!sqlca.inTransaction())
        return;
    sqlca.Rollback();
    if (!fault.isEmpty())
        return;
    fault = QStringLiteral("操作没有完成，所做的修改已撤消。");
    if (Hooks::mistake)
        Hooks::mistake("a script ended inside a transaction");
}

void tell(const QString& fault, bool isObjection) {
    if (sqlca.inTransaction()) // of a script around the one that failed
        Script::post(nullptr, [=] { tell(fault, isObjection); });
    else if (isObjection)
        MessageBox("提示", fault);
    else
        MessageBox("运行错误", fault, Icon::StopSign);
}
} // namespace

bool Script::run(const std::function<void()>& script) {
    // Lasts until after `tell`, so what the script doomed lives on while a message is open.
    Hold hold;
    ++level->depth;
    QString fault;
    bool isObjection = false;
    try {
        script();
    } catch (const std::exception& error) {
        fault = QString::fromUtf8(error.what());
        // An empty fault means success, so an error without words needs some text.
        if (fault.isEmpty())
            fault = QStringLiteral("?");
        isObjection = dynamic_cast<const Objection*>(&error);
    }
    // A nested script, going from depth 2 to 1, leaves restores and transaction to the one around
    // it.
    if (--level->depth == 0) {
        runRestores();
        endTransaction(fault);
    }
    if (!fault.isEmpty())
        tell(fault, isObjection);
    return fault.isEmpty();
}

void Script::aboutToWait(const QString& what) {
    if (!sqlca.inTransaction())
        return;
    if (Hooks::mistake)
        Hooks::mistake("waits for a person inside a transaction: " + what);
    // Thrown for `run` to catch; at depth 0 no script of this level would, so the rollback is done
    // here.
    if (level->depth > 0)
        throw Fault(what);
    sqlca.Rollback();
}

void Script::post(QObject* owner, std::function<void()> script) {
    posted.push_back({owner, owner != nullptr, std::move(script)});
    schedule();
}

bool Script::isRunning() { return running > 0; }
bool Script::isWaiting() { return !posted.empty() && !level->ended && !level->postsWait; }
bool Script::isBehindBox() { return level->postsWait; }

void Script::atEnd(QObject* owner, std::function<void()> restore) {
    if (level->depth == 0)
        restore();
    else
        level->restores.push_back({owner, owner != nullptr, std::move(restore)});
}

void Script::destroy(QObject* object) {
    doomed.push_back(object);
    if (running == 0)
        deleteDoomed();
}

Script::Hold::Hold() { ++running; }

Script::Hold::~Hold() {
    if (--running == 0)
        deleteDoomed();
}

Script::Loop::Loop(Posted events) : level(std::make_unique<Level>()) {
    level->postsWait = events == Wait;
    level->events = std::make_unique<QEventLoop>();
    level->outer = std::exchange(::level, level.get());
    while (QApplication::overrideCursor()) // no hour glass while the program waits for the user
        QApplication::restoreOverrideCursor();
    // Posts may have stood still under an outer level that made them wait.
    schedule();
}

Script::Loop::~Loop() {
    ::level = level->outer;
    // Takes up the posts that the ended level passed over.
    schedule();
}

void Script::Loop::exec() {
    // QEventLoop::quit does nothing before exec, so a loop told to quit early would otherwise keep
    // waiting.
    if (!level->ended)
        level->events->exec();
}

void Script::Loop::quit() {
    level->ended = true;
    level->events->quit();
}
