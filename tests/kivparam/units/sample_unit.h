/*
 * Supplies a cabinet whose board sizes and places are expressions over the parameters W, D, H and
 * T, and a helper that reduces built boards to comparable corner texts, in the order of their ids.
 */
#pragma once

#include "kivparam/units/unit_library.h"
#include "tests/kivhardware/connectors/fitted_boards.h"

inline Param_Board recipe(int serial, int orientation, const PointExpression& size, int baseBoard,
                          const PointExpression& basePoint) {
    Param_Board board{.serial = serial,
                      .length = size.x,
                      .width = size.y,
                      .thickness = size.z,
                      .orientation = orientation,
                      .baseBoard = baseBoard,
                      .basePoint = basePoint};
    board.name = QString("板%1").arg(serial);
    board.partNo = QString("B%1").arg(serial);
    return board;
}

// A left side (1), a shelf that is placed on it (2), and a door (3).
inline Param_Unit sampleUnit() {
    Param_Unit unit;
    unit.type = "Cabinet";
    unit.name = "小柜";
    unit.parameters = {{"W", 600, "寬"}, {"D", 400}, {"H", 700}, {"T", 18}};
    // A base point is given in the base board's own axes: for the shelf, 0 along the side's depth,
    // 100 up its height and T through its thickness, which lands at 18,0,100.
    unit.boards = {recipe(1, Param_Board::LikeSide, {"D", "H", "T"}, 0, {"0", "0", "0"}),
                   recipe(2, Param_Board::LikeTop, {"W-T", "D", "T"}, 1, {"0", "100", "T"}),
                   recipe(3, Param_Board::LikeFront, {"W", "H", "T"}, 0, {"0", "0", "0"})};
    return unit;
}

inline Texts cornersOfAll(const AcDbObjectIdArray& ids) {
    Texts corners;
    for (AcDbObjectId id : ids)
        corners.push_back(cornersOf(id));
    return corners;
}
