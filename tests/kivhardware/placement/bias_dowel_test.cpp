#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/texts.h"
#include "partvault/catalogue/catalogue.h"
#include "platform/editor/prompts.h"
#include "platform/editor/selection.h"
#include "tests/support/describe.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

using testing::HasSubstr;

// A shelf of 500 x 600 x 18 at a height of 100 between two sides, whose inner faces are x = 0 and x = 500.
// The first eccentric of the catalogue has its bolt 9 below the cam's face and its cam 34 from the joint;
// that of the second lies 8 below.
class Joints : public Installed {
protected:
    static AcDbObjectId lying(const AcGePoint3d& at, double thickness = 18) {
        return kiv_MakeBoard("層板", 500, 600, thickness, at, at + kX, at + kY, at + kZ, 1);
    }
    static AcDbObjectId upright(const AcGePoint3d& at) {
        return kiv_MakeBoard("側板", 600, 900, 18, at, at + kY, at + kZ, at + kX, 1);
    }
    static QString picks(const AcDbObjectIdArray& parts) {
        QString lines, handle;
        for (const AcDbObjectId part : parts) {
            kiv_GetObjHandle(part, handle);
            lines += "$#" + handle + "\n";
        }
        return lines;
    }
    // Measured from the start, with the cams on top.
    QString fit(const QString& answers, const QString& command = "BiasDowelFix") const {
        return run(command + "\n" + picks({shelf, left}) + "<enter>\n<enter>\n" + answers + "\n");
    }

    // As the fittings give them: the board itself leaves out those that miss it.
    std::vector<tagHole> holesOf(AcDbObjectId board) const {
        std::vector<tagHole> all, made;
        for (AcDbObjectId fitting : openAs<Board>(board)->GetHardWare()) {
            kiv_GetHardWareHolePoints(fitting, board, made);
            all.insert(all.end(), made.begin(), made.end());
        }
        for (tagHole& hole : all) {
            hole.centre.transformBy(moved.inverse());
            hole.axisPoint.transformBy(moved.inverse());
        }
        return all;
    }
    // Each hole's mouth and the way that it is drilled, as if the cabinet hadn't been moved.
    std::string holes(AcDbObjectId board) const {
        QStringList all;
        for (const tagHole& hole : holesOf(board)) {
            const AcGeVector3d way = (hole.axisPoint - hole.centre).normal();
            const auto number = [](double value) {
                return QString::number(std::round(value * 100) / 100 + 0.0);
            };
            const QString axis = way.isParallelTo(kX)   ? "x"
                                 : way.isParallelTo(kY) ? "y"
                                 : way.isParallelTo(kZ) ? "z"
                                                        : "?";
            all << number(hole.centre.x) + "," + number(hole.centre.y) + "," + number(hole.centre.z) +
                       (way.x + way.y + way.z > 0 ? "+" : "-") + axis;
        }
        return all.join(" ").toStdString();
    }
    // The row in the left side: E for the wider hole of a bolt, D for a dowel's, and how far from the front.
    std::string row() const {
        QStringList all;
        for (const tagHole& hole : holesOf(left))
            all << (hole.radius > 4 ? "E" : "D") + kiv_FtoS(hole.centre.y, 2);
        return all.join(" ").toStdString();
    }
    void moveCabinet(const AcGeMatrix3d& matrix) {
        moved = matrix;
        kiv_TransformArray({left, right, shelf}, matrix);
    }
    static size_t fittingCount() {
        AcDbObjectIdArray all;
        kiv_GetAllHardware(all);
        return all.size();
    }

    const AcDbObjectId left = upright({-18, 0, 0}), right = upright({500, 0, 0}), shelf = lying({0, 0, 100});
    AcGeMatrix3d moved;
};

const QString kOneEccentric = "[165] 只布置偏心件 1097=#2 數量=1 L1=50 OK\n";
const QString kOwnUcs = "UCS\nn\n3\n10,20,30\n10,21,31\n11,20,30\n";

TEST_F(Joints, EveryCountAndStyle) {
    const QString dowelsOnly = "只布置圓榫\n[圓榫偏移] OK\n[165]";
    const struct {
        QString answers;
        std::string row;
    } cases[] = {
        {"數量=1", "D268 E300 D332"},
        {"數量=2", "E44 D76 D524 E556"},
        {"數量=3", "E44 D76 E300 D524 E556"},
        {"數量=4", "E44 D76 E214.7 D300 E385.3 D524 E556"},
        {"數量=5", "E44 D76 D172 E204 E300 E396 D428 D524 E556"},
        {"自動計算=off 1093=64 1095=32", "E44 D76 E108 E140 E172 D204 E236"}, // one fitting to a hole
        {"數量=3 1093=32", "E44 E76 E108"},
        {"數量=2 1093=0", "E44 D76 D12"},
        {"自動計算=on 只布置偏心件 數量=1", "E300"},
        {"數量=2", "E44 E556"},
        {"數量=3", "E44 E300 E556"},
        {"數量=4", "E44 E214.7 E385.4 E556.1"},
        {"數量=5", "E44 E204 E300 E396 E556"},
        {dowelsOnly, "D44 D204 D300 D396 D556"},
        {"數量=2", "D44 D556"},
        {"自動計算=off L1=500 1092=2", "D500 D564"},
        {"", "D500 D564"}, // all is remembered
        {"對稱布置=on", "D268 D332"},
        {"數量=1", "D300"},
        {"數量=3 1093=100", "D200 D300 D400"},
        {"數量=4 1094=3", "D152 D252 D348 D448"},
        {"數量=5 1095=50", "D150 D250 D300 D350 D450"},
    };
    for (const auto& [answers, expected] : cases) {
        fit("[165] " + answers + " OK");
        EXPECT_EQ(row(), expected) << answers.toStdString();
        run("U\n");
    }
}

