#include "kivedit/carcass/drawers/drawer_dialog.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/doors/reference_dialog.h"
#include "kivedit/carcass/drawers/drawer_wizard.h"
#include "kivedit/carcass/steps/builder_dialog.h"
#include "kivedit/carcass/steps/opening_sides.h"
#include "kivhardware/schemes/label_box.h"
#include "kivparam/api/param_api.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

namespace {

enum DrawerControl : int {
    kUpCover = 1109,
    kDownCover = 1053,
    kLeftCover = 1054,
    kRightCover = 1055,
    kIndent = 1031,
    kFaceWidth = 1011,
    kFaceHeight = 1003,
    kFaceThickness = 1004,
    kSeveral = 1137,
    kDrawerCount = 1052,
    kFaceGap = 1057,
    kLeftClear = 1056,
    kFromLibrary = 1516,
    kDesign = 1001,
    kHardware = 1005
};

constexpr double kRunnerStep = 50;

// The connectors for the corners of the box. They are remembered; no drawer gets them by itself.
class CDrawerHwDlg : public RememberingDialog {
public:
    CDrawerHwDlg() : RememberingDialog(317, "抽屜五金件") {
        row(check(kInstall, "安裝五金件 (&F)", m_fixhardware).onChange([this] { offerItems(); }));
        row(label("偏心件(&B)"), custom(1064, eccentrics).width(300));
        row(label("圓榫(&W)"), custom(1068, dowels).width(300));
        buttons(ok("確認"), cancel("取消"), help("CDrawerHwDlg"));
    }

    void onInit() override {
        RememberingDialog::onInit();
        eccentrics->choose(m_biasHwData);
        dowels->choose(m_dowelHwData);
        offerItems();
    }

    void onOk() override {
        if (isChecked(kInstall)) {
            m_biasHwData = eccentrics->chosen();
            m_dowelHwData = dowels->chosen();
        }
        RememberingDialog::onOk();
    }

private:
    static constexpr int kInstall = 1116;

    Remembered remembered() override {
        return {"CMakeDrawerDlg",
                {{"m_fixhardware", m_fixhardware},
                 {"m_biasHwData", m_biasHwData},
                 {"m_dowelHwData", m_dowelHwData}}};
    }

    void offerItems() {
        eccentrics->offer(isChecked(kInstall));
        dowels->offer(isChecked(kInstall));
    }

    bool m_fixhardware = true;
    tagHwLabel m_biasHwData, m_dowelHwData;
    HwLabelBox* eccentrics = new HwLabelBox(FittingKind::Eccentric);
    HwLabelBox* dowels = new HwLabelBox(FittingKind::Dowel);
};

} // namespace

CMakeDrawerDlg::CMakeDrawerDlg(const Opening& measured)
    : RememberingDialog(181, "生成抽屜"), opening(measured) {
    const auto sizing = [this](Control control) { return control.onChange([this] { showFront(); }); };
    const Control front =
        columns(group("面板位置", row(label("上掩"), sizing(edit(kUpCover, covers.up))),
                      row(label("下掩"), sizing(edit(kDownCover, covers.down))),
                      row(label("左掩"), sizing(edit(kLeftCover, covers.left))),
                      row(label("右掩"), sizing(edit(kRightCover, covers.right))),
                      row(label("左縮進"), edit(kIndent, m_left_in).tip("抽屜面板相對于左板的縮進"))),
                group("面板尺寸", row(label("寬"), edit(kFaceWidth, m_FaceWidth).readOnly()),
                      row(label("高"), edit(kFaceHeight, m_FaceHeight).readOnly()),
                      row(label("厚"), pieceSize(edit(kFaceThickness, m_Face_H)))));
    const Control stack =
        group("多個抽屜", row(check(kSeveral, "均布", m_make_several).onChange([this] { showCount(); })),
              row(label("抽屜個數:"), sizing(edit(kDrawerCount, m_make_num))),
              row(label("面板間隙"), sizing(edit(kFaceGap, m_face_clear).tip("兩抽屜面板的間隙"))));
    const Control play = group("屜旁板與柜側板間隙: ", row(label("左"), edit(kLeftClear, m_left_clear)),
                               row(label("右"), edit(1058, m_right_clear)));
    columns(picture(1162, editPicture(224)), column(front, columns(stack, play)));
    row(check(kFromLibrary, "調用自定義參數化抽屜部件", m_callunit).onChange([this] { showKindOfBox(); }));
    buttons(button(kDesign, "屜體設計..", [this] { designBox(); }),
            button(kHardware, "五金件..", [] { CDrawerHwDlg().exec(); }),
            button(1002, "參考數據...", [this] { CDrawerRefDataDlg(opening.referenceTexts()).exec(); }),
            ok("確認"), cancel("取消"), help("CMakeDrawerDlg"));
}

