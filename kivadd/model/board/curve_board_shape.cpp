#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/geometry/plane.h"

// What follows from the base line of a curved board: its frame, its length and its body.

namespace {

using CurvePointer = std::unique_ptr<AcDbCurve>;

// The base line from the origin on along Y, with the thickness along X and the width along Z, and the faces
// of the board beside it.
struct Bend {
    CurvePointer middle, right, left;

    explicit Bend(const CurveBoard& board) {
        AcGePoint3d start, along, above, aside;
        if (!board.baseLine || !CurveBoard::GetFixCords(*board.baseLine, start, along, above, aside))
            return;
        middle = AcDbCurve::create(*board.baseLine);
        middle->transformBy(kiv_GetUcsMatrix(start, aside, along).inverse());
        right = side(board.H / 2);
        left = side(-board.H / 2);
    }

    bool isRing() const { return middle->curve().isClosed(); }

    // A bend too tight for the thickness leaves no face, several pieces, or one that lacks an end.
    bool hasFaces(double thickness) const {
        constexpr double kNear = 1e-3;
        const auto apart = [&](auto end) {
            AcGePoint3d a, b;
            return ((*right).*end)(a) && ((*left).*end)(b) && std::abs(a.distanceTo(b) - thickness) < kNear;
        };
        return right && left &&
               (isRing() || (apart(&AcDbCurve::getStartPoint) && apart(&AcDbCurve::getEndPoint)));
    }

private:
    CurvePointer side(double distance) const {
        std::vector<CurvePointer> curves;
        const bool whole = middle && middle->getOffsetCurves(distance, curves) && curves.size() == 1;
        return whole ? std::move(curves[0]) : nullptr;
    }
};

// From where a bend is worked out to where the board stands.
AcGeMatrix3d placeOf(const CurveBoard& board) { return kiv_GetUcsMatrix(board.p0, board.p3, board.p1); }

// The width of a mirrored board goes the other way.
AcGeVector3d wayUp(const CurveBoard& board) {
    return AcGeVector3d::kZAxis * (board.handedness() < 0 ? -board.W : board.W);
}

std::unique_ptr<AcDb3dSolid> raise(const std::vector<const AcDbCurve*>& outline, const AcGeVector3d& way) {
    const auto region = AcDbRegion::createFromCurves(outline);
    auto solid = std::make_unique<AcDb3dSolid>();
    return region && solid->extrudeAlongPath(*region, AcDbLine({}, AcGePoint3d{} + way)) ? std::move(solid)
                                                                                         : nullptr;
}

std::unique_ptr<AcDb3dSolid> bentBody(const Bend& bend, const AcGeVector3d& way) {
    const AcDbCurve &right = *bend.right, &left = *bend.left;
    if (!bend.isRing()) {
        AcGePoint3d ends[4];
        right.getStartPoint(ends[0]), left.getStartPoint(ends[1]);
        right.getEndPoint(ends[2]), left.getEndPoint(ends[3]);
        const AcDbLine start(ends[0], ends[1]), end(ends[2], ends[3]);
        return raise({&start, &right, &end, &left}, way);
    }
    double rightArea = 0, leftArea = 0;
    right.getArea(rightArea), left.getArea(leftArea);
    auto body = raise({rightArea > leftArea ? &right : &left}, way);
    const auto hollow = raise({rightArea > leftArea ? &left : &right}, way);
    return body && hollow && body->booleanOper(AcDb::kBoolSubtract, *hollow) ? std::move(body) : nullptr;
}

// Where a face has an upright edge: at the vertices of an outline, at the ends of any other line.
std::vector<AcGePoint3d> cornersOf(const AcDbCurve& face) {
    std::vector<AcGePoint3d> corners;
    if (face.isKindOf(AcDbPolyline::GetThisClass())) {
        const auto& outline = static_cast<const AcDbPolyline&>(face);
        for (int i = 0; i < outline.numVerts(); i++)
            corners.push_back(outline.getPointAt(i));
        return corners;
    }
    corners.resize(face.curve().isClosed() ? 1 : 2);
    face.getEndPoint(corners.back());
    face.getStartPoint(corners.front());
    return corners;
}

} // namespace

void CurveBoard::GetLength() { L = baseLine ? baseLine->length() : 0; }

