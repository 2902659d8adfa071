// ThickDrag and DragXY: a board goes along one of its own axes, by a typed distance or with the pointer.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/tools/arrange/followers.h"
#include "kivedit/tools/reshape/direction_picker.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

enum class MoveBy { Pointer, Number, Nothing };

MoveBy askHowToMove() {
    QString answer;
    acedInitGet(kNoEmpty, "Yes No");
    if (acedGetKword("\n是否動態移動<Y/N>:", answer) != RTNORM)
        return MoveBy::Nothing;
    return answer == "No" ? MoveBy::Number : MoveBy::Pointer;
}

void moveByNumber(const Board& board, const QString& prompt, const AcGeVector3d& direction) {
    if (double distance; acedGetDist(prompt, distance) == RTNORM)
        MoveBoardEntity(board.id, direction.normal() * distance);
}

void moveAlongThickness(Board& board) {
    const AcGeVector3d thickness = board.thickness();
    const MoveBy how = askHowToMove();
    if (how == MoveBy::Number) {
        board.GrDraw_PosFace(true);
        moveByNumber(board, "\n移動距離(+/-):", thickness);
    } else if (how == MoveBy::Pointer) {
        const DragDisplay display;
        const TemporaryUcs ucs(board.p0, board.p3, board.p1);
        acutPrintf("\n移動鼠標定位，單擊確定：");
        if (AcGePoint3d to;
            kiv_Grdraw(to, {.way = BoxDrag::AlongX, .sizeX = board.H, .sizeY = board.L, .sizeZ = board.W}))
            MoveBoardEntity(board.id, thickness * to.x);
    }
}

void moveAlongFace(Board& board) {
    const auto direction = PickBoardDirection(board);
    if (!direction)
        return;
    const MoveBy how = direction->axis == BoardDirection::Both ? MoveBy::Pointer : askHowToMove();
    if (how == MoveBy::Number) {
        const AcGeVector3d axis =
            (direction->axis == BoardDirection::Length ? board.p1 : board.p2) - board.p0;
        moveByNumber(board, "\n移動距離:", direction->forwards ? axis : -axis);
    } else if (how == MoveBy::Pointer) {
        const DragDisplay display;
        board.DragAlongBoardFace(direction->axis);
    }
}

void dragBoard(void (*move)(Board&)) {
    const CCadCommandStart command;
    const LitBoard board("\n請選擇板：");
    Followers followers;
    if (!board || !followers.SelectFollowers({board->id}, systemParameters().Move_Follow))
        return;
    move(*board);
    followers.MoveFollowers();
}

} // namespace

void cmd_ThickDrag() { dragBoard(moveAlongThickness); }
void cmd_DragXY() { dragBoard(moveAlongFace); }
