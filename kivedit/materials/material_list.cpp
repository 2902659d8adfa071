#include "kivedit/materials/material_list.h"

#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/material_library.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"

#include <algorithm>
#include <ranges>

namespace {

std::vector<Column> centredColumns(const std::array<int, 8>& widths) {
    std::vector<Column> columns = kiv_BdMat_Columns(widths);
    for (Column& column : columns | std::views::drop(1)) // names line up beside their icons
        column.align = Column::Centre;
    return columns;
}

bool isLess(const tagBdMaterial& a, const tagBdMaterial& b, int column) {
    const auto byText = [&](QString tagBdMaterial::*text) {
        return (a.*text).compare(b.*text, Qt::CaseInsensitive) < 0;
    };
    switch (column) {
    case MaterialColumn::Name:
        return byText(&tagBdMaterial::name);
    case MaterialColumn::Code:
        return byText(&tagBdMaterial::code);
    case MaterialColumn::Type:
        return byText(&tagBdMaterial::m_type);
    case MaterialColumn::Thickness:
        return a.thicknessValue() < b.thicknessValue();
    case MaterialColumn::Factor:
        return a.factor < b.factor;
    case MaterialColumn::Price:
        return a.price < b.price;
    default:
        return byText(&tagBdMaterial::remark);
    }
}

} // namespace

Control MaterialList::sortable(int& clicks) {
    std::vector<Column> columns = centredColumns({170, 70, 90, 90, 90, 70, 90, 120});
    columns[MaterialColumn::Thickness].title = "厚度(mm)";
    return dialog.report(id, columns).name("材料").lines(14).onHeaderClick([this, &clicks](int column) {
        sortBy(column, ++clicks);
    });
}

Control MaterialList::brief() { return dialog.report(id, centredColumns({160, 100, 0, 60, 0, 0, 0, 0})); }

const tagBdMaterial* MaterialList::selected() const {
    const int row = dialog.index(id);
    return row < 0 ? nullptr : &shown[row];
}

void MaterialList::show(std::vector<tagBdMaterial> materials) {
    const MaterialFiles files; // each row of paint or glue asks for its unit
    shown = std::move(materials);
    dialog.clearRows(id);
    for (const tagBdMaterial& material : shown)
        kiv_BdMat_SetListItem(dialog, id, dialog.rowCount(id), material);
}

void MaterialList::append(const tagBdMaterial& material) {
    const int row = int(shown.size());
    shown.push_back(material);
    kiv_BdMat_SetListItem(dialog, id, row, material);
    dialog.setIndex(id, row);
}

void MaterialList::replace(int row, const tagBdMaterial& material) {
    shown[row] = material;
    dialog.removeRow(id, row);
    kiv_BdMat_SetListItem(dialog, id, row, material);
    dialog.setIndex(id, row);
}

void MaterialList::remove(int row) {
    shown.erase(shown.begin() + row);
    deleteRow(dialog, id, row);
}

void MaterialList::showGroup(const std::vector<tagBdMaterial>& records, const QString& group) {
    std::vector<tagBdMaterial> materials;
    std::ranges::copy_if(records, std::back_inserter(materials),
                         [&](const tagBdMaterial& m) { return sameText(m.group, group); });
    show(std::move(materials));
}

// A group may hold a material twice, at two prices: the row says which of them is meant.
std::vector<tagBdMaterial>::iterator MaterialList::recordOf(int row,
                                                            std::vector<tagBdMaterial>& records) const {
    const auto details = [](const tagBdMaterial& m) {
        return std::tie(m.group, m.factor, m.price, m.remark);
    };
    return std::ranges::find_if(records, [&](const tagBdMaterial& m) {
        return m == shown[row] && details(m) == details(shown[row]);
    });
}

void MaterialList::sortByType(int clicks) { sortBy(MaterialColumn::Type, clicks); }

// An odd click puts texts from A to Z, and numbers from high to low.
void MaterialList::sortBy(int column, int clicks) {
    if (column == MaterialColumn::Unit)
        return dialog.showSortArrow(id, -1, true); // it gives no order
    const bool numbers = column >= MaterialColumn::Thickness && column <= MaterialColumn::Price;
    const bool ascending = (clicks % 2 == 1) != numbers;
    const auto before = [=](const tagBdMaterial& a, const tagBdMaterial& b) {
        return ascending ? isLess(a, b, column) : isLess(b, a, column);
    };
    dialog.sortRows(id, [&](int a, int b) { return before(shown[a], shown[b]); });
    std::ranges::stable_sort(shown, before);
    dialog.showSortArrow(id, column, ascending);
}