// The bolts are 11 deep and 10 wide, and the side between the shelves is 18 thick. A hole that goes through
// may be wider from behind.
TEST_F(Joints, HolesThatMeetInsideABoardAreNamed) {
    const AcDbObjectId higher = lying({518, 0, 120}), level = lying({518, 0, 107});
    run("RandomHole\n" + picks({right}) + "N\nN\nN\nN\nY\nC\nT\n300\n300\n3\nRandomHole\n" + picks({right}) +
        "N\nN\nN\nN\nN\nY\nC\nB\n300\n300\n6\n5\n");
    run("BiasDowelFix\n" + picks({shelf, right}) + "<enter>\n<enter>\n" + kOneEccentric);
    for (const auto& [other, meets] : {std::pair(higher, false), std::pair(level, true)}) {
        const QString said =
            run("BiasDowelFix\n" + picks({other, right}) + "<enter>\n<enter>\n" + kOneEccentric);
        EXPECT_EQ(said.contains("側板兩面的孔會碰在一起"), meets) << said.toStdString();
    }
}

TEST_F(Joints, ANarrowRailGetsWhatFitsAndTheNextJointTheWishedCount) {
    const AcDbObjectId rail =
        kiv_MakeBoard("望板", 500, 60, 18, {0, 0, 300}, {1, 0, 300}, {0, 1, 300}, {0, 0, 301}, 1);
    run("BiasDowelFix\n" + picks({rail, left}) + "<enter>\n<enter>\n[165] 數量=4 OK\n");
    EXPECT_EQ(row(), "D12 E30 D48");
    run("U\n");
    fit("[165] OK");
    EXPECT_EQ(row(), "E44 D76 E214.7 D300 E385.3 D524 E556");
}

TEST_F(Joints, PlacesBeyondTheJointAreRefusedWhileTheDialogIsOpen) {
    for (const QString answers :
         {"L1=601", "L1=-1", "L1=598", "數量=2 L1=500 1093=101", "對稱布置=on 數量=2 1093=601"}) {
        EXPECT_THAT(fit("[165] 自動計算=off 只布置偏心件 " + answers + " OK Cancel").toStdString(),
                    HasSubstr("超過了定位面的長度"));
        EXPECT_EQ(fittingCount(), 0);
    }
}

TEST_F(Joints, EitherOrderEndAndFaceWhereverTheCabinetStands) {
    const AcGeMatrix3d places[] = {
        {},
        AcGeMatrix3d::rotation(0.7, {1, 2, 3}, {100, 0, 0}),
        AcGeMatrix3d::mirroring({900, 0, 0}, kX),
    };
    for (const AcGeMatrix3d& place : places) {
        moveCabinet(place);
        run(kOwnUcs);
        for (const AcDbObjectIdArray& order :
             {AcDbObjectIdArray{shelf, left}, AcDbObjectIdArray{left, shelf}}) {
            std::vector<std::string> found;
            for (const QString choices :
                 {"<enter>\n<enter>\n", "<space>\n<enter>\n<enter>\n", "<enter>\n<space>\n<enter>\n",
                  "<space>\n<enter>\n<space>\n<enter>\n"}) {
                run("BiasDowelFix\n" + picks(order) + choices + kOneEccentric);
                found.push_back(holes(shelf) + " | " + holes(left));
                run("U\n");
            }
            const std::vector<std::string> expected = {
                "34,50,118-z 0,50,110+x | 0,50,110-x", "34,550,118-z 0,550,110+x | 0,550,110-x",
                "34,50,100+z 0,50,108+x | 0,50,108-x", "34,550,100+z 0,550,108+x | 0,550,108-x"};
            if (place.det() > 0)
                EXPECT_EQ(found, expected);
            else // a mirrored board counts its faces anew
                EXPECT_THAT(found, testing::UnorderedElementsAreArray(expected));
        }
        moveCabinet(place.inverse());
    }
}

TEST_F(Joints, DowelsLieAtTheBoltsHeightOrAtTheirOwn) {
    fit("[165] 1097=#2 數量=1 OK");
    EXPECT_EQ(holes(left), "0,268,110-x 0,300,110-x 0,332,110-x");
    run("U\n");
    fit("[165] 只布置圓榫\n[圓榫偏移] 偏移=5.5 OK\n[165] OK");
    EXPECT_EQ(holes(shelf), "0,300,112.5+x");
}

TEST_F(Joints, TheDialogProposesTheEccentricAndTheDowelThatWereInstalled) {
    const auto fitted = [&](const QString& answers, const QString& item = {}) {
        fit(answers, item.isEmpty() ? "BiasDowelFix" : "HWLIB\n[129] " + item + "@@ menu:40002");
        const auto code = [](AcDbObjectId id) { return openAs<FurniturePart>(id)->GetPartNo(); };
        const AcDbObjectIdArray all = AcDbDatabase::working().entities();
        return (code(all.end()[-1]) + ' ' + code(all.end()[-2])).toStdString();
    };
    EXPECT_EQ(fitted("[165] OK", "1008=圓榫 1009=圓榫|YS-0840"), "PX-18 YS-0840");
    EXPECT_EQ(fitted("[165] OK", "1008=偏心件 1009=偏心件|PX-16"), "PX-16 YS-0840");
    EXPECT_EQ(fitted("[165] 偏心件=#3 OK"), "PX-12 YS-0840");
    EXPECT_EQ(fitted("[165] OK"), "PX-12 YS-0840");
}

