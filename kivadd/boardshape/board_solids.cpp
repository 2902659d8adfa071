#include "kivadd/boardshape/board_solids.h"

#include "kivadd/material/edges/edge_profiles.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/geometry/curves.h"
#include "platform/solids/soundness.h"
#include "platform/solids/tight_sweeps.h"

#include <algorithm>

namespace {

// Tells the core of a board from its bands while the board is made.
class Core : public AcDb3dSolid {
public:
    explicit Core(const AcDb3dSolid& solid) : AcDb3dSolid(solid) {}
};

void dress(AcDbEntity& entity, const char* layer, int colour) {
    kiv_SetObjLayer(&entity, layer, false);
    entity.setColorIndex(colour);
}

// Slow, but it gets round the corners between arcs at which the modeller's sweep fails. The section stands at
// the start of a level path.
std::unique_ptr<AcDb3dSolid> sweepStepByStep(AcDbRegion& section, const Curve& path) {
    constexpr int kArcSteps = 12;
    const AcGeVector3d way = path.firstDeriv(path.startParam()).normal(), up = AcGeVector3d::kZAxis;
    if (way.isZeroLength())
        return nullptr;
    const AcGeMatrix3d frame =
        AcGeMatrix3d().setCoordSystem(path.startPoint(), way.crossProduct(up), way, up);
    std::vector<AcGePoint2d> corners;
    for (const AcGePoint3d& point : path.points(kArcSteps))
        corners.push_back(kiv_Point3dTo2d(frame.inverse() * point));
    auto solid = section.transformBy(frame.inverse()) ? SweepInPieces(section, corners) : nullptr;
    return solid && solid->transformBy(frame) && isSound(*solid) ? std::move(solid) : nullptr;
}

std::unique_ptr<AcDb3dSolid> sweepSection(const AcDbPolyline& section, const AcGePoint3d& start,
                                          const AcGeVector3d& x, const AcDbCurve& path) {
    AcGeMatrix3d frame;
    frame.setCoordSystem(start, x, AcGeVector3d::kZAxis, x.crossProduct(AcGeVector3d::kZAxis));
    auto region = AcDbRegion::createFromCurves({&section});
    auto solid = std::make_unique<AcDb3dSolid>();
    if (!region || !region->transformBy(frame))
        return nullptr;
    return solid->extrudeAlongPath(*region, path) ? std::move(solid) : sweepStepByStep(*region, path.curve());
}

} // namespace

std::unique_ptr<AcDb3dSolid> AsCore(const AcDb3dSolid& solid) {
    auto core = std::make_unique<Core>(solid);
    dress(*core, kCoreLayer, 0);
    return core;
}

bool IsCore(const std::unique_ptr<AcDbEntity>& entity) { return dynamic_cast<const Core*>(entity.get()); }

std::unique_ptr<AcDb3dSolid> RaiseCore(const AcDbCurve& outline, double height) {
    auto region = AcDbRegion::createFromCurves({&outline});
    AcDb3dSolid solid;
    return region && solid.extrude(*region, height) ? AsCore(solid) : nullptr;
}

std::unique_ptr<AcDb3dSolid> SweepCore(const AcDbPolyline& section, const AcGePoint3d& start,
                                       const AcGeVector3d& x, const AcDbCurve& path) {
    const auto solid = sweepSection(section, start, x, path);
    return solid ? AsCore(*solid) : nullptr;
}

std::unique_ptr<AcDb3dSolid> SweepBand(int kind, const AcDbPolyline* section, const AcGePoint3d& start,
                                       const AcGeVector3d& intoBoard, const AcDbCurve& path) {
    if (!section || kind == kSealNone)
        return nullptr;
    auto band = sweepSection(*section, start, intoBoard, path);
    if (band && kind == kSealStrip)
        dress(*band, "封邊線條", 1);
    else if (band)
        dress(*band, "封邊木方", 0);
    return band;
}

std::unique_ptr<AcDb3dSolid> BandAlong(const AcDbCurve& path, int kind, const AcDbPolyline* section) {
    const Curve curve = path.curve();
    const AcGeVector3d way = curve.firstDeriv(curve.startParam());
    if (way.isZeroLength())
        return nullptr;
    return SweepBand(kind, section, curve.startPoint(), AcGeVector3d::kZAxis.crossProduct(way).normal(),
                     path);
}

void DressGlass(AcDbEntity& entity, const char* layer) { dress(entity, layer, kGlassMarkColour); }

bool CutOut(EntityList& board, const AcDb3dSolid& tool) {
    bool cut = false;
    for (const auto& entity : board) {
        if (AcDb3dSolid* solid = AsSolid(entity))
            cut |= solid->booleanOper(AcDb::kBoolSubtract, tool);
    }
    return cut;
}

void SettleCuts(EntityList& board) {
    std::erase_if(board, [](const auto& entity) { return AsSolid(entity) && AsSolid(entity)->isNull(); });
    if (std::ranges::none_of(board, IsCore))
        board.clear();
}

bool HasSoundSolids(const EntityList& board) {
    return std::ranges::all_of(
        board, [](const auto& entity) { return !AsSolid(entity) || isSound(*AsSolid(entity)); });
}

AcDb3dSolid* AsSolid(const std::unique_ptr<AcDbEntity>& entity) {
    const bool isSolid = entity->isKindOf(AcDb3dSolid::GetThisClass());
    return isSolid ? static_cast<AcDb3dSolid*>(entity.get()) : nullptr;
}
