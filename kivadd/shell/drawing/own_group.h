#pragma once

#include "kivadd/shell/drawing/groups.h"
#include "platform/geometry/points.h"

// A board's own group holds what travels with it: its fittings, holes and attachments. The furniture that the
// board belongs to stays. A member of a unit has two own groups.

KIVADD_API AcDbObjectIdArray withOwnGroup(AcDbObjectId board, size_t ownGroups = 1); // the board comes first
KIVADD_API void MoveBoardEntity(AcDbObjectId board, const AcGeVector3d& way, size_t ownGroups = 1);
KIVADD_API void turnBoardEntity(AcDbObjectId board, const AcGePoint3d& onAxis, const AcGeVector3d& axis,
                                double radians);

// While this lives, a command that is given a board takes its own group and no other.
class KIVADD_API OwnGroupOnly {
public:
    explicit OwnGroupOnly(AcDbObjectId board);

private:
    PassedOverGroups furniture;
};
