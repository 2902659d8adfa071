/*
 * Tells whether a section swept along a flat path would run into itself, and builds such a sweep
 * from straight pieces. Both turn the path into legs that know the turns at their ends; from these
 * follow a leg's length at either rim of the section and the planes of its mitres. For the
 * building, tight bends are first thinned out, then each leg is swept too long, cut at its mitres
 * and united with the rest.
 */
#include "platform/solids/tight_sweeps.h"

#include "platform/geometry/curves.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kSharpest = 4; // tangent of half the turn up to which a corner is mitred: some 150 degrees

// How far the section reaches from the path: left is below 0 for what lies to the left, height is
// the greater reach up or down.
struct Width {
    double left, right, height;

    explicit Width(const AcDbRegion& section) {
        AcDbExtents extents;
        section.getGeomExtents(extents);
        left = extents.minPoint.x;
        right = extents.maxPoint.x;
        height = std::max(std::abs(extents.minPoint.z), std::abs(extents.maxPoint.z));
    }
};

// A straight part of the path. What is to the right of it is shorter by the turns, their tangents of half the
// angle, above 0 to the right.
struct Leg {
    AcGePoint2d start;
    AcGeVector2d way;
    double length = 0;
    double startTurn = 0, endTurn = 0;

    AcGeVector2d right() const { return way.perpVector() * -1; }
    bool vanishes(const Width& width) const {
        constexpr double kShortest = 1e-6;
        return lengthAt(width.left) < kShortest || lengthAt(width.right) < kShortest;
    }
    // A right turn takes from what lies right and adds to what lies left: between two right-angled
    // right turns, tangent 1 each, a leg of 5 keeps 5 - 1 * 2 = 3 at 1 to the right.
    double lengthAt(double toRight) const { return length - toRight * (startTurn + endTurn); }
    AcGePoint2d startAt(double toRight) const {
        return start + right() * toRight + way * (toRight * startTurn);
    }
};

bool comesBack(const std::vector<AcGePoint2d>& path) {
    return path.size() > 2 && path.front().isEqualTo(path.back(), {1e-6, 0});
}

std::vector<Leg> legsOf(const std::vector<AcGePoint2d>& path) {
    std::vector<Leg> legs;
    for (size_t i = 1; i < path.size(); i++) {
        const AcGeVector2d way = path[i] - path[i - 1];
        if (!path[i].isEqualTo(path[i - 1]))
            legs.push_back({path[i - 1], way.normal(), way.length()});
    }
    // In a path that comes back, the first leg has a corner too, with the last one; otherwise both
    // outer ends keep turn 0 and stay square.
    for (size_t i = comesBack(path) ? 0 : 1; i < legs.size(); i++) {
        Leg &leg = legs[i], &before = legs[i > 0 ? i - 1 : legs.size() - 1];
        const double cosine = 1 + before.way.dotProduct(leg.way);
        const double sine = -before.way.crossProduct(leg.way);
        // Sine over 1 + cosine is the tangent of half the angle. A leg that goes straight back has
        // none and gets a value that counts as too sharp.
        leg.startTurn = before.endTurn = cosine > 0 ? sine / cosine : 2 * kSharpest;
    }
    return legs;
}

// Cuts off what lies on the far side of an upright plane.
void cutOff(AcDb3dSolid& solid, const AcGePoint2d& onPlane, const AcGeVector2d& farWay, double size) {
    const AcGeVector3d out = AcGeVector3d{farWay.x, farWay.y, 0}.normal();
    const AcGePoint3d middle = AcGePoint3d{onPlane.x, onPlane.y, 0} + out * (size / 2);
    AcDb3dSolid block;
    if (block.createBox(size, size, size) &&
        block.transformBy(AcGeMatrix3d().setCoordSystem(middle, out, AcGeVector3d::kZAxis.crossProduct(out),
                                                        AcGeVector3d::kZAxis)))
        solid.booleanOper(AcDb::kBoolSubtract, block);
}

