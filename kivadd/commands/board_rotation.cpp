#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/editor/prompts.h"

void cmd_BdRot() {
    const CCadCommandStart bracket;
    const std::unique_ptr<Board> board = pickBoard("\n請選擇板：");
    if (!board)
        return;
    const HighlightedBoard lit(*board);
    board->GrDraw_Cords(true, true, true);

    QString axis;
    double degrees = 0;
    acedInitGet(kNoEmpty, "X Y Z");
    if (acedGetKword("\n旋轉軸：X軸/Y軸/Z軸:", axis) == RTNORM &&
        acedGetReal("\n旋轉角度<+/->:", degrees) == RTNORM) {
        AcGePoint3d p0, p1, p2, p3;
        board->GetFourPoints(p0, p1, p2, p3);
        if (axis == "X")
            rotateBoard(board->GetId(), p0, p2, p3, degrees);
        else if (axis == "Y")
            rotateBoard(board->GetId(), p0, p3, p1, degrees);
        else
            rotateBoard(board->GetId(), p0, p1, p2, degrees);
    }
}
