// Which pieces a segment has, and where.

#include "kivoffice/screens/model/screen_solids.h"

#include "kivoffice/screens/model/fold_screen_base.h"

#include <functional>

namespace {

const QString kCoverLayer = "屏風外蓋";
constexpr double kProud = 2;      // rails and connectors are so much thicker than the screen
constexpr double kRailLap = 8;    // a rail covers so much of the panels above and below it
constexpr double kGlassInset = 5; // behind the face

bool hasPanel(const ScrLay& layer) { return layer.kind != ScrLay::Glass && layer.kind != ScrLay::Empty; }

// Calls `each` with a layer's place in the stack and the height at which it begins.
void forEachLayer(const ScrSide& layers, double z, double gap, auto each) {
    for (size_t i = 0; i < layers.size(); ++i) {
        each(layers[i], i, z);
        z += layers[i].height + gap;
    }
}

// Up the first end, along the top and down the other.
std::vector<AcGePoint3d> gateOver(const PlanPoints& points, double foot, double top) {
    std::vector<AcGePoint3d> path = PointsAtHeight(points, top);
    path.insert(path.begin(), {points.front().x, points.front().y, foot});
    path.push_back({points.back().x, points.back().y, foot});
    return path;
}

} // namespace

void ScreenSolids::regularSegment(const PlanPoints& points, const ScrSegment& segment, double height) {
    MakePlaneMark(points);
    if (!screen.is3d)
        return;
    const double inset = segment.isColumn() ? 0 : screen.innerCoverThick;
    const PlanPoints outline = SubtractAtTwoEnds(points, inset, inset);
    if (!segment.isColumn() && !outline.empty())
        connector(outline, height);
    const std::vector<Pane> panes = panesOf(segment.side1, {}, 0);
    for (const Face& face : facesBeside(outline)) {
        if (segment.isColumn())
            filling(face, height);
        panels(face, segment.side1, 0, height);
        glass(face, panes);
    }
    glassFrames(outline, panes);
}

bool ScreenSolids::frameSegment(const PlanPoints& points, const ScrSegment& segment, double height) {
    MakePlaneMark(points);
    const std::vector<Face> faces = screen.is3d ? facesBeside(points) : std::vector<Face>();
    if (faces.size() < 2)
        return false;
    const std::vector<Pane> panes = panesOf(segment.side1, segment.side2, screen.bdDist);
    for (const Face& face : faces) {
        if (segment.isColumn()) {
            filling(face, height);
            continue;
        }
        const ScrSide& layers = face.first ? segment.side1 : segment.side2;
        panels(face, layers, screen.bdDist, height);
        rails(points, layers, face.first ? Rail::Face1 : Rail::Face2);
        glass(face, panes);
    }
    if (!segment.isColumn())
        rail(points, underCover(height) - screen.innerCoverThick, Rail::Top, screen.innerCoverThick);
    if (screen.glassFrameThick > 2)
        glassFrames(points, panes);
    return true;
}

void ScreenSolids::singleUnit(const PlanPoints& points, const ScrSegment& segment) {
    const double height = screen.getUnitheight(segment);
    if (frameSegment(points, segment, height))
        cover(PointsAtHeight(points, floor() + underCover(height)), 1);
}

void ScreenSolids::corner(const PlanPoints& outerArc, double height) {
    constexpr int kGreen = 3;
    if (outerArc.size() < 3)
        return;
    markInPlan(outerArc, AcDb::kByLayer);
    const bool turnsLeft = (outerArc[1] - outerArc[0]).crossProduct(outerArc[2] - outerArc[1]) > 0;
    if (screen.is3d)
        MakeSingleFaceExtrusion(turnsLeft, outerArc, 0, underCover(height), kGreen, kCoverLayer);
}

void ScreenSolids::MakeOutCoverLoft(const std::vector<AcGePoint3d>& path) {
    if (screen.is3d)
        cover(path, 0.9);
}

void ScreenSolids::cover(const std::vector<AcGePoint3d>& path, double share) {
    const double depth = screen.outCoverThick * share, width = screen.H * share;
    MakeLoftObj(path, GetOutCoverSectPtr(depth, width), depth, width, kCoverLayer, 0);
}

// Face 1, then face 2. A bend may be too tight for one of them.
std::vector<ScreenSolids::Face> ScreenSolids::facesBeside(const PlanPoints& points) const {
    std::vector<Face> faces;
    for (const double sense : {1, -1}) {
        Face face{sense > 0, parallelTo(points, sense * screen.H / 2),
                  parallelTo(points, sense * (screen.H / 2 - kGlassInset))};
        if (!face.outline.empty() && !face.glassOutline.empty())
            faces.push_back(std::move(face));
    }
    return faces;
}

void ScreenSolids::filling(const Face& face, double height) {
    MakeSingleFaceExtrusion(face.first, face.outline, 0, underCover(height), 0, kCoverLayer);
}

