// Where a fitting belongs when its boards have got other sizes, and whether it reaches them. This finds the
// lines along the board on which its fittings stand; placesOn() says where on such a line, and their RowRules
// where in a row.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/drilled_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/hardware.h"
#include "kivhardware/model/line_places.h"
#include "platform/drawing/database.h"
#include "platform/editor/warnings.h"

#include <algorithm>
#include <limits>
#include <map>

namespace {

constexpr double kSamePlace = 0.01;
constexpr double kTouches = 0.5;

std::array<std::pair<AcGeVector3d, double>, 3> axesOf(const Board& board) {
    return {{{board.length(), board.L}, {board.width(), board.W}, {board.thickness(), board.H}}};
}

BoardCorners cornersOf(const Board& board) { return {board.p0, board.farCorner()}; }
bool isKnown(const BoardCorners& corners) { return !corners[0].isEqualTo(corners[1]); }

bool hasSizeOf(const Board& board, const BoardCorners& before) {
    return std::ranges::all_of(axesOf(board), [&](const auto& axis) {
        return std::abs(std::abs((before[1] - before[0]).dotProduct(axis.first)) - axis.second) < kSamePlace;
    });
}

} // namespace

void HardWare::RememberBoard() {
    home = kNoBoard;
    if (boards.empty())
        carried = BoardOver().handle();
    if (const auto first = FirstBoard())
        RememberBoard(*first);
}

AcDbObjectId HardWare::Carried() const { return AcDbDatabase::working().objectByHandle(carried); }

std::unique_ptr<Board> HardWare::FirstBoard() const {
    return openAs<Board>(boards.empty() ? Carried() : boards.front());
}

AcDbObjectId HardWare::BoardOver() const {
    const AcGeVector3d reach(kTouches, kTouches, kTouches);
    for (AcDbObjectId near : AcDbDatabase::working().entitiesNear({fix[0] - reach, fix[0] + reach, false})) {
        const auto board = openAs<Board>(near);
        if (board && StandsUnder(*board))
            return near;
    }
    return {};
}

void HardWare::RememberBoard(const Board& first) {
    boardThen = BoardNow(first);
    boardAtMove = kNoBoard;
    notesMoves = true;
}

BoardCorners HardWare::BoardNow(const Board& first) const {
    BoardCorners corners = cornersOf(first);
    const AcGeVector3d along = Towards(fix[1]);
    for (const auto& [axis, size] : axesOf(first)) {
        if (along.isParallelTo(axis, kContact) && (along.dotProduct(axis) > 0) == measuredFromEnd) {
            corners[0] += axis * size;
            corners[1] -= axis * size;
        }
    }
    return corners;
}

std::optional<RowPlace> HardWare::PlaceInRow(const Board& first) const {
    const AcGeVector3d along = measuredFromEnd ? -Towards(fix[1]) : Towards(fix[1]);
    for (const auto& [axis, size] : axesOf(first)) {
        if (!StandsInRow() || !along.isParallelTo(axis, kContact))
            continue;
        return StandIn(cornersOf(first), along.dotProduct(axis) > 0 ? axis : -axis);
    }
    return {};
}

std::optional<RowPlace> HardWare::PlaceInRow(const Board& first, const AcGeVector3d& axis) const {
    const std::optional<RowPlace> row = PlaceInRow(first);
    return row && row->along.isParallelTo(axis, kContact) ? row : std::nullopt;
}

RowPlace HardWare::StandIn(const BoardCorners& board, const AcGeVector3d& axis) const {
    const double a = (fix[0] - board[0]).dotProduct(axis), b = (fix[0] - board[1]).dotProduct(axis);
    return {axis, std::max(a, b), std::abs(a - b)};
}

RowPlace HardWare::PlaceBefore(const RowPlace& now) const {
    return isKnown(boardThen) ? StandIn(boardThen, now.along) : now;
}

void HardWare::FollowRule(const RowRule& told, const Board& first, double length) {
    const std::optional<RowPlace> row = PlaceInRow(first);
    const bool isTold = row && told.kind != RowRule::Untold;
    rowRule = isTold ? told.movedTo(row->place, row->length, length).text() : QString();
}

