#include "kivadd/model/board/board_api.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/board/shape/plan_drawing.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"

#include <algorithm>

namespace {

// Builds the board after `shape` has given it its style.
template <class Shape> AcDbObjectId makeBoard(const QString& name, const BoardFrame& frame, Shape shape) {
    GeneralBoard board;
    board.setFrame(frame);
    board.SetName(name, false);
    shape(board);
    return board.Rebuild() ? board.id : AcDbObjectId();
}

// Cuts through holes along the lines. Gives those that the board has taken.
AcDbObjectIdArray cutThrough(Board& board, const AcDbObjectIdArray& lines,
                             const std::vector<tagEdgeFaceDir>& faces) {
    constexpr double kDepth = 16; // of no effect on a hole that goes through
    const AcDbObjectIdArray used = addCaves(board, lines, faces, {.through = true, .depth = kDepth});
    return !used.empty() && board.Rebuild() ? used : AcDbObjectIdArray();
}

} // namespace

AcDbObjectId kiv_MakeBoard(const QString& name, double L, double W, double H, const AcGePoint3d& p0,
                           const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3, int colour) {
    const AcDbObjectId id = makeBoard(name, {p0, p1, p2, p3, L, W, H}, [](GeneralBoard&) {});
    kiv_SetObjColor(id, colour);
    return id;
}

AcDbObjectId kiv_MakeTopBoard(const QString& name, double L, double W, double H, const AcGePoint3d& p0,
                              const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3,
                              AcDbObjectId outline) {
    return makeBoard(name, {p0, p1, p2, p3, L, W, H}, [&](GeneralBoard& board) {
        board.style = Kiv::Board_Style::Random;
        board.styleData.random.SetValue(outline, false);
    });
}

AcDbObjectId kiv_MakeBoardByContour(const QString& name, double H, const AcGePoint3d& p0,
                                    const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3,
                                    AcDbObjectId outline) {
    return kiv_MakeTopBoard(name, 0, 0, H, p0, p1, p2, p3, outline);
}

AcDbObjectId kiv_MakeBoardBySection(const QString& name, double L, double W, const AcGePoint3d& p0,
                                    const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3,
                                    bool leftRight, bool upDown, bool edge1, AcDbObjectId section) {
    return makeBoard(name, {p0, p1, p2, p3, L, W}, [&](GeneralBoard& board) {
        BdSty_RandomSect& style = board.styleData.randomSect;
        board.style = Kiv::Board_Style::RandomSect;
        style.LeftRight = leftRight;
        style.UpDown = upDown;
        style.Edge1 = edge1;
        style.SetValue(section, false);
    });
}

bool kiv_GetBdSizePoints(AcDbObjectId entity, double& L, double& W, double& H, AcGePoint3d& p0,
                         AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    const auto board = openAs<Board>(entity);
    return board && board->GetDimension(L, W, H) && board->GetFourPoints(p0, p1, p2, p3);
}

void kiv_ModifyBoard(AcDbObjectId entity, double L, double W, double H, const AcGePoint3d& p0,
                     const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3) {
    if (const auto board = openAs<FurnitureBoard>(entity)) {
        const BoardOutline former = board->bandedOutline();
        board->SetDimension(L, W, H); // a curved board keeps its length
        board->SetFourPoints(p0, p1, p2, p3);
        board->rebuildKeepingBands(former);
    }
}

bool kiv_GetBoardMatType(AcDbObjectId entity, Kiv::Board_MatStyle& style) {
    const auto board = openAs<FurnitureBoard>(entity);
    if (board)
        board->GetBoardMatType(style);
    return bool(board);
}

void kiv_GrDraw_Cords(AcDbObjectId entity, bool letters, bool thickness, bool show) {
    if (const auto board = openAs<Board>(entity))
        board->GrDraw_Cords(letters, thickness, show);
}

bool kiv_GetFaceNo(AcDbObjectId entity, int& face, int mode) {
    const auto board = openAs<Board>(entity);
    return board && board->GetFaceNo(face, mode);
}

void kiv_MakeCaveOnBoard(AcDbObjectId entity, const AcDbObjectIdArray& baseLines) {
    const auto board = openAs<Board>(entity);
    if (!board)
        return;
    AcDbObjectIdArray lines = baseLines, flat;
    std::vector<tagEdgeFaceDir> faces;
    GetCaveLinesFaceDir(*board, lines, faces, flat, false);
    for (AcDbObjectId used : cutThrough(*board, lines, faces))
        kiv_DeleteObj(used);
}

