// Primitives as parts of the drawing, and what they do to boards.

#include "kivadd/model/board/board.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/kivadd/model/model_drawing.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/entity_sizes.h"

#include <numbers>

namespace {

constexpr double pi = std::numbers::pi;
// Volume of the board from makeBoard without any primitive, 4,320,000; the tests below add to it
// or subtract from it.
constexpr double kBoard = 600 * 400 * 18;

class Primitives : public Drawing {
protected:
    // Returns to the world coordinate system, since a test may have turned it and the next one
    // counts on world coordinates.
    ~Primitives() override { run("UCS\nW\n"); }

    // The three vectors give only directions; their length of 100 does not scale the board, whose
    // volume stays 600 × 400 × 18. A band other than 0 puts an edge band on the first segment.
    static AcDbObjectId makeBoard(int band = 0) {
        Board board;
        board.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
        board.sealEdge.segments[0].kind = band;
        EXPECT_TRUE(board.Rebuild());
        return board.id;
    }

    static AcDbObjectIdArray parts() { return AcDbDatabase::working().entities(); }
    static AcDbObjectId last() { return AcDbDatabase::working().lastEntity(); }
};

} // namespace

TEST_F(Primitives, StandInTheUsersCoordinateSystem) {
    // X runs along the world's Y, Y upwards: the height comes towards the viewer, along the world's X.
    run("UCS\n3\n1000,0,0\n1000,1,0\n1000,0,1\n");
    // Expected values are in world coordinates. The box from 10,20 to 110,70 with height 18 covers
    // 10 to 110 in Y, 20 to 70 in Z and 1000 to 1018 in X. The sphere of radius 15 has 4/3 · π ·
    // 3375 = 4500π, and its centre at height 30 lies at X 1030.
    const struct {
        const char* script;
        double volume;
        AcGePoint3d low, high;
    } cases[] = {
        {"Primitive_Box\n10,20\n110,70\n18\n", 90000, {1000, 10, 20}, {1018, 110, 70}},
        {"Primitive_Cylinder\n10,20,30\n25\n40\n", pi * 25 * 25 * 40, {1030, -15, -5}, {1070, 35, 45}},
        {"Primitive_Sphere\n10,20,30\n15\n", pi * 4500, {1015, -5, 5}, {1045, 25, 35}},
        {"RECTANG\n10,20\n110,70\nPrimitive_Extrude\n$-1\n18\n<enter>\n",
         90000,
         {1000, 10, 20},
         {1018, 110, 70}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.script);
        run(c.script);
        const Body body(last());
        EXPECT_NEAR(body.volume, c.volume, 1e-3);
        EXPECT_TRUE(body.extents.minPoint.isEqualTo(c.low, {1e-5, 1e-5}));
        EXPECT_TRUE(body.extents.maxPoint.isEqualTo(c.high, {1e-5, 1e-5}));
    }
    EXPECT_EQ(parts().size(), std::size(cases)); // the drawn line is part of its extrusion
}

TEST_F(Primitives, NothingIsMadeOfWhatHasNoBody) {
    run("LINE\n0,0\n100,0\n<enter>\nRECTANG\n0,0\n50,50\n");
    const AcDbObjectIdArray drawn = parts();
    // One refusal after another: a box whose second corner lies below and left of the first, a box
    // of height 0, a cylinder of radius 0, a cancelled sphere, an extrusion of the open line, one
    // of height 0 and one cancelled at its last question.
    run("Primitive_Box\n110,70\n10,20\n18\nPrimitive_Box\n10,20\n110,70\n0\nPrimitive_Cylinder\n0,0\n0\n5\n"
        "Primitive_Sphere\n0,0\n<esc>\nPrimitive_Extrude\n$1\n18\n<enter>\nPrimitive_Extrude\n$2\n0\n<enter>"
        "\n"
        "Primitive_Extrude\n$2\n18\n<esc>\n");
    EXPECT_EQ(parts(), drawn);
    // The rectangle was picked for extrusion twice, yet it must not have been moved to another
    // layer.
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(drawn[1])->layer(), "0");
}

