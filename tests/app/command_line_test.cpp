/*
 * Checks when the command line's output moves to its last line by itself: for a question that
 * differs from the one before, and on a change of height while the end is in sight.
 */
#include "app/command_line.h"
#include "tests/support/test_root.h"

#include <QApplication>
#include <QPlainTextEdit>
#include <QScrollBar>

namespace {

struct CommandLineTest : TestRoot {
    // Forty lines are more than the height of 200 holds, so there is something to scroll.
    CommandLineTest() {
        line.resize(600, 200);
        line.show();
        line.ask("命令:", true, false);
        for (int i = 1; i <= 40; i++)
            line.print(QString::number(i));
    }
    bool showsLastLine() const {
        const QPlainTextEdit& output = *line.findChild<QPlainTextEdit*>();
        QTextCursor end(output.document());
        end.movePosition(QTextCursor::End);
        return output.viewport()->rect().contains(output.cursorRect(end));
    }
    void scrollUp() { line.findChild<QPlainTextEdit*>()->verticalScrollBar()->setValue(3); }

    CommandLine line{nullptr};
};

TEST_F(CommandLineTest, ANewQuestionShowsItsLinesAlsoToSomebodyWhoReadsFurtherUp) {
    scrollUp();
    line.print("41");
    line.ask("命令:", true, false);
    // The same question as in the constructor leaves the reader where he is.
    EXPECT_FALSE(showsLastLine()) << "nothing new is asked";
    line.ask("第一點:", false, false);
    EXPECT_TRUE(showsLastLine());
    line.print("42");
    EXPECT_TRUE(showsLastLine());
}

TEST_F(CommandLineTest, TheLastLinesStayInSightWhateverHeightTheUserGivesIt) {
    for (const int height : {120, 400, 90, 250}) {
        line.resize(600, height);
        QApplication::processEvents();
        EXPECT_TRUE(showsLastLine()) << height;
    }
    // Whoever has scrolled up isn't taken back to the end by a new height.
    scrollUp();
    line.resize(600, 150);
    EXPECT_FALSE(showsLastLine());
}

} // namespace