// The width stands square on the plane of the curve: upwards, unless that plane is upright.
bool CurveBoard::GetFixCords(const Curve& line, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                             AcGePoint3d& p3) {
    constexpr double kAxis = 100, kUpright = 1e-9;
    AcGePlane plane;
    AcGePoint3d start;
    if (!line.pointAtDist(0, start) || !line.isPlanar(&plane))
        return false;
    const AcGeVector3d along = line.firstDeriv(line.startParam());
    if (along.isZeroLength())
        return false;
    AcGeVector3d up = plane.normal.normal();
    if (up.z < -kUpright)
        up = -up;
    p0 = start;
    p1 = start + along.normal() * kAxis;
    p2 = start + up * kAxis;
    p3 = start + along.normal().crossProduct(up) * kAxis;
    return true;
}

bool CurveBoard::GetFixCords(AcDbObjectId curve, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                             AcGePoint3d& p3) {
    const std::optional<Curve> line = curveOf(curve);
    return line && GetFixCords(*line, p0, p1, p2, p3);
}

AcGeMatrix3d CurveBoard::flattening(const AcGePoint3d& place) const {
    AcGePoint3d start, along, above, aside;
    if (!baseLine || !GetFixCords(*baseLine, start, along, above, aside))
        return {};
    Curve line = *baseLine;
    line.transformBy(placeOf(*this) * kiv_GetUcsMatrix(start, aside, along).inverse());
    const AcGePoint3d nearest = line.closestPointTo(place);
    double param = 0;
    if (!line.paramAtPoint(nearest, param))
        return {};
    const bool isStart = nearest.isEqualTo(p0, kAligned);
    const double way = isStart ? 0 : line.splitAtParams({param}).front().length();
    const AcGeVector3d ahead = line.firstDeriv(param).normal();
    return AcGeMatrix3d().setToAlignCoordSys(
        nearest, ahead, width(), ahead.crossProduct(width()) * handedness(),
        p0 + length() * way + thickness() * (H / 2), length(), width(), thickness());
}

void CurveBoard::GetCurveLinePointArray(int, std::vector<AcGePoint3d>& points) {
    constexpr int kSteps = 20;
    constexpr double kStraight = 1e-10;
    points.clear();
    GetLength();
    const Bend bend(*this);
    if (!bend.hasFaces(H))
        return;
    std::vector<AcGePoint3d> all(1);
    bend.right->getStartPoint(all[0]);
    for (int i = 1; i < kSteps; i++) {
        if (AcGePoint3d point; bend.right->getPointAtDist(i * L / kSteps, point))
            all.push_back(point);
    }
    all.emplace_back();
    bend.right->getEndPoint(all.back());

    for (const AcGePoint3d& point : all) {
        if (!points.empty() && points.back().isEqualTo(point))
            continue;
        while (points.size() > 1 && points[points.size() - 2].distanceTo(points.back()) +
                                            points.back().distanceTo(point) -
                                            points[points.size() - 2].distanceTo(point) <
                                        kStraight)
            points.pop_back();
        points.push_back(point);
    }
    for (AcGePoint3d& point : points)
        point.transformBy(placeOf(*this));
}

void CurveBoard::PrepareObject() {
    GetLength();
    const Bend bend(*this);
    auto core = bend.hasFaces(H) ? bentBody(bend, wayUp(*this)) : nullptr;
    if (!core)
        return;
    core->transformBy(placeOf(*this));
    entities.push_back(AsCore(*core));
    keep(*baseLine);
    BoolOperWithPrimitive();
    if (!entities.empty())
        MakeGlassFrame();
}

// The edges of both faces.
void CurveBoard::MakeGlassFrame() {
    if (matStyle != Kiv::Board_MatStyle::Glass)
        return;
    PutOnGlassLayer();
    const Bend bend(*this);
    const AcGeVector3d way = wayUp(*this);
    const auto add = [&](std::unique_ptr<AcDbEntity> line) {
        kiv_SetObjLayer(line.get(), kGlassMarkLayer, false);
        line->setColorIndex(kGlassMarkColour);
        line->transformBy(placeOf(*this));
        entities.push_back(std::move(line));
    };
    const auto addBelowAndAbove = [&](const AcDbEntity& line) {
        add(line.transformedCopy({}));
        add(line.transformedCopy(AcGeMatrix3d::translation(way)));
    };
    for (const CurvePointer* face : {&bend.right, &bend.left}) {
        addBelowAndAbove(**face);
        for (const AcGePoint3d& corner : cornersOf(**face))
            add(std::make_unique<AcDbLine>(corner, corner + way));
    }
    if (bend.isRing())
        return;
    for (const auto end : {&AcDbCurve::getStartPoint, &AcDbCurve::getEndPoint}) {
        AcDbLine across;
        ((*bend.right).*end)(across.startPoint);
        ((*bend.left).*end)(across.endPoint);
        addBelowAndAbove(across);
    }
}
