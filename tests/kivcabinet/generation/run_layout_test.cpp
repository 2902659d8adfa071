#include "kivcabinet/generation/run_layout.h"

#include "tests/kivcabinet/generation/runs.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<std::string>;

const Outline kSlightBend{{0, 0, 0}, {3000, 0, 0}, {4800, -330, 0}};

Texts frontsOf(const KitchenCabinet& run) {
    Texts texts;
    for (const CabSegmentData& segment : ComputeSegmentGeometry(run))
        texts.push_back(inPlan({segment.frontStart, segment.frontEnd}));
    return texts;
}

std::string shiftsOf(const KitchenCabinet& run) {
    const std::vector<CellFront> fronts = closedFronts(run);
    std::string text;
    for (size_t i = 0; i < fronts.size(); ++i)
        text += (text.empty() ? "" : " ") + rounded(fronts[i].shift(run.cells[i].width));
    return text;
}

Texts textsOf(const std::vector<StripLine>& lines) {
    Texts texts;
    for (const StripLine& line : lines)
        texts.push_back(inPlan({line.start, line.end}));
    return texts;
}

Texts textsOf(const std::vector<WorktopPiece>& pieces) {
    Texts texts;
    for (const WorktopPiece& piece : pieces)
        texts.push_back(inPlan(piece.outline()));
    return texts;
}

