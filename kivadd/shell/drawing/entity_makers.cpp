/*
 * Makes lines, texts, dimensions, polylines, regions and solids, and the styles that some of them
 * need. One set of functions hands the finished entity to the caller; the other passes it on to
 * the drawing, mostly through add, which sets the layer, and returns the new id. Texts and
 * dimension styles refer to their text style by name, so the style is prepared before it is used.
 * Solids are built from a region and reach the caller's pointer only when the modelling succeeded.
 */
#include "kivadd/shell/drawing/entity_makers.h"

#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"
#include "platform/solids/solids.h"

#include <numbers>

namespace {

const QString kTextStyle = QStringLiteral("TTFONTSTYLE");
const QString kDimensionStyle = QStringLiteral("KIV_DIMSTYLE");
constexpr double kCreatedLineScale = 0.005;

// Takes over the entity, puts it on its layer and appends it to model or paper space. The id stays
// null when the drawing doesn't take the entity, and that is the caller's only sign of failure.
AcDbObjectId add(std::unique_ptr<AcDbEntity> entity, const QString& layer, bool modelSpace = true) {
    kiv_SetObjLayer(entity.get(), layer, false);
    AcDbObjectId id;
    kiv_addToModelSpace(id, std::move(entity), modelSpace);
    return id;
}

// A user's change of the style is undone by the next text.
void prepareTextStyle() {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const QString typeface = "細明體";
    const AcDbObjectId id = drawing.findRecord<AcDbTextStyleTableRecord>(kTextStyle);
    if (id.isNull()) {
        auto style = std::make_unique<AcDbTextStyleTableRecord>();
        style->name = kTextStyle;
        style->typeface = typeface;
        drawing.addRecord(std::move(style));
    } else if (AcDbObjectPointer<AcDbTextStyleTableRecord>(id)->typeface != typeface) {
        // The pointer in the condition was a temporary and is already closed, so the style can be
        // opened again for writing. It is opened that way only when the typeface differs.
        AcDbObjectPointer<AcDbTextStyleTableRecord>(id, AcDb::kForWrite)->typeface = typeface;
    }
}

// A solid made by `make`, on its layer and in its colour.
template <class Make>
bool makeSolid(const QString& layer, int colour, std::unique_ptr<AcDb3dSolid>& solid, Make make) {
    // `make` fills a fresh solid and reports whether that worked. The caller's `solid` is replaced
    // only after success; on failure it keeps what it held and the fresh one is destroyed.
    auto made = std::make_unique<AcDb3dSolid>();
    if (!make(*made))
        return false;
    made->setColorIndex(colour);
    kiv_SetObjLayer(made.get(), layer, false);
    solid = std::move(made);
    return true;
}

// The line isn't added to the drawing; it belongs to the caller.
std::unique_ptr<AcDbLine> markLine(const AcGePoint3d& from, const AcGePoint3d& to, const QString& layer,
                                   int colour) {
    auto line = std::make_unique<AcDbLine>(from, to);
    line->setColorIndex(colour);
    kiv_SetObjLayer(line.get(), layer, false);
    return line;
}

} // namespace

AcDbObjectId kiv_MakePoint(const AcGePoint3d& position, const QString& layer) {
    return add(std::make_unique<AcDbPoint>(position), layer);
}

AcDbObjectId kiv_MakeLine(const AcGePoint3d& start, const AcGePoint3d& end, const QString& layer,
                          int colour) {
    auto line = std::make_unique<AcDbLine>(start, end);
    line->setColorIndex(colour);
    return add(std::move(line), layer);
}

AcDbObjectId kiv_CreateLine(const AcGePoint3d& start, const AcGePoint3d& end, int colour,
                            const QString& layer, const QString& lineType) {
    auto line = std::make_unique<AcDbLine>(start, end);
    line->setColorIndex(colour);
    line->setLinetype(lineType);
    line->setLinetypeScale(kCreatedLineScale);
    return add(std::move(line), layer);
}

AcDbObjectId kiv_DrawRectangle(const AcGePoint3d& corner, double width, double height, int colour,
                               const QString& layer) {
    auto rectangle = kiv_MakeRect(width, height);
    // kiv_MakeRect starts at (0,0), so each vertex is moved by the corner. With corner (10,20),
    // width 100 and height 50 the rectangle runs from (10,20) to (110,70). Negative sizes extend
    // it to the left or downwards.
    for (AcDbPolyline::Vertex& vertex : rectangle->vertices)
        vertex.point = vertex.point + AcGeVector2d{corner.x, corner.y};
    rectangle->setColorIndex(colour);
    return add(std::move(rectangle), layer);
}

