#pragma once

#include <QObject>
#include <functional>
#include <memory>

// The one place where events enter scripts from Qt. A fault ends the running script and is reported here
// once; when the outermost script has ended, closed windows are deleted and posted events run.
namespace Script {
// Runs a script; false when it ended in a fault.
bool run(const std::function<void()>& script);
// After the outermost running script, in order; dropped when `owner` is gone. Runs while a modal window
// or box is open, too.
void post(QObject* owner, std::function<void()> script);
bool isRunning();
bool isWaiting();   // posted scripts that can run now
bool isBehindBox(); // a message waits to be read, and a script for its answer
// Whatever was switched off for the length of a script (drawing, hour glass) is put right at its end.
void atEnd(QObject* owner, std::function<void()> restore);
// Deletes the object once no script runs that could still use it.
void destroy(QObject* object);

// While one exists, `destroy` waits as it does for a running script.
class Hold {
public:
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
};

// Comes before every wait for a person. Meanwhile others would wait for the database, so a transaction that is
// still open is a fault in the script: it ends, and `what` the person was to be told is said after the rollback.
void aboutToWait(const QString& what);

// Waits inside a script, as modal windows and boxes do. Events go on meanwhile, and the scripts they start
// count as outermost ones. Once told to quit, posted events are left to the script that waited. Behind a box they
// all are: nothing changes on screen while the user reads a question about it.
class Loop {
public:
    enum Posted { Run, Wait };
    explicit Loop(Posted events = Run);
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    void exec();
    void quit();

    struct Level;

private:
    Hold hold; // the script that waits
    std::unique_ptr<Level> level;
};
} // namespace Script
