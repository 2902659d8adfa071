#include "app/command_line.h"
#include "app/drawing_view.h"
#include "app/main_window.h"
#include "app/spare_drawing.h"
#include "platform/dialogs/surroundings.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/text_entities.h"
#include "platform/editor/answers.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"
#include "platform/solids/solids.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QMessageBox>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSettings>
#include <QTimer>
#include <QToolButton>
#include <QWheelEvent>

#include <unistd.h>

#include <csignal>
#include <deque>

namespace {

using testing::HasSubstr;
using testing::Not;
using testing::SizeIs;

// The window as a person uses it: a step is taken when the one before is done or waits for an answer.
class WindowInputTest : public Installed {
protected:
    using Step = std::function<void()>;

    void use(std::deque<Step> given) {
        steps = std::move(given);
        steps.push_front(press<QAction>("俯視"));
        // No window manager does it here, and a program without the keyboard closes its lists.
        steps.push_front([] { view().window()->activateWindow(); });
        takeNext();
        EXPECT_EQ(runWindow([] {}, [] { return true; }), 0);
        EXPECT_THAT(steps, SizeIs(0));
    }

    static Step type(const QString& text, Qt::Key endedBy = Qt::Key_Return) {
        return [=] {
            QWidget* input = find<CommandLine>()->focusProxy();
            QKeyEvent letters(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, text);
            QKeyEvent end(QEvent::KeyPress, endedBy, Qt::NoModifier);
            QApplication::sendEvent(input, &letters);
            QApplication::sendEvent(input, &end);
        };
    }
    static Step typeByInputMethod(const QString& text) {
        return [=] {
            QInputMethodEvent event;
            event.setCommitString(text);
            QApplication::sendEvent(find<CommandLine>()->focusProxy(), &event);
        };
    }
    // The pointer is some pixels beside the places, as it is in a hand.
    static Step drag(AcGePoint3d from, QPoint off, AcGePoint3d to, QPoint toOff,
                     Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers keys = Qt::NoModifier) {
        return [=] {
            const QPointF begin = view().toScreen(from) + off, end = view().toScreen(to) + toOff;
            mouse(QEvent::MouseButtonPress, begin, button, button);
            mouse(QEvent::MouseMove, end, Qt::NoButton, button);
            mouse(QEvent::MouseButtonRelease, end, button, {}, keys);
        };
    }
    static Step click(AcGePoint3d place, QPoint off, Qt::MouseButton button = Qt::LeftButton,
                      Qt::KeyboardModifiers keys = Qt::NoModifier) {
        return [=] {
            const QPointF at = view().toScreen(place) + off;
            mouse(QEvent::MouseMove, at, Qt::NoButton);
            mouse(QEvent::MouseButtonPress, at, button, button);
            mouse(QEvent::MouseButtonRelease, at, button, {}, keys);
        };
    }
    static Step doubleClick(AcGePoint3d place) {
        return [=] {
            click(place, {})();
            const QPointF at = view().toScreen(place);
            mouse(QEvent::MouseButtonDblClick, at, Qt::LeftButton, Qt::LeftButton);
            mouse(QEvent::MouseButtonRelease, at, Qt::LeftButton);
        };
    }
    static Step shiftClick(AcGePoint3d place) { return click(place, {}, Qt::LeftButton, Qt::ShiftModifier); }
    static Step hover(AcGePoint3d place, QPoint off) {
        return [=] { mouse(QEvent::MouseMove, view().toScreen(place) + off, Qt::NoButton); };
    }
    template <class Button> static Step press(const QString& text) {
        return [=] {
            QWidget* box = QApplication::activeModalWidget();
            for (Button* each : (box ? box : view().window())->findChildren<Button*>()) {
                if (each->text() != text)
                    continue;
                if constexpr (std::is_same_v<Button, QAction>)
                    return each->trigger();
                else
                    return each->click();
            }
            ADD_FAILURE() << "no " << text.toStdString();
        };
    }
    static Step close() {
        return [] { view().window()->close(); };
    }

