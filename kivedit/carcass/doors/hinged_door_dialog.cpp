/*
 * Asks for the style, fixing, opening direction, covers and thickness of a hinged door, and works
 * out the leaf's size from the opening. Changes of style, direction or covers end in
 * showConsequences, which renews sizes, enabled fields and picture; the side covers and the fixing
 * pass through keepHingesFree first. Panel styles keep their values in m_StyleData, while a frame
 * door takes its design from a dialog of its own.
 */
#include "kivedit/carcass/doors/hinged_door_dialog.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/doors/reference_dialog.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace {

enum HingedDoorId {
    kDoorWidth = 1011,
    kDoorHeight = 1003,
    kDoorStyle = 1022,
    kOptions = 1036,
    kFixing = 1181,
    kDirection = 1110,
    kUpCover = 1109,
    kDownCover = 1053,
    kLeftCover = 1054,
    kRightCover = 1055,
    kLeafGap = 1057,
    kIndent = 1031,
    kPicture = 1034,
};

// Settings hold the place of a door's style in the list: plain, those with a handle, and among them this one.
constexpr int kFrameDoor = 4;

// Place 0 is the plain panel, 1 to 3 are handle styles, 4 is the frame door, and the remaining
// handle styles follow from 5. boardStyle undoes this shift, so the two must change together.
QStringList doorNames() {
    QStringList names = QStringList("方板") + styleNames(kHandleDoors);
    names.insert(kFrameDoor, "玻璃框架門");
    return names;
}

int coverAtHinges(int direction) {
    static constexpr int byDirection[] = {kLeftCover, kRightCover, kLeftCover, kUpCover, kDownCover};
    // The table follows the entries of the direction list, where the double door stands third and
    // counts as hinged on the left. No selection, -1, is treated as the first entry.
    return byDirection[std::max(direction, 0)];
}

} // namespace

CRotateDoorDlg::CRotateDoorDlg(const Opening& opening) : RememberingDialog(138, "旋轉門"), opening(opening) {
    m_StyleData.ReadDataFromFile();
    m_FrameDoor = m_Style3Dlg.design();
    const auto changed = [this] { showConsequences(); };
    // The handler gets the id of its own field, so that keepHingesFree can tell whether the cover
    // just edited is the one at the hinges.
    const auto sideCover = [this](int id, double& value) {
        return edit(id, value).onChange([this, id] { keepHingesFree(id); });
    };
    const Control kinds = column(
        row(label("門樣式"), choice(kDoorStyle, m_DoorStyle, doorNames()).onChange(changed),
            button(kOptions, "選項...", [this] { editStyle(); })),
        label(kPaneNote, kPaneText),
        row(label("安裝方式"), choice(kFixing, m_PosStyle, {"嵌門", "掩門", "半掩門"}).onChange([this] {
            keepHingesFree(coverAtHinges(index(kDirection)));
        })),
        row(label("開向"),
            choice(kDirection, m_open_dir, {"左開", "右開", "雙開", "上翻", "下翻"}).onChange(changed)));
    const Control place =
        group("位置 (負值為間隙)",
              row(label("上掩"), edit(kUpCover, covers.up).onChange(changed), label("下掩"),
                  edit(kDownCover, covers.down).onChange(changed)),
              row(label("左掩"), sideCover(kLeftCover, covers.left), label("右掩"),
                  sideCover(kRightCover, covers.right)),
              row(label("門板間隙"), edit(kLeafGap, m_face_clear).tip("雙開門的兩門板間隙").onChange(changed),
                  label("左縮進"), edit(kIndent, m_left_in).tip("門相對于門左板的縮進")));
    const Control sizes = group("門板尺寸",
                                row(label("寬(L)"), edit(kDoorWidth, m_L).readOnly(), label("高(W)"),
                                    edit(kDoorHeight, m_W).readOnly()),
                                row(label("厚(H)"), pieceSize(edit(1004, m_H))));
    columns(picture(kPicture, editPicture(262)), column(kinds, place, sizes));
    // The bare name would mean the constructor's parameter, which the lambda doesn't capture, so
    // the member is named through this.
    buttons(button(1002, "參考數據", [this] { CDrawerRefDataDlg(this->opening.referenceTexts()).exec(); }),
            ok("確認"), cancel("取消"), help("CRotateDoorDlg"));
}

