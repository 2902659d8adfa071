#pragma once

// Cutting a flat outline in two. No drawing here.

#include "kivadd/material/edges/edge_map.h"
#include "platform/geometry/plane_segments.h"

#include <array>
#include <optional>

// A counter-clockwise loop. Its map tells for each segment on which edge of the board it lies.
struct MappedOutline {
    std::vector<PlaneSegment> segments;
    EdgeMap edgeMap;
};

// What is left on both sides of a strip along an open line; the piece with the outline's start comes second.
// Nothing unless each side of the strip enters the outline once and leaves it once.
std::optional<std::array<MappedOutline, 2>> CutOutlineByStrip(const MappedOutline& outline,
                                                              const OutlineShape& line, double width);
