// ScaleH, ScaleXY and MoveFace: one face of a board moves, and the opposite one stays.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/message_windows.h"
#include "kivedit/tools/reshape/board_span.h"
#include "kivedit/tools/reshape/direction_picker.h"
#include "kivedit/tools/reshape/face_distance.h"

void cmd_ScaleH() {
    const CCadCommandStart command;
    const DragDisplay display;
    if (const auto board = pickBoard("\n請選擇板："))
        board->ScaleAlongThickDir();
}

void cmd_ScaleXY() {
    const CCadCommandStart command;
    const DragDisplay display;
    const auto board = pickBoard("\n請選擇板：");
    if (const auto direction = board ? PickBoardDirection(*board) : std::nullopt)
        board->ScaleAlongBoardFace(direction->axis);
}

void cmd_MoveFace() {
    const CCadCommandStart command;
    const LitBoard base("\n選擇基准板：");
    const int baseFace = base ? pickFaceNo(*base) : 0;
    if (!baseFace)
        return;
    const LitBoard board("\n選擇移動面所屬的板：");
    const int face = board ? pickFaceNo(*board) : 0;
    if (!face)
        return;
    board->GrdrawFaceOrEdge(face, {}, {}, 0);
    const AcGePlane moving = board->face(face)->plane();
    const auto way = askWayOfFace(base->face(baseFace)->plane(), moving);
    if (!way || way->isZeroLength())
        return;

    Resize size = face >= 5 ? thicknessOf(*board) : face % 2 == 0 ? lengthOf(*board) : widthOf(*board);
    size.wanted += way->dotProduct(moving.normal);
    size.atOrigin = face == 1 || face == 4 || face == 6;
    if (size.wanted > kAligned.equalPoint)
        rebuildWith(*board, {size});
}
