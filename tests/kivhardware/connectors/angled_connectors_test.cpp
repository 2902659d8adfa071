#include "kivhardware/connectors/angled_connectors.h"
#include "partvault/manager/hand_off.h"
#include "tests/kivhardware/connectors/fitted_boards.h"

namespace {

const tagHwLabel kDoubleEnded = {"角度雙頭偏心件", "JD2-24", "15x24"};

// The boards of a corner. The first lies flat and ends near x = 600; the second rises from there.
class AngledBoards : public FittedBoards {
protected:
    void buildCorner(double degrees, bool turnedOver) {
        run("NEW");
        const double angle = degrees * fullTurn / 360;
        const AcGeVector3d rise{std::cos(angle), 0, std::sin(angle)};
        buildBoard(shelf, 600, 400, {}, {1, 0, 0}, {0, 1, 0});
        buildBoard(side, 500, 400, {600, turnedOver ? 400.0 : 0, 0}, rise, {0, turnedOver ? -1.0 : 1, 0});
    }
    void buildMitre(double degrees = 90, bool turnedOver = false) {
        buildCorner(degrees, turnedOver);
        run("BdInter\n$1\n$2");
    }
    // How far from the front the connectors stand.
    std::vector<double> places() {
        std::vector<double> found;
        for (const tagHole& hole : holesIn(side.id))
            found.push_back(std::round(hole.centre.y * 10) / 10);
        return found;
    }

    static double heightIn(AcDbObjectId id, const AcGePoint3d& point) {
        const auto board = openAs<Board>(id);
        return (point - board->p0).dotProduct((board->p3 - board->p0).normal());
    }
};

} // namespace

// Whatever the angle and the face, a housing opens in a large face, the bolt runs 9 below it in both boards,
// and the two cams look the same way round the corner.
TEST_F(AngledBoards, AtAMitreTheBoltMeetsItselfInBothBoards) {
    setInstallLabel(kDoubleEnded);
    for (double degrees : {90.0, 45.0, -60.0}) {
        for (int variant = 0; variant < 4; ++variant) {
            const bool turnedOver = variant & 1, face5 = variant & 2;
            SCOPED_TRACE(testing::Message() << degrees << " degrees, variant " << variant);
            changeCatalogue("UPDATE BiasAng2 SET [of] = 7");
            buildMitre(degrees, turnedOver);
            run(QString("BAFix2\n$1\n$2\n<enter>\n%1<enter>\n[449] 1118=1 OK").arg(face5 ? "" : "<space>\n"));
            const Holes first = holesIn(shelf.id), second = holesIn(side.id);
            ASSERT_EQ(first.size() + second.size(), 4);
            const bool secondFace5 = face5 != turnedOver;
            EXPECT_NEAR(first[0].centre.y, 200, 1e-6);
            EXPECT_NEAR(heightIn(shelf.id, first[0].centre), face5 ? 18 : 0, 1e-6);
            EXPECT_NEAR(heightIn(shelf.id, first[1].centre), face5 ? 11 : 7, 1e-6);
            EXPECT_NEAR(heightIn(side.id, second[0].centre), secondFace5 ? 18 : 0, 1e-6);
            EXPECT_NEAR(heightIn(side.id, second[1].centre), secondFace5 ? 11 : 7, 1e-6);
        }
    }
}

TEST_F(AngledBoards, AnEdgeWithoutABevelGivesNoConnector) {
    EXPECT_FALSE(BiasAng2().PrePareHWData(kDoubleEnded, {shelf.id, side.id}, &shelf, &side, 2, 1, true, 50));
}

TEST_F(AngledBoards, AlongAnEdgeTheBoltFollowsTheChosenAxes) {
    buildCorner(0, false);
    setInstallLabel({"角度單頭偏心件", "JD1-24", "15x24"});
    run("BAFix1_edge\n$1\n$2\nN\nY\n<space>\n<enter>\n2\n1\n<enter>\n[449] 1210=off 1118=2 1096=30 1093=100 "
        "OK");
    EXPECT_THAT(described(holesIn(side.id)),
                ElementsAre("1 at 600,370,9 to 1,0,0 5x10", "1 at 600,270,9 to 1,0,0 5x10"));
    EXPECT_EQ(described(holesIn(shelf.id)).at(0), "2 at 576,370,18 to 0,0,-1 15x13.5");
    run("ATTEDIT\n$3\n[179] 1054=位于正面 修改\n[179] OK");
    EXPECT_EQ(described(holesIn(shelf.id)).at(0), "2 at 576,370,0 to 0,0,1 15x13.5");
    run("U\nU");
    EXPECT_THAT(holesIn(side.id), IsEmpty());
}

TEST_F(AngledBoards, TheRowFollowsTheFacesOfAMirroredCorner) {
    for (const char* place : {"BAFix2\n$1\n$2\n<enter>", "BAFix2_edge\n$1\n$2\nN\nY\n<enter>\n2\n1"}) {
        QString(place).contains("edge") ? buildCorner(90, false) : buildMitre();
        run(place + QString("\n<enter>\n[449] 1118=1 OK"));
        const QString rows = "ATTEDIT\n$3\n[179] 1054? OK";
        EXPECT_THAT(printed(rows), HasSubstr("位于正面 | 是"));
        EXPECT_THAT(printed("MIRROR\nall\n0,0\n0,10\nY\n" + rows), HasSubstr("位于正面 | 否"));
        EXPECT_NEAR(heightIn(shelf.id, holesIn(shelf.id).at(0).centre), 0, 1e-6);
    }
}

