/*
 * Turns lines that the user picks into caves of a board, and deletes caves by picking their base
 * lines. Making goes from the picked lines through their faces and a dialog to a list of
 * tagBDCaveData, which the board appends. Deleting works on the board's own list `caves` while the
 * board is hidden. Both call ExtractCaveLineData before the list changes and rebuild the board
 * after it.
 */
#include "kivadd/boardshape/block_entities.h"
#include "kivadd/boardshape/cave_editing.h"
#include "kivadd/boardshape/caves.h"
#include "kivadd/boardshape/picked_board.h"
#include "kivadd/commands.h"
#include "kivadd/model/board.h"
#include "kivadd/shell/command_bracket.h"
#include "kivadd/shell/coordinate_systems.h"
#include "kivadd/shell/drawing_settings.h"
#include "kivadd/shell/entity_helpers.h"
#include "kivadd/shell/layers.h"
#include "kivadd/shell/user_moves.h"
#include "platform/editor/selection.h"

#include <algorithm>

// The lines that pass keep the order of the pick. Each is tested silently; only when none is left
// is the first one asked again with a message, so a wrong pick gives one message and not one per
// line.
AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray& picked) {
    AcDbObjectIdArray lines;
    std::ranges::copy_if(picked, std::back_inserter(lines),
                         [](AcDbObjectId id) { return IsCaveBaseLine(id, false); });
    if (lines.empty() && !picked.empty())
        IsCaveBaseLine(picked.front(), true); // says which lines can be
    return lines;
}

// Joins the boxes of the lines and drops their height: boxes from (10, 20) to (110, 50) and from
// (50, 0) to (60, 80) give the corner (10, 0), width 100 and height 80.
bool GetLinesExtents2d(const AcDbObjectIdArray& lines, AcGePoint3d& lowerLeft, double& width,
                       double& height) {
    AcDbExtents all;
    for (AcDbObjectId id : lines) {
        AcDbObjectPointer<AcDbEntity> line(id);
        AcDbExtents one;
        if (line && line->getGeomExtents(one))
            all.addExt(one);
        else if (all.empty)
            return false;
    }
    // An empty list ends here, with the caller's outputs unchanged.
    if (all.empty)
        return false;
    lowerLeft = {all.minPoint.x, all.minPoint.y, 0};
    width = all.maxPoint.x - all.minPoint.x;
    height = all.maxPoint.y - all.minPoint.y;
    return true;
}

// Puts newLine where oldLine is by matching the lower left corners of their boxes, measured in the
// coordinates of the face. The size of the lines plays no part. oldLine is left in face
// coordinates, whatever the result.
bool RelocateCaveLine(AcDbObjectId oldLine, const AcGePoint3d& origin, const AcGePoint3d& xPoint,
                      const AcGePoint3d& yPoint, const AcGePoint3d& outPoint, AcDbObjectId newLine) {
    // Extents are boxes along the axes, so on a tilted face they give a usable corner only after
    // the line has been brought into the face's own axes.
    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(origin, xPoint, yPoint), toFace = toWorld.inverse();
    AcGePoint3d oldCorner, newCorner;
    double width, height;
    kiv_TransformById(oldLine, toFace);
    if (!GetLinesExtents2d({oldLine}, oldCorner, width, height))
        return false;
    // A line that lies flat in the world is taken as it is drawn.
    AcDbObjectIdArray kept{newLine}, flat;
    KeepLinesParallelToFace(kept, outPoint, origin, flat);
    if (kept.empty())
        return false;
    if (flat.empty())
        kiv_TransformById(newLine, toFace);
    if (!GetLinesExtents2d({newLine}, newCorner, width, height))
        return false;
    // The right-hand matrix acts first: the shift happens on the face, then the line goes to the
    // world. With the old corner at (100, 50) and the new one at (300, 0) it moves by (-200, 50).
    kiv_TransformById(newLine, toWorld * AcGeMatrix3d::translation(oldCorner - newCorner));
    return true;
}

