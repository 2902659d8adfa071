#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/edges/edge_map.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/material_remarks.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/warnings.h"

#include <algorithm>

void FurnitureBoard::SetSealEdgeInfo(const SealEdge_Data& data, bool rebuild) {
    sealEdge = data;
    if (rebuild)
        Rebuild();
}

void FurnitureBoard::GetSealEdgeInfo(SealEdge_Data& data) const { data = sealEdge; }

void FurnitureBoard::SetMaterial(const std::vector<tagBoardMat>& layers,
                                 const std::vector<tagEdgeMat>& edges) {
    boardMats = layers;
    edgeMats = edges;
}

void FurnitureBoard::GetMaterial(std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges) const {
    layers = boardMats;
    edges = edgeMats;
}

static void tellLost(const FurnitureBoard& board, const QStringList& lost) {
    for (const QString& band : lost)
        tellOnce("\n" + board.name + " 的" + band + kNoSuchEdge);
}

// The edge that looks the same way as the front of the other, if there is one.
static int edgeBesideFront(const BoardFrame& board, const FurnitureBoard& other) {
    constexpr double kSameWay = 0.75;
    const AcGeVector3d front = other.face(other.frontEdge)->out.normal();
    for (int edge = 1; edge <= 4; ++edge) {
        if (board.face(edge)->out.normal().dotProduct(front) > kSameWay)
            return edge;
    }
    return FurnitureBoard::kUnknownFront;
}

// What lies on the edges of another board, for those of this one. Names what has no edge here.
static QStringList fitEdges(BoardMakeup& makeup, FurnitureBoard& other, FurnitureBoard& board) {
    BoardOutline from = other.bandedOutline(), to = board.bandedOutline();
    if (from.front == FurnitureBoard::kUnknownFront && to.front > 0)
        from.front = edgeBesideFront(other, board);
    if (to.front == FurnitureBoard::kUnknownFront && from.front > 0)
        to.front = edgeBesideFront(board, other);
    return takeOver(makeup, from, to);
}

BoardOutline FurnitureBoard::bandedOutline() {
    std::vector<AcGePoint3d> points;
    BoardOutline outline{.front = frontEdge};
    if (GetContourVertexAtOrgin(points, outline.isVertex))
        std::ranges::transform(points, std::back_inserter(outline.points), kiv_Point3dTo2d);
    return outline;
}

void FurnitureBoard::keepBands(const BoardOutline& former) {
    tellLost(*this, changeOutline(*this, former, bandedOutline()));
}

bool FurnitureBoard::rebuildKeepingBands(const BoardOutline& former) {
    const BoardMakeup makeup = *this;
    const QStringList lost = changeOutline(*this, former, bandedOutline());
    const bool done = Rebuild();
    if (done)
        tellLost(*this, lost);
    else
        BoardMakeup::operator=(makeup);
    return done;
}

bool FurnitureBoard::finishBands(const BoardDesignDialog& dialog) {
    keepBands(dialog.banded);
    return (!dialog.bandsAfterPicking || askForBands(sealEdge, bandedOutline(), H)) &&
           kiv_SelectRandomEdge(sealEdge);
}

void FurnitureBoard::takeBands(FurnitureBoard& other) {
    BoardMakeup bands{.sealEdge = other.sealEdge};
    tellLost(*this, fitEdges(bands, other, *this));
    sealEdge = bands.sealEdge;
}

// With the bands that have no edge here.
static std::pair<BoardMakeup, QStringList> fittedMaterial(FurnitureBoard& other, FurnitureBoard& board) {
    BoardMakeup materials{.boardMats = other.boardMats, .edgeMats = other.edgeMats};
    const QStringList lost = fitEdges(materials, other, board);
    return {materials, lost};
}

BoardMakeup FurnitureBoard::materialOf(FurnitureBoard& other) { return fittedMaterial(other, *this).first; }

void FurnitureBoard::TakeMaterial(FurnitureBoard& other) {
    const auto [materials, lost] = fittedMaterial(other, *this);
    tellLost(*this, lost);
    SetMaterial(materials.boardMats, materials.edgeMats);
    TakeStripMaterial(other);
    tellMisfit();
}

