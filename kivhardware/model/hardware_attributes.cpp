// A fitting in the attribute editor.

#include "kivhardware/model/hardware.h"

#include "kivadd/model/attribute_editor.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/item_choice.h"
#include "platform/dialogs/messages.h"

namespace {

// Together they name the item, so none of them changes without the others.
const QStringList kLabelRows = {"零件名稱", "零件代號", "零件規格"};
const QString kApartRow = "拆裝狀態", kModelRow = "模型樣式";

} // namespace

std::vector<HardWare::Switch> HardWare::FormSwitches() {
    if (forms != Forms::Both)
        return {};
    return {{kApartRow, &takenApart, "拆開", "裝合"}, {kModelRow, &realModel, "真實模型", "簡單模型"}};
}

bool HardWare::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    const auto add = [&](const QString& label, const QString& value, bool editable = true) {
        rows += label + '\t' + value;
        flags += editable ? "EED" : "DDD";
    };
    FurniturePart::GetModifyableStyle(rows, flags);
    add("零件規格", styleNo, !GetHwLabelArray().empty());
    for (const Switch& row : FormSwitches())
        add(row.label, row.isOn() ? row.on : row.off);
    QString colourName;
    kiv_GetColorStr(colorIndex(), colourName);
    add("顏色", colourName);
    add("圖層", Layer());
    for (const Switch& row : Switches())
        add(row.label, row.isOn() ? row.on : row.off, row.editable);
    return true;
}

bool HardWare::ModifyHwPartnoStyleno() {
    tagHwLabel label = GetLabel();
    if (!chooseHwItem(GetHwLabelArray(), label))
        return false;
    SetLabel(label);
    return Rebuild();
}

void HardWare::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    for (const std::vector<Switch>& switches : {FormSwitches(), Switches()}) {
        const auto found = std::ranges::find(switches, label, &Switch::label);
        if (found == switches.end())
            continue;
        *found->value = !*found->value;
        const bool refused = label == kModelRow && takenApart; // only the real model comes apart
        if (refused || !Rebuild()) {
            FromObjectId(id);
            messageBox("不能修改!");
        }
        return;
    }
    if (label == kModelRow)
        messageBox("不能修改!");
    else if (kLabelRows.contains(label) && !GetHwLabelArray().empty())
        ModifyHwPartnoStyleno();
    else
        FurniturePart::AttribModify(row);
}

void HardWare::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    FurniturePart::AttribCopy(targets, rows);
    const auto chosen = [&](const QStringList& labels) { return kiv_HaveAttribCopyItem(rows, labels); };
    const auto copySwitches = [&](const std::vector<Switch>& from, const std::vector<Switch>& to) {
        bool copied = false;
        for (size_t i = 0; i < from.size() && from.size() == to.size(); ++i) {
            if (chosen({from[i].label})) {
                *to[i].value = from[i].isOn() != to[i].reversed;
                copied = true;
            }
        }
        return copied;
    };
    const std::vector<Switch> formRows = FormSwitches(), ownRows = Switches();
    copyToParts(targets, [&](FurniturePart& part) {
        if (!part.kivIsKindOf(GetRuntimeClass()))
            return false;
        auto& target = static_cast<HardWare&>(part);
        if (chosen(kLabelRows))
            target.SetLabel(GetLabel());
        const bool form = copySwitches(formRows, target.FormSwitches());
        const bool own = copySwitches(ownRows, target.Switches());
        return form || own || chosen(kLabelRows);
    });
}
