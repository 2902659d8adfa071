#include "kivadd/model/board/general_board.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/general_board_dialog.h"
#include "kivadd/model/board/other_hand.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/preview.h"
#include "platform/editor/prompts.h"

#include <numbers>

namespace {

constexpr int kLayout = 1;

int nextNumber = 1; // behind the proposed name

void pickSize(CGenBoardDlg& dialog) {
    AcGePoint3d corner, opposite;
    if (acedGetPoint("\n基點：", corner) != RTNORM || acedGetCorner("\n對角點:", corner, opposite) != RTNORM)
        return;
    const double length = asShown(std::abs(opposite.x - corner.x));
    const double width = asShown(std::abs(opposite.y - corner.y));
    if (length > 0 && width > 0) {
        dialog.L = length;
        dialog.W = width;
    }
}

void layOut(GeneralBoard& board, const CGenBoardDlg& dialog, const AcGePoint3d& origin) {
    board.SetDimension(dialog.L, dialog.W, dialog.H);
    board.styleData = dialog.styleData;
    board.setDesign(dialog.design);
    board.style = dialog.boardStyle();

    const double angle = dialog.ang * std::numbers::pi / 180;
    const auto turned = [&](AcGeVector3d v) { return v.rotateBy(angle, AcGeVector3d::kZAxis) * 100; };
    const AcGeVector3d up{0, 0, 100}, along = turned({1, 0, 0});
    if (dialog.vertical)
        board.SetFourPoints(origin, origin + along, origin + up, origin + turned({0, -1, 0}));
    else
        board.SetFourPoints(origin, origin + along, origin + turned({0, 1, 0}), origin + up);
    fitToStyle(board);
}

} // namespace

GeneralBoard::GeneralBoard() {
    name = "普通板";
    lengthCaption = "長";
    widthCaption = "寬";
    layer = "Board";
    storeFrontEdge(kUnknownFront);
}

void GeneralBoard::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    style = newStyle;
    styleData = data;
}

void GeneralBoard::GetSelectStyle(QStringList& names) const {
    Board::GetSelectStyle(names);
    names += styleNames(kHandleDoors);
}

// A mirrored board is read as it is seen from its other face. A door would have its handle at the back there,
// so it is turned round once more: what counts from its one side counts from the other then.
static void turnRound(GeneralBoard& door) {
    door.setFrame(door.withLengthReversed().withThicknessReversed());
    door.sealEdge.ReverseAllDir();
    std::ranges::reverse(door.boardMats);
    mirrorEdgesLengthwise(door);
    door.styleData.Object(door.style)->mirrorLengthwise(door.L);
}

bool GeneralBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    if (!Board::FromObjectId(entity, rest) || rest.atEnd())
        return false;
    rest.skip(2); // class name and layout
    pivot = rest.point();
    shift = rest.real();
    if (mobileStyle == Kiv::MobileStyle::Turns && IsMirrored()) // a mirror image turns the other way round
        shift = -shift;
    // A board that got its handle after it was stored keeps the style's usual values.
    if (hasHandle(style) && !rest.atEnd() && !styleData.Object(style)->ReadxData(rest, style))
        return false;
    if (hasHandle(style) && IsMirrored())
        turnRound(*this);
    return rest.ok();
}

ResbufList GeneralBoard::PrepareXData() const {
    ResbufList list = Board::PrepareXData();
    list.insert(list.end(), {{XCode::Text, "GeneralBoard"},
                             {XCode::Short, kLayout},
                             {XCode::WorldPoint, pivot},
                             {XCode::Real, shift}});
    return hasHandle(style) ? storeItems(std::move(list), *styleData.Object(style)) : list;
}

bool GeneralBoard::GetDataFromDlg() {
    CGenBoardDlg dialog;
    dialog.design.name = name + QString::number(nextNumber);
    dialog.styleData.ReadDataFromFile();
    const bool wasStretched = !dialog.styleData.random.SameSize;
    int result;
    while ((result = dialog.exec()) == CGenBoardDlg::PickSize)
        pickSize(dialog);
    if (result != Dialog::OK)
        return false;
    ++nextNumber;

    const Kiv::Board_Style chosen = dialog.boardStyle();
    const bool isDrawn = chosen == Kiv::Board_Style::Random || chosen == Kiv::Board_Style::RandomSect;
    AcGePoint3d origin;
    if (!isDrawn) {
        const Preview shown([&] {
            GeneralBoard board;
            layOut(board, dialog, {});
            if (chosen == Kiv::Board_Style::Dwg) // whose drawing is asked for later
                board.style = Kiv::Board_Style::Rectangle;
            board.Rebuild();
        });
        if (shown.askPoint("\n基點：", origin) != RTNORM)
            return false;
    }
    layOut(*this, dialog, origin);
    if (!PickShape(false))
        return false;
    if (wasStretched && !dialog.picked && dialog.typed.size() < 2)
        tellOfStretching(*this);
    return finishBands(dialog);
}

std::vector<AttributeRow> GeneralBoard::attributeRows() {
    static const char* const motions[] = {"靜止", "轉動", "滑動"};
    std::vector<AttributeRow> rows = Board::attributeRows();
    insertBefore(
        kMaterialKindRow, rows,
        {{"運動特性", motions[std::clamp(int(mobileStyle), 0, 2)], "EDD", [this] { ModifyMobile(); }}});
    return rows;
}