TEST_F(Joints, WithoutEccentricsInTheCatalogueTheDowelsStillLieInsideTheBoard) {
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM BiasConnector"));
    fit("[165] 數量=1 OK");
    EXPECT_EQ(holes(left), "0,268,109-x 0,332,109-x");
    run("U\n");
    fit("[1601] OK", "DefBiasDowelFix");
    EXPECT_EQ(holes(left), "0,69,111-x 0,531,111-x");
}

TEST_F(Joints, TheEdgeFormsDrillOutOfTheChosenEdgeIntoAnything) {
    for (const AcGeMatrix3d& place : {AcGeMatrix3d(), AcGeMatrix3d::mirroring({900, 0, 0}, kX)}) {
        moveCabinet(place);
        std::vector<std::string> found;
        for (const QString steps : {"", "N\n", "N\nN\n", "N\nN\nN\n"}) {
            run("BiasDowelFix_edge\n" + picks({shelf, right}) + steps + "Y\n<enter>\n<enter>\n" +
                "[165] 只布置偏心件 數量=1 OK\n");
            found.push_back(holes(right));
            run("U\n");
        }
        EXPECT_THAT(found, testing::UnorderedElementsAre("250,0,109-y", "500,300,109+x", "250,600,109+y",
                                                         "0,300,109-x"));
        moveCabinet(place.inverse());
    }
    moved = {};
    run("LINE\n0,0\n9,9\n<enter>\nDefBDFix_edge\n" + picks({shelf}) +
        "$-1\nY\n<space>\n<enter>\n<enter>\n[1601] 1013=窄拉條 OK\n");
    EXPECT_EQ(holes(shelf), "476,34,118-z 476,0,109+y 444,0,109+y");
}

TEST_F(Joints, ABoardAgainstANarrowFaceGetsAHint) {
    const AcDbObjectId next = lying({0, 600, 100});
    EXPECT_THAT(
        run("BiasDowelFix\n" + picks({shelf, next}) + "<enter>\n<enter>\n" + kOneEccentric).toStdString(),
        HasSubstr("可以交換選擇板1,2"));
    EXPECT_EQ(holes(next), "50,600,110+y");
}

// In the side the bolts go 11 deep, the dowels 12. In the shelf the cams need 13.5, and the dowels of 8 lie 9
// below the cams' face.
TEST_F(Joints, WhatABoardIsTooThinForIsNamedAndNotPlaced) {
    const std::string all = "E44 D76 E300 D524 E556";
    const struct {
        AcDbObjectId board;
        double thickness;
        std::string placed;
    } cases[] = {
        {left, 10, ""}, {left, 11, "E44 E300 E556"}, {left, 12, all}, {shelf, 12, ""}, {shelf, 13, all}};
    for (const auto& [id, thickness, placed] : cases) {
        const auto board = openAs<Board>(id);
        const AcGeVector3d thinner = board->thickness() * (board->H - thickness);
        board->setFrame(board->movedBy(thinner));
        board->H = thickness;
        board->Rebuild();
        const std::string said = fit("[165] 數量=3 OK").toStdString();
        EXPECT_EQ(row(), placed);
        EXPECT_EQ(said.find("裝不下") == std::string::npos, placed == all) << said;
        EXPECT_EQ(said.find("超出了板邊"), std::string::npos) << said;
        run("U\n");
    }
}

TEST_F(Joints, WhatIsNoJointOrIsCancelledLeavesNothing) {
    run("LINE\n0,0\n9,9\n<enter>\n");
    const auto before = describe(AcDbDatabase::working());
    for (const QString command : {"BiasDowelFix\n", "DefBiasDowelFix\n", "biasDowel_CF\n", "cpDiasDowel\n"})
        for (const QString& answers : {QString("$-1\n"), picks({shelf}) + "$-1\n", picks({left, right})})
            run(command + answers);
    run("BiasDowelFix_edge\n" + picks({shelf, left}) + "<esc>\n");
    fit("[165] L1=abc OK Cancel");
    fit("[1601] Cancel", "DefBiasDowelFix");
    EXPECT_EQ(describe(AcDbDatabase::working()), before);
}

TEST_F(Joints, FlippedAndCopiedWhereverTheCabinetStands) {
    fit("[165] 1097=#2 數量=1 L1=50 OK");
    AcDbObjectIdArray cabinet;
    kiv_GetAllHardware(cabinet);
    cabinet.insert(cabinet.end(), {left, right, shelf});
    for (const AcGeMatrix3d& place : {AcGeMatrix3d(), AcGeMatrix3d::rotation(0.7, {1, 2, 3}),
                                      AcGeMatrix3d::mirroring({900, 0, 0}, {1, 1, 0})}) {
        kiv_TransformArray(cabinet, moved = place);
        run("biasDowel_CF\n" + picks({left, shelf}));
        EXPECT_EQ(holes(shelf), "0,18,108+x 34,50,100+z 0,50,108+x 0,82,108+x");
        run("cpDiasDowel\n" + picks({shelf, left, right, shelf}) + "<enter>\n");
        EXPECT_EQ(holes(right), "500,18,108+x 500,50,108+x 500,82,108+x");
        EXPECT_THAT(holes(shelf), HasSubstr("466,50,100+z"));
        run("U\nU\n");
        EXPECT_EQ(holes(shelf), "0,18,110+x 34,50,118-z 0,50,110+x 0,82,110+x");
        kiv_TransformArray(cabinet, place.inverse());
    }
}

