#include "kivedit/tools/reshape/board_pieces.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivedit/tools/reshape/board_span.h"
#include "kivedit/tools/reshape/outline_cut.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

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
    AcDbObjectId line;
    board.GetStyleLineId(line);
    const bool stretched = board.IsStretchedOutline();
    double length, width;
    const auto outline =
        kiv_ScaleCurve(line, !stretched, board.L, board.W,
                       stretched ? board.styleData.random.ArcNum : kCurveSteps, length, width);
    kiv_DeleteObj(line);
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
    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(board.p0, board.p1, board.p2);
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
    AcGePoint3d origin, xPoint, yPoint, outPoint;
    bool onEdge = false;
    if (!piece.GetCaveEdgeFaceCords(cave.facePoint, cave.dirPoint, origin, xPoint, yPoint, outPoint, onEdge))
        return false;
    std::vector<AcGePoint3d> points = kiv_GetPlinePoints(cave.lineId, kCurveSteps);
    if (onEdge && !points.empty()) {
        const AcGeVector3d inwards = (origin - outPoint).normal(), deep = inwards * cave.depth;
        const auto [first, last] = std::ranges::minmax(points, {}, [&](const AcGePoint3d& point) {
            return (point - origin).dotProduct(xPoint - origin);
        });
        points = {first, last, last + deep, first + deep};
        cave.depth -= inwards.dotProduct(origin - cave.facePoint);
    }
    return cave.depth > 0 && area.isReachedBy(points, 0);
}

bool millsInto(const PieceArea& area, const tagMillCaveData& cave) {
    double toolWidth = 0, height, depth;
    AcGePoint3d lowest, highest;
    kiv_GetObjectExtentDim(cave.sectionId, toolWidth, height, depth, lowest, highest);
    // There and back, since nothing closes an open path.
    std::vector<AcGePoint3d> points = kiv_GetPlinePoints(cave.pathId, kCurveSteps);
    std::ranges::reverse_copy(std::vector(points), std::back_inserter(points));
    return area.isReachedBy(points, toolWidth);
}

// Else the holes of the other piece would appear in the drawings of this one, or be drilled into the cut.
void keepOwnCaves(Board& piece, const PieceArea& area) {
    piece.ExtractCaveLineData();
    for (tagBDCaveData& cave : piece.caves) {
        if (!fitCave(piece, area, cave))
            kiv_DeleteObj(cave.lineId);
    }
    std::erase_if(piece.caves, [](const tagBDCaveData& cave) { return cave.lineId.isNull(); });
    piece.ExtractMillCaveData();
    for (tagMillCaveData& cave : piece.millCaves) {
        if (!millsInto(area, cave)) {
            kiv_DeleteObj(cave.pathId);
            kiv_DeleteObj(cave.sectionId);
        }
    }
    std::erase_if(piece.millCaves, [](const tagMillCaveData& cave) { return cave.pathId.isNull(); });
    piece.cavesEdited = piece.millCavesEdited = true;
}

// The grain mark stays where it is; a piece that hasn't got it shows it in its middle.
void placeGrainMark(tagTextureMark& mark, const Loop& loop, const AcDbExtents& box) {
    AcGePoint3d at{mark.x, mark.y};
    if (!encloses(loop, {mark.x, mark.y}))
        at = kiv_MidPoint(box.minPoint, box.maxPoint);
    mark.x = at.x - box.minPoint.x;
    mark.y = at.y - box.minPoint.y;
}

bool rebuildAsPiece(AcDbObjectId entity, const MappedOutline& piece) {
    constexpr double kAxis = 100;
    const auto board = openAs<Board>(entity);
    auto outline = AcDbCurve::create({outlineOf(piece.segments, true, {})});
    AcDbExtents box;
    if (!board || !outline || !outline->getGeomExtents(box))
        return false;
    AcDbObjectId line = AcDbDatabase::working().append(std::move(outline));
    tagBoardStyleData styles = board->styleData;
    styles.random.SetValue(line, false);
    styles.random.SameSize = true;
    board->SetBdStyle(Kiv::Board_Style::Random, styles);

    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(board->p0, board->p1, board->p2);
    const AcGePoint3d corner = toWorld * box.minPoint;
    board->SetFourPoints(corner, corner + toWorld.axis(0) * kAxis, corner + toWorld.axis(1) * kAxis,
                         corner + toWorld.axis(2) * kAxis);
    board->SetDimension(box.maxPoint.x - box.minPoint.x, box.maxPoint.y - box.minPoint.y, board->H);
    board->SetSealEdgeInfo(MapEdgeSealing(board->sealEdge, piece.edgeMap), false);
    board->edgeMats = mapEdgeMaterials(board->edgeMats, piece.edgeMap);
    placeGrainMark(board->tmark, piece.segments, box);
    keepOwnCaves(*board, {piece.segments, toWorld.inverse()});
    const bool done = board->Rebuild();
    kiv_DeleteObj(line);
    return done;
}

} // namespace

bool BreakBoardByLine(AcDbObjectId entity, const AcDbPolyline& line, double width) {
    const auto board = openAs<Board>(entity);
    if (!board)
        return false;
    const auto flat = FlattenPolylineToXY(line, kiv_GetUcsMatrix(board->p0, board->p1, board->p2).inverse());
    if (!flat)
        return false;
    DrawingAttempt attempt;
    const auto pieces = CutOutlineByStrip(outlineWithEdges(*board), *flat, width);
    if (!pieces)
        return false;
    // The second piece begins as a copy, and so has all that the board has: class, layer, colour, lines.
    const AcDbObjectId copy = AcDbDatabase::working().cloneWithMatrix(entity, {});
    if (!rebuildAsPiece(entity, (*pieces)[0]) || !rebuildAsPiece(copy, (*pieces)[1]))
        return false;
    attempt.keep();
    return true;
}
