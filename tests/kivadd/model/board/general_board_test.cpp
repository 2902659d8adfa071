#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/groups.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/entity_sizes.h"

#include <numbers>

namespace {

constexpr double kDegree = std::numbers::pi / 180;

class GeneralBoards : public Drawing {
protected:
    // 600 x 400 x 18 at the origin, opening about or along its edge 4.
    void make(Kiv::MobileStyle motion) {
        GeneralBoard board;
        board.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
        board.SetMobileAxis(motion, {0, 0, 0}, {0, 400, 0});
        ASSERT_TRUE(board.Rebuild());
        id = board.id;
    }

    void open(const QString& answer) {
        withAnswers(answer, [this] {
            GeneralBoard board;
            ASSERT_TRUE(board.FromObjectId(id));
            board.open();
        });
    }

    void close() {
        withAnswers("", [this] {
            GeneralBoard board;
            ASSERT_TRUE(board.FromObjectId(id));
            board.close();
        });
    }

    void expectStands(double shift, const AcGePoint3d& endOfLength) const {
        GeneralBoard board;
        ASSERT_TRUE(board.FromObjectId(id));
        EXPECT_NEAR(board.shift, shift, 1e-9);
        EXPECT_TRUE(board.p1.isEqualTo(endOfLength, {1e-6, 1e-6}))
            << board.p1.x << ' ' << board.p1.y << ' ' << board.p1.z;
        AcDbExtents extents;
        ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(extents));
        EXPECT_NEAR(extents.minPoint.distanceTo(extents.maxPoint), extent,
                    30); // the block moved with its frame
    }

    AcDbObjectId id;
    double extent = std::hypot(600, 400, 18);
};

} // namespace

TEST_F(GeneralBoards, TurnAboutTheirHingeAndBack) {
    make(Kiv::MobileStyle::Turns);
    open("30\n");
    const AcGePoint3d turned = AcGePoint3d{} + AcGeVector3d{100, 0, 0}.rotateBy(30 * kDegree, {0, 1, 0});
    expectStands(30 * kDegree, turned);
    open("-10\n");
    expectStands(20 * kDegree, AcGePoint3d{} + AcGeVector3d{100, 0, 0}.rotateBy(20 * kDegree, {0, 1, 0}));
    close();
    expectStands(0, {100, 0, 0});
    open("<esc>\n");
    expectStands(0, {100, 0, 0});
}

TEST_F(GeneralBoards, CloseAlsoWhenTheyWereMirroredStandingOpen) {
    for (const auto& [motion, answer] :
         {std::pair{Kiv::MobileStyle::Turns, "30\n"}, {Kiv::MobileStyle::Slides, "0,150,0\n"}}) {
        for (const bool updated : {false, true}) {
            make(motion);
            open(answer);
            AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)
                ->transformBy(AcGeMatrix3d::mirroring({}, {1, 0, 0}));
            if (GeneralBoard board; updated && board.FromObjectId(id))
                board.Update(true);
            close();
            expectStands(0, {-100, 0, 18});
        }
    }
}

TEST_F(GeneralBoards, SlideAlongTheirAxisOnly) {
    make(Kiv::MobileStyle::Slides);
    open("0,150,0\n"); // in the coordinate system whose Y runs along the axis
    expectStands(150, {100, 150, 0});
    open("70,0,0\n");
    expectStands(150, {100, 150, 0});
    close();
    expectStands(0, {100, 0, 0});
}

TEST_F(GeneralBoards, HandleStylesKeepTheirValues) {
    for (const auto style :
         {Kiv::Board_Style::Handle, Kiv::Board_Style::HandleDown, Kiv::Board_Style::HwithGlass}) {
        GeneralBoard board;
        board.SetValue(400, 700, 18, {}, {100, 0, 0}, {0, 0, 100}, {0, -100, 0});
        board.styleData.handle.SetValue(150, 90, 22, 8, 5, 31, 3, 4);
        board.styleData.handleDown.SetValue(150, 90, 22, 8, 5, 31, 3, 4);
        board.styleData.hwithGlass.SetValue(50, 51, 52, 53, 150, 90, 22, 8, 5, 31, 3, 4);
        board.SetBdStyle(style, board.styleData);
        ASSERT_TRUE(board.Rebuild());
        GeneralBoard read;
        ASSERT_TRUE(read.FromObjectId(board.id));
        EXPECT_EQ(read.styleData.Object(style)->PreparexData(),
                  board.styleData.Object(style)->PreparexData());

        // A board that got its handle after it was stored has no items of it.
        ResbufList list = AcDbObjectPointer<AcDbEntity>(board.id)->xData("KIV_FURPART");
        list.erase(list.end() - board.styleData.Object(style)->PreparexData().size(), list.end());
        AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData(list);
        EXPECT_TRUE(GeneralBoard().FromObjectId(board.id));
        list.pop_back();
        AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData(list);
        EXPECT_FALSE(GeneralBoard().FromObjectId(board.id));
    }
}

