/*
 * Registers pairs of benchmarks, runs them and prints how the first of each pair relates to the
 * second. compare and note collect entries in ratios; runComparisons fills in the times that Times
 * caught by name and returns 1 if a ratio is above its target. Both must therefore be called
 * before it.
 */
#include "ratios.h"

#include <map>
#include <vector>

namespace {
struct Ratio {
    std::string work, with;
    double ours = 0, theirs = 0, target;
};
std::vector<Ratio> ratios;

class Times : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs)
            times[run.benchmark_name()] = run.GetAdjustedCPUTime();
        ConsoleReporter::ReportRuns(runs);
    }
    std::map<std::string, double> times;
};

void measure(const std::string& name, const std::function<void(benchmark::State&)>& work) {
    benchmark::RegisterBenchmark(name.c_str(), [work](benchmark::State& state) { work(state); })
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime();
}
} // namespace

void compare(const Comparison& comparison) {
    const std::string with = std::string(comparison.work) + " / " + comparison.with;
    measure(comparison.work, comparison.ours);
    measure(with, comparison.theirs);
    ratios.push_back({comparison.work, comparison.with, 0, 0, comparison.target});
}

void note(const char* work, double ours, const char* with, double theirs, double target) {
    ratios.push_back({work, with, ours, theirs, target});
}

int runComparisons(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    Times times;
    benchmark::RunSpecifiedBenchmarks(&times);
    std::printf("\n\n%-44s %-40s %8s %8s\n", "", "compared with", "ratio", "target");
    bool good = true;
    for (Ratio ratio : ratios) {
        // Zero marks an entry from compare, whose times are looked up now; note brings its own
        // figures. UseRealTime adds "/real_time" to the name, so the key needs it too. A name
        // without a time gives 0 / 0, which fails the comparison with the target.
        if (ratio.ours == 0) {
            ratio.ours = times.times[ratio.work + "/real_time"];
            ratio.theirs = times.times[ratio.work + " / " + ratio.with + "/real_time"];
        }
        const double measured = ratio.ours / ratio.theirs;
        std::printf("%-44s %-40s %8.2f %8.2f\n", ratio.work.c_str(), ratio.with.c_str(), measured, ratio.target);
        good = good && measured <= ratio.target;
    }
    return good ? 0 : 1;
}
