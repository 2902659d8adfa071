#pragma once

// Desk tops that hang on screens. They are plain boards: the screens only give them their place and length.

struct tagScreenTableBoardData {
    enum Kind : int { None = -1, Straight, Whole, Corner, QuarterDisc, HalfDisc, Rounded };

    int kind = None;
    double depth1 = 0;
    double depth2 = 0; // of the second arm of an L
    double height = 0; // of the top face
    double thick = 0;
    double radius = 0;
};

// Lets the user pick the screens and makes one board, as one undo group. False when there is none: then there
// is no group either.
bool placeDeskBoard(const tagScreenTableBoardData& desk);
