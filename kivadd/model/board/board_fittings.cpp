/*
 * Finds the fittings that name a board, keeps the drill holes that really lie in it, and takes
 * edge tape off ends that are glued to another board. GetHardWare filters the entities that name
 * the board by their own lists, and GetHoles turns those fittings into the shared list holes after
 * liesIn has tested them. Drawing the holes and listing those in the large faces both go through
 * RereadHardWare first, so they work on a fresh list. Tape removal works apart from that: it
 * builds the board's straight end faces and compares them with those of neighbours, of what stands
 * near, and of boards joined by a fitting.
 */
#include "kivadd/boardshape/board_solids.h"
#include "kivadd/material/vertex_ranges.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/drilled_board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/hooks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/plane_segments.h"

#include <algorithm>
#include <map>
#include <numbers>

namespace {

// None for what is no fitting. Other parts name boards too: those of their unit, or those that they may
// touch.
AcDbObjectIdArray boardsJoinedBy(AcDbObjectId fitting) {
    const AcDbObjectPointer<AcDbEntity> entity(fitting);
    if (!entity)
        return {};
    constexpr int kPartItems = 6;
    XDataReader list(entity->xData("KIV_FURPART"));
    // The items are read strictly in order, so the skip must come before the kind is compared, and
    // the specification must be passed before the count.
    list.skip(kPartItems);
    if (list.text() != "HardWare")
        return {};
    list.skip(); // the specification
    // The count stands ahead of the handles and sizes the array. Their order is kept, because
    // callers take the first board as the one that owns the fitting.
    AcDbObjectIdArray boards(list.count());
    for (AcDbObjectId& board : boards)
        board = fitting.database()->objectByHandle(list.text(XCode::Handle));
    // A list that breaks off early gives no boards at all, not the part that could be read.
    return list.ok() ? boards : AcDbObjectIdArray();
}

constexpr double kBeside = 20; // a drill may start so far beside a board that isn't flat
constexpr double kSkin = 0.5;  // what of a misfit nobody notices

// Measures the point from p0 along the three axes of the board. With L = 600 it may lie between
// -20 and 620 along the length, the limits themselves excluded.
bool isAtBoard(const FurnitureBoard& board, const AcGePoint3d& point) {
    const AcGeVector3d at = point - board.p0;
    const auto within = [&](const AcGeVector3d& axis, double size) {
        return at.dotProduct(axis) > -kBeside && at.dotProduct(axis) < size + kBeside;
    };
    return within(board.length(), board.L) && within(board.width(), board.W) &&
           within(board.thickness(), board.H);
}

// How far a mitred end has fallen back at this height above face 6.
double fallsBack(const FurnitureBoard& board, int edge, double height) {
    // Edges are numbered from 1 here and from 0 in sealEdge. A negative index means that no
    // segment belongs to this edge, so it has no slant.
    const int index = board.sealEdge.GetIndexInEdgeArray(edge - 1);
    if (index < 0)
        return 0;
    const tagOneSegEdgeData& band = board.sealEdge.segments[index];
    const SealStyle5& slant = band.styles.style5;
    // Profile() is compared by address: the values of style5 count only while it is the profile in
    // use. An angle of zero would also make the tangent below zero.
    if (band.Profile() != &slant || slant.Ang <= 0)
        return 0;
    // With H = 18 and Ang = 45 the end falls back by 0 at height 0 and by 18 at height 18. With
    // direction set it is the other way round.
    return (slant.direction ? board.H - height : height) / std::tan(slant.Ang * std::numbers::pi / 180);
}

struct EndFace {
    int from, to; // corners of the outline
    bool isSlanted;
    BoardFrame face; // without thickness, which looks outwards
};

// Looks at the kind of the segments alone, which spares building the end faces where no mitre is
// possible.
bool hasSlantedEnd(const Board& board) {
    return std::ranges::count(board.sealEdge.segments, int(kSealTriangle), &tagOneSegEdgeData::kind) > 0;
}

// Gives the straight edges of the outline as flat faces in world coordinates. Pieces of arcs are
// left out, but they don't disturb the numbering of the edges.
std::vector<EndFace> endFaces(Board& board) {
    std::vector<EndFace> ends;
    const BoardOutline outline = board.bandedOutline();
    const AcGeMatrix3d toWorld = board.toWorld();
    int edge = -1;
    for (size_t i = 0; i + 1 < outline.points.size(); ++i) {
        // Counts up by one at a corner and by nothing at a point within an arc. It has to happen
        // before the continue, or edges behind an arc would get the wrong number.
        edge += outline.isVertex[i];
        if (!outline.isVertex[i] || !outline.isVertex[i + 1])
            continue;
        const double below = fallsBack(board, edge + 1, 0), above = fallsBack(board, edge + 1, board.H);
        const AcGePoint2d start = outline.points[i], end = outline.points[i + 1];
        const AcGeVector2d way = (end - start).normal();
        const auto at = [&](const AcGePoint2d& point, double back, double height) {
            // Turns the direction of the edge a quarter to the left and goes that way by the
            // fallback. For an edge along (1, 0) this is +y, while along x up points to -y, so the
            // face looks away from the side it falls back to.
            return toWorld * AcGePoint3d{point.x - way.y * back, point.y + way.x * back, height};
        };
        const AcGePoint3d corner = at(start, below, 0);
        // The upward side leans with the mitre. If the end falls back by 0 below and 18 above on
        // an 18 thick board, it is (0, 18, 18) for an edge along x, and the face is about 25.5
        // wide instead of 18.
        const AcGeVector3d along = at(end, below, 0) - corner, up = at(start, above, board.H) - corner;
        // The second corner wraps around: with four edges, the one from corner 3 leads to (3 + 1)
        // % 4 = 0.
        ends.push_back(
            {edge, (edge + 1) % outline.edges(), below + above > 0,
             BoardFrame::at(corner, along, up, along.crossProduct(up), along.length(), up.length(), 0)});
    }
    return ends;
}

// Serves two ways in touch: the largest gap between faces that still count as glued, and the least
// that they must share in length and width.
constexpr double kGlueGap = 0.1;

AcDbObjectIdArray entitiesAt(const BoardFrame& face, const AcDbDatabase& drawing) {
    const AcGeVector3d gap{kGlueGap, kGlueGap, kGlueGap};
    AcDbExtents box;
    // One diagonal of a face that stands askew doesn't span its whole box. The frame with reversed
    // length adds the other diagonal.
    for (const BoardFrame& end : {face, face.withLengthReversed()}) {
        box.addPoint(end.p0);
        box.addPoint(end.farCorner());
    }
    return drawing.entitiesNear({box.minPoint - gap, box.maxPoint + gap, false});
}

// The overlap is the common stretch along one direction, negative if there is a gap. Stretches 0
// to 600 and 500 to 900 share 100. Across the faces -0.05 is still a touch and -0.3 is not, and
// faces that meet just along a line share 0 and don't count.
bool touch(const BoardFrame& face, const BoardFrame& other) {
    const auto overlap = [&](const AcGeVector3d& way) {
        const auto [from, to] = face.reachAlong(way);
        const auto [otherFrom, otherTo] = other.reachAlong(way);
        return std::min(to, otherTo) - std::max(from, otherFrom);
    };
    return overlap(face.length()) > kGlueGap && overlap(face.width()) > kGlueGap &&
           overlap(face.thickness()) > -kGlueGap;
}

// Makes one step fewer than there are points, and none from fewer than two. The last point isn't
// joined to the first, so a closed line has to repeat it.
std::vector<PlaneSegment> stepsThrough(const std::vector<AcGePoint3d>& points) {
    std::vector<PlaneSegment> steps;
    for (size_t i = 1; i < points.size(); ++i)
        steps.push_back(straightSegment(kiv_Point3dTo2d(points[i - 1]), kiv_Point3dTo2d(points[i])));
    return steps;
}

// In the board's own coordinates; its arcs are given as short steps.
std::vector<PlaneSegment> outlineSteps(FurnitureBoard& board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    board.GetContourVertexAtOrgin(points, corners);
    return stepsThrough(points);
}

// Measures to the line, not to the area within, so a point deep inside is far away too. Without
// steps the result is the largest double, which no test for nearness accepts.
double distanceToOutline(const std::vector<PlaneSegment>& outline, const AcGePoint2d& point) {
    double distance = std::numeric_limits<double>::max();
    for (const PlaneSegment& step : outline)
        distance = std::min(distance, step.distanceTo(point));
    return distance;
}

// Takes a world point, unlike the overload above, and brings it into the coordinates of the
// outline first.
double distanceToOutline(FurnitureBoard& board, const AcGePoint3d& point) {
    return distanceToOutline(outlineSteps(board), kiv_Point3dTo2d(board.toWorld().inverse() * point));
}

// A round hole in a large face of a board that is no rectangle.
bool breaksOutOfOutline(FurnitureBoard& board, const tagHole& hole) {
    if (board.IsRectangleStyle() || !(hole.axisPoint - hole.centre).isParallelTo(board.thickness(), kContact))
        return false;
    const std::vector<PlaneSegment> outline = outlineSteps(board);
    const AcGePoint2d middle = kiv_Point3dTo2d(board.toWorld().inverse() * hole.centre);
    // A hole with radius 10 breaks out when its centre is closer than 9.5 to the outline. The
    // second test catches a centre that lies outside by more than that. A board without an outline
    // breaks nothing.
    return !outline.empty() &&
           (distanceToOutline(outline, middle) < hole.radius - kSkin || !encloses(outline, middle));
}

// Both ends of its axis count.
bool breaksInto(const std::vector<BoardOpening>& openings, const BoardFrame& board, const tagHole& hole) {
    if (openings.empty())
        return false;
    const AcGeMatrix3d toBoard = board.toWorld().inverse();
    // axisPoint gives just the direction here; how far the drill goes comes from the depth.
    const AcGePoint3d end = hole.centre + (hole.axisPoint - hole.centre).normal() * hole.depth;
    const AcGePoint2d ends[] = {kiv_Point3dTo2d(toBoard * hole.centre), kiv_Point3dTo2d(toBoard * end)};
    return std::ranges::any_of(openings, [&](const BoardOpening& opening) {
        return std::ranges::any_of(ends, [&](const AcGePoint2d& middle) {
            // The box is asked first because it is cheap. A centre inside the opening counts even
            // if it is far from the line around it.
            return opening.isNear(middle, hole.radius) &&
                   (distanceToOutline(opening.outline, middle) < hole.radius - kSkin ||
                    encloses(opening.outline, middle));
        });
    });
}

// Whether what begins there and leads this way begins on the board's surface, and as far from the faces that
// it passes. Without a way it may begin inside.
bool isOnSurface(FurnitureBoard& board, const AcGePoint3d& point, const AcGeVector3d& way, double standsOff,
                 double fromFaces = 0) {
    constexpr int kFaces = 6;
    const bool slantedOutline = !board.IsRectangleStyle();
    const double height = (point - board.p0).dotProduct(board.thickness());
    for (int face = 1; face <= kFaces; ++face) {
        const FaceFrame frame = *board.face(face);
        const AcGeVector3d out = frame.out.normal();
        const bool isEdge = face <= 4, isEntered = way.isCodirectionalTo(-out, kContact);
        // The depth is positive inside the board and negative outside. At a mitre the face is
        // moved back first: a point 10 behind the upright face, at a height where the end falls
        // back by 10, has depth 0. Outlines that aren't rectangular are judged without this shift.
        const double depth = (frame.origin - point).dotProduct(out) -
                             (isEdge && !slantedOutline ? fallsBack(board, face, height) : 0);
        const bool isPassed = !way.isZeroLength() && way.isPerpendicularTo(out, kContact);
        // The limit depends on how the drill meets the face. The entered one may be missed by less
        // than standsOff outside and by kSkin inside; one that it runs along must keep fromFaces,
        // so with 4 a depth of 3.6 passes and 3.4 fails. An entered edge of a shaped board may be
        // deeper, because its true line can lie behind that face.
        if (depth < (isEntered  ? -standsOff
                     : isPassed ? fromFaces - kSkin
                                : -kSkin) ||
            (isEntered && depth > kSkin && !(isEdge && slantedOutline)))
            return false;
    }
    // This makes up for that exception: a drill that goes in sideways has to begin close to the
    // real outline.
    return !slantedOutline || !way.isPerpendicularTo(board.thickness(), kContact) ||
           distanceToOutline(board, point) < standsOff;
}

// Tests up to three places: the start, the far end of a blind hole, and corner2 of a round blind
// one. A corner2 at the origin counts as not given, and one equal to the centre means that the
// hole begins inside, so its start is tested without a direction. The radius is kept from the
// passed faces only if the hole must fit wholly.
bool isDrilledInto(FurnitureBoard& board, const tagHole& hole, double standsOff, bool wholly) {
    const AcGeVector3d way = hole.axisPoint - hole.centre;
    const bool isThrough = hole.kind == tagHole::RoundThrough || hole.kind == tagHole::RectThrough;
    const bool hasCorner = hole.kind == tagHole::RoundBlind && hole.corner2 != AcGePoint3d();
    const AcGeVector3d fromCorner = hole.centre - hole.corner2;
    const bool beginsInside = hasCorner && fromCorner.isZeroLength();
    return isOnSurface(board, hole.centre, beginsInside ? AcGeVector3d() : way, standsOff,
                       wholly ? hole.radius : 0) &&
           (isThrough || isOnSurface(board, hole.centre + way.normal() * hole.depth, {}, standsOff)) &&
           (!hasCorner || isOnSurface(board, hole.corner2, fromCorner, standsOff));
}

} // namespace

