#include "platform/editor/crossing_selection.h"

#include "platform/drawing/blocks.h"
#include "platform/solids/solids.h"
#include "tests/platform/editor/editor_test.h"

namespace {

// An L of 1000 by 1000 with arms 300 wide.
const std::vector<AcGePoint2d> kEll = {{0, 0}, {1000, 0}, {1000, 300}, {300, 300}, {300, 1000}, {0, 1000}};

class CrossingSelectionTest : public EditorTest {
protected:
    static AcDbObjectId addBox(const AcGeVector3d& centre, double length, double width, double degrees = 0) {
        auto solid = std::make_unique<AcDb3dSolid>();
        solid->createBox(length, width, 18);
        const AcDbObjectId block = drawing().addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(block, AcDb::kForWrite)->append(std::move(solid));
        auto reference = std::make_unique<AcDbBlockReference>(block, AcGePoint3d() + centre);
        reference->rotation = degrees / 360 * fullTurn;
        return drawing().append(std::move(reference));
    }
};

TEST_F(CrossingSelectionTest, TakesShapesAndNotTheirBoxes) {
    const struct {
        const char* what;
        AcDbObjectId entity;
        bool taken;
    } cases[] = {
        {"inside, high up", addBox({150, 150, 90000}, 100, 100), true},
        {"across an edge, below the floor", addBox({1000, 150, -700}, 100, 100), true},
        {"touching", addBox({350, 700, 0}, 100, 100), true},
        {"a hair away", addBox({350.01, 700, 0}, 100, 100), false},
        {"in the bend", addBox({700, 700, 0}, 500, 500), false},
        {"all around", addBox({500, 500, 0}, 9000, 9000), true},
        {"slanting past a corner", addBox({-200, -200, 0}, 2000, 18, -45), false},
    };
    const AcDbObjectIdArray found = selectCrossing(kEll);
    for (const auto& [what, entity, taken] : cases)
        EXPECT_EQ(std::ranges::count(found, entity), taken) << what;
}

TEST_F(CrossingSelectionTest, TakesLinesWhereTheyAreDrawnAndShown) {
    run("CIRCLE\n500,500\n2000\n"                 // around it
        "LINE\n100,100,0\n100,100,900\n<enter>\n" // upright in it
        "LINE\n-50,500\n350,500\n<enter>\n"       // through it
        "LAYER\nM\nHidden\n<enter>\nLINE\n10,10\n20,20\n<enter>\nLAYER\nS\n0\nF\nHidden\n<enter>\n");
    const AcDbObjectIdArray drawn = drawing().entities();
    ASSERT_EQ(drawn.size(), 4u) << printed.toStdString();
    EXPECT_EQ(selectCrossing(kEll), (AcDbObjectIdArray{drawn[1], drawn[2]}));
}

TEST_F(CrossingSelectionTest, FindsTheSameAmongManyOthers) {
    for (int i = 0; i < 300; ++i)
        addBox({3000.0 + 200 * i, 0, 0}, 100, 100);
    const AcDbObjectIdArray within = {addBox({100, 900, 2200}, 50, 50), addBox({900, 100, -600}, 50, 50)};
    EXPECT_EQ(selectCrossing(kEll), within);
}

} // namespace
