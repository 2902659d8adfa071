#include "kivcabinet/generation/generation.h"

#include "kivadd/shell/picking/picking.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/editor/answers.h"

namespace {

constexpr double kOnTheLine = 0.01; // plans are written with few decimals

// Above zero to the right of the line.
double distanceInFront(const WallLine& line, const AcGePoint3d& point) {
    return (point - line.start).dotProduct(line.toRoom());
}

bool isBetweenEnds(const WallLine& line, const AcGePoint3d& point) {
    const double place = line.placeOf(point);
    return place > -kOnTheLine && place < line.placeOf(line.end) + kOnTheLine;
}

bool askWallPoints(std::vector<AcGePoint3d>& points) {
    constexpr int kYellow = 2;
    AcGePoint3d from, to;
    if (acedGetPoint("\n起點:", from) != RTNORM)
        return false;
    for (;; from = to) {
        from.z = 0;
        points.push_back(from);
        if (const PromptResult answer = acedGetPoint("\n到:", to, &from); answer != RTNORM)
            return answer == RTNONE;
        kiv_GR_Draw(LineChain::Joined, {from, to}, kYellow);
    }
}

// The wall that a point is judged by: the first one, unless another stands between its start and the point.
WallLine wallFacing(const std::vector<AcGePoint3d>& points, const AcGePoint3d& side) {
    const WallLine sight{points[0], side};
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        const WallLine wall{points[i], points[i + 1]};
        const std::optional<AcGePoint3d> crossing = sight.meet(wall);
        if (crossing && isBetweenEnds(sight, *crossing) && isBetweenEnds(wall, *crossing))
            return wall;
    }
    return {points[0], points[1]};
}

void dropRepeatedPoints(std::vector<AcGePoint3d>& points) {
    const auto repeated = std::ranges::unique(
        points, [](const AcGePoint3d& a, const AcGePoint3d& b) { return a.distanceTo(b) < kOnTheLine; });
    points.erase(repeated.begin(), repeated.end());
}

void dropStraightCorners(std::vector<AcGePoint3d>& points) {
    for (size_t i = 0; i + 2 < points.size();) {
        if (std::abs(distanceInFront({points[i], points[i + 1]}, points[i + 2])) < kOnTheLine ||
            std::abs(distanceInFront({points[i], points[i + 2]}, points[i + 1])) < kOnTheLine)
            points.erase(points.begin() + i + 1);
        else
            ++i;
    }
    dropRepeatedPoints(points); // of a wall that was walked there and back
}

} // namespace

bool PickRunOutline(std::vector<AcGePoint3d>& outline) {
    const KeepingLevel onFloor;
    std::vector<AcGePoint3d> points;
    if (!askWallPoints(points))
        return false;
    dropRepeatedPoints(points);
    AcGePoint3d side;
    double distance = 0;
    const auto ask = [&] { return acedGetPoint("\n櫥柜方向:", side) == RTNORM && points.size() >= 2; };
    const auto faultOf = [&] {
        side.z = 0;
        distance = distanceInFront(wallFacing(points, side), side);
        return std::abs(distance) < kOnTheLine ? "這一點在牆線上, 看不出櫥柜在哪一邊." : "";
    };
    if (!askUntilFit(ask, faultOf) || std::abs(distance) < kOnTheLine)
        return false;
    if (distance < 0)
        std::ranges::reverse(points);
    dropStraightCorners(points);
    outline = points;
    return outline.size() >= 2;
}
