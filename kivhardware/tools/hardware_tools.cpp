// Commands that work on fittings of every kind: erasing, hiding, updating.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/drawing_fittings.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

namespace {

// Only those that the user points at, without the others of their groups.
AcDbObjectIdArray pickFittings(const QString& prompt = "\n請選擇五金件:") {
    const OpenGroups singleParts;
    AcDbObjectIdArray picked;
    if (!kiv_ssgetPart(picked, Kiv::ssgetType::Part, false, prompt))
        return {};
    std::erase_if(picked, std::not_fn(isHardware));
    return picked;
}

void reportErased(size_t count) { acutPrintf(QString("\n刪除了 %1 個五金件").arg(count)); }

void eraseFittings(const AcDbObjectIdArray& fittings) {
    for (AcDbObjectId fitting : fittings)
        kiv_DeleteObj(fitting);
    reportErased(fittings.size());
}

QString itemText(const HardWare& fitting) {
    return (fitting.name + ' ' + fitting.partNo + ' ' + fitting.styleNo).simplified();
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
    if (const auto second = pickBoard("\n請選擇板2:"); second && second->id != first->id)
        eraseFittings(kiv_Get2BoardHardWares(*first, *second));
}

void cmd_HideHw() {
    const UndoStep step;
    for (AcDbObjectId fitting : pickFittings()) {
        QString layer;
        if (kiv_GetObjLayer(fitting, layer) && !sameText(layer, kHiddenHardwareLayer) &&
            kiv_RecordPrevLay(fitting, layer))
            kiv_SetObjLayer(fitting, kHiddenHardwareLayer, true);
    }
}

void cmd_DisplayHw() {
    const UndoStep step;
    for (AcDbObjectId fitting : hiddenHardware()) {
        QString layer;
        kiv_SetObjLayer(fitting, kiv_ReadPrevLay(fitting, layer) ? layer : kHardwareLayer, false);
    }
}

void cmd_UpdateHw() {
    const CCadCommandStart command;
    AcDbObjectIdArray fittings;
    CollectAllHardware(fittings);
    ProgressMeter meter("正在更新五金件，請稍候", int(fittings.size()));
    int updated = 0;
    std::map<QString, int> failures;
    for (AcDbObjectId id : fittings) {
        meter.step();
        const auto fitting = openAs<HardWare>(id);
        if (fitting && fitting->Rebuild())
            ++updated;
        else
            ++failures[fitting ? itemText(*fitting) : "數據損壞的五金件"];
    }
    acutPrintf(QString("\n更新了 %1 個五金件").arg(updated));
    for (const auto& [item, count] : failures)
        acutPrintf(QString("\n無法更新 %1 個: ").arg(count) + item);
}

void cmd_HwCords() {
    const UndoStep step;
    for (AcDbObjectId id : pickFittings("\nselect hardware:")) {
        const auto fitting = openAs<HardWare>(id);
        if (!fitting)
            continue;
        QString line = '\n' + itemText(*fitting) + ':';
        for (const AcGePoint3d& point : fitting->fix)
            line += ' ' + kiv_FtoS(point.x, 3) + ',' + kiv_FtoS(point.y, 3) + ',' + kiv_FtoS(point.z, 3);
        acutPrintf(line);
    }
}
