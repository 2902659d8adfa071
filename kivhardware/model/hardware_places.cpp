// Where a fitting belongs when its boards have got other sizes, and whether it reaches them.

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

AcGePoint3d middleOf(const BoardCorners& corners) { return corners[0] + (corners[1] - corners[0]) / 2; }

bool hasSizeOf(const Board& board, const BoardCorners& before) {
    return std::ranges::all_of(axesOf(board), [&](const auto& axis) {
        return std::abs(std::abs((before[1] - before[0]).dotProduct(axis.first)) - axis.second) < kSamePlace;
    });
}

// Whether one end of the board is where it was, in each direction.
bool sharesEnds(const Board& board, const BoardCorners& before) {
    return std::ranges::all_of(axesOf(board), [&](const auto& axis) {
        const auto [start, end] = std::minmax(
            {(before[0] - board.p0).dotProduct(axis.first), (before[1] - board.p0).dotProduct(axis.first)});
        return std::min(std::abs(start), std::abs(end - axis.second)) < kSamePlace;
    });
}

} // namespace

void HardWare::RememberBoards() {
    home.clear();
    if (boards.empty())
        carried = BoardOver().handle();
    if (const auto first = openAs<Board>(boards.empty() ? Carried() : boards.front()))
        RememberBoards(*first, boards.size() > 1 ? openAs<Board>(boards[1]).get() : nullptr);
}

AcDbObjectId HardWare::Carried() const { return AcDbDatabase::working().objectByHandle(carried); }

AcDbObjectId HardWare::BoardOver() const {
    const AcGeVector3d reach(kTouches, kTouches, kTouches);
    for (AcDbObjectId near : AcDbDatabase::working().entitiesNear({fix[0] - reach, fix[0] + reach, false})) {
        const auto board = openAs<Board>(near);
        if (board && StandsUnder(*board, {board->p0, board->farCorner()}))
            return near;
    }
    return {};
}

void HardWare::RememberBoards(const Board& first, const Board* second) {
    boardThen = {first.p0, first.farCorner()};
    secondThen = second ? second->middle() : AcGePoint3d();
    const AcGeVector3d along = Towards(fix[1]);
    for (const auto& [axis, size] : axesOf(first)) {
        if (along.isParallelTo(axis, kContact) && (along.dotProduct(axis) > 0) == measuredFromEnd) {
            boardThen[0] += axis * size;
            boardThen[1] -= axis * size;
        }
    }
}

std::optional<RowPlace> HardWare::PlaceInRow(const Board& first) const {
    const AcGeVector3d along = measuredFromEnd ? -Towards(fix[1]) : Towards(fix[1]);
    for (const auto& [axis, size] : axesOf(first)) {
        if (!StandsInRow() || !along.isParallelTo(axis, kContact))
            continue;
        const double place = (fix[0] - first.p0).dotProduct(axis);
        return along.dotProduct(axis) > 0 ? RowPlace{axis, place, size} : RowPlace{-axis, size - place, size};
    }
    return {};
}

auto HardWare::StandIn(const BoardCorners& board, const AcGeVector3d& axis) const -> Stand {
    const double a = (fix[0] - board[0]).dotProduct(axis), b = (fix[0] - board[1]).dotProduct(axis);
    return {std::max(a, b), std::abs(a - b)};
}

RowPlace HardWare::PlaceBefore(const RowPlace& now) const {
    if (!KnowsBoard())
        return now;
    const auto fromFitting = [&](const AcGePoint3d& point) { return (point - fix[0]).dotProduct(now.along); };
    const auto [start, end] = std::minmax({fromFitting(boardThen[0]), fromFitting(boardThen[1])});
    return {now.along, -start, end - start};
}

void HardWare::FollowRule(const RowRule& told, const Board& first, double length) {
    const std::optional<RowPlace> row = PlaceInRow(first);
    const bool isTold = row && told.kind != RowRule::Untold;
    rowRule = isTold ? told.movedTo(row->place, row->length, length).text() : QString();
}

void HardWare::StayOnPiece() {
    const auto piece = boards.empty() ? nullptr : openAs<Board>(boards.front());
    std::optional<RowPlace> row = piece ? PlaceInRow(*piece) : std::nullopt;
    if (row && std::abs(PlaceBefore(*row).place - row->place) > kSamePlace) {
        measuredFromEnd = !measuredFromEnd;
        row = PlaceInRow(*piece);
    }
    if (row)
        rowRule = RowRule::measured(row->place).text();
    RememberBoards();
    setXData(PartList());
}

