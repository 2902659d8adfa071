#pragma once

// What the commands that fit a joint ask first: the edge, and the end to measure from.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivhardware/model/hardware.h"
#include "kivhardware/model/standard_layout.h"

#include <optional>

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

// Says itself which board is too thin.
bool hasDepthInBoards(HardWare& fitting);
// Either board of a joint may end before the other, or have a notch there. What has no room for its holes in
// both is left out.
bool liesOnItsBoards(HardWare& fitting, double room = kHalfHole);
bool missesWood(HardWare& fitting); // where both boards are
void reportLeftOut(int count, bool alsoInCopies = false);

const QString kBoardsApart = "所選的兩塊板沒有相連。";
