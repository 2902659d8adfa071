#include "kivhardware/placement/joint_picking.h"

#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"

#include <algorithm>

QString JointLine::referenceText() const {
    return "參考數據: 布置方向長=" + fixedText(length, 1) + "   板厚=" + fixedText(thickness, 1);
}

JointLine askJointOnFace(Board& board, int face) {
    JointLine joint{.face = face};
    board.GetFaceNo_Dim(face, joint.length, joint.thickness);
    kiv_SelectNormalBdEdgeFixDir(&board, face, joint.fromEnd);
    return joint;
}

std::optional<JointLine> askJointOnEdge(Board& board) {
    JointLine joint{.thickness = board.H};
    if (!board.GetRandomBdEdge(joint.p1, joint.p2))
        return {};
    joint.length = joint.p1.distanceTo(joint.p2);
    kiv_SelectRandomBdEdgeFixDir(&board, joint.p1, joint.p2, joint.fromEnd);
    return joint;
}

bool hasDepthInBoards(HardWare& fitting) {
    return std::ranges::all_of(fitting.boards, [&](AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        return !board || fitting.HasDepthIn(*board);
    });
}

bool liesOnItsBoards(HardWare& fitting, double room) {
    constexpr double kSkin = 0.1;
    const AcGeVector3d along = fitting.fix[1] - fitting.fix[0];
    return std::ranges::all_of(fitting.boards, [&](AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        const auto isWithin = [&](const AcGeVector3d& axis, double size) {
            const double least = axis.isPerpendicularTo(along, kContact) ? -kContactGap : room - kSkin;
            const double place = (fitting.fix[0] - board->p0).dotProduct(axis);
            return place > least && place < size - least;
        };
        return board && isWithin(board->length(), board->L) && isWithin(board->width(), board->W);
    });
}

bool missesWood(HardWare& fitting) {
    return std::ranges::any_of(fitting.boards, [&](AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        const bool fillsItsBox = board->IsRectangleStyle() && board->openings().empty();
        return !fillsItsBox && !fitting.Reaches(*board);
    });
}

void reportLeftOut(int count, bool alsoInCopies) {
    if (count > 0)
        tell(QString("\n%1 個五金件超出了板邊，已略去").arg(count) +
             (alsoInCopies ? "；復制到其它板時也會缺少" : ""));
}
