// No two parts of a kitchen stand in each other, and every door opens.

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivcabinet/generation/generation.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "tests/kivcabinet/generation/runs.h"
#include "tests/support/test_root.h"

#include <QPolygonF>

#include <numbers>
#include <random>

namespace {

struct Segment {
    double depth;
    std::vector<double> widths;
    double height = 670;
};

struct Kitchen {
    const char* name;
    Outline outline;
    int corner;
    std::vector<Segment> segments;
};

const Outline kU{{0, 0, 0}, {0, 2400, 0}, {3000, 2400, 0}, {3000, 0, 0}};
const Outline kLargeU{{0, 0, 0}, {0, 3400, 0}, {4000, 3400, 0}, {4000, 0, 0}};
const Outline kObtuse{{0, 0, 0}, {3000, 0, 0}, {4700, -1700, 0}};
const Outline kNearlySquare{{0, 0, 0}, {3000, 0, 0}, {3010, -2000, 0}};

const Outline kMeasured{{0, 0, 0}, {3000, 0, 0}, {3090, -2400, 0}, {100, -2500, 0}}; // 92 and 90.2 degrees
const Outline kBay{{0, 0, 0}, {2500, 0, 0}, {5000, 440, 0}};
const Outline kStep{{0, 0, 0}, {0, 3000, 0}, {2500, 3000, 0}, {2500, 6000, 0}};

const Kitchen kKitchens[] = {
    {"a single narrow one", kStraight, 0, {{550, {90}}}},
    {"modules of 600", kInside, 1, {{550, {1200, 1200, 600}}, {550, {1400}}}},
    {"a narrow corner cabinet", kInside, 2, {{550, {1200, 1202}}, {550, {500, 800, 700}}}},
    {"narrow ones in the corner", kInside, 1, {{550, {1800, 600, 300, 300}}, {550, {700, 702}}}},
    {"left empty", kInside, 0, {{550, {1200, 1250}}, {550, {800, 650}}}},
    {"an obtuse corner", kObtuse, 0, {{550, {1200, 1500}}, {550, {800, 1300}}}},
    {"nearly square", kNearlySquare, 1, {{550, {1200, 1200, 600}}, {550, {1390}}}},
    {"cabinets of another height behind it", kInside, 1, {{550, {1800, 1200}}, {550, {700, 702}, 800}}},
    {"a higher one runs through", kInside, 2, {{550, {1200, 1202}}, {550, {1100, 900}, 800}}},
    {"a lower one runs through", kInside, 2, {{550, {1200, 1202}, 800}, {550, {1100, 900}}}},
    {"a little step at an empty corner", kInside, 0, {{550, {1200, 1250}}, {550, {800, 650}, 690}}},
    {"a step at an empty corner", kInside, 0, {{550, {1200, 1250}, 730}, {550, {800, 650}}}},
    {"round an outside corner", kOutside, 2, {{550, {2000, 1500}}, {600, {1000, 1000}, 2000}}},
    {"a free wall", kInside, 1, {{0, {3000}}, {550, {1000, 1000}}}},
    {"along three walls", kU, 1, {{550, {1200, 1200}}, {550, {1200, 1202}}, {550, {600, 1202}}}},
    {"one cabinet between two corners", kU, 0, {{380, {1000, 1020}}, {380, {2240}}, {380, {1000, 1020}}}},
};

template <class Run> Run runOf(const Kitchen& kitchen) {
    Widths widths;
    for (const Segment& segment : kitchen.segments)
        widths.push_back(segment.widths);
    Run run = runAlong<Run>(kitchen.outline, kitchen.corner, widths);
    for (size_t i = 0; i < run.depths.size(); ++i)
        run.depths[i] = kitchen.segments[i].depth;
    for (CabinetCell& cell : run.cells) {
        cell.depth = run.depths[cell.segment];
        cell.height = kitchen.segments[cell.segment].height;
    }
    return run;
}

// Turned by a right angle about the hinge edge of its face.
BoardFrame opened(const Rotate_DoorBoard& door) {
    const bool right = door.GetOpenStyle() == Kiv::DoorOpenStyle::Right;
    const AcGePoint3d hinge = door.p0 + door.thickness() * door.H + door.length() * (right ? door.L : 0);
    return BoardFrame::at(hinge, door.thickness(), AcGeVector3d::kZAxis, door.length() * (right ? -1 : 1),
                          door.L, door.W, door.H);
}

// In an acute corner no door opens by a right angle.
QStringList faults(bool alsoWithOpenDoors = true) {
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        if (auto board = openAs<Board>(id))
            boards.push_back(std::move(board));
    }
    QStringList found;
    const auto check = [&](const Board& a, const Board& b) {
        if (kiv_TwoBoards_interfere(a, b, false))
            found << a.name + '/' + b.name;
    };
    for (size_t i = 0; i < boards.size(); ++i) {
        for (size_t j = 0; j < i; ++j)
            check(*boards[i], *boards[j]);
        if (const auto door = openAs<Rotate_DoorBoard>(boards[i]->id); door && alsoWithOpenDoors) {
            Board open;
            open.name = "開著的門";
            open.setFrame(opened(*door));
            for (size_t j = 0; j < boards.size(); ++j) {
                if (j != i)
                    check(open, *boards[j]);
            }
        }
    }
    return found;
}

