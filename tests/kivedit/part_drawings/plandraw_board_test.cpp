/*
 * Checks flat part drawings, which are polylines that carry a list in extended data and may name a
 * solid board as their source. The tests build boards and outlines with the helpers, run commands
 * on them and open them again by their place in the drawing. The link to the source runs through
 * nearly everything here: materials are read from that board and given to it, and the link has to
 * survive files, copies and insertion into another drawing. Places shift when something is erased,
 * so the same number may mean another entity later in a test.
 */
#include "kivadd/model/part_factory.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;

// In the stored list these values stand in another order: class, material, count, name, code,
// price, size and unit.
const tagDetailItem kHandle{"LS-1", "拉手", "96", "個", 2, "鋁", 3.5, "FURHandle"};
const tagDetailItem kGlass{"BL", "玻璃", "300x200", "塊", 1, {}, 12, {}};

struct PartDrawings : Installed {
    PartDrawings() { run("NEW"); }

    // Places count from 1, like $1 in the scripts, and at() rejects a place that doesn't exist.
    static AcDbObjectId entity(int place) { return AcDbDatabase::working().entities().at(place - 1); }
    static std::unique_ptr<PlandrawBoard> outline(int place) { return openAs<PlandrawBoard>(entity(place)); }
    // Gives the code of the first material, or an empty text for a board without any. The entity
    // must open as a board.
    static std::string materialOf(int place) {
        const auto board = openAs<FurnitureBoard>(entity(place));
        return board->boardMats.empty() ? "" : board->boardMats.front().code.toStdString();
    }
    static ResbufList listOf(AcDbObjectId id) {
        return AcDbObjectPointer<AcDbEntity>(id)->xData("KIV_FURPART");
    }
};

TEST_F(PartDrawings, ItsListIsAsOtherProgramsWriteItAndSurvivesAFile) {
    const AcDbObjectId source = addSolidBoard({});
    const ResbufList list = listOf(addPartDrawing({.name = "側板"}, source, {kHandle}));
    const ResbufList own{{1000, "PlandrawBoard"},
                         {1070, 1},
                         {1042, 600},
                         {1042, 400},
                         {1042, 18},
                         {1011, AcGePoint3d{}},
                         {1011, AcGePoint3d{600, 0, 0}},
                         {1011, AcGePoint3d{0, 400, 0}},
                         {1011, AcGePoint3d{0, 0, 18}},
                         {1000, source.handle()},
                         {1070, 1},
                         {1000, "FURHandle"},
                         {1000, "鋁"},
                         {1070, 2},
                         {1000, "拉手"},
                         {1000, "LS-1"},
                         {1040, 3.5},
                         {1000, "96"},
                         {1000, "個"},
                         {1070, 0}};
    // Compared from the end, because the entries that come before this class's own part aren't
    // listed above.
    EXPECT_TRUE(std::equal(own.rbegin(), own.rend(), list.rbegin()));

    run("SAVEAS\n" + path("a.dxf") + "\nNEW\nOPEN\n" + path("a.dxf"));
    ASSERT_TRUE(outline(2));
    EXPECT_EQ(outline(2)->sourceBoard, entity(1));
    // The whole list must come back unchanged, including the handle of the source.
    EXPECT_EQ(outline(2)->PrepareXData(), list);

    ResbufList cut = list;
    // Takes away "96", "個" and the final count 0. A list that ends inside a fitting must not open
    // as a part.
    cut.erase(cut.end() - 3, cut.end());
    AcDbObjectPointer<AcDbEntity>(entity(2), AcDb::kForWrite)->setXData(cut);
    EXPECT_FALSE(outline(2));
}

