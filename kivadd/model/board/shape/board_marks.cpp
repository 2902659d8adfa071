#include "kivadd/boardshape/texture_marks.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/curves.h"

#include <numbers>

namespace {

void add(EntityList& list, std::unique_ptr<AcDbEntity> entity, const QString& layer, int colour,
         const AcGeMatrix3d& place) {
    kiv_SetObjLayer(entity.get(), layer, false);
    entity->setColorIndex(colour);
    entity->transformBy(place);
    list.push_back(std::move(entity));
}

// An entity outside of the drawing; a circle becomes a polyline.
std::unique_ptr<AcDbCurve> outlineOf(const Curve& curve) {
    const auto* circle = std::get_if<ArcShape>(&curve.shape);
    if (!circle)
        return AcDbCurve::create(curve);
    const AcGePoint3d& c = circle->center;
    auto line = std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{c.x + circle->radius, c.y}, 1}, {{c.x - circle->radius, c.y}, 1}},
        true);
    line->elevation = c.z;
    return line;
}

// The edges of a pane with this outline: it below, a copy above, and lines between its corners.
void addGlassEdges(EntityList& list, std::unique_ptr<AcDbCurve> outline, double height, bool atOrigin,
                   const AcGeMatrix3d& place) {
    AcDbExtents extents;
    if (!outline || !outline->getGeomExtents(extents))
        return;
    AcGeVector3d down = AcGePoint3d{} - extents.minPoint;
    if (!atOrigin)
        down.x = down.y = 0;
    outline->transformBy(AcGeMatrix3d::translation(down));
    std::unique_ptr<AcDbEntity> upper(static_cast<AcDbEntity*>(outline->copy().release()));
    upper->transformBy(AcGeMatrix3d::translation({0, 0, height}));
    if (outline->isKindOf(AcDbPolyline::GetThisClass())) {
        auto& line = static_cast<AcDbPolyline&>(*outline);
        for (int i = 0; i < line.numVerts(); i++) {
            AcGePoint3d corner = line.getPointAt(i);
            add(list, std::make_unique<AcDbLine>(corner, corner + AcGeVector3d{0, 0, height}),
                kGlassMarkLayer, kGlassMarkColour, place);
        }
    }
    add(list, std::move(upper), kGlassMarkLayer, kGlassMarkColour, place);
    add(list, std::move(outline), kGlassMarkLayer, kGlassMarkColour, place);
}

void addLines(EntityList& list, std::vector<std::unique_ptr<AcDbLine>> lines, const AcGeMatrix3d& place) {
    for (auto& line : lines) {
        line->transformBy(place);
        list.push_back(std::move(line));
    }
}

} // namespace

// A quarter circle about the origin, from the length towards the width, halfway up the thickness. Boards with
// a core of strips show some of them.
EntityList Board::MakeBoardMark() {
    constexpr double kRadius = 200, kMargin = 50, kStripWidth = 30;
    constexpr int kSteps = 8;
    const double r = std::min({kRadius, L, W});
    const AcGeMatrix3d place = movedBy(thickness() * (H / 2)).toWorld();
    EntityList marks;
    auto mark = [&](std::unique_ptr<AcDbEntity> entity) {
        add(marks, std::move(entity), "BoardMark", 0, place);
    };

    auto arc = std::make_unique<AcDbPolyline>();
    for (int i = 0; i <= kSteps; i++) {
        double angle = i * std::numbers::pi / 2 / kSteps;
        arc->addVertex({r * std::cos(angle), r * std::sin(angle)});
    }
    mark(std::move(arc));

    if (IsFrameBoard() && r > kMargin + kStripWidth) {
        auto reach = [r](double x) { return std::sqrt(r * r - x * x); };
        const double strip = (r - kMargin - kStripWidth) / 2 + kMargin;
        mark(std::make_unique<AcDbLine>(AcGePoint3d{kMargin, 0, 0}, AcGePoint3d{kMargin, reach(kMargin), 0}));
        mark(std::make_unique<AcDbLine>(AcGePoint3d{kMargin, kMargin, 0},
                                        AcGePoint3d{reach(kMargin), kMargin, 0}));
        for (double x : {strip, strip + kStripWidth})
            mark(std::make_unique<AcDbLine>(AcGePoint3d{x, kMargin, 0}, AcGePoint3d{x, reach(x), 0}));
    }
    return marks;
}

// The mark stands a little off both faces, so that it isn't hidden by them. One that a smaller board has left
// in the air goes back to its middle.
EntityList Board::MakeWoodTextureMark() {
    constexpr double kGap = 2;
    if (tmark.x < 0 || tmark.x > L || tmark.y < 0 || tmark.y > W) {
        tmark.x = L / 2;
        tmark.y = W / 2;
    }
    const AcGeMatrix3d place = toWorld();
    EntityList marks;
    if (tmark.arrow) {
        for (double height : {H + kGap, -kGap}) {
            auto arrow =
                kiv_MakeAcDbPolyline(GetTMarkOutline(tmark.x, tmark.y, tmark.size, tmark.angle), false);
            if (!arrow)
                continue;
            arrow->elevation = height;
            add(marks, std::move(arrow), "TMark", 0, place);
        }
        return marks;
    }
    // The figure of the library is 100 long. It grows less in width than in length.
    const double size = tmark.size / 100;
    for (double height : {-kGap, H + kGap}) {
        auto figure = referTo("tmark.dwg", {tmark.x, tmark.y, height}, tmark.angle, "TMark");
        if (!figure)
            continue;
        figure->scale = {size, size > 1 ? (size - 1) / 3 + 1 : size, 1};
        figure->transformBy(place);
        keep(std::move(figure));
    }
    return marks;
}

void FurnitureBoard::PutOnGlassLayer() {
    for (auto& entity : entities) {
        if (!sameText(entity->layer(), "hidden"))
            kiv_SetObjLayer(entity.get(), "玻璃", false);
    }
}

void Board::MakeGlassFrame() {
    const AcGeMatrix3d place = toWorld();
    if (matStyle == Kiv::Board_MatStyle::Mirror) {
        for (double height : {-1.0, H + 1})
            addLines(entities, kiv_CreateMirrorLines({0, 0, height}, {L, W, height}), place);
        return;
    }
    if (matStyle != Kiv::Board_MatStyle::Glass)
        return;
    PutOnGlassLayer();
    if (const std::optional<Curve> outline = fullSizeOutline())
        addGlassEdges(entities, outlineOf(*outline), H, true, place);
    for (const tagBDCaveData& cave : *caves) {
        if (!(cave.dirPoint - cave.facePoint).isParallelTo(p3 - p0, kAligned))
            continue;
        Curve line = cave.line;
        line.transformBy(place.inverse());
        addGlassEdges(entities, outlineOf(line), H, false, place);
    }
    addLines(entities, kiv_CreateGlassLines({0, 0, H / 2}, {L, W, H / 2}), place);
}

AcDbObjectIdArray Board::CreateBdGlassLines() {
    EntityList lines;
    addLines(lines, kiv_CreateGlassLines({0, 0, H + 1}, {L, W, H + 1}), toWorld());
    AcDbObjectIdArray ids;
    for (auto& line : lines)
        ids.push_back(AcDbDatabase::working().append(std::move(line)));
    return ids;
}
