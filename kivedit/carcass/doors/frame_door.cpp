/*
 * Keeps a frame door as one unit of the drawing: stores and reads its data, finds its boards again
 * and swings it about its hinges. FromObjectId() depends on its order: the stored items give the
 * design, findPieces() needs that to tell the boards apart, and findAxis() needs the hinged piece
 * and the angle. exchange() serves both reading and writing, so its sequence is the storage
 * format. The exported functions at the end read doors through FromObjectId().
 */
#include "kivedit/carcass/doors/frame_door.h"

#include "kivadd/model/motion.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/item_exchange.h"
#include "kivedit/carcass/doors/hinge_edges.h"
#include "kivedit/shell/units.h"

#include <set>

FrameDoorBoard::FrameDoorBoard() : FrontBoard("門邊框", "門板") {
    lengthCaption = "長";
    widthCaption = "寬";
    alsoStore("role", {XCode::Short, &role}, Sight::Unseen);
}

// Pieces 18, 18, 18 and 22 thick give H = 22. This must be known before settle(), which centres
// the glass in frame.H and spreads the rails over frame.W.
void FrameDoor::CopyDoorData(const FrameDoorData& style, const BoardFrame& frame) {
    design = style;
    design.frame = frame;
    const auto [left, top, right, bottom] = design.thicknesses;
    design.frame.H = std::max({left, top, right, bottom});
    design.settle(); // before a second leaf exchanges its sides: equal embeds are those of the left piece
}

// The user's angle comes on top of the one at which the door already stands; 0 leaves the record
// alone.
void FrameDoor::open() {
    if (const double more =
            letUserOpen(keyEntity, {Kiv::MobileStyle::Turns, axis1, axis2}, middleOfFront(design.frame));
        more != 0)
        SetShift(shift + more);
}

// The angle is cleared only if the move succeeded, or a door still standing open would be recorded
// as closed.
void FrameDoor::close() {
    if (movePart(keyEntity, {Kiv::MobileStyle::Turns, axis1, axis2}, -shift))
        SetShift(0);
}

// The left piece speaks for the whole door, as all pieces are laid out with the door's thickness
// direction. If it can't be opened, `direction` is left untouched.
bool FrameDoor::GetOpenDirection(AcGeVector3d& direction) const {
    const std::unique_ptr<Board> piece = openAs<Board>(pieces.front());
    if (piece)
        direction = piece->thickness();
    return bool(piece);
}

// The sides count from 1, in the order of `pieces`. A value of 0 wraps round to a huge index and
// so gives null, like any other beyond the four.
AcDbObjectId FrameDoor::HingedPiece() const {
    const size_t side = size_t(openStyle) - 1;
    return side < pieces.size() ? pieces[side] : AcDbObjectId();
}

// A mirror image turns the other way round. Read and written alike, as the key entity stays mirrored.
double FrameDoor::storedShift(double angle) const { return IsMirrored() ? -angle : angle; }

bool FrameDoor::FromObjectId(AcDbObjectId group) {
    XDataReader list;
    AcDbObjectIdArray members;
    if (!ReadGroup(group, list, members) || !isExactly<FrameDoor>(keyEntity) ||
        members.size() < pieces.size() || !readItems(list, *this) || !findPieces(members))
        return false;
    findAxis();
    return true;
}

void FrameDoor::exchange(ItemExchange& items) {
    constexpr int kWithThicknesses = 2; // the first version, which isn't stored, had none
    // The names bind by position, so they must follow the order of the members in FrameDoorData.
    auto& [frame, widths, thicknesses, joint, rails, glass] = design;
    items.passing(QString("FrameDoor"));
    // Data with a format number begins with a Short. Where it begins otherwise, the thicknesses
    // are missing and all four are taken from frame.H.
    const bool isFirst = items.reader && items.reader->peek() != XCode::Short;
    const bool hasThicknesses = !isFirst && items.passing(kWithThicknesses) >= kWithThicknesses;
    double angle = storedShift(shift);
    items.as(XCode::Real, angle);
    if (items.reader)
        shift = storedShift(angle);
    items(frame.L, frame.W, frame.H, widths.left, widths.top, widths.right, widths.bottom);
    if (hasThicknesses)
        items(thicknesses.left, thicknesses.top, thicknesses.right, thicknesses.bottom);
    else
        thicknesses = {frame.H, frame.H, frame.H, frame.H};
    items(joint, frame.p0, frame.p1, frame.p2, frame.p3, mobileStyle, axis1, axis2);
    items.as(XCode::Handle, text);
    items(openStyle, fixStyle, rails.count, rails.width, rails.evenly);
    // Every stored distance has to be read, or the glass values behind them would come from the
    // wrong items. With a count of 5 the last two go into `surplus`; the count is cut to 3 only
    // after the loop.
    for (int i = 0; i < rails.count; ++i) {
        double surplus = 0;
        items(i < CrossRails::kMost ? rails.distances[i] : surplus);
    }
    rails.count = std::clamp(rails.count, 0, CrossRails::kMost);
    items(glass.inMiddle, glass.grooveOffset, glass.thickness, glass.depthAllowance, glass.widthAllowance,
          glass.embedsEqual, glass.embeds.left, glass.embeds.right, glass.embeds.top, glass.embeds.bottom,
          glass.whole);
}