namespace {

// Lines that were drawn flat beside the board are laid onto it, and the user drags them to their place.
void layOntoBoard(const Board& board, const AcDbObjectIdArray& lines) {
    AcGePoint3d corner;
    double width, height;
    if (!GetLinesExtents2d(lines, corner, width, height))
        return;
    // The lower left corner of the lines lands on p0, and the drawing's x, y and z axes turn
    // towards p1, p2 and p3.
    kiv_TransformArray(
        lines, kiv_GetTransformMatrix(corner, corner + AcGeVector3d::kXAxis, corner + AcGeVector3d::kYAxis,
                                      corner + AcGeVector3d::kZAxis, board.p0, board.p1, board.p2, board.p3));
    kiv_Ucs3Point(board.p0, board.p1, board.p2);
    letUserMove(lines, {width / 2, height / 2, 0});
    kiv_SETPUCS();
}

void makeCaves(Board& board) {
    AcDbObjectIdArray picked, flat;
    acedSSGet("\n選擇孔槽基線：", "不需要的孔槽基線:", {}, picked);
    AcDbObjectIdArray lines = CollectCaveBaseLines(picked);
    std::vector<tagEdgeFaceDir> faces;
    GetCaveLinesFaceDir(board, lines, faces, flat, true);
    if (!flat.empty()) {
        layOntoBoard(board, flat);
        // faces[i] belongs to lines[i], so both lists need the same length and order. Lines laid
        // onto the board take the face at p0 that looks towards p3.
        for (size_t i = 0; i < lines.size(); i++) {
            if (std::ranges::find(flat, lines[i]) != flat.end())
                faces[i] = {board.p0, board.p3};
        }
    }
    CModCaveDlg dialog(true);
    if (lines.empty() || dialog.exec() != Dialog::OK)
        return;

    std::vector<tagBDCaveData> caves;
    for (size_t i = 0; i < lines.size(); i++) {
        tagBDCaveData cave;
        // The board gets a hidden copy, so the user's own line can stay or go as the dialog says.
        cave.lineId = kiv_ARX_CloneEntity(lines[i], {});
        kiv_SetObjLayer(cave.lineId, "Hidden", true);
        cave.through = dialog.through;
        cave.depth = dialog.depth;
        cave.facePoint = faces[i].facePoint;
        cave.dirPoint = faces[i].dirPoint;
        cave.onFront = dialog.onFront;
        cave.addGlass = dialog.addGlass;
        caves.push_back(cave);
    }
    board.ExtractCaveLineData();
    // Rebuild stands first in the condition below, so that it runs even when the drawn lines are
    // to stay.
    board.AppendCaveLineAndData(caves);
    // What the user drew goes only when the board has it.
    if (board.Rebuild() && dialog.remove) {
        for (AcDbObjectId line : lines)
            kiv_DeleteObj(line);
    }
}

} // namespace

void commands::MakeCave() {
    CCadCommandStart command;
    kiv_ICON_OFF();
    if (const auto board = pickBoard("\n選擇要開孔槽的板：")) {
        // A named object, so that it lasts until makeCaves is done.
        const HighlightedBoard lit(*board);
        makeCaves(*board);
    }
    kiv_ICON_ON();
}

void commands::DelCave() {
    CCadCommandStart command;
    const auto board = pickBoard("\n選擇孔所屬的板：");
    if (!board || !board->HaveCave())
        return;
    const HighlightedBoard lit(*board);
    board->DeleteCaves();
}

void Board::DeleteCaves() {
    cavesEdited = false;
    ExtractCaveLineData();
    // The base lines leave the hidden layer so that they can be picked, while the board itself is
    // made invisible and only its contour is shown.
    for (const tagBDCaveData& cave : caves)
        kiv_SetObjLayer(cave.lineId, "0", false);
    setVisibility(AcDb::kInvisible);
    GrDraw_Contour(true);

    AcDbObjectIdArray picked;
    kiv_ssgetPart(picked, Kiv::ssgetType::Any, false, "\n選擇要刪除孔的基線：");
    for (AcDbObjectId line : picked) {
        auto cave = std::ranges::find(caves, line, &tagBDCaveData::lineId);
        // Other entities may be among the picked ones and are left alone.
        if (cave == caves.end())
            continue;
        // The line and its entry go together, so that the loop over the remaining caves meets no
        // erased line.
        kiv_DeleteObj(line);
        caves.erase(cave);
        cavesEdited = true;
    }

    GrDraw_Contour(false);
    for (const tagBDCaveData& cave : caves)
        kiv_SetObjLayer(cave.lineId, "Hidden", true);
    // Without a deletion the board needs no rebuilding, and the extracted lines are just dropped.
    if (cavesEdited)
        Rebuild();
    else
        DeleteCaveLines();
    cavesEdited = false;
    setVisibility(AcDb::kVisible);
}
