// Where a fitting belongs when its boards have got other sizes, and whether it reaches them. This finds the
// lines along the board on which its fittings stand; placesOn() says where on such a line, and their RowRules
// where in a row.

#include "kivadd/model/board/drilled_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/board_corners.h"
#include "kivhardware/model/line_places.h"
#include "platform/drawing/database.h"
#include "platform/editor/warnings.h"

#include <limits>
#include <map>
#include <ranges>

static constexpr double kTouches = 0.5;

void HardWare::RememberBoards() {
    home = kNoBoard;
    if (boards.empty())
        carried = BoardOver().handle();
    if (const auto first = openAs<Board>(boards.empty() ? Carried() : boards.front()))
        RememberBoards(*first, boards.size() > 1 ? openAs<Board>(boards[1]).get() : nullptr);
}

AcDbObjectId HardWare::Carried() const { return AcDbDatabase::working().objectByHandle(carried); }

bool HardWare::HasLostBoard() const {
    const bool isOnBoardAlone =
        isKnown(boardThen) && (secondThen == boardThen[0] || secondThen == AcGePoint3d());
    const size_t needed = HangsAnywhere() || isOnBoardAlone ? 1 : boards.size();
    return std::ranges::any_of(boards | std::views::take(needed), &AcDbObjectId::isErased);
}

AcDbObjectId HardWare::BoardOver() const {
    const AcGeVector3d reach(kTouches, kTouches, kTouches);
    for (AcDbObjectId near : AcDbDatabase::working().entitiesNear({fix[0] - reach, fix[0] + reach, false})) {
        const auto board = openAs<Board>(near);
        if (board && StandsUnder(*board, cornersOf(*board)))
            return near;
    }
    return {};
}

