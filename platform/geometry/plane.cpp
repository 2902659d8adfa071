#include "platform/geometry/plane.h"

#include <algorithm>

namespace {

// Narrows [from, to], distances along the line, to what lies between the two sides of the parallelogram that
// run along its second edge.
void clipBetweenSides(const AcGeLine3d& line, const AcGePoint3d& corner, const AcGeVector3d& first,
                      const AcGeVector3d& second, double& from, double& to) {
    AcGeVector3d across = second.crossProduct(first.crossProduct(second)).normal();
    double width = across.dotProduct(first), start = across.dotProduct(line.point - corner);
    double slope = across.dotProduct(line.direction);
    if (std::abs(slope) <= AcGeTol{}.equalVector) {
        if (start < 0 || start > width)
            to = from;
        return;
    }
    double enter = -start / slope, leave = (width - start) / slope;
    from = std::max(from, std::min(enter, leave));
    to = std::min(to, std::max(enter, leave));
}

} // namespace

bool AcGeBoundedPlane::intersectWith(const AcGeBoundedPlane& other, AcGeLineSeg3d& along,
                                     const AcGeTol& tol) const {
    AcGeLine3d line;
    if (!plane().intersectWith(other.plane(), line, tol))
        return false;
    double from = -HUGE_VAL, to = HUGE_VAL;
    for (const AcGeBoundedPlane* p : {this, &other}) {
        AcGeVector3d a = p->first - p->corner, b = p->second - p->corner;
        clipBetweenSides(line, p->corner, a, b, from, to);
        clipBetweenSides(line, p->corner, b, a, from, to);
    }
    if (to - from <= tol.equalPoint)
        return false;
    along = {line.point + line.direction * from, line.point + line.direction * to};
    return true;
}
