/*
 * Runs the drawer command on a small carcass with scripted answers and compares the boards it
 * leaves with expected boxes. A test sets place, draws the carcass, picks its four boards by
 * number and answers the dialog, then reads the result back in the carcass's own coordinates, so
 * one expectation serves however the carcass stands. Entity order matters throughout: a drawer
 * adds a key entity and then its boards, so the first front is $6 in a script and all()[5] in
 * code. Dialog settings outlive a new drawing, and tests that need the defaults remove the
 * settings file first. Later tests open, copy and mirror finished drawers.
 */
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/drawers/drawer.h"
#include "kivedit/carcass/drawers/drawer_wizard.h"
#include "platform/drawing/groups.h"
#include "tests/support/describe.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

AcDbObjectIdArray all() { return AcDbDatabase::working().entities(); }

std::vector<std::string> wholeDrawing() { return describe(AcDbDatabase::working()); }

// A carcass around an opening 500 wide and 600 high; its boards are the entities 1 to 4.
class Drawers : public Installed {
protected:
    // The picks go top, bottom, left, right, in the order in which carcass draws the boards.
    // Swapping top and bottom builds nothing.
    static constexpr const char* kPicks = "drawer\n$1\n$2\n$3\n$4\n";

    // With other axes a board begins at its far corner, and length and width change places.
    void board(AcGePoint3d corner, AcGeVector3d length, AcGeVector3d width, bool otherAxes = false) const {
        if (otherAxes) {
            // The solid stays the same: from the opposite corner both edges run backwards, and
            // exchanging them turns the thickness round as well. The corner must be moved first,
            // while length and width still have their old values.
            corner += length + width + length.crossProduct(width).normal() * kThick;
            length = -std::exchange(width, -length);
        }
        // Taken after the exchange, so that it points from the new corner into the board.
        const AcGeVector3d thickness = length.crossProduct(width).normal();
        kiv_MakeBoard("柜板", length.length(), width.length(), kThick, place * corner,
                      place * (corner + length), place * (corner + width), place * (corner + thickness), 7);
    }

    void carcass(bool otherAxes = false, double depth = 500) const {
        // A new drawing makes the numbers $1 to $4 valid again, but it does not reset what the
        // dialog remembers.
        run("NEW");
        board({18, 0, 618}, kX * 500, kY * depth, otherAxes);
        board({18, 0, 0}, kX * 500, kY * depth, otherAxes);
        board({0, 0, 0}, kY * depth, kZ * 636, otherAxes);
        board({518, 0, 0}, kY * depth, kZ * 636, otherAxes);
    }

    // Name and box of a board, measured in the carcass.
    std::string boxOf(AcDbObjectId id) const {
        const auto part = openAs<Board>(id);
        const AcGeVector3d x = (part->p1 - part->p0).normal(), y = (part->p2 - part->p0).normal();
        const AcGePoint3d a = place.inverse() * part->p0;
        // Two opposite corners are enough for a box because the boards lie parallel to the
        // carcass's axes once place is undone.
        const AcGePoint3d b =
            place.inverse() * (part->p0 + x * part->L + y * part->W + x.crossProduct(y) * part->H);
        QString text = part->name;
        for (auto [from, to] : {std::pair(a.x, b.x), {a.y, b.y}, {a.z, b.z}})
            text +=
                ' ' + kiv_FtoS(std::min(from, to) + 1e-7, 2) + ".." + kiv_FtoS(std::max(from, to) + 1e-7, 2);
        return text.toStdString();
    }

    std::string boxes(const QString& name = {}) const {
        std::string text;
        for (AcDbObjectId id : all()) {
            const auto part = openAs<Board>(id);
            // Entities that are not boards, such as a drawer's key entity, open as null and are
            // passed over. Without a name the carcass's own boards are left out.
            if (part && (name.isEmpty() ? part->name != "柜板" : part->name == name))
                text += boxOf(id) + '\n';
        }
        return text;
    }