void HardWare::StayOnPiece() {
    const auto piece = FirstBoard();
    std::optional<RowPlace> row = piece ? PlaceInRow(*piece) : std::nullopt;
    if (row && std::abs(PlaceBefore(*row).place - row->place) > kSamePlace) {
        measuredFromEnd = !measuredFromEnd;
        row = PlaceInRow(*piece);
    }
    if (row)
        rowRule = RowRule::measured(row->place).text();
    RememberBoard();
    setXData(PartList());
}

void HardWare::NoteOwnMove() {
    const auto first = FirstBoard();
    if (!first || !isKnown(boardThen) || (boards.empty() && !StandsUnder(*first)))
        RememberBoard();
    else
        boardAtMove = BoardNow(*first);
    setXData(PartList());
}

AcGeVector3d HardWare::WayInOlderDrawing() const {
    const auto first = notesMoves ? nullptr : FirstBoard();
    if (!first || !hasSizeOf(*first, boardThen) || (boards.empty() && !StandsUnder(*first)))
        return {};
    return boardThen[0] + (boardThen[1] - boardThen[0]) / 2 - first->middle();
}

void HardWare::CountOwnMoves(const Joint& joint, const Board& first) {
    const auto isMoved = [](const auto& fitting) { return isKnown(fitting->boardAtMove); };
    if (std::ranges::none_of(joint, isMoved))
        return;
    const std::vector<AcGeVector3d> ways = WaysToPlaces(joint, first);
    for (size_t i = 0; i < joint.size(); ++i) {
        HardWare& fitting = *joint[i];
        if (isMoved(joint[i]) && !ways[i].isZeroLength())
            fitting.CountFrom(fitting.boardAtMove, first);
        fitting.boardAtMove = kNoBoard;
        fitting.setXData(fitting.PartList()); // one that finds no place is read again
    }
}

void HardWare::CountFrom(const BoardCorners& board, const Board& first) {
    const BoardCorners before = std::exchange(boardThen, board);
    home = kNoBoard;
    for (const auto& [axis, size] : axesOf(first)) {
        const auto [along, place, length] = StandIn(board, axis);
        const auto leadsOut = [&](const AcGeVector3d& out) { return out.isParallelTo(axis, kContact); };
        if (place < -kTouches || place > length + kTouches || std::ranges::any_of(OuterWays(), leadsOut)) {
            for (size_t corner = 0; corner < before.size(); ++corner)
                boardThen[corner] += axis * (before[corner] - board[corner]).dotProduct(axis);
        } else if (const std::optional<RowPlace> row = PlaceInRow(first, axis)) {
            const RowPlace there = StandIn(board, row->along);
            rowRule = RowRule(rowRule).movedTo(there.place, there.length, there.length).text();
        }
    }
}

bool HardWare::StandsUnder(const Board& board) const {
    const AcGeVector3d up = Towards(fix[3]);
    bool isUnder = false;
    for (const auto& [axis, size] : axesOf(board)) {
        const double place = (fix[0] - board.p0).dotProduct(axis);
        if (place < -kTouches || place > size + kTouches)
            return false;
        if (axis.isParallelTo(up, kContact))
            isUnder = (axis.dotProduct(up) > 0 ? place : size - place) < kTouches;
    }
    return isUnder;
}

std::optional<double> HardWare::PlaceByFace(const Board& first, const AcGeVector3d& axis, double size) const {
    for (const AcGeVector3d& out : OuterWays()) {
        if (!out.isParallelTo(axis, kContact))
            continue;
        const bool atEnd = out.dotProduct(axis) > 0;
        if (isKnown(boardThen)) {
            const RowPlace before = StandIn(boardThen, axis);
            return atEnd ? size - (before.length - before.place)
                         : before.place; // an outline has inner edges too
        }
        if (first.IsRectangleStyle())
            return atEnd ? size : 0;
    }
    return isKnown(boardThen) ? std::nullopt : std::optional((fix[0] - first.p0).dotProduct(axis));
}

BoardCorners HardWare::BoardAtHome() const { return isKnown(home) ? home : boardThen; }

