// Boards that cut into each other, and those that may.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivedit/tools/checks/findings.h"
#include "platform/editor/marks.h"
#include "platform/editor/output.h"

void cmd_CHK_interfere() {
    const TemporaryUcs world;
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::Board, false, "\n請選擇板："))
        return;
    Findings findings;
    forNearPairs(boards, "正在做板干涉檢查，請稍候", [&](const Board& a, const Board& b) {
        if (kiv_TwoBoards_interfere(a, b, true))
            findings.add(a.name + a.partNo + " 與 " + b.name + b.partNo + " 有干涉", {a.id, b.id});
    });
    findings.show("板間干涉檢查報告", "板與板之間無干涉");
}

void cmd_DisNInterBds() {
    const auto board = pickBoard("\n請選擇板：");
    if (!board)
        return;
    if (std::ranges::none_of(board->normalInterfereBds, kiv_IsBoard))
        return hint("這塊板沒有設定正常干涉的板");
    putOutLights(); // the check has left others lit
    for (AcDbObjectId other : board->normalInterfereBds) {
        if (kiv_IsBoard(other))
            acedRedraw(other, kHighlight);
    }
}
