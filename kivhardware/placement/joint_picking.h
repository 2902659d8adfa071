#pragma once

// What the commands that fit a joint ask first: the boards, the edge, and the end to measure from.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"

#include <optional>

// Asks for a board, which stays lit up while this lives. False when the user picks none.
class LitBoard {
public:
    explicit LitBoard(const QString& prompt) : LitBoard(pickBoard(prompt)) {}
    explicit LitBoard(std::unique_ptr<Board> picked);

    explicit operator bool() const { return bool(board); }
    Board& operator*() const { return *board; }
    Board* operator->() const { return board.get(); }

private:
    std::unique_ptr<Board> board;
    std::optional<HighlightedBoard> light;
};

// The narrow face of a board along which fittings are measured off.
struct JointLine {
    int face = 0; // 1 to 4; 0 for the edge of the outline from p1 to p2
    AcGePoint3d p1, p2;
    double length = 0, thickness = 0;
    bool fromEnd = false;

    double position(double measured) const { return fromEnd ? length - measured : measured; }
    QString referenceText() const; // its sizes, for the dialogs
};

JointLine askJointOnFace(Board& board, int face);      // asks for the direction
std::optional<JointLine> askJointOnEdge(Board& board); // asks for the edge, then for the direction
