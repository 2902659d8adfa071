// Where a fitting belongs when its boards have got other sizes, and whether it reaches them.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/drilled_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/hardware.h"
#include "platform/editor/warnings.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

constexpr double kSamePlace = 0.01;

struct Seat {
    double before, now;
};

// Whether fittings that have this room still have it.
bool keepApart(std::vector<Seat> seats, double room) {
    constexpr double kRounding = 1; // layouts are typed in tenths
    std::ranges::sort(seats, {}, &Seat::before);
    const auto meet = [&](const Seat& a, const Seat& b) {
        return b.now - a.now < std::min(b.before - a.before, room) - kRounding;
    };
    return std::ranges::adjacent_find(seats, meet) == seats.end();
}

// A fitting that keeps to what is nearest, an end or the middle.
double nearestPlace(double place, double before, double now) {
    const double growth = now - before, toFarEnd = before - place;
    if (std::abs(place - before / 2) < std::min(place, toFarEnd) - kSamePlace)
        return place + growth / 2;
    return place <= toFarEnd ? place : place + growth;
}

std::array<std::pair<AcGeVector3d, double>, 3> axesOf(const Board& board) {
    return {{{board.length(), board.L}, {board.width(), board.W}, {board.thickness(), board.H}}};
}

} // namespace

void HardWare::RememberBoards() {
    if (const auto first = boards.empty() ? nullptr : openAs<Board>(boards.front()))
        RememberBoards(*first, boards.size() > 1 ? openAs<Board>(boards[1]).get() : nullptr);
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
    const AcGeVector3d diagonal = boardThen[1] - boardThen[0];
    const AcGeVector3d way = boardThen[0] + diagonal / 2 - first.middle();
    const auto hasItsSize = [&](const auto& axis) {
        return std::abs(std::abs(diagonal.dotProduct(axis.first)) - axis.second) < kSamePlace;
    };
    const auto leadsOut = [&](const AcGeVector3d& out) { return std::abs(way.dotProduct(out)) > kSamePlace; };
    const bool isWay = KnowsBoard() && way.length() > kSamePlace &&
                       std::ranges::all_of(axesOf(first), hasItsSize) &&
                       std::ranges::none_of(OuterWays(), leadsOut);
    return isWay ? way : AcGeVector3d();
}

bool HardWare::KnowsAnEndOf(const Board& first) const {
    const std::optional<RowPlace> row = PlaceInRow(first);
    if (!row)
        return false;
    const RowPlace before = PlaceBefore(*row);
    const double start = row->place - before.place, growth = row->length - before.length;
    return std::abs(start) < kSamePlace || std::abs(start - growth) < kSamePlace;
}

// The board has got another size, and one end of it is where the other fittings know it.
AcGeVector3d HardWare::WayFromOthers(const std::vector<std::unique_ptr<HardWare>>& joint,
                                     const Board& first) const {
    const std::optional<RowPlace> row = PlaceInRow(first);
    if (!row || std::abs(PlaceBefore(*row).length - row->length) < kSamePlace || KnowsAnEndOf(first))
        return {};
    for (const auto& other : joint) {
        const AcGeVector3d way = boardThen[0] - other->boardThen[0];
        const bool sameSize = (boardThen[1] - other->boardThen[1] - way).length() < kSamePlace;
        if (sameSize && other->KnowsAnEndOf(first))
            return row->along * way.dotProduct(row->along);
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
        return fitting.boards.size() == 1 ||
               std::ranges::any_of(ways, [&](const AcGeVector3d& other) { return !same(other, way); });
    };
    for (size_t i = 0; i < joint.size(); ++i) {
        HardWare& fitting = *joint[i];
        const AcGeVector3d way = isOwn(fitting, ways[i]) ? ways[i] : fitting.WayFromOthers(joint, first);
        if (way.isZeroLength())
            continue;
        if (const std::optional<RowPlace> row = fitting.PlaceInRow(first)) {
            RowRule rule(fitting.rowRule);
            rule.start += way.dotProduct(row->along);
            fitting.rowRule = rule.text();
        }
        for (AcGePoint3d& corner : fitting.boardThen)
            corner -= way;
    }
}

double HardWare::PlaceAlong(const Board& first, const AcGeVector3d& axis, double size,
                            const std::vector<std::unique_ptr<HardWare>>& joint) const {
    const auto along = [&](const AcGePoint3d& point) { return (point - first.p0).dotProduct(axis); };
    const auto placeBefore = [&](const HardWare& fitting) {
        return along(fitting.fix[0]) - std::min(along(fitting.boardThen[0]), along(fitting.boardThen[1]));
    };
    const double before = std::abs(along(boardThen[1]) - along(boardThen[0])), place = placeBefore(*this);
    for (const AcGeVector3d& out : OuterWays()) {
        if (!out.isParallelTo(axis, kContact))
            continue;
        const bool atEnd = out.dotProduct(axis) > 0;
        if (KnowsBoard())
            return atEnd ? size - (before - place) : place; // an outline has inner edges too
        return first.IsRectangleStyle() ? (atEnd ? size : 0) : along(fix[0]);
    }
    if (!KnowsBoard())
        return along(fix[0]);

    constexpr double kRoom = 32;
    std::vector<Seat> seats;
    for (const auto& other : joint) {
        if (other->KnowsBoard() && other->StandsInRow() == StandsInRow())
            seats.push_back({placeBefore(*other), nearestPlace(placeBefore(*other), before, size)});
    }
    if (std::abs(before - size) < kSamePlace || keepApart(seats, kRoom))
        return nearestPlace(place, before, size);
    const auto [lowest, highest] = std::ranges::minmax(seats, {}, &Seat::before);
    return before - highest.before < lowest.before ? place + size - before : place;
}