// What the board shows, as solids in the drawing.
static std::vector<std::unique_ptr<AcDbEntity>> solidsOf(AcDbObjectId board) {
    std::vector<std::unique_ptr<AcDbEntity>> solids;
    const AcDbObjectPointer<AcDbBlockReference> reference(board);
    for (AcDbObjectId id : kiv_RetrieveBlock(board)) {
        if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
            solids.push_back(solid->transformedCopy(reference->blockTransform()));
    }
    return solids;
}

TEST_F(GeneralBoards, MirroredBoardsKeepTheirShape) {
    using enum Kiv::Board_Style;
    const AcDbObjectId wedge = AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{0, 0}}, {{100, 0}}, {{100, 10}}, {{0, 30}}}, true));
    for (const auto style : stylesIn(kHandleDoors) + QList{RandomSect}) {
        GeneralBoard door;
        door.SetValue(400, 700, 18, {}, {100, 0, 0}, {0, 0, 100}, {0, -100, 0});
        door.styleData.hwithGlass.a = 90; // its opening isn't in the middle
        door.styleData.randomSect.SetValue(wedge, false);
        door.SetBdStyle(style, door.styleData);
        door.sealEdge.segments.resize(1);
        door.sealEdge.segments[0].kind = kSealStrip;
        door.sealEdge.segments[0].from = 1;
        door.sealEdge.segments[0].to = 2;
        ASSERT_TRUE(door.Rebuild());
        AcDbObjectPointer<AcDbEntity>(door.id, AcDb::kForWrite)
            ->transformBy(AcGeMatrix3d::mirroring({500, 0, 0}, {1, 0, 0}));
        const auto mirrored = solidsOf(door.id);
        ASSERT_TRUE(door.FromObjectId(door.id) && door.Rebuild());
        const auto rebuilt = solidsOf(door.id);
        ASSERT_EQ(mirrored.size(), rebuilt.size());
        for (size_t i = 0; i < rebuilt.size(); ++i) {
            auto& solid = static_cast<AcDb3dSolid&>(*mirrored[i]);
            const double volume = solid.volume();
            solid.booleanOper(AcDb::kBoolIntersect, static_cast<AcDb3dSolid&>(*rebuilt[i]));
            EXPECT_NEAR(solid.volume(), volume, 1e-3) << int(style);
        }
    }
}

TEST_F(GeneralBoards, MirroredBoardsKeepTheirMaterialsWhereTheyAre) {
    for (const auto style : {Kiv::Board_Style::Rectangle, Kiv::Board_Style::Handle}) {
        GeneralBoard board;
        board.SetBdStyle(style, board.styleData);
        board.boardMats.resize(2);
        board.boardMats[0].name = "upper";
        ASSERT_TRUE(board.Rebuild());
        AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)
            ->transformBy(AcGeMatrix3d::mirroring({2000, 0, 0}, {1, 0, 0}));
        ASSERT_TRUE(board.FromObjectId(board.id));
        const bool frontIsUp = board.p3.z > board.p0.z;
        EXPECT_EQ(board.boardMats[frontIsUp ? 0 : 1].name, "upper") << int(style);
    }
}

