#pragma once

#include "kivadd/shell/drawing/groups.h"

// The board with what travels with it: its fittings, holes and attachments.
KIVADD_API AcDbObjectIdArray withOwnGroup(AcDbObjectId board);

// While this lives, a command that is given a board takes what the board's own group holds (its fittings and
// holes), but not the furniture that the board belongs to.
class KIVADD_API OwnGroupOnly {
public:
    // A member of a unit has two own groups.
    explicit OwnGroupOnly(AcDbObjectId board, size_t ownGroups = 1);

private:
    PassedOverGroups furniture;
};
