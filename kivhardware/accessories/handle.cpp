/*
 * Puts a handle or a knob on the front of a door. The command proposes a place and asks for the
 * sizes; placeHandle then has PrePareHWData set the frame and, if that succeeds, calls Place. The
 * shapes follow from this frame: fix[0] is the middle on the door's front, fix[1] gives the way of
 * the row and fix[3] the way out of the door. Drill lays the holes along the row, and
 * PrepareObject stands the visible handle on them.
 */
#include "kivhardware/accessories/handle.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "kivhardware/drilling/asked_sizes.h"
#include "kivhardware/model/installed_item.h"

#include <algorithm>
#include <numbers>

constexpr int kDoorFront = 0, kOriginCorner = 1;
constexpr double kAlongWidth = 90; // degrees

FURHandle::FURHandle() { name = layer = "拉手"; }

bool FURHandle::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, int face, double x,
                              double y, int corner, double degrees) {
    const auto door = ids.empty() ? nullptr : openAs<Board>(ids.front());
    if (!door || face != kDoorFront || corner != kOriginCorner)
        return false;
    SetItem(label, ids);
    doorThickness = door->H;
    // The origin lies one door thickness above p0, on the front. At 0 degrees the row runs along
    // the length, at 90 along the width; the cross product keeps the second direction square to it
    // at any angle.
    const AcGeVector3d ex = door->length(), ey = door->width(), ez = door->thickness();
    const double angle = degrees * std::numbers::pi / 180;
    const AcGeVector3d along = ex * std::cos(angle) + ey * std::sin(angle);
    SetFrame(door->p0 + ex * x + ey * y + ez * door->H, along, ez.crossProduct(along), ez);
    return true;
}

bool FURHandle::Resettle(const AcGeVector3d& way, const Board& door, const Board* second) {
    // Exchanged ahead of the ||, so the thickness is up to date even when the base class answers
    // true and the comparison is skipped. A mere change of thickness has to count, since through
    // holes are as deep as the door.
    const double before = std::exchange(doorThickness, door.H);
    return HardWare::Resettle(way, door, second) || std::abs(before - door.H) > 0.01;
}

std::vector<Holes> FURHandle::Drill() const {
    constexpr int kMostHoles = 100; // the catalogue takes any number
    const int count = std::min(record.holeCount, kMostHoles);
    const double depth = record.through ? doorThickness : record.holeDepth;
    Holes holes;
    for (int i = 0; i < count; ++i) {
        // Centres the row on fix[0]: two holes 96 apart lie at -48 and +48, three at -96, 0 and
        // +96, a single one at 0.
        const AcGePoint3d mouth = fix[0] + Towards(fix[1]) * (record.holeDistance * (i - (count - 1) / 2.0));
        holes.push_back(roundHole(record.through ? tagHole::RoundThrough : tagHole::RoundBlind, mouth,
                                  mouth - Towards(fix[3]) * depth, record.holeDiameter, depth));
    }
    return {holes};
}

// The holes alone would vanish in the door: a post stands on each, and a bar or a knob on the posts.
void FURHandle::PrepareObject() {
    constexpr double kStandsOut = 25, kBarRadius = 5, kOverhang = 12, kKnobRadius = 14;
    HardWare::PrepareObject();
    const Holes& holes = holesByBoard.front();
    const AcGeVector3d along = Towards(fix[1]), out = Towards(fix[3]);
    for (const tagHole& hole : holes)
        AddCylinder(hole.centre, out, kBarRadius, kStandsOut);
    const AcGePoint3d top = fix[0] + out * kStandsOut;
    // One hole or none makes a knob. The negative length runs back towards the door, so the knob
    // fills the outer 10 of the 25 that a post stands out.
    if (holes.size() < 2)
        return AddCylinder(top, out, kKnobRadius, -2 * kBarRadius);
    // Holes 96 apart give a bar of 120, which passes the outer posts by 12 at either end.
    const double length = holes.front().centre.distanceTo(holes.back().centre) + 2 * kOverhang;
    AddCylinder(top - along * (length / 2), along, kBarRadius, length);
}

bool kiv_GetFirstHandle(tagHwLabel& label) {
    const std::vector<tagHwLabel> items = FURHandle().GetHwLabelArray();
    if (!items.empty())
        label = items.front();
    return !items.empty();
}

AcDbObjectId placeHandle(const tagHwLabel& label, AcDbObjectId door, double x, double y, double degrees) {
    FURHandle handle;
    const bool made =
        handle.PrePareHWData(label, {door}, kDoorFront, x, y, kOriginCorner, degrees) && handle.Place();
    return made ? handle.id : AcDbObjectId();
}

AcDbObjectId kiv_AddHandle(AcDbObjectId door, double x, double y, const tagHwLabel& label) {
    return placeHandle(label, door, x, y, kAlongWidth);
}

namespace {

struct HandlePlace {
    double x, y, degrees;
};

// Where the hand goes: to the edge that swings, upright on a door and lying on a flap, and to the middle of a
// drawer or of a frame's narrow piece.
HandlePlace usualPlace(const Board& door) {
    constexpr double kFromEdge = 40;
    // Never beyond the middle: a door 60 wide gives 30 instead of 40.
    const double fromEnd = std::min(kFromEdge, door.L / 2), fromSide = std::min(kFromEdge, door.W / 2);
    const AcGePoint3d middle = door.p0 + door.length() * (door.L / 2) + door.width() * (door.W / 2);
    AcDbObjectId drawer;
    AcGeVector3d front;
    const bool isRail = !door.upperHandle.isEmpty() && door.L > door.W;
    if (isRail || kiv_IsDrawer(door.id, false, drawer, front))
        return {door.L / 2, door.W / 2, 0};
    const bool turns = door.mobileStyle == Kiv::MobileStyle::Turns;
    // Points from the hinge to the middle, so its sign along a door axis tells the free edge. With
    // an axis along the length and the hinge at y = W, the product is negative and the handle goes
    // near y = 0.
    const AcGeVector3d fromHinge = middle - door.axis1;
    if (turns && (door.axis2 - door.axis1).isParallelTo(door.p1 - door.p0, kContact))
        return {door.L / 2, fromHinge.dotProduct(door.p2 - door.p0) < 0 ? fromSide : door.W - fromSide, 0};
    // A hinge at the far end puts the handle near x = 0. One at the origin's end puts it near x =
    // L, as does a door that doesn't turn.
    const bool hingedAtEnd = turns && fromHinge.dotProduct(door.p1 - door.p0) < 0;
    return {hingedAtEnd ? fromEnd : door.L - fromEnd, door.W / 2, kAlongWidth};
}

} // namespace

void cmd_HandleFix() {
    placeInstalledItem(FURHandle(), [](const tagHwLabel& item) {
        const LitBoard door("\n請選擇門板:");
        if (!door)
            return;
        door->GrDraw_Cords(false, true, true);
        auto [x, y, degrees] = usualPlace(*door);
        // The first question that fails ends the chain, and nothing is placed.
        if (askSize("拉手中心在長度方向的距離", x, 0, door->L) &&
            askSize("拉手中心在寬度方向的距離", y, 0, door->W) &&
            askSize("與長度方向的夾角", degrees, -360, 360))
            placeHandle(item, door->id, x, y, degrees);
    });
}
