/*
 * Turns drawn curves into outlines, paths, point lists and band profiles in the coordinates of a
 * board. Two ways run through it: a curve that is an outline can keep its arcs and is just moved,
 * while other requests go through closedLoop and `fit`, which work on straight steps. The
 * functions that take an object id fetch the curve, call their counterpart for a Curve and fill
 * the output parameters. Sizes are passed by reference, so with `keepSize` the measured ones
 * replace the caller's before they are used.
 */
#include "kivadd/shell/drawing/contour_geometry.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/drawing/plane_geometry.h"
#include "platform/drawing/database.h"
#include "platform/host/host.h"
#include "platform/solids/solids.h"

namespace {

// Gives straight segments without z. The line isn't marked as closed; a loop closes through its
// repeated first point.
std::unique_ptr<AcDbPolyline> lineThrough(const std::vector<AcGePoint3d>& points) {
    auto line = std::make_unique<AcDbPolyline>();
    for (const AcGePoint3d& point : points)
        line->addVertex({point.x, point.y});
    return line;
}

// At least one step is used for an arc, even if the caller passes 0. The loop lies at z = 0 and
// ends with its first point, whether the curve was closed or not.
std::vector<AcGePoint3d> closedLoop(const Curve& curve, int arcSteps) {
    std::vector<AcGePoint3d> points = curve.points(std::max(1, arcSteps));
    for (AcGePoint3d& point : points)
        point.z = 0;
    if (!points.empty() && !(points.front() == points.back()))
        points.push_back(AcGePoint3d(points.front()));
    return points;
}

// The size is that of the box parallel to the axes. Without extents it returns false and leaves
// `length` and `width` alone.
bool measure(const Curve& curve, double& length, double& width, AcGePoint3d& corner) {
    AcGePoint3d farCorner;
    if (!curve.extents(corner, farCorner))
        return false;
    length = farCorner.x - corner.x;
    width = farCorner.y - corner.y;
    return true;
}

// Moves the corner of the points to the origin and scales them. False when they enclose nothing.
bool fit(std::vector<AcGePoint3d>& points, double length, double width, AcGePoint3d& corner) {
    double ownLength = 0, ownWidth = 0;
    const std::vector<AcGePoint3d> box = kiv_GetOutRect(points, ownLength, ownWidth);
    // Written as a negation so that a size that isn't a number fails as well. It also keeps the
    // divisions below from dividing by zero.
    if (!(ownLength > 0 && ownWidth > 0 && length > 0 && width > 0))
        return false;
    corner = box.front();
    // The two directions are scaled independently. With a box of 200 by 100 at (50, 20) and a
    // target of 400 by 100, the point (150, 70) becomes (200, 50).
    for (AcGePoint3d& point : points)
        point = {(point.x - corner.x) * (length / ownLength), (point.y - corner.y) * (width / ownWidth)};
    return true;
}

// An open path round the loop, counter-clockwise from the middle of its first edge: there no corner gets lost
// when the path is moved sideways.
std::unique_ptr<AcDbPolyline> pathRound(std::vector<AcGePoint3d> loop) {
    if (ChainOrientation(loop) < 0)
        std::reverse(loop.begin(), loop.end());
    // The old first corner survives as the loop's repeated last point. The square (0,0), (10,0),
    // (10,10), (0,10), (0,0) becomes (5,0), (10,0), (10,10), (0,10), (0,0), (5,0).
    loop.front() = kiv_MidPoint(loop[0], loop[1]);
    loop.push_back(AcGePoint3d(loop.front()));
    return lineThrough(loop);
}

// Null for what isn't an outline.
std::unique_ptr<AcDbPolyline> drawnFromAbove(const Curve& curve) {
    AcDbPolyline line;
    return line.setCurve(curve) ? seenFromAbove(line) : nullptr;
}

} // namespace

std::unique_ptr<AcDbPolyline> seenFromAbove(const AcDbPolyline& line) {
    auto flat = std::make_unique<AcDbPolyline>();
    flat->closed = line.closed;
    for (int i = 0; i < line.numVerts(); i++) {
        const AcGePoint3d point = line.getPointAt(i);
        // A bulge is positive for a counter-clockwise arc in the polyline's own plane. If that
        // plane faces down, the arc looks clockwise from above, so 0.5 becomes -0.5.
        flat->addVertex({point.x, point.y}, std::copysign(1, line.normal.z) * line.vertices[i].bulge);
    }
    return flat;
}

