#include "kivedit/tools/reshape/face_distance.h"

#include "kivadd/model/board/board.h"
#include "kivedit/tools/reshape/board_span.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

int pickFaceNo(Board& board) {
    int face = 1;
    return board.GetFaceNo(face, 0) ? face : 0;
}

std::optional<AcGeVector3d> askWayOfFace(const AcGePlane& base, const AcGePlane& moving) {
    if (!base.normal.isParallelTo(moving.normal, kAligned)) {
        acedAlert("兩面不平行，不能改距離!");
        return {};
    }
    double distance;
    if (acedGetDist("\n兩面的距離(+/-):", distance) != RTNORM)
        return {};
    return base.normal.normal() * (distance - base.signedDistanceTo(moving.point));
}
