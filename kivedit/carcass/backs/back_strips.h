#pragma once

#include "kivadd/model/board/board.h"

// A strip that stiffens the back. It has the axes of a back board, and may bound one.
class BackBelt : public Board {
public:
    KIV_CLASS(BackBelt, Board)
    BackBelt();

    EntityList MakeBoardMark() override; // its middle line
};
