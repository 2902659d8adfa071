#include "kivadd/shell/part_factory.h"

void kiv_RegPartPtrFunction(PartCreator) {}
bool KIV_OpenPart(std::unique_ptr<FurniturePart>&, AcDbObjectId) { return false; }
bool kiv_GetPartClassName(AcDbObjectId, QString&) { return false; }
bool kiv_IsKivClassPart(AcDbObjectId, const RuntimeClass&, Kiv::ClsDerived) { return false; }
bool kiv_IsBoard(AcDbObjectId) { return false; }
