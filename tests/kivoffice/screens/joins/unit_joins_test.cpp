/*
 * Runs the commands and functions that join screens and checks where the screens, their desks and
 * the column end up. The fixture draws four screens and three desks in a fixed order that the
 * scripts rely on: $1 to $4 are the screens, $5 to $7 the desks, and what a test draws next is $8.
 * The answers give the base first, then each further screen with what goes along with it, and last
 * the side, if the join has one. Results are read by opening the entities again, so they show what
 * the drawing holds.
 */
#include "kivoffice/screens/joins/unit_joins.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivoffice/screens/joins/unit_ends.h"
#include "kivoffice/screens/units/single_unit.h"
#include "tests/support/person.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

// The tolerance lets expected places be written with four decimals, such as 35.3553.
MATCHER_P(IsAt, point, "is at " + testing::PrintToString(point)) {
    return arg.isEqualTo(point, {1e-3, 1e-3});
}

// Four screens of 1000 that run along X, 2000 apart. The first is the base; its finish is at the origin.
class UnitJoins : public Installed {
protected:
    UnitJoins() {
        // The size is read before the new screen is added, so they lie at Y 0, 2000, 4000 and
        // 6000. The heights differ so that a column's height tells which screen it follows.
        for (const double height : {1500, 1200, 1800, 1100})
            screens.push_back(drawScreen(
                {.startPt = {-1000, 2000. * screens.size()}, .endPt = {0, 2000. * screens.size()}}, height));
        for (int i = 1; i < 4; ++i) // on the left of the screen, 400 from its start
            desks.push_back(kiv_MakePoint({-600, 2000. * i + 300, 700}, "0"));
    }

    static AcDbObjectId drawScreen(const SegUnit& unit, double height = 1500, const QString& style = "619",
                                   double width = 1000) {
        constexpr double kKickBoardAndRails = 148;
        FoldScreen2 screen;
        screen.InitData(style);
        screen.segments = {ScrSegment(width, height - kKickBoardAndRails)};
        screen.segments[0].unit = unit;
        EXPECT_TRUE(screen.Rebuild());
        return screen.id;
    }

    static SegUnit unitOf(AcDbObjectId screen) { return openAs<FoldScreen2>(screen)->GetSegUnitData(); }
    // Null if the last entity is no column, which is how a join without one is recognised.
    static std::unique_ptr<FsColoum> column() {
        return openAs<FsColoum>(AcDbDatabase::working().lastEntity());
    }
    static QString everything() { return run("LIST\nall"); }

    static AcGePoint3d placeOf(AcDbObjectId point) { return AcDbObjectPointer<AcDbPoint>(point)->position; }

    // The answers that take the start of screen i, from 1, in the middle of its cover, with its desk.
    static QString startWithDesk(int i) {
        // For i = 1 these are "$2 @-900,2000,1200" and "$5". The screen starts at -1000, so a pick
        // at -900 is nearer to its start than to its finish.
        return QString("$%1 @-900,%2,1200\n$%3\n").arg(i + 1).arg(2000 * i).arg(i + 4);
    }

    // The desk must have turned with its screen as well as moved: a start of 50,0 at 0 degrees
    // puts it at 450,300,700.
    void expectRunning(int i, const AcGePoint3d& start, double degrees) const {
        const double angle = degrees * fullTurn / 360;
        EXPECT_THAT(unitOf(screens[i]).startPt, IsAt(start));
        EXPECT_THAT(unitOf(screens[i]).endPt, IsAt(acutPolar(start, angle, 1000)));
        const AcGePoint3d desk = acutPolar(acutPolar(start, angle, 400), angle + fullTurn / 4, 300);
        EXPECT_THAT(placeOf(desks[i - 1]), IsAt(desk + AcGeVector3d{0, 0, 700}));
    }

    void expectBaseUnmoved() const {
        EXPECT_THAT(unitOf(screens[0]).startPt, IsAt(AcGePoint3d{-1000, 0}));
        EXPECT_THAT(unitOf(screens[0]).endPt, IsAt(AcGePoint3d{0, 0}));
    }

    const QString base = "$1 @-100,0,1500\n";
    AcDbObjectIdArray screens, desks;
};