    static AcDbObjectId drawerOf(AcDbObjectId member) {
        AcDbObjectId group;
        AcGeVector3d direction;
        // The result is not needed: for a member of no drawer the group stays null, and the tests
        // look for that.
        kiv_IsDrawer(member, false, group, direction);
        return group;
    }

    // The pointer's y counts from the closed front into the carcass.
    static void drag(AcDbObjectId member, const QString& answer) {
        Drawer drawer;
        ASSERT_TRUE(drawer.FromObjectId(drawerOf(member)));
        withAnswers(answer, [&] { drawer.open(); });
    }

    static void expectNoInterference() {
        for (AcDbObjectId a : all()) {
            for (AcDbObjectId b : all()) {
                if (a != b && kiv_IsBoard(a) && kiv_IsBoard(b)) {
                    EXPECT_FALSE(kiv_TwoBoards_interfere(*openAs<Board>(a), *openAs<Board>(b), false));
                }
            }
        }
    }

    static bool anythingLit() { return !AcDbDatabase::working().highlightedEntities().empty(); }

    // Has to be set before the carcass is drawn, since board applies it and boxOf takes it back.
    AcGeMatrix3d place;
};

// Answers the drawer's dialog, and the five pages of its wizard.
QString designed(const QString& front, const QStringList& pages) {
    // Pages without an entry are passed with their proposed values. The text ends with the front
    // dialog's own OK, which a test may replace to add answers after the wizard.
    QString answers = "[生成抽屜] " + front + " 屜體設計\n";
    for (int page = 0; page < 5; ++page)
        answers += "[CDrawerDataDlg] " + pages.value(page) + (page < 4 ? " Next\n" : " Finish\n");
    return answers + "[生成抽屜] OK\n";
}

// The opening runs from 18 to 518 and from 18 to 618, and the front leaves 2 free all round. The
// floor reaches 6.5 into the boards around it: the left side ends at 49 and the floor begins at
// 42.5.
const std::string kPlainDrawer = "屜面板 20..516 0..18 20..616\n"
                                 "屜左旁板 31..49 18..468 31..161\n"
                                 "屜右旁板 487..505 18..468 31..161\n"
                                 "屜背板 49..487 450..468 31..161\n"
                                 "屜底板 42.5..493.5 11.5..456.5 43..46\n";

} // namespace

