#include "kivcabinet/output/kitchen_plan.h"

#include "kivadd/shell/blocks/part_blocks.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivcabinet/model/project_runs.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/drawing/blocks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

namespace {

// The lines of a block whose origin is `base`.
struct PlanLines {
    AcGePoint3d base;
    EntityList lines;

    void add(const AcGePoint3d& from, const AcGePoint3d& to, bool dashed = false) {
        auto line = std::make_unique<AcDbLine>(AcGePoint3d() + (from - base), AcGePoint3d() + (to - base));
        if (dashed)
            line->setLinetype("Dashed");
        lines.push_back(std::move(line));
    }

    void addLoop(const std::vector<AcGePoint3d>& corners, bool dashed = false) {
        for (size_t i = 0; i < corners.size(); i++)
            add(corners[i], corners[(i + 1) % corners.size()], dashed);
    }
};

std::vector<AcGePoint3d> cornersInPlan(const CabinetCell& cell) {
    const AcGeVector3d width = (cell.widthPoint - cell.origin).normal() * cell.width;
    const AcGeVector3d depth = (cell.depthPoint - cell.origin).normal() * cell.depth;
    return {cell.origin, cell.origin + width, cell.origin + width + depth, cell.origin + depth};
}

// Its cells lie under the worktop.
void DrawRunPlan(const GroundKitchenCabinet& run, PlanLines& plan) {
    plan.addLoop(runFootprint(run, run.topOverhang));
    for (const CabinetCell& cell : run.cells)
        plan.addLoop(cornersInPlan(cell), true);
}

void DrawRunPlan(const WallKitchenCabinet& run, PlanLines& plan) {
    plan.addLoop(runFootprint(run));
    for (const CabinetCell& cell : run.cells) {
        const std::vector<AcGePoint3d> corners = cornersInPlan(cell);
        plan.addLoop(corners);
        plan.add(corners[0], corners[2]);
        plan.add(corners[1], corners[3]);
    }
}

} // namespace

void DrawKitchenPlan(const KitchenCabinetSet& set, const QString& project) {
    const RunPlaces runs = runsOfProject(set, project);
    if (runs.empty())
        return;
    PlanLines plan{runAt(set, runs.front()).outline.front()};
    for (RunPlace place : runs)
        withRun(set, place, [&](const auto& run) { DrawRunPlan(run, plan); });

    DrawingAttempt attempt;
    AcDbObjectId block;
    if (!MakeAnonymousBlock(plan.lines, {}, {}, block))
        return;
    const AcDbObjectId reference =
        AcDbDatabase::working().append(std::make_unique<AcDbBlockReference>(block, plan.base));
    if (!letUserMove({reference}, plan.base))
        return;
    kiv_SetObjLayer(reference, "2d", false);
    attempt.keep();
}
