#include "platform/solids/shapes.h"

#include "platform/drawing/entity.h"

#include <BndLib_Add3dCurve.hxx>
#include <BRep_Tool.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_GTransform.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

gp_Trsf trsf(const AcGeMatrix3d& m) {
    gp_Trsf t;
    const auto& e = m.entry;
    t.SetValues(e[0][0], e[0][1], e[0][2], e[0][3], e[1][0], e[1][1], e[1][2], e[1][3], e[2][0], e[2][1],
                e[2][2], e[2][3]);
    return t;
}

bool isRigid(const AcGeMatrix3d& m) {
    const AcGeVector3d x = m.axis(0), y = m.axis(1), z = m.axis(2);
    const auto near = [](double value, double wanted) { return std::abs(value - wanted) < 1e-9; };
    return near(x.length(), 1) && near(y.length(), 1) && near(z.length(), 1) && near(x.dotProduct(y), 0) &&
           near(y.dotProduct(z), 0) && near(z.dotProduct(x), 0) && m.det() > 0;
}

static bool isSimilar(const AcGeMatrix3d& m) {
    const double size = m.scale();
    if (size < 1e-9)
        return false;
    AcGeMatrix3d unit;
    const double sign = m.det() < 0 ? -1 : 1;
    unit.setCoordSystem({}, m.axis(0) * (sign / size), m.axis(1) * (sign / size), m.axis(2) * (sign / size));
    return isRigid(unit);
}

// The modeller refuses a place that stretches by one part in 10^14. A turned place from a file does that.
TopoDS_Shape placed(const TopoDS_Shape& shape, const AcGeMatrix3d& m) {
    gp_Trsf place = trsf(m);
    place.SetScaleFactor(1);
    return shape.Moved(TopLoc_Location(place));
}

TopoDS_Shape transformed(const TopoDS_Shape& shape, const AcGeMatrix3d& m) {
    if (std::abs(m.det()) < 1e-12)
        return {};
    if (isRigid(m))
        return placed(shape, m);
    if (isSimilar(m))
        return BRepBuilderAPI_Transform(shape, trsf(m), true).Shape();
    gp_GTrsf general;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 4; ++column)
            general.SetValue(row + 1, column + 1, m.entry[row][column]);
    }
    return BRepBuilderAPI_GTransform(shape, general, true).Shape();
}

namespace {

// A flat, cylindrical or conical face reaches nowhere further than its edges do; edges have exact bounds.
bool boundedByEdges(const TopoDS_Face& face) {
    const GeomAbs_SurfaceType kind = BRepAdaptor_Surface(face, false).GetType();
    return kind == GeomAbs_Plane || kind == GeomAbs_Cylinder || kind == GeomAbs_Cone ||
           kind == GeomAbs_SurfaceOfExtrusion;
}

// Throws on an edge that a broken matrix has stretched without end.
void addExtents(const TopoDS_Shape& shape, Bnd_Box& box) {
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
        const TopoDS_Face& f = TopoDS::Face(face.Current());
        if (!boundedByEdges(f)) {
            BRepBndLib::AddOptimal(f, box, false, false);
            continue;
        }
        for (TopExp_Explorer edge(f, TopAbs_EDGE); edge.More(); edge.Next()) {
            const TopoDS_Edge& e = TopoDS::Edge(edge.Current());
            if (!BRep_Tool::Degenerated(e))
                BndLib_Add3dCurve::AddOptimal(BRepAdaptor_Curve(e), 0, box);
        }
    }
}

} // namespace

bool exactExtents(const TopoDS_Shape& shape, AcDbExtents& extents) {
    Bnd_Box box;
    try {
        if (!shape.IsNull())
            addExtents(shape, box);
    } catch (const Standard_Failure&) {
        return false;
    }
    if (box.IsVoid())
        return false;
    box.SetGap(0);
    double x0, y0, z0, x1, y1, z1;
    box.Get(x0, y0, z0, x1, y1, z1);
    extents.addPoint({x0, y0, z0});
    extents.addPoint({x1, y1, z1});
    return true;
}

FaceBoxes::FaceBoxes(const TopoDS_Shape& solid) {
    for (TopExp_Explorer face(solid, TopAbs_FACE); face.More(); face.Next()) {
        BRepBndLib::Add(face.Current(), faces.emplace_back(), false);
        whole.Add(faces.back());
    }
}

// A box that meets no face lies wholly inside the solid or wholly outside; one of its corners tells which.
bool FaceBoxes::areMissedBy(Bnd_Box tool) const {
    if (tool.IsVoid())
        return true;
    tool.Enlarge(kClear);
    return std::ranges::all_of(faces, [&](const Bnd_Box& face) { return face.IsOut(tool); }) &&
           (whole.IsOut(tool.CornerMin()) || whole.IsOut(tool.CornerMax()));
}
