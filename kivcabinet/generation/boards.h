#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/matrix.h"

// A board, told in the coordinates of what it belongs to.
struct PlannedBoard {
    struct Look {
        const char* name;
        const char* layer; // null: that of all boards
        int colour;
    };
    struct Axes {
        AcGeVector3d length, width; // the thickness makes them a right-handed system
        int frontEdge = 0;          // as a board's
    };

    Look look;
    AcGePoint3d corner;
    Axes axes;
    double length, width, thickness;
    std::optional<Curve> outline = {}; // in board coordinates, where it isn't a rectangle

    bool hasSize() const;
    BoardFrame frame(const AcGeMatrix3d& toWorld = {}) const;
    // A null id for a board without size.
    AcDbObjectId make(const AcGeMatrix3d& toWorld = {}) const;
};

inline constexpr PlannedBoard::Look kBacksplash{"擋水板", "櫥柜擋水板", 6};

AcDbObjectId makeKitchenBoard(const PlannedBoard::Look& look, const BoardFrame& frame, int frontEdge = 0,
                              const std::optional<Curve>& outline = {});
