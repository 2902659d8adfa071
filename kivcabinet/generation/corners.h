#pragma once

// What the parts of a run have in common at its corners.

#include "kivcabinet/model/run_geometry.h"

using Corner = tagKitchenCabinetCorner;

constexpr double kSameHeight = 0.01;

inline AcGePoint3d raisedTo(const AcGePoint3d& point, double z) { return {point.x, point.y, z}; }

bool isSquareCorner(const KitchenCabinet& run, size_t corner);

// How the corner is finished. Where cabinets go round an outside corner none covers another, so whatever its
// kind it is finished like an empty one.
Corner::Kind finishOf(const KitchenCabinet& run, size_t corner);

inline bool isLastSegment(const KitchenCabinet& run, size_t segment) {
    return segment + 1 == run.depths.size();
}

std::vector<const CabinetCell*> cellsOn(const KitchenCabinet& run, size_t segment);

// The cell of a segment that stands nearest to where the lines so far behind the fronts cross at a corner.
// Null for a segment without cells.
const CabinetCell* cellAtCorner(const KitchenCabinet& run, size_t corner, size_t segment,
                                double behindFronts = 0);

// Where the cabinets of a segment end at the corner. Those before it may be a little too long.
AcGePoint3d rowEndAtCorner(const KitchenCabinet& run, size_t corner, size_t segment);

// What doors need beside them to swing past those of a crossing segment.
inline double doorClearance(const KitchenCabinet& run) {
    return run.details.menban + run.details.SpaceInSegs;
}

// Two boards of this thickness follow each other round a corner, both on the right of their lines. The second
// butts against the first in a corner of the room, and reaches over its end at an outside one.
struct Joint {
    double before = 0; // so far from the crossing of the lines the first one ends
    double after = 0;  // so far behind it the second one starts
};
Joint jointOf(const WallLine& first, const WallLine& second, double thickness);
