#include "kivcabinet/generation/generation.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "kivcabinet/generation/boards.h"
#include "kivcabinet/generation/cells.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivedit/shell/normal_interference.h"
#include "kivhardware/accessories/handle.h"
#include "platform/drawing/database.h"

namespace {

constexpr PlannedBoard::Look kKickBoard{"踢腳板", "櫥柜踢腳板", 6}, kWorktop{"台面板", "櫥柜台面", 0};

void makeStrips(const PlannedBoard::Look& look, const std::vector<StripLine>& lines, double height,
                double thickness) {
    for (const StripLine& line : lines) {
        const PlannedBoard::Axes upright{line.along(), AcGeVector3d::kZAxis};
        PlannedBoard{look, line.start, upright, line.start.distanceTo(line.end), height, thickness}.make();
    }
}

// Its length runs along the front edge, its width towards the wall.
AcDbObjectId makeWorktopPiece(const WorktopPiece& piece, double thickness) {
    const AcGeVector3d along = piece.along(), toWall = AcGeVector3d::kZAxis.crossProduct(along);
    const std::vector<AcGePoint3d> outline = piece.outline();
    const auto extentOf = [&](const AcGeVector3d& way) {
        const auto [first, last] =
            std::ranges::minmax(outline | std::views::transform([&](const AcGePoint3d& point) {
                                    return (point - outline.front()).dotProduct(way);
                                }));
        return std::pair(first, last - first);
    };
    // The board's corner is that of the rectangle round the outline.
    const auto [left, length] = extentOf(along);
    const auto [front, width] = extentOf(toWall);
    const AcGePoint3d corner = outline.front() + along * left + toWall * front;
    std::vector<AcGePoint2d> points;
    for (const AcGePoint3d& point : outline)
        points.push_back({(point - corner).dotProduct(along), (point - corner).dotProduct(toWall)});

    const PlannedBoard plan{
        kWorktop, corner, {along, toWall, 1}, length, width, thickness, Curve{polygonThrough(points, true)}};
    return plan.make();
}

double makeWorktop(const std::vector<WorktopPiece>& pieces, double thickness, AcDbObjectIdArray& slanted) {
    double length = 0;
    for (const WorktopPiece& piece : pieces) {
        const AcDbObjectId board = makeWorktopPiece(piece, thickness);
        if (!piece.isRectangle())
            slanted.push_back(board);
        length += piece.length();
    }
    return length;
}

// The interference check sees each board as its box, and that of a slanted worktop reaches over its
// neighbours.
void acceptNeighbours(const AcDbObjectIdArray& worktops, AcDbObjectId before) {
    if (worktops.empty())
        return;
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : AcDbDatabase::working().entitiesAfter(before)) {
        if (auto board = openAs<Board>(id))
            boards.push_back(std::move(board));
    }
    for (AcDbObjectId id : worktops) {
        const auto worktop = openAs<Board>(id);
        AcDbObjectIdArray neighbours;
        for (const auto& board : boards) {
            if (worktop && board->id != id && kiv_TwoBoards_interfere(*worktop, *board, false))
                neighbours.push_back(board->id);
        }
        SetNormalInterfere(id, neighbours);
    }
}

} // namespace

std::optional<CellOptions> currentCellOptions() {
    CellOptions options{{}, systemParameters().Cab_Group, systemParameters().Cab_Simple};
    return kiv_GetFirstHandle(options.handle) ? std::optional(options) : std::nullopt;
}

void GenerateGroundRun(GroundKitchenCabinet& run, const CellOptions& options) {
    const AcDbObjectId before = AcDbDatabase::working().lastEntity();
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.footHeight;
    GenerateCells(run, options);

    const PartsOfRun parts(run);
    const CabBoardDetail& details = run.details;
    makeStrips(kKickBoard, kickLines(run), run.footHeight - details.tjbToG, details.wangban);
    const Worktop worktop = layOutWorktop(run);
    AcDbObjectIdArray slanted;
    run.worktopLength = makeWorktop(worktop.pieces, details.dingban, slanted);
    makeStrips(kBacksplash, worktop.backsplash, details.swbHeight, details.wangban);
    acceptNeighbours(slanted, before);
}

void GenerateWallRun(WallKitchenCabinet& run, const CellOptions& options) {
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.topElevation - cell.height;
    GenerateCells(run, options);
}

void RebuildProjectRuns(KitchenCabinetSet& set, const QString& project, const CellOptions& options) {
    const auto rebuild = [&](auto& runs, auto generate) {
        for (auto& run : runs) {
            if (run.projectName == project && !segmentsInEachOther(run))
                generate(run, options);
        }
    };
    rebuild(set.groundRuns, GenerateGroundRun);
    rebuild(set.wallRuns, GenerateWallRun);
}
