#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "kivedit/carcass/drawers/drawer_data.h"

#include <optional>

// Where the boards behind a drawer's front stand.
struct DrawerBox {
    BoardFrame left, right, back, floor;
    std::optional<BoardFrame> innerFront;
    std::vector<BoardFrame> strips;
};

// The front has its length across, its width up and its thickness out of the carcass. The box begins
// `fromLeft` from the front's left end and is `span` wide over both sides.
DrawerBox layOutBox(const BoardFrame& front, double fromLeft, double span, const DrawerData& design);
