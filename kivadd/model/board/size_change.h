#pragma once

#include "kivadd/shell/small_dialogs.h"

#include <array>
#include <optional>

class FurnitureBoard;

struct SizeChange {
    double wanted;
    double atOrigin; // which part of the change happens on the side of the board's origin
};

// Asks the user for one size of a board. Which side then stays in place is his choice of three; `atOrigin`
// holds the part for each.
std::optional<SizeChange> askSize(const FurnitureBoard& board, CModifyDimDlg::Mode size,
                                  const std::array<double, 3>& atOrigin);
