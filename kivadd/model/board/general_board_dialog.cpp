#include "kivadd/model/board/general_board_dialog.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/boardshape/style_outlines.h"
#include "kivadd/boardshape/style_pictures.h"
#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"

using enum Kiv::Board_Style;

namespace {

enum Id {
    kPicture = 1162,
    kStyle = 1054,
    kStyleData = 1001,
    kLength = 1011,
    kWidth = 1003,
    kThickness = 1004,
    kPickSize = 1088,
    kLying = 1079,
    kUpright = 1080,
    kAngle = 1053,
    kEdges = 1081,
};

Kiv::Board_Style styleOf(int entry) { return stylesIn(kPlainBoards).value(entry, Rectangle); }

} // namespace

CGenBoardDlg::CGenBoardDlg() : BoardDesignDialog(162, "通用板") {
    const Control drawing = picture(kPicture, 260, 200).onPaint([this](QPainter& painter, QSize size) {
        paintBoardStyle(painter, size, *styleData.Object(styleOf(index(kStyle))));
    });
    const auto size = [this](int id, double& value) { return pieceSize(edit(id, value)); };
    const Control sizes =
        group("外形尺寸", row(label("長(&L)"), size(kLength, L).onChange([this] {
                  if (styleOf(index(kStyle)) != Circle)
                      return;
                  setText(kWidth, text(kLength));
                  typedSize.replace(0, text(kLength));
              })),
              row(label("寬(&W)"), size(kWidth, W)), row(label("厚(&H)"), size(kThickness, H)),
              row(button(kPickSize, "點取長寬>>", [this] {
                  if (!updateData())
                      return;
                  remembered().write();
                  picked = true;
                  endDialog(PickSize);
              })));
    columns(drawing,
            column(row(label("樣式(&T)"),
                       choice(kStyle, style, styleNames(kPlainBoards)).onChange([this] { showStyle(); }),
                       button(kStyleData, "樣式數據(&D)",
                              [this] {
                                  if (!updateData())
                                      return;
                                  kiv_GetBdStyleData(text(kStyle), L, W, H, styleData);
                                  showStyle();
                              })),
                   sizes, row(radio(kLying, "平放(&U)", vertical), radio(kUpright, "豎放(&V)", vertical)),
                   row(label("旋轉角(&R)"), edit(kAngle, ang)),
                   row(edgeButton(kEdges, L, W, H), informationButton(L, W, H))));
    buttons(ok(), cancel(), help("CGenBoardDlg"));
}

Kiv::Board_Style CGenBoardDlg::boardStyle() const { return styleOf(style); }

BoardOutline CGenBoardDlg::outline(double L, double W, double H) {
    return outlineForBands(boardStyle(), styleData, L, W, H);
}

Remembered CGenBoardDlg::remembered() {
    return {"CGenBoardDlg",
            {{"m_H", H},
             {"m_L", L},
             {"m_W", W},
             {"m_ang", ang},
             {"m_board_style", style},
             {"m_Vertical", vertical}}};
}

void CGenBoardDlg::onInit() {
    if (picked)
        remembered().readExcept({&L, &W});
    else
        remembered().read();
    if (style < 0 || style >= stylesIn(kPlainBoards).size())
        style = 0;
    vertical = vertical != 0;
    updateData(false);
    typedSize.clear();
    showStyle();
}

void CGenBoardDlg::showStyle() {
    const Kiv::Board_Style shown = styleOf(index(kStyle));
    const bool drawn = shown == Random || shown == RandomSect; // its curve says where the board lies
    const bool sizeFromCurve = shown == Random && styleData.random.SameSize;
    bandsAfterPicking &= shown == Random;
    for (int id : {kLying, kUpright, kAngle})
        enable(id, !drawn);
    enable(kEdges, shown != RandomSect);
    enable(kStyleData, shown != RandomSect && styleData.Object(shown)->hasValues());
    enable(kPickSize, !sizeFromCurve);
    enable(kLength, !sizeFromCurve);
    enable(kWidth, !sizeFromCurve && shown != Circle);
    if (!typedSize.isEmpty()) {
        setText(kLength, typedSize[0]);
        setText(kWidth, typedSize[1]);
        typedSize.clear();
    }
    if (shown == BossDesk || shown == Circle)
        typedSize = {text(kLength), text(kWidth)};
    if (shown == Circle)
        setText(kWidth, text(kLength));
    if (shown == BossDesk) {
        BdSty_BossDesk desk = styleData.bossDesk;
        desk.SetValue(desk.a, desk.b, desk.c, desk.ang);
        setText(kLength, kiv_FtoS(desk.L, 1));
        setText(kWidth, kiv_FtoS(desk.W, 1));
    }
    repaint(kPicture);
}
