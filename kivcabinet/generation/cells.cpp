#include "kivcabinet/generation/cells.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivcabinet/generation/boards.h"
#include "kivcabinet/generation/library_units.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/shell/normal_interference.h"
#include "kivhardware/accessories/handle.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivparam/api/param_api.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

namespace {

constexpr PlannedBoard::Axes kLying{{1, 0, 0}, {0, 1, 0}};
constexpr PlannedBoard::Axes kFacing{{1, 0, 0}, {0, 0, 1}};   // thick towards the room
constexpr PlannedBoard::Axes kSideways{{0, 1, 0}, {0, 0, 1}}; // thick towards the right

constexpr int kCarcassColour = 130, kSideColour = 6, kBackColour = 30;
constexpr PlannedBoard::Look kStructureBoard{"結構板", nullptr, kCarcassColour};
constexpr PlannedBoard::Look kFixedDoor{"梗門", "門板", kCarcassColour};

// A cell of boards. X runs along its front, Y to the wall; the doors lie in front of Y = 0.
class BoardCell {
public:
    BoardCell(const CabinetCell& cell, const CabBoardDetail& details, const CellOptions& options)
        : cell(cell), details(details), options(options) {
        toWorld.setCoordSystem({cell.origin.x, cell.origin.y, cell.elevation},
                               (cell.widthPoint - cell.origin).normal(),
                               (cell.depthPoint - cell.origin).normal(), AcGeVector3d::kZAxis);
    }

    void build() {
        constexpr double kLeastShift = 0.01;
        addCarcass();
        addDoors();
        if (std::abs(cell.shift) > kLeastShift && cell.topStyle == CabinetCell::OpenTop)
            addGroundFillers();
        if (std::abs(cell.shift) > kLeastShift && cell.topStyle == CabinetCell::ClosedTop)
            addWallFillers();
        std::erase(parts, AcDbObjectId());
        if (options.Cab_Group)
            kiv_MakeKivGroup(parts, "家具編組", true);
    }

private:
    AcDbObjectId add(const PlannedBoard& board) { return parts.emplace_back(board.make(toWorld)); }
    AcDbObjectId addUnlessSimple(const PlannedBoard& board) {
        return options.Cab_Simple ? AcDbObjectId() : add(board);
    }

    void addCarcass() {
        constexpr double kShelfSetback = 40;
        const double inner = W - 2 * side, back = details.beiban, inset = details.beibanIn;
        const AcDbObjectId floor =
            add({{"底板", "櫥柜底板", kCarcassColour}, {side, 0, 0}, kLying, inner, D, bottom});
        const double shelfDepth = D - kShelfSetback - rail - back;
        add({{"層板", nullptr, 0}, {side, kShelfSetback, (H - side) / 2}, kLying, inner, shelfDepth, side});
        const AcDbObjectId left =
            add({{"旁板", "櫥柜左旁板", kSideColour}, {0, 0, 0}, kSideways, D, H, side});
        const AcDbObjectId right =
            add({{"旁板", "櫥柜右旁板", kSideColour}, {W - side, 0, 0}, kSideways, D, H, side});
        AcDbObjectId top;
        if (cell.topStyle == CabinetCell::OpenTop) {
            for (double y : {0.0, D - railWidth})
                top = addUnlessSimple({kStructureBoard, {side, y, H - rail}, kLying, inner, railWidth, rail});
        }
        for (double z : {H - rail - railWidth, bottom})
            addUnlessSimple({kStructureBoard, {side, D, z}, kFacing, inner, railWidth, rail});
        const PlannedBoard::Look look{"背板", nullptr, kBackColour};
        const AcGePoint3d corner{side - inset, D - rail, bottom - inset};
        const AcDbObjectId backBoard =
            addUnlessSimple({look, corner, kFacing, inner + 2 * inset, innerHeight + 2 * inset, back});
        if (cell.topStyle == CabinetCell::ClosedTop)
            top = add({{"頂板", "櫥柜頂板", kCarcassColour}, {side, 0, H - rail}, kLying, inner, D, rail});
        SetNormalInterfere(backBoard, {floor, left, right, top}); // it lies in their grooves
    }

    void addDoors() {
        const double start = std::max(cell.shift, 0.0) + gap, front = W - covered;
        if (cell.doorStyle == CabinetCell::OneDoor) {
            addDoor(start, front - 2 * gap, cell.doorSide);
        } else if (cell.doorStyle == CabinetCell::TwoDoors) {
            const double length = (front - 3 * gap) / 2;
            addDoor(start, length, CabinetCell::HingedLeft);
            addDoor(start + length + gap, length, CabinetCell::HingedRight);
        }
    }

