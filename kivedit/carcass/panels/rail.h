#pragma once

#include "kivadd/model/board/board.h"

// A rail or dust strip: a narrow board on edge at the front of a carcass, below a top, a floor or a shelf.
// Its length runs from left to right, its width up, its thickness out of the carcass.
class LookBoard : public Board {
public:
    KIV_CLASS(LookBoard, Board)
    LookBoard();

    bool GetDataFromDlg() override;
};
