#pragma once

// What regions and solids share: points and matrices in the modeller's terms, and shapes placed and measured.

#include "platform/geometry/matrix.h"

#include <Bnd_Box.hxx>
#include <gp_Dir.hxx>
#include <gp_Pnt.hxx>
#include <gp_Trsf.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>

#include <vector>

struct AcDbExtents;

constexpr double kShortest = 1e-6; // a smaller size counts as none
constexpr double kFlush = 1e-7;    // for the modeller, what is no farther apart lies in one place
constexpr double kClear = 1e-3;    // what is farther apart surely doesn't touch

inline gp_Pnt pnt(const AcGePoint3d& p) { return {p.x, p.y, p.z}; }
inline AcGePoint3d toPoint(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
inline gp_Dir dir(const AcGeVector3d& v) { return {v.x, v.y, v.z}; }
gp_Trsf trsf(const AcGeMatrix3d& m);

// Runs a piece of modelling; what the modeller throws is a failure like any other.
template <class Work> TopoDS_Shape attempt(Work work) {
    try {
        return work();
    } catch (const Standard_Failure&) {
        return {};
    }
}

// Neither stretches, shears nor mirrors.
bool isRigid(const AcGeMatrix3d& m);

// For a rigid matrix: the same shape at another place.
TopoDS_Shape placed(const TopoDS_Shape& shape, const AcGeMatrix3d& m);

// Null when the matrix flattens the shape.
TopoDS_Shape transformed(const TopoDS_Shape& shape, const AcGeMatrix3d& m);

// False for a shape without extents.
bool exactExtents(const TopoDS_Shape& shape, AcDbExtents& extents);

// The boxes round a solid's faces. They tell in a moment of most tools that they miss it.
class FaceBoxes {
public:
    explicit FaceBoxes(const TopoDS_Shape& solid);
    bool areMissedBy(Bnd_Box tool) const;

private:
    std::vector<Bnd_Box> faces;
    Bnd_Box whole;
};
