#include "kivadd/model/board/caves/mill_caves.h"

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/part_log.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/host/host.h"
#include "platform/solids/tight_sweeps.h"

#include <algorithm>

namespace {

const QString kMillData = "BOARD_MILLCAVE";
constexpr int kFinely = 20;        // parts of an arc where the path itself is followed
constexpr int kFormatMark = 10000; // lists of older releases begin with a smaller number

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

// Square to the face: the way from a point onto it.
AcGeVector3d wayOnto(const AcGePlane& face, const AcGePoint3d& point) {
    return face.orthoProject(point) - point;
}

std::unique_ptr<AcDb3dSolid> refused(const Board& board, const char* why) {
    qCDebug(partLog) << board << "has a groove or moulding that can't be made:" << why;
    return nullptr;
}

// The line to sweep along, in no drawing, with its start and a point in the direction in which it sets out. A
// closed one begins in the middle of an edge. Null when there is no way to go.
std::unique_ptr<AcDbCurve> millPath(const Curve& path, int arcDivisions, const AcGeMatrix3d& worldToFace,
                                    AcGePoint3d& start, AcGePoint3d& next) {
    std::vector<AcGePoint3d> points;
    std::unique_ptr<AcDbCurve> sweep = AcDbCurve::create(path);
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
std::unique_ptr<AcDb3dSolid> sweepAlong(const Board& board, const AcDbCurve& path, const AcGePoint3d& start,
                                        const AcGePoint3d& next, const AcGeVector3d& outwards,
                                        tagMillCaveData& cave) {
    AcGePoint3d lowest, highest;
    if (!cave.section.extents(lowest, highest))
        return refused(board, "its section is empty");
    if (!cave.section.isClosed()) {
        acedAlert("截面線不封閉!");
        return refused(board, "its section is open");
    }
    cave.sectionBase.z = lowest.z;
    const AcGeVector3d x = AcGeVector3d::kXAxis * (cave.leftRight ? 1 : -1), y = AcGeVector3d::kYAxis;
    const AcGeVector3d right = outwards.crossProduct(start - next).normal();
    AcGeMatrix3d place;
    place.setToAlignCoordSys(cave.sectionBase, x, y, x.crossProduct(y), {}, AcGeVector3d::kXAxis,
                             AcGeVector3d::kZAxis, -AcGeVector3d::kYAxis);
    auto section = AcDbRegion::createFromCurves({AcDbCurve::create(cave.section).get()});
    if (!section || !section->transformBy(place))
        return refused(board, "its section encloses no area");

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
            return refused(board, "the sweep meets itself");
    } else if (!section->transformBy(toWorld) || !solid->extrudeAlongPath(*section, path)) {
        return refused(board, "its section can't be swept along the path");
    }
    solid->setColorIndex(0);
    return solid;
}

} // namespace

bool liesAcross(const Curve& curve, const AcGeVector3d& axis) {
    constexpr double kLevel = 0.01;
    if (const auto* line = std::get_if<LineShape>(&curve.shape))
        return std::abs((line->endPoint - line->startPoint).dotProduct(axis.normal())) < kLevel;
    AcGePlane plane;
    return curve.isPlanar(&plane) && plane.normal.isParallelTo(axis, kAligned);
}

std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave) {
    const auto frame = board.caveFace(cave.facePoint, cave.dirPoint);
    if (!frame)
        return refused(board, "its face is gone");
    const AcGePlane face = frame->plane();
    if (frame->onEdge) {
        cave.facePoint = face.point;
        cave.dirPoint = face.point + face.normal * 100;
    }
    AcGePoint3d start, next;
    auto path = millPath(cave.path, cave.arcDivisions, frame->toWorld().inverse(), start, next);
    if (!path)
        return refused(board, "its path has no length");
    path->transformBy(AcGeMatrix3d::translation(wayOnto(face, start)));
    cave.path.transformBy(AcGeMatrix3d::translation(wayOnto(face, cave.path.startPoint())));
    return sweepAlong(board, *path, face.orthoProject(start), face.orthoProject(next), face.normal, cave);
}

