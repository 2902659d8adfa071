#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <numbers>
#include <optional>

namespace {

// The direction from an edge into the board, and the edge's own.
void edgeDirections(const Board& board, int edge, AcGeVector3d& inwards, AcGeVector3d& along) {
    const AcGeVector3d x = board.length(), y = board.width();
    const bool onLength = edge == 1 || edge == 3;
    inwards = onLength ? y : x;
    if (edge == 2 || edge == 3)
        inwards = -inwards;
    along = onLength ? x : y;
}

// The angle between two boards about the edge in which they meet, and a system there whose Z axis is the
// edge.
struct BoardAngle {
    double degrees = 0;
    AcGePoint3d origin, onX, onY;

    AcGeVector3d axis() const { return (onX - origin).crossProduct(onY - origin); }
};

bool measure(Board& board1, Board& board2, BoardAngle& angle) {
    int edge1 = 0, edge2 = 0;
    if (!CornerJoinFrames(board1, board2, edge1, edge2, angle.origin))
        return false;
    AcGeVector3d inwards1, inwards2, along, other;
    edgeDirections(board1, edge1, inwards1, along);
    edgeDirections(board2, edge2, inwards2, other);
    angle.degrees = inwards1.angleTo(inwards2, along) * 180 / std::numbers::pi;
    angle.onX = angle.origin + inwards1;
    angle.onY = angle.origin + along.crossProduct(inwards1);
    return true;
}

void drawArc(const BoardAngle& angle) {
    constexpr double kRadius = 200;
    constexpr int kSteps = 20, kYellow = 2;
    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(angle.origin, angle.onX, angle.onY);
    std::vector<AcGePoint3d> arc;
    for (int i = 0; i <= kSteps; i++)
        arc.push_back(toWorld * acutPolar({}, angle.degrees * std::numbers::pi / 180 * i / kSteps, kRadius));
    drawMark({angle.origin, kRadius}, LineChain::Joined, arc, kYellow);
}

bool pickAngle(const QString& prompt1, const QString& prompt2, BoardAngle& angle, AcDbObjectId& second) {
    const auto board1 = pickBoard(prompt1);
    const auto board2 = board1 ? pickBoard(prompt2, {board1->id}) : nullptr;
    if (!board2 || !measure(*board1, *board2, angle))
        return false;
    second = board2->GetId();
    drawArc(angle);
    return true;
}

} // namespace

void cmd_AngAdjust() {
    const CCadCommandStart bracket;
    BoardAngle angle;
    AcDbObjectId board;
    if (!pickAngle("\n請選擇基准板：", "\n請選擇要旋轉的板：", angle, board))
        return;
    double wanted = 0;
    if (acedGetReal("\n兩板夾角<" + kiv_FtoS(angle.degrees, 1) + ">:", wanted) == RTNORM)
        turnBoardEntity(board, angle.origin, angle.axis(), (wanted - angle.degrees) * std::numbers::pi / 180);
}

void cmd_AngDisplay() {
    std::optional<UndoStep> step(std::in_place);
    kiv_SETWCS();
    BoardAngle angle;
    AcDbObjectId board;
    if (!pickAngle("\n請選擇板1:", "\n請選擇板2:", angle, board))
        return kiv_SETPUCS();
    kiv_MsgShowDlg_Show(true); // users go on in the world system
    kiv_MsgShowDlg_SetMsg("兩板夾角為" + kiv_FtoS(angle.degrees, 1) + "度");
    step.reset();
    drawArc(angle); // the end of the step has wiped it away
}
