#include "kivadd/model/board/caves/cave_editing.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/parts_in_blocks.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <ranges>

AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray& picked) {
    AcDbObjectIdArray lines;
    std::ranges::copy_if(picked, std::back_inserter(lines),
                         [](AcDbObjectId id) { return IsCaveBaseLine(id, false); });
    if (lines.empty() && !picked.empty())
        IsCaveBaseLine(picked.front(), true); // says which lines can be
    return lines;
}

void tellUnused(const AcDbObjectIdArray& picked, const AcDbObjectIdArray& used) {
    if (used.empty())
        return;
    const auto isLine = [](AcDbObjectId id) { return curveOf(id).has_value(); };
    const auto unused = std::ranges::count_if(picked, isLine) - std::ssize(used);
    if (unused > 0)
        tell(QString("\n有 %1 條線沒有用上，只能用板面上的復合線、圓、橢圓或樣條曲線。").arg(unused));

    // Others draw screw holes as blocks. Furniture that is taken apart would be lost to the quotation; most
    // of it has a body.
    const auto isFurniture = [](AcDbObjectId id) {
        return kiv_IsLibDwg(id) || AcDbObjectPointer<AcDb3dSolid>(id);
    };
    PartsInBlocks holes([](AcDbObjectId id) { return IsCaveBaseLine(id, false); }), furniture(isFurniture);
    const auto hasHole = [&](AcDbObjectId id) {
        return holes.isIn(id) && !isFurniture(id) && !furniture.isIn(id);
    };
    if (const auto blocks = std::ranges::count_if(picked, hasHole); blocks > 0)
        tell(QString("\n有 %1 個圖塊沒有用上，圖塊中的線要先用 EXPLODE 分解。").arg(blocks));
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

bool RelocateCaveLine(const Curve& oldLine, const CaveFace& face, Curve& newLine) {
    const AcGeMatrix3d toWorld = face.toWorld(), toFace = toWorld.inverse();
    AcGePlane plane;
    if (!newLine.isPlanar(&plane))
        return false;
    // A line that lies flat in the world is taken as it is drawn.
    if (plane.normal.isParallelTo(face.out, kFaceDirection))
        newLine.transformBy(toFace);
    else if (!plane.normal.isParallelTo(AcGeVector3d::kZAxis, kFaceDirection))
        return false;
    Curve old = oldLine;
    AcGePoint3d oldCorner, newCorner, farCorner;
    if (!old.transformBy(toFace) || !old.extents(oldCorner, farCorner) ||
        !newLine.extents(newCorner, farCorner))
        return false;
    const AcGeVector3d way{oldCorner.x - newCorner.x, oldCorner.y - newCorner.y, 0};
    return newLine.transformBy(toWorld * AcGeMatrix3d::translation(way));
}

ShownLines::ShownLines(Board& board, const std::vector<tagBDCaveData>& caves) : board(board) {
    for (const tagBDCaveData& cave : caves)
        lines.push_back(drawCurve(cave.line));
    board.setVisibility(AcDb::kInvisible);
}

ShownLines::ShownLines(Board& board, const std::vector<tagMillCaveData>& caves, int kind) : board(board) {
    const auto addUnseen = [this](const Curve& line) {
        unseen.push_back(drawCurve(line));
        kiv_SetObjLayer(unseen.back(), "Hidden", true);
        AcDbObjectPointer<AcDbEntity>(unseen.back(), AcDb::kForWrite)->setVisibility(AcDb::kInvisible);
    };
    for (const tagMillCaveData& cave : caves) {
        const bool isShown = cave.isGroove() == (kind == 0);
        lines.push_back(isShown ? drawCurve(cave.path) : AcDbObjectId());
        if (!isShown)
            addUnseen(cave.path);
        addUnseen(cave.section);
    }
    board.setVisibility(AcDb::kInvisible);
}

ShownLines::~ShownLines() {
    std::ranges::for_each(lines, kiv_DeleteObj);
    std::ranges::for_each(unseen, kiv_DeleteObj);
    board.setVisibility(AcDb::kVisible);
}

std::optional<size_t> ShownLines::pickOne(const QString& prompt, AcGePoint3d& at) const {
    AcDbObjectId picked;
    board.GrDraw_Contour(true);
    kiv_SelectUntilGot(prompt, picked, at);
    board.GrDraw_Contour(false);
    const std::vector<size_t> places = among({picked});
    return places.empty() ? std::nullopt : std::optional(places.front());
}

std::vector<size_t> ShownLines::pickSome(const QString& prompt) const {
    AcDbObjectIdArray picked;
    board.GrDraw_Contour(true);
    kiv_ssgetPart(picked, Kiv::ssgetType::Any, false, prompt);
    board.GrDraw_Contour(false);
    return among(picked);
}

std::vector<size_t> ShownLines::among(const AcDbObjectIdArray& picked) const {
    std::vector<size_t> places;
    for (size_t place = 0; place < lines.size(); place++) {
        if (!lines[place].isNull() && std::ranges::find(picked, lines[place]) != picked.end())
            places.push_back(place);
    }
    return places;
}

void ShownLines::replace(size_t place, const Curve& line) {
    kiv_DeleteObj(lines[place]);
    lines[place] = drawCurve(line);
}

void ShownLines::move(size_t place, const AcGePoint3d& from, Curve& moved) const {
    letUserMove({lines[place]}, from);
    if (const AcDbObjectPointer<AcDbCurve> line(lines[place]); line)
        moved = line->curve();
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

// Takes the caves at these places out of the list. False when there is none.
template <class Cave> static bool removeAll(std::vector<Cave>& caves, const std::vector<size_t>& places) {
    for (size_t place : places | std::views::reverse)
        caves.erase(caves.begin() + place);
    return !places.empty();
}

void Board::DeleteCaves() {
    std::vector<tagBDCaveData> left = storedCaves();
    std::vector<size_t> picked;
    {
        DrawingAttempt shownOnly; // leaves nothing for undo
        picked = ShownLines(*this, left).pickSome("\n選擇要刪除孔的基線：");
    }
    if (removeAll(left, picked)) {
        caves = std::move(left);
        Rebuild();
    }
}

void Board::DeleteMillCaves(int kind) {
    std::vector<tagMillCaveData> left = storedMillCaves();
    std::vector<size_t> picked;
    {
        DrawingAttempt shownOnly;
        picked = ShownLines(*this, left, kind)
                     .pickSome(kind == 0 ? "\n選擇要刪除銑槽的軌跡線：" : "\n選擇要刪除裝飾線的軌跡線：");
    }
    if (removeAll(left, picked)) {
        millCaves = std::move(left);
        Rebuild();
    }
}
