#pragma once

// Boxes along the world's axes around boards. They come from frames and sizes; no solid is asked.

#include "kivedit/export.h"
#include "platform/drawing/entity.h"

class Board;

AcDbExtents GetBoardBoxExtents(const Board& board);

// Without a board among the ids the points stay as they are.
KIVEDIT_API void kiv_GetFurnitureExtents(const AcDbObjectIdArray& boards, AcGePoint3d& centre,
                                         AcGePoint3d& lower, AcGePoint3d& upper);

// For each box, the places of the later ones that lie no further than `gap` from it, in rising order.
KIVEDIT_API std::vector<std::vector<int>> laterNeighbours(const std::vector<AcDbExtents>& boxes, double gap);
