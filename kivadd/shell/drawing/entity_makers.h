#pragma once

#include "kivadd/export.h"
#include "platform/drawing/text_entities.h"

#include <memory>
#include <optional>
#include <vector>

class AcDb3dSolid;
class AcDbCurve;
class AcDbLine;
class AcDbPolyline;
class AcDbRegion;
struct Curve;

// Entities added to the drawing. Missing layers are made.

KIVADD_API AcDbObjectId kiv_MakeLine(const AcGePoint3d& start, const AcGePoint3d& end, const QString& layer,
                                     int colour);
KIVADD_API AcDbObjectId kiv_CreateLine(const AcGePoint3d& start, const AcGePoint3d& end, int colour,
                                       const QString& layer, const QString& lineType);
KIVADD_API AcDbObjectId kiv_DrawRectangle(const AcGePoint3d& corner, double width, double height, int colour,
                                          const QString& layer);
KIVADD_API AcDbObjectId kiv_CreateText(const AcGePoint3d& position, const QString& text, double height,
                                       bool modelSpace, AcDb::TextHorzMode mode, const QString& layer,
                                       int colour);
KIVADD_API AcDbObjectId kiv_CreateAttdef(double height, const AcGePoint3d& position, const QString& tag,
                                         const QString& prompt, const QString& text, bool invisible,
                                         bool preset, const QString& layer, int colour);
KIVADD_API AcDbObjectId kiv_CreateLinearDimension(const AcGePoint3d& first, const AcGePoint3d& second,
                                                  const AcGePoint3d& onDimensionLine, const QString& text,
                                                  const QString& layer, AcDbObjectId style);

KIVADD_API AcDbObjectId drawCurve(const Curve& curve); // on layer "0"
KIVADD_API AcDbObjectId
drawHidden(const std::optional<Curve>& curve); // on the frozen layer "Hidden"; null without a curve

// Entities for the caller to add somewhere; null where nothing can be made of the values.

KIVADD_API std::unique_ptr<AcDbPolyline> kiv_MakeRect(double length, double width);
KIVADD_API std::unique_ptr<AcDbPolyline> kiv_MakeAcDbPolyline(const std::vector<AcGePoint2d>& points,
                                                              bool closed);
KIVADD_API std::unique_ptr<AcDbText> kiv_GetTextPtr(const AcGePoint3d& position, const QString& text,
                                                    double height, AcDb::TextHorzMode mode,
                                                    const QString& layer, int colour);
KIVADD_API std::unique_ptr<AcDbRegion> kiv_MakeRegion(const AcDbCurve& closedCurve);
KIVADD_API bool kiv_MakeExtrude(const AcDbCurve& closedCurve, double height, double taper,
                                const QString& layer, int colour, std::unique_ptr<AcDb3dSolid>& solid);

// What shows that something is glass or a mirror
inline constexpr char kGlassMarkLayer[] = "玻璃示意線";
inline constexpr int kGlassMarkColour = 7;
// The strokes that mark a pane of glass or a mirror, across the diagonal between two corners.
KIVADD_API std::vector<std::unique_ptr<AcDbLine>>
kiv_CreateGlsLines(const AcGePoint3d& first, const AcGePoint3d& second, const QString& layer, int colour);
KIVADD_API std::vector<std::unique_ptr<AcDbLine>> kiv_CreateGlassLines(const AcGePoint3d& first,
                                                                       const AcGePoint3d& second);
KIVADD_API std::vector<std::unique_ptr<AcDbLine>> kiv_CreateMirrorLines(const AcGePoint3d& first,
                                                                        const AcGePoint3d& second);

KIVADD_API bool kiv_SetLineType(AcDbObjectId entity, double scale, const QString& lineType);

// For other modules; nothing here calls these.

// Added to the drawing
KIVADD_API AcDbObjectId kiv_MakePoint(const AcGePoint3d& position, const QString& layer);
KIVADD_API AcDbObjectId kiv_CreateRadialDimension(const AcGePoint3d& centre, const AcGePoint3d& onCircle,
                                                  double leaderLength, const QString& text,
                                                  const QString& layer, AcDbObjectId style);
KIVADD_API bool kiv_transformCircleToPline(AcDbObjectId circle, AcDbObjectId& polyline);
// Makes the system's dimension style, when there is none, and makes it the current one.
KIVADD_API void kiv_SetDimensionStyle(double textHeight);
// For the caller to add
KIVADD_API std::unique_ptr<AcDbPolyline> kiv_MakeDivideCircle(const AcGePoint3d& centre, double radius,
                                                              int count);
KIVADD_API bool kiv_MakeLoft(AcDbObjectId path, AcDbObjectId region, const QString& layer, int colour,
                             std::unique_ptr<AcDb3dSolid>& solid);
