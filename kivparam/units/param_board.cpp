#include "kivparam/units/param_board.h"

BoardOutline Param_Board::outline() const {
    constexpr double kUsual = 1000, kThickness = 18;
    tagBoardStyleData values = styleData;
    BoardStyle& shape = *values.Object(style);
    double L = kUsual;
    for (auto [name, number] : shape.numbers().list)
        L = std::max(L, 4 * number);
    double W = L;
    BoardOutline outline = shape.bandedOutline(L, W, kThickness);
    outline.front = frontEdge();
    return outline;
}
