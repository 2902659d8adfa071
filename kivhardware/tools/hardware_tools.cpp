// Commands that work on fittings of every kind: erasing, hiding, updating.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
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

QString labelOf(const Board& board) { return board.name + board.partNo; }

using Joint = std::vector<std::unique_ptr<HardWare>>; // the fittings of the same boards

// Brings fittings up to date with the catalogue and with their boards.
struct HardwareUpdate {
    int updated = 0, resettled = 0;
    std::map<QString, int> failures, homeless;

    void run(Joint& joint) {
        std::vector<std::unique_ptr<Board>> boards;
        for (AcDbObjectId id : joint.front()->boards)
            boards.push_back(openAs<Board>(id)); // null for a joint with another part
        std::vector<AcGeVector3d> ways(joint.size());
        if (!boards.empty() && boards.front())
            std::ranges::transform(joint, ways.begin(), [&](const auto& fitting) {
                return fitting->WayToPlace(*boards.front(), joint);
            });
        for (size_t i = 0; i < joint.size(); ++i) {
            resettle(joint[i], ways[i], boards);
            if (joint[i]->Rebuild())
                ++updated;
            else
                ++failures[itemText(*joint[i])];
        }
    }

    void report() const {
        acutPrintf(QString("\n更新了 %1 個五金件").arg(updated));
        for (const auto& [item, count] : failures)
            acutPrintf(QString("\n無法更新 %1 個: ").arg(count) + item);
        if (resettled > 0)
            acutPrintf(QString("\n%1 個按板的現狀重新定位").arg(resettled));
        for (const auto& [joint, count] : homeless)
            acutPrintf(QString("\n無法定位 %1 個: ").arg(count) + joint);
    }

private:
    // One that finds no place stays where it is.
    void resettle(std::unique_ptr<HardWare>& fitting, const AcGeVector3d& way,
                  const std::vector<std::unique_ptr<Board>>& boards) {
        if (boards.empty() || !boards.front() || !fitting->UpdateHoleData())
            return;
        const bool changed =
            fitting->Resettle(way, *boards.front(), boards.size() > 1 ? boards[1].get() : nullptr);
        if (std::ranges::all_of(boards, [&](const auto& b) { return !b || fitting->Reaches(*b); })) {
            resettled += changed;
            return;
        }
        fitting = openAs<HardWare>(fitting->id);
        int face = 0;
        const Board &first = *boards.front(), &last = boards.back() ? *boards.back() : first;
        const bool parted = &first != &last && !kiv_GetBoardFixFace(first, last, face) &&
                            !kiv_GetBoardFixFace(last, first, face);
        ++homeless[labelOf(first) + (&first == &last ? "" : "與" + labelOf(last)) +
                   (parted ? "，兩板已不相接" : "，超出板邊")];
    }
};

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
        eraseFittings(fittingsNaming(*first, *second));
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
    HardwareUpdate update;
    std::vector<Joint> joints;
    std::map<AcDbObjectIdArray, size_t> places;
    for (AcDbObjectId id : fittings) {
        auto fitting = openAs<HardWare>(id);
        if (!fitting) {
            ++update.failures["數據損壞的五金件"];
            continue;
        }
        const auto [place, isNew] = places.emplace(fitting->boards, joints.size());
        if (isNew)
            joints.emplace_back();
        joints[place->second].push_back(std::move(fitting));
    }
    for (Joint& joint : joints) {
        update.run(joint);
        for (size_t i = 0; i < joint.size(); ++i)
            meter.step();
    }
    update.report();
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
