#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"
#include "tests/support/built_files.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QKeyEvent>
#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>
#include <QWidget>

namespace {

// How many pixels of the picture are red: nothing but the drawing is.
int redPixels(const QImage& picture) {
    int count = 0;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const QColor colour = picture.pixelColor(x, y);
            count += colour.red() > 200 && colour.green() < 60 && colour.blue() < 60;
        }
    }
    return count;
}

TEST(WindowTest, ShowsTheDrawingWithinASmallScreenWhateverOtherProgramsUse) {
    QTemporaryDir folder;
    QFile script(folder.filePath("draw.kiv"));
    ASSERT_TRUE(script.open(QIODevice::WriteOnly));
    script.write("RECTANG\n0,0\n600,400\nCHPROP\n$-1\nC\n1\n<enter>\nSAVEAS\n" +
                 folder.filePath("red.dxf").toUtf8() + '\n');
    script.close();
    const QStringList root = {"--root", folder.filePath("root")};
    ASSERT_EQ(QProcess::execute(programFile(), root + QStringList{"--script", script.fileName()}), 0);

    QProcess window;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("QT_QPA_PLATFORM", "wayland");
    window.setProcessEnvironment(environment);
    const QString photo = folder.filePath("window.png");
    window.start("xvfb-run", QStringList{"-a", "-s", "-screen 0 1024x600x24", programFile()} + root +
                                 QStringList{"--photo", photo, folder.filePath("red.dxf")});
    ASSERT_TRUE(window.waitForFinished(120000));
    EXPECT_EQ(window.exitCode(), 0) << window.readAllStandardError().toStdString();
    EXPECT_GT(redPixels(QImage(photo)), 500);
    EXPECT_LT(QImage(photo).height(), 600);
}

TEST(WindowTest, EndsPlainlyWhenTheDisplayCannotBeReached) {
    QProcess window;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("DISPLAY", ":9999");
    window.setProcessEnvironment(environment);
    window.start(programFile(), QStringList());
    ASSERT_TRUE(window.waitForFinished());
    EXPECT_EQ(window.exitStatus(), QProcess::NormalExit);
    EXPECT_EQ(window.exitCode(), 1);
    EXPECT_TRUE(window.readAllStandardError().contains(":9999"));
}

// In a process of its own, since a desktop's habits are taken over once, when the application begins.
TEST(WindowTest, EnterConfirmsADialogAlsoWhereTheDesktopLetsItPressBoxes) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto pressEnter = [] {
        struct Shelf : Dialog {
            bool isFixed = false;
            int side = 0, place = 0, depth = 20;
            Shelf() : Dialog(9, "擱板") {
                group("位置", row(check(11, "固定", isFixed), radio(12, "左", side), radio(13, "右", side)),
                      row(edit(16, depth)));
                row(choice(14, place, {"前", "後"}), button(15, ">>", [this] { endDialog(15); }));
                buttons(ok(), cancel());
            }
        } shelf;
        const auto enterOn = [](Dialog& dialog, const Dialog& part, int control) {
            QTimer::singleShot(0, [&, control] {
                for (const QEvent::Type half : {QEvent::KeyPress, QEvent::KeyRelease}) {
                    QKeyEvent enter(half, Qt::Key_Return, Qt::NoModifier);
                    QApplication::sendEvent(part.widget(control), &enter);
                }
                dialog.endDialog(0);
            });
            return dialog.exec();
        };
        for (const auto& [pressed, result] : {std::pair(11, 1), {13, 1}, {14, 1}, {15, 15}, {16, 1}}) {
            if (enterOn(shelf, shelf, pressed) != result || shelf.isFixed || shelf.side != 0)
                std::exit(pressed); // the test then shows which it was
        }
        struct Edges : Dialog {
            Edges() : Dialog(0, "封邊") {
                row(button(21, "全同", [] {}));
            }
        } edges;
        Sheet wizard("材料", Sheet::Wizard);
        wizard.addPage(edges);
        if (enterOn(wizard, edges, 21) != Dialog::FINISH ||
            enterOn(wizard, wizard, Dialog::CANCEL) != Dialog::CANCEL)
            std::exit(21);
        QTimer::singleShot(0, [] {
            QApplication::postEvent(QApplication::activeModalWidget(),
                                    new QKeyEvent(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier));
        });
        if (messageBox("要保留嗎?", Buttons::YesNo, Icon::Question) != Answer::Yes)
            std::exit(1);
        std::exit(0);
    };
    for (const char* desktop : {"gnome", "kde"}) {
        qputenv("QT_QPA_PLATFORMTHEME", desktop);
        EXPECT_EXIT(pressEnter(), testing::ExitedWithCode(0), "") << desktop;
    }
    qunsetenv("QT_QPA_PLATFORMTHEME");
}

