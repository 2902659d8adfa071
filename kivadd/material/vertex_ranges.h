#pragma once

#include <QStringList>

#include <algorithm>
#include <optional>
#include <vector>

// A run along an outline from one vertex to another, as edge bands and their materials have it: it may run on
// past the last vertex, and from == to goes round the whole outline.
struct VertexRange {
    int from = 0;
    int to = 0;
};

// The same as runs with from < to. `last` is the number of the closing vertex, the first one repeated.
std::vector<VertexRange> plainRanges(VertexRange range, int last);

template <class Run> bool coversEdge(const Run& run, int edge) {
    return run.from < run.to ? edge >= run.from && edge < run.to : edge >= run.from || edge < run.to;
}

// Takes the edge from one vertex to the next out of the first run that covers it, and gives that run.
template <class Run> std::optional<Run> takeEdgeOut(std::vector<Run>& runs, int edge, int next) {
    const auto covering =
        std::ranges::find_if(runs, [edge](const Run& run) { return coversEdge(run, edge); });
    if (covering == runs.end())
        return {};
    const Run whole = *covering;
    runs.erase(covering);
    for (const VertexRange rest : {VertexRange{whole.from, edge}, VertexRange{next, whole.to}}) {
        if (rest.from == rest.to)
            continue;
        runs.push_back(whole);
        runs.back().from = rest.from;
        runs.back().to = rest.to;
    }
    return whole;
}

// Whether a range names vertices that the outline has.
bool isWithin(VertexRange range, int last);

// Whether the ranges that the user gave are within the outline and no edge belongs to two of them. Tells him
// what is wrong.
bool acceptRanges(const std::vector<VertexRange>& ranges, int last);

// "1", "2" … `last`, for choosing a vertex.
QStringList vertexNumbers(int last);
