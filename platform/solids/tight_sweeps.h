#pragma once

// Sweeps that run into themselves: the section is wider than a bend of the path allows, or the path crosses
// itself. The modeller makes no proper solid of them in one go, so they are put together from straight
// pieces, mitred at the corners.
//
// The path lies in the XY plane. The section stands upright at the origin and faces along Y, with X to the
// right of the way.

#include "platform/geometry/points.h"

#include <memory>
#include <vector>

class AcDb3dSolid;
class AcDbRegion;

// A closed path ends with its first point.
bool SweepMeetsItself(const AcDbRegion& section, const std::vector<AcGePoint2d>& path);
std::unique_ptr<AcDb3dSolid> SweepInPieces(const AcDbRegion& section, const std::vector<AcGePoint2d>& path);