TEST_F(Joints, ASourceBoardStaysLitWhenItIsATargetToo) {
    withAnswers(picks({shelf, shelf}), [] {
        const LitBoard source("\n板:");
        { const LitBoard target("\n板:"); }
        EXPECT_EQ(AcDbDatabase::working().highlightedEntities().size(), 1u);
    });
    EXPECT_TRUE(AcDbDatabase::working().highlightedEntities().empty());
}

TEST_F(Joints, TheAttributeRowNamesTheFaceThatTheCamIsIn) {
    const auto shown = [](AcDbObjectId board) {
        QStringList rows, flags;
        openAs<FurniturePart>(openAs<Board>(board)->GetHardWare().at(0))->GetModifyableStyle(rows, flags);
        return rows.filter("偏心輪位于").join("").section('\t', 1).toStdString();
    };
    fit(kOneEccentric);
    const QString flip = "biasDowel_CF\n" + picks({shelf, left});
    run(flip);
    EXPECT_EQ(shown(shelf), "反面");
    run(flip);
    EXPECT_EQ(shown(shelf), "正面");
    EXPECT_EQ(holes(shelf), "34,50,118-z 0,50,110+x");

    // Mirrored, the cam is still on top, and that is the shelf's face 6 now.
    const AcDbObjectId upper = lying({0, 0, 400});
    kiv_TransformArray({left, shelf, openAs<Board>(shelf)->GetHardWare().at(0)},
                       AcGeMatrix3d::mirroring({1000, 0, 0}, kX));
    run("cpDiasDowel\n" + picks({shelf, left, upper, right}) + "<enter>\n");
    EXPECT_EQ(holes(upper), "466,50,400+z 500,50,408-x");
    EXPECT_EQ(shown(upper), "反面");
}

TEST_F(Joints, AFittingIsFlippedEvenHiddenOrWithoutItsItem) {
    fit("[165] 1097=#2 數量=1 L1=50 OK");
    ASSERT_TRUE(hwDatabase().execute("UPDATE Dowel SET [規格] = [規格] || '?'"));
    run("HideHw\nall\nbiasDowel_CF\n" + picks({shelf, left}));
    ASSERT_TRUE(hwDatabase().execute("UPDATE Dowel SET [規格] = rtrim([規格], '?')"));
    EXPECT_EQ(holes(left), "0,18,108-x 0,50,108-x 0,82,108-x");
    EXPECT_EQ(selectAll({.layer = "HardwareHidden"}).size(), 3);
}

TEST_F(Joints, ACopyKeepsToItsFaceInAThickerBoard) {
    const AcDbObjectId thick = lying({0, 0, 400}, 25);
    fit("[165] 1097=#2 數量=1 L1=50 OK");
    const QString copy = "cpDiasDowel\n" + picks({shelf, left, thick, left}) + "<enter>\n";
    run(copy);
    EXPECT_EQ(holes(thick), "0,18,417+x 34,50,425-z 0,50,417+x 0,82,417+x");
    run("U\nbiasDowel_CF\n" + picks({shelf, left}) + copy);
    EXPECT_EQ(holes(thick), "0,18,408+x 34,50,400+z 0,50,408+x 0,82,408+x");
}

TEST_F(Joints, WhatMissesANarrowerSideIsNotCopied) {
    fit("[165] OK"); // at 44, 76, 300, 524 and 556
    const AcDbObjectId narrowSide =
        kiv_MakeBoard("側板", 310, 900, 18, {500, 0, 0}, {500, 1, 0}, {500, 0, 1}, {501, 0, 0}, 1);
    run("cpDiasDowel\n" + picks({shelf, left, shelf, narrowSide}) + "<enter>\n");
    const std::string inNarrowSide = "500,44,109+x 500,76,109+x 500,300,109+x";
    EXPECT_EQ(holes(narrowSide), inNarrowSide);
    run("U\nBiasDowelFix\n" + picks({shelf, narrowSide}) + "<enter>\n<enter>\n[165] OK\n");
    EXPECT_EQ(holes(narrowSide), inNarrowSide);
    run("Erase2BdHW\n" + picks({shelf, left}) + "cpDiasDowel\n" + picks({shelf, narrowSide, shelf, left}) +
        "<enter>\n");
    EXPECT_EQ(row(), "E44 D76 E300"); // like its original
}

// Nor is what has lost its place since the shelf was pulled out.
TEST_F(Joints, WhatHasComeToStandBesideItsSideIsNotCopied) {
    const AcDbObjectId upper = lying({0, 0, 400});
    run("BiasDowelFix\n" + picks({shelf, right}) + "<enter>\n<enter>\n[165] 數量=3 OK");
    kiv_TransformArray({shelf}, AcGeMatrix3d::translation(kY * 100));
    run("UpdateHw\ncpDiasDowel\n" + picks({shelf, right, upper, left}) + "<enter>");
    EXPECT_EQ(row(), "E44 D76 E300");
}

