/*
 * Answers each request for an entity with an empty result: a null id, an empty pointer, an empty
 * list or false. No argument is looked at and the drawing is not touched. A caller therefore has
 * to test an id or a pointer before using it, and can't count on an output argument having been
 * set.
 */
#include "kivadd/shell/entity_makers.h"

#include "platform/drawing/curve_entities.h"
#include "platform/solids/solids.h"

AcDbObjectId kiv_MakePoint(const AcGePoint3d&, const QString&) { return {}; }
AcDbObjectId kiv_MakeLine(const AcGePoint3d&, const AcGePoint3d&, const QString&, int) { return {}; }
AcDbObjectId kiv_CreateLine(const AcGePoint3d&, const AcGePoint3d&, int, const QString&, const QString&) {
    return {};
}
AcDbObjectId kiv_DrawRectangle(const AcGePoint3d&, double, double, int, const QString&) { return {}; }
AcDbObjectId kiv_CreateText(const AcGePoint3d&, const QString&, double, bool, AcDb::TextHorzMode,
                            const QString&, int) {
    return {};
}
AcDbObjectId kiv_CreateAttdef(double, const AcGePoint3d&, const QString&, const QString&, const QString&,
                              bool, bool, const QString&, int) {
    return {};
}
AcDbObjectId kiv_CreateLinearDimension(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&,
                                       const QString&, const QString&, AcDbObjectId) {
    return {};
}
AcDbObjectId kiv_CreateRadialDimension(const AcGePoint3d&, const AcGePoint3d&, double, const QString&,
                                       const QString&, AcDbObjectId) {
    return {};
}
// With false the second id stays as the caller passed it.
bool kiv_transformCircleToPline(AcDbObjectId, AcDbObjectId&) { return false; }
// The makers that return a unique_ptr hand ownership to the caller; an empty one must not be
// dereferenced.
std::unique_ptr<AcDbPolyline> kiv_MakeRect(double, double) { return {}; }
std::unique_ptr<AcDbPolyline> kiv_MakeAcDbPolyline(const std::vector<AcGePoint2d>&, bool) { return {}; }
std::unique_ptr<AcDbPolyline> kiv_MakeDivideCircle(const AcGePoint3d&, double, int) { return {}; }
std::unique_ptr<AcDbText> kiv_GetTextPtr(const AcGePoint3d&, const QString&, double, AcDb::TextHorzMode,
                                         const QString&, int) {
    return {};
}
std::unique_ptr<AcDbRegion> kiv_MakeRegion(const AcDbCurve&) { return {}; }
// On false the solid that the caller's pointer held before, if there was one, is still there.
bool kiv_MakeExtrude(const AcDbCurve&, double, double, const QString&, int, std::unique_ptr<AcDb3dSolid>&) {
    return false;
}
bool kiv_MakeLoft(AcDbObjectId, AcDbObjectId, const QString&, int, std::unique_ptr<AcDb3dSolid>&) {
    return false;
}
// An empty list needs no test: a loop over it runs zero times.
std::vector<std::unique_ptr<AcDbLine>> kiv_CreateGlsLines(const AcGePoint3d&, const AcGePoint3d&,
                                                          const QString&, int) {
    return {};
}
std::vector<std::unique_ptr<AcDbLine>> kiv_CreateGlassLines(const AcGePoint3d&, const AcGePoint3d&) {
    return {};
}
std::vector<std::unique_ptr<AcDbLine>> kiv_CreateMirrorLines(const AcGePoint3d&, const AcGePoint3d&) {
    return {};
}
void kiv_SetDimensionStyle(double) {}
bool kiv_SetLineType(AcDbObjectId, double, const QString&) { return false; }
