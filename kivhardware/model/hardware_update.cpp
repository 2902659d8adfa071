#include "kivhardware/model/hardware_update.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/model/drawing_fittings.h"
#include "kivhardware/model/older_fittings.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

namespace {

using Joint = HardWare::Joint;
using JoinedBoards = std::vector<std::unique_ptr<Board>>; // null for another part, or none any more

std::vector<Joint> byJoint(const AcDbObjectIdArray& fittings, int& damaged) {
    std::vector<Joint> joints;
    std::map<std::pair<AcDbObjectIdArray, AcDbObjectId>, size_t> places;
    for (AcDbObjectId id : fittings) {
        auto fitting = openAs<HardWare>(id);
        if (!fitting) {
            ++damaged;
            continue;
        }
        const auto [place, isNew] =
            places.emplace(std::pair(fitting->boards, fitting->Carried()), joints.size());
        if (isNew)
            joints.emplace_back();
        joints[place->second].push_back(std::move(fitting));
    }
    return joints;
}

QString labels(const JoinedBoards& boards) {
    QStringList names;
    for (const auto& board : boards) {
        if (board)
            names << board->name + board->partNo;
    }
    return names.join("與");
}

bool areParted(const JoinedBoards& boards) {
    int face = 0;
    return boards.size() == 2 && boards[1] && !kiv_GetBoardFixFace(*boards[0], *boards[1], face) &&
           !kiv_GetBoardFixFace(*boards[1], *boards[0], face);
}

// Whether the first board still ends there at the second, or cuts into it: one of them has got another size,
// and the other is yet to follow.
bool staysWith(const Board& second, const Board& first, const AcGePoint3d& place) {
    int face = 0;
    return kiv_TwoBoards_interfere(first, second, false) || kiv_GetBoardFixFace(first, second, face) ||
           (kiv_GetBoardFixFace(second, first, face) &&
            std::abs(first.face(face)->plane().signedDistanceTo(place)) < kContactGap);
}

AcDbObjectIdArray entitiesAround(const AcGePoint3d& point, double distance) {
    const AcGeVector3d reach(distance, distance, distance);
    return AcDbDatabase::working().entitiesNear({point - reach, point + reach, false});
}

// What was copied to the next compartment goes on naming the boards of the first one: it joins the board in
// which it lies now, unless that joint was fitted anew.
bool joinsNeighbour(HardWare& fitting, const AcGePoint3d& place, Board& first) {
    const auto joins = [&](Board& other) {
        const auto holdsIt = [&](HardWare& its) { return its.Reaches(first) && its.Reaches(other); };
        if (other.id == first.id ||
            std::ranges::any_of(opened<HardWare>(kiv_Get2BoardHardWares(first, other)), holdsIt))
            return false;
        fitting.boards[1] = other.id;
        fitting.Resettle({}, first, &other);
        return fitting.Reaches(first) && fitting.Reaches(other);
    };
    return fitting.boards.size() == 2 &&
           std::ranges::any_of(opened<Board>(entitiesAround(place, kContactGap)), joins);
}

void resettle(Joint& joint, const JoinedBoards& boards, HardwareUpdate& update) {
    const Board* second = boards.size() > 1 ? boards[1].get() : nullptr;
    HardWare::NoticeOwnMoves(joint, *boards[0], second);
    const std::vector<AcGeVector3d> ways = HardWare::WaysToPlaces(joint, *boards[0]);
    for (size_t i = 0; i < joint.size(); ++i) {
        std::unique_ptr<HardWare>& fitting = joint[i];
        if (!fitting->UpdateHoleData())
            continue;
        fitting->homeless = false;
        const AcGePoint3d place = fitting->fix[0] + ways[i];
        const bool isMoved = fitting->Resettle(ways[i], *boards[0], second);
        const auto reaches = [&](const auto& board) { return !board || fitting->Reaches(*board); };
        const bool holds = fitting->boards.empty() || std::ranges::all_of(boards, reaches);
        const bool isJoined = !holds && update.joinsNeighbours && second &&
                              !staysWith(*second, *boards[0], place) &&
                              joinsNeighbour(*fitting, place, *boards[0]);
        if (isJoined || (holds && isMoved)) {
            ++update.resettled;
            update.redrilled.insert(fitting->boards.begin(), fitting->boards.end());
        } else if (!holds) {
            const HardWare& tried = *fitting;
            auto asBefore = openAs<HardWare>(fitting->id);
            asBefore->rowRule = tried.rowRule;
            asBefore->measuredFromEnd = tried.measuredFromEnd;
            fitting = std::move(asBefore);
            fitting->homeless = true;
            ++update.homeless[labels(boards) + (areParted(boards) ? "，兩板已不相接" : "，超出板邊")];
        }
    }
}

// The hinges of a door may name a board that is gone, and hang on another one.
bool hangsOnBoard(const HardWare& fitting) {
    constexpr double kWidestGap = 20; // at a door that lies between the sides
    return std::ranges::any_of(entitiesAround(fitting.fix[0], kWidestGap), [&](AcDbObjectId near) {
        return near != fitting.boards.front() && kiv_IsBoard(near);
    });
}

} // namespace

void HardwareUpdate::run(const AcDbObjectIdArray& fittings) {
    int damaged = 0;
    std::vector<Joint> joints = byJoint(fittings, damaged);
    findMissingRules(joints);
    for (Joint& joint : metered("正在更新五金件，請稍候", joints)) {
        std::erase_if(joint, [this](const auto& fitting) {
            const bool isLost = fitting->HasLostBoard();
            if (isLost)
                lost.push_back(fitting->id);
            return isLost;
        });
        if (joint.empty())
            continue;
        const AcDbObjectIdArray& ids = joint.front()->boards;
        JoinedBoards boards;
        for (AcDbObjectId id : ids)
            boards.push_back(openAs<Board>(id));
        if (const AcDbObjectId carried = joint.front()->Carried();
            ids.empty() && !Board::isPulledApart(carried))
            boards.push_back(openAs<Board>(carried));
        if (std::ranges::any_of(ids, &AcDbObjectId::isErased) && !hangsOnBoard(*joint.front()))
            homeless[labels(boards) + "，所連的板已刪除"] += int(joint.size());
        if (std::ranges::any_of(ids, &Board::isPulledApart)) {
            pulledApart += int(joint.size());
        } else if (!boards.empty() && boards[0]) {
            resettle(joint, boards, *this);
        }
        for (const auto& fitting : joint) {
            if (fitting->Rebuild())
                ++updated;
            else
                ++failures[fitting->itemText()];
        }
    }
    if (damaged > 0)
        failures["數據損壞的五金件"] += damaged;
}
