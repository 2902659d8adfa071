#include "kivedit/tools/reshape/board_pieces.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivedit/shell/normal_interference.h"
#include "kivedit/tools/reshape/board_span.h"
#include "kivedit/tools/reshape/outline_cut.h"
#include "kivhardware/model/hardware.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

namespace {

using Loop = std::vector<PlaneSegment>;

constexpr int kCurveSteps = 72; // of an outline that is neither straight nor round

OutlineShape shapeOf(const AcDbPolyline& line) { return std::get<OutlineShape>(line.curve().shape); }

// The line in the plane of the board; nothing when it doesn't lie parallel to it.
std::optional<OutlineShape> FlattenPolylineToXY(AcDbPolyline line, const AcGeMatrix3d& toBoard) {
    if (!line.transformBy(toBoard) || !line.normal.isParallelTo(AcGeVector3d::kZAxis, kAligned))
        return {};
    return shapeOf(*seenFromAbove(line));
}

// In board coordinates, counter-clockwise from the corner at which edge bands begin to count.
Loop loopOf(Board& board) {
    const std::optional<Curve> line = board.outline();
    const bool stretched = board.IsStretchedOutline();
    double length = board.L, width = board.W;
    const auto outline = line ? fittedOutline(*line, !stretched, length, width,
                                              stretched ? board.styleData.random.ArcNum : kCurveSteps)
                              : nullptr;
    if (!outline)
        return {};
    Loop loop = segmentsOf(shapeOf(*outline));
    if (signedArea(loop) < 0) {
        std::ranges::reverse(loop);
        for (PlaneSegment& segment : loop)
            segment = segment.part(1, 0);
    }
    return loop;
}

// An edge runs from one true corner to the next; a stretched arc is one edge of many segments.
MappedOutline outlineWithEdges(Board& board) {
    MappedOutline outline{loopOf(board)};
    std::vector<AcGePoint3d> corners;
    board.GetRealRandomContourVertex(corners);
    const AcGeMatrix3d toWorld = board.toWorld();
    size_t edge = 0;
    for (const PlaneSegment& segment : outline.segments) {
        outline.edgeMap.push_back(int(edge));
        if (edge + 1 < corners.size() &&
            corners[edge + 1].isEqualTo(toWorld * kiv_Point2dTo3d(segment.end), kAligned))
            ++edge;
    }
    return outline;
}

// A piece as the holes and grooves of the whole board meet it.
struct PieceArea {
    const Loop& loop;
    AcGeMatrix3d toLoop;

    double distanceTo(const AcGePoint3d& inWorld) const {
        const AcGePoint2d point = kiv_Point3dTo2d(toLoop * inWorld);
        double least = std::numeric_limits<double>::max();
        for (const PlaneSegment& segment : loop)
            least = std::min(least, segment.distanceTo(point));
        return encloses(loop, point) ? 0 : least;
    }

