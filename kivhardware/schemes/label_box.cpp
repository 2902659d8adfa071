#include "kivhardware/schemes/label_box.h"

#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/dowel.h"
#include "kivhardware/model/item_choice.h"

HwLabelBox::HwLabelBox(FittingKind kind)
    : HwLabelBox(kind == FittingKind::Eccentric ? BiasConnector().GetHwLabelArray()
                                                : Dowel().GetHwLabelArray()) {}

HwLabelBox::HwLabelBox(std::vector<tagHwLabel> offered) : items(std::move(offered)) {
    constexpr int kColumns = 3, kNameWidth = 12, kPartNoWidth = 10;
    hasItems = !items.empty();
    if (!hasItems)
        items.emplace_back();
    InitColumns(kColumns);
    for (const auto& [name, partNo, specification] : items) {
        AddColumnString(name.leftJustified(kNameWidth), 0);
        AddColumnString(partNo.leftJustified(kPartNoWidth), 1);
        AddColumnString(specification.isEmpty() ? "  " : specification, 2);
    }
    SetCurSel(0);
}

void HwLabelBox::choose(const tagHwLabel& label) { SetCurSel(std::max(FindHwLabelInCombo(*this, label), 0)); }

const tagHwLabel& HwLabelBox::chosen() const { return items[currentIndex()]; }
