#include "kivcabinet/generation/boards.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/drawing/layers.h"

bool PlannedBoard::hasSize() const { return std::min({length, width, thickness}) > 1e-6; }

BoardFrame PlannedBoard::frame(const AcGeMatrix3d& toWorld) const {
    return BoardFrame::at(toWorld * corner, toWorld * axes.length, toWorld * axes.width,
                          toWorld * axes.length.crossProduct(axes.width), length, width, thickness);
}

AcDbObjectId PlannedBoard::make(const AcGeMatrix3d& toWorld) const {
    return hasSize() ? makeKitchenBoard(look, frame(toWorld)) : AcDbObjectId();
}

AcDbObjectId makeKitchenBoard(const PlannedBoard::Look& look, const BoardFrame& frame) {
    const auto& [p0, p1, p2, p3, L, W, H] = frame;
    const AcDbObjectId id = kiv_MakeBoard(look.name, L, W, H, p0, p1, p2, p3, look.colour);
    if (look.layer)
        kiv_SetObjLayer(id, look.layer, false);
    return id;
}