std::unique_ptr<AcDbPolyline> kiv_CopyAcDbPolyline(AcDbObjectId id, int& vertexCount, bool toWorld) {
    const AcDbObjectPointer<AcDbPolyline> line(id);
    if (!line || line->numVerts() < 2)
        return nullptr;
    auto copy = std::make_unique<AcDbPolyline>();
    // Neighbours at the same point are merged. From A with bulge 0, A with bulge 0.5 and B, the
    // copy gets A with bulge 0.5 and B.
    for (const AcDbPolyline::Vertex& vertex : line->vertices) {
        if (copy->vertices.empty() || !(copy->vertices.back().point == vertex.point))
            copy->vertices.push_back(vertex);
        else
            copy->vertices.back().bulge = vertex.bulge; // of the segment that has a length
    }
    copy->closed = line->closed;
    if (toWorld)
        copy->normal = line->normal;
    // A last vertex that repeats the first stays in the copy but isn't counted: a square drawn
    // with five vertices gives 4.
    const bool repeated = copy->numVerts() > 1 && copy->vertices.front().point == copy->vertices.back().point;
    vertexCount = copy->numVerts() - repeated;
    return copy;
}

std::vector<AcGePoint3d> kiv_GetPlinePoints(AcDbObjectId id, int arcSteps) {
    const AcDbObjectPointer<AcDbCurve> curve(id);
    return curve ? ZQ_getPlinePoints(*curve, arcSteps) : std::vector<AcGePoint3d>();
}

Curve withLastSegment(Curve curve) {
    auto* line = std::get_if<OutlineShape>(&curve.shape);
    if (line && !line->vertices.empty() && !curve.startPoint().isEqualTo(curve.endPoint())) {
        // The last vertex's bulge has no segment while the line is open. Left in place, it would
        // bend the closing segment into an arc.
        line->vertices.back().bulge = 0;
        line->closed = true;
    }
    return curve;
}

std::optional<Curve> closedOutline(const Curve& curve) {
    // The region serves as a test and is dropped at once: if none can be made, the curve encloses
    // no area.
    const auto enclosesArea = [](const Curve& line) {
        return bool(AcDbRegion::createFromCurves({AcDbCurve::create(line).get()}));
    };
    const Curve closed = withLastSegment(curve);
    if (enclosesArea(closed))
        return closed;
    // Programs that offset and trim leave steps at which an outline crosses itself.
    constexpr double kLoop = 1, kPartOfAll = 3e-3; // in metres that is no small loop
    OutlineShape outline;
    if (!closed.toOutline(outline))
        return std::nullopt;
    const size_t corners = outline.vertices.size();
    // The limit grows with the outline up to 1: a length of 200 allows loops up to 0.6, and one of
    // 6000 gives 18, which is cut to 1.
    const double longest = std::min(kLoop, closed.length() * kPartOfAll);
    dropLoops(outline, longest);
    dropEmptySegments(outline, longest / 10); // what is left of the steps is no edge to be banded
    // It counts as mended only if vertices have gone and the rest now encloses an area.
    const bool isMended = outline.vertices.size() < corners && enclosesArea({outline});
    return isMended ? std::optional(Curve{outline}) : std::nullopt;
}

Curve edgeByEdge(const Curve& curve) {
    constexpr int kArcSteps = 16;
    const auto line = drawnFromAbove(curve);
    Curve outline = line ? line->curve() : curve;
    if (auto* shape = std::get_if<OutlineShape>(&outline.shape)) {
        // Closing comes first, so that an empty closing segment is dropped too and doesn't count
        // as an edge.
        shape->closed = true;
        dropEmptySegments(*shape);
    }
    // The arcs are divided just to find the direction; the outline that is returned keeps them.
    if (ChainOrientation(outline.points(kArcSteps)) < 0)
        outline.reverse();
    return outline;
}

