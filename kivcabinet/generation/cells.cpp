/*
 * Builds the cells of a run in the drawing: standard units from their drawings, parametric ones
 * from their parameters, the others board by board. GenerateCells first finds for the whole run
 * what the corners close of each front, then takes the cells in turn. For a cell of boards, the
 * constructor settles the closed widths and the local coordinates, on which the carcass, doors and
 * fillers all rest. These steps collect their ids in one list, which is cleared of null ids and
 * grouped last.
 */
#include "kivcabinet/generation/cells.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivcabinet/generation/boards.h"
#include "kivcabinet/generation/library_units.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivcabinet/model/project_runs.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/shell/normal_interference.h"
#include "kivhardware/accessories/handle.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivparam/api/param_api.h"
#include "platform/editor/output.h"

namespace {

constexpr PlannedBoard::Axes kLying{{1, 0, 0}, {0, 1, 0}, 1};
// X cross Z is minus Y, so the corner's y is the rear face: a door 18 thick at y = 0 reaches to y
// = -18, and a rail at y = D stays inside the depth.
constexpr PlannedBoard::Axes kFacing{{1, 0, 0}, {0, 0, 1}};      // thick towards the room
constexpr PlannedBoard::Axes kSideways{{0, 1, 0}, {0, 0, 1}, 4}; // thick towards the right

constexpr int kCarcassColour = 130, kSideColour = 6, kBackColour = 30;
constexpr PlannedBoard::Look kStructureBoard{"結構板", nullptr, kCarcassColour};
constexpr PlannedBoard::Look kFixedDoor{"梗門", "門板", kCarcassColour};

// A cell of boards. X runs along its front, Y to the wall; the doors lie in front of Y = 0.
class BoardCell {
public:
    BoardCell(const CabinetCell& cell, const CellFront& front, const KitchenCabinet& run,
              const CellOptions& options)
        : cell(cell), left(front.left, true), right(front.right, false),
          // Without a worktop nothing else covers it.
          topStyle(run.kind == KitchenCabinet::Wall || isUnderWorktop(run, cell) ? cell.topStyle
                                                                                 : CabinetCell::ClosedTop),
          details(run.details), options(options) {
        // This needs gap, which is declared after both ends, so it waits for the constructor's
        // body, where every member has its value.
        closeNarrowRest();
        toWorld.setCoordSystem({cell.origin.x, cell.origin.y, cell.elevation},
                               (cell.widthPoint - cell.origin).normal(),
                               (cell.depthPoint - cell.origin).normal(), AcGeVector3d::kZAxis);
    }

    void build() {
        addCarcass();
        addDoors();
        for (const End& end : {left, right}) {
            if (end.closed > 0)
                addFillers(end);
        }
        // Boards without size have left null ids here, which must not get into the group.
        std::erase(parts, AcDbObjectId());
        if (options.Cab_Group)
            kiv_MakeKivGroup(parts, "家具編組", true);
    }

private:
    // An end of the front, with what the corner closes of it and what is closed in this cell.
    struct End : ClosedFront {
        End(const ClosedFront& front, bool isLeft) : ClosedFront(front), isLeft(isLeft) {}
        bool isLeft;
        double closed = 0;
    };

    // A front that is too narrow for a door and what it hangs on is closed too.
    void closeNarrowRest() {
        // The left end takes its share first and the right one gets at most what remains, so
        // together they never exceed W.
        left.closed = std::min(left.length, W);
        right.closed = std::min(right.length, W - left.closed);
        // For example, 600 wide with 550 closed on the left and a gap of 2 leaves a door of 46,
        // under 60, so the left end grows to 600. With 300 and 250 closed, the left one grows to
        // 350. A cell that no corner touches returns here, however narrow it is.
        if (left.closed + right.closed <= 0 || W - left.closed - right.closed - 2 * gap >= kNarrowestDoor)
            return;
        (left.closed >= right.closed ? left : right).closed = W - std::min(left.closed, right.closed);
        isOpen = false;
    }

    AcDbObjectId add(const PlannedBoard& board) { return parts.emplace_back(board.make(toWorld)); }
    AcDbObjectId addUnlessSimple(const PlannedBoard& board) {
        return options.Cab_Simple ? AcDbObjectId() : add(board);
    }