// Height is dropped from the box, since openings are compared in the plane of the board.
BoardOpening::BoardOpening(const std::vector<AcGePoint3d>& points) : outline(stepsThrough(points)) {
    for (const AcGePoint3d& point : points)
        box.addPoint({point.x, point.y, 0});
}

// Widens the box by the distance on its four sides: a box from 100 to 300 and a distance of 5
// accept 95 to 305, without the limits.
bool BoardOpening::isNear(const AcGePoint2d& point, double distance) const {
    return point.x > box.minPoint.x - distance && point.x < box.maxPoint.x + distance &&
           point.y > box.minPoint.y - distance && point.y < box.maxPoint.y + distance;
}

// Collects what goes right through the board, in its own coordinates: milled areas of the style
// and stored caves. The result is kept in knownOpenings, and later calls return it without looking
// at the shape or the caves again.
const std::vector<BoardOpening>& Board::openings() {
    constexpr int kStepsPerArc = 32;
    if (knownOpenings)
        return *knownOpenings;
    std::vector<BoardOpening> found;
    // Copies go into fitTo, so L and W stay as they are whatever it does with them.
    double length = L, width = W;
    BoardStyle& shape = *styleData.Object(style);
    shape.fitTo(length, width, H);
    for (const MilledArea& area : shape.milledAreas()) {
        // With H = 18 an area milled deeper than 17.5 counts as cut through.
        if (area.depth > H - kSkin)
            found.emplace_back(area.outline.curve().points(kStepsPerArc));
    }
    const AcGeMatrix3d toBoard = toWorld().inverse();
    for (const tagBDCaveData& cave : HaveCave() ? storedCaves() : std::vector<tagBDCaveData>()) {
        // A cave that runs along the board makes no opening in the large faces.
        if (!cave.through || !(cave.dirPoint - cave.facePoint).isParallelTo(thickness(), kAligned))
            continue;
        std::vector<AcGePoint3d> points = cave.line.points(kStepsPerArc);
        // The caves are stored in world coordinates, the milled areas are not.
        for (AcGePoint3d& point : points)
            point = toBoard * point;
        found.emplace_back(points);
    }
    knownOpenings = std::make_shared<const std::vector<BoardOpening>>(std::move(found));
    return *knownOpenings;
}