TEST(GroundRun, IsFinishedAtEachKindOfCorner) {
    struct Case {
        const char* name;
        Outline outline;
        std::vector<int> kinds;
        Widths widths;
        Texts fronts;
        std::string shifts;
        Texts kicks, pieces, backsplash;
    };
    const Texts insideKicks{"40,-492 40,0", "40,-492 2440,-492", "2458,-1942 3000,-1942",
                            "2458,-492 2458,-1960"};
    const Texts outsideKicks{"40,-492 40,0", "40,-492 3560,-492", "3542,1942 3000,1942",
                             "3542,-492 3542,1960"};
    const Texts outsidePieces{"-30,-580 3630,-580 3000,0 -30,0", "3630,-580 3630,2000 3000,2000 3000,0"};
    const Texts outsideBacksplash{"-30,0 3000,0", "3000,-18 3000,2000"};
    const Case cases[] = {
        {"left empty, or diagonal",
         kInside,
         {0, 3},
         {{1400, 1000}, {750, 700}},
         {"0,-550 2400,-550", "2400,-550 2400,-2000"},
         "0 -48 48 0",
         insideKicks,
         {"-30,-580 2370,-580 3000,0 -30,0", "2370,-580 2370,-2000 3000,-2000 3000,0"},
         {"-30,0 3000,0", "3000,-18 3000,-2000"}},
        {"the earlier runs through",
         kInside,
         {1},
         {{2000, 1000}, {702, 700}},
         {"0,-550 3000,-550", "2400,-598 2400,-2000"},
         "0 -648 0 0",
         insideKicks,
         {"-30,-580 3000,-580 3000,0 -30,0", "2370,-580 2370,-2000 3000,-2000 3000,-580"},
         {"-30,0 3000,0", "3000,-18 3000,-580", "3000,-580 3000,-2000"}},
        {"the later runs through",
         kInside,
         {2},
         {{1352, 1000}, {1100, 900}},
         {"0,-550 2352,-550", "2400,0 2400,-2000"},
         "0 0 598 0",
         insideKicks,
         {"-30,-580 2370,-580 2370,0 -30,0", "2370,0 2370,-2000 3000,-2000 3000,0"},
         {"-30,0 2370,0", "2370,0 3000,0", "3000,-18 3000,-2000"}},
        {"cells that stop short of the corner and of the end",
         kInside,
         {1},
         {{1000, 1000}, {702}},
         {"0,-550 3000,-550", "2400,-598 2400,-2000"},
         "0 0 0",
         {"40,-492 40,0", "40,-492 2088,-492", "2458,-1242 3000,-1242", "2458,-492 2458,-1260"},
         {"-30,-580 3000,-580 3000,0 -30,0", "2370,-580 2370,-2000 3000,-2000 3000,-580"},
         {"-30,0 3000,0", "3000,-18 3000,-580", "3000,-580 3000,-2000"}},
        {"outside, left empty",
         kOutside,
         {0},
         {{2000, 1000}, {2000}},
         {"0,-550 3000,-550", "3600,0 3600,2000"},
         "0 0 0",
         outsideKicks,
         outsidePieces,
         outsideBacksplash},
        {"outside, kind 1",
         kOutside,
         {1},
         {{2000, 1000}, {2502}},
         {"0,-550 3000,-550", "3600,-502 3600,2000"},
         "0 0 0",
         outsideKicks,
         outsidePieces,
         outsideBacksplash},
        {"outside, kind 2",
         kOutside,
         {2},
         {{2000, 1552}, {2000}},
         {"0,-550 3552,-550", "3600,0 3600,2000"},
         "0 0 0",
         outsideKicks,
         outsidePieces,
         outsideBacksplash},
        // The second row stands out by 50.
        {"outside, a slight bend",
         {{0, 0, 0}, {3000, 0, 0}, {5000, 2, 0}},
         {0, 1, 2},
         {{3000}, {2000}},
         {"0,-550 3000,-550", "3000.6,-600 5000.6,-598"},
         "0 0",
         {"40,-492 40,0", "40,-492 3000.5,-492", "4942.5,-540.1 4942,1.9", "3000.6,-542 4960.5,-540"},
         {"-30,-580 3000.6,-580 3000,0 -30,0", "3000.6,-630 5000.6,-628 5000,2 3000,0"},
         {"-30,0 3000,0", "3000,0 5000,2"}},
        // The second wall goes 11 towards the room for 60 along. Its row stands out beside the first one.
        {"a slight bend",
         kSlightBend,
         {0},
         {{8681 / 3.0}, {1830}},
         {"0,-550 2893.7,-550", "2891.8,-590.2 4691.8,-920.2"},
         "-48 48",
         {"40,-492 40,0", "40,-492 2891.8,-492", "4645.2,-852.7 4743,-319.5", "2902.3,-533.1 4662.9,-855.9"},
         {"-30,-580 2893.7,-580 3000,0 -30,0", "2886.4,-619.7 4686.4,-949.7 4800,-330 3000,0"},
         {"-30,0 3000,0", "3017.7,-3.2 4800,-330"}},
        // 5 for 12. There the kick boards still meet.
        {"outside, a wide corner",
         {{0, 0, 0}, {3000, 0, 0}, {4200, 500, 0}},
         {0, 1, 2},
         {{3000}, {1300}},
         {"0,-550 3000,-550", "3230.8,-553.8 4430.8,-53.8"},
         "0 0",
         {"40,-492 40,0", "40,-492 3235.3,-492", "4354.9,-22.6 4146.5,477.7", "3234.3,-489.5 4371.5,-15.7"},
         {"-30,-580 3246,-580 3000,0 -30,0", "3246,-580 4442.3,-81.5 4200,500 3000,0"},
         {"-30,0 2993.6,0", "2993.6,-2.7 4200,500"}},
        // The second wall goes 3 to the right for 4 towards the room.
        {"not square",
         {{0, 0, 0}, {3000, 0, 0}, {4200, -1600, 0}},
         {0},
         {{2662.5}, {1762.5}},
         {"0,-550 2662.5,-550", "2662.5,-550 3720,-1960"},
         "-48 48",
         {"40,-492 40,0", "40,-492 2673.5,-492", "3731.6,-1878.8 4165.2,-1553.6",
          "2691.5,-492 3742.4,-1893.2"},
         {"-30,-580 2647.5,-580 3000,0 -30,0", "2647.5,-580 3696,-1978 4200,-1600 3000,0"},
         {"-30,0 3000,0", "3010.8,-14.4 4200,-1600"}},
        {"a segment without cells",
         kInside,
         {0},
         {{}, {1450}},
         {"0,-550 2400,-550", "2400,-550 2400,-2000"},
         "48",
         {insideKicks[2], insideKicks[3]},
         {"2370,-580 2370,-2000 3000,-2000 3000,0"},
         {"3000,0 3000,-2000"}},
    };
    for (const Case& c : cases) {
        for (int kind : c.kinds) {
            SCOPED_TRACE(c.name);
            const auto run = runAlong<GroundKitchenCabinet>(c.outline, kind, c.widths);
            EXPECT_EQ(frontsOf(run), c.fronts);
            EXPECT_EQ(shiftsOf(run), c.shifts);
            EXPECT_EQ(textsOf(kickLines(run)), c.kicks);
            EXPECT_EQ(textsOf(layOutWorktop(run).pieces), c.pieces);
            EXPECT_EQ(textsOf(layOutWorktop(run).backsplash), c.backsplash);
        }
    }
}