namespace {

// A fitting of a row, along the joint.
struct RowMember {
    RowPlace now, before;
    RowRule rule;                  // a joint may have got several rows, of different kinds
    std::optional<double> settled; // its place, when the joint is as long as before

    double inMiddle() const { return before.place + (now.length - before.length) / 2; }
};

using RowMembers = std::vector<std::optional<RowMember>>;

std::optional<RowMember> memberOf(const HardWare& fitting, const Board& first) {
    const std::optional<RowPlace> now = fitting.PlaceInRow(first);
    if (!now)
        return {};
    const RowPlace before = fitting.PlaceBefore(*now);
    const bool isSettled = std::abs(before.length - now->length) < kSamePlace;
    return RowMember{*now, before, RowRule(fitting.rowRule),
                     isSettled ? std::optional(before.place) : std::nullopt};
}

// A fitting that found no place last time tries again. It is to be judged with its row as it was then.
void recallRows(RowMembers& members) {
    for (const std::optional<RowMember>& lost : members) {
        if (!lost || lost->settled)
            continue;
        for (std::optional<RowMember>& member : members) {
            if (!member || !member->settled || member->rule.kind != lost->rule.kind)
                continue;
            if (const std::optional<double> place = member->rule.place(lost->before.length))
                member->before = {member->now.along, *place, lost->before.length};
        }
    }
}

// The kinds of rules that don't place all their fittings, or too near to each other.
std::set<int> kindsWithoutRoom(const RowMembers& members, const Board& first) {
    constexpr double kBesideCam = 16;
    const AcGeVector3d axis = first.length() + first.width(); // tells one end from the other
    std::set<int> kinds;
    if (std::ranges::all_of(members, [](const auto& member) { return !member || member->settled; }))
        return kinds;
    std::map<int, std::vector<Seat>> seats;
    for (const std::optional<RowMember>& member : members) {
        if (!member)
            continue;
        if (const std::optional<double> place = member->rule.place(member->now.length))
            seats[member->rule.kind].push_back(
                {member->before.from(axis),
                 RowPlace{member->now.along, *place, member->now.length}.from(axis)});
        else
            kinds.insert(member->rule.kind);
    }
    for (const auto& [kind, ofRow] : seats) {
        if (!keepApart(ofRow, kBesideCam))
            kinds.insert(kind);
    }
    return kinds;
}

// Those whose fittings all have their place when the row keeps to the middle of the joint as it is.
std::set<int> kindsForMiddle(std::set<int> kinds, const RowMembers& members) {
    constexpr double kFromEnd = 12;
    for (const std::optional<RowMember>& member : members) {
        if (member && (member->inMiddle() < kFromEnd || member->inMiddle() > member->now.length - kFromEnd))
            kinds.erase(member->rule.kind);
    }
    return kinds;
}

} // namespace

std::vector<AcGeVector3d> HardWare::WaysToPlaces(const std::vector<std::unique_ptr<HardWare>>& joint,
                                                 const Board& first) {
    RowMembers members;
    for (const auto& fitting : joint)
        members.push_back(memberOf(*fitting, first));
    recallRows(members);
    const std::set<int> withoutRoom = kindsWithoutRoom(members, first);
    const std::set<int> forMiddle = kindsForMiddle(withoutRoom, members);
    const auto placeOf = [&](const RowMember& member) {
        if (member.settled)
            return *member.settled;
        if (forMiddle.contains(member.rule.kind))
            return member.inMiddle();
        return withoutRoom.contains(member.rule.kind) ? member.before.place
                                                      : *member.rule.place(member.now.length);
    };

    std::vector<AcGeVector3d> ways;
    for (size_t i = 0; i < joint.size(); ++i) {
        const HardWare& fitting = *joint[i];
        const std::optional<RowMember>& member = members[i];
        AcGeVector3d way;
        for (const auto& [axis, size] : axesOf(first)) {
            if (member && member->now.along.isParallelTo(axis))
                way += member->now.along * (placeOf(*member) - member->now.place);
            else
                way += axis * (fitting.PlaceAlong(first, axis, size, joint) -
                               (fitting.fix[0] - first.p0).dotProduct(axis));
        }
        ways.push_back(way.length() < kSamePlace ? AcGeVector3d() : way);
    }
    return ways;
}

bool HardWare::Resettle(const AcGeVector3d& way, const Board& first, const Board* second) {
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