    void addDoor(double start, double length, int hingeSide) {
        constexpr double kHandleFromSide = 30, kHandleFromEnd = 90;
        const PlannedBoard plan{{}, {start, 0, gap}, kFacing, length, H - 2 * gap, door};
        if (!plan.hasSize())
            return;
        const bool hingedRight = hingeSide == CabinetCell::HingedRight;
        const double hinge = hingedRight ? start + length : start;
        const BoardFrame at = plan.frame(toWorld);
        const AcDbObjectId id =
            kiv_MakeRotateBoard("門板", at.L, at.W, at.H, at.p0, at.p1, at.p2, at.p3, hingeSide,
                                toWorld * AcGePoint3d{hinge, 0, gap},
                                toWorld * AcGePoint3d{hinge, 0, H - gap}, {false, true, false, true});
        if (id.isNull())
            return;
        parts.push_back(id);
        // Within reach: high on a ground cell, low on a wall cell.
        parts.push_back(kiv_AddHandle(id, hingedRight ? kHandleFromSide : length - kHandleFromSide,
                                      cell.topStyle == CabinetCell::OpenTop ? plan.width - kHandleFromEnd
                                                                            : kHandleFromEnd,
                                      options.handle));
    }

    // The left side of a filler of this size that starts so far from the covered end of the cell.
    double fromCoveredEnd(double distance, double size) const {
        return cell.shift > 0 ? distance : W - distance - size;
    }

    // The board that the door next to the corner hangs on or shuts against.
    void addMountingBoard() {
        const double thickness = details.anzhuangban;
        const AcGePoint3d corner{fromCoveredEnd(covered + (gap - thickness) / 2, thickness), 0, bottom};
        addUnlessSimple(
            {{"門安裝板", nullptr, kCarcassColour}, corner, kSideways, railWidth, innerHeight, thickness});
    }

    // A blind panel behind the crossing segment, and two strips that close the angle between the fronts.
    void addGroundFillers() {
        const double space = details.SpaceInSegs, height = H - 2 * gap;
        const double blind = covered - side + (gap - details.anzhuangban) / 2;
        AcGePoint3d corner{fromCoveredEnd(side, blind), side, bottom};
        addUnlessSimple({{"輔助側板", nullptr, kCarcassColour}, corner, kFacing, blind, innerHeight, side});
        add({kFixedDoor,
             {fromCoveredEnd(covered - railWidth, railWidth), 0, 0},
             kFacing,
             railWidth,
             H,
             door});
        addMountingBoard();
        corner = {fromCoveredEnd(covered - space - door, door), -door - space, gap};
        add({{"裝飾板", "門板", kCarcassColour}, corner, kSideways, space, height, door});
        corner = {fromCoveredEnd(covered - space - door - railWidth, railWidth), rail - door - space, gap};
        addUnlessSimple({{"裝飾輔助板", nullptr, kCarcassColour}, corner, kFacing, railWidth, height, rail});
    }

    void addWallFillers() {
        add({kFixedDoor, {fromCoveredEnd(0, covered), 0, 0}, kFacing, covered, H, door});
        addMountingBoard();
    }

    const CabinetCell& cell;
    const CabBoardDetail& details;
    const CellOptions& options;
    const double W = cell.width, D = cell.depth, H = cell.height, covered = std::abs(cell.shift);
    // Thicknesses
    const double side = details.pangban, bottom = details.diban, door = details.menban;
    const double rail = details.jiegouban;
    const double railWidth = details.jgbWidth, gap = details.DoorMargin, innerHeight = H - bottom - rail;
    AcGeMatrix3d toWorld;
    AcDbObjectIdArray parts;
};

void InsertStandardUnit(CabinetCell& cell) {
    if (!kiv_GetActualDwgNameWithPath(cell.drawing)) {
        messageBox("找不到標准單元圖形文件 " + cell.drawing);
        return;
    }
    if (const std::optional<UnitSize> drawn = sizeOfDrawing(cell.drawing)) {
        insertDrawing(cell.drawing, {cell.origin.x, cell.origin.y, cell.elevation},
                      drawn->scaleTo({cell.width, cell.depth, cell.height}),
                      acutAngle(cell.origin, cell.widthPoint));
    }
}

void MakeParametricUnit(const CabinetCell& cell) {
    kiv_MakeCabParamUnit(cell.unitType, cell.unitName, cell.parameters, cell.width, cell.depth, cell.height,
                         cell.origin, cell.widthPoint, cell.depthPoint, cell.elevation);
}

} // namespace

void GenerateCells(KitchenCabinet& run, const CellOptions& options) {
    ProgressMeter progress("生成櫥柜", int(run.cells.size()));
    for (CabinetCell& cell : run.cells) {
        progress.step();
        if (cell.kind == CabinetCell::Empty || !UnitSize{cell.width, cell.depth, cell.height}.isPositive())
            continue;
        if (cell.kind == CabinetCell::Standard)
            InsertStandardUnit(cell);
        else if (cell.kind == CabinetCell::Parametric)
            MakeParametricUnit(cell);
        else
            BoardCell(cell, run.details, options).build();
    }
}
