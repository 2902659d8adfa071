/*
 * Places accessories on boards and resizes or swaps cabinet units through the real commands, then
 * checks the drawing itself. The helpers build a worktop or a unit and return its id, pick turns
 * an id into an answer, and lastBox and listOf read back where the result lies and how much
 * material the board has left. Many checks look at the last entity of the working drawing, so the
 * order in which things are drawn matters.
 */
#include "kivcabinet/accessories/placing.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "platform/drawing/blocks.h"
#include "tests/support/describe.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

struct Placing : Installed {
    // Some tests switch parameters off, and these would otherwise stay off for the tests that
    // follow.
    ~Placing() override { systemParameters() = {}; }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static QString pick(AcDbObjectId entity) { return "$#" + entity.handle() + '\n'; }

    // 2000 x 600, with its face 800 above the floor; its front runs along Y, and the wall lies towards -X.
    static AcDbObjectId addWorktop() {
        return kiv_MakeBoard("台面板", 2000, 600, 30, {5000, 1000, 770}, {5000, 1100, 770}, {4900, 1000, 770},
                             {5000, 1000, 870}, 0);
    }
    static QString sinkInto(AcDbObjectId board) {
        return "CabAsseFix\n[智能定位配件] 圖形=水槽.dwg OK\n" + pick(board);
    }

    // 600 x 550 x 1005, turned by a quarter.
    AcDbObjectId addUnit() const {
        // The scales give the sizes: the drawing is 800 wide and 670 high, so 0.75 makes 600 and
        // 1.5 makes 1005. After the quarter turn the width runs along Y and the depth towards -X.
        run("INSERT\n" + path("LIB/家具設計圖庫/櫥柜/雙門地柜800.dwg") +
            "\n100,200,115\nXYZ\n0.75\n1\n1.5\n90");
        return drawing().lastEntity();
    }
    static QString swap(AcDbObjectId unit, const QString& file = "雙門吊柜800.dwg") {
        return run("ChangeCabUnit\n" + pick(unit) + "[櫥柜] 圖形=" + file + " OK");
    }

    static std::string textOf(const AcGePoint3d& p) {
        // Adding 0.0 turns the minus zero that rounding -0.3 gives into a plain zero.
        const auto number = [](double value) { return kiv_FtoS(std::round(value) + 0.0, 0); };
        return QString("%1,%2,%3").arg(number(p.x), number(p.y), number(p.z)).toStdString();
    }
    // Two opposite corners of the box that the sizes of the drawing's last entity describe.
    static std::string lastBox() {
        AcGePoint3d size;
        if (!kiv_GetDwgDimByAttdef(drawing().lastEntity(), size.x, size.y, size.z))
            return "none";
        const AcGeMatrix3d place = kiv_GetBlockTransformMatrix(drawing().lastEntity());
        // The sizes are those of the block itself, so they go through its transform. With a turned
        // or mirrored block the second corner can therefore have the smaller coordinates.
        return textOf(place.origin()) + ' ' + textOf(place * size);
    }
    static std::string listOf(AcDbObjectId entity) { return run("LIST\n" + pick(entity)).toStdString(); }
};

TEST_F(Placing, WhatReachesOverTheEdgeIsPlacedAndSaid) {
    const AcDbObjectId worktop = addWorktop();
    // The place is the middle of the 500 x 400 accessory, measured along the board and from its
    // front. At 1000,100 it reaches 100 past the front edge, and at 1900,300 it ends at 2150 on a
    // board of 2000.
    for (const auto& [place, reachesOver] :
         {std::pair("1000,100", true), {"1900,300", true}, {"1000,300", false}}) {
        EXPECT_EQ(run(sinkInto(worktop) + "500\n400\n" + place).contains("超出了安裝板"), reachesOver);
        EXPECT_EQ(drawing().entities().size(), 2u);
        run("U");
    }
}

