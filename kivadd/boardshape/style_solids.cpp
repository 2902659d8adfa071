#include "kivadd/boardshape/board_solids.h"
#include "kivadd/boardshape/board_styles.h"
#include "kivadd/boardshape/style_outlines.h"
#include "kivadd/material/edges/edge_profiles.h"
#include "kivadd/shell/drawing/contour_geometry.h"

namespace {

constexpr AcGeVector3d kX = AcGeVector3d::kXAxis, kY = AcGeVector3d::kYAxis;

void addCore(EntityList& board, const AcDbCurve& outline, double height) {
    if (auto core = RaiseCore(outline, height))
        board.push_back(std::move(core));
}

void addBand(EntityList& board, int kind, const AcDbPolyline* section, const AcGePoint3d& start,
             const AcGeVector3d& intoBoard, const AcDbCurve& path) {
    if (auto band = SweepBand(kind, section, start, intoBoard, path))
        board.push_back(std::move(band));
}

AcGePoint3d flat(const AcGePoint2d& p) { return {p.x, p.y, 0}; }

// Whether no edge of an outline is shorter than the bands take from it.
bool leavesRoom(const std::array<AcGePoint2d, 6>& outline, const std::array<AcGePoint2d, 6>& core) {
    for (size_t i = 0; i < outline.size(); i++) {
        const size_t next = (i + 1) % outline.size();
        if ((core[next] - core[i]).dotProduct(outline[next] - outline[i]) <= 0)
            return false;
    }
    return true;
}

AcDbPolyline rectangle(double L, double W, double t) {
    return AcDbPolyline({{{t, t}}, {{L - t, t}}, {{L - t, W - t}}, {{t, W - t}}}, true);
}

// A band that goes all the way round begins in the middle of an edge, where there is no corner to mitre.
AcDbPolyline rectanglePath(double L, double W, double t) {
    AcDbPolyline path = rectangle(L, W, t);
    path.vertices.insert(path.vertices.begin(), {{L / 2, t}});
    std::rotate(path.vertices.begin() + 1, path.vertices.begin() + 2, path.vertices.end());
    return path;
}

} // namespace

EntityList BoardStyle::MakeCore(double t) const {
    EntityList board;
    addCore(board, rectangle(L, W, t), H);
    return board;
}

EntityList BoardStyle::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    if (std::min(L, W) <= 2 * t) // the bands meet in the middle
        return {};
    EntityList board = MakeCore(t);
    if (auto band = BandAlong(rectanglePath(L, W, t), kind, section))
        board.push_back(std::move(band));
    return board;
}

std::unique_ptr<AcDbPolyline> BdSty_Circle::GetBaseLinePtr(double t) const {
    return std::make_unique<AcDbPolyline>(OutlineVertices{{{t, radius}, 1}, {{2 * radius - t, radius}, 1}},
                                          true);
}

EntityList BdSty_Circle::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    EntityList board;
    if (radius <= t)
        return board;
    addCore(board, *GetBaseLinePtr(t), H);
    AcDbCircle path({radius, radius, 0}, AcGeVector3d::kZAxis, radius - t);
    addBand(board, kind, section, {L - t, radius, 0}, -kX, path);
    return board;
}

EntityList BdSty_FilletRect::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    constexpr double kSame = 1e-10;
    if (std::min(L, W) <= 2 * t)
        return {};
    AssertDataValid();
    bool squareStart = std::abs(radius1) < kSame && t > 0;

    // A band can't run round a corner that is sharper than it is wide, so such a radius grows to its width
    // for good; a short arc is left of it in the core.
    std::array<double, 4> radii{};
    int corner = 0;
    for (double* r : {&radius1, &radius2, &radius3, &radius4}) {
        double& used = radii[corner++] = std::max(*r, t);
        if (*r > 0 && used - t < kSame) {
            *r = t;
            used += kTinyArc;
        }
    }

    OutlineVertices outline = FilletRectOutline(L, W, radii, t);
    if (squareStart) {
        outline.front().point.x += kTinyArc;
        outline.back().bulge = 0;
    }
    AcDbPolyline path(std::move(outline), true);
    EntityList board;
    addCore(board, path, H);
    addBand(board, kind, section, flat(path.vertices[0].point), kY, path);
    return board;
}

