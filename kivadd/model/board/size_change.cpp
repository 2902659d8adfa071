#include "kivadd/model/board/size_change.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/texts.h"

#include <algorithm>

std::optional<SizeChange> askSize(const FurnitureBoard& board, CModifyDimDlg::Mode size,
                                  const std::array<double, 3>& atOrigin) {
    const auto shown = [](double value) { return leadingNumber(kiv_FtoS(value, 1)); };
    CModifyDimDlg dialog(size);
    dialog.L = shown(board.L);
    dialog.W = shown(board.W);
    dialog.H = shown(board.H);
    if (dialog.exec() != Dialog::OK)
        return {};
    const double wanted = size == CModifyDimDlg::Length  ? dialog.L
                          : size == CModifyDimDlg::Width ? dialog.W
                                                         : dialog.H;
    return SizeChange{wanted, atOrigin[std::clamp(dialog.base, 0, 2)]};
}
