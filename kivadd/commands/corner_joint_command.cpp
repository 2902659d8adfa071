#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

// What joined the boards while one ended against the other is drilled beside their mitre.
static void eraseFittingsBetween(Board& board1, Board& board2) {
    const AcDbObjectIdArray others = board2.GetHardWare();
    int erased = 0;
    for (AcDbObjectId fitting : board1.GetHardWare()) {
        if (std::ranges::count(others, fitting) > 0) {
            kiv_DeleteObj(fitting);
            ++erased;
        }
    }
    if (erased > 0)
        tell(QString("\n刪除了兩板之間原有的 %1 個五金件，斜角處請重新布置").arg(erased));
}

void cmd_BdInter() {
    const CCadCommandStart bracket;
    const auto board1 = pickBoard("\n選擇板1:");
    const auto board2 = board1 ? pickBoard("\n選擇板2:", {board1->id}) : nullptr;
    if (!board2)
        return;
    const SealEdge_Data before = board1->sealEdge;
    int edge1 = 0, edge2 = 0;
    AcGePoint3d corner;
    if (!kiv_Process2BdInter(*board1, *board2, edge1, edge2, corner)) {
        acedAlert("兩板無法角接!");
        return;
    }
    // The boxes of the two overlap in the corner.
    board1->AddNormalInterfereBds({board2->id});
    board2->AddNormalInterfereBds({board1->id});
    DrawingAttempt attempt; // half a joint is none
    if (!board1->Rebuild() || !board2->Rebuild())
        return;
    if (!before.isGluedMitre(edge1 - 1))
        eraseFittingsBetween(*board1, *board2);
    attempt.keep();
}