TEST_F(Drawers, EveryConstructionFitsItsCarcassHoweverThatStands) {
    // Typed strip distances run from far edge to far edge, starting at the back's inner face: 450
    // - 20 = 430, 430 - 100 = 330, 330 - 150 = 180. Even strips share the free length: two of 30
    // between 49 and 487 leave 378, in three gaps of 126, so they begin at 175 and 331. An overlay
    // of 16 moves a front edge from 18 to 2 and from 518 to 534.
    const std::pair<QString, std::string> constructions[] = {
        {"[生成抽屜] OK", kPlainDrawer},
        {designed("", {"", "", "", "", "加強條數量=3 加強條均布=off D1=20 D2=100 D3=150"}),
         kPlainDrawer + "加強條 49..487 400..430 35..43\n"
                        "加強條 49..487 300..330 35..43\n"
                        "加強條 49..487 150..180 35..43\n"},
        {designed("上掩=16 下掩=16 左掩=16 右掩=16",
                  {"1127=0.5", "有屜前板=on 1045=39", "抽屜背板外掩=on", "", "加強條數量=2 縱向"}),
         "屜面板 2..534 -18..0 2..634\n"
         "屜左旁板 31..49 0..450 29..159\n"
         "屜右旁板 487..505 0..450 29..159\n"
         "屜背板 31..505 450..468 29..159\n"
         "屜底板 42.5..493.5 11.5..456.5 41.5..44.5\n"
         "屜前板 49..487 0..18 29..159\n"
         "加強條 175..205 18..450 33.5..41.5\n"
         "加強條 331..361 18..450 33.5..41.5\n"},
        {designed("右掩=10 左=10", {"", "有屜前板=on 屜前板厚=12", "相對旁板縮進=20", "", "加強條數量=1"}),
         "屜面板 20..528 -18..0 20..616\n"
         "屜左旁板 28..46 0..450 31..161\n"
         "屜右旁板 487..505 0..450 31..161\n"
         "屜背板 46..487 412..430 31..161\n"
         "屜底板 39.5..493.5 5.5..418.5 43..46\n"
         "屜前板 46..487 0..12 31..161\n"
         "加強條 46..487 197..227 35..43\n"},
        {designed("左縮進=5", {"底板托底=on", "", "抽屜背板外掩=on", "抽屜旁板厚=12"}),
         "屜面板 20..516 5..23 20..616\n"
         "屜左旁板 31..43 23..473 46..176\n"
         "屜右旁板 493..505 23..473 46..176\n"
         "屜背板 31..505 473..491 46..176\n"
         "屜底板 31..505 23..491 43..46\n"}};
    const AcGeMatrix3d turned = AcGeMatrix3d::rotation(2.2, kZ, {700, -300, 0});
    // Upright, turned with the boards' axes exchanged, and turned and tilted.
    const std::pair<AcGeMatrix3d, bool> carcasses[] = {
        {{}, false}, {turned, true}, {turned * AcGeMatrix3d::rotation(0.2, kX, {0, 90, 500}), false}};
    for (const auto& [answers, expected] : constructions) {
        for (const auto& [where, otherAxes] : carcasses) {
            SCOPED_TRACE(answers.toStdString() + (otherAxes ? "other axes" : ""));
            // The previous construction would otherwise be proposed again and mix with this one.
            QFile::remove(path("user/CMakeDrawerDlg.tdd"));
            place = where;
            carcass(otherAxes);
            // The user coordinate system is put askew to the carcass, so a drawer placed by it
            // instead of by the picked boards would miss its box.
            run("UCS\n3\n50,60,70\n@0,1\n@0,0,1\n" + (kPicks + answers));
            EXPECT_EQ(boxes(), expected);
            expectNoInterference();
            EXPECT_FALSE(anythingLit());
        }
    }
}

// The expected depths are multiples of 50. With a depth of 420 and the front 18 inside, 402 are
// free and give 400; a back whose face is at 400 leaves 382 and gives 350, so the side ends at
// 368. A typed depth of 400 is still built, up to 418, but with a message.
TEST_F(Drawers, TheProposedBoxEndsBeforeTheBackAndADeeperOneIsNamed) {
    const struct {
        double depth;
        bool hasBack; // 5 thick, with its front face 20 before the end
        QString answers;
        const char* leftSide;
        bool isTooDeep = false;
    } cases[] = {
        {350, false, "[生成抽屜] OK", "18..318"},
        {420, false, "[生成抽屜] OK", "18..418"},
        {420, true, "[生成抽屜] OK", "18..368"},
        {421, true, "[生成抽屜] 上掩=9 OK", "0..400"},
        {420, true, designed("", {"", "", "抽屜背板外掩=on"}), "18..368"},
        {420, true, designed("", {"", "", "", "抽屜旁板深=400"}), "18..418", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answers.toStdString());
        QFile::remove(path("user/CMakeDrawerDlg.tdd"));
        carcass(false, c.depth);
        if (c.hasBack) {
            run("back_board\n$3\n$4\n$1\n$2\n[背板] 厚=5 縮進[S]=15 OK");
            const auto back = openAs<Board>(AcDbDatabase::working().entities().back());
            // A search for the back by its first name would now miss it and propose 400 again.
            back->name = "後板"; // it stays one
            back->Rebuild();
        }
        const QString said = run(kPicks + c.answers);
        // The blanks on both sides make the whole range match, not the tail of a longer number.
        EXPECT_THAT(boxes("屜左旁板"), HasSubstr(std::string(" ") + c.leftSide + ' '));
        EXPECT_EQ(said.contains("請減少「抽屜旁板深」"), c.isTooDeep);
    }
}

