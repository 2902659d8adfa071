#include "kivadd/shell/drawing/layers.h"
#include "kivedit/tools/view/hiding.h"
#include "kivhardware/model/hardware.h"
#include "platform/editor/selection.h"
#include "tests/kivedit/tools/placed_cabinet.h"
#include "tests/support/person.h"

namespace {

struct Hiding : PlacedCabinet {
    static std::string hidden() {
        return ofBoards([](Board& board) { return board.Layer() == "BoardHidden" ? board.name : QString(); });
    }
};

TEST_F(Hiding, EachWayHidesItsBoardsAndOneUndoShowsThem) {
    const std::pair<const char*, const char*> cases[] = {
        {"HideBoard\n$2 $4", "右側板 頂板"},
        {"RevHideBoard\n$2", "左側板 底板 頂板"},
        {"HideBdByName\n[選擇板] 1141=左側板,底板 OK", "左側板 底板"},
        {"HideBdByName\n[選擇板] 全選 OK", "左側板 右側板 底板 頂板"},
        {"RevHideBdByName\n[選擇板] 1141=左側板,底板 OK", "右側板 頂板"},
    };
    for (const auto& [script, boards] : cases) {
        run(script);
        EXPECT_EQ(hidden(), boards) << script;
        EXPECT_TRUE(drawing().isLayerFrozen("BoardHidden"));
        EXPECT_TRUE(kiv_AnyBoardHide(false));
        expectNothingLeftOver();
        run("U");
        EXPECT_FALSE(kiv_AnyBoardHide(false)) << script;
    }
}

// An earlier release hid them with their board.
TEST_F(Hiding, FittingsAreHiddenAndShownByTheirOwnCommands) {
    join(3, 1);
    const auto shown = [] {
        return std::ranges::count_if(drawing().entities(), [](AcDbObjectId id) {
            const auto fitting = openAs<HardWare>(id);
            return fitting && !drawing().isLayerFrozen(fitting->Layer());
        });
    };
    run("HideBoard\n$3");
    EXPECT_EQ(shown(), 2);
    kiv_SetObjLayer(entity(5), "BoardHidden", true);
    run("HideHw\nall\nDisplayBdAll");
    EXPECT_EQ(shown(), 0);
    run("DisplayHw");
    EXPECT_EQ(shown(), 2);
    EXPECT_FALSE(kiv_AnyBoardHide(false));
}

// The left and the right side are hidden, and in sight again.
TEST_F(Hiding, WhatIsInSightOnAThawedLayerStaysThereUnlessItIsHiddenAnew) {
    const std::pair<const char*, const char*> cases[] = {
        {"HideBoard\n$1", "左側板"},
        {"HideBoard\n$3", "底板"},
        {"HideBoard\n<esc>", "左側板 右側板"},
        {"RevHideBoard\n$1", "右側板 底板 頂板"},
        {"HideBdByName\n[選擇板] 1141=右側板 OK", "右側板"},
        {"DisplayBdAll\nHideBoard\n$2", "右側板"},
    };
    run("HideBoard\n$1 $2\nLAYER\nThaw\nBoardHidden\n<enter>");
    saveAndOpen();
    for (const auto& [script, boards] : cases) {
        run(QString("UNDO\nBegin\n") + script + "\nUNDO\nEnd");
        EXPECT_EQ(hidden(), boards) << script;
        EXPECT_EQ(drawing().isLayerFrozen("BoardHidden"), !QString(script).contains("<esc>")) << script;
        run("U\nDisplayBdAll");
        EXPECT_EQ(hidden(), "") << script;
        run("U");
    }

    join(3, 1);
    run("HideHw\n$5 $6\nLAYER\nThaw\nHardwareHidden\n<enter>\nHideHw\n$6");
    EXPECT_EQ(openAs<HardWare>(entity(5))->Layer(), "HardWare");
    EXPECT_EQ(openAs<HardWare>(entity(6))->Layer(), "HardwareHidden");
    EXPECT_TRUE(drawing().isLayerFrozen("HardwareHidden"));
}

TEST_F(Hiding, WhoeverSelectsHiddenPartsIsTold) {
    const struct {
        const char* hide;
        std::string told;
    } cases[] = {
        {"", "選取了 4 個物體。"},
        {"HideBoard\n$2", "選取了 4 個物體，其中 1 個是隱藏的。"},
        {"LAYER\nFreeze\nBoard\n<enter>", "選取了 4 個物體，其中 4 個是隱藏的。"},
    };
    for (const auto& [hide, told] : cases) {
        run(hide);
        Person person({});
        changeSelection({entity(1)}, false); // with its group
        EXPECT_EQ(person.heard, told.ends_with("的。") ? told + '\n' : "");
        runCommand("ERASE");
        EXPECT_THAT(person.heard, testing::EndsWith(told + '\n'));
        EXPECT_TRUE(drawing().entities().empty());
        drawing().undo();
    }
}

TEST_F(Hiding, ACancelHidesNothing) {
    for (const char* script : {"HideBoard\n<esc>", "RevHideBoard\n<esc>", "RevHideBoard\nall",
                               "HideBdByName\n[195] 全選 Cancel", "RevHideBdByName\n[195] Cancel"}) {
        run(script);
        EXPECT_EQ(hidden(), "") << script;
        expectNothingLeftOver();
    }
}

TEST_F(Hiding, BoardsReturnToTheirLayersAfterSavingAndOpening) {
    kiv_SetObjLayer(entity(2), "旁板", false);
    kiv_SetObjLayer(entity(3), "BoardHidden", true); // by hand, so that it remembers none
    kiv_SetObjLayer(entity(4), "頂", false);
    run("HideBoard\n$2 $4\nHideBoard\n$2");
    saveAndOpen();
    EXPECT_THAT(printed("DisplayBdPart\n[選擇板] 1141? 1141=頂板 OK"), Not(HasSubstr("左側板")));
    EXPECT_EQ(hidden(), "右側板 底板");
    run("DisplayBdAll\nDisplayBdPart"); // no dialog: nothing is hidden
    EXPECT_THAT(ofBoards([](Board& board) { return board.Layer(); }), testing::EndsWith(" 旁板 Board 頂"));
}

TEST_F(Hiding, AtMost200LinesCount) {
    for (int i = 5; i <= 202; ++i)
        addBoard(QString("板%1").arg(i), {}, 100, 100, {0, 0, 1000.0 + 20 * i}, kX, kY);
    run("RevHideBdByName\n[195] 全選 OK");
    EXPECT_EQ(hidden(), "板201 板202");
}

TEST_F(Hiding, GlassAndMarksAreSwitchedByTheirLayers) {
    const QStringList layers = {"BoardMark", "玻璃", "屏風玻璃", "玻璃示意線", "屏風玻璃示意線"};
    for (const QString& layer : layers)
        drawing().addLayer(layer, layer.endsWith("線"));
    const std::pair<const char*, const char*> steps[] = {
        {"BdMarkOff", "10011"}, {"HideGlass", "11111"}, {"BdMarkOn", "01111"},
        {"ShowGlass", "00011"}, {"HideFur", "11100"},   {"U", "00011"},
    };
    for (const auto& [command, expected] : steps) {
        run(command);
        std::string frozen;
        for (const QString& layer : layers)
            frozen += drawing().isLayerFrozen(layer) ? '1' : '0';
        EXPECT_EQ(frozen, expected) << command;
    }
}

TEST_F(Hiding, ASearchShowsTheFirstMatchAndLeavesItLit) {
    addBoard("右側板", "S2", 100, 100, {0, 0, 900}, kX, kY);
    run("HideBoard\n$2 $5\nSearchBd\n[查找板] 零件名稱=右側板 零件編號=s2 OK");
    EXPECT_EQ(drawing().highlightedEntities(), AcDbObjectIdArray{entity(2)});
    EXPECT_EQ(hidden(), "右側板");
    run("U\nREGENALL");
    EXPECT_EQ(hidden(), "右側板 右側板");
    expectNothingLeftOver();

    // The number of the last search is still there, and the list's line without one clears it.
    EXPECT_THAT(printed("SearchBd\n[查找板] 零件名稱=底板 OK"), HasSubstr("沒有找到指定板件!"));
    run("SearchBd\n[查找板] 選擇\n[選擇部件] 1141=底板!\n[查找板] OK");
    EXPECT_EQ(litBoards(), "底板");
    run("SearchBd\n[查找板] 零件名稱=右側板 零件編號=s2 OK");
    EXPECT_EQ(litBoards(), "右側板");
}

TEST_F(Hiding, ABoardThatWasStoredWithBlanksIsFound) {
    addBoard("門板 ", "K1\n", 100, 100, {0, 0, 900}, kX, kY);
    run("SearchBd\n[查找板] 零件名稱=門板 零件編號=\"K1 \" OK");
    EXPECT_EQ(litBoards(), "門板");
}

TEST_F(Hiding, AnEmptyListFillsNothing) {
    EXPECT_THAT(printed("NEW\nSearchBd\n[182] 1058=門 1001\n[249] OK\n[182] 1058? Cancel"),
                HasSubstr("1058=門"));
}

} // namespace
