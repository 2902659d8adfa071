#pragma once

// A polygon swept along straight legs that run level, climb and fall, as a hand rail does. The section never
// leans to a side: where the way turns at a step, the upright leg twists. The solid is put together from flat
// faces between the mitres.
//
// The section's X is to the left of the way and its Y is up, on the first leg that isn't upright.

#include "platform/geometry/points.h"

#include <memory>
#include <vector>

class AcDb3dSolid;
struct Curve;

// A leg that is too short for its mitres ends square, and is united with its neighbour, or else overlaps it.
// Null for a section that bounds no face, and for a path that only goes up or down.
std::unique_ptr<AcDb3dSolid> SweepUpright(const std::vector<AcGePoint2d>& section,
                                          const std::vector<AcGePoint3d>& path);

// The same for a section that stands in the world, square to the start of the path. Null too unless it is a
// polygon, and the path an open one in space whose legs are all level or plumb.
std::unique_ptr<AcDb3dSolid> SweepUprightFromItsPlace(const Curve& section, const Curve& path);
