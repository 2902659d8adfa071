#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <memory>

class Board;

// Null when the user cancels or picks something else than a board.
std::unique_ptr<Board> pickBoard(const QString& prompt);

// The board stays lit up while a command works on it.
class HighlightedBoard {
public:
    explicit HighlightedBoard(Board& board);
    ~HighlightedBoard();
    HighlightedBoard(const HighlightedBoard&) = delete;
    HighlightedBoard& operator=(const HighlightedBoard&) = delete;

private:
    Board& board;
};

// Turns a board with its own fittings about the Z axis of a system, given by its origin and a point on the X
// and Y axes.
void rotateBoard(AcDbObjectId board, const AcGePoint3d& origin, const AcGePoint3d& onX,
                 const AcGePoint3d& onY, double degrees);
