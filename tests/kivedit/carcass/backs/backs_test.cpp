#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/blocks.h"
#include "tests/kivedit/carcass.h"
#include "tests/support/describe.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

AcDbDatabase& drawing() { return AcDbDatabase::working(); }

// Where a carcass stands, and from which corners its boards were drawn.
struct Stand {
    const char* name;
    AcGeMatrix3d place;
    int axes = 0; // 0 to 7
    bool mirrored = false;
    const char* before = "";
};

// An opening of 600 x 700, whose lower left front corner is at 18,0,78. The sides are 500 deep and 800 high.
class BacksTest : public Installed {
protected:
    void drawCarcass(const Stand& where = {"plain", {}}) {
        stand = where;
        left = board({0, 0, 0}, kY * 500, kZ * 800, 18);
        right = board({618, 0, 0}, kY * 500, kZ * 800, 18);
        upper = board({18, 0, 778}, kX * 600, kY * 500, 22);
        lower = board({18, 0, 60}, kX * 600, kY * 480, 18);
        run(stand.before);
    }

    AcDbObjectId board(AcGePoint3d origin, AcGeVector3d length, AcGeVector3d width, double H) {
        const AcGeVector3d through = length.crossProduct(width).normal() * H;
        const AcGePoint3d middle = origin + (length + width + through) / 2;
        stand.axes = (stand.axes * 5) % 8; // neighbours differ
        if (stand.axes & 1)
            std::swap(length, width);
        length *= stand.axes & 2 ? -1 : 1;
        width *= stand.axes & 4 ? -1 : 1;
        const AcGeVector3d thickness = length.crossProduct(width).normal() * H;
        const AcGePoint3d p0 = middle - (length + width + thickness) / 2;
        const AcDbObjectId id = kiv_MakeBoard("板", length.length(), width.length(), H, p0, p0 + length,
                                              p0 + width, p0 + thickness, 1);
        const AcGeMatrix3d flip = stand.mirrored ? AcGeMatrix3d::mirroring(middle, kX) : AcGeMatrix3d();
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->transformBy(stand.place * flip);
        return id;
    }

    QString around() const { return picks({left, right, upper, lower}); }

    // What the script builds: sizes and lower left rear corner in the carcass. `made` holds the entities.
    Texts build(const QString& script) {
        const size_t before = drawing().entities().size();
        printed = run(script).toStdString();
        EXPECT_THAT(drawing().highlightedEntities(), IsEmpty());
        made = drawing().entities();
        made.erase(made.begin(), made.begin() + before);
        Texts found;
        for (AcDbObjectId id : made)
            found.push_back(sizeAndPlace(*openAs<Board>(id)));
        return found;
    }

    std::string sizeAndPlace(const Board& back) const {
        AcGeVector3d ex, ey, ez;
        back.GetVector3d(ex, ey, ez);
        EXPECT_TRUE(ex == stand.place * kX && ey == stand.place * kZ && ez == stand.place * -kY);
        const AcGePoint3d at = stand.place.inverse() * back.p0;
        QString text = "%1x%2x%3 at %4,%5,%6";
        for (double number : {back.L, back.W, back.H, at.x, at.y, at.z})
            text = text.arg(kiv_FtoS(number, 4));
        return text.toStdString();
    }

    static AcDbObjectIdArray neighbours(AcDbObjectId id) { return openAs<Board>(id)->normalInterfereBds; }

    static int clashes() {
        int count = 0;
        for (AcDbObjectId a : drawing().entities()) {
            for (AcDbObjectId b : drawing().entities())
                count += a != b && kiv_TwoBoards_interfere(*openAs<Board>(a), *openAs<Board>(b), false);
        }
        return count;
    }

    Stand stand;
    AcDbObjectId left, right, upper, lower;
    AcDbObjectIdArray made;
    std::string printed;
};

class BacksAnywhereTest : public BacksTest, public testing::WithParamInterface<Stand> {
    void SetUp() override { drawCarcass(GetParam()); }
};

const AcGeMatrix3d kTurned =
    AcGeMatrix3d::translation({3100.7, -950.3, 411}) * AcGeMatrix3d::rotation(2.3, kZ);

INSTANTIATE_TEST_SUITE_P(, BacksAnywhereTest,
                         testing::Values(Stand{"Plain", {}}, Stand{"Turned", kTurned}, Stand{"Axes3", {}, 3},
                                         Stand{"Axes5Turned", kTurned, 5}, Stand{"Axes6Turned", kTurned, 6},
                                         Stand{"Mirrored", kTurned, 0, true},
                                         Stand{"OwnSystem", kTurned, 1, false,
                                               "UCS\n3\n18,5,7\n@0,1\n@0,0,1"}),
                         [](const auto& info) { return info.param.name; });

