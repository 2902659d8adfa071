#include "kivadd/model/board/furniture_board.h"

#include "kivadd/material/material_dialogs.h"
#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/specs_dialog.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/one_line.h"

#include <algorithm>
#include <numbers>

// What FurnitureBoard adds to the list of a part. Older releases wrote less of it, or nothing.
static const QString ownItems = "FurnitureBoard";
constexpr int versionWithSpecs = 2, versionWithPrimitives = 3;

FurnitureBoard::FurnitureBoard() {
    name = "板";
    layer = "Board";
    L = W = 1000;
    H = 18;
}

FurnitureBoard::~FurnitureBoard() = default;

void FurnitureBoard::storeFrontEdge(int edge) {
    frontEdge = edge;
    alsoStore("frontEdge", {XCode::Short, &frontEdge}, Sight::Unseen, Written::IfChanged);
}

void FurnitureBoard::setDesign(const BoardDesign& design) {
    BoardMakeup::operator=(design);
    SetName(design.name, false);
    SetPartNo(design.partNo, false);
}

bool FurnitureBoard::SetDimension(double length, double width, double thickness) {
    L = length, W = width, H = thickness;
    return true;
}

bool FurnitureBoard::GetDimension(double& length, double& width, double& thickness) const {
    length = L, width = W, thickness = H;
    return true;
}

void FurnitureBoard::SetFourPoints(const AcGePoint3d& origin, const AcGePoint3d& lengthEnd,
                                   const AcGePoint3d& widthEnd, const AcGePoint3d& thicknessPoint) {
    p0 = origin, p1 = lengthEnd, p2 = widthEnd, p3 = thicknessPoint;
}

bool FurnitureBoard::GetFourPoints(AcGePoint3d& origin, AcGePoint3d& lengthEnd, AcGePoint3d& widthEnd,
                                   AcGePoint3d& thicknessPoint) const {
    origin = p0, lengthEnd = p1, widthEnd = p2, thicknessPoint = p3;
    return true;
}

void FurnitureBoard::GetVector3d(AcGeVector3d& ex, AcGeVector3d& ey, AcGeVector3d& ez) const {
    ex = BoardFrame::length(), ey = BoardFrame::width(), ez = BoardFrame::thickness();
}

void FurnitureBoard::GetNetDim(double& length, double& width) {
    double w1 = 0, w2 = 0, w3 = 0, w4 = 0;
    GetFourSealWidth(w1, w2, w3, w4);
    length = L - w2 - w4;
    width = W - w1 - w3;
}

// "WxLxH" with the sizes in place of the letters; empty unless there are three parts.
static QString evaluateSpecs(const QString& expression, const QString& l, const QString& w,
                             const QString& h) {
    QStringList parts;
    kiv_StringDivide(expression, 'x', parts);
    if (parts.size() != 3)
        return {};
    for (QString& part : parts)
        part = part == "L" ? l : part == "W" ? w : part == "H" ? h : part;
    return parts.join('x');
}

static bool hasGrainAt(const FurnitureBoard& board, std::initializer_list<int> quarterTurns) {
    constexpr double sameAngle = 0.1;
    return board.tmarkOn && std::ranges::any_of(quarterTurns, [&](int turns) {
               return std::abs(board.tmark.angle - turns * std::numbers::pi / 2) < sameAngle;
           });
}

bool FurnitureBoard::hasGrainAlongLength() const { return hasGrainAt(*this, {0, 2, 4}); }
bool FurnitureBoard::hasGrainAlongWidth() const { return hasGrainAt(*this, {1, 3}); }

QString FurnitureBoard::GetSpecs() {
    if (const int all = systemParameters().AllBdSpecsType; all >= 1 && all <= 5) {
        specsMode = all - 1;
        specsText.clear();
    }
    const QString l = kiv_FtoS(L, 1), w = kiv_FtoS(W, 1), h = kiv_FtoS(H, 1);
    bool widthFirst = false;
    switch (specsMode) {
    case CBdSpecsTypeDlg::GrainFirst:
        widthFirst = hasGrainAlongWidth();
        break;
    case CBdSpecsTypeDlg::GrainSecond:
        widthFirst = hasGrainAlongLength();
        break;
    case CBdSpecsTypeDlg::LongerFirst:
        widthFirst = L < W;
        break;
    case CBdSpecsTypeDlg::ShorterFirst:
        widthFirst = L > W;
        break;
    case CBdSpecsTypeDlg::Expression:
        if (const QString text = evaluateSpecs(specsText, l, w, h); !text.isEmpty())
            return text;
        break;
    case CBdSpecsTypeDlg::Direct:
        return specsText;
    }
    return (widthFirst ? QStringList{w, l, h} : QStringList{l, w, h}).join('x');
}

