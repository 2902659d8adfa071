// CheckFix: doors with too few hinges, and boards that meet without being joined.

#include "kivadd/model/motion.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/pairs/mitre_band.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/hooks.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/carcass/doors/sliding_door.h"
#include "kivedit/carcass/panels/partitions.h"
#include "kivedit/tools/checks/findings.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/model/drawing_fittings.h"
#include "kivhardware/placement/standard_layout.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

#include <algorithm>
#include <set>

namespace {

constexpr char kCheckingFittings[] = "正在做漏定位檢查，請稍候";
constexpr int kFewestFittings = 2; // a board would turn about a single one

// Drawers and frame doors are made up as a whole.
bool belongsToUnit(AcDbObjectId board) {
    AcDbObjectId unit;
    AcGeVector3d direction;
    return kiv_IsDrawer(board, false, unit, direction) || kiv_IsFrameDoor(board, false, unit, direction);
}

// A cabinet that is pulled apart for a picture gets its boards back together.
bool isPulledApart(AcDbObjectId board) { return AcDbObjectPointer<AcDbEntity>(board)->hasXData("ASSEMBLE"); }

double distanceTo(const BoardFrame& board, const AcGePoint3d& point) {
    AcGeVector3d away;
    for (const auto& [axis, size] : {std::pair(board.length(), board.L), std::pair(board.width(), board.W),
                                     std::pair(board.thickness(), board.H)}) {
        const double place = (point - board.p0).dotProduct(axis);
        away += axis * (place - std::clamp(place, 0.0, size));
    }
    return away.length();
}

// A hinge drills nothing into the board that carries the door, but the door's edge has to stand beside one. A
// copied door may hang on another than the one that its hinges name.
void checkHinges(AcDbObjectId id, const std::vector<BoardFrame>& carriers, Findings& findings) {
    const auto door = openAs<Board>(id);
    if (!door)
        return;
    constexpr double kPlay = 5;
    const bool isOpen = std::abs(door->shift) > kClosed;
    const double reach = kPlay + (isOpen ? 2 * door->H : 0); // an open door has turned its edge away
    const auto holdsDoor = [&](AcDbObjectId fitting) {
        const auto hinge = isExactly<Hinge>(fitting) ? openAs<HardWare>(fitting) : nullptr;
        if (!hinge || !hinge->Reaches(*door))
            return false;
        const auto carries = [&](const BoardFrame& board) {
            return distanceTo(board, hinge->fix[0]) < reach;
        };
        const auto named = openAs<Board>(hinge->boards.back());
        return isPulledApart(id) || (named && named->id != id && carries(*named)) ||
               std::ranges::any_of(carriers, carries);
    };
    if (std::ranges::count_if(door->GetHardWare(), holdsDoor) < kFewestFittings)
        findings.add(door->name + ' ' + door->partNo + " 少鉸鏈", {id});
}

// Gives the boards that are neither doors nor parts of such units. Doors and drawers of parametric units are
// plain boards that move.
AcDbObjectIdArray checkDoors(const AcDbObjectIdArray& boards, Findings& findings) {
    AcDbObjectIdArray fixedBoards, doors;
    std::vector<BoardFrame> carriers;
    ProgressMeter meter(kCheckingFittings, 2 * int(boards.size()));
    for (AcDbObjectId id : boards) {
        meter.step();
        if (belongsToUnit(id) || isExactly<Shift_DoorBoard>(id))
            continue;
        Board board;
        if (!board.FromObjectId(id))
            continue;
        if (board.mobileStyle == Kiv::MobileStyle::Turns) {
            doors.push_back(id);
        } else if (board.mobileStyle == Kiv::MobileStyle::Fixed) {
            fixedBoards.push_back(id);
            carriers.push_back(board);
        }
    }
    for (AcDbObjectId door : doors)
        checkHinges(door, carriers, findings);
    return fixedBoards;
}

// Glass shelves lie on pins too.
bool takesFittings(const Board& board) { return board.H >= kThinnestEdge || isExactly<ShelfBoard>(board.id); }

void addUnjoined(const Board& a, const Board& b, Findings& findings) {
    findings.add(a.name + a.partNo + "與" + b.name + b.partNo + "可能少偏心件，圓榫或擱板銷", {a.id, b.id});
}

bool meet(const Board& a, const Board& b) {
    int face = 0;
    return kiv_GetBoardFixFace(b, a, face) || kiv_GetBoardFixFace(a, b, face) || areMitred(a, b);
}

// A narrow rail has room for a single eccentric.
size_t fewestFor(const Board& a, const Board& b) {
    int face = 0;
    const Board& abutting = kiv_GetBoardFixFace(a, b, face) ? b : a;
    if (&abutting == &a && !kiv_GetBoardFixFace(b, a, face))
        return kFewestFittings; // a mitre
    const double length = face % 2 ? abutting.L : abutting.W;
    return std::min<size_t>(
        kFewestFittings,
        standardRows(LayoutStyle::EccentricsAndDowels, 1, length, length / 2, 0, 0, 0).size());
}

void CheckBoardPairsForFixings(const AcDbObjectIdArray& boards, Findings& findings) {
    forNearPairs(boards, kCheckingFittings, [&](Board& a, Board& b) {
        if (meet(a, b) && takesFittings(a) && takesFittings(b) &&
            kiv_Get2BoardHardWares(a, b).size() < fewestFor(a, b))
            addUnjoined(a, b, findings);
    });
}

// Boards that were joined and then parted, or mitred, leave their fittings hanging in the air.
void checkPartedBoards(const AcDbObjectIdArray& boards, Findings& findings) {
    const std::set<AcDbObjectId> asked(boards.begin(), boards.end());
    for (AcDbObjectId id : boards) {
        Board first;
        if (!first.FromObjectId(id) || isPulledApart(id))
            continue;
        AcDbObjectIdArray others;
        for (AcDbObjectId fitting : first.GetHardWare()) {
            const auto opened = openAs<HardWare>(fitting);
            if (opened && opened->boards.size() == 2 && opened->boards.front() == id &&
                asked.contains(opened->boards.back()) && !std::ranges::count(others, opened->boards.back()))
                others.push_back(opened->boards.back());
        }
        for (AcDbObjectId other : others) {
            Board second;
            if (!second.FromObjectId(other) || meet(first, second))
                continue;
            const size_t joining = kiv_Get2BoardHardWares(first, second).size();
            if (joining < kFewestFittings && joining < fittingsNaming(first, second).size())
                addUnjoined(first, second, findings);
        }
    }
}

} // namespace

void cmd_CheckFix() {
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::Board, false, "\n請選擇板："))
        return;
    Findings findings;
    const AcDbObjectIdArray fixedBoards = checkDoors(boards, findings);
    CheckBoardPairsForFixings(fixedBoards, findings);
    checkPartedBoards(fixedBoards, findings);
    findings.show("漏定位檢查報告", "無漏定位");
}
