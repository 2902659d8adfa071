#pragma once

#include "platform/geometry/points.h"

#include <array>
#include <vector>

class TopoDS_Shape;

// A rough surface of a solid, for programs that can't read the exact one.
struct SolidMesh {
    // Numbers of three or four vertices, counted from 1; the fourth may be 0. A negative number says that the
    // edge which begins there lies inside a face of the solid and isn't drawn.
    using Face = std::array<int, 4>;

    std::vector<AcGePoint3d> vertices;
    std::vector<Face> faces;
};

SolidMesh meshOf(const TopoDS_Shape& shape);
