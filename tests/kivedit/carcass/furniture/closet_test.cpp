/*
 * Runs the closet command from scripted command lines and dialogs and compares the boards left in
 * the drawing with exact lines of text. closetBoards turns the entities of the working drawing
 * into those lines, so the expected lists also fix the boards' order, sizes and lower corners in
 * world coordinates. Dialog values outlive a command, which the second test relies on.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "tests/kivedit/carcass.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

class ClosetTest : public Installed {
protected:
    static std::vector<std::string> closetBoards() {
        std::vector<std::string> found;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            const auto board = openAs<Board>(id);
            AcDbExtents box;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            EXPECT_EQ(board->Layer(), board->name);
            QString text = board->ClassName() + ' ' + board->name + " %1 %2x%3x%4 at %5,%6,%7";
            // Each arg call fills the lowest marker still left, so this order must match the text.
            for (double number : {double(board->colorIndex()), board->L, board->W, board->H, box.minPoint.x,
                                  box.minPoint.y, box.minPoint.z})
                text = text.arg(number);
            found.push_back(text.toStdString());
        }
        return found;
    }
};

TEST_F(ClosetTest, IsBuiltAsOfferedAndUndoneInOneStep) {
    run("Unit1\n[柜單元框架] OK\n0,0,0");
    EXPECT_THAT(closetBoards(), testing::ElementsAre("LeftSideBoard 左旁板 6 500x552x18 at 0,0,18",
                                                     "RightSideBoard 右旁板 6 500x552x18 at 1482,0,18",
                                                     "PT_TopBoard 頂板 130 1500x500x30 at 0,0,570",
                                                     "PT_FloorBoard 底板 130 1500x500x18 at 0,0,0",
                                                     "BackBoard 背板 30 1464x552x3 at 18,497,18",
                                                     "LookBoard 望板 6 1464x60x18 at 18,0,510"));
    run("U");
    EXPECT_THAT(closetBoards(), testing::IsEmpty());
}

TEST_F(ClosetTest, KeepsItsSizesWithoutABasePointAndStandsInTheWorldsAxes) {
    // OK stores the sizes although <esc> refuses the base point, while Cancel drops the width of
    // 1.
    run("Unit1\n[199] 寬=800 深=400 高=900 1044=16 1056=25 1057=20 1051=5 1059=12 望板高=80 OK\n<esc>\n"
        "Unit1\n[199] 寬=1 Cancel");
    EXPECT_THAT(closetBoards(), testing::IsEmpty());
    // The turned coordinate system must not matter: the typed 100,200,300 is expected as a world
    // point. The sides are 900 - 20 - 25 = 855 high, the back 800 - 2 * 16 = 768 wide.
    run("UCS\n3\n18,5,7\n@0,1\n@0,0,1\nUnit1\n[199] OK\n100,200,300");
    EXPECT_THAT(closetBoards(), testing::ElementsAre("LeftSideBoard 左旁板 6 400x855x16 at 100,200,320",
                                                     "RightSideBoard 右旁板 6 400x855x16 at 884,200,320",
                                                     "PT_TopBoard 頂板 130 800x400x25 at 100,200,1175",
                                                     "PT_FloorBoard 底板 130 800x400x20 at 100,200,300",
                                                     "BackBoard 背板 30 768x855x5 at 116,595,320",
                                                     "LookBoard 望板 6 768x80x12 at 116,200,1095"));
}

TEST_F(ClosetTest, ABoardWithoutSizeHoldsUpNoOther) {
    // The usual floor of 18 and top of 30 use up the height of 48, so nothing is left for the
    // sides and the back.
    EXPECT_THAT(run(closetScript(800, 400, 48)).toStdString(), testing::HasSubstr("無法生成 左旁板"));
    EXPECT_EQ(closetBoards().size(), 3); // floor, top and rail
}

} // namespace
