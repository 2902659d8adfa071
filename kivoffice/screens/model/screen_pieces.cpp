// The entities of which a screen is made, and the sections of those that are swept.

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"
#include "platform/solids/upright_sweeps.h"

namespace {

// From a flat panel to the world: X runs along it, Y up, and Z to the side of face 1.
AcGeMatrix3d panelFrame(const PlanPoints& ends, double z) {
    const std::vector<AcGePoint3d> foot = PointsAtHeight(ends, z);
    return kiv_GetUcsMatrix(foot[0], foot[1], foot[0] + AcGeVector3d::kZAxis);
}

// One block serves all panels of a drawing. Null without the file.
AcDbObjectId grainBlock() {
    const QString name = "A_Wd$$01";
    AcDbDatabase& drawing = AcDbDatabase::working();
    const AcDbObjectId known = drawing.findRecord<AcDbBlockTableRecord>(name);
    if (!known.isNull())
        return known;
    const std::unique_ptr<AcDbDatabase> source = readSymbol(name + ".dwg");
    return source ? drawing.insert(name, *source) : AcDbObjectId();
}

// Where the legs of a path meet twice, as the tops of two screens do, one point is enough.
std::vector<AcGePoint3d> withoutRepeats(const std::vector<AcGePoint3d>& path) {
    std::vector<AcGePoint3d> kept;
    for (const AcGePoint3d& point : path) {
        if (kept.empty() || kept.back().distanceTo(point) >= 1)
            kept.push_back(point);
    }
    return kept;
}

} // namespace

void ScreenSolids::add(std::unique_ptr<AcDbEntity> entity, const QString& layer, int colour) {
    kiv_SetObjLayer(entity.get(), layer, false);
    entity->setColorIndex(colour);
    made.push_back(std::move(entity));
}

void ScreenSolids::markInPlan(const PlanPoints& points, int colour) {
    if (std::unique_ptr<AcDbPolyline> line = kiv_MakeAcDbPolyline(points, false)) {
        line->elevation = screen.baseZ;
        add(std::move(line), "2d", colour);
    }
}

void ScreenSolids::MakePlaneMark(const PlanPoints& points) {
    constexpr int kCyan = 4;
    const PlanPoints right = parallelTo(points, screen.H / 2), left = parallelTo(points, -screen.H / 2);
    markInPlan(right, kCyan);
    markInPlan(left, kCyan);
    if (right.empty() || left.empty())
        return;
    const auto ends = PointsAtHeight({right.front(), left.front(), right.back(), left.back()}, screen.baseZ);
    add(std::make_unique<AcDbLine>(ends[0], ends[1]), "2d", kCyan);
    add(std::make_unique<AcDbLine>(ends[2], ends[3]), "2d", kCyan);
}

// The faces look outwards: those of face 1 to the right.
void ScreenSolids::MakeSingleFaceExtrusion(bool first, const PlanPoints& points, double z, double height,
                                           int colour, const QString& layer) {
    const std::vector<AcGePoint3d> foot = PointsAtHeight(points, floor() + z);
    const AcGeVector3d up{0, 0, height};
    for (size_t i = 1; i < foot.size(); ++i) {
        auto face = std::make_unique<AcDbFace>();
        std::ranges::copy(std::array{foot[i - 1], foot[i], foot[i] + up, foot[i - 1] + up}, face->vertices);
        if (!first)
            std::swap(face->vertices[1], face->vertices[3]);
        add(std::move(face), layer, colour);
    }
}

void ScreenSolids::MakeSingleGlassSide(const Face& face, const Pane& pane) {
    const double z = pane.z, height = pane.height;
    const PlanPoints& points = face.glassOutline;
    if (face.first == pane.ofFirst && points.size() == 2) {
        // On the pane: behind it the window wouldn't show them.
        for (auto& line : kiv_CreateGlassLines({}, {points[0].distanceTo(points[1]), height, 0})) {
            line->transformBy(panelFrame(points, floor() + z));
            add(std::move(line), "屏風玻璃示意線", kGlassMarkColour);
        }
    }
    MakeSingleFaceExtrusion(face.first, points, z, height, 7, "屏風玻璃");
}

