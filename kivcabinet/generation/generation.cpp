#include "kivcabinet/generation/generation.h"

#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/system_parameters.h"
#include "kivcabinet/generation/boards.h"
#include "kivcabinet/generation/cells.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivedit/shell/normal_interference.h"
#include "kivhardware/accessories/handle.h"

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
    // A mitre may leave nothing of one of the two edges.
    const AcGeVector3d along =
        ((piece.frontEnd - piece.frontStart) + (piece.backEnd - piece.backStart)).normal();
    const AcGeVector3d toWall = AcGeVector3d::kZAxis.crossProduct(along);
    // The board's corner is that of the rectangle round the outline.
    const AcGePoint3d corner =
        piece.frontStart + along * std::min(0.0, (piece.backStart - piece.frontStart).dotProduct(along));
    std::vector<AcGePoint2d> points;
    for (const AcGePoint3d& point : {piece.frontStart, piece.frontEnd, piece.backEnd, piece.backStart})
        points.push_back({(point - corner).dotProduct(along), (point - corner).dotProduct(toWall)});

    const PlannedBoard plan{kWorktop,
                            corner,
                            {along, toWall, 1},
                            std::max(points[1].x, points[2].x),
                            points[2].y,
                            thickness,
                            Curve{polygonThrough(points, true)}};
    return plan.make();
}

// The interference check sees the boxes of the pieces, and those of mitred ones overlap.
bool isMitred(const WorktopPiece& before, const WorktopPiece& piece) {
    const auto isSlanted = [](const AcGePoint3d& front, const AcGePoint3d& back, const AcGeVector3d& along) {
        return std::abs((back - front).dotProduct(along)) > 1e-6;
    };
    return isSlanted(before.frontEnd, before.backEnd, (before.backEnd - before.backStart).normal()) ||
           isSlanted(piece.frontStart, piece.backStart, (piece.backEnd - piece.backStart).normal());
}

double makeWorktop(const std::vector<WorktopPiece>& pieces, double thickness) {
    double length = 0;
    AcDbObjectId before;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const AcDbObjectId board = makeWorktopPiece(pieces[i], thickness);
        if (i > 0 && isMitred(pieces[i - 1], pieces[i]))
            SetNormalInterfere(board, {before});
        before = board;
        length += pieces[i].length();
    }
    return length;
}

} // namespace

std::optional<CellOptions> currentCellOptions() {
    CellOptions options{{}, systemParameters().Cab_Group, systemParameters().Cab_Simple};
    return kiv_GetFirstHandle(options.handle) ? std::optional(options) : std::nullopt;
}

void placeCells(GroundKitchenCabinet& run) {
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.footHeight;
}

void placeCells(WallKitchenCabinet& run) {
    layOutCells(run);
    for (CabinetCell& cell : run.cells)
        cell.elevation = run.topElevation - cell.height;
}

void GenerateGroundRun(GroundKitchenCabinet& run, const CellOptions& options) {
    placeCells(run);
    GenerateCells(run, options);

    const PartsOfRun parts(run);
    const CabBoardDetail& details = run.details;
    makeStrips(kKickBoard, kickLines(run), run.footHeight - details.tjbToG, details.wangban);
    const Worktop worktop = layOutWorktop(run);
    run.worktopLength = makeWorktop(worktop.pieces, details.dingban);
    makeStrips(kBacksplash, worktop.backsplash, details.swbHeight, details.wangban);
}

void GenerateWallRun(WallKitchenCabinet& run, const CellOptions& options) {
    placeCells(run);
    GenerateCells(run, options);
}

void RebuildProjectRuns(KitchenCabinetSet& set, const QString& project, const CellOptions& options) {
    for (GroundKitchenCabinet& run : set.groundRuns) {
        if (run.projectName == project)
            GenerateGroundRun(run, options);
    }
    for (WallKitchenCabinet& run : set.wallRuns) {
        if (run.projectName == project)
            GenerateWallRun(run, options);
    }
}
