#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <memory>

class Board;
class FurnitureBoard;
class QString;

// Null when the user cancels or picks something else than a board.
KIVADD_API std::unique_ptr<Board> pickBoard(const QString& prompt);

// The board stays lit up while a command works on it.
class KIVADD_API HighlightedBoard {
public:
    explicit HighlightedBoard(const FurnitureBoard& board);
    ~HighlightedBoard();
    HighlightedBoard(const HighlightedBoard&) = delete;
    HighlightedBoard& operator=(const HighlightedBoard&) = delete;

private:
    const FurnitureBoard& board;
};

// Turns a board with its own fittings about the Z axis of a system, given by its origin and a point on the X
// and Y axes.
void rotateBoard(AcDbObjectId board, const AcGePoint3d& origin, const AcGePoint3d& onX,
                 const AcGePoint3d& onY, double degrees);
