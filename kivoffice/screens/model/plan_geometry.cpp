#include "kivoffice/screens/model/plan_geometry.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "platform/geometry/curves.h"

PlanPoints GetArcPoints(const AcGePoint2d& start, const AcGePoint2d& centre, bool clockwise, double length,
                        int chords) {
    constexpr double kRounding = 1e-9; // must not put a second point on the end
    const AcGeVector2d spoke = start - centre;
    double angle = length / spoke.length();
    if (!std::isfinite(angle))
        return {start};
    if (angle > 2 * fullTurn) // a slip of the finger: further rounds would cost time and show nothing new
        angle = fullTurn + std::fmod(angle, fullTurn);
    const auto turned = [&](double by) {
        return centre + AcGeVector2d(spoke).rotateBy(clockwise ? -by : by);
    };
    const double step = fullTurn / 4 / std::max(chords, 1);
    PlanPoints points{start};
    for (int k = 1; k * step < angle - kRounding; ++k)
        points.push_back(turned(k * step));
    points.push_back(turned(angle));
    return points;
}

AcGePoint2d kiv_GetArcTangent(const AcGePoint2d& point, const AcGePoint2d& centre, bool clockwise) {
    constexpr double kAhead = 1000;
    return point + (point - centre).normal().perpVector() * (clockwise ? -kAhead : kAhead);
}

PlanPoints SubtractAtTwoEnds(const PlanPoints& points, double fromStart, double fromEnd) {
    std::vector<double> places{0};
    for (size_t i = 1; i < points.size(); ++i)
        places.push_back(places.back() + points[i].distanceTo(points[i - 1]));
    if (points.size() < 2 || fromStart + fromEnd + 1 >= places.back())
        return {};
    const auto pointAt = [&](double place) {
        const size_t i = std::upper_bound(places.begin() + 1, places.end() - 1, place) - places.begin();
        return points[i - 1] + (points[i] - points[i - 1]).normal() * (place - places[i - 1]);
    };
    const double lastPlace = places.back() - fromEnd;
    PlanPoints left{pointAt(fromStart)};
    for (size_t i = 0; i < points.size(); ++i) {
        if (places[i] > fromStart && places[i] < lastPlace)
            left.push_back(points[i]);
    }
    left.push_back(pointAt(lastPlace));
    return left;
}

PlanPoints parallelTo(const PlanPoints& points, double distance) {
    OutlineShape line = polygonThrough(points, false);
    const std::vector<Curve> moved = Curve{line}.offset(distance);
    PlanPoints parallel;
    if (!moved.empty() && moved.front().toOutline(line)) {
        for (const OutlineShape::Vertex& vertex : line.vertices)
            parallel.push_back(vertex.point);
    }
    return parallel;
}

std::vector<AcGePoint3d> PointsAtHeight(const PlanPoints& points, double z) {
    std::vector<AcGePoint3d> raised;
    for (const AcGePoint2d& point : points)
        raised.push_back({point.x, point.y, z});
    return raised;
}

ScreenCorner kiv_CaculateCornerArc(const AcGePoint2d& a0, const AcGePoint2d& a1, const AcGePoint2d& b0,
                                   const AcGePoint2d& b1, double thick, const AcGePoint2d& end) {
    constexpr int kChords = 4;
    constexpr double kStraightOn = 1e-6; // sine of a turn: a tangent comes from a bulge with a few digits
    const AcGeVector2d in = (a1 - a0).normal(), out = (b1 - b0).normal();
    const double sine = in.crossProduct(out);
    if (a0 == a1 || b0 == b1 || std::abs(sine) < kStraightOn)
        return {.start = end};

    const double turn = turnBetween(in, out);
    const AcGeVector2d outwards = in.perpVector() * (sine > 0 ? -thick : thick);
    ScreenCorner corner{.noCorner = false, .innerPt = end - outwards / 2};
    for (int k = 0; k <= kChords; ++k) {
        const AcGeVector2d spoke = AcGeVector2d(outwards).rotateBy(turn * k / kChords);
        corner.centreArc.push_back(corner.innerPt + spoke / 2);
        corner.outerArc.push_back(corner.innerPt + spoke);
    }
    corner.start = corner.centreArc.back();
    corner.outerPt = corner.outerArc.front() + in * (thick * std::tan(std::abs(turn) / 2));
    return corner;
}

static ScreenEnd endOfArc(const AcGePoint3d& end, const AcGePoint3d& centre, bool clockwise) {
    const AcGePoint2d inward = kiv_GetArcTangent(kiv_Point3dTo2d(end), kiv_Point3dTo2d(centre), clockwise);
    return {end, {inward.x, inward.y, end.z}};
}

ScreenEnd startOf(const SegUnit& unit) {
    return unit.isArc ? endOfArc(unit.startPt, unit.centerPt, unit.arcDir)
                      : ScreenEnd{unit.startPt, unit.endPt};
}

ScreenEnd finishOf(const SegUnit& unit) {
    return unit.isArc ? endOfArc(unit.endPt, unit.centerPt, !unit.arcDir)
                      : ScreenEnd{unit.endPt, unit.startPt};
}
