#include "kivadd/shell/picking.h"

#include "platform/geometry/points.h"

bool kiv_Grdraw(AcGePoint3d&, bool, bool, bool, double, double, bool, double, double, double) {
    return false;
}
void kiv_GR_Draw(LineChain, const std::vector<AcGePoint3d>&, int) {}
void kiv_GrdrawCircle(const AcGePoint3d&, double, bool) {}
bool kiv_SelectObject(const QString&, AcDbObjectId&, AcGePoint3d&) { return false; }
bool kiv_SelectUntilGot(const QString&, AcDbObjectId&, AcGePoint3d&) { return false; }
bool KIV_SelectObject_To_GetType(const QString&, AcDbObjectId&, QString&) { return false; }
bool PromptKeyword(const QString&, const QString&, QChar, QChar, bool&) { return false; }
