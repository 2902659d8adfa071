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

using Joint = std::vector<std::unique_ptr<HardWare>>;     // the fittings of the same boards
using JoinedBoards = std::vector<std::unique_ptr<Board>>; // null for another part, or none any more

// Brings fittings up to date with the catalogue and with their boards.
class HardwareUpdate {
public:
    int updated = 0, resettled = 0;
    std::map<QString, int> failures, homeless;

    void run(Joint& joint) {
        JoinedBoards boards;
        for (AcDbObjectId id : joint.front()->boards)
            boards.push_back(openAs<Board>(id));
        if (std::ranges::any_of(joint.front()->boards, &AcDbObjectId::isErased))
            homeless[labels(boards) + "，所連的板已刪除"] += int(joint.size());
        else if (!boards.empty() && boards.front())
            resettleAll(joint, boards);
        for (const auto& fitting : joint) {
            if (fitting->Rebuild())
                ++updated;
            else
                ++failures[itemText(*fitting)];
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
    static QString labels(const JoinedBoards& boards) {
        QStringList names;
        for (const auto& board : boards) {
            if (board)
                names << board->name + board->partNo;
        }
        return names.join("與");
    }

    static bool parted(const JoinedBoards& boards) {
        int face = 0;
        return boards.size() == 2 && boards[1] && !kiv_GetBoardFixFace(*boards[0], *boards[1], face) &&
               !kiv_GetBoardFixFace(*boards[1], *boards[0], face);
    }

    // One that finds no place stays where it is.
    void resettleAll(Joint& joint, const JoinedBoards& boards) {
        std::vector<AcGeVector3d> ways;
        for (const auto& fitting : joint)
            ways.push_back(fitting->WayToPlace(*boards.front(), joint));
        for (size_t i = 0; i < joint.size(); ++i) {
            std::unique_ptr<HardWare>& fitting = joint[i];
            if (!fitting->UpdateHoleData())
                continue;
            const bool changed =
                fitting->Resettle(ways[i], *boards[0], boards.size() > 1 ? boards[1].get() : nullptr);
            if (std::ranges::all_of(boards, [&](const auto& b) { return !b || fitting->Reaches(*b); })) {
                resettled += changed;
            } else {
                fitting = openAs<HardWare>(fitting->id);
                ++homeless[labels(boards) + (parted(boards) ? "，兩板已不相接" : "，超出板邊")];
            }
        }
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
