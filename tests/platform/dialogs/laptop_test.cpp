#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/screen_fit.h"
#include "platform/dialogs/surroundings.h"
#include "tests/platform/dialogs/script.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QScreen>
#include <QScrollArea>

namespace {

struct TallDialog : Dialog {
    double length = 0;
    TallDialog() : Dialog(1, "高") {
        row(label("長:"), edit(1011, length));
        row(picture(1000, 100, 5000));
        buttons(ok("確定"));
    }
};

TEST(Laptop, ADialogThatIsTallerThanTheScreenScrollsAboveItsButtons) {
    TallDialog dialog;
    dialog.show();
    const QWidget* window = dialog.widget(Dialog::OK)->window();
    EXPECT_LT(window->height(), window->screen()->availableSize().height());
    EXPECT_TRUE(window->testAttribute(Qt::WA_Moved)); // or its title bar may be above the screen
    EXPECT_TRUE(window->screen()->availableGeometry().contains(window->frameGeometry()));
    const auto* area = window->findChild<QScrollArea*>();
    ASSERT_TRUE(area);
    EXPECT_TRUE(area->isAncestorOf(dialog.widget(1011)));
    EXPECT_FALSE(area->isAncestorOf(dialog.widget(Dialog::OK)));
}

// It has a list, so that the user may make it larger.
TEST(Laptop, ADialogIsNeverNarrowerThanWhatStandsInIt) {
    Dialog dialog(3, "短");
    dialog.columns(dialog.picture(1000, 250, 100), dialog.list(1001), dialog.picture(1002, 250, 100));
    dialog.show();
    EXPECT_GE(dialog.window()->minimumWidth(), 650);
    EXPECT_EQ(dialog.window()->size(), dialog.window()->sizeHint()); // also beyond two thirds of the screen
}

// As the library of fittings, whose lists need all the width that there is.
TEST(Laptop, AWindowKeepsTheWidthThatItAskedForWhereItsHeightHasNoRoom) {
    Dialog dialog(5, "庫");
    dialog.columns(dialog.list(1001), dialog.picture(1000, 100, 1000));
    dialog.standAlone({700, 740});
    dialog.show();
    const QSize screen = dialog.window()->screen()->availableSize();
    EXPECT_EQ(dialog.window()->width(), 700);
    EXPECT_LT(dialog.window()->height(), screen.height());
}

TEST(Laptop, AListGivesWayToTheButtonsBesideIt) {
    Dialog dialog(4, "寬");
    dialog.columns(dialog.report(1001, {{"名稱", 3000}}), dialog.button(1002, "增加", [] {}));
    dialog.show();
    EXPECT_LT(dialog.window()->width(), dialog.window()->screen()->availableSize().width());
    EXPECT_FALSE(dialog.window()->findChild<QScrollArea*>());
}

TEST(Laptop, AListOpensWithItsLinesAndTakesAllThatALargerWindowHasLeft) {
    Dialog dialog(8, "表");
    dialog.group("其他", dialog.label("甲"));
    dialog.list(1001).lines(5);
    dialog.show();
    const int opened = dialog.widget(1001)->height();
    EXPECT_LT(opened, 150);
    dialog.window()->resize(dialog.window()->size() + QSize(0, 200));
    EXPECT_EQ(dialog.widget(1001)->height(), opened + 200);
}

// A screen of 1280 x 720 with a command line along its lower edge.
TEST(Placing, ADialogGivesWayToWhatWasPicked) {
    const QRect screen(0, 0, 1280, 720), line(0, 600, 1280, 120);
    const QSize size(400, 300);
    struct {
        const char* name;
        QPoint wanted;
        std::vector<QRect> picked;
        QRect expected;
    } cases[] = {
        {"nothing in the way", {440, 210}, {}, {{440, 210}, size}},
        {"a board in the middle", {440, 210}, {{500, 100, 300, 450}}, {{100, 210}, size}},
        {"only its right has room", {440, 210}, {{200, 0, 500, 600}}, {{700, 210}, size}},
        {"over the command line", {440, 500}, {}, {{440, 300}, size}},
        {"beyond the corner", {1200, -50}, {}, {{880, 0}, size}},
        {"everything picked, and one board of it", {440, 0}, {screen, {400, 0, 300, 600}}, {{700, 0}, size}},
        {"larger than the screen", {-60, -200}, {}, {0, 0, 1500, 900}},
    };
    for (const auto& [name, wanted, picked, expected] : cases) {
        std::vector<QRect> areas = picked;
        areas.push_back(line);
        EXPECT_EQ(freePlace(wanted, expected.size(), screen, areas), expected.topLeft()) << name;
    }
}

// Some desktops move a window while they put it into its borders, before it is drawn.
TEST(Placing, ADialogComesBackToWhereTheUserAndNobodyElseHasPutIt) {
    struct Movable : Dialog {
        Movable() : Dialog(2, "可移動") { row(label("長:")); }
    };
    constexpr QPoint kBorder(4, 27), kWay(37, 11);
    QPoint first, expected;
    for (const QPoint byUser : {QPoint(), QPoint(), kWay, QPoint(), QPoint()}) {
        Movable dialog;
        dialog.show();
        QWidget& window = *dialog.window();
        if (first.isNull())
            first = expected = window.pos();
        EXPECT_EQ(window.pos(), expected);
        window.move(expected + kBorder);
        QApplication::processEvents();
        if (!byUser.isNull())
            window.move(expected = first + byUser);
        dialog.close();
    }
}

TEST(Placing, ADialogThatGrowsStaysOnTheScreenAndBesideWhatWasPicked) {
    struct Growing : Dialog {
        Growing() : Dialog(6, "展開") {
            row(picture(1000, 100, 100));
            row(picture(1001, 300, 300));
            setVisible(1001, false);
        }
    };
    ensureApplication();
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    const QRect picked(screen.center() + QPoint(-100, 90), QSize(300, 60));
    dialogSurroundings().inSight = [&] { return std::vector{picked}; };
    for (const QPoint place : {screen.center() - QPoint(60, 90), screen.bottomRight() - QPoint(200, 200)}) {
        Growing dialog;
        dialog.moveTo(place);
        dialog.show();
        QApplication::processEvents();
        EXPECT_FALSE(dialog.window()->geometry().intersects(picked));
        dialog.setVisible(1001);
        QApplication::processEvents();
        const QRect taken = dialog.window()->geometry();
        EXPECT_GT(taken.height(), 400);
        EXPECT_TRUE(screen.contains(taken));
        EXPECT_FALSE(taken.intersects(picked));
    }
    dialogSurroundings() = {};
}

// As a report of checks that has more lines than the one before.
TEST(Placing, ADialogThatGrewWhileItWasClosedStaysOnTheScreen) {
    Dialog dialog(7, "報告");
    dialog.list(1001);
    dialog.widget(1001)->setFixedHeight(20);
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    dialog.moveTo(screen.bottomLeft() - QPoint(0, 100));
    dialog.show();
    dialog.close();
    dialog.widget(1001)->setFixedHeight(240);
    dialog.show();
    QApplication::processEvents();
    EXPECT_GT(dialog.window()->height(), 240);
    EXPECT_TRUE(screen.contains(dialog.window()->geometry()));
}

TEST(Placing, ADialogIsWideEnoughForItsTitleAndNeverWithoutOne) {
    dialogSurroundings().task = [] { return QString("左右旁板的長長的標題"); };
    Dialog dialog;
    dialog.show();
    EXPECT_EQ(dialog.window()->windowTitle(), "左右旁板的長長的標題");
    EXPECT_GE(dialog.window()->width(), widthForTitle(*dialog.window()));
    dialogSurroundings() = {};
}

TEST(Laptop, TheWideDigitsOfAChineseKeyboardAreNumbers) {
    const Script script({"[1] 1011=６００。５ OK"});
    TallDialog dialog;
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.length, 600.5);
}

} // namespace
