#include "kivedit/tools/reshape/outline_cut.h"

#include <algorithm>

namespace {

using Segments = std::vector<PlaneSegment>;

constexpr double kSameCrossing = 1e-7;

// A place on a chain of segments is the number of a segment plus the place on it.
struct Crossing {
    AcGePoint2d point;
    double onOutline, onSide;
};

// In the order of the side.
std::vector<Crossing> crossingsOf(const Segments& outline, const Segments& side) {
    std::vector<Crossing> found;
    for (size_t i = 0; i < outline.size(); ++i) {
        for (size_t k = 0; k < side.size(); ++k) {
            for (const Meeting& m : meetings(outline[i], side[k])) {
                const auto isSame = [&](const Crossing& c) { // at a vertex two segments find it
                    return c.point.distanceTo(m.point) < kSameCrossing;
                };
                if (onSegment(outline[i], m.first) && onSegment(side[k], m.second) &&
                    std::ranges::none_of(found, isSame))
                    found.push_back(
                        {m.point, i + std::clamp(m.first, 0.0, 1.0), k + std::clamp(m.second, 0.0, 1.0)});
            }
        }
    }
    std::ranges::sort(found, {}, &Crossing::onSide);
    return found;
}

// Adds what lies between two places of a chain to a piece. The second place may lie beyond the end of a loop.
void addStretch(MappedOutline& piece, const MappedOutline& chain, double from, double to) {
    for (int i = int(from); i < to; ++i) {
        const size_t index = i % chain.segments.size();
        const PlaneSegment part = chain.segments[index].part(std::max(from - i, 0.0), std::min(to - i, 1.0));
        if (part.length() > kSameCrossing) {
            piece.segments.push_back(part);
            piece.edgeMap.push_back(chain.edgeMap[index]);
        }
    }
}

struct CutPiece {
    MappedOutline outline;
    double from, to; // of the old outline
};

// What lies to the left of a strip whose middle is the line.
std::optional<CutPiece> pieceOnTheLeft(const MappedOutline& outline, const Curve& line, double distance) {
    constexpr double kNoArea = 1e-3;
    const std::vector<Curve> beside = line.offset(-distance);
    OutlineShape shape;
    if (beside.empty() || !beside.front().toOutline(shape) || !moveToPlane(shape, {}))
        return {};
    MappedOutline side{segmentsOf(shape)};
    side.edgeMap.assign(side.segments.size(), MappedOutline::kCutEdge);
    const std::vector<Crossing> crossings = crossingsOf(outline.segments, side.segments);
    if (crossings.size() != 2)
        return {};

    const Crossing &in = crossings[0], &out = crossings[1];
    const double round = in.onOutline < out.onOutline ? outline.segments.size() : 0;
    CutPiece piece{{}, out.onOutline, in.onOutline + round};
    addStretch(piece.outline, outline, piece.from, piece.to);
    addStretch(piece.outline, side, in.onSide, out.onSide);
    const Segments& loop = piece.outline.segments;
    if (signedArea(loop) < kNoArea || !encloses(outline.segments, loop.back().at(0.5)))
        return {};
    return piece;
}

bool coversEdge(int from, int to, int edge) {
    return from < to ? edge >= from && edge < to : edge >= from || edge < to;
}

// Runs from vertex to vertex, laid onto the edges of a piece. Neighbours that belong together become one.
// The cut closes the piece, so none runs on past its last vertex.
template <class Run, class Together>
std::vector<Run> mapRuns(const std::vector<Run>& runs, const std::vector<int>& edgeMap, Together together) {
    std::vector<Run> mapped;
    const Run* last = nullptr;
    for (int edge = 0; edge < int(edgeMap.size()); ++edge) {
        const auto run =
            std::ranges::find_if(runs, [&](const Run& r) { return coversEdge(r.from, r.to, edgeMap[edge]); });
        if (edgeMap[edge] == MappedOutline::kCutEdge || run == runs.end())
            continue;
        if (!last || mapped.back().to != edge || !together(*last, *run)) {
            mapped.push_back(*run);
            mapped.back().from = edge;
        }
        mapped.back().to = edge + 1;
        last = &*run;
    }
    return mapped;
}

} // namespace

std::optional<std::array<MappedOutline, 2>> CutOutlineByStrip(const MappedOutline& outline,
                                                              const OutlineShape& line, double width) {
    constexpr double kNarrowest = 1e-6;
    const double half = std::max(std::abs(width) / 2, kNarrowest);
    Curve way{line};
    auto left = pieceOnTheLeft(outline, way, half);
    way.reverse();
    auto right = pieceOnTheLeft(outline, way, half);
    if (!left || !right)
        return {};
    if (left->from > right->from)
        std::swap(left, right);
    // Both sides may cross the outline and still not cut through it: then the pieces overlap.
    if (left->to > right->from || right->to > left->from + outline.segments.size())
        return {};
    return std::array{left->outline, right->outline};
}

SealEdge_Data MapEdgeSealing(const SealEdge_Data& bands, const std::vector<int>& edgeMap) {
    SealEdge_Data mapped = bands;
    mapped.segments = mapRuns(bands.segments, edgeMap, std::equal_to());
    return mapped;
}

std::vector<tagEdgeMat> mapEdgeMaterials(const std::vector<tagEdgeMat>& materials,
                                         const std::vector<int>& edgeMap) {
    // Each entry is a strip with allowances of its own, so equal ones stay apart.
    return mapRuns(materials, edgeMap, [](const tagEdgeMat& a, const tagEdgeMat& b) { return &a == &b; });
}
