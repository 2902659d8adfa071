// How dimensions look: the lines, arrows and texts into which they can be taken apart.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/dimension_variables.h"
#include "platform/drawing/rotated_dimension.h"
#include "platform/drawing/tables.h"
#include "platform/geometry/plane.h"

#include <algorithm>
#include <QLocale>

namespace {

double valueIn(const std::map<QString, double>& variables, std::string_view name) {
    const auto found = variables.find(QLatin1String(name));
    return found != variables.end()
               ? found->second
               : std::ranges::find(dimensionVariables, name, &DimensionVariable::name)->usual;
}

// Those of the style, and over them what another program has set for this dimension alone: "DSTYLE", a brace,
// then a variable's number and its value in turn.
std::map<QString, double> variablesOf(const AcDbEntity& dimension, const AcDbDimStyleTableRecord* style) {
    std::map<QString, double> variables = style ? style->variables : std::map<QString, double>();
    const ResbufList& data = dimension.xData("ACAD");
    const size_t start = std::ranges::find(data, resbuf(XCode::Text, "DSTYLE")) - data.begin();
    for (size_t i = start + 2; i + 1 < data.size() && data[i].code == XCode::Short; i += 2) {
        const auto known =
            std::ranges::find(dimensionVariables, std::get<int>(data[i].value), &DimensionVariable::code);
        if (known == std::end(dimensionVariables))
            continue;
        if (const double* real = std::get_if<double>(&data[i + 1].value))
            variables[known->name] = *real;
        else if (const int* integer = std::get_if<int>(&data[i + 1].value))
            variables[known->name] = *integer;
    }
    return variables;
}

class DimensionDrawer {
public:
    DimensionDrawer(const AcDbEntity& dimension, AcDbObjectId style)
        : dimension(dimension), style(style), variables(variablesOf(dimension, this->style.get())),
          scale(variable("DIMSCALE")) {
        if (scale == 0) // as others leave it to the sheet
            scale = 1;
    }

    EntityList parts;

    double variable(const char* name) const { return valueIn(variables, name); }
    double length(const char* name) const { return variable(name) * scale; }

    void line(const AcGePoint3d& from, const AcGePoint3d& to, const char* colour) {
        if (!(from == to))
            add(std::make_unique<AcDbLine>(from, to), colour);
    }

    // At the tip of a line that comes in this direction; `across` is square to it.
    void arrow(const AcGePoint3d& tip, const AcGeVector3d& direction, const AcGeVector3d& across) {
        constexpr double slimness = 6;
        double size = length("DIMASZ");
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
        const double decimals = std::clamp(variable("DIMDEC"), 0.0, 8.0); // whatever a file says
        QString number = QString::number(measured * variable("DIMLFAC"), 'f', int(decimals));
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
        words->height = length("DIMTXT");
        words->normal = normal;
        words->rotation = direction.angle();
        words->horizontalMode = AcDb::kTextCenter;
        words->verticalMode = AcDb::kTextVertMid;
        double lift = aboveLine ? length("DIMGAP") + words->height / 2 : 0;
        words->position = words->alignmentPoint = at + normal.crossProduct(along) * lift;
        add(std::move(words), "DIMCLRT");
    }

private:
    const AcDbEntity& dimension;
    AcDbObjectPointer<AcDbDimStyleTableRecord> style;
    std::map<QString, double> variables;
    double scale;

    void add(std::unique_ptr<AcDbEntity> part, const char* colour) {
        part->setPropertiesFrom(dimension);
        constexpr int byBlock = 0;
        if (int index = int(variable(colour)); index != byBlock)
            part->setColorIndex(index);
        parts.push_back(std::move(part));
    }
};

// `way` is what the dimension measures, from its first point on.
EntityList drawLinear(const AcDbAlignedDimension& dimension, const AcGeVector3d& way) {
    if (way.isZeroLength())
        return {};
    DimensionDrawer drawer(dimension, dimension.dimensionStyle);
    const AcGeVector3d along = way.normal();
    const AcGePoint3d start = AcGeLine3d{dimension.dimLinePoint, along}.closestPointTo(dimension.xLine1Point),
                      end = start + way;
    // From a measured point to the dimension line.
    const auto outwards = [&](const AcGePoint3d& point, const AcGePoint3d& foot) {
        return point == foot ? along.perpVector() : (foot - point).normal();
    };
    for (const auto& [point, foot] :
         {std::pair(dimension.xLine1Point, start), {dimension.xLine2Point, end}}) {
        const AcGeVector3d out = outwards(point, foot);
        const double offset = std::min(drawer.length("DIMEXO"), point.distanceTo(foot));
        drawer.line(point + out * offset, foot + out * drawer.length("DIMEXE"), "DIMCLRE");
    }
    const AcGeVector3d out = outwards(dimension.xLine1Point, start);
    drawer.line(start, end, "DIMCLRD");
    drawer.arrow(start, -along, out);
    drawer.arrow(end, along, out);
    const bool above = !dimension.ownTextPosition && drawer.variable("DIMTAD") != 0;
    drawer.text(dimension.dimensionText, {}, way.length(),
                dimension.ownTextPosition ? dimension.textPosition : start + way * 0.5, along,
                along.crossProduct(out), above);
    return std::move(drawer.parts);
}

} // namespace

QString lookOf(const AcDbDimStyleTableRecord& style) {
    QString look = style.textStyle.toLower();
    for (const DimensionVariable& variable : dimensionVariables)
        look += ' ' +
                QString::number(valueIn(style.variables, variable.name), 'g', QLocale::FloatingPointShortest);
    return look;
}

EntityList AcDbAlignedDimension::explode() const { return drawLinear(*this, xLine2Point - xLine1Point); }
EntityList AcDbRotatedDimension::explode() const { return drawLinear(*this, measuredEnd() - xLine1Point); }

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