// One hole that doesn't fit rejects the whole set, while an empty set passes. Callers that need
// holes have to ask for emptiness themselves, as GetHoles does.
bool liesIn(const std::vector<tagHole>& holes, FurnitureBoard& board, bool ownBoard, bool wholly) {
    const bool isBent = !board.kivIsKindOf(Board::GetThisClass()); // without flat faces
    const double standsOff = ownBoard ? kSkin : kContactGap;
    return std::ranges::all_of(holes, [&](const tagHole& hole) {
        // The cast to Board further down is reached only when the class test above has succeeded,
        // so this case must stay first.
        return isBent ? isAtBoard(board, hole.centre) || isAtBoard(board, hole.axisPoint)
                      : isDrilledInto(board, hole, standsOff, wholly) &&
                            !(wholly && (breaksOutOfOutline(board, hole) ||
                                         breaksInto(static_cast<Board&>(board).openings(), board, hole)));
    });
}

// In a mitre one of the two ends is slanted; that of a thick board beside a thin one may be square. Boards
// that were pulled apart still belong together; a shut door only lies against the cabinet.
void Board::takeTapeOffGluedEnds() {
    const bool isSlanted = hasSlantedEnd(*this);
    if (edgeMats.empty() || id.isNull() || (!isSlanted && normalInterfereBds.empty()))
        return;
    std::vector<EndFace> ends = endFaces(*this);
    // Ends without tape leave the list at once; what stays in it still has tape that may have to
    // go.
    std::erase_if(ends, [&](const EndFace& end) {
        return std::ranges::none_of(edgeMats,
                                    [&](const tagEdgeMat& band) { return coversEdge(band, end.from); });
    });
    const bool isAway = isPulledApart(id);
    const auto freeFrom = [&](AcDbObjectIdArray boards) {
        std::erase(boards, id);
        for (Board& other : opened<Board>(boards)) {
            if (!isSlanted && !hasSlantedEnd(other))
                continue;
            const bool areApart = isAway || isPulledApart(other.id);
            for (const EndFace& its : endFaces(other)) {
                // takeEdgeOut comes last because it changes edgeMats, and so runs only when the
                // other conditions hold. An end whose tape was taken off leaves the list and isn't
                // handled again for the next board.
                std::erase_if(ends, [&](const EndFace& end) {
                    return (end.isSlanted || its.isSlanted) &&
                           its.face.thickness().isCodirectionalTo(-end.face.thickness(), kContact) &&
                           (areApart || touch(end.face, its.face)) && !kiv_OpenApart(*this, other) &&
                           takeEdgeOut(edgeMats, end.from, end.to);
                });
            }
        }
    };
    // The recorded neighbours come first. The search around the ends and the one through fittings
    // follow just for slanted ends that still have their tape.
    freeFrom(normalInterfereBds);
    AcDbObjectIdArray near;
    for (const EndFace& end : ends)
        if (end.isSlanted)
            std::ranges::copy(entitiesAt(end.face, *id.database()), std::back_inserter(near));
    freeFrom(near);
    if (std::ranges::any_of(ends, &EndFace::isSlanted))
        for (AcDbObjectId fitting : id.database()->entitiesNaming(id))
            freeFrom(boardsJoinedBy(fitting));
}