// With the kick board under them.
void ScreenSolids::panels(const Face& face, const ScrSide& layers, double gap, double height) {
    constexpr double kHighestScreen = 2000 + 1e-6; // above it, a partition wall
    if (!layers.empty() && layers.front().kind != ScrLay::Empty)
        MakeSingleFaceExtrusion(face.first, face.outline, 0, screen.bottomCoverH, 0, "屏風踢腳板");
    forEachLayer(layers, screen.bottomCoverH, gap, [&](const ScrLay& panel, size_t place, double z) {
        const int number = int(place) + 1;
        const QString layer = QString(height > kHighestScreen ? "高隔間第%1層" : "屏風第%1層").arg(number);
        if (panel.kind == ScrLay::Wood)
            MakeSingleWoodSide(face, z, panel.height, number, layer);
        else if (hasPanel(panel))
            MakeSingleFaceExtrusion(face.first, face.outline, z, panel.height, number, layer);
    });
}

// Glass goes right through, and face 1 decides where both faces have some. What only face 2 has counts too: a
// mirror puts the glass of face 1 there.
std::vector<ScreenSolids::Pane> ScreenSolids::panesOf(const ScrSide& side1, const ScrSide& side2,
                                                      double gap) const {
    constexpr double kTouching = 1e-6;
    const auto overlap = [](const Pane& a, const Pane& b) {
        return std::min(a.z + a.height, b.z + b.height) - std::max(a.z, b.z) > kTouching;
    };
    std::vector<Pane> panes;
    if (side1.empty())
        return panes;
    for (const bool first : {true, false}) {
        forEachLayer(first ? side1 : side2, screen.bottomCoverH, gap,
                     [&](const ScrLay& layer, size_t, double z) {
                         const Pane pane{z, layer.height, first};
                         if (layer.kind == ScrLay::Glass &&
                             std::ranges::none_of(panes, std::bind_front(overlap, pane)))
                             panes.push_back(pane);
                     });
    }
    for (Pane& pane : panes) {
        forEachLayer(pane.ofFirst ? side2 : side1, screen.bottomCoverH, gap,
                     [&](const ScrLay& layer, size_t, double z) {
                         pane.isCovered |= hasPanel(layer) && overlap(pane, {z, layer.height});
                     });
    }
    return panes;
}

void ScreenSolids::glass(const Face& face, const std::vector<Pane>& panes) {
    for (const Pane& pane : panes)
        MakeSingleGlassSide(face, pane);
}

void ScreenSolids::connector(const PlanPoints& outline, double height) {
    const double depth = screen.innerCoverThick, width = screen.H + kProud;
    const std::vector<AcGePoint3d> path = gateOver(outline, floor(), floor() + underCover(height) - depth);
    const auto [frame, strip] = GetConnectorSectPtrs(depth, width);
    MakeLoftObj(path, frame, depth, width, "屏風連接件", 2);
    MakeLoftObj(path, strip, depth, width, "屏風裝飾線", 1);
}

void ScreenSolids::rails(const PlanPoints& points, const ScrSide& layers, Rail kind) {
    const double gap = screen.bdDist;
    forEachLayer(layers, screen.bottomCoverH, gap, [&](const ScrLay& below, size_t place, double z) {
        if (gap > 0 && place + 1 < layers.size() && below.kind != ScrLay::Empty)
            rail(points, z + below.height - kRailLap, kind, gap + 2 * kRailLap);
    });
}

void ScreenSolids::rail(const PlanPoints& points, double z, Rail kind, double depth) {
    const double width = screen.H + kProud;
    MakeLoftObj(PointsAtHeight(points, floor() + z), GetSectPtr(kind, depth, width), depth, width,
                "屏風級板飾軌", 0);
}

// A frame goes round the opening: from the foot of one post over the top, and back to just before that post.
// The next one goes round the other way.
void ScreenSolids::glassFrames(const PlanPoints& outline, const std::vector<Pane>& panes) {
    const double frame = screen.glassFrameThick;
    PlanPoints opening = SubtractAtTwoEnds(outline, frame, frame);
    for (const Pane& pane : panes) {
        if (opening.empty() || pane.height <= 2 * (frame + kFrameLip))
            continue;
        const double z = floor() + pane.z;
        std::vector<AcGePoint3d> path = gateOver(opening, z, z + pane.height - frame);
        path.pop_back();
        opening = SubtractAtTwoEnds(opening, 0.1, 0);
        std::ranges::reverse(opening);
        std::ranges::copy(PointsAtHeight(opening, z + frame), std::back_inserter(path));
        MakeLoftObj(path, GetGlassFrmSectPtr(pane), frame, screen.H, "屏風玻璃框", 0);
    }
}

double ScreenSolids::floor() const { return screen.baseZ + screen.elevation; }

double ScreenSolids::underCover(double height) const {
    return height - screen.outCoverThick - screen.elevation;
}
