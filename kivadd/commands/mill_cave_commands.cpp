#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"
#include "platform/solids/solids.h"

#include <algorithm>

namespace {

// A section may lie flat in the world, or on one of the faces; then that face gives its coordinates.
bool layFlat(Board& board, AcDbObjectId section, AcGePoint3d& base,
             const std::vector<tagEdgeFaceDir>& faces) {
    if (IsCurveParallelToPlane(section, {}, {0, 0, 100}))
        return true;
    auto face = std::ranges::find_if(faces, [&](const tagEdgeFaceDir& f) {
        return IsCurveParallelToPlane(section, f.facePoint, f.dirPoint);
    });
    AcGePoint3d origin, xPoint, yPoint, outPoint;
    bool onEdge;
    if (face == faces.end() || !board.GetCaveEdgeFaceCords(face->facePoint, face->dirPoint, origin, xPoint,
                                                           yPoint, outPoint, onEdge))
        return false;
    const AcGeMatrix3d toFace = kiv_GetUcsMatrix(origin, xPoint, yPoint).inverse();
    kiv_TransformById(section, toFace);
    base.transformBy(toFace);
    return true;
}

// Paths along which the section can't go stay as they were drawn.
std::vector<tagMillCaveData> makeMillCaves(Board& board, int kind, const AcDbObjectIdArray& paths,
                                           const std::vector<tagEdgeFaceDir>& faces, AcDbObjectId section,
                                           const AcGePoint3d& base) {
    std::vector<tagMillCaveData> caves;
    for (size_t i = 0; i < paths.size(); i++) {
        DrawingAttempt attempt;
        tagMillCaveData cave;
        cave.kind = kind;
        cave.pathId = paths[i];
        cave.facePoint = faces[i].facePoint;
        cave.dirPoint = faces[i].dirPoint;
        cave.sectionId = kiv_ARX_CloneEntity(section, {});
        cave.sectionBase = base;
        for (AcDbObjectId line : {cave.pathId, cave.sectionId})
            kiv_SetObjLayer(line, "Hidden", true);
        if (!SweepMillCave(board, cave)) {
            acutPrintf(cave.isGroove() ? "\n無法生成 銑槽" : "\n無法生成 裝飾線");
            continue;
        }
        attempt.keep();
        caves.push_back(cave);
    }
    return caves;
}

void addMillCaves(Board& board, int kind) {
    AcDbObjectIdArray picked, flat;
    acedSSGet("\n請在板面上選擇軌跡線：", "不要選擇的物體:", {}, picked);
    AcDbObjectIdArray paths = CollectCaveBaseLines(picked);
    std::vector<tagEdgeFaceDir> faces;
    GetCaveLinesFaceDir(board, paths, faces, flat, false);
    AcDbObjectId pickedSection;
    AcGePoint3d base;
    if (paths.empty() || !PickMillSection(pickedSection, base, kind))
        return;

    // What the user drew goes only when the board has it.
    DrawingAttempt attempt;
    AcDbObjectId section = kiv_ARX_CloneEntity(pickedSection, {});
    if (!layFlat(board, section, base, faces))
        return;
    const std::vector<tagMillCaveData> caves = makeMillCaves(board, kind, paths, faces, section, base);
    kiv_DeleteObj(section);
    board.ExtractMillCaveData();
    board.AppendMillCaveArray(caves);
    if (!caves.empty() && board.Rebuild())
        attempt.keep();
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
    if (!board || !(kind == 0 ? board->HaveMillCave() : board->HaveDecoLine()))
        return;
    const HighlightedBoard lit(*board);
    board->DeleteMillCaves(kind);
}

} // namespace

void cmd_MillCave() { addMillCavesCommand(0); }
void cmd_CreateDecoLine() { addMillCavesCommand(1); }
void cmd_DelMillCave() { deleteMillCavesCommand(0); }
void cmd_ToEraseDecoLines() { deleteMillCavesCommand(1); }
