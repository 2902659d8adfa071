#include "kivadd/material/material_records.h"

#include "kivadd/material/material_library.h"
#include "kivadd/material/material_types.h"
#include "kivadd/material/vertex_ranges.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/texts.h"

#include <cmath>

namespace {

constexpr int kListVersion = 2;
constexpr double kSame = 1e-10;

constexpr MaterialType kTypes[] = {
    // name, board, frame, base, unit, icon
    {"面材", false, false, false, MaterialType::kPerSquareMetre, 2},
    {"其它人造板", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"刨花板", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"纖維板", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"膠合板", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"細木工板", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"薄木", true, true, true, MaterialType::kPerSquareMetre, 1},
    {"木方", false, true, true, MaterialType::kPerCubicMetre, 5},
    {"金屬", false, false, true, MaterialType::kPerSquareMetre, 1},
    {"塑料", false, false, true, MaterialType::kPerSquareMetre, 1},
    {"玻璃", false, false, true, MaterialType::kPerSquareMetre, 1},
    {"封邊帶", false, false, false, MaterialType::kPerMetre, 6},
    {"油漆", false, false, false, MaterialType::kPaintUnit, 3},
    {"膠水", false, false, false, MaterialType::kGlueUnit, 4},
};
constexpr MaterialType kOtherType = {"", false, false, false, MaterialType::kNoUnit, 0};

// A whole material as one text, which may be of either older form.
bool readText(XDataReader& p, tagBdMaterial& m) {
    QString line = p.text();
    kiv_BdMat_StrVerProcess(line);
    return kiv_BdMat_Str2Struct(line, m, true);
}

void readOldLists(XDataReader& p, std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges) {
    for (int n = p.count(); n > 0; --n) {
        tagBoardMat layer;
        if (readText(p, layer))
            layers.push_back(layer);
    }
    constexpr int lastEdge = 3; // such boards had four edges, one text each
    const int m = p.count();
    for (int i = 0; i < m; ++i) {
        tagEdgeMat edge;
        if (!readText(p, edge) || kiv_IsNoSealEdge(edge))
            continue;
        edge.from = i;
        edge.to = i == lastEdge ? 0 : i + 1;
        edges.push_back(edge);
    }
}

// One release wrote 銹 for 鏽 in its library. Drawings and libraries of that time keep it.
bool sameName(const QString& a, const QString& b) {
    static constexpr QChar kOnce = u'銹', kAlways = u'鏽';
    const auto spelled = [](QString name) { return name.replace(kOnce, kAlways); };
    return sameText(a, b) || (a.contains(kOnce) != b.contains(kOnce) && sameText(spelled(a), spelled(b)));
}

} // namespace

const MaterialType& materialType(const QString& name) {
    for (const MaterialType& type : kTypes) {
        if (sameText(name, type.name))
            return type;
    }
    return kOtherType;
}

void tagBdMaterial::exchange(ItemExchange& items) {
    items(group, name, code, m_type, thickness);
    items.as(XCode::Real, factor);
    items.as(XCode::Real, price);
    items(remark);
}

void tagBoardMat::exchange(ItemExchange& items) {
    tagBdMaterial::exchange(items);
    for (double& edge : allowance)
        items.as(XCode::Real, edge);
}

void tagEdgeMat::exchange(ItemExchange& items) {
    tagBdMaterial::exchange(items);
    items(from, to, thicknessFromMaterial);
    items.as(XCode::Real, bandThickness);
    items(heightIsBoardThickness);
    for (double* size : {&bandHeight, &startAllowance, &endAllowance})
        items.as(XCode::Real, *size);
}

bool tagBdMaterial::IsBoardMat() const { return materialType(m_type).board; }
bool tagBdMaterial::IsFrameMat() const { return materialType(m_type).frame; }
bool tagBdMaterial::IsBaseMat() const { return materialType(m_type).base; }
bool tagBdMaterial::IsSurfaceMat() const { return sameText(m_type, "面材"); }
bool tagBdMaterial::IsPaintMat() const { return sameText(m_type, "油漆"); }
bool tagBdMaterial::IsGlueMat() const { return sameText(m_type, "膠水"); }
bool tagBdMaterial::IsFrameBd() const { return sameText(name, kFrameLayer); }
double tagBdMaterial::thicknessValue() const { return leadingNumber(thickness); }

bool tagBdMaterial::operator==(const tagBdMaterial& other) const {
    return sameText(code, other.code) && sameText(m_type, other.m_type) &&
           sameText(thickness, other.thickness) && sameName(name, other.name);
}

bool tagBoardMat::operator==(const tagBoardMat& other) const {
    for (size_t i = 0; i < allowance.size(); ++i) {
        if (std::abs(allowance[i] - other.allowance[i]) >= kSame)
            return false;
    }
    return tagBdMaterial::operator==(other);
}

