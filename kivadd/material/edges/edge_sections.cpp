#include "kivadd/material/edges/edge_data.h"
#include "kivadd/material/edges/edge_profiles.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/curve_entities.h"

#include <cmath>
#include <numbers>

// The sections of the edge bands, drawn in the frame that lies across the edge of a board.

namespace {

using Vertices = std::vector<AcDbPolyline::Vertex>;

constexpr double kQuarterTurn = std::numbers::sqrt2 - 1; // the bulge of a quarter circle, counter-clockwise
constexpr double kGrooveWidth = 6;                       // the decorative groove is a half circle
constexpr double kGrooveMinDepth = 3;                    // … which needs a band of at least its radius

// Where a band of height H begins and ends on a board of thickness T.
struct Span {
    double bottom, top;
};
Span spanOf(const SealEdge& profile, double T) {
    if (profile.centred)
        return {(T - profile.H) / 2, (T + profile.H) / 2};
    return {T - profile.H, T};
}

double bulgeOf(double radians) { return std::tan(radians / 4); }

// The distance from the band's top to the groove, which keeps clear of the rounding above it.
double grooveDistance(double rounding, double H) { return rounding + 0.5 > H / 3 ? rounding + 1 : H / 3; }

// It leaves some of a narrow band, which would fall in two.
void addGroove(Vertices& section, double x, double y) {
    constexpr double kLeast = 0.1;
    section.push_back({{x, y}, -std::min(1.0, (-x - kLeast) / (kGrooveWidth / 2))});
    section.push_back({{x, y - kGrooveWidth}, 0});
}

std::unique_ptr<AcDbPolyline> section(const SealEdge& profile, double T, Vertices vertices) {
    if (profile.direction) {
        for (auto& [point, bulge] : vertices) {
            point.y = T - point.y;
            bulge = -bulge;
        }
    }
    return std::make_unique<AcDbPolyline>(std::move(vertices), true);
}

void scaleHeights(Vertices& vertices, int k) {
    for (auto& [point, bulge] : vertices) {
        point.y *= k;
        bulge = k < 0 ? -bulge : bulge;
    }
}

// The sizes from which both the section and the width of the duck bill follow.
struct DuckBill {
    double angle;
    double slopeEndX; // where the slope meets the tip's arc
    double tipCentreX;
};
DuckBill duckBill(const SealStyle4& p) {
    const double angle = p.Ang * std::numbers::pi / 180;
    const double s = std::sin(angle), c = std::cos(angle);
    const double drop = (p.H - p.R1 + p.R1 * c) - p.R2 * (1 + c);
    const double slopeEndX = -p.R1 * s - drop / std::tan(angle);
    return {angle, slopeEndX, slopeEndX + p.R2 * s};
}

} // namespace

std::unique_ptr<AcDbPolyline> SealStyle1::GetEdgeLinePtr(double T, int) {
    AssertDataValid(T);
    const auto [bottom, top] = spanOf(*this, T);
    Vertices v{{{0, bottom}}, {{0, top}, kQuarterTurn}, {{-R, top - R}}};
    const double a = grooveDistance(R, H);
    if (groove && a + kGrooveWidth <= H && R >= kGrooveMinDepth)
        addGroove(v, -R, top - a);
    v.push_back({{-R, bottom}});
    return section(*this, T, std::move(v));
}

std::unique_ptr<AcDbPolyline> SealStyle2::GetEdgeLinePtr(double T, int) {
    AssertDataValid(T);
    const auto [bottom, top] = spanOf(*this, T);
    const double W = std::max(R1, R2);
    Vertices v{{{0, bottom}}, {{0, top}}, {{-(W - R1), top}, kQuarterTurn}, {{-W, top - R1}}};
    const double a = grooveDistance(W, H);
    if (groove && a + W + kGrooveWidth <= H && W >= kGrooveMinDepth)
        addGroove(v, -W, top - a);
    v.push_back({{-W, bottom + R2}, kQuarterTurn});
    v.push_back({{-(W - R2), bottom}});
    return section(*this, T, std::move(v));
}

std::unique_ptr<AcDbPolyline> SealStyle3::GetEdgeLinePtr(double T, int k) {
    AssertDataValid(T);
    const auto [bottom, top] = spanOf(*this, T);
    Vertices v{{{0, bottom}}, {{0, top}, 1}};
    scaleHeights(v, k);
    return section(*this, T, std::move(v));
}

