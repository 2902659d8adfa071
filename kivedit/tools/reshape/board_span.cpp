#include "kivedit/tools/reshape/board_span.h"

#include "kivadd/model/board/board.h"

Span spanOf(const Board& board, const AcGePlane& from) {
    const AcGeVector3d ex = board.length(), ey = board.width(), ez = board.thickness();
    const double origin = from.signedDistanceTo(board.p0);
    Span span{origin, origin};
    for (const AcGeVector3d& edge : {ex * board.L, ey * board.W, ez * board.H}) {
        const double rise = edge.dotProduct(from.normal.normal());
        (rise < 0 ? span.low : span.high) += rise;
    }
    return span;
}

bool liesParallel(const Board& board, const AcGePlane& plane) {
    return (board.p3 - board.p0).isParallelTo(plane.normal, kAligned);
}
