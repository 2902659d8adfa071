#include "kivadd/model/board/caves/mill_caves.h"

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"
#include "platform/host/host.h"
#include "platform/solids/tight_sweeps.h"

#include <algorithm>

namespace {

const QString kMillData = "BOARD_MILLCAVE";
constexpr int kFinely = 20;        // parts of an arc where the path itself is followed
constexpr int kFormatMark = 10000; // lists of older releases begin with a smaller number

bool liesAcross(AcDbObjectId id, const AcGeVector3d& normal) {
    constexpr double kLevel = 0.01;
    AcDbObjectPointer<AcDbCurve> curve(id);
    if (!curve)
        return false;
    if (curve->isKindOf(AcDbLine::GetThisClass())) {
        const auto& line = static_cast<const AcDbLine&>(*curve);
        return std::abs((line.endPoint - line.startPoint).dotProduct(normal.normal())) < kLevel;
    }
    AcGePlane plane;
    return curve->isPlanar(&plane) && plane.normal.isParallelTo(normal);
}

// A sweep that closes has to mitre the corner where it begins, so it begins between two corners. A path that
// only comes back to its start closes too.
void startBetweenCorners(AcDbPolyline& path) {
    if (Curve curve = path.curve(); curve.isClosed()) {
        auto& outline = std::get<OutlineShape>(curve.shape);
        outline.closed = true;
        dropEmptySegments(outline);
        if (outline.vertices.size() > 2) // not only there and back
            path.setCurve(curve);
    }
    if (!path.closed || path.numVerts() < 2 || path.vertices[0].bulge != 0)
        return;
    const AcGePoint2d first = path.vertices[0].point, second = path.vertices[1].point;
    path.vertices.push_back({first});
    path.vertices[0].point = first + (second - first) / 2;
}

// Square to the face: the way from the curve's start onto it.
AcGeVector3d wayOnto(const AcGePlane& face, const AcDbCurve& curve) {
    AcGePoint3d start;
    return curve.getStartPoint(start) ? face.orthoProject(start) - start : AcGeVector3d{};
}

// The frame in which a section is swept. False, with an alert, when the section isn't closed.
bool sectionFrame(AcDbObjectId section, AcGePoint3d& base, bool leftRight, AcGePoint3d& origin,
                  AcGePoint3d& xPoint, AcGePoint3d& yPoint) {
    AcDbObjectPointer<AcDbCurve> line(section);
    AcDbExtents extents;
    if (!line || !line->getGeomExtents(extents))
        return false;
    if (!line->curve().isClosed()) {
        acedAlert("截面線不封閉!");
        return false;
    }
    base.z = extents.minPoint.z;
    origin = base;
    xPoint = base + AcGeVector3d::kXAxis * (leftRight ? 1 : -1);
    yPoint = base + AcGeVector3d::kYAxis;
    return true;
}

// The line to sweep along, in no drawing, with its start and a point in the direction in which it sets out. A
// closed one begins in the middle of an edge. Null when there is no way to go.
std::unique_ptr<AcDbCurve> millPath(const AcDbCurve& path, int arcDivisions, const AcGeMatrix3d& worldToFace,
                                    AcGePoint3d& start, AcGePoint3d& next) {
    std::vector<AcGePoint3d> points;
    std::unique_ptr<AcDbCurve> sweep(static_cast<AcDbCurve*>(path.copy().release()));
    if (arcDivisions > 0) {
        // A circle is divided from the X axis on; in the face's own system that turns with the board.
        sweep->transformBy(worldToFace);
        points = ZQ_getPlinePoints(*sweep, arcDivisions);
        auto line = std::make_unique<AcDbPolyline>();
        for (const AcGePoint3d& point : points)
            line->addVertex({point.x, point.y});
        startBetweenCorners(*line);
        line->transformBy(worldToFace.inverse());
        sweep = std::move(line);
    } else if (sweep->isKindOf(AcDbPolyline::GetThisClass())) {
        startBetweenCorners(static_cast<AcDbPolyline&>(*sweep));
    }
    points = ZQ_getPlinePoints(*sweep, kFinely);
    auto other = std::ranges::find_if(points, [&](const AcGePoint3d& p) { return !p.isEqualTo(points[0]); });
    if (other == points.end())
        return nullptr;
    start = points[0];
    // A round path sets out along its tangent.
    const Curve curve = sweep->curve();
    const AcGeVector3d tangent = curve.firstDeriv(curve.startParam());
    next = tangent.isZeroLength() ? *other : start + tangent.normal();
    return sweep;
}

// The section, carried to the start of the path and swept along it. Its base point runs on the path, its y
// axis points out of the board and its x axis to the right of the way.
std::unique_ptr<AcDb3dSolid> sweepAlong(const AcDbCurve& path, const AcGePoint3d& start,
                                        const AcGePoint3d& next, const AcGeVector3d& outwards,
                                        tagMillCaveData& cave) {
    AcGePoint3d origin, xPoint, yPoint;
    if (!sectionFrame(cave.sectionId, cave.sectionBase, cave.leftRight, origin, xPoint, yPoint))
        return nullptr;
    const AcGeVector3d x = xPoint - origin, y = yPoint - origin;
    const AcGeVector3d right = outwards.crossProduct(start - next).normal();
    AcGeMatrix3d place;
    place.setToAlignCoordSys(origin, x, y, x.crossProduct(y), {}, AcGeVector3d::kXAxis, AcGeVector3d::kZAxis,
                             -AcGeVector3d::kYAxis);
    AcDbObjectPointer<AcDbCurve> line(cave.sectionId);
    auto section = AcDbRegion::createFromCurves({line.get()});
    if (!section || !section->transformBy(place))
        return nullptr;

    const AcGeMatrix3d toWorld =
        AcGeMatrix3d().setCoordSystem(start, right, outwards.crossProduct(right), outwards);
    std::vector<AcGePoint2d> way;
    for (const AcGePoint3d& point : path.points(kFinely)) {
        const AcGePoint3d flat = toWorld.inverse() * point;
        way.push_back({flat.x, flat.y});
    }
    auto solid = std::make_unique<AcDb3dSolid>();
    if (SweepMeetsItself(*section, way)) {
        solid = SweepInPieces(*section, way);
        if (!solid || solid->isNull() || !solid->transformBy(toWorld))
            return nullptr;
    } else if (!section->transformBy(toWorld) || !solid->extrudeAlongPath(*section, path)) {
        return nullptr;
    }
    solid->setColorIndex(0);
    return solid;
}

} // namespace

