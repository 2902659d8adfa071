#pragma once

// Cutting a flat outline in two, and what becomes of the things that run along its edges. No drawing here.

#include "kivadd/material/edges/edge_data.h"
#include "kivadd/material/material_records.h"
#include "platform/geometry/plane_segments.h"

#include <array>
#include <optional>

// A counter-clockwise loop. Its map tells for each segment on which edge of the board it lies.
struct MappedOutline {
    static constexpr int kCutEdge = -1;

    std::vector<PlaneSegment> segments;
    std::vector<int> edgeMap;
};

// What is left on both sides of a strip along an open line; the piece with the outline's start comes second.
// Nothing unless each side of the strip enters the outline once and leaves it once.
std::optional<std::array<MappedOutline, 2>> CutOutlineByStrip(const MappedOutline& outline,
                                                              const OutlineShape& line, double width);

// The bands and the edge materials of a piece: its old edges keep theirs, those of the cut have none.
SealEdge_Data MapEdgeSealing(const SealEdge_Data& bands, const std::vector<int>& edgeMap);
std::vector<tagEdgeMat> mapEdgeMaterials(const std::vector<tagEdgeMat>& materials,
                                         const std::vector<int>& edgeMap);
