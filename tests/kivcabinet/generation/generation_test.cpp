#include "kivcabinet/generation/generation.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "tests/kivcabinet/generation/runs.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;

struct Generation : Installed {
    CellOptions options = currentCellOptions().value();

    QString generate(GroundKitchenCabinet& run) {
        return withAnswers({}, [&] { GenerateGroundRun(run, options); });
    }
    QString generate(WallKitchenCabinet& run) {
        return withAnswers({}, [&] { GenerateWallRun(run, options); });
    }

    // Brings the kitchen home, and tells each entity by its name and the corners of its box.
    static std::vector<std::string> takeStock() {
        std::vector<std::string> texts;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            kiv_TransformById(id, kKitchenPlace.inverse());
            const auto part = openAs<FurniturePart>(id);
            AcDbExtents box;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            std::string text = part ? part->name.toStdString() : "unit";
            for (const AcGePoint3d& p : {box.minPoint, box.maxPoint})
                text += ' ' + rounded(p.x) + ',' + rounded(p.y) + ',' + rounded(p.z);
            texts.push_back(text);
        }
        return texts;
    }
};

TEST_F(Generation, AnOutlineIsTheSameFromEitherEnd) {
    const std::pair<const char*, Outline> cases[] = {
        {"0,0\n3000,0\n3000,-2000\n<enter>\n1000,-1000", kInside},
        {"3000,-2000\n3000,0\n0,0\n<enter>\n1000,-1000", kInside},
        {"0,0,50\n50,0.001\n1000,0\n1000,0\n3000,0,9\n3000,-500\n3000,-2000\n<enter>\n1,-1,700", kInside},
        {"0,0\n3000,0\n2000,-700\n3000.000001,0\n3000,-2000\n<enter>\n1000,-1000", kInside}, // a slip
        {"3000,2000\n3000,0\n0,0\n<enter>\n3500,1000", kOutside},
        {"0,0\n3000,0\n3000,2000\n<enter>\n3500,1000",
         kOutside}, // left of the first wall, but behind the second
        {"0,0\n3000,0\n3000,-2000\n<enter>\n3500,-3000", kInside}, // past the second wall's end
        {"0,0\n2000,0\n<enter>\n500,0", {}},
        {"0,0\n0,0\n<enter>\n500,100", {}},
        {"0,0\n2000,0\n0,0\n<enter>\n500,100", {}},
        {"0,0\n2000,0\n<esc>", {}},
        {"0,0\n2000,0\n<enter>\n<esc>", {}},
    };
    for (const auto& [answers, wanted] : cases) {
        Outline outline;
        bool picked = false;
        withAnswers(answers, [&] { picked = PickRunOutline(outline); });
        EXPECT_EQ(picked ? outline : Outline(), wanted) << answers;
    }
}

TEST_F(Generation, AGroundCellStandsOnItsPlinthBelowItsWorktop) {
    auto run = runAlong<GroundKitchenCabinet>({{0, 0, 0}, {800, 0, 0}}, 0, {{800}});
    generate(run);
    EXPECT_THAT(takeStock(),
                ElementsAre("底板 18,-550,115 782,0,133", "層板 18,-510,441 782,-21,459",
                            "旁板 0,-550,115 18,0,785", "旁板 782,-550,115 800,0,785",
                            "結構板 18,-550,767 782,-470,785", "結構板 18,-80,767 782,0,785",
                            "結構板 18,-18,687 782,0,767", "結構板 18,-18,133 782,0,213",
                            "背板 13,-21,128 787,-18,772", "門板 2,-568,117 399,-550,783", StartsWith("拉手"),
                            "門板 401,-568,117 798,-550,783", StartsWith("拉手"), "踢腳板 40,-492,5 58,0,115",
                            "踢腳板 742,-492,5 760,0,115", "踢腳板 40,-510,5 760,-492,115",
                            "台面板 -30,-580,785 800,0,815", "擋水板 -30,-18,815 800,0,855"));
    EXPECT_NEAR(run.worktopLength, 830, 1e-6);
}

TEST_F(Generation, FillersCloseTheCornerOnEitherSide) {
    auto earlier = runAlong<GroundKitchenCabinet>(kInside, 1, {{2000, 1000}, {1402}});
    generate(earlier);
    EXPECT_THAT(
        takeStock(),
        IsSupersetOf({"門板 2177,-568,117 2350,-550,783", "輔助側板 2360,-550,133 2982,-532,767",
                      "梗門 2352,-568,115 2432,-550,785", "門安裝板 2342,-550,133 2360,-470,767",
                      "裝飾板 2382,-598,117 2400,-568,783", "裝飾輔助板 2400,-598,117 2480,-580,783"}));

    run("ERASE\nall");
    auto later = runAlong<GroundKitchenCabinet>(kInside, 2, {{2352}, {1100, 900}});
    generate(later);
    EXPECT_THAT(
        takeStock(),
        IsSupersetOf({"門板 2382,-848,117 2400,-600,783", "輔助側板 2400,-590,133 2418,-18,767",
                      "梗門 2382,-598,115 2400,-518,785", "門安裝板 2400,-608,133 2480,-590,767",
                      "裝飾板 2352,-568,117 2382,-550,783", "裝飾輔助板 2352,-550,117 2370,-470,783"}));
}

