/*
 * Holds the dialog for a custom part's name, number and data, and a smaller one for its list of
 * materials. A change of category or of a check box goes through one routine that decides which
 * fields are open. Results stay in the members of the dialogs, and the caller takes them over
 * after OK.
 */
#include "kivedit/custom_parts/custom_part_dialogs.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivedit/materials/current_materials.h"
#include "kivedit/materials/material_list.h"
#include "platform/dialogs/messages.h"

namespace {

struct CMatCustomObjDlg : Dialog {
    std::vector<tagBoardMat> materials; // they come back without allowances

    CMatCustomObjDlg() : Dialog(733, "實木/軟體/鋼制 等類零件的材料指定") {
        row(label("零件使用的材料列表:"));
        columns(used.brief().name("材料").lines(7),
                column(button(1010, "選擇...", [this] { addMaterial(); }),
                       button(1065, "刪除", [this] { deleteSelected(); })));
        row(label("基材(如:木方,泡膜等),面材(如:木皮,皮革,布等),油漆膠水等,如果用到都要在此指定"));
        buttons(ok(), cancel(), help("CMatCustomObjDlg", "幫助"));
    }

    void onInit() override { used.show({materials.begin(), materials.end()}); }

    void onOk() override {
        // A material that is listed twice is stored twice; the price list counts such repeats.
        materials.clear();
        for (const tagBdMaterial& material : used.materials())
            materials.push_back({material, {}});
        endDialog(OK);
    }

private:
    static constexpr int kMaterials = 1495;

    void addMaterial() {
        const std::optional<tagBdMaterial> picked = pickCurrentMaterial();
        if (!picked)
            return;
        // The types for which the price list knows a quantity. Another one would be listed there
        // with an amount of 0.
        if (QStringList{"木方", "面材", "油漆", "膠水"}.contains(picked->m_type))
            used.append(*picked);
        else
            messageBox("可以選擇的材料類型為: 木方/面材/油漆/膠水!");
    }

    void deleteSelected() {
        if (const int row = rowToDelete(*this, kMaterials); row >= 0)
            used.remove(row);
    }

    // Declared last, yet initialised before the constructor's body runs, which already places it
    // in the layout.
    MaterialList used{*this, kMaterials};
};

constexpr int kNameEdit = 1139, kCategoryChoice = 1131, kVolumeEdit = 1006, kAreaEdit = 1313,
              kPriceEdit = 1009, kMeasureCheck = 1518, kAutoPriceCheck = 1524, kMaterialsButton = 1014;

} // namespace

// The controls are tied to the members, not to their values at this moment: the caller fills these
// in between construction and exec().
CCustomObjDataDlg::CCustomObjDataDlg() : Dialog(431, "家具零件(實木/軟體/外購件等)屬性指定") {
    const auto follow = [this] { followChoices(); };
    row(label("名稱(&N)"), edit(kNameEdit, name).width(230), button(1001, "...", [this] { pickName(); }));
    row(label("代號(&C)"), edit(1136, partNo).width(230));
    row(label("規格(&G)"), edit(1260, data.specification).width(230));
    // The position in the list is stored as the category, so the order has to match
    // CustomPartData::Category.
    row(label("類別(&T)"),
        choice(kCategoryChoice, data.category, {"板件/實木/軟體 等類零件", "五金件", "外購件及其它另配件"})
            .onChange(follow));
    group("", row(check(kAutoPriceCheck, "自動計算價格 (&L)", data.autoPrice).onChange(follow)),
          row(label("價格(&P)"), edit(kPriceEdit, data.price), label("元"),
              button(kMaterialsButton, "材料(&M)", [this] { editMaterials(); })),
          row(check(kMeasureCheck, "自動計算體積與表面積 (&U)", data.autoVolumeArea).onChange(follow)),
          row(label("體積(&V)"), edit(kVolumeEdit, data.volume), label("立方米")),
          row(label("表面積(&A)"), edit(kAreaEdit, data.area), label("平方米")));
    buttons(ok("確認"), cancel("取消"), help("CCustomObjDataDlg"));
}

// Applies the rules to the stored data before the user has changed anything.
void CCustomObjDataDlg::onInit() { followChoices(); }

void CCustomObjDataDlg::followChoices() {
    // Each of these three depends on the one before. Choosing "五金件" (index 1) makes all of them
    // false: both checks are cleared, the price opens, and materials, volume and area close.
    const bool boardLike = index(kCategoryChoice) <= CustomPartData::BoardLike;
    const bool byMaterials = boardLike && isChecked(kAutoPriceCheck);
    const bool measured = byMaterials && isChecked(kMeasureCheck);
    // These can only take a tick away, as both values require it to be set. Going back to the
    // first category therefore leaves automatic pricing off until the user ticks it again.
    setChecked(kAutoPriceCheck, byMaterials);
    setChecked(kMeasureCheck, measured);
    enable(kAutoPriceCheck, boardLike);
    enable(kPriceEdit, !byMaterials);
    enable(kMaterialsButton, byMaterials);
    // For an entity that can't be measured the tick is already gone, because UpdateVolumeArea()
    // runs before the dialog opens.
    enable(kMeasureCheck, byMaterials && data.computable);
    enable(kVolumeEdit, byMaterials && !measured);
    enable(kAreaEdit, byMaterials && !measured);
}

void CCustomObjDataDlg::pickName() {
    // Starts from the text in the field, since `name` may lag behind it until updateData().
    if (QString picked = text(kNameEdit); kiv_SelectPartName(picked))
        setText(kNameEdit, picked);
}

void CCustomObjDataDlg::editMaterials() {
    CMatCustomObjDlg dialog;
    dialog.materials = data.materials;
    if (dialog.exec() == OK)
        data.materials = dialog.materials;
}

void CCustomObjDataDlg::onOk() {
    // The checks below read the members, so they have to wait for this; if it fails, the dialog
    // stays open.
    if (!updateData())
        return;
    name = name.trimmed();
    if (name.isEmpty())
        return focus(kNameEdit);
    // A given price stands for the whole part, so materials picked before automatic pricing was
    // switched off are dropped too.
    if (!data.autoPrice)
        data.materials.clear();
    else if (data.materials.empty() && !askYesNo("沒有指定材料，是否繼續?"))
        return;
    endDialog(OK);
}
