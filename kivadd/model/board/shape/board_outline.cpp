#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <numbers>

using enum Kiv::Board_Style;

bool Board::IsRectangleStyle() const { return style == Rectangle || style == RandomSect || hasHandle(style); }

bool Board::IsStretchedOutline() const { return style == Random && !styleData.random.SameSize; }

void Board::GetStyleLineId(AcDbObjectId& line) {
    if (IsRectangleStyle() || style == Dwg) {
        line = AcDbDatabase::working().append(kiv_MakeRect(L, W));
        return;
    }
    double length = L, width = W; // the board takes what the style makes of them when it is rebuilt
    BoardStyle& shape = *styleData.Object(style);
    shape.fitTo(length, width, H);
    shape.GetStyleLineId(line);
}

// Its ends of length count as corners.
static void setEllipse(double L, double W, std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    constexpr int kSteps = 20;
    points.clear();
    corners.clear();
    for (int i = 0; i <= kSteps; i++) {
        double angle = i % kSteps * 2 * std::numbers::pi / kSteps;
        points.push_back({L / 2 * (1 + std::cos(angle)), W / 2 * (1 + std::sin(angle)), 0});
        corners.push_back(i % (kSteps / 2) == 0);
    }
}

bool Board::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    if (IsRectangleStyle() || style == Dwg) {
        SetRectangle(points, corners);
        return true;
    }
    if (style == Ellipse) {
        setEllipse(L, W, points, corners);
        return true;
    }
    AcDbObjectId outline;
    GetStyleLineId(outline);
    if (outline.isNull())
        return false;
    constexpr int kArcSteps = 20;
    const BdSty_Random& drawn = styleData.random;
    const bool sameSize = style != Random || drawn.SameSize;
    double length = L, width = W;
    points.clear();
    corners.clear();
    bool done =
        kiv_GetSelfDefContourVertex(outline, sameSize, L, W, style == Random ? drawn.ArcNum : kArcSteps, true,
                                    length, width, points, corners);
    kiv_DeleteObj(outline);
    if (done && style == Random && sameSize) {
        L = length;
        W = width;
    }
    return done;
}

bool Board::GetRandomContourVertex(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    if (!GetContourVertexAtOrgin(points, corners)) {
        points.clear();
        corners.clear();
        return false;
    }
    const AcGeMatrix3d place = toWorld();
    for (AcGePoint3d& point : points)
        point.transformBy(place);
    return true;
}

bool Board::GetRealRandomContourVertex(std::vector<AcGePoint3d>& points) {
    std::vector<AcGePoint3d> all;
    std::vector<bool> corners;
    GetRandomContourVertex(all, corners);
    points.clear();
    for (size_t i = 0; i < all.size(); i++) {
        if (corners[i])
            points.push_back(all[i]);
    }
    return !points.empty();
}

double Board::CaculateBoundArea() const { return L * W / 1e6; }

bool Board::GetAreaCircum(double& area, double& circumference) {
    tagBoardStyleData styles = styleData;
    BoardStyle& shape = *styles.Object(style);
    double length = L, width = W;
    shape.fitTo(length, width, H);
    shape.GetAreaCircum(0, area, circumference, false);
    return true;
}
