/*
 * Runs the benchmarks one after another and prints a row for each pair, or, given an argument,
 * hands it to benchProcess and returns its result.
 */
#include "Bench.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

namespace
{

/// Seconds of one run.
double timeOf(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Else the large side of a pair pays the system for each page again, in every turn.
void keepFreedMemory()
{
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, -1);
}

} // namespace

// Takes the fastest of nine runs for each side, as other load on the machine can only slow a run.
// The sides take turns, so a slow spell hits both. A ratio below 1 means that ours is faster: 2 ms
// against 4 ms prints 0.50.
void measure(const Pair& pair)
{
    constexpr int turns = 9;
    double ours = 1e9;
    double byHand = 1e9;
    for (int i = 0; i < turns; ++i) {
        ours = std::min(ours, timeOf(pair.ours));
        byHand = std::min(byHand, timeOf(pair.byHand));
    }
    std::printf("%-62s %10.3f ms %10.3f ms  %6.2f (aim %.2f)\n", pair.name.c_str(), ours * 1e3, byHand * 1e3,
                ours / byHand, pair.aim);
    std::fflush(stdout);
}

int main(int argc, char** argv)
{
    if (argc > 1)
        return benchProcess(argv[1]);
    // Comes before the first benchmark, so that all of them run under the same memory settings.
    keepFreedMemory();
    std::printf("%-62s %13s %13s  %6s\n", "", "libcq", "by hand", "ratio");
    benchPainting();
    benchTexts();
    benchTextLayout();
    benchLabels();
    benchProperties();
    benchScene();
    benchWidgets();
    benchBars();
    benchLines();
    benchTables();
    benchMaps();
    benchPages();
    benchWindow();
    benchScrolling();
    benchIndicators();
    benchBubbles();
    benchFilters();
}
