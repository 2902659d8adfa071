/*
 * Sweeps a polygon along a path through space and builds the faces from corner points itself. The
 * path becomes stretches without gaps; each gets a side and an up that keep the section upright,
 * then a ring of corners at either end. Stretches joined by mitres form one piece, a joint without
 * a mitre ends it, and the pieces are united last. Rings need the sides, and pieces need the
 * finished rings, so the order is fixed.
 */
#include "platform/solids/upright_sweeps.h"

#include "platform/geometry/plane_segments.h"
#include "platform/solids/faces.h"
#include "platform/solids/shapes.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"

#include <BRep_Builder.hxx>
#include <TopoDS_Compound.hxx>

#include <span>

namespace {

using Ring = std::vector<AcGePoint3d>; // the section at one place

// The section's x points along side and its y along up(). Corner k of start and corner k of end
// lie on the same edge.
struct Stretch {
    AcGePoint3d from, to;
    AcGeVector3d way, side;
    bool mitredToNext = false;
    Ring start, end;

    bool isUpright() const { return std::abs(way.z) > std::numbers::sqrt2 / 2; }
    bool isLevelOrPlumb() const { return std::min(std::abs(way.z), std::hypot(way.x, way.y)) < kShortest; }
    AcGeVector3d up() const { return way.crossProduct(side); }
};

std::vector<Stretch> stretchesOf(const std::vector<AcGePoint3d>& path) {
    std::vector<Stretch> legs;
    for (const AcGePoint3d& to : path) {
        const AcGePoint3d from = legs.empty() ? path.front() : legs.back().to;
        // Measured from the end of the last stretch kept, so short steps add up until they are
        // long enough, and no gap arises.
        if (from.distanceTo(to) > kClear)
            legs.push_back({from, to, (to - from).normal()});
    }
    return legs;
}

// A path that comes back after a step hangs upside down, so its side stays where it was.
bool findSides(std::vector<Stretch>& legs) {
    const auto leftOf = [](const Stretch& leg) {
        return AcGeVector3d::kZAxis.crossProduct(leg.way).normal();
    };
    const auto level = std::ranges::find_if_not(legs, &Stretch::isUpright);
    if (level == legs.end())
        return false;
    AcGeVector3d side = leftOf(*level);
    double sense = 1;
    for (size_t i = 0; i < legs.size(); ++i) {
        Stretch& leg = legs[i];
        if (!leg.isUpright()) {
            // On a path east, up and west, left of west is south, against the north carried along,
            // so sense becomes -1 and side stays north.
            if (i > 0 && legs[i - 1].isUpright())
                sense = leftOf(leg).dotProduct(side) < 0 ? -1 : 1;
            side = leftOf(leg) * sense;
        }
        leg.side = (side - leg.way * side.dotProduct(leg.way)).normal();
    }
    return true;
}

// Where the edges of a leg pass through a plane.
Ring ringOf(const Stretch& leg, const OutlineShape& section, const AcGePoint3d& onPlane,
            const AcGeVector3d& normal) {
    const AcGeVector3d up = leg.up();
    Ring ring;
    for (const OutlineShape::Vertex& corner : section.vertices) {
        const AcGeVector3d out = leg.side * corner.point.x + up * corner.point.y;
        // Slides the corner along the leg into the plane. On a leg along x with the normal (1, 1,
        // 0), a corner at (0, 1, 0) moves back by 1 / 1 = 1.
        ring.push_back(onPlane + out - leg.way * (out.dotProduct(normal) / leg.way.dotProduct(normal)));
    }
    return ring;
}

void cutJoint(Stretch& leg, Stretch& next, const OutlineShape& section, bool mitred) {
    leg.mitredToNext = mitred;
    if (mitred) {
        // One ring serves both legs, so that their faces meet without a gap. It is worked out from
        // the first leg, or from the next where the first is upright.
        leg.end = next.start = ringOf(leg.isUpright() ? next : leg, section, leg.to, leg.way + next.way);
    } else {
        leg.end = ringOf(leg, section, leg.to, leg.way);
        next.start = ringOf(next, section, leg.to, next.way);
    }
}

// Mitres all corners, and takes back those that leave nothing of an edge of a leg.
void cutEnds(std::vector<Stretch>& legs, const OutlineShape& section) {
    constexpr double kHairpin = -0.95; // cosine of a turn whose mitre would reach too far
    legs.front().start = ringOf(legs.front(), section, legs.front().from, legs.front().way);
    legs.back().end = ringOf(legs.back(), section, legs.back().to, legs.back().way);
    for (size_t i = 0; i + 1 < legs.size(); ++i)
        cutJoint(legs[i], legs[i + 1], section, legs[i].way.dotProduct(legs[i + 1].way) > kHairpin);

    // Each cut undoes the mitre that takes more from the short edge, so the loop comes to an end.
    // An edge on a leg of 1 that loses 0.8 at both ends has -0.6 left; with the far end cut square
    // it has 0.2.
    for (size_t i = 0; i < legs.size();) {
        Stretch& leg = legs[i];
        const auto length = [&](size_t k) { return (leg.end[k] - leg.start[k]).dotProduct(leg.way); };
        size_t k = 0;
        while (k < leg.start.size() && length(k) > kClear / 2)
            ++k;
        if (k == leg.start.size()) {
            ++i;
        } else if ((leg.start[k] - leg.from).dotProduct(leg.way) >
                   (leg.to - leg.end[k]).dotProduct(leg.way)) {
            // The leg before has a new end now and must be measured again. The first leg doesn't
            // get here: its start is square and takes nothing from an edge.
            --i;
            cutJoint(legs[i], leg, section, false);
        } else {
            cutJoint(leg, legs[i + 1], section, false);
        }
    }
}

// The rings lie one after another in corners, count to each: with 4 to a ring, a = 7 gives b = 4,
// c = 8 and d = 11. The first cap is listed backwards, so that it faces out against the way.
TopoDS_Shape mitredPiece(std::span<const Stretch> legs) {
    Ring corners = legs.front().start;
    const size_t count = corners.size();
    std::vector<std::vector<size_t>> faces(2);
    for (size_t k = 0; k < count; ++k) {
        faces[0].push_back(count - 1 - k);
        faces[1].push_back(legs.size() * count + k);
    }
    for (const Stretch& leg : legs)
        corners.insert(corners.end(), leg.end.begin(), leg.end.end());
    for (size_t a = 0; a < legs.size() * count; ++a) {
        const size_t b = a - a % count + (a + 1) % count, c = b + count, d = a + count;
        const AcGeVector3d toB = corners[b] - corners[a], toC = corners[c] - corners[a],
                           toD = corners[d] - corners[a];
        // This is the distance between the two diagonals, 0 when the four corners lie in one
        // plane.
        if (std::abs(toB.dotProduct(toC.crossProduct(toD - toB).normal())) < kFlush / 2) {
            faces.push_back({a, b, c, d});
        } else { // folded along a diagonal, a twisted leg would swell or waste away
            const size_t middle = corners.size();
            corners.push_back(corners[a] + (toB + toC + toD) / 4);
            faces.insert(faces.end(), {{a, b, middle}, {b, c, middle}, {c, d, middle}, {d, a, middle}});
        }
    }
    return attempt([&] { return polyhedron(corners, faces); });
}

// The modeller can't unite a piece that crosses itself. Then the pieces stay as they are.
std::unique_ptr<AcDb3dSolid> united(const Shapes& pieces) {
    auto whole = std::make_unique<AcDb3dSolid>();
    whole->setShape(pieces.front());
    for (const TopoDS_Shape& shape : std::span(pieces).subspan(1)) {
        AcDb3dSolid piece;
        piece.setShape(shape);
        whole->booleanOper(AcDb::kBoolUnite, piece);
    }
    if (pieces.size() > 1 && !isSound(*whole)) {
        const BRep_Builder builder;
        TopoDS_Compound loose;
        builder.MakeCompound(loose);
        for (const TopoDS_Shape& shape : pieces)
            builder.Add(loose, shape);
        whole->setShape(loose);
    }
    return whole;
}

} // namespace

