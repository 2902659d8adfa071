#pragma once

// Targets are ratios of two costs that one run measures, so that they hold on any machine and on a busy one.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <limits>

// The processor time of all threads in milliseconds: the least of some tries, since others only add to it.
template <class Work> double costOf(Work work, int tries = 3) {
    double least = std::numeric_limits<double>::max();
    for (int i = 0; i < tries; ++i) {
        const std::clock_t start = std::clock();
        work();
        least = std::min(least, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
    }
    return least;
}

struct Costs {
    double ours, yardstick;
};

// A line of the print-out with both costs, their ratio and the most that it should be.
template <class Measure> void addTarget(const char* name, double atMost, Measure measure) {
    benchmark::RegisterBenchmark(name,
                                 [=](benchmark::State& state) {
                                     for (auto _ : state) {
                                         const Costs costs = measure();
                                         state.counters = {{"ms", costs.ours},
                                                           {"ms_against", costs.yardstick},
                                                           {"ratio", costs.ours / costs.yardstick},
                                                           {"target", atMost}};
                                     }
                                 })
        ->Iterations(1)
        ->Unit(benchmark::kSecond);
}