    void addCarcass() {
        constexpr double kShelfSetback = 40;
        // The mounting board reaches railWidth back from the front, so the shelf must start behind
        // it.
        const bool hasMounting = !options.Cab_Simple && (hasMountingBoard(left) || hasMountingBoard(right));
        const double shelfSetback = hasMounting ? std::max(kShelfSetback, railWidth) : kShelfSetback;
        const double inner = W - 2 * side, back = details.beiban, inset = details.beibanIn;
        const AcDbObjectId floor =
            add({{"底板", "櫥柜底板", kCarcassColour}, {side, 0, 0}, kLying, inner, D, bottom});
        // The shelf ends where the back board begins. Half of H less the shelf's own thickness
        // centres it: with H = 720 and 18 thick, it lies from 351 to 369.
        const double shelfDepth = D - shelfSetback - rail - back, shelfHeight = (H - side) / 2;
        // Lower than this, the shelf would cut into the floor or, as it lies in the middle, into
        // the boards under the top.
        if (shelfHeight >= std::max(bottom, rail))
            add({{"層板", nullptr, 0}, {side, shelfSetback, shelfHeight}, kLying, inner, shelfDepth, side});
        const AcDbObjectId leftSide =
            add({{"旁板", "櫥柜左旁板", kSideColour}, {0, 0, 0}, kSideways, D, H, side});
        const AcDbObjectId rightSide =
            add({{"旁板", "櫥柜右旁板", kSideColour}, {W - side, 0, 0}, kSideways, D, H, side});
        // In a low or shallow cabinet two of them share the room.
        const double topRail = std::min(railWidth, D / 2), backRail = std::min(railWidth, innerHeight / 2);
        // Becomes the board that the back meets above: the rear rail of an open top, which the
        // loop makes last, or the closed top.
        AcDbObjectId top;
        if (topStyle == CabinetCell::OpenTop) {
            for (double y : {0.0, D - topRail})
                top = addUnlessSimple({kStructureBoard, {side, y, H - rail}, kLying, inner, topRail, rail});
        }
        // These rails stand behind the back board, one under the top and one on the floor. With an
        // inner height of 100 and rails of 80, each gets 50.
        for (double z : {H - rail - backRail, bottom})
            addUnlessSimple({kStructureBoard, {side, D, z}, kFacing, inner, backRail, rail});
        const PlannedBoard::Look look{"背板", nullptr, kBackColour};
        // The back reaches into its neighbours by the inset on all four sides, hence twice the
        // inset in width and height. With sides of 18 and an inset of 5 it starts at 13.
        const AcGePoint3d corner{side - inset, D - rail, bottom - inset};
        const AcDbObjectId backBoard =
            addUnlessSimple({look, corner, kFacing, inner + 2 * inset, innerHeight + 2 * inset, back});
        if (topStyle == CabinetCell::ClosedTop)
            top = add({{"頂板", "櫥柜頂板", kCarcassColour}, {side, 0, H - rail}, kLying, inner, D, rail});
        SetNormalInterfere(backBoard, {floor, leftSide, rightSide, top}); // it lies in their grooves
    }

    // Two doors need three gaps: a front of 600 with gaps of 2 gives doors of 297, starting at 2
    // and 301.
    void addDoors() {
        const double start = left.closed + gap, front = W - left.closed - right.closed;
        const double halfFront = (front - 3 * gap) / 2;
        const bool besideCorner = left.closed + right.closed > 0;
        if (!isOpen)
            return;
        if (cell.doorStyle == CabinetCell::OneDoor) {
            addDoor(start, front - 2 * gap, cell.doorSide);
        } else if (cell.doorStyle == CabinetCell::TwoDoors && besideCorner && halfFront < kNarrowestDoor) {
            // One door takes the place of two that would be too narrow, hinged away from the
            // closed end. With W = 400, 290 closed on the left and gaps of 2, the halves would be
            // 52, so a single door of 106 starts at 292.
            addDoor(start, front - 2 * gap,
                    left.closed > 0 ? CabinetCell::HingedRight : CabinetCell::HingedLeft);
        } else if (cell.doorStyle == CabinetCell::TwoDoors) {
            addDoor(start, halfFront, CabinetCell::HingedLeft);
            addDoor(start + halfFront + gap, halfFront, CabinetCell::HingedRight);
        }
    }

