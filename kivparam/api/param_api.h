#pragma once

// Parametric units for the other modules: drawers choose one, kitchens choose and build their cabinets.
// Points are in world coordinates.

#include "kivparam/units/param_unit.h"

// Lets the user choose a unit of the library and its values, beginning with the given one. False on cancel.
KIVPARAM_API bool kiv_CallParamUnitByDesign(KivParamUnit::CallType caller, Param_Unit& unit);

// The same for a kitchen cabinet that is known by type and name. On cancel nothing changes.
using tagCabParamItem = tagParamData;
KIVPARAM_API void kiv_SelectCabFromParamUnitLib(QString& type, QString& name, const ParamList& present,
                                                std::vector<tagCabParamItem>& chosen);

// Builds a unit of the library, with its origin raised to the elevation. L, W and H win over the parameters.
// Warns when the library lacks the unit.
KIVPARAM_API void kiv_MakeCabParamUnit(const QString& type, const QString& name, const ParamList& parameters,
                                       double L, double W, double H, const AcGePoint3d& origin,
                                       const AcGePoint3d& xPoint, const AcGePoint3d& yPoint,
                                       double elevation);

// For other modules; nothing here calls these.

// Builds the unit of the type "Cabinet", if the library has it.
KIVPARAM_API void kiv_CreateParamUnit(const QString& name, double W, double D, double H, double D1, double D2,
                                      const AcGePoint3d& origin, const AcGePoint3d& xPoint,
                                      const AcGePoint3d& yPoint);

// For those who make hardware schemes and assembly records: the catalogue's items of a kind, and the records
// that a built unit left on its first board.
KIVPARAM_API void kiv_GetHwArrayByType(tagParamUnitHw::HWTYPE kind, std::vector<tagHwLabel>& labels);
KIVPARAM_API void kiv_GetUnitAsseByBoardId(AcDbObjectId board, std::vector<tagParamUnitAsse>& records);
