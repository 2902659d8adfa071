/*
 * Checks how textures are laid on boards, by running the mapping function through a dialog script
 * and comparing the calls it makes for the renderer. The function is registered as a command for
 * the time of a test. The settings of one run stay for the next, so the order of the checks
 * matters.
 */
#include "kivadd/model/board/board.h"
#include "platform/editor/commands.h"
#include "tests/kivadd/shell/drawing.h"

namespace {

class TextureMapping : public Drawing {
protected:
    TextureMapping() {
        constexpr int autoMapUV = 2; // its place among the module's LISP functions
        addCommand("TEST", "MapTextures", [] { acrxEntryPoint(AcRx::kInvkSubrMsg, autoMapUV); });
    }
    ~TextureMapping() override { removeGroup("TEST"); }

    // What the renderer is told about the boards of the drawing.
    std::string map(const QString& settings) {
        // Calls pile up over the runs of a test; only those made from here on belong to this one.
        const size_t before = recordedCalls().size();
        run("MapTextures\n[287] " + settings + " OK\nall\n");
        QStringList calls;
        for (size_t i = before; i < recordedCalls().size(); ++i) {
            const QString call = recordedCalls()[i];
            if (call.startsWith("c:setuv"))
                calls += call.section(" P ", 1);
        }
        return calls.join(" | ").toStdString();
    }

    void addBoard(double x, double L, double W) {
        Board board;
        // The axes are given as points, not directions, so they have to move along with the
        // origin.
        board.SetValue(L, W, 18, {x, 0, 0}, {x + 1, 0, 0}, {x, 1, 0}, {x, 0, 1});
        ASSERT_TRUE(board.Rebuild());
    }
};

// Origin, then where one texture ends along U and along V.
TEST_F(TextureMapping, FollowsTheBoards) {
    addBoard(100, 600, 400);
    addBoard(1000, 300, 500);
    // V follows the longer side: the first board has U up to 400 across and V from 100 to 700
    // along its length.
    EXPECT_EQ(map("1056=on"),
              "100,0,0 100,400,0 700,0,0 1 1,1,0 0,0,0 | 1000,0,0 1300,0,0 1000,500,0 1 1,1,0 0,0,0");
    EXPECT_EQ(map("1056=off 1005=200 1057=50"),
              "0,0,0 0,200,0 50,0,0 1 1,1,0 0,0,0 | 0,0,0 200,0,0 0,50,0 1 1,1,0 0,0,0");
    // The sizes 200 and 50 are still those of the run before; only the origin changes, back to
    // each board's own corner, so V ends at 100 + 50 = 150.
    EXPECT_EQ(map("1049=off"),
              "100,0,0 100,200,0 150,0,0 1 1,1,0 0,0,0 | 1000,0,0 1200,0,0 1000,50,0 1 1,1,0 0,0,0");
}

} // namespace