bool tagEdgeMat::IsEdgeWoodCube() const { return sameText(m_type, "木方"); }
bool tagEdgeMat::IsEdgeLine() const { return sameText(m_type, "封邊帶"); }

bool tagBoardMatPriceList::Equal(int row, const tagBoardMatPriceList& other, int otherRow) const {
    if (row < 0 || row >= int(names.size()) || otherRow < 0 || otherRow >= int(other.names.size()))
        return false;
    for (auto column :
         {&tagBoardMatPriceList::names, &tagBoardMatPriceList::codes, &tagBoardMatPriceList::types,
          &tagBoardMatPriceList::thicknesses, &tagBoardMatPriceList::units}) {
        if (!sameText((this->*column)[row], (other.*column)[otherRow]))
            return false;
    }
    return std::abs(unitPrices[row] - other.unitPrices[otherRow]) < kSame &&
           std::abs(factors[row] - other.factors[otherRow]) < kSame;
}

void tagBoardMatPriceList::Add(const tagBdMaterial& material, double quantity, const QString& unit,
                               int count) {
    names.push_back(material.name);
    codes.push_back(material.code);
    types.push_back(material.m_type);
    thicknesses.push_back(material.thickness);
    amounts.push_back(quantity);
    units.push_back(unit);
    counts.push_back(count);
    unitPrices.push_back(material.price);
    factors.push_back(material.factor);
    prices.push_back(count * quantity * material.price * material.factor);
    total += prices.back();
}

void tagBoardMatPriceList::Add(const tagBoardMatPriceList& other, int otherRow) {
    if (otherRow < 0 || otherRow >= int(other.names.size()))
        return;
    const auto addTo = [&](auto column) {
        const auto value = (other.*column)[otherRow]; // the lists may be the same one
        (this->*column).push_back(value);
    };
    const auto add = [&](auto... columns) { (addTo(columns), ...); };
    add(&tagBoardMatPriceList::names, &tagBoardMatPriceList::codes, &tagBoardMatPriceList::types,
        &tagBoardMatPriceList::thicknesses, &tagBoardMatPriceList::amounts, &tagBoardMatPriceList::units,
        &tagBoardMatPriceList::counts, &tagBoardMatPriceList::unitPrices, &tagBoardMatPriceList::factors,
        &tagBoardMatPriceList::prices);
}

bool QuotationData::operator==(const QuotationData& other) const {
    for (auto field :
         {&QuotationData::cpbm, &QuotationData::name, &QuotationData::type, &QuotationData::standard,
          &QuotationData::color, &QuotationData::unit, &QuotationData::material, &QuotationData::explain,
          &QuotationData::dwgname, &QuotationData::productClass}) {
        if (!sameText(this->*field, other.*field))
            return false;
    }
    return std::abs(unitprice - other.unitprice) < kSame;
}

tagEdgeMat edgesWithoutBand(int from, int to) {
    tagEdgeMat edges;
    edges.name = kNoEdgeBand;
    edges.from = from;
    edges.to = to;
    return edges;
}

std::vector<tagEdgeMat> fourEdgesWithoutBand() {
    return {edgesWithoutBand(0, 1), edgesWithoutBand(1, 2), edgesWithoutBand(2, 3), edgesWithoutBand(3, 0)};
}

void UnwrapEdgeMatRanges(const std::vector<tagEdgeMat>& source, std::vector<tagEdgeMat>& result, int n) {
    std::vector<tagEdgeMat> plain;
    for (const tagEdgeMat& edge : source) {
        for (const VertexRange& range : plainRanges({edge.from, edge.to}, n - 1)) {
            plain.push_back(edge);
            plain.back().from = range.from;
            plain.back().to = range.to;
        }
    }
    result = std::move(plain);
}

ResbufList BoardMaterialsToXdata(std::vector<tagBoardMat> layers, std::vector<tagEdgeMat> edges) {
    ResbufList list{{XCode::Application, "BOARD_MATERIAL"}, {XCode::Short, kListVersion}};
    ItemExchange items(list);
    items.records(layers);
    items.records(edges);
    return list;
}

bool BoardMaterialsFromXdata(XDataReader& p, int version, std::vector<tagBoardMat>& layers,
                             std::vector<tagEdgeMat>& edges) {
    std::vector<tagBoardMat> newLayers;
    std::vector<tagEdgeMat> newEdges;
    if (version == 1) {
        readOldLists(p, newLayers, newEdges);
    } else {
        ItemExchange items(p);
        items.records(newLayers);
        items.records(newEdges);
    }
    if (!p.ok())
        return false;
    layers = std::move(newLayers);
    edges = std::move(newEdges);
    return true;
}
