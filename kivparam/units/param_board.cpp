#include "kivparam/units/param_board.h"

#include "kivadd/boardshape/style_outlines.h"

BoardOutline Param_Board::outline() const {
    constexpr double kUsual = 1000, kThickness = 18;
    tagBoardStyleData values = styleData;
    const BdSty_FilletRect& corners = values.filletRect;
    const BdSty_PillarSide& notch = values.pillarSide;
    double L = 4 * std::max({kUsual / 4, corners.radius1, corners.radius2, corners.radius3, corners.radius4,
                             notch.a, notch.b, notch.c, notch.r});
    double W = L;
    return outlineForBands(style, values, L, W, kThickness);
}
