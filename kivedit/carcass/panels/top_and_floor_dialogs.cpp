/*
 * Holds the dialogs for tops and floors, which show a length and a depth derived from the picked
 * sides. The caller sets the base sizes before the dialog is shown; onInit fills in the derived
 * ones, and each change of a setback or an overhang works them out again from the edits. Clamped
 * boards lose their setbacks from the depth, while overhanging ones gain on all four sides.
 * CCT_Top adds a choice of outlines, which may tie the depth to the width or bring a size of their
 * own.
 */
#include "kivedit/carcass/panels/top_and_floor_dialogs.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/panels/controls.h"

using namespace PanelControl;

void ClampedDialog::layOut(int pictureNumber, const QString& fromEndLabel, int edgeButtonId) {
    const auto follow = [this] { showDepth(); };
    columns(picture(kPicture, editPicture(pictureNumber)),
            column(group("尺寸", row(label("寬(&L)"), edit(kLength, L).disabled()),
                         row(label("深(&W)"), edit(kWidth, W).disabled()),
                         row(label("厚(&H)"), pieceSize(edit(kThickness, H)))),
                   group("縮進長度", row(label("前(&F)"), edit(kFront, front).onChange(follow)),
                         row(label("后(&B)"), edit(kBack, back).onChange(follow)),
                         row(label(fromEndLabel), edit(1028, fromEnd))),
                   row(edgeButton(edgeButtonId, L, W, H), informationButton(L, W, H))));
    buttons(ok("確認"), cancel(), help(className()));
}

// Length and depth are left out, as they depend on the sides picked each time. The distance from
// the end is stored as m_updown.
Remembered ClampedDialog::remembered() {
    return {className(), {{"m_back", back}, {"m_front", front}, {"m_H", H}, {"m_updown", fromEnd}}};
}

void ClampedDialog::onInit() {
    BuilderDialog::onInit();
    showDepth();
}

// A base depth of 550 with setbacks of 20 in front and 10 behind shows 520.0.
void ClampedDialog::showDepth() { setNumber(kWidth, baseDepth - number(kFront) - number(kBack), 1); }

CIn_TopBdDlg::CIn_TopBdDlg() : ClampedDialog(243, "兩邊夾頂板") { layOut(219, "與旁板頂邊距(&D)", 1001); }

CIn_FloorDlg::CIn_FloorDlg() : ClampedDialog(242, "夾底板") {
    fromEnd = 60;
    layOut(220, "與旁板底邊距(&D)", 1067);
}

namespace {

enum { kLeftOverhang = 1019, kRightOverhang = 1020, kOutline = 1054, kOutlineValues = 1001 };

// An index outside the list, such as -1 for no choice, gives the rectangle.
Kiv::Board_Style topStyle(int index) { return stylesIn(kTops).value(index, Kiv::Board_Style::Rectangle); }

} // namespace

// The front and back overhangs change only the depth. The left and right ones change the width,
// and through showWidth also the depth of a round board.
Control OverhangDialog::fields() {
    const auto width = [this] { showWidth(); };
    const auto depth = [this] { showDepth(); };
    return column(group("尺寸", row(label("寬(&L)"), edit(kLength, L).readOnly()),
                        row(label("深(&W)"), edit(kWidth, W).readOnly()),
                        row(label("厚(&H)"), pieceSize(edit(kThickness, H)))),
                  group("出頭長度",
                        row(label("前(&F):"), edit(kFront, front).onChange(depth), label("后(&B):"),
                            edit(kBack, back).onChange(depth)),
                        row(label("左(&Z):"), edit(kLeftOverhang, left).onChange(width), label("右(&R):"),
                            edit(kRightOverhang, right).onChange(width))),
                  row(edgeButton(1065, L, W, H), informationButton(L, W, H)));
}

std::vector<StoredValue> OverhangDialog::storedSizes() {
    return {{"m_H", H}, {"m_back", back}, {"m_front", front}, {"m_left", left}, {"m_right", right}};
}

void OverhangDialog::onInit() {
    BuilderDialog::onInit();
    showSize();
}

// The width has to come first, because a round board's depth is copied from the width's edit.
void OverhangDialog::showSize() {
    showWidth();
    showDepth();
}

// A base width of 600 with 10 on either side shows 620.0. A round board then gets 620.0 as its
// depth too, whatever its front and back overhangs are.
void OverhangDialog::showWidth() {
    setText(kLength, kiv_FtoS(baseWidth + number(kLeftOverhang) + number(kRightOverhang), 1));
    if (isRound())
        showDepth();
}

void OverhangDialog::showDepth() {
    setText(kWidth, isRound() ? text(kLength) : kiv_FtoS(baseDepth + number(kFront) + number(kBack), 1));
}

CCtFloorDlg::CCtFloorDlg() : OverhangDialog(185, "出頭底板") {
    columns(picture(kPicture, editPicture(187)), fields());
    buttons(ok("確認"), cancel(), help("CCtFloorDlg"));
}

CCT_Top::CCT_Top() : OverhangDialog(200, "出頭頂板") {
    styleData.ReadDataFromFile();
    columns(picture(kPicture, editPicture(212)),
            column(row(label("樣式(&T):"),
                       choice(kOutline, styleIndex, styleNames(kTops)).onChange([this] { showSize(); }),
                       button(kOutlineValues, "選項 (&A)...", [this] { editStyle(); })),
                   fields()));
    buttons(ok("確認"), cancel(), help("CCT_Top"));
}

// Goes by the member, which holds the choice once the dialog's data has been read. While the
// dialog is open, isRound and showSize ask the control instead, as the member may lag behind it.
Kiv::Board_Style CCT_Top::boardStyle() const { return topStyle(styleIndex); }

BoardOutline CCT_Top::outline(double L, double W, double H) {
    return styleData.Object(boardStyle())->bandedOutline(L, W, H);
}

Remembered CCT_Top::remembered() {
    std::vector<StoredValue> values = storedSizes();
    // What is stored is a position in the list of tops, so reordering that list would change what
    // a remembered number selects.
    values.emplace_back("m_board_style", styleIndex);
    return {"CCT_Top", values};
}

bool CCT_Top::isRound() const { return styleData.Object(topStyle(index(kOutline)))->isRound(); }

// A curved desk top has a size of its own, whatever it stands on.
void CCT_Top::showSize() {
    const Kiv::Board_Style chosen = topStyle(index(kOutline));
    enable(kOutlineValues, styleData.Object(chosen)->hasValues());
    // This can only clear the flag. Going from Random to another outline and back does not set it
    // again.
    bandsAfterPicking &= chosen == Kiv::Board_Style::Random;
    enable(kLength, chosen != Kiv::Board_Style::Random || !styleData.random.SameSize);
    // An outline with a size of its own replaces both derived sizes; without one, the width and
    // depth follow the sides and overhangs as in the base class.
    const std::optional<AcGeVector2d> ownSize = styleData.Object(chosen)->ownSize();
    if (!ownSize)
        return OverhangDialog::showSize();
    setNumber(kLength, ownSize->x, 1);
    setNumber(kWidth, ownSize->y, 1);
}

void CCT_Top::editStyle() {
    // Brings the typed values into L, W and H, which are handed to the style dialog below. If they
    // are not accepted, that dialog does not open.
    if (!updateData())
        return;
    kiv_GetBdStyleData(text(kOutline), L, W, H, styleData);
    // The options may have changed the outline's own size or whether the length can be typed, so
    // both are shown afresh.
    showSize();
    for (int size : {kLength, kWidth})
        setText(size, kiv_FtoS(number(size), 1));
}