    void addDoor(double start, double length, int hingeSide) {
        // The handle sits near the edge opposite the hinge: on a door 297 wide, at 267 if hinged
        // left and at 30 if hinged right. Its height follows the cell's own top style, not
        // topStyle, so a cell that got a closed top for want of a worktop keeps its handle high.
        constexpr double kHandleFromSide = 30, kHandleFromEnd = 90;
        // Serves for the size and the frame alone, so it needs no look; kiv_MakeRotateBoard makes
        // the door itself.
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

    // The left side of a filler of this size that starts so far from the end.
    double from(const End& end, double distance, double size) const {
        // Mirrors the distance for the right end: with W = 600, a filler of 100 that starts 50
        // from the end lies at 50 on the left, but at 450 on the right.
        return end.isLeft ? distance : W - distance - size;
    }

    // The board that the door next to the corner hangs on or shuts against. Close to a side, that serves.
    bool hasMountingBoard(const End& end) const {
        // With sides of 18 and a gap of 2, a closed strip of 5 needs no mounting board, one of 20
        // does.
        return isOpen && end.closed > 0 && end.closed + gap > side / 2;
    }
    double mountingPlace(const End& end) const {
        const double thickness = details.anzhuangban;
        // Centres the board on the gap beside the door: 300 closed, a gap of 2 and a thickness of
        // 18 give 292 to 310, around 301. It is kept between the sides; std::max keeps the upper
        // limit from falling below the lower, which std::clamp doesn't allow.
        return std::clamp(end.closed + (gap - thickness) / 2, side, std::max(side, W - side - thickness));
    }

    void addFillers(const End& end) {
        const bool isCrossed = end.crossing.has_value();
        // Above lower cabinets the closed front can be seen.
        const bool isHidden = isCrossed && end.crossing->height > H - kVisible;
        // Behind cabinets of at least this height, a strip of railWidth at the end of the closed
        // length is enough. If that length goes far beyond this cell, the strip's size turns
        // negative and no board is made.
        const double begin = std::max(end.begin, isHidden ? end.length - railWidth : 0);
        if (isCrossed)
            addBlindPanel(end);
        add({kFixedDoor, {from(end, begin, end.closed - begin), 0, 0}, kFacing, end.closed - begin, H, door});
        if (hasMountingBoard(end)) {
            const double thickness = details.anzhuangban;
            addUnlessSimple({{"門安裝板", nullptr, kCarcassColour},
                             {from(end, mountingPlace(end), thickness), 0, bottom},
                             kSideways,
                             railWidth,
                             innerHeight,
                             thickness});
        }
        // A longer closed front doesn't end in this cell, so the corner's strips don't belong
        // here.
        if (isCrossed && end.length <= W + kVisible)
            addAngleStrips(*end.crossing);
    }

    // Closes the carcass behind the crossing segment.
    void addBlindPanel(const End& end) {
        // The panel runs from the side to the mounting board, or to the end of the closed front if
        // there is none. Its rear face is at y = side and its thickness is side, so it ends flush
        // with the carcass's front.
        const double last = hasMountingBoard(end) ? mountingPlace(end) : std::min(end.closed, W - side);
        addUnlessSimple({{"輔助側板", nullptr, kCarcassColour},
                         {from(end, side, last - side), side, bottom},
                         kFacing,
                         last - side,
                         innerHeight,
                         side});
    }

    // As high as both fronts are.
    void addAngleStrips(const CrossingCabinets& crossing) {
        const auto add = [&](const PlannedBoard::Look& look, const StripLine& line, int frontEdge,
                             double thickness) {
            // The strips' lines are already in the run's plan, not in the cell's coordinates. So
            // the elevation is added here and make() gets no matrix.
            const AcGePoint3d corner{line.start.x, line.start.y, cell.elevation + gap};
            const PlannedBoard::Axes upright{line.along(), AcGeVector3d::kZAxis, frontEdge};
            const double length = line.start.distanceTo(line.end),
                         height = std::min(H, crossing.height) - 2 * gap;
            parts.push_back(PlannedBoard{look, corner, upright, length, height, thickness}.make());
        };
        add({"裝飾板", "門板", kCarcassColour}, crossing.strip, kSideways.frontEdge, door);
        if (!options.Cab_Simple)
            add({"裝飾輔助板", nullptr, kCarcassColour}, crossing.holder, kFacing.frontEdge, rail);
    }

    static constexpr double kNarrowestDoor = 60; // its handle sits 30 from the edge
    static constexpr double kVisible = 0.01;

    // Members get their values in the order of declaration: cell must stay ahead of W, D and H,
    // and details ahead of the thicknesses.
    const CabinetCell& cell;
    const double W = cell.width, D = cell.depth, H = cell.height;
    End left, right;
    const int topStyle;
    bool isOpen = true;
    const CabBoardDetail& details;
    const CellOptions& options;
    // Thicknesses
    const double side = details.pangban, bottom = details.diban, door = details.menban;
    const double rail = details.jiegouban;
    const double railWidth = details.jgbWidth, gap = details.DoorMargin, innerHeight = H - bottom - rail;
    AcGeMatrix3d toWorld;
    AcDbObjectIdArray parts;
};

void InsertStandardUnit(CabinetCell& cell) {
    // A missing drawing is reported and leaves this cell without a unit; the rest of the run is
    // still built.
    if (!kiv_GetActualDwgNameWithPath(cell.drawing)) {
        acedAlert("找不到標准單元圖形文件 " + cell.drawing);
        return;
    }
    // The scale comes from the drawing's own size, so without that nothing is inserted.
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
    const std::vector<CellFront> fronts = closedFronts(run);
    giveIdentity(run);
    for (size_t i = 0; i < run.cells.size(); ++i) {
        CabinetCell& cell = run.cells[i];
        // Set before the test below, so that cells which aren't built get their shift too.
        cell.shift = fronts[i].shift(cell.width);
        progress.step();
        if (!isBuilt(cell))
            continue;
        // Has to be a named variable: it lives to the end of this pass and so spans all that the
        // cell makes, while a temporary would be gone at once.
        const PartsOfRun parts(run, int(i));
        if (cell.kind == CabinetCell::Standard)
            InsertStandardUnit(cell);
        else if (cell.kind == CabinetCell::Parametric)
            MakeParametricUnit(cell);
        else
            BoardCell(cell, fronts[i], run, options).build();
    }
}
