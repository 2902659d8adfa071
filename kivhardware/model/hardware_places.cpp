// Where a fitting belongs when its boards have got other sizes, and whether it reaches them.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/drilled_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/model/hardware.h"

#include <algorithm>

namespace {

constexpr double kSamePlace = 0.01;

// The places of some fittings along a board that was `before` long and is `now`.
struct Row {
    double before, now;
    bool spread = true; // each keeps to what is nearest, an end or the middle; otherwise all keep to one end
    bool fromFarEnd = false;

    double moved(double place) const {
        const double growth = now - before, toFarEnd = before - place;
        if (!spread)
            return fromFarEnd ? place + growth : place;
        if (std::abs(place - before / 2) < std::min(place, toFarEnd))
            return place + growth / 2;
        return place <= toFarEnd ? place : place + growth;
    }
};

Row rowThrough(std::vector<double> places, double before, double now, bool measuredFromOneEnd,
               bool thatIsTheFarEnd) {
    constexpr double kRounding = 1, kRoom = 32; // layouts are typed in tenths; so far apart two never meet
    std::ranges::sort(places);
    Row row{before, now};
    const double atStart = places.front(), atEnd = before - places.back();
    bool symmetric = true, hasRoom = true;
    for (size_t i = 0; i < places.size(); ++i) {
        symmetric &= std::abs(places[i] + places[places.size() - 1 - i] - before) < kRounding;
        hasRoom &= i == 0 || row.moved(places[i]) - row.moved(places[i - 1]) >
                                 std::min(places[i] - places[i - 1], kRoom) - kRounding;
    }
    row.spread = (symmetric || !measuredFromOneEnd) && hasRoom;
    row.fromFarEnd = measuredFromOneEnd ? thatIsTheFarEnd : atEnd < atStart - kRounding;
    return row;
}

} // namespace

void HardWare::RememberBoard() {
    if (const auto first = boards.empty() ? nullptr : openAs<Board>(boards.front()))
        RememberBoard(*first);
}

void HardWare::RememberBoard(const Board& first) {
    boardThen = {first.p0, first.farCorner()};
    const AcGeVector3d along = Towards(fix[1]);
    for (const auto& [axis, size] : {std::pair(first.length(), first.L), std::pair(first.width(), first.W)}) {
        if (along.isParallelTo(axis, kContact) && (along.dotProduct(axis) > 0) == measuredFromEnd) {
            boardThen[0] += axis * size;
            boardThen[1] -= axis * size;
        }
    }
}

double HardWare::PlaceAlong(const Board& first, const AcGeVector3d& axis, double size,
                            const std::vector<std::unique_ptr<HardWare>>& joint) const {
    const auto along = [&](const AcGePoint3d& point) { return (point - first.p0).dotProduct(axis); };
    const auto [start, end] = std::minmax({along(boardThen[0]), along(boardThen[1])});
    const double before = end - start, place = along(fix[0]);
    for (const AcGeVector3d& out : OuterWays()) {
        if (!out.isParallelTo(axis, kContact))
            continue;
        const bool atEnd = out.dotProduct(axis) > 0;
        if (KnowsBoard())
            return atEnd ? size - (end - place) : place - start; // an outline has inner edges too
        return first.IsRectangleStyle() ? (atEnd ? size : 0) : place;
    }
    if (!KnowsBoard() || std::abs(before - size) < kSamePlace)
        return place;

    std::vector<double> places{place - start};
    for (const auto& other : joint) {
        if (other.get() != this && other->KnowsBoard() && other->StandsInRow() == StandsInRow())
            places.push_back(along(other->fix[0]) -
                             std::min(along(other->boardThen[0]), along(other->boardThen[1])));
    }
    const bool fromFarEnd = along(boardThen[0]) > along(boardThen[1]);
    return rowThrough(places, before, size, StandsInRow(), fromFarEnd).moved(place - start);
}

AcGeVector3d HardWare::WayToPlace(const Board& first,
                                  const std::vector<std::unique_ptr<HardWare>>& joint) const {
    AcGeVector3d way;
    for (const auto& [axis, size] : {std::pair(first.length(), first.L), std::pair(first.width(), first.W),
                                     std::pair(first.thickness(), first.H)})
        way += axis * (PlaceAlong(first, axis, size, joint) - (fix[0] - first.p0).dotProduct(axis));
    return way.length() < kSamePlace ? AcGeVector3d() : way;
}

bool HardWare::Resettle(const AcGeVector3d& way, const Board& first, const Board*) {
    MovePoints(way);
    RememberBoard(first);
    return !way.isZeroLength();
}

bool HardWare::Reaches(Board& board) {
    const size_t place = std::ranges::find(boards, board.id) - boards.begin();
    if (place == boards.size() || !currentLayout)
        return false;
    if (!UpdateHoleData())
        return board.distanceTo(fix[0]) < kContactGap;
    const bool drills = place < holesByBoard.size() && !holesByBoard[place].empty();
    return liesIn(drills ? holesByBoard[place] : Bearings(place), board, place == 0, drills && !CutsEdge());
}