TEST_F(Placing, ASinkIsLaidIntoTheWorktopAndOneUndoTakesBothBack) {
    const AcDbObjectId worktop = addWorktop();
    // A moved and turned user coordinate system must not affect where the sink lands.
    run("UCS\n3\n100,200,300\n@1,2,0\n@0,0,1");
    run(sinkInto(worktop) + "500\n<enter>\n~9,9\n~1000,300\n1000,300");
    EXPECT_EQ(lastBox(), "4900,1750,800 4500,2250,980");
    EXPECT_TRUE(kiv_IsLibDwg(drawing().lastEntity()));
    // The board has 2000 x 600 x 30 = 36000000, and the opening takes away 500 x 400 x 30 =
    // 6000000.
    EXPECT_THAT(listOf(worktop), HasSubstr("volume 30000000"));
    EXPECT_THAT(listOf(worktop), HasSubstr("extents 4500,1750,800 4900,2250,800"));
    run("U");
    EXPECT_EQ(drawing().entities(), AcDbObjectIdArray{worktop});
    EXPECT_THAT(listOf(worktop), HasSubstr("volume 36000000"));
}

TEST_F(Placing, OnAMirroredWorktopTheTapStillStandsUpAtTheWall) {
    run("MIRROR\n" + pick(addWorktop()) + "0,0\n1,0\nYes");
    const AcDbObjectId worktop = drawing().lastEntity();
    run(sinkInto(worktop) + "<enter>\n<enter>\n900,300"); // from the left end
    // The mirrored board runs from Y -3000 to -1000. Counted from its left end at -3000, 900 puts
    // the middle at -2100, and the 700 of the default width reach from -2450 to -1750.
    EXPECT_EQ(lastBox(), "4900,-2450,800 4500,-1750,980");
    EXPECT_THAT(listOf(worktop), HasSubstr("volume 27600000"));
}

TEST_F(Placing, CancellingOrASizeOfNothingLeavesTheDrawingAlone) {
    const AcDbObjectId worktop = addWorktop(), unit = addUnit();
    const auto before = describe(drawing());
    // Besides cancelling and zero sizes, these cover picking the wrong kind of entity and
    // confirming sizes that are already there. Each script runs on the drawing the previous one
    // left, so one that changed anything would also fail the comparisons after it.
    for (const QString& script :
         {sinkInto(worktop) + "<esc>", sinkInto(worktop) + "500\n0",
          sinkInto(worktop) + "500\n300\n~5,5\n<esc>", sinkInto(unit),
          "ModCabDim\n" + pick(unit) + "500\n500\n<esc>", "ModCabDim\n" + pick(unit) + "500\n0\n500",
          "ModCabDim\n" + pick(unit) + "<enter>\n<enter>\n<enter>", "ModCabDim\n" + pick(worktop),
          "ChangeCabUnit\n" + pick(unit) + "[櫥柜] Cancel", QString("AttdefForCab\n1\n2\n3\n<esc>")}) {
        run(script);
        EXPECT_EQ(describe(drawing()), before) << script.toStdString();
    }
}

TEST_F(Placing, OnAnUprightBoardAnAccessoryStandsWithoutAnOpening) {
    const AcDbObjectId door =
        kiv_MakeBoard("門板", 800, 600, 18, {}, {100, 0, 0}, {0, 0, 100}, {0, -100, 0}, 0);
    // The volume below is still the full 800 x 600 x 18. The accessory starts on the front face at
    // Y -18 and stands out 180 from it.
    run(sinkInto(door) + "<enter>\n<enter>\n400,300");
    EXPECT_EQ(lastBox(), "50,-18,100 750,-198,500");
    EXPECT_THAT(listOf(door), HasSubstr("volume 8640000"));
}

TEST_F(Placing, TheOpeningCanBeCutLater) {
    // With this off the accessory is placed and the user is told that no opening was made. The
    // later command finds the accessory on the board and cuts the same 700 x 400.
    systemParameters().Cabasse_Autohole = false;
    const AcDbObjectId worktop = addWorktop();
    EXPECT_THAT(run(sinkInto(worktop) + "<enter>\n<enter>\n1000,300").toStdString(), HasSubstr("沒有開孔"));
    EXPECT_THAT(listOf(worktop), HasSubstr("volume 36000000"));
    run("CabAsseHole\n$-1\n" + pick(worktop));
    EXPECT_THAT(listOf(worktop), HasSubstr("volume 27600000"));
}

