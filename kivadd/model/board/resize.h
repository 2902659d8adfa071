#pragma once

#include "kivadd/model/board/furniture_board.h"

class Board;

// A new size of a board, and how much of the change happens on the side of its origin: all, half or nothing.
struct Resize {
    double FurnitureBoard::*size;
    AcGePoint3d FurnitureBoard::*axisPoint;
    double wanted;
    double atOrigin = 0;
};

// The sizes as they are.
KIVADD_API Resize lengthOf(const FurnitureBoard& board);
KIVADD_API Resize widthOf(const FurnitureBoard& board);
KIVADD_API Resize thicknessOf(const FurnitureBoard& board);

// A board whose shape has a size of its own keeps it, and stays in place. The user is told.
KIVADD_API void rebuildWith(FurnitureBoard& board, std::vector<Resize> sizes);
// For a new board with the length and width that the user typed: it gets those that its style can have, and
// the user is told. A drawn shape takes its size when it is picked.
KIVADD_API void fitToStyle(Board& board);
// Says what size a drawn outline had, if the board stretches it. The tick for that lies behind a button, and
// may be another job's.
KIVADD_API void tellOfStretching(const Board& board);
