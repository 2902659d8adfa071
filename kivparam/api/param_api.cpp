#include "kivparam/api/param_api.h"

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
    setSizes(unit, {{"L", L}, {"W", W}, {"H", H}});
    unit.PlaceAt({origin.x, origin.y, elevation}, xPoint - origin, yPoint - origin);
    unit.Rebuild();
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
