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
    if (!ez.isParallelTo(e))
        return false;
    distance = std::numeric_limits<double>::max();
    for (const AcGePoint3d& mine : {p0, p0 + ez * H}) {
        for (const AcGePoint3d& its : {other.p0, other.p0 + e * other.H})
            distance = std::min(distance, std::abs(AcGePlane{mine, ez}.signedDistanceTo(its)));
    }
    if (type == BetweenMiddles)
        distance += (H + other.H) / 2;
    else if (type == BetweenOuterFaces)
        distance += H + other.H;
    return true;
}

Board::RelativePosition Board::RelativePosWith(const Board& other) const {
    const AcGeVector3d ez = thickness(), e = other.thickness();
    if (!ez.isParallelTo(e))
        return NotParallel;
    const AcGePlane back{other.p0, e}, front{other.p0 + e * other.H, e};
    const AcGePoint3d far = p0 + ez * H;
    if (front.signedDistanceTo(p0) >= 0 && front.signedDistanceTo(far) >= 0)
        return InFront;
    return back.signedDistanceTo(p0) > 0 || back.signedDistanceTo(far) > 0 ? Overlapping : Behind;
}
