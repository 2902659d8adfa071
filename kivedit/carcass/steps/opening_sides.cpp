#include "kivedit/carcass/steps/opening_sides.h"

#include "kivadd/model/part_factory.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "platform/drawing/database.h"

namespace {

// Whether the back is where the sides should have their front edges. Boards of other names don't count: those
// may be doors and rails, also ones drawn by hand.
bool isBackInFront(const Opening& opening) {
    const AcGeVector3d across = opening.across(), up = opening.up(), back = opening.back();
    const AcGePoint3d corner =
        opening.lower.farFace().orthoProject(opening.left.farFace().orthoProject(opening.left.p0));
    const AcGePoint3d middle =
        corner + across * (opening.clearWidth() / 2) + up * (opening.clearHeight() / 2);
    AcDbExtents throughOpening;
    throughOpening.addPoint(middle - back * kDeepestGroove);
    throughOpening.addPoint(middle + back * (opening.left.L + kDeepestGroove));

    bool isInFront = false, isBehind = false;
    for (AcDbObjectId entity : AcDbDatabase::working().entitiesNear(throughOpening)) {
        const std::unique_ptr<Board> board = openAs<Board>(entity);
        const auto wall = board && board->name == "背板" ? fitBoard(*board, back, across) : std::nullopt;
        if (!wall)
            continue;
        const AcGeVector3d way = middle - wall->p0;
        const double x = way.dotProduct(wall->length()), y = way.dotProduct(wall->width());
        if (x < 0 || x > wall->L || y < 0 || y > wall->W)
            continue;
        const double depth = (wall->middle() - middle).dotProduct(back);
        isInFront |= std::abs(depth) <= kDeepestGroove;
        isBehind |= std::abs(depth - opening.left.L) <= kDeepestGroove;
    }
    return isInFront && !isBehind;
}

} // namespace

OpeningSides findLeftAndRight(const ReferenceBoards& picked) {
    const Board &first = picked[2], &second = picked[3];
    const std::optional<Opening> opening = fitOpening(picked[0], picked[1], first, second);
    const bool isRightFirst = opening && isBackInFront(*opening);
    return isRightFirst ? OpeningSides{second, first} : OpeningSides{first, second};
}
