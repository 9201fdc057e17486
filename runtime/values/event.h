#pragma once

#include <functional>
#include <type_traits>
#include <vector>

// An event of a control. `+=` adds a script that runs after those already there, `=` replaces them all.
// A script may take all arguments or none, and answers 0 when it returns nothing; the last answer counts.
template <class... Arguments>
class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    template <class Script>
    Event& operator+=(Script script) {
        scripts.push_back(adapt(std::move(script)));
        return *this;
    }
    template <class Script>
    Event& operator=(Script script) {
        scripts.clear();
        return *this += std::move(script);
    }

    long operator()(Arguments... arguments) const {
        long answer = 0;
        const auto running = scripts; // a script may change them
        for (const auto& script : running)
            answer = script(arguments...);
        return answer;
    }
    bool isScripted() const { return !scripts.empty(); }

private:
    using Adapted = std::function<long(Arguments...)>;

    template <class Script>
    static Adapted adapt(Script script) {
        return [script = std::move(script)](Arguments... arguments) mutable -> long {
            if constexpr (std::is_invocable_v<Script&, Arguments...>) {
                if constexpr (std::is_void_v<std::invoke_result_t<Script&, Arguments...>>)
                    script(arguments...);
                else
                    return static_cast<long>(script(arguments...));
            } else {
                if constexpr (std::is_void_v<std::invoke_result_t<Script&>>)
                    script();
                else
                    return static_cast<long>(script());
            }
            return 0;
        };
    }

    std::vector<Adapted> scripts;
};
