#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/pillar/notch.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivhardware/accessories/handle.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

const AcGeVector3d X = AcGeVector3d::kXAxis, Y = AcGeVector3d::kYAxis, Z = AcGeVector3d::kZAxis;

TEST(Notch, LeavesOfALineWhatIsOutside) {
    const struct {
        Stretch line;
        std::vector<Stretch> rest;
    } cases[] = {
        {{{-100, 100}, {700, 100}}, {{{-100, 100}, {0, 100}}, {{400, 100}, {700, 100}}}},
        {{{700, 300.009}, {200, 300.009}}, {{{700, 300.009}, {400, 300.009}}}},
        {{{700, 300.02}, {200, 300.02}}, {{{700, 300.02}, {200, 300.02}}}},
        {{{-0.005, 10}, {400.005, 10}}, {}},
        {{{-500, 10}, {0.005, 10}}, {{{-500, 10}, {0.005, 10}}}},
        {{{-100, 100}, {100, -100}}, {{{-100, 100}, {100, -100}}}},
        {{{-100, 0}, {100, 200}}, {{{-100, 0}, {0, 100}}}},
    };
    for (const auto& [line, expected] : cases) {
        const std::vector<Stretch> rest = ClipSegmentByRegion(line, {400, 300});
        ASSERT_EQ(rest.size(), expected.size()) << line.from.x << ',' << line.from.y;
        for (size_t i = 0; i < rest.size(); ++i)
            EXPECT_TRUE(rest[i].from.isEqualTo(expected[i].from) && rest[i].to.isEqualTo(expected[i].to));
    }
}

TEST(Notch, TakesAsMuchOfABoardAsItsThicknessReachesInto) {
    const struct {
        double place;
        AcGeVector2d thickness;
        std::vector<Stretch> rest; // of a side from y = -250 to 300
    } cases[] = {
        {-18, {18, 0}, {{{-18, -250}, {-18, 300}}}}, // flush beside the notch
        {-8, {18, 0}, {{{-8, -250}, {-8, 0}}}},
        {410, {-18, 0}, {{{410, -250}, {410, 0}}}},
        {400, {18, 0}, {{{400, -250}, {400, 300}}}},
    };
    for (const auto& [place, thickness, expected] : cases) {
        const std::vector<Stretch> rest =
            ClipSegmentByRegion({{place, -250}, {place, 300}}, {400, 300}, thickness);
        ASSERT_EQ(rest.size(), 1u) << place;
        EXPECT_TRUE(rest[0].from.isEqualTo(expected[0].from) && rest[0].to.isEqualTo(expected[0].to))
            << place << ": " << rest[0].to.y;
    }
}

// A worktop of 2400 by 600 with its backsplash, wherever the kitchen stands. All places are the kitchen's
// own.
class PillarTest : public Installed, public testing::WithParamInterface<AcGeMatrix3d> {
protected:
    AcDbObjectId add(const QString& name, const AcGePoint3d& origin, const AcGeVector3d& length,
                     const AcGeVector3d& width, double L, double W, double H) const {
        const AcDbObjectId board = kiv_MakeBoard(name, L, W, H, origin, origin + length, origin + width,
                                                 origin + length.crossProduct(width), 3);
        kiv_TransformById(board, GetParam());
        return board;
    }

    QString fitPillar(const QString& answers) const {
        return run(
            QString("CabPillar\n$#%1\n$#%2\n[144] %3\n").arg(worktop.handle(), backsplash.handle(), answers));
    }

    // The boxes of the boards with that name.
    std::vector<std::string> boxes(const QString& name) const {
        std::vector<std::string> found;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            if (const auto board = openAs<Board>(id); board && board->name == name) {
                AcDbExtents box;
                box.addPoint(GetParam().inverse() * board->p0);
                box.addPoint(GetParam().inverse() * board->farCorner());
                found.push_back((text(box.minPoint) + ' ' + text(box.maxPoint)).toStdString());
            }
        }
        return found;
    }
    static QString text(const AcGePoint3d& p) {
        return QStringList{kiv_FtoS(p.x, 3), kiv_FtoS(p.y, 3), kiv_FtoS(p.z, 3)}.join(',');
    }

    const AcDbObjectId worktop = add("台面板", {0, 0, 785}, X, Y, 2400, 600, 30);
    const AcDbObjectId backsplash = add("牆邊", {0, 600, 815}, X, Z, 2400, 40, 16);
};

