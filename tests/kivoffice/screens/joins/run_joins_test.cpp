#include "platform/editor/selection.h"
#include "tests/kivoffice/screens/runs/drawn_runs.h"
#include "tests/support/measures.h"
#include "tests/support/person.h"

#include <gmock/gmock.h>

namespace {

// The fixed run has its gaps about 1055,0 and 1905,0.
struct RunJoins : Installed {
    const AcDbObjectId fixed =
        drawStraightRun({0, 0}, {1, 0}, {{1000, 1200}, {}, {800, 1200}, {}, {500, 1200}});

    void join(const QString& command, AcDbObjectId moving, const QString& points) {
        run(command + "\n$#" + moving.handle() + '\n' + QString(points).replace(' ', '\n'));
    }
};

TEST_F(RunJoins, TheNearestEndOrGapComesToTheNearestGapOnTheSideThatWasShown) {
    const char* const cases[][3] = {
        {"FsFix", "0,3000 1050,500", "1055,25 1055,625; 1055,625 1055,675; 1055,675 1055,1075"},
        {"FsFix", "1000,3000 1800,-500", "1905,-1075 1905,-475; 1905,-475 1905,-425; 1905,-425 1905,-25"},
        {"Cross_FsFix", "0,3000 1050,500", "1055,625 1055,25; 1055,25 1055,-25; 1055,-25 1055,-425"},
        {"Cross_FsFix", "1000,3000 1050,500", "1055,-625 1055,-25; 1055,-25 1055,25; 1055,25 1055,425"},
        {"FsFix", "0,3000 <esc>", "30,3000 630,3000; 630,3000 680,3000; 680,3000 1080,3000"},
    };
    const AcDbObjectId moving = drawStraightRun({0, 3000}, {1, 3000}, {{600, 1200}, {}, {400, 1200}});
    const std::string before = standingOf(fixed);
    for (const auto& [command, points, standing] : cases) {
        join(command, moving, points);
        EXPECT_EQ(standingOf(moving), standing);
        EXPECT_EQ(standingOf(fixed), before);
        if (!QString(points).contains("esc"))
            run("U");
    }
}

TEST_F(RunJoins, AMirroredArcLeavesTheGapAlongItsTangent) {
    const auto arc = runAlong(AcDbPolyline({{{0, 3000}}, {{1000, 3000}, kQuarterBulge}, {{1500, 3500}}}));
    ASSERT_TRUE(arc->Rebuild());
    run("MIRROR\n$-1\n0,0\n0,1\nY");
    join("FsFix", arc->GetId(), "-1500,3600 1050,500");
    EXPECT_EQ(standingOf(arc->GetId()), "-445,525 555,525; 555,525 1055,25 right about 555,25");
}

TEST_F(RunJoins, ARunWithFeetAndOneWithoutStandOnOneFloor) {
    const AcDbObjectId onFeet = drawStraightRun<FoldScreen1>({0, 3000}, {1, 3000}, {{600, 1200}, {}});
    const auto floorOf = [](AcDbObjectId run) {
        AcDbExtents box;
        AcDbObjectPointer<AcDbEntity>(run)->getGeomExtents(box);
        return box.minPoint.z;
    };
    run("MOVE\n$-1\n0,0,0\n0,0,500");
    join("FsFix", onFeet, "0,3000 1050,500");
    EXPECT_NEAR(floorOf(onFeet), 0, 1e-6);
    join("Cross_FsFix", fixed, "1000,0 2000,650");
    EXPECT_NEAR(floorOf(fixed), 0, 1e-6);
}

TEST_F(RunJoins, WithoutAGapNothingMoves) {
    const AcDbObjectId closed = drawStraightRun<FoldScreen1>({0, 3000}, {1, 3000}, {{600, 1200}});
    const QString before = run("LIST\nall");
    join("Cross_FsFix", closed, "0,3000 1050,500");
    join("FsFix", fixed, "0,0 300,3000");
    EXPECT_FALSE(run("FsFix\nall").contains("從點")); // no run is left to stay
    EXPECT_EQ(run("LIST\nall"), before);

    changeSelection({fixed}, false);
    const auto at = [](const AcGePoint3d& point) {
        return InputAnswer{.kind = InputAnswer::Point, .point = point, .hasPoint = true};
    };
    Person person({at({}), at({300, 3000})});
    runCommand("FsFix");
    EXPECT_THAT(person.heard, testing::HasSubstr("不動的屏風沒有空位"));
}

} // namespace
