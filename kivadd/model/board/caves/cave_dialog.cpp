#include "kivadd/model/board/caves/cave_editing.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "platform/dialogs/messages.h"

namespace {

enum Id {
    kThrough = 1137,
    kDepth = 1119,
    kOnFront = 1035,
    kGlass = 1036,
    kRemove = 1065,
    kRelocate = 1037,
    kReselect = 1038,
};

} // namespace

CModCaveDlg::CModCaveDlg(bool make) : RememberingDialog(379, make ? "開孔槽" : "修改孔槽"), make(make) {
    group("孔槽屬性", check(kThrough, "通孔(&T)", through).onChange([this] { showEnabled(); }),
          row(label("孔槽深(&H)"), edit(kDepth, depth)), check(kOnFront, "位于正面(&U)", onFront),
          check(kGlass, "內嵌玻璃(&G)", addGlass).onChange([this] { showEnabled(); }),
          label(kPaneNote, kPaneText), check(kRelocate, "改位置(&P)", relocate),
          check(kReselect, "更換基線(&C)", reselect),
          check(kRemove, make ? "刪除基線" : "刪除孔槽(&D)", remove).onChange([this] { showEnabled(); }));
    buttons(ok("確認"), cancel(), help("CModCaveDlg"));
}

Remembered CModCaveDlg::remembered() {
    return {"CModCaveDlg",
            {{"m_addglass", addGlass},
             {"m_depth", depth},
             {"m_through", through},
             {"m_location", relocate},
             {"m_reselect", reselect}}};
}

void CModCaveDlg::onInit() {
    if (make) {
        RememberingDialog::onInit();
        setVisible(kRelocate, false);
        setVisible(kReselect, false);
    }
    showEnabled();
}

// A new cave lies where its line does. One that is removed has no other properties.
void CModCaveDlg::showEnabled() {
    const bool goes = !make && isChecked(kRemove), blind = !isChecked(kThrough);
    for (int id : {kThrough, kGlass, kRelocate, kReselect})
        enable(id, !goes);
    enable(kDepth, !goes && blind);
    enable(kOnFront, !make && !goes && blind);
    setVisible(kPaneNote, isChecked(kGlass));
}

void CModCaveDlg::onOk() {
    if (!updateData())
        return;
    if (isEnabled(kDepth) && depth <= 0) {
        messageBox("孔槽深必須大于 0。");
        return focus(kDepth);
    }
    RememberingDialog::onOk();
}
