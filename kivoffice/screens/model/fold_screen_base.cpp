#include "kivoffice/screens/model/fold_screen_base.h"

#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"
#include "kivoffice/screens/model/plan_geometry.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

FoldScreenBase::FoldScreenBase() {
    name = kindText = layer = "屏風";
    tagParamSet parameters;
    kiv_GetParamSetData(parameters);
    is3d = !parameters.Fs2d;
}

void FoldScreenBase::FsModify() {
    const int cover = outCoverType;
    if (!DesignUnitsData())
        return;
    outCoverType = cover;
    Rebuild();
}

bool FoldScreenBase::ModifyProductCode() {
    productCodeMode = true;
    const bool done = DesignUnitsData() && Rebuild();
    productCodeMode = false;
    return done;
}

void FoldScreenBase::SelectOutCover() {
    if (outCoverType != 1)
        return;
    AcDbObjectId line;
    AcGePoint3d picked;
    if (kiv_SelectUntilGot("\n請選擇外蓋的截面線：", line, picked))
        SetOutCoverType(1, false, line, false);
    else
        outCoverType = 0;
}

// A kept section stays as it was drawn: turned with its screen it would be another one. Its Y runs from face
// 1 to face 2, and these change places in a mirror.
bool FoldScreenBase::SetOutCoverType(int type, bool inBlock, AcDbObjectId line, bool rebuild) {
    outCoverLine = inBlock ? keptLine(line, 2) : curveOf(line);
    if (outCoverLine && inBlock && isMirrored(line))
        outCoverLine->transformBy(AcGeMatrix3d::mirroring({}, AcGeVector3d::kYAxis));
    return set(outCoverType, type, rebuild);
}

void FoldScreenBase::Exchange2FacesData() { std::ranges::for_each(segments, &ScrSegment::ExchangeSide); }

// Of the centre line, and a point straight ahead of it.
static std::pair<AcGePoint3d, AcGePoint3d> middleOf(const SegUnit& unit, double length) {
    if (!unit.isArc) {
        const AcGeVector3d half = (unit.endPt - unit.startPt).normal() * (length / 2);
        return {unit.startPt + half, unit.startPt + half * 2};
    }
    const AcGePoint2d centre = kiv_Point3dTo2d(unit.centerPt);
    const AcGePoint2d middle =
        GetArcPoints(kiv_Point3dTo2d(unit.startPt), centre, unit.arcDir, length / 2, 1).back();
    const double z = unit.startPt.z;
    const AcGePoint2d ahead = kiv_GetArcTangent(middle, centre, unit.arcDir);
    return {{middle.x, middle.y, z}, {ahead.x, ahead.y, z}};
}

void FoldScreenBase::DisPlayFace1Face2() {
    constexpr int kYellow = 2;
    constexpr double kHeight = 200; // of the figures
    // Strokes, two points each.
    static const PlanPoints one = {{-25, -25}, {0, 0}, {0, 0}, {0, -200}, {-25, -200}, {25, -200}};
    static const PlanPoints two = {{-68, 166}, {-34, 200}, {-34, 200}, {34, 200}, {34, 200}, {68, 166},
                                   {68, 166},  {68, 134},  {68, 134},  {34, 100}, {34, 100}, {-34, 100},
                                   {-34, 100}, {-68, 66},  {-68, 66},  {-68, 0},  {-68, 0},  {68, 0}};
    const double beside = H / 2 + 100;
    std::vector<SegUnit> units;
    GetSegUnits(units);
    for (size_t i = 0; i < std::min(units.size(), segments.size()); ++i) {
        const auto [middle, ahead] = middleOf(units[i], segments[i].width);
        const AcGeVector3d along = (ahead - middle).normal();
        const AcGeVector3d left = AcGeVector3d::kZAxis.crossProduct(along);
        const AcGePoint3d origin = worldToUcs(middle);
        const auto draw = [&](const PlanPoints& figure, double toLeft) {
            std::vector<AcGePoint3d> strokes;
            for (const AcGePoint2d& point : figure)
                strokes.push_back(worldToUcs(middle + along * point.x + left * (toLeft + point.y)));
            const AcGePoint3d face = worldToUcs(middle + left * std::copysign(H / 2, toLeft));
            drawWriting({face, kHeight}, strokes, worldToUcs(middle + along) - origin,
                        worldToUcs(middle + left) - origin, kYellow);
        };
        draw(one, -beside);
        draw(two, beside);
    }
}

void FoldScreenBase::finishReading() {
    if (outCoverType == 1)
        SetOutCoverType(1, true, id, false);
    QuoReadXData();
}

void FoldScreenBase::takeCoverSection() {
    if (outCoverType != 1 || !outCoverLine)
        outCoverType = 0;
}

void FoldScreenBase::endBlockWith(std::unique_ptr<AcDbEntity> last) {
    kiv_SetObjLayer(last.get(), "Hidden", true);
    keep(std::move(last));
    if (outCoverType == 1)
        keep(*outCoverLine);
}