AcGeVector3d HardWare::WayAlongBoard(const Board& first) const {
    const AcGeVector3d way = middleOf(boardThen) - first.middle();
    const auto leadsOut = [&](const AcGeVector3d& out) { return std::abs(way.dotProduct(out)) > kSamePlace; };
    const bool isWay = KnowsBoard() && way.length() > kSamePlace && hasSizeOf(first, boardThen) &&
                       std::ranges::none_of(OuterWays(), leadsOut);
    return isWay ? way : AcGeVector3d();
}

// The board has got another size at one end, and another fitting knows where it was.
AcGeVector3d HardWare::WayFromOthers(const std::vector<std::unique_ptr<HardWare>>& joint,
                                     const Board& first) const {
    if (!KnowsBoard() || hasSizeOf(first, boardThen) || sharesEnds(first, boardThen))
        return {};
    for (const auto& other : joint) {
        AcGeVector3d way = middleOf(boardThen) - middleOf(other->boardThen);
        for (const AcGeVector3d& out : OuterWays())
            way += -out * way.dotProduct(out);
        if (sharesEnds(first, {boardThen[0] - way, boardThen[1] - way}))
            return way;
    }
    return {};
}

void HardWare::NoticeOwnMoves(const std::vector<std::unique_ptr<HardWare>>& joint, const Board& first,
                              const Board* second) {
    std::vector<AcGeVector3d> ways;
    for (const auto& fitting : joint)
        ways.push_back(fitting->WayAlongBoard(first));
    const auto same = [](const AcGeVector3d& a, const AcGeVector3d& b) {
        return (a - b).length() < kSamePlace;
    };
    const auto isOwn = [&](const HardWare& fitting, const AcGeVector3d& way) {
        if (second && fitting.secondThen != AcGePoint3d())
            return same(fitting.secondThen - second->middle(), way);
        return fitting.boards.size() < 2 ||
               std::ranges::any_of(ways, [&](const AcGeVector3d& other) { return !same(other, way); });
    };
    for (size_t i = 0; i < joint.size(); ++i) {
        HardWare& fitting = *joint[i];
        const bool isNoticed = !ways[i].isZeroLength() && isOwn(fitting, ways[i]);
        const AcGeVector3d way = isNoticed ? ways[i] : fitting.WayFromOthers(joint, first);
        if (way.isZeroLength())
            continue;
        if (const std::optional<RowPlace> row = fitting.PlaceInRow(first)) {
            RowRule rule(fitting.rowRule);
            rule.start += way.dotProduct(row->along);
            fitting.rowRule = rule.text();
        }
        for (AcGePoint3d& corner : fitting.boardThen)
            corner -= way;
        if (fitting.boards.empty() && !fitting.StandsUnder(first, fitting.boardThen))
            fitting.boardThen = {};           // it was taken away
        fitting.setXData(fitting.PartList()); // one that finds no place is read again
    }
    if (joint.front()->boards.empty())
        LeaveStrayFeet(joint, first);
}

// One that was taken away stays there, and so does one that can't tell where the board was: it has got
// another size at both ends, and they disagree.
void HardWare::LeaveStrayFeet(const std::vector<std::unique_ptr<HardWare>>& feet, const Board& carried) {
    const AcGePoint3d middle = middleOf(feet.front()->boardThen);
    const bool agree = feet.size() > 1 && std::ranges::all_of(feet, [&](const auto& foot) {
                           return (middleOf(foot->boardThen) - middle).length() < kSamePlace;
                       });
    for (const auto& foot : feet) {
        if (foot->KnowsBoard() && (agree || sharesEnds(carried, foot->boardThen)))
            continue;
        foot->boardThen = {};
        foot->carried.clear();
    }
}

bool HardWare::StandsUnder(const Board& board, const BoardCorners& itsPlace) const {
    const AcGeVector3d up = Towards(fix[3]);
    bool isUnder = false;
    for (const auto& [axis, size] : axesOf(board)) {
        const auto [place, length] = StandIn(itsPlace, axis);
        if (place < -kTouches || place > length + kTouches)
            return false;
        if (axis.isParallelTo(up, kContact))
            isUnder = (axis.dotProduct(up) > 0 ? place : length - place) < kTouches;
    }
    return isUnder;
}

std::optional<double> HardWare::PlaceByFace(const Board& first, const AcGeVector3d& axis, double size) const {
    for (const AcGeVector3d& out : OuterWays()) {
        if (!out.isParallelTo(axis, kContact))
            continue;
        const bool atEnd = out.dotProduct(axis) > 0;
        if (KnowsBoard()) {
            const auto [place, before] = StandIn(boardThen, axis);
            return atEnd ? size - (before - place) : place; // an outline has inner edges too
        }
        if (first.IsRectangleStyle())
            return atEnd ? size : 0;
    }
    return KnowsBoard() ? std::nullopt : std::optional((fix[0] - first.p0).dotProduct(axis));
}