std::unique_ptr<AcDbPolyline> fittedOutline(const Curve& curve, bool keepSize, double& length, double& width,
                                            int arcSteps) {
    AcGePoint3d corner;
    if (keepSize && !measure(curve, length, width, corner))
        return nullptr;
    // An outline at its own size is moved to the origin with its arcs intact. Another kind of
    // curve goes on below and is fitted in straight steps to the size just measured.
    if (auto outline = keepSize ? drawnFromAbove(curve) : nullptr) {
        outline->transformBy(AcGeMatrix3d::translation({-corner.x, -corner.y}));
        return outline;
    }
    std::vector<AcGePoint3d> points = closedLoop(curve, arcSteps);
    return fit(points, length, width, corner) ? lineThrough(points) : nullptr;
}

std::optional<Curve> scaledOutline(const Curve& curve, double length, double width, int arcSteps) {
    AcGePoint3d low, high;
    // The curve's own height is added to the low corner, so that z drops out of the comparison. A
    // curve from (10, 10) to (110, 60) asked for at 100 by 50 comes back unchanged, at its own
    // place.
    if (curve.extents(low, high) && (low + AcGeVector3d{length, width, high.z - low.z}).isEqualTo(high))
        return curve;
    const auto fitted = fittedOutline(curve, false, length, width, arcSteps);
    if (!fitted)
        return {};
    // With the repeated point left in, the closed line would have a last segment without length.
    fitted->vertices.pop_back(); // the first one again
    fitted->closed = true;
    return fitted->curve();
}

std::unique_ptr<AcDbCurve> bandPath(const Curve& curve, bool keepSize, double& length, double& width,
                                    std::optional<double> band, int arcSteps) {
    if (keepSize && !band) {
        AcGePoint3d corner;
        if (!measure(curve, length, width, corner))
            return nullptr;
        std::unique_ptr<AcDbCurve> line = drawnFromAbove(curve);
        // An outline is flat already; another curve is lowered by its own z.
        const double z = line ? 0 : -corner.z;
        if (!line)
            line = AcDbCurve::create(curve);
        line->transformBy(AcGeMatrix3d::translation({-corner.x, -corner.y, z}));
        return line;
    }
    AcGePoint3d corner;
    std::vector<AcGePoint3d> points = closedLoop(curve, arcSteps);
    // `measure` must run first: with `keepSize` it supplies the length and width that `fit` scales
    // to.
    if ((keepSize && !measure(curve, length, width, corner)) || !fit(points, length, width, corner))
        return nullptr;
    auto round = pathRound(points);
    if (!band)
        return round;
    // A board with a neck too narrow for its bands would fall into several pieces.
    std::vector<std::unique_ptr<AcDbCurve>> inner;
    // pathRound has made the path counter-clockwise, so a negative distance moves it inwards.
    const bool isWhole = round->getOffsetCurves(-*band, inner) && inner.size() == 1;
    return isWhole ? std::move(inner.front()) : nullptr;
}

bool contourPoints(const Curve& curve, bool keepSize, double& length, double& width, int arcSteps,
                   std::vector<AcGePoint3d>& points, std::vector<bool>& isVertex, AcGePoint3d* corner) {
    const auto line = drawnFromAbove(curve);
    AcGePoint3d at;
    if (!line || (keepSize && !measure(curve, length, width, at)))
        return false;
    std::vector<AcGePoint3d> loop = closedLoop(curve, arcSteps);
    std::vector<bool> marks;
    // The marks are set before `fit` moves the points, because they are found by comparing
    // coordinates exactly with the drawn vertices.
    for (const AcGePoint3d& point : loop)
        marks.push_back(std::ranges::any_of(line->vertices, [&](const AcDbPolyline::Vertex& vertex) {
            return vertex.point.x == point.x && vertex.point.y == point.y;
        }));
    if (!fit(loop, length, width, at))
        return false;
    if (corner)
        *corner = at;
    if (ChainOrientation(loop) < 0) {
        std::ranges::reverse(loop);
        // Both lists are turned round together, so that a mark keeps its point.
        std::reverse(marks.begin(), marks.end());
    }
    // The lists are handed over at the very end; on failure the caller's own are untouched, though
    // `length` and `width` may already hold measured values.
    points = std::move(loop);
    isVertex = std::move(marks);
    return true;
}

std::unique_ptr<AcDbPolyline> kiv_ScaleCurve(AcDbObjectId id, bool keepSize, double length, double width,
                                             int arcSteps, double& lengthOut, double& widthOut) {
    const std::optional<Curve> curve = curveOf(id);
    auto outline = curve ? fittedOutline(*curve, keepSize, length, width, arcSteps) : nullptr;
    // The sizes are copies here, so the caller's outputs change only when there is an outline.
    if (outline) {
        lengthOut = length;
        widthOut = width;
    }
    return outline;
}

