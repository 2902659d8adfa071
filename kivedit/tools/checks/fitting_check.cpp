// CheckFix: doors with too few hinges, and boards that meet without being joined.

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
#include "platform/editor/output.h"

namespace {

constexpr char kCheckingFittings[] = "正在做漏定位檢查，請稍候";
constexpr int kFewestFittings = 2; // a board would turn about a single one

// Drawers and frame doors are made up as a whole.
bool belongsToUnit(AcDbObjectId board) {
    AcDbObjectId unit;
    AcGeVector3d direction;
    return kiv_IsDrawer(board, false, unit, direction) || kiv_IsFrameDoor(board, false, unit, direction);
}

void checkHinges(AcDbObjectId id, Findings& findings) {
    Board door;
    if (door.FromObjectId(id) &&
        std::ranges::count_if(door.GetHardWare(), isExactly<Hinge>) < kFewestFittings)
        findings.add(door.name + ' ' + door.partNo + " 少鉸鏈", {id});
}

// Also the doors and drawers of parametric units, which are plain boards that move.
Kiv::MobileStyle motionOf(AcDbObjectId id) {
    Board board;
    return board.FromObjectId(id) ? board.mobileStyle : Kiv::MobileStyle::Fixed;
}

// Gives the boards that are neither doors nor parts of such units.
AcDbObjectIdArray checkDoors(const AcDbObjectIdArray& boards, Findings& findings) {
    AcDbObjectIdArray fixedBoards;
    ProgressMeter meter(kCheckingFittings, 2 * int(boards.size()));
    for (AcDbObjectId id : boards) {
        meter.step();
        if (belongsToUnit(id) || isExactly<Shift_DoorBoard>(id))
            continue;
        const Kiv::MobileStyle motion = motionOf(id);
        if (motion == Kiv::MobileStyle::Turns)
            checkHinges(id, findings);
        else if (motion == Kiv::MobileStyle::Fixed)
            fixedBoards.push_back(id);
    }
    return fixedBoards;
}

// Glass shelves lie on pins too.
bool takesFittings(const Board& board) { return board.H >= kThinnestEdge || isExactly<ShelfBoard>(board.id); }

void CheckBoardPairsForFixings(const AcDbObjectIdArray& boards, Findings& findings) {
    forNearPairs(boards, kCheckingFittings, [&](Board& a, Board& b) {
        int face = 0;
        const bool meet =
            kiv_GetBoardFixFace(b, a, face) || kiv_GetBoardFixFace(a, b, face) || areMitred(a, b);
        if (meet && takesFittings(a) && takesFittings(b) &&
            kiv_Get2BoardHardWares(a, b).size() < kFewestFittings)
            findings.add(a.name + a.partNo + "與" + b.name + b.partNo + "可能少偏心件，圓榫或擱板銷",
                         {a.id, b.id});
    });
}

} // namespace

void cmd_CheckFix() {
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::Board, false, "\n請選擇板："))
        return;
    Findings findings;
    const AcDbObjectIdArray fixedBoards = checkDoors(boards, findings);
    CheckBoardPairsForFixings(fixedBoards, findings);
    findings.show("漏定位檢查報告", "無漏定位");
}
