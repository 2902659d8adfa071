#include "app/text_shapes.h"

#include "platform/drawing/text_entities.h"

#include <StdPrs_BRepFont.hxx>
#include <StdPrs_BRepTextBuilder.hxx>

#include <mutex>
#include <unordered_map>

namespace {

constexpr double kFontSize = 100;

StdPrs_BRepFont& font() {
    static StdPrs_BRepFont glyphs("Noto Sans CJK TC", Font_FontAspect_Regular, kFontSize);
    return glyphs;
}

std::mutex fontInUse;

// How much of a text stands left of its point.
double partToTheLeft(AcDb::TextHorzMode mode) {
    if (mode == AcDb::kTextCenter || mode == AcDb::kTextMid)
        return 0.5;
    return mode == AcDb::kTextRight ? 1 : 0;
}

} // namespace

std::vector<PlacedLetter> lettersOf(const AcDbText& text) {
    static std::unordered_map<quint64, double> widths; // of a letter before another
    const std::lock_guard lock(fontInUse);
    std::vector<PlacedLetter> letters;
    const std::u32string signs = text.textString.trimmed().toStdU32String();
    double x = 0;
    for (size_t i = 0; i < signs.size(); ++i) {
        const char32_t next = i + 1 < signs.size() ? signs[i + 1] : 0;
        const auto [width, isNew] = widths.try_emplace(quint64(signs[i]) << 32 | next);
        if (isNew)
            width->second = font().AdvanceX(signs[i], next);
        if (!QChar::isSpace(signs[i]))
            letters.push_back({signs[i], x});
        x += width->second;
    }
    for (PlacedLetter& letter : letters)
        letter.x -= x * partToTheLeft(text.horizontalMode);
    return letters;
}

TopoDS_Shape textShape(const AcDbText& text) {
    const QByteArray characters = text.textString.trimmed().toUtf8();
    if (characters.isEmpty())
        return {};
    const std::lock_guard lock(fontInUse);
    return StdPrs_BRepTextBuilder().Perform(font(), NCollection_String(characters.constData()), gp_Ax3(),
                                            Graphic3d_HTA_LEFT, Graphic3d_VTA_BOTTOM);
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
    const double scale = text.height / kLetterHeight;
    return AcGeMatrix3d().setCoordSystem(at - y * (below * text.height), x * (scale * text.widthFactor),
                                         y * scale, z * scale);
}
