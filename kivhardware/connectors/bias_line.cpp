/*
 * Turns a joint point and two directions into a frame, then derives from it a cam housing and a
 * rod bore for each of two pieces in one plane.
 */
#include "kivhardware/connectors/bias_line.h"

#include "kivhardware/connectors/joint_fitting.h"

bool BiasLine2::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const AcGePoint3d& joint,
                              const AcGeVector3d& intoFirst, const AcGeVector3d& inwards, bool evenlySplit,
                              double rodLength) {
    SetItem(label, ids);
    this->evenlySplit = evenlySplit;
    this->rodLength = rodLength;
    const AcGeVector3d alongJoint = intoFirst.crossProduct(inwards);
    SetFrame(joint, alongJoint, intoFirst, inwards);
    return !alongJoint.isZeroLength();
}

bool BiasLine2::UpdateHoleData() {
    return CatalogueFitting::UpdateHoleData() &&
           (evenlySplit || (rodLength > 0 && rodLength < 2 * record.h2));
}

std::vector<Holes> BiasLine2::Drill() const {
    BiasLine2Data first = record, second = record;
    // The whole rod measures 2 * h2, so h2 = 30 with rodLength = 20 gives bores of 20 and 40, and
    // each cam sits at the end of its own bore.
    if (!evenlySplit) {
        first.h2 = rodLength;
        second.h2 = 2 * record.h2 - rodLength;
    }
    const AcGeVector3d intoFirst = Towards(fix[2]), inwards = Towards(fix[3]);
    // camHoles steps back out by `of`, which brings the mouth of each housing into the face that
    // holds fix[0].
    const AcGePoint3d joint = fix[0] + inwards * record.of;
    return {camHoles(first, joint, intoFirst, -inwards), camHoles(second, joint, -intoFirst, -inwards)};
}

void BiasLine2::OwnItems(ItemExchange& items) { items(evenlySplit, rodLength); }
