#include "kivedit/reports/steps/board_sizes.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"

#include <map>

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
    distinctLayers = layers.size();
    for (size_t i = 0; i < layers.size(); ++i) {
        if (layers[i].IsBaseMat())
            baseLayers.push_back({layers[i], counts[i]});
        if (layers[i].IsSurfaceMat())
            faceLayers.push_back({layers[i], counts[i]});
    }
}

// One extra is for the longer side and one for the other, so that all lists cut the same sheet.
BoardSize BoardSizes::larger(const BoardSize& size, double longer, double shorter) const {
    if (overall.length < overall.width)
        std::swap(longer, shorter);
    return {size.length + longer, size.width + shorter, size.thickness};
}

BoardSize BoardSizes::rough() const {
    return larger(net, systemParameters().BdLtol, systemParameters().BdWtol);
}

QString BoardSizes::baseRoughText(const tagBoardMat& layer) const {
    const BoardSize size = rough();
    return sizeText(size.length, size.width, layer.thickness);
}

QString BoardSizes::faceRoughText(const tagBoardMat& layer) const {
    const auto [edge1, edge2, edge3, edge4] = layer.allowance;
    double longer = edge2 + edge4, wider = edge1 + edge3;
    if (turned) // an allowance stays with its edge
        std::swap(longer, wider);
    const BoardSize size = larger(overall, systemParameters().SkinLtol, systemParameters().SkinWtol);
    return sizeText(size.length + longer, size.width + wider, layer.thickness);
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

// Two materials are the same by their texts, whatever the case. Behind them stand measures of their use.
static QString identityOf(const tagBdMaterial& material, std::initializer_list<double> measures) {
    QString identity =
        material.name + '\n' + material.code + '\n' + material.m_type + '\n' + material.thickness;
    for (double measure : measures)
        identity += '\n' + QString::number(qRound64(measure * 100));
    return identity.toCaseFolded();
}

static QStringList layersOf(const FurnitureBoard& board) {
    QStringList layers, frame;
    for (const tagBoardMat& layer : board.boardMats) {
        const auto [edge1, edge2, edge3, edge4] = layer.allowance;
        layers << identityOf(layer, {edge2 + edge4, edge1 + edge3});
    }
    for (const tagOneLayerFrameData& layer : board.frameLayers) {
        const QString label = layer.strips.empty() ? QString() : layer.strips.front().label;
        frame << identityOf({.name = label}, {layer.thickness, double(layer.strips.size())});
    }
    frame.sort();
    return std::min(layers, QStringList(layers.rbegin(), layers.rend())) + frame;
}

// How far each edge runs along the length and along the width, as a part of them
static std::vector<AcGeVector3d> edgesOf(FurnitureBoard& board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    std::vector<AcGeVector3d> edges;
    board.GetContourVertexAtOrgin(points, corners);
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        if (corners[i])
            edges.emplace_back();
        const AcGeVector3d step = points[i + 1] - points[i];
        if (!edges.empty())
            edges.back() += {std::abs(step.x) / board.L, std::abs(step.y) / board.W, 0};
    }
    return edges;
}

static QStringList bandsOf(FurnitureBoard& board) {
    if (board.edgeMats.empty())
        return {};
    const std::vector<AcGeVector3d> edges = edgesOf(board);
    const auto isEdge = [&](int edge) { return edge >= 0 && edge < std::ssize(edges); };
    std::map<QString, AcGeVector3d> runs; // of each material
    for (const tagEdgeMat& band : board.edgeMats) {
        if (kiv_IsNoSealEdge(band))
            continue;
        AcGeVector3d& run = runs[identityOf(
            band, {band.thicknessOfBand(), band.heightOfBand(0), band.startAllowance + band.endAllowance})];
        if (!isEdge(band.from) || !isEdge(band.to))
            continue; // the lists say so
        int edge = band.from;
        do {
            run += edges[edge];
            edge = (edge + 1) % int(edges.size());
        } while (edge != band.to);
    }
    QStringList bands;
    for (const auto& [material, run] : runs)
        bands << material << QString::number(qRound64(run.x * 1000))
              << QString::number(qRound64(run.y * 1000));
    return bands;
}

QString makeupOf(FurnitureBoard& board) { return (layersOf(board) + bandsOf(board)).join('\n'); }

QString materialText(const tagBdMaterial& material) { return kiv_BdMat_Label(material, false); }

QString layerText(const tagBdMaterial& material) {
    return material.thickness + "mm" + materialText(material);
}

QString stripText(const CountedStrip& strip) {
    return kiv_FtoS(strip.size.thickness, 1) + "mm" + strip.material;
}