TEST_F(GeneralBoards, DrawnOutlinesStayWhereTheyAre) {
    // Drawn on a wall: the board stands there, and the user's line hasn't moved.
    const QString printed =
        run("UCS\n3\n0,500,0\n1,500,0\n0,500,1\nPLINE\n0,0\n300,0\n300,200\n0,250\nC\nUCS\nW\n"
            "GeneralBd\n[162] 1054=自定義外形 1004=18 OK\n$-1\n");
    AcDbExtents line, board;
    const AcDbObjectIdArray all = AcDbDatabase::working().entities();
    ASSERT_EQ(all.size(), 2) << printed.toStdString();
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(all[0])->getGeomExtents(line));
    EXPECT_TRUE(line.maxPoint.isEqualTo({300, 500, 250}, {1e-6, 1e-6}));
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(all[1])->getGeomExtents(board));
    EXPECT_TRUE(board.minPoint.isEqualTo({0, 482, 0}, {1e-6, 1e-6}));
    EXPECT_TRUE(board.maxPoint.isEqualTo({300, 500, 250}, {1e-6, 1e-6}));
}

TEST_F(GeneralBoards, DrawnShapesAreTakenOutInTheBoardsSize) {
    const Curve line{polygonThrough({{0, 0}, {60, 0}, {30, 40}}, true)};
    GeneralBoard outline, section;
    outline.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
    section.setFrame(outline);
    outline.style = Kiv::Board_Style::Random;
    outline.styleData.random.drawn = line;
    outline.styleData.random.SameSize = false;
    section.style = Kiv::Board_Style::RandomSect;
    section.styleData.randomSect.drawn = line;
    section.styleData.randomSect.SameSize = section.styleData.randomSect.Edge1 = false;
    const std::pair<GeneralBoard&, AcGePoint3d> cases[] = {{outline, {300, 200, 0}}, {section, {200, 9, 0}}};
    for (const auto& [board, half] : cases) {
        withAnswers("0,0", [&] { board.AttribExtract("板樣式\t"); });
        AcDbExtents taken;
        AcDbObjectPointer<AcDbEntity>(AcDbDatabase::working().lastEntity())->getGeomExtents(taken);
        EXPECT_EQ(taken.maxPoint, half);
    }
}

TEST_F(GeneralBoards, TypedSizesThatTheStyleOverrulesAreNamed) {
    const QString board = "GeneralBd\n[162] 1054=彎形大班台 1011=%1 1003=500 1004=18 OK\n0,0\n";
    EXPECT_TRUE(run(board.arg(500)).contains("的長(L)由板的外形決定，為 994.7。"));
    EXPECT_FALSE(run(board.arg(2500)).contains("決定"));
}

TEST_F(GeneralBoards, OutlinesDrawnInAHurryAreClosedOrRefused) {
    const QString board = "GeneralBd\n[162] 1054=自定義外形 1004=18 OK\n$1\n";
    run("PLINE\n0,0\n600,0\n600,400\n0,400\n<enter>\n" + board);
    ASSERT_EQ(AcDbDatabase::working().entities().size(), 2);
    EXPECT_NEAR(Body(AcDbDatabase::working().lastEntity()).volume, 600 * 400 * 18, 1e-3);

    run("ERASE\nall\nPLINE\n0,0\n600,400\n600,0\n0,400\nC\n");
    EXPECT_TRUE(run(board).contains("不能用來做板"));
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 1);
}

// The tick is off since the last job, and the size may be from there.
TEST_F(GeneralBoards, AnOutlineThatIsStretchedUnawaresIsNamedWithBothSizes) {
    const QString stretched =
        "GeneralBd\n[通用板] 樣式=自定義外形 樣式數據\n[自定義外形] 按外形線實際大小=off OK\n"
        "[通用板] 長=1800 寬=700 OK\n$-1\n";
    const QString notch = "PLINE\n0,0\n1830,0\n1830,742\n300,742\n300,600\n0,600\nC\n";
    const struct {
        QString drawn, size, told;
    } cases[] = {
        {notch, "", "外形線 1830x742 拉伸成了 1800x700，"},
        {notch, "長=1900 寬=800", ""},
        {notch, "長=1830", "外形線 1830x742 拉伸成了 1830x700，"},
        {"PLINE\n0,0\n1800,0\n1800,700\nC\n", "", ""},
        {"UCS\n3\n0,500,0\n1,500,0\n0,500,1\n" + notch + "UCS\nW\n", "",
         "外形線 1830x742 拉伸成了 1800x700，"},
    };
    for (const auto& [drawn, size, told] : cases) {
        SCOPED_TRACE((drawn + size).toStdString());
        EXPECT_FALSE(run(notch + stretched).contains("拉伸")) << "he has just said so";
        const QString said = run(drawn + "GeneralBd\n[通用板] 樣式=自定義外形 " + size + " OK\n$-1\n");
        EXPECT_EQ(said.contains("拉伸"), !told.isEmpty());
        EXPECT_TRUE(said.contains(told)) << said.toStdString();
        EXPECT_FALSE(said.contains("無法生成")) << said.toStdString();
    }
    EXPECT_TRUE(run("ATTEDIT\n$-1\n<enter>\n[179] 1054=板外形線 修改\n$1\n[179] OK").contains("拉伸成了"));
}