void FurnitureBoard::SetMobileAxis(Kiv::MobileStyle style, const AcGePoint3d& point1,
                                   const AcGePoint3d& point2) {
    constexpr double pivotDistance = 100;
    mobileStyle = style, axis1 = point1, axis2 = point2;
    pivot = axis1 + (axis2 - axis1).perpVector() * pivotDistance;
    shift = 0;
    frameOfAxis = *this;
}

void FurnitureBoard::GetMobileAxis(Kiv::MobileStyle& style, AcGePoint3d& point1, AcGePoint3d& point2) const {
    style = mobileStyle, point1 = axis1, point2 = axis2;
}

void FurnitureBoard::GetStyleLineId(AcDbObjectId& line) { line = drawHidden(outline()); }

bool FurnitureBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

void FurnitureBoard::SetRectangle(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) const {
    points = {{0, 0, 0}, {L, 0, 0}, {L, W, 0}, {0, W, 0}, {0, 0, 0}};
    corners.assign(points.size(), true);
}

bool FurnitureBoard::GetRandomContourVertex(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool FurnitureBoard::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) { return false; }

double FurnitureBoard::GetExtentVolume() {
    messageBox("not complete!");
    return 0;
}

bool FurnitureBoard::GetBdCompositeMaterial(QString&, int, int) {
    messageBox("not complete!");
    return false;
}

void FurnitureBoard::GetAsseArray(std::vector<tagDetailItem>& fittings,
                                  std::vector<tagDetailItem>& purchased) {
    fittings.clear();
    purchased.clear();
}

bool FurnitureBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    int edgeVersion = 0, materialVersion = 0;
    return FromObjectId(entity, rest, edgeVersion, materialVersion);
}

bool FurnitureBoard::FromObjectId(AcDbObjectId entity, XDataReader& rest, int& edgeVersion,
                                  int& materialVersion) {
    edgeVersion = materialVersion = 1;
    if (!FurniturePart::FromObjectId(entity, rest) || rest.atEnd())
        return false;
    tidyNames();
    if (sameText(XDataReader(rest).text(), ownItems)) {
        if (!readItems(rest, *this))
            return false;
        specsText = onOneLine(specsText).trimmed().left(SpecsWidth);
        ExtractPrimBaseLine();
    }
    const AcDbObjectPointer<AcDbEntity> object(entity);
    if (object->hasXData("BOARD_EDGE")) {
        XDataReader edges(object->xData("BOARD_EDGE"));
        edges.skip();
        edgeVersion = edges.integer();
        if (!EdgeReadXData(edges, edgeVersion))
            return false;
    }
    if (object->hasXData("BOARD_MATERIAL")) {
        XDataReader materials(object->xData("BOARD_MATERIAL"));
        materials.skip();
        materialVersion = materials.integer();
        if (!MatReadXdata(materials, materialVersion))
            return false;
    }
    return true;
}

void FurnitureBoard::exchange(ItemExchange& items) {
    items.passing(ownItems);
    const int version = items.passing(versionWithPrimitives);
    items(matStyle);
    if (version >= versionWithSpecs)
        items.unseen(specsMode, specsText);
    if (version < versionWithPrimitives)
        return;
    items.unseen(baseEdgeL, baseEdgeW);
    items.records(primitives);
}

ResbufList FurnitureBoard::PrepareXData() const { return storeItems(FurniturePart::PrepareXData(), *this); }

static void changeMaterialKind(FurnitureBoard& board) {
    CBoardMatTypeDlg dialog;
    dialog.matStyle = int(board.matStyle);
    if (dialog.exec() != Dialog::OK)
        return;
    board.matStyle = Kiv::Board_MatStyle(dialog.matStyle);
    board.Rebuild();
}

static void changeSpecsMode(FurnitureBoard& board) {
    CBdSpecsTypeDlg dialog;
    dialog.mode = board.specsMode;
    dialog.specs = board.specsText;
    if (dialog.exec() != Dialog::OK)
        return;
    board.specsMode = dialog.mode;
    board.specsText = dialog.specs.left(FurnitureBoard::SpecsWidth);
    board.RebuildData();
}