// In the second case 500 - 18 - 200 = 282 stay empty behind the box and are told. The 47 and 82
// left in the next two are not.
TEST_F(Drawers, ADeeperCabinetTellsThatItsDrawersAreAnEarlierOnes) {
    const struct {
        QString earlier;
        double depth;
        const char* told;
    } cases[] = {
        {"", 900, ""}, // as deep as they usually are
        {"抽屜旁板深=200", 500, "後面還空 282。"},
        {"抽屜旁板深=200", 265, ""},
        {"抽屜旁板深=500", 600, ""},
    };
    for (const auto& [earlier, depth, told] : cases) {
        SCOPED_TRACE(earlier.toStdString());
        QFile::remove(path("user/CMakeDrawerDlg.tdd"));
        carcass(false, 550);
        EXPECT_FALSE(run(kPicks + designed("", {"", "", "", earlier})).contains("還空"))
            << "he has just typed it";
        // The settings file is kept here, because the depth typed for the first cabinet has to
        // come back as the proposal for this one.
        carcass(false, depth);
        const QString said = run(kPicks + QString("[生成抽屜] OK"));
        // This line does the work for an empty text, which any output contains.
        EXPECT_EQ(said.contains("還空"), *told != 0);
        EXPECT_TRUE(said.contains(told));
    }
}

// Five fronts share the height, so the boxes become lower, 100 instead of 130. An overlay of -480
// ends the front at 138, and the next drawer then stands on that front, $6. Where no box fits, the
// dialog stays open after OK and the script has to cancel it.
TEST_F(Drawers, TheProposedBoxesKeepClearOfEachOtherAndOfTheBoardsAround) {
    const QString five = "均布=on 抽屜個數=5", all = "上掩=16 下掩=16 左掩=16 右掩=16 ";
    const struct {
        QString answers;
        const char* leftSides; // the lowest one, or all
        const char* message = nullptr;
    } cases[] = {
        {"[生成抽屜] " + five + " OK", "31..131\n"},
        {"[生成抽屜] " + all + "OK", "23..153\n"},
        {"[生成抽屜] " + all + five + " OK", "23..103\n"},
        {designed(five, {"底板托底=on"}), "46..126\n"},
        {designed("", {"底板厚=5"}).replace("[生成抽屜] OK", "[生成抽屜] " + five + " OK"), "31..131\n"},
        {"[生成抽屜] 上掩=-480 OK\ndrawer\n$1\n$6\n$3\n$4\n[生成抽屜] 上掩=-2 OK", "31..131\n"},
        {designed(five, {"", "", "", "抽屜旁板高=110"}), "31..141\n", "請減少「抽屜旁板高」"},
        {designed(all, {"", "1045=23"}), "13..143\n", "一頁加大 L1"},
        {"[生成抽屜] 均布=on 抽屜個數=20 OK Cancel", "", "放不下屜體，請減少抽屜個數"},
        {"[生成抽屜] 上掩=-588 OK Cancel", "", "放不下屜體，請改「上掩」或「下掩」"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answers.toStdString());
        QFile::remove(path("user/CMakeDrawerDlg.tdd"));
        carcass();
        const QString said = run(kPicks + c.answers);
        EXPECT_THAT(boxes("屜左旁板"), HasSubstr(c.leftSides));
        // Also catches a request that no case expects.
        EXPECT_EQ(said.contains("，請"), c.message != nullptr);
        if (c.message)
            EXPECT_THAT(said.toStdString(), HasSubstr(c.message));
        else
            expectNoInterference();
    }
}

TEST_F(Drawers, ALowOpeningLeavesTheDesignForTheNextOne) {
    carcass();
    // The lower sides needed for five drawers must not be remembered as the design: after the undo
    // a single drawer is 130 high again.
    run(kPicks + designed("均布=on 抽屜個數=5", {"底板厚=5"}) + "U\n" + kPicks + "[生成抽屜] 均布=off OK");
    EXPECT_THAT(boxes(), HasSubstr("屜左旁板 31..49 18..468 31..161\n"));
}