void ScreenSolids::MakeSingleWoodSide(const Face& face, double z, double height, int colour,
                                      const QString& layer) {
    constexpr double kFieldLength = 1000, kFieldHeight = 600; // in which the grain is drawn
    const PlanPoints& points = face.outline;
    if (const AcDbObjectId block = points.size() == 2 && height > 0 ? grainBlock() : AcDbObjectId();
        !block.isNull()) {
        auto grain = std::make_unique<AcDbBlockReference>(block);
        grain->scale = {points[0].distanceTo(points[1]) / kFieldLength, height / kFieldHeight, 1};
        grain->transformBy(panelFrame(points, floor() + z));
        add(std::move(grain), "屏風木紋", AcDb::kByLayer);
    }
    MakeSingleFaceExtrusion(face.first, points, z, height, colour, layer);
}

// The path runs in the middle of the section's width, at that depth from its outside.
void ScreenSolids::MakeLoftObj(const std::vector<AcGePoint3d>& path, Section section, double depth,
                               double width, const QString& layer, int colour) {
    for (AcGePoint2d& point : section)
        point = {point.y - width / 2, depth - point.x};
    if (std::unique_ptr<AcDb3dSolid> solid =
            depth > 0 ? SweepUpright(section, withoutRepeats(path)) : nullptr)
        add(std::move(solid), layer, colour);
}

ScreenSolids::Section ScreenSolids::GetOutCoverSectPtr(double depth, double width) const {
    if (screen.outCoverType == 0) {
        const double bevel = width > depth ? depth / 3 : width / 6;
        return {{depth, width}, {bevel, width}, {0, width - bevel}, {0, bevel}, {bevel, 0}, {depth, 0}};
    }
    Section section;
    if (const auto drawn = fittedOutline(*screen.outCoverLine, false, depth, width, screen.curveDivisions)) {
        for (const AcDbPolyline::Vertex& vertex : drawn->vertices)
            section.push_back(vertex.point);
    }
    return section;
}

// A rail has a groove in each face that it reaches.
ScreenSolids::Section ScreenSolids::GetSectPtr(Rail kind, double depth, double width) {
    const double q = depth / 3, flange = q + 3;
    const Section onFace1 = {{0, 0}, {q, 0}, {q, q}, {2 * q, q}, {2 * q, 0}, {depth, 0}};
    const Section onFace2 = {{depth, width}, {2 * q, width}, {2 * q, width - q},
                             {q, width - q}, {q, width},     {0, width}};
    Section section = kind == Rail::Face2 ? Section{{0, width - flange}, {depth, width - flange}} : onFace1;
    const Section far = kind == Rail::Face1 ? Section{{depth, flange}, {0, flange}} : onFace2;
    section.insert(section.end(), far.begin(), far.end());
    return section;
}

// It shows in both faces, but stays behind a panel.
ScreenSolids::Section ScreenSolids::GetGlassFrmSectPtr(const Pane& pane) const {
    if (screen.noGlassFrame)
        return {};
    constexpr double kEdge = 1.5;
    const double frame = screen.glassFrameThick, depth = frame + kFrameLip, width = screen.H;
    const double bevel = frame < 6 ? frame / 3 : 5;
    Section section = {
        {kEdge, 0},     {depth - bevel, 0}, {depth, bevel}, {depth, width - bevel}, {depth - bevel, width},
        {kEdge, width}, {0, width - kEdge}, {0, kEdge}};
    const double shown = pane.isCovered ? 0.9 * width : width;
    for (AcGePoint2d& point : section)
        point.y = point.y * shown / width + (pane.ofFirst ? 0 : width - shown);
    return section;
}

std::array<ScreenSolids::Section, 2> ScreenSolids::GetConnectorSectPtrs(double depth, double width) const {
    if (screen.noConnector)
        return {};
    const auto between = [width](double from, double to) {
        return Section{{from, 0}, {from, width}, {to, width}, {to, 0}};
    };
    if (!screen.m_stripFlag)
        return {between(0, depth), {}};
    const double s = depth / 3, groove = width / 2 - 1;
    const Section grooved = {
        {0, 0},         {0, width},     {s, width}, {s, width - groove}, {2 * s, width - groove},
        {2 * s, width}, {depth, width}, {depth, 0}, {2 * s, 0},          {2 * s, groove},
        {s, groove},    {s, 0}};
    return {grooved, between(s, 2 * s)};
}
