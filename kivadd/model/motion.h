#pragma once

#include "kivadd/export.h"
#include "kivadd/shell/part_kinds.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// How boards, doors, drawers and units open: they turn about an axis or slide along one. Points are in world
// coordinates, whatever system is current. Angles are radians, anticlockwise seen against the axis.

// A part that stands open by less than this is closed.
constexpr double kClosed = 1e-10;

struct Motion {
    Kiv::MobileStyle style;
    AcGePoint3d axis1, axis2;
};

// These move an entity with its own group and leave the rest of the furniture where it is.

// Gives how far the user has turned or slid the part: 0 when it is fixed, when he cancels, or when he slides
// it off its axis. While it turns, its point `zero` follows the pointer.
KIVADD_API double letUserOpen(AcDbObjectId part, const Motion& motion, const AcGePoint3d& zero);
// By an angle or a distance. False when that is nothing, or the part is fixed.
KIVADD_API bool movePart(AcDbObjectId part, const Motion& motion, double amount);

// Asks whether something is to turn or to slide, and for the axis. False when the user gives none.
KIVADD_API bool askForMotion(Kiv::MobileStyle& style, AcGePoint3d& axis1, AcGePoint3d& axis2);