AcDbObjectIdArray FurnitureBoard::GetHardWare() {
    // The member is refreshed and a copy returned. Naming the board isn't enough to stay: the id
    // must be among those that the fitting itself joins.
    hardware = AcDbDatabase::working().entitiesNaming(id);
    std::erase_if(hardware,
                  [this](AcDbObjectId fitting) { return !std::ranges::count(boardsJoinedBy(fitting), id); });
    return hardware;
}

AcDbObjectIdArray FurnitureBoard::fittingsItCarries() {
    AcDbObjectIdArray carried = GetHardWare();
    // front() has an entry here because GetHardWare kept only fittings whose list contains this
    // board. Of a fitting that joins A and B, in that order, A carries it and B doesn't.
    std::erase_if(carried, [this](AcDbObjectId fitting) { return boardsJoinedBy(fitting).front() != id; });
    return carried;
}

// Fittings travel with their first board, and go on naming the others. So a shelf that was copied or moved,
// or a side that stands further out now, leaves some that reach one of their boards or none. What doesn't lie
// in its own board is drilled nowhere.
bool FurnitureBoard::GetHoles() {
    holes.clear();
    // Keeps an owner that was opened for one fitting for the next ones, and also remembers one
    // that couldn't be opened.
    std::map<AcDbObjectId, std::unique_ptr<Board>> owners;
    for (AcDbObjectId fitting : GetHardWare()) {
        std::vector<tagHole> made, inOwner;
        kiv_GetHardWareHolePoints(fitting, id, made);
        const AcDbObjectId owner = boardsJoinedBy(fitting).front();
        if (made.empty() || !liesIn(made, *this, owner == id))
            continue;
        // A fitting of another board must lie in that board too. If the owner can't be opened as a
        // Board this test is passed over, and the holes count.
        if (owner != id) {
            const auto [known, isNew] = owners.try_emplace(owner);
            if (isNew)
                known->second = openAs<Board>(owner);
            kiv_GetHardWareHolePoints(fitting, owner, inOwner);
            if (known->second && !liesIn(inOwner, *known->second, true))
                continue;
        }
        holes.insert(holes.end(), made.begin(), made.end());
    }
    return true;
}

