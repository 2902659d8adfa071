#include "kivedit/tools/measure/board_boxes.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"

#include <algorithm>
#include <numeric>

namespace {

using Axis = double AcGePoint3d::*;
constexpr Axis kAxes[] = {&AcGePoint3d::x, &AcGePoint3d::y, &AcGePoint3d::z};

Axis longestAxis(const std::vector<AcDbExtents>& boxes) {
    AcDbExtents all;
    for (const AcDbExtents& box : boxes)
        all.addExt(box);
    return std::ranges::max(kAxes, {}, [&](Axis axis) { return all.maxPoint.*axis - all.minPoint.*axis; });
}

bool areNear(const AcDbExtents& a, const AcDbExtents& b, Axis axis, double gap) {
    return a.minPoint.*axis <= b.maxPoint.*axis + gap && b.minPoint.*axis <= a.maxPoint.*axis + gap;
}

} // namespace

AcDbExtents GetBoardBoxExtents(const Board& board) {
    const AcGeVector3d ex = board.length(), ey = board.width(), ez = board.thickness();
    AcDbExtents box;
    for (double x : {0.0, board.L}) {
        for (double y : {0.0, board.W}) {
            for (double z : {0.0, board.H})
                box.addPoint(board.p0 + ex * x + ey * y + ez * z);
        }
    }
    return box;
}

void kiv_GetFurnitureExtents(const AcDbObjectIdArray& boards, AcGePoint3d& centre, AcGePoint3d& lower,
                             AcGePoint3d& upper) {
    AcDbExtents box;
    for (AcDbObjectId id : boards) {
        if (Board board; board.FromObjectId(id))
            box.addExt(GetBoardBoxExtents(board));
    }
    if (box.empty)
        return;
    lower = box.minPoint;
    upper = box.maxPoint;
    centre = kiv_MidPoint(lower, upper);
}

// A sweep along the room: each box meets only those that begin before it ends.
std::vector<std::vector<int>> laterNeighbours(const std::vector<AcDbExtents>& boxes, double gap) {
    const Axis sweep = longestAxis(boxes);
    std::vector<int> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return boxes[i].minPoint.*sweep; });

    std::vector<std::vector<int>> neighbours(boxes.size());
    for (auto a = order.begin(); a != order.end(); ++a) {
        for (auto b = a + 1; b != order.end() && areNear(boxes[*a], boxes[*b], sweep, gap); ++b) {
            if (std::ranges::all_of(kAxes,
                                    [&](Axis axis) { return areNear(boxes[*a], boxes[*b], axis, gap); }))
                neighbours[std::min(*a, *b)].push_back(std::max(*a, *b));
        }
    }
    for (std::vector<int>& later : neighbours)
        std::ranges::sort(later);
    return neighbours;
}
