#include "kivcabinet/editor/cell_dialog.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/editor/run_editing.h"
#include "kivcabinet/model/help_button.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivparam/api/param_api.h"
#include "platform/dialogs/messages.h"

#include <map>

namespace {

// In the order of the list.
const QList<int> kKinds = {CabinetCell::Empty, CabinetCell::Standard, CabinetCell::Parametric,
                           CabinetCell::Boards};

constexpr double kTwoDoorsFrom = 500;
constexpr double kWidthTolerance = 0.1; // the maximum is shown with one decimal

std::map<int, CabinetCell> lastCells; // by kind

QString unitText(const CabinetCell& cell) {
    if (cell.kind == CabinetCell::Parametric)
        return cell.unitType + "  " + cell.unitName;
    QString block;
    return kiv_ExtractBlknameFromPathName(cell.drawing, block) ? block : cell.drawing;
}

bool refuse(const QString& reason) {
    messageBox(reason, Buttons::Ok, Icon::Stop);
    return false;
}

} // namespace

double RunHeights::topOf(double cellHeight) const {
    if (worktop <= 0)
        return base;
    const double top = base + cellHeight + worktop;
    return top > highestWorktop ? top - worktop : top;
}

CCabCellDlg::CCabCellDlg(const CabinetCell& given, bool isNew, double maxWidth, RunHeights heights)
    : Dialog(438, "柜單元"), cell(given), isNew(isNew), maxWidth(maxWidth), heights(heights) {
    if (isNew)
        beginAsLastCell();

    const auto choose = [this] {
        if (cell.kind == CabinetCell::Standard)
            chooseStandardUnit();
        else
            chooseParametricUnit();
        onKindChosen();
    };
    const auto showTop = [this, heights] { setText(TopHeight, kiv_FtoS(heights.topOf(number(Height)), 1)); };
    const auto enableSide = [this] { enable(DoorSide, index(DoorStyle) == CabinetCell::OneDoor); };

    group("單元類型",
          row(choice(Kind, {"單元空置", "標准單元", "參數化單元", "系統缺省單元"}).onAnyChange([this] {
              onKindChosen();
          }),
              button(Choose, "選擇...", choose)),
          row(edit(Unit).name("單元").readOnly()));
    row(label(1052, "最大寬度"), label(MaxWidth, kiv_FtoS(maxWidth, 1)));
    row(label(1053, "單元寬度"), edit(Width, cell.width).onAnyChange([this] { onWidthChanged(); }));
    row(label(1054, "單元高度"), edit(Height, cell.height).onAnyChange(showTop));
    row(label("頂部高度"), edit(TopHeight).disabled());
    row(label(DoorStyleLabel, "柜門樣式"),
        choice(DoorStyle, cell.doorStyle, {"無門", "單開門", "雙開門"}).onAnyChange(enableSide));
    row(label(DoorSideLabel, "柜門開向"), choice(DoorSide, cell.doorSide, {"左開", "右開"}));
    buttons(ok(), cancel(), kitchenHelp(*this, "CCabCellDlg"));
}

void CCabCellDlg::beginAsLastCell() {
    const auto last = lastCells.find(cell.kind);
    if (last == lastCells.end())
        return;
    const CabinetCell given = std::exchange(cell, last->second);
    cell.topStyle = given.topStyle; // the last one may have stood in the other kind of run
    cell.doorStyle = given.doorStyle;
    cell.doorSide = given.doorSide;
    cell.priceFactor = given.priceFactor; // not to be seen here, and perhaps another customer's
    cell.accessories = given.accessories;
    if (cell.kind == CabinetCell::Parametric) {
        cell.width = given.width;
        cell.height = given.height;
    }
}

void CCabCellDlg::onInit() {
    setText(Width, kiv_FtoS(cell.width, 1));
    setText(Height, kiv_FtoS(cell.height, 1));
    setIndex(Kind, int(kKinds.indexOf(cell.kind)));
}

void CCabCellDlg::onKindChosen() {
    const int formerKind = std::exchange(cell.kind, kKinds.value(index(Kind), cell.kind));
    if (isNew && cell.kind != formerKind)
        forgetModel(); // the copied unit's
    if (cell.kind != CabinetCell::Standard)
        cell.drawing.clear();
    for (const Id id : {DoorStyleLabel, DoorStyle, DoorSideLabel, DoorSide})
        setVisible(id, cell.kind == CabinetCell::Boards);
    for (const Id id : {Choose, Unit})
        setVisible(id, cell.isLibraryUnit());
    setText(Unit, unitText(cell));
}

// The doors follow the width.
void CCabCellDlg::onWidthChanged() {
    if (maxWidth < kNarrowestCabinet)
        return;
    const double width = number(Width);
    setIndex(DoorStyle, width < 0               ? CabinetCell::NoDoor
                        : width < kTwoDoorsFrom ? CabinetCell::OneDoor
                                                : CabinetCell::TwoDoors);
}

// So that the quotation asks for one.
void CCabCellDlg::forgetModel() {
    cell.model = kNoModel;
    cell.productCode.clear();
}

void CCabCellDlg::chooseStandardUnit() {
    QString path, model, code;
    double width = 0, depth = 0, height = 0;
    if (!kiv_SelectCabDwgFromLib(path, width, depth, height, model, code))
        return;
    cell.drawing = path;
    cell.model = model.isEmpty() && code.isEmpty() ? kNoModel : model; // so that the quotation asks for one
    cell.productCode = code;
    setNumber(Width, width);
    setNumber(Height, height);
}

void CCabCellDlg::chooseParametricUnit() {
    QString type = cell.unitType, name = cell.unitName;
    ParamList chosen;
    kiv_SelectCabFromParamUnitLib(type, name, cell.parameters, chosen);
    if (chosen.empty())
        return;
    if (type != cell.unitType || name != cell.unitName)
        forgetModel();
    cell.unitType = type;
    cell.unitName = name;
    cell.parameters = chosen;
}

bool CCabCellDlg::isAcceptable() {
    if (cell.width > maxWidth + kWidthTolerance || cell.width < 0) {
        focus(Width);
        return refuse(cell.width > maxWidth + kWidthTolerance ? "單元寬度超出" : "單元寬度不能小于零");
    }
    if (cell.height < kSmallestPiece) {
        focus(Height);
        return refuse("單元高度必須大于零");
    }
    if (!heights.holdsItsBoards(cell)) {
        focus(cell.width <= heights.twoSides ? Width : Height);
        return refuse("單元太小, 放不下它的板件");
    }
    if (cell.kind == CabinetCell::Standard && cell.drawing.isEmpty())
        return refuse("未指定柜單元");
    if (cell.kind == CabinetCell::Parametric && cell.unitName.isEmpty() && cell.unitType.isEmpty())
        return refuse("沒有選擇參數化柜單元");
    return true;
}

void CCabCellDlg::onOk() {
    if (!updateData() || !isAcceptable())
        return;
    if (cell.isLibraryUnit())
        lastCells[cell.kind] = cell;
    endDialog(OK);
}
