#include "kivadd/shell/hooks.h"

void kiv_ClearHwIdArray() {}
void kiv_GetAllHardware(AcDbObjectIdArray&) {}
void kiv_GetHardWareHolePoints(AcDbObjectId, AcDbObjectId, std::vector<tagHole>&) {}
bool kiv_GetPaintGlueEqualValue(const tagBdMaterial&, double&) { return false; }
void kiv_UpdateMaterialByMatlib(const QString&, const QString&, const QString&, const QString&, double&,
                                double&) {}
bool kiv_ShowMatCurrentDlg() { return false; }
bool kiv_IsDrawer(AcDbObjectId, bool, AcDbObjectId&, AcGeVector3d&) { return false; }
void kiv_GetDrawerLeftRightBoard(AcDbObjectId, AcDbObjectId&, AcDbObjectId&) {}
void kiv_CheckDoor(AcDbObjectId&, bool&, Kiv::DoorFixStyle&) {}
bool kiv_GetRotateDoorOpenDir(Board*, Kiv::DoorOpenStyle&) { return false; }
void kiv_MakeUnit(const AcDbObjectIdArray&, const AcGePoint3d&, const AcGePoint3d&, Kiv::MobileStyle) {}
void kiv_cbrClearHwIdArray(decltype(kiv_ClearHwIdArray)*) {}
void kiv_cbrGetAllHardware(decltype(kiv_GetAllHardware)*) {}
void kiv_cbrGetHardWareHolePoints(decltype(kiv_GetHardWareHolePoints)*) {}
void kiv_cbrGetPaintGlueEqualValue(decltype(kiv_GetPaintGlueEqualValue)*) {}
void kiv_cbrUpdateMaterialByMatlib(decltype(kiv_UpdateMaterialByMatlib)*) {}
void kiv_cbrShowMatCurrentDlg(decltype(kiv_ShowMatCurrentDlg)*) {}
void kiv_cbrIsDrawer(decltype(kiv_IsDrawer)*) {}
void kiv_cbrGetDrawerLeftRightBoard(decltype(kiv_GetDrawerLeftRightBoard)*) {}
void kiv_cbrCheckDoor(decltype(kiv_CheckDoor)*) {}
void kiv_cbrGetRotateDoorOpenDir(decltype(kiv_GetRotateDoorOpenDir)*) {}
void kiv_cbrMakeUnit(decltype(kiv_MakeUnit)*) {}
