#pragma once

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "platform/drawing/curve_entities.h"
#include "tests/support/test_root.h"

// Both installed series are 50 thick. The regular one has a cover of 30 and is 145 higher than its panels;
// the frame series has a cover of 15, feet of 25, and is 173 higher.

using PlanLine = std::vector<AcDbPolyline::Vertex>;

inline AcDbObjectId drawPolyline(const AcDbPolyline& line) {
    AcDbObjectId id;
    kiv_addToModelSpace(id, std::make_unique<AcDbPolyline>(line), true);
    return id;
}

// Not built yet.
template <class Run = FoldScreen> std::unique_ptr<Run> runAlong(const AcDbPolyline& line) {
    auto run = std::make_unique<Run>();
    EXPECT_TRUE(run->InitData(run->styleName));
    EXPECT_TRUE(run->InitUnitsData(drawPolyline(line)));
    return run;
}

template <class Run = FoldScreen>
AcDbObjectId drawStraightRun(const AcGePoint2d& from, const AcGePoint2d& to,
                             std::vector<ScrSegment> segments) {
    const auto run = runAlong<Run>(AcDbPolyline({{from}, {to}}));
    run->segNumPerDir = {int(segments.size())};
    run->segments = std::move(segments);
    EXPECT_TRUE(run->Rebuild());
    return run->GetId();
}

// In plan, to the millimetre: "30,0 1030,0; …".
inline std::string standingOf(AcDbObjectId entity) {
    std::vector<SegUnit> units;
    if (const auto run = openAs<FoldScreen>(entity))
        run->GetSegUnits(units);
    const auto text = [](const AcGePoint3d& p) { return QString("%1,%2").arg(qRound(p.x)).arg(qRound(p.y)); };
    QStringList texts;
    for (const SegUnit& unit : units) {
        const QString arc = (unit.arcDir ? " right about " : " left about ") + text(unit.centerPt);
        texts << text(unit.startPt) + ' ' + text(unit.endPt) + (unit.isArc ? arc : "");
    }
    return texts.join("; ").toStdString();
}
