#include "kivadd/boardshape/board_styles.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

namespace {

constexpr double kCurveArea = 300 * 200 - 100 * 50;

// A rectangle of 300 x 200 without a piece of 100 x 50 at its upper right corner, somewhere in the drawing.
struct DrawnStyles : testing::Test {
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId curve = drawing.append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{
            {{1000, 500}}, {{1300, 500}}, {{1300, 650}}, {{1200, 650}}, {{1200, 700}}, {{1000, 700}}},
        true));
    size_t before = drawing.entities().size();

    // Nothing that was made on the way stays behind.
    void TearDown() override { EXPECT_EQ(drawing.entities().size(), before); }

    double volume(const EntityList& entities) {
        return entities.size() == 1 ? dynamic_cast<const AcDb3dSolid&>(*entities[0]).volume() : 0;
    }
};

} // namespace

TEST_F(DrawnStyles, OutlineIsFittedToTheBoard) {
    BdSty_Random style;
    style.SetBoardDim(600, 400, 18);
    style.SetValue(curve, false);
    double area = 0, circumference = 0;
    style.GetAreaCircum(10, area, circumference, false);
    EXPECT_NEAR(area, 4 * kCurveArea / 1e6, 1e-9);
    EXPECT_NEAR(circumference, 2, 1e-9);
    style.GetAreaCircum(10, area, circumference, true);
    EXPECT_NEAR(area, (580 * 380 - 200 * 100) / 1e6, 1e-9);
    EXPECT_NEAR(circumference, 1.92, 1e-9);

    style.SetValue({}, false);
    style.GetAreaCircum(10, area, circumference, false);
    EXPECT_EQ(area, 0);
    EXPECT_EQ(circumference, 0);
}

TEST_F(DrawnStyles, SectionIsSweptAcrossTheBoard) {
    BdSty_RandomSect style;
    style.SetValue(curve, false);
    struct Case {
        bool sameSize, edge1;
        double L, W, H, volume;
    };
    const Case cases[] = {
        {false, true, 600, 400, 18, kCurveArea / 60000 * (600 - 6) * 18 * (400 - 4)},
        {false, false, 600, 400, 18, kCurveArea / 60000 * (400 - 4) * 18 * (600 - 6)},
        {true, true, 306, 400, 200, kCurveArea * (400 - 4)},
        {true, false, 600, 304, 200, kCurveArea * (600 - 6)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.sameSize << c.edge1);
        style.SameSize = c.sameSize;
        style.Edge1 = c.edge1;
        double L = 600, W = 400, H = 18;
        EXPECT_NEAR(volume(style.MakeBoard(L, W, H, {1, 2, 3, 4})), c.volume, 1e-3);
        EXPECT_NEAR(L, c.L, 1e-9);
        EXPECT_NEAR(W, c.W, 1e-9);
        EXPECT_NEAR(H, c.H, 1e-9);
    }
}

TEST_F(DrawnStyles, SectionTurnsWithItsFlags) {
    BdSty_RandomSect style;
    style.SetValue(curve, false);
    for (bool right : {false, true}) {
        for (bool up : {false, true}) {
            style.LeftRight = right;
            style.UpDown = up;
            auto section = style.GetSectionObjPtr(30, 20);
            ASSERT_TRUE(section);
            std::vector<AcGePoint2d> points;
            for (const auto& vertex : section->vertices)
                points.push_back(vertex.point);
            EXPECT_THAT(points, testing::Contains(AcGePoint2d(right ? 20 : 10, up ? 15 : 5)));
        }
    }
}

TEST_F(DrawnStyles, TurnedSectionBulgesTheSameWay) {
    BdSty_RandomSect style;
    style.drawn = Curve{
        OutlineShape{{{{0, 0}}, {{300, 0}}, {{300, 100}, kQuarterBulge}, {{200, 200}}, {{0, 200}}}, true}};
    for (int turned = 0; turned < 4; turned++) {
        SCOPED_TRACE(turned);
        style.LeftRight = turned & 1;
        style.UpDown = turned & 2;
        double L = 300, W = 400, H = 200;
        EXPECT_NEAR(volume(style.MakeBoard(L, W, H, {})), (50000 + 10000 * kPi / 4) * W, 1);
    }
}