TEST(GroundRun, EndsItsWorktopWhereTheWallGoesOnFree) {
    auto run = runAlong<GroundKitchenCabinet>(kSlightBend, 0, {{3000}, {}});
    run.depths[1] = 0;
    EXPECT_EQ(textsOf(layOutWorktop(run).pieces), Texts{"-30,-580 3000,-580 3000,0 -30,0"});
    EXPECT_EQ(textsOf(kickLines(run)), (Texts{"40,-492 40,0", "2942,-492 2942,0", "40,-492 2960,-492"}));
}

TEST(WallRun, KeepsItsDoorsClearAtEachKindOfCorner) {
    const struct {
        int kind;
        Widths widths;
        Texts fronts;
        std::string shifts;
    } cases[] = {
        {0, {{1400, 1000}, {750, 700}}, {"0,-550 2400,-550", "2400,-550 2400,-2000"}, "0 -48 48 0"},
        {1, {{2000, 1000}, {732, 700}}, {"0,-550 3000,-550", "2400,-568 2400,-2000"}, "0 -648 48 0"},
        {1, {{2352, 648}, {1432}}, {"0,-550 3000,-550", "2400,-568 2400,-2000"}, "0 -648 48"},
        {1, {{2500, 500}, {1432}}, {"0,-550 3000,-550", "2400,-568 2400,-2000"}, "-148 -500 48"},
        {2, {{1382, 1000}, {1100, 900}}, {"0,-550 2382,-550", "2400,0 2400,-2000"}, "0 -48 598 0"},
    };
    for (const auto& c : cases) {
        const auto run = runAlong<WallKitchenCabinet>(kInside, c.kind, c.widths);
        EXPECT_EQ(frontsOf(run), c.fronts) << c.kind;
        EXPECT_EQ(shiftsOf(run), c.shifts) << c.kind;
    }
    // Nearly straight on, the doors keep their whole thickness apart.
    auto run = runAlong<WallKitchenCabinet>({{0, 0, 0}, {3000, 0, 0}, {5000, -8, 0}}, 2, {{}, {}});
    run.depths[1] = run.depths[0];
    EXPECT_EQ(frontsOf(run)[0], "0,-550 2980.9,-550");
}

TEST(GroundRun, HasAWorktopPieceForEachHeightAndTheHigherOneOverhangs) {
    auto run = runAlong<GroundKitchenCabinet>(kStraight, 0, {{400, 400, 600, 600}});
    run.cells[1].height += 0.005;
    run.cells[2].height = 800;
    const Worktop worktop = layOutWorktop(run);
    ASSERT_EQ(textsOf(worktop.pieces),
              (Texts{"-30,-580 800,-580 800,0 -30,0", "770,-580 1430,-580 1430,0 770,0",
                     "1400,-580 2000,-580 2000,0 1400,0"}));
    ASSERT_EQ(textsOf(worktop.backsplash), (Texts{"-30,0 800,0", "770,0 1430,0", "1400,0 2000,0"}));
    EXPECT_NEAR(worktop.pieces[1].end.back().z, 915, 1e-9);
    EXPECT_NEAR(worktop.pieces[2].start.front().z, 785, 1e-9);
    EXPECT_NEAR(worktop.backsplash[1].start.z, 945, 1e-9);

    // Round an outside corner, in a plan that is written with few decimals.
    const Outline walls{{0, 0, 0}, {2598.076, 1500, 0}, {1598.076, 3232.051, 0}};
    auto slanted = runAlong<GroundKitchenCabinet>(walls, 0, {{3000}, {2000}});
    slanted.cells[1].height = 570;
    EXPECT_EQ(textsOf(layOutWorktop(slanted).pieces)[0], "264,-517.3 2888.1,997.7 2598.1,1500 -26,-15");
}

