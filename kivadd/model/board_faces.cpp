/*
 * Answers geometric questions about a board from its points p0 to p3 and its sizes: the frames of
 * its faces, its outline, edge profiles, area, and where it lies against another board. The
 * outline is made at the origin, moved to its place by GetRandomContourVertex and reduced to its
 * corners by GetRealRandomContourVertex, and the loops that let the user pick a face or an edge
 * walk along those corners. They show one candidate, ask, and go on until one is kept or the
 * prompt is cancelled.
 */
#include "kivadd/model/board.h"

#include "kivadd/model/board_api.h"
#include "kivadd/shell/command_bracket.h"
#include "kivadd/shell/contour_geometry.h"
#include "kivadd/shell/coordinate_systems.h"
#include "kivadd/shell/drawing_settings.h"
#include "kivadd/shell/entity_helpers.h"
#include "kivadd/shell/part_factory.h"
#include "kivadd/shell/picking.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"
#include "platform/geometry/plane.h"

#include <numbers>

using enum Kiv::Board_Style;

namespace {

constexpr AcGeTol kContact{0.01, 0.01};
constexpr int kShown = 3; // colour of a face or edge that the user is asked about

// "Y" keeps what is shown, any other answer goes on to the next. False on cancel.
bool askToKeep(const QString& prompt, bool& keep) {
    bool differs = true;
    // On cancel `keep` isn't written, so callers set it to false beforehand.
    if (!PromptKeyword("Y N", prompt, 'N', 'Y', differs))
        return false;
    keep = !differs;
    return true;
}

} // namespace

// Faces 1 to 4 stand at width 0, length L, width W and length 0; 5 lies at thickness H and 6 at 0;
// 7 to 9 cut through the middle of length, width and thickness. For face 2 of a 600 x 400 x 18
// board, counted from p0 along its axes, the origin is (600, 0, 0), xPoint (600, 400, 0), yPoint
// (600, 0, 18) and outPoint (1200, 0, 0).
bool Board::GetFaceNoCords(int face, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                           AcGePoint3d& outPoint) const {
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    const AcGeVector3d length = ex * L, width = ey * W, thickness = ez * H;
    struct Frame {
        AcGeVector3d origin, x, y, out;
    };
    // Take the outer side from `out`, not from x cross y: on a right-handed board that product
    // points into the board for faces 3, 4 and 6.
    const Frame frames[] = {
        {{}, length, thickness, -width},           {length, width, thickness, length},
        {width, length, thickness, width},         {{}, width, thickness, -length},
        {thickness, length, width, thickness},     {{}, length, width, -thickness},
        {length / 2, width, thickness, length},    {width / 2, length, thickness, -width},
        {thickness / 2, length, width, thickness},
    };
    if (face < 1 || face > int(std::size(frames)))
        return false;
    const Frame& frame = frames[face - 1];
    origin = p0 + frame.origin;
    xPoint = origin + frame.x;
    yPoint = origin + frame.y;
    outPoint = origin + frame.out;
    return true;
}

// The sizes go with the x and y directions of GetFaceNoCords; the middle planes 7 to 9 are
// refused.
bool Board::GetFaceNo_Dim(int face, double& x, double& y) const {
    if (face < 1 || face > 6)
        return false;
    x = face == 2 || face == 4 ? W : L;
    y = face >= 5 ? W : H;
    return true;
}

// A hole belongs to the face it is drilled into, found by direction alone: it has to run like the
// inward normal of that face. A slanted one matches none, and `face` then keeps its value.
bool Board::GetHoleFaceNo(const AcGePoint3d& from, const AcGePoint3d& to, int& face) const {
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    const AcGeVector3d inwards[] = {ey, -ex, -ey, ex, -ez, ez};
    for (int i = 0; i < 6; i++) {
        if ((to - from).isCodirectionalTo(inwards[i])) {
            face = i + 1;
            return true;
        }
    }
    return false;
}

// After face 6 comes 1 again. A kept face stays highlighted on the screen; a refused or cancelled
// one is erased.
bool Board::GetFaceNo(int& face, int mode) {
    auto show = [&](bool on) {
        GrdrawFaceOrEdge(face, {}, {}, on ? kShown : 0);
        if (mode != 0 || !on)
            GrdrawSixFaceCords(face, on ? 3 : 0, on ? 2 : 0);
    };
    for (face = 1;; face = face % 6 + 1) {
        show(true);
        bool keep = false;
        const bool answered = askToKeep("\n當前面<Y>/下一個面<N>:", keep);
        if (keep)
            return true;
        show(false);
        if (!answered)
            return false;
    }
}

