#pragma once

#include <optional>

// Three-valued truth: true, false or null. A condition takes only true.
class Boolean {
public:
    constexpr Boolean(bool value) : value(value ? True : False) {}
    static constexpr Boolean null() { return Boolean(); }

    constexpr bool isNull() const { return value == Null; }
    explicit constexpr operator bool() const { return value == True; }

    constexpr Boolean operator!() const {
        return isNull() ? null() : Boolean(value == False);
    }

private:
    enum State : unsigned char { False, True, Null };
    constexpr Boolean() : value(Null) {}

    State value;
};