TEST_F(Generation, MitredPiecesLieWhereTheyBelong) {
    auto run = runAlong<GroundKitchenCabinet>(kInside, 0, {{2400}, {1450}});
    generate(run);
    EXPECT_THAT(takeStock(),
                IsSupersetOf({"台面板 -30,-580,785 3000,0,815", "台面板 2370,-2000,785 3000,0,815"}));
    EXPECT_NEAR(run.worktopLength, 3030 + 2000, 1e-6);

    // The lower worktop fills the corner up to the sides of both rows, 227.8 from it. The board is as large
    // as the rectangle round that, and begins where that does.
    this->run("ERASE\nall");
    run = runAlong<GroundKitchenCabinet>({{0, 0, 0}, {3000, 0, 0}, {5000, -2000, 0}}, 0, {{2000}, {900}});
    run.depths[1] = run.cells[1].depth = 550;
    run.cells[1].height = 570;
    generate(run);
    std::vector<std::string> worktops;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        if (const auto board = openAs<Board>(id); board && board->name == "台面板")
            worktops.push_back(inPlan({board->p0}) + ' ' + rounded(board->L) + ' ' + rounded(board->W));
    }
    EXPECT_THAT(worktops, Contains("2653.7,-26.8 536.4 465.2"));
}

TEST_F(Generation, ACellThatTheCornerCoversHasNeitherDoorNorHandle) {
    options.Cab_Simple = true;
    auto run = runAlong<WallKitchenCabinet>(kInside, 2, {{}, {500}});
    run.cells[0].height = 700;
    generate(run);
    EXPECT_THAT(takeStock(),
                ElementsAre(StartsWith("底板"), StartsWith("層板"), "旁板 2400,-18,1500 3000,0,2200",
                            StartsWith("旁板"), "頂板 2400,-482,2182 3000,-18,2200",
                            "梗門 2382,-500,1500 2400,0,2200"));
}

TEST_F(Generation, LibraryUnitsFillTheirCellsAndABadOneStopsNothing) {
    run("AttdefForCab\n600\n0\n700\n0,0\nSAVEAS\n" + path("flat.dwg") + "\nNEW");
    auto wall = runAlong<WallKitchenCabinet>(kStraight, 0, {{400, 400, 400, 400, 400}});
    for (CabinetCell& cell : wall.cells)
        cell.kind = CabinetCell::Standard;
    wall.cells[0].drawing = "gone.dwg";
    wall.cells[1].drawing = path("flat.dwg");
    wall.cells[2].drawing = "D:\\Old\\LIB\\家具設計圖庫\\櫥柜\\雙門地柜800.dwg";
    wall.cells[2].height = 500;
    wall.cells[3].kind = CabinetCell::Empty;
    wall.cells[4].kind = CabinetCell::Parametric;
    wall.cells[4].unitType = "櫥柜";
    wall.cells[4].unitName = "雙門吊柜";

    const std::string said = generate(wall).toStdString();
    EXPECT_THAT(said, HasSubstr("找不到標准單元圖形文件 gone.dwg"));
    EXPECT_THAT(said, HasSubstr("此模型沒有給定"));
    EXPECT_TRUE(QFile::exists(wall.cells[2].drawing));
    const std::vector<std::string> stock = takeStock();
    EXPECT_EQ(stock.size(), 1 + 8);
    EXPECT_THAT(stock, IsSupersetOf({"unit 800,-590,1700 1200,0,2200", "左旁板 1600,-550,1530 1618,0,2200",
                                     "右門板 1801,-568,1532 1998,-550,2198"}));
}

TEST_F(Generation, EachCellOfBoardsIsAGroupIfTheUserWants) {
    options.Cab_Group = options.Cab_Simple = true;
    auto ground = runAlong<GroundKitchenCabinet>(kStraight, 0, {{800, 400, 800}});
    ground.cells[1].kind = CabinetCell::Empty;
    generate(ground);
    const size_t made = AcDbDatabase::working().entities().size();
    run("ERASE\n$1");
    EXPECT_EQ(made - AcDbDatabase::working().entities().size(), 4 + 2 + 2); // carcass, doors, handles
}

TEST_F(Generation, AHandleSitsOppositeTheHingesAndWithinReach) {
    options.Cab_Simple = true;
    auto wall = runAlong<WallKitchenCabinet>(kStraight, 0, {{400, 400}});
    wall.cells[0].doorStyle = wall.cells[1].doorStyle = CabinetCell::OneDoor;
    wall.cells[1].doorSide = CabinetCell::HingedRight;
    wall.cells[1].topStyle = CabinetCell::OpenTop;
    generate(wall);
    const std::vector<std::string> stock = takeStock();
    std::vector<std::string> middles;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        AcDbExtents box;
        if (openAs<Board>(id) || !AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box))
            continue;
        const AcGePoint3d middle = box.minPoint + (box.maxPoint - box.minPoint) / 2;
        EXPECT_LT(middle.y, -568);
        middles.push_back(rounded(middle.x) + ' ' + rounded(middle.z));
    }
    EXPECT_THAT(middles, ElementsAre("368 1622", "432 2108"));
    EXPECT_THAT(stock, Contains("門板 402,-568,1532 798,-550,2198"));
}

TEST_F(Generation, OnlyTheProjectOfThatVeryNameIsRebuilt) {
    KitchenCabinetSet set;
    for (const char* project : {"Lin", "LIN"}) {
        set.wallRuns.push_back(runAlong<WallKitchenCabinet>(kStraight, 0, {{800}}));
        set.wallRuns.back().projectName = project;
    }
    set.wallRuns[1].topElevation = 2000;
    withAnswers({}, [&] { RebuildProjectRuns(set, "LIN", options); });
    const std::vector<std::string> stock = takeStock();
    EXPECT_THAT(stock, Contains("頂板 18,-550,1982 782,0,2000"));
    EXPECT_THAT(stock, Not(Contains("頂板 18,-550,2182 782,0,2200")));
}

} // namespace
