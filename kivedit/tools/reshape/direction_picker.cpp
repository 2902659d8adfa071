#include "kivedit/tools/reshape/direction_picker.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

using Strokes = std::vector<AcGePoint3d>;

BoardDirection directionAt(const AcGePoint3d& point, double L, double W) {
    if (point.x < 0 || point.x > L)
        return {BoardDirection::Length, point.x > L};
    if (point.y < 0 || point.y > W)
        return {BoardDirection::Width, point.y > W};
    return {BoardDirection::Both, false};
}

void addDoubleArrow(Strokes& strokes, const AcGePoint3d& tip1, const AcGePoint3d& tip2, double head) {
    const AcGeVector3d back = (tip2 - tip1).normal() * head, aside = back.crossProduct(AcGeVector3d::kZAxis);
    const AcGePoint3d neck1 = tip1 + back, neck2 = tip2 - back;
    for (const auto& [tip, neck] : {std::pair(tip1, neck1), std::pair(tip2, neck2)}) {
        const AcGePoint3d left = neck - aside / 2, right = neck + aside / 2;
        strokes.insert(strokes.end(), {tip, left, left, right, right, tip});
    }
    strokes.insert(strokes.end(),
                   {neck1 - aside / 6, neck2 - aside / 6, neck1 + aside / 6, neck2 + aside / 6});
}

Strokes BuildDirectionArrows(double L, double W, BoardDirection::Axis axis) {
    const double head = std::min(L, W) / 3.6;
    Strokes strokes;
    if (axis != BoardDirection::Width)
        addDoubleArrow(strokes, {0, W / 2}, {L, W / 2}, head);
    if (axis != BoardDirection::Length)
        addDoubleArrow(strokes, {L / 2, 0}, {L / 2, W}, head);
    return strokes;
}

// In the coordinate system of the board.
std::optional<BoardDirection> TrackBoardDirection(double L, double W) {
    constexpr int kGreen = 3;
    Strokes shown;
    GrEvent event;
    for (;;) {
        const bool goesOn = acedGrRead(event);
        kiv_GR_Draw(LineChain::Pairs, std::exchange(shown, {}), 0);
        if (!goesOn)
            return {};
        const BoardDirection direction = directionAt(event.point, L, W);
        if (event.type == GrEvent::Pick)
            return direction;
        if (event.type == GrEvent::Move) {
            shown = BuildDirectionArrows(L, W, direction.axis);
            kiv_GR_Draw(LineChain::Pairs, shown, kGreen);
        }
    }
}

} // namespace

std::optional<BoardDirection> PickBoardDirection(const Board& board) {
    const TemporaryUcs ucs(board.p0, board.p1, board.p2);
    acutPrintf("\n點取方向：");
    return TrackBoardDirection(board.L, board.W);
}
