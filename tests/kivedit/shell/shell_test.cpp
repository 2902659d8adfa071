/*
 * Checks editing functions on boards built straight into the drawing: the partners kept for normal
 * interference, the counting of pieces to be sawn, and the choice of boards and their data for
 * packages. The fixture makes the boards, and the tests then run commands or call the kiv_
 * functions and compare what is stored or returned.
 */
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivedit/shell/editing_api.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct EditingShell : Installed {
    // change is applied before Rebuild, so the board is made with it; the id is read only after
    // Rebuild.
    static AcDbObjectId board(
        double L, double W, const std::function<void(Board&)>& change = [](Board&) {}) {
        GeneralBoard made;
        made.SetValue(L, W, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        made.boardMats = {{{.name = "中纖板", .thickness = "18"}}};
        change(made);
        EXPECT_TRUE(made.Rebuild());
        return made.id;
    }

    static AcDbObjectIdArray partners(AcDbObjectId id) { return openAs<Board>(id)->normalInterfereBds; }
};

TEST_F(EditingShell, NormalInterferenceIsKeptOnBothSidesAndMakesNoBoardAnew) {
    const AcDbObjectId a = board(600, 400), b = board(500, 400), c = board(400, 400);
    const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(a)->block;

    // The first command offers board 1 itself among all, and the second repeats its pair with
    // board 2; neither may add an entry.
    run("SetNInterBds\n$1\nall\nSetNInterBds\n$1\n$2");
    EXPECT_THAT(partners(a), ElementsAre(b, c)) << "once each, and not itself";
    EXPECT_THAT(partners(b), ElementsAre(a));
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(a)->block, block);

    run("DelNInterBds\n$1\n$2");
    EXPECT_THAT(partners(a), ElementsAre(c));
    EXPECT_THAT(partners(b), IsEmpty());
    EXPECT_THAT(partners(c), ElementsAre(a));

    run("U");
    EXPECT_THAT(partners(b), ElementsAre(a));
}

TEST_F(EditingShell, PiecesToBeSawnAreCountedByMaterialAndGrain) {
    const auto grain = [](Board& made) { made.tmarkOn = true; };
    const AcDbObjectIdArray boards{
        board(600, 400), board(400, 600), board(400, 600, grain),
        board(700, 400, [](Board& made) { made.matStyle = Kiv::Board_MatStyle::Glass; })};
    std::vector<PieceGroup> groups;
    ASSERT_TRUE(kiv_ReadBoardBuf(boards, 3, groups));
    ASSERT_EQ(groups.size(), 2u);
    ASSERT_EQ(groups[0].size(), 1u);
    // Without grain, 600 by 400 and 400 by 600 are the same piece, so 2 boards times 3 sets make
    // 6. The glass board is in neither group.
    EXPECT_EQ(groups[0][0].count, 6);
    EXPECT_GT(groups[0][0].size1, groups[0][0].size2);
    EXPECT_EQ(groups[1][0].material, groups[0][0].material + " (有紋理)");
    // This board is 400 long and 600 wide. The larger measure comes first, so grain along the
    // length runs along the second size.
    EXPECT_EQ(groups[1][0].grain, BoardBaseMatData::AlongSecondSize) << "the grain runs along the 400";

    const AcDbObjectId bare = board(600, 400, [](Board& made) { made.boardMats.clear(); });
    // groups still holds the two groups of the call before, and a failed call has to empty it.
    const QString printed = withAnswers("", [&] { EXPECT_FALSE(kiv_ReadBoardBuf({bare}, 1, groups)); });
    EXPECT_TRUE(printed.contains("選擇的板有些未指定材料"));
    EXPECT_THAT(groups, IsEmpty());
}

TEST_F(EditingShell, SolidBoardsAreOfferedOnlyWhileListsAreMadeOfThem) {
    const AcDbObjectId solid = board(600, 400);
    run("LINE\n0,0\n1,1\n<enter>");
    AcDbObjectIdArray ids;
    EXPECT_TRUE(kiv_Edit_ssgetPart(ids, KivEdit::ssgetType::SolidBoard, true, {}));
    EXPECT_THAT(ids, ElementsAre(solid));
    EXPECT_FALSE(kiv_Edit_ssgetPart(ids, KivEdit::ssgetType::CustomPart, true, {}));

    QString name, code;
    double L = 0, W = 0, H = 0;
    // The switch stays as set until the next call, so the same board is refused first and accepted
    // after it is set back.
    kiv_SetProcess2dBoard(true);
    EXPECT_FALSE(kiv_GetBoardDataForPackage(solid, name, code, L, W, H));
    kiv_SetProcess2dBoard(false);
    EXPECT_TRUE(kiv_GetBoardDataForPackage(solid, name, code, L, W, H));
    EXPECT_EQ(std::tuple(name, L, W, H), std::tuple("普通板", 600, 400, 18));
}

} // namespace
