#pragma once

#include <benchmark/benchmark.h>
#include <functional>

// Each work beside what it is compared with, measured in the same run. The ratios at the end are those of
// the processor's time, which other programs disturb least.
struct Comparison {
    const char* work;
    std::function<void(benchmark::State&)> ours;
    const char* with;
    std::function<void(benchmark::State&)> theirs;
    double target; // ours / theirs at most
};
void compare(const Comparison& comparison);
// A figure that is no time.
void note(const char* work, double ours, const char* with, double theirs, double target);
int runComparisons(int argc, char** argv);
