#pragma once

#include <QObject>
#include <functional>

// The one place where events enter scripts from Qt. A fault ends the running script and is reported here
// once; when the outermost script has ended, closed windows are deleted and posted events run.
namespace Script {
// Runs a script; false when it ended in a fault.
bool run(const std::function<void()>& script);
// After the outermost running script, in order; dropped when `owner` is gone. Runs while a modal window
// or box is open, too.
void post(QObject* owner, std::function<void()> script);
bool isRunning();
// Whatever was switched off for the length of a script (drawing, hour glass) is put right at its end.
void atEnd(QObject* owner, std::function<void()> restore);
}
