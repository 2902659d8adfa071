#pragma once

#include "kivadd/export.h"

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <vector>

// Loops of points in the XY plane. A loop is closed only when its first point is repeated at its end.

// 1 counter-clockwise, -1 clockwise or undecided.
KIVADD_API int ChainOrientation(const std::vector<AcGePoint3d>& loop);

// The closed bounding rectangle, clockwise from its lower left corner; empty for fewer than three points.
KIVADD_API std::vector<AcGePoint3d> kiv_GetOutRect(const std::vector<AcGePoint3d>& points, double& sizeX,
                                                   double& sizeY);

// The bulge of the arc that these points divide into equal steps; 0 when they do no such thing.
double BulgeThrough(const AcGePoint3d* first, const AcGePoint3d* last);

// For other modules; nothing here calls these.
enum class LoopSide { Inside = 1, Outside = 2, OnEdge = 3, Undecided = 5 };
KIVADD_API LoopSide kiv_PointInRegion(const std::vector<AcGePoint2d>& loop, const AcGePoint2d& point);
// 1 counter-clockwise, -1 clockwise or undecided; for an entity that is no polyline 0.
KIVADD_API int kiv_LoopDirection(const std::vector<AcGePoint2d>& loop);
KIVADD_API int kiv_LoopDirection(AcDbObjectId polyline);
// The triangles of a plane loop: four numbers each, the places of the corners in "vertices" from 1, and a 0.
KIVADD_API void kiv_Triangulate(const std::vector<AcGePoint3d>& loop, std::vector<AcGePoint3d>& vertices,
                                std::vector<int>& faces);
