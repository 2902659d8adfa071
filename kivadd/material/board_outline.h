#pragma once

#include "kivadd/export.h"
#include "platform/geometry/points.h"

#include <algorithm>
#include <vector>

// The outline of a board as edge bands and their materials count it: from one vertex to the next runs an
// edge.
struct KIVADD_API BoardOutline {
    std::vector<AcGePoint2d> points; // counter-clockwise and closed: the first one is repeated
    std::vector<bool> isVertex;      // for each point; the others only shape an arc
    // What it can have: bands on any edges, one for all or for some of them, or none
    enum Bands { OnEdges, AllRound, OnSides, None } bands = OnEdges;
    // The side that looks out of the furniture: 1 below, 2 right, 3 above, 4 left; 0 for none, -1 when nobody
    // knows it
    int front = 0;

    static BoardOutline rectangle(double L, double W) {
        return {{{0, 0}, {L, 0}, {L, W}, {0, W}, {0, 0}}, std::vector(5, true)};
    }

    int edges() const { return std::max(int(std::ranges::count(isVertex, true)) - 1, 0); }
};
