/*
 * Keeps a door that turns about an edge: it lays the axis, opens and shuts the door, mirrors it,
 * stores it and lets the user change its opening side. The open angle in shift only has a meaning
 * together with the direction from axis1 to axis2, so whatever turns the axis round must also
 * change its sign. Reading a door from the drawing corrects side, angle and axis, in that order.
 */
#include "kivedit/carcass/doors/hinged_door.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/motion.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivedit/carcass/doors/hinge_edges.h"
#include "kivedit/carcass/steps/mirrored_copy.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/accessories/unplaced_fittings.h"
#include "platform/dialogs/dialog.h"

namespace {

// Both lists follow their enums, which count from 1: the name of value 3 stands at place 2. A
// value without a name shows as empty text.
const QStringList kOpeningNames{"左開", "右開", "上翻", "下翻"};
const QStringList kFixingNames{"嵌門", "全掩門", "半掩門"};

struct CChangeOpenDlg : Dialog {
    int selected = -1;

    CChangeOpenDlg() : Dialog(389, "改開向") {
        row(label("開向："), choice(1110, selected, kOpeningNames));
        buttons(ok("確認"), cancel("取消"));
    }
};

} // namespace

// The angle in shift is left alone, so the caller has to shut the door first or adapt the sign.
// frameOfAxis notes the frame to which the new points belong.
void Rotate_DoorBoard::HingeAt(Kiv::DoorOpenStyle side) {
    const HingeAxis axis = hingeAxis(*this, side);
    m_OpenStyle = side;
    mobileStyle = Kiv::MobileStyle::Turns;
    axis1 = axis.from;
    axis2 = axis.to;
    frameOfAxis = *this;
}

// Of a mirrored door the axis runs the other way round. Kitchen doors are made with theirs on the back, about
// which they would turn into their neighbours. Elsewhere it is where the door's maker put it.
void Rotate_DoorBoard::RenewAxisOnEdge() {
    const HingeAxis edge = hingeAxis(*this, m_OpenStyle);
    const AcGeVector3d along = (edge.to - edge.from).normal(), toBack = thickness() * -H;
    // The cross product with a unit vector is the distance from the edge's line. Both ends of the
    // axis must lie on that line, but its length and direction don't matter.
    const auto liesThrough = [&](const AcGePoint3d& onEdge) {
        constexpr double kOnLine = 1e-4;
        return std::ranges::all_of(std::array{axis1, axis2}, [&](const AcGePoint3d& point) {
            return (point - onEdge).crossProduct(along).length() < kOnLine;
        });
    };
    // An axis on the back is moved only while the door is shut: the angle of an open door is
    // measured about the old line and would be wrong about another.
    const bool onBack = std::abs(shift) < kClosed && liesThrough(edge.from + toBack);
    if (mobileStyle != Kiv::MobileStyle::Turns || !(onBack || liesThrough(edge.from)))
        return;
    // HingeAt lays the axis in the edge's own direction. If the old one ran against it, a shift of
    // 0.5 has to become -0.5 to mean the same turn.
    if (along.dotProduct(axis2 - axis1) < 0)
        shift = -shift;
    HingeAt(m_OpenStyle);
}

void Rotate_DoorBoard::SetOpenDir(Kiv::DoorOpenStyle side) {
    if (side == m_OpenStyle)
        return;
    close();
    EraseDoorHinges();
    // Shutting moves the door in the drawing, so it is read again before the axis is laid on its
    // frame. The text is cleared further down because it names the board on the old hinge side.
    if (!FromObjectId(id))
        return;
    HingeAt(side);
    text.clear();
    Rebuild();
}

void Rotate_DoorBoard::EraseDoorHinges() {
    for (AcDbObjectId member : withOwnGroup(id)) {
        if (isExactly<Hinge>(member) || isExactly<Mthinge>(member))
            kiv_DeleteObj(member);
    }
}

void Rotate_DoorBoard::open() {
    // The user's turn is added to the angle at which the door already stands. Zero means that
    // there is nothing to store.
    if (const double more = letUserOpen(id, {Kiv::MobileStyle::Turns, axis1, axis2}, middleOfFront(*this));
        more != 0)
        SetShift(shift + more);
}

void Rotate_DoorBoard::close() {
    // The angle is reset only if the door was really moved, so that the stored value and the
    // drawing agree.
    if (movePart(id, {Kiv::MobileStyle::Turns, axis1, axis2}, -shift))
        SetShift(0);
}