// Two of its dowels share a place, so it has one of them.
TEST_F(Joints, WhatANotchHasLeftOutComesOnceToAPlace) {
    const AcDbObjectId shallow =
        kiv_MakeBoard("擱板", 500, 300, 18, {0, 0, 400}, {1, 0, 400}, {0, 1, 400}, {0, 0, 401}, 1);
    run("RECTANG\n380,0,418\n500,100,418\nMakeCave\n" + picks({shallow}) +
        "$-1\n[開孔槽] 1065=on 通孔=on OK");
    run("BiasDowelFix\n" + picks({shallow, right}) + "<enter>\n<enter>\n[165] 數量=5 OK\ncpDiasDowel\n" +
        picks({shallow, right, shallow, left}) + "<enter>");
    EXPECT_EQ(row(), "E118 E150 E182 D214 E246 E54 D86");
}

// For a pipe, in the rear right corner: it belongs to the outline, or is cut out.
TEST_F(Joints, NothingIsPlacedWhereABoardHasANotch) {
    const QString drawn = "PLINE\n0,0\n500,0\n500,480\n380,480\n380,600\n0,600\nC\n$line = -1\nATTEDIT\n" +
                          picks({shelf}) +
                          "<enter>\n[179] 1054=板樣式 修改\n[163] 1063=自定義外形 OK\n$line\n[179] OK";
    const QString cut =
        "RECTANG\n380,480,118\n500,600,118\nMakeCave\n" + picks({shelf}) + "$-1\n[開孔槽] 1065=on 通孔=on OK";
    const QString fitRight = "BiasDowelFix\n" + picks({shelf, right}) + "<enter>\n<enter>\n[165] 數量=3 OK";
    const QString copy = "cpDiasDowel\n%1<enter>";
    const std::string whereWoodIs = "500,44,109+x 500,76,109+x 500,300,109+x";
    const std::string whole = "E44 D76 E300 D524 E556";
    for (const QString& notch : {drawn, cut}) {
        SCOPED_TRACE(notch.toStdString());
        run(notch);
        EXPECT_THAT(run(fitRight).toStdString(), HasSubstr("2 個五金件超出了板邊，已略去"));
        EXPECT_EQ(holes(right), whereWoodIs);
        run(copy.arg(picks({shelf, right, shelf, left}))); // which has all its wood
        EXPECT_EQ(row(), "E44 D76 E300 E556 D524");
        run("U\nSETVAR\npickstyle\n0\nERASE\n$-1\n\n" + copy.arg(picks({shelf, right, shelf, left})));
        EXPECT_EQ(row(), "E44 D76 E556 D524"); // but not what was erased
        run("U\nU\nU");
        fit("[165] OK");
        EXPECT_EQ(row(), whole);
        run(copy.arg(picks({shelf, left, shelf, right})));
        EXPECT_EQ(holes(right), whereWoodIs);
        run("U\nU\nU\nU");

        // A row that was there before the notch is copied whole.
        run(fitRight);
        run(notch);
        run(copy.arg(picks({shelf, right, shelf, left})));
        EXPECT_EQ(row(), whole);
        run("U\nU\nU\nU");
    }
    // The edges of the outline don't know what was cut out.
    run(cut + "\nBiasDowelFix_edge\n" + picks({shelf, right}) + "N\nY\n<enter>\n<enter>\n[165] 數量=3 OK");
    EXPECT_EQ(holes(right), whereWoodIs);
}

TEST_F(Joints, WhatCopiesWillLackOfANotchedBoardIsToldWhereItIsPlaced) {
    const struct {
        QString command, answers;
        bool lacks;
    } cases[] = {
        {"BiasDowelFix", "[165] 偏心件圓榫聯合布置 數量=3 自動計算=on OK", false},
        {"BiasDowelFix", "[165] 數量=1 OK", true}, // its only cam stands in the hole
        {"BiasDowelFix", "[165] 數量=3 自動計算=off L1=50 1093=250 OK", true},
        {"BiasDowelFix", "[165] 只布置圓榫\n[圓榫偏移] OK\n[165] OK", true},
        {"DefBiasDowelFix", "[1601] OK", false},
        {"DefBiasDowelFix", "[1601] 1034=off 1033=199 OK", true},
    };
    run("RECTANG\n450,290,118\n500,310,118\nMakeCave\n" + picks({shelf}) +
        "$-1\n[開孔槽] 1065=on 通孔=on OK");
    for (const auto& [command, answers, lacks] : cases) {
        SCOPED_TRACE(answers.toStdString());
        const QString placed =
            run(command + "\n" + picks({shelf, right}) + "<enter>\n<enter>\n" + answers + "\n");
        EXPECT_EQ(placed.contains("復制到其它板時也會缺少"), lacks) << placed.toStdString();
        run("U\n");
    }
}

// A shelf that is set back keeps the floor's row as long as 12 of wood are left behind the last cam.
TEST_F(Joints, ARowIsLaidAnewForAShelfThatIsTooShallowForIt) {
    const struct {
        double depth;
        bool measuredFromEnd;
        std::string row;
    } cases[] = {
        {576, false, "E44 D76 E300 D524 E556"},
        {576, true, "E556 D524 E300 D76 E44"},
        {575, false, "E63.5 D95.5 E287.5 D479.5 E511.5"},
        {575, true, "E511.5 D479.5 E287.5 D95.5 E63.5"},
        {306, false, "E57 D89 E153 D217 E249"},
        {100, false, "E44 D76"}, // no room for three eccentrics
    };
    for (const auto& [depth, measuredFromEnd, expected] : cases) {
        const AcDbObjectId shallow =
            kiv_MakeBoard("擱板", 500, depth, 18, {0, 0, 400}, {1, 0, 400}, {0, 1, 400}, {0, 0, 401}, 1);
        run("BiasDowelFix\n" + picks({shelf, right}) + (measuredFromEnd ? "<space>\n" : "") +
            "<enter>\n<enter>\n[165] 數量=3 OK\ncpDiasDowel\n" + picks({shelf, right, shallow, left}) +
            "<enter>\n");
        EXPECT_EQ(row(), expected) << depth;
        EXPECT_THAT(run("UpdateHw").toStdString(), testing::Not(HasSubstr("重新定位")));
        run("U\nU\nU\nERASE\n" + picks({shallow}));
    }
}

