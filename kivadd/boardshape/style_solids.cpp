#include "kivadd/boardshape/board_solids.h"
#include "kivadd/boardshape/board_styles.h"
#include "kivadd/boardshape/style_outlines.h"
#include "kivadd/material/edges/edge_profiles.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/warnings.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr AcGeVector3d kX = AcGeVector3d::kXAxis, kY = AcGeVector3d::kYAxis;

void add(EntityList& board, std::unique_ptr<AcDb3dSolid> solid) {
    if (solid)
        board.push_back(std::move(solid));
}

// A corner in which a closed path begins isn't mitred well: it begins in the middle of that edge instead.
Curve startingOnEdge(Curve path) {
    constexpr double kSmooth = 1e-5, kMiddle = 0.5;
    const AcGeVector3d in = path.firstDeriv(path.endParam()), out = path.firstDeriv(path.startParam());
    auto* outline = std::get_if<OutlineShape>(&path.shape);
    if (!outline || std::abs(turnBetween({in.x, in.y}, {out.x, out.y})) < kSmooth)
        return path;
    const AcGePoint3d middle = path.pointAtParam(kMiddle);
    std::vector<OutlineShape::Vertex>& vertices = outline->vertices;
    vertices[0].bulge = std::tan(std::atan(vertices[0].bulge) / 2);
    vertices.insert(vertices.begin() + 1, {{middle.x, middle.y}, vertices[0].bulge});
    std::ranges::rotate(vertices, vertices.begin() + 1);
    return path;
}

} // namespace

std::vector<MilledArea> BoardStyle::milledAreas() const { return {}; }

EntityList BoardStyle::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    EntityList board;
    const std::optional<Curve> inner = outlineWithin(t);
    if (!inner)
        return board;
    OutlineShape halves; // of a ring: what is drilled into an undivided round face is measured less exactly
    add(board, RaiseCore(*AcDbCurve::create(inner->toOutline(halves) ? Curve{halves} : *inner), H));
    finishCore(board);
    if (section)
        add(board, BandAlong(*AcDbCurve::create(startingOnEdge(*inner)), kind, section));
    return board;
}

// A band can't run round a corner that is sharper than it is wide, so such a radius grows to its width for
// good.
EntityList BdSty_FilletRect::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    AssertDataValid();
    EntityList board = BoardStyle::MakeBoard(kind, t, section);
    // Where a rounding of the whole width ends, the mitre of a wide profile reaches beyond the board. It is
    // cut off a hair outside: the modeller may lose a band whose own faces it is cut along.
    if (section && !board.empty() && std::max({radius1, radius2, radius3, radius4}) + t > std::min(L, W)) {
        constexpr double kHair = 0.01;
        AcDb3dSolid room;
        room.createBox(L + 2 * kHair, W + 2 * kHair, 1000);
        room.transformBy(AcGeMatrix3d::translation({L / 2, W / 2, 0}));
        AsSolid(board.back())->booleanOper(AcDb::kBoolIntersect, room);
    }
    for (double* radius : {&radius1, &radius2, &radius3, &radius4}) {
        if (*radius <= 0 || board.empty())
            continue;
        if (t - *radius > 0.1)
            tellOnce(QString("\n圓角 %1 改為 %2，和封邊一樣寬。").arg(kiv_FtoS(*radius, 1), kiv_FtoS(t, 1)));
        *radius = std::max(*radius, t);
    }
    return board;
}

EntityList BdSty_PillarSide::MakeBoard(int kind, double t, const AcDbPolyline* section) {
    EntityList board;
    if (c >= L - t || a + b >= W)
        return board;
    add(board, RaiseCore(AcDbPolyline(PillarSideOutline(L, W, a, b, c, r, t), true), H));
    auto side = [&](double x, double from, double to, const AcGeVector3d& intoBoard) {
        AcGePoint3d start{x, from, 0};
        add(board, SweepBand(kind, section, start, intoBoard, AcDbLine(start, {x, to, 0})));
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
    add(board, RaiseCore(*path, H));
    add(board, BandAlong(*path, kind, section));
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