TEST_F(Drawers, AMirroredCarcassTakesTheSameDrawer) {
    carcass();
    // The mirror line x = 268 is the middle of the 536 wide carcass. The originals are deleted, so
    // the fourth board now stands on the left and is picked before the third.
    run("MIRROR\nall\n268,0\n268,1\nY\ndrawer\n$1\n$2\n$4\n$3\n[生成抽屜] OK");
    EXPECT_EQ(boxes(), kPlainDrawer);
}

TEST_F(Drawers, AStackSharesTheOpeningAndIsTakenBackAtOnce) {
    carcass();
    const auto empty = wholeDrawing();
    // A gap of -1 is not taken and 2 remains. Three fronts get (596 - 4) / 3, cut to 197.3, which
    // is why the top one ends at 615.9 and not at 616.
    const QString said = run(kPicks + QString("[生成抽屜] 均布=on 抽屜個數=3 面板間隙=-1 面板間隙? 高? OK"));
    EXPECT_THAT(said.toStdString(), HasSubstr("高=197.3"));
    EXPECT_EQ(boxes("屜面板"), "屜面板 20..516 0..18 20..217.3\n"
                               "屜面板 20..516 0..18 219.3..416.6\n"
                               "屜面板 20..516 0..18 418.6..615.9\n");
    Drawer top;
    // The last entity belongs to the drawer built last, the top one.
    ASSERT_TRUE(top.FromObjectId(drawerOf(all().back())));
    EXPECT_EQ(boxOf(top.floor.id), "屜底板 42.5..493.5 11.5..456.5 441.6..444.6");
    // The floor lists the four boards it reaches into, while the back lists the floor alone.
    EXPECT_THAT(top.floor.normalInterfereBds,
                testing::UnorderedElementsAre(top.face.id, top.leftSide.id, top.rightSide.id, top.back.id));
    EXPECT_EQ(top.back.normalInterfereBds, AcDbObjectIdArray{top.floor.id});
    EXPECT_EQ(top.back.upperHandle, top.keyEntity.handle());
    // One undo has to remove the three drawers together.
    run("U");
    EXPECT_EQ(wholeDrawing(), empty);
}

TEST_F(Drawers, AUnitOfTheLibraryTakesTheSizeOfTheFront) {
    place = AcGeMatrix3d::rotation(2.2, kZ, {700, -300, 0});
    carcass(true);
    // The first OK comes before a unit is chosen; it is refused once and the dialog stays open.
    const QString said =
        run(kPicks + QString("[生成抽屜] 均布=on 抽屜個數=2 調用自定義參數化抽屜部件=on OK 選擇部件\n"
                             "[605] 部件類型=抽屜 繼續\n[608] OK\n[生成抽屜] OK"));
    EXPECT_EQ(said.count("還沒有選擇自定義參數化部件!"), 1);
    EXPECT_EQ(boxes("抽屜面板"), "抽屜面板 20..516 0..18 20..317\n抽屜面板 20..516 0..18 319..616\n");
    EXPECT_EQ(boxes("抽屜右旁板"),
              "抽屜右旁板 489..505 18..418 40..297\n抽屜右旁板 489..505 18..418 339..596\n");
}

