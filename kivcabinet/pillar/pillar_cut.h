#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <vector>

// Makes room for a pillar in all boards above and below the notch, whose four corners are given in plan. A
// board is shortened, split or erased where that leaves rectangles, and else gets the notch as a cave.
void cutBoardsAtPillar(const std::vector<AcGePoint2d>& notch);
// The same for the boards alone that stand upright at this height.
void cutStandingBoards(const std::vector<AcGePoint2d>& notch, double height);

// Pillars are marked with it: cabinets that are made later have to be cut for them, too.
inline const QString kPillar = "KIV_KITCHEN_PILLAR";
bool reachIntoPillar(const AcDbObjectIdArray& parts);
