#include "kivadd/model/pairs/board_pairs.h"

#include "kivadd/model/board/board.h"
#include "platform/geometry/plane.h"

namespace {

// A board's box: the origin, the axes as vectors of any length, and the sizes along them.
struct Frame {
    AcGePoint3d origin;
    AcGeVector3d a, b, c;
    double L, W, H;

    explicit Frame(const Board& board) {
        AcGePoint3d p1, p2, p3;
        board.GetFourPoints(origin, p1, p2, p3);
        board.GetDimension(L, W, H);
        a = p1 - origin;
        b = p2 - origin;
        c = p3 - origin;
    }

    // The corners opposite the origin along one axis.
    AcGeVector3d length() const { return a.normal() * L; }
    AcGeVector3d width() const { return b.normal() * W; }
    AcGeVector3d thickness() const { return c.normal() * H; }

    void turnLength() {
        origin += length();
        a = -a;
    }
    void turnWidth() {
        origin += width();
        b = -b;
    }
    void turnThickness() {
        origin += thickness();
        c = -c;
    }
    void swapAxes() {
        std::swap(a, b);
        std::swap(L, W);
    }

    void give(AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3, double& l, double& w,
              double& h) const {
        p0 = origin;
        p1 = origin + a;
        p2 = origin + b;
        p3 = origin + c;
        l = L;
        w = W;
        h = H;
    }
};

enum class Axis { Length, Width };

// Turns the frame, without mirroring it, until the thickness points along `through` and the chosen axis along
// `wanted`, where one of the board's axes is parallel to that.
void align(Frame& frame, Axis chosen, const AcGeVector3d& wanted, const AcGeVector3d& through) {
    const bool facing = frame.c.isCodirectionalTo(through, kContact);
    AcGeVector3d& first = chosen == Axis::Length ? frame.a : frame.b;
    AcGeVector3d& second = chosen == Axis::Length ? frame.b : frame.a;
    if (!first.isParallelTo(wanted, kContact) && !second.isParallelTo(wanted, kContact)) {
        if (facing)
            return;
        const bool leftHanded = frame.a.crossProduct(frame.b).isCodirectionalTo(-frame.c, kContact);
        frame.turnThickness();
        frame.c = frame.thickness();
        if (!leftHanded)
            frame.turnLength();
        return;
    }
    const bool swapped = !first.isParallelTo(wanted, kContact);
    int turns = 0;
    auto turn = [&](Axis axis) {
        axis == Axis::Length ? frame.turnLength() : frame.turnWidth();
        turns++;
    };
    if (swapped) {
        frame.swapAxes();
        turns++;
    }
    if (!facing) {
        frame.turnThickness();
        turns++;
    }
    if (!first.isCodirectionalTo(wanted, kContact))
        turn(chosen);
    if (turns % 2 != 0) // a single turn mirrors; the free axis makes up for it
        turn(chosen == Axis::Length ? Axis::Width : Axis::Length);
}

// From the first board's origin square onto the plane of the second one's.
AcGeVector3d wayTo(const Frame& from, const Frame& to) {
    return AcGePlane{to.origin, to.c}.orthoProject(from.origin) - from.origin;
}

} // namespace

bool kiv_ProcessLeftRight(const Board& board1, const Board& board2, AcGePoint3d& p0, AcGePoint3d& p1,
                          AcGePoint3d& p2, AcGePoint3d& p3, AcGePoint3d& q0, AcGePoint3d& q1, AcGePoint3d& q2,
                          AcGePoint3d& q3, double& L1, double& W1, double& H1, double& L2, double& W2,
                          double& H2) {
    Frame first(board1), second(board2);
    if (!first.c.isParallelTo(second.c, kContact))
        return false;
    const AcGeVector3d way = wayTo(first, second);
    align(first, Axis::Width, AcGeVector3d::kZAxis, way);
    align(second, Axis::Width, AcGeVector3d::kZAxis, way);
    first.give(p0, p1, p2, p3, L1, W1, H1);
    second.give(q0, q1, q2, q3, L2, W2, H2);
    return true;
}

bool kiv_ProcessUpDown(const AcGeVector3d& thickness, const AcGeVector3d& length, const Board& board1,
                       const Board& board2, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                       AcGePoint3d& p3, AcGePoint3d& q0, AcGePoint3d& q1, AcGePoint3d& q2, AcGePoint3d& q3,
                       double& L1, double& W1, double& H1, double& L2, double& W2, double& H2) {
    Frame first(board1), second(board2);
    if (!first.c.isParallelTo(second.c, kContact) || !first.c.isParallelTo(thickness, kContact))
        return false;
    const bool wrongWay = wayTo(first, second).isCodirectionalTo(thickness, kContact);
    if (!wrongWay) {
        align(first, Axis::Length, length, thickness);
        align(second, Axis::Length, length, thickness);
    }
    first.give(p0, p1, p2, p3, L1, W1, H1);
    second.give(q0, q1, q2, q3, L2, W2, H2);
    return !wrongWay;
}

bool kiv_ProcessUpOrDown(const AcGeVector3d& thickness, const AcGeVector3d& length, const Board& board,
                         AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3, double& L,
                         double& W, double& H) {
    Frame frame(board);
    if (!frame.c.isParallelTo(thickness, kContact))
        return false;
    align(frame, Axis::Length, length, thickness);
    frame.give(p0, p1, p2, p3, L, W, H);
    return true;
}