TEST_F(UnitJoins, EveryJoinBringsItsScreensAndDesksAndOneUndoTakesItBack) {
    const QString left = "0,900", right = "0,-900";
    // The column is 50 square with its middle at 25,0. At 45 degrees the start lies on a circle of
    // 50 about 0,-50 or 0,50: 50 sin 45 = 35.3553 and 50 - 50 cos 45 = 14.6447. In a star it lies
    // 25 from the middle at 60 degrees: 25 + 12.5 = 37.5 and 21.6506.
    const struct {
        QString command, direction;
        std::vector<std::pair<AcGePoint3d, double>> placed; // start and direction
        // The height of the tallest screen that takes part, or 0 where the join makes no column.
        double columnHeight;
    } cases[] = {
        {"LineFix_NoClm", "", {{{0, 0}, 0}}, 0},
        {"Line_FixFs2", "", {{{50, 0}, 0}}, 1500},
        {"L_FixFs2", right, {{{25, -25}, -90}}, 1500},
        {"L_FixFs2", left, {{{25, 25}, 90}}, 1500},
        {"Lnot90_Fs2", right, {{{35.3553, -14.6447}, -45}}, 1500},
        {"Lnot90_Fs2", left, {{{35.3553, 14.6447}, 45}}, 1500},
        {"T_FixFs2", right, {{{25, -25}, -90}, {{50, 0}, 0}}, 1800},
        {"T_FixFs2", left, {{{25, 25}, 90}, {{50, 0}, 0}}, 1800},
        {"Star_FixFs2", "", {{{37.5, -21.6506}, -60}, {{37.5, 21.6506}, 60}}, 1800},
        {"Cross_FixFs2", "", {{{25, -25}, -90}, {{50, 0}, 0}, {{25, 25}, 90}}, 1800},
    };
    // X now runs along the world's Y and Y along its Z, so a join that mixed up the two systems
    // would miss the places above.
    run("UCS\n3\n70,80,90\n70,99,90\n70,80,99");
    const QString before = everything();
    for (const auto& c : cases) {
        SCOPED_TRACE((c.command + ' ' + c.direction).toStdString());
        QString script = c.command + '\n' + base;
        for (int i = 1; i <= std::ssize(c.placed); ++i)
            script += startWithDesk(i);
        run(script + c.direction);
        expectBaseUnmoved();
        for (int i = 1; i <= std::ssize(c.placed); ++i)
            expectRunning(i, c.placed[i - 1].first, c.placed[i - 1].second);
        EXPECT_EQ(column() ? column()->height : 0, c.columnHeight);
        if (column()) {
            EXPECT_THAT(column()->sockets[0].point, IsAt(AcGePoint3d{0, 0, 25}));
        }
        run("U");
        EXPECT_EQ(everything(), before);
    }
}

TEST_F(UnitJoins, TheHeightsAreSortedForTheColumnsRule) {
    // The T column takes h2, the middle one of 1200, 1500 and 1800, and adds 10. The end column
    // takes h4, which for a single screen of 1500 is that height, and adds 7.
    write("kivdat/FsColoum.dat",
          "619\tT形柱\tFsColoum/619_T.dwg\th2\t10\n619\t端柱\tFsColoum/619_End.dwg\th4\t7\n");
    run("T_FixFs2\n" + base + startWithDesk(1) + startWithDesk(2) + "0,900");
    EXPECT_EQ(column()->height, 1510);
    run("AddEndColoum\n$5\n$1 @-900,0,300\n<enter>");
    EXPECT_EQ(column()->height, 1507);
    EXPECT_THAT(column()->sockets[0].point, IsAt(AcGePoint3d{-1000, 0, 25}));
    EXPECT_THAT(column()->sockets[0].direction, IsAt(AcGePoint3d{-900, 0, 25}));
}

TEST_F(UnitJoins, EachScreenStandsOnItsOwnFeet) {
    AcDbDatabase::working().erase(screens[1]);
    FoldScreen2 tall;
    tall.InitData("619");
    tall.elevation = 60; // 35 more than the base has
    tall.segments = {ScrSegment(1000, 1000)};
    tall.segments[0].unit = {.startPt = {-1000, 2000}, .endPt = {0, 2000}};
    ASSERT_TRUE(tall.Rebuild());
    const QString placed = "$#" + tall.id.handle() + " @-900,2000,900\n<enter>";
    for (const char* command : {"LineFix_NoClm\n", "Line_FixFs2\n", "L_FixFs2\n"}) {
        // The second character tells L_FixFs2, which also asks for a side, from the two straight
        // joins.
        run(command + base + placed + (*command == 'L' && command[1] == '_' ? "\n0,900" : ""));
        EXPECT_EQ(unitOf(AcDbDatabase::working().objectByHandle(tall.id.handle())).startPt.z, 0) << command;
        run("U");
    }
    tall.segments[0].side1 = tall.segments[0].side2 = {ScrLay(1500)};
    ASSERT_TRUE(tall.Rebuild());
    run("Line_FixFs2\n" + base + placed);
    // The column stands at the base's foot, at 25, and must reach the top of the screen that
    // stands at 60.
    EXPECT_EQ(column()->sockets[0].point.z + column()->height, tall.GetTotalHeight());
}

