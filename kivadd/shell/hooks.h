#pragma once

#include "kivadd/export.h"
#include "kivadd/shell/part_kinds.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <vector>

struct AcGePoint3d;
struct AcGeVector3d;
class Board;
struct tagBdMaterial;
struct tagHole;

// Calls into modules that the core doesn't link to. A module hands its function to kiv_cbr…, anybody calls
// the function of the same name without "cbr". While no module has given one, the call does nothing and the
// result is false.

// The holes that a fitting makes in a board.
KIVADD_API void kiv_GetHardWareHolePoints(AcDbObjectId fitting, AcDbObjectId board,
                                          std::vector<tagHole>& holes);

// Materials: paint or glue by the unit of the material, factor and price from the library, the dialog.
KIVADD_API bool kiv_GetPaintGlueEqualValue(const tagBdMaterial& material, double& value);
KIVADD_API void kiv_UpdateMaterialByMatlib(const QString& name, const QString& code, const QString& type,
                                           const QString& thickness, double& factor, double& price);
KIVADD_API bool kiv_ShowMatCurrentDlg();

// Drawers, doors and units
KIVADD_API bool kiv_IsDrawer(AcDbObjectId entity, bool wantDirection, AcDbObjectId& drawer,
                             AcGeVector3d& direction);
KIVADD_API void kiv_CheckDoor(AcDbObjectId& entity, bool& isDoor, Kiv::DoorFixStyle& fixing);
KIVADD_API void kiv_MakeUnit(const AcDbObjectIdArray& parts, const AcGePoint3d& from, const AcGePoint3d& to,
                             Kiv::MobileStyle movement);
// Whether one of the boards can be opened without the other.
KIVADD_API bool kiv_OpenApart(const Board& board, const Board& other);

// For other modules; nothing here calls these.
KIVADD_API void kiv_GetAllHardware(AcDbObjectIdArray& fittings);
KIVADD_API void kiv_GetDrawerLeftRightBoard(AcDbObjectId drawer, AcDbObjectId& left, AcDbObjectId& right);
KIVADD_API bool kiv_GetRotateDoorOpenDir(Board* board, Kiv::DoorOpenStyle& opening);

// Where the modules hand in their functions
KIVADD_API void kiv_cbrGetAllHardware(decltype(kiv_GetAllHardware)* function);
KIVADD_API void kiv_cbrGetHardWareHolePoints(decltype(kiv_GetHardWareHolePoints)* function);
KIVADD_API void kiv_cbrGetPaintGlueEqualValue(decltype(kiv_GetPaintGlueEqualValue)* function);
KIVADD_API void kiv_cbrUpdateMaterialByMatlib(decltype(kiv_UpdateMaterialByMatlib)* function);
KIVADD_API void kiv_cbrShowMatCurrentDlg(decltype(kiv_ShowMatCurrentDlg)* function);
KIVADD_API void kiv_cbrIsDrawer(decltype(kiv_IsDrawer)* function);
KIVADD_API void kiv_cbrGetDrawerLeftRightBoard(decltype(kiv_GetDrawerLeftRightBoard)* function);
KIVADD_API void kiv_cbrCheckDoor(decltype(kiv_CheckDoor)* function);
KIVADD_API void kiv_cbrGetRotateDoorOpenDir(decltype(kiv_GetRotateDoorOpenDir)* function);
KIVADD_API void kiv_cbrMakeUnit(decltype(kiv_MakeUnit)* function);
KIVADD_API void kiv_cbrOpenApart(decltype(kiv_OpenApart)* function);