TEST_F(AngledBoards, ASymmetricLayoutEndsAsItBegins) {
    const std::vector<double> expected[] = {
        {}, {200}, {40, 360}, {40, 200, 360}, {40, 90, 310, 360}, {40, 90, 200, 310, 360}};
    for (int count = 0; count <= 5; ++count) {
        buildMitre();
        run(QString("BAFix1\n$1\n$2\n<enter>\n<enter>\n[449] 1118=5 1096=40 1093=50 1118=%1 OK").arg(count));
        EXPECT_EQ(places(), expected[count]);
    }
}

TEST_F(AngledBoards, WhatTheDialogWorkedOutForOneCountIsNoWishForTheNext) {
    const QString fit = "BAFix1\n$1\n$2\n<enter>\n<enter>\n[449] ";
    const std::pair<const char*, std::vector<double>> cases[] = {
        {"OK", {37, 200, 363}},
        {"1118=5 OK", {37, 101, 200, 299, 363}},
        {"1118=4 OK", {37, 101, 299, 363}},
        {"1118=5 1093=145 OK", {37, 182, 200, 218, 363}},
        {"1118=3 1118=5 OK", {37, 182, 200, 218, 363}},
        {"1210=off 1093=80 1095=50 1013=50 OK", {37, 117, 167, 217, 362}},
    };
    buildMitre();
    for (const auto& [answers, expected] : cases) {
        run(fit + answers);
        EXPECT_EQ(places(), expected) << answers;
        run("U");
    }
    for (const char* answers :
         {"1210=off 1118=2 1096=300 1093=101", "1096=-1", "1093=0", "1210=on 1118=5 1093=160"}) {
        EXPECT_THAT(printed(fit + answers + " OK Cancel"), HasSubstr("請修改")) << answers;
        EXPECT_THAT(places(), IsEmpty());
    }
}

TEST_F(AngledBoards, BoardsThatAreNotMitredAreRefused) {
    const QString fit = "BAFix2\n$1\n$2";
    buildCorner(90, false);
    EXPECT_THAT(printed(fit), HasSubstr("BdInter"));
    buildMitre();
    run("MOVE\n$2\n0,0\n50,0");
    EXPECT_THAT(printed(fit), HasSubstr("BdInter"));
}

// Who cuts the mitre by hand has nothing but the connector that says which boards belong together.
TEST_F(AngledBoards, TheirGluedEndHasNoTapeWhilePulledApart) {
    buildMitre();
    run("BAFix2\n$1\n$2\n<enter>\n<enter>\n[449] OK");
    openAs<Board>(side.id)->PullApart({100, 0, 0});
    const auto board = openAs<Board>(shelf.id);
    board->normalInterfereBds.clear();
    board->edgeMats = {tagEdgeMat()};
    board->takeTapeOffGluedEnds();
    ASSERT_EQ(board->edgeMats.size(), 2u);
    EXPECT_EQ(board->edgeMats[0].to, 1);
    EXPECT_EQ(board->edgeMats[1].from, 2);
}

TEST_F(FittedBoards, TheFittingsOfAButtJointStayInItsMitreUntilTheyAreErased) {
    addEccentric(100);
    addDowel(200);
    run("BdInter\n$1\n$2");
    EXPECT_THAT(printed("CheckFix\nall\n"), HasSubstr("有 2 個五金件不在板上"));
    run("Erase2BdHW\n$1\n$2");
    EXPECT_THAT(holesIn(shelf.id), IsEmpty());
    run("BAFix2\n$1\n$2\n<enter>\n<enter>\n[449] OK");
    const size_t connectors = holesIn(shelf.id).size();
    run("BdInter\n$1\n$2");
    EXPECT_GT(connectors, 0u);
    EXPECT_THAT(printed("CheckFix\nall\n"), HasSubstr("無漏定位"));
    EXPECT_EQ(holesIn(shelf.id).size(), connectors);
}

TEST_F(AngledBoards, InAFramesCornerBothCamsAreInTheBack) {
    BiasAng2 fitting;
    EXPECT_FALSE(fitting.PrePareHWData(kDoubleEnded, {}, shelf, 0, 20, 380, 5));
    ASSERT_TRUE(fitting.PrePareHWData(kDoubleEnded, {}, shelf, 0, 20, 380, 1));
    fitting.SetBoardIdArray({shelf.id, side.id});
    ASSERT_TRUE(fitting.Rebuild());
    EXPECT_EQ(described(holesIn(shelf.id)).at(0), "2 at 44,380,0 to 0,0,1 15x13.5");
    Holes inSecond;
    fitting.GetHardWareHolePoints(side.id, inSecond);
    EXPECT_EQ(described(inSecond).at(0), "2 at 20,356,0 to 0,0,1 15x13.5");
}

TEST_F(AngledBoards, TheManagerComesBackWhenAskedToEvenAfterACancel) {
    changeCatalogue("UPDATE HwSetting SET FixReturn = 1");
    const std::string shown =
        printed("HardwareLib\n[129] 1008=角度雙頭偏心件 1009:1@@ menu:40002\n<esc>\n<enter>\n[129] Close");
    EXPECT_THAT(shown, HasSubstr("返回... <enter>\n[五金件庫管理] 還原"));
}
