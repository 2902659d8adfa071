/*
 * Cuts caves into a picked board from base lines in the drawing, and deletes a board's caves
 * again. The lines are matched with faces first, flat ones are laid onto the board and dragged
 * into place, and a dialog then gives the depth and the options. The caves are added together and
 * the board is rebuilt once.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/user_moves.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <algorithm>

namespace {

// Lines that were drawn flat beside the board are laid onto it, and the user drags them to their place.
bool layOntoBoard(const Board& board, const AcDbObjectIdArray& lines) {
    AcGePoint3d corner;
    double width, height;
    if (!GetLinesExtents2d(lines, corner, width, height))
        return false;
    // Carries the world's axes, set at the corner of the lines' extents, onto the board's frame,
    // so that this corner lands on p0.
    kiv_TransformArray(
        lines, kiv_GetTransformMatrix(corner, corner + AcGeVector3d::kXAxis, corner + AcGeVector3d::kYAxis,
                                      corner + AcGeVector3d::kZAxis, board.p0, board.p1, board.p2, board.p3));
    const TemporaryUcs ucs(board.p0, board.p1, board.p2);
    return letUserMove(lines, {width / 2, height / 2, 0});
}

void makeCaves(Board& board) {
    AcDbObjectIdArray picked, flat;
    acedSSGet("\n選擇孔槽基線：", "不需要的孔槽基線:", {}, picked);
    AcDbObjectIdArray lines = CollectCaveBaseLines(picked);
    std::vector<tagEdgeFaceDir> faces;
    GetCaveLinesFaceDir(board, lines, faces, flat, true);
    tellUnused(picked, lines);
    DrawingAttempt attempt; // what was laid onto the board goes back unless the board has it
    if (!flat.empty()) {
        if (!layOntoBoard(board, flat))
            return;
        // An entry of faces belongs to the line with the same index. The flat lines now lie in the
        // plane of p0, so they get that face.
        for (size_t i = 0; i < lines.size(); i++) {
            if (std::ranges::find(flat, lines[i]) != flat.end())
                faces[i] = {board.p0, board.p3};
        }
    }
    CModCaveDlg dialog(true);
    if (lines.empty() || dialog.exec() != Dialog::OK)
        return;

    AcDbObjectIdArray used = addCaves(
        board, lines, faces, {.through = dialog.through, .depth = dialog.depth, .addGlass = dialog.addGlass});
    if (used.empty() || !board.Rebuild())
        return;
    // Each return above leaves the attempt unkept. Base lines are erased only if the dialog asks
    // for it, and then only those that became caves.
    attempt.keep();
    if (dialog.remove)
        std::ranges::for_each(used, kiv_DeleteObj);
}

} // namespace

void cmd_MakeCave() {
    CCadCommandStart command;
    const IconOff iconOff;
    if (const auto board = pickBoard("\n選擇要開孔槽的板：")) {
        const HighlightedBoard lit(*board);
        makeCaves(*board);
    }
}

void cmd_DelCave() {
    CCadCommandStart command;
    const auto board = pickBoard("\n選擇孔所屬的板：");
    if (!board)
        return;
    if (!board->HaveCave())
        return acutPrintf("\n這塊板沒有孔槽");
    const HighlightedBoard lit(*board);
    board->DeleteCaves();
}
