/*
 * Moves entities in plan by a shift and then a turn about an upright axis, and works out the
 * fourth point that fixes how far they turn.
 */
#include "kivoffice/screens/columns/assembly.h"

#include "kivadd/shell/drawing/entity_helpers.h"

void kiv_FsAssemble(const AcDbObjectIdArray& entities, const AcGePoint3d& p1, const AcGePoint3d& p2,
                    const AcGePoint3d& p3, const AcGePoint3d& p4) {
    // With p1 due east of p2 and p4 due north of p3, the turn is 90 - 90 - 0 = 0 degrees.
    const double turn = acutAngle(p3, p4) - fullTurn / 4 - acutAngle(p2, p1);
    // The right-hand factor acts first: p2 has to be on p3 before the turn, which then leaves it
    // there.
    kiv_TransformArray(entities, AcGeMatrix3d::rotation(turn, AcGeVector3d::kZAxis, p3) *
                                     AcGeMatrix3d::translation(p3 - p2));
}

void kiv_FsAssemble(AcDbObjectId entity, const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3,
                    const AcGePoint3d& p4) {
    kiv_FsAssemble(AcDbObjectIdArray{entity}, p1, p2, p3, p4);
}

AcGePoint3d pointLeftOf(const AcGePoint3d& point, const AcGeVector3d& direction) {
    return point + AcGeVector3d::kZAxis.crossProduct(direction).normal() * 100;
}
