// Commands that work on fittings of every kind: erasing, hiding, updating.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/drawing_fittings.h"
#include "kivhardware/model/hardware_update.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/groups.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

namespace {

// Only those that the user points at, without the others of their groups.
AcDbObjectIdArray pickFittings(const QString& prompt = "\n請選擇五金件:") {
    AcDbObjectIdArray picked;
    acedSSGet(prompt, "不要選擇的物體:", {.wanted = isHardware, .singly = true}, picked);
    return picked;
}

void reportErased(size_t count) { acutPrintf(QString("\n刪除了 %1 個五金件").arg(count)); }

void eraseFittings(const AcDbObjectIdArray& fittings) {
    for (AcDbObjectId fitting : fittings)
        kiv_DeleteObj(fitting);
    reportErased(fittings.size());
}

bool isOnFrozenLayer(AcDbObjectId entity) {
    QString layer;
    return kiv_GetObjLayer(entity, layer) && AcDbDatabase::working().isLayerFrozen(layer);
}

void showFittings(const AcDbObjectIdArray& hidden) {
    for (AcDbObjectId fitting : hidden) {
        QString layer;
        kiv_SetObjLayer(fitting, kiv_ReadPrevLay(fitting, layer) ? layer : kHardwareLayer, false);
    }
}

// Null when nobody can tell whether its marks are right: while it is pulled apart, or when the catalogue
// lacks a fitting.
std::unique_ptr<FurnitureBoard> boardWithHoles(AcDbObjectId id) {
    auto board = Board::isPulledApart(id) ? nullptr : openAs<FurnitureBoard>(id);
    if (!board || !std::ranges::all_of(opened<HardWare>(board->GetHardWare()), &HardWare::GetDataFromLib))
        return nullptr;
    board->GetHoles();
    return board;
}

// The circles that show a board's holes lie in its own group, and stay there when a fitting changes.
bool areFormerHolesShown(const std::set<AcDbObjectId>& redrilled) {
    constexpr double kSame = 0.01;
    std::map<AcDbObjectId, std::unique_ptr<FurnitureBoard>> boards;
    return std::ranges::any_of(selectAll({.layer = "Bd_Hw_Hole"}), [&](AcDbObjectId mark) {
        const AcDbObjectPointer<AcDbCircle> circle(mark);
        const AcDbObjectPointer<AcDbGroup> group(plainGroupOf(mark));
        if (group && redrilled.contains(group->firstEntity()))
            return true;
        if (!circle || !group)
            return false;
        const auto [known, isNew] = boards.try_emplace(group->firstEntity());
        std::unique_ptr<FurnitureBoard>& board = known->second;
        if (isNew)
            board = boardWithHoles(known->first);
        const auto isItsCircle = [&](const tagHole& hole) { // one that goes through has two
            const double through = hole.kind == tagHole::RoundThrough ? board->H : 0;
            const AcGePoint3d end = hole.centre + (hole.axisPoint - hole.centre).normal() * through;
            return std::abs(circle->radius - hole.radius) < kSame &&
                   std::min(circle->center.distanceTo(hole.centre), circle->center.distanceTo(end)) < kSame;
        };
        return board && std::ranges::none_of(board->holes, isItsCircle);
    });
}

} // namespace

void cmd_EraseHW() {
    const UndoStep step;
    if (const AcDbObjectIdArray fittings = pickFittings(); !fittings.empty())
        eraseFittings(fittings);
}

void cmd_Erase1BdHW() {
    const UndoStep step;
    if (const auto board = pickBoard("\n請選擇板:")) {
        board->DeleteHardWares();
        reportErased(board->hardware.size());
    }
}

void cmd_Erase2BdHW() {
    const UndoStep step;
    const auto first = pickBoard("\n請選擇板1:");
    if (!first)
        return;
    const HighlightedBoard lit(*first);
    if (const auto second = pickBoard("\n請選擇板2:", {first->id}); second && second->id != first->id)
        eraseFittings(kiv_Get2BoardHardWares(*first, *second));
}

void cmd_HideHw() {
    const UndoStep step;
    const AcDbObjectIdArray picked = pickFittings();
    if (picked.empty())
        return;
    // Somebody may have thawed their layer: what is in sight there stays so, unless it was picked.
    AcDbObjectIdArray inSight = hiddenHardware();
    std::erase_if(inSight, isOnFrozenLayer);
    showFittings(inSight);
    kiv_FreezeLayer(kHiddenHardwareLayer, true);
    for (AcDbObjectId fitting : picked) {
        QString layer;
        if (kiv_GetObjLayer(fitting, layer) && !sameText(layer, kHiddenHardwareLayer) &&
            !sameText(layer, kHiddenBoardLayer) && kiv_RecordPrevLay(fitting, layer))
            kiv_SetObjLayer(fitting, kHiddenHardwareLayer, true);
    }
}

void cmd_DisplayHw() {
    const UndoStep step;
    showFittings(hiddenHardware());
}

void cmd_UpdateHw() {
    const CCadCommandStart command;
    AcDbObjectIdArray fittings;
    CollectAllHardware(fittings);
    HardwareUpdate update{.joinsNeighbours = true};
    update.run(fittings);
    std::ranges::for_each(update.lost, kiv_DeleteObj);
    acutPrintf(QString("\n更新了 %1 個五金件").arg(update.updated));
    if (!update.lost.empty())
        tell(QString("\n刪除了 %1 個五金件，它們的板已不在圖中").arg(update.lost.size()));
    for (const auto& [item, count] : update.failures)
        reportFault(QString("\n無法更新 %1 個: ").arg(count) + item);
    if (update.resettled > 0)
        acutPrintf(QString("\n%1 個按板的現狀重新定位").arg(update.resettled) +
                   meetingHoles(update.redrilled));
    if (update.pulledApart > 0)
        acutPrintf(QString("\n%1 個所在的柜子已拆開，裝合後再重新定位").arg(update.pulledApart));
    for (const auto& [joint, count] : update.homeless)
        reportFault(QString("\n無法定位 %1 個: ").arg(count) + joint);
    if (areFormerHolesShown(update.redrilled))
        tell("\n圖上標出的孔位還是以前的，請刪除孔位標記，再重新標出");
}

void cmd_HwCords() {
    const UndoStep step;
    for (const HardWare& fitting : opened<HardWare>(pickFittings("\nselect hardware:"))) {
        QString line = '\n' + fitting.itemText() + ':';
        for (const AcGePoint3d& point : fitting.fix)
            line += ' ' + kiv_FtoS(point.x, 3) + ',' + kiv_FtoS(point.y, 3) + ',' + kiv_FtoS(point.z, 3);
        acutPrintf(line);
    }
}
