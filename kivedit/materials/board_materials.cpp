#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/picking.h"
#include "kivadd/shell/messages.h"

void cmd_BoardMat() {
    const CCadCommandStart start;
    AcDbObjectId picked;
    AcGePoint3d point;
    if (!kiv_SelectObject("\n請選擇板：", picked, point))
        return;
    const auto board = openAs<FurnitureBoard>(picked);
    if (!board)
        return;
    // The wizard speaks of edges by number and of the front face, so the user sees first which they are.
    board->GrDraw_EdgeNo(true);
    board->GrDraw_PosFace(true);
    kiv_PressKeyToGoon();
    board->GetMaterialInfoFromDlg();
}