bool IsCurveFlatInWorld(AcDbObjectId curve) { return liesAcross(curve, AcGeVector3d::kZAxis); }

bool IsCurveParallelToPlane(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b) {
    return liesAcross(curve, b - a);
}

std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave) {
    AcGePoint3d origin, xPoint, yPoint, outPoint, start, next;
    bool onEdge;
    AcDbObjectPointer<AcDbCurve> line(cave.pathId, AcDb::kForWrite);
    if (!line ||
        !board.GetCaveEdgeFaceCords(cave.facePoint, cave.dirPoint, origin, xPoint, yPoint, outPoint, onEdge))
        return nullptr;
    const AcGePlane face{origin, (outPoint - origin).normal()};
    if (onEdge) {
        cave.facePoint = origin;
        cave.dirPoint = origin + face.normal * 100;
    }
    const AcGeMatrix3d toFace = kiv_GetUcsMatrix(origin, xPoint, yPoint).inverse();
    auto path = millPath(*line, cave.arcDivisions, toFace, start, next);
    if (!path)
        return nullptr;
    path->transformBy(AcGeMatrix3d::translation(wayOnto(face, *path)));
    line->transformBy(AcGeMatrix3d::translation(wayOnto(face, *line)));
    return sweepAlong(*path, face.orthoProject(start), face.orthoProject(next), face.normal, cave);
}

void Board::MakeMillCave() {
    std::erase_if(millCaves, [this](tagMillCaveData& cave) {
        auto solid = SweepMillCave(*this, cave);
        if (solid && !cave.isGroove()) {
            entities.push_back(std::move(solid));
            return false;
        }
        if (solid && CutOut(entities, *solid))
            return false;
        kiv_DeleteObj(cave.pathId);
        kiv_DeleteObj(cave.sectionId);
        return true;
    });
}

