#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "platform/geometry/plane.h"

bool Board::isParallelTo(const Board& other) const {
    return (p3 - p0).isParallelTo(other.p3 - other.p0, kContact);
}

bool Board::isPerpendicularTo(const Board& other) const {
    return (p3 - p0).isPerpendicularTo(other.p3 - other.p0, kContact);
}

bool Board::Distance_To_AnotherBoard(const Board& other, DistanceType type, double& distance) const {
    const AcGeVector3d ez = thickness(), e = other.thickness();
    if (!ez.isParallelTo(e, kAligned))
        return false;
    const double near = ez.dotProduct(other.p0 - p0), far = near + ez.dotProduct(e) * other.H;
    if (type == BetweenFaces)
        distance = std::min({std::abs(near), std::abs(far), std::abs(near - H), std::abs(far - H)});
    else if (type == BetweenMiddles)
        distance = std::abs(near + far - H) / 2;
    else
        distance = std::max({near, far, H}) - std::min({near, far, 0.0});
    return true;
}

Board::RelativePosition Board::RelativePosWith(const Board& other) const {
    const AcGeVector3d ez = thickness(), e = other.thickness();
    if (!ez.isParallelTo(e, kAligned))
        return NotParallel;
    const AcGePlane back{other.p0, e}, front{other.p0 + e * other.H, e};
    const AcGePoint3d far = p0 + ez * H;
    if (front.signedDistanceTo(p0) >= 0 && front.signedDistanceTo(far) >= 0)
        return InFront;
    return back.signedDistanceTo(p0) > 0 || back.signedDistanceTo(far) > 0 ? Overlapping : Behind;
}