// A seat of 600 x 450 along a slanting window counts as the box round it. What slants by nature isn't told.
TEST_F(GeneralBoards, ARectangleDrawnAslantInItsPlaceIsNamedWithBothSizes) {
    const QString box = "的外形線是斜著畫的，清單按 %1 開料。線先正著畫，做好板再旋轉，就只要 %2。";
    const QString seat = "PLINE\n1000,450\n1424.264,25.736\n1106.066,-292.462\n681.802,131.802\nC\n";
    const struct {
        QString drawn, told;
    } cases[] = {
        {seat, box.arg("742.5x742.5", "600x450")},
        {"PLINE\n1000,450\n1400,50\n1400,1.472\n1106.066,-292.462\n681.802,131.802\nC\n", // cut at the wall
         box.arg("718.2x742.5", "600x450")},
        {"UCS\n3\n0,0,0\n4,3,0\n-3,4,0\nPLINE\n0,0\n600,0\n600,450\n0,450\nC\nUCS\nW\n", // in his own system
         box.arg("750x720", "600x450")},
        {"UCS\n3\n0,0,0\n1,1,0\n-1,1,0\nPLINE\n100,0\n800,0\n900,100\n900,800\n800,900\n100,900\n0,800\n0,"
         "100\nC\nUCS\nW\n",
         box.arg("1131.4x1131.4", "900x900")}, // with cut corners
        {"PLINE\n0,0\n480,360\n420,440\nA\n280,460\nL\n-120,160\nC\n", box.arg("600x480", "600x200")},
        {"PLINE\n0,0\n480,360\nA\n420,440\nL\n-60,80\nA\nC\n", box.arg("580x460", "700x100")}, // round ends
        {"PLINE\n0,0\n800,600\n800,700\n0,100\nC\n", box.arg("800x700", "1060x80")}, // a rail, cut plumb
        {"PLINE\n0,0\n2000,15\n2000,115\n0,100\nC\n", ""},                           // a plinth
        {"PLINE\n0,0\n600,0\n600,450\n0,450\nC\n", ""},
        {"PLINE\n0,0\n300,0\n900,300\nC\n", ""},                 // a triangle
        {"PLINE\n0,0\n900,0\n900,300\n300,900\n0,900\nC\n", ""}, // a corner shelf
        {"PLINE\n0,0\n600,0\n600,1900\n0,400\nC\n", ""},         // a side under the roof
        {"PLINE\n0,0\n800,600\n800,1100\n0,500\nC\n", ""},       // a door under the stairs
        {"PLINE\n400,0\n800,0\n1200,400\n1200,800\n800,1200\n400,1200\n0,800\n0,400\nC\n", ""}, // an octagon
    };
    for (const auto& [drawn, told] : cases) {
        SCOPED_TRACE(drawn.toStdString());
        const QString said = run(drawn + "GeneralBd\n[通用板] 樣式=自定義外形 厚=18 OK\n$-1\n");
        EXPECT_EQ(said.contains("斜著畫"), !told.isEmpty()) << said.toStdString();
        EXPECT_TRUE(said.contains(told)) << said.toStdString();
    }
    run("GeneralBd\n[通用板] 樣式=方形 長=600 寬=450 厚=18 OK\n0,0\n" + seat);
    EXPECT_TRUE(run("ATTEDIT\n$-2\n<enter>\n[179] 1054=板樣式 修改\n[163] 1063=自定義外形 OK\n$-1\n[179] OK")
                    .contains(box.arg("742.5x742.5", "600x450")));
    EXPECT_TRUE(run("UCS\n3\n0,0,0\n4,3,0\n-3,4,0\nPLINE\n0,0\n300,0\n300,18\n0,18\nC\nUCS\nW\n"
                    "GeneralBd\n[通用板] 樣式=自定義截面形狀 OK\n$-1\n")
                    .contains("截面線是斜著畫的，清單按 250.8x194.4 開料。線先放平畫"));
}

