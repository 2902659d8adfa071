#pragma once

#include "kivadd/model/board/board.h"

// The boards that close a carcass above and below: length from left to right, width from front to back,
// thickness upwards. Their forms differ only in how they are put to the two sides that the user picks.

class TopBoard : public Board {
public:
    KIV_CLASS(TopBoard, Board)
    TopBoard();
    CarcassEnd closedEnd() const override { return CarcassEnd::Top; }
};

class FloorBoard : public Board {
public:
    KIV_CLASS(FloorBoard, Board)
    FloorBoard();
    CarcassEnd closedEnd() const override { return CarcassEnd::Floor; }
};

// Flush: on or under the sides, and ending with their outer faces
class PT_TopBoard : public TopBoard {
public:
    KIV_CLASS(PT_TopBoard, TopBoard)
    bool GetDataFromDlg() override;
};

class PT_FloorBoard : public FloorBoard {
public:
    KIV_CLASS(PT_FloorBoard, FloorBoard)
    bool GetDataFromDlg() override;
};

// Clamped between the sides
class IN_TopBoard : public TopBoard {
public:
    KIV_CLASS(IN_TopBoard, TopBoard)
    bool GetDataFromDlg() override;
};

class IN_FloorBoard : public FloorBoard {
public:
    KIV_CLASS(IN_FloorBoard, FloorBoard)
    bool GetDataFromDlg() override;
};

// Overhanging: on or under the sides, and reaching beyond them
class CT_TopBoard : public TopBoard {
public:
    KIV_CLASS(CT_TopBoard, TopBoard)
    bool GetDataFromDlg() override;
};

class CT_FloorBoard : public FloorBoard {
public:
    KIV_CLASS(CT_FloorBoard, FloorBoard)
    bool GetDataFromDlg() override;
};
