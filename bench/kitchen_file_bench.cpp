// Loading and saving the kitchen projects takes no longer for each run when there are many.
//     bench/kitchen_file_bench

#include "bench/ratios.h"
#include "kivcabinet/model/project_file.h"

#include <QTemporaryDir>

#include <stdexcept>

namespace {

// Runs round a corner, with ten cells each.
double loadAndSave(int count) {
    GroundKitchenCabinet run;
    run.outline = {{0, 0, 0}, {4000, 0, 0}, {4000, -4000, 0}};
    run.depths = {550, 550};
    run.corners.resize(1);
    for (int i = 0; i < 10; ++i)
        run.cells.push_back({.segment = i / 5});
    const QTemporaryDir folder;
    const QString path = folder.filePath(kKitchenFile);
    SaveKitchenProjects(path, {.groundRuns = std::vector(count, run)});
    return costOf(
        [&] {
            KitchenCabinetSet set;
            if (!LoadKitchenProjects(path, set) || std::ssize(set.groundRuns) != count ||
                !SaveKitchenProjects(path, std::move(set)))
                throw std::runtime_error("the runs didn't come back");
        },
        7);
}

} // namespace

int main(int argc, char** argv) {
    addTarget("thousandRunsAgainstHundred", 12, [] { return Costs{loadAndSave(1000), loadAndSave(100)}; });
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
