/*
 * Cuts the groove for an inserted board as a rectangular free hole in the grooved board. The
 * narrow-face functions work out five points from the inserted board's face and its play, and the
 * point function turns these into face coordinates. The hole lists only the grooved board; its tie
 * to the inserted one is the group it joins at the end.
 */
#include "kivhardware/drilling/board_slots.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/drilling/free_hole.h"

#include <algorithm>

AcDbObjectId kiv_MakeBoardSlot(AcDbObjectId inserted, AcDbObjectId grooved, const AcGePoint3d& p1,
                               const AcGePoint3d& p2, const AcGePoint3d& p3, const AcGePoint3d& p4,
                               const AcGePoint3d& p5) {
    const auto board = openAs<Board>(grooved);
    int face = 0;
    // The line from p1 to p2 picks the face, so the two points must differ and run into the
    // grooved board.
    if (!board || !kiv_IsBoard(inserted) || !board->GetHoleFaceNo(p1, p2, face))
        return {};
    double faceX = 0, faceY = 0;
    board->GetFaceNo_Dim(face, faceX, faceY);
    const AcGeMatrix3d toFace = board->face(face)->toWorld().inverse();

    // `low` starts at the far corner of the face and `high` at its origin, so that the corners can
    // only pull them inwards from there.
    AcGePoint2d low{faceX, faceY}, high;
    for (const AcGePoint3d& corner : {p2, p3, p4, p5}) {
        const AcGePoint3d at = toFace * corner;
        // Clamping trims the section to the face: corners at x = -2 and x = 20 give a groove from
        // 0 to 20. A section wholly beside the face shrinks to no length or width, which
        // PrePareHwData refuses.
        const double x = std::clamp(at.x, 0.0, faceX), y = std::clamp(at.y, 0.0, faceY);
        low = {std::min(low.x, x), std::min(low.y, y)};
        high = {std::max(high.x, x), std::max(high.y, y)};
    }
    const tagRandomHole groove{.round = false,
                               .x = low.x,
                               .y = low.y,
                               .length = high.x - low.x,
                               .width = high.y - low.y,
                               .depth = p1.distanceTo(p2)};
    HoleHardWare slot;
    if (!slot.PrePareHwData({grooved}, face, groove) || !slot.Rebuild())
        return {};
    kiv_AddToBoardGroup(slot.id, inserted);
    return slot.id;
}

AcDbObjectId kiv_CreateBdSlot(const Board& inserted, AcDbObjectId grooved, int face, double depth,
                              double marginL, double marginW, double marginH) {
    const auto frame = inserted.face(face);
    if (face > 4 || depth <= 0 || !frame)
        return {};
    // Faces 1 and 3 run along the length, so marginL widens the groove there and marginW acts
    // outwards; on faces 2 and 4 they change places.
    const bool alongLength = face % 2 == 1;
    const AcGeVector3d playX = frame->x.normal() * (alongLength ? marginL : marginW);
    const AcGeVector3d playY = frame->y.normal() * marginH, out = frame->out.normal();
    const double playOut = alongLength ? marginW : marginL;
    const AcGePoint3d corner = frame->origin - playX - playY + out * playOut;
    // The play counts on both sides: a face 500 long with a margin of 2 gives 504, starting 2
    // before the face's corner.
    const AcGeVector3d x = frame->x + playX * 2, y = frame->y + playY * 2;
    return kiv_MakeBoardSlot(inserted.id, grooved, corner, corner + out * (depth + playOut), corner + x,
                             corner + x + y, corner + y);
}

AcDbObjectId kiv_MakeBoardSlot(AcDbObjectId inserted, AcDbObjectId grooved, int face, double depth,
                               double marginL, double marginW, double marginH) {
    const auto board = openAs<Board>(inserted);
    return board ? kiv_CreateBdSlot(*board, grooved, face, depth, marginL, marginW, marginH) : AcDbObjectId();
}

void kiv_CreateSlot(Board&, double, double, double, double, double, double, double, AcDbObjectId,
                    AcDbObjectId, AcDbObjectId, AcDbObjectId, int, AcDbObjectIdArray&) {}
