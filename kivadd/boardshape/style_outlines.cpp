#include "kivadd/boardshape/style_outlines.h"

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_makers.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double kSharp = -1;
constexpr double kQuarterArc = std::numbers::sqrt2 - 1; // bulge of a quarter circle

// A right-angled corner. One with a radius, even 0, gives two vertices.
struct Corner {
    AcGePoint2d point;
    double radius = kSharp;
};

// Begins behind the first corner and ends with its arc.
OutlineVertices roundedOutline(const std::vector<Corner>& corners) {
    OutlineVertices vertices;
    size_t n = corners.size();
    for (size_t i = 0; i < n; i++) {
        const auto& [point, radius] = corners[i];
        if (radius == kSharp) {
            vertices.push_back({point});
            continue;
        }
        AcGeVector2d in = (point - corners[(i + n - 1) % n].point).normal();
        AcGeVector2d out = (corners[(i + 1) % n].point - point).normal();
        double bulge = radius > 0 ? std::copysign(kQuarterArc, in.crossProduct(out)) : 0;
        vertices.push_back({point - in * radius, bulge});
        vertices.push_back({point + out * radius});
    }
    if (corners[0].radius != kSharp)
        std::rotate(vertices.begin(), vertices.begin() + 1, vertices.end());
    return vertices;
}

Curve closed(OutlineVertices vertices) { return AcDbPolyline(std::move(vertices), true).curve(); }

constexpr double kSquareMetre = 1e6;
constexpr double kMetre = 1e3;

// In square metres and metres; nothing of no curve.
void measure(const std::optional<Curve>& loop, double& area, double& circumference) {
    area = circumference = 0;
    if (!loop || !loop->area(area))
        return;
    area = std::abs(area) / kSquareMetre;
    circumference = loop->length() / kMetre;
}

// Without points for what is no outline.
BoardOutline pointsOf(const std::optional<Curve>& line, bool keepSize, double& length, double& width,
                      int arcSteps) {
    BoardOutline outline;
    std::vector<AcGePoint3d> points;
    if (!line || !contourPoints(*line, keepSize, length, width, arcSteps, points, outline.isVertex))
        return {};
    for (const AcGePoint3d& point : points)
        outline.points.push_back({point.x, point.y});
    return outline;
}

// Whether no edge of an outline is shorter than the bands take from it.
bool leavesRoom(const std::array<AcGePoint2d, 6>& outline, const std::array<AcGePoint2d, 6>& core) {
    for (size_t i = 0; i < outline.size(); i++) {
        const size_t next = (i + 1) % outline.size();
        if ((core[next] - core[i]).dotProduct(outline[next] - outline[i]) <= 0)
            return false;
    }
    return true;
}

} // namespace

OutlineVertices FilletRectOutline(double L, double W, const std::array<double, 4>& radii, double t) {
    return roundedOutline({{{t, t}, radii[0] - t},
                           {{L - t, t}, radii[1] - t},
                           {{L - t, W - t}, radii[2] - t},
                           {{t, W - t}, radii[3] - t}});
}

std::array<AcGePoint2d, 6> BossDeskCorners(double a, double b, double c, double ang, double t) {
    double angle = ang * std::numbers::pi / 180;
    AcGeVector2d across{std::cos(angle), std::sin(angle)}; // along the end edge of the return
    AcGeVector2d back = across.perpVector();               // from there back to the straight part
    double bottom = c * across.x, top = bottom + a;
    AcGePoint2d inner = AcGePoint2d{b + c * across.y, 0} + (across + back) * t;
    AcGePoint2d outer = AcGePoint2d{b + c * across.y, 0} + across * (a - t) + back * t;
    auto meet = [&](const AcGePoint2d& from, double y) { return from + back * ((y - from.y) / back.y); };
    return {{{t, bottom + t}, meet(inner, bottom + t), inner, outer, meet(outer, top - t), {t, top - t}}};
}

OutlineVertices BossDeskOutline(double a, double b, double c, double ang, double t) {
    auto p = BossDeskCorners(a, b, c, ang, t);
    return roundedOutline(
        {{p[0], kTinyArc}, {p[1]}, {p[2], kTinyArc}, {p[3], kTinyArc}, {p[4]}, {p[5], kTinyArc}});
}

OutlineVertices PillarSideOutline(double L, double W, double a, double b, double c, double r, double t) {
    return roundedOutline({{{t, 0}},
                           {{L - t, 0}},
                           {{L - t, W}},
                           {{t, W}},
                           {{t, W - a}},
                           {{c, W - a}, r},
                           {{c, b}, r},
                           {{t, b}}});
}

std::optional<Curve> BoardStyle::outlineWithin(double t) const {
    const std::optional<Curve> whole = outline();
    const std::vector<Curve> inner = whole ? whole->offset(-t) : std::vector<Curve>();
    return inner.size() == 1 ? std::optional(inner[0]) : std::nullopt;
}

BoardOutline BoardStyle::bandedOutline(double& length, double& width, double thickness) {
    constexpr int kArcSteps = 20;
    double L = length, W = width; // the board takes what the style makes of them when it is rebuilt
    fitTo(L, W, thickness);
    BoardOutline banded = pointsOf(outline(), true, L, W, kArcSteps);
    banded.bands = bands();
    return banded;
}

void BoardStyle::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    measure(outlineWithin(useT ? t : 0), area, circumference);
}

void BoardStyle::GetStyleLineId(AcDbObjectId& line) { line = drawHidden(outline()); }
void BdSty_RandomSect::GetStyleLineId(AcDbObjectId& line) { line = drawHidden(drawn); }

