#include "kivhardware/placement/joint_picking.h"

#include "kivadd/model/board/shape/face_picking.h"

QString JointLine::referenceText() const {
    return QString::asprintf("參考數據: 布置方向長=%.1f   板厚=%.1f", length, thickness);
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
