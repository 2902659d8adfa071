#include "kivedit/tools/motion/opened_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/sliding_door.h"
#include "kivedit/carcass/drawers/drawer.h"
#include "kivedit/shell/units.h"
#include "kivedit/tools/motion/random_unit.h"
#include "kivedit/tools/view/hiding.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <set>

namespace {

enum class Way { Open, Shut };

template <class Part> void operate(Part& part, Way way) {
    const SnapOff snapOff; // the pointer shows an angle or a way, no place in the room
    if (way == Way::Open)
        part.open();
    else
        part.close();
}

// False when the entity belongs to no unit of this class, or to one that has lost a board.
template <class Unit> bool operateUnitOf(AcDbObjectId entity, Way way) {
    const AcDbObjectId group = unitHolding(entity, Unit::GetThisClass().name);
    Unit unit;
    if (group.isNull() || !unit.FromObjectId(group))
        return false;
    unit.highlight();
    operate(unit, way);
    unit.unhighlight();
    return true;
}

// For what is left when nothing has moved.
template <class Unit> void tellWhyNot(AcDbObjectId entity, const QString& isNone) {
    if (unitHolding(entity, Unit::GetThisClass().name).isNull())
        hint(isNone);
    else
        tell("\n這個" + Unit().name + "缺了板，不能打開或關上");
}

// A sliding door needs no axis for that.
bool canOpen(const Board& board) {
    return board.mobileStyle != Kiv::MobileStyle::Fixed || board.kivIsKindOf(Shift_DoorBoard::GetThisClass());
}

// False for one that doesn't move.
bool operateBoard(AcDbObjectId entity, Way way) {
    const std::unique_ptr<Board> board = openAs<Board>(entity);
    if (board)
        operate(*board, way);
    return board && canOpen(*board);
}

void OpenCloseBoards(Way way) {
    showGlassLayers();
    const CCadCommandStart command;
    for (AcDbObjectId picked; acedEntSel("\n請選擇板：", picked) == RTNORM;) {
        if (!operateUnitOf<FrameDoor>(picked, way) && !operateBoard(picked, way))
            tellWhyNot<FrameDoor>(picked, "所選的物體不是門");
    }
}

void OpenCloseDrawers(Way way) {
    const CCadCommandStart command;
    for (AcDbObjectId picked; acedEntSel("\n選擇部件(抽屜,自定義部件等):", picked) == RTNORM;) {
        if (!operateUnitOf<Drawer>(picked, way) && !operateUnitOf<Random_Unit>(picked, way))
            tellWhyNot<Drawer>(picked, "所選的物體不是抽屜，也不是自定義部件");
    }
}

template <class Unit> void shutUnitOnce(AcDbObjectId entity, std::set<AcDbObjectId>& done) {
    const AcDbObjectId group = unitHolding(entity, Unit::GetThisClass().name);
    if (group.isNull() || !done.insert(group).second)
        return;
    if (Unit unit; unit.FromObjectId(group))
        unit.close();
}

} // namespace

void ResetOpenedParts(const AcDbObjectIdArray& entities) {
    std::set<AcDbObjectId> done;
    for (AcDbObjectId entity : metered("正在將打開的物體復位，請稍候...", entities)) {
        operateBoard(entity, Way::Shut);
        shutUnitOnce<Drawer>(entity, done);
        shutUnitOnce<FrameDoor>(entity, done);
        shutUnitOnce<Random_Unit>(entity, done);
    }
}

// The units that take a board along when they open, or else the board itself if it is a door.
static AcDbObjectIdArray whatOpens(const Board& board) {
    AcDbObjectIdArray found = unitsHolding(board.id, Random_Unit::GetThisClass().name);
    std::erase_if(found, [](AcDbObjectId group) { // one of the library may only keep its boards together
        Random_Unit unit;
        return unit.FromObjectId(group) && unit.mobileStyle == Kiv::MobileStyle::Fixed;
    });
    for (const RuntimeClass* unit : {&Drawer::GetThisClass(), &FrameDoor::GetThisClass()})
        std::ranges::copy(unitsHolding(board.id, unit->name), std::back_inserter(found));
    if (found.empty() && canOpen(board))
        found = {board.id};
    return found;
}

bool openApart(const Board& board, const Board& other) {
    const AcDbObjectIdArray its = whatOpens(board), others = whatOpens(other);
    return (!its.empty() || !others.empty()) && std::ranges::find_first_of(its, others) == its.end();
}

void cmd_openBd() { OpenCloseBoards(Way::Open); }

void cmd_closeBd() { OpenCloseBoards(Way::Shut); }

void cmd_OpenDrawer() { OpenCloseDrawers(Way::Open); }

void cmd_CloseDrawer() { OpenCloseDrawers(Way::Shut); }

void cmd_ResotreAll() {
    const CCadCommandStart command;
    showGlassLayers();
    if (AcDbObjectIdArray all; kiv_ssgetPart(all, Kiv::ssgetType::Any, true, {}))
        ResetOpenedParts(all);
}
