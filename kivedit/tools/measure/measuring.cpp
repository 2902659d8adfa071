// Commands that tell sizes, distances and angles in the message window. They change nothing.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/texts.h"
#include "kivedit/tools/reshape/face_distance.h"
#include "platform/editor/output.h"

#include <numbers>

namespace {

void measureBoard(QString (*measure)(FurnitureBoard& board)) {
    const UndoStep step;
    kiv_MsgShowDlg_Show(true);
    if (const auto board = pickBoard<FurnitureBoard>("\n請選擇板："))
        kiv_MsgShowDlg_SetMsg(measure(*board));
}

void measureDistance(Board::DistanceType type, const QString& caption) {
    const UndoStep step;
    kiv_MsgShowDlg_Show(true);
    const LitBoard first("\n選擇板1:");
    const auto second = first ? pickBoard("\n選擇板2:", {first->id}) : nullptr;
    if (!second)
        return;
    double distance = 0;
    if (!first->Distance_To_AnotherBoard(*second, type, distance))
        return kiv_MsgShowDlg_SetMsg("兩塊板不平行!!");
    acutPrintf("\n兩塊板的距離: " + fixedText(distance, 6));
    kiv_MsgShowDlg_SetMsg(caption + fixedText(distance, 1));
}

void measureFaces(QString (*measure)(const AcGePlane& first, const AcGePlane& second)) {
    const CCadCommandStart command;
    kiv_MsgShowDlg_Show(true);
    const LitBoard first("\n選擇板1:");
    const auto firstFace = first ? first->pickOutlineFace(false) : std::nullopt;
    if (!firstFace)
        return;
    const LitBoard second("\n選擇板2:");
    if (const auto secondFace = second ? second->pickOutlineFace(true) : std::nullopt)
        kiv_MsgShowDlg_SetMsg(measure(firstFace->plane(), secondFace->plane()));
}

// The end of the command takes the graphics away.
void showOnBoard(void (FurnitureBoard::*draw)(bool show)) {
    const CCadCommandStart command;
    if (const auto board = pickBoard("\n請選擇板：")) {
        (*board.*draw)(true);
        kiv_PressKeyToGoon();
    }
}

} // namespace

void cmd_Board_dim() {
    measureBoard([](FurnitureBoard& board) { return board.GetSpecs(); });
}

void cmd_BdArea() {
    measureBoard([](FurnitureBoard& board) -> QString {
        double area = 0, circumference = 0;
        board.GetAreaCircum(area, circumference);
        return board.GetName() + "面積: " + fixedText(area, 5) + " 平方米";
    });
}

void cmd_BdCircum() {
    measureBoard([](FurnitureBoard& board) -> QString {
        double area = 0, circumference = 0;
        board.GetAreaCircum(area, circumference);
        return board.GetName() + "周長: " + fixedText(circumference, 3) + " 米";
    });
}

void cmd_dist_in() { measureDistance(Board::BetweenFaces, "兩塊板內側距: "); }
void cmd_dist_center() { measureDistance(Board::BetweenMiddles, "兩塊板中心距: "); }
void cmd_dist_out() { measureDistance(Board::BetweenOuterFaces, "兩塊板外側距: "); }

void cmd_facedist() {
    measureFaces([](const AcGePlane& first, const AcGePlane& second) -> QString {
        if (!first.normal.isParallelTo(second.normal, kAligned))
            return "兩面不平行!";
        return "兩面的距離：" + fixedText(std::abs(second.signedDistanceTo(first.point)), 1);
    });
}

void cmd_FacesAngle() {
    measureFaces([](const AcGePlane& first, const AcGePlane& second) -> QString {
        const double degrees = first.normal.angleTo(second.normal) * 180 / std::numbers::pi;
        const QString angle = kiv_FtoS(degrees, 3), supplement = kiv_FtoS(180 - degrees, 3);
        // Compared as shown: the faces of a turned cabinet are square only within rounding.
        if (angle == supplement)
            return "兩面的夾角：90 度";
        return QString("兩面的夾角：%1 度 或 %2 度").arg(angle, supplement);
    });
}

void cmd_GetPosFace() { showOnBoard(&FurnitureBoard::GrDraw_PosFace); }
void cmd_GetEdge() { showOnBoard(&FurnitureBoard::GrDraw_EdgeNo); }
