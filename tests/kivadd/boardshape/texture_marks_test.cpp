/*
 * Runs the commands that mark, unmark, hide and show the grain of boards on three boards of
 * different proportions, and checks what they leave in the drawing. The fixture stores a board and
 * hands on its id, from which a new Board is read for each check, so nothing rests on an object
 * kept in memory. The steps need their order: undo and removal work on the marks that the loop has
 * left.
 */
#include "kivadd/model/board.h"
#include "tests/kivadd/shell/drawing.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

constexpr double kQuarter = std::numbers::pi / 2;

struct TextureMarks : Drawing {
    static AcDbObjectId addBoard(double L, double W) {
        Board board;
        board.SetValue(L, W, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        EXPECT_TRUE(board.Rebuild());
        return board.id;
    }
    static std::unique_ptr<Board> read(AcDbObjectId id) {
        auto board = std::make_unique<Board>();
        EXPECT_TRUE(board->FromObjectId(id));
        return board;
    }
};

} // namespace

TEST_F(TextureMarks, GrainOfManyBoardsIsSetAtOnce) {
    const AcDbObjectId lying = addBoard(600, 400), standing = addBoard(400, 600), square = addBoard(500, 500);
    struct Case {
        const char* choice;
        double lying, standing, square;
    };
    // In both mixed choices the square goes with the standing board: 1011 turns the two by a
    // quarter, 1003 leaves both at 0.
    for (const Case& c : {Case{"1653", kQuarter, kQuarter, kQuarter}, Case{"1006", 0, 0, 0},
                          Case{"1011", 0, kQuarter, kQuarter}, Case{"1003", kQuarter, 0, 0}}) {
        SCOPED_TRACE(c.choice);
        run(QString("TMark\nall\n[762] %1 OK\n").arg(c.choice));
        EXPECT_EQ(read(lying)->tmark.angle, c.lying);
        EXPECT_EQ(read(standing)->tmark.angle, c.standing);
        EXPECT_EQ(read(square)->tmark.angle, c.square);
        EXPECT_TRUE(read(square)->tmarkOn);
    }
    run("TMark\nall\n[762] Cancel\nU\n");
    EXPECT_EQ(read(lying)->tmark.angle, 0); // that was the command before
    run("DelTMark\n$1 $2\n");
    EXPECT_FALSE(read(lying)->tmarkOn || read(standing)->tmarkOn);
    EXPECT_TRUE(read(square)->tmarkOn);

    run("HideTMark\n");
    EXPECT_TRUE(AcDbDatabase::working().isLayerFrozen("TMark"));
    run("ViewTMark\n");
    EXPECT_FALSE(AcDbDatabase::working().isLayerFrozen("TMark"));
}