std::unique_ptr<AcDb3dSolid> sweepLeg(const AcDbRegion& section, const Leg& leg, const Width& width) {
    // As far as the corners reach on their outer sides.
    auto beyond = [&](double turn) {
        // With a section from -1 to 2, a right-angled right turn needs max(0, 1, -2) = 1 more, for
        // the left rim. Too sharp a corner is not mitred and gets nothing.
        return std::abs(turn) < kSharpest ? std::max({0.0, -width.left * turn, -width.right * turn}) : 0.0;
    };
    const double before = beyond(leg.startTurn), after = beyond(leg.endTurn);
    const AcGePoint2d start = leg.start + leg.way * -before, end = leg.start + leg.way * (leg.length + after);

    const auto region = std::unique_ptr<AcDbRegion>(static_cast<AcDbRegion*>(section.copy().release()));
    const AcGeVector2d right = leg.right();
    region->transformBy(AcGeMatrix3d().setCoordSystem({start.x, start.y, 0}, {right.x, right.y, 0},
                                                      {leg.way.x, leg.way.y, 0}, AcGeVector3d::kZAxis));
    auto solid = std::make_unique<AcDb3dSolid>();
    if (!solid->extrudeAlongPath(*region, AcDbLine({start.x, start.y, 0}, {end.x, end.y, 0})))
        return nullptr;

    const double size = 4 * (start.distanceTo(end) + width.right - width.left + width.height);
    auto mitre = [&](const AcGePoint2d& corner, double turn, double side) {
        // Way and right times turn add up to the direction halfway between the ways of both legs,
        // which is square to the mitre; side makes it point out of the leg.
        if (turn != 0 && std::abs(turn) < kSharpest)
            cutOff(*solid, corner, (leg.way + right * (side * turn)) * side, size);
    };
    mitre(leg.start, leg.startTurn, -1);
    mitre(leg.start + leg.way * leg.length, leg.endTurn, 1);
    return solid;
}

// Round bends that are tighter than the section are taken in fewer steps: thin pieces take long to unite.
std::vector<AcGePoint2d> inFewSteps(const std::vector<AcGePoint2d>& path, const Width& width) {
    constexpr double kStep = std::numbers::pi / 8 + 1e-6;
    const std::vector<Leg> legs = legsOf(path);
    std::vector<AcGePoint2d> corners;
    double turned = 0;
    for (size_t i = 0; i < legs.size(); i++) {
        turned += 2 * std::atan(std::abs(legs[i].startTurn));
        // A corner goes only while both legs at it vanish and at most 22.5 degrees have gathered
        // since the last one kept: of steps of 10 degrees, two are left out and the third stays.
        if (i > 0 && turned <= kStep && legs[i - 1].vanishes(width) && legs[i].vanishes(width))
            continue;
        corners.push_back(legs[i].start);
        turned = 0;
    }
    corners.push_back(path.back());
    return corners;
}

} // namespace

bool SweepMeetsItself(const AcDbRegion& section, const std::vector<AcGePoint2d>& path) {
    const std::vector<Leg> legs = legsOf(path);
    const Width width(section);
    auto isTight = [&](const Leg& leg) {
        return leg.vanishes(width) || std::abs(leg.startTurn) >= kSharpest;
    };
    if (std::ranges::any_of(legs, isTight))
        return true;
    auto edge = [&](double side) {
        OutlineShape line;
        for (const Leg& leg : legs)
            line.vertices.push_back({leg.startAt(side)});
        const Leg& last = legs.back();
        line.vertices.push_back({last.startAt(side) + last.way * last.lengthAt(side)});
        return line;
    };
    OutlineShape left = edge(width.left), right = edge(width.right);
    // The rims of a closed path are two separate loops. Those of an open one are joined at the
    // ends into one outline, so that a crossing of left with right shows too.
    if (comesBack(path))
        return crossesItself(left) || crossesItself(right);
    left.vertices.insert(left.vertices.end(), right.vertices.rbegin(), right.vertices.rend());
    left.closed = true;
    return crossesItself(left);
}

std::unique_ptr<AcDb3dSolid> SweepInPieces(const AcDbRegion& section, const std::vector<AcGePoint2d>& path) {
    const Width width(section);
    std::unique_ptr<AcDb3dSolid> whole;
    // A leg that can't be swept is left out; the result is null when none can.
    for (const Leg& leg : legsOf(inFewSteps(path, width))) {
        auto piece = sweepLeg(section, leg, width);
        if (whole && piece)
            whole->booleanOper(AcDb::kBoolUnite, *piece);
        else if (piece)
            whole = std::move(piece);
    }
    return whole;
}