// Top face, bottom face, then the edge faces of the outline.
bool Board::GetRandomEdgeFace(bool erase, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                              AcGePoint3d& outPoint) {
    std::vector<AcGePoint3d> corners;
    GetRealRandomContourVertex(corners);
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    // The last corner repeats the first, so a rectangle has 5 corners, 4 edges and, with top and
    // bottom, 6 choices. Without corners only top and bottom are offered.
    const int choices = corners.empty() ? 2 : int(corners.size()) + 1;
    for (int choice = 1;; choice = choice % choices + 1) {
        int face = 0;
        if (choice == 1) {
            face = 5;
            origin = p0 + ez * H;
            xPoint = origin + (p1 - p0);
            yPoint = origin + (p2 - p0);
        } else if (choice == 2) {
            face = 6;
            // The frame starts at the far end of the length and x runs back, so that x cross y
            // points down, away from the board.
            origin = p0 + ex * L;
            xPoint = origin + (p0 - p1);
            yPoint = origin + (p2 - p0);
        } else {
            // Choice 3 is the edge from corner 0 to corner 1. `face` stays 0 for edges, which are
            // drawn by their two points instead.
            origin = corners[choice - 3];
            xPoint = corners[choice - 2];
            yPoint = origin + ez * H;
        }
        GrdrawFaceOrEdge(face, origin, xPoint, kShown);
        bool keep = false;
        const bool answered = askToKeep("\n當前邊面<Y>/下一邊面<N>:", keep);
        if (!keep || erase)
            GrdrawFaceOrEdge(face, origin, xPoint, 0);
        if (!answered)
            return false;
        if (keep) {
            // Only the direction of this point counts. Its distance is the product of both sides:
            // an edge 600 long on an 18 thick board puts it 10800 away.
            outPoint = origin + (xPoint - origin).crossProduct(yPoint - origin);
            return true;
        }
    }
}

bool Board::GetRandomBdEdge(AcGePoint3d& start, AcGePoint3d& end) {
    std::vector<AcGePoint3d> corners;
    GetRealRandomContourVertex(corners);
    // With the first corner repeated, more than 3 entries mean at least three edges. An ellipse
    // has 3 entries for its two halves and is refused.
    constexpr size_t kFewestEdges = 3;
    if (corners.size() <= kFewestEdges)
        return false;
    for (size_t edge = 1;; edge = edge % (corners.size() - 1) + 1) {
        start = corners[edge - 1];
        end = corners[edge];
        GrdrawFaceOrEdge(0, start, end, kShown);
        bool keep = false;
        const bool answered = askToKeep("\n當前邊<Y>/下一條邊<N>:", keep);
        GrdrawFaceOrEdge(0, start, end, 0);
        // On cancel the two points still hold the edge shown last, so they count only after true.
        if (keep || !answered)
            return keep;
    }
}

void Board::SetEdgeFaceUcs() {
    kiv_SETWCS();
    // The viewport point itself isn't used: asking for it lets the user click into the view that
    // is to show the face.
    AcGePoint3d origin, xPoint, yPoint, outPoint, viewport;
    if (!GetRandomEdgeFace(false, origin, xPoint, yPoint, outPoint) ||
        acedGetPoint("\n點取板面視窗：", viewport) != RTNORM) {
        kiv_SETPUCS();
        return;
    }
    // The face's points are world coordinates, and the click may have led to a viewport with a
    // coordinate system of its own.
    kiv_SETWCS();
    kiv_Ucs3Point(origin, xPoint, yPoint);
    acedCommand("PLAN", {QString()});
    // Object snap could pull the corners of the zoom window to nearby geometry. The window is the
    // board's length by its width, and 0.9x leaves a margin around it.
    kiv_OSNAP_OFF();
    acedCommand("ZOOM", {AcGePoint3d(), AcGePoint3d{L, W, 0}});
    acedCommand("ZOOM", {"0.9x"});
    kiv_OSNAP_ON();
}

namespace {

// The first point is repeated to close the outline, so there is one edge fewer than points.
void setRectangle(double L, double W, std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    points = {{0, 0, 0}, {L, 0, 0}, {L, W, 0}, {0, W, 0}, {0, 0, 0}};
    corners.assign(points.size(), true);
}

// Its ends of length count as corners.
void setEllipse(double L, double W, std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    constexpr int kSteps = 20;
    points.clear();
    corners.clear();
    for (int i = 0; i <= kSteps; i++) {
        // The remainder makes the last point exactly the first, without a rounding difference.
        // With L 600 and W 400, step 0 is (600, 200), step 5 (300, 400) and step 10 (0, 200).
        double angle = i % kSteps * 2 * std::numbers::pi / kSteps;
        points.push_back({L / 2 * (1 + std::cos(angle)), W / 2 * (1 + std::sin(angle)), 0});
        corners.push_back(i % (kSteps / 2) == 0);
    }
}

} // namespace

