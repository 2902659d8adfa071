#include "kivcabinet/editor/run_editor_dialog.h"

#include "kivadd/shell/field_range.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/editor/run_preview.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivcabinet/model/help_button.h"
#include "kivcabinet/model/run_geometry.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/products/product_browser.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

#include <QGuiApplication>
#include <QWidget>

namespace {

enum MenuId {
    Add = 40001,
    Insert = 40010,
    Modify = 40009,
    Delete = 40004,
    Model = 40011,
    Accessories = 32771,
    PriceFactor = 32772
};

constexpr QSize kPreviewSize(640, 480);

int lastCellKind = CabinetCell::Boards;

QString fileNameOf(const QString& path) {
    const qsizetype separator = std::max(path.lastIndexOf('/'), path.lastIndexOf('\\'));
    return separator > 0 ? path.mid(separator + 1) : QString();
}

QString kindText(const CabinetCell& cell) {
    switch (cell.kind) {
    case CabinetCell::Empty:
        return "空單元";
    case CabinetCell::Standard:
        return "標准單元\n" + fileNameOf(cell.drawing);
    case CabinetCell::Parametric:
        return "參數化單元\n" + cell.unitType + "  " + cell.unitName;
    default:
        return "系統默認單元";
    }
}

QString cellText(const CabinetCell& cell) {
    return kindText(cell) +
           QString("\n%1 x %2 x %3")
               .arg(kiv_FtoS(cell.width, 1), kiv_FtoS(cell.depth, 1), kiv_FtoS(cell.height, 1));
}

// The quotation can't tell them apart.
void tellOfSharedModel(const CabinetCell& cell) {
    const std::vector<QuotationData> products = cabinetProducts(cell.productCode, cell.model);
    if (cell.kind != CabinetCell::Empty && products.size() > 1)
        tell(QString("有 %1 個產品的編碼和型號都相同, 報價只按其中第一個 \"%2\" 計算.")
                 .arg(QString::number(products.size()), products.front().name));
}

} // namespace

CCabinetSetDlg::CCabinetSetDlg(GroundKitchenCabinet& run, Form form, const KitchenCabinet* before)
    : CCabinetSetDlg(run, form, before, {run.footHeight, run.details.dingban}) {}

CCabinetSetDlg::CCabinetSetDlg(WallKitchenCabinet& run, Form form, const KitchenCabinet* before)
    : CCabinetSetDlg(run, form, before, {.base = run.topElevation}) {}

CCabinetSetDlg::CCabinetSetDlg(KitchenCabinet& run, Form form, const KitchenCabinet* before,
                               RunHeights heights)
    : Dialog(439, "櫥柜"), run(run), before(before ? *before : run), form(form), heights(heights) {
    this->heights.twoSides = 2 * run.details.pangban;
    this->heights.floorAndTop = run.details.diban + run.details.jiegouban;
    const Control preview = picture(Preview, kPreviewSize.width(), kPreviewSize.height())
                                .name("預覽")
                                .onPaint([this](QPainter& painter, QSize) {
                                    RunPreview(this->run, kPreviewSize).paint(painter, current);
                                })
                                .onMouse([this](Mouse button, QPoint at) { onPreviewClicked(button, at); });
    columns(preview, column(depthGroup(), cornerGroup(),
                            group("當前單元信息", row(label(CellText, {}).width(200).height(80))),
                            label("左鍵: 選擇段或單元\n右鍵: 單元的菜單")));
    buttons(button(Back, "上一步 (&P)", [this] { endDialog(BACK); }), ok("完成"), cancel(),
            kitchenHelp(*this, "CCabinetSetDlg"));
}

// The preview follows every key, but half a number must not cost any cells: the lengths are checked when the
// user leaves the edit. A question would swallow a click, so then what was clicked on asks.
Control CCabinetSetDlg::depthGroup() {
    QStringList numbers;
    for (size_t i = 1; i <= run.depths.size(); i++)
        numbers << QString::number(i);
    const auto check = [this] { checkTypedDepth(); };
    const auto checkUnlessClicking = [check] {
        if (QGuiApplication::mouseButtons() == Qt::NoButton)
            check();
    };
    const Control segment = choice(Segments, numbers).onAnyChange([this] { showSegment(); }).onChange(check);
    const Control depth = edit(Depth)
                              .name("深度")
                              .width(80)
                              .onAnyChange([this] { takeDepth(); })
                              .onChange([this] { depthTyped = true; })
                              .onFocusLost(checkUnlessClicking);
    return group(CellDialogPlace, "柜體深度", row(label("段"), segment, depth));
}

