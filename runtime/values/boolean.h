#pragma once

#include <optional>

// Three-valued truth: true, false or null. A condition takes only true.
class Boolean {
public:
    constexpr Boolean(bool value) : value(value ? True : False) {}
    static constexpr Boolean null() { return Boolean(); }

    constexpr bool isNull() const { return value == Null; }
    explicit constexpr operator bool() const { return value == True; }

    constexpr Boolean operator!() const { return isNull() ? null() : Boolean(value == False); }

    // Both sides are evaluated, unlike with && and ||, which take null for false.
    friend constexpr Boolean operator&(Boolean a, Boolean b) {
        return a.value == False || b.value == False ? Boolean(false) : a.isNull() || b.isNull() ? null() : true;
    }
    friend constexpr Boolean operator|(Boolean a, Boolean b) { return !((!a) & (!b)); }

private:
    enum State : unsigned char { False, True, Null };
    constexpr Boolean() : value(Null) {}

    State value;
};
