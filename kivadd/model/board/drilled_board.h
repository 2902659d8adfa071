#pragma once

#include "kivadd/model/board/board_records.h"
#include "platform/drawing/entity.h"
#include "platform/geometry/plane_segments.h"

#include <vector>

class FurnitureBoard;

// What is cut through a board, in the board's own coordinates. Its arcs are given as short steps.
struct BoardOpening {
    explicit BoardOpening(const std::vector<AcGePoint3d>& points);
    bool isNear(const AcGePoint2d& point, double distance) const;

    std::vector<PlaneSegment> outline;
    AcDbExtents box;
};

// Whether a fitting reaches a board: each of its holes there begins on the board's surface and leads into it.
// The board that the fitting belongs to holds it closely; another one may stand off a little, as where a
// joint has some play. A round hole may name a second corner: that of a hinge's cup is the nearest
// point of the edge that it keeps its distance from; one that begins inside the board, between the pieces of
// a frame, names its own mouth. `wholly` tells that none may break out of an edge or into an opening.
KIVADD_API bool liesIn(const std::vector<tagHole>& holes, FurnitureBoard& board, bool ownBoard,
                       bool wholly = false);
