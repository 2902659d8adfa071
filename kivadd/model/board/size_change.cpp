/*
 * Shows the size dialog filled with the board's present sizes and turns the answer into the wanted
 * size and the share of the change at the origin's side.
 */
#include "kivadd/model/board/size_change.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/texts.h"

#include <algorithm>

std::optional<SizeChange> askSize(const FurnitureBoard& board, CModifyDimDlg::Mode size,
                                  const std::array<double, 3>& atOrigin) {
    CModifyDimDlg dialog(size);
    dialog.L = asShown(board.L);
    dialog.W = asShown(board.W);
    dialog.H = asShown(board.H);
    if (dialog.exec() != Dialog::OK)
        return {};
    const double wanted = size == CModifyDimDlg::Length  ? dialog.L
                          : size == CModifyDimDlg::Width ? dialog.W
                                                         : dialog.H;
    // The clamp keeps the index within the three parts, whatever number the dialog holds.
    return SizeChange{wanted, atOrigin[std::clamp(dialog.base, 0, 2)]};
}