TEST_F(Drawers, TheDialogFollowsWhatIsTypedAndRemembersIt) {
    carcass();
    const auto shown = [](const QString& steps) {
        const QString said = run(kPicks + ("[生成抽屜] " + steps));
        // Cuts off the messages before the dialog and leaves the values asked for.
        return said.mid(said.indexOf("[生成抽屜]")).remove("[生成抽屜]").simplified().toStdString();
    };
    // Left edge 18 - 9.04 = 8.96 up to 516 gives 507.0; four fronts in 608 with three gaps of 2
    // give 150.5.
    EXPECT_EQ(shown("左掩=9.04 寬? 均布=on 抽屜個數=4 上掩=10 高? 厚=16 OK"), "寬=507.0 高=150.5");
    EXPECT_EQ(shown("寬? 高? 厚? 均布=off 抽屜個數? 高? Cancel"),
              "寬=507.0 高=150.5 厚=16 抽屜個數=1 高=608.0");
    // The count is 4 again because the run before was cancelled. A count of 0 is reckoned as one
    // drawer.
    EXPECT_EQ(shown("抽屜個數? 抽屜個數=0 高? Cancel"), "抽屜個數=4 高=608.0");
    EXPECT_EQ(shown("高? 抽屜個數=三 OK 抽屜個數=-2 OK"), "高=150.5 請輸入一個整數。");
    EXPECT_THAT(shown("均布=on 抽屜個數=999999999 OK Cancel"), HasSubstr("請減少抽屜個數"));
    // Four fronts from the first run and one from the count of -2; the other runs end in Cancel.
    EXPECT_EQ(QString::fromStdString(boxes()).count("屜面板"), 4 + 1);
}

TEST_F(Drawers, ConnectorsAreRememberedOnlyWhenWantedAndNeverPlaced) {
    carcass();
    const auto choose = [](const QString& steps) {
        run(kPicks + ("[生成抽屜] 1516=on 1516=off 五金件\n[抽屜五金件] " + steps + " OK\n[生成抽屜] OK"));
        tagHwLabel label;
        // Read from the stored settings, since the drawing shows nothing of the choice.
        kiv_R("CMakeDrawerDlg", "m_biasHwData", label);
        return label.m_partno;
    };
    EXPECT_EQ(choose("安裝五金件=off"), "");
    EXPECT_EQ(choose("安裝五金件=on"), "PX-18");
    EXPECT_EQ(all().size(), 4u + 2 * 6);
}

TEST_F(Drawers, ACabinetWhoseGroupBeginsWithADrawerIsNoDrawer) {
    carcass();
    run(kPicks + QString("[生成抽屜] OK"));
    AcDbObjectIdArray members = all();
    // Puts the drawer's entities first and the carcass boards last. A test of the group's first
    // member alone would take the whole cabinet for a drawer.
    std::ranges::rotate(members, members.begin() + 4);
    kiv_MakeKivGroup(members, "柜", false);
    EXPECT_TRUE(drawerOf(members.back()).isNull());
}

TEST_F(Drawers, ARailAboveAndAFrontBelowBoundTheOpening) {
    carcass();
    board({18, 18, 538}, kX * 500, kZ * 80);
    board({18, 0, 200}, kX * 500, kY * 500);
    // The shelf, $6, bounds the first drawer from above. Once it is erased the numbers move up,
    // and $7 is the first drawer's front, on which the second stands: 198 + 2 = 200, up to 538 - 2
    // = 536 below the rail.
    run("drawer\n$6\n$2\n$3\n$4\n[生成抽屜] OK\nERASE\n$6\ndrawer\n$5\n$7\n$3\n$4\n[生成抽屜] OK");
    EXPECT_EQ(boxes("屜面板"), "屜面板 20..516 0..18 20..198\n屜面板 20..516 0..18 200..536\n");
}

TEST_F(Drawers, AWrongPickOrACancelBuildsNothing) {
    carcass();
    run("LINE\n0,-100\n100,-100\n<enter>");
    const auto before = wholeDrawing();
    // In turn: an escape, the line instead of a side, the top board as a side, a side as the top,
    // top and bottom exchanged, and a cancelled dialog.
    for (const char* answers : {"$1\n<esc>", "$1\n$2\n$5", "$1\n$2\n$3\n$1", "$3\n$2\n$3\n$4",
                                "$2\n$1\n$3\n$4", "$1\n$2\n$3\n$4\n[生成抽屜] Cancel"}) {
        run(QString("drawer\n") + answers);
        EXPECT_EQ(wholeDrawing(), before) << answers;
        EXPECT_FALSE(anythingLit()) << answers;
    }
}

