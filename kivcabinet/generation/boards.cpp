#include "kivcabinet/generation/boards.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/drawing/layers.h"

bool PlannedBoard::hasSize() const { return std::min({length, width, thickness}) > 1e-6; }

std::array<AcGePoint3d, 4> PlannedBoard::points(const AcGeMatrix3d& toWorld) const {
    const auto along = [&](const AcGeVector3d& axis) { return toWorld * (corner + axis * 100); };
    return {toWorld * corner, along(axes.length), along(axes.width),
            along(axes.length.crossProduct(axes.width))};
}

AcDbObjectId PlannedBoard::make(const AcGeMatrix3d& toWorld) const {
    if (!hasSize())
        return {};
    const auto [p0, p1, p2, p3] = points(toWorld);
    const AcDbObjectId id = kiv_MakeBoard(look.name, length, width, thickness, p0, p1, p2, p3, look.colour);
    if (look.layer)
        kiv_SetObjLayer(id, look.layer, false);
    return id;
}
