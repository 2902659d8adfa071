#include "kivadd/model/pairs/board_pairs.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "platform/editor/output.h"
#include "platform/geometry/plane.h"

#include <algorithm>

namespace {

constexpr double kSkin = 0.05;   // boards may overlap so much without cutting into each other
constexpr double kSideGap = 0.1; // how far an end may reach into the other board

// The six faces of a board, a little inside of it.
std::array<AcGeBoundedPlane, 6> innerFaces(const Board& board) {
    const AcGeVector3d a = board.length(), b = board.width(), c = board.thickness();
    const AcGeVector3d length = a * (board.L - 2 * kSkin), width = b * (board.W - 2 * kSkin),
                       up = c * (board.H - 2 * kSkin);
    const AcGePoint3d t = board.p0 + (a + b + c) * kSkin;
    const AcGePoint3d w = t + length, e = w + width, h = t + width;
    return {{{t + up, w + up, h + up},
             {t, w, h},
             {t, h, t + up},
             {w, e, w + up},
             {t, w, t + up},
             {h, e, h + up}}};
}

} // namespace

bool kiv_TwoBoards_interfere(const Board& a, const Board& b, bool draw) {
    AcDbObjectIdArray accepted;
    a.GetNormalInterfereBds(accepted);
    if (!b.id.isNull() && std::ranges::find(accepted, b.id) != accepted.end())
        return false;
    const auto others = innerFaces(b);
    for (const AcGeBoundedPlane& face : innerFaces(a)) {
        for (const AcGeBoundedPlane& other : others) {
            AcGeLineSeg3d crossing;
            if (!face.intersectWith(other, crossing))
                continue;
            if (draw)
                acedGrDraw(crossing.startPoint, crossing.endPoint, 1);
            return true;
        }
    }
    return false;
}

bool kiv_GetBoardFixFace(const Board& a, const Board& b, int& face) {
    const AcGeVector3d n = a.thickness(), bx = b.length(), by = b.width();
    const bool lengthwise = bx.isParallelTo(n, kAligned);
    if (!lengthwise && !by.isParallelTo(n, kAligned))
        return false;
    face = 0;

    // Heights of b's two ends above the bottom face of a.
    const AcGeVector3d axis = lengthwise ? bx : by;
    const double reach = lengthwise ? b.L : b.W;
    const double z0 = (b.p0 - a.p0).dotProduct(n), z1 = z0 + axis.dotProduct(n) * reach;
    const bool below = z0 <= kSideGap && z1 <= kSideGap;
    if (!below && std::min(z0, z1) < a.H - kSideGap)
        return false;

    // The end that is nearer to a.
    const bool originEnd = (axis.dotProduct(n) > 0) != below;
    face = lengthwise ? (originEnd ? 4 : 2) : (originEnd ? 1 : 3);
    if (std::abs((originEnd ? z0 : z1) - (below ? 0 : a.H)) >= kContactGap)
        return false;

    // Whether it stands on a's face and not beside it: prolonged, it would cut through a.
    constexpr double kProlonged = 1000;
    Board longer;
    longer.setFrame(b.movedBy(axis * -kProlonged));
    (lengthwise ? longer.L : longer.W) += 2 * kProlonged;
    return kiv_TwoBoards_interfere(a, longer, false);
}

bool kiv_GetBoardFixFace(AcDbObjectId a, AcDbObjectId b, int& face) {
    if (!kiv_IsBoard(a) || !kiv_IsBoard(b))
        return false;
    Board first, second;
    return first.FromObjectId(a) && second.FromObjectId(b) && kiv_GetBoardFixFace(first, second, face);
}

void kiv_AdjustAndGetTwoBdsPos(AcDbObjectId id1, AcDbObjectId id2, Board& board1, Board& board2, int& face,
                               bool& found, AcDbObjectIdArray& ids, Board*& abutting, bool& edgeCase) {
    ids.clear();
    edgeCase = false;
    found = kiv_GetBoardFixFace(board1, board2, face);
    if (found) {
        ids = {id2, id1};
        abutting = &board2;
        return;
    }
    found = kiv_GetBoardFixFace(board2, board1, face);
    if (!found) {
        // The narrow faces of board 2 become large ones when its axes change places.
        edgeCase = true;
        const Board& b = board2;
        Board turned;
        turned.SetValue(b.H, b.L, b.W, b.p0, b.p3, b.p1, b.p2);
        found = kiv_GetBoardFixFace(turned, board1, face);
        if (!found) {
            turned.SetValue(b.W, b.H, b.L, b.p0, b.p2, b.p3, b.p1);
            found = kiv_GetBoardFixFace(turned, board1, face);
        }
    }
    if (found) {
        ids = {id1, id2};
        abutting = &board1;
    }
}
