/*
 * Types the FoldScr2 command with its answers and checks the run of screens and columns that it
 * leaves in the drawing. A run is laid from points, may be redesigned in dialog 384 or edited
 * later, and is read back as screen ends and column boxes. Entities are addressed in the order
 * they were made: in a run of three screens, 1, 3 and 5 are the screens and 2 and 4 the columns
 * between them.
 */
#include "tests/kivoffice/screens/units/drawn_units.h"
#include "tests/support/person.h"

namespace {

class UnitRun : public DrawnUnits {
protected:
    // The <enter> ends the points. What is given as design is answered before the OK of dialog
    // 384, so it must end with a semicolon and leave that dialog waiting.
    static QString lay(const QString& points, const QString& design = {}, const QString& then = {}) {
        return type("FoldScr2;[521] 1275=619 OK;" + points + ";<enter>;" + design + "[384] OK;[message] yes" +
                    then);
    }

    // Screens by their ends, columns by their boxes.
    static std::string layout() {
        std::string text;
        for (AcDbObjectId id : drawing().entitiesWithXData("KIV_FURPART")) {
            const auto screen = openAs<FoldScreen2>(id);
            const SegUnit unit = screen ? screen->GetSegUnitData() : SegUnit();
            text += screen ? textOf(unit.startPt) + '>' + textOf(unit.endPt) : " [" + boxOf({id}) + "] ";
        }
        return text;
    }
};

TEST_F(UnitRun, GoesStraightOnOrTurnsByARightAngle) {
    write("kivdat/FsColoum.dat", "");
    // The second screen is as long as the third point is far away in plan, and takes the
    // right-angled direction that suits it. (1400,300) lies 400 ahead and 300 aside: 500 long,
    // straight on. (1300,400,900) lies 300 ahead and 400 aside: 500 long, to the left, its height
    // ignored. A turned screen starts 25 beyond and 25 beside the corner, and a point straight
    // behind turns the run to the right.
    const struct {
        const char *third, *second;
        bool turns;
    } cases[] = {
        {"1400,300", "1000,0,0>1500,0,0", false},
        {"1300,400,900", "1025,25,0>1025,525,0", true},
        {"1000,-500", "1025,-25,0>1025,-525,0", true},
        {"600,300", "1025,25,0>1025,525,0", true},
        {"500,0", "1025,-25,0>1025,-525,0", true},
        {"1000,0;1500,0", "1000,0,0>1500,0,0", false}, // the same point twice
    };
    for (const auto& c : cases) {
        const QString said = lay(QString("0,0,70;1000,0;") + c.third);
        SCOPED_TRACE(said.toStdString());
        EXPECT_EQ(layout(), std::string("0,0,0>1000,0,0") + c.second);
        EXPECT_EQ(said.contains("沒有定義!"), c.turns);
        type("U");
        EXPECT_TRUE(drawing().entities().empty());
    }
}

TEST_F(UnitRun, ColumnsStandBetweenItsScreensAsHighAsTheHigherOne) {
    type("UCS;3;300,0;300,1;0,0");
    // The first screen becomes 1200 wide and 1500 high, so the second starts at 1250, behind a
    // column 50 wide. That column takes the 1500 of its higher neighbour, the others stay at 1173.
    const QString said = lay("0,0;1000,0;1800,0;1800,600;2500,600",
                             "[384] 1001@60,200 1001@@60,200 menu:32794;[385] 1128=1200 1005=1500 OK;");
    EXPECT_EQ(layout(), "0,0,0>1200,0,0 [1200,-25,25 1250,25,1500] "
                        "1250,0,0>2050,0,0 [2050,-25,25 2100,25,1173] "
                        "2075,25,0>2075,625,0 [2050,625,25 2100,675,1173] "
                        "2100,650,0>2800,650,0")
        << said.toStdString();
}

TEST_F(UnitRun, ItsColumnsFollowAScreenThatIsMadeHigherOrLower) {
    const QString height =
        "[384] 1001@100,290 1001@@1,1 menu:修改尺寸;[385] 高=%1 OK;[384] OK;[message?] yes";
    lay("0,0;1000,0;2000,0;2000,1000");
    const auto columns = [] { return boxOf({entity(2)}) + " | " + boxOf({entity(4)}); };
    ASSERT_EQ(columns(), "1000,-25,25 1050,25,1173 | 2050,-25,25 2100,25,1173");
    // Moving the run tests that columns are matched where they stand now. The copy shares their
    // place in plan, so entity 7 shows that the level counts too.
    type("MOVE;all;0,0;0,500");
    type("COPY;all;0,0;0,0,3000"); // the next storey
    type("ModifyFs2;$3;<enter>;<enter>;" + height.arg(1500));
    EXPECT_EQ(columns(), "1000,475,25 1050,525,1500 | 2050,475,25 2100,525,1500");
    type("ModifyFs2;$1;<enter>;<enter>;" + height.arg(1300));
    EXPECT_EQ(columns(), "1000,475,25 1050,525,1500 | 2050,475,25 2100,525,1500");
    type("ModifyFs2;$3;<enter>;<enter>;" + height.arg(1173));
    EXPECT_EQ(columns(), "1000,475,25 1050,525,1300 | 2050,475,25 2100,525,1173");
    EXPECT_EQ(boxOf({entity(7)}), "1000,475,3025 1050,525,4173");

    // A height that was set by hand stays
    const QString byHand = "ATTEDIT;$2;[179] 1054=柱高 修改;[改屏風柱高] 柱高=%1 OK;[179] OK";
    // A column starts at 25, so 2575 puts its top at 2600, which fits neither neighbour, and it
    // stops following. With 1475 the top is at 1500, equal to the higher neighbour, and it follows
    // again up to 1600.
    type(byHand.arg(2575));
    type("ModifyFs2;$3;<enter>;<enter>;" + height.arg(1500));
    EXPECT_EQ(columns(), "1000,475,25 1050,525,2600 | 2050,475,25 2100,525,1500");
    type(byHand.arg(1475));
    type("ModifyFs2;$1;<enter>;<enter>;" + height.arg(1600));
    EXPECT_EQ(columns(), "1000,475,25 1050,525,1600 | 2050,475,25 2100,525,1500");
}

TEST_F(UnitRun, ItsColumnsFollowAHeightThatIsCopiedToItsScreens) {
    lay("0,0;1000,0;2000,0;2000,1000");
    const auto columns = [] { return boxOf({entity(2)}) + " | " + boxOf({entity(4)}); };
    const QString said = type("ATTEDIT;$1;[179] 1054=屏風整體 修改;[384] 1036;[516] 踢腳板高=205 OK;[384] OK;"
                              "[message?] yes;[179] 1054=踢腳板高 復制;$3 $5;[179] OK");
    EXPECT_EQ(columns(), "1000,-25,25 1050,25,1273 | 2050,-25,25 2100,25,1273") << said.toStdString();
    type("U");
    EXPECT_EQ(columns(), "1000,-25,25 1050,25,1173 | 2050,-25,25 2100,25,1173");
}

// A quarter circle turns the run, and what follows is joined to its end.
TEST_F(UnitRun, GoesOnFromWhereAnArcEnds) {
    const QString bend = "[384] 1001@60,200 1001@@60,200 menu:32807;[773] 1294=on 1046=975 OK;";
    // The third point is judged against the straight line of the picks and then carried over to
    // the end of the arc. Here it lies 430 ahead, so the screen goes 430 towards negative x;
    // below, 600 to the right becomes 600 towards positive y.
    lay("0,0;0,1570.8;0,2000.8", bend);
    EXPECT_EQ(layout(), "0,0,0>-1000,1000,0 [-1050,975,25 -1000,1025,1173] -1050,1000,0>-1480,1000,0");
    type("U");
    lay("0,0;0,1570.8;600,1570.8", bend); // to the right of where it leads
    EXPECT_EQ(layout(), "0,0,0>-1000,1000,0 [-1050,975,25 -1000,1025,1173] -1025,1025,0>-1025,1625,0");
}

TEST_F(UnitRun, EveryScreenKeepsTheSectionThatWasPickedOnce) {
    type("PLINE;0,0;10,0;5,30;Close");
    lay("0,0;1000,0;2000,0", "[384] 1036;[516] 1006=自定義 1092=10 OK;", ";$1");
    ASSERT_EQ(drawing().entities().size(), 4);
    // The triangle is entity 1, so 2 and 4 are the screens. It fills half of its box, here
    // stretched from 10 by 30 to 15 by 50.
    for (int place : {2, 4})
        EXPECT_NEAR(volumeOf(onLayer(entity(place), "屏風外蓋")), 980 * 15 * 50 / 2, 1);
}

TEST_F(UnitRun, WhoPicksNoSectionForTheCoverKeepsHisDesignWithTheUsualOne) {
    struct Designer : Person, DialogDriver {
        using Person::Person;
        std::optional<QString> nextAnswer() override {
            return dialogs.isEmpty() ? std::nullopt : std::optional(dialogs.takeFirst());
        }
        void tell(const QString&) override {}
        void fail(const QString& reason) override { ADD_FAILURE() << reason.toStdString(); }
        QStringList dialogs = {"[521] 1275=619 OK", "[384] 1036", "[516] 1006=自定義 OK", "[384] OK",
                               "[message] yes"};
    };
    const auto at = [](double x) {
        return InputAnswer{.kind = InputAnswer::Point, .point = {x, 0, 0}, .hasPoint = true};
    };
    Designer designer({at(0), at(1000), at(2000), {.kind = InputAnswer::Enter}});
    setDialogDriver(&designer);
    runCommand("FoldScr2"); // which Esc ends
    // The driver is registered by address and designer is a local, so it must be replaced before
    // the test returns.
    setDialogDriver(&nobody);
    EXPECT_EQ(layout(), "0,0,0>1000,0,0 [1000,-25,25 1050,25,1173] 1050,0,0>2050,0,0");
    EXPECT_EQ(openAs<FoldScreen2>(entity(1))->outCoverType, 0);
}

TEST_F(UnitRun, NothingIsMadeAfterACancel) {
    // Cancels before the first point, after a single one, among the points and in the design
    // dialog.
    for (const char* answers :
         {"<esc>", "0,0;<enter>", "0,0;1000,0;<esc>", "0,0;1000,0;<enter>;[384] Cancel"}) {
        type(QString("FoldScr2;[521] 1275=619 OK;") + answers);
        EXPECT_TRUE(drawing().entities().empty()) << answers;
    }
}

} // namespace
