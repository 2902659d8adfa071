#include "kivedit/materials/material_data_dialog.h"

#include "kivadd/shell/field_range.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/plain_number.h"

#include <QStyle>
#include <QWidget>

namespace {

constexpr int kNameField = 1014, kTypeField = 1131, kNotesButton = 1503;

struct CMatlibDataTipDlg : Dialog {
    CMatlibDataTipDlg() : Dialog(675, "材料數據注意信息") {
        group("請注意:", label("1. 不同的材料，名稱、代號與厚度三項中至少要有一項不同。"),
              label("2. 代號可以為空。"),
              label("3. 用作封邊的木方，其厚度就是封邊的厚度；指定封邊時還可以調整。"),
              label("4. 沒有厚度的材料(如油漆)，厚度可以為空。"),
              label("5. 輸出時名稱與厚度會一起列出，所以名稱中最好不含厚度(含有也可以)。"),
              label("6. 備注可填可不填。"));
        buttons(ok("確認"));
    }
};

} // namespace

CMatLibDataDlg::CMatLibDataDlg(std::optional<tagBdMaterial> old)
    : RememberingDialog(535, "原材料數據"), edited(std::move(old)) {
    material = edited.value_or(material);
    row(label("名稱"), edit(kNameField, material.name));
    row(label("代號"), edit(1314, material.code));
    row(label("類型"), choice(kTypeField, material.m_type,
                              {"刨花板", "纖維板", "膠合板", "細木工板", "薄木", "其它人造板", "木方", "金屬",
                               "塑料", "玻璃", "面材", "封邊帶", "油漆", "膠水"}));
    row(label("厚度(mm)"), edit(1135, material.thickness));
    row(label("折算系數"), edit(1051, material.factor));
    row(label("價格(元)"), edit(1019, material.price));
    row(label("備注"), edit(1199, material.remark));
    label("報表中的價格 = 用量 × 價格 × 折算系數。\n折算系數不計損耗時填 1；不計價的材料，價格填 0。");
    buttons(button(kNotesButton, "請注意...", [] { CMatlibDataTipDlg().exec(); }), ok("確認"), cancel(),
            help("CMatLibDataDlg"));
}

Remembered CMatLibDataDlg::remembered() {
    return {"CMatLibDataDlg",
            {{"m_code", material.code},
             {"m_comment", material.remark},
             {"m_material", material.name},
             {"m_type", material.m_type},
             {"m_price", material.price},
             {"m_convert", material.factor},
             {"m_thick", material.thickness}}};
}

void CMatLibDataDlg::onInit() {
    if (!edited) {
        remembered().read();
        if (material.factor <= 0) // as it once began with 0
            material.factor = 1;
        updateData(false);
    }
    setPixmap(kNotesButton, window()->style()->standardIcon(QStyle::SP_MessageBoxWarning).pixmap(16));
}

bool CMatLibDataDlg::isThicknessTyped() const { return !edited || material.thickness != edited->thickness; }

// Boards, the current materials and the table of grams know a material by the text of its thickness. So one
// that the user hasn't touched stays as it is, also when it is empty.
void CMatLibDataDlg::tidy() {
    for (QString* text : {&material.name, &material.m_type, &material.code, &material.remark})
        kiv_StrTrimSpace(*text);
    if (isThicknessTyped())
        material.thickness = kiv_FtoS(leadingNumber(plainNumber(material.thickness)), 10);
}

// What an older library holds may stay.
bool CMatLibDataDlg::canBeMeant() const {
    constexpr double kLeast = 0.01; // the file has two decimals
    const auto isOld = [this](auto value) { return edited && (*edited).*value == material.*value; };
    return (isOld(&tagBdMaterial::thickness) ||
            fitsRange("厚度", material.thicknessValue(), material.IsBoardMat() ? kLeast : 0)) &&
           (isOld(&tagBdMaterial::factor) || fitsRange("折算系數", material.factor, kLeast)) &&
           (isOld(&tagBdMaterial::price) || fitsRange("價格", material.price, 0));
}

void CMatLibDataDlg::onOk() {
    if (!updateData() || (isThicknessTyped() && !fitsNumber("厚度", material.thickness)))
        return;
    tidy();
    if (material.name.isEmpty()) {
        messageBox("<名稱>不能為空! <代號>與<備注>可以為空");
        focus(kNameField);
    } else if (material.m_type.isEmpty()) {
        focus(kTypeField);
    } else if (fitForField({material.name, material.code, material.remark}) && canBeMeant()) {
        updateData(false);
        RememberingDialog::onOk();
    }
}
