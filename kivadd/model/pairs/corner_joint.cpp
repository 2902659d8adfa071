#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/pairs/mitre_band.h"
#include "platform/editor/output.h"

namespace {

// A board as it looks from the direction that two boards share: a strip along one of its axes.
struct Strip {
    bool alongLength;
    AcGeVector3d along, through; // through the thickness
    AcGePoint3d start;           // of the middle line
    double size, thickness;

    double joint = 0; // where the middle lines meet, from the start
    bool atEnd() const { return joint > size / 2; }
    AcGeVector3d outwards() const { return atEnd() ? along : -along; }
    int edge() const { return alongLength ? (atEnd() ? 2 : 4) : (atEnd() ? 3 : 1); }
};

Strip strip(const Board& board, bool alongLength) {
    const AcGeVector3d z = board.thickness();
    return {alongLength,
            alongLength ? board.length() : board.width(),
            z,
            board.p0 + z * (board.H / 2),
            alongLength ? board.L : board.W,
            board.H};
}

// False, and the user is told, when the boards don't meet at an angle.
bool findStrips(const Board& board1, const Board& board2, std::vector<Strip>& strips) {
    if (strip(board1, true).through.isParallelTo(strip(board2, true).through, kAligned)) {
        acedAlert("兩板平行!");
        return false;
    }
    for (bool length1 : {true, false}) {
        for (bool length2 : {true, false}) {
            if (strip(board1, length1).along.isParallelTo(strip(board2, length2).along, kAligned)) {
                strips = {strip(board1, !length1), strip(board2, !length2)};
                return true;
            }
        }
    }
    acedAlert("兩板沒有平行邊!");
    return false;
}

double whereMiddlesMeet(const Strip& strip, const Strip& other) {
    const AcGeVector3d normal = strip.along.crossProduct(strip.through);
    return (other.start - strip.start).crossProduct(other.along).dotProduct(normal) /
           strip.along.crossProduct(other.along).dotProduct(normal);
}

// How a board ends in a mitre.
struct Mitre {
    double reach; // of its farther corner, from the meeting of the middle lines
    double angle; // between the cut and the thickness, below zero when the side of face 5 is the longer one
};

Mitre mitre(const Strip& strip, const Strip& other) {
    const auto outerSide = [](const Strip& a, const Strip& b) {
        return a.through.dotProduct(b.outwards()) > 0 ? a.through : -a.through;
    };
    const AcGeVector3d outer = outerSide(strip, other), otherOuter = outerSide(other, strip);
    // The corner lies half a thickness outside of both middle lines. On a thick board that meets a thin one
    // at a flat angle it may be the nearer one.
    const double corner = (other.thickness - strip.thickness * outer.dotProduct(otherOuter)) / 2 /
                          otherOuter.dotProduct(strip.outwards());
    const bool topIsLonger = (outer.dotProduct(strip.through) > 0) == (corner > 0);
    const double angle = std::atan2(std::abs(corner), strip.thickness / 2);
    return {std::abs(corner), topIsLonger ? -angle : angle};
}

// The board ends where its strip reaches the outer corner.
void fitToCorner(Board& board, const Strip& strip, double reach) {
    const double end = strip.joint + (strip.atEnd() ? reach : -reach);
    const double size = strip.atEnd() ? end : strip.size - end;
    (strip.alongLength ? board.L : board.W) = size;
    if (!strip.atEnd())
        board.setFrame(board.movedBy(strip.along * end));
}

bool join(Board& board1, Board& board2, bool withBands, int& edge1, int& edge2, AcGePoint3d& corner) {
    std::vector<Strip> strips;
    if (!findStrips(board1, board2, strips))
        return false;
    Strip &strip1 = strips[0], &strip2 = strips[1];
    strip1.joint = whereMiddlesMeet(strip1, strip2);
    strip2.joint = whereMiddlesMeet(strip2, strip1);
    edge1 = strip1.edge();
    edge2 = strip2.edge();
    corner = strip1.start + strip1.along * strip1.joint;
    if (withBands && !(board1.IsRectangleStyle() && board2.IsRectangleStyle()))
        return false;

    const Mitre mitre1 = mitre(strip1, strip2), mitre2 = mitre(strip2, strip1);
    fitToCorner(board1, strip1, mitre1.reach);
    fitToCorner(board2, strip2, mitre2.reach);
    if (withBands) {
        bandMitre(board1, edge1, mitre1.angle);
        bandMitre(board2, edge2, mitre2.angle);
    }
    return true;
}

} // namespace

bool kiv_Process2BdInter(Board& board1, Board& board2, int& edge1, int& edge2, AcGePoint3d& corner) {
    return join(board1, board2, true, edge1, edge2, corner);
}

bool CornerJoinFrames(Board& board1, Board& board2, int& edge1, int& edge2, AcGePoint3d& corner) {
    return join(board1, board2, false, edge1, edge2, corner);
}
