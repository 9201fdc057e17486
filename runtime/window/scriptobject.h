#pragma once

#include "runtime/values/event.h"
#include "runtime/values/values.h"

#include <QObject>
#include <functional>
#include <map>
#include <memory>

// What windows and controls share: events found by name, in any letter case. An event is a slot of the
// class, one that the class declared, or one added with `on`.
class ScriptObject {
public:
    virtual ~ScriptObject();

    long TriggerEvent(const QString& name); // 1 ran, -1 no such event, no script or no right
    void PostEvent(const QString& name);
    bool hasEvent(const QString& name); // there is a script

    // Rights: whether the user may raise an event, by whatever button, key or menu. The application sets it.
    static inline std::function<bool(const QString& event)> mayRaise;
    static bool isWithheld(const String& event) { return mayRaise && !mayRaise(event.text()); }
    static bool refuseWithheld(const String& event); // true: it is, and the user was told

    // A user event of this very control: dw_2.on("ue_sum") += [this] { … };
    Event<>& on(const QString& name);

    QObject* object() const { return self; }

protected:
    explicit ScriptObject(QObject* self) : self(self) {}

    // Makes an event member known by its name; triggered so, its arguments are 0, "" and the like, unless `trigger`
    // raises it otherwise.
    template <class... Arguments>
    void declare(const QString& name, Event<Arguments...>& event, std::function<void()> trigger = {}) {
        if (!trigger)
            trigger = [&event] { event(std::decay_t<Arguments>()...); };
        declared[name.toLower()] = {[&event] { return event.isScripted(); }, std::move(trigger)};
    }

private:
    struct Declared {
        std::function<bool()> isScripted;
        std::function<void()> trigger;
    };
    int slot(const QString& name) const;

    QObject* self;
    std::map<QString, std::unique_ptr<Event<>>> events;
    std::map<QString, Declared> declared;
};
