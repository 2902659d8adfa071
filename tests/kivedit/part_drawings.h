#pragma once

// Boards with materials, and flat part drawings of them, which no command makes. For tests and benchmarks:
//
//     const AcDbObjectId side = addSolidBoard({.name = "側板", .code = "A1", .bands = {tape(0, 0)}});
//     const AcDbObjectId outline = addPartDrawing({.name = "側板", .code = "A1"}, side, {{.name = "拉手"}});

#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivedit/part_drawings/plandraw_board.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

// As the installed library has them
inline tagBoardMat chipboard() { return {{"人造板", "刨花板", "PB", "刨花板", "18", 1, 40}}; }
inline tagBoardMat fibreboard() { return {{"人造板", "中密度纖維板", "MDF", "纖維板", "3", 1, 14}}; }
inline tagBoardMat veneer() { return {{"面材", "白橡木皮", "VO", "面材", "0.5", 1, 58}}; }
inline tagEdgeMat tape(int from, int to) {
    return {{"封邊", "白色PVC封邊帶", "EW", "封邊帶", "2", 1, 2.2}, from, to};
}

struct SampleBoard {
    QString name = "板";
    QString code;
    double L = 600, W = 400, H = 18;
    std::vector<tagBoardMat> layers = {chipboard()};
    std::vector<tagEdgeMat> bands;
    AcGePoint3d at;

    void fill(FurnitureBoard& board) const {
        board.name = name;
        board.partNo = code;
        board.SetDimension(L, W, H);
        board.SetFourPoints(at, at + AcGeVector3d::kXAxis * L, at + AcGeVector3d::kYAxis * W,
                            at + AcGeVector3d::kZAxis * H);
        board.SetMaterial(layers, bands);
    }
};

// An edge with a band's material gets a plain band of that thickness.
inline AcDbObjectId addSolidBoard(const SampleBoard& sample) {
    GeneralBoard board;
    sample.fill(board);
    std::vector<tagEdgeMat> ranges;
    UnwrapEdgeMatRanges(sample.bands, ranges, 5);
    if (!ranges.empty())
        board.sealEdge.segments.assign(4, {});
    for (int side = 0; side < 4 && !ranges.empty(); ++side) {
        tagOneSegEdgeData& edge = board.sealEdge.segments[side];
        edge.from = side;
        edge.to = (side + 1) % 4;
        for (const tagEdgeMat& band : ranges) {
            if (band.from <= side && side < band.to) {
                edge.kind = kSealStrip;
                edge.styles.style6.width = band.thicknessOfBand();
            }
        }
    }
    board.Rebuild();
    return board.id;
}

// A rectangle. With a source it has that board's materials when it is opened.
inline AcDbObjectId addPartDrawing(const SampleBoard& sample, AcDbObjectId source = {},
                                   const std::vector<tagDetailItem>& fittings = {},
                                   const std::vector<tagDetailItem>& purchased = {}) {
    const double x = sample.at.x, y = sample.at.y;
    const std::vector<AcDbPolyline::Vertex> corners{
        {{x, y}}, {{x + sample.L, y}}, {{x + sample.L, y + sample.W}}, {{x, y + sample.W}}};
    PlandrawBoard board;
    kiv_addToModelSpace(board.id, std::make_unique<AcDbPolyline>(corners, true), true);
    sample.fill(board);
    board.sourceBoard = source;
    board.SetAsseArray(fittings, purchased);
    board.Rebuild();
    return board.id;
}
