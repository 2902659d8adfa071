#pragma once

// The design of a frame door: four pieces around glass, which cross rails may divide.

#include "kivadd/boardshape/board_frame.h"

#include <array>
#include <vector>

// One size for each piece of the frame.
struct FrameSizes {
    double left = 0, top = 0, right = 0, bottom = 0;
};

enum class FrameJoint : int { StilesThrough, RailsThrough, Mitred };

struct CrossRails {
    static constexpr int kMost = 3;

    int count = 0;
    bool evenly = true;
    double width = 50;
    std::array<double, kMost> distances{100, 100, 100}; // the clear height above each, from the top down
};

struct FrameGlass {
    double thickness = 5;
    bool inMiddle = true;    // of the door's thickness
    double grooveOffset = 0; // from the inner face
    double depthAllowance = 1;
    double widthAllowance = 0.5; // on each side
    bool embedsEqual = true;     // all as the left one
    FrameSizes embeds{6, 6, 6, 6};
    bool whole = false; // one pane behind the cross rails
};

struct FrameDoorData {
    BoardFrame frame{.L = 500, .W = 1000, .H = 18}; // its origin lies on the inner face
    FrameSizes widths{50, 50, 50, 50};
    FrameSizes thicknesses{18, 18, 18, 18};
    FrameJoint joint = FrameJoint::StilesThrough;
    CrossRails rails;
    FrameGlass glass;

    // Works out the values that follow from others: even distances, equal embeds, the groove's offset.
    void settle();
    void exchangeLeftAndRight();

    // The boards of a settled design
    struct Piece {
        BoardFrame frame;
        std::vector<AcGePoint2d> outline; // of a mitred one, in its own coordinates
    };
    std::array<Piece, 4> pieces() const;        // left, right, top, bottom
    std::vector<BoardFrame> panes() const;      // from the top down
    std::vector<BoardFrame> crossRails() const; // likewise
};
