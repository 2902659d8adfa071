#include "kivadd/model/board/general_board_dialog.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/boardshape/style_pictures.h"
#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"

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

Kiv::Board_Style styleOf(int entry) {
    return stylesIn(kPlainBoards).value(entry, Kiv::Board_Style::Rectangle);
}

} // namespace

CGenBoardDlg::CGenBoardDlg() : BoardDesignDialog(162, "通用板") {
    const Control drawing = picture(kPicture, 260, 200).onPaint([this](QPainter& painter, QSize size) {
        paintBoardStyle(painter, size, *styleData.Object(styleOf(index(kStyle))));
    });
    const auto size = [this](int id, double& value) { return pieceSize(edit(id, value)); };
    const auto note = [this](int id) { return [this, id] { typed.insert(id); }; };
    const Control sizes =
        group("外形尺寸", row(label("長(&L)"), size(kLength, L).onChange(note(kLength)).onChange([this] {
                  if (!styleData.Object(styleOf(index(kStyle)))->isRound())
                      return;
                  setText(kWidth, text(kLength));
                  typedSize.replace(0, text(kLength));
              })),
              row(label("寬(&W)"), size(kWidth, W).onChange(note(kWidth))),
              row(label("厚(&H)"), size(kThickness, H)), row(button(kPickSize, "點取長寬>>", [this] {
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
    return styleData.Object(boardStyle())->bandedOutline(L, W, H);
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
    BoardStyle& shape = *styleData.Object(styleOf(index(kStyle)));
    const DrawnStyle* drawn = styleData.Drawn(styleOf(index(kStyle))); // its curve says where the board lies
    const bool hasBands = shape.bands() != BoardOutline::None;
    const bool sizeFromCurve = drawn && hasBands && drawn->SameSize;
    bandsAfterPicking &= drawn && hasBands;
    for (int id : {kLying, kUpright, kAngle})
        enable(id, !drawn);
    enable(kEdges, hasBands);
    enable(kStyleData, hasBands && shape.hasValues()); // those of a section come with its curve
    enable(kPickSize, !sizeFromCurve);
    enable(kLength, !sizeFromCurve);
    enable(kWidth, !sizeFromCurve && !shape.isRound());
    if (!typedSize.isEmpty()) {
        setText(kLength, typedSize[0]);
        setText(kWidth, typedSize[1]);
        typedSize.clear();
    }
    const std::optional<AcGeVector2d> ownSize = shape.ownSize();
    if (ownSize || shape.isRound())
        typedSize = {text(kLength), text(kWidth)};
    if (shape.isRound())
        setText(kWidth, text(kLength));
    if (ownSize) {
        setText(kLength, kiv_FtoS(ownSize->x, 1));
        setText(kWidth, kiv_FtoS(ownSize->y, 1));
    }
    repaint(kPicture);
}
