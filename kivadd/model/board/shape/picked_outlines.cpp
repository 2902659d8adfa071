#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/plane.h"
#include "platform/solids/solids.h"

namespace {

const AcGeTol kRoughly{0.1, 0.1};
constexpr double kAxis = 100; // frame points stand so far from the origin

// What somebody drew in a hurry lacks its last segment.
void close(AcDbCurve& curve) {
    AcGePoint3d start, end;
    if (!curve.isKindOf(AcDbPolyline::GetThisClass()) || !curve.getStartPoint(start) ||
        !curve.getEndPoint(end) || start.isEqualTo(end))
        return;
    auto& line = static_cast<AcDbPolyline&>(curve);
    line.vertices.back().bulge = 0;
    line.closed = true;
}

// A copy to work on, and the plane in which it lies. There is none of a curve that encloses nothing.
struct Sketch {
    AcDbObjectId copy;
    AcGePlane plane;

    explicit Sketch(AcDbObjectId curve) {
        const AcDbObjectPointer<AcDbCurve> drawn(curve);
        if (!drawn)
            return;
        std::unique_ptr<AcDbEntity> line = drawn->transformedCopy({});
        auto& outline = static_cast<AcDbCurve&>(*line);
        close(outline);
        if (!outline.isPlanar(&plane) || !AcDbRegion::createFromCurves({&outline})) {
            messageBox("所選的線沒有圍成一個區域，不能用來做板!");
            return;
        }
        kiv_SetObjLayer(line.get(), "Hidden", true);
        copy = AcDbDatabase::working().append(std::move(line));
    }

    // Lays the copy into the world's XY plane. Gives the way back, or nothing for a curve that lies level.
    AcGeMatrix3d layDown() const {
        const AcGeVector3d z = AcGeVector3d::kZAxis, n = plane.normal;
        if (n.isParallelTo(z, kRoughly))
            return {};
        const AcGeVector3d x = z.crossProduct(n), y = n.crossProduct(x);
        const AcGeMatrix3d back = kiv_GetUcsMatrix(plane.point, plane.point + x, plane.point + y);
        kiv_TransformById(copy, back.inverse());
        return back;
    }

    bool extents(AcDbExtents& extents) const {
        const AcDbObjectPointer<AcDbEntity> open(copy);
        return open && open->getGeomExtents(extents);
    }
};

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

void Board::takeOutline(AcDbObjectId line) {
    kiv_DeleteObj(drawnCopy);
    drawnCopy = line;
    style = Kiv::Board_Style::Random;
    styleData.random.SetValue(line, false);
}

bool Board::ChangeContourLine(AcDbObjectId curve, bool modify) {
    const Sketch sketch(curve);
    if (sketch.copy.isNull())
        return false;
    takeOutline(sketch.copy);
    if (modify && sketch.plane.normal.isParallelTo(p3 - p0, kRoughly)) {
        kiv_TransformById(drawnCopy, toWorld().inverse());
        return true;
    }
    if (modify && sketch.plane.normal.isParallelTo(AcGeVector3d::kZAxis, kRoughly))
        return true;
    const AcGeMatrix3d toPlane = sketch.layDown();
    if (AcDbExtents box; sketch.extents(box)) {
        const AcGePoint3d o = box.minPoint;
        SetFourPoints(toPlane * o, toPlane * (o + AcGeVector3d{kAxis, 0, 0}),
                      toPlane * (o + AcGeVector3d{0, kAxis, 0}), toPlane * (o + AcGeVector3d{0, 0, kAxis}));
    }
    return true;
}

bool Board::ChangeSection(AcDbObjectId curve, bool modify) {
    const Sketch sketch(curve);
    if (sketch.copy.isNull())
        return false;
    drawnCopy = sketch.copy;
    BdSty_RandomSect& section = styleData.randomSect;
    section.SetValue(drawnCopy, false);
    section.SameSize = section.LeftRight = section.Edge1 = true;
    section.UpDown = false;
    if (modify) {
        const AcGeVector3d ex = length(), ey = width(), ez = thickness();
        const AcGePoint3d top = p0 + ez * H;
        const bool alongWidth = sketch.plane.normal.isParallelTo(ey, kRoughly);
        if (alongWidth || sketch.plane.normal.isParallelTo(ex, kRoughly)) {
            section.Edge1 = alongWidth;
            const AcGePoint3d onX = top + (alongWidth ? ex * L : ey * W);
            kiv_TransformById(drawnCopy, kiv_GetUcsMatrix(top, onX, p0).inverse());
            return true;
        }
        if (sketch.plane.normal.isParallelTo(AcGeVector3d::kZAxis, kRoughly))
            return true;
    }
    const AcGeMatrix3d toPlane = sketch.layDown();
    if (AcDbExtents box; sketch.extents(box)) {
        // The upper left corner of the section: it spans length and thickness, and the board runs along its
        // normal.
        const AcGePoint3d o{box.minPoint.x, box.maxPoint.y, box.minPoint.z};
        SetFourPoints(toPlane * o, toPlane * (o + AcGeVector3d{kAxis, 0, 0}),
                      toPlane * (o + AcGeVector3d{0, 0, kAxis}), toPlane * (o - AcGeVector3d{0, kAxis, 0}));
    }
    return true;
}
