#include "platform/solids/measures.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>

namespace {

// The quick way of measuring is exact for faces that come from lines, circles and ellipses. With free curves
// it may be some per cent off, and each kind of free surface has a way of its own that is both exact and
// fast.
enum class Surface { Plain, Free, SweptFromFree };

Surface kindOf(const BRepAdaptor_Surface& face) {
    switch (face.GetType()) {
    case GeomAbs_Plane:
    case GeomAbs_Cylinder:
    case GeomAbs_Cone:
    case GeomAbs_Sphere:
    case GeomAbs_Torus:
        return Surface::Plain;
    case GeomAbs_SurfaceOfRevolution:
    case GeomAbs_SurfaceOfExtrusion:
        return face.BasisCurve()->GetType() > GeomAbs_Ellipse ? Surface::SweptFromFree : Surface::Plain;
    default:
        return Surface::Free;
    }
}

} // namespace

double volumeOf(const TopoDS_Shape& shape) {
    if (shape.IsNull())
        return 0;
    Surface kind = Surface::Plain;
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
        kind = std::max(kind, kindOf(BRepAdaptor_Surface(TopoDS::Face(face.Current()), false)));
    constexpr double kPrecision = 1e-6;
    GProp_GProps properties;
    if (kind == Surface::Plain)
        BRepGProp::VolumeProperties(shape, properties);
    else if (kind == Surface::Free)
        BRepGProp::VolumeProperties(shape, properties, kPrecision);
    else
        BRepGProp::VolumePropertiesGK(shape, properties, kPrecision);
    return properties.Mass();
}

double roughVolumeOf(const TopoDS_Shape& shape) {
    GProp_GProps properties;
    if (!shape.IsNull())
        BRepGProp::VolumeProperties(shape, properties);
    return properties.Mass();
}

double areaOf(const TopoDS_Shape& shape) {
    if (shape.IsNull())
        return 0;
    GProp_GProps properties;
    BRepGProp::SurfaceProperties(shape, properties);
    return properties.Mass();
}
