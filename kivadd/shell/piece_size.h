#pragma once

#include "platform/dialogs/dialog.h"

// The size of a board or another piece in a dialog: pieceSize(edit(1004, H)). One that can't be built keeps
// the dialog open.
constexpr double kSmallestPiece = 0.1, kLargestPiece = 1e6;

inline Control pieceSize(Control edit) { return edit.range(kSmallestPiece, kLargestPiece); }