// A rail lies between two stiles that are 60 wide. Either board of a corner may be picked first.
TEST_F(Joints, ACornerOfAFrameIsCopiedToAnother) {
    const auto upright = [](double x, double z, double width, double height) {
        return kiv_MakeBoard("框", height, width, 18, {x, 0, z}, {x, 0, z + 1}, {x + 1, 0, z}, {x, 1, z}, 1);
    };
    const AcDbObjectId leftStile = upright(1000, 0, 60, 900), rightStile = upright(1460, 0, 60, 900);
    const AcDbObjectId rail = upright(1060, 0, 400, 60), upper = upright(1060, 840, 400, 60);
    run("BiasDowelFix\n" + picks({rail, leftStile}) +
        "<enter>\n<enter>\n[165] 只布置偏心件 1097=#2 數量=1 OK");
    EXPECT_EQ(holes(leftStile), "1060,10,30-x");
    for (const AcDbObjectIdArray& picked : {AcDbObjectIdArray{rail, leftStile}, {leftStile, rail}}) {
        run("cpDiasDowel\n" + picks(picked) + picks({upper, leftStile, rightStile, rail}) + "<enter>");
        EXPECT_EQ(holes(leftStile), "1060,10,30-x 1060,10,870-x");
        EXPECT_EQ(holes(rightStile), "1460,10,30+x");
        run("U");
    }
}

TEST_F(Joints, ShelfPinsAreCopiedButNotFlipped) {
    run("ShelfFix\n" + picks({shelf, left}) + "50\n500\n<enter>\n0\n0\n");
    run("biasDowel_CF\n" + picks({shelf, left}) + "cpDiasDowel\n" + picks({shelf, left, shelf, right}) +
        "<enter>\n");
    EXPECT_EQ(holes(right), "500,50,97.5+x 500,500,97.5+x");
}

TEST_F(Joints, ThePinsOfALooseShelfLieInBothSidesAndMoveWithIt) {
    const AcDbObjectId farSide = upright({502, 0, 0});
    for (const AcDbObjectId board : {shelf, left, farSide})
        kiv_MakeAGroup({board});
    run("ShelfFix\n" + picks({shelf, left}) + "50\n500\n<enter>\n0\n0\n");
    run("cpDiasDowel\n" + picks({shelf, left, shelf, farSide}) + "<enter>\n");
    run("UCS\nw\nMOVE\n" + picks({shelf}) + "0,0,0\n0,0,32\n");
    EXPECT_EQ(holes(left), "0,50,129.5-x 0,500,129.5-x");
    EXPECT_EQ(holes(farSide), "502,50,129.5+x 502,500,129.5+x");
}

// A mirrored shelf has its face 5 underneath.
TEST_F(Joints, InAMirroredCabinetCamsKeepTheirFaceAndPinsStayBelow) {
    fit(kOneEccentric);
    run("ShelfFix\n" + picks({shelf, left}) + "80\n500\n<enter>\n0\n0\n");
    const AcDbObjectId otherSide = upright({-18, 0, 0}), otherShelf = lying({0, 0, 100});
    kiv_TransformArray({otherSide, otherShelf}, AcGeMatrix3d::mirroring({1000, 0, 0}, kX));
    run("cpDiasDowel\n" + picks({shelf, left, otherShelf, otherSide}) + "<enter>\n");
    EXPECT_EQ(holes(otherShelf), "1966,50,100+z 2000,50,108-x");
    EXPECT_EQ(holes(otherSide), "2000,50,108+x 2000,80,97.5+x 2000,500,97.5+x");
}

