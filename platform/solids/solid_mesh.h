#pragma once

#include "platform/geometry/points.h"

#include <array>
#include <vector>

class AcDbEntity;
class TopoDS_Shape;

// The surface of a solid as flat faces: for the window, and for programs that can't read the exact one.
struct SolidMesh {
    // Numbers of three or four vertices, counted from 1; the fourth may be 0. A negative number says that the
    // edge which begins there lies inside a face of the solid and isn't drawn.
    using Face = std::array<int, 4>;

    // Where surfaces of the solid meet, as a chain of vertices. Soft: they go over into each other, without a
    // crease.
    struct Edge {
        std::vector<int> vertices;
        bool isSoft = false;
    };

    std::vector<AcGePoint3d> vertices;
    std::vector<Face> faces;
    std::vector<Edge> edges; // only if they were asked for
};

// The chord error is how far a round edge may be from the lines between its vertices; it grows with what is
// larger than a room. The shape is only read, so that several threads may do this at the same time.
SolidMesh meshOf(const TopoDS_Shape& shape, double chordError = 1, bool withEdges = false);
SolidMesh meshOf(const AcDbEntity& solidOrRegion, double chordError = 1, bool withEdges = false);
TopoDS_Shape shapeOf(const AcDbEntity& solidOrRegion);
// A body with these flat faces, for a solid of which nothing else is left. Null when there are none.
TopoDS_Shape shapeOfMesh(const SolidMesh& mesh);