void HardWare::RememberBoards(const Board& first, const Board* second) {
    boardThen = cornersOf(first);
    const AcGeVector3d along = Towards(fix[1]);
    for (const auto& [axis, size] : axesOf(first)) {
        if (along.isParallelTo(axis, kContact) && (along.dotProduct(axis) > 0) == measuredFromEnd) {
            boardThen[0] += axis * size;
            boardThen[1] -= axis * size;
        }
    }
    const AcGePoint3d none = boards.size() > 1 ? boardThen[0] : AcGePoint3d();
    secondThen = second ? second->middle() : none;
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

// Only in the directions in which the board has kept its size.
AcGeVector3d HardWare::WayAlongBoard(const Board& first) const {
    AcGeVector3d way;
    for (const auto& [axis, size] : axesOf(first)) {
        if (std::abs(StandIn(boardThen, axis).length - size) < kSamePlace)
            way += axis * (middleOf(boardThen) - first.middle()).dotProduct(axis);
    }
    const auto leadsOut = [&](const AcGeVector3d& out) { return std::abs(way.dotProduct(out)) > kSamePlace; };
    const bool isWay =
        isKnown(boardThen) && way.length() > kSamePlace && std::ranges::none_of(OuterWays(), leadsOut);
    return isWay ? way : AcGeVector3d();
}

// The board has got another size at one end, and another fitting knows where it was.
AcGeVector3d HardWare::WayFromOthers(const Joint& joint, const Board& first, const AcGeVector3d& own) const {
    const BoardCorners before{boardThen[0] - own, boardThen[1] - own};
    if (!isKnown(before) || hasSizeOf(first, before) || sharesEnds(first, before))
        return {};
    for (const auto& other : joint) {
        AcGeVector3d way = middleOf(before) - middleOf(other->boardThen);
        for (const AcGeVector3d& out : OuterWays())
            way += -out * way.dotProduct(out);
        if (sharesEnds(first, {before[0] - way, before[1] - way}))
            return way;
    }
    return {};
}

void HardWare::NoticeOwnMoves(const Joint& joint, const Board& first, const Board* second) {
    std::vector<AcGeVector3d> ways;
    for (const auto& fitting : joint)
        ways.push_back(fitting->WayAlongBoard(first));
    const BoardCorners place = cornersOf(first);
    const bool areFeetUnder =
        joint.front()->boards.empty() &&
        std::ranges::all_of(joint, [&](const auto& foot) { return foot->StandsUnder(first, place); });
    const auto isFar = [&](const HardWare& foot, const AcGeVector3d& way) { // no board leaves its feet so far
        const BoardCorners& before = foot.boardThen;
        return way.length() > std::max((place[1] - place[0]).length(), (before[1] - before[0]).length());
    };
    const auto isOwn = [&](const HardWare& fitting, const AcGeVector3d& way) {
        if (second && fitting.secondThen != AcGePoint3d())
            return std::abs((fitting.secondThen - second->middle() - way).dotProduct(way.normal())) <
                   kSamePlace;
        return fitting.boards.size() == 1 || areFeetUnder ||
               (fitting.boards.empty() && isFar(fitting, way)) ||
               std::ranges::any_of(
                   ways, [&](const AcGeVector3d& other) { return (other - way).length() > kSamePlace; });
    };
    for (size_t i = 0; i < joint.size(); ++i) {
        HardWare& fitting = *joint[i];
        const AcGeVector3d own =
            !ways[i].isZeroLength() && isOwn(fitting, ways[i]) ? ways[i] : AcGeVector3d();
        const AcGeVector3d beside = fitting.WayFromOthers(joint, first, own);
        for (const AcGeVector3d& way : {own, beside}) {
            for (const auto& [axis, size] : axesOf(first)) {
                if (std::abs(way.dotProduct(axis)) > kSamePlace)
                    fitting.CountFromNewPlace(first, axis, size, way.dotProduct(axis));
            }
        }
        const bool isMoved = !own.isZeroLength() || !beside.isZeroLength();
        if (isMoved)
            fitting.setXData(fitting.PartList()); // one that finds no place is read again
        if (fitting.boards.empty() && (isFar(fitting, middleOf(fitting.boardThen) - first.middle()) ||
                                       (isMoved && !fitting.StandsUnder(first, fitting.boardThen)))) {
            fitting.boardThen = {}; // it was taken away
            fitting.carried.clear();
        }
    }
}

// The user has moved it so far along an axis. When it stands nearer to where it belongs now than to where it
// was, he has done so after the board had changed, and it stays there. A foot also stays under a board that
// has become smaller.
void HardWare::CountFromNewPlace(const Board& first, const AcGeVector3d& axis, double size, double moved) {
    for (AcGePoint3d& corner : boardThen)
        corner -= axis * moved;
    const RowPlace before = StandIn(boardThen, axis), now = StandIn(cornersOf(first), axis);
    const double growth = size - before.length;
    const std::optional<RowPlace> row = PlaceInRow(first, axis);
    RowRule rule(rowRule);
    const std::optional<double> byRule = row ? rule.place(row->length) : std::nullopt;
    const double toItsPlace =
        byRule ? row->place - *byRule
               : now.place - placesOn(size, {{before.place - moved, before.length}}, 0).front();
    const auto liesOn = [](const RowPlace& board) {
        return board.place > -kTouches && board.place < board.length + kTouches;
    };
    const bool isPutThere = std::abs(growth) > kSamePlace && liesOn(now) &&
                            (!liesOn(before) || (boards.empty() && growth < 0) ||
                             std::abs(toItsPlace) < std::abs(moved) - kSamePlace);
    if (isPutThere) {
        const bool isForward = (boardThen[1] - boardThen[0]).dotProduct(axis) > 0;
        for (size_t end = 0; end < 2; ++end) {
            const double place = isForward == (end == 1) ? size : 0;
            boardThen[end] += axis * (place - (boardThen[end] - first.p0).dotProduct(axis));
        }
    }
    if (row) {
        rule.start += isPutThere && byRule ? toItsPlace : axis.dotProduct(row->along) * moved;
        rowRule = rule.text();
    }
}

bool HardWare::StandsUnder(const Board& board, const BoardCorners& itsPlace) const {
    const AcGeVector3d up = Towards(fix[3]);
    bool isUnder = false;
    for (const auto& [axis, size] : axesOf(board)) {
        const auto [along, place, length] = StandIn(itsPlace, axis);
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

std::vector<LineMember> HardWare::MembersOf(const Joint& joint, const std::vector<size_t>& line,
                                            const Board& first, const AcGeVector3d& axis, double room) {
    constexpr double kMoved = 0.1;
    std::vector<LineMember> known;
    for (const size_t number : line)
        known.push_back(joint[number]->InLine(first, axis));
    std::vector<LineMember> members = known;
    for (size_t i = 0; i < line.size(); ++i) {
        HardWare& fitting = *joint[line[i]];
        const RowPlace last = fitting.StandIn(fitting.boardThen, axis);
        if (known[i].rule || !isKnown(fitting.home) ||
            std::abs(placesOn(last.length, known, room)[i] - last.place) < kMoved)
            continue;
        for (size_t corner = 0; corner < fitting.home.size(); ++corner)
            fitting.home[corner] +=
                axis * (fitting.boardThen[corner] - fitting.home[corner]).dotProduct(axis);
        members[i] = fitting.InLine(first, axis);
    }
    return members;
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
            const std::vector<double> inLine =
                placesOn(size, MembersOf(joint, line, first, axis, room), room);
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

bool HardWare::Resettle(const AcGeVector3d& way, const Board& first, const Board* second) {
    home = BoardAtHome();
    MovePoints(way);
    if (!isKnown(home) || hasSizeOf(first, home))
        home = kNoBoard;
    RememberBoards(first, second);
    return !way.isZeroLength();
}

bool HardWare::Reaches(Board& board) {
    const size_t place = std::ranges::find(boards, board.id) - boards.begin();
    if (place == boards.size() || homeless || !currentLayout)
        return false;
    if (!UpdateHoleData())
        return board.distanceTo(fix[0]) < kContactGap;
    if (place < holesByBoard.size() && !holesByBoard[place].empty())
        return liesIn(holesByBoard[place], board, place == 0, !CutsEdge());
    const Holes bearings = Bearings(place); // only the last has to lie wholly on the board
    return liesIn(bearings, board, place == 0) &&
           (bearings.empty() || liesIn({bearings.back()}, board, place == 0, true));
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
