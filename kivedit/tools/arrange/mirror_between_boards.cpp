#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "platform/editor/output.h"

// A door, shelf or divider gets its twin on the other side of the middle between two boards.
void cmd_LR_Mirror() {
    const UndoStep step;
    const auto isFit = [](const Board& board) {
        return QStringList{"Rotate_DoorBoard", "ShelfBoard", "VerDivideBoard"}.contains(board.ClassName());
    };
    const auto part = pickBoard<Board>("\n選擇板(門板、橫擱板、立隔板)：", {}, [&](const Board& board) {
        return isFit(board) ? "" : "所選的板不是門板、橫擱板或立隔板";
    });
    if (!part || !isFit(*part))
        return;
    const AcDbObjectId picked = part->id;
    const int colour = part->colorIndex();
    const HighlightedBoard light(*part);

    ReferenceBoards sides;
    if (!sides.ask({"\n請選擇對稱左板：", "\n請選擇對稱右板："}))
        return;
    const auto facing = AlignFacingBoardFrames(sides[0], sides[1]);
    if (!facing)
        return hint("兩塊對稱板不平行，沒有鏡像。");
    const auto& [left, right] = *facing;
    part->Mirror_LeftRight(left.farFace().point + left.thickness() * (clearDistance(left, right) / 2),
                           left.thickness());
    if (part->id != picked)
        part->setColorIndex(colour);
    part->SetId(picked); // which is the one that is lit
}
