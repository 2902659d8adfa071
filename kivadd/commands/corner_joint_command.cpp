/*
 * Joins two picked boards at a corner, lists each as an accepted overlap of the other, and
 * rebuilds both or neither.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

void cmd_BdInter() {
    const CCadCommandStart bracket;
    const auto board1 = pickBoard("\n選擇板1:");
    // The second board isn't asked for unless the first was picked, so the one test of board2
    // covers both.
    const auto board2 = board1 ? pickBoard("\n選擇板2:", {board1->id}) : nullptr;
    if (!board2)
        return;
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
    if (board1->Rebuild() && board2->Rebuild())
        attempt.keep();
}