// A folder as somebody has checked it out, with next to nothing in it.
struct StartTest : testing::Test {
    StartTest() {
        QDir(folder.path()).mkpath("kiv/app");
        QFile::copy(dataFolder() + "/../setup.sh", checkout + "/setup.sh");
        write(checkout + "/CMakeLists.txt",
              "cmake_minimum_required(VERSION 3.25)\nproject(kiv NONE)\n"
              "file(WRITE ${CMAKE_BINARY_DIR}/kiv \"# ${CMAKE_SOURCE_DIR}\")\n"
              "file(CHMOD ${CMAKE_BINARY_DIR}/kiv PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)\n"
              "add_custom_target(kiv)\n");
    }
    static void write(const QString& path, const QByteArray& text) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
    static int build(const QString& folder) { return QProcess::execute(folder + "/setup.sh", {"kiv"}); }
    static QString built(const QString& folder) {
        QFile file(folder + "/build/kiv");
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()).mid(2) : QString();
    }

    const QTemporaryDir folder;
    const QString checkout = folder.filePath("kiv");
};

// Somebody else may have built it, and may not share what he can write.
TEST_F(StartTest, TouchesNothingUntilASourceIsNewer) {
    const QDir build(checkout + "/build");
    ASSERT_TRUE(build.mkpath("."));
    write(checkout + "/build/kiv", "");
    QFile::setPermissions(build.filePath("kiv"), QFile::ReadOwner | QFile::ExeOwner);
    write(checkout + "/build/built", "");
    const QStringList before = build.entryList();
    EXPECT_EQ(StartTest::build(checkout), 0);
    EXPECT_EQ(build.entryList(), before);
    write(checkout + "/app/new.cpp", "");
    EXPECT_EQ(StartTest::build(checkout), 0);
    EXPECT_TRUE(build.exists("build.ninja"));
}

TEST_F(StartTest, AFolderThatWasMovedOrCopiedGoesOnAndBuildsForItself) {
    const QString copy = folder.filePath("我的 柜子"), moved = folder.filePath("moved");
    ASSERT_EQ(build(checkout), 0);
    ASSERT_EQ(QProcess::execute("cp", {"-a", checkout, copy}), 0);
    ASSERT_TRUE(QDir().rename(checkout, moved));
    EXPECT_EQ(build(copy), 0);
    EXPECT_EQ(built(copy), checkout) << "nothing has changed";
    write(copy + "/app/new.cpp", "");
    EXPECT_EQ(build(copy), 0);
    EXPECT_EQ(built(copy), copy);
    write(moved + "/build/kiv", "exit 1"); // as on a computer without its libraries
    EXPECT_EQ(build(moved), 0);
    EXPECT_EQ(built(moved), moved);
}

TEST_F(StartTest, WhereNothingCanBeBuiltWhatIsBuiltStillStarts) {
    const QString moved = folder.filePath("R&D");
    ASSERT_EQ(build(checkout), 0);
    ASSERT_TRUE(QDir().rename(checkout, moved));
    EXPECT_EQ(build(moved), 0);
    write(moved + "/app/new.cpp", "");
    EXPECT_EQ(build(moved), 1);
}

} // namespace
