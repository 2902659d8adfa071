#include "kivadd/model/board/resize.h"

namespace {

void moveFrame(FurnitureBoard& board, const AcGeVector3d& way) { board.setFrame(board.movedBy(way)); }

AcGeVector3d originShift(const FurnitureBoard& board, const Resize& r, double from, double to) {
    return (board.*r.axisPoint - board.p0).normal() * ((from - to) * r.atOrigin);
}

} // namespace

Resize lengthOf(const FurnitureBoard& board) { return {&FurnitureBoard::L, &FurnitureBoard::p1, board.L}; }
Resize widthOf(const FurnitureBoard& board) { return {&FurnitureBoard::W, &FurnitureBoard::p2, board.W}; }
Resize thicknessOf(const FurnitureBoard& board) { return {&FurnitureBoard::H, &FurnitureBoard::p3, board.H}; }

void rebuildWith(FurnitureBoard& board, const std::vector<Resize>& sizes) {
    for (const Resize& r : sizes) {
        moveFrame(board, originShift(board, r, board.*r.size, r.wanted));
        board.*r.size = r.wanted;
    }
    if (!board.Rebuild())
        return;
    // Where the shape has overruled the size, less has changed at the origin.
    AcGeVector3d back;
    for (const Resize& r : sizes)
        back += originShift(board, r, r.wanted, board.*r.size);
    if (back.isZeroLength())
        return;
    moveFrame(board, back);
    board.Rebuild();
}