std::vector<AttributeRow> FurnitureBoard::attributeRows() {
    std::vector<AttributeRow> rows = FurniturePart::attributeRows();
    const auto exchange = [this](int& edge, int a, int b) {
        edge = edge == a ? b : a;
        RebuildData();
    };
    const QString shownOfSolids = Is2dBoard() ? kNotShown : "EED";
    rows.insert(
        rows.end(),
        {{kMaterialKindRow, kBoardMaterialKinds.value(int(matStyle)), shownOfSolids,
          [this] { changeMaterialKind(*this); }, [this](FurnitureBoard& to) { to.matStyle = matStyle; }},
         {"規格模式", CBdSpecsTypeDlg::modeNames.value(specsMode), shownOfSolids,
          [this] { changeSpecsMode(*this); },
          [this](FurnitureBoard& to) { to.specsMode = specsMode, to.specsText = specsText; }},
         {"L向加工基准邊", "", kNotShown, [=, this] { exchange(baseEdgeL, 2, 4); },
          [this](FurnitureBoard& to) { to.baseEdgeL = baseEdgeL; }},
         {"W向加工基准邊", "", kNotShown, [=, this] { exchange(baseEdgeW, 1, 3); },
          [this](FurnitureBoard& to) { to.baseEdgeW = baseEdgeW; }}});
    return rows;
}

void FurnitureBoard::GrDraw_PosFace(bool show) {
    constexpr int frameColour = 5, arrowColour = 3;
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const AcGeVector3d length = ex * L, width = ey * W;
    const AcGePoint3d corner = p0 + ez * H;
    kiv_GR_Draw(LineChain::Joined, {corner, corner + length, corner + length + width, corner + width, corner},
                show ? frameColour : 0);

    const double size = systemParameters().Arrow_Size, whole = size * 5 / 3;
    const AcGePoint3d middle = corner + (length + width) / 2, tip = middle + ez * whole;
    const AcGePoint3d neck = middle + ez * size;
    const AcGeVector3d x = ex * (size / 6), y = ey * (size / 6);
    drawMark({middle, whole}, LineChain::Pairs,
             {middle, tip, tip, neck + x, tip, neck - x, tip, neck + y, tip, neck - y, neck + x, neck - x,
              neck + y, neck - y},
             show ? arrowColour : 0);
}

// The figures 1 to 4 as strokes within a square from (0, 0) to (1, 1), two points a stroke.
static const std::vector<AcGePoint2d> figures[] = {
    {{0.5, 0}, {0.5, 1}, {0.5, 1}, {0.2, 0.75}},
    {{0, 1}, {1, 1}, {1, 1}, {1, 0.5}, {1, 0.5}, {0, 0.5}, {0, 0.5}, {0, 0}, {0, 0}, {1, 0}},
    {{0, 1}, {1, 1}, {1, 1}, {1, 0}, {1, 0}, {0, 0}, {0, 0.5}, {1, 0.5}},
    {{0.75, 0}, {0.75, 1}, {0.75, 1}, {0, 0.3}, {0, 0.3}, {1, 0.3}},
};

void FurnitureBoard::GrDraw_EdgeNo(bool show) {
    constexpr int colour = 2;
    const double height = systemParameters().EdgeNo_Size, width = 0.68 * height, gap = height / 3;
    const AcGePoint2d corners[] = {{(L - width) / 2, -gap - height},
                                   {L + gap, (W - height) / 2},
                                   {(L - width) / 2, W + gap},
                                   {-gap - width, (W - height) / 2}};
    const AcGePoint3d middles[] = {{L / 2, 0}, {L, W / 2}, {L / 2, W}, {0, W / 2}};
    const AcGeMatrix3d place = toWorld();
    for (size_t edge = 0; edge < std::size(figures); ++edge) {
        std::vector<AcGePoint3d> strokes;
        for (const AcGePoint2d& p : figures[edge])
            strokes.push_back(place *
                              AcGePoint3d{corners[edge].x + p.x * width, corners[edge].y + p.y * height, 0});
        drawWriting({place * middles[edge], height}, strokes, BoardFrame::length(), BoardFrame::width(),
                    show ? colour : 0);
    }
}