TEST_F(PartDrawings, MaterialsFollowTheSolidBoardWhileThereIsOne) {
    // The solid is made first, as an argument, and so has place 1. Its PB hides the outline's own
    // MDF until it is erased; then the outline moves up to place 1.
    addPartDrawing({.layers = {fibreboard()}}, addSolidBoard({}));
    EXPECT_EQ(materialOf(2), "PB");
    run("ERASE\n$1");
    EXPECT_EQ(materialOf(1), "MDF");

    // Outlines that name each other keep their own.
    addPartDrawing({}, entity(1));
    // Now each is the source of the other. Looking for the material must end there and not go
    // round in circles.
    const auto first = outline(1);
    first->sourceBoard = entity(2);
    first->Rebuild();
    EXPECT_EQ(materialOf(1) + materialOf(2), "MDFPB");
}

// The source is stored as a text, not as a handle entry that the drawing program would translate,
// so a handle alone doesn't prove that it is the right board.
TEST_F(PartDrawings, AnOutlineFromAnotherDrawingNamesItsOwnBoardOrNone) {
    addPartDrawing({.layers = {veneer()}}, addSolidBoard({.layers = {fibreboard()}}));
    run("SAVEAS\n" + path("both.dxf"));
    // Takes the outline without its board, and does so before NEW replaces the drawing.
    const auto alone = AcDbDatabase::working().wblock({entity(2)}, {});

    run("NEW");
    addSolidBoard({}); // has the handle that the source had
    AcDbDatabase::working().insertExploded(*alone, {});
    // VO is the outline's own material. PB would mean that it had taken the unrelated board for
    // its source.
    EXPECT_EQ(materialOf(2), "VO");
    // This time board and outline come together and get places 3 and 4 when the block is exploded,
    // so the link must lead to the new board. A copy of the outline alone keeps that link.
    run("INSERT\n" + path("both.dxf") + "\n0,0\n1\n1\n0\nEXPLODE\n$3");
    EXPECT_EQ(outline(4)->sourceBoard, entity(3));
    run("COPY\n$4\n0,0\n0,1000");
    EXPECT_EQ(outline(5)->sourceBoard, entity(3));
}

TEST_F(PartDrawings, AMaterialGivenToTheOutlineGoesToItsBoard) {
    addPartDrawing({.layers = {}}, addSolidBoard({.layers = {}}));
    const QString wizard = "ATTEDIT\n$2\n[179] 1054=材料 修改\n[CMatStep1] 1010\n"
                           "[154] 1060=纖維板 1141=中密度纖維板|18 OK\n[CMatStep1] Next\n";
    // Cancel in the second step drops the choice, even though the outer dialog is closed with OK.
    run(wizard + "[CMatStep2] Cancel\n[179] OK");
    EXPECT_EQ(materialOf(1), "");
    run(wizard + "[CMatStep2] Finish\n[179] OK");
    EXPECT_EQ(materialOf(1) + materialOf(2), "MDFMDF");
    // One undo must take the material from both, since the change to the board belongs to the same
    // command.
    run("U");
    EXPECT_EQ(materialOf(1) + materialOf(2), "");
}

TEST_F(PartDrawings, NumberMaterialAndAttachedPartsAreCopiedToOtherOutlinesOnly) {
    addPartDrawing({.code = "A1", .layers = {fibreboard()}}, {}, {kHandle}, {kGlass});
    // The solid is created before its outline, so the places are 2 for the solid and 3 for the
    // outline. The last solid has place 4.
    addPartDrawing({.code = "A2"}, addSolidBoard({}));
    addSolidBoard({.code = "A3"});
    // The outline takes over A1 and nothing else. The solid at place 4 is picked too but keeps A3.
    run("ATTEDIT\n$1\n[179] 1054=零件代號 復制\n$3 $4\n[179] OK");
    EXPECT_EQ(outline(3)->partNo + openAs<Board>(entity(4))->partNo, "A1A3");
    EXPECT_TRUE(outline(3)->attachedFittings.empty());
    EXPECT_EQ(materialOf(3), "PB");

    run("ATTEDIT\n$1\n[179] 1054=材料,附加配件 復制\n$3 $4\n[179] OK");
    // The material copied to the outline at place 3 goes on to its source at place 2. The solid at
    // place 4 stays PB.
    EXPECT_EQ(materialOf(2) + materialOf(3) + materialOf(4), "MDFMDFPB");
    EXPECT_EQ(outline(3)->attachedFittings.at(0).name + outline(3)->attachedPurchases.at(0).name, "拉手玻璃");
}