TEST_F(Drawers, AStackEndsWithTheFirstBoardThatFails) {
    carcass();
    const auto empty = wholeDrawing();
    // With 左=480 the left side would fill 498..516, past the right side's start at 487, so the
    // back has no width. One message shows that the other two drawers are not tried.
    const QString said = run(kPicks + QString("[生成抽屜] 均布=on 抽屜個數=3 左=480 OK"));
    EXPECT_EQ(said.count("無法生成 屜背板"), 1);
    EXPECT_TRUE(drawerOf(all().back()).isNull());
    run("U");
    EXPECT_EQ(wholeDrawing(), empty);
}

TEST_F(Drawers, EditedSettingsGiveNoMoreThanThreeStrips) {
    carcass();
    // Values no dialog would give: nine strips become three, and the negative count still makes
    // one drawer.
    write("user/CMakeDrawerDlg.tdd", "m_JQT_num=9\nm_FaceStyle=7\nm_make_several=1\nm_make_num=-4\n");
    run(kPicks + QString("[生成抽屜] OK"));
    EXPECT_EQ(QString::fromStdString(boxes()).count("加強條"), 3);
    Drawer drawer;
    ASSERT_TRUE(drawer.FromObjectId(drawerOf(all().back())));
    EXPECT_FALSE(drawer.hasInnerFront);
}

TEST_F(Drawers, ItSlidesWithItsHandleAndWithoutItsCabinet) {
    const char* const changes[] = {"", "ROTATE\nall\n0,0\n90\n", "MIRROR\nall\n0,0\n1,0\nY\n",
                                   "SAVEAS\n%1\nNEW\nOPEN\n%1\n", "UCS\n3\n0,0,9\n0,1,9\n-1,0,9\n"};
    // The direction out of the cabinet after each change, in the same order. The changed
    // coordinate system leaves it at -y.
    const AcGeVector3d outwards[] = {-kY, kX, kY, -kY, -kY};
    for (int i = 0; const QString change : changes) {
        SCOPED_TRACE(change.toStdString());
        carcass();
        run(kPicks + QString("[生成抽屜] OK\nHandleFix\n$6\n<enter>\n<enter>\n<enter>\nmakegroup\nall\n") +
            QString(change).replace("%1", path("drawer.dxf")));
        // Fetched after the change, because opening the saved file replaces the entities.
        const AcDbObjectIdArray parts = all();
        ASSERT_EQ(parts.size(), 11u);
        const auto corners = [&] {
            std::vector<AcGePoint3d> points;
            for (size_t part : {2, 5, 9, 10}) { // a side of the cabinet; front, floor and handle
                AcDbExtents box;
                AcDbObjectPointer<AcDbEntity>(parts[part])->getGeomExtents(box);
                points.push_back(box.minPoint);
            }
            return points;
        };
        const auto closed = corners();
        const AcGeVector3d out = outwards[i++];
        const auto standsOut = [&](double far) {
            // Part 0 is the cabinet's side, which must stay where it was although it shares a
            // group with the drawer.
            for (size_t part = 0; part < closed.size(); ++part)
                EXPECT_LT(corners()[part].distanceTo(closed[part] + out * (part > 0 ? far : 0)), 1e-6) << far;
        };
        drag(parts[5], "30,-100");
        standsOut(100);
        drag(parts[9], "30,-250");
        standsOut(250);
        drag(parts[10], "30,-900");
        // Pulling to 900 stops at 468, the distance from the front's outer face to the back's
        // rear. The escape after it leaves the drawer there.
        standsOut(468);
        drag(parts[5], "<esc>");
        standsOut(468);
        // a number opens it, wherever the pointer is
        for (const auto& [typed, far] :
             {std::pair("300", 300), {"~30,200\n-200", 200}, {"0", 0}, {"~30,200\n50", 50}}) {
            drag(parts[5], typed);
            standsOut(far);
        }
        Drawer drawer;
        ASSERT_TRUE(drawer.FromObjectId(drawerOf(parts[6])));
        withAnswers({}, [&] { drawer.close(); });
        standsOut(0);
        EXPECT_TRUE(drawerOf(parts[2]).isNull());
    }
}

