#include "kivedit/reports/steps/board_sizes.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"

#include <numeric>

static QString sizeText(double length, double width, const QString& thickness) {
    return kiv_FtoS(length, 1) + 'x' + kiv_FtoS(width, 1) + 'x' + thickness;
}

static std::vector<CountedStrip> countedStrips(const FurnitureBoard& board) {
    std::vector<tagFrameBoardTemp> all, distinct;
    std::vector<int> counts;
    kiv_SetFrameBoardHeight(board.frameLayers, all);
    kiv_FrameBoardGather(all, distinct, counts);
    std::vector<CountedStrip> strips;
    for (size_t i = 0; i < distinct.size(); ++i)
        strips.push_back(
            {{distinct[i].length, distinct[i].width, distinct[i].thickness}, distinct[i].label, counts[i]});
    return strips;
}

QString BoardSize::text() const { return sizeText(length, width, kiv_FtoS(thickness, 1)); }

BoardSize overallSize(const FurnitureBoard& board) {
    BoardSize size;
    board.GetDimension(size.length, size.width, size.thickness);
    return size;
}

BoardSizes::BoardSizes(FurnitureBoard& board, Order order)
    : overall(overallSize(board)), net(overall), strips(countedStrips(board)) {
    board.GetNetDim(net.length, net.width);
    turned = order == LongerFirst && overall.length < overall.width;
    if (turned) {
        std::swap(overall.length, overall.width);
        std::swap(net.length, net.width);
    }

    std::vector<tagBoardMat> layers;
    std::vector<int> counts;
    board.UnionMatList(layers, counts);
    sheets = std::accumulate(counts.begin(), counts.end(), 0);
    for (size_t i = 0; i < layers.size(); ++i) {
        if (layers[i].IsBaseMat())
            baseLayers.push_back({layers[i], counts[i]});
        if (layers[i].IsSurfaceMat())
            faceLayers.push_back({layers[i], counts[i]});
    }
}

BoardSize BoardSizes::rough() const {
    const tagParamSet& extra = systemParameters();
    return {net.length + extra.BdLtol, net.width + extra.BdWtol, net.thickness};
}

QString BoardSizes::baseRoughText(const tagBoardMat& layer) const {
    const BoardSize size = rough();
    return sizeText(size.length, size.width, layer.thickness);
}

QString BoardSizes::faceRoughText(const tagBoardMat& layer) const {
    const tagParamSet& extra = systemParameters();
    const auto [edge1, edge2, edge3, edge4] = layer.allowance;
    double longer = edge2 + edge4, wider = edge1 + edge3;
    if (turned) // an allowance stays with its edge
        std::swap(longer, wider);
    return sizeText(overall.length + longer + extra.SkinLtol, overall.width + wider + extra.SkinWtol,
                    layer.thickness);
}

std::vector<CountedBand> countedBands(FurnitureBoard& board) {
    std::vector<tagEdgeMat> materials;
    std::vector<int> counts;
    QStringList sizes;
    board.UnionEdgeMatList(materials, counts, sizes);
    std::vector<CountedBand> bands;
    for (size_t i = 0; i < materials.size(); ++i)
        bands.push_back({materials[i], sizes[i], counts[i]});
    return bands;
}

QString grainRemark(const FurnitureBoard& board) {
    const QString l = kiv_FtoS(board.L, 1), w = kiv_FtoS(board.W, 1);
    const bool across = board.L < board.W ? board.hasGrainAlongLength() : board.hasGrainAlongWidth();
    return across && l != w ? "木紋沿短邊" : QString();
}

QString materialText(const tagBdMaterial& material) { return kiv_BdMat_Label(material, false); }

QString layerText(const tagBdMaterial& material) {
    return material.thickness + "mm" + materialText(material);
}

QString stripText(const CountedStrip& strip) {
    return kiv_FtoS(strip.size.thickness, 1) + "mm" + strip.material;
}
