#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "platform/geometry/plane.h"

class Board;

// From where to where the box of a board reaches, measured from a plane along its normal.
struct Span {
    double low, high;

    double size() const { return high - low; }
    double middle() const { return (low + high) / 2; }
};
Span spanOf(const Board& board, const AcGePlane& from);

bool liesParallel(const Board& board, const AcGePlane& plane);