std::unique_ptr<AcDbPolyline> SealStyle4::GetEdgeLinePtr(double T, int k) {
    AssertDataValid(T);
    const auto [bottom, top] = spanOf(*this, T);
    const auto [angle, slopeEndX, tipCentreX] = duckBill(*this);
    const double s = std::sin(angle), c = std::cos(angle);
    Vertices v{{{0, bottom}},
               {{0, top}, bulgeOf(angle)},
               {{-R1 * s, top - R1 + R1 * c}},
               {{slopeEndX, bottom + R2 * (1 + c)}, bulgeOf(std::numbers::pi - angle)},
               {{tipCentreX, bottom}}};
    scaleHeights(v, k);
    return section(*this, T, std::move(v));
}

void SealStyle4::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = R2 - duckBill(*this).tipCentreX;
}

std::unique_ptr<AcDbPolyline> SealStyle5::GetEdgeLinePtr(double T, int k) {
    double W;
    GetSealWidth(T, W);
    const auto [bottom, top] = spanOf(*this, T);
    Vertices v{{{0, bottom}}, {{0, top}}, {{-W, bottom}}};
    scaleHeights(v, k);
    return section(*this, T, std::move(v));
}

std::unique_ptr<AcDbPolyline> SealStyle6::GetEdgeLinePtr(double T, int) {
    AssertDataValid(T);
    return std::make_unique<AcDbPolyline>(Vertices{{{0, 0}}, {{0, T}}, {{-width, T}}, {{-width, 0}}}, true);
}

void SealStyle7::AssertDataValid(double T) {
    if (sizeMode == kBoardThickness || H <= 0)
        H = T;
    AcGePoint3d lowest, highest;
    if (!outline || !outline->extents(lowest, highest) || highest.y <= lowest.y)
        return;
    const double h = highest.y - lowest.y;
    const double w = noBasePoint ? highest.x - lowest.x
                     : leftRight ? highest.x - basePoint.x
                                 : basePoint.x - lowest.x;
    const double scale = sizeMode == kBoardThickness ? T / h : sizeMode == kGivenHeight ? H / h : 1;
    width = scale * w;
    H = scale * h;
}

void SealStyle7::GetSealEdgeId(AcDbObjectId& copy) const {
    copy = outline ? drawHidden(*outline) : AcDbObjectId();
}

void SealStyle7::SetOldEdgeId(AcDbObjectId id, bool inBlock) {
    outline = inBlock ? lineAsDrawn(id, entityPosition) : curveOf(id);
}

void SealStyle7::GetOldEdgeId(AcDbObjectId& id, bool& inBlock) const {
    GetSealEdgeId(id);
    inBlock = false;
}

std::unique_ptr<AcDbPolyline> SealStyle7::GetEdgeLinePtr(double T, int) {
    AssertDataValid(T);
    if (!outline)
        return nullptr;
    EdgeProfile profile;
    profile.curve = *outline;
    profile.atCorner = noBasePoint;
    profile.basePoint = &basePoint;
    profile.scale = sizeMode == kBoardThickness ? EdgeProfile::Scale::ToBoardThickness
                    : sizeMode == kGivenHeight  ? EdgeProfile::Scale::ToBandHeight
                                                : EdgeProfile::Scale::None;
    profile.bandHeight = H;
    profile.boardThickness = T;
    profile.arcSteps = int(arcDivisions);
    profile.centred = centred;
    profile.fromBottom = direction;
    profile.mirror = leftRight;
    auto line = GetSelfDefEdgeLine(profile);
    if (line)
        kiv_SetObjLayer(line.get(), "Hidden", true);
    return line;
}

bool kiv_SelectRandomEdge(SealEdge_Data& edges) {
    if (!edges.HaveRandomEdge())
        return true;
    AcDbObjectId profile;
    if (!kiv_SelectFromScreenOrLib("\n從封邊庫中選擇<D>/<從屏幕選擇封邊線>:", "家具設計圖庫", "封邊庫", false,
                                   profile))
        return false;
    for (tagOneSegEdgeData& segment : edges.segments)
        segment.styles.style7.outline = curveOf(profile);
    return true;
}