TEST(GroundRun, EndsItsWorktopAtTallThingsAndItsPlinthAtAFridge) {
    constexpr int kGap = CabinetCell::Empty;
    struct Cell {
        double width, height;
        int kind = CabinetCell::Boards;
    };
    const Texts gapKicks{"40,-492 40,0",     "642,-492 642,0",   "40,-492 660,-492",
                         "1340,-492 1340,0", "1942,-492 1942,0", "1340,-492 1960,-492"};
    const Texts gapPieces{"-30,-580 700,-580 700,0 -30,0", "1300,-580 2000,-580 2000,0 1300,0"};
    const Texts gapBacksplash{"-30,0 700,0", "1300,0 2000,0"};
    const struct {
        const char* name;
        Outline outline;
        std::vector<std::vector<Cell>> cells;
        Texts kicks, pieces, backsplash;
        int corner = 1;
    } cases[] = {
        {"a fridge",
         kStraight,
         {{{700, 670}, {600, 1800, kGap}, {700, 670}}},
         gapKicks,
         gapPieces,
         gapBacksplash},
        {"a low fridge",
         kStraight,
         {{{700, 670}, {600, 850, kGap}, {700, 670}}},
         gapKicks,
         gapPieces,
         gapBacksplash},
        {"a dishwasher",
         kStraight,
         {{{700, 670}, {600, 670, kGap}, {700, 670}}},
         {"40,-492 40,0", "1942,-492 1942,0", "40,-492 1960,-492"},
         {"-30,-580 2000,-580 2000,0 -30,0"},
         {"-30,0 2000,0"}},
        {"one between cabinets of two heights",
         kStraight,
         {{{600, 735}, {600, 670, kGap}, {800, 570}}},
         {"40,-492 40,0", "1942,-492 1942,0", "40,-492 1960,-492"},
         {"-30,-580 630,-580 630,0 -30,0", "600,-580 1230,-580 1230,0 600,0",
          "1200,-580 2000,-580 2000,0 1200,0"},
         {"-30,0 630,0", "630,0 1230,0", "1200,0 2000,0"}},
        {"tall cabinets at the ends",
         kStraight,
         {{{600, 1985}, {800, 670}, {600, 1985}}},
         {"40,-492 40,0", "1942,-492 1942,0", "40,-492 1960,-492"},
         {"600,-580 1400,-580 1400,0 600,0"},
         {"600,0 1400,0"}},
        {"a tall cabinet in the corner",
         kInside,
         {{{2000, 670}, {1000, 1985}}, {{1402, 670}}},
         {"40,-492 40,0", "40,-492 2440,-492", "2458,-1942 3000,-1942", "2458,-492 2458,-1960"},
         {"-30,-580 2000,-580 2000,0 -30,0", "2370,-580 2370,-2000 3000,-2000 3000,-580"},
         {"-30,0 2000,0", "3000,-580 3000,-2000"}},
        {"a fridge in the corner",
         kInside,
         {{{2000, 670}, {1000, 1800, kGap}}, {{1402, 670}}},
         {"40,-492 40,0", "1942,-492 1942,0", "40,-492 1960,-492", "2458,-638 3000,-638",
          "2458,-1942 3000,-1942", "2458,-638 2458,-1960"},
         {"-30,-580 2000,-580 2000,0 -30,0", "2370,-580 2370,-2000 3000,-2000 3000,-580"},
         {"-30,0 2000,0", "3000,-580 3000,-2000"}},
        {"a tall cabinet behind a slight bend",
         kSlightBend,
         {{{3000, 670}}, {{1700, 1985}}},
         {"40,-492 40,0", "40,-492 2891.8,-492", "4620.2,-848.1 4718,-315", "2902.3,-533.1 4637.9,-851.3"},
         {"-30,-580 3000,-580 3102.9,-18.9 3000,0 -30,0"},
         {"-30,0 3000,0", "3017.7,-3.2 3102.9,-18.9"}},
        {"a tall cabinet round an outside corner",
         kOutside,
         {{{3000, 670}, {552, 1985}}, {{2000, 670}}},
         {"40,-492 40,0", "40,-492 3560,-492", "3542,1942 3000,1942", "3542,-492 3542,1960"},
         {"-30,-580 3000,-580 3000,0 -30,0", "3630,0 3630,2000 3000,2000 3000,0"},
         {"-30,0 3000,0", "3000,0 3000,2000"},
         2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Widths widths;
        std::vector<Cell> all;
        for (const auto& segment : c.cells) {
            widths.emplace_back();
            for (const Cell& cell : segment) {
                widths.back().push_back(cell.width);
                all.push_back(cell);
            }
        }
        auto run = runAlong<GroundKitchenCabinet>(c.outline, c.corner, widths);
        for (size_t i = 0; i < all.size(); ++i) {
            run.cells[i].height = all[i].height;
            run.cells[i].kind = all[i].kind;
        }
        EXPECT_EQ(textsOf(kickLines(run)), c.kicks);
        EXPECT_EQ(textsOf(layOutWorktop(run).pieces), c.pieces);
        EXPECT_EQ(textsOf(layOutWorktop(run).backsplash), c.backsplash);
        const std::vector<CabinetCell> copies = run.cells;
        for (size_t i = 0; i < copies.size(); ++i)
            EXPECT_EQ(isUnderWorktop(run, copies[i]), isUnderWorktop(run, run.cells[i])) << i;
    }
}

TEST(GroundRun, HasNoSlitInItsWorktopWithAnotherOverhang) {
    auto run = runAlong<GroundKitchenCabinet>(kInside, 1, {{3000}, {1402}});
    run.topOverhang = 10;
    EXPECT_EQ(textsOf(layOutWorktop(run).pieces),
              (Texts{"-10,-560 3000,-560 3000,0 -10,0", "2390,-560 2390,-2000 3000,-2000 3000,-560"}));
}

TEST(GroundRun, KeepsADeepOverhangWhereNoHigherCabinetRoundTheCornerIsInTheWay) {
    const Outline notSquare{{0, 0, 0}, {3000, 0, 0}, {3100, -2500, 0}};
    const struct {
        const char* name;
        Widths widths;
        std::vector<double> heights;
        Texts pieces;
        int corner = 1;
        CabinetCell::DoorStyle doors = CabinetCell::TwoDoors;
        Outline outline = kInside;
    } cases[] = {
        {"a tall one away from the corner",
         {{800, 800}, {702, 700}},
         {670, 1985, 670, 670},
         {"-100,-650 800,-650 800,0 -100,0", "2300,-598 2300,-2000 3000,-2000 3000,-598"}},
        {"a tall one beside the corner",
         {{800, 800}, {702, 700}},
         {670, 670, 1985, 670},
         {"-100,-598 3000,-598 3000,0 -100,0", "2300,-1300 2300,-2000 3000,-2000 3000,-1300"}},
        {"a tall one in the corner",
         {{2200, 800}, {702, 700}},
         {670, 1985, 670, 670},
         {"-100,-650 2200,-650 2200,0 -100,0", "2352,-598 2352,-2000 3000,-2000 3000,-598"}},
        {"the same without doors",
         {{2200, 800}, {702, 700}},
         {670, 1985, 670, 670},
         {"-100,-650 2200,-650 2200,0 -100,0", "2300,-598 2300,-2000 3000,-2000 3000,-598"},
         1,
         CabinetCell::NoDoor},
        {"a higher row meets only lower cabinets",
         {{3000}, {1402}},
         {570, 670},
         {"-100,-598 3000,-598 3000,0 -100,0", "2300,-598 2300,-2000 3000,-2000 3000,-598"}},
        {"a higher row ends far from the corner",
         {{800}, {1100, 900}},
         {670, 570, 570},
         {"-100,-650 2300,-650 2300,0 -100,0", "2300,0 2300,-2000 3000,-2000 3000,0"},
         2},
        {"a lower one in an empty corner, between rows of one height",
         {{2250, 150}, {1450}},
         {670, 570, 670},
         {"-100,-598 2300,-598 2300,0 -100,0", "2250,-598 2352,-598 2352,0 2250,0",
          "2352,-550 3000,-550 3000,0 2352,0", "2300,-450 2300,-2000 3000,-2000 3000,-450"},
         0},
        {"a narrower one",
         {{2310, 90}, {1450}},
         {670, 570, 670},
         {"-100,-598 2352,-598 2352,0 -100,0", "2310,-598 2352,-598 2352,0 2310,0",
          "2352,-550 3000,-550 3000,0 2352,0", "2352,-450 2352,-2000 3000,-2000 3000,-450"},
         0},
        {"a tall one away from a slight bend",
         {{900, 900, 600}, {900}},
         {670, 1985, 670, 670},
         {"-100,-650 900,-650 900,0 -100,0", "1800,-650 2998.7,-650 3000,0 1800,0",
          "2998.6,-700 4998.6,-704 5000,-4 3000,0"},
         0,
         CabinetCell::TwoDoors,
         {{0, 0, 0}, {3000, 0, 0}, {5000, -4, 0}}},
        {"the same where the walls aren't square",
         {{800}, {1100, 900}},
         {670, 570, 570},
         {"-100,-650 2325.4,-650 2299.4,0 -100,0", "2299.4,0 2400.6,-2528 3100,-2500 3000,0"},
         2,
         CabinetCell::TwoDoors,
         notSquare},
    };
    for (const auto& c : cases) {
        auto run = runAlong<GroundKitchenCabinet>(c.outline, c.corner, c.widths);
        run.topOverhang = 100;
        for (size_t i = 0; i < run.cells.size(); ++i) {
            run.cells[i].height = c.heights[i];
            run.cells[i].doorStyle = c.doors;
        }
        EXPECT_EQ(textsOf(layOutWorktop(run).pieces), c.pieces) << c.name;
    }
}

TEST(RunGeometry, LeavesNoFrontWhereTheCornerTakesAll) {
    const auto run = runAlong<GroundKitchenCabinet>({{0, 0, 0}, {3000, 0, 0}, {3000, -300, 0}}, 1, {{}, {}});
    EXPECT_EQ(frontsOf(run)[1], "2400,-598 2400,-598");
}

// Earlier releases left each corner empty that wasn't square.
TEST(RunGeometry, LeavesStoredCellsWhereTheyWereDrawn) {
    for (const double across : {-1800, -500, -10, 10, 1800}) {
        for (const int corner : {1, 2}) {
            auto run = runAlong<GroundKitchenCabinet>({{0, 0, 0}, {3000, 0, 0}, {5000, across, 0}}, 0,
                                                      {{800, 800}, {600, 400}});
            const std::vector<CabinetCell> drawn = run.cells;
            run.corners[0].kind = corner;
            keepRoomAtCorners(run);
            layOutCells(run);
            EXPECT_TRUE(run.cells == drawn) << across << ", " << corner;
        }
    }
}

TEST(RunGeometry, GivesTheFloorThatARunCovers) {
    const auto run = runAlong<GroundKitchenCabinet>(kInside, 1, {{}, {}});
    EXPECT_EQ(inPlan(runFootprint(run, 30)), "-30,0 3000,0 3000,-2030 2370,-2030 2370,-580 -30,-580");
    EXPECT_EQ(inPlan(runFootprint(runAlong<GroundKitchenCabinet>(kSlightBend, 0, {{}, {}}), 30)),
              "-30,0 3000,0 4829.5,-335.4 4715.9,-955.1 2886.4,-619.7 2893.7,-580 -30,-580");
}

} // namespace
