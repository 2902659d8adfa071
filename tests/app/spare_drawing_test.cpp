#include "app/spare_drawing.h"
#include "platform/drawing/curve_entities.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using testing::SizeIs;

class SpareDrawingTest : public TestRoot {
protected:
    SpareDrawingTest() { AcDbDatabase::replaceWorking(nullptr); }

    QStringList copies() const { return QDir(path("recovery")).entryList({"*.dxf*", "*.txt*"}, QDir::Files); }
    static void draw() { AcDbDatabase::working().append(std::make_unique<AcDbPoint>()); }

    // Another window, whose process ends without a word.
    static void crashAfter(const std::function<void(SpareDrawing&)>& work) {
        const pid_t window = fork();
        if (window == 0) {
            auto* spare = new SpareDrawing;
            work(*spare);
            delete spare; // waits for what is being written, and leaves it
            _exit(0);
        }
        waitpid(window, nullptr, 0);
    }
    static void crashWithPoints(int count) {
        crashAfter([count](SpareDrawing& spare) {
            for (int i = 0; i < count; ++i)
                draw();
            spare.keep();
        });
    }
};

TEST_F(SpareDrawingTest, BringsBackWhatACrashTook) {
    const QString file = path("cabinet.dxf");
    ASSERT_TRUE(AcDbDatabase::working().save(file));
    const QByteArray before = read("cabinet.dxf");
    crashWithPoints(2);
    crashWithPoints(3); // a second window on the same drawing
    EXPECT_EQ(read("cabinet.dxf"), before);

    SpareDrawing spare;
    auto lost = SpareDrawing::lost();
    ASSERT_THAT(lost, SizeIs(2));
    EXPECT_THAT(SpareDrawing::lost(), SizeIs(0)); // nobody else is offered them meanwhile
    ASSERT_TRUE(spare.restore(lost.back()));
    EXPECT_EQ(AcDbDatabase::working().fileName(), file);
    EXPECT_THAT(AcDbDatabase::working().entities(), SizeIs(3));
    EXPECT_TRUE(AcDbDatabase::working().isModified());
    lost.clear();
    ASSERT_THAT(lost = SpareDrawing::lost(), SizeIs(1)); // this window holds the other
    SpareDrawing::remove(lost.front());
    lost.clear();
    spare.discard();
    EXPECT_THAT(SpareDrawing::lost(), SizeIs(0));
    EXPECT_THAT(copies(), SizeIs(0));
}

TEST_F(SpareDrawingTest, WorkThatWasSavedOrGivenUpLeavesNone) {
    crashAfter([&](SpareDrawing& spare) {
        spare.keep(); // nothing to keep
        draw();
        spare.keep();
        AcDbDatabase::working().save(path("cabinet.dxf"));
        spare.discard(); // perhaps while it is being written
    });
    EXPECT_THAT(SpareDrawing::lost(), SizeIs(0));
    EXPECT_THAT(copies(), SizeIs(0));
}

TEST_F(SpareDrawingTest, ACopyIsFinishedWhenTheWindowCrashesMeanwhile) {
    const pid_t window = fork();
    if (window == 0) {
        constexpr int kMany = 20000;
        for (int i = 0; i < kMany; ++i)
            draw();
        _exit((new SpareDrawing)->keep() ? 0 : 1);
    }
    int status;
    waitpid(window, &status, 0);
    EXPECT_EQ(status, 0);
    std::vector<SpareDrawing::Lost> lost;
    for (int tries = 60000; tries > 0 && lost.empty(); --tries) {
        usleep(1000);
        lost = SpareDrawing::lost();
    }
    ASSERT_THAT(lost, SizeIs(1));
    SpareDrawing spare;
    ASSERT_TRUE(spare.restore(lost.front()));
    EXPECT_THAT(AcDbDatabase::working().entities(), SizeIs(20000));
}

TEST_F(SpareDrawingTest, ACopyIsOfferedOnceItsWriterHasEnded) {
    crashWithPoints(1);
    QFile heldByWriter(path("recovery/1.txt"));
    ASSERT_TRUE(heldByWriter.open(QIODevice::ReadOnly) && flock(heldByWriter.handle(), LOCK_EX) == 0);
    EXPECT_TRUE(SpareDrawing::isLostWorkWritten());
    EXPECT_THAT(SpareDrawing::lost(), SizeIs(0));
    heldByWriter.close();
    EXPECT_FALSE(SpareDrawing::isLostWorkWritten());
    EXPECT_THAT(SpareDrawing::lost(), SizeIs(1));
}

TEST_F(SpareDrawingTest, AFullDiskLeavesTheEarlierCopyWithItsName) {
    const QString file = path("cabinet.dxf");
    ASSERT_TRUE(AcDbDatabase::working().save(file));
    crashWithPoints(1);
    crashAfter([](SpareDrawing& spare) {
        spare.restore(SpareDrawing::lost().front());
        const FullDisk full(3);
        spare.keep();
    });
    const FullDisk full(3); // still
    const auto lost = SpareDrawing::lost();
    ASSERT_THAT(lost, SizeIs(1));
    EXPECT_EQ(lost.front().file, file);
}

// Two windows: the file has changed since it was opened here.
TEST_F(SpareDrawingTest, ADrawingSavedElsewhereIsReplacedOnlyWhenTheUserSaysSo) {
    ASSERT_TRUE(AcDbDatabase::working().save(path("shared.dxf")));
    draw();
    ASSERT_TRUE(AcDbDatabase::read(path("shared.dxf"))->save(path("other.dxf")));
    const QByteArray others = read("other.dxf") + "999\nof the other window\n";
    write("shared.dxf", others);
    EXPECT_TRUE(run("SAVE\n[message] no").contains("別處保存過"));
    EXPECT_EQ(read("shared.dxf"), others);
    EXPECT_TRUE(AcDbDatabase::working().isModified());
    EXPECT_TRUE(run("SAVE\n[message] yes").contains("已保留為"));
    EXPECT_EQ(read("shared.dxf.bak"), others);
    EXPECT_FALSE(run("SAVE").contains("別處保存過"));
    EXPECT_THAT(AcDbDatabase::read(path("shared.dxf"))->entities(), SizeIs(1));
}

} // namespace