TEST_F(Primitives, ChangeTheirSizesInTheAttributeEditor) {
    // Only the length of 200 is taken. The width of 0 and the height of -5 are refused, so 50 and
    // 18 remain.
    run("Primitive_Box\n0,0\n100,50\n18\nATTEDIT\n$-1\n[179] 1054=長度 1056\n[180] 1136=200 OK\n"
        "[179] 1054=寬度 1056\n[180] 1136=0 OK\n[179] 1054=高度 1056\n[180] 1136=-5 OK\n[179] OK\n");
    EXPECT_NEAR(volumeOf(last()), 200 * 50 * 18, 1e-3);
    run("RECTANG\n0,0\n100,100\nPrimitive_Extrude\n$-1\n10\n<enter>\nATTEDIT\n$-1\n[179] 1054=高度 1056\n"
        "[180] 1136=30 OK\n[179] 1054=拉伸角度 1056\n[180] 1136=45 OK\n[179] OK\n");
    // A taper of 45 degrees over a height of 30 draws each side in by 30, so the top is 40 by 40.
    // The frustum formula gives 30 / 3 · (10000 + 1600 + 4000) = 156,000.
    EXPECT_NEAR(volumeOf(last()), 10.0 * (100 * 100 + 40 * 40 + 100 * 40), 1e-3);
}

TEST_F(Primitives, ChangeABoardAndComeOutAgain) {
    const AcDbObjectId board = makeBoard();
    // Makes a cylinder, a 100 by 50 extrusion and a 10 by 10 one, all 18 high, as entities 2 to 4.
    // Subtracting them moves them into the board, which is then the only entity in the drawing.
    run("Primitive_Cylinder\n300,200,0\n25\n18\nRECTANG\n100,100\n200,150\nPrimitive_Extrude\n$-1\n18\n<"
        "enter>\n"
        "RECTANG\n500,300\n510,310\nPrimitive_Extrude\n$-1\n18\n<enter>\nBoardBoolSubtract\n$1\n$2 $3 $4\n");
    const double round = pi * 25 * 25 * 18;
    EXPECT_EQ(parts(), AcDbObjectIdArray{board});
    EXPECT_NEAR(volumeOf(board), kBoard - round - 90000 - 1800, 1e-3);

    // Neither a cancelled nor an empty choice takes anything out.
    run("BoardPrimitiveExtract\n$1\n<esc>\nBoardPrimitiveExtract\n$1\n<enter>\n");
    EXPECT_EQ(parts(), AcDbObjectIdArray{board});
    EXPECT_NEAR(volumeOf(board), kBoard - round - 90000 - 1800, 1e-3);

    run("BoardPrimitiveExtract\n$1\n$3\n");
    ASSERT_EQ(parts().size(), 2);
    EXPECT_NEAR(volumeOf(last()), 90000, 1e-3); // with its own line, not that of the other
    EXPECT_NEAR(volumeOf(board), kBoard - round - 1800, 1e-3);
    // The first undo puts the extrusion back into the board and the second reverses the
    // subtraction. The two runs that took nothing out leave no undo step between them.
    run("U\n");
    EXPECT_NEAR(volumeOf(board), kBoard - round - 90000 - 1800, 1e-3);
    run("U\n");
    EXPECT_EQ(parts().size(), 4);
    EXPECT_NEAR(volumeOf(board), kBoard, 1e-3);
}

TEST_F(Primitives, StayWhereTheyAreWhenNothingWouldBeLeft) {
    const AcDbObjectId board = makeBoard(kSealStrip);
    run("Primitive_Box\n-10,2,-10\n700,700\n100\n"); // the band alone would be left
    const AcDbObjectIdArray before = parts();
    run("BoardBoolSubtract\n$1\n$2\n");
    // The box covers everything from y = 2 upwards, so the subtraction is refused as a whole: both
    // entities stay, and the board can still be read.
    EXPECT_EQ(parts(), before);
    EXPECT_NEAR(volumeOf(board), kBoard, 1e-3);
    EXPECT_TRUE(Board().FromObjectId(board));
}

