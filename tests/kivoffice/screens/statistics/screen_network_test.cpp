/*
 * Lays single screens out as joints round a node and checks how the network names the joints,
 * counts equal ones, finds overlaps and walks round the screens. addScreen draws a screen and
 * enters its id in the network, addJoint does so for the arms of a joint, and analyse then runs
 * the evaluation in its fixed order. walk does the same before it expands the elevation, and
 * leaves the results in the fixture's fields.
 */
#include "kivoffice/screens/statistics/screen_network.h"

#include "kivoffice/screens/units/single_unit.h"
#include "platform/drawing/curve_entities.h"
#include "platform/geometry/curves.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ScreenNetworkTest : public Installed {
protected:
    struct Arm {
        double degrees, height = 1200;
    };

    // The segment starts with a height of 1. The total height is then read, and the difference is
    // added to the panel, so the whole screen gets the height asked for. The second face is wood
    // so that a walk shows which face it puts first.
    void addScreen(const AcGePoint3d& from, const AcGePoint3d& to, double height = 1200) {
        FoldScreen2 screen;
        screen.is3d = false;
        screen.segments = {ScrSegment(from.distanceTo(to), 1)};
        screen.segments[0].side1[0].height += height - screen.GetTotalHeight();
        screen.segments[0].side2[0].kind = ScrLay::Wood;
        screen.segments[0].unit = {from, to};
        screen.InitSegNumPerDir();
        ASSERT_TRUE(screen.Rebuild());
        network.screenIds.push_back(screen.id);
    }

    // The first starts at the node and the others end there, so that the node is the network's first.
    void addJoint(const std::vector<Arm>& arms, const AcGePoint3d& node = {}) {
        for (const Arm& arm : arms) {
            const AcGePoint3d far =
                node + AcGeVector3d{1000, 0, 0}.rotateBy(arm.degrees / 360 * fullTurn, {0, 0, 1});
            &arm == &arms.front() ? addScreen(node, far, arm.height) : addScreen(far, node, arm.height);
        }
    }

    // The steps go from the screens to the joints, to their styles and to the counts of equal
    // styles. They are run again whenever a screen was added.
    void analyse() {
        network.GetAllData();
        network.StatisticOfConnect();
        network.StatisticOfConnectStyle();
        network.UnionConnectStyle();
    }

    QString walk(const QString& answer) {
        analyse();
        return withAnswers(answer, [&] { walked = network.ElvaExpand(true, segments, passed, forward); });
    }

    FoldScreenArrayBase network;
    bool walked = false;
    std::vector<ScrSegment> segments;
    std::vector<int> passed;
    std::vector<bool> forward;
};

TEST_F(ScreenNetworkTest, NamesJointsByShapeAndStoresThemClockwise) {
    // The order gives the arms clockwise by their place in the list, with -1 where there is none.
    // For arms at 90, 0 and 180 it is 2, 0, 1, that is 180, 90, 0, with the stem of the T in the
    // middle. Angles may be a degree off: 10 and -126 are 136 apart and still count as 135. Of
    // five arms the first four are kept.
    const struct {
        std::vector<Arm> arms;
        QString name;
        std::array<int, 4> order;
    } cases[] = {
        {{{10}}, "邊沿", {0, -1, -1, -1}},
        {{{10}, {100}}, "L型連接", {1, 0, -1, -1}},
        {{{10}, {-126}}, "L型135度連接", {0, 1, -1, -1}},
        {{{0}, {119}}, "L型120度連接", {1, 0, -1, -1}},
        {{{0}, {60}}, "無效的連接", {1, 0, -1, -1}},
        {{{90}, {0}, {180}}, "T型連接", {2, 0, 1, -1}},
        {{{0}, {180}, {270}}, "T型連接", {0, 2, 1, -1}},
        {{{0}, {120}, {241}}, "Y型120度連接", {0, 2, 1, -1}},
        {{{30}, {210}, {120}, {300}}, "十字連接", {0, 3, 1, 2}},
        {{{0}, {72}, {144}, {216}, {288}}, "無效的連接", {0, 1, 2, 3}},
    };
    for (const auto& [arms, name, order] : cases) {
        // A new network forgets the earlier ids; their screens stay in the drawing but are not
        // looked at.
        network = {};
        addJoint(arms);
        analyse();
        EXPECT_EQ(network.connStats[0].connName.toStdString(), name.toStdString());
        EXPECT_EQ(network.connStats[0].unitIndex, order) << name.toStdString();
    }
}