std::optional<Curve> RectangleStyle::outline() const { return outlineWithin(0); }

std::optional<Curve> RectangleStyle::outlineWithin(double t) const {
    const Curve within{polygonThrough({{t, t}, {L - t, t}, {L - t, W - t}, {t, W - t}}, true)};
    return std::min(L, W) > 2 * t ? std::optional(within) : std::nullopt;
}

BoardOutline RectangleStyle::bandedOutline(double& length, double& width, double) {
    BoardOutline banded = BoardOutline::rectangle(length, width);
    banded.bands = bands();
    return banded;
}

std::optional<Curve> BdSty_Circle::outline() const { return closed({{{radius, 0}, 1}, {{-radius, 0}, 1}}); }

std::optional<Curve> BdSty_Circle::outlineWithin(double t) const {
    const Curve circle{ArcShape{{radius, radius, 0}, AcGeVector3d::kZAxis, radius - t}};
    return t < radius ? std::optional(circle) : std::nullopt;
}

std::unique_ptr<AcDbPolyline> BdSty_Circle::GetBaseLinePtr(double t) const {
    return std::make_unique<AcDbPolyline>(OutlineVertices{{{t, radius}, 1}, {{2 * radius - t, radius}, 1}},
                                          true);
}

std::optional<Curve> BdSty_FilletRect::outline() const { return outlineWithin(0); }

// A short arc is left of a corner that is no rounder than the band is wide.
std::optional<Curve> BdSty_FilletRect::outlineWithin(double t) const {
    constexpr double kSame = 1e-10;
    if (std::min(L, W) <= 2 * t)
        return {};
    BdSty_FilletRect fitted = *this;
    fitted.AssertDataValid();
    std::array radii{fitted.radius1, fitted.radius2, fitted.radius3, fitted.radius4};
    const bool sharpOrRounder = std::ranges::all_of(radii, [t](double r) { return r == 0 || r > t; });
    for (double& radius : radii)
        radius = radius > 0 && radius - t < kSame ? t + kTinyArc : std::max(radius, t);
    // A rounding of the whole width ends in the band of the next edge.
    if (t > 0 && sharpOrRounder && std::ranges::max(radii) + t > std::min(L, W))
        return BoardStyle::outlineWithin(t);
    return closed(FilletRectOutline(L, W, radii, t));
}

void BdSty_FilletRect::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    double unused;
    BoardStyle::GetAreaCircum(0, unused, circumference, false);
    BoardStyle::GetAreaCircum(t, area, unused, useT);
}

std::optional<Curve> BdSty_BossDesk::outline() const { return outlineWithin(0); }

std::optional<Curve> BdSty_BossDesk::outlineWithin(double t) const {
    const bool hasRoom = leavesRoom(BossDeskCorners(a, b, c, ang, 0), BossDeskCorners(a, b, c, ang, t));
    return hasRoom ? std::optional(closed(BossDeskOutline(a, b, c, ang, t))) : std::nullopt;
}

void BdSty_BossDesk::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    const auto corners = BossDeskCorners(a, b, c, ang, useT ? t : 0);
    measure(Curve{polygonThrough({corners.begin(), corners.end()}, true)}, area, circumference);
}

std::optional<Curve> BdSty_Ellipse::outline() const { return outlineWithin(0); }

std::optional<Curve> BdSty_Ellipse::outlineWithin(double t) const {
    const double x = L / 2 - t, y = W / 2 - t;
    if (x <= 0 || y <= 0)
        return {};
    const AcGeVector3d major = x > y ? AcGeVector3d{x, 0, 0} : AcGeVector3d{0, y, 0};
    return Curve{
        EllipseShape{{L / 2, W / 2, 0}, AcGeVector3d::kZAxis, major, std::min(x, y) / std::max(x, y)}};
}

// Its ends of length count as corners.
BoardOutline BdSty_Ellipse::bandedOutline(double& length, double& width, double) {
    constexpr int kSteps = 20;
    BoardOutline outline{.bands = bands()};
    for (int i = 0; i <= kSteps; i++) {
        const double angle = i % kSteps * 2 * std::numbers::pi / kSteps;
        outline.points.push_back({length / 2 * (1 + std::cos(angle)), width / 2 * (1 + std::sin(angle))});
        outline.isVertex.push_back(i % (kSteps / 2) == 0);
    }
    return outline;
}

void BdSty_Ellipse::GetAreaCircum(double, double& area, double& circumference, bool) {
    BoardStyle::GetAreaCircum(0, area, circumference, false);
}

std::optional<Curve> BdSty_PillarSide::outline() const {
    return closed(PillarSideOutline(L, W, a, b, c, r, 0));
}

void BdSty_PillarSide::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    double e = useT ? t : 0;
    area = ((L - 2 * e) * W - (W - a - b) * (c - e)) / kSquareMetre;
    circumference = (a + b + W) / kMetre; // of the edges with a band
}

BoardOutline BdSty_Random::bandedOutline(double& length, double& width, double) {
    return pointsOf(drawn, SameSize, length, width, ArcNum);
}

void BdSty_Random::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    double length = L, width = W;
    const auto inwards = useT && t > 0 ? std::optional(t) : std::nullopt;
    const auto path = drawn ? bandPath(*drawn, false, length, width, inwards, ArcNum) : nullptr;
    measure(path ? std::optional(path->curve()) : std::nullopt, area, circumference);
}
