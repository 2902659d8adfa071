#pragma once

#include "kivadd/model/board/board.h"

// The uprights of a carcass. Their length is its depth, their width its height.

class LeftSideBoard : public Board {
public:
    KIV_CLASS(LeftSideBoard, Board)
    LeftSideBoard();
    CarcassEnd closedEnd() const override { return CarcassEnd::Left; }

    bool GetDataFromDlg() override; // all but its place
    // Upright, with the depth along Y. `showMore` builds what is to be seen beside it while the point is
    // asked.
    bool PlaceAtPoint(const std::function<void()>& showMore = {});
};

class RightSideBoard : public Board {
public:
    KIV_CLASS(RightSideBoard, Board)
    RightSideBoard();
    CarcassEnd closedEnd() const override { return CarcassEnd::Right; }

    bool GetDataFromDlg() override; // at a distance from a left one
};
