#pragma once

// For the commands that let the user drag a board or its size.

#include <optional>

class Board;

struct BoardDirection {
    enum Axis : int { Length = 1, Width, Both } axis; // as the board's own drags number them
    bool forwards;                                    // beyond the far end, not before the origin
};

// The user points beside an end of the board, beside a side, or at the board itself, and arrows on it show
// what that means. Nothing when he cancels.
std::optional<BoardDirection> PickBoardDirection(const Board& board);
