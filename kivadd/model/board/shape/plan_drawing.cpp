#include "kivadd/model/board/shape/plan_drawing.h"

#include "kivadd/material/vertex_ranges.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"

static bool planMode = false;
void kiv_pd_SetPlanDrawWithNoSealEdge(bool on) { planMode = on; }
bool IsPlanDrawWithNoSealEdge() { return planMode; }

namespace {

constexpr int kFaces = 4;

QString sizeText(double L, double W, double H) {
    return kiv_FtoS(L, 1) + "x" + kiv_FtoS(W, 1) + "x" + kiv_FtoS(H, 1);
}

// The segment whose band a plan drawing shows on one of the faces 1 to 4; -1 for none. Curved outlines have
// no faces of their own: a band that goes all round stands for all four.
int shownSegment(const Board& board, int face) {
    const SealEdge_Data& bands = board.sealEdge;
    if (board.IsRectangleStyle())
        return bands.GetIndexInEdgeArray(face - 1);
    if (board.styleData.Object(board.style)->bands() == BoardOutline::OnSides)
        return face % 2 == 0 && !bands.segments.empty() ? 0 : -1;
    return bands.OneLoop() ? 0 : -1;
}

void listBandedEdges(Board& board, tagDataForPlane& data) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    const bool found = board.GetContourVertexAtOrgin(points, corners);
    const int last = found ? int(std::count(corners.begin(), corners.end(), true)) - 1 : 0;
    for (const tagEdgeMat& band : board.edgeMats) {
        if (!isWithin({band.from, band.to}, last))
            continue;
        for (const VertexRange& range : plainRanges({band.from, band.to}, last)) {
            for (int edge = range.from; edge < range.to; edge++) {
                data.edges.push_back(edge);
                data.edgeMaterials.push_back(band);
            }
        }
    }
}

} // namespace

void kiv_pd_getDim(const Board& board, double& L, double& W, double& H) {
    board.GetDimension(L, W, H);
    if (planMode) {
        L = board.contourOffset.length;
        W = board.contourOffset.width;
    }
}

QString kiv_pd_getBoardSpecs(Board& board) {
    const Board::ContourOffset& net = board.contourOffset;
    return planMode ? sizeText(net.length, net.width, board.H) : kiv_getBoardSpecs(board);
}

void kiv_pd_GetCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    board.GetFourPoints(p0, p1, p2, p3);
    if (!planMode)
        return;
    const AcGeVector3d x = board.length(), y = board.width();
    const AcGeVector3d inwards = x * board.contourOffset.x + y * board.contourOffset.y;
    for (AcGePoint3d* point : {&p0, &p1, &p2, &p3})
        *point += inwards;
}

void kiv_pd_PrepareDataForPlanDraw(Board& board, std::unique_ptr<tagDataForPlane>& data,
                                   std::vector<tagHole>& holes, BandSections& bands,
                                   std::array<double, 4>& widths) {
    board.PrepareDataForPlanDraw(data, holes, bands, widths);
}

void kiv_pd_GetContourOffsetEx(Board& board, AcDbObjectId& line) { board.GetContourOffsetEx(line); }

void kiv_pd_SetBdOffsetMode(Board& board) { board.unbandedOutline(); }

void kiv_pd_GetEdgeInfoForPlanDraw(Board& board, bool& oneLoop, std::vector<int>& from,
                                   std::vector<std::unique_ptr<AcDbPolyline>>& sections,
                                   std::vector<CEdge_Connect>& joints, std::vector<int>& kinds) {
    from.clear();
    sections.clear();
    joints.clear();
    kinds.clear();
    if (planMode)
        return;
    SealEdge_Data bands;
    board.GetSealEdgeInfo(bands);
    oneLoop = bands.OneLoop();
    const auto& segments = bands.segments;
    for (auto segment = segments.begin(); segment != segments.end(); ++segment) {
        if (segment->kind == kSealNone || std::find(segments.begin(), segment, *segment) != segment)
            continue;
        from.push_back(segment->from);
        sections.push_back(board.GetEdgeObjPtr(int(segment - segments.begin()) + 1));
        joints.push_back(segment->joint);
        kinds.push_back(segment->kind);
    }
}

void FurnitureBoard::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&,
                                            BandSections&, std::array<double, 4>&) {}

void FurnitureBoard::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    w1 = w2 = w3 = w4 = 0;
}

void FurnitureBoard::GetFourSealMatAndWidth(double& w1, double& w2, double& w3, double& w4, tagEdgeMat& mat1,
                                            tagEdgeMat& mat2, tagEdgeMat& mat3, tagEdgeMat& mat4) {
    double* const widths[kFaces] = {&w1, &w2, &w3, &w4};
    tagEdgeMat* const materials[kFaces] = {&mat1, &mat2, &mat3, &mat4};
    const bool rectangle = IsRectangleStyle();
    std::vector<tagEdgeMat> bands = edgeMats;
    if (rectangle)
        UnwrapEdgeMatRanges(edgeMats, bands, kFaces + 1);
    for (int face = 0; face < kFaces; face++) {
        const auto band = std::find_if(bands.begin(), bands.end(), [&](const tagEdgeMat& band) {
            return rectangle ? band.from <= face && face < band.to : band.from == band.to;
        });
        *widths[face] = band == bands.end() ? 0 : band->thicknessOfBand();
        if (band != bands.end())
            *materials[face] = *band;
    }
}

void Board::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>& data, std::vector<tagHole>& holesOut,
                                   BandSections& bands, std::array<double, 4>& widths) {
    data = std::make_unique<tagDataForPlane>();
    data->layers.assign(boardMats.begin(), boardMats.end());
    data->topSurface = !boardMats.empty() && boardMats.front().IsSurfaceMat();
    data->bottomSurface = boardMats.size() > 1 && boardMats.back().IsSurfaceMat();

    double length = contourOffset.length, width = contourOffset.width;
    if (!planMode) {
        listBandedEdges(*this, *data);
        GetNetDim(length, width);
    }
    data->sawSize = "鋸邊尺寸: " + sizeText(length, width, H);

    data->tmark = tmarkOn;
    data->tmarkX = tmark.x;
    data->tmarkY = tmark.y;
    data->tmarkAngle = tmark.angle * 180 / std::numbers::pi;

    RereadHardWare();
    holesOut = holes;

    bands = {};
    widths = {};
    if (planMode)
        return;
    std::vector<double> segmentWidths;
    CaculateSealWidth(segmentWidths);
    for (int face = 1; face <= kFaces; face++) {
        const int segment = shownSegment(*this, face);
        if (segment < 0)
            continue;
        bands[face - 1] = GetEdgeObjPtr(segment + 1);
        bands[face - 1 + kFaces] = GetEdgeObjPtr(segment + 1);
        widths[face - 1] = segmentWidths[segment];
    }
}

void Board::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    const bool before = std::exchange(planMode, true);
    kiv_pd_SetBdOffsetMode(*this);
    planMode = before;
    w4 = contourOffset.x;
    w1 = contourOffset.y;
    w2 = L - contourOffset.length - w4;
    w3 = W - contourOffset.width - w1;
}

void CurveBoard::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&,
                                        BandSections&, std::array<double, 4>&) {
    messageBox("not complete");
}

void CurveBoard::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    tagEdgeMat band;
    GetFourSealMatAndWidth(w1, w2, w3, w4, band, band, band, band);
}