// Cams inside a carcass, or underneath its floor, get their like in the other joints, wherever floor and top
// are. None comes into the outer face of a side. The first dowel lies beyond the middle of so thin a board.
TEST_F(Joints, CamsAreCopiedToTheHiddenFaces) {
    const QString covering = "pt_top\n$1\n$2\n[平頭頂板] 厚=16 OK\n";
    const QString clamped = "in_top\n$1\n$2\n[兩邊夾頂板] 厚=16 與旁板頂邊距=%1 OK\n";
    const QString above = "", underneath = "<space>\n";
    const struct {
        QString top;
        int floorAt;
        QString from, toFace, to;
        std::array<const char*, 4> cams; // of left and right side, top and floor
    } cases[] = {
        {covering, 0, "$1\n$3\n", above, "$2\n$3\n$4\n$1\n$4\n$2\n", {"16", "584", "", "16"}},
        {covering, 0, "$4\n$1\n", underneath, "$4\n$2\n$1\n$3\n$2\n$3\n", {"16", "584", "", "0"}},
        {"pt_top\n$2\n$1\n[平頭頂板] 厚=16 OK\n", // which thinks that its front is behind
         0,
         "$4\n$1\n",
         above,
         "$2\n$3\n$1\n$3\n",
         {"16", "584", "", "16"}},
        {clamped.arg(0), 0, "$4\n$1\n", underneath, "$4\n$2\n$3\n$1\n$3\n$2\n", {"", "", "500", "0"}},
        {clamped.arg(0), 0, "$4\n$1\n", above, "$4\n$2\n$3\n$1\n$3\n$2\n", {"", "", "484", "16"}},
        {clamped.arg(0), 300, "$4\n$1\n", above, "$3\n$1\n$3\n$2\n", {"", "", "484", "316"}},
        {clamped.arg(100), 300, "$3\n$2\n", above, "$4\n$1\n$4\n$2\n", {"", "", "400", "300"}},
    };
    const struct {
        const char* name;
        AcGeMatrix3d place;
        std::vector<int> rebuilt;
    } standings[] = {
        {"as it was built", {}, {}},
        {"on its back", AcGeMatrix3d::rotation(std::numbers::pi / 2, kX), {}},
        {"mirrored", AcGeMatrix3d::mirroring({900, 0, 0}, kX), {}},
        {"mirrored, some boards got another size", AcGeMatrix3d::mirroring({900, 0, 0}, kX), {1, 2}},
    };
    for (const auto& [top, floorAt, from, toFace, to, cams] : cases) {
        for (const auto& [name, place, rebuilt] : standings) {
            SCOPED_TRACE(name + (", from " + from + " to " + to).simplified().toStdString());
            run("NEW\nleftright\n[左右旁板] 深=500 高=500 厚=16 兩旁板外側距=600 OK\n0,0,0\n" + top +
                QString("in_floor\n$1\n$2\n[夾底板] 厚=16 與旁板底邊距=%1 OK\n").arg(floorAt) +
                "BiasDowelFix\n" + from + "<enter>\n" + toFace + "<enter>\n[165] 數量=1 OK\n");
            const AcDbObjectIdArray parts = AcDbDatabase::working().entities();
            kiv_TransformArray(parts, place);
            for (const int number : rebuilt)
                openAs<Board>(parts[number])->Rebuild();
            run("cpDiasDowel\n" + from + to + "<enter>\n");
            for (size_t number = 0; number < cams.size(); ++number) {
                const auto board = openAs<Board>(parts[number]);
                board->GetHoles();
                QStringList found;
                for (const tagHole& hole : board->holes) {
                    const AcGePoint3d centre = place.inverse() * hole.centre;
                    if (hole.kind == tagHole::CamHousing)
                        found << kiv_FtoS(number < 2 ? centre.x : centre.z, 1);
                }
                found.removeDuplicates();
                EXPECT_EQ(found.join(' ').toStdString(), cams[number]) << number;
            }
        }
    }
}

TEST_F(Joints, CopyingGoesOnAfterAPartThatIsNoBoardAndEndsAtBoardsThatDontMeet) {
    const AcDbObjectId upper = lying({0, 0, 400});
    fit(kOneEccentric);
    const QString printed = run("$cam = -1\ncpDiasDowel\n" + picks({left, shelf}) + "$cam\n" +
                                picks({upper}) + "$cam\n" + picks({upper, left, right, upper, left, right}));
    EXPECT_EQ(printed.count("復制到板:"), 5) << "it doesn't ask again after the two sides";
    EXPECT_EQ(holes(upper), "34,50,418-z 0,50,410+x 466,50,418-z 500,50,410-x");
}

TEST_F(Joints, AJointThatIsPickedTwiceGetsItsCopiesOnce) {
    const AcDbObjectId upper = lying({0, 0, 400});
    fit("[165] 數量=3 OK");
    const QString pairs = picks({shelf, left, upper, left, left, upper, shelf, left, upper, right});
    EXPECT_TRUE(run("cpDiasDowel\n" + pairs + "<enter>\n").contains("布置了 10 個"));
}

TEST_F(Joints, AFittingWhoseItemIsGoneIsNotCopied) {
    fit("[165] 數量=1 OK");
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM Dowel"));
    run("cpDiasDowel\n" + picks({shelf, left, shelf, right}) + "<enter>\n");
    EXPECT_EQ(fittingCount(), 4);
}

TEST_F(Joints, GroupsAndTheUsersCoordinateSystemStay) {
    const AcDbObjectId upper = lying({0, 0, 400});
    kiv_MakeKivGroup({left, right, shelf, upper}, "櫃", false);
    run(kOwnUcs);
    const AcGePoint3d probe{1, 2, 3}, inWorld = ucsToWorld(probe);
    fit(kOneEccentric);
    run("biasDowel_CF\n" + picks({shelf, left}) + "cpDiasDowel\n" + picks({shelf, left, left, upper}) +
        "<enter>\n");
    EXPECT_TRUE((ucsToWorld(probe)).isEqualTo(inWorld));
    EXPECT_EQ(holes(left), "0,50,108-x 0,50,408-x");
    for (const AcDbObjectId board : {shelf, upper}) {
        AcDbObjectIdArray ofBoard, ofFitting;
        kiv_GetOneObject_AllGroups(board, ofBoard);
        kiv_GetOneObject_AllGroups(openAs<Board>(board)->GetHardWare().at(0), ofFitting);
        EXPECT_EQ(ofFitting, ofBoard);
    }
}

