#include "app/cover.h"

#include "platform/solids/shapes.h"

namespace {

// Where a straight line meets the plane of a triangle.
struct Meeting {
    bool isInside = false; // of the triangle, or on its edge
    double distance = 0;
};

Meeting meet(const AcGeVector3d& from, const AcGeVector3d& ray, const AcGeVector3d& a,
             const AcGeVector3d& b) {
    constexpr double kEdgeOn = 1e-9, kOnEdge = 1e-5;
    const AcGeVector3d across = ray.crossProduct(b), side = from.crossProduct(a);
    const double scale = a.dotProduct(across), lengthA = a.length(), lengthB = b.length();
    if (std::abs(scale) <= kEdgeOn * lengthA * lengthB)
        return {};
    const double u = from.dotProduct(across) / scale, v = ray.dotProduct(side) / scale;
    const double least = -kOnEdge / std::min(lengthA, lengthB);
    return {u >= least && v >= least && 1 - u - v >= least, b.dotProduct(side) / scale};
}

} // namespace

Cover::Cover(const AcGePoint3d& point, const AcGeVector3d& right, const AcGeVector3d& up, double reach)
    : view(AcGeMatrix3d().setCoordSystem(point, right, up, right.crossProduct(up)).inverse()), reach(reach) {}

void Cover::add(const Look& look) {
    for (const auto& [picture, place] : look.parts) {
        const AcGeMatrix3d toView = view * place;
        for (const auto& [paint, surface] : picture->surfaces) {
            if (!paint.isLit || paint.isGlass)
                continue;
            std::vector<AcGePoint3d> points;
            for (const AcGePoint3d& point : surface.points)
                points.push_back(toView * point);
            for (size_t i = 0; i < surface.triangles.size(); i += 3) {
                const AcGePoint3d &p = points[surface.triangles[i]], &q = points[surface.triangles[i + 1]],
                                  &r = points[surface.triangles[i + 2]];
                const auto [left, right] = std::minmax({p.x, q.x, r.x});
                const auto [below, above] = std::minmax({p.y, q.y, r.y});
                if (left < reach && right > -reach && below < reach && above > -reach)
                    triangles.push_back(
                        {p, q - p, r - p, (q - p).crossProduct(r - p).normal(), left, right, below, above});
            }
        }
    }
}

bool Cover::covers(const AcGePoint3d& place) const {
    return std::ranges::any_of(triangles, [&](const Triangle& each) {
        if (place.x < each.left - kClear || place.x > each.right + kClear || place.y < each.below - kClear ||
            place.y > each.above + kClear)
            return false;
        const Meeting front = meet(place - each.corner, AcGeVector3d::kZAxis, each.a, each.b);
        return front.isInside && front.distance > kClear;
    });
}

// What lies on a surface is seen when that is, right beside it: there it may be the edge of what is behind.
bool Cover::hides(const AcGePoint3d& point) const {
    constexpr double kBeside = 0.02;
    const AcGePoint3d place = view * point;
    bool isOnSurface = false;
    for (const Triangle& each : triangles) {
        if (std::abs((place - each.corner).dotProduct(each.normal)) > kClear)
            continue;
        const Meeting foot = meet(place - each.corner, each.normal, each.a, each.b);
        if (!foot.isInside)
            continue;
        isOnSurface = true;
        for (const auto& [a, b] : {std::pair(0.1, 0.1), {0.1, 0.8}, {0.8, 0.1}}) {
            const AcGeVector3d inwards = each.corner + each.a * a + each.b * b - place;
            if (!covers(place + inwards * std::min(kBeside / inwards.length(), 0.5)))
                return false;
        }
    }
    return isOnSurface || covers(place);
}
