#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/messages.h"

void cmd_BoardMat() {
    const CCadCommandStart start;
    const auto board = pickBoard<FurnitureBoard>("\n請選擇板：");
    if (!board)
        return;
    // The wizard speaks of edges by number and of the front face, so the user sees first which they are.
    board->GrDraw_EdgeNo(true);
    board->GrDraw_PosFace(true);
    kiv_PressKeyToGoon();
    board->GetMaterialInfoFromDlg();
}
