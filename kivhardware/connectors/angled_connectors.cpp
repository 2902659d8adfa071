/*
 * Works out the holes of connectors whose bolt crosses a joint that is mitred, lies along an
 * outline edge or sits in a frame's corner. Each PrePareHWData sets the mode and a frame whose
 * directions mean something else in each mode. BoltAtJoint turns these into one form, a point in
 * the joint with the bolt's way into either piece, so that the Drill methods hardly need to know
 * the mode. Code that reads fix directly has to look at the mode first.
 */
#include "kivhardware/connectors/angled_connectors.h"

namespace {

// Faces count from 1, the edge array from 0. The band counts only if style5 is the profile in use,
// which is told by comparing addresses. The pointer leads into the board's own data and must not
// outlive the board.
const SealStyle5* triangleBand(const Board& board, int face) {
    const int index = board.sealEdge.GetIndexInEdgeArray(face - 1);
    if (index < 0)
        return nullptr;
    const tagOneSegEdgeData& segment = board.sealEdge.segments[index];
    return segment.Profile() == &segment.styles.style5 ? &segment.styles.style5 : nullptr;
}

// Odd numbers go with the axis, even ones against it: 2 is against the length, 3 with the width, 4
// against the width.
AcGeVector3d boardAxis(const Board& board, int direction) {
    const AcGeVector3d axis = direction <= 2 ? board.length() : board.width();
    return direction % 2 == 1 ? axis : -axis;
}

} // namespace

template <class Record>
bool AngledConnector<Record>::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids,
                                            const Board* first, const Board* second, int face1, int face2,
                                            bool side, double position) {
    this->SetJoint(label, ids, *first, side);
    mode = Mitre;
    const SealStyle5* band = triangleBand(*first, face1);
    const auto joint = second->face(face2);
    // CaculateCords has to come before the PointAlong calls below, which store directions as
    // points relative to the frame. After false the fitting is only partly set up.
    if (!band || !joint || !this->CaculateCords(*first, face1, position))
        return false;
    bevelAngle = band->Ang * std::numbers::pi / 180;
    profileDirection = band->direction;
    secondPoint = this->PointAlong(-joint->out);

    // Both cams belong inside the corner, or both outside.
    const AcGeVector3d up1 = first->p3 - first->p0, up2 = second->p3 - second->p0;
    // Take a first board along X with its normal on Z, and a second that rises from the joint with
    // its normal on X. Both cross products then point along Y, so -X is chosen: it faces into the
    // corner, as the first board's Z does.
    const AcGeVector3d bend = this->Towards(this->fix[3]).crossProduct(joint->out);
    secondFacePoint = this->PointAlong(up1.crossProduct(up2).dotProduct(bend) > 0 ? -up2 : up2);
    return true;
}

template <class Record>
bool AngledConnector<Record>::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids,
                                            const Board* first, const Board* second, bool side,
                                            const AcGePoint3d& p1, const AcGePoint3d& p2, double position,
                                            int direction1, int direction2) {
    this->SetJoint(label, ids, *first, side);
    mode = Edge;
    // The position is measured from p1, and the two points must differ, or there is no direction.
    const AcGeVector3d along = (p2 - p1).normal();
    this->SetFrame(p1 + along * position, along, boardAxis(*first, direction1), first->p3 - first->p0);
    secondPoint = this->PointAlong(boardAxis(*second, direction2));
    return true;
}

template <class Record> auto AngledConnector<Record>::BoltAtJoint() const -> Bolt {
    const double of = this->record.of;
    const AcGeVector3d second = this->Towards(this->fix[2]), third = this->Towards(this->fix[3]);
    if (mode == Corner)
        return {this->BelowFace(third, of), this->Towards(this->fix[1]), second, this->OutOfFace(third)};
    if (mode == Edge)
        return {this->BelowFace(third, of), second, this->Towards(secondPoint), this->OutOfFace(third)};

    // The bevel falls back from the face at which the board is longest.
    const double belowLongest = profileDirection == this->side ? of : this->T - of;
    // Without a bevel the tangent would be zero, so nothing is taken off.
    const double fallsBack = bevelAngle > 0 ? belowLongest / std::tan(bevelAngle) : 0;
    return {this->BelowFace(second, of) - third * fallsBack, -third, this->Towards(secondPoint),
            this->OutOfFace(second)};
}

template <class Record> void AngledConnector<Record>::OwnItems(ItemExchange& items) {
    items(mode, this->T, this->side, profileDirection);
    items.as(XCode::Real, bevelAngle);
    items(secondPoint);
}

template <class Record> std::vector<AttributeRow> AngledConnector<Record>::attributeRows() {
    std::vector<AttributeRow> rows = HardWare::attributeRows();
    rows.push_back(
        this->template flagRow<AngledConnector>("位于正面", [](AngledConnector& fitting) -> HardWare::Flag {
            // The direction through the thickness is the second at a mitre and the third
            // otherwise.
            const AcGeVector3d up = fitting.Towards(fitting.fix[fitting.mode == Mitre ? 2 : 3]);
            return {fitting.side, fitting.LeadsToFace6(up)};
        }));
    if (mode == Corner)
        rows.back().allowed = "DDD";
    return rows;
}

// The template's bodies stand in this file, so a further record type needs its line here as well
// as the extern one in the header.
template class AngledConnector<BiasAng1Data>;
template class AngledConnector<BiasAng2Data>;

std::vector<Holes> BiasAng1::Drill() const {
    const Bolt bolt = BoltAtJoint();
    return {camHoles(record, bolt.joint, bolt.intoFirst, bolt.outOfFace),
            {boltHole(record, bolt.joint, bolt.intoSecond)}};
}

bool BiasAng2::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board& frame,
                             int flag, double a, double b, int corner) {
    SetItem(label, ids);
    mode = Corner;
    if (flag != 0 || corner < 1 || corner > 4)
        return false;
    // The first two directions lead from the corner into its two pieces: at corner 1 along +x and
    // -y, at corner 3 along -x and +y.
    const AcGeVector3d x = frame.length(), y = frame.width(), z = frame.thickness();
    SetFrame(frame.p0 + x * a + y * b, corner == 1 || corner == 4 ? x : -x, corner <= 2 ? -y : y, z);
    return true;
}

bool BiasAng2::UpdateHoleData() {
    // Reset before the base class runs, because the side decides from which face BoltAtJoint
    // measures and where the cams open.
    if (mode == Corner)
        side = false;
    return AngledConnector::UpdateHoleData();
}

std::vector<Holes> BiasAng2::Drill() const {
    const Bolt bolt = BoltAtJoint();
    // At an edge or a corner the pieces lie in one plane and share the cams' direction; at a mitre
    // the second board has its own.
    const AcGeVector3d outOfSecond = mode == Mitre ? OutOfFace(Towards(secondFacePoint)) : bolt.outOfFace;
    std::vector<Holes> made = {camHoles(record, bolt.joint, bolt.intoFirst, bolt.outOfFace),
                               camHoles(record, bolt.joint, bolt.intoSecond, outOfSecond)};
    if (mode == Corner) {
        for (Holes& holes : made)
            holes.back().corner2 = bolt.joint; // the pieces meet inside the board
    }
    return made;
}

void BiasAng2::OwnItems(ItemExchange& items) {
    AngledConnector::OwnItems(items);
    // Exchanged here and not in the template, since BiasAng1 has no use for it when it drills.
    items(secondFacePoint);
}