Control CCabinetSetDlg::cornerGroup() {
    QStringList places;
    for (size_t i = 1; i <= run.corners.size(); i++)
        places << QString("%1和%2之間").arg(i).arg(i + 1);
    const auto kindButton = [this](Id id, const QString& text, int kind) {
        return radio(id, text, cornerKind).onChange([this, kind] { setCornerKind(kind); });
    };
    const auto takeWidth = [this] { run.corners[index(Corners)].width = number(CornerWidth); };
    using Corner = tagKitchenCabinetCorner;
    return group("轉角設置",
                 row(label("轉角"), choice(Corners, places).onAnyChange([this] { showCorner(); })),
                 row(kindButton(LeftEmpty, "轉角處為空", Corner::LeftEmpty)),
                 row(kindButton(EarlierRunsThrough, "前段跨后段", Corner::EarlierRunsThrough)),
                 row(kindButton(LaterRunsThrough, "后段跨前段", Corner::LaterRunsThrough)),
                 row(kindButton(Diagonal, "斜角柜", Corner::Diagonal).hidden()),
                 row(label(CornerWidthLabel, "角柜寬").hidden(),
                     edit(CornerWidth).width(80).onChange(takeWidth).hidden()));
}

void CCabinetSetDlg::onInit() {
    for (const Id id : {Back, Depth, CornerWidth})
        enable(id, form == Design);
    for (const Id id : {Corners, LeftEmpty, EarlierRunsThrough, LaterRunsThrough, Diagonal})
        enable(id, form == Design && !run.corners.empty());
    setIndex(Segments, 0);
    setIndex(Corners, 0);
    checkLengths(); // the board details may have changed
}

void CCabinetSetDlg::onOk() {
    if (!fitsNumber("深度", text(Depth)))
        return focus(Depth);
    if (form == Design && depthTyped && !overfullSegments(run).empty())
        return checkLengths(); // the user is to see what is left before it is built
    const auto refuse = [](const QString& reason, int segment) {
        messageBox(reason.arg(segment + 1), Buttons::Ok, Icon::Stop, "錯誤信息");
    };
    if (const int bare = firstSegmentWithoutCells(run); bare >= 0)
        refuse("第%1段柜體中無任何柜單元!", bare);
    else if (const int behind = firstSegmentBehindTheWall(run); behind >= 0 && form == Design)
        refuse("第%1段柜體深度不能小于零!", behind);
    else if (const CabinetCell* small = cellTooSmall(); small && form == Design)
        refuse("第%1段柜體的單元太小, 放不下它的板件!", small->segment);
    else if (const auto blocked = segmentsInEachOther(run); blocked && form == Design)
        refuse("第%1段的柜單元太長, 伸進了第" + QString::number(blocked->second + 1) + "段! 請改小或刪除.",
               blocked->first);
    else
        endDialog(OK);
}

// The board details may have grown since the cell was made.
const CabinetCell* CCabinetSetDlg::cellTooSmall() const {
    const auto small = std::ranges::find_if_not(
        run.cells, [this](const CabinetCell& cell) { return heights.holdsItsBoards(cell); });
    return small == run.cells.end() ? nullptr : &*small;
}

void CCabinetSetDlg::refresh() {
    layOutCells(run);
    setText(CellText, current.cell < 0 ? "沒有選擇任何單元!" : cellText(run.cells[current.cell]));
    repaint(Preview);
}

// After whatever changes a length.
void CCabinetSetDlg::checkLengths() {
    depthTyped = false;
    refresh();
    if (form == AssignModels)
        return;
    askAboutExcess();
    warnOfBlockedUnits();
}

void CCabinetSetDlg::askAboutExcess() {
    const std::vector<int> overfull = overfullSegments(run);
    if (overfull.empty())
        return;
    QStringList numbers;
    for (const int segment : overfull)
        numbers << QString::number(segment + 1);
    const QString question = "第 %1 段的柜單元長度超出! \n\n是否需要自動截斷柜單元或減少單元數目?";
    if (messageBox(question.arg(numbers.join(", ")), Buttons::YesNo, Icon::Question, "警告") != Answer::Yes)
        return;
    const size_t cellsBefore = run.cells.size();
    for (const int segment : overfull)
        truncateCells(run, segment);
    if (run.cells.size() != cellsBefore)
        current.cell = -1;
    refresh();
}

// Only a cell of boards leaves its doors the room that a corner asks for.
void CCabinetSetDlg::warnOfBlockedUnits() {
    const std::vector<CellFront> fronts = closedFronts(run);
    std::vector<int> blocked;
    for (int i = 0; i < std::ssize(fronts); i++)
        if (run.cells[i].isLibraryUnit() && !fronts[i].isOpen())
            blocked.push_back(i);
    const int known = std::exchange(blockedUnits, int(blocked.size()));
    if (blockedUnits > known)
        messageBox(QString("第%1段轉角處的標准單元或參數化單元, 門會被另一段擋住!\n\n"
                           "請改用系統缺省單元, 或在轉角處留出空單元.")
                       .arg(run.cells[blocked.back()].segment + 1),
                   Buttons::Ok, Icon::Warning, "警告");
}

void CCabinetSetDlg::checkTypedDepth() {
    if (depthTyped && isOpen() && isNumberOrEmpty(text(Depth)))
        checkLengths();
}

void CCabinetSetDlg::showSegment() {
    fitsNumber("深度", text(Depth)); // a last word about a text that goes now
    if (const int segment = index(Segments); segment >= 0)
        setText(Depth, fixedText(run.depths[segment], 1));
}

