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
    side.edgeMap.assign(side.segments.size(), kCutEdge);
    std::vector<Crossing> crossings = crossingsOf(outline.segments, side.segments);
    if (crossings.size() < 2 && !side.segments.empty()) {
        // A line from edge to edge may end a hair before them: plans have few decimals, and one side of a
        // slanted strip is shorter.
        constexpr double kHair = 0.01;
        PlaneSegment &first = side.segments.front(), &last = side.segments.back();
        first = first.part(-kHair / first.length(), 1);
        last = last.part(0, 1 + kHair / last.length());
        crossings = crossingsOf(outline.segments, side.segments);
    }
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
