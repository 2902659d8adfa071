#pragma once

#include "platform/drawing/curve_entities.h"

// Flat curves drawn in the current coordinate system.
std::unique_ptr<AcDbPolyline> makeOutline(const std::vector<AcDbPolyline::Vertex>& vertices, double z,
                                          bool closed);
std::unique_ptr<AcDbCircle> makeCircle(const AcGePoint3d& center, double radius);
// From one point to another with the bulge of the arc between them.
std::unique_ptr<AcDbArc> makeArc(const AcGePoint3d& from, const AcGePoint3d& to, double bulge);

// The angle of the coordinate system's X axis in the plane that its normal fixes.
double ucsAngleInPlane();

// The bulge of the arc that leaves `from` in the given direction (an angle) and ends at `to`.
double bulgeAlong(const AcGePoint3d& from, double direction, const AcGePoint3d& to);
