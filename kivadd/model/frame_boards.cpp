/*
 * Gives the frame board functions fixed, neutral answers: the tests and lookups say false, the
 * extended data is an empty list, and the other calls do nothing. Lists and values passed by
 * reference come back as they went in, and the registration calls keep no hook, so neither
 * creating, modifying nor drawing a frame calls one.
 */
#include "kivadd/model/frame_boards.h"
#include "kivadd/model/furniture_board.h"

bool kiv_IsFrameBoard(const FurnitureBoard&) { return false; }

void kiv_GetFrameData1(const FurnitureBoard&, std::vector<tagOneLayerFrameData>&) {}

void kiv_SetFrameData(FurnitureBoard&, const std::vector<tagOneLayerFrameData>&) {}

void kiv_SetFrameBoardHeight(const std::vector<tagOneLayerFrameData>&, std::vector<tagFrameBoardTemp>&) {}

void kiv_FrameBoardGather(const std::vector<tagFrameBoardTemp>&, std::vector<tagFrameBoardTemp>&,
                          std::vector<int>&) {}

void kiv_UnionFrameBoardByThick(const std::vector<tagOneLayerFrameData>&,
                                std::vector<tagOneLayerFrameData>&) {}

// Look at the result before using the flag or the material: both keep what they held before.
bool kiv_GetFrameMatInfo(const QString&, double, bool&, tagBdMaterial&) { return false; }

// There is no result to test, so the caller has to give the flag a value beforehand.
void kiv_FrameIsCube(const QString&, bool&) {}

void kiv_GetFrameMat1(QStringList&) {}

void kiv_GetFaceABHolesPos(FurnitureBoard&, std::vector<AcGePoint2d>&, std::vector<double>&) {}

void kiv_Reg_CALLBACK_CreateFrameDefault(CreateFrameDefaultHook) {}

void kiv_Reg_CALLBACK_ModifyFrameLayOut(ModifyFrameLayOutHook) {}

void kiv_Reg_CALLBACK_MakeFramePlaneDrawing(MakeFramePlaneDrawingHook) {}

void CreateFrameDefault(FurnitureBoard&) {}

void ModifyFrameLayOut(FurnitureBoard&) {}

void kiv_MakeFramePlaneDrawing(FurnitureBoard&, int, const AcGePoint3d&, double&, double&) {}

ResbufList FurnitureBoard::FramePrepareXData() const { return {}; }

bool FurnitureBoard::FrameReadXData(const AcDbObject&) { return false; }

void FurnitureBoard::GetFaceABHolesPos(std::vector<AcGePoint2d>&, std::vector<double>&) {}
