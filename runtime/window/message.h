#pragma once

#include "runtime/values/values.h"

#include <any>

class DataWindow;

// What windows hand to each other. Every opening resets the fields before it fills the parameter, and a
// modal window that closes without an answer leaves them "", nothing and 0.
class MessageObject {
public:
    String StringParm;
    Any DoubleParm = Long(0);
    std::any PowerObjectParm; // a copy of a structure, or a pointer to an object
    long ReturnValue = 0;

    // The structure that was handed over; another type or none is a Fault.
    template <class Structure>
    Structure parm() const {
        return existing(std::any_cast<Structure>(&PowerObjectParm));
    }
    template <class Structure>
    bool has() const {
        return std::any_cast<Structure>(&PowerObjectParm) != nullptr;
    }

    void reset() { *this = {}; }
};

extern MessageObject Message;

// What is handed to a window or answered by it: a text, a number, a structure (copied) or a pointer to an object.
struct Parameter {
    Parameter() = default;
    template <class T>
    Parameter(const T& handed) {
        constexpr bool isText = std::is_convertible_v<const T&, const char*>;
        if constexpr (std::is_convertible_v<const T&, DataWindow*>) // whatever its class
            object = static_cast<DataWindow*>(handed);
        else if constexpr (std::is_convertible_v<const T&, Any> && (isText || !std::is_pointer_v<T>))
            value = handed;
        else
            object = handed;
    }

    Any value;
    std::any object;
};

MessageObject messageOf(const Parameter& parameter);
