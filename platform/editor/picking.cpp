/*
 * Finds the point of an entity's lines, edges or faces that lies nearest to a given place, with
 * the ends and middle of the piece it lies on. A Search walks through the shown parts of an
 * entity, also inside blocks, and lets each candidate compete in offer(). The geometry is asked in
 * the coordinates of the block at hand, but distances are compared in world coordinates. Results
 * go straight into the caller's PickedEntity, so setPiece() may follow only an accepted offer();
 * otherwise the ends would belong to another piece than the point.
 */
#include "platform/editor/picking.h"

#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/geometry/plane.h"
#include "platform/solids/shapes.h"
#include "platform/solids/solids.h"

#include <BRep_Tool.hxx>
#include <Geom_Curve.hxx>
#include <GeomAPI_ProjectPointOnCurve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>

#include <limits>

namespace {

// The point of a triangle that lies straight below p; none when p stands beside it.
std::optional<AcGePoint3d> footInTriangle(const AcGePoint3d& p, const AcGePoint3d& a, const AcGePoint3d& b,
                                          const AcGePoint3d& c) {
    // Its sign follows the order of the corners, and the side tests use the same normal, so both
    // orders work. Corners in one line give no normal and are turned away below.
    const AcGeVector3d normal = (b - a).crossProduct(c - a).normal();
    const auto isLeftOf = [&](const AcGePoint3d& from, const AcGePoint3d& to) {
        // Zero counts as inside, so a point right above an edge isn't lost between two triangles
        // that share it.
        return (to - from).crossProduct(p - from).dotProduct(normal) >= 0;
    };
    if (normal.isZeroLength() || !isLeftOf(a, b) || !isLeftOf(b, c) || !isLeftOf(c, a))
        return {};
    // Takes away the height above the plane: with a at the origin, the normal (0,0,1) and p at
    // (1,1,5) the height is 5 and the foot (1,1,0).
    return p - normal * normal.dotProduct(p - a);
}

// Keeps the nearest of all lines that it is shown.
class Search {
public:
    // nearest starts as the aperture: before the first hit it is the limit, afterwards the
    // distance to beat.
    Search(const AcGePoint3d& point, double aperture, PickedEntity& picked)
        : target(point), nearest(aperture), picked(picked) {}

    bool hasFound() const { return found; }

    void visit(const AcDbEntity& entity) {
        forEachShown(entity, [this](const AcDbEntity& shown, const AcGeMatrix3d& place,
                                    const AcDbObjectIdArray& around) {
            // Both must be in place before visitShown(), since localTarget() and offer() read
            // them.
            system = place;
            references = around;
            visitShown(shown);
        });
    }

private:
    void visitShown(const AcDbEntity& entity) {
        if (entity.isKindOf(AcDbCurve::GetThisClass()))
            visitCurve(static_cast<const AcDbCurve&>(entity));
        else if (entity.isKindOf(AcDb3dSolid::GetThisClass()))
            visitShape(entity, static_cast<const AcDb3dSolid&>(entity).shape());
        else if (entity.isKindOf(AcDbRegion::GetThisClass()))
            visitShape(entity, static_cast<const AcDbRegion&>(entity).shape());
        else if (entity.isKindOf(AcDbFace::GetThisClass()))
            visitFace(static_cast<const AcDbFace&>(entity));
        else
            visitBox(entity);
    }

    void visitCurve(const AcDbCurve& curve) {
        const AcGePoint3d point = localTarget();
        AcGePoint3d onCurve;
        // The curve as a whole is offered, so the pick names it and not a piece, and only a curve
        // that wins is exploded.
        if (!curve.getClosestPointTo(point, onCurve) || !offer(curve, onCurve))
            return;
        // Ends and middle are those of the piece that was hit.
        const EntityList pieces = curve.explode();
        // May come to point into pieces, which therefore has to live as long as hit is used. Where
        // no piece is a curve, it stays at the whole.
        const AcDbCurve* hit = &curve;
        double nearestPiece = std::numeric_limits<double>::max();
        for (const auto& entity : pieces) {
            const auto piece =
                entity->isKindOf(AcDbCurve::GetThisClass()) ? static_cast<AcDbCurve*>(entity.get()) : nullptr;
            // A corner is equally near to both pieces that meet there; the margin leaves it with
            // the first.
            if (piece && piece->getClosestPointTo(point, onCurve) &&
                onCurve.distanceTo(point) < nearestPiece - same) {
                nearestPiece = onCurve.distanceTo(point);
                hit = piece;
            }
        }
        // Start values on the curve, since the results of the calls below aren't tested.
        AcGePoint3d start = onCurve, middle = onCurve, end = onCurve;
        hit->getStartPoint(start);
        hit->getEndPoint(end);
        // Half the length along the curve, so on an arc the middle lies on the arc and not on its
        // chord.
        hit->getPointAtDist(hit->length() / 2, middle);
        setPiece(start, middle, end);
    }

