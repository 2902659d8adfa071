#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/texts.h"

#include <numeric>

namespace {

const QString kTimber = QStringLiteral("木方");
constexpr double kSquareMetre = 1e6, kMetre = 1e3;

double areaOf(const tagOneLayerFrameData& layer) {
    return std::accumulate(layer.strips.begin(), layer.strips.end(), 0.0,
                           [](double sum, const tagFrameBoardTemp& strip) {
                               return sum + strip.length * strip.width / kSquareMetre;
                           });
}

// Rows of one kind; equal materials become one row.
class Section {
public:
    void add(const tagBdMaterial& material, double quantity, const QString& unit) {
        tagBoardMatPriceList row;
        row.Add(material, quantity, unit);
        for (int i = 0; i < int(rows.names.size()); ++i) {
            if (rows.Equal(i, row, 0)) {
                rows.amounts[i] += quantity;
                rows.prices[i] += row.prices[0];
                return;
            }
        }
        rows.Add(row, 0);
    }

    void addCurrent(tagBdMaterial material, double quantity, const QString& unit) {
        updatePrice(material);
        add(material, quantity, unit);
    }

    void appendTo(tagBoardMatPriceList& list) const {
        for (int i = 0; i < int(rows.names.size()); ++i)
            list.Add(rows, i);
    }

private:
    tagBoardMatPriceList rows;
};

// Paint and glue are assigned to targets, which their group names.
class Coatings {
public:
    explicit Coatings(const std::vector<tagBdMaterial>& assignments) : assignments(assignments) {
        kiv_GetPaintGlueUnit(paintUnit, glueUnit);
    }

    void paint(const QString& target, double area, int times = 1) {
        add(target + "使用的油漆", paintUnit, area * times);
    }
    void glue(const QString& target, double area, int times = 1) {
        add(target + "使用的膠水", glueUnit, area * times);
    }

    Section rows;

private:
    void add(const QString& key, const QString& unit, double area) {
        for (const tagBdMaterial& material : assignments) {
            if (!sameText(material.group, key))
                continue;
            if (unit != kPerGram) {
                rows.addCurrent(material, area, "平方米");
                continue;
            }
            double grams = 0; // for a square metre
            if (!kiv_GetPaintGlueEqualValue(material, grams))
                grams = 0;
            rows.addCurrent(material, area * grams, "克");
        }
    }

    const std::vector<tagBdMaterial>& assignments;
    QString paintUnit, glueUnit;
};

// How finely paint and glue are assigned: to all of a kind, to each face material, or to every material.
enum Assignment { ToKinds = 0, ToFaceMaterials = 1, ToMaterials = 2 };

void addFrame(const std::vector<tagOneLayerFrameData>& layers, tagBoardMatPriceList& list) {
    std::vector<tagOneLayerFrameData> merged;
    kiv_UnionFrameBoardByThick(layers, merged);
    for (const tagOneLayerFrameData& layer : merged) {
        if (layer.strips.empty())
            continue;
        const QString label = layer.strips.front().label;
        bool isTimber = false;
        tagBdMaterial material;
        if (!kiv_GetFrameMatInfo(label, layer.thickness, isTimber, material)) {
            const QString text =
                "在材料庫中找不到骨料所用材料: %1 厚度為%2mm,\n請做修改，否則無法正確統計骨料所用材料!";
            MaterialFiles().complainOnce(text.arg(label, kiv_FtoS(layer.thickness, 1)));
            material = {};
            material.name = label;
            material.price = material.factor = 0;
        }
        const double area = areaOf(layer);
        Section row;
        row.add(material, isTimber ? area * layer.thickness / kMetre : area, isTimber ? "立方米" : "平方米");
        row.appendTo(list);
    }
}

void addLayers(const FurnitureBoard& board, tagBoardMatPriceList& list) {
    Section rows;
    for (const tagBoardMat& layer : board.boardMats) {
        if (layer.IsFrameBd())
            continue;
        const auto& [a1, a2, a3, a4] = layer.allowance;
        const double sheet = (board.W + a1 + a3) * (board.L + a2 + a4) / kSquareMetre;
        if (layer.m_type == kTimber)
            rows.addCurrent(layer, sheet * board.H / kMetre, "立方米");
        else
            rows.addCurrent(layer, sheet, "平方米");
    }
    rows.appendTo(list);
}

void addBands(const FurnitureBoard& board, const std::vector<double>& lengths, tagBoardMatPriceList& list) {
    Section rows;
    for (size_t i = 0; i < lengths.size(); ++i) {
        const tagEdgeMat& band = board.edgeMats[i];
        const double length = lengths[i] / kMetre;
        if (band.m_type == kTimber)
            rows.addCurrent(band, length * band.heightOfBand(board.H) * band.thicknessOfBand() / kSquareMetre,
                            "立方米");
        else
            rows.addCurrent(band, length, "米");
    }
    rows.appendTo(list);
}

void coatLayers(const FurnitureBoard& board, double area, int mode, Coatings& coatings) {
    const std::vector<tagBoardMat>& layers = board.boardMats;
    const std::vector<tagOneLayerFrameData>& frame = board.frameLayers;
    int boards = int(frame.size()); // layers that are glued to each other
    for (size_t i = 0; i < layers.size(); ++i) {
        const tagBoardMat& layer = layers[i];
        if (layer.IsFrameBd())
            continue;
        const QString label = kiv_BdMat_Label(layer, false);
        if (layer.m_type == "面材") {
            coatings.paint(mode == ToKinds ? "所有面材" : label, area);
            coatings.glue(mode == ToKinds ? "所有面材" : label, area);
        } else if (layer.m_type == kTimber) {
            coatings.paint(mode == ToMaterials ? label : "所有木方", area, 2);
        } else {
            ++boards;
        }
        if ((i == 0 || i + 1 == layers.size()) && layer.IsBoardMat())
            coatings.paint("人造板不貼面材外表面", area, layers.size() == 1 ? 2 : 1);
    }
    if (boards > 1)
        coatings.glue("人造板之間", frame.empty() ? area : areaOf(frame.front()), boards - 1);
}

void coatBands(const FurnitureBoard& board, const std::vector<double>& lengths, int mode,
               Coatings& coatings) {
    for (size_t i = 0; i < lengths.size(); ++i) {
        const tagEdgeMat& band = board.edgeMats[i];
        const double area = lengths[i] / kMetre * board.H / kMetre;
        const bool timber = band.m_type == kTimber;
        const QString label = kiv_BdMat_Label(band, false);
        coatings.paint(mode == ToMaterials ? label : timber ? "所有木方" : "所有封邊帶", area);
        coatings.glue(mode == ToMaterials ? label : timber ? "所有封邊木方" : "所有封邊帶", area);
    }
}

} // namespace

void FurnitureBoard::GetInfoForMaterialPriceList(const std::vector<tagBdMaterial>& paintAndGlue, int mode,
                                                 tagBoardMatPriceList& list) {
    list = {};
    list.partName = name;
    list.partCode = partNo;
    list.specification = GetSpecs();
    double area = 0, circumference = 0;
    GetAreaCircum(area, circumference);

    addLayers(*this, list);
    addFrame(frameLayers, list);
    std::vector<double> lengths; // none when the bands don't fit the outline
    GetEdgeMatLengthArray(lengths);
    addBands(*this, lengths, list);

    Coatings coatings(paintAndGlue);
    coatLayers(*this, area, mode, coatings);
    coatBands(*this, lengths, mode, coatings);
    coatings.rows.appendTo(list);
    list.total = std::accumulate(list.prices.begin(), list.prices.end(), 0.0);
}
