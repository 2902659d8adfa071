#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/material/board_design.h"
#include "kivadd/material/board_outline.h"
#include "kivparam/units/expressions.h"

// The recipe of one board of a parametric unit. The board's own coordinate system lies at its base point,
// with x along its length, y along its width and z along its thickness.
struct KIVPARAM_API Param_Board : BoardDesign {
    // Along which axes of the unit length, width and thickness run. Any other number counts as LikeFront.
    enum Orientation : int {
        LikeSide = 0,  // Y, Z, X
        LikeTop = 1,   // X, Y, Z
        LikeFront = 2, // X, Z, -Y
    };

    void SetValue(const Param_Board& other) { *this = other; }
    void Serialize(Archive& archive); // reads every version, writes the newest

    // On which its bands and edge materials count, whatever sizes the unit gets: no edge is too short there.
    BoardOutline outline() const;
    // A unit has its front at Y = 0.
    int frontEdge() const { return orientation == LikeSide ? 4 : orientation == LikeTop ? 1 : 0; }

    int serial = 0; // by which other boards and hardware schemes name it
    QString length; // expressions
    QString width;
    QString thickness;
    int orientation = LikeSide;
    int baseBoard = 0;         // serial of an earlier board; 0 is the unit itself
    PointExpression basePoint; // in the coordinate system of that one

    Kiv::Board_Style style = Kiv::Board_Style::Rectangle;
    tagBoardStyleData styleData;
    int colour = 130;

    Kiv::MobileStyle motion = Kiv::MobileStyle::Fixed;
    PointExpression axis1; // in its own coordinate system
    PointExpression axis2;
};
