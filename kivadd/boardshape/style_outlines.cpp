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

// Of a closed chain of points, in square metres and metres.
void measure(const std::vector<AcGePoint2d>& points, double& area, double& circumference) {
    const Curve loop{polygonThrough(points, true)};
    area = 0;
    loop.area(area);
    area = std::abs(area) / kSquareMetre;
    circumference = loop.length() / kMetre;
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

std::optional<Curve> BoardStyle::outline() {
    return Curve{polygonThrough({{0, 0}, {L, 0}, {L, W}, {0, W}}, true)};
}

void BoardStyle::GetStyleLineId(AcDbObjectId& line) { line = drawHidden(outline()); }
void DrawnStyle::GetStyleLineId(AcDbObjectId& line) { line = drawHidden(drawn); }

void BoardStyle::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    const double e = useT ? t : 0;
    area = (L - 2 * e) * (W - 2 * e) / kSquareMetre;
    circumference = 2 * (L + W - 4 * e) / kMetre;
}

std::optional<Curve> BdSty_Circle::outline() { return closed({{{radius, 0}, 1}, {{-radius, 0}, 1}}); }

void BdSty_Circle::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    double r = radius - (useT ? t : 0);
    area = r * r * std::numbers::pi / kSquareMetre;
    circumference = 2 * std::numbers::pi * r / kMetre;
}

std::optional<Curve> BdSty_FilletRect::outline() {
    AssertDataValid();
    return closed(FilletRectOutline(L, W, {radius1, radius2, radius3, radius4}, 0));
}

void BdSty_FilletRect::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    AssertDataValid();
    double e = useT ? t : 0, sum = 0;
    area = (W - 2 * e) * (L - 2 * e);
    for (double r : {radius1, radius2, radius3, radius4}) {
        sum += r;
        if (r > e)
            area -= (r - e) * (r - e) * (1 - std::numbers::pi / 4);
    }
    area /= kSquareMetre;
    circumference = (2 * (L + W - sum) + std::numbers::pi / 2 * sum) / kMetre;
}

std::optional<Curve> BdSty_BossDesk::outline() { return closed(BossDeskOutline(a, b, c, ang, 0)); }

void BdSty_BossDesk::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    auto corners = BossDeskCorners(a, b, c, ang, useT ? t : 0);
    measure({corners.begin(), corners.end()}, area, circumference);
}

std::optional<Curve> BdSty_Ellipse::outline() {
    bool lying = W < L;
    AcGeVector3d major = lying ? AcGeVector3d{L / 2, 0, 0} : AcGeVector3d{0, W / 2, 0};
    return Curve{EllipseShape{{L / 2, W / 2, 0}, AcGeVector3d::kZAxis, major, lying ? W / L : L / W}};
}

void BdSty_Ellipse::GetAreaCircum(double, double& area, double& circumference, bool) {
    double major = std::max(L, W) / 2, minor = std::min(L, W) / 2;
    area = std::numbers::pi * major * minor / kSquareMetre;
    double flat = major > 0 ? minor / major : 1;
    circumference = 4 * major * std::comp_ellint_2(std::sqrt(1 - flat * flat)) / kMetre;
}

std::optional<Curve> BdSty_PillarSide::outline() { return closed(PillarSideOutline(L, W, a, b, c, r, 0)); }

void BdSty_PillarSide::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    double e = useT ? t : 0;
    area = ((L - 2 * e) * W - (W - a - b) * (c - e)) / kSquareMetre;
    circumference = (a + b + W) / kMetre; // of the edges with a band
}

void BdSty_Random::GetAreaCircum(double t, double& area, double& circumference, bool useT) {
    area = circumference = 0;
    double length = L, width = W;
    const auto inwards = useT && t > 0 ? std::optional(t) : std::nullopt;
    const auto path = drawn ? bandPath(*drawn, false, length, width, inwards, ArcNum) : nullptr;
    if (!path)
        return;
    std::vector<AcGePoint2d> points;
    for (const AcGePoint3d& point : path->points(1))
        points.push_back({point.x, point.y});
    measure(points, area, circumference);
}

namespace {

// Its ends of length count as corners.
BoardOutline ellipseOutline(double L, double W) {
    constexpr int kSteps = 20;
    BoardOutline outline;
    for (int i = 0; i <= kSteps; i++) {
        const double angle = i % kSteps * 2 * std::numbers::pi / kSteps;
        outline.points.push_back({L / 2 * (1 + std::cos(angle)), W / 2 * (1 + std::sin(angle))});
        outline.isVertex.push_back(i % (kSteps / 2) == 0);
    }
    return outline;
}

} // namespace

BoardOutline outlineForBands(Kiv::Board_Style style, tagBoardStyleData& data, double& length, double& width,
                             double thickness) {
    using enum Kiv::Board_Style;
    if (style == Rectangle || style == RandomSect || style == Dwg || hasHandle(style)) {
        BoardOutline box = BoardOutline::rectangle(length, width);
        box.bands = style == RandomSect || style == Dwg ? BoardOutline::None : BoardOutline::OnEdges;
        return box;
    }
    BoardOutline outline;
    if (style == Ellipse) {
        outline = ellipseOutline(length, width);
    } else {
        constexpr int kArcSteps = 20;
        const bool isDrawn = style == Random;
        BoardStyle& shape = *data.Object(style);
        double L = length, W = width; // the board takes what the style makes of them when it is rebuilt
        shape.fitTo(L, W, thickness);
        const std::optional<Curve> line = shape.outline();
        std::vector<AcGePoint3d> points;
        L = length, W = width;
        if (!line || !contourPoints(*line, !isDrawn || data.random.SameSize, L, W,
                                    isDrawn ? data.random.ArcNum : kArcSteps, points, outline.isVertex))
            return {};
        if (isDrawn)
            length = L, width = W;
        for (const AcGePoint3d& point : points)
            outline.points.push_back({point.x, point.y});
    }
    outline.bands = style == PillarSide          ? BoardOutline::OnSides
                    : isIn(kClosedCurves, style) ? BoardOutline::AllRound
                                                 : BoardOutline::OnEdges;
    return outline;
}
