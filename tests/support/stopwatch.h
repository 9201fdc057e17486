#pragma once

#include <ctime>

// Milliseconds that the test itself has worked, whatever else keeps the machine busy.
class Stopwatch {
public:
    void start() { begun = std::clock(); }
    long elapsed() const { return long(microseconds() / 1000); }
    long long microseconds() const { return (long long)((std::clock() - begun) * 1000000 / CLOCKS_PER_SEC); }

private:
    std::clock_t begun = std::clock();
};
