#include "kivoffice/products/screen_options_dialog.h"

static constexpr int kByArea = 1469, kByPiece = 1468, kHeightFirst = 1188, kWidthFirst = 1005;

CFsQuoOptionDlg::CFsQuoOptionDlg() : RememberingDialog(602, "屏風報價選項") {
    const auto follow = [this] { enableSizeForms(); };
    row(label("報價形式:"), radio(kByArea, "按平方米報價", m_ByUnit).onChange(follow),
        radio(kByPiece, "按塊報價", m_ByUnit).onChange(follow));
    row(label("規格形式:"), radio(kHeightFirst, "高 x 寬 x 厚", m_WxH),
        radio(kWidthFirst, "寬 x 高 x 厚", m_WxH));
    buttons(ok("繼續..."), help("CFsQuoOptionDlg"));
}

Remembered CFsQuoOptionDlg::remembered() {
    return {"CFsQuoOptionDlg", {{"m_ByUnit", m_ByUnit}, {"m_WxH", m_WxH}}};
}

void CFsQuoOptionDlg::onInit() {
    RememberingDialog::onInit();
    enableSizeForms();
}

void CFsQuoOptionDlg::enableSizeForms() {
    for (const int form : {kHeightFirst, kWidthFirst})
        enable(form, isChecked(kByArea));
}
