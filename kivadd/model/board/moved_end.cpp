#include "kivadd/model/board/moved_end.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/texts.h"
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

void moveEnd(Corners& corners, const AcGeVector2d& way, double place) {
    const size_t edge = edgeAtEnd(corners, way);
    const double distance = place - reach(corners, way);
    // Between slanted edges the end doesn't come as far as the edge.
    const Corners tried = withEdgeMoved(corners, edge, way, distance);
    const double come = tried.empty() ? 0 : reach(tried, way) - reach(corners, way);
    const Corners moved =
        come * distance > 0 ? withEdgeMoved(corners, edge, way, distance * (distance / come)) : Corners();
    if (!moved.empty() && std::abs(reach(moved, way) - place) < kAligned.equalPoint)
        corners = moved;
}

} // namespace

bool moveOutlineEnds(FurnitureBoard& part, const std::vector<Resize>& sizes) {
    if (!part.kivIsKindOf(Board::GetThisClass()) || sizes.front().size == &FurnitureBoard::H)
        return false;
    auto& board = static_cast<Board&>(part);
    BdSty_Random& shape = board.styleData.random;
    const bool isPiece = board.IsStretchedOutline() && shape.isPiece && shape.drawn;
    double length = board.L, width = board.W;
    const auto outline = isPiece ? fittedOutline(*shape.drawn, false, length, width, shape.ArcNum) : nullptr;
    constexpr int kFourCornersAndTheFirst = 5;
    if (!outline || outline->numVerts() != kFourCornersAndTheFirst)
        return false;
    Corners corners;
    for (int i = 0; i + 1 < outline->numVerts(); ++i)
        corners.push_back(outline->vertices[i].point);

    std::vector<std::pair<AcGeVector2d, double>> ends; // with the place to which each goes
    for (const Resize& size : sizes) {
        const AcGeVector2d way = size.size == &FurnitureBoard::L ? AcGeVector2d{1, 0} : AcGeVector2d{0, 1};
        const double change = size.wanted - board.*size.size;
        for (const auto& [end, distance] :
             {std::pair(way, change * (1 - size.atOrigin)), {-way, change * size.atOrigin}}) {
            if (distance != 0)
                ends.emplace_back(end, reach(corners, end) + distance);
        }
    }
    for (int round = 0; round < 2; ++round) { // along a slanted edge, one end takes another with it
        for (const auto& [end, place] : ends)
            moveEnd(corners, end, place);
    }
    if (std::ranges::any_of(ends, [&](const auto& end) {
            return std::abs(reach(corners, end.first) - end.second) > kAligned.equalPoint;
        }))
        return false;
    shape.drawn = Curve{polygonThrough(corners, true)};
    const double left = -reach(corners, {-1, 0}), low = -reach(corners, {0, -1});
    constexpr int kWithoutNoise = 6;
    board.L = asShown(reach(corners, {1, 0}) - left, kWithoutNoise);
    board.W = asShown(reach(corners, {0, 1}) - low, kWithoutNoise);
    board.setFrame(board.movedBy(board.length() * left + board.width() * low));
    return true;
}