TEST_F(Placing, TheLibraryHandsOverAccessoriesOnly) {
    systemParameters().Cabasse_Fix = false;
    run("NEW\nLIBINSERT\n櫥柜\\智能定位配件\\爐具\n100,200,800\n90");
    EXPECT_EQ(lastBox(), "100,200,800 -260,860,845");
    EXPECT_TRUE(kiv_IsLibDwg(drawing().lastEntity()));
    // The program type is looked at before the drawing: another type is left to others even though
    // the file doesn't exist, while the right type with a missing file inserts nothing.
    EXPECT_EQ(InsertCabAsseFromLib({"DWGNAME|gone", "PROGTYPE|INSERT2D"}), LibraryInsert::OtherType);
    EXPECT_EQ(InsertCabAsseFromLib({"DWGNAME|gone", "PROGTYPE|CabAsseFix"}), LibraryInsert::NothingInserted);
}

TEST_F(Placing, AUnitIsResizedAndSwappedInItsPlaceAlsoWhenMirrored) {
    // Only the answered sizes change: the width becomes 900 and the height 700, while Enter keeps
    // the depth of 550. The swap after it takes over all three.
    const QString said = run("ModCabDim\n" + pick(addUnit()) + "900\n<enter>\n700");
    EXPECT_THAT(said.toStdString(), HasSubstr("寬度<600>"));
    EXPECT_EQ(lastBox(), "100,200,115 -450,1100,815");
    swap(drawing().lastEntity());
    EXPECT_EQ(lastBox(), "100,200,115 -450,1100,815");

    run("MIRROR\n$1\n0,0\n1,0\nYes\nModCabDim\n$1\n500\n<enter>\n<enter>");
    EXPECT_EQ(lastBox(), "100,-200,115 -450,-700,815");
    // Now the new unit keeps its own 800 x 380 x 670, but still takes the corner, turn and
    // mirroring of the old one.
    systemParameters().Cabasse_ModSize = false;
    swap(drawing().lastEntity());
    EXPECT_EQ(lastBox(), "100,-200,115 -280,-1000,785");
    EXPECT_EQ(drawing().entities().size(), 1);
    EXPECT_FALSE(kiv_IsLibDwg(drawing().lastEntity()));
}

TEST_F(Placing, AUnitFromTheLibraryIsSwappedForOneOfItsOwnHeight) {
    const AcDbObjectId unit = addUnit();
    // This record marks the unit as one from the library. Its width and depth still pass to the
    // new unit, but the height becomes the new one's own 670 instead of 1005.
    kiv_WriteLibDwgXdata(unit, {"DWGNAME|$:\\LIB\\家具設計圖庫\\櫥柜\\雙門地柜800"});
    swap(unit);
    EXPECT_EQ(lastBox(), "100,200,115 -450,800,785");
    QString model;
    EXPECT_TRUE(kiv_GetLibDwgBlockName(drawing().lastEntity(), model));
    EXPECT_EQ(model, "雙門吊柜800");
}

TEST_F(Placing, AUnitStaysWhenTheOtherHasNoUsableSize) {
    // Saves a model with a depth of 0 into the library folder and then starts a new drawing, so
    // the unit to be swapped is alone in it.
    run("AttdefForCab\n600\n0\n700\n0,0\nSAVEAS\n" + path("LIB/家具設計圖庫/櫥柜/flat.dwg") + "\nNEW");
    const AcDbObjectId unit = addUnit();
    EXPECT_THAT(swap(unit, "flat.dwg").toStdString(), HasSubstr("此模型沒有給定"));
    EXPECT_EQ(drawing().entities(), AcDbObjectIdArray{unit});
}

TEST_F(Placing, TheSectionViewSaysThatItIsMissing) {
    EXPECT_THAT(run("CutawayView").toStdString(), HasSubstr("沒有安裝剖視圖"));
}

} // namespace