// Width and height are left out because they follow from the opening and the covers. The texts are
// the keys of the stored values, so renaming one loses what was saved under it.
Remembered CRotateDoorDlg::remembered() {
    return {"CRotateDoorDlg",
            {{"m_H", m_H},
             {"m_DoorStyle", m_DoorStyle},
             {"m_down_cover", covers.down},
             {"m_left_cover", covers.left},
             {"m_right_cover", covers.right},
             {"m_up_cover", covers.up},
             {"m_open_dir", m_open_dir},
             {"m_PosStyle", m_PosStyle},
             {"m_face_clear", m_face_clear},
             {"m_left_in", m_left_in}}};
}

void CRotateDoorDlg::onInit() {
    RememberingDialog::onInit();
    for (int id : {kDoorStyle, kFixing, kDirection}) {
        if (index(id) < 0) // the settings named no entry
            setIndex(id, 0);
    }
    // Runs after the lists have a valid entry, since the fixing and the direction decide which
    // cover is checked. It also fills in the sizes for the first time.
    keepHingesFree(coverAtHinges(index(kDirection)));
}

// An inset door can't lie over the board that it is hinged to.
void CRotateDoorDlg::keepHingesFree(int cover) {
    // Fixing 0 is the inset door. A cover of 18 at its hinge side becomes -1, a gap of 1; covers
    // on the other sides are left as entered.
    if (index(kFixing) == 0 && cover == coverAtHinges(index(kDirection)) && number(cover) > 0)
        setNumber(cover, -1);
    showConsequences();
}

void CRotateDoorDlg::showConsequences() {
    // Corrected before the width is worked out, because the gap enters into it.
    if (number(kLeafGap) < 0)
        setNumber(kLeafGap, 2);
    const bool twoLeaves = index(kDirection) == Double;
    // Covers add to the opening and gaps are negative covers. A clear width of 800 with -1 on both
    // sides gives 798, and two leaves with a gap of 2 get (798 - 2) / 2 = 398 each.
    const double width = opening.clearWidth() + number(kLeftCover) + number(kRightCover);
    setNumber(kDoorWidth, twoLeaves ? (width - number(kLeafGap)) / 2 : width, 1);
    setNumber(kDoorHeight, opening.clearHeight() + number(kUpCover) + number(kDownCover), 1);
    enable(kLeafGap, twoLeaves);
    // An indent makes sense only for a door that lies over none of the boards, so one positive
    // cover disables it.
    enable(kIndent,
           std::max({number(kUpCover), number(kDownCover), number(kLeftCover), number(kRightCover)}) <= 0);
    enable(kOptions, index(kDoorStyle) != 0);
    setVisible(kPaneNote, hasPane(text(kDoorStyle)));
    setPixmap(kPicture, editPicture(262, {text(kFixing), text(kDirection)}));
}

void CRotateDoorDlg::editStyle() {
    // Brings the fields into the members first, as the style dialog is given the current sizes. If
    // that fails, no dialog opens.
    if (!updateData())
        return;
    if (!isFrameDoor())
        kiv_GetBdStyleData(text(kDoorStyle), m_L, m_W, m_H, m_StyleData);
    else if (m_Style3Dlg.exec() == OK)
        m_FrameDoor = m_Style3Dlg.design();
}

Kiv::Board_Style CRotateDoorDlg::boardStyle() const {
    // Style 3 gives place 2 and style 5 gives place 3, stepping over the frame door at 4. The
    // plain panel gives -1 and so falls back to the rectangle. Ask isFrameDoor first, because 4
    // itself would give a handle style.
    const int place = m_DoorStyle < kFrameDoor ? m_DoorStyle - 1 : m_DoorStyle - 2;
    return stylesIn(kHandleDoors).value(place, Kiv::Board_Style::Rectangle);
}

bool CRotateDoorDlg::isFrameDoor() const { return m_DoorStyle == kFrameDoor; }

Kiv::DoorOpenStyle CRotateDoorDlg::openStyle() const {
    using S = Kiv::DoorOpenStyle;
    // The list has the double door at place 2, which the enum lacks, so a table is needed instead
    // of adding 1. It holds five entries, and onInit sees to it that one is selected.
    static constexpr S sides[] = {S::Left, S::Right, S::Left, S::Up, S::Down};
    return sides[m_open_dir];
}
