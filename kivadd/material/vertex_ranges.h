#pragma once

#include <vector>

#include <QStringList>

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

// Whether the ranges that the user gave are within the outline and no edge belongs to two of them. Tells him
// what is wrong.
bool acceptRanges(const std::vector<VertexRange>& ranges, int last);

// "1", "2" … `last`, for choosing a vertex.
QStringList vertexNumbers(int last);
