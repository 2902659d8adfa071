/*
 * Works out direction, containment, triangles, bounds and arc bulges for loops of points.
 * Direction, containment and triangles rest on signed cross products or turning angles, whose sign
 * tells left from right, and one small tolerance decides what counts as zero there. No state is
 * kept between calls; results beyond the return value go to the caller's references.
 */
#include "kivadd/shell/drawing/plane_geometry.h"

#include "platform/drawing/curve_entities.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"

#include <deque>

namespace {

constexpr double kNear = 1e-10;

// Twice the area on the left of the loop; below zero when that lies on its right.
template <class Point> double twiceArea(const std::vector<Point>& loop) {
    double sum = 0;
    for (size_t i = 0; i < loop.size(); i++) {
        // Seen from the first point: far from the origin the products would swallow small loops.
        const auto a = loop[i] - loop[0], b = loop[(i + 1) % loop.size()] - loop[0];
        // For the unit square, counter-clockwise from (0,0), the terms are 0, 1, 1 and 0, so the
        // sum is 2. A repeated first point adds nothing.
        sum += a.x * b.y - b.x * a.y;
    }
    return sum;
}

} // namespace

LoopSide kiv_PointInRegion(const std::vector<AcGePoint2d>& loop, const AcGePoint2d& point) {
    double turned = 0; // by somebody at the point whose eyes follow the loop
    for (size_t i = 1; i < loop.size(); i++) {
        const AcGeVector2d from = loop[i - 1] - point, to = loop[i] - point;
        // Comes before the turn, which has no direction to go by when the point is a corner. Both
        // ends are relative to the point, so the distance is measured to the origin.
        if (AcGeLineSeg3d{{from.x, from.y}, {to.x, to.y}}.distanceTo({}) <= kNear)
            return LoopSide::OnEdge;
        turned += turnBetween(from, to);
    }
    if (!loop.empty() && std::abs(turned) <= kNear)
        return LoopSide::Outside;
    // One full turn, either way, is inside. A loop that winds round twice sums to 4 pi and stays
    // undecided, as does an empty one.
    const bool once = std::abs(std::abs(turned) - 2 * std::numbers::pi) <= kNear;
    return once ? LoopSide::Inside : LoopSide::Undecided;
}

int kiv_LoopDirection(const std::vector<AcGePoint2d>& loop) { return twiceArea(loop) > kNear ? 1 : -1; }
int ChainOrientation(const std::vector<AcGePoint3d>& loop) { return twiceArea(loop) > kNear ? 1 : -1; }

int kiv_LoopDirection(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbPolyline> line(id);
    if (!line || line->vertices.empty())
        return 0;
    // In its own plane. Arcs count: a circle has no other area.
    constexpr int kArcSteps = 16;
    return ChainOrientation(
        Curve{OutlineShape{std::get<OutlineShape>(line->curve().shape).vertices, line->closed}}.points(
            kArcSteps));
}

// Cuts off one corner after the other, as long as no other corner lies in the triangle.
void kiv_Triangulate(const std::vector<AcGePoint3d>& loop, std::vector<AcGePoint3d>& vertices,
                     std::vector<int>& faces) {
    std::deque<AcGePoint3d> rest(loop.begin(), loop.end());
    vertices.clear();
    faces.clear();
    if (rest.size() > 1 && rest.front() == rest.back())
        rest.pop_back();

    AcGeVector3d up;
    // The sum is twice the area as a vector, so "up" points to the side from which the loop runs
    // counter-clockwise. Convex corners then turn positive whichever way the loop was given.
    for (size_t i = 2; i < rest.size(); i++)
        up += (rest[i - 1] - rest[0]).crossProduct(rest[i] - rest[0]);
    if (up.isZeroLength())
        return;
    up.normalize();

    const auto turn = [&](const AcGePoint3d& a, const AcGePoint3d& b, const AcGePoint3d& c) {
        return (b - a).crossProduct(c - b).dotProduct(up);
    };
    const auto number = [&](const AcGePoint3d& corner) {
        const auto found = std::find(vertices.begin(), vertices.end(), corner);
        // Computed before push_back, which may invalidate the iterator.
        const int place = int(found - vertices.begin()) + 1;
        if (found == vertices.end())
            vertices.push_back(corner);
        return place;
    };

    for (size_t passedOver = 0; rest.size() > 2 && passedOver < rest.size();) {
        const AcGePoint3d a = rest[0], b = rest[1], c = rest[2];
        const bool straight = std::abs(turn(a, b, c)) <= kNear;
        const bool free = std::none_of(rest.begin() + 3, rest.end(), [&](const AcGePoint3d& p) {
            // A corner on the new edge from c to a blocks the cut too; one that coincides with a
            // or c does not.
            return !(p == a) && !(p == c) && turn(a, b, p) > kNear && turn(b, c, p) > kNear &&
                   turn(c, a, p) >= -kNear;
        });
        if (!straight && (turn(a, b, c) < 0 || !free)) {
            // Tries the next corner. A full round without a cut ends the loop and keeps the
            // triangles found so far.
            rest.push_back(a);
            rest.pop_front();
            passedOver++;
            continue;
        }
        if (!straight) {
            // Numbered from c back to a, so the first triangle reads 3, 2, 1, 0. The other half of
            // a square then becomes 3, 1, 4, 0.
            const int third = number(c), second = number(b), first = number(a);
            faces.insert(faces.end(), {first, second, third, 0});
        }
        rest.erase(rest.begin() + 1);
        passedOver = 0;
    }
}

std::vector<AcGePoint3d> kiv_GetOutRect(const std::vector<AcGePoint3d>& points, double& sizeX,
                                        double& sizeY) {
    // The sizes keep their old values here.
    if (points.size() < 3)
        return {};
    AcDbExtents box;
    for (const AcGePoint3d& point : points)
        box.addPoint(point);
    const AcGePoint3d &min = box.minPoint, &max = box.maxPoint;
    sizeX = max.x - min.x;
    sizeY = max.y - min.y;
    return {{min.x, min.y}, {min.x, max.y}, {max.x, max.y}, {max.x, min.y}, {min.x, min.y}};
}

double BulgeThrough(const AcGePoint3d* first, const AcGePoint3d* last) {
    constexpr double kEven = 1e-6;
    auto step = [](const AcGePoint3d* p) { return AcGeVector2d{p[1].x - p[0].x, p[1].y - p[0].y}; };
    if (last - first < 2)
        return 0;
    const AcGeVector2d start = step(first);
    const double angle = turnBetween(start, step(first + 1));
    for (const AcGePoint3d* p = first + 1; p != last; p++) {
        // A ratio of lengths, so that the tolerance does not depend on the scale.
        if (std::abs(step(p).length() / start.length() - 1) > kEven ||
            std::abs(turnBetween(step(p - 1), step(p)) - angle) > kEven)
            return 0;
    }
    // Two steps of 45 degrees make a quarter circle: tan(90 / 4) is about 0.414.
    return std::tan((last - first) * angle / 4);
}