EntityList BdSty_BossDesk::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    if (!leavesRoom(BossDeskCorners(a, b, c, ang, 0), BossDeskCorners(a, b, c, ang, t)))
        return {};
    AcDbPolyline path(BossDeskOutline(a, b, c, ang, t), true);
    EntityList board;
    addCore(board, path, H);
    addBand(board, kind, section, flat(path.vertices[0].point), kY, path);
    return board;
}

EntityList BdSty_Ellipse::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    EntityList board;
    double x = L / 2 - t, y = W / 2 - t;
    if (x <= 0 || y <= 0)
        return board;
    bool lying = W < L;
    AcDbEllipse path({L / 2, W / 2, 0}, AcGeVector3d::kZAxis, lying ? kX * x : kY * y, lying ? y / x : x / y);
    addCore(board, path, H);
    if (lying)
        addBand(board, kind, section, {L - t, W / 2, 0}, -kX, path);
    else
        addBand(board, kind, section, {L / 2, W - t, 0}, -kY, path);
    return board;
}

EntityList BdSty_PillarSide::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    EntityList board;
    if (c >= L - t || a + b >= W)
        return board;
    addCore(board, AcDbPolyline(PillarSideOutline(L, W, a, b, c, r, t), true), H);
    auto side = [&](double x, double from, double to, const AcGeVector3d& intoBoard) {
        AcGePoint3d start{x, from, 0};
        addBand(board, kind, section, start, intoBoard, AcDbLine(start, {x, to, 0}));
    };
    side(L - t, 0, W, -kX);
    side(t, W, W - a, kX);
    side(t, b, 0, kX);
    return board;
}

EntityList BdSty_Random::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    double length = L, width = W;
    const auto band = kind == kSealNone ? std::nullopt : std::optional(t);
    const auto path = drawn ? bandPath(*drawn, SameSize, length, width, band, ArcNum) : nullptr;
    if (!path || !path->isKindOf(AcDbPolyline::GetThisClass()))
        return {};
    SetBoardDim(length, width, H);
    EntityList board;
    addCore(board, *path, H);
    if (auto strip = BandAlong(static_cast<const AcDbPolyline&>(*path), kind, section))
        board.push_back(std::move(strip));
    return board;
}

namespace {

// The drawn section turned over as its flags say; w and h are its sizes.
void turnSection(AcDbPolyline& section, const BdSty_RandomSect& style, double w, double h) {
    for (AcDbPolyline::Vertex& vertex : section.vertices) {
        if (!style.LeftRight)
            vertex = {{w - vertex.point.x, vertex.point.y}, -vertex.bulge};
        if (!style.UpDown)
            vertex = {{vertex.point.x, h - vertex.point.y}, -vertex.bulge};
    }
}

} // namespace

EntityList BdSty_RandomSect::MakeBoard(int, double, const AcDbPolyline*) { return MakeBoard(L, W, H, {}); }

EntityList BdSty_RandomSect::MakeBoard(double& length, double& width, double& thickness,
                                       const std::array<double, 4>& widths) {
    L = length;
    W = width;
    H = thickness;
    auto [w1, w2, w3, w4] = widths;
    double& across = Edge1 ? L : W; // the size that the section spans
    double bands = Edge1 ? w2 + w4 : w1 + w3;
    double sw = across - bands, sh = H;
    auto section = drawn ? fittedOutline(*drawn, SameSize, sw, sh, ArcNum) : nullptr;
    EntityList board;
    if (!section)
        return board;
    across = bands + sw;
    H = sh;
    turnSection(*section, *this, sw, sh);

    AcGePoint3d start{Edge1 ? w4 : L - w2, w1, 0};
    AcGePoint3d end{w4, Edge1 ? W - w3 : w1, 0};
    if (auto core = SweepCore(*section, start, Edge1 ? kX : kY, AcDbLine(start, end)))
        board.push_back(std::move(core));
    length = L;
    width = W;
    thickness = H;
    return board;
}

std::unique_ptr<AcDbPolyline> BdSty_RandomSect::GetSectionObjPtr(double w, double h) {
    auto section = drawn ? fittedOutline(*drawn, false, w, h, ArcNum) : nullptr;
    if (section)
        turnSection(*section, *this, w, h);
    return section;
}