TEST_F(Drawers, TheCopyOfAnOpenDrawerShutsByItself) {
    carcass();
    run(kPicks + QString("[生成抽屜] OK\nmakegroup\nall\n"));
    drag(all()[5], "30,-300");
    // Picking one board copies the grouped cabinet, with the drawer 300 out. The copy must be
    // found shut at 1000 to the right while the original stays open.
    run("COPY\n$1\n0,0\n1000,0\n");
    AcDbObjectId group, left, right;
    AcGeVector3d direction;
    ASSERT_TRUE(kiv_IsDrawer(all().back(), true, group, direction));
    EXPECT_NEAR(direction.y, -1, 1e-9);
    kiv_GetDrawerLeftRightBoard(group, left, right);
    EXPECT_EQ(boxOf(left), "屜左旁板 1031..1049 18..468 31..161");
    EXPECT_EQ(boxOf(right), "屜右旁板 1487..1505 18..468 31..161");
    EXPECT_EQ(boxes("屜面板"), "屜面板 20..516 -300..-282 20..616\n屜面板 1020..1516 0..18 20..616\n");
}

TEST_F(Drawers, AMirroredFrontKeepsItsFaceAndMovesItsHandleCut) {
    carcass();
    run(kPicks +
        designed("", {"", "樣式=帶下摳手 選項\n[CRotDoorStyle1Dlg] e=100 f=150 OK\n[CDrawerDataDlg]"}));
    const AcDbObjectId id = all()[5];
    EXPECT_EQ(openAs<Board>(id)->style, Kiv::Board_Style::HandleDown);
    EXPECT_EQ(openAs<Board>(id)->styleData.handleDown.e, 100);
    run("MIRROR\nall\n268,0\n268,1\nY\n");
    // The cut covers 100 to 250 of a front 496 wide, so mirrored it begins at 496 - 250 = 246. The
    // second pass shows that a rebuild does not turn it back.
    for (const char* when : {"as mirrored", "rebuilt"}) {
        const auto front = openAs<Board>(id);
        EXPECT_NEAR(front->styleData.handleDown.e, 496 - 250, 1e-9) << when;
        EXPECT_TRUE(front->p0.isEqualTo({20, 18, 20})) << when;
        ASSERT_TRUE(front->Rebuild());
    }
    const auto front = openAs<Board>(id);
    // This style is not taken on by a drawer front, which keeps the one it has.
    front->SetBdStyle(Kiv::Board_Style::HwithGlass, {});
    EXPECT_EQ(front->style, Kiv::Board_Style::HandleDown);
}

TEST_F(Drawers, TheWizardStoresOnlyWhatIsFinished) {
    DrawerData data;
    data.m_Left_W = 77;
    const auto wizard = [&](const QString& steps) {
        bool finished = false;
        withAnswers("[CDrawerDataDlg] " + steps, [&] { finished = kiv_GetDrawerData(true, data); });
        return finished;
    };
    // The cancelled run must leave the floor at 3 although 9 was typed and its page passed.
    EXPECT_FALSE(wizard("底板厚=9 Next Cancel"));
    EXPECT_EQ(data.m_Floor_H, 3);
    // Going back a page keeps the 12 typed on the later one. The 77 handed in gives way to the
    // wizard's own 130.
    ASSERT_TRUE(wizard("Next Next 抽屜背板厚=12 Back 抽屜面板高=140 Next Next Next 加強條數量=2 Finish"));
    EXPECT_EQ(std::tuple(data.m_Floor_H, data.m_Left_W, data.m_Back_H, data.m_Face_W, data.m_JQT_num),
              std::tuple(3, 130, 12, 140, 2));
    // The thickness of 12 comes back from the finished run, but with 底板托底=on the two strips are
    // gone.
    ASSERT_TRUE(wizard("底板托底=on Next Next Next Next Finish"));
    EXPECT_EQ(std::tuple(data.m_Back_H, data.m_JQT_num), std::tuple(12, 0));
}