void kiv_MakeHoleByEnt(AcDbObjectId entity, AcDbObjectId insertedDrawing) {
    const auto board = openAs<Board>(entity);
    AcGePoint3d position;
    AcGeScale3d scale;
    double rotation = 0, length = 0, width = 0, height = 0;
    if (!board || !(board->p3 - board->p0).isParallelTo(AcGeVector3d::kZAxis, kAligned) ||
        !kiv_GetBlkRefInsPtAndRotAng(insertedDrawing, position, rotation, scale) ||
        !kiv_GetDwgDimByAttdef(insertedDrawing, length, width, height))
        return;
    AcDbObjectId footprint = kiv_DrawRectangle(position, length * scale.sx, width * scale.sy, 0, "0");
    kiv_TransformById(footprint, AcGeMatrix3d::rotation(rotation, AcGeVector3d::kZAxis, position));
    cutThrough(*board, {footprint}, {{board->p0, board->p3}});
    kiv_DeleteObj(footprint);
}

bool kiv_pd_GetBoardPtr(AcDbObjectId entity, std::unique_ptr<Board>& board) {
    board = openAs<Board>(entity);
    if (board)
        board->takeTapeOffGluedEnds();
    if (board && IsPlanDrawWithNoSealEdge())
        kiv_pd_SetBdOffsetMode(*board);
    return bool(board);
}

void kiv_DeletepBoard(std::unique_ptr<Board>& board) { board.reset(); }

void kiv_getDim(const Board& board, double& L, double& W, double& H) { board.GetDimension(L, W, H); }

void kiv_GetBdDim(const Board& board, double& L, double& W, double& H) { board.GetDimension(L, W, H); }

void kiv_GetCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    board.GetFourPoints(p0, p1, p2, p3);
}

void kiv_GetBdCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    board.GetFourPoints(p0, p1, p2, p3);
}

QString kiv_getBoardSpecs(Board& board) { return board.GetSpecs(); }

QString kiv_GetPartName(const Board& board) { return board.GetName(); }

QString kiv_GetPartNo(const Board& board) { return board.GetPartNo(); }

void kiv_getBoardStyle(const Board& board, Kiv::Board_Style& style) {
    tagBoardStyleData data;
    board.GetBdStyle(style, data);
}

void kiv_getBdBaseEdge(const Board& board, int& lengthEdge, int& widthEdge) {
    board.GetBaseEdgeForPlanDraw(lengthEdge, widthEdge);
}

void kiv_GetFourSealWidth(Board& board, double& w1, double& w2, double& w3, double& w4) {
    board.GetFourSealWidth(w1, w2, w3, w4);
}

bool kiv_GetBdSectionId(Board& board, AcDbObjectId& section, bool& edge1) {
    if (board.style != Kiv::Board_Style::RandomSect)
        return false;
    const BdSty_RandomSect& style = board.styleData.randomSect;
    std::optional<Curve> line = style.drawn;
    edge1 = style.Edge1;
    if (line && !style.LeftRight)
        line->transformBy(AcGeMatrix3d::mirroring({}, AcGeVector3d::kXAxis));
    if (line && !style.UpDown)
        line->transformBy(AcGeMatrix3d::mirroring({}, AcGeVector3d::kYAxis));
    AcGePoint3d low, high;
    if (!line || !line->extents(low, high))
        return false;
    line->transformBy(AcGeMatrix3d::translation(AcGePoint3d{} - low));
    section = drawHidden(line);
    return true;
}

void kiv_GetCaveData(Board& board, std::vector<tagBDCaveData>& caves) { caves = board.storedCaves(); }

void kiv_GetMillCaveArray(Board& board, std::vector<tagMillCaveData>& millCaves) {
    millCaves = board.storedMillCaves();
}

bool kiv_GetPlineAntiClockVertex(AcDbObjectId polyline, std::vector<AcGePoint3d>& points,
                                 std::vector<bool>& corners) {
    constexpr int kArcSteps = 3;
    double length, width;
    return kiv_GetSelfDefContourVertex(polyline, true, 0, 0, kArcSteps, false, length, width, points,
                                       corners);
}

void kiv_GetNameListforArrange(QStringList& names) {
    names.clear();
    std::vector<tagBdMaterial> library;
    kiv_ReadMatLibData(library);
    for (const tagBdMaterial& material : library) {
        if (material.IsBaseMat() && material.m_type != "木方")
            names << kiv_BdMat_Label(material, true);
    }
    for (const tagBdMaterial& material : library) {
        if (material.m_type == "面材")
            names << kiv_BdMat_Label(material, true);
    }
    names.removeDuplicates();
}