TEST_F(Primitives, WhatIsAddedTakesThePlaceOfBands) {
    const AcDbObjectId board = makeBoard(kSealStrip);
    // Half of the box, 100 by 50 by 18, sticks out beyond the banded edge at y = 0. Only that half
    // adds volume, and the outline grows from 400 to 450, while the message says that lists keep
    // the board's own size.
    const QString said = run("Primitive_Box\n100,-50,0\n200,50\n18\nBoardBoolUnite\n$1\n$2\n");
    EXPECT_NEAR(volumeOf(board), kBoard + 100 * 50 * 18, 1e-3);
    EXPECT_TRUE(said.contains("合并後的外形為 600 × 450 × 18，清單仍按板件尺寸 600 × 400 × 18"))
        << said.toStdString();
}

TEST_F(Primitives, ABoardMayKeepOnlyWhatTheyShare) {
    Board board;
    board.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
    KivPrimitive primitive;
    primitive.kind = KivPrimitive::Cylinder;
    primitive.operation = KivPrimitive::Intersect;
    // No position is given, so the cylinder stands on the board's corner and only a quarter of it
    // lies inside: π · 100² / 4 = 2500π, times the thickness of 18.
    primitive.radius = 100;
    board.AppendPrimitive(primitive);
    ASSERT_TRUE(board.Rebuild());
    EXPECT_NEAR(volumeOf(board.id), pi * 2500 * 18, 1e-3);
}

TEST_F(Primitives, GoWithTheirBoard) {
    for (const auto& [name, matrix] : userTransformations()) {
        SCOPED_TRACE(name);
        // Each transformation gets a new drawing, so that $1 is its board again; the load message
        // lets the application set itself up for it.
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        acrxEntryPoint(AcRx::kLoadDwgMsg, 0);
        const AcDbObjectId board = makeBoard();
        run("Primitive_Box\n550,350,0\n650,450\n30\nPLINE\n0,0\n60,0\n0,60\nC\nPrimitive_Extrude\n$-1\n12\n<"
            "enter>\n"
            "BoardBoolUnite\n$1\n$2\nBoardBoolSubtract\n$1\n$-1\n");
        // Only the entity is transformed. Reading it back and rebuilding must give the same body,
        // which shows that the primitives in its data followed too.
        AcDbObjectPointer<AcDbEntity>(board, AcDb::kForWrite)->transformBy(matrix);
        const Body before(board);

        Board read;
        ASSERT_TRUE(read.FromObjectId(board));
        ASSERT_TRUE(read.Rebuild());
        expectSame(Body(board), before);

        // As parts of their own they are still where they were.
        const AcDbObjectIdArray extracted = read.ExtractPrimitive();
        ASSERT_EQ(extracted.size(), 2);
        AcDbObjectPointer<AcDbEntity>(extracted[1], AcDb::kForWrite)->transformBy(matrix);
        const Body alone(extracted[1]);
        // The triangular prism has 60 · 60 / 2 · 12. It was scaled once within the board and once
        // more on its own, each time by the cube of the scale, hence the sixth power; a scale of 2
        // gives 64 times the volume.
        EXPECT_NEAR(alone.volume, 30 * 60 * 12 * std::pow(matrix.scale(), 6), 1e-3);
        KivPrimitive part;
        ASSERT_TRUE(part.FromObjectId(extracted[1]));
        ASSERT_TRUE(part.Rebuild());
        expectSame(Body(part.id), alone);
    }
}

TEST_F(Primitives, DamagedListsAreNoPrimitives) {
    run("Primitive_Sphere\n0,0\n10\n");
    // Taken before the loop, so that every copy is made from the sound list and not from the
    // damage written just before.
    const ResbufList list = AcDbObjectPointer<AcDbEntity>(last())->xData("KIV_FURPART");
    for (const ResbufList& damaged : damagedCopies(list)) {
        AcDbObjectPointer<AcDbEntity>(last(), AcDb::kForWrite)->setXData(damaged);
        EXPECT_FALSE(KivPrimitive().FromObjectId(last())) << testing::PrintToString(damaged);
    }
}
