#pragma once

// The opening that back boards and their strips close, and how a back sits in it.

#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/reference_boards.h"

// Each of the four may be a strip, which counts as a board as deep as the strip is thick.
std::optional<Opening> FitBoundaryBoards(const Board& left, const Board& right, const Board& upper,
                                         const Board& lower);

struct Boundaries {
    AcDbObjectId left, right, upper, lower;
};

struct BackOpening : Opening {
    Boundaries boards;

    // Where the left and the lower board meet, at the rear edge of the left one.
    AcGePoint3d rearCorner() const;
};
// Nothing when the user gives up or his four boards frame no opening.
std::optional<BackOpening> pickBackOpening(ReferenceBoards& picked);

// A back or a strip by its lower left rear corner.
BoardFrame backFrame(const Sides& sides, const AcGePoint3d& corner, double L, double W, double H);

// A back that is let into the boards around it.
struct Insertion {
    double m_H = 3; // its thickness
    double m_left_depth = 3, m_right_depth = 3, m_up_depth = 3, m_down_depth = 3;
    double m_L_clear = 0.5, m_H_clear = 0; // play in the depth and the width of the grooves, on each side

    // The back's own lower left rear corner, from that of the clear space.
    AcGePoint3d outerCorner(const Sides& sides, const AcGePoint3d& clearCorner) const;
    void letInto(const Boundaries& boards, Board& back) const; // once it is built
};