    static std::string printed() {
        return find<CommandLine>()->findChild<QPlainTextEdit*>()->toPlainText().toStdString();
    }
    static DrawingView& view() { return *find<DrawingView>(); }
    static AcDbObjectIdArray entities() { return AcDbDatabase::working().entities(); }

private:
    template <class Widget> static Widget* find() {
        for (QWidget* each : QApplication::allWidgets()) {
            if (const auto found = dynamic_cast<Widget*>(each))
                return found;
        }
        return nullptr;
    }
    static void mouse(QEvent::Type type, QPointF at, Qt::MouseButton button, Qt::MouseButtons held = {},
                      Qt::KeyboardModifiers keys = Qt::NoModifier) {
        QMouseEvent event(type, at, view().mapToGlobal(at), button, held, keys);
        QApplication::sendEvent(&view(), &event);
    }
    // A command waits within the step that started it, and the next step answers it there. It is taken two
    // turns of the event loop later: the first may still be the one that brings the last answer.
    void takeNext() {
        const auto soon = [this](std::function<void()> work) { QTimer::singleShot(1, &timers, work); };
        soon([=, this] { soon([this] { take(); }); });
    }
    void take() {
        if (steps.empty()) { // and the window should go
            QTimer::singleShot(kPatience, &timers, [] { QApplication::exit(1); });
            return;
        }
        const Step step = std::move(steps.front());
        steps.pop_front();
        takeNext();
        step();
    }

