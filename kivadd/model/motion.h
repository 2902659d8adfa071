#pragma once

#include "kivadd/export.h"
#include "kivadd/shell/part_kinds.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// How boards, doors, drawers and units open: they turn about an axis or slide along one. The part's entity
// takes the members of its selectable groups along, so hold an OwnGroupOnly meanwhile. Points are in world
// coordinates, whatever system is current. Angles are radians, anticlockwise seen against the axis.

// A part that stands open by less than this is closed.
constexpr double kClosed = 1e-10;

// The user says how far. Both give what he did, 0 when he cancels. The point `zero` of the part follows the
// pointer; a part that he slides off its axis goes back.
KIVADD_API double letUserTurn(AcDbObjectId part, const AcGePoint3d& axis1, const AcGePoint3d& axis2,
                              const AcGePoint3d& zero);
KIVADD_API double letUserSlide(AcDbObjectId part, const AcGePoint3d& axis1, const AcGePoint3d& axis2);

KIVADD_API void turnPart(AcDbObjectId part, const AcGePoint3d& axis1, const AcGePoint3d& axis2, double angle);
KIVADD_API void slidePart(AcDbObjectId part, const AcGeVector3d& way);

// Asks whether something is to turn or to slide, and for the axis. False when the user gives none.
KIVADD_API bool askForMotion(Kiv::MobileStyle& style, AcGePoint3d& axis1, AcGePoint3d& axis2);
