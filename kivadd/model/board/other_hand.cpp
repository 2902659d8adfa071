#include "kivadd/model/board/other_hand.h"

#include "kivadd/model/board/board.h"

#include <algorithm>
#include <numbers>

static void renumberEdges(Board& board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> isCorner;
    if ((board.sealEdge.segments.empty() && board.edgeMats.empty()) ||
        !board.GetContourVertexAtOrgin(points, isCorner))
        return;
    const int corners = int(std::ranges::count(isCorner, true)) - 1; // the first one is repeated
    // A drawn outline keeps its corner 0; on the others it changes places with corner 1.
    const int mirrorOfFirst = board.style == Kiv::Board_Style::Random ? 0 : 1;
    const auto mirrored = [&](int corner) { return (corners + mirrorOfFirst - corner) % corners; };
    const auto renumber = [&](auto& band) {
        if (corners > 0 && band.from != band.to)
            band.to = mirrored(std::exchange(band.from, mirrored(band.to)));
    };
    std::ranges::for_each(board.sealEdge.segments, renumber);
    std::ranges::for_each(board.edgeMats, renumber);
}

void mirrorEdgesLengthwise(Board& board) {
    using std::numbers::pi;
    renumberEdges(board);
    board.baseEdgeL = board.baseEdgeL == 2 ? 4 : 2;
    board.tmark.x = board.L - board.tmark.x;
    board.tmark.angle = std::fmod(3 * pi - board.tmark.angle, 2 * pi);
}