TEST_P(PillarTest, AtTheRightTrimsErasesAndLines) {
    const AcDbObjectId inside = add("裡面", {2100, 600, 100}, X, Z, 200, 40, 16);
    run("HandleFix\n$#" + inside.handle() + "\n<enter>\n<enter>\n<enter>");
    add("側牆", {2400, 600, 815}, -Y, Z, 600, 40, 16);
    add("層板", {2100, -100, 400}, X, Y, 200, 600, 18);
    add("倒放", {2000, 0, 218}, Y, X, 600, 400, 18); // its thickness points down
    const AcDbObjectId neighbour = add("鄰板", {1400, 0, 100}, X, Y, 600, 600, 18);
    fitPillar("L1=400.7 OK");

    EXPECT_THAT(boxes("擋水板"), ElementsAre("1984,284,815 2400,300,855", "1984,300,815 2000,600,855"));
    EXPECT_THAT(boxes("牆邊"), ElementsAre("0,584,815 1984,600,855"));
    EXPECT_THAT(boxes("裡面"), IsEmpty());
    AcDbObjectIdArray fittings;
    kiv_GetAllHardware(fittings);
    EXPECT_THAT(fittings, IsEmpty());
    EXPECT_THAT(boxes("側牆"), ElementsAre("2384,0,815 2400,284,855"));
    EXPECT_THAT(boxes("層板"), ElementsAre("2100,-100,400 2300,300,418"));
    EXPECT_THAT(boxes("倒放"), ElementsAre("2000,0,200 2400,300,218"));
    EXPECT_NEAR(volumeOf(worktop), (2400 * 600 - 400 * 300) * 30, 1);
    EXPECT_FALSE(openAs<Board>(neighbour)->HaveCave());
}

TEST_P(PillarTest, AShortenedDoorTakesItsHandleAlong) {
    const AcGeMatrix3d& place = GetParam();
    const struct {
        double x;              // of the door, whose handle is 30 from its right end and 90 from the top
        const char* rest;      // of the door
        double handle, length; // from where the door begins now
    } cases[] = {{1800, "1800,400,100 2000,418,700", 170, 200},
                 {2300, "2400,400,100 2700,418,700", 270, 300}};
    for (const auto& [x, rest, handle, length] : cases) {
        const AcGePoint3d p0 = place * AcGePoint3d{x, 418, 100};
        AcDbObjectId door = kiv_MakeRotateBoard("門", 400, 600, 18, p0, p0 + place * X, p0 + place * Z,
                                                p0 - place * Y, 0, p0, p0 + place * Z, {});
        tagHwLabel label;
        ASSERT_TRUE(kiv_GetFirstHandle(label));
        kiv_AddHandle(door, 370, 510, label);
        fitPillar("右邊 L1=400 L2=300 OK");
        EXPECT_THAT(boxes("門"), ElementsAre(rest));
        const auto board = openAs<Board>(door);
        ASSERT_TRUE(board->GetHoles());
        ASSERT_EQ(board->holes.size(), 2u);
        const AcGePoint3d middle =
            board->toWorld().inverse() *
            (board->holes[0].centre + (board->holes[1].centre - board->holes[0].centre) / 2);
        EXPECT_NEAR(middle.x, handle, 1e-6);
        EXPECT_NEAR(middle.y, 510, 1e-6);
        EXPECT_NEAR(board->L, length, 1e-6);
        run("U");
        kiv_DeleteObj(door);
    }
}

TEST_P(PillarTest, OfASplitDoorThePieceAtTheHingesKeepsTheHandle) {
    const AcGeMatrix3d& place = GetParam();
    for (const double hinged : {1000.0, 1400.0}) {
        const AcGePoint3d p0 = place * AcGePoint3d{1000, 418, 100},
                          axis = place * AcGePoint3d{hinged, 418, 100};
        AcDbObjectId door = kiv_MakeRotateBoard("門", 400, 600, 18, p0, p0 + place * X, p0 + place * Z,
                                                p0 - place * Y, 0, axis, axis + place * Z, {});
        tagHwLabel label;
        ASSERT_TRUE(kiv_GetFirstHandle(label));
        kiv_AddHandle(door, hinged == 1000 ? 370 : 30, 510, label);
        fitPillar("中間 L1=100 L2=300 L3=1150 OK");
        EXPECT_THAT(boxes("門"),
                    testing::UnorderedElementsAre("1000,400,100 1150,418,700", "1250,400,100 1400,418,700"));
        const auto board = openAs<Board>(door);
        ASSERT_TRUE(board->GetHoles());
        EXPECT_EQ(board->holes.size(), 2u);
        EXPECT_NEAR(
            board->middle().distanceTo(place * AcGePoint3d{hinged == 1000 ? 1075.0 : 1325.0, 409, 400}), 0,
            1e-6);
        run("U");
        kiv_DeleteObj(door);
    }
}

TEST_P(PillarTest, ADoorGoesThatWouldKeepNothingButItsBands) {
    const AcGeMatrix3d& place = GetParam();
    const AcGePoint3d p0 = place * AcGePoint3d{1990, 418, 100};
    kiv_MakeRotateBoard("門", 400, 600, 18, p0, p0 + place * X, p0 + place * Z, p0 - place * Y, 0, p0,
                        p0 + place * Z, {false, true, false, true});
    EXPECT_THAT(boxes("門"), ElementsAre("1990,400,100 2390,418,700"));
    EXPECT_THAT(fitPillar("右邊 L1=400 L2=300 OK").toStdString(), Not(HasSubstr("無法")));
    EXPECT_THAT(boxes("門"), IsEmpty());
}

