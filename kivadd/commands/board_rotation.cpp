/*
 * Turns one picked board about one of its own axes by an angle typed in degrees.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/editor/prompts.h"

#include <numbers>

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
        // These are the board's own directions, so X follows its length however it lies. Whatever
        // is neither X nor Y falls to the thickness; the keyword list leaves only Z for that.
        const AcGeVector3d along = axis == "X"   ? board->length()
                                   : axis == "Y" ? board->width()
                                                 : board->thickness();
        turnBoardEntity(board->GetId(), board->p0, along, degrees * std::numbers::pi / 180);
    }
}
