#include "kivadd/shell/hooks.h"

#include "platform/geometry/points.h"

#include <type_traits>
#include <utility>

// The function that a module has handed in for one of these calls.
template <auto kCall> static decltype(kCall) handedIn = nullptr;

template <auto kCall, class... Arguments> static auto call(Arguments&&... arguments) {
    using Result = std::invoke_result_t<decltype(kCall), Arguments...>;
    return handedIn<kCall> ? handedIn<kCall>(std::forward<Arguments>(arguments)...) : Result();
}

void kiv_cbrGetAllHardware(decltype(kiv_GetAllHardware)* function) {
    handedIn<kiv_GetAllHardware> = function;
}
void kiv_cbrGetHardWareHolePoints(decltype(kiv_GetHardWareHolePoints)* function) {
    handedIn<kiv_GetHardWareHolePoints> = function;
}
void kiv_cbrGetPaintGlueEqualValue(decltype(kiv_GetPaintGlueEqualValue)* function) {
    handedIn<kiv_GetPaintGlueEqualValue> = function;
}
void kiv_cbrUpdateMaterialByMatlib(decltype(kiv_UpdateMaterialByMatlib)* function) {
    handedIn<kiv_UpdateMaterialByMatlib> = function;
}
void kiv_cbrShowMatCurrentDlg(decltype(kiv_ShowMatCurrentDlg)* function) {
    handedIn<kiv_ShowMatCurrentDlg> = function;
}
void kiv_cbrIsDrawer(decltype(kiv_IsDrawer)* function) { handedIn<kiv_IsDrawer> = function; }
void kiv_cbrGetDrawerLeftRightBoard(decltype(kiv_GetDrawerLeftRightBoard)* function) {
    handedIn<kiv_GetDrawerLeftRightBoard> = function;
}
void kiv_cbrCheckDoor(decltype(kiv_CheckDoor)* function) { handedIn<kiv_CheckDoor> = function; }
void kiv_cbrGetRotateDoorOpenDir(decltype(kiv_GetRotateDoorOpenDir)* function) {
    handedIn<kiv_GetRotateDoorOpenDir> = function;
}
void kiv_cbrMakeUnit(decltype(kiv_MakeUnit)* function) { handedIn<kiv_MakeUnit> = function; }
void kiv_cbrOpenApart(decltype(kiv_OpenApart)* function) { handedIn<kiv_OpenApart> = function; }

void kiv_GetAllHardware(AcDbObjectIdArray& fittings) { call<kiv_GetAllHardware>(fittings); }

void kiv_GetHardWareHolePoints(AcDbObjectId fitting, AcDbObjectId board, std::vector<tagHole>& holes) {
    call<kiv_GetHardWareHolePoints>(fitting, board, holes);
}

bool kiv_GetPaintGlueEqualValue(const tagBdMaterial& material, double& value) {
    return call<kiv_GetPaintGlueEqualValue>(material, value);
}

void kiv_UpdateMaterialByMatlib(const QString& name, const QString& code, const QString& type,
                                const QString& thickness, double& factor, double& price) {
    call<kiv_UpdateMaterialByMatlib>(name, code, type, thickness, factor, price);
}

bool kiv_ShowMatCurrentDlg() { return call<kiv_ShowMatCurrentDlg>(); }

bool kiv_IsDrawer(AcDbObjectId entity, bool wantDirection, AcDbObjectId& drawer, AcGeVector3d& direction) {
    return call<kiv_IsDrawer>(entity, wantDirection, drawer, direction);
}

void kiv_GetDrawerLeftRightBoard(AcDbObjectId drawer, AcDbObjectId& left, AcDbObjectId& right) {
    call<kiv_GetDrawerLeftRightBoard>(drawer, left, right);
}

void kiv_CheckDoor(AcDbObjectId& entity, bool& isDoor, Kiv::DoorFixStyle& fixing) {
    call<kiv_CheckDoor>(entity, isDoor, fixing);
}

bool kiv_GetRotateDoorOpenDir(Board* board, Kiv::DoorOpenStyle& opening) {
    return call<kiv_GetRotateDoorOpenDir>(board, opening);
}

void kiv_MakeUnit(const AcDbObjectIdArray& parts, const AcGePoint3d& from, const AcGePoint3d& to,
                  Kiv::MobileStyle movement) {
    call<kiv_MakeUnit>(parts, from, to, movement);
}

bool kiv_OpenApart(const Board& board, const Board& other) { return call<kiv_OpenApart>(board, other); }
