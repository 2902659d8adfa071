#include "kivadd/model/board/curve_board.h"

#include "kivadd/material/material_dialogs.h"
#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/size_change.h"
#include "kivadd/model/own_group.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/prompts.h"

namespace {

constexpr char kPickPrompt[] = "\n選擇曲線板的中心基線:";

struct CCurveBdDlg : BoardDesignDialog {
    double L = 1000, W = 300, H = 18;

    CCurveBdDlg() : BoardDesignDialog(696, "曲線板") {
        group("外形尺寸", row(label("長(&L)"), edit(1011, L).disabled()),
              row(label("寬(&W)"), pieceSize(edit(1003, W))), row(label("厚(&H)"), pieceSize(edit(1004, H))));
        row(edgeButton(1064, L, W, H).disabled(), informationButton(L, W, H));
        buttons(ok(), cancel(), help("CCurveBdDlg"));
    }

    Remembered remembered() override { return {"CCurveBdDlg", {{"m_W", W}, {"m_H", H}}}; }
};

} // namespace

CurveBoard::CurveBoard() {
    name = kindText = "曲線板";
    colour = 2;
}

bool CurveBoard::GetDataFromDlg() {
    AcDbObjectId line;
    const auto isFit = [this](AcDbObjectId id) { return GetFixCords(id, p0, p1, p2, p3); };
    if (!pickFit(kPickPrompt, line, isFit, "所選的物體不能作中心基線"))
        return false;
    SetBaseLine(line);
    GetLength();

    CCurveBdDlg dialog;
    dialog.L = asShown(L);
    dialog.design = design();
    if (dialog.exec() != Dialog::OK)
        return false;
    SetDimension(L, dialog.W, dialog.H);
    setDesign(dialog.design);
    return true;
}

void CurveBoard::SetBaseLine(AcDbObjectId curve) { baseLine = curveOf(curve); }

bool CurveBoard::CopyBaseLine(AcDbObjectId source, bool isBoard) {
    baseLine = isBoard ? keptLine(source, 1) : curveOf(source);
    return Rebuild();
}

bool CurveBoard::ModifyBaseLine() {
    AcDbObjectId line;
    if (acedEntSel(kPickPrompt, line) != RTNORM || !AcDbObjectPointer<AcDbCurve>(line))
        return false;
    if (CopyBaseLine(line, false))
        return true;
    FromObjectId(id);
    return false;
}

static void resize(CurveBoard& board, CModifyDimDlg::Mode mode, double& size, const AcGePoint3d& axisPoint,
                   const std::array<double, 3>& atOrigin) {
    const auto change = askSize(board, mode, atOrigin);
    if (!change)
        return;
    const AcGeVector3d way = (axisPoint - board.p0).normal() * ((size - change->wanted) * change->atOrigin);
    board.setFrame(board.movedBy(way));
    size = change->wanted;
    if (!board.Rebuild())
        board.FromObjectId(board.id);
    else if (mode == CModifyDimDlg::Thickness)
        board.tellMisfit();
}

void CurveBoard::ModifyW() { resize(*this, CModifyDimDlg::Width, W, p2, {0, 1, 0.5}); }

// The base line is the middle of the thickness.
void CurveBoard::ModifyH() { resize(*this, CModifyDimDlg::Thickness, H, p3, {-0.5, 0.5, 0}); }

bool CurveBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    int edgeVersion = 0, materialVersion = 0;
    if (!FurnitureBoard::FromObjectId(entity, list, edgeVersion, materialVersion) || list.atEnd())
        return false;
    readItems(list, *this);
    if (materialVersion == 1 && !list.atEnd())
        MatReadXdata(list, materialVersion);
    baseLine = keptLine(id, 1);
    GetLength();
    return list.ok();
}

void CurveBoard::exchange(ItemExchange& items) {
    constexpr int kLayout = 1, kUnused = 0;
    items.passing(QString("CurveBoard"));
    items.passing(kLayout);
    items.passing(kUnused);
    items(W, H, p0, p1, p2, p3, mobileStyle, axis1, axis2, pivot);
    items.text(text, TextWidth, XCode::Handle);
    items.as(XCode::Real, shift);
}

ResbufList CurveBoard::PrepareXData() const { return storeItems(FurnitureBoard::PrepareXData(), *this); }

std::vector<ResbufList> CurveBoard::OtherLists() const { return {EdgePrepareXData(), MatPrepareXdata()}; }

bool CurveBoard::Rebuild() {
    if (!FurnitureBoard::Rebuild())
        return false;
    ownGroup(*this); // makes it
    return true;
}

bool CurveBoard::SetDimension(double, double width, double thickness) {
    W = width;
    H = thickness;
    return true;
}

double CurveBoard::CaculateBoundArea() const { return L * W / 1e6; }

bool CurveBoard::GetAreaCircum(double& area, double& circumference) {
    area = CaculateBoundArea();
    circumference = (W + L) * 2 / 1000;
    return true;
}

bool CurveBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    SetRectangle(points, corners);
    return true;
}

bool CurveBoard::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) {
    messageBox("not complete");
    return false;
}

void CurveBoard::GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) {
    if (edges.empty())
        edges = fourEdgesWithoutBand();
}

std::vector<AttributeRow> CurveBoard::attributeRows() {
    std::vector<AttributeRow> rows = FurnitureBoard::attributeRows();
    rowNamed(rows, kPartNoRow).copy = [this](CurveBoard& to) { to.SetPartNo(GetPartNo(), false); };
    const auto copyBaseLine = [this](CurveBoard& to) { to.baseLine = baseLine; };
    const auto extractBaseLine = [this] {
        if (baseLine)
            placeExtracted({drawCurve(*baseLine)});
    };
    insertBefore(
        kMaterialKindRow, rows,
        {{"基線", "", "EEE", [this] { ModifyBaseLine(); }, copyBaseLine, extractBaseLine},
         {"基線長(L)", kiv_FtoS(L, 1), "DDD"},
         {"寬(W)", kiv_FtoS(W, 1), "EED", [this] { ModifyW(); }, [this](CurveBoard& to) { to.W = W; }},
         {"厚(H)", kiv_FtoS(H, 1), "EED", [this] { ModifyH(); }, [this](CurveBoard& to) { to.H = H; }},
         {"封邊樣式", "", "EED", [this] { ModifySealEdge(); },
          [this](CurveBoard& to) { to.SetSealEdgeInfo(sealEdge, false); }},
         {"材料", "", "EED", [this] { GetMaterialInfoFromDlg(); },
          [this](CurveBoard& to) { to.SetMaterial(boardMats, edgeMats); }},
         colourRow(),
         layerRow()});
    return rows;
}

AcDbObjectId kiv_MakeCurveBoard(const QString& name, double width, double thickness, AcDbObjectId baseLine) {
    CurveBoard board;
    board.SetName(name, false);
    board.SetDimension(0, width, thickness);
    board.SetBaseLine(baseLine);
    const bool built = board.GetFixCords(baseLine, board.p0, board.p1, board.p2, board.p3) && board.Rebuild();
    return built ? board.id : AcDbObjectId();
}
