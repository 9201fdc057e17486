#pragma once

#include <ctime>

// Milliseconds that the test itself has worked, whatever else keeps the machine busy: also a server that the test
// brought along, which works on threads of its own.
class Stopwatch {
public:
    void start() { begun = now(); }
    long elapsed() const { return long(microseconds() / 1000); }
    long long microseconds() const { return now() - begun; }

private:
    static long long now() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return time.tv_sec * 1'000'000LL + time.tv_nsec / 1000;
    }
    long long begun = now();
};
