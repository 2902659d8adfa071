#include "kivhardware/accessories/shelf_dowel.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/drilling/asked_sizes.h"
#include "kivhardware/model/installed_item.h"
#include "platform/editor/output.h"

#include <algorithm>

bool ShelfDowel::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* shelf,
                               const AcGePoint3d& p1, const AcGePoint3d& p2, double distance, bool, int above,
                               int below, double pitch) {
    SetItem(label, ids);
    sparesAbove = above, sparesBelow = below;
    this->pitch = pitch;
    return Seat(*shelf, p1 + (p2 - p1).normal() * distance, p2 - p1);
}

// The frame stands where the shelf's underside meets the side: along the edge, upwards, into the side.
bool ShelfDowel::Seat(const Board& shelf, AcGePoint3d point, const AcGeVector3d& along) {
    const auto side = boards.size() == 2 ? openAs<Board>(boards[1]) : nullptr;
    if (!side || side->isParallelTo(shelf))
        return false;
    AcGeVector3d up = shelf.thickness(), into = side->thickness();
    if (up.z < -kContact.equalVector)
        up = -up;
    if (into.dotProduct(side->middle() - shelf.middle()) < 0)
        into = -into;
    point += up * ((shelf.middle() - point).dotProduct(up) - shelf.H / 2);
    point += into * ((side->middle() - point).dotProduct(into) - side->H / 2); // a loose shelf has some play
    SetFrame(point, along, up, into);
    return true;
}

// The shelf's end may have come nearer to the side or gone further away: the pin stays in the side's face.
bool ShelfDowel::Resettle(const AcGeVector3d& way, const Board& shelf, const Board* side) {
    const AcGeVector3d into = Towards(fix[3]);
    AcGeVector3d toSide;
    if (side && into.isParallelTo(side->thickness(), kContact))
        toSide = into * ((side->middle() - fix[0] - way).dotProduct(into) - side->H / 2);
    return HardWare::Resettle((way + toSide).length() < 0.01 ? AcGeVector3d() : way + toSide, shelf, side);
}

// The other shelf may have more or less play, and its face 5 underneath.
bool ShelfDowel::SettleInJoint(const Board& shelf) {
    Seat(shelf, fix[0], fix[1] - fix[0]);
    return true;
}

// The shelf lies on it beside the end, which may have some play, and in a rounded corner on its tip alone.
Holes ShelfDowel::Bearings(size_t) const {
    const auto under = [this](double fromSide) {
        const AcGePoint3d point = fix[0] - Towards(fix[3]) * fromSide;
        return roundHole(tagHole::RoundBlind, point, point + Towards(fix[2]), 0, 0);
    };
    return {under(kContactGap), under(std::max(record.h1, kContactGap))};
}

AcGePoint3d ShelfDowel::Mouth(int stepsUp) const {
    return fix[0] + Towards(fix[2]) * (stepsUp * pitch - record.of1);
}

std::vector<Holes> ShelfDowel::Drill() const {
    const auto spares = [](int wanted) { return std::clamp(wanted, 0, kMostSpareHoles); };
    Holes holes;
    for (int step = -spares(sparesBelow); step <= spares(sparesAbove); ++step) {
        const AcGePoint3d mouth = Mouth(step);
        holes.push_back(
            roundHole(tagHole::RoundBlind, mouth, mouth + Towards(fix[3]) * record.h1, record.d1, record.h1));
    }
    return {{}, holes};
}

void ShelfDowel::PrepareObject() {
    HardWare::PrepareObject();
    AddCylinder(Mouth(0), Towards(fix[3]), record.d1 / 2, -record.h1); // the half that carries the shelf
}

void ShelfDowel::OwnItems(ItemExchange& items) { items(sparesAbove, sparesBelow, pitch); }

static void fitShelfPins(const tagHwLabel& item) {
    constexpr double kFromEnd = 37, kWidestPitch = 1000;
    const LitBoard shelf("\n請選擇擱板:");
    if (!shelf)
        return;
    const LitBoard side("\n請選擇旁板:", {shelf->id});
    if (!side)
        return;
    int face = 0;
    if (!kiv_GetBoardFixFace(*side, *shelf, face)) {
        acedAlert("擱板沒有靠在旁板上,無法安裝擱板銷!");
        return;
    }
    const FaceFrame joint = *shelf->face(face);
    const AcGePoint3d start = joint.origin, end = start + joint.x;
    showMeasuringArrow(start, end, -joint.out);
    std::vector<double> distances;
    int above = 0, below = 0;
    double pitch = 32;
    if (!askDistances("擱板銷", start.distanceTo(end), kFromEnd, distances) ||
        !askCount("上方的預留孔數", above, ShelfDowel::kMostSpareHoles) ||
        !askCount("下方的預留孔數", below, ShelfDowel::kMostSpareHoles) ||
        (above + below > 0 && !askSize("孔距", pitch, 1, kWidestPitch)))
        return;
    // In the shelf's groups, like copied pins, so that both ends go with the shelf.
    for (double distance : distances) {
        ShelfDowel pin;
        if (pin.PrePareHWData(item, {shelf->id, side->id}, &*shelf, start, end, distance, false, above, below,
                              pitch) &&
            pin.HasDepthIn(*side))
            pin.Place();
    }
}

void cmd_ShelfFix() { placeInstalledItem(ShelfDowel(), fitShelfPins); }