    void visitShape(const AcDbEntity& entity, const TopoDS_Shape& shape) {
        if (shape.IsNull())
            return;
        const gp_Pnt point = pnt(localTarget());
        // An edge between two faces comes up once for each. The second time offer() turns it down,
        // as it is no nearer.
        for (TopExp_Explorer edges(shape, TopAbs_EDGE); edges.More(); edges.Next()) {
            double first, last;
            const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(edges.Current()), first, last);
            // Some edges have no curve in space, such as the one at the tip of a cone.
            if (curve.IsNull())
                continue;
            const gp_Pnt start = curve->Value(first), end = curve->Value(last);
            // The projection below finds only feet of perpendiculars, so the nearer end is the
            // start value. For a straight edge from (0,0,0) to (10,0,0) and the point (12,1,0)
            // there is no foot, and (10,0,0) stays.
            gp_Pnt closest = point.Distance(start) < point.Distance(end) ? start : end;
            const GeomAPI_ProjectPointOnCurve foot(point, curve, first, last);
            if (foot.NbPoints() && foot.LowerDistance() < point.Distance(closest))
                closest = foot.NearestPoint();
            if (offer(entity, toPoint(closest)))
                setPiece(toPoint(start), toPoint(curve->Value((first + last) / 2)), toPoint(end));
        }
    }

    // A face is found anywhere on it; ends and middle are those of its nearest edge.
    void visitFace(const AcDbFace& face) {
        const AcGePoint3d point = localTarget();
        const auto& corner = face.vertices;
        const auto edge = [&](int i) { return AcGeLineSeg3d{corner[i], corner[(i + 1) % 4]}; };
        const int side = std::ranges::min({0, 1, 2, 3}, {}, [&](int i) { return edge(i).distanceTo(point); });
        AcGePoint3d closest = edge(side).closestPointTo(point);
        // The corners make the triangles 0-1-2 and 0-2-3, which also covers a face that is bent
        // along the diagonal.
        for (int i : {1, 2}) {
            const auto foot = footInTriangle(point, corner[0], corner[i], corner[i + 1]);
            if (foot && foot->distanceTo(point) < closest.distanceTo(point))
                closest = *foot;
        }
        const AcGePoint3d &start = corner[side], &end = corner[(side + 1) % 4];
        if (offer(face, closest))
            setPiece(start, start + (end - start) / 2, end);
    }

    void visitBox(const AcDbEntity& entity) {
        AcDbExtents box;
        if (!entity.getGeomExtents(box))
            return;
        const AcGePoint3d p = localTarget(), &low = box.minPoint, &high = box.maxPoint;
        // Clamping each coordinate gives the nearest point of the box: between 0 and 10, 12
        // becomes 10 and 4 stays. A place inside is its own nearest point, so the box is hit
        // anywhere within.
        const AcGePoint3d closest{std::clamp(p.x, low.x, high.x), std::clamp(p.y, low.y, high.y),
                                  std::clamp(p.z, low.z, high.z)};
        if (offer(entity, closest))
            setPiece(low, low + (high - low) / 2, high);
    }

    AcGePoint3d localTarget() const { return system.inverse() * target; }

    // A point of the entity's lines: is it the nearest one yet?
    bool offer(const AcDbEntity& entity, const AcGePoint3d& point) {
        // Measured in world coordinates, so that parts of scaled blocks compare rightly with the
        // others.
        const AcGePoint3d inWorld = system * point;
        const double distance = inWorld.distanceTo(target);
        // The first hit may lie exactly at the aperture; a later one must be nearer by more than
        // same.
        if (found ? distance >= nearest - same : distance > nearest)
            return false;
        nearest = distance;
        found = true;
        picked.entity = entity.objectId();
        picked.references = references;
        picked.point = inWorld;
        return true;
    }

    void setPiece(const AcGePoint3d& start, const AcGePoint3d& middle, const AcGePoint3d& end) {
        picked.start = system * start;
        picked.middle = system * middle;
        picked.end = system * end;
    }

    // Has to be declared before same, whose initializer reads it: members are initialized in the
    // order of declaration.
    const AcGePoint3d target;
    // Lines that touch are equally near, and the first one counts, also where places are rounded more.
    const double same = 4e-13 * (target - AcGePoint3d()).length();
    double nearest;
    PickedEntity& picked;
    bool found = false;
    AcGeMatrix3d system;          // of the block that is being looked at
    AcDbObjectIdArray references; // around it
};

} // namespace

bool pickAt(const AcGePoint3d& point, PickedEntity& picked) {
    const double aperture = inputSource().aperture();
    Search search(point, aperture, picked);
    // The corners of this cube lie about 1.7 apertures away, so the drawing gives only a first
    // choice and Search still measures each entity.
    const AcGeVector3d reach{aperture, aperture, aperture};
    for (AcDbObjectId id : AcDbDatabase::working().entitiesNear({point - reach, point + reach, false})) {
        if (AcDbObjectPointer<AcDbEntity> entity(id); entity)
            search.visit(*entity);
    }
    return search.hasFound();
}

bool pickWithin(AcDbObjectId id, const AcGePoint3d& point, PickedEntity& picked) {
    // With the largest double as aperture the first candidate is taken whatever its distance.
    Search search(point, std::numeric_limits<double>::max(), picked);
    if (AcDbObjectPointer<AcDbEntity> entity(id); entity)
        search.visit(*entity);
    return search.hasFound();
}

AcGePoint3d pointOn(AcDbObjectId id) {
    AcDbObjectPointer<AcDbEntity> entity(id);
    AcDbExtents box;
    if (!entity || !entity->getGeomExtents(box))
        return {};
    PickedEntity picked;
    // The corner of the box may lie off the lines, as with a circle, so it is returned only when
    // no line is found.
    return pickWithin(id, box.minPoint, picked) ? picked.point : box.minPoint;
}
