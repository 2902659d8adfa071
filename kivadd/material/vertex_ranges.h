#pragma once

#include <vector>

// A run along an outline from one vertex to another, as edge bands and their materials have it: it may run on
// past the last vertex, and from == to goes round the whole outline.
struct VertexRange {
    int from = 0;
    int to = 0;
};

// The same as runs with from < to. `last` is the number of the closing vertex, the first one repeated.
std::vector<VertexRange> plainRanges(VertexRange range, int last);

// Whether a range names vertices that the outline has.
bool isWithin(VertexRange range, int last);

// Whether any edge belongs to two of the ranges.
bool haveOverlap(const std::vector<VertexRange>& ranges, int last);