    // Whether the loop through these points of the world, seen from above the board, comes so near.
    bool isReachedBy(const std::vector<AcGePoint3d>& points, double reach) const {
        OutlineShape shadow{.closed = true};
        for (const AcGePoint3d& point : points)
            shadow.vertices.push_back({kiv_Point3dTo2d(toLoop * point)});
        const Loop other = segmentsOf(shadow);
        const auto comesNear = [&](const PlaneSegment& a) {
            return std::ranges::any_of(loop, [&](const auto& b) { return distanceBetween(a, b) <= reach; });
        };
        return !other.empty() && (std::ranges::any_of(other, comesNear) || encloses(loop, other[0].start));
    }
};

// A hole from an edge that went to the other piece goes on from the cut, if it is deep enough. `piece` has
// its new outline already.
bool fitCave(Board& piece, const PieceArea& area, tagBDCaveData& cave) {
    const auto face = piece.caveFace(cave.facePoint, cave.dirPoint);
    if (!face)
        return false;
    std::vector<AcGePoint3d> points = cave.line.points(kCurveSteps);
    if (face->onEdge && !points.empty()) {
        const AcGeVector3d inwards = -face->out.normal(), deep = inwards * cave.depth;
        const auto [first, last] = std::ranges::minmax(
            points, {}, [&](const AcGePoint3d& point) { return (point - face->origin).dotProduct(face->x); });
        points = {first, last, last + deep, first + deep};
        cave.depth -= inwards.dotProduct(face->origin - cave.facePoint);
    }
    return cave.depth > 0 && area.isReachedBy(points, 0);
}

bool millsInto(const PieceArea& area, const tagMillCaveData& cave) {
    AcGePoint3d lowest, highest;
    cave.section.extents(lowest, highest);
    // There and back, since nothing closes an open path.
    std::vector<AcGePoint3d> points = cave.path.points(kCurveSteps);
    std::ranges::reverse_copy(std::vector(points), std::back_inserter(points));
    return area.isReachedBy(points, highest.x - lowest.x);
}

// Else the holes of the other piece would appear in the drawings of this one, or be drilled into the cut.
void keepOwnCaves(Board& piece, const PieceArea& area) {
    std::erase_if(piece.editCaves(), [&](tagBDCaveData& cave) { return !fitCave(piece, area, cave); });
    std::erase_if(piece.editMillCaves(), [&](const tagMillCaveData& cave) { return !millsInto(area, cave); });
}

// The grain mark stays where it is; a piece that hasn't got it shows it in its middle.
void placeGrainMark(tagTextureMark& mark, const Loop& loop, const AcDbExtents& box) {
    AcGePoint3d at{mark.x, mark.y};
    if (!encloses(loop, {mark.x, mark.y}))
        at = kiv_MidPoint(box.minPoint, box.maxPoint);
    mark.x = at.x - box.minPoint.x;
    mark.y = at.y - box.minPoint.y;
}

// Tells of a point of the world whether it is nearer to the second piece.
using InSecond = std::function<bool(const AcGePoint3d&)>;

// What was united with the board goes to one piece; what was cut out of it does no harm to the other.
void sharePrimitives(Board& first, Board& second, const InSecond& inSecond) {
    second.ClearPrimitive();
    for (KivPrimitive& primitive : std::exchange(first.primitives, {})) {
        const auto solid = primitive.operation == KivPrimitive::Unite ? primitive.MakePrimitive() : nullptr;
        if (AcDbExtents box; solid && solid->getGeomExtents(box)) {
            (inSecond(kiv_MidPoint(box.minPoint, box.maxPoint)) ? second : first).AppendPrimitive(primitive);
        } else {
            first.AppendPrimitive(primitive);
            second.AppendPrimitive(primitive);
        }
    }
}

// In the entity's list of this name, the second piece takes the place of the first.
void renameBoard(AcDbObjectId entity, const QString& application, short code, const Board& first,
                 const Board& second) {
    const AcDbObjectPointer<AcDbEntity> object(entity, AcDb::kForWrite);
    ResbufList list = object->xData(application);
    std::ranges::replace(list, resbuf(code, first.id.handle()), resbuf(code, second.id.handle()));
    object->setXData(list);
}

// A fitting whose holes are in the second piece names that one from now on, and travels with it if it did so
// with the board.
void handOverFittings(Board& first, const Board& second, const InSecond& inSecond) {
    const AcDbObjectPointer<AcDbGroup> group(ownGroup(first.id), AcDb::kForWrite);
    for (AcDbObjectId fitting : first.GetHardWare()) {
        std::vector<tagHole> holes;
        kiv_GetHardWareHolePoints(fitting, first.id, holes);
        if (holes.empty() || !inSecond(holes.front().centre))
            continue;
        renameBoard(fitting, "KIV_FURPART", XCode::Handle, first, second);
        if (group->has(fitting)) {
            group->remove(fitting);
            kiv_AddToObjectGroup(fitting, second.id, true);
        }
    }
}

bool rebuildAsPiece(Board& board, const MappedOutline& piece) {
    constexpr double kAxis = 100;
    const Curve outline{outlineOf(piece.segments, true, {})};
    AcDbExtents box;
    if (!outline.extents(box.minPoint, box.maxPoint))
        return false;
    board.takeOutline(outline);
    board.styleData.random.isPiece = true;
    // With four straight edges it takes another size like a plain board.
    board.styleData.random.SameSize =
        piece.segments.size() != 4 || std::ranges::any_of(piece.segments, &PlaneSegment::round);

    const AcGeMatrix3d toWorld = board.toWorld();
    const AcGePoint3d corner = toWorld * box.minPoint;
    board.SetFourPoints(corner, corner + toWorld.axis(0) * kAxis, corner + toWorld.axis(1) * kAxis,
                        corner + toWorld.axis(2) * kAxis);
    board.SetDimension(box.maxPoint.x - box.minPoint.x, box.maxPoint.y - box.minPoint.y, board.H);
    board.SetSealEdgeInfo(MapEdgeSealing(board.sealEdge, piece.edgeMap), false);
    board.edgeMats = mapEdgeMaterials(board.edgeMats, piece.edgeMap);
    placeGrainMark(board.tmark, piece.segments, box);
    keepOwnCaves(board, {piece.segments, toWorld.inverse()});
    board.leaveOpenAxis();
    return board.Rebuild();
}

} // namespace

bool BreakBoardByLine(AcDbObjectId entity, const AcDbPolyline& line, double width) {
    DrawingAttempt attempt;
    const auto board = openAs<Board>(entity);
    if (!board)
        return false;
    const AcGeMatrix3d toBoard = board->toWorld().inverse();
    const auto flat = FlattenPolylineToXY(line, toBoard);
    if (!flat)
        return false;
    const auto pieces = CutOutlineByStrip(outlineWithEdges(*board), *flat, width);
    if (!pieces)
        return false;
    // The second piece begins as a copy, and so has all that the board has: class, layer, colour, lines.
    const auto copy = openAs<Board>(cloneBoard(entity));
    const MappedOutline &first = pieces->front(), &second = pieces->back();
    // What lies in the middle of the cut stays with the first, however the board is turned.
    const auto inSecond = [&](const AcGePoint3d& point) {
        return PieceArea{second.segments, toBoard}.distanceTo(point) <
               PieceArea{first.segments, toBoard}.distanceTo(point) - kContact.equalPoint;
    };
    sharePrimitives(*board, *copy, inSecond);
    if (!rebuildAsPiece(*board, first) || !rebuildAsPiece(*copy, second))
        return false;
    renameBoard(copy->id, "ASSEMBLE", XCode::Text, *board, *copy); // it goes back with the first piece
    handOverFittings(*board, *copy, inSecond);
    for (Board* piece : {board.get(), copy.get()}) {
        for (HardWare& fitting : opened<HardWare>(piece->fittingsItCarries()))
            fitting.StayOnPiece();
    }
    for (HardWare& foot : opened<HardWare>(AcDbDatabase::working().entitiesNaming(entity))) {
        if (foot.Carried() == entity)
            foot.StayOnPiece();
    }
    kiv_AddToObjectGroup(copy->id, entity, false);
    SetNormalInterfere(copy->id, board->normalInterfereBds);
    attempt.keep();
    return true;
}
