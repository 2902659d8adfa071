#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/contour_geometry.h"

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
    return drawn && IsStretchedOutline() ? scaledOutline(*drawn, L, W, styleData.random.ArcNum) : drawn;
}

BoardOutline Board::bandedOutline() {
    BoardOutline outline = styleData.Object(style)->bandedOutline(L, W, H);
    outline.front = frontEdge;
    return outline;
}

bool Board::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    const BoardOutline outline = bandedOutline();
    points.clear();
    for (const AcGePoint2d& point : outline.points)
        points.push_back({point.x, point.y, 0});
    corners = outline.isVertex;
    return !points.empty();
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