bool kiv_GetOwnDrawPathId(AcDbObjectId id, bool keepSize, double length, double width, bool offset,
                          double distance, int arcSteps, AcDbObjectId& path, double& lengthOut,
                          double& widthOut, AcGePoint3d& corner) {
    const std::optional<Curve> curve = curveOf(id);
    const auto band = offset ? std::optional(distance) : std::nullopt;
    auto line = curve ? bandPath(*curve, keepSize, length, width, band, arcSteps) : nullptr;
    if (!line)
        return false;
    double ownLength, ownWidth;
    // Measured again for the corner, which bandPath doesn't return. The sizes reported are those
    // of the fitted curve, not these.
    measure(*curve, ownLength, ownWidth, corner);
    kiv_SetObjLayer(line.get(), "Hidden", true);
    lengthOut = length;
    widthOut = width;
    return kiv_addToModelSpace(path, std::move(line), true);
}

bool kiv_GetSelfDefContourVertex(AcDbObjectId id, bool keepSize, double length, double width, int arcSteps,
                                 bool atOrigin, double& lengthOut, double& widthOut,
                                 std::vector<AcGePoint3d>& points, std::vector<bool>& isVertex) {
    const std::optional<Curve> curve = curveOf(id);
    AcGePoint3d corner;
    if (!curve || !contourPoints(*curve, keepSize, length, width, arcSteps, points, isVertex, &corner))
        return false;
    // The points come back with their corner at the origin; adding the curve's own corner puts
    // them where it was drawn.
    if (!atOrigin) {
        for (AcGePoint3d& point : points)
            point += corner - AcGePoint3d();
    }
    lengthOut = length;
    widthOut = width;
    return true;
}

std::unique_ptr<AcDbPolyline> GetSelfDefEdgeLine(const EdgeProfile& profile) {
    auto line = drawnFromAbove(profile.curve);
    // Remembered because the base point is used only for a profile that is an outline by itself,
    // not for one made of straight steps.
    const bool drawn = bool(line);
    if (!drawn)
        line = lineThrough(closedLoop(profile.curve, profile.arcSteps));
    double width, height;
    AcGePoint3d corner;
    // Must come before the scaling, which divides by the height.
    if (line->numVerts() < 2 || !measure(line->curve(), width, height, corner) || !(width > 0 && height > 0))
        return nullptr;

    const double T = profile.boardThickness;
    double scale = 1;
    // A section 36 high on a board of 18 gets the factor 0.5.
    if (profile.scale == EdgeProfile::Scale::ToBoardThickness)
        scale = T / height;
    else if (profile.scale == EdgeProfile::Scale::ToBandHeight)
        scale = profile.bandHeight / height;
    // A thickness or band height of 0 ends here, before it could flatten the section to a point.
    if (!(scale > 0))
        return nullptr;
    // Negative factors mirror the section about the origin, which also moves it; the shift at the
    // end puts it in place.
    const AcGeMatrix3d turn =
        AcGeMatrix3d::scaling({profile.mirror ? -scale : scale, profile.fromBottom ? -scale : scale, scale});
    line->transformBy(turn);

    // Its base point goes to the middle of the edge. Without one the profile ends at the edge, flush with the
    // bottom or the top face, or halfway between them.
    AcGePoint3d from, to{0, T / 2, 0};
    if (drawn && !profile.atCorner && profile.basePoint) {
        // The base point goes through the same matrix as the line, so it stays at its spot on the
        // section.
        from = turn * *profile.basePoint;
    } else {
        // Measured again, since the turn has changed the size and the corner. The section's lower
        // right corner is what gets placed at x = 0, so the section lies on the negative side.
        measure(line->curve(), width, height, corner);
        from = {corner.x + width, corner.y};
        const double play = T - height;
        // With T = 18 and a height of 10 the play is 8: the section starts at 4 when centred, at 0
        // from the bottom and otherwise at 8, where it ends flush with the top. `centred` takes
        // precedence over `fromBottom`.
        to.y = profile.centred ? play / 2 : profile.fromBottom ? 0 : play;
    }
    line->transformBy(AcGeMatrix3d::translation({to.x - from.x, to.y - from.y}));
    return line;
}
