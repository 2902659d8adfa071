/*
 * Reads boards and doors as plain data, writes them back and creates doors, the way a renderer
 * would through this interface. Two callbacks can add texts and rows to what is read; they are
 * registered globally, so their order relative to the reads matters. The boards side and shelf
 * come from the fixture.
 */
#include "kivparam/api/renderer_api.h"

#include "tests/kivhardware/connectors/fitted_boards.h"

// The test gives this type its body, outside the unnamed namespace so that it is the one the
// interface's signatures name.
struct tagZel2KivQtData {
    QString text;
};

namespace {

class RendererApi : public FittedBoards {
protected:
    // The callbacks outlive a test unless they are taken back, and would answer in the next one.
    ~RendererApi() override {
        kiv_cbrGetZelBoardAddInfo(nullptr);
        kiv_cbrGetZel2KivQtData(nullptr);
    }
};

TEST_F(RendererApi, ABoardIsReadAsDataAndRebuiltFromThem) {
    tagBoardInfo info;
    ASSERT_TRUE(kiv_GetBoardInfo(side.id, false, info));
    info.name = "側板", info.partNo = "S1", info.W = 900;
    info.boardMats = {{{.name = "橡木"}}};
    EXPECT_TRUE(kiv_SetBoardInfo(side.id, info));
    EXPECT_EQ(cornersOf(side.id), "600,0,-100 618,400,800");

    info.name = "壞", info.L = 0;
    withAnswers("", [&] { EXPECT_FALSE(kiv_SetBoardInfo(side.id, info)); });
    // Emptied first, so that the names below can come from the board alone and not from the
    // refused change.
    info = {};
    ASSERT_TRUE(kiv_GetBoardInfo(side.id, false, info));
    EXPECT_EQ(info.name + info.partNo + info.boardMats.at(0).name, "側板S1橡木");

    const AcDbObjectId noBoard = addDowel(50);
    EXPECT_FALSE(kiv_GetBoardInfo(noBoard, false, info));
    EXPECT_FALSE(kiv_SetBoardInfo(noBoard, info));
}

TEST_F(RendererApi, TheCallbacksAreAskedOnceTheyAreGiven) {
    tagBoardInfo board;
    tagHdDoorInfo door;
    std::vector<tagZel2KivQtData> rows;
    EXPECT_FALSE(kiv_GetBoardInfo(shelf.id, true, board));
    EXPECT_TRUE(kiv_GetDoorInfo(shelf.id, door));
    kiv_GetZel2KivQtData("柜", rows);
    EXPECT_THAT(rows, IsEmpty());

    // A lambda without captures converts to a function pointer, and it can still reach a static.
    // The id is assigned separately because a static is initialised just once per process, even if
    // the test is repeated.
    static AcDbObjectId known;
    known = shelf.id;
    kiv_cbrGetZelBoardAddInfo([](AcDbObjectId id, tagZelToKivPartAddInfo& info) {
        info.text1 = "甲", info.text2 = "乙";
        return id == known;
    });
    kiv_cbrGetZel2KivQtData(
        [](const QString& text, std::vector<tagZel2KivQtData>& list) { list = {{text}}; });
    // The callback fills in both texts before it returns false for this board, and they must not
    // get through. The board's reading then fails, while the door's succeeds without them.
    EXPECT_FALSE(kiv_GetBoardInfo(side.id, true, board));
    EXPECT_TRUE(kiv_GetDoorInfo(side.id, door));
    EXPECT_EQ(board.addInfo.text1 + door.text1, "");
    EXPECT_TRUE(kiv_GetBoardInfo(shelf.id, true, board));
    EXPECT_TRUE(kiv_GetDoorInfo(shelf.id, door));
    kiv_GetZel2KivQtData("柜", rows);
    EXPECT_EQ(board.addInfo.text1 + door.text1 + door.text2 + rows.at(0).text, "甲甲乙柜");
}

TEST_F(RendererApi, ADoorGetsTheHandleOfItsCode) {
    const auto create = [](double width, bool withHandle, const QString& code) {
        AcDbObjectIdArray made;
        withAnswers("", [&] {
            made = kiv_CreateDoor("門", "D1", width, 700, 18, {}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0}, {}, {},
                                  {}, 0, withHandle, code, 350, 500, 90);
        });
        return made;
    };
    // The code is found whatever its case. The two holes are centred on the given place, 350
    // across and 500 up: 500 - 48 = 452 and 500 + 48 = 548.
    const AcDbObjectIdArray made = create(400, true, "ls-96");
    ASSERT_EQ(made.size(), 2u);
    EXPECT_EQ(cornersOf(made[0]), "0,-18,0 400,0,700");
    EXPECT_THAT(described(holesIn(made[0])),
                ElementsAre(HasSubstr("at 350,-18,452"), HasSubstr("at 350,-18,548")));
    EXPECT_EQ(openAs<HardWare>(made[1])->Layer(), "拉手");
    EXPECT_EQ(create(400, false, "LS-96").size(), 1u);
    EXPECT_EQ(create(400, true, "沒有").size(), 1u);
    EXPECT_THAT(create(0, true, "LS-96"), IsEmpty());
}

} // namespace