// Sections may be thicker than their sheet, but mustn't be drawn on edge: the lists count L x W.
void FurnitureBoard::tellMisfit() {
    const bool isOnEdge = std::ranges::any_of(boardMats, [this](const tagBoardMat& layer) {
        return std::abs(layer.thicknessValue() - std::min(L, W)) < 1;
    });
    if (!IsFrameBoard() && (isOnEdge || bandedOutline().bands != BoardOutline::None))
        ::tellMisfit(name.isEmpty() ? partNo : name, boardMats, H);
}

void FurnitureBoard::TakeStripMaterial(const FurnitureBoard& other) {
    if (!other.IsFrameBoard() || other.frameLayers.front().strips.empty())
        return;
    const QString label = other.frameLayers.front().strips.front().label;
    for (tagOneLayerFrameData& layer : frameLayers) {
        for (tagFrameBoardTemp& strip : layer.strips)
            strip.label = label;
    }
}

void FurnitureBoard::MaterialAssigned(bool& layers, bool& edges) const {
    layers = !boardMats.empty();
    edges = !edgeMats.empty();
}

void FurnitureBoard::GetDefaultEdgeMat(std::vector<tagEdgeMat>&) {}

ResbufList FurnitureBoard::EdgePrepareXData() const { return sealEdge.PreparexData(); }

bool FurnitureBoard::EdgeReadXData(XDataReader& list, int version) {
    return sealEdge.ReadxData(list, version);
}

ResbufList FurnitureBoard::MatPrepareXdata() const { return BoardMaterialsToXdata(boardMats, edgeMats); }

bool FurnitureBoard::MatReadXdata(XDataReader& list, int version) {
    return BoardMaterialsFromXdata(list, version, boardMats, edgeMats);
}

// Segments that have just become custom ones take the outline that the board has already.
static void shareOutline(const SealStyle7& owner, SealEdge_Data& data) {
    for (tagOneSegEdgeData& segment : data.segments) {
        SealStyle7& profile = segment.styles.style7;
        if (segment.kind != kSealCustom || profile.outline)
            continue;
        profile.outline = owner.outline;
        profile.entityPosition = owner.entityPosition;
    }
}

void FurnitureBoard::ModifySealEdge() {
    const BoardOutline outline = bandedOutline();
    const SealEdge_Data former = sealEdge;
    if (outline.points.empty() || !askForBands(sealEdge, outline, H))
        return;
    const auto custom = std::ranges::find(former.segments, int(kSealCustom), &tagOneSegEdgeData::kind);
    const bool hadOutline = custom != former.segments.end();
    if (hadOutline)
        shareOutline(custom->styles.style7, sealEdge);
    if (hadOutline || !sealEdge.HaveRandomEdge() || kiv_SelectRandomEdge(sealEdge))
        Rebuild();
    else
        sealEdge = former; // no outline was chosen for the custom profile
}

std::unique_ptr<AcDbPolyline> Board::GetEdgeObjPtr(int segment) {
    if (segment < 1 || segment > int(sealEdge.segments.size()))
        return nullptr;
    SealEdge* profile = sealEdge.segments[segment - 1].Profile();
    return profile ? profile->GetEdgeLinePtr(H, 1) : nullptr;
}

void Board::CaculateSealWidth(std::vector<double>& widths) {
    widths.clear();
    for (tagOneSegEdgeData& segment : sealEdge.segments) {
        double width = 0;
        if (SealEdge* profile = segment.Profile())
            profile->GetSealWidth(H, width);
        widths.push_back(width);
    }
}

bool Board::GetSealHeight(int index, double& height) {
    height = 0;
    if (index < 0 || index >= int(sealEdge.segments.size()))
        return false;
    tagOneSegEdgeData& segment = sealEdge.segments[index];
    height = H;
    if (SealEdge* profile = segment.Profile(); profile && segment.kind != kSealStrip)
        profile->GetSealHeight(H, height);
    return true;
}

bool Board::EdgeValueSame(int segment1, int segment2) const {
    const int count = int(sealEdge.segments.size());
    return segment1 >= 1 && segment2 >= 1 && segment1 <= count && segment2 <= count &&
           sealEdge.segments[segment1 - 1] == sealEdge.segments[segment2 - 1];
}

void Board::GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) {
    if (!edges.empty())
        return;
    if (IsRectangleStyle()) {
        edges = fourEdgesWithoutBand();
    } else if (style == Kiv::Board_Style::Random) {
        for (const tagOneSegEdgeData& segment : sealEdge.segments)
            edges.push_back(edgesWithoutBand(segment.from, segment.to));
    } else {
        edges = {edgesWithoutBand(0, 0)};
    }
}