// As the frame sees it, so that it goes with the fitting, also when that is turned or mirrored.
void HardWare::KeepHome(const BoardCorners& board) {
    QStringList distances;
    for (const AcGePoint3d& corner : board) {
        for (size_t i = 1; i < fix.size(); ++i)
            distances << QString::number((corner - fix[0]).dotProduct(Towards(fix[i])), 'f', 6);
    }
    home = distances.join(' ');
}

BoardCorners HardWare::BoardAtHome() const {
    const QStringList distances = home.isEmpty() ? QStringList() : home.split(' ');
    if (distances.size() != 6)
        return boardThen;
    BoardCorners board{fix[0], fix[0]};
    for (size_t i = 0; i < 6; ++i)
        board[i / 3] += Towards(fix[i % 3 + 1]) * distances[i].toDouble();
    return board;
}

LineMember HardWare::InLine(const Board& first, const AcGeVector3d& axis) const {
    const BoardCorners home = BoardAtHome();
    const auto [place, length] = StandIn(home, axis);
    const std::optional<RowPlace> row = PlaceInRow(first);
    if (row && row->along.isParallelTo(axis))
        return {place, length, row->along.dotProduct(axis) < 0, RowRule(rowRule)};
    return {place, length, (home[1] - home[0]).dotProduct(axis) < 0, {}};
}

std::vector<LineMember> HardWare::MembersOf(const std::vector<HardWare*>& line, const Board& first,
                                            const AcGeVector3d& axis, double room) {
    constexpr double kMoved = 0.1;
    std::vector<LineMember> known;
    for (const HardWare* fitting : line)
        known.push_back(fitting->InLine(first, axis));
    std::vector<LineMember> members = known;
    for (size_t i = 0; i < line.size(); ++i) {
        HardWare& fitting = *line[i];
        const auto [place, length] = fitting.StandIn(fitting.boardThen, axis);
        if (known[i].rule || fitting.home.isEmpty() ||
            std::abs(placesOn(length, known, room)[i] - place) < kMoved)
            continue;
        BoardCorners home = fitting.BoardAtHome();
        for (size_t corner = 0; corner < 2; ++corner)
            home[corner] += axis * (fitting.boardThen[corner] - home[corner]).dotProduct(axis);
        fitting.KeepHome(home);
        members[i] = fitting.InLine(first, axis);
    }
    return members;
}

std::vector<AcGeVector3d> HardWare::WaysToPlaces(const std::vector<std::unique_ptr<HardWare>>& joint,
                                                 const Board& first) {
    constexpr double kBesideCam = 16, kBesideHinge = 40, kNoneNeeded = std::numeric_limits<double>::lowest();
    std::vector<AcGeVector3d> ways(joint.size());
    for (const auto& [axis, size] : axesOf(first)) {
        const auto goTo = [&](size_t number, double place) {
            ways[number] += axis * (place - (joint[number]->fix[0] - first.p0).dotProduct(axis));
        };
        const auto isSettled = [&](const std::unique_ptr<HardWare>& fitting) {
            return std::abs(fitting->StandIn(fitting->boardThen, axis).length - size) < kSamePlace;
        };
        const bool areSettled = std::ranges::all_of(joint, isSettled);
        std::map<int, std::vector<size_t>> lines; // by the kind of their rule
        for (size_t i = 0; i < joint.size(); ++i) {
            if (const std::optional<double> place = joint[i]->PlaceByFace(first, axis, size))
                goTo(i, *place);
            else if (areSettled)
                goTo(i, joint[i]->StandIn(joint[i]->boardThen, axis).place);
            else
                lines[joint[i]->InLine(first, axis).rule.value_or(RowRule()).kind].push_back(i);
        }
        for (const auto& [kind, numbers] : lines) {
            std::vector<HardWare*> line;
            for (const size_t number : numbers)
                line.push_back(joint[number].get());
            const double room = line.front()->boards.empty() ? kNoneNeeded
                                : kind == RowRule::Untold    ? kBesideHinge
                                                             : kBesideCam;
            const std::vector<double> places = placesOn(size, MembersOf(line, first, axis, room), room);
            for (size_t i = 0; i < numbers.size(); ++i) {
                const HardWare& fitting = *line[i];
                goTo(numbers[i], isSettled(joint[numbers[i]]) ? fitting.StandIn(fitting.boardThen, axis).place
                                                              : places[i]);
            }
        }
    }
    for (AcGeVector3d& way : ways) {
        if (way.length() < kSamePlace)
            way = {};
    }
    return ways;
}

bool HardWare::Resettle(const AcGeVector3d& way, const Board& first, const Board* second) {
    const BoardCorners board = BoardAtHome();
    if (hasSizeOf(first, board) || !KnowsBoard())
        home.clear();
    else if (home.isEmpty())
        KeepHome(board);
    MovePoints(way);
    RememberBoards(first, second);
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