// Rectangles and ellipses are calculated; other styles are read from a line that GetStyleLineId
// supplies. The flags tell true corners from the steps of arcs. Without a line the result is false
// and both lists stay as they were.
bool Board::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    if (IsRectangleStyle() || style == Dwg) {
        setRectangle(L, W, points, corners);
        return true;
    }
    if (style == Ellipse) {
        setEllipse(L, W, points, corners);
        return true;
    }
    AcDbObjectId outline;
    GetStyleLineId(outline);
    if (outline.isNull())
        return false;
    constexpr int kArcSteps = 20;
    const BdSty_Random& drawn = styleData.random;
    const bool sameSize = style != Random || drawn.SameSize;
    double length = L, width = W;
    points.clear();
    corners.clear();
    bool done =
        kiv_GetSelfDefContourVertex(outline, sameSize, L, W, style == Random ? drawn.ArcNum : kArcSteps, true,
                                    length, width, points, corners);
    // The line goes whether or not it could be read, so that none stays behind in the drawing.
    kiv_DeleteObj(outline);
    // A Random board with SameSize takes its length and width from the drawn outline, so asking
    // for the vertices can change the board's size.
    if (done && style == Random && sameSize) {
        L = length;
        W = width;
    }
    return done;
}

// Both lists are emptied on failure, since GetRealRandomContourVertex doesn't look at the result
// and goes by the points alone.
bool Board::GetRandomContourVertex(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    if (!GetContourVertexAtOrgin(points, corners)) {
        points.clear();
        corners.clear();
        return false;
    }
    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(p0, p1, p2);
    for (AcGePoint3d& point : points)
        point.transformBy(toWorld);
    return true;
}

// Drops the steps within arcs: of an ellipse's 21 points 3 remain.
bool Board::GetRealRandomContourVertex(std::vector<AcGePoint3d>& points) {
    std::vector<AcGePoint3d> all;
    std::vector<bool> corners;
    GetRandomContourVertex(all, corners);
    points.clear();
    for (size_t i = 0; i < all.size(); i++) {
        if (corners[i])
            points.push_back(all[i]);
    }
    return !points.empty();
}

// Segments count from 1 here, but from 0 in GetSealHeight. The caller owns the polyline, and gets
// null for a number out of range or a segment without a profile.
std::unique_ptr<AcDbPolyline> Board::GetEdgeObjPtr(int segment) {
    if (segment < 1 || segment > int(sealEdge.segments.size()))
        return nullptr;
    SealEdge* profile = sealEdge.segments[segment - 1].Profile();
    return profile ? profile->GetEdgeLinePtr(H, 1) : nullptr;
}

void Board::CaculateSealWidth(std::vector<double>& widths) {
    widths.clear();
    for (tagOneSegEdgeData& segment : sealEdge.segments) {
        double width = 0;
        if (SealEdge* profile = segment.Profile())
            profile->GetSealWidth(H, width);
        // A segment without a profile adds 0, so that widths and segments keep the same index.
        widths.push_back(width);
    }
}

bool Board::GetSealHeight(int index, double& height) {
    if (index < 0 || index >= int(sealEdge.segments.size()))
        return false;
    tagOneSegEdgeData& segment = sealEdge.segments[index];
    // The full thickness stands unless there is a profile of another kind than kSealStrip to
    // change it.
    height = H;
    if (SealEdge* profile = segment.Profile(); profile && segment.kind != kSealStrip)
        profile->GetSealHeight(H, height);
    return true;
}

// Numbers count from 1, and one out of range equals nothing, not even itself.
bool Board::EdgeValueSame(int segment1, int segment2) const {
    const int count = int(sealEdge.segments.size());
    return segment1 >= 1 && segment2 >= 1 && segment1 <= count && segment2 <= count &&
           sealEdge.segments[segment1 - 1] == sealEdge.segments[segment2 - 1];
}

// Square metres from millimetres: 2000 x 500 gives 1.
double Board::CaculateBoundArea() const { return L * W / 1e6; }