const QString kPlace = "[410] 1001@@9,9 menu:32792\n";

TEST_P(BacksAnywhereTest, AnInsertedBackReachesIntoItsFourNeighbours) {
    EXPECT_THAT(build("back_board\n" + around() + "[背板] OK"), ElementsAre("606x706x3 at 15,500,75"));
    EXPECT_THAT(build("back_board\n" + around() + "[背板] 厚=5 1018=30 1122=4 1181=5.26 1124=6 1123=7 OK"),
                ElementsAre("609.3x713x5 at 14,470,71"));
    EXPECT_THAT(neighbours(made[0]), ElementsAre(left, upper, right, lower));
    EXPECT_THAT(neighbours(lower), testing::Contains(made[0]));
    EXPECT_EQ(clashes(), 0);
}

TEST_P(BacksAnywhereTest, AStandingBackEndsUnderAnUpperBoardOnlyWhereThatOverhangs) {
    EXPECT_THAT(build("back_board\n" + around() + "[背板] 1018=30 落地式 OK"),
                ElementsAre("600x778x3 at 18,483,0"));
    EXPECT_THAT(neighbours(made[0]), IsEmpty());
    EXPECT_EQ(clashes(), 0);
    for (double shift = 0; shift < 1; shift += 0.1) { // each rounds in another way
        upper = board({18, shift, 778}, kX * 600, kY * (480 - shift), 22);
        EXPECT_THAT(build("back_board\n" + around() + "[背板] 落地式 OK"),
                    ElementsAre("600x800x3 at 18,483,0"));
    }
}

TEST_P(BacksAnywhereTest, StripsBoundBacksAndOtherStrips) {
    ASSERT_THAT(build("backbelt\n" + around() + kPlace + "[409] 均布=on 均布數量=2 1018=25 OK\n[410] OK"),
                ElementsAre("60x700x10 at 178,475,78", "60x700x10 at 398,475,78"));
    const AcDbObjectId first = made[0], second = made[1];
    ASSERT_THAT(build("backbelt\n" + picks({first, second, upper, lower}) + "[410] 水平布置\n" + kPlace +
                      "[409] 1176=100 OK\n" + kPlace + "[409] 上板 1176=50 高=80 OK\n[410] OK"),
                ElementsAre("160x60x10 at 238,475,178", "160x80x10 at 238,475,648"));
    const AcDbObjectId low = made[0], high = made[1];

    const std::pair<AcDbObjectIdArray, const char*> cases[] = {
        {{left, first, upper, lower}, "166x706x3 at 15,500,75"},
        {{second, right, upper, lower}, "166x706x3 at 455,475,75"},
        {{first, second, low, lower}, "166x106x3 at 235,475,75"},
        {{first, second, high, low}, "166x416x3 at 235,475,235"},
        {{first, second, upper, high}, "166x56x3 at 235,475,725"},
    };
    for (const auto& [boards, expected] : cases)
        EXPECT_THAT(build("back_board\n" + picks(boards) + "[背板] OK"), ElementsAre(expected));
    EXPECT_EQ(clashes(), 0);
}

TEST_P(BacksAnywhereTest, PanelsFillTheCompartmentsInTheMiddleOfTheFirstStrip) {
    ASSERT_THAT(build("backbelt\n" + around() + "[410] 1035=off 1036=off\n" + kPlace +
                      "[409] 1176=400 厚=20 OK\n" + kPlace +
                      "[409] 1176=100 厚=12 1018=30 OK\n[410] 1179=on\n" +
                      "[背板] 厚=4 1122=5 1123=2 OK\n[410] OK"),
                ElementsAre("60x700x12 at 118,470,78", "108x705x4 at 13,466,76", "60x700x20 at 418,500,78",
                            "248x705x4 at 173,466,76", "148x705x4 at 473,466,76"));
    EXPECT_THAT(neighbours(made[1]), ElementsAre(left, upper, made[0], lower));
    EXPECT_THAT(neighbours(made[3]), ElementsAre(made[0], upper, made[2], lower));
    EXPECT_THAT(neighbours(made[4]), ElementsAre(made[2], upper, right, lower));
    EXPECT_EQ(clashes(), 0);
}

TEST_P(BacksAnywhereTest, StripsThatTouchOrOverlapGetNoPanelBetweenThem) {
    ASSERT_THAT(
        build("backbelt\n" + around() + "[410] 水平布置 1179=on\n[背板] OK\n" + kPlace +
              "[409] 1176=0.2 OK\n" + kPlace + "[409] 居中=on OK\n" + kPlace + "[409] 1176=378 OK\n[410] OK"),
        ElementsAre("600x60x10 at 18,500,78.2", "600x60x10 at 18,500,398", "606x265.8x3 at 15,496.5,135.2",
                    "600x60x10 at 18,500,456", "606x268x3 at 15,496.5,513"));
    EXPECT_THAT(neighbours(made[2]), ElementsAre(left, made[1], right, made[0]));
    EXPECT_THAT(neighbours(made[4]), ElementsAre(left, upper, right, made[3]));
}

