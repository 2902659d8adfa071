#include "kivparam/api/param_api.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/accessories/shelf_dowel.h"
#include "kivhardware/accessories/unplaced_fittings.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/dowel.h"
#include "kivparam/dialogs/library_dialog.h"
#include "platform/editor/output.h"

bool kiv_CallParamUnitByDesign(KivParamUnit::CallType caller, Param_Unit& unit) {
    CParamUnitLibDlg dialog(caller);
    dialog.chosen = unit;
    if (dialog.exec() != CParamUnitLibDlg::kBuild)
        return false;
    unit = dialog.chosen;
    return true;
}

void kiv_SelectCabFromParamUnitLib(QString& type, QString& name, const ParamList& present,
                                   std::vector<tagCabParamItem>& chosen) {
    ParamUnitLib library;
    if (!library.ReadData())
        return;
    Param_Unit unit;
    if (library.GetParamUnitByTypeName(type, name, unit) && !present.empty())
        unit.parameters = present;
    if (!kiv_CallParamUnitByDesign(KivParamUnit::CallType::Cabinet, unit))
        return;
    type = unit.type;
    name = unit.name;
    chosen = unit.parameters;
}

static void replaceOrAppend(ParamList& parameters, const tagParamData& given) {
    if (const tagParamData* old = findParam(parameters, given.name))
        parameters[old - parameters.data()] = given;
    else
        parameters.push_back(given);
}

static void setSizes(Param_Unit& unit, const ParamList& sizes) {
    for (const tagParamData& size : sizes)
        setParam(unit.parameters, size.name, size.value);
}

// In a low cabinet a shelf may lie in the top, or above it if the unit was designed for more height.
static void removeShelvesWithoutRoom(const AcDbObjectIdArray& boards, double top, double designedTop) {
    constexpr double kTouching = 0.01;
    struct Lying {
        AcDbObjectId id;
        double low, high;
    };
    std::vector<Lying> shelves;
    double ceiling = top;
    for (AcDbObjectId id : boards) {
        const auto board = openAs<Board>(id);
        if (!board || !board->thickness().isParallelTo(AcGeVector3d::kZAxis))
            continue;
        const auto [low, high] = std::minmax({board->p0.z, board->farCorner().z});
        if (std::abs(high - top) < kTouching)
            ceiling = std::min(ceiling, low);
        else if (low < designedTop)
            shelves.push_back({id, low, high});
    }
    for (Lying& shelf : shelves) {
        if (shelf.high < ceiling + kTouching)
            continue;
        const auto board = openAs<Board>(shelf.id);
        acutPrintf("\n柜子太低, 沒有生成" + board->name);
        board->DeleteHardWares();
        kiv_DeleteObj(shelf.id);
    }
}

void kiv_MakeCabParamUnit(const QString& type, const QString& name, const ParamList& parameters, double L,
                          double W, double H, const AcGePoint3d& origin, const AcGePoint3d& xPoint,
                          const AcGePoint3d& yPoint, double elevation) {
    ParamUnitLib library;
    if (!library.ReadData())
        return;
    Param_Unit unit;
    if (!library.GetParamUnitByTypeName(type, name, unit)) {
        acedAlert(QString("在部件庫中找不到 類型為%1，名稱為%2 的部件!").arg(type, name));
        return;
    }
    for (const tagParamData& given : parameters)
        replaceOrAppend(unit.parameters, given);
    const tagParamData* designed = findParam(unit.parameters, "H");
    const double designedHeight = std::max(designed ? designed->value : 0, H);
    setSizes(unit, {{"L", L}, {"W", W}, {"H", H}});
    unit.PlaceAt({origin.x, origin.y, elevation}, xPoint - origin, yPoint - origin);
    AcDbObjectIdArray boards;
    unit.Rebuild(boards);
    removeShelvesWithoutRoom(boards, elevation + H, elevation + designedHeight);
}

void kiv_CreateParamUnit(const QString& name, double W, double D, double H, double D1, double D2,
                         const AcGePoint3d& origin, const AcGePoint3d& xPoint, const AcGePoint3d& yPoint) {
    ParamUnitLib library;
    Param_Unit unit;
    if (!library.ReadData() || !library.GetParamUnitByTypeName("Cabinet", name, unit))
        return;
    setSizes(unit, {{"W", W}, {"D", D}, {"H", H}, {"D1", D1}, {"D2", D2}});
    unit.PlaceAt(origin, xPoint - origin, yPoint - origin);
    unit.Rebuild();
}

static std::unique_ptr<HardWare> fittingOfKind(tagParamUnitHw::HWTYPE kind) {
    using Kind = tagParamUnitHw::HWTYPE;
    switch (kind) {
    case Kind::BiasConnector:
        return std::make_unique<BiasConnector>();
    case Kind::Dowel:
        return std::make_unique<Dowel>();
    case Kind::Hinge:
        return std::make_unique<Hinge>();
    case Kind::ShelfDowel:
        return std::make_unique<ShelfDowel>();
    case Kind::DrawerSlide:
        return std::make_unique<DrawerSlide>();
    }
    return nullptr;
}

void kiv_GetHwArrayByType(tagParamUnitHw::HWTYPE kind, std::vector<tagHwLabel>& labels) {
    labels.clear();
    if (const auto fitting = fittingOfKind(kind))
        labels = fitting->GetHwLabelArray();
}

void kiv_GetUnitAsseByBoardId(AcDbObjectId board, std::vector<tagParamUnitAsse>& records) {
    Param_Unit::ReadParamUnitAsse(board, records);
}
