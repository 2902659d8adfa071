#include "app/dimension_parts.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

namespace {

// The variables of a dimension's style, lengths in drawing units.
class Style {
public:
    explicit Style(AcDbObjectId id) : record(id) {}

    double length(const char* name, double usual) const { return value(name, usual) * value("DIMSCALE", 1); }
    int number(const char* name, int usual) const { return int(value(name, usual)); }

private:
    double value(const char* name, double usual) const {
        if (!record)
            return usual;
        const auto found = record->variables.find(name);
        return found == record->variables.end() ? usual : found->second;
    }

    const AcDbObjectPointer<AcDbDimStyleTableRecord> record;
};

class Parts {
public:
    Parts(const AcDbEntity& dimension, AcDbObjectId style) : dimension(dimension), style(style) {}

    void addLine(const AcGePoint3d& from, const AcGePoint3d& to, const char* colour) {
        add(std::make_unique<AcDbLine>(from, to), colour);
    }

    // Its point stands at `tip`, it comes from the direction of `from`.
    void addArrow(const AcGePoint3d& tip, const AcGePoint3d& from, const AcGeVector3d& normal) {
        constexpr double kSlimness = 1.0 / 6;
        const AcGeVector3d back = (from - tip).normal() * style.length("DIMASZ", 2.5);
        const AcGeVector3d side = normal.crossProduct(back) * kSlimness;
        auto arrow = std::make_unique<AcDbFace>();
        arrow->vertices[0] = tip;
        arrow->vertices[1] = tip + back + side;
        arrow->vertices[2] = arrow->vertices[3] = tip + back - side;
        add(std::move(arrow), "DIMCLRD");
    }

    void addText(const QString& own, const QString& measured, const AcGePoint3d& at, AcGeVector3d along,
                 const AcGeVector3d& normal) {
        auto text = std::make_unique<AcDbText>();
        text->textString = own.isEmpty() ? measured : QString(own).replace("<>", measured);
        text->height = style.length("DIMTXT", 2.5);
        text->normal = normal;
        // Readable from below or from the right.
        const AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(normal);
        const AcGeVector2d flat{along.dotProduct(plane.axis(0)), along.dotProduct(plane.axis(1))};
        constexpr double kAlmostUpright = 1e-6;
        const bool isUpsideDown = flat.x < -kAlmostUpright || (flat.x < kAlmostUpright && flat.y < 0);
        text->rotation = (isUpsideDown ? -flat : flat).angle();
        text->horizontalMode = AcDb::kTextCenter;
        text->alignmentPoint = at;
        add(std::move(text), "DIMCLRT");
    }

    QString number(double value) const { return QString::number(value, 'f', std::clamp(style.number("DIMDEC", 0), 0, 8)); }
    double gap() const { return style.length("DIMGAP", 0.6); }

    const AcDbEntity& dimension;
    const Style style;
    EntityList list;

private:
    void add(std::unique_ptr<AcDbEntity> part, const char* colour) {
        constexpr int kByBlock = 0;
        part->setPropertiesFrom(dimension);
        part->setColorIndex(style.number(colour, kByBlock));
        list.push_back(std::move(part));
    }
};

EntityList partsOf(const AcDbAlignedDimension& dimension) {
    Parts parts(dimension, dimension.dimensionStyle);
    const AcGePoint3d &first = dimension.xLine1Point, &second = dimension.xLine2Point;
    const AcGeVector3d along = (second - first).normal();
    const AcGeVector3d toLine = dimension.dimLinePoint - first;
    AcGeVector3d away = toLine - along * toLine.dotProduct(along);
    if (along.isZeroLength())
        return {};
    AcGeVector3d normal = along.crossProduct(away).normal();
    if (away.isZeroLength())
        normal = along.perpVector();
    else if (normal.z < 0 || (normal.z == 0 && normal.y > 0))
        normal = -normal;  // read from above or from the front

    const AcGeVector3d out = away.normal();
    const AcGePoint3d from = first + away, to = second + away;
    const double start = parts.style.length("DIMEXO", 0.6), beyond = parts.style.length("DIMEXE", 1.3);
    parts.addLine(first + out * start, from + out * beyond, "DIMCLRE");
    parts.addLine(second + out * start, to + out * beyond, "DIMCLRE");
    parts.addLine(from, to, "DIMCLRD");
    parts.addArrow(from, to, normal);
    parts.addArrow(to, from, normal);
    const AcGeVector3d above = normal.crossProduct(along) * (normal.crossProduct(along).dotProduct(out) < 0 ? -1 : 1);
    const AcGePoint3d middle = from + (to - from) / 2 + above * parts.gap();
    parts.addText(dimension.dimensionText, parts.number(first.distanceTo(second)),
                  dimension.ownTextPosition ? dimension.textPosition : middle, along, normal);
    return std::move(parts.list);
}

EntityList partsOf(const AcDbRadialDimension& dimension) {
    Parts parts(dimension, dimension.dimensionStyle);
    const AcGeVector3d radius = dimension.chordPoint - dimension.center;
    if (radius.isZeroLength())
        return {};
    const AcGePoint3d end = dimension.chordPoint + radius.normal() * dimension.leaderLength;
    parts.addLine(dimension.center, end, "DIMCLRD");
    parts.addArrow(dimension.chordPoint, dimension.center, AcGeVector3d::kZAxis);
    parts.addText(dimension.dimensionText, "R" + parts.number(radius.length()), end, radius, AcGeVector3d::kZAxis);
    return std::move(parts.list);
}

}  // namespace

EntityList dimensionParts(const AcDbEntity& entity) {
    if (entity.isKindOf(AcDbAlignedDimension::GetThisClass()))
        return partsOf(static_cast<const AcDbAlignedDimension&>(entity));
    if (entity.isKindOf(AcDbRadialDimension::GetThisClass()))
        return partsOf(static_cast<const AcDbRadialDimension&>(entity));
    return {};
}