// Where no board tells its role, each belongs where the design has the nearest one.
bool FrameDoor::findPieces(const AcDbObjectIdArray& members) {
    // The frame's pieces come first, so an index below 4 is a place in `pieces` and a higher one
    // means a cross rail, just as with the roles.
    std::vector<AcGePoint3d> places;
    for (const FrameDoorData::Piece& piece : design.pieces())
        places.push_back(piece.frame.middle());
    for (const BoardFrame& rail : design.crossRails())
        places.push_back(rail.middle());
    pieces = {};
    for (AcDbObjectId member : members) {
        const auto board = isExactly<FrameDoorBoard>(member) ? openAs<FrameDoorBoard>(member) : nullptr;
        if (!board)
            continue;
        const auto nearest = std::ranges::min_element(
            places, {}, [&](const AcGePoint3d& place) { return board->middle().distanceTo(place); });
        const size_t place = board->role == FrameDoorBoard::Unknown ? nearest - places.begin() : board->role;
        // If two boards claim one place, the later one gets it. A place left empty makes the whole
        // read fail.
        if (place < pieces.size())
            pieces[place] = member;
    }
    return std::ranges::none_of(pieces, &AcDbObjectId::isNull);
}

// It turns about the outer edge of the piece at its hinges, in the front of the thickest piece. The pieces
// are boards of their own, which may have been moved since; an open door swings back the way it came.
void FrameDoor::findAxis() {
    const auto hinged = openAs<Board>(HingedPiece());
    // An open door keeps its stored axis, since its swung pieces no longer show where the hinges
    // lie.
    if (!hinged || std::abs(shift) >= kClosed)
        return;
    using enum Kiv::DoorOpenStyle;
    const BoardFrame& frame = design.frame;
    const AcGeVector3d out = frame.thickness(), sideways = isFlap(openStyle) ? frame.width() : frame.length();
    const AcGeVector3d outwards = openStyle == Left || openStyle == Down ? -sideways : sideways;
    double front = hinged->reachAlong(out).second;
    for (AcDbObjectId piece : pieces)
        front = std::max(front, openAs<Board>(piece)->reachAlong(out).second);
    // Each point moves only along `out` and `outwards`, so its height along the axis stays. For a
    // front at 18, a point at 0 moves out by 18; one lying 3 inside the hinged edge moves 3
    // outwards.
    for (AcGePoint3d* point : {&axis1, &axis2}) {
        const AcGeVector3d place = *point - AcGePoint3d();
        *point += out * (front - place.dotProduct(out)) +
                  outwards * (hinged->reachAlong(outwards).second - place.dotProduct(outwards));
    }
}

ResbufList FrameDoor::PrepareXData() const {
    ResbufList list = storeItems(FurnitureUnit::PrepareXData(), *this);
    list.emplace_back(XCode::Short, 0); // no fittings join the pieces
    return list;
}

// The answer rests on the group alone. If the door can't be read, the result is still true and
// `direction` stays at minus Y.
bool kiv_IsFrameDoor(AcDbObjectId entity, bool wantDirection, AcDbObjectId& door, AcGeVector3d& direction) {
    direction = -AcGeVector3d::kYAxis;
    const AcDbObjectId group = unitHolding(entity, "FrameDoor");
    if (group.isNull())
        return false;
    door = group;
    if (FrameDoor unit; wantDirection && unit.FromObjectId(group))
        unit.GetOpenDirection(direction);
    return true;
}

void kiv_GetFrameDoorData(AcDbObjectIdArray& entities, std::vector<FrameDoorData>& doors) {
    std::set<AcDbObjectId> taken;
    // Further members of a door already taken are dropped without reading it again. A door that
    // can't be read isn't noted in `taken`, so its members are each tried and kept.
    std::erase_if(entities, [&](AcDbObjectId entity) {
        const AcDbObjectId group = unitHolding(entity, "FrameDoor");
        if (group.isNull() || taken.contains(group))
            return !group.isNull();
        FrameDoor door;
        if (!door.FromObjectId(group)) // what is left of a damaged one counts as single boards
            return false;
        taken.insert(group);
        doors.push_back(door.design);
        return true;
    });
}
