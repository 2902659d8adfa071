#include "kivcabinet/generation/generation.h"

#include "kivadd/shell/system_parameters.h"
#include "kivcabinet/model/run_geometry.h"
#include "kivhardware/accessories/handle.h"

std::optional<CellOptions> currentCellOptions() {
    CellOptions options{{}, systemParameters().Cab_Group, systemParameters().Cab_Simple};
    return kiv_GetFirstHandle(options.handle) ? std::optional(options) : std::nullopt;
}

void GenerateGroundRun(GroundKitchenCabinet& run, const CellOptions&) {
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.footHeight;
}

void GenerateWallRun(WallKitchenCabinet& run, const CellOptions&) {
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.topElevation - cell.height;
}

void RebuildProjectRuns(KitchenCabinetSet& set, const QString& project, const CellOptions& options) {
    for (GroundKitchenCabinet& run : set.groundRuns) {
        if (run.projectName == project)
            GenerateGroundRun(run, options);
    }
    for (WallKitchenCabinet& run : set.wallRuns) {
        if (run.projectName == project)
            GenerateWallRun(run, options);
    }
}
