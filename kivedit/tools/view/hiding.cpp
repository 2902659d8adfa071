#include "kivedit/tools/view/hiding.h"

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "kivedit/tools/view/board_list_dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

#include <algorithm>
#include <numeric>
#include <unordered_set>

namespace {

constexpr char kHiddenLayer[] = "BoardHidden";
constexpr char kMarkLayer[] = "BoardMark";
constexpr char kNoneShown[] = "圖中沒有顯示的板件", kNoneHidden[] = "沒有隱藏的板件";

struct CDisplayDlg : BoardListDialog {
    static constexpr size_t kMostChosen = 200;
    std::vector<int> chosen;

    explicit CDisplayDlg(const QStringList& lines) : BoardListDialog(195, "選擇板") {
        boardList(lines).multi();
        buttons(button(1001, "全選 (&A)", [this] { chooseAll(); }), ok("確認"), cancel());
    }

    void chooseAll() {
        std::vector<int> all(rowCount(kBoards));
        std::iota(all.begin(), all.end(), 0);
        selectRows(kBoards, all);
    }

    void onOk() override {
        chosen = selectedRows(kBoards);
        std::ranges::sort(chosen);
        chosen.resize(std::min(chosen.size(), kMostChosen));
        Dialog::onOk();
    }
};

// False when there is nothing to choose from, which he is told, or the user cancels.
bool chooseByName(const AcDbObjectIdArray& entities, AcDbObjectIdArray& chosen, const QString& whenNone) {
    AcDbObjectIdArray listed;
    QStringList lines;
    for (const Board& board : opened<Board>(entities)) {
        listed.push_back(board.id);
        lines << boardLine(board);
    }
    if (listed.empty()) {
        hint(whenNone);
        return false;
    }
    CDisplayDlg dialog(lines);
    if (dialog.exec() != Dialog::OK)
        return false;
    for (int line : dialog.chosen)
        chosen.push_back(listed[line]);
    return true;
}

bool isHidden(AcDbObjectId entity) {
    QString layer;
    return kiv_GetObjLayer(entity, layer) && sameText(layer, kHiddenLayer);
}

AcDbObjectIdArray hiddenParts() {
    return selectAll({.applications = {"KIV_FURPART"}, .layer = kHiddenLayer});
}

// Somebody has thawed their layer.
bool areHiddenInSight() {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    return !drawing.findLayer(kHiddenLayer).isNull() && !drawing.isLayerFrozen(kHiddenLayer);
}

AcDbObjectIdArray shownBoards() {
    AcDbObjectIdArray boards;
    kiv_ssgetPart(boards, Kiv::ssgetType::Board, true, {});
    if (!areHiddenInSight())
        std::erase_if(boards, isHidden);
    return boards;
}

void setHidden(const AcDbObjectIdArray& boards, bool hide) {
    for (AcDbObjectId board : boards)
        SetBoardHidden(board, hide);
}

void hideAllBut(const AcDbObjectIdArray& boards) {
    const std::unordered_set<AcDbObjectId> kept(boards.begin(), boards.end());
    for (AcDbObjectId board : shownBoards())
        SetBoardHidden(board, !kept.contains(board));
}

void freezeGlass(bool freeze) {
    kiv_FreezeLayer(kPaneLayer, freeze);
    kiv_FreezeLayer("屏風玻璃", freeze);
}

} // namespace

void SetBoardHidden(AcDbObjectId board, bool hide) {
    if (hide && areHiddenInSight()) { // and stay there, but for this one
        setHidden(hiddenParts(), false);
        kiv_FreezeLayer(kHiddenLayer, true);
    }
    if (isHidden(board) == hide)
        return;
    QString layer;
    if (!hide)
        kiv_SetObjLayer(board, kiv_ReadPrevLay(board, layer) ? layer : "Board", false);
    else if (kiv_GetObjLayer(board, layer) && kiv_RecordPrevLay(board, layer))
        kiv_SetObjLayer(board, kHiddenLayer, true);
}

bool kiv_AnyBoardHide(bool warn) {
    const bool any = !hiddenParts().empty();
    if (any && warn)
        messageBox("有板還被隱藏!");
    return any;
}

void showGlassLayers() {
    const UndoStep step;
    freezeGlass(false);
    acedCommand("REGENALL");
}

void cmd_HideBoard() {
    const UndoStep step;
    if (AcDbObjectIdArray picked; pickSingly(picked, Kiv::ssgetType::Board, "\n請選擇板："))
        setHidden(picked, true);
}

void cmd_RevHideBoard() {
    const UndoStep step;
    if (AcDbObjectIdArray picked; pickSingly(picked, Kiv::ssgetType::Board, "\n選擇不隱藏的板:"))
        hideAllBut(picked);
}

void cmd_HideBdByName() {
    const UndoStep step;
    if (AcDbObjectIdArray chosen; chooseByName(shownBoards(), chosen, kNoneShown))
        setHidden(chosen, true);
}

void cmd_RevHideBdByName() {
    const UndoStep step;
    if (AcDbObjectIdArray chosen; chooseByName(shownBoards(), chosen, kNoneShown))
        hideAllBut(chosen);
}

void cmd_DisplayBdAll() {
    const UndoStep step;
    AcDbObjectIdArray boards = hiddenParts();
    std::erase_if(boards, std::not_fn(kiv_IsBoard));
    setHidden(boards, false);
}

void cmd_DisplayBdPart() {
    const UndoStep step;
    if (AcDbObjectIdArray chosen; chooseByName(hiddenParts(), chosen, kNoneHidden))
        setHidden(chosen, false);
}

void cmd_BdMarkOn() {
    const UndoStep step;
    kiv_FreezeLayer(kMarkLayer, false);
    acedCommand("REGENALL");
}

void cmd_BdMarkOff() {
    const UndoStep step;
    kiv_FreezeLayer(kMarkLayer, true);
}

void cmd_ShowGlass() { showGlassLayers(); }

void cmd_HideGlass() {
    const UndoStep step;
    freezeGlass(true);
}

// The view is always shaded, so what is left to do is to let one look through the panes.
void cmd_HideFur() {
    const UndoStep step;
    acedSetVar("dispsilh", 1);
    freezeGlass(true);
    kiv_FreezeLayer(kMarkLayer, true);
    kiv_FreezeLayer(kGlassMarkLayer, false);
    kiv_FreezeLayer("屏風玻璃示意線", false);
    acutPrintf("\n可以通過隱藏顯示功能來重新顯示玻璃和板標");
}