AcDbObjectId kiv_CreateText(const AcGePoint3d& position, const QString& text, double height, bool modelSpace,
                            AcDb::TextHorzMode mode, const QString& layer, int colour) {
    return add(kiv_GetTextPtr(position, text, height, mode, layer, colour), layer, modelSpace);
}

AcDbObjectId kiv_CreateAttdef(double height, const AcGePoint3d& position, const QString& tag,
                              const QString& prompt, const QString& text, bool invisible, bool preset,
                              const QString& layer, int colour) {
    auto definition = std::make_unique<AcDbAttributeDefinition>();
    // For text that isn't left-aligned the alignment point decides the place, so it is set
    // together with the position.
    definition->position = definition->alignmentPoint = position;
    definition->height = height;
    definition->horizontalMode = AcDb::kTextCenter;
    definition->tag = tag;
    definition->prompt = prompt;
    definition->textString = text;
    definition->invisible = invisible;
    definition->preset = preset;
    definition->fieldLength = 30;
    definition->setColorIndex(colour);
    return add(std::move(definition), layer);
}

AcDbObjectId kiv_CreateLinearDimension(const AcGePoint3d& first, const AcGePoint3d& second,
                                       const AcGePoint3d& onDimensionLine, const QString& text,
                                       const QString& layer, AcDbObjectId style) {
    auto dimension = std::make_unique<AcDbAlignedDimension>();
    dimension->xLine1Point = first;
    dimension->xLine2Point = second;
    dimension->dimLinePoint = onDimensionLine;
    dimension->dimensionText = text;
    dimension->dimensionStyle = style;
    // Between short extension lines the style would put the text beside them.
    const double length = first.distanceTo(second);
    // Both limits are excluded: at exactly 20 or 40 the style places the text.
    if (length > 20 && length < 40) {
        const AcGeVector3d along = second - first;
        // The plane stands across the measured direction at its middle, and the line is the
        // dimension line, so they meet at the middle of the dimension line. From (0,0) to (30,0)
        // with (5,8) on the dimension line, the plane is x = 15, the line y = 8 and the text goes
        // to (15,8). The result of the intersection decides whether the dimension uses that
        // position.
        dimension->ownTextPosition = AcGePlane{first + along * 0.5, along}.intersectWith(
            AcGeLine3d{onDimensionLine, along}, dimension->textPosition);
    }
    return add(std::move(dimension), layer);
}

AcDbObjectId kiv_CreateRadialDimension(const AcGePoint3d& centre, const AcGePoint3d& onCircle,
                                       double leaderLength, const QString& text, const QString& layer,
                                       AcDbObjectId style) {
    auto dimension = std::make_unique<AcDbRadialDimension>();
    dimension->center = centre;
    dimension->chordPoint = onCircle;
    dimension->leaderLength = leaderLength;
    dimension->dimensionText = text;
    dimension->dimensionStyle = style;
    return add(std::move(dimension), layer);
}

bool kiv_transformCircleToPline(AcDbObjectId id, AcDbObjectId& polyline) {
    const AcDbObjectPointer<AcDbCircle> circle(id);
    if (!circle)
        return false;
    const AcGePoint3d c = circle->center;
    const double r = circle->radius;
    // A bulge is the tangent of a quarter of the arc's angle, so 1 means a half circle. Centre
    // (5,5) and radius 2 give vertices (7,5) and (3,5), and two half circles between them, the
    // second through the closing segment. The circle itself stays in the drawing.
    auto halves = std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{c.x + r, c.y}, 1}, {{c.x - r, c.y}, 1}}, true);
    halves->elevation = c.z;
    return kiv_addToModelSpace(polyline, std::move(halves), true);
}

AcDbObjectId drawCurve(const Curve& curve) { return add(AcDbCurve::create(curve), "0"); }

