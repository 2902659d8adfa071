/*
 * Places a dowel's frame at the edge of the first board and drills two blind holes from one joint
 * point in opposite directions. Both ways of placing it store the joint and the offset, and leave
 * the frame to CaculateCords.
 */
#include "kivhardware/connectors/dowel.h"

bool Dowel::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first, int face,
                          bool side, double position, double offset) {
    SetJoint(label, ids, *first, side);
    this->offset = offset;
    return CaculateCords(*first, face, position);
}

bool Dowel::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                          const AcGePoint3d& p1, const AcGePoint3d& p2, bool side, double position,
                          double offset) {
    SetJoint(label, ids, *first, side);
    this->offset = offset;
    CaculateCords(*first, p1, p2, position);
    return true;
}

std::vector<Holes> Dowel::Drill() const {
    // With T = 18 and offset = 5 the axis lies 13 from face 6 when `side` is set, otherwise 5.
    const AcGePoint3d joint = BelowFace(Towards(fix[2]), offset);
    const AcGeVector3d intoSecond = Towards(fix[3]);
    // The first list goes back into the first board, against fix[3], and the second into the other
    // board.
    return {{roundHole(tagHole::RoundBlind, joint, joint - intoSecond * record.h1, record.d1, record.h1)},
            {roundHole(tagHole::RoundBlind, joint, joint + intoSecond * record.h2, record.d2, record.h2)}};
}

void Dowel::OwnItems(ItemExchange& items) { items(side, T, offset); }
