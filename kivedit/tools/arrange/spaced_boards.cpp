// arrayBoard, arrayBoard1 and LayMid: rows of one board along its thickness.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/picking/picking.h"
#include "kivedit/tools/reshape/board_span.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

constexpr int kMostInRow = 10'000;

// The board is the first of the row. A copy is the board alone, without its fittings.
void copyIntoRow(AcDbObjectId board, int count, const AcGeVector3d& pitch) {
    ProgressMeter meter("正在復制板件，請稍候", count);
    for (int i = 1; i < count; ++i) {
        cloneBoard(board, AcGeMatrix3d::translation(pitch * i));
        meter.step();
    }
}

void DistributeBetweenBoards(bool centre) {
    const CCadCommandStart command;
    const LitBoard board("\n請選擇要均布或居中的板：");
    if (!board)
        return;
    const LitBoard first("\n選擇區間板1:", {board->id});
    if (!first)
        return;
    const LitBoard second("\n選擇區間板2:", {board->id, first->id});
    AcGePlane plane = board->nearFace();
    if (!second)
        return;
    if (!liesParallel(*first, plane) || !liesParallel(*second, plane))
        return hint("所選的三塊板不平行，沒有移動。");
    if (spanOf(*second, plane).middle() < spanOf(*first, plane).middle())
        plane.normal = -plane.normal;
    const Span room{spanOf(*first, plane).high, spanOf(*second, plane).low};
    if (room.size() < -kAligned.equalPoint) // one board twice, or two side by side
        return hint("兩塊區間板之間沒有空間，沒有移動。");

    int count = 1;
    if (!centre && (acedGetInt("\n均布數量:", count, kMostInRow) != RTNORM || count < 1))
        return;
    const double gap = (room.size() - count * board->H) / (count + 1.0);
    MoveBoardEntity(board->id, plane.normal * (room.low + gap - spanOf(*board, plane).low));
    copyIntoRow(board->id, count, plane.normal * (gap + board->H));
}

} // namespace

void cmd_arrayBoard() {
    const CCadCommandStart command;
    AcDbObjectId entity;
    AcGePoint3d at;
    if (!kiv_SelectObject("\n請選擇要陣列板：", entity, at))
        return;
    const LitBoard board(openAs<Board>(entity));
    if (!board) {
        reportFault("\n所選的物體不是板");
        return;
    }
    int count;
    if (acedGetInt("\n陣列數量:", count, kMostInRow) != RTNORM || count <= 1)
        return;
    board->GrDraw_PosFace(true);
    double pitch;
    if (acedGetDist("\n陣列中心距(+/-):", pitch) != RTNORM)
        return;
    if (std::abs(pitch) <= kAligned.equalPoint) // nobody would see the copies, but they would be sawn
        return reportFault("\n陣列中心距不能為 0，沒有復制。");
    copyIntoRow(entity, count, board->nearFace().normal * pitch);
}

void cmd_arrayBoard1() { DistributeBetweenBoards(false); }
void cmd_LayMid() { DistributeBetweenBoards(true); }