TEST_P(PillarTest, InTheMiddleSplitsBoardsAndOneUndoTakesItBack) {
    const AcDbObjectId rail = add("結構板", {0, 520, 767}, X, Y, 1200, 80, 18);
    const AcDbObjectId cabinet = kiv_MakeKivGroup({rail, backsplash}, "家具編組", 1);
    const AcDbObjectIdArray before = AcDbDatabase::working().entities();
    fitPillar("中間 生成柱=off OK");

    EXPECT_THAT(boxes("擋水板"), ElementsAre("584,284,815 1016,300,855", "1000,300,815 1016,600,855",
                                             "584,300,815 600,600,855"));
    EXPECT_THAT(boxes("牆邊"), ElementsAre("0,584,815 584,600,855", "1016,584,815 2400,600,855"));
    EXPECT_THAT(boxes("結構板"), ElementsAre("0,520,767 600,600,785", "1000,520,767 1200,600,785"));
    EXPECT_FALSE(openAs<Board>(rail)->HaveCave());
    const AcDbObjectIdArray members = AcDbObjectPointer<AcDbGroup>(cabinet)->entities();
    ASSERT_EQ(members.size(), 4u);
    EXPECT_EQ(openAs<Board>(members.back())->colorIndex(), 3);
    EXPECT_EQ(AcDbDatabase::working().entities().size(), before.size() + 5);

    run("U");
    EXPECT_EQ(AcDbDatabase::working().entities(), before);
    EXPECT_THAT(boxes("牆邊"), ElementsAre("0,584,815 2400,600,855"));
}

TEST_P(PillarTest, AtTheLeftWithoutCuttingOnlyAdds) {
    fitPillar("左邊 L2=0 OK L2=250 柱子高度=2500 1035=off OK"); // the first OK is refused

    EXPECT_THAT(boxes("擋水板"), ElementsAre("0,334,815 416,350,855", "400,350,815 416,600,855"));
    EXPECT_THAT(boxes("牆邊"), ElementsAre("0,584,815 2400,600,855"));
    EXPECT_NEAR(volumeOf(AcDbDatabase::working().entities()[2]), 400 * 250 * 2500, 1);

    // For cabinets that were made anew the pillar stands already, though rounded.
    kiv_TransformById(AcDbDatabase::working().entities()[2], AcGeMatrix3d::translation(X * 1e-6));
    const size_t before = AcDbDatabase::working().entities().size();
    fitPillar("OK");
    EXPECT_EQ(AcDbDatabase::working().entities().size(), before + 2);
}

TEST_P(PillarTest, OnAMirroredWorktopLeftIsStillLeftAndTheBacksplashStandsOnTop) {
    const AcGeMatrix3d mirror = AcGeMatrix3d::mirroring({1200, 0, 0}, X);
    for (AcDbObjectId board : {worktop, backsplash})
        kiv_TransformById(board, GetParam() * mirror * GetParam().inverse());
    fitPillar("左邊 OK");

    EXPECT_THAT(boxes("擋水板"), ElementsAre("0,284,815 416,300,855", "400,300,815 416,600,855"));
    EXPECT_THAT(boxes("牆邊"), ElementsAre("416,584,815 2400,600,855"));
}

TEST_P(PillarTest, AsDeepAsTheWorktopLeavesTwoWorktops) {
    for (const double frontEnd : {2400., 1800.}) { // square, and mitred
        const OutlineShape outline{.vertices = {{{0, 0}}, {{frontEnd, 0}}, {{2400, 600}}, {{0, 600}}},
                                   .closed = true};
        Board drawn;
        ASSERT_TRUE(drawn.FromObjectId(worktop));
        drawn.takeOutline(Curve{outline});
        ASSERT_TRUE(drawn.Rebuild());
        fitPillar("中間 L1=400 L2=600 L3=1000 生成柱=off OK");

        EXPECT_THAT(boxes("台面板"), UnorderedElementsAre("0,0,785 1000,600,815", "1400,0,785 2400,600,815"));
        EXPECT_THAT(boxes("擋水板"), ElementsAre("1400,0,815 1416,600,855", "984,0,815 1000,600,855"));
        EXPECT_THAT(boxes("牆邊"), ElementsAre("0,584,815 984,600,855", "1416,584,815 2400,600,855"));
        run("U");
        for (const auto& [answers, rest] :
             {std::pair{"左邊", "400,0,785 2400,600,815"}, std::pair{"右邊", "0,0,785 2000,600,815"}}) {
            fitPillar(answers + QString(" L1=400 L2=600 生成柱=off OK"));
            EXPECT_THAT(boxes("台面板"), ElementsAre(rest));
            run("U");
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Places, PillarTest,
                         testing::Values(AcGeMatrix3d(), AcGeMatrix3d::translation({812345.6, -654321.7, 0}) *
                                                             AcGeMatrix3d::rotation(2.3, Z)));

} // namespace
