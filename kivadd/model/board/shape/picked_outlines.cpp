#include "kivadd/model/board/board.h"
#include "kivadd/model/board/line_steps.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/geometry/plane.h"
#include "platform/geometry/plane_segments.h"
#include "platform/solids/solids.h"

namespace {

const AcGeTol kRoughly{0.1, 0.1};
constexpr double kAxis = 100; // frame points stand so far from the origin

// A curve that the user drew, and the plane in which it lies. There is none of a curve that encloses nothing.
struct Sketch {
    std::optional<Curve> line;
    AcGePlane plane;

    explicit Sketch(AcDbObjectId curve) {
        const std::optional<Curve> drawn = curveOf(curve);
        if (!drawn)
            return;
        line = closedOutline(*drawn);
        if (line && line->isPlanar(&plane))
            return;
        line.reset();
        acedAlert("所選的線沒有圍成一個區域，不能用來做板!");
    }

    // Lays the line into the world's XY plane. Gives the way back, or nothing for one that lies level.
    AcGeMatrix3d layDown() {
        const AcGeVector3d z = AcGeVector3d::kZAxis, n = plane.normal;
        if (n.isParallelTo(z, kRoughly))
            return {};
        const AcGeVector3d x = z.crossProduct(n), y = n.crossProduct(x);
        const AcGeMatrix3d back = kiv_GetUcsMatrix(plane.point, plane.point + x, plane.point + y);
        line->transformBy(back.inverse());
        return back;
    }
};

// The lists count the box round an outline, and the grain runs along that. A rectangle, maybe with notches or
// round corners, that was drawn aslant in its place needs less, and a strip whose ends are cut plumb or level
// may need less than half. Other shapes slant by nature.
void tellOfSlant(const QString& name, const QString& straight, const Curve& line) {
    constexpr double kSameWay = 0.01;
    const Curve outline = edgeByEdge(line);
    const auto* shape = std::get_if<OutlineShape>(&outline.shape);
    std::vector<PlaneSegment> sides = shape ? segmentsOf(*shape) : std::vector<PlaneSegment>();
    std::erase_if(sides, [](const PlaneSegment& side) { return side.round; });
    if (sides.empty())
        return;
    const AcGeVector2d along = std::ranges::max(sides, {}, &PlaneSegment::length).direction(0).normal();
    const auto hasSide = [&](const AcGeVector2d& way, double leeway = 1e-6) {
        return std::ranges::any_of(sides, [&](const PlaneSegment& side) {
            return (side.direction(0).normal() - way).length() < leeway;
        });
    };
    const auto isSquareEnd = [&](const PlaneSegment& side) { // a plumb or level one isn't, if barely
        const AcGeVector2d way = side.direction(0).normal();
        return std::abs(way.dotProduct(along)) < kSameWay &&
               std::min(std::abs(way.x), std::abs(way.y)) > 1e-6;
    };
    // One that was drawn straight wastes less than a rectangle with four cut corners that wasn't.
    const bool isOctagon = hasSide({1, 0}) && hasSide({0, 1}) && hasSide({-1, 0}) && hasSide({0, -1});
    const bool hasRoundEnds = sides.size() == 2;
    if (!hasSide(-along, kSameWay))
        return;
    const auto sizeOf = [](const Curve& curve) {
        AcGePoint3d low, high;
        curve.extents(low, high);
        return high - low;
    };
    const auto upright = AcGeMatrix3d::rotation(-along.angle(), AcGeVector3d::kZAxis, {});
    const AcGeVector3d box = sizeOf(outline), least = sizeOf(placed(outline, upright));
    const bool isRectangle = hasRoundEnds || std::ranges::any_of(sides, isSquareEnd);
    const double enough = !isRectangle ? 0.5 : isOctagon ? 0.77 : 0.9;
    if (least.x * least.y < enough * box.x * box.y)
        tell("\n" + name + "是斜著畫的，清單按 " + kiv_FtoS(box.x, 1) + "x" + kiv_FtoS(box.y, 1) +
             " 開料。線先" + straight + "畫，做好板再旋轉，就只要 " + kiv_FtoS(least.x, 1) + "x" +
             kiv_FtoS(least.y, 1) + "。");
}

const QString kLibrary = QStringLiteral("家具設計圖庫");

} // namespace

