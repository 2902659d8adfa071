/*
 * Picks office parts by kind out of a mixed drawing, and switches a screen between its mark in
 * plan and its solids. The first test draws one part of several kinds and asks for each kind in
 * turn; the second follows the block that the screen shows through the commands and an undo.
 */
#include "kivoffice/screens/selection/office_parts.h"

#include "kivoffice/screens/columns/column_placing.h"
#include "platform/editor/selection.h"
#include "tests/kivoffice/screens/runs/drawn_runs.h"

namespace {

using OfficeParts = Installed;

TEST_F(OfficeParts, AKindOfScreenStandsForItselfAndTheUnitScreensForAllThatDerive) {
    run("GeneralBd\n[162] OK\n0,0,0");
    const AcDbObjectId regular = drawStraightRun({0, 0}, {1, 0}, {{1000, 1200}}),
                       frame = drawStraightRun<FoldScreen1>({0, 0}, {1, 0}, {{1000, 1200}});
    run("FoldScr2\n[521] 1275=619 OK\n0,0\n1000,0\n<enter>\n[384] OK\n[message] yes");
    const AcDbObjectId unit = selectAll({}).back();
    AcDbObjectId column;
    AcGePoint3d next;
    ASSERT_TRUE(kiv_FsFix_AutoL({}, {1000, 0, 0}, "619", FsClmType::Straight, false, 0, 0, next, column));

    // The place in the array is the kind that is asked for. The unit answers to two kinds, and the
    // two empty places must find nothing. The call replaces what ids held before, so the regular
    // run put in first must not remain.
    const AcDbObjectIdArray byKind[] = {{}, {regular}, {frame}, {unit}, {column}, {unit}, {}};
    for (int kind = 0; kind < int(std::size(byKind)); ++kind) {
        AcDbObjectIdArray ids = {regular};
        EXPECT_EQ(kiv_Office_ssgetPart(ids, KivOffice::ssgetType(kind), true, {}), !byKind[kind].empty());
        EXPECT_EQ(ids, byKind[kind]) << kind;
    }
}

TEST_F(OfficeParts, ScreensBecomeMarksInPlanAndSolidsAgain) {
    const AcDbObjectId screen = drawStraightRun({0, 0}, {1, 0}, {{1000, 1200}});
    const auto shown = [&] { return AcDbObjectPointer<AcDbBlockReference>(screen)->block; };
    const auto height = [&] {
        AcDbExtents box;
        AcDbObjectPointer<AcDbEntity>(screen)->getGeomExtents(box);
        return qRound(box.maxPoint.z);
    };
    // A screen that already has solids keeps its very block, while the change to a mark erases it.
    // Back in solids the height is 1200 + 145 - 3 = 1342.
    const AcDbObjectId built = shown();
    run("Product2dTo3d\nall");
    EXPECT_EQ(shown(), built);
    run("Product3dTo2d\nall");
    EXPECT_EQ(height(), 0);
    EXPECT_TRUE(built.isErased());
    run("Product2dTo3d\nall");
    EXPECT_EQ(height(), 1345 - 3); // the cover is a tenth thinner than its room
    run("U");
    EXPECT_EQ(height(), 0);
}

} // namespace
