/*
 * Builds screens and checks the entities they consist of, layer by layer: how many there are, the
 * box they fill and the volume of the solids. Each test describes a screen by its layers and
 * rebuilds it; most of the expected heights follow from adding up kickboard, panels and gaps.
 * Pieces also checks that each solid it meets is sound.
 */
#include "platform/drawing/text_entities.h"
#include "tests/kivoffice/screens/model/built_screens.h"

namespace {

struct Expected {
    const char* layer;
    int count;
    AcGePoint3d min = {}, max = {};
    // Stays 0 for layers that hold no solids, and is then checked as well.
    double volume = 0;
};

class ScreenSolidsTest : public Installed {
protected:
    static void expectPieces(FoldScreen& screen, const std::vector<Expected>& all) {
        ASSERT_TRUE(screen.Rebuild());
        for (const Expected& expected : all) {
            SCOPED_TRACE(expected.layer);
            const Pieces pieces(screen.id, expected.layer);
            EXPECT_EQ(pieces.count, expected.count);
            EXPECT_NEAR(pieces.volume, expected.volume, 0.01);
            // Without pieces the box is empty and has no corners to compare.
            if (pieces.count == 0)
                continue;
            const AcDbExtents& box = pieces.box;
            EXPECT_TRUE(box.minPoint.isEqualTo(expected.min, {1e-5})) << testing::PrintToString(box.minPoint);
            EXPECT_TRUE(box.maxPoint.isEqualTo(expected.max, {1e-5})) << testing::PrintToString(box.maxPoint);
        }
    }
};

// A mitred solid holds its section times the way of the section's centre.
TEST_F(ScreenSolidsTest, TheRegularSeriesHasAConnectorRoundItsPanels) {
    FoldScreen screen;
    // Above a kickboard of 100 the layers end at 700, 1100 and 1300.
    standOnXAxis(screen, {ScrLay(600, ScrLay::Wood), ScrLay(400, ScrLay::Glass), ScrLay(200)});
    // The way of the connector's centre. It is 15 thick, so the uprights reach 1315 - 7.5 and the
    // top spans 1000 - 15. The decorative line, from 5 to 10, has the same centre.
    const double gate = 2 * 1307.5 + 985;
    // 18 by 45 without two corners of 6 by 6, whose centres lie 16 outside the path.
    const double cover = 810 * (3630 + 4 * 9) - 36 * (3630 + 4 * 16);
    // 42 by 50 without two outer corners of 1.5 and two inner ones of 5, round three corners.
    const auto frameWay = [](double outside) { return 360 + 890 + 320 + 889.9 + 6 * outside; };
    // Each pair of cut corners is two triangles: 1.5 * 1.5 = 2.25 and 5 * 5 = 25. The section lies
    // from 2 inside to 40 outside, so its centre is at 19, and the triangles' centres are a third
    // of their side from its faces, at 39.5 and -2 + 5 / 3. Three mitred corners with two sides
    // each make the factor 6.
    const double frame = 2100 * frameWay(19) - 2.25 * frameWay(39.5) - 25 * frameWay(-2 + 5 / 3.0);
    expectPieces(screen, {{"2d", 4, {0, -25, 0}, {1000, 25, 0}},
                          {"屏風踢腳板", 2, {15, -25, 0}, {985, 25, 100}},
                          {"屏風第1層", 2, {15, -25, 100}, {985, 25, 700}},
                          {"屏風第2層", 0},
                          {"屏風第3層", 2, {15, -25, 1100}, {985, 25, 1300}},
                          {"屏風玻璃", 2, {15, -20, 700}, {985, 20, 1100}},
                          {"屏風玻璃框", 1, {15, -25, 700}, {985, 25, 1100}, frame},
                          {"屏風連接件", 1, {0, -26, 0}, {1000, 26, 1315}, (15 * 52 - 2 * 5 * 25) * gate},
                          {"屏風裝飾線", 1, {5, -26, 0}, {995, 26, 1310}, 5 * 52 * gate},
                          {"屏風外蓋", 1, {-18, -22.5, 0}, {1018, 22.5, 1333}, cover}});

    const Pieces marks(screen.id, "屏風玻璃示意線"), grain(screen.id, "屏風木紋");
    EXPECT_EQ(marks.count, 3);
    // The two ends add up to twice the middle of the glass, which runs from 700 to 1100.
    EXPECT_NEAR(marks.box.minPoint.z + marks.box.maxPoint.z, 2 * 900, 1e-6);
    EXPECT_EQ(grain.count, 2);
    // The panel is 970 wide, so a grain laid out over 1000 shrinks by 0.97 and spans 73.2 to
    // 936.5.
    EXPECT_TRUE(grain.box.minPoint.isEqualTo({15 + 60 * 0.97, -25, 100}, {1e-5}));
    EXPECT_TRUE(grain.box.maxPoint.isEqualTo({15 + 950 * 0.97, 25, 700}, {1e-5}));
}

TEST_F(ScreenSolidsTest, TheFrameSeriesHasRailsAndFacesOfTheirOwn) {
    FoldScreen1 screen;
    screen.H = 40;
    screen.bdDist = 14;
    screen.innerCoverThick = 30;
    screen.glassFrameThick = 2;
    standOnXAxis(screen, {ScrLay(500), ScrLay(500), ScrLay(500, ScrLay::Glass)});
    screen.segments[0].side2 = {ScrLay(500, ScrLay::Empty), ScrLay(300, ScrLay::Glass), ScrLay(100)};
    // The top rail is 42 deep and goes over both faces, while the rails between panels are 13
    // deep. They are 30 high about the middle of a gap of 14: the first gap, 630 to 644, has a
    // rail from 622 to 652.
    const double top = 30 * 42 - 2 * 100, between = 30 * 13 - 100;
    expectPieces(screen, {{"屏風踢腳板", 1, {0, -20, 25}, {1000, -20, 130}},
                          {"屏風第1層", 1, {0, -20, 130}, {1000, -20, 630}},
                          {"屏風第2層", 1, {0, -20, 644}, {1000, -20, 1144}},
                          {"屏風第3層", 1, {0, 20, 958}, {1000, 20, 1058}},
                          {"屏風玻璃", 4, {0, -15, 644}, {1000, 15, 1658}},
                          {"屏風玻璃框", 0},
                          {"屏風級板飾軌", 4, {0, -21, 622}, {1000, 21, 1688}, 1000 * (top + 3 * between)}});
}

TEST_F(ScreenSolidsTest, AFrameStaysBehindThePanelOfTheOtherFace) {
    for (const bool glassOnFace1 : {true, false}) {
        FoldScreen1 screen;
        standOnXAxis(screen, {ScrLay(1000), ScrLay(500)});
        ScrSegment& segment = screen.segments[0];
        (glassOnFace1 ? segment.side1 : segment.side2)[1].kind = ScrLay::Glass;
        ASSERT_TRUE(screen.Rebuild());
        const Pieces frame(screen.id, "屏風玻璃框"), marks(screen.id, "屏風玻璃示意線");
        // The frame stands 5 out from the face with the glass, but ends at 24 on the other, 1
        // behind the panel's surface at 25.
        EXPECT_NEAR(frame.box.minPoint.y, glassOnFace1 ? -30 : -24, 1e-6);
        EXPECT_NEAR(frame.box.maxPoint.y, glassOnFace1 ? 24 : 30, 1e-6);
        EXPECT_EQ(marks.count, 3);
    }
}

TEST_F(ScreenSolidsTest, WhatHasNoRoomIsLeftOut) {
    FoldScreen1 screen; // without a gap between its panels and without a top rail
    standOnXAxis(screen, {ScrLay(1000), ScrLay(70, ScrLay::Glass)});
    expectPieces(screen,
                 {{"屏風級板飾軌", 0}, {"屏風玻璃框", 0}, {"屏風玻璃", 2, {0, -25, 1130}, {1000, 25, 1200}}});
}

TEST_F(ScreenSolidsTest, AScreenAbove2000IsAPartitionWall) {
    // A height of exactly 2000 still counts as a screen. The other 135 are what the screen has
    // besides its panel.
    for (const double height : {2000.0, 2000.5}) {
        FoldScreen screen;
        standOnXAxis(screen, {ScrLay(height - 135)});
        ASSERT_TRUE(screen.Rebuild());
        EXPECT_EQ(Pieces(screen.id, height > 2000 ? "高隔間第1層" : "屏風第1層").count, 2);
    }
}

TEST_F(ScreenSolidsTest, FacesLookOutwards) {
    FoldScreen screen;
    standOnXAxis(screen, {ScrLay(500), ScrLay(500, ScrLay::Glass)});
    ASSERT_TRUE(screen.Rebuild());
    int faces = 0;
    for (AcDbObjectId id : kiv_RetrieveBlock(screen.id)) {
        if (const AcDbObjectPointer<AcDbFace> face(id); face) {
            const AcGePoint3d* corner = face->vertices;
            // The product of two edges is the face's normal. Its Y has the same sign as the
            // corner's Y if the face looks away from the middle of the screen.
            EXPECT_GT((corner[1] - corner[0]).crossProduct(corner[2] - corner[1]).y * corner[0].y, 0);
            ++faces;
        }
    }
    // Makes sure that the loop did meet faces, since it would pass without any.
    EXPECT_EQ(faces, 6);
}

// Whichever length the last chord before a step has, and however narrow a dip is.
TEST_F(ScreenSolidsTest, TheCoverStaysSoundAndUprightOverStepsOnAnArc) {
    // The half circle of radius 2000 is divided into 16 chords, so the widths below end a rest
    // beyond a whole chord, and the dip is 20 wider than the rest.
    const double chord = 2000 * std::numbers::pi / 16;
    for (const double rest : {0.5, 1.5, 10.0, 30.0, 200.0}) {
        SCOPED_TRACE(rest);
        FoldScreen screen;
        screen.InitUnitsData(drawOutline({{{2000, 0}, 1}, {{-2000, 0}}}));
        screen.segments = {
            {2 * chord + rest, 900}, {chord + rest, 1500}, {rest + 20, 600}, {chord + rest, 1500}};
        screen.segments[1].side1 = {ScrLay(500), ScrLay(500, ScrLay::Glass), ScrLay(500, ScrLay::Glass)};
        screen.segNumPerDir = {4};
        ASSERT_TRUE(screen.Rebuild());
        const Pieces cover(screen.id, "屏風外蓋");
        EXPECT_EQ(cover.count, 1);
        // The tallest segments are 1500, to which the screen adds 133, as in the regular series
        // above, where 1200 gives 1333.
        EXPECT_NEAR(cover.box.maxPoint.z, 1633, 0.1);
        EXPECT_EQ(Pieces(screen.id, "屏風玻璃框").count, 2);
    }
}

} // namespace