ResbufList Board::MillCavePrepareXData() const {
    ResbufList list{{XCode::Application, kMillData}, {XCode::Short, kFormatMark}};
    for (const tagMillCaveData& cave : millCaves) {
        const ResbufList items{{XCode::Short, cave.kind},           {XCode::Short, cave.pathIndex},
                               {XCode::WorldPoint, cave.facePoint}, {XCode::WorldPoint, cave.dirPoint},
                               {XCode::Short, cave.leftRight},      {XCode::Point, cave.sectionBase},
                               {XCode::Short, cave.arcDivisions},   {XCode::Distance, cave.spare1},
                               {XCode::Distance, cave.spare2}};
        list.insert(list.end(), items.begin(), items.end());
    }
    return list;
}

// Circles and ellipses do, also as mirror images. On the mirror image of another line right and left have
// changed places.
static bool runsCounterClockwise(AcDbObjectId line) {
    AcDbObjectPointer<AcDbCurve> curve(line);
    return curve->isKindOf(AcDbCircle::GetThisClass()) || curve->isKindOf(AcDbEllipse::GetThisClass());
}

bool Board::MillCaveReadXData(const AcDbObject& entity) {
    millCaves.clear();
    XDataReader list(entity.xData(kMillData));
    if (!list.atEnd())
        list.skip();
    XDataReader first = list;
    const bool marked = !list.atEnd() && first.integer() >= kFormatMark;
    if (marked)
        list = first;
    while (list.ok() && !list.atEnd()) {
        tagMillCaveData& cave = millCaves.emplace_back();
        cave.kind = marked ? list.integer() : 0;
        cave.pathIndex = list.integer();
        cave.facePoint = list.point();
        cave.dirPoint = list.point();
        cave.leftRight = list.flag();
        cave.sectionBase = list.point(XCode::Point);
        cave.arcDivisions = list.integer();
        cave.spare1 = list.real(XCode::Distance);
        cave.spare2 = list.real(XCode::Distance);
        cave.onFront = (cave.dirPoint - cave.facePoint).isCodirectionalTo(p3 - p0);
    }
    if (!list.ok())
        millCaves.clear();
    return list.ok();
}

void Board::ExtractMillCaveData() {
    millCaves.clear();
    const AcDbObjectId keeper = millSourceId.isNull() ? id : millSourceId;
    const AcDbObjectPointer<AcDbBlockReference> source(keeper);
    if (!source || !MillCaveReadXData(*source))
        return;
    const bool mirrored = source->blockTransform().det() < 0;
    const int count = int(kiv_RetrieveBlock(keeper).size());
    std::erase_if(millCaves, [&](tagMillCaveData& cave) {
        if (cave.pathIndex > 0 && cave.pathIndex < count - 1) {
            // The section keeps the coordinates of its face.
            cave.pathId = kiv_ARX_ExtractEntity(keeper, count - cave.pathIndex, true);
            cave.sectionId = kiv_ARX_ExtractEntity(keeper, count - cave.pathIndex - 1, false);
        }
        if (IsCaveBaseLine(cave.pathId, false) && IsCaveBaseLine(cave.sectionId, false)) {
            if (mirrored && !runsCounterClockwise(cave.pathId))
                cave.leftRight = !cave.leftRight;
            return false;
        }
        kiv_DeleteObj(cave.pathId);
        kiv_DeleteObj(cave.sectionId);
        return true;
    });
}

void Board::GetMillCaveArray(std::vector<tagMillCaveData>& list) const { list = millCaves; }

void Board::AppendMillCaveArray(const std::vector<tagMillCaveData>& list) {
    millCaves.insert(millCaves.end(), list.begin(), list.end());
}

void Board::DeleteMillCaveLines() {
    for (tagMillCaveData& cave : millCaves) {
        kiv_DeleteObj(cave.pathId);
        kiv_DeleteObj(cave.sectionId);
    }
    millCaves.clear();
}

static bool hasMillCave(Board& board, bool groove) {
    board.ExtractMillCaveData();
    const bool found = std::ranges::any_of(
        board.millCaves, [&](const tagMillCaveData& cave) { return cave.isGroove() == groove; });
    board.DeleteMillCaveLines();
    return found;
}

bool Board::HaveMillCave() { return hasMillCave(*this, true); }
bool Board::HaveDecoLine() { return hasMillCave(*this, false); }