// At first it leaves its fittings behind, and then it takes them along.
TEST_F(Joints, AShelfInTheNextCompartmentIsFittedThereOnce) {
    const AcDbObjectId next = upright({1018, 0, 0});
    fit(kOneEccentric);
    run("cpDiasDowel\n" + picks({shelf, left, shelf, right}) + "<enter>\nSETVAR\npickstyle\n0\nMOVE\n" +
        picks({shelf}) + "0,0\n518,0,300\nUpdateHw\n");
    EXPECT_EQ(holes(left) + " " + holes(right) + " " + holes(next), " 518,50,410-x 1018,50,410+x");
    run("MOVE\n" + picks({shelf}) + "518,0,300\n0,0\n");
    fit(kOneEccentric);
    run("UpdateHw\n");
    EXPECT_EQ(holes(left) + " " + holes(right) + " " + holes(next), "0,50,110-x 500,50,110+x ");
    run("SETVAR\npickstyle\n1\nMOVE\n" + picks({shelf}) + "0,0\n518,0\nUpdateHw\n");
    EXPECT_EQ(holes(left) + " " + holes(right) + " " + holes(next), " 518,50,110-x 1018,50,110+x");
}

// The cabinet gets narrower by the thickness of a side, and the next one follows before the shelf is shorter.
TEST_F(Joints, AShelfThatIsTooLongIsNotFittedToTheNextCabinet) {
    const AcDbObjectId next = upright({518, 0, 0});
    run("BiasDowelFix\n" + picks({shelf, right}) + "<enter>\n<enter>\n" + kOneEccentric + "MOVE\n" +
        picks({right}) + "18,0\n0,0\nMOVE\n" + picks({next}) + "18,0\n0,0\n");
    EXPECT_TRUE(run("UpdateHw\n").contains("無法定位 1 個"));
    EXPECT_EQ(holes(next), "");
}

// Its old fittings lie at the other end by now, and copying the new ones there mustn't bring them back.
TEST_F(Joints, AMovedShelfThatIsFittedAnewIsFittedOnce) {
    const AcDbObjectId next = upright({1018, 0, 0});
    const QString atRight = "BiasDowelFix\n" + picks({shelf, right}) + "<enter>\n<enter>\n" + kOneEccentric;
    run(atRight + "MOVE\n" + picks({shelf}) + "0,0\n518,0\n" + atRight + "cpDiasDowel\n" +
        picks({shelf, right, shelf, next}) + "<enter>\nUpdateHw\n");
    EXPECT_EQ(holes(right) + " " + holes(next), "518,50,110-x 1018,50,110+x");
}

// As it was pasted into the catalogue from a price list.
TEST_F(Joints, AnItemWithALineEndBehindItsCodeIsDrilled) {
    ASSERT_TRUE(hwDatabase().execute("UPDATE BiasConnector SET [代號] = [代號] || char(10)"));
    fit(kOneEccentric);
    EXPECT_EQ(row(), "E50");
    ASSERT_TRUE(hwDatabase().execute("UPDATE BiasConnector SET [代號] = rtrim([代號], char(10))"));
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr("更新了 1 個"));
}

TEST_F(Joints, ASchemeIsFittedOrTakesTheTypedValue) {
    fit("[1601] OK", "DefBiasDowelFix");
    EXPECT_EQ(row(), "E37 D69 D531 E563");
    run("U\n");
    fit("[1601] 1034=off 1033=100.26 OK", "DefBiasDowelFix");
    EXPECT_EQ(row(), "E37 D69 D169.3 E201.3");
}

TEST_F(Joints, ASchemeThatIsTooLongIsRefused) {
    const QByteArray stored = read("kivdat/BiasDef1.dat");
    // In the second, all would lie within the joint if the fitted increment went below zero.
    for (const QString answers : {"[1601] 1034=off 1033=500", "[1601] 修改\n[1602] 遞增=280 OK\n[1601]"}) {
        EXPECT_THAT(fit(answers + " OK Cancel", "DefBiasDowelFix").toStdString(),
                    HasSubstr("超過了定位面的長度"));
        EXPECT_EQ(fittingCount(), 0);
    }
    EXPECT_THAT(fit("[1601] 1034=off 1033=-600 OK Cancel", "DefBiasDowelFix").toStdString(),
                HasSubstr("起點之外"));
    EXPECT_EQ(read("kivdat/BiasDef1.dat"), stored);
    fit("[1601] 1034=off 1033=499 OK", "DefBiasDowelFix");
    EXPECT_EQ(row(), "E37 D69 D568 E600");
}

TEST_F(Joints, AnIncrementThatIsNoNumberKeepsTheSchemeOpen) {
    EXPECT_THAT(fit("[1601] 1034=off 1033=13,5 OK Cancel", "DefBiasDowelFix").toStdString(),
                HasSubstr("不能是 13,5"));
    EXPECT_EQ(fittingCount(), 0);
}

TEST_F(Joints, AWildIncrementDoesNotSpoilTheFileOfSchemes) {
    fit("[1601] 修改\n[1602] 遞增=-1e9 OK\n[1601] 1013=窄拉條 OK", "DefBiasDowelFix");
    EXPECT_THAT(run("BiasDef\n[1601] 1013? Cancel\n").toStdString(), HasSubstr("1013=窄拉條"));
}

TEST_F(Joints, WithoutASchemeNothingIsPlaced) {
    write("kivdat/BiasDef1.dat", "");
    fit("[1601] OK", "DefBiasDowelFix");
    EXPECT_EQ(fittingCount(), 0);
}

} // namespace
