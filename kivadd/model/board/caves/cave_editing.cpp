#include "kivadd/model/board/caves/cave_editing.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/database.h"
#include "platform/editor/prompts.h"

#include <algorithm>

AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray& picked) {
    AcDbObjectIdArray lines;
    std::ranges::copy_if(picked, std::back_inserter(lines),
                         [](AcDbObjectId id) { return IsCaveBaseLine(id, false); });
    if (lines.empty() && !picked.empty())
        IsCaveBaseLine(picked.front(), true); // says which lines can be
    return lines;
}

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
    if (all.empty)
        return false;
    lowerLeft = {all.minPoint.x, all.minPoint.y, 0};
    width = all.maxPoint.x - all.minPoint.x;
    height = all.maxPoint.y - all.minPoint.y;
    return true;
}

bool RelocateCaveLine(AcDbObjectId oldLine, const AcGePoint3d& origin, const AcGePoint3d& xPoint,
                      const AcGePoint3d& yPoint, const AcGePoint3d& outPoint, AcDbObjectId newLine) {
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
    kiv_TransformById(newLine, toWorld * AcGeMatrix3d::translation(oldCorner - newCorner));
    return true;
}

bool PickMillSection(AcDbObjectId& section, AcGePoint3d& base, int kind) {
    const bool groove = kind == 0;
    const QString prompt = groove ? "\n從銑刀庫中選擇銑刀<D>/<在板面或平面上選擇銑刀>:"
                                  : "\n從裝飾線截面庫中選擇裝飾線截面<D>/<在板面或平面上選擇裝飾線截面>:";
    const auto fits = [&](AcDbObjectId line, bool fromLibrary) {
        base = {};
        return IsCaveBaseLine(line, true) &&
               (fromLibrary || acedGetPoint(groove ? "\n銑刀的基點：" : "\n截面線的基點：", base) == RTNORM);
    };
    return pickCurve(prompt, "家具設計圖庫", groove ? "銑刀庫" : "裝飾線截面庫", fits, section);
}

void Board::DeleteCaves() {
    cavesEdited = false;
    ExtractCaveLineData();
    for (const tagBDCaveData& cave : caves)
        kiv_SetObjLayer(cave.lineId, "0", false);
    setVisibility(AcDb::kInvisible);
    GrDraw_Contour(true);

    AcDbObjectIdArray picked;
    kiv_ssgetPart(picked, Kiv::ssgetType::Any, false, "\n選擇要刪除孔的基線：");
    for (AcDbObjectId line : picked) {
        auto cave = std::ranges::find(caves, line, &tagBDCaveData::lineId);
        if (cave == caves.end())
            continue;
        kiv_DeleteObj(line);
        caves.erase(cave);
        cavesEdited = true;
    }

    GrDraw_Contour(false);
    for (const tagBDCaveData& cave : caves)
        kiv_SetObjLayer(cave.lineId, "Hidden", true);
    if (cavesEdited)
        Rebuild();
    else
        DeleteCaveLines();
    cavesEdited = false;
    setVisibility(AcDb::kVisible);
}

void Board::DeleteMillCaves(int kind) {
    DrawingAttempt attempt; // the lines are shown only until the user has picked
    millCavesEdited = false;
    ExtractMillCaveData();
    auto isOfKind = [kind](const tagMillCaveData& cave) { return cave.isGroove() == (kind == 0); };
    for (const tagMillCaveData& cave : millCaves) {
        if (isOfKind(cave))
            kiv_SetObjLayer(cave.pathId, "0", false);
    }
    setVisibility(AcDb::kInvisible);
    GrDraw_Contour(true);

    AcDbObjectIdArray picked;
    kiv_ssgetPart(picked, Kiv::ssgetType::Any, false,
                  kind == 0 ? "\n選擇要刪除銑槽的軌跡線：" : "\n選擇要刪除裝飾線的軌跡線：");
    for (AcDbObjectId path : picked) {
        auto cave = std::ranges::find(millCaves, path, &tagMillCaveData::pathId);
        if (cave == millCaves.end() || !isOfKind(*cave)) // "all" holds the others' lines too
            continue;
        kiv_DeleteObj(cave->pathId);
        kiv_DeleteObj(cave->sectionId);
        millCaves.erase(cave);
        millCavesEdited = true;
    }

    GrDraw_Contour(false);
    for (const tagMillCaveData& cave : millCaves)
        kiv_SetObjLayer(cave.pathId, "Hidden", true);
    if (millCavesEdited && Rebuild()) {
        setVisibility(AcDb::kVisible);
        attempt.keep();
    }
    millCaves.clear();
    millCavesEdited = false;
}
