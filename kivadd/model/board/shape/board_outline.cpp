#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/contour_geometry.h"

#include <numbers>

using enum Kiv::Board_Style;

bool Board::IsRectangleStyle() const { return style == Rectangle || style == RandomSect || hasHandle(style); }

bool Board::IsStretchedOutline() const { return style == Random && !styleData.random.SameSize; }

std::optional<Curve> Board::outline() {
    double length = L, width = W; // the board takes what the style makes of them when it is rebuilt
    BoardStyle& shape = *styleData.Object(style);
    shape.fitTo(length, width, H);
    return shape.outline();
}

std::optional<Curve> Board::fullSizeOutline() {
    const std::optional<Curve> drawn = outline();
    AcGePoint3d low, high;
    if (!drawn || !IsStretchedOutline() || !drawn->extents(low, high) ||
        (low + AcGeVector3d{L, W, high.z - low.z}).isEqualTo(high))
        return drawn;
    double length = L, width = W;
    const auto fitted = fittedOutline(*drawn, false, length, width, styleData.random.ArcNum);
    if (!fitted)
        return {};
    fitted->vertices.pop_back(); // the first one again
    fitted->closed = true;
    return fitted->curve();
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
    constexpr int kArcSteps = 20;
    const std::optional<Curve> line = outline();
    const bool isDrawn = style == Random, sameSize = !IsStretchedOutline();
    double length = L, width = W;
    points.clear();
    corners.clear();
    if (!line || !contourPoints(*line, sameSize, length, width, isDrawn ? styleData.random.ArcNum : kArcSteps,
                                points, corners))
        return false;
    if (isDrawn) {
        L = length;
        W = width;
    }
    return true;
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