TEST_P(BacksAnywhereTest, ADeskBackHangsBetweenTheSidesOrBehindThem) {
    const QString desk = "Tableback\n" + picks({left, right, board({-50, -20, 800}, kX * 750, kY * 560, 25)});
    EXPECT_THAT(build(desk + "[183] 高=300 1018=40 OK"), ElementsAre("600x300x18 at 18,460,500"));
    EXPECT_THAT(build(desk + "[183] 外掩式 左縮進=10 右縮進=25.04 高=200 厚=16 OK"),
                ElementsAre("715x200x16 at -40,516,600"));
    EXPECT_THAT(build(desk + "[183] 高=100 1140=on OK"), ElementsAre("715x800x16 at -40,516,0"));
    EXPECT_THAT(build(desk + "[183] 嵌入式 OK"), ElementsAre("600x800x16 at 18,460,0"));
}

TEST_P(BacksAnywhereTest, ADeskBackThatIsFlushReachesTheFloorUnderAClampedTopToo) {
    const QString desk = "Tableback\n" + picks({left, right, upper}); // 22 lower than the sides
    EXPECT_THAT(build(desk + "[183] 外掩式 左縮進=0 右縮進=0 厚=18 1140=on OK"),
                ElementsAre("600x800x18 at 18,518,0"));
    EXPECT_THAT(build(desk + "[183] 嵌入式 1018=0 OK"), ElementsAre("600x778x18 at 18,500,0"));
}

// The picture is 640 pixels wide: 50 + (30 + x) * 540 / 660.
TEST_F(BacksTest, ClicksSelectTheStripThatTheMenuChanges) {
    drawCarcass();
    const QString three = kPlace + "[409] 均布=on 均布數量=3 OK\n"; // at 105, 270 and 435
    const auto strip = [](int x, int H = 10, int y = 500) {
        return QString("60x700x%1 at %2,%3,78").arg(H).arg(18 + x).arg(y).toStdString();
    };
    const std::pair<QString, Texts> cases[] = {
        {"[410] 1001@320,200 1001@@9,9 menu:32793", {strip(105), strip(435)}},
        {"[410] 1001@@9,9 menu:32797", {}},
        {"[410] 1001@162,5 1001@@9,9 menu:32794\n[409] 右板 1176=10 厚=15 1018=5 OK",
         {strip(270, 15, 495), strip(435, 15, 495), strip(530, 15, 495)}},
        {kPlace + "[409] 厚=15 1018=5 OK", {strip(0), strip(105), strip(270), strip(435)}},
        {"[410] 1035=off 1001@320,200 1001@@9,9 menu:32794\n[409] 厚=15 OK",
         {strip(105), strip(270, 15), strip(435)}},
        {"[410] 1036=off 1001@320,200 1001@@9,9 menu:32794\n[409] 厚=15 1018=5 OK\n"
         "[410] 1001@320,200 1001@@9,9 menu:32795",
         {strip(105, 15), strip(270, 15, 495), strip(435, 15)}},
        {"[410] 1001@320,200 1001@@9,9 menu:32794\n[409] 厚=15 1018=5 OK\n[410] 1001@320,200 1001@@9,9 "
         "menu:32796",
         {strip(105, 10, 495), strip(270, 15, 495), strip(435, 10, 495)}},
        {"[410] 1035=on\n[背板加強條相同厚度] 厚度=12 OK\n[410] 1036=on\n[相對左板縮進相同] 縮進=7 OK",
         {strip(105, 12, 493), strip(270, 12, 493), strip(435, 12, 493)}},
    };
    for (const auto& [steps, expected] : cases)
        EXPECT_EQ(build("backbelt\n" + around() + three + steps + "\n[410] OK"), expected) << printed;
}

TEST_F(BacksTest, AWildNumberOfStripsIsAskedForAgain) {
    drawCarcass();
    EXPECT_THAT(build("backbelt\n" + around() + kPlace +
                      "[409] 均布=on 均布數量=2000000000 OK\n[409] 均布數量=1 OK\n[410] OK"),
                ElementsAre("60x700x10 at 288,500,78"));
}