// A quarter circle of radius 1000 that leaves 0,-5000 along X and turns left, and its mirror image.
TEST_F(UnitJoins, AnArcIsJoinedAlongItsTangentAlsoWhenItIsMirrored) {
    // The width is the length along the arc: fullTurn * 250 is a quarter of the way round a radius
    // of 1000, so the arc ends at 1000,-4000.
    drawScreen({.startPt = {0, -5000}, .isArc = true, .centerPt = {0, -4000}}, 1500, "619", fullTurn * 250);
    const AcDbObjectId arc = AcDbDatabase::working().lastEntity();
    run("Line_FixFs2\n$8 @1000,-4050,500\n" + startWithDesk(1));
    expectRunning(1, {1000, -3950}, 90);
    run("MIRROR\n$8\n0,-5000\n9,-5000\nY");
    // If mirroring has put a new entity in place of the arc, the old id is erased and the handle
    // comes from the last entity.
    const QString mirrored =
        QString("$#%1 ").arg((arc.isErased() ? AcDbDatabase::working().lastEntity() : arc).handle());
    run("Line_FixFs2\n" + mirrored + "@1000,-5950,500\n" + startWithDesk(2));
    expectRunning(2, {1000, -6050}, -90);
    run("LineFix_NoClm\n" + mirrored + "@50,-5000,500\n" + startWithDesk(3));
    expectRunning(3, {0, -5000}, 180);

    // Here the arc is the one that moves. Its finish comes to the origin, and as it now turns
    // right, its start lands at 1000,1000.
    run("LineFix_NoClm\n" + base + mirrored + "@1000,-5950,500\n<enter>");
    const SegUnit moved = unitOf(AcDbDatabase::working().objectByHandle(mirrored.mid(2).trimmed()));
    EXPECT_THAT(moved.endPt, IsAt(AcGePoint3d{0, 0}));
    EXPECT_THAT(moved.startPt, IsAt(AcGePoint3d{1000, 1000}));
}

TEST_F(UnitJoins, ARefusedJoinMovesNothing) {
    drawScreen({.startPt = {0, -3000}, .endPt = {9, -3000}}, 1500, "0.7");
    drawScreen({.startPt = {0, -4000}, .endPt = {9, -4000}}, 1500, "0.7");
    // An empty message is found in whatever was printed, so those cases, which break off early,
    // check just that the drawing is unchanged.
    const std::pair<QString, const char*> cases[] = {
        {"Line_FixFs2\n" + base + "$8\n$5", "裝配的屏風款式不同"},
        {"Star_FixFs2\n" + base + startWithDesk(1) + "$8\n<enter>", "裝配的屏風款式不同"},
        {"Lnot90_Fs2\n$8\n$9\n$5\n0,0", "0.7款屏風 非90度L形柱沒有定義!"},
        {"Line_FixFs2\n" + base + "$1\n$5", "同一塊屏風不能裝配兩次"},
        {"Star_FixFs2\n" + base + startWithDesk(1) + startWithDesk(1), "同一塊屏風不能裝配兩次"},
        {"L_FixFs2\n" + base + startWithDesk(1) + "<esc>", ""},
        {"Line_FixFs2\n" + base + "$2\n<esc>", ""},
        {"Cross_FixFs2\n" + base + startWithDesk(1) + startWithDesk(2) + "$7", ""},
    };
    const QString before = everything();
    for (const auto& [script, message] : cases) {
        EXPECT_THAT(run(script).toStdString(), testing::HasSubstr(message));
        EXPECT_EQ(everything(), before) << script.toStdString();
    }
    // Without a column the styles may differ, so the screen refused above is accepted here.
    run("LineFix_NoClm\n" + base + "$8 @0,-3000\n<enter>");
    EXPECT_THAT(unitOf(AcDbDatabase::working().entities()[7]).endPt, IsAt(AcGePoint3d{1000, 0}));
}

TEST_F(UnitJoins, AScreenThatCantBeJoinedIsRefusedAtOnceAndAnotherAskedFor) {
    const AcDbObjectId other = drawScreen({.startPt = {0, -3000}, .endPt = {900, -3000}}, 1500, "0.7");
    // One command gets all five clicks: a desk, the base, the base's other end, a screen of
    // another style and at last one that fits.
    Person person({Person::click(desks[0], placeOf(desks[0])), Person::click(screens[0], {-100, 0, 1500}),
                   Person::click(screens[0], {-900, 0, 1500}), Person::click(other, {100, -3000, 1500}),
                   Person::click(screens[1], {-900, 2000, 1200})});
    runCommand("Line_FixFs2");
    for (const char* reason : {"所選的物體不是單塊屏風", "同一塊屏風不能裝配兩次", "裝配的屏風款式不同"})
        EXPECT_THAT(person.heard, testing::HasSubstr(reason));
    EXPECT_THAT(unitOf(screens[1]).startPt, IsAt(AcGePoint3d{50, 0}));
}

