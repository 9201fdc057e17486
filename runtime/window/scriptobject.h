#pragma once

#include "runtime/values/event.h"
#include "runtime/values/values.h"

#include <QObject>
#include <map>
#include <memory>

// What windows and controls share: events found by name, in any letter case. An event is a slot of the
// class or one added with `on`.
class ScriptObject {
public:
    virtual ~ScriptObject();

    long TriggerEvent(const QString& name); // 1 ran, -1 no such event or no script
    void PostEvent(const QString& name);
    bool hasEvent(const QString& name);     // there is a script

    // A user event of this very control: dw_1.on("ue_dropdown") += [this] { … };
    Event<>& on(const QString& name);

protected:
    explicit ScriptObject(QObject* self) : self(self) {}

private:
    QObject* self;
    std::map<QString, std::unique_ptr<Event<>>> events;
};