void Rotate_DoorBoard::Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) {
    // A flap's length runs along its axis and keeps its direction however far it is open, so only
    // side-hinged doors are shut for the test below.
    if (!isFlap(m_OpenStyle))
        close();
    if ((p1 - p0).isParallelTo(normal, kContact))
        buildMirroredCopy(*this, {point, normal});
}

bool Rotate_DoorBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    if (!DoorBoard::FromObjectId(entity, rest))
        return false;
    rest.skip(); // the class's name
    m_OpenStyle = Kiv::DoorOpenStyle(rest.integer());
    m_FixStyle = Kiv::DoorFixStyle(rest.integer());
    shift = rest.real();
    if (IsMirrored()) { // its hinges are on the other side, and it turns the other way round
        m_OpenStyle = otherHand(m_OpenStyle);
        shift = -shift;
    }
    // Must come after the correction for mirrored doors: the side decides which edge is looked at.
    RenewAxisOnEdge();
    return rest.ok();
}

ResbufList Rotate_DoorBoard::PrepareXData() const {
    // FromObjectId reads these items in the same order, so a new one has to be added at the same
    // place in both.
    ResbufList list = DoorBoard::PrepareXData();
    list.insert(list.end(), {{XCode::Text, "Rotate_DoorBoard"},
                             {XCode::Short, int(m_OpenStyle)},
                             {XCode::Short, int(m_FixStyle)},
                             {XCode::Real, shift}});
    return list;
}

resbuf* Rotate_DoorBoard::carrierItem(ResbufList& list) {
    const resbuf door(XCode::Text, "DoorBoard"), hinged(XCode::Text, "Rotate_DoorBoard");
    const auto own = std::ranges::find(list, door);
    // The carrier's handle is the item just before the name "DoorBoard". Without such an item, or
    // without the hinged class's name after it, there is none. The pointer leads into the list and
    // lasts only as long as its items stay where they are.
    return own == list.begin() || std::find(own, list.end(), hinged) == list.end() ? nullptr : &*(own - 1);
}

std::vector<AttributeRow> Rotate_DoorBoard::attributeRows() {
    std::vector<AttributeRow> rows = DoorBoard::attributeRows();
    const auto copyOpening = [this](Rotate_DoorBoard& to) {
        to.RebuildData(); // it is shut in the drawing, and read from there again
        to.SetOpenDir(m_OpenStyle);
    };
    insertBefore(kMaterialKindRow, rows,
                 {{"安裝方式", kFixingNames.value(int(m_FixStyle) - 1), "DDD"},
                  {"開向", kOpeningNames.value(int(m_OpenStyle) - 1), "EED",
                   [this] { ChangeOpenDirByDialog(); }, copyOpening}});
    return rows;
}

void Rotate_DoorBoard::ChangeOpenDirByDialog() {
    CChangeOpenDlg dialog;
    dialog.selected = int(m_OpenStyle) - 1;
    // A dialog left without a choice gives -1 and changes nothing.
    if (dialog.exec() == Dialog::OK && dialog.selected >= 0)
        SetOpenDir(Kiv::DoorOpenStyle(dialog.selected + 1));
}

AcDbObjectId kiv_MakeRotateBoard(const QString& name, double L, double W, double H, const AcGePoint3d& p0,
                                 const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3,
                                 int side, const AcGePoint3d& axisStart, const AcGePoint3d& axisEnd,
                                 const std::array<bool, 4>& edgeFlags) {
    constexpr double kRadius = 8, kHeight = 18;
    Rotate_DoorBoard door;
    door.SetName(name, false);
    door.SetValue(L, W, H, p0, p1, p2, p3);
    // The axis is taken from the caller as given, so HingeAt isn't used here, and the side only
    // sets the opening style.
    door.SetMobileAxis(Kiv::MobileStyle::Turns, axisStart, axisEnd);
    door.SetOpenStyle(side == 1 ? Kiv::DoorOpenStyle::Right : Kiv::DoorOpenStyle::Left);
    door.SetFixStyle(Kiv::DoorFixStyle::FullOverlay);
    for (int edge : {1, 3}) {
        tagOneSegEdgeData& band = door.sealEdge.segments[edge];
        band.kind = edgeFlags[edge] ? kSealOneRound : kSealNone;
        band.styles.style1.SetValue(kRadius, kHeight, true, 1, false, 0);
    }
    door.Rebuild();
    return door.id;
}