std::unique_ptr<AcDb3dSolid> SweepUpright(const std::vector<AcGePoint2d>& section,
                                          const std::vector<AcGePoint3d>& path) {
    OutlineShape outline = polygonThrough(section, true);
    dropEmptySegments(outline);
    if (outline.vertices.size() < 3 || crossesItself(outline))
        return nullptr;
    const double area = signedArea(segmentsOf(outline));
    // The faces are listed for a section that runs counter-clockwise; the other way round they
    // would all face inwards.
    if (area < 0)
        std::ranges::reverse(outline.vertices);

    std::vector<Stretch> legs = stretchesOf(path);
    if (!(std::abs(area) > kClear) || !findSides(legs))
        return nullptr;
    cutEnds(legs, outline);

    Shapes pieces;
    for (auto first = legs.begin(); first != legs.end();) {
        // The last leg is never mitred to a next one, so the search always finds a leg and the
        // step behind it stays within the range.
        const auto behind = std::ranges::find(first, legs.end(), false, &Stretch::mitredToNext) + 1;
        pieces.push_back(mitredPiece({first, behind}));
        first = behind;
    }
    return std::ranges::any_of(pieces, &TopoDS_Shape::IsNull) ? nullptr : united(pieces);
}

std::unique_ptr<AcDb3dSolid> SweepUprightFromItsPlace(const Curve& section, const Curve& path) {
    const auto* rail = std::get_if<PathShape>(&path.shape);
    OutlineShape polygon;
    if (!rail || path.isClosed() || !section.toOutline(polygon) ||
        std::ranges::any_of(segmentsOf(polygon), &PlaneSegment::round))
        return nullptr;
    std::vector<Stretch> legs = stretchesOf(rail->vertices);
    if (!std::ranges::all_of(legs, &Stretch::isLevelOrPlumb) || !findSides(legs))
        return nullptr;
    const Stretch& first = legs.front();
    std::vector<AcGePoint2d> seen;
    for (const AcGePoint3d& corner : section.points(1)) {
        const AcGeVector3d out = corner - first.from;
        if (std::abs(out.dotProduct(first.way)) > kClear)
            return nullptr;
        seen.push_back({out.dotProduct(first.side), out.dotProduct(first.up())});
    }
    // The same path yields the same first stretch, so the section lands where it came from: a
    // corner 2 along side and 3 along up is handed on as (2, 3).
    return SweepUpright(seen, rail->vertices);
}
