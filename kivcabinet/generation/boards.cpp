/*
 * Turns a board planned in local coordinates into one in the drawing, placed by the given matrix.
 */
#include "kivcabinet/generation/boards.h"

#include "kivadd/model/board/general_board.h"

// A negative size fails too, so callers can plan a board from differences and get none if no room
// is left.
bool PlannedBoard::hasSize() const { return std::min({length, width, thickness}) > 1e-6; }

BoardFrame PlannedBoard::frame(const AcGeMatrix3d& toWorld) const {
    return BoardFrame::at(toWorld * corner, toWorld * axes.length, toWorld * axes.width,
                          toWorld * axes.length.crossProduct(axes.width), length, width, thickness);
}

AcDbObjectId PlannedBoard::make(const AcGeMatrix3d& toWorld) const {
    return hasSize() ? makeKitchenBoard(look, frame(toWorld), axes.frontEdge, outline) : AcDbObjectId();
}

AcDbObjectId makeKitchenBoard(const PlannedBoard::Look& look, const BoardFrame& frame, int frontEdge,
                              const std::optional<Curve>& outline) {
    GeneralBoard board;
    board.setFrame(frame);
    board.name = look.name;
    board.colour = look.colour;
    if (look.layer)
        board.layer = look.layer;
    board.frontEdge = frontEdge;
    if (outline)
        board.takeOutline(*outline);
    // A failed rebuild gives a null id, just as a board without size does in make().
    return board.Rebuild() ? board.id : AcDbObjectId();
}
