/*
 * Clones a board's entity through a mirroring matrix, reads the clone back into the same object
 * and rebuilds it there.
 */
#include "kivedit/carcass/steps/mirrored_copy.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/other_hand.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/entity_helpers.h"

bool isOwnMirrorImage(const BoardFrame& board, const AcGePlane& plane) {
    return std::abs(plane.signedDistanceTo(board.middle())) <= kContact.equalPoint;
}

void buildMirroredCopy(Board& board, const AcGePlane& plane) {
    if (isOwnMirrorImage(board, plane))
        return;
    AcDbObjectId copy = cloneBoard(board.id, AcGeMatrix3d::mirroring(plane.point, plane.normal));
    if (board.FromObjectId(copy)) {
        board.normalInterfereBds.clear();
        board.text.clear(); // a door's: the board that carries its hinges
        if (board.Rebuild())
            return;
    }
    // Reached when the clone can't be read or rebuilt: no half-made part stays behind, but `board`
    // may already hold the clone's data.
    kiv_DeleteObj(copy);
}

void readFromOtherEnd(Board& board) {
    board.setFrame(board.withLengthReversed());
    // Edges and style are described along the length, so they turn round with the frame.
    mirrorEdgesLengthwise(board);
    board.styleData.Object(board.style)->mirrorLengthwise(board.L);
}