bool Board::PickShape(bool modify) {
    AcDbObjectId curve;
    QStringList data;
    switch (style) {
    case Kiv::Board_Style::Random:
        return kiv_SelectFromScreenOrLib("\n從外形線庫中選擇<D>/<從屏幕選擇外形線>:", kLibrary, "外形庫",
                                         true, curve) &&
               ChangeContourLine(curve, modify);
    case Kiv::Board_Style::RandomSect:
        return kiv_SelectFromScreenOrLib("\n從截面線庫中選擇<D>/<從屏幕選擇截面線>:", kLibrary, "截面庫",
                                         false, curve) &&
               ChangeSection(curve, modify);
    case Kiv::Board_Style::Dwg:
        return kiv_SelectDwgFromLib(kLibrary, "板件", styleData.dwg.dwgName, data);
    default:
        return true;
    }
}

void Board::takeOutline(const Curve& line) {
    style = Kiv::Board_Style::Random;
    styleData.random.drawn = line;
    // A piece of a larger board takes any size, and would stretch the line to the one that it had.
    AcGePoint3d low, high;
    if (styleData.random.isPiece && line.extents(low, high))
        SetDimension(high.x - low.x, high.y - low.y, H);
}

bool Board::ChangeContourLine(AcDbObjectId curve, bool modify) {
    Sketch sketch(curve);
    if (!sketch.line)
        return false;
    if (modify && sketch.plane.normal.isParallelTo(p3 - p0, kRoughly)) {
        sketch.line->transformBy(toWorld().inverse());
    } else if (!modify || !sketch.plane.normal.isParallelTo(AcGeVector3d::kZAxis, kRoughly)) {
        const AcGeMatrix3d toPlane = sketch.layDown();
        if (AcGePoint3d o, opposite; sketch.line->extents(o, opposite)) {
            SetFourPoints(toPlane * o, toPlane * (o + AcGeVector3d{kAxis, 0, 0}),
                          toPlane * (o + AcGeVector3d{0, kAxis, 0}),
                          toPlane * (o + AcGeVector3d{0, 0, kAxis}));
        }
    }
    takeOutline(*sketch.line);
    if (!IsStretchedOutline() || styleData.random.isPiece)
        tellOfSlant(name + "的外形線", "正著", *sketch.line);
    return true;
}

bool Board::ChangeSection(AcDbObjectId curve, bool modify) {
    Sketch sketch(curve);
    if (!sketch.line)
        return false;
    BdSty_RandomSect& section = styleData.randomSect;
    section.SameSize = section.LeftRight = section.Edge1 = true;
    section.UpDown = false;
    const AcGeVector3d ex = length(), ey = width(), ez = thickness(), normal = sketch.plane.normal;
    const bool alongWidth = normal.isParallelTo(ey, kRoughly);
    if (modify && (alongWidth || normal.isParallelTo(ex, kRoughly))) {
        const AcGePoint3d top = p0 + ez * H;
        section.Edge1 = alongWidth;
        const AcGePoint3d onX = top + (alongWidth ? ex * L : ey * W);
        sketch.line->transformBy(kiv_GetUcsMatrix(top, onX, p0).inverse());
    } else if (!modify || !normal.isParallelTo(AcGeVector3d::kZAxis, kRoughly)) {
        const AcGeMatrix3d toPlane = sketch.layDown();
        if (AcGePoint3d low, high; sketch.line->extents(low, high)) {
            // The upper left corner of the section: it spans length and thickness, and the board runs along
            // its normal.
            const AcGePoint3d o{low.x, high.y, low.z};
            SetFourPoints(toPlane * o, toPlane * (o + AcGeVector3d{kAxis, 0, 0}),
                          toPlane * (o + AcGeVector3d{0, 0, kAxis}),
                          toPlane * (o - AcGeVector3d{0, kAxis, 0}));
        }
    }
    section.drawn = sketch.line;
    tellOfSlant(name + "的截面線", "放平", *sketch.line);
    return true;
}
