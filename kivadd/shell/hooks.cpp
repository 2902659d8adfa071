#include "kivadd/shell/hooks.h"

#include "platform/geometry/points.h"

#include <utility>

// Where a module puts its function, and what happens while there is none.
template <class> class Hook;

template <class Result, class... Arguments> class Hook<Result(Arguments...)> {
public:
    void operator=(Result (*function)(Arguments...)) { registered = function; }

    Result operator()(Arguments... arguments) const {
        return registered ? registered(std::forward<Arguments>(arguments)...) : Result();
    }

private:
    Result (*registered)(Arguments...) = nullptr;
};

static Hook<decltype(kiv_GetAllHardware)> getAllHardware;
static Hook<decltype(kiv_GetHardWareHolePoints)> getHardWareHolePoints;
static Hook<decltype(kiv_GetPaintGlueEqualValue)> getPaintGlueEqualValue;
static Hook<decltype(kiv_UpdateMaterialByMatlib)> updateMaterialByMatlib;
static Hook<decltype(kiv_ShowMatCurrentDlg)> showMatCurrentDlg;
static Hook<decltype(kiv_IsDrawer)> isDrawer;
static Hook<decltype(kiv_GetDrawerLeftRightBoard)> getDrawerLeftRightBoard;
static Hook<decltype(kiv_CheckDoor)> checkDoor;
static Hook<decltype(kiv_GetRotateDoorOpenDir)> getRotateDoorOpenDir;
static Hook<decltype(kiv_MakeUnit)> makeUnit;
static Hook<decltype(kiv_OpenApart)> openApart;

void kiv_cbrGetAllHardware(decltype(kiv_GetAllHardware)* function) { getAllHardware = function; }
void kiv_cbrGetHardWareHolePoints(decltype(kiv_GetHardWareHolePoints)* function) {
    getHardWareHolePoints = function;
}
void kiv_cbrGetPaintGlueEqualValue(decltype(kiv_GetPaintGlueEqualValue)* function) {
    getPaintGlueEqualValue = function;
}
void kiv_cbrUpdateMaterialByMatlib(decltype(kiv_UpdateMaterialByMatlib)* function) {
    updateMaterialByMatlib = function;
}
void kiv_cbrShowMatCurrentDlg(decltype(kiv_ShowMatCurrentDlg)* function) { showMatCurrentDlg = function; }
void kiv_cbrIsDrawer(decltype(kiv_IsDrawer)* function) { isDrawer = function; }
void kiv_cbrGetDrawerLeftRightBoard(decltype(kiv_GetDrawerLeftRightBoard)* function) {
    getDrawerLeftRightBoard = function;
}
void kiv_cbrCheckDoor(decltype(kiv_CheckDoor)* function) { checkDoor = function; }
void kiv_cbrGetRotateDoorOpenDir(decltype(kiv_GetRotateDoorOpenDir)* function) {
    getRotateDoorOpenDir = function;
}
void kiv_cbrMakeUnit(decltype(kiv_MakeUnit)* function) { makeUnit = function; }
void kiv_cbrOpenApart(decltype(kiv_OpenApart)* function) { openApart = function; }

void kiv_GetAllHardware(AcDbObjectIdArray& fittings) { getAllHardware(fittings); }

void kiv_GetHardWareHolePoints(AcDbObjectId fitting, AcDbObjectId board, std::vector<tagHole>& holes) {
    getHardWareHolePoints(fitting, board, holes);
}

bool kiv_GetPaintGlueEqualValue(const tagBdMaterial& material, double& value) {
    return getPaintGlueEqualValue(material, value);
}

void kiv_UpdateMaterialByMatlib(const QString& name, const QString& code, const QString& type,
                                const QString& thickness, double& factor, double& price) {
    updateMaterialByMatlib(name, code, type, thickness, factor, price);
}

bool kiv_ShowMatCurrentDlg() { return showMatCurrentDlg(); }

bool kiv_IsDrawer(AcDbObjectId entity, bool wantDirection, AcDbObjectId& drawer, AcGeVector3d& direction) {
    return isDrawer(entity, wantDirection, drawer, direction);
}

void kiv_GetDrawerLeftRightBoard(AcDbObjectId drawer, AcDbObjectId& left, AcDbObjectId& right) {
    getDrawerLeftRightBoard(drawer, left, right);
}

void kiv_CheckDoor(AcDbObjectId& entity, bool& isDoor, Kiv::DoorFixStyle& fixing) {
    checkDoor(entity, isDoor, fixing);
}

bool kiv_GetRotateDoorOpenDir(Board* board, Kiv::DoorOpenStyle& opening) {
    return getRotateDoorOpenDir(board, opening);
}

void kiv_MakeUnit(const AcDbObjectIdArray& parts, const AcGePoint3d& from, const AcGePoint3d& to,
                  Kiv::MobileStyle movement) {
    makeUnit(parts, from, to, movement);
}

bool kiv_OpenApart(const Board& board, const Board& other) { return openApart(board, other); }