TEST_F(Installed, KitchensThatAFitterBuilds) {
    const CellOptions options = currentCellOptions().value();
    for (const Kitchen& kitchen : kKitchens) {
        auto ground = runOf<GroundKitchenCabinet>(kitchen);
        auto wall = runOf<WallKitchenCabinet>(kitchen);
        withAnswers({}, [&] { GenerateGroundRun(ground, options); });
        EXPECT_EQ(faults().join(' ').toStdString(), "") << "ground, " << kitchen.name;
        run("ERASE\nall");
        withAnswers({}, [&] { GenerateWallRun(wall, options); });
        EXPECT_EQ(faults().join(' ').toStdString(), "") << "wall, " << kitchen.name;
        run("ERASE\nall");
    }
}

// Any cells side by side: base cabinets, also of another height, tall ones, and gaps for a dishwasher or a
// fridge.
GroundKitchenCabinet anyRun(std::mt19937& random) {
    const auto any = [&](const auto&... values) {
        const double list[] = {double(values)...};
        return list[random() % std::size(list)];
    };
    const Outline outlines[] = {
        {{0, 0, 0}, {4000, 0, 0}}, kInside, kOutside, kObtuse, kLargeU, kMeasured, kBay, kStep};
    const Outline& outline = outlines[random() % std::size(outlines)];
    auto run = runAlong<GroundKitchenCabinet>(outline, int(any(0, 1, 2)), Widths(outline.size() - 1));
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    for (size_t i = 0; i < segments.size(); ++i) {
        for (double room = segments[i].frontStart.distanceTo(segments[i].frontEnd); room > 1;) {
            CabinetCell& cell = run.cells.emplace_back();
            cell.segment = int(i);
            cell.depth = run.depths[i];
            cell.kind = any(0, 0, 0, 1) > 0 ? CabinetCell::Empty : CabinetCell::Boards;
            cell.height = any(670, 670, 670, 800, cell.kind == CabinetCell::Empty ? 1800 : 1985);
            cell.width = std::min(room, any(400, 450, 600, 800, 900));
            if (room - cell.width < 250)
                cell.width = room;
            cell.doorStyle = cell.width < 500 ? CabinetCell::OneDoor : CabinetCell::TwoDoors;
            cell.doorSide = int(any(0, 1));
            room -= cell.width;
        }
    }
    run.topOverhang = any(10, 30, 100);
    return run;
}