bool Board::GetAreaCircum(double& area, double& circumference) {
    // The sizes are set on copies, so the board's own style data stays as it is.
    tagBoardStyleData styles = styleData;
    double length = L, width = W;
    styles.SetBoardDim(style, length, width, H);
    switch (style) {
    case Circle:
        styles.circle.GetAreaCircum(0, area, circumference, false);
        break;
    case BossDesk:
        styles.bossDesk.GetAreaCircum(0, area, circumference, false);
        break;
    case Ellipse:
        styles.ellipse.GetAreaCircum(0, area, circumference, false);
        break;
    case PillarSide:
        styles.pillarSide.GetAreaCircum(0, area, circumference, false);
        break;
    case FilletRect:
        styles.filletRect.GetAreaCircum(0, area, circumference, false);
        break;
    case Random:
        styles.random.GetAreaCircum(0, L, W, area, circumference, false);
        break;
    default:
        area = CaculateBoundArea();
        // In metres: a 2000 x 500 board has 5.
        circumference = 2 * (L + W) / 1000;
    }
    return true;
}

// Fills only an empty list, so bands that were already chosen stay.
void Board::GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) {
    if (!edges.empty())
        return;
    auto add = [&](int from, int to) {
        tagEdgeMat edge;
        edge.name = "無封邊";
        edge.from = from;
        edge.to = to;
        edges.push_back(edge);
    };
    if (IsRectangleStyle()) {
        // The remainder closes the round: 0 to 1, 1 to 2, 2 to 3, 3 to 0.
        for (int i = 0; i < 4; i++)
            add(i, (i + 1) % 4);
    } else if (style == Random) {
        for (const tagOneSegEdgeData& segment : sealEdge.segments)
            add(segment.from, segment.to);
    } else {
        // A single entry that begins and ends at vertex 0 stands for the whole outline.
        add(0, 0);
    }
}

// Compares the directions of thickness; boards that face opposite ways are parallel too.
bool Board::isParallelTo(const Board& other) const {
    return (p3 - p0).isParallelTo(other.p3 - other.p0, kContact);
}

bool Board::isPerpendicularTo(const Board& other) const {
    return (p3 - p0).isPerpendicularTo(other.p3 - other.p0, kContact);
}

// Takes the smallest of the four distances between a face of one board and a face of the other,
// along the thickness. Boards that aren't parallel give false and leave `distance` alone.
bool Board::Distance_To_AnotherBoard(const Board& other, DistanceType type, double& distance) const {
    const AcGeVector3d ez = (p3 - p0).normal(), e = (other.p3 - other.p0).normal();
    if (!ez.isParallelTo(e))
        return false;
    distance = std::numeric_limits<double>::max();
    for (const AcGePoint3d& mine : {p0, p0 + ez * H}) {
        for (const AcGePoint3d& its : {other.p0, other.p0 + e * other.H})
            distance = std::min(distance, std::abs(AcGePlane{mine, ez}.signedDistanceTo(its)));
    }
    // Suits boards that lie one beyond the other: with faces at 0 and 18 and at 118 and 136 the
    // gap is 100, the middles are 118 apart and the outer faces 136.
    if (type == BetweenMiddles)
        distance += (H + other.H) / 2;
    else if (type == BetweenOuterFaces)
        distance += H + other.H;
    return true;
}

// Seen along the other board's thickness, and touching isn't overlapping. If the other fills 0 to
// 18, a board from 18 to 36 is InFront, one from 10 to 28 Overlapping and one from -18 to 0
// Behind.
Board::RelativePosition Board::RelativePosWith(const Board& other) const {
    const AcGeVector3d ez = (p3 - p0).normal(), e = (other.p3 - other.p0).normal();
    if (!ez.isParallelTo(e))
        return NotParallel;
    const AcGePlane back{other.p0, e}, front{other.p0 + e * other.H, e};
    const AcGePoint3d far = p0 + ez * H;
    if (front.signedDistanceTo(p0) >= 0 && front.signedDistanceTo(far) >= 0)
        return InFront;
    return back.signedDistanceTo(p0) > 0 || back.signedDistanceTo(far) > 0 ? Overlapping : Behind;
}

// The board of an entity, for callers that have no part object; null when it is none.
static Board* openBoard(AcDbObjectId entity, std::unique_ptr<FurniturePart>& part) {
    // `part` owns the board, so the pointer is good only as long as the caller keeps `part`. The
    // test for a board comes first because the cast itself checks nothing.
    return kiv_IsBoard(entity) && KIV_OpenPart(part, entity) ? static_cast<Board*>(part.get()) : nullptr;
}

void kiv_GrDraw_Cords(AcDbObjectId entity, bool letters, bool thickness, bool show) {
    std::unique_ptr<FurniturePart> part;
    if (Board* board = openBoard(entity, part))
        board->GrDraw_Cords(letters, thickness, show);
}

// False can mean a cancelled prompt or an entity that is no board; in the second case `face` isn't
// touched.
bool kiv_GetFaceNo(AcDbObjectId entity, int& face, int mode) {
    std::unique_ptr<FurniturePart> part;
    Board* board = openBoard(entity, part);
    return board && board->GetFaceNo(face, mode);
}
