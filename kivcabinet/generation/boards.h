#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <array>

// A rectangular board, told in the coordinates of what it belongs to.
struct PlannedBoard {
    struct Look {
        const char* name;
        const char* layer; // null: that of all boards
        int colour;
    };
    struct Axes {
        AcGeVector3d length, width; // the thickness makes them a right-handed system
    };

    Look look;
    AcGePoint3d corner;
    Axes axes;
    double length, width, thickness;

    bool hasSize() const;
    // The four points by which boards are placed, in world coordinates.
    std::array<AcGePoint3d, 4> points(const AcGeMatrix3d& toWorld) const;
    // A null id for a board without size.
    AcDbObjectId make(const AcGeMatrix3d& toWorld = {}) const;
};