Remembered CMakeDrawerDlg::remembered() {
    return {"CMakeDrawerDlg",
            {{"m_up_cover", covers.up},
             {"m_right_cover", covers.right},
             {"m_left_cover", covers.left},
             {"m_down_cover", covers.down},
             {"m_Face_H", m_Face_H},
             {"m_make_several", m_make_several},
             {"m_make_num", m_make_num},
             {"m_face_clear", m_face_clear},
             {"m_left_clear", m_left_clear},
             {"m_right_clear", m_right_clear},
             {"m_left_in", m_left_in},
             {"m_callunit", m_callunit}}};
}

void CMakeDrawerDlg::onInit() {
    RememberingDialog::onInit();
    m_StyleData.ReadDataFromFile();
    m_Drawer.ReadDataFromFile();
    showCount();
    showKindOfBox();
    enable(kHardware, false);
}

double CMakeDrawerDlg::drawerCount() const { return std::max(1.0, std::floor(number(kDrawerCount))); }

double CMakeDrawerDlg::depthFor(const DrawerData& box) const {
    const double front = isEnabled(kIndent) ? number(kIndent) + number(kFaceThickness) : 0;
    return roomBehind(opening, front) - (box.m_outback ? box.m_Back_H : 0);
}

// From the lower edge of the sides up to the upper board, or to the next box. That one may be made by itself
// later, in a place where it isn't lifted, so it counts as it was designed.
double CMakeDrawerDlg::heightFor(const DrawerData& box) const {
    const double pitch = number(kFaceHeight) + number(kFaceGap);
    const double nextBox = pitch + m_Drawer.liftOfSides() + m_Drawer.lowest();
    const double upperBoard = opening.clearHeight() + number(kDownCover) - (drawerCount() - 1) * pitch;
    return std::min(nextBox, upperBoard) - box.liftOfSides();
}

// How far the lowest box reaches into the lower board.
double CMakeDrawerDlg::sunken(const DrawerData& box) const {
    return number(kDownCover) - box.liftOfSides() - box.lowest();
}

// The design may be too large for this opening. What the user has typed here stays.
DrawerData CMakeDrawerDlg::fitted() const {
    constexpr double kHeightStep = 10, kPlay = 5;
    const auto below = [](double room, double step) { return (std::ceil(room / step) - 1) * step; };
    DrawerData box = m_Drawer;
    if (const double room = depthFor(box); !isTyped(&DrawerData::m_Left_L) && box.m_Left_L >= room)
        box.m_Left_L = std::max(kRunnerStep, below(room, kRunnerStep));
    if (const double depth = sunken(box); !isTyped(&DrawerData::m_h2) && depth > 0)
        box.m_h2 += depth + kPlay;
    if (const double room = heightFor(box) - kPlay; !isTyped(&DrawerData::m_Left_W) && box.m_Left_W > room) {
        const double behindFront = number(kFaceHeight) - box.liftOfSides();
        box.m_Left_W = std::max(box.underFloor() + box.m_Floor_H + kPlay,
                                below(std::min(room, behindFront), kHeightStep));
    }
    return box;
}

bool CMakeDrawerDlg::isTyped(double DrawerData::*size) const {
    return std::ranges::find(typed, size) != typed.end();
}

