#include "app/text_shapes.h"

#include "platform/drawing/text_entities.h"

#include <StdPrs_BRepFont.hxx>
#include <StdPrs_BRepTextBuilder.hxx>

#include <mutex>

namespace {

constexpr double kFontSize = 100;
// What counts as a text's height: between Latin capitals and Chinese characters.
constexpr double kHeight = 80;

StdPrs_BRepFont& font() {
    static StdPrs_BRepFont glyphs("Noto Sans CJK TC", Font_FontAspect_Regular, kFontSize);
    return glyphs;
}

Graphic3d_HorizontalTextAlignment horizontal(AcDb::TextHorzMode mode) {
    if (mode == AcDb::kTextCenter || mode == AcDb::kTextMid)
        return Graphic3d_HTA_CENTER;
    return mode == AcDb::kTextRight ? Graphic3d_HTA_RIGHT : Graphic3d_HTA_LEFT;
}

} // namespace

TopoDS_Shape textShape(const AcDbText& text) {
    const QByteArray characters = text.textString.trimmed().toUtf8();
    if (characters.isEmpty())
        return {};
    static std::mutex fontInUse;
    const std::lock_guard lock(fontInUse);
    return StdPrs_BRepTextBuilder().Perform(font(), NCollection_String(characters.constData()), gp_Ax3(),
                                            horizontal(text.horizontalMode), Graphic3d_VTA_BOTTOM);
}

AcGeMatrix3d textPlace(const AcDbText& text) {
    double below = 0; // the part of the height that stands below the point that holds the text
    if (text.verticalMode == AcDb::kTextVertMid || text.horizontalMode == AcDb::kTextMid)
        below = 0.5;
    else if (text.verticalMode == AcDb::kTextTop)
        below = 1;

    const AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(text.normal);
    const AcGeVector3d z = plane.axis(2), x = AcGeVector3d(plane.axis(0)).rotateBy(text.rotation, z);
    const AcGeVector3d y = z.crossProduct(x);
    const AcGePoint3d& at = text.isDefaultAlignment() ? text.position : text.alignmentPoint;
    const double scale = text.height / kHeight;
    return AcGeMatrix3d().setCoordSystem(at - y * (below * text.height), x * scale, y * scale, z * scale);
}