TEST_F(ScreenNetworkTest, NamesJointsByTheirHeights) {
    // Heights that differ by 0.6 count as equal, by 1.1 as different. Position matters too: a T
    // whose stem is the high one gets the name with II, and so does a cross whose two high arms
    // are neighbours instead of opposite each other.
    const std::pair<std::vector<Arm>, QString> cases[] = {
        {{{0, 1500}, {180, 1500.6}}, "直線連接"},
        {{{0, 1500}, {180, 1501.1}}, "直線落差"},
        {{{0, 1500}, {135, 1200}}, "L型連接落差"},
        {{{90, 1200}, {0, 1500}, {180, 1500}}, "T型連接二高一矮"},
        {{{0, 1200}, {90, 1500}, {180, 1200}}, "T型連接一高二矮II"},
        {{{0, 1200}, {180, 1500}, {90, 1200.5}}, "T型連接一高二矮"},
        {{{0, 900}, {180, 1500}, {90, 1200}}, "T型連接高中矮"},
        {{{0, 1200}, {90, 1500}, {180, 1200}, {270, 1500}}, "十字連接二高二矮"},
        {{{0, 1200}, {90, 1500}, {180, 1500}, {270, 1200}}, "十字連接二高二矮II"},
        {{{0, 900}, {180, 1500}, {90, 1200}, {270, 1500}}, "十字連接二高一中一矮"},
        {{{0, 900}, {180, 1400}, {90, 1200}, {270, 1500}}, "十字連接一高一中一中一矮II"},
        {{{0, 1500}, {180, 1200}, {90, 1200}, {270, 900}}, "未知連接1"},
        {{{0}, {120}, {240}}, "未知連接1"},
    };
    for (const auto& [arms, name] : cases) {
        network = {};
        addJoint(arms);
        analyse();
        EXPECT_EQ(network.styleStats[0].connName.toStdString(), name.toStdString());
        EXPECT_TRUE(std::ranges::is_sorted(network.styleStats[0].heights, std::greater()));
    }
}

TEST_F(ScreenNetworkTest, CountsEqualJointsAndFindsOverlaps) {
    addJoint({{0}, {90}, {180}});
    addJoint({{45}, {135, 1200.5}, {225}}, {5000, 0, 0});
    addJoint({{0}, {120}, {240}}, {10000, 0, 0});
    addJoint({{0}, {120}, {240}}, {15000, 0, 0});
    analyse();
    QStringList counted;
    for (const tagFS_ConStyleData& joint : network.styleUnion)
        counted << QString("%1 %2").arg(joint.connName).arg(joint.quantity);
    // The second T is turned by 45 degrees and has an arm 0.5 higher, yet counts as equal to the
    // first. The two unknown joints are alike but each gets its own number. Four joints of three
    // arms leave 12 free ends.
    EXPECT_EQ(counted.join(',').toStdString(), "T型連接 2,邊沿 12,未知連接1 1,未知連接2 1");
    EXPECT_FALSE(network.UnitOverLay());

    // Lies on the first arm, drawn the other way round and 0.5 short of the node.
    addScreen({1000, 0, 0}, {0.5, 0, 0});
    analyse();
    EXPECT_THAT(withAnswers("<enter>", [&] { EXPECT_TRUE(network.UnitOverLay()); }).toStdString(),
                HasSubstr("有屏風重疊!"));
}

TEST_F(ScreenNetworkTest, WalksAroundWithTheScreensOnItsLeft) {
    addJoint({{0}, {90}, {180}});
    walk("-1100,20");
    ASSERT_TRUE(walked);
    // The walk comes in along screen 2, passes the node to screen 0, turns at its end, goes out
    // and back along screen 1 and leaves along 2, so both faces of each screen are seen. Only
    // screen 0 was drawn from the node outward, which is why going out along 1 and 2 is not
    // forward.
    EXPECT_THAT(passed, ElementsAre(2, 0, 0, 1, 1, 2));
    EXPECT_THAT(forward, ElementsAre(true, true, false, false, true, false));
    // The third step goes back along screen 0, and there its second face, the wooden one, comes
    // first.
    EXPECT_EQ(segments[2].side1[0].kind, ScrLay::Wood);

    // The three screens take places 0 to 2, so this is the first line that the walk drew. It lies
    // 200 to the right of the way, opposite the screens.
    const AcDbObjectPointer<AcDbLine> shaft(AcDbDatabase::working().entities()[3]);
    EXPECT_TRUE(shaft->curve().endPoint().isEqualTo({-540, -200, 0}, {1e-6}));
}

TEST_F(ScreenNetworkTest, WalksOnlyFromAFreeEndAndOverValidJoints) {
    addJoint({{0}, {72}, {144}, {216}, {288}});
    // 10,10 is next to the node, where five screens meet, and so is no free end. 1000,0 is one,
    // and the walk gets along screen 0 before the joint stops it.
    EXPECT_THAT(walk("10,10").toStdString(), HasSubstr("請從邊沿開始!"));
    EXPECT_THAT(walk("1000,0").toStdString(), HasSubstr("有無效的連接!"));
    EXPECT_FALSE(walked);
    EXPECT_THAT(passed, ElementsAre(0));
}

} // namespace
