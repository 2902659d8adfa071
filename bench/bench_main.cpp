// The main function of the benchmarks that measure the installed program. They say what in addTargets().

#include "bench/sample_floor.h"

#include <benchmark/benchmark.h>

#include <QApplication>

void addTargets();

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const Installation installed;
    addTargets();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
