#include "kivadd/shell/picking/dragging.h"

#include "kivadd/shell/picking/picking.h"
#include "platform/editor/answers.h"

namespace {

class ShownLines {
public:
    explicit ShownLines(int colour) : colour(colour) {}
    ~ShownLines() { show({}); }
    void show(LinePairs lines) {
        constexpr int kErase = 0;
        // What was drawn inverted is taken back by drawing it again.
        kiv_GR_Draw(LineChain::Pairs, drawn, colour == kInvertedLines ? colour : kErase);
        drawn = std::move(lines);
        kiv_GR_Draw(LineChain::Pairs, drawn, colour);
    }

private:
    const int colour;
    LinePairs drawn;
};

} // namespace

bool dragLines(const std::function<LinePairs(const AcGePoint3d& pointer)>& follow, int colour,
               const std::function<AcGePoint3d(double number)>& measured) {
    const Measuring measuring(measured);
    ShownLines lines(colour);
    bool moved = false;
    GrEvent event;
    while (readPlace(event)) {
        if (event.type == GrEvent::Move || (event.type == GrEvent::Pick && !moved)) {
            lines.show(follow(event.point));
            moved = true;
        }
        if (event.type == GrEvent::Pick)
            return true;
    }
    return false;
}

LinePairs BuildBoxVectors(const AcGePoint3d& a, const AcGePoint3d& b) {
    const AcGePoint3d corners[] = {a, {a.x, a.y, b.z}, {a.x, b.y, b.z}, {a.x, b.y, a.z},
                                   b, {b.x, b.y, a.z}, {b.x, a.y, a.z}, {b.x, a.y, b.z}};
    LinePairs points;
    for (int corner : {0, 1, 1, 2, 2, 3, 3, 0, 4, 5, 5, 6, 6, 7, 7, 4, 0, 6, 1, 7, 2, 4, 3, 5})
        points.push_back(corners[corner]);
    return points;
}