void CMakeDrawerDlg::onOk() {
    if (!updateData())
        return;
    if (m_make_num < 1)
        setNumber(kDrawerCount, m_make_num = 1);
    const auto refuse = [this](const QString& why) {
        const bool areSeveral = drawerCount() > 1;
        messageBox(why + (areSeveral ? "，請減少抽屜個數!" : "，請改「上掩」或「下掩」!"));
        focus(areSeveral ? kDrawerCount : kUpCover);
    };
    if (m_FaceHeight < kSmallestPiece)
        return refuse(QString("面板的高不能小于 %1").arg(kSmallestPiece));
    if (m_callunit && m_Param.parameters.empty()) {
        messageBox("還沒有選擇自定義參數化部件!");
        return;
    }
    const DrawerData box = fitted();
    const double tooHigh = box.m_Left_W - heightFor(box);
    if (!m_callunit && !isTyped(&DrawerData::m_Left_W) && tooHigh > 0)
        return refuse("面板後面放不下屜體");
    const auto warn = [this](double excess, const QString& text) {
        constexpr double kRounding = 0.1;
        if (!m_callunit && excess > kRounding)
            tell(text.arg(kiv_FtoS(excess, 1)));
    };
    warn(box.m_Left_L - depthFor(box), "\n抽屜比面板後的空間深 %1，請減少「抽屜旁板深」。");
    warn(tooHigh, "\n抽屜比面板後的空間高 %1，請減少「抽屜旁板高」。");
    warn(sunken(box), "\n抽屜低到下面的板裡 %1，請在「抽屜面板」一頁加大 L1。");
    // An earlier, shallower cabinet may have had them, and longer runners would do.
    const double unused = depthFor(box) - box.m_Left_L;
    if (!isTyped(&DrawerData::m_Left_L) && m_Drawer.m_Left_L < DrawerData().m_Left_L && unused > kRunnerStep)
        warn(unused, "\n屜體照以前的設計深 " + kiv_FtoS(box.m_Left_L, 1) +
                         "，後面還空 %1。要加深，請在「屜體設計」裡改「抽屜旁板深」。");
    m_Drawer = box;
    m_Drawer.m_Face_L = m_FaceWidth;
    m_Drawer.m_Face_W = m_FaceHeight;
    m_Drawer.m_Face_H = m_Face_H;
    RememberingDialog::onOk();
}

void CMakeDrawerDlg::showFront() {
    constexpr double kUsualGap = 2;
    if (number(kFaceGap) < 0)
        setNumber(kFaceGap, kUsualGap);
    const double up = number(kUpCover), down = number(kDownCover);
    const double left = number(kLeftCover), right = number(kRightCover);
    const double count = drawerCount();
    setNumber(kFaceWidth, opening.clearWidth() + left + right, 1);
    setNumber(kFaceHeight, (opening.clearHeight() + up + down - (count - 1) * number(kFaceGap)) / count, 1);
    enable(kFaceGap, count > 1);
    enable(kIndent, std::max({up, down, left, right}) <= 0);
}

void CMakeDrawerDlg::showCount() {
    enable(kDrawerCount, isChecked(kSeveral));
    if (!isChecked(kSeveral) || number(kDrawerCount) < 1)
        setNumber(kDrawerCount, 1);
    showFront();
}

void CMakeDrawerDlg::showKindOfBox() {
    const bool fromLibrary = isChecked(kFromLibrary);
    setText(kDesign, fromLibrary ? "選擇部件..." : "屜體設計...");
    enable(kHardware, !fromLibrary);
    enable(kLeftClear, !fromLibrary);
}

void CMakeDrawerDlg::designBox() {
    if (isChecked(kFromLibrary)) {
        kiv_CallParamUnitByDesign(KivParamUnit::CallType::Drawer, m_Param);
        return;
    }
    m_Drawer.m_Face_L = number(kFaceWidth);
    m_Drawer.m_Face_W = number(kFaceHeight);
    m_Drawer.m_Face_H = number(kFaceThickness);
    g_DrawerFaceStyleData = m_StyleData;
    const DrawerData proposed = fitted();
    DrawerData chosen = proposed;
    if (!kiv_GetDrawerData(false, chosen))
        return;
    m_StyleData = g_DrawerFaceStyleData;
    for (auto size : {&DrawerData::m_Left_L, &DrawerData::m_Left_W, &DrawerData::m_h2}) {
        if (chosen.*size != proposed.*size)
            typed.push_back(size);
        else
            chosen.*size = m_Drawer.*size; // the next opening may have more room
    }
    m_Drawer = chosen;
    m_Drawer.WriteDataToFile();
}
