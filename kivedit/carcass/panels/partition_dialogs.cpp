/*
 * Builds the dialogs for shelves and dividers, which have their thickness, set-back and way of
 * placing in common. The room's inner sizes come in through the constructors, and the board's
 * length and depth are worked out from them whenever an entry changes. These results stand in
 * disabled boxes that are bound to L and W, so the boxes also carry them to the caller.
 */
#include "kivedit/carcass/panels/partition_dialogs.h"

#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/panels/controls.h"

using namespace PanelControl;

namespace {
enum { kShelfGap = 1264, kInMiddle = 1070, kTwinDivider = 1074 };
}

Control PartitionDialog::twinBox(int id) {
    return check(id, "對稱生成", makeTwo).tip("選擇兩平行板為對稱基准來對稱生成");
}

Control PartitionDialog::draggedButton() {
    // The button has no value of its own: `placing` follows the order of the buttons in a dialog.
    // Dragging is thus 0 for a shelf but 1 for a divider, and the rows must keep the order of each
    // Placing enum.
    return radio(1071, "動態定位", placing).tip("通過鼠標的移動來動態定位生成");
}

Control PartitionDialog::fromBoardButton() {
    return radio(1072, "以基准板定位", placing).tip("選擇一基准板,通過確定與基准板的距離來定位生成");
}

CShelfBdDlg::CShelfBdDlg(double innerWidth, double innerDepth)
    : PartitionDialog(160, "橫擱板"), innerWidth(innerWidth), innerDepth(innerDepth) {
    const auto follow = [this] { showSize(); };
    const Control sizes = group("尺寸", row(label("寬(&L)"), edit(kLength, L).disabled()),
                                row(label("深(&W)"), edit(kWidth, W).disabled()),
                                row(label("厚(&H)"), pieceSize(edit(kThickness, H))),
                                row(label("相對右板縮進距離(&D):"), edit(kFront, front).onChange(follow)),
                                row(label("兩邊各留間隙(&R):"), edit(kShelfGap, clear).onChange(follow)));
    columns(picture(kPicture, editPicture(231)),
            column(sizes, group("定位方式:", row(draggedButton(), fromBoardButton()), row(twinBox(1076))),
                   row(edgeButton(1075, L, W, H), informationButton(L, W, H))));
    buttons(ok("確認"), cancel(), help("CShelfBdDlg"));
}

Remembered CShelfBdDlg::remembered() {
    // L and W aren't remembered, since they depend on the room at hand.
    return {"CShelfBdDlg",
            {{"m_front", front},
             {"m_H", H},
             {"m_maketwo", makeTwo},
             {"m_clear", clear},
             {"m_FixStyle", placing}}};
}

void CShelfBdDlg::onInit() {
    // The base comes first, because showSize reads the set-back and the gap from their boxes.
    BuilderDialog::onInit();
    showSize();
}

void CShelfBdDlg::showSize() {
    // The gap counts at both ends: a room 800 wide with gaps of 0.5 gives a shelf of 799. The
    // boxes are read because the fields may still hold older values.
    setNumber(kLength, innerWidth - 2 * number(kShelfGap), 1);
    setNumber(kWidth, innerDepth - number(kFront), 1);
}

CVerDivideDlg::CVerDivideDlg(double innerDepth, double innerHeight)
    : PartitionDialog(159, "立隔板"), innerDepth(innerDepth) {
    // The divider fills the whole height, so W is settled here and no entry changes it.
    W = innerHeight;
    // The inherited 0 would mean Middle here.
    placing = Dragged;
    const auto follow = [this] { showPlacing(); };
    const Control sizes =
        group("尺寸", row(label("深(&L)"), edit(kLength, L).disabled()),
              row(label("高(&W)"), edit(kWidth, W).disabled()),
              row(label("厚(&H)"), pieceSize(edit(kThickness, H))),
              row(label("相對下板縮進距離(&D):"), edit(kFront, front).onChange([this] { showDepth(); })));
    const Control place =
        group("定位方式",
              row(radio(kInMiddle, "中間", placing).tip("選擇兩平行板，在其中間位置生成").onChange(follow),
                  draggedButton().onChange(follow), fromBoardButton().onChange(follow)),
              row(twinBox(kTwinDivider)));
    columns(picture(kPicture, editPicture(238)),
            column(sizes, place, row(edgeButton(1073, L, W, H), informationButton(L, W, H))));
    buttons(ok("確認"), cancel(), help("CVerDivideDlg"));
}

Remembered CVerDivideDlg::remembered() {
    return {"CVerDivideDlg",
            {{"m_front", front}, {"m_H", H}, {"m_maketwo", makeTwo}, {"m_FixStyle", placing}}};
}

void CVerDivideDlg::onInit() {
    BuilderDialog::onInit();
    showPlacing();
    showDepth();
}

void CVerDivideDlg::showDepth() { setNumber(kLength, innerDepth - number(kFront), 1); }
// A divider in the middle would be its own mirror image, so a twin is offered only for the other
// placings.
void CVerDivideDlg::showPlacing() { enable(kTwinDivider, !isChecked(kInMiddle)); }
