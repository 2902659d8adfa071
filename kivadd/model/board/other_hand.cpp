#include "kivadd/model/board/other_hand.h"

#include "kivadd/material/edges/edge_map.h"
#include "kivadd/model/board/board.h"

#include <numbers>

static void renumberEdges(Board& board) {
    if (board.sealEdge.segments.empty() && board.edgeMats.empty())
        return;
    EdgeMap map(board.bandedOutline().edges());
    const int count = int(map.size());
    // A drawn outline keeps its corner 0; on the others it changes places with corner 1.
    const int mirrorOfFirst = board.style == Kiv::Board_Style::Random ? 0 : 1;
    for (int edge = 0; edge < count; ++edge)
        map[edge] = (count + mirrorOfFirst - edge - 1) % count;
    board.sealEdge = MapEdgeSealing(board.sealEdge, map);
    board.edgeMats = mapEdgeMaterials(board.edgeMats, map);
    for (tagEdgeMat& strip : board.edgeMats)
        std::swap(strip.startAllowance, strip.endAllowance);
}

void mirrorEdgesLengthwise(Board& board) {
    using std::numbers::pi;
    renumberEdges(board);
    board.baseEdgeL = board.baseEdgeL == 2 ? 4 : 2;
    if (board.frontEdge % 2 == 0 && board.frontEdge > 0)
        board.frontEdge = 6 - board.frontEdge;
    board.tmark.x = board.L - board.tmark.x;
    board.tmark.angle = std::fmod(3 * pi - board.tmark.angle, 2 * pi);
}
