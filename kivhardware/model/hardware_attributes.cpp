// A fitting in the attribute editor.

#include "kivhardware/model/hardware.h"

#include "kivhardware/model/item_choice.h"
#include "platform/dialogs/messages.h"

static void refuse() { messageBox("不能修改!"); }

void HardWare::RebuildChanged() {
    if (Rebuild())
        return;
    FromObjectId(id);
    refuse();
}

bool HardWare::ModifyHwPartnoStyleno() {
    tagHwLabel label = GetLabel();
    if (!chooseHwItem(GetHwLabelArray(), label))
        return false;
    SetLabel(label);
    return Rebuild();
}

std::vector<AttributeRow> HardWare::attributeRows() {
    std::vector<AttributeRow> rows = FurniturePart::attributeRows();
    const bool hasChoice = !GetHwLabelArray().empty();
    rows.push_back({"零件規格", styleNo, hasChoice ? "EED" : "DDD"});
    // Name, number and size together name the item, so none of them changes without the others.
    const CopyTo copyLabel{[this](HardWare& to) { to.SetLabel(GetLabel()); }, GetRuntimeClass()};
    const CopyTo copyName = rowNamed(rows, kPartNameRow).copy;
    for (AttributeRow* row : {&rowNamed(rows, kPartNameRow), &rowNamed(rows, kPartNoRow), &rows.back()}) {
        row->copy = copyLabel;
        if (hasChoice)
            row->modify = [this] { ModifyHwPartnoStyleno(); };
    }
    rowNamed(rows, kPartNameRow).copy = [=](FurniturePart& to) {
        if (!copyLabel(to))
            copyName(to);
    };

    if (forms == Forms::Both) {
        rows.push_back(flagRow<HardWare>(
            "拆裝狀態", [](HardWare& fitting) -> Flag { return {fitting.takenApart}; }, "拆開", "裝合"));
        rows.push_back(flagRow<HardWare>(
            "模型樣式", [](HardWare& fitting) -> Flag { return {fitting.realModel}; }, "真實模型",
            "簡單模型"));
        if (takenApart) // only the real model comes apart
            rows.back().modify = refuse;
    } else {
        rows.push_back({"模型樣式", "", kNotShown, refuse});
    }
    rows.push_back(colourRow());
    rows.push_back(layerRow());
    return rows;
}
