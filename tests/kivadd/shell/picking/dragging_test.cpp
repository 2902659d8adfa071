/*
 * Drags a line with scripted pointer moves and checks which temporary lines exist meanwhile and
 * afterwards.
 */
#include "kivadd/shell/picking/dragging.h"

#include "platform/editor/output.h"
#include "tests/support/test_root.h"

namespace {

using Dragging = Installed;

TEST_F(Dragging, ShowsOnlyTheLastLinesAndLeavesNoneBehind) {
    for (int colour : {kInvertedLines, 3}) {
        std::vector<TemporaryVector> shown;
        const auto follow = [&](const AcGePoint3d& pointer) {
            // Runs before the new line is drawn, so at the third move it still sees the line to
            // (2, 2), and just that one.
            shown = temporaryVectors();
            return LinePairs{{0, 0, 0}, pointer};
        };
        withAnswers("~1,1\n~2,2\n~3,3\n<esc>", [&] {
            EXPECT_FALSE(dragLines(follow, colour));
            EXPECT_TRUE(temporaryVectors().empty());
        });
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown[0].to, (AcGePoint3d{2, 2, 0}));
        EXPECT_EQ(shown[0].colour, colour);
    }
}

} // namespace