    static constexpr int kPatience = 20000;
    std::deque<Step> steps;
    QObject timers; // end with the test
};

const AcGePoint3d kCorner{600, 400, 0}, kEdgeMiddle{300, 0, 0};

// Each time another process, which runs this test up to there and keeps its work in a folder of this one.
TEST_F(WindowInputTest, WorkIsKeptWhateverEndsTheProgram) {
    if (!qEnvironmentVariableIsSet("KIV_TEST_ROOT"))
        qputenv("KIV_TEST_ROOT", QFile::encodeName(folder.path()));
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const struct {
        const char* name;
        Step ending;
        std::function<bool(int)> hasEnded;
    } ways[] = {
        {"terminal", [] { std::raise(SIGHUP), std::raise(SIGHUP); }, testing::KilledBySignal(SIGHUP)},
        {"screen", [] { std::exit(1); }, testing::ExitedWithCode(1)},
    };
    const auto workUntil = [this](const char* name, const Step& ending) {
        std::signal(SIGHUP, SIG_DFL); // nohup has it ignored
        setInstallRoot(qEnvironmentVariable("KIV_TEST_ROOT") + '/' + name);
        const Step save = [this] { AcDbDatabase::working().saveCopy(path("earlier.dxf")); };
        use({type("Primitive_Box"), type("0,0,0"), type("600,400"), type("18"), save, type("COPY"),
             type("all"), type(""), type("0,0"), type("0,900"), ending});
    };
    for (const auto& [name, ending, hasEnded] : ways)
        EXPECT_EXIT(workUntil(name, ending), hasEnded, "");
    for (const auto& way : ways) {
        setInstallRoot(path(way.name));
        while (SpareDrawing::isLostWorkWritten())
            usleep(1000);
        ASSERT_THAT(SpareDrawing::lost(), SizeIs(1)) << way.name;
        EXPECT_EQ(read(way.name + QString("/recovery/1.dxf")), read("terminal/recovery/1.dxf")) << way.name;
    }
    EXPECT_THAT(AcDbDatabase::read(path("terminal/recovery/1.dxf"))->entities(), SizeIs(2));
}

TEST_F(WindowInputTest, PointsAreTypedAndClickedAndEntitiesDraggedOver) {
    AcGePoint3d start, end, level;
    double radius = 0;
    use({type("rectang"), type("0,0"), type("600,400"),
         // ends and middles of lines are caught
         type("LINE", Qt::Key_Space), click(kCorner, {3, -2}), click(kEdgeMiddle, {-3, 3}),
         click({}, {}, Qt::RightButton),
         [&] {
             const AcDbObjectPointer<AcDbLine> line(entities().back());
             ASSERT_TRUE(line);
             start = line->startPoint, end = line->endPoint;
         },
         // The right button is Enter: it starts the last command again, and ends what is being typed. With
         // the axes held, a line to beside the corner is level
         press<QToolButton>("正交"), click({}, {}, Qt::RightButton), type("0,600", Qt::Key_unknown),
         click({}, {}, Qt::RightButton), click({500, 600, 0}, {0, 30}), type(""),
         [&] { level = AcDbObjectPointer<AcDbLine>(entities().back())->endPoint; }, type("U"),
         // from left to right only what lies inside
         type("ERASE"), drag(kEdgeMiddle, {-8, 8}, kCorner, {8, -8}), type(""),
         [&] { EXPECT_THAT(entities(), SizeIs(1)); }, type("U"),
         // from right to left also what is touched, here all but the line, which is taken out again
         type("ERASE"), drag(kCorner, {8, -8}, kEdgeMiddle, {-8, 8}), type("R"), click({450, 200, 0}, {1, 0}),
         type(""),
         [&] {
             ASSERT_THAT(entities(), SizeIs(1));
             EXPECT_TRUE(AcDbObjectPointer<AcDbLine>(entities().front()));
         },
         // what a command would draw is shown on the way
         type("CIRCLE"), click(kCorner, {2, 2}), click(kEdgeMiddle, {2, 2}), type("ROTATE"),
         click(kEdgeMiddle, {1, 0}), type(""), click(kEdgeMiddle, {}), type("90"),
         [&] {
             const AcDbObjectPointer<AcDbCircle> circle(entities().back());
             ASSERT_TRUE(circle);
             radius = circle->radius;
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
    EXPECT_EQ(radius, 500);
    EXPECT_EQ(start, kCorner);
    EXPECT_EQ(end, kEdgeMiddle);
    EXPECT_NEAR(level.x, 500, 2);
    EXPECT_EQ(level.y, 600);
}

// The open list of names gets the click.
TEST_F(WindowInputTest, TheRightButtonIsEnterBehindTheNameOfACommandToo) {
    const auto clickBesideNames = [](QPoint place) {
        return [=] {
            QWidget* names = QApplication::activePopupWidget();
            ASSERT_TRUE(names);
            const QPointF at = view().mapToGlobal(place);
            QMouseEvent press(QEvent::MouseButtonPress, names->mapFromGlobal(at), at, Qt::RightButton,
                              Qt::RightButton, Qt::NoModifier);
            QApplication::sendEvent(names, &press);
            EXPECT_FALSE(names->isVisible());
        };
    };
    use({type("POIN", Qt::Key_unknown), clickBesideNames({20, -20}), // on the tools
         type("T", Qt::Key_unknown), clickBesideNames({20, 20}), type("1,2"),
         [] { EXPECT_THAT(entities(), SizeIs(1)); }, type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, ATypedDistanceGoesTowardsThePointer) {
    std::vector<AcGePoint3d> ends;
    use({type("RECTANG"), type("0,0"), type("600,400"), type("LINE"), type("300,0"),
         // towards the corner that the pointer catches; with the axes held, along the one that is nearer
         hover(kCorner, {3, -2}), type("250"), press<QToolButton>("正交"), type("-50"), type(""),
         [&] {
             for (AcDbObjectId id : entities()) {
                 if (const AcDbObjectPointer<AcDbLine> line(id); line)
                     ends.push_back(line->endPoint);
             }
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
    EXPECT_THAT(ends, testing::ElementsAre(AcGePoint3d{450, 200, 0}, AcGePoint3d{450, 150, 0}));
}

// From the corner of the room, where a place on the ground behind is what else lies under the pointer.
TEST_F(WindowInputTest, ThePointerCatchesACornerWhereverAPlaceIsWanted) {
    const AcGePoint3d corner{600, 400, 700}, under{600, 400, 0};
    AcGePoint3d point, onFloor, dragged, zoomed, tracked, free;
    addCommand("TEST", "POINTS", [&] {
        acedGetPoint("in the room", point);
        const KeepingLevel level;
        acedGetPoint("on the ground", onFloor);
    });
    const auto follow = [&](bool (*read)(GrEvent&), std::initializer_list<AcGePoint3d*> places) {
        GrEvent event;
        for (AcGePoint3d* place : places) {
            while (read(event) && event.type != GrEvent::Pick)
                *place = event.point;
        }
    };
    addCommand("TEST", "PLACES", [&] { follow(readPlace, {&dragged, &zoomed, &free}); });
    addCommand("TEST", "UNDER", [&] { follow(acedGrRead, {&tracked}); });
    const auto zoomIn = [&] {
        const QPointF at = view().toScreen(corner) + QPointF(3, -2);
        QWheelEvent wheel(at, view().mapToGlobal(at), {}, {0, 360}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(&view(), &wheel);
    };
    use({type("LINE"), type("0,0,700"), type("600,400,700"), type(""), press<QAction>("立體"), type("POINTS"),
         click(corner, {3, -2}), click(corner, {3, -2}), type("PLACES"), click(corner, {3, -2}),
         hover({300, 0, 0}, {}), hover(corner, {3, -2}), zoomIn, click(corner, {-2, 3}),
         press<QToolButton>("鎖點"), click(corner, {3, -2}), press<QToolButton>("鎖點"), type("UNDER"),
         click(corner, {3, -2}),
         // also in a system of the user's own, whose ground lies higher and is turned
         type("UCS"), type("3"), type("0,0,100"), type("0,1,100"), type("-1,0,100"), type("POINTS"),
         [&] {
             EXPECT_EQ(point, corner);
             EXPECT_EQ(onFloor, under);
         },
         click(corner, {3, -2}), click(corner, {3, -2}), type("UCS"), type(""), type("QUIT"),
         press<QPushButton>("不保存(&N)")});
    EXPECT_LT(point.distanceTo({400, -600, 600}), 1e-9);
    EXPECT_LT(onFloor.distanceTo({400, -600, 0}), 1e-9);
    EXPECT_EQ(dragged, under);
    EXPECT_EQ(zoomed, under);
    for (const AcGePoint3d& behind : {free, tracked}) {
        EXPECT_EQ(behind.z, 0);
        EXPECT_GT(behind.distanceTo(under), 300);
    }
    removeGroup("TEST");
}

TEST_F(WindowInputTest, WhatStandsOnTheGroundIsNotPlacedInTheAirFromTheFront) {
    AcGePoint3d anywhere, onFloor;
    addCommand("TEST", "POINTS", [&] {
        acedGetPoint("in the room", anywhere);
        const KeepingLevel level;
        acedGetPoint("on the ground", onFloor);
    });
    use({type("LINE"), type("0,0,0"), type("600,0,700"), type(""), press<QAction>("前視"), type("POINTS"),
         click({500, 0, 200}, {}), click({500, 0, 200}, {}), type("QUIT"), press<QPushButton>("不保存(&N)")});
    EXPECT_NEAR(anywhere.z, 200, 5);
    EXPECT_NEAR(onFloor.x, 500, 5);
    EXPECT_EQ(onFloor.z, 0);
    removeGroup("TEST");
}

// A wall cabinet is planned above the worktop that hides the wall's end.
TEST_F(WindowInputTest, TheGroundIsCaughtFromAboveAlsoUnderFurniture) {
    AcGePoint3d anywhere, onFloor;
    addCommand("TEST", "COVER", [] {
        auto worktop = std::make_unique<AcDb3dSolid>();
        worktop->createBox(700, 500, 30);
        worktop->transformBy(AcGeMatrix3d::translation({300, 100, 850}));
        AcDbDatabase::working().append(std::move(worktop));
    });
    addCommand("TEST", "POINTS", [&] {
        acedGetPoint("in the room", anywhere);
        const KeepingLevel level;
        acedGetPoint("on the ground", onFloor);
    });
    use({type("LINE"), type("0,0"), type("600,0"), type(""), type("COVER"), press<QAction>("全部"),
         type("POINTS"), click({0, 0, 0}, {3, 2}), click({0, 0, 0}, {3, 2}), type("QUIT"),
         press<QPushButton>("不保存(&N)")});
    EXPECT_GT(anywhere.distanceTo({0, 0, 0}), 1);
    EXPECT_EQ(onFloor, AcGePoint3d(0, 0, 0));
    removeGroup("TEST");
}

// Along a wall of 3000, whose second end is clicked where it is seen: at its top.
TEST_F(WindowInputTest, ThreeCabinetsOfAMetreFitAlongAWallOfThree) {
    struct Dialogs : NobodyThere {
        std::deque<QString> answers{"[櫥柜設計] 新項目", "[項目名稱] 項目名稱=林宅 OK", "[櫥柜設計] 新建地柜",
                                    "[地柜] 名稱=地柜 下一步"};
        std::optional<QString> nextAnswer() override {
            if (answers.empty())
                return {};
            const QString next = answers.front();
            answers.pop_front();
            return next;
        }
    } dialogs;
    for (int i = 0; i < 3; ++i)
        dialogs.answers.insert(dialogs.answers.end(),
                               {"[櫥柜] 預覽@@9,9 menu:添加", "[438] 單元寬度=1000 OK"});
    dialogs.answers.push_back("[櫥柜] 完成");
    const AcGePoint3d from{0, 0, 0}, top{3000, 0, 900};
    use({type("LINE"), type("0,0"), type("3000,0"), type("3000,0,900"), type(""), press<QAction>("立體"),
         type("MakeKit"), click(from, {3, -2}), click(top, {-3, 2}), type(""),
         // on the wall, which doesn't tell the side, and before it
         click({1500, 0, 0}, {2, 2}), click({1500, -900, 0}, {}),
         [] {
             AcDbExtents cabinets;
             for (AcDbObjectId id : entities()) {
                 AcDbExtents box;
                 if (const AcDbObjectPointer<AcDbBlockReference> part(id); part && part->getGeomExtents(box))
                     cabinets.addExt(box);
             }
             EXPECT_NEAR(cabinets.minPoint.x, -30, 1e-9); // of the worktop
             EXPECT_NEAR(cabinets.maxPoint.x, 3000, 1e-9);
             EXPECT_NEAR(cabinets.maxPoint.y, 0, 1e-9);
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
    EXPECT_TRUE(dialogs.answers.empty());
}

TEST_F(WindowInputTest, TheViewIsZoomedAtThePointerAndTurned) {
    double before = 0, wheeled = 0, turned = 0, fitted = 0;
    QPointF corner, afterWheel;
    const auto size = [](double& pixel) { return [&pixel] { pixel = view().pixelSize(); }; };
    use({type("RECTANG"), type("0,0"), type("600,400"), press<QAction>("全部"), size(before),
         [&] {
             corner = view().toScreen(kCorner);
             QWheelEvent towards(corner, view().mapToGlobal(corner), {}, {0, 240}, Qt::NoButton,
                                 Qt::NoModifier, Qt::NoScrollPhase, false);
             QApplication::sendEvent(&view(), &towards);
             afterWheel = view().toScreen(kCorner);
         },
         size(wheeled), drag(kEdgeMiddle, {}, kEdgeMiddle, {0, -200}, Qt::RightButton),
         // from the side the rectangle is lower than it is deep
         [&] {
             turned = view().toScreen({0, 0, 0}).y() - view().toScreen({0, 400, 0}).y();
         },
         type("PLAN"), type(""), size(fitted), type("QUIT"), press<QPushButton>("不保存(&N)")});
    EXPECT_LT((afterWheel - corner).manhattanLength(), 1);
    EXPECT_LT(wheeled, before * 0.9);
    EXPECT_LT(std::abs(turned), 0.9 * 400 / wheeled);
    EXPECT_NEAR(fitted, before, before * 0.01);
}

// So do the rows of the lists.
TEST_F(WindowInputTest, WhatAWindowTakesComesInTheDrawingsOrder) {
    const AcGePoint3d start{0, 0, 0}, end{800, 0, 0};
    use({type("POINT"), type("400,0"), type("POINT"), type("0,0"), type("POINT"), type("800,0"),
         type("POINT"), type("200,0"), press<QAction>("全部"), drag(start, {-9, -9}, end, {9, 9}),
         [] { EXPECT_EQ(selectedEntities(), entities()); }, type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, WhatIsSelectedFirstIsTakenByTheNextCommand) {
    const AcGePoint3d a{0, 0, 0}, b{400, 0, 0}, c{800, 0, 0};
    const auto expectSelected = [](std::vector<int> places) {
        return [=] {
            AcDbObjectIdArray expected;
            for (int place : places)
                expected.push_back(entities()[place]);
            EXPECT_EQ(selectedEntities(), expected);
        };
    };
    use({type("POINT"), type("0,0"), type("POINT"), type("400,0"), type("POINT"), type("800,0"),
         press<QAction>("全部"),
         // clicks add, also a window does; Shift takes out; Esc clears
         click(b, {1, 1}), click(a, {}), expectSelected({1, 0}), click(b, {-30, -30}),
         drag(c, {-9, -9}, c, {9, 9}), expectSelected({1, 0, 2}), shiftClick(a), expectSelected({1, 2}),
         drag(c, {-9, -9}, c, {9, 9}, Qt::LeftButton, Qt::ShiftModifier), expectSelected({1}),
         type("", Qt::Key_Escape), expectSelected({}),
         // a command whose first question is a selection doesn't ask for it
         click(a, {}), click(b, {}), type("MOVE"), expectSelected({0, 1}), type("0,0"), type("0,300"),
         expectSelected({}),
         [&] {
             EXPECT_THAT(printed(), HasSubstr("選取了 2 個物體。"));
             EXPECT_EQ(AcDbObjectPointer<AcDbPoint>(entities()[1])->position, (AcGePoint3d{400, 300, 0}));
         },
         // one that asks for something else leaves it alone, and so does its own selection afterwards
         click(c, {}), type("LINE"), expectSelected({}), type("", Qt::Key_Escape), press<QAction>("刪除"),
         shiftClick(c), click(c, {}), expectSelected({2}), shiftClick(c), expectSelected({}),
         type("", Qt::Key_Escape), [] { EXPECT_THAT(entities(), SizeIs(3)); }, click(c, {}),
         press<QAction>("刪除"), [] { EXPECT_THAT(entities(), SizeIs(2)); }, type("U"),
         [] {
             EXPECT_THAT(entities(), SizeIs(3));
             EXPECT_THAT(printed(), HasSubstr("復原 ERASE"));
             leaveSelected({entities().front()}); // as a command does
         },
         press<QAction>("刪除"), [] { EXPECT_THAT(entities(), SizeIs(2)); }, type("QUIT"),
         press<QPushButton>("不保存(&N)")});
}

// A pen or a quick hand moves while it clicks. The board lies on a larger one, and its edge is 4 pixels away.
TEST_F(WindowInputTest, AClickByAnUnsteadyHandTakesOnlyWhatWasClicked) {
    const QPoint still[] = {{0, 0}, {5, 0}, {8, 0}, {-8, 0}, {0, 8}, {0, -8}, {-6, 6}};
    const QPoint dragged[] = {{-15, 0}, {-2, -13}, {-11, 11}};
    const AcGePoint3d edge{600, 200, 30};
    addCommand("TEST", "BOARDS", [] {
        for (const double size : {1000, 600}) {
            auto board = std::make_unique<AcDb3dSolid>();
            board->createBox(size, size, size == 600 ? 60 : 20);
            board->transformBy(AcGeMatrix3d::translation({size / 2, size / 2, 0}));
            AcDbDatabase::working().append(std::move(board));
        }
    });
    std::deque<Step> steps{type("BOARDS"), press<QAction>("全部")};
    const auto expectAfter = [&](QPoint way, size_t taken) {
        const Step slip = drag(edge, {-4, 0}, edge, QPoint(-4, 0) + way);
        const Step look = [=] {
            EXPECT_THAT(selectedEntities(), SizeIs(taken)) << way.x() << ' ' << way.y();
            EXPECT_TRUE(std::ranges::count(selectedEntities(), entities().back()));
        };
        steps.insert(steps.end(), {slip, look, type("", Qt::Key_Escape)});
    };
    for (const QPoint way : still)
        expectAfter(way, 1);
    for (const QPoint way : dragged)
        expectAfter(way, 2);
    steps.insert(steps.end(),
                 {type("ERASE"), drag(edge, {-4, 0}, edge, {4, 0}),
                  drag(edge, {}, edge, {4, 0}, Qt::RightButton), [] { EXPECT_THAT(entities(), SizeIs(1)); },
                  type("QUIT"), press<QPushButton>("不保存(&N)")});
    use(std::move(steps));
    removeGroup("TEST");
}

// Otherwise 60 and 600,0 would make 60600,0.
TEST_F(WindowInputTest, HalfAnAnswerIsDroppedWhereAClickGivesTheWholeOne) {
    const auto half = [](const QString& text) { return type(text, Qt::Key_unknown); };
    const auto expectEnd = [](AcGePoint3d end) {
        return [=] {
            const AcDbObjectPointer<AcDbLine> line(entities().back());
            ASSERT_TRUE(line);
            EXPECT_EQ(line->endPoint, end);
        };
    };
    const Step hasty = [=] { // before the program has worked off the first click
        click(kCorner, {})();
        click(kEdgeMiddle, {})();
        half("70")();
    };
    const AcGePoint3d nowhere{300, 200, 0};
    use({type("RECTANG"),
         type("0,0"),
         type("600,400"),
         press<QAction>("全部"),
         type("LINE"),
         half("60"),
         click(kCorner, {}),
         type("600,0"),
         expectEnd({600, 0, 0}),
         half("60"),
         press<QAction>("直線\tLINE"),
         hasty,
         type("0,0"),
         expectEnd({700, 0, 0}),
         half("60"),
         press<QAction>("刪除"),
         half("a"),
         click(kEdgeMiddle, {}),
         half("al"),
         click(nowhere, {}), // gives no answer
         drag(nowhere, {}, nowhere, {0, 40}, Qt::MiddleButton),
         type("l"),
         type(""),
         [] { EXPECT_THAT(entities(), SizeIs(0)); },
         type("QUIT"),
         press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, HalfAnAnswerAlsoGivesWayWhereSomethingFollowsThePointer) {
    AcGePoint3d next;
    addCommand("TEST", "FOLLOW", [&] {
        GrEvent event;
        while (readPlace(event) && event.type != GrEvent::Pick)
            ;
        acedGetPoint("next", next);
    });
    const Step hasty = [] { // before the program has worked off the click
        click({300, 200, 0}, {})();
        type("7", Qt::Key_unknown)();
    };
    use({type("FOLLOW"), hover({300, 200, 0}, {}), type("60", Qt::Key_unknown), hasty, type(",8"),
         [&] { EXPECT_EQ(next, AcGePoint3d(7, 8, 0)); }, type("QUIT")});
    removeGroup("TEST");
}

TEST_F(WindowInputTest, ACommandThatIsChosenClosesTheListOfNames) {
    use({type("POINT"), type("0,0"), type("POINT"), type("1,0"), type("U", Qt::Key_unknown),
         [] { EXPECT_TRUE(QApplication::activePopupWidget()); }, press<QAction>("復原"),
         [] {
             EXPECT_FALSE(QApplication::activePopupWidget());
             EXPECT_THAT(entities(), SizeIs(1));
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, ABlankFromAnInputMethodIsTheSpaceBarUnlessItBelongsToAText) {
    std::deque<Step> session;
    for (const char* text : {"TEXT", " ", "0,0", " ", " ", "　", "　", "備", " ", "註"})
        session.push_back(typeByInputMethod(text));
    session.insert(session.end(), {type(""),
                                   [] {
                                       ASSERT_THAT(entities(), SizeIs(1));
                                       const AcDbObjectPointer<AcDbText> text(entities().front());
                                       EXPECT_EQ(text->textString, "　備 註");
                                   },
                                   type("QUIT"), press<QPushButton>("不保存(&N)")});
    use(session);
}

// Here with a screen as wide, but higher.
TEST_F(WindowInputTest, AMaximisedWindowOfALargerScreenFitsWhenItIsMadeSmaller) {
    QWidget last;
    const QRect screen = last.screen()->availableGeometry();
    last.setGeometry(screen.adjusted(100, 100, -100, 300));
    last.setWindowState(Qt::WindowMaximized);
    QSettings(installRoot() + "/user/Window.ini", QSettings::IniFormat)
        .setValue("Window", last.saveGeometry());
    use({[&] {
             EXPECT_TRUE(view().window()->isMaximized());
             view().window()->showNormal();
         },
         [&] { EXPECT_TRUE(screen.contains(view().window()->geometry())); }, type("QUIT")});
}

TEST_F(WindowInputTest, TheFirstCornerOfASelectionWindowStaysInTheDrawing) {
    const AcGePoint3d a{0, 0, 0}, b{400, 0, 0};
    use({type("POINT"), type("0,0"), type("POINT"), type("400,0"), type("POINT"), type("800,0"),
         press<QAction>("全部"), click(a, {-30, -30}), drag(b, {}, a, {}, Qt::MiddleButton), click(b, {9, 9}),
         [] { EXPECT_THAT(selectedEntities(), SizeIs(2)); }, type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, WithoutGroupsABoardIsPickedWithWhatItCarries) {
    AcDbObjectIdArray taken; // by a command that takes single boards out of their cabinets
    addCommand("TEST", "SINGLY", [&] { acedSSGet("add", "remove", {.singly = true}, taken); });
    const AcGePoint3d a{0, 0, 0}, b{400, 0, 0};
    use({type("POINT"),
         type("0,0"),
         type("POINT"),
         type("400,0"),
         type("POINT"),
         type("800,0"),
         press<QAction>("全部"),
         [] {
             const AcDbObjectIdArray all = entities();
             for (const AcDbObjectIdArray& members : {AcDbObjectIdArray{all[0], all[1]}, all}) {
                 AcDbObjectPointer<AcDbGroup> group(AcDbDatabase::working().addGroup({}), AcDb::kForWrite);
                 for (AcDbObjectId member : members)
                     group->append(member);
             }
         },
         click(b, {}),
         [] { EXPECT_THAT(selectedEntities(), SizeIs(3)); },
         type("SINGLY"),
         [&] { EXPECT_EQ(taken, AcDbObjectIdArray{entities()[1]}); },
         type("SINGLY"), // the next time it asks
         type(""),
         [&] { EXPECT_EQ(taken, AcDbObjectIdArray()); },
         press<QToolButton>("群組"),
         click(b, {}),
         [] { EXPECT_THAT(selectedEntities(), SizeIs(1)); },
         type("", Qt::Key_Escape),
         click(a, {}),
         [] { EXPECT_THAT(selectedEntities(), SizeIs(2)); },
         press<QToolButton>("群組"),
         type("QUIT"),
         press<QPushButton>("不保存(&N)")});
    removeGroup("TEST");
}

TEST_F(WindowInputTest, ACommandOfAnotherWindowDoesNotGoOnWithTheSelectionWindowOfTheUser) {
    use({type("POINT"), type("0,0"), type("POINT"), type("400,0"), press<QAction>("全部"),
         click({0, 0, 0}, {-30, -30}), [] { acedPostCommand("ERASE"); }, click({400, 0, 0}, {}), type(""),
         [] {
             ASSERT_THAT(entities(), SizeIs(1));
             EXPECT_EQ(AcDbObjectPointer<AcDbPoint>(entities().front())->position, AcGePoint3d());
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, DialogsAreToldOfPicksAndOfWhatACommandHasDrawnBesideThem) {
    QRect told, pick, drawn;
    addCommand("TEST", "DRAWN", [&] {
        const AcGePoint3d from{300, 200, 0}, to{500, 300, 0};
        AcDbObjectId picked;
        acedEntSel("which", picked);
        acedGrDraw(from, to, 1);
        const auto corner = [](AcGePoint3d point) {
            return view().mapToGlobal(view().toScreen(point).toPoint());
        };
        told = dialogSurroundings().inSight().front();
        pick = {corner({0, 0, 0}), QSize(1, 1)};
        drawn = QRect(corner(from), corner(to)).normalized();
    });
    use({type("POINT"), type("0,0"), type("POINT"), type("800,400"), press<QAction>("全部"), type("DRAWN"),
         click({0, 0, 0}, {}), type("QUIT"), press<QPushButton>("不保存(&N)")});
    removeGroup("TEST");
    EXPECT_TRUE(told.adjusted(-2, -2, 2, 2).contains(drawn | pick));
    EXPECT_FALSE(told.contains(pick.translated(-50, 0)));
}

TEST_F(WindowInputTest, AClickIntoTheVoidKeepsTheQuestion) {
    use({type("CIRCLE"), type("0,0"), type("100"), press<QAction>("全部"), type("OFFSET"), type("20"),
         click({0, 0, 0}, {}), // beside the line
         type("line"),         // mistyped
         click({100, 0, 0}, {}), type("200,0"), type(""),
         [] {
             EXPECT_THAT(printed(), HasSubstr("沒有點到物體。"));
             EXPECT_THAT(entities(), SizeIs(2));
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, HastyClicksAnswerOneQuestionEach) {
    const AcGePoint3d a{0, 0, 0}, b{600, 0, 0}, c{600, 400, 0};
    use({type("RECTANG"), type("0,0"), type("600,400"), press<QAction>("全部"), type("LINE"), doubleClick(a),
         [=] { // before the program has worked off the first
             click(b, {})();
             click(c, {})();
         },
         type(""),
         [=] {
             ASSERT_THAT(entities(), SizeIs(3));
             EXPECT_EQ(AcDbObjectPointer<AcDbLine>(entities()[1])->endPoint, b);
             EXPECT_EQ(AcDbObjectPointer<AcDbLine>(entities()[2])->endPoint, c);
         },
         type("CIRCLE"), click(a, {}),
         doubleClick(b), // the second half would open the dialog for what is there
         [] {
             EXPECT_THAT(entities(), SizeIs(4));
             EXPECT_THAT(printed(), Not(HasSubstr("ATTEDIT")));
         },
         type("QUIT"), press<QPushButton>("不保存(&N)")});
}

TEST_F(WindowInputTest, ACommandIsLeftForAnotherAndTheWindowKeepsUnsavedWork) {
    const QString file = path("kept.dxf");
    ASSERT_TRUE(AcDbDatabase::working().save(file));
    AcDbDatabase::working().setFileName(file);
    use({type("LINE"), type("0,0"), type("", Qt::Key_Escape), type("NOSUCH"),
         [&] {
             EXPECT_THAT(printed(), HasSubstr("*取消*"));
             EXPECT_THAT(printed(), HasSubstr("沒有命令「NOSUCH」。"));
             EXPECT_THAT(entities(), SizeIs(0));
         },
         type("CIRCLE"), press<QAction>("使用手冊\tKivBook"), // which leaves the question standing
         type("0,0"), type("50"), [&] { EXPECT_THAT(entities(), SizeIs(1)); }, type("MOVE"),
         press<QAction>("復原"), // a menu's entry while MOVE still asks
         [&] { EXPECT_THAT(entities(), SizeIs(0)); }, type("POINT"), type("1,2"), close(),
         press<QPushButton>("取消"),
         // the last line but one again
         type("", Qt::Key_Up), type("", Qt::Key_Up), type(""), type("3,4"), close(),
         press<QPushButton>("保存(&S)")});
    const auto saved = AcDbDatabase::read(file);
    ASSERT_TRUE(saved);
    ASSERT_THAT(saved->entities(), SizeIs(2));
    EXPECT_TRUE(AcDbObjectPointer<AcDbPoint>(saved->entities().back()));
}

} // namespace
