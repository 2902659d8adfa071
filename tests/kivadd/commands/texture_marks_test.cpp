/*
 * Checks the grain marks of boards: setting, removing, hiding and showing them by command, keeping
 * them on a board that changes its size, and turning them by dragging. Boards are stored in a
 * drawing and read back by id, so the checks see stored values; only the dragging test looks at
 * the board in memory. Within a test the steps build on each other, as undo takes back whatever
 * ran last.
 */
#include "kivadd/model/board/board.h"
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
    for (const Case& c : {Case{"1653", kQuarter, kQuarter, kQuarter}, Case{"1006", 0, 0, 0},
                          Case{"1011", 0, kQuarter, kQuarter}, Case{"1003", kQuarter, 0, 0}}) {
        SCOPED_TRACE(c.choice);
        run(QString("TMark\nall\n[762] %1 OK\n").arg(c.choice));
        EXPECT_EQ(read(lying)->tmark.angle, c.lying);
        EXPECT_EQ(read(standing)->tmark.angle, c.standing);
        EXPECT_EQ(read(square)->tmark.angle, c.square);
        EXPECT_TRUE(read(square)->tmarkOn);
    }
    // A cancelled command leaves no step to undo, so U takes back the run with 1003, and the lying
    // board returns from a quarter to the 0 that 1011 gave it.
    run("TMark\nall\n[762] Cancel\nU\n");
    EXPECT_EQ(read(lying)->tmark.angle, 0); // that was the command before
    run("DelTMark\n$1 $2\n");
    EXPECT_FALSE(read(lying)->tmarkOn || read(standing)->tmarkOn);
    EXPECT_TRUE(read(square)->tmarkOn);

    // Freezing the layer is a step of its own, which one U takes back.
    run("HideTMark\nU\n");
    EXPECT_FALSE(AcDbDatabase::working().isLayerFrozen("TMark"));
    run("HideTMark\n");
    EXPECT_TRUE(AcDbDatabase::working().isLayerFrozen("TMark"));
    run("ViewTMark\n");
    EXPECT_FALSE(AcDbDatabase::working().isLayerFrozen("TMark"));
}

TEST_F(TextureMarks, AMarkThatASmallerBoardLeavesInTheAirGoesToItsMiddle) {
    const auto board = read(addBoard(600, 400));
    board->tmarkOn = true;
    board->tmark = {500, 100, 0, 80, true};
    // At 520 the mark at 500 is still on the board and stays. At 400 it would lie outside and goes
    // to 200, 200. Growing back to 600 doesn't return it to its old place.
    for (const auto& [length, x, y] : {std::tuple(520, 500, 100), {400, 200, 200}, {600, 200, 200}}) {
        board->SetDimension(length, 400, 18);
        ASSERT_TRUE(board->Rebuild());
        const tagTextureMark mark = read(board->id)->tmark;
        EXPECT_TRUE(mark.x == x && mark.y == y) << length;
    }
}

TEST_F(TextureMarks, DraggedGrainSnapsInOrthoMode) {
    const auto board = read(addBoard(600, 400));
    struct Case {
        double x, y, angle;
    };
    run("SETVAR\northomode\n1\n");
    // The angle goes to the nearest quarter, from 0 up to three quarters: slightly below the axis
    // gives 0, not a full turn, and so does the tie at 50, 50.
    for (const Case& c : {Case{10, 90, kQuarter}, Case{-90, 10, 2 * kQuarter}, Case{-10, -90, 3 * kQuarter},
                          Case{90, -10, 0}, Case{90, 10, 0}, Case{50, 50, 0}}) {
        SCOPED_TRACE(c.x);
        board->tmark = {300, 200, 1, 200, true};
        withAnswers(QString("%1,%2\n300,200").arg(300 + c.x).arg(200 + c.y),
                    [&] { board->ModifyTextureMark(); });
        EXPECT_NEAR(board->tmark.angle, c.angle, 1e-9);
        // Only the angle snaps. The size is twice the distance to the point as given: 10, 90 makes
        // about 181, not 180.
        EXPECT_NEAR(board->tmark.size, 2 * std::hypot(c.x, c.y), 1e-9);
    }
}