void CCabinetSetDlg::takeDepth() {
    current.segment = index(Segments);
    if (current.segment >= 0)
        setSegmentDepth(run, current.segment, number(Depth));
    refresh();
}

void CCabinetSetDlg::showCorner() {
    if (index(Corners) < 0)
        return;
    const tagKitchenCabinetCorner& corner = run.corners[index(Corners)];
    cornerKind = corner.kind;
    updateData(false);
    setText(CornerWidth, fixedText(corner.width, 1));
    for (const Id id : {CornerWidthLabel, CornerWidth})
        setVisible(id, corner.kind == tagKitchenCabinetCorner::Diagonal);
}

void CCabinetSetDlg::setCornerKind(int kind) {
    run.corners[index(Corners)].kind = kind;
    showCorner();
    checkLengths();
}

void CCabinetSetDlg::onPreviewClicked(Mouse button, QPoint at) {
    checkTypedDepth();
    if (button == Mouse::Right)
        offerMenu();
    else
        pick(at);
}

void CCabinetSetDlg::pick(QPoint at) {
    const RunSelection picked = RunPreview(run, kPreviewSize).pick(at);
    current.cell = picked.cell;
    if (picked.segment >= 0)
        setIndex(Segments, picked.segment);
    refresh();
}

void CCabinetSetDlg::offerMenu() {
    const bool onSegment = current.segment >= 0 && hasDepth(run, current.segment),
               onCell = onSegment && current.cell >= 0;
    const bool designing = form == Design;
    switch (popupMenu({{Add, "添加", designing && onSegment},
                       {Insert, "插入", designing && onCell},
                       {Modify, "修改", designing && onCell},
                       {Delete, "刪除", designing && onCell},
                       {},
                       {Model, "指定型號", onCell},
                       {Accessories, "選擇配件", false},
                       {},
                       {PriceFactor, "價格系數", onCell}})) {
    case Add:
        return addCell(int(run.cells.size()));
    case Insert:
        return addCell(current.cell);
    case Modify:
        return modifyCell();
    case Delete:
        return deleteCell();
    case Model:
        return assignModel();
    case PriceFactor:
        return askForPriceFactor();
    }
}

void CCabinetSetDlg::addCell(int place) {
    constexpr double kLeastRoom = 0.1;
    const double room = freeLength(run, current.segment);
    if (room < kLeastRoom) {
        messageBox(QString("第%1段無多余空間安排新的柜單元.").arg(current.segment + 1), Buttons::Ok,
                   Icon::Information, "警告");
        return;
    }
    CabinetCell proposed;
    proposed.topStyle = run.kind == KitchenCabinet::Wall ? CabinetCell::ClosedTop : CabinetCell::OpenTop;
    proposed.kind = room < kNarrowestCabinet ? CabinetCell::Empty : lastCellKind;
    proposed.width = std::min(proposed.width, room);
    KitchenCabinet planned = run;
    insertCell(planned, current.segment, place, std::move(proposed));
    layOutCells(planned);
    if (const auto cell = askForCell(planned.cells[place], true, room)) {
        insertCell(run, current.segment, place, *cell);
        current.cell = place;
        checkLengths();
    }
}

void CCabinetSetDlg::modifyCell() {
    CabinetCell& cell = run.cells[current.cell];
    if (const auto changed = askForCell(cell, false, freeLength(run, cell.segment) + cell.width)) {
        tellOfFactor(cell, *changed);
        cell = *changed;
        checkLengths();
    }
}

std::optional<CabinetCell> CCabinetSetDlg::askForCell(const CabinetCell& cell, bool isNew, double maxWidth) {
    heights.highestWorktop = highestWorktop(run, cell);
    CCabCellDlg dialog(cell, isNew, maxWidth, heights);
    dialog.moveTo(widget(CellDialogPlace)->mapToGlobal(QPoint())); // the preview stays in sight
    setVisible(Back, false);
    const bool confirmed = dialog.exec() == OK;
    setVisible(Back, true);
    if (!confirmed)
        return {};
    lastCellKind = dialog.cell.kind;
    if (dialog.cell.model != cell.model || dialog.cell.productCode != cell.productCode)
        tellOfSharedModel(dialog.cell);
    return dialog.cell;
}

void CCabinetSetDlg::deleteCell() {
    if (!askYesNo("確定要刪除當前柜單元嗎?"))
        return;
    run.cells.erase(run.cells.begin() + std::exchange(current.cell, -1));
    checkLengths();
}

void CCabinetSetDlg::assignModel() {
    CabinetCell& cell = run.cells[current.cell];
    if (QuotationData product; kiv_SelectCabQuoData(cell.productCode, cell.model, product)) {
        const CabinetCell before = cell;
        cell.productCode = product.cpbm;
        cell.model = product.type;
        tellOfFactor(before, cell);
        tellOfSharedModel(cell);
        refresh();
    }
}

void CCabinetSetDlg::askForPriceFactor() {
    double& factor = run.cells[current.cell].priceFactor;
    for (double asked = factor; askNumber("價格系數", "系數:", asked, 5);) {
        if (asked >= 0) {
            factor = asked;
            return;
        }
        messageBox("價格系數不能小于零。");
    }
}