AcDbObjectId drawHidden(const std::optional<Curve>& curve) {
    if (!curve)
        return {};
    auto entity = AcDbCurve::create(*curve);
    // The layer has to be set while the entity is still owned here, since the next line gives it
    // away.
    kiv_SetObjLayer(entity.get(), "Hidden", true);
    return AcDbDatabase::working().append(std::move(entity));
}

std::unique_ptr<AcDbPolyline> kiv_MakeRect(double length, double width) {
    return kiv_MakeAcDbPolyline({{0, 0}, {length, 0}, {length, width}, {0, width}}, true);
}

std::unique_ptr<AcDbPolyline> kiv_MakeAcDbPolyline(const std::vector<AcGePoint2d>& points, bool closed) {
    // One point makes no segment, so the result is null and callers with a variable number of
    // points have to expect that. Closing is done by the flag; the first point must not be
    // repeated at the end.
    if (points.size() < 2)
        return nullptr;
    auto polyline = std::make_unique<AcDbPolyline>();
    for (const AcGePoint2d& point : points)
        polyline->addVertex(point);
    polyline->closed = closed;
    return polyline;
}

// A regular polygon inscribed in the circle, its first vertex at angle 0 and the others
// counterclockwise. Four vertices with radius 10 around (0,0) give (10,0), (0,10), (-10,0) and
// (0,-10), up to rounding. The check for three also guarantees that kiv_MakeAcDbPolyline returns a
// polyline, which is used below without a test.
std::unique_ptr<AcDbPolyline> kiv_MakeDivideCircle(const AcGePoint3d& centre, double radius, int count) {
    if (count < 3)
        return nullptr;
    std::vector<AcGePoint2d> points;
    for (int i = 0; i < count; ++i) {
        const double angle = i * 2 * std::numbers::pi / count;
        points.push_back({centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle)});
    }
    auto polygon = kiv_MakeAcDbPolyline(points, true);
    polygon->elevation = centre.z;
    return polygon;
}

std::unique_ptr<AcDbText> kiv_GetTextPtr(const AcGePoint3d& position, const QString& text, double height,
                                         AcDb::TextHorzMode mode, const QString& layer, int colour) {
    // The text names its style, so the style must exist first. This means that the drawing may
    // change even if the caller never adds the text.
    prepareTextStyle();
    auto entity = std::make_unique<AcDbText>();
    entity->textStyle = kTextStyle;
    entity->textString = text;
    entity->height = height;
    entity->horizontalMode = mode;
    entity->position = entity->alignmentPoint = position;
    entity->setColorIndex(colour);
    kiv_SetObjLayer(entity.get(), layer, false);
    return entity;
}

std::unique_ptr<AcDbRegion> kiv_MakeRegion(const AcDbCurve& closedCurve) {
    return AcDbRegion::createFromCurves({&closedCurve});
}

bool kiv_MakeExtrude(const AcDbCurve& closedCurve, double height, double taper, const QString& layer,
                     int colour, std::unique_ptr<AcDb3dSolid>& solid) {
    const auto region = kiv_MakeRegion(closedCurve);
    // Without a region, as for a curve that encloses no area, the result is false and `solid` is
    // left alone. The region is needed only during the extrusion and is freed on return.
    return region && makeSolid(layer, colour, solid,
                               [&](AcDb3dSolid& made) { return made.extrude(*region, height, taper); });
}

bool kiv_MakeLoft(AcDbObjectId path, AcDbObjectId regionId, const QString& layer, int colour,
                  std::unique_ptr<AcDb3dSolid>& solid) {
    const AcDbObjectPointer<AcDbCurve> curve(path);
    const AcDbObjectPointer<AcDbRegion> region(regionId);
    // Both ids must open, as a curve and as a region; the two pointers stay open until the
    // extrusion along the path is done.
    return curve && region && makeSolid(layer, colour, solid, [&](AcDb3dSolid& made) {
               return made.extrudeAlongPath(*region, *curve);
           });
}

