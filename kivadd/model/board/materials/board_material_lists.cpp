#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"

#include <algorithm>
#include <numbers>

namespace {

struct BandSize {
    double length, height, thickness;
};

BandSize sizeOf(const tagEdgeMat& band, double length, double boardThickness) {
    return {length, band.heightOfBand(boardThickness), band.thicknessOfBand()};
}

// Only what is cut to size gets a size text.
QString sizeText(const tagEdgeMat& band, const BandSize& size) {
    if (!band.IsEdgeWoodCube() && !band.IsEdgeLine())
        return {};
    return kiv_FtoS(size.length, 1) + 'x' + kiv_FtoS(size.height, 1) + 'x' + kiv_FtoS(size.thickness, 1);
}

bool near(double angle, std::initializer_list<double> quarterTurns) {
    constexpr double kDegree = std::numbers::pi / 180;
    return std::ranges::any_of(quarterTurns, [angle](double turns) {
        return std::abs(angle - turns * std::numbers::pi / 2) < kDegree;
    });
}

int grainOf(const FurnitureBoard& board) {
    if (!board.tmarkOn)
        return BoardBaseMatData::NoGrain;
    const bool longer = board.W < board.L;
    if (near(board.tmark.angle, {0, 2, 4}))
        return longer ? BoardBaseMatData::AlongFirstSize : BoardBaseMatData::AlongSecondSize;
    if (near(board.tmark.angle, {1, 3}))
        return longer ? BoardBaseMatData::AlongSecondSize : BoardBaseMatData::AlongFirstSize;
    return BoardBaseMatData::NoGrain;
}

} // namespace

bool FurnitureBoard::GetEdgeMatLengthArray(std::vector<double>& lengths) {
    lengths.clear();
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    GetContourVertexAtOrgin(points, corners);
    std::vector<double> edges; // edge k runs from corner k to the next one
    double way = 0;
    bool begun = false;
    for (size_t i = 0; i < points.size(); ++i) {
        way += i > 0 ? points[i].distanceTo(points[i - 1]) : 0;
        if (!corners[i])
            continue;
        if (begun)
            edges.push_back(way);
        begun = true;
        way = 0;
    }
    const int count = int(edges.size());
    for (const tagEdgeMat& band : edgeMats) {
        if (band.from < 0 || band.to < 0 || band.from >= count || band.to >= count) {
            acedAlert("名稱為: " + name + "\n代號為: " + partNo +
                      "\n的板件的分段封邊材料數據不對!\n可能是由于指定封邊材料后對板件形狀進行了修改造成的,"
                      "\n請校核此板的封邊材料.\n此次未對此板的封邊材料進行統計!");
            lengths.clear();
            return false;
        }
        double length = band.startAllowance + band.endAllowance;
        int edge = band.from;
        do {
            length += edges[edge];
            edge = (edge + 1) % count;
        } while (edge != band.to);
        lengths.push_back(length);
    }
    return true;
}

void FurnitureBoard::GetEdgeMatList(std::vector<tagEdgeMat>& edges, QStringList& sizes) {
    edges.clear();
    sizes.clear();
    std::vector<double> lengths;
    if (!GetEdgeMatLengthArray(lengths))
        return;
    edges = edgeMats;
    for (size_t i = 0; i < edges.size(); ++i)
        sizes << sizeText(edges[i], sizeOf(edges[i], lengths[i], H));
}

void FurnitureBoard::UnionEdgeMatList(std::vector<tagEdgeMat>& edges, std::vector<int>& counts,
                                      QStringList& sizes) {
    edges.clear();
    counts.clear();
    sizes.clear();
    std::vector<double> lengths;
    if (!GetEdgeMatLengthArray(lengths))
        return;
    const tagParamSet& extra = systemParameters();
    for (size_t i = 0; i < edgeMats.size(); ++i) {
        const tagEdgeMat& band = edgeMats[i];
        BandSize size = sizeOf(band, lengths[i], H);
        const bool timber = band.IsEdgeWoodCube();
        size.length += timber ? extra.CubeLtol : extra.LineLtol;
        size.height += timber ? extra.CubeWtol : extra.LineWtol;
        size.thickness += timber ? extra.CubeHtol : extra.LineHtol;
        const QString text = sizeText(band, size);
        size_t row = 0;
        while (row < edges.size() && !(edges[row] == band && sizes[row] == text))
            ++row;
        if (row < edges.size()) {
            ++counts[row];
            continue;
        }
        edges.push_back(band);
        counts.push_back(1);
        sizes << text;
    }
}

void FurnitureBoard::UnionMatList(std::vector<tagBoardMat>& layers, std::vector<int>& counts) {
    for (const tagBoardMat& layer : boardMats) {
        if (layer.IsFrameBd())
            continue;
        const auto known = std::ranges::find(layers, layer);
        if (known != layers.end()) {
            ++counts[known - layers.begin()];
            continue;
        }
        layers.push_back(layer);
        counts.push_back(1);
    }
}

bool FurnitureBoard::GetDataForArrangemat(std::vector<BoardBaseMatData>& pieces) {
    const tagParamSet& extra = systemParameters();
    double netL, netW;
    GetNetDim(netL, netW);
    BoardBaseMatData piece;
    piece.name = name;
    piece.code = partNo;
    piece.count = 1;
    piece.grain = grainOf(*this);
    piece.size1 = extra.BdLtol + (W >= L ? netW : netL);
    piece.size2 = extra.BdWtol + (W >= L ? netL : netW);

    bool any = false;
    for (const tagBoardMat& layer : boardMats) {
        if (!layer.IsBaseMat() || layer.m_type == "木方")
            continue;
        piece.material = kiv_BdMat_Label(layer, true);
        pieces.push_back(piece);
        any = true;
    }

    if (frameLayers.empty() || frameLayers.front().strips.empty())
        return any;
    const QString stripMaterial = frameLayers.front().strips.front().label;
    bool isTimber = false;
    kiv_FrameIsCube(stripMaterial, isTimber);
    if (isTimber)
        return any;
    std::vector<tagFrameBoardTemp> strips, sizes;
    std::vector<int> counts;
    kiv_SetFrameBoardHeight(frameLayers, strips);
    kiv_FrameBoardGather(strips, sizes, counts);
    piece.name = name + "的骨料";
    piece.grain = BoardBaseMatData::NoGrain;
    for (size_t i = 0; i < sizes.size(); ++i) {
        piece.size1 = sizes[i].length;
        piece.size2 = sizes[i].width;
        piece.material = stripMaterial + ' ' + kiv_FtoS(sizes[i].thickness, 1);
        pieces.insert(pieces.end(), counts[i], piece);
    }
    return any;
}