// How much of a cell lies under pieces of the worktop at that height, or at any.
double coveredPart(const CabinetCell& cell, const std::vector<WorktopPiece>& pieces,
                   std::optional<double> height) {
    constexpr int kSteps = 20;
    int covered = 0;
    for (int i = 0; i < kSteps * kSteps; ++i) {
        const AcGePoint3d at = cell.origin +
                               (cell.widthPoint - cell.origin) * ((i % kSteps + 0.47) / kSteps) +
                               (cell.depthPoint - cell.origin) * ((i / kSteps + 0.47) / kSteps);
        covered += std::ranges::any_of(pieces, [&](const WorktopPiece& piece) {
            QPolygonF outline;
            for (const AcGePoint3d& corner : piece.outline())
                outline << QPointF(corner.x, corner.y);
            return (!height || std::abs(piece.end.back().z - *height) < 0.01) &&
                   outline.containsPoint({at.x, at.y}, Qt::OddEvenFill);
        });
    }
    return covered / double(kSteps * kSteps);
}

TEST_F(Installed, AWorktopCoversAllThatIsLowAndNothingTall) {
    const CellOptions options = currentCellOptions().value();
    for (unsigned seed = 0; seed < 40; ++seed) {
        std::mt19937 random(seed);
        GroundKitchenCabinet ground = anyRun(random);
        withAnswers({}, [&] { GenerateGroundRun(ground, options); });
        EXPECT_EQ(faults().join(' ').toStdString(), "") << seed;
        const std::vector<WorktopPiece> pieces = layOutWorktop(ground).pieces;
        for (const CabinetCell& cell : ground.cells) {
            if (cell.height > 1000) {
                EXPECT_EQ(coveredPart(cell, pieces, {}), 0) << seed;
            } else if (cell.kind == CabinetCell::Boards) {
                EXPECT_EQ(coveredPart(cell, pieces, ground.footHeight + cell.height), 1) << seed;
            }
        }
        run("ERASE\nall");
    }
}

// Between a corner of the room at this angle, both rows as long as they can be.
template <class Run> Run runRound(double degrees, int corner) {
    const double turn = degrees * std::numbers::pi / 180;
    const Outline outline{{0, 0, 0}, {3000, 0, 0}, {3000 - 2500 * std::cos(turn), -2500 * std::sin(turn), 0}};
    Run run = runAlong<Run>(outline, corner, {{}, {}});
    Widths widths;
    for (const CabSegmentData& front : ComputeSegmentGeometry(run)) {
        const double length = front.frontStart.distanceTo(front.frontEnd);
        widths.push_back({length / 3, length / 2, length / 6});
    }
    return runAlong<Run>(outline, corner, widths);
}

double areaOf(const std::vector<AcGePoint3d>& outline) {
    double area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const AcGeVector3d a = outline[i] - outline[0], b = outline[(i + 1) % outline.size()] - outline[0];
        area += a.crossProduct(b).z / 2;
    }
    return std::abs(area);
}

TEST_F(Installed, ACornerIsRunThroughAtAnyAngle) {
    const CellOptions options = currentCellOptions().value();
    for (const double degrees : {50, 70, 85, 88, 91, 92, 95, 105, 118, 130, 150}) {
        for (const int corner : {1, 2}) {
            SCOPED_TRACE(testing::Message() << degrees << " degrees, " << corner);
            auto ground = runRound<GroundKitchenCabinet>(degrees, corner);
            auto wall = runRound<WallKitchenCabinet>(degrees, corner);
            withAnswers({}, [&] { GenerateGroundRun(ground, options); });
            EXPECT_EQ(faults(degrees > 87).join(' ').toStdString(), "");
            run("ERASE\nall");
            withAnswers({}, [&] { GenerateWallRun(wall, options); });
            EXPECT_EQ(faults(degrees > 87).join(' ').toStdString(), "");
            run("ERASE\nall");

            // The worktop has neither a gap nor an overlap. It ends where the wall does.
            const std::vector<WorktopPiece> pieces = layOutWorktop(ground).pieces;
            double area = ground.topOverhang * (ground.depths[1] + ground.topOverhang);
            for (const WorktopPiece& piece : pieces)
                area += areaOf(piece.outline());
            EXPECT_NEAR(area, areaOf(runFootprint(ground, ground.topOverhang)), 1);
            for (const CabinetCell& cell : ground.cells)
                EXPECT_EQ(coveredPart(cell, pieces, {}), 1);
        }
    }
}

