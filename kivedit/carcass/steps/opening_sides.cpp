/*
 * Finds the backs in an opening and answers two questions from their depth: which picked side is
 * the left one, and how much room there is behind a front. Both use the same probe through the
 * middle of the opening from front to rear, so a back that misses the middle doesn't count.
 */
#include "kivedit/carcass/steps/opening_sides.h"

#include "kivadd/model/part_factory.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "platform/drawing/database.h"

namespace {

// How far behind the front edges of the sides a back lies.
struct Depth {
    double front, rear;
};

// A back that was drawn by hand is known by its name; other boards there may be doors and rails.
bool isBack(const Board& board) { return board.ClassName() == "BackBoard" || board.name == "背板"; }

std::vector<Depth> backsIn(const Opening& opening) {
    const AcGeVector3d across = opening.across(), up = opening.up(), back = opening.back();
    const AcGePoint3d corner =
        opening.lower.farFace().orthoProject(opening.left.farFace().orthoProject(opening.left.p0));
    // Lies at the depth of the left side's front edge, from which all depths here are counted.
    const AcGePoint3d middle =
        corner + across * (opening.clearWidth() / 2) + up * (opening.clearHeight() / 2);
    AcDbExtents throughOpening;
    throughOpening.addPoint(middle - back * kDeepestGroove);
    throughOpening.addPoint(middle + back * (opening.left.L + kDeepestGroove));

    std::vector<Depth> backs;
    for (AcDbObjectId entity : AcDbDatabase::working().entitiesNear(throughOpening)) {
        const std::unique_ptr<Board> board = openAs<Board>(entity);
        const auto wall = board && isBack(*board) ? fitBoard(*board, back, across) : std::nullopt;
        if (!wall)
            continue;
        // Being found near the probe isn't enough: the middle, expressed in the wall's own axes,
        // has to fall within its length and width.
        const AcGeVector3d way = middle - wall->p0;
        const double x = way.dotProduct(wall->length()), y = way.dotProduct(wall->width());
        if (x < 0 || x > wall->L || y < 0 || y > wall->W)
            continue;
        // `way` leads from the wall to the middle, hence the sign: a wall 540 behind the front
        // edges gives -540 along `back`, so front is 540 and, at a thickness of 18, rear is 558.
        const double front = -way.dotProduct(back);
        backs.push_back({front, front + wall->H});
    }
    return backs;
}

// Whether the back is where the sides should have their front edges.
bool isBackInFront(const Opening& opening) {
    bool isInFront = false, isBehind = false;
    for (const Depth& back : backsIn(opening)) {
        // With sides 560 deep, a back from 0 to 18 has its centre at 9 and counts as in front; one
        // from 540 to 558 is 11 from the rear edge and counts as behind. If both exist, the order
        // of picking stands.
        const double depth = (back.front + back.rear) / 2;
        isInFront |= std::abs(depth) <= kDeepestGroove;
        isBehind |= std::abs(depth - opening.left.L) <= kDeepestGroove;
    }
    return isInFront && !isBehind;
}

} // namespace

// The result refers to the boards of `picked`, which has to outlive it. If they form no opening,
// the order of picking is kept.
OpeningSides findLeftAndRight(const ReferenceBoards& picked) {
    const Board &first = picked[2], &second = picked[3];
    const std::optional<Opening> opening = fitOpening(picked[0], picked[1], first, second);
    const bool isRightFirst = opening && isBackInFront(*opening);
    return isRightFirst ? OpeningSides{second, first} : OpeningSides{first, second};
}

double roomBehind(const Opening& opening, double front) {
    // The shallower side sets the limit, and a back that begins before `front` is passed over.
    // Sides of 560 and 550, a front at 20 and a back at 530 leave 510.
    double end = std::min(opening.left.L, opening.right.L);
    for (const Depth& back : backsIn(opening)) {
        if (back.front >= front)
            end = std::min(end, back.front);
    }
    return end - front;
}
