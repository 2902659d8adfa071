#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

class AcDbEntity;

// The selection "CP": what lies in a polygon of the world's XY plane or meets its edge, seen from above and
// at any height, in the order of making. Touching counts. What isn't shown is left out, and groups play no
// part.
AcDbObjectIdArray selectCrossing(const std::vector<AcGePoint2d>& polygon);

// Whether it would be selected, of one that isn't in the drawing itself.
bool isCrossing(const std::vector<AcGePoint2d>& polygon, const AcDbEntity& entity);