TEST_F(BacksTest, GivingUpOrBoardsThatFrameNothingChangeNothing) {
    drawCarcass();
    const AcDbObjectId askew = board({700, 0, 0}, AcGeVector3d{10, 500, 0}, kZ * 800, 18);
    run("LINE\n0,0\n9,9\n<enter>");
    const AcDbObjectId line = drawing().entities().back();
    const Texts before = describe(drawing());
    for (const QString command : {"back_board\n", "backbelt\n", "Tableback\n"}) {
        for (const QString& answers : {QString("<esc>"), picks({left, right}) + "<esc>", picks({left, line}),
                                       picks({left, right, line})})
            EXPECT_THAT(build(command + answers), IsEmpty());
    }
    // An answer for a dialog that doesn't open would stop the script.
    for (const QString& script :
         {"back_board\n" + around() + "[背板] 厚=9 Cancel",
          "back_board\n" + picks({left, askew, upper, lower}),
          "back_board\n" + picks({left, left, upper, lower}),
          "back_board\n" + picks({left, right, lower, upper}),
          "backbelt\n" + picks({left, right, askew, lower}),
          "backbelt\n" + around() + kPlace + "[409] OK\n[410] Cancel",
          "backbelt\n" + around() + kPlace + "[409] Cancel\n[410] 1179=on\n[背板] Cancel\n[410] OK",
          "Tableback\n" + picks({left, right, askew}),
          "Tableback\n" + picks({left, right, upper}) + "[183] Cancel"}) {
        EXPECT_THAT(build(script + "\nSETVAR\nosmode\n0"), IsEmpty()) << script.toStdString();
        EXPECT_THAT(printed, HasSubstr("osmode")) << "a dialog opened";
    }
    EXPECT_EQ(describe(drawing()), before);
    double thickness;
    EXPECT_FALSE(kiv_R("CBackBdDlg", "m_H", thickness));
}

TEST_F(BacksTest, OneUndoTakesBackTheBoardsAndWhatTheirNeighboursNoted) {
    drawCarcass();
    for (const QString& script :
         {"back_board\n" + around() + "[背板] OK", "Tableback\n" + picks({left, right, upper}) + "[183] OK",
          "backbelt\n" + around() + kPlace + "[409] 居中=on OK\n[410] 1179=on\n[背板] OK\n[410] OK"}) {
        const Texts before = describe(drawing());
        EXPECT_FALSE(build(script).empty());
        run("U");
        EXPECT_EQ(describe(drawing()), before);
    }
}

TEST_F(BacksTest, AStripIsMarkedAlongItsLongerSide) {
    drawCarcass();
    const std::pair<QString, const char*> cases[] = {{"垂直布置", "48,495,78 48,495,778"},
                                                     {"水平布置", "18,495,108 618,495,108"}};
    for (const auto& [direction, mark] : cases) {
        build("backbelt\n" + around() + "[410] " + direction + '\n' + kPlace +
              "[409] OK\n[410] OK\nLIST\n$-1");
        EXPECT_THAT(printed, HasSubstr("layer 背板加強條 colour 2 "));
        EXPECT_THAT(printed, HasSubstr(std::string("AcDbLine layer BoardMark colour 0 extents ") + mark));
    }
}

TEST_F(BacksTest, NeighboursKeepTheirSolids) {
    drawCarcass();
    const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(left)->block;
    ASSERT_EQ(build("back_board\n" + around() + "[背板] OK").size(), 1);
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(left)->block, block);
}

TEST_F(BacksTest, ABackTakesItsBandsAndOnlyItsNameOutlivesARefusedProfile) {
    drawCarcass();
    const QString banded = "back_board\n" + around() +
                           "[背板] 1001\n[1589] 1001=段2 1005\n[1590] 1010=%1 OK\n" +
                           "[1589] OK\n[背板] 1505\n[板信息] %2 OK\n[背板] OK\n";
    EXPECT_THAT(build(banded.arg("自定義", "名稱=后板") + "<esc>"), IsEmpty());
    EXPECT_THAT(printed, HasSubstr("從屏幕選擇封邊線"));
    ASSERT_THAT(build(banded.arg("封邊線條", "編號=B7")), ElementsAre("606x706x3 at 15,500,75"));
    const auto back = openAs<Board>(made[0]);
    EXPECT_EQ(back->name + back->partNo + back->Layer(), "后板B7背板");
    EXPECT_THAT(back->sealEdge.segments,
                testing::Contains(testing::Field(&tagOneSegEdgeData::kind, kSealStrip)));
}

TEST_F(BacksTest, ABackThatCannotBeBuiltIsNotedNowhere) {
    drawCarcass();
    EXPECT_THAT(build("back_board\n" + around() + "[背板] 厚=0 OK"), IsEmpty());
    EXPECT_THAT(neighbours(left), IsEmpty());
}

} // namespace
