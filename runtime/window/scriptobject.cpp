/*
 * Finds scripts by event name and runs them. A name is looked for among the slots of the class,
 * the members it declared and the events added at run time; a trigger checks the user's right once
 * and then runs what it finds, in that order. Posted events go through Script's queue with the
 * object as owner, so name and right are looked up only when they run.
 */
#include "runtime/window/scriptobject.h"

#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QMetaMethod>

namespace {
// Scripts are slots of our own classes; Qt's slots and the empty events of Window are none.
bool holdsScripts(const QMetaObject* type) {
    return type != &Window::staticMetaObject && !QByteArray(type->className()).startsWith('Q');
}

// Calls a slot with arguments that hold their type's initial value. Not through QMetaMethod::invoke:
// a fault must not cross Qt's own frames.
void call(QObject* object, const QMetaMethod& method) {
    struct Value {
        QMetaType type;
        void* data;
    };
    std::vector<Value> values;
    const auto add = [&](QMetaType type) { values.push_back({type, type.isValid() ? type.create() : nullptr}); };
    // Set up before the first value is made, so a fault halfway still frees those already created.
    const auto destroy = qScopeGuard([&] {
        for (const auto& [type, data] : values)
            if (data)
                type.destroy(data);
    });

    // The result's place comes first, then the arguments: a slot taking an int and a QString gets
    // three pointers. The first may be null, which moc's code tests before storing a result.
    add(method.returnMetaType());
    for (int i = 0; i < method.parameterCount(); ++i) {
        add(method.parameterMetaType(i));
        if (!values.back().data)
            throw Fault(QStringLiteral("event %1: unknown type of argument %2")
                            .arg(QString::fromLatin1(method.name()))
                            .arg(i + 1));
    }
    std::vector<void*> arguments;
    for (const auto& value : values)
        arguments.push_back(value.data);
    object->qt_metacall(QMetaObject::InvokeMetaMethod, method.methodIndex(), arguments.data());
}
} // namespace

ScriptObject::~ScriptObject() = default;

// The slot declared last, that is, by the most derived class.
int ScriptObject::slot(const QString& name) const {
    const QMetaObject* type = self->metaObject();
    // Method indexes run from base to derived class, hence the count downwards.
    for (int i = type->methodCount() - 1; i >= 0; --i) {
        const QMetaMethod method = type->method(i);
        if (method.methodType() == QMetaMethod::Slot && holdsScripts(method.enclosingMetaObject()) &&
            name.compare(QString::fromUtf8(method.name()), Qt::CaseInsensitive) == 0)
            return i;
    }
    return -1;
}

bool ScriptObject::hasEvent(const QString& name) {
    const QString key = name.trimmed().toLower();
    // An entry made by `on` counts only once a script hangs on it.
    if (const auto added = events.find(key); added != events.end() && added->second->isScripted())
        return true;
    if (const auto member = declared.find(key); member != declared.end() && member->second.isScripted())
        return true;
    return slot(key) >= 0;
}

bool ScriptObject::refuseWithheld(const String& event) {
    if (!isWithheld(event))
        return false;
    MessageBox("提示", "您没有使用这项功能的权限。");
    return true;
}

long ScriptObject::TriggerEvent(const QString& name) {
    if (!hasEvent(name))
        return -1;
    const QString key = name.trimmed().toLower();
    if (refuseWithheld(key))
        return -1;
    if (const int index = slot(key); index >= 0)
        call(self, self->metaObject()->method(index));
    if (const auto member = declared.find(key); member != declared.end())
        member->second.trigger();
    if (const auto added = events.find(key); added != events.end())
        (*added->second)();
    return 1;
}

void ScriptObject::PostEvent(const QString& name) {
    Script::post(self, [this, name] { TriggerEvent(name); });
}

Event<>& ScriptObject::on(const QString& name) {
    // Looking up makes the entry. Nothing here removes one, and each Event lies on the heap, so
    // references handed out stay good as the map grows.
    auto& event = events[name.trimmed().toLower()];
    if (!event)
        event = std::make_unique<Event<>>();
    return *event;
}
