/*
 * Fills the price list of a custom part, either with one entry at the given price or with its
 * materials, grouped and given the volume, area or weight that each takes.
 */
#include "kivadd/material/material_library.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part.h"

#include <algorithm>

namespace {

struct CountedMaterial {
    tagBoardMat material;
    int count = 1;
};

// Equal ones that were chosen at different prices are distinct, too.
std::vector<CountedMaterial> CountDistinctMaterials(const std::vector<tagBoardMat>& materials) {
    std::vector<CountedMaterial> distinct;
    // Taken by value: updatePrice() works on the copy, and the part's own list keeps its prices.
    for (tagBoardMat material : materials) {
        updatePrice(material);
        const auto same = std::ranges::find_if(distinct, [&](const CountedMaterial& known) {
            return known.material == material && known.material.price == material.price &&
                   known.material.factor == material.factor;
        });
        if (same != distinct.end())
            ++same->count;
        else
            distinct.push_back({material});
    }
    return distinct;
}

struct Quantity {
    double amount = 0;
    QString unit;
};

// What one use of the material takes. Nothing for a type that custom parts aren't made of.
Quantity quantityOf(const tagBdMaterial& material, const CustomPartData& part) {
    if (sameText(material.m_type, "木方"))
        return {part.volume, "立方米"};
    const bool isCoating = material.IsPaintMat() || material.IsGlueMat();
    // Coatings priced by weight are converted through the area: 120 grams for a square metre on
    // 2.5 square metres make 300. If there is no figure for the material, the amount is 0.
    if (isCoating && sameText(kiv_BdMat_PriceUnit(material.m_type), "元/克")) {
        double grams = 0; // for a square metre
        return {kiv_GetPaintGlueEqualValue(material, grams) ? grams * part.area : 0, "克"};
    }
    if (isCoating || sameText(material.m_type, "面材"))
        return {part.area, "平方米"};
    return {};
}

} // namespace

void KIV_CustomObj::GetInfoForMaterialPriceList(tagBoardMatPriceList& list) {
    list = {};
    list.partName = name;
    list.partCode = partNo;
    list.specification = specification;
    if (!autoPrice) {
        // An untyped material carries the price of the whole part, with an amount of 1 and no
        // unit.
        tagBdMaterial whole;
        whole.m_type.clear();
        whole.price = price;
        return list.Add(whole, 1, {});
    }
    // If the entity can't be measured, this warns, turns automatic measuring off in this object,
    // and the last figures are used.
    if (autoVolumeArea)
        UpdateVolumeArea();
    for (auto& [material, count] : CountDistinctMaterials(materials)) {
        // The amount is for a single use and the count goes separately: a covering listed twice on
        // 3 square metres is added as 3 with a count of 2.
        const auto [amount, unit] = quantityOf(material, *this);
        list.Add(material, amount, unit, count);
    }
}