TEST_F(UnitJoins, NothingFollowsTwiceAndAScreensGroupGoesWithIt) {
    kiv_MakeAGroup({screens[2], desks[1]});
    // The base and desk 1 are named for both screens, and screen 1 again for the second, yet each
    // must move at most once. Desk 2 isn't named and comes through its group.
    run("T_FixFs2\n" + base + "$2 @-900,2000\n$1 $2 $5\n$3 @-900,4000\n$1 $2 $5\n0,900");
    expectBaseUnmoved();
    expectRunning(1, {25, 25}, 90);
    expectRunning(2, {50, 0}, 0);
}

TEST_F(UnitJoins, AGroupThatHoldsTheBaseStaysWithIt) {
    // Following this group would drag the base along, so the screen has to come alone and the desk
    // stays where it was.
    kiv_MakeAGroup({screens[0], screens[1], desks[0]});
    run("Line_FixFs2\n" + base + "$2 @-900,2000\n<enter>");
    expectBaseUnmoved();
    EXPECT_THAT(unitOf(screens[1]).startPt, IsAt(AcGePoint3d{50, 0}));
    EXPECT_THAT(placeOf(desks[0]), IsAt(AcGePoint3d{-600, 2300, 700}));
}

TEST_F(UnitJoins, AnotherProgramChoosesTheTypeAndGetsWhatTookPart) {
    // Static, because a lambda without captures can't reach an ordinary local variable.
    static std::tuple<JoinKind, AcDbObjectId, AcDbObjectId> asked;
    kiv_cbrKestrelQelGetClmType(
        [](JoinKind kind, AcDbObjectId a, AcDbObjectId b, AcDbObjectId, AcDbObjectId, FsClmType& type) {
            asked = {kind, a, b};
            type = FsClmType::AngledL;
            // The type written above counts if this is true. For the T further down it is false,
            // and a T is built as asked.
            return kind == JoinKind::L;
        });
    AcDbObjectId first, second, third, fourth, post;
    AcGePoint3d inward, end;
    bool mirrored = false;
    withAnswers(base + startWithDesk(1) + "0,900", [&] {
        // The two refused types must use up no answers, since the third call needs them all.
        EXPECT_FALSE(kiv_FsFix_LineOrL(FsClmType::T, second, first, post, inward, end, mirrored, false));
        EXPECT_FALSE(
            kiv_FsFix_TorCross(FsClmType::End, first, second, third, fourth, post, inward, end, mirrored));
        EXPECT_TRUE(kiv_FsFix_LineOrL(FsClmType::OuterL, second, first, post, inward, end, mirrored, false));
    });
    EXPECT_TRUE(asked == std::tuple(JoinKind::L, screens[1], screens[0]));
    // The first argument receives the screen that was brought and the second the base, although
    // the base is picked first.
    EXPECT_TRUE(first == screens[0] && second == screens[1] && post == column()->id && mirrored);
    EXPECT_THAT(inward, IsAt(AcGePoint3d{-1000, 0, 25}));
    EXPECT_THAT(end, IsAt(AcGePoint3d{0, 0, 25}));
    EXPECT_EQ(std::pair(column()->height, column()->Layer()), std::pair(1000., QString("0")));
    expectRunning(1, {35.3553, 14.6447}, 45);

    withAnswers(startWithDesk(2) + startWithDesk(3) + "-1000,900", [&] {
        EXPECT_TRUE(kiv_FsFix_TorCross(FsClmType::T, screens[0], {-500, 0}, second, third, fourth, post,
                                       inward, end, mirrored));
    });
    // Taken off again so that it has no say in the calls and tests that follow.
    kiv_cbrKestrelQelGetClmType(nullptr);
    EXPECT_TRUE(asked == std::tuple(JoinKind::T, screens[0], screens[2]));
    EXPECT_TRUE(third == screens[3] && fourth.isNull() && !mirrored);
    expectRunning(2, {-1025, 25}, 90); // half way takes the start
    expectRunning(3, {-1050, 0}, 180);

    AcGePoint3d next;
    EXPECT_FALSE(kiv_FsFix_Edge(FsClmType::End, desks[0], {}, post, inward, end));
    ASSERT_TRUE(kiv_FsFix_Edge(FsClmType::End, screens[3], {-2000, 0}, post, inward, end));
    EXPECT_THAT(column()->sockets[0].point, IsAt(AcGePoint3d{-2050, 0, 25}));
    // It goes on from the inward and end that kiv_FsFix_Edge filled in. The column begins at
    // -2050, so its middle is at -2075 and the next screen leaves 25 beside the axis.
    ASSERT_TRUE(kiv_FsFix_AutoL(inward, end, "619", FsClmType::L, true, 9, 9, next, post));
    EXPECT_THAT(next, IsAt(AcGePoint3d{-2075, -25, 25}));
    EXPECT_EQ(openAs<FsColoum>(post)->height, 1000);
}

} // namespace
