/*
 * Works out where a library drawing is to stand, from an edge that the user picks or from a
 * section already in the drawing. PickEdgePoint() finds the edge, its block and the floor level,
 * and GetOutwardAngle() turns these into a direction away from the block. GetNextSofaPosition()
 * reads a placed reference back and adds the steps of its model. Models are told apart by the name
 * lists in "LibraryModels.ini", not by their geometry.
 */
#include "kivoffice/placing/placement.h"

#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "platform/drawing/database.h"
#include "platform/editor/paths.h"

#include <QSettings>

namespace {

constexpr double kDegree = fullTurn / 360;

// The way through a sofa section, from the middle of one end to that of the other. Directions count in
// degrees from the one in which the row arrives.
struct SofaStep {
    const char* setting;
    struct {
        double length, direction;
    } moves[2];
    double turn;
};
// A corner section at (0, 0) with angle 0 leads 315 ahead to (315, 0), then 315 at -90 degrees to
// (315, -315), where the next one stands turned by -90.
constexpr SofaStep kSofaSteps[] = {{"StraightSofa", {{560, 0}, {0, 0}}, 0},
                                   {"CornerSofa", {{315, 0}, {315, -90}}, -90},
                                   {"LeftCurveSofa", {{912, 90}, {912, -45}}, 45},
                                   {"RightCurveSofa", {{751, -90}, {751, 45}}, -45}};

// False also when the entity has no library name, the file isn't found or the setting is absent,
// which reads as an empty list.
bool isModelOf(const char* setting, AcDbObjectId entity) {
    QString model, file;
    return kiv_GetLibDwgBlockName(entity, model) && findInstalledFile("LibraryModels.ini", file) &&
           QSettings(file, QSettings::IniFormat)
               .value(setting)
               .toStringList()
               .contains(model, Qt::CaseInsensitive);
}

bool getLibraryPlacement(AcDbObjectId entity, Placement& place) {
    AcGeScale3d scale;
    if (!kiv_IsLibDwg(entity) || !kiv_GetBlkRefInsPtAndRotAng(entity, place.point, place.angle, scale))
        return false;
    place.isMirrored = scale.sx < 0;
    return true;
}

// The edge that one sees is that of a desk's top, but what comes beside it stands on the same floor. Where
// boards make the desk, that is where the sides or screens end that carry the top.
double floorUnder(AcDbObjectId furniture) {
    // A library drawing stands on the level of its insertion point, so its geometry needn't be
    // measured.
    if (Placement place; getLibraryPlacement(furniture, place))
        return place.point.z;
    AcDbExtents box, carrier;
    if (!AcDbObjectPointer<AcDbEntity>(furniture)->getGeomExtents(box))
        return 0;
    double floor = box.minPoint.z;
    // Widens the box on all sides so that parts which merely touch it are found. A top from 715 to
    // 740 on sides from 0 to 715 gives floor 0.
    const AcGeVector3d gap{kContactGap, kContactGap, kContactGap};
    for (AcDbObjectId id :
         AcDbDatabase::working().entitiesNear({box.minPoint - gap, box.maxPoint + gap, false})) {
        if (AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(carrier))
            floor = std::min(floor, carrier.minPoint.z);
    }
    return floor;
}

bool askPointWithMiddleSnap(const Preview& furniture, AcGePoint3d& point) {
    constexpr short kMiddlesOnly = 2;
    const SnapOff usersSnap;
    kiv_SetOsMode(kMiddlesOnly);
    return furniture.askPoint("\n在定位邊上任選一點:", point) == RTNORM;
}

} // namespace

std::optional<LocatingEdge> PickEdgePoint(const Preview& furniture) {
    AcGePoint3d picked, end;
    if (!askPointWithMiddleSnap(furniture, picked))
        return {};
    // If the snaps below find nothing, this remains: the picked point, angle 0 and no block.
    LocatingEdge edge{{picked}};
    // The angle leads from the middle to the end found from the pick, so it may run either way
    // along the edge. GetOutwardAngle() copes with both.
    if (acedOsnap(picked, "mid", edge.middle.point) && acedOsnap(picked, "end", end))
        edge.middle.angle = acutAngle(edge.middle.point, end);
    AcDbObjectId entity;
    AcDbObjectIdArray references;
    // The references are listed from the innermost outwards, so the last one is the whole piece of
    // furniture. A plain entity has none and counts as open floor.
    if (acedNEntSelP({}, entity, references, &picked) == RTNORM && !references.empty())
        edge.block = references.back();
    if (!edge.block.isNull())
        edge.middle.point.z = floorUnder(edge.block);
    return edge;
}

std::optional<double> GetOutwardAngle(const LocatingEdge& edge) {
    const AcDbObjectPointer<AcDbEntity> block(edge.block);
    AcDbExtents box;
    if (!block || !block->getGeomExtents(box))
        return {};
    const double fromCentre = acutAngle(box.minPoint + (box.maxPoint - box.minPoint) / 2, edge.middle.point);
    const double toTheLeft = edge.middle.angle + 90 * kDegree;
    // The cosine is negative when the left side points back to the centre. For an edge at 0
    // degrees below the centre, left is 90 and away is 270: cos(-180) = -1, so -90 is taken.
    return std::cos(toTheLeft - fromCentre) < 0 ? edge.middle.angle - 90 * kDegree : toTheLeft;
}

bool GetNextSofaPosition(AcDbObjectId section, Placement& next) {
    if (!getLibraryPlacement(section, next))
        return false;
    for (const SofaStep& step : kSofaSteps) {
        if (!isModelOf(step.setting, section))
            continue;
        // A mirrored section runs against its angle, and its turns change sides. The corner
        // section at angle 0 then leads to (-315, 0) and (-315, -315), and the next angle is 90.
        const double ahead = next.angle + (next.isMirrored ? 180 * kDegree : 0);
        const double toTheLeft = next.isMirrored ? -kDegree : kDegree;
        for (const auto& move : step.moves)
            next.point = acutPolar(next.point, ahead + move.direction * toTheLeft, move.length);
        next.angle += step.turn * toTheLeft;
        return true;
    }
    return false;
}

bool isMirrorableTable(AcDbObjectId table) { return isModelOf("MirrorableTables", table); }
