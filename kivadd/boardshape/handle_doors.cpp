#include "kivadd/boardshape/board_styles.h"

EntityList HandleDoorStyle::MakeDoor(int, double, double, double, const std::array<double, 4>&) const {
    return {};
}
EntityList BdSty_HwithGlass::MakeDoor(int, double, double, double, const std::array<double, 4>&) const {
    return {};
}