std::vector<std::unique_ptr<AcDbLine>> kiv_CreateGlsLines(const AcGePoint3d& first, const AcGePoint3d& second,
                                                          const QString& layer, int colour) {
    const AcGeVector3d along = second - first;
    // A vector level with the XY plane and at right angles to the diagonal, a twentieth of its
    // length long.
    const AcGeVector3d aside = along.crossProduct(AcGeVector3d::kZAxis).normal() * (along.length() / 20);
    const AcGePoint3d middle = first + along * 0.5;
    std::vector<std::unique_ptr<AcDbLine>> lines;
    const auto stroke = [&](const AcGePoint3d& centre, double half) {
        lines.push_back(markLine(centre - along * half, centre + along * half, layer, colour));
    };
    // `half` is a fraction of the diagonal on either side of the centre, so the middle stroke
    // covers a third of it and the outer ones a tenth each. From (0,0) to (60,0) the middle stroke
    // runs from x = 20 to 40, and the others from 27 to 33 at y = -3 and 3.
    stroke(middle, 1.0 / 6);
    stroke(middle + aside, 1.0 / 20);
    stroke(middle - aside, 1.0 / 20);
    return lines;
}

std::vector<std::unique_ptr<AcDbLine>> kiv_CreateGlassLines(const AcGePoint3d& first,
                                                            const AcGePoint3d& second) {
    return kiv_CreateGlsLines(first, second, kGlassMarkLayer, kGlassMarkColour);
}

std::vector<std::unique_ptr<AcDbLine>> kiv_CreateMirrorLines(const AcGePoint3d& first,
                                                             const AcGePoint3d& second) {
    const double dx = second.x - first.x, dy = second.y - first.y;
    // The strokes lie at the height of the first corner; the second corner's z plays no part.
    const AcGePoint3d centre{first.x + dx / 2, first.y + dy / 2, first.z};
    const auto upright = [&](double x, double half) {
        return markLine({centre.x + x, centre.y - half, centre.z}, {centre.x + x, centre.y + half, centre.z},
                        kGlassMarkLayer, kGlassMarkColour);
    };
    std::vector<std::unique_ptr<AcDbLine>> lines;
    // Unlike the glass strokes these are upright, whatever the slope of the diagonal. Corners
    // (0,0) and (600,1800) give a long stroke at x = 300 from y = 300 to 1500 and a short one at x
    // = 200 from 800 to 1000. The distance of 100 is fixed and doesn't grow with the mirror.
    lines.push_back(upright(0, dy / 3));
    lines.push_back(upright(-100, dy / 18));
    return lines;
}

void kiv_SetDimensionStyle(double textHeight) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId text = drawing.findRecord<AcDbTextStyleTableRecord>("ROMANS");
    if (text.isNull()) {
        auto style = std::make_unique<AcDbTextStyleTableRecord>();
        style->name = "ROMANS";
        text = drawing.addRecord(std::move(style));
    }
    const AcDbObjectPointer<AcDbTextStyleTableRecord> romans(text, AcDb::kForWrite);
    // The fonts are set on each call, so an existing ROMANS style is changed too, with the texts
    // that use it.
    romans->fontFile = "txt.shx";
    romans->bigFontFile = "hztxt.shx";

    AcDbObjectId dimension = drawing.findRecord<AcDbDimStyleTableRecord>(kDimensionStyle);
    if (dimension.isNull()) {
        auto style = std::make_unique<AcDbDimStyleTableRecord>();
        style->name = kDimensionStyle;
        style->textStyle = "ROMANS";
        // These values, textHeight among them, go in only when the style is created; an existing
        // style keeps its own text height. The two variables below are set on each call.
        style->variables = {{"DIMSCALE", 1}, {"DIMFIT", 3},          {"DIMCEN", 0}, {"DIMASZ", 10},
                            {"DIMDEC", 0},   {"DIMEXE", 10},         {"DIMEXO", 0}, {"DIMLFAC", 1},
                            {"DIMGAP", 5},   {"DIMTIH", 0},          {"DIMTOH", 1}, {"DIMCLRD", 3},
                            {"DIMCLRE", 3},  {"DIMTXT", textHeight}, {"DIMCLRT", 2}};
        dimension = drawing.addRecord(std::move(style));
    }
    const AcDbObjectPointer<AcDbDimStyleTableRecord> style(dimension, AcDb::kForWrite);
    style->variables["DIMJUST"] = 0;
    style->variables["DIMTAD"] = 1;
    acedCommand("DIMSTYLE", {"R", kDimensionStyle});
}

bool kiv_SetLineType(AcDbObjectId id, double scale, const QString& lineType) {
    const AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite);
    if (!entity)
        return false;
    entity->setLinetype(lineType);
    entity->setLinetypeScale(scale);
    return true;
}
