/*
 * Cuts grooves (kind 0) and decorative lines (kind 1) into a board by running one section along
 * picked paths, and deletes them by kind. The paths are matched with faces, the section is brought
 * into flat coordinates, and each path is tested before its cave joins the board. One rebuild then
 * serves them all.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <algorithm>

namespace {

// A section may lie flat in the world, or on one of the faces; then that face gives its coordinates.
bool layFlat(Board& board, Curve& section, AcGePoint3d& base, const std::vector<tagEdgeFaceDir>& faces) {
    // A section square to the world's Z is flat already, so neither it nor its base point changes.
    if (liesAcross(section, AcGeVector3d::kZAxis))
        return true;
    // The candidates are the faces of the picked paths, not all faces of the board. If the section
    // is parallel to none of them, the command ends without a cave.
    const auto named = std::ranges::find_if(faces, [&](const tagEdgeFaceDir& face) {
        return liesAcross(section, face.dirPoint - face.facePoint);
    });
    const auto face = named == faces.end() ? std::nullopt : board.caveFace(named->facePoint, named->dirPoint);
    if (!face)
        return false;
    // Base point and section must go through the same transform, or the section would shift
    // against the point that it is placed by.
    const AcGeMatrix3d toFace = face->toWorld().inverse();
    base.transformBy(toFace);
    return section.transformBy(toFace);
}

void addMillCaves(Board& board, int kind) {
    AcDbObjectIdArray picked, flat;
    acedSSGet("\n請在板面上選擇軌跡線：", "不要選擇的物體:", {}, picked);
    AcDbObjectIdArray paths = CollectCaveBaseLines(picked);
    std::vector<tagEdgeFaceDir> faces;
    GetCaveLinesFaceDir(board, paths, faces, flat, false);
    tellUnused(picked, paths);
    AcDbObjectId pickedSection;
    tagMillCaveData cave;
    cave.kind = kind;
    if (paths.empty() || !PickMillSection(pickedSection, cave.sectionBase, kind))
        return;
    cave.section = *curveOf(pickedSection);
    if (!layFlat(board, cave.section, cave.sectionBase, faces))
        return;

    AcDbObjectIdArray used; // a path along which the section can't go stays as it was drawn
    for (size_t i = 0; i < paths.size(); i++) {
        // Section and base are the same for each path, while path and face differ. faces[i]
        // belongs to paths[i], so neither list may be sorted or filtered without the other.
        tagMillCaveData made = cave;
        made.path = *curveOf(paths[i]);
        made.facePoint = faces[i].facePoint;
        made.dirPoint = faces[i].dirPoint;
        if (!canBeMilled(board, made)) {
            reportFault(cave.isGroove() ? "\n無法生成 銑槽" : "\n無法生成 裝飾線");
            continue;
        }
        board.editMillCaves().push_back(made);
        used.push_back(paths[i]);
    }
    // The drawn paths are erased only after the board has been rebuilt with them.
    if (!used.empty() && board.Rebuild())
        std::ranges::for_each(used, kiv_DeleteObj);
}

void addMillCavesCommand(int kind) {
    CCadCommandStart command;
    const IconOff iconOff;
    if (const auto board = pickBoard("\n請選擇板：")) {
        const HighlightedBoard lit(*board);
        addMillCaves(*board, kind);
    }
}

void deleteMillCavesCommand(int kind) {
    CCadCommandStart command;
    const auto board = pickBoard(kind == 0 ? "\n選擇銑槽所屬的板：" : "\n選擇裝飾線所屬的板：");
    if (!board)
        return;
    // Asks only about the kind in hand: a board with grooves alone is still reported as having no
    // decorative lines.
    if (!(kind == 0 ? board->HaveMillCave() : board->HaveDecoLine()))
        return acutPrintf(kind == 0 ? "\n這塊板沒有銑槽" : "\n這塊板沒有裝飾線");
    const HighlightedBoard lit(*board);
    board->DeleteMillCaves(kind);
}

} // namespace

void cmd_MillCave() { addMillCavesCommand(0); }
void cmd_CreateDecoLine() { addMillCavesCommand(1); }
void cmd_DelMillCave() { deleteMillCavesCommand(0); }
void cmd_ToEraseDecoLines() { deleteMillCavesCommand(1); }
