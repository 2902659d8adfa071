/*
 * Asks for the mounting, thickness and insertion of a back and shows the size that follows. Width
 * and height are not typed: they are worked out from the caller's base sizes and the depth fields,
 * in disabled fields bound to L and W. The caller therefore sets the base sizes first. With
 * settingsOnly the dialog serves for the insertion alone, and the fields that have no value yet
 * show a placeholder.
 */
#include "kivedit/carcass/backs/back_board_dialog.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"

namespace BackId {
enum {
    Width = 1011,
    Height = 1003,
    Thickness = 1004,
    Inserted = 1066,
    Standing = 1068,
    SetIn = 1018,
    Left = 1122,
    Right = 1181,
    Up = 1124,
    Down = 1123,
    Edges = 1001,
    Information = 1505,
    Picture = 1162
};
}

CBackBdDlg::CBackBdDlg() : BuilderDialog(197, "背板") {
    const auto depth = [this](int id, double& value) {
        return edit(id, value).onChange([this] { showSizes(); });
    };
    const auto style = [this](int id, const QString& text) {
        return radio(id, text, mounting).onChange([this] { showMounting(); });
    };
    row(label("尺寸:"), label("寬"), edit(BackId::Width, L).disabled(), label("高"),
        edit(BackId::Height, W).disabled(), label("厚"), pieceSize(edit(BackId::Thickness, insertion.m_H)));
    columns(picture(BackId::Picture, editPicture(204)),
            column(group("安裝方式及位置",
                         row(style(BackId::Inserted, "嵌入式"), style(BackId::Standing, "落地式")),
                         row(label("縮進[S]:"), edit(BackId::SetIn, m_back)),
                         row(label("左嵌入:"), depth(BackId::Left, insertion.m_left_depth)),
                         row(label("右嵌入:"), depth(BackId::Right, insertion.m_right_depth)),
                         row(label("上嵌入:"), depth(BackId::Up, insertion.m_up_depth)),
                         row(label("下嵌入[Q]:"), depth(BackId::Down, insertion.m_down_depth))),
                   group("插槽單邊余量", row(label("槽深余量"), edit(1125, insertion.m_L_clear)),
                         row(label("槽寬余量"), edit(1127, insertion.m_H_clear)))));
    buttons(edgeButton(BackId::Edges, L, W, insertion.m_H), informationButton(L, W, insertion.m_H),
            ok("確認"), cancel(), help("CBackBdDlg"));
}

Remembered CBackBdDlg::remembered() {
    // The width, the height and the mounting are left out: the first two follow from the opening
    // of the day.
    return {"CBackBdDlg",
            {{"m_H", insertion.m_H},
             {"m_back", m_back},
             {"m_left_depth", insertion.m_left_depth},
             {"m_right_depth", insertion.m_right_depth},
             {"m_up_depth", insertion.m_up_depth},
             {"m_down_depth", insertion.m_down_depth},
             {"m_L_clear", insertion.m_L_clear},
             {"m_H_clear", insertion.m_H_clear}}};
}

void CBackBdDlg::onInit() {
    BuilderDialog::onInit();
    if (!settingsOnly)
        return showSizes();
    // A panel between strips is let in, and its set-in follows from the first strip, so neither
    // can be chosen here.
    for (int id : {BackId::Standing, BackId::SetIn})
        enable(id, false);
    for (int id : {BackId::Edges, BackId::Information})
        setVisible(id, false);
    for (int id : {BackId::Width, BackId::Height, BackId::SetIn})
        setText(id, "待定");
}

void CBackBdDlg::onOk() {
    if (settingsOnly) {
        // The placeholder is no number, and these fields are bound to doubles, so they get a zero
        // before the base class takes over. The zeros do no harm, as the strip layout takes only
        // the insertion from the dialog.
        for (int id : {BackId::Width, BackId::Height, BackId::SetIn})
            setText(id, "0");
    }
    BuilderDialog::onOk();
}

void CBackBdDlg::showMounting() {
    if (settingsOnly)
        return;
    const bool inserted = isChecked(BackId::Inserted);
    // A standing back touches the lower board from behind and has no grooves, so set-in and depths
    // do not apply to it.
    for (int id : {BackId::SetIn, BackId::Left, BackId::Right, BackId::Up, BackId::Down})
        enable(id, inserted);
    setPixmap(BackId::Picture, editPicture(inserted ? 204 : 189));
    showSizes();
}

void CBackBdDlg::showSizes() {
    if (settingsOnly)
        return;
    if (isChecked(BackId::Inserted)) {
        // A clear width of 564 with depths of 3 and 3 gives 570.
        setText(BackId::Width, kiv_FtoS(baseWidth + number(BackId::Left) + number(BackId::Right), 1));
        setText(BackId::Height, kiv_FtoS(baseHeight + number(BackId::Up) + number(BackId::Down), 1));
    } else {
        setNumber(BackId::Width, baseWidth, 1);
        setNumber(BackId::Height, standingHeight, 1);
    }
}
