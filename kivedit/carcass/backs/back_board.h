#pragma once

#include "kivadd/model/board/board.h"

// The back of a cabinet or a desk: length from left to right, width upwards, thickness towards the front.
class BackBoard : public Board {
public:
    KIV_CLASS(BackBoard, Board)
    BackBoard();
};