LineMember HardWare::InLine(const Board& first, const AcGeVector3d& axis) const {
    const BoardCorners board = BoardAtHome();
    const RowPlace placed = StandIn(board, axis);
    if (const std::optional<RowPlace> row = PlaceInRow(first, axis))
        return {placed.place, placed.length, row->along.dotProduct(axis) < 0, RowRule(rowRule)};
    return {placed.place, placed.length, (board[1] - board[0]).dotProduct(axis) < 0, {}};
}

std::vector<AcGeVector3d> HardWare::WaysToPlaces(const Joint& joint, const Board& first) {
    constexpr double kBesideCam = 16, kBesideHinge = 36, kNoneNeeded = std::numeric_limits<double>::lowest();
    std::vector<AcGeVector3d> ways(joint.size());
    for (const auto& [axis, size] : axesOf(first)) {
        const auto isSettled = [&](const auto& fitting) {
            return std::abs(fitting->StandIn(fitting->boardThen, axis).length - size) < kSamePlace;
        };
        const bool areSettled = std::ranges::all_of(joint, isSettled);
        std::vector<double> places(joint.size());
        std::map<int, std::vector<size_t>> lines; // by the kind of their rule
        for (size_t i = 0; i < joint.size(); ++i) {
            const HardWare& fitting = *joint[i];
            const std::optional<double> byFace = fitting.PlaceByFace(first, axis, size);
            if (!byFace && !areSettled)
                lines[fitting.InLine(first, axis).rule.value_or(RowRule()).kind].push_back(i);
            places[i] = byFace ? *byFace : fitting.StandIn(fitting.boardThen, axis).place;
        }
        for (const auto& [kind, line] : lines) {
            const double room = joint.front()->boards.empty() ? kNoneNeeded
                                : kind == RowRule::Untold     ? kBesideHinge
                                                              : kBesideCam;
            std::vector<LineMember> members;
            for (const size_t number : line)
                members.push_back(joint[number]->InLine(first, axis));
            const std::vector<double> inLine = placesOn(size, members, room);
            for (size_t i = 0; i < line.size(); ++i) {
                if (!isSettled(joint[line[i]]))
                    places[line[i]] = inLine[i];
            }
        }
        for (size_t i = 0; i < joint.size(); ++i)
            ways[i] += axis * (places[i] - (joint[i]->fix[0] - first.p0).dotProduct(axis));
    }
    for (AcGeVector3d& way : ways) {
        if (way.length() < kSamePlace)
            way = {};
    }
    return ways;
}

bool HardWare::Resettle(const AcGeVector3d& way, const Board& first, const Board*) {
    home = BoardAtHome();
    MovePoints(way);
    if (!isKnown(home) || hasSizeOf(first, home))
        home = kNoBoard;
    RememberBoard(first);
    return !way.isZeroLength();
}

bool HardWare::Reaches(Board& board) {
    const size_t place = std::ranges::find(boards, board.id) - boards.begin();
    if (place == boards.size() || homeless || !currentLayout)
        return false;
    if (!UpdateHoleData())
        return board.distanceTo(fix[0]) < kContactGap;
    const bool drills = place < holesByBoard.size() && !holesByBoard[place].empty();
    return liesIn(drills ? holesByBoard[place] : Bearings(place), board, place == 0, drills && !CutsEdge());
}

bool HardWare::HasDepthIn(const Board& board) {
    constexpr double kSkin = 0.5;
    Holes holes;
    if (UpdateHoleData()) // what the catalogue lacks isn't placed anyway
        GetHardWareHolePoints(board.id, holes);
    const bool fits = std::ranges::none_of(holes, [&](const tagHole& hole) {
        const AcGeVector3d way = hole.axisPoint - hole.centre, across = board.thickness();
        if (way.isParallelTo(across, kContact))
            return hole.depth > board.H + kSkin;
        const double height = (hole.centre - board.p0).dotProduct(across);
        return way.isPerpendicularTo(across, kContact) &&
               std::max(hole.radius - height, height + hole.radius - board.H) > kSkin;
    });
    if (!fits)
        warnOnce(
            QString("%1只厚 %2，裝不下%3!").arg(board.name + board.partNo, kiv_FtoS(board.H, 1), itemText()));
    return fits;
}
