// A run of 20 screens with corners and glass is rebuilt and measured in at most a quarter of the time that
// the modeller's general sweep takes for its frames and its cover. 200 screens cost at most 12 times what 20
// do.
//     bench/screens_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "platform/solids/solids.h"

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepOffsetAPI_MakePipeShell.hxx>

namespace {

constexpr double kWidth = 1200;

// It turns left and right after every second screen. Each has a panel, and glass above it.
AcDbObjectId makeRun(int screens) {
    auto line = std::make_unique<AcDbPolyline>();
    for (int i = 0; i <= screens; ++i)
        line->addVertex(
            {kWidth * (i / 4 * 2 + std::min(i % 4, 2)), kWidth * (i / 4 * 2 + std::max(i % 4 - 2, 0))});
    FoldScreen run;
    run.InitUnitsData(AcDbDatabase::working().append(std::move(line)));
    for (ScrSegment& segment : run.segments)
        segment.side1 = {ScrLay(800), ScrLay(400, ScrLay::Glass)};
    if (!run.Rebuild())
        qFatal("no run");
    return run.id;
}

double rebuildAndMeasure(int screens) {
    const AcDbObjectId run = makeRun(screens);
    return costOf([&] {
        openAs<FoldScreenBase>(run)->Rebuild();
        int solids = 0;
        for (AcDbObjectId piece : kiv_RetrieveBlock(run)) {
            const AcDbObjectPointer<AcDb3dSolid> solid(piece);
            solids += solid && solid->volume() > 0;
        }
        if (solids != 3 * screens + 1)
            qFatal("%d solids", solids);
    });
}

// A section with so many corners along a path that begins upright.
void pipe(int corners, const std::vector<AcGePoint3d>& path) {
    BRepBuilderAPI_MakePolygon spine, section;
    for (const AcGePoint3d& point : path)
        spine.Add({point.x, point.y, point.z});
    for (int i = 0; i < corners; ++i) {
        const AcGePoint3d point = acutPolar(path.front(), fullTurn * i / corners, 15);
        section.Add({point.x, point.y, point.z});
    }
    section.Close();
    BRepOffsetAPI_MakePipeShell sweep(spine.Wire());
    sweep.SetTransitionMode(BRepBuilderAPI_RightCorner);
    sweep.Add(section.Wire());
    sweep.Build();
    if (!sweep.IsDone() || !sweep.MakeSolid())
        qFatal("no sweep");
}

// The cover's corners are sharp here, which is less work than the run's round ones.
double generalSweeps(int screens) {
    std::vector<SegUnit> units;
    openAs<FoldScreenBase>(makeRun(screens))->GetSegUnits(units);
    const auto up = [](const AcGePoint3d& point, double z) { return point + AcGeVector3d{0, 0, z}; };
    return costOf([&] {
        std::vector<AcGePoint3d> cover{units.front().startPt};
        for (const auto& unit : units) {
            const AcGePoint3d &a = unit.startPt, &b = unit.endPt;
            for (const int corners : {12, 4}) // connector and strip
                pipe(corners, {a, up(a, 1300), up(b, 1300), b});
            pipe(8, {up(a, 900), up(a, 1260), up(b, 1260), up(b, 940), up(a + (b - a).normal() * 0.1, 940)});
            cover.push_back(up(a, 1315));
        }
        cover.insert(cover.end(), {up(units.back().endPt, 1315), units.back().endPt});
        pipe(6, cover);
    });
}

} // namespace

void addTargets() {
    addTarget("againstGeneralSweeps", 0.25, [] { return Costs{rebuildAndMeasure(20), generalSweeps(20)}; });
    addTarget("growth", 12, [] { return Costs{rebuildAndMeasure(200), rebuildAndMeasure(20)}; });
}
