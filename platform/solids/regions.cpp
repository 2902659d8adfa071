#include "platform/solids/solids.h"

#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"
#include "platform/geometry/plane_segments.h"
#include "platform/solids/faces.h"
#include "platform/solids/measures.h"
#include "platform/solids/shapes.h"
#include "platform/solids/wires.h"

#include <BRep_Tool.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Pln.hxx>
#include <ShapeAnalysis_FreeBounds.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

namespace {

constexpr double kJoinGap = 1e-4; // ends of separate curves that meet within this are one corner

TopoDS_Wire connect(const std::vector<Curve>& curves) {
    Handle(TopTools_HSequenceOfShape) edges = new TopTools_HSequenceOfShape, wires;
    for (const Curve& curve : curves) {
        const TopoDS_Wire wire = wireOf(curve);
        if (wire.IsNull())
            continue;
        for (TopExp_Explorer edge(wire, TopAbs_EDGE); edge.More(); edge.Next())
            edges->Append(edge.Current());
    }
    if (edges->IsEmpty())
        return {};
    ShapeAnalysis_FreeBounds::ConnectEdgesToWires(edges, kJoinGap, false, wires);
    return wires->Length() == 1 ? TopoDS::Wire(wires->First()) : TopoDS_Wire();
}

// All curves as one flat outline, when they are straight and round and each meets the next.
bool joined(std::vector<Curve> curves, OutlineShape& outline) {
    if (!curves.front().toOutline(outline))
        return false;
    curves.erase(curves.begin());
    while (!curves.empty()) {
        const auto next = std::find_if(curves.begin(), curves.end(), [&](const Curve& curve) {
            OutlineShape piece;
            return curve.toOutline(piece) && joinOutline(outline, piece, {kJoinGap, kJoinGap});
        });
        if (next == curves.end())
            return false;
        curves.erase(next);
    }
    return true;
}

// Null when the curves don't close or aren't flat.
TopoDS_Shape faceWithin(const std::vector<Curve>& curves) {
    const bool single = curves.size() == 1;
    const TopoDS_Wire wire = single ? wireOf(curves.front()) : connect(curves);
    if (wire.IsNull() || !(single ? wire.Closed() : BRep_Tool::IsClosed(wire)))
        return {};
    if (!single)
        return BRepBuilderAPI_MakeFace(wire, true).Shape();
    AcGePlane plane;
    if (!curves.front().isPlanar(&plane))
        return {};
    // The modeller takes longer to find the inside than to make a whole board.
    if (OutlineShape outline; curves.front().toOutline(outline))
        return flatFace(plane.point, outline.normal,
                        {signedArea(segmentsOf(outline)) < 0 ? wire.Reversed() : TopoDS_Shape(wire)});
    return BRepBuilderAPI_MakeFace(gp_Pln(pnt(plane.point), dir(plane.normal)), wire, true).Shape();
}

} // namespace

AcDbRegion::AcDbRegion() : face(std::make_unique<TopoDS_Shape>()) {}
AcDbRegion::AcDbRegion(const AcDbRegion& other)
    : AcDbEntity(other), face(std::make_unique<TopoDS_Shape>(*other.face)), outline(other.outline) {}
AcDbRegion::~AcDbRegion() = default;
std::unique_ptr<AcDbObject> AcDbRegion::copy() const { return std::make_unique<AcDbRegion>(*this); }

std::unique_ptr<AcDbRegion> AcDbRegion::createFromCurves(const std::vector<const AcDbCurve*>& entities) {
    std::vector<Curve> curves;
    for (const AcDbCurve* entity : entities)
        curves.push_back(entity->curve());
    if (curves.empty())
        return nullptr;

    // A circle keeps its one edge: holes with a single wall are cut more than twice as fast.
    const bool circle = curves.size() == 1 && std::holds_alternative<ArcShape>(curves.front().shape) &&
                        curves.front().isClosed();
    OutlineShape outline;
    if (!circle && joined(curves, outline)) {
        const Curve whole{outline};
        outline.closed = outline.closed || whole.startPoint().distanceTo(whole.endPoint()) <= kJoinGap;
        if (!outline.closed || crossesItself(outline))
            return nullptr;
        curves = {Curve{outline}};
    }
    const TopoDS_Shape face = attempt([&] { return faceWithin(curves); });
    if (face.IsNull())
        return nullptr;
    double area = 0; // known from a single curve in a moment
    if (curves.size() > 1 || !curves.front().area(area))
        area = areaOf(face);
    if (area < kShortest)
        return nullptr;
    auto region = std::make_unique<AcDbRegion>();
    region->setShape(face);
    if (curves.size() == 1)
        region->outline = std::make_shared<Curve>(std::move(curves.front()));
    return region;
}

double AcDbRegion::area() const { return areaOf(*face); }
bool AcDbRegion::getGeomExtents(AcDbExtents& extents) const { return exactExtents(*face, extents); }
const TopoDS_Shape& AcDbRegion::shape() const { return *face; }
void AcDbRegion::setShape(const TopoDS_Shape& shape) {
    *face = shape;
    outline.reset();
}

bool AcDbRegion::transformGeometry(const AcGeMatrix3d& matrix) {
    const TopoDS_Shape moved = attempt([&] { return transformed(*face, matrix); });
    if (moved.IsNull())
        return false;
    *face = moved;
    if (outline) {
        auto image = std::make_shared<Curve>(*outline);
        outline = image->transformBy(matrix) ? image : nullptr;
    }
    return true;
}