// A wall that was clicked in two parts, a little off the line, is nearly as good as a straight one.
TEST_F(Installed, ASlightBendTakesNeitherRoomNorWorktop) {
    const CellOptions options = currentCellOptions().value();
    for (const double degrees : {-10., -0.2, 0.1, 0.5, 2., 5., 10.}) {
        for (const int corner : {0, 1, 2}) {
            for (const auto& [rise, depth] :
                 {std::pair(-130, 550), {0, 550}, {130, 550}, {-130, 450}, {0, 450}, {130, 450}, {0, 600}}) {
                if (depth != 550 && std::abs(degrees) > 2)
                    continue; // there the second row begins where the fronts meet
                SCOPED_TRACE(testing::Message()
                             << degrees << " degrees, " << corner << ", " << rise << ", " << depth);
                const double turn = degrees * std::numbers::pi / 180, length = 2500;
                const Outline outline{{0, 0, 0},
                                      {length, 0, 0},
                                      {length + length * std::cos(turn), -length * std::sin(turn), 0}};
                auto ground = runAlong<GroundKitchenCabinet>(outline, corner, {{}, {}});
                ground.depths[1] = depth;
                Widths widths;
                for (const CabSegmentData& front : ComputeSegmentGeometry(ground)) {
                    const double room = front.frontStart.distanceTo(front.frontEnd);
                    EXPECT_GT(room, length - 21 * std::abs(degrees));
                    widths.push_back({room / 3, room / 2, room / 6});
                }
                ground = runAlong<GroundKitchenCabinet>(outline, corner, widths);
                ground.depths[1] = depth;
                for (CabinetCell& cell : ground.cells) {
                    cell.depth = ground.depths[cell.segment];
                    cell.height += cell.segment * rise;
                }
                withAnswers({}, [&] { GenerateGroundRun(ground, options); });
                EXPECT_EQ(faults(false).join(' ').toStdString(), "");
                run("ERASE\nall");
                const std::vector<WorktopPiece> pieces = layOutWorktop(ground).pieces;
                EXPECT_EQ(pieces.size(), 2);
                for (const CabinetCell& cell : ground.cells)
                    EXPECT_EQ(coveredPart(cell, pieces, ground.footHeight + cell.height), 1);
            }
        }
    }
}

// Both rows fill their walls, as a release built them that left such corners empty.
TEST_F(Installed, StoredRowsKeepTheirRoomAtTheCorner) {
    const CellOptions options = currentCellOptions().value();
    const auto rebuild = [](auto run, int corner, auto generate) {
        run.corners[0].kind = corner;
        keepRoomAtCorners(run);
        withAnswers({}, [&] { generate(run); });
    };
    for (const double degrees : {80, 92, 100}) {
        for (const int corner : {1, 2}) {
            SCOPED_TRACE(testing::Message() << degrees << " degrees, " << corner);
            rebuild(runRound<GroundKitchenCabinet>(degrees, 0), corner,
                    [&](auto& run) { GenerateGroundRun(run, options); });
            EXPECT_EQ(faults(degrees > 87).join(' ').toStdString(), "");
            run("ERASE\nall");
            rebuild(runRound<WallKitchenCabinet>(degrees, 0), corner,
                    [&](auto& run) { GenerateWallRun(run, options); });
            EXPECT_EQ(faults(degrees > 87).join(' ').toStdString(), "");
            run("ERASE\nall");
        }
    }
}

} // namespace
