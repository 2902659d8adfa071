// From a unit's recipe to boards and fittings in the drawing.

#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/piece_size.h"
#include "kivparam/units/hardware_schemes.h"
#include "kivparam/units/param_unit.h"
#include "platform/editor/output.h"

#include <map>

namespace {

// A movement and its axis, in the coordinates that the unit's origin is given in. The default
// stands for no movement.
struct MotionAxis {
    Kiv::MobileStyle motion = Kiv::MobileStyle::Fixed;
    AcGePoint3d from, to;
};

// Builds one unit in a single pass: boards in the order of their recipes, then the mark on the
// first, the group, and the fittings. The two maps carry what later steps need from earlier
// boards, so a board can only stand on one that comes before it in the list. It keeps a reference
// to the unit, which must outlive it.
class UnitBuilder {
public:
    explicit UnitBuilder(Param_Unit& unit)
        : unit(unit), unitSystem(kiv_GetUcsMatrix(unit.origin, unit.xPoint, unit.yPoint)) {}

    AcDbObjectIdArray build() {
        if (unitSystem.axis(2).isZeroLength()) { // points from a file may lie on one line
            reportFault("\n無法生成 " + unit.name);
            return {};
        }
        // One board that fails doesn't stop the others. The steps below work with those that were
        // built.
        for (const Param_Board& recipe : unit.boards)
            buildBoard(recipe);
        if (boards.empty())
            return {};
        markFirstBoard();
        if (unit.grouping) {
            const MotionAxis axis = motionOf(unit, unitSystem);
            kiv_MakeUnit(boards, axis.from, axis.to, axis.motion);
        }
        // A fitting joins every group of its board, so the unit's must be there first.
        for (const ParamUnitHwFix& scheme : unit.hardwareSchemes)
            placeHardwareScheme(scheme, boardsOf(scheme), unit.parameters);
        return boards;
    }

private:
    void buildBoard(const Param_Board& recipe) {
        // Empty when one of the three expressions has no value. The base point is then not even
        // tried, and the board leaves no system behind, so boards that stand on it fail as well.
        const auto size =
            valueOf(unit.parameters, PointExpression{recipe.length, recipe.width, recipe.thickness});
        const auto base = size ? basePointOf(recipe) : std::nullopt;
        if (!base)
            return hint("無法生成 " + recipe.name);
        const auto [p1, p2, p3] = axisPoints(*base, recipe.orientation);
        // Later boards may stand on this one even if it can't be built.
        const AcGeMatrix3d system = kiv_GetUcsMatrix(*base, p1, p2);
        systemBySerial.emplace(recipe.serial, system);

        constexpr double kFarthest = 1e9; // as in the dialogs
        if (std::max({size->x, size->y, size->z}) > kLargestPiece ||
            base->distanceTo(unit.origin) > kFarthest)
            return reportFault("\n無法生成 " + recipe.name);
        GeneralBoard board;
        board.setDesign(recipe);
        board.SetBdStyle(recipe.style, recipe.styleData);
        board.colour = recipe.colour;
        board.setFrame({*base, p1, p2, p3, size->x, size->y, size->z});
        board.frontEdge = recipe.frontEdge();
        board.keepBands(recipe.outline());
        if (const MotionAxis axis = motionOf(recipe, system); axis.motion != Kiv::MobileStyle::Fixed)
            board.SetMobileAxis(axis.motion, axis.from, axis.to);
        // A board that isn't built gets into neither `boards` nor boardBySerial, so the group and
        // the hardware schemes pass it over.
        if (!board.Rebuild())
            return;
        board.tellMisfit();
        boards.push_back(board.id);
        boardBySerial.emplace(recipe.serial, board.id);
    }

    // Where the board's corner lies. The recipe's point is measured in the unit's system if
    // baseBoard is 0, otherwise in the system of the board with that serial. With the unit's
    // origin at (100, 0, 0) and its axes unturned, the point (10, 0, 5) gives (110, 0, 5).
    std::optional<AcGePoint3d> basePointOf(const Param_Board& recipe) const {
        const auto point = valueOf(unit.parameters, recipe.basePoint);
        if (!point)
            return std::nullopt;
        if (recipe.baseBoard == 0)
            return unitSystem * *point;
        if (const auto system = systemBySerial.find(recipe.baseBoard); system != systemBySerial.end())
            return system->second * *point;
        acedAlert("板的基准板沒有生成,當前板也無法生成!");
        return std::nullopt;
    }

    // On the axes of length, width and thickness.
    std::array<AcGePoint3d, 3> axisPoints(const AcGePoint3d& base, int orientation) const {
        // The points only show directions. The board's sizes go to setFrame separately.
        constexpr double kAway = 100;
        const AcGeVector3d x = unitSystem.axis(0) * kAway, y = unitSystem.axis(1) * kAway,
                           z = unitSystem.axis(2) * kAway;
        // In each of the three cases thickness is the cross product of length and width: y × z =
        // x, x × y = z, x × z = -y. That keeps it on the third axis of the system that buildBoard
        // makes from the first two points, so a new case has to be right-handed too.
        if (orientation == Param_Board::LikeSide)
            return {base + y, base + z, base + x};
        if (orientation == Param_Board::LikeTop)
            return {base + x, base + y, base + z};
        return {base + x, base + z, base - y};
    }

    // Of a board or of the unit. Without two different points nothing moves.
    MotionAxis motionOf(const auto& recipe, const AcGeMatrix3d& system) const {
        // Tested first, so that the axis expressions of something that doesn't move are never
        // evaluated.
        if (recipe.motion == Kiv::MobileStyle::Fixed)
            return {};
        const auto from = valueOf(unit.parameters, recipe.axis1);
        const auto to = from ? valueOf(unit.parameters, recipe.axis2) : std::nullopt;
        if (!to || from->distanceTo(*to) == 0)
            return {};
        return {recipe.motion, system * *from, system * *to};
    }

    // Puts the assembly records on the first board that was built, which need not be the first
    // recipe. It needs a board in the list, so build() leaves before this when there is none.
    void markFirstBoard() const {
        constexpr int kRed = 1;
        std::vector<tagParamUnitAsse> records;
        unit.GetAsseArray(records);
        if (records.empty())
            return;
        Param_Unit::RecordParamUnitAsse(boards.front(), records);
        kiv_SetObjColor(boards.front(), kRed);
    }

    // Serials without a built board are left out, so the result may be shorter than the scheme's
    // own list.
    AcDbObjectIdArray boardsOf(const ParamUnitHwFix& scheme) const {
        AcDbObjectIdArray ids;
        for (int serial : scheme.boards) {
            if (const auto board = boardBySerial.find(serial); board != boardBySerial.end())
                ids.push_back(board->second);
        }
        return ids;
    }

    Param_Unit& unit;
    const AcGeMatrix3d unitSystem;
    AcDbObjectIdArray boards;
    // Of two boards with one serial the first counts.
    std::map<int, AcGeMatrix3d> systemBySerial;
    // Filled only after a successful Rebuild, unlike systemBySerial, which also knows boards that
    // were too large or too far away.
    std::map<int, AcDbObjectId> boardBySerial;
};

} // namespace

bool Param_Unit::Rebuild() {
    AcDbObjectIdArray builtBoards;
    return Rebuild(builtBoards);
}

// What was built shows in the list alone: it is empty, and the result still true, when the unit's
// points lie on one line.
bool Param_Unit::Rebuild(AcDbObjectIdArray& builtBoards) {
    builtBoards = UnitBuilder(*this).build();
    return true;
}
