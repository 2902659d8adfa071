#include "kivhardware/accessories/hinge.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "kivhardware/drilling/asked_sizes.h"
#include "kivhardware/model/installed_item.h"
#include "platform/drawing/database.h"
#include "platform/drawing/groups.h"
#include "platform/editor/output.h"

#include <optional>

namespace {

struct HingeEdge {
    AcGePoint3d start; // on the face that takes the cups
    AcGeVector3d along, inwards, intoDoor;
    double length = 0;
};

std::optional<HingeEdge> hingeEdge(const Board& door, const Board& carrier) {
    if (door.isParallelTo(carrier))
        return {};
    const AcGeVector3d ex = door.length(), ey = door.width(), ez = door.thickness();
    const AcGeVector3d normal = carrier.p3 - carrier.p0, way = carrier.middle() - door.middle();
    const bool widthEdge = std::abs(normal.dotProduct(ex)) >= std::abs(normal.dotProduct(ey));
    const auto awayFromCarrier = [&](const AcGeVector3d& axis) {
        return way.dotProduct(axis) > 0 ? -axis : axis;
    };
    HingeEdge edge{.along = widthEdge ? -ey : ex,
                   .inwards = awayFromCarrier(widthEdge ? ex : ey),
                   .intoDoor = awayFromCarrier(ez),
                   .length = widthEdge ? door.W : door.L};
    edge.start = door.middle() - (edge.along * edge.length + edge.inwards * (widthEdge ? door.L : door.W) +
                                  edge.intoDoor * door.H) /
                                     2;
    return edge;
}

// From the door's middle to where it turns. The pieces of a frame door don't know its axis; the one that
// takes the cups lies beside it, so that one's own place in the door tells the way.
AcGeVector3d wayToHinges(const Board& door) {
    if (door.mobileStyle == Kiv::MobileStyle::Turns) {
        const AcGeVector3d way = door.axis1 - door.middle(), axis = (door.axis2 - door.axis1).normal();
        return way - axis * way.dotProduct(axis);
    }
    const AcDbObjectId unit = firstGroupOf(AcDbDatabase::working().objectByHandle(door.upperHandle));
    const AcDbObjectPointer<AcDbGroup> pieces(unit);
    AcDbExtents whole;
    for (AcDbObjectId piece : pieces ? pieces->entities() : AcDbObjectIdArray()) {
        if (AcDbExtents own; kiv_IsBoard(piece) && AcDbObjectPointer<AcDbEntity>(piece)->getGeomExtents(own))
            whole.addExt(own);
    }
    return whole.empty ? AcGeVector3d()
                       : door.middle() - (whole.minPoint + (whole.maxPoint - whole.minPoint) / 2);
}

// Not at the door's free edge, nor above or below a door that opens sideways. A board that doesn't turn may
// hang on any other, but not on a door: then the two were picked the wrong way round.
bool isWhereItTurns(const Board& door, const Board& carrier, const HingeEdge& edge) {
    constexpr double kSlack = 1;
    const AcGeVector3d way = wayToHinges(door);
    if (way.isZeroLength())
        return carrier.mobileStyle != Kiv::MobileStyle::Turns;
    return std::abs(way.dotProduct(edge.along)) <= kSlack - way.dotProduct(edge.inwards);
}

// The edge and the face for the cups are told from where a shut door lies. Of a frame door, the piece on the
// side of its hinges takes them.
std::unique_ptr<Board> pickAndShutDoor() {
    const std::unique_ptr<Board> picked = pickBoard("\n請選擇門板:");
    if (!picked)
        return nullptr;
    AcDbObjectId door = picked->id;
    bool isDoor = false;
    Kiv::DoorFixStyle fixing{};
    kiv_CheckDoor(door, isDoor, fixing);
    for (AcDbObjectId group : AcDbDatabase::working().groupsOf(door)) // a frame door has been lit whole
        AcDbObjectPointer<AcDbGroup>(group)->highlightAll(false);
    return openAs<Board>(door);
}

void fitHinges(const tagHwLabel& item) {
    constexpr double kFromEnd = 100;
    const LitBoard door(pickAndShutDoor());
    if (!door)
        return;
    const auto turnsElsewhere = [&](const Board& carrier) {
        const auto edge = hingeEdge(*door, carrier);
        return edge && !isWhereItTurns(*door, carrier, *edge);
    };
    const LitBoard carrier("\n請選擇安裝鉸鏈的旁板:", {door->id}, [&](const Board& board) {
        return turnsElsewhere(board) ? "這塊板不在門轉動的一邊，請選另一塊" : "";
    });
    if (!carrier)
        return;
    const auto edge = hingeEdge(*door, *carrier);
    if (!edge) {
        acedAlert("門板與旁板平行,無法安裝鉸鏈!");
        return;
    }
    showMeasuringArrow(edge->start, edge->start + edge->along * edge->length, edge->inwards);
    std::vector<double> distances;
    if (!askDistances("鉸鏈", edge->length, kFromEnd, distances))
        return;
    if (turnsElsewhere(*carrier)) { // a script has given all its answers, and goes on behind them
        acedAlert("這塊板不在門轉動的一邊,無法安裝鉸鏈!");
        return;
    }
    // In the door's groups, so that the cups go with the door when it is moved.
    for (double distance : distances) {
        if (Hinge hinge; hinge.PrePareHWData(item, *door, *carrier, distance) && hinge.HasDepthIn(*door))
            hinge.Place();
    }
}

} // namespace

bool Hinge::PrePareHWData(const tagHwLabel& label, const Board& door, const Board& carrier, double distance) {
    const std::optional<HingeEdge> edge = hingeEdge(door, carrier);
    if (!edge)
        return false;
    SetItem(label, {door.id, carrier.id});
    SetFrame(edge->start + edge->along * distance, edge->along, edge->inwards, edge->intoDoor);
    return true;
}

std::vector<Holes> Hinge::Drill() const {
    const AcGePoint3d middle = fix[0] + Towards(fix[2]) * (record.C + record.d1 / 2);
    tagHole cup =
        roundHole(tagHole::RoundBlind, middle, middle + Towards(fix[3]) * record.h1, record.d1, record.h1);
    cup.corner2 = fix[0]; // on the door's edge
    return {{cup}, {}};
}

void kiv_HingeFix(const tagHwLabel& label, const AcDbObjectIdArray& ids, double distance) {
    if (ids.size() != 2)
        return;
    const auto door = openAs<Board>(ids[0]), carrier = openAs<Board>(ids[1]);
    Hinge hinge;
    if (door && carrier && hinge.PrePareHWData(label, *door, *carrier, distance) && hinge.Rebuild())
        kiv_AddToBoardGroup(hinge.id, carrier->id);
}

void cmd_HingeFix() { placeInstalledItem(Hinge(), fitHinges); }