bool FurnitureBoard::RereadHardWare() {
    GetHoles();
    return true;
}

void FurnitureBoard::GetFaceABHolesPos(std::vector<AcGePoint2d>& centres, std::vector<double>& radii) {
    RereadHardWare();
    centres.clear();
    radii.clear();
    const AcGeMatrix3d toBoard = toWorld().inverse();
    for (const tagHole& hole : holes) {
        // Keeps round holes along the thickness whose start is at the board. Both lists grow
        // together, so one index gives a centre and its radius.
        if (hole.IsRound() && (hole.axisPoint - hole.centre).isParallelTo(p3 - p0, kAligned) &&
            isAtBoard(*this, hole.centre)) {
            centres.push_back(kiv_Point3dTo2d(toBoard * hole.centre));
            radii.push_back(hole.radius);
        }
    }
}

// Takes the fittings that other boards carry as well, as long as they join this one. The loop runs
// over the returned copy, not over the member hardware.
void FurnitureBoard::DeleteHardWares() {
    for (AcDbObjectId fitting : GetHardWare())
        kiv_DeleteObj(fitting);
}

void FurnitureBoard::ShowHoles() {
    const auto show = [this](std::unique_ptr<AcDbCurve> line) {
        kiv_SetObjLayer(line.get(), "Bd_Hw_Hole", false);
        line->setColorIndex(3);
        AcDbObjectId shown;
        if (kiv_addToModelSpace(shown, std::move(line), true))
            kiv_AddToBoardGroup(shown, id);
    };
    RereadHardWare();
    for (const tagHole& hole : holes) {
        const AcGeVector3d drill = (hole.axisPoint - hole.centre).normal();
        const bool through = hole.kind == tagHole::RoundThrough || hole.kind == tagHole::RectThrough;
        const AcGePoint3d corners[] = {hole.centre, hole.corner2, hole.corner3, hole.corner4};
        // The first pass draws the hole where it begins, the second one thickness further along
        // the drill. A blind hole stops after the first.
        for (const AcGeVector3d& depth : {AcGeVector3d{}, drill * H}) {
            if (hole.IsRound()) {
                show(std::make_unique<AcDbCircle>(hole.centre + depth, drill, hole.radius));
            } else if (hole.kind == tagHole::RectBlind || hole.kind == tagHole::RectThrough) {
                // The remainder closes the rectangle: the fourth line leads from corner 3 back to
                // corner 0.
                for (int i = 0; i < 4; ++i)
                    show(std::make_unique<AcDbLine>(corners[i] + depth, corners[(i + 1) % 4] + depth));
            }
            if (!through)
                break;
        }
    }
}