// Whether a moulding touches the box of its board. One that hangs over an edge does.
static bool touches(const Board& board, AcDb3dSolid& moulding) {
    constexpr double kGap = 0.01;
    AcDbExtents box;
    if (!moulding.transformBy(board.toWorld().inverse()) || !moulding.getGeomExtents(box))
        return false;
    const AcGePoint3d &low = box.minPoint, &high = box.maxPoint;
    return low.x < board.L + kGap && low.y < board.W + kGap && low.z < board.H + kGap && high.x > -kGap &&
           high.y > -kGap && high.z > -kGap;
}

bool canBeMilled(Board& board, tagMillCaveData& cave) {
    const auto solid = SweepMillCave(board, cave);
    return solid && (cave.isGroove() ? PlainBoard(board).isCutBy(*solid) : touches(board, *solid));
}

void Board::MakeMillCave() {
    std::erase_if(*millCaves, [this](tagMillCaveData& cave) {
        auto solid = SweepMillCave(*this, cave);
        if (solid && !cave.isGroove()) {
            entities.push_back(std::move(solid));
            return false;
        }
        return !solid || !CutOut(entities, *solid);
    });
}

static void exchange(ItemExchange& items, tagMillCaveData& cave) {
    items(cave.pathIndex, cave.facePoint, cave.dirPoint, cave.leftRight);
    items.as(XCode::Point, cave.sectionBase);
    items(cave.arcDivisions, cave.spare1, cave.spare2);
}

ResbufList Board::MillCavePrepareXData() const {
    ResbufList list{{XCode::Application, kMillData}, {XCode::Short, kFormatMark}};
    ItemExchange items(list);
    for (tagMillCaveData& cave : millCaves.value_or(std::vector<tagMillCaveData>())) {
        items(cave.kind);
        ::exchange(items, cave);
    }
    return list;
}

std::optional<std::vector<tagMillCaveData>> Board::MillCaveReadXData(const AcDbObject& entity) const {
    std::vector<tagMillCaveData> read;
    XDataReader list(entity.xData(kMillData));
    if (!list.atEnd())
        list.skip();
    XDataReader first = list;
    const bool marked = !list.atEnd() && first.integer() >= kFormatMark;
    if (marked)
        list = first;
    while (list.ok() && !list.atEnd()) {
        tagMillCaveData& cave = read.emplace_back();
        cave.kind = marked ? list.integer() : 0;
        ItemExchange items(list);
        ::exchange(items, cave);
        cave.onFront = (cave.dirPoint - cave.facePoint).isCodirectionalTo(p3 - p0, kAligned);
    }
    return list.ok() ? std::optional(std::move(read)) : std::nullopt;
}

// Circles and ellipses do, also as mirror images. On the mirror image of another line right and left have
// changed places.
static bool runsCounterClockwise(const Curve& line) {
    return std::holds_alternative<ArcShape>(line.shape) || std::holds_alternative<EllipseShape>(line.shape);
}

std::vector<tagMillCaveData> Board::storedMillCaves() const {
    const AcDbObjectPointer<AcDbBlockReference> holder(caveHolder());
    auto stored = holder ? MillCaveReadXData(*holder) : std::nullopt;
    if (!stored || stored->empty())
        return {};
    const AcGeMatrix3d toWorld = holder->blockTransform();
    std::erase_if(*stored, [&](tagMillCaveData& cave) {
        auto path = storedBaseLine(caveHolder(), cave.pathIndex);
        const auto section = storedBaseLine(caveHolder(), cave.pathIndex + 1); // in the face's coordinates
        if (!path || !section || !path->transformBy(toWorld)) {
            qCDebug(partLog) << *this << "has no lines for a groove or moulding at place" << cave.pathIndex;
            return true;
        }
        cave.path = *path;
        cave.section = *section;
        if (toWorld.det() < 0 && !runsCounterClockwise(*path))
            cave.leftRight = !cave.leftRight;
        return false;
    });
    return *stored;
}

std::vector<tagMillCaveData>& Board::editMillCaves() {
    return millCaves ? *millCaves : millCaves.emplace(storedMillCaves());
}

static bool hasMillCave(const Board& board, bool groove) {
    return std::ranges::any_of(board.storedMillCaves(),
                               [&](const tagMillCaveData& cave) { return cave.isGroove() == groove; });
}

bool Board::HaveMillCave() const { return hasMillCave(*this, true); }
bool Board::HaveDecoLine() const { return hasMillCave(*this, false); }
