#pragma once

#include "kivadd/model/board/board.h"

// The back of a cabinet or a desk: length from left to right, width upwards, thickness towards the front.
class BackBoard : public Board {
public:
    KIV_CLASS(BackBoard, Board)
    BackBoard();

    // Asks for four boards and the mounting, and builds the board between them. False when the user gives up.
    bool GetDataFromDlg() override;
};
