#include "kivadd/model/board/moved_end.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "platform/drawing/curve_entities.h"

#include <algorithm>

namespace {

using Corners = std::vector<AcGePoint2d>;

double reach(const Corners& corners, const AcGeVector2d& way) {
    const auto along = [&](const AcGePoint2d& corner) { return (corner - AcGePoint2d{}).dotProduct(way); };
    return along(std::ranges::max(corners, {}, along));
}

// The edge that is most square to the way, of those at that end.
size_t edgeAtEnd(const Corners& corners, const AcGeVector2d& way) {
    const double end = reach(corners, way);
    size_t edge = 0;
    double leastLean = 2;
    for (size_t i = 0; i < corners.size(); ++i) {
        const AcGePoint2d from = corners[i], to = corners[(i + 1) % corners.size()];
        const double lean = std::abs((to - from).normal().dotProduct(way));
        const bool isAtEnd = std::abs(reach({from, to}, way) - end) < kAligned.equalPoint;
        if (isAtEnd && lean < leastLean) {
            edge = i;
            leastLean = lean;
        }
    }
    return edge;
}

// Its corners go along the edges beside it. None when it would meet the opposite edge.
Corners withEdgeMoved(Corners corners, size_t edge, const AcGeVector2d& way, double distance) {
    const size_t count = corners.size();
    AcGePoint2d &from = corners[edge], &to = corners[(edge + 1) % count];
    const AcGeVector2d across{from.y - to.y, to.x - from.x};
    const double rise = distance * way.dotProduct(across);
    const std::pair<AcGePoint2d&, AcGePoint2d> ends[] = {{from, corners[(edge + count - 1) % count]},
                                                         {to, corners[(edge + 2) % count]}};
    for (const auto& [corner, neighbour] : ends) {
        const AcGeVector2d beside = corner - neighbour;
        const double share = rise / beside.dotProduct(across);
        if (!(share > -1))
            return {};
        corner = corner + beside * share;
    }
    return corners;
}

void moveEnd(Corners& corners, const AcGeVector2d& way, double distance) {
    const size_t edge = edgeAtEnd(corners, way);
    const double wanted = reach(corners, way) + distance;
    // Between slanted edges the end doesn't come as far as the edge.
    const Corners tried = withEdgeMoved(corners, edge, way, distance);
    const double come = tried.empty() ? 0 : reach(tried, way) - reach(corners, way);
    const Corners moved =
        come * distance > 0 ? withEdgeMoved(corners, edge, way, distance * (distance / come)) : Corners();
    if (!moved.empty() && std::abs(reach(moved, way) - wanted) < kAligned.equalPoint)
        corners = moved;
}

} // namespace

void moveOutlineEnd(FurnitureBoard& part, const Resize& size) {
    if (!part.kivIsKindOf(Board::GetThisClass()))
        return;
    auto& board = static_cast<Board&>(part);
    BdSty_Random& shape = board.styleData.random;
    const bool isPiece = board.IsStretchedOutline() && shape.isPiece && shape.drawn;
    double length = board.L, width = board.W;
    const auto outline = isPiece ? fittedOutline(*shape.drawn, false, length, width, shape.ArcNum) : nullptr;
    constexpr int kFourCornersAndTheFirst = 5;
    if (!outline || outline->numVerts() != kFourCornersAndTheFirst || size.size == &FurnitureBoard::H)
        return;
    Corners corners;
    for (int i = 0; i + 1 < outline->numVerts(); ++i)
        corners.push_back(outline->vertices[i].point);
    const AcGeVector2d way = size.size == &FurnitureBoard::L ? AcGeVector2d{1, 0} : AcGeVector2d{0, 1};
    const double change = size.wanted - board.*size.size;
    if (size.atOrigin < 1)
        moveEnd(corners, way, change * (1 - size.atOrigin));
    if (size.atOrigin > 0)
        moveEnd(corners, -way, change * size.atOrigin);
    shape.drawn = Curve{polygonThrough(corners, true)};
    // Between edges that aren't parallel the new end has another length, and so has the board.
    const bool inLength = size.size == &FurnitureBoard::L;
    const AcGeVector2d across{way.y, way.x};
    const double low = -reach(corners, -across);
    (inLength ? board.W : board.L) = reach(corners, across) - low;
    board.setFrame(board.movedBy((inLength ? board.width() : board.length()) * low));
}