// Duckbills are 62 deep: there is no room for two of them beside a corner of 30.
TEST_F(GeneralBoards, AChangeThatCannotBeBuiltIsToldOnceAndWhatHelps) {
    const QString duckbill = " 修改\n[板件封邊分段設計] 封邊樣式=鴨嘴形 ",
                  first = "封邊樣式 修改\n[封邊分段設計] 按邊分段 1001=段1" + duckbill;
    const struct {
        QString change;
        int faults, hints;
    } cases[] = {
        {first + "OK\n[封邊分段設計] 1001=段3" + duckbill + "OK\n[封邊分段設計] OK\n", 1, 1},
        {first + "終止點=4 OK\n[封邊分段設計] OK\n", 0, 0},
        {"寬(W) 修改\n[修改尺寸] 寬=50 OK\n", 1, 0},
    };
    run("GeneralBd\n[通用板] 樣式=方形四角倒圓 長=1600 寬=800 厚=25 平放 樣式數據\n"
        "[方形四角倒圓] 1512=30 1513=30 1514=30 1515=30 OK\n[通用板] OK\n0,0\n");
    for (const auto& [change, faults, hints] : cases) {
        SCOPED_TRACE(change.toStdString());
        const QString said = run("ATTEDIT\n$1\n<enter>\n[179] 1054=" + change + "[179] OK\n");
        EXPECT_EQ(said.count("無法生成 普通板"), faults) << said.toStdString();
        EXPECT_EQ(said.count("相鄰的邊合成一段"), hints);
    }
    // All the way round the corners have to be as wide as the band, and the user hears it.
    EXPECT_TRUE(
        run("ATTEDIT\n$1\n<enter>\n[179] 1054=封邊樣式 修改\n[封邊分段設計] 1001:1 封一圈 OK\n[179] OK\n")
            .contains("圓角 30 改為 61.8"));
}

TEST_F(GeneralBoards, ABandGoesRoundCornersOfTheWholeWidth) {
    const struct {
        const char* corners;
        double radii; // the sum of their squares
    } cases[] = {
        {"1512=0 1513=0 1514=450 1515=0", 450 * 450},
        {"1512=450 1513=0 1514=0 1515=0", 450 * 450},
        {"1512=0 1513=225 1514=225 1515=0", 2 * 225 * 225},
        {"1512=0 1513=300 1514=150 1515=0", 300 * 300 + 150 * 150},
    };
    const auto make = [](const char* corners, const char* band) {
        run(QString("GeneralBd\n[通用板] 樣式=方形四角倒圓 長=1600 寬=450 厚=30 平放 旋轉角=0 樣式數據\n"
                    "[方形四角倒圓] %1 OK\n[通用板] 封邊樣式\n[封邊分段設計] 封一圈 1001:1 修改\n"
                    "[板件封邊分段設計] 封邊樣式=%2 OK\n[封邊分段設計] OK\n[通用板] OK\n0,0\n")
                .arg(corners, band));
        return AcDbDatabase::working().lastEntity();
    };
    const std::pair<const char*, double> profiles[] = {
        {"鴨嘴形", 30}, {"鴨嘴形 屬性\n[鴨嘴形封邊] 與板厚同高=off H=40 OK\n[板件封邊分段設計]", 40}};
    for (const auto& [corners, radii] : cases) {
        SCOPED_TRACE(corners);
        EXPECT_NEAR(volumeOf(make(corners, "封邊線條")),
                    (1600 * 450 - radii * (1 - std::numbers::pi / 4)) * 30, 20);
        for (const auto& [profile, height] : profiles) {
            AcDbExtents extents;
            ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(make(corners, profile))->getGeomExtents(extents));
            EXPECT_NEAR(extents.maxPoint.x - extents.minPoint.x, 1600, 0.5);
            EXPECT_NEAR(extents.maxPoint.z - extents.minPoint.z, height, 0.01);
        }
    }
}