// With two handles, the first deletion still leaves 有 in the list of properties; only the second
// turns it into 無.
TEST_F(PartDrawings, AttachedPartsAreEditedInTheirDialog) {
    addPartDrawing({}, {}, {kHandle, kHandle});
    const auto afterDeleting = [] {
        return run("ATTEDIT\n$1\n[179] 1054=附加配件 修改\n[617] 配件:1 刪除\n[message] yes\n[617] OK\n"
                   "[179] 1054? OK")
            .toStdString();
    };
    EXPECT_THAT(afterDeleting(), HasSubstr("附加配件 | 有"));
    EXPECT_EQ(outline(1)->attachedFittings.size(), 1u);
    EXPECT_THAT(afterDeleting(), HasSubstr("附加配件 | 無"));
}

TEST_F(PartDrawings, AreaAndCircumferenceFollowTheArcs) {
    addPartDrawing({.at = {5000, 3000, 0}});
    // Bulge 1 makes a half circle of the 400 mm side, with a radius of 200. The area grows by
    // 0.0628 to 0.3028 square metres, and the circumference is 2 - 0.4 + 0.6283 = 2.2283 metres.
    AcDbObjectPointer<AcDbPolyline>(entity(1), AcDb::kForWrite)->vertices[1].bulge = 1;
    run("MIRROR\n$1\n0,0\n0,1\nN");
    for (int place : {1, 2}) {
        double area = 0, circumference = 0;
        ASSERT_TRUE(outline(place)->GetAreaCircum(area, circumference));
        EXPECT_NEAR(area, 0.24 + kPi * 0.2 * 0.2 / 2, 0.001);
        EXPECT_NEAR(circumference, 1.6 + kPi * 0.2, 0.001);
        // The bound area is that of the 600 x 400 rectangle and leaves out the arc.
        EXPECT_DOUBLE_EQ(outline(place)->CaculateBoundArea(), 0.24);
    }
    // Measuring must leave no helper entities behind: only the outline and its mirror image are
    // there.
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 2u);
}

TEST_F(PartDrawings, WhatIsNoPolylineOpensButIsNeitherEditedNorListed) {
    const ResbufList list = listOf(addPartDrawing({}));
    run("ERASE\n$1\nLINE\n0,0\n9,9\n<enter>");
    AcDbObjectPointer<AcDbEntity>(entity(1), AcDb::kForWrite)->setXData(list);
    // Both start at 1 to show that a failed measurement sets them to 0.
    double area = 1, circumference = 1;
    EXPECT_FALSE(outline(1)->GetAreaCircum(area, circumference));
    EXPECT_EQ(area + circumference, 0);
    run("ATTEDIT\n$1\nMatList\n[253] 2d OK\nERASE\n$1"); // a dialog would take the next line for a wrong
                                                         // answer
    EXPECT_TRUE(AcDbDatabase::working().entities().empty());
}

// For 2d the script has no pick, for 3d it needs "all". The edge band of the outline doesn't count
// as a base or face material, so the outline is still reported, and highlighted.
TEST_F(PartDrawings, TheMaterialCheckTakesThemAllWithoutPicking) {
    addSolidBoard({.name = "體", .layers = {}});
    addPartDrawing({.name = "圖", .code = "1", .layers = {}, .bands = {tape(0, 0)}});
    EXPECT_THAT(run("CheckMat\n[253] 2d OK").toStdString(),
                AllOf(HasSubstr("圖 1 沒有指定基材與面材"), Not(HasSubstr("體"))));
    EXPECT_THAT(AcDbDatabase::working().highlightedEntities(), testing::ElementsAre(entity(2)));
    EXPECT_THAT(run("CheckMat\n[253] 3d OK\nall").toStdString(),
                AllOf(HasSubstr("體"), Not(HasSubstr("圖 1"))));
}

} // namespace
