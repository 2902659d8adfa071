// How dimensions look: the lines, arrows and texts into which they can be taken apart.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/tables.h"
#include "platform/drawing/text_entities.h"
#include "platform/geometry/matrix.h"

namespace {

class DimensionDrawer {
public:
    DimensionDrawer(const AcDbEntity& dimension, AcDbObjectId style) : dimension(dimension), style(style) {
        scale = variable("DIMSCALE", 1);
    }

    EntityList parts;

    double variable(const char* name, double usual) const {
        if (!style)
            return usual;
        auto found = style->variables.find(QLatin1String(name));
        return found == style->variables.end() ? usual : found->second;
    }
    double length(const char* name, double usual) const { return variable(name, usual) * scale; }

    void line(const AcGePoint3d& from, const AcGePoint3d& to, const char* colour) {
        if (!(from == to))
            add(std::make_unique<AcDbLine>(from, to), colour);
    }

    // At the tip of a line that comes in this direction; `across` is square to it.
    void arrow(const AcGePoint3d& tip, const AcGeVector3d& direction, const AcGeVector3d& across) {
        constexpr double slimness = 6;
        double size = length("DIMASZ", 2.5);
        auto head = std::make_unique<AcDbFace>();
        head->vertices[0] = tip;
        head->vertices[1] = tip - direction * size + across * (size / slimness);
        head->vertices[2] = head->vertices[3] = tip - direction * size - across * (size / slimness);
        add(std::move(head), "DIMCLRD");
    }

    // The text stands along a line, above it or on it, and never on its head.
    void text(const QString& own, const QString& prefix, double measured, const AcGePoint3d& at,
              AcGeVector3d along, AcGeVector3d normal, bool aboveLine) {
        if (normal.z < 0)
            normal = -normal;
        AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(normal);
        constexpr double upright = 1e-9;
        AcGeVector2d direction{along.dotProduct(plane.axis(0)), along.dotProduct(plane.axis(1))};
        if (direction.x < -upright || (direction.x < upright && direction.y < 0)) {
            direction = -direction;
            along = -along;
        }
        auto words = std::make_unique<AcDbText>();
        QString number = QString::number(measured * variable("DIMLFAC", 1), 'f', int(variable("DIMDEC", 2)));
        if (number.contains(QLatin1Char('.'))) {
            while (number.endsWith(QLatin1Char('0')))
                number.chop(1);
            if (number.endsWith(QLatin1Char('.')))
                number.chop(1);
        }
        words->textString =
            own.isEmpty() ? prefix + number : QString(own).replace(QLatin1String("<>"), prefix + number);
        if (style)
            words->textStyle = style->textStyle;
        words->height = length("DIMTXT", 2.5);
        words->normal = normal;
        words->rotation = direction.angle();
        words->horizontalMode = AcDb::kTextCenter;
        words->verticalMode = AcDb::kTextVertMid;
        double lift = aboveLine ? length("DIMGAP", 0.625) + words->height / 2 : 0;
        words->position = words->alignmentPoint = at + normal.crossProduct(along) * lift;
        add(std::move(words), "DIMCLRT");
    }

private:
    const AcDbEntity& dimension;
    AcDbObjectPointer<AcDbDimStyleTableRecord> style;
    double scale;

    void add(std::unique_ptr<AcDbEntity> part, const char* colour) {
        part->setPropertiesFrom(dimension);
        constexpr int byBlock = 0;
        if (int index = int(variable(colour, byBlock)); index != byBlock)
            part->setColorIndex(index);
        parts.push_back(std::move(part));
    }
};

}  // namespace

EntityList AcDbAlignedDimension::explode() const {
    AcGeVector3d way = xLine2Point - xLine1Point, along = way.normal();
    if (way.isZeroLength())
        return {};
    DimensionDrawer drawer(*this, dimensionStyle);
    // Out from the measured points to the dimension line.
    AcGeVector3d out = dimLinePoint - xLine1Point;
    out = out - along * out.dotProduct(along);
    double distance = out.length();
    out = out.isZeroLength() ? along.perpVector() : out.normal();
    AcGePoint3d ends[] = {xLine1Point + out * distance, xLine2Point + out * distance};
    double offset = std::min(drawer.length("DIMEXO", 0.625), distance),
           beyond = drawer.length("DIMEXE", 1.25);
    drawer.line(xLine1Point + out * offset, ends[0] + out * beyond, "DIMCLRE");
    drawer.line(xLine2Point + out * offset, ends[1] + out * beyond, "DIMCLRE");
    drawer.line(ends[0], ends[1], "DIMCLRD");
    drawer.arrow(ends[0], -along, out);
    drawer.arrow(ends[1], along, out);
    bool above = !ownTextPosition && drawer.variable("DIMTAD", 1) != 0;
    drawer.text(dimensionText, {}, way.length(), ownTextPosition ? textPosition : ends[0] + way * 0.5, along,
                along.crossProduct(out), above);
    return std::move(drawer.parts);
}

EntityList AcDbRadialDimension::explode() const {
    AcGeVector3d way = chordPoint - center, along = way.normal();
    if (way.isZeroLength())
        return {};
    DimensionDrawer drawer(*this, dimensionStyle);
    AcGeVector3d across = along.isParallelTo(AcGeVector3d::kZAxis)
                              ? AcGeVector3d::kXAxis
                              : AcGeVector3d::kZAxis.crossProduct(along).normal();
    AcGePoint3d end = chordPoint + along * leaderLength;
    drawer.line(center, end, "DIMCLRD");
    drawer.arrow(chordPoint, along, across);
    drawer.text(dimensionText, QStringLiteral("R"), way.length(), center + (end - center) * 0.5, along,
                along.crossProduct(across), true);
    return std::move(drawer.parts);
}
