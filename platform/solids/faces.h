#pragma once

// Solids put together face by face. The modeller checks nothing here: the caller knows that they fit.

#include "platform/geometry/points.h"

#include <TopoDS_Shape.hxx>

#include <vector>

using Shapes = std::vector<TopoDS_Shape>;

// The wires run counter-clockwise about the normal, those of holes clockwise.
TopoDS_Shape flatFace(const AcGePoint3d& point, const AcGeVector3d& normal, const Shapes& wires);

// A wall from each edge of a closed wire to its fellow in the other, both as wireOf makes them. Straight
// edges lie in one plane with their fellows, round ones straight below them. The walls look outwards when the
// wires run counter-clockwise about the way from the first to the second. Throws like the modeller when they
// don't match.
Shapes wallsBetween(const TopoDS_Shape& from, const TopoDS_Shape& to);

// The faces look outwards, and neighbours share their edge.
TopoDS_Shape solidWithin(const Shapes& faces);

// Each face is flat and names its corners counter-clockwise, seen from outside. Throws like the modeller.
TopoDS_Shape polyhedron(const std::vector<AcGePoint3d>& corners,
                        const std::vector<std::vector<size_t>>& faces);
