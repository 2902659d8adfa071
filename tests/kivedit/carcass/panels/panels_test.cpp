/*
 * Runs the commands that fit new boards between picked ones on a small carcass and checks the
 * boxes, sizes and bands of what they add. Carcass draws six boards in its constructor and keeps
 * the text that picks each one; made returns the boxes of new entities, newest opens a recent
 * board, and shown collects the values that dialogs print. AnyAxes repeats the placement tests
 * with the boards drawn along other axes, and Mirroring compares a mirrored board's solids with
 * the reflected solids of its source. Dialogs remember their values, so the order of commands
 * within a test matters.
 */
#include "kivadd/shell/settings_store.h"
#include "platform/solids/solids.h"
#include "tests/kivedit/tools/reshape/turned_room.h"
#include "tests/support/person.h"

#include <gmock/gmock.h>

#include <ranges>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Boxes = std::vector<std::string>;

// A carcass 550 deep and 2000 high, with 1200 between its sides and an upright 582 from the left one.
struct Carcass : TurnedRoom {
    // The texts that slab returns; a script uses one as a line to pick that board.
    QString left, right, upright, floor, top, back;

    // Each board is drawn in another of the eight ways to lay axes into it, beginning with this one.
    explicit Carcass(int way = 0) {
        // slab reads just the lowest three bits of way, so a product counts by its remainder
        // modulo 8, and an odd factor still reaches all eight ways. With way 3 the left board gets
        // 3, the right one 9, which acts as 1, the upright 15, which acts as 7, and the back 21,
        // which acts as 5.
        left = slab({0, 0, 0}, kY * 550, kZ * 2000, 18, way);
        right = slab({1218, 0, 0}, kY * 550, kZ * 2000, 25, way * 3);
        upright = slab({600, 0, 78}, kY * 540, kZ * 1892, 18, way * 5);
        floor = slab({18, 0, 60}, kX * 1200, kY * 550, 18, way);
        top = slab({18, 0, 1970}, kX * 1200, kY * 550, 30, way * 3);
        back = slab({18, 550, 78}, kX * 1200, kZ * 1892, 10, way * 7);
    }

    // Draws the same solid for any way: only the starting corner and the directions of length and
    // width change. The thickness grows along length x width, so each change below has to keep
    // corner and normal in step.
    static QString slab(AcGePoint3d corner, AcGeVector3d length, AcGeVector3d width, double thickness,
                        int way) {
        // Starts from the opposite face. Swapping length and width reverses the normal, so the
        // corner first moves through the thickness. For the left board it goes from x = 0 to x =
        // 18, and the thickness then grows back to 0.
        if (way & 4) {
            corner += length.crossProduct(width).normal() * thickness;
            std::swap(length, width);
        }
        // A quarter turn within the face: the corner moves to the end of the length, the old width
        // becomes the length and the reversed old length the width. Their cross product stays the
        // same, so the solid does too.
        for (int turn = 0; turn < (way & 3); ++turn) {
            corner += length;
            width = -std::exchange(length, width);
        }
        return pick(board(corner, length, width, thickness));
    }

    // Where the entities stand that a command makes
    static Boxes made(const QStringList& lines) {
        // New entities are taken to follow the old ones in the list, so the count before the
        // command separates them. The boxes therefore come in the order of creation.
        const size_t before = drawing().entities().size();
        perform(lines);
        Boxes boxes;
        // The list needs a name of its own here, because the drop view merely refers to it.
        for (const auto all = drawing().entities(); AcDbObjectId id : all | std::views::drop(before))
            boxes.push_back(boxOf(id));
        return boxes;
    }

    // Counts from the end of the drawing: 0 is the last entity, 1 the one before it, which is how
    // the tests reach both boards of a pair.
    static std::unique_ptr<Board> newest(int back = 0) {
        return openAs<Board>(drawing().entities().rbegin()[back]);
    }

    // What the steps of a dialog's line print: "1011=600 1003=550"
    static std::string shown(const QStringList& lines) {
        // Lines that print dialog steps begin with the dialog's tag, such as "[243]". Cutting at
        // the first space drops the tag and keeps the values.
        QStringList values;
        for (const QString& line : run(lines.join('\n')).split('\n')) {
            if (line.startsWith('['))
                values << line.section(' ', 1);
        }
        return values.join(' ').toStdString();
    }
};

struct AnyAxes : testing::WithParamInterface<int>, Carcass {
    AnyAxes() : Carcass(GetParam()) {}
};
// The values run from 0 to 7, as the end of the range is left out.
INSTANTIATE_TEST_SUITE_P(, AnyAxes, testing::Range(0, 8));

// Sides picked in either order must give the same place. The second in_top case hangs 50 below the
// sides' upper end at 2000 and is 25 thick, hence 1925 to 1950. The plain in_top case has to come
// before it, because the dialog keeps the typed values.
TEST_P(AnyAxes, TopsFloorsAndRailsFitTheSides) {
    const struct {
        QStringList lines;
        const char* box;
    } cases[] = {
        {{"pt_top", left, right, "[130] OK"}, "0,0,2000 1243,550,2025"},
        {{"pt_floor", right, left, "[130] 1004=30 OK"}, "0,0,-30 1243,550,0"},
        {{"in_top", left, right, "[243] OK"}, "18,0,1982 1218,550,2000"},
        {{"in_top", left, right, "[243] 1017=20.04 1018=10 1028=50 1004=25 OK"},
         "18,20.04,1925 1218,540,1950"},
        {{"in_floor", left, upright, "[242] OK"}, "18,0,60 600,550,78"},
        {{"ct_top", left, right, "[200] 1017=20 1019=10 1020=15.04 OK"}, "-10,-20,2000 1258,550,2018"},
        {{"Ct_floor", left, right, "[185] 1018=5 1019=10 1004=40 OK"}, "-10,0,-40 1243,555,0"},
        {{"LookBoard", left, right, top, "[164] 1017=5 OK"}, "18,5,1910 1218,27,1970"},
        {{"LookBoard", left, right, floor, "[164] 1054=全掩式 1018=18 1019=10 1053=-2 1003=80 OK"},
         "0,-22,0 1228,0,80"},
    };
    for (const auto& [lines, box] : cases)
        EXPECT_THAT(made(lines), ElementsAre(box)) << lines.join(' ').toStdString();
}

TEST_P(AnyAxes, ShelvesStandWhereTheyAreDraggedOrMeasured) {
    // The pointer counts upwards from the lower end of the right board.
    EXPECT_THAT(made({"shelf", left, right, back, "[160] OK", "~900,30", "700,30"}),
                ElementsAre("18.5,0,700 1217.5,540,718"));
    // The twin is reflected about x = 618, the middle between 18 and 1218: 599.5 becomes 1236 -
    // 599.5 = 636.5. The height 178 is the upright's lower end at 78 plus the dragged 100.
    EXPECT_THAT(
        made({"shelf", left, upright, back, "[160] 1076=on 1017=20 OK", left, right, "~100,0", "100,0"}),
        ElementsAre("18.5,20,178 599.5,540,196", "636.5,20,178 1217.5,540,196"));
    // The distance of 300 counts from the floor's upper face, 78 + 300 = 378. The twin and the
    // setback of 20 aren't typed again but remembered from the command above. The gap of 2 at each
    // end gives 618 + 2 = 620 and 1218 - 2 = 1216.
    EXPECT_THAT(
        made({"shelf", upright, right, back, "[160] 1072 1264=2 1004=25 OK", left, right, floor, "300"}),
        ElementsAre("620,20,378 1216,540,403", "20,20,378 616,540,403"));
}

TEST_P(AnyAxes, DividersStandWhereTheyAreDraggedOrMeasured) {
    const auto divider = [&](const QStringList& rest) {
        return made(QStringList{"VerBoard", top, floor, back} + rest);
    };
    // The box of a divider 18 thick between floor and top, set back by the 20 that the first
    // command types and the later ones remember.
    const auto at = [](double x) { return text({x, 20, 78}) + ' ' + text({x + 18, 540, 1970}); };
    // The pointer first passes 200 and then clicks there, counted from the floor's left end: 18 +
    // 200 = 218.
    EXPECT_THAT(divider({"[159] 1017=20 OK", "~200,0", "200,0"}), ElementsAre(at(218)));
    EXPECT_THAT(divider({"[159] 1072 OK", upright, "100"}), ElementsAre(at(718)));
    // From here on dividers come with a twin, until 1070 is chosen. The mirror image of 718..736
    // about 618 is 500..518.
    EXPECT_THAT(divider({"[159] 1074=on OK", left, right, upright, "100"}), ElementsAre(at(718), at(500)));
    // The twin now belongs to the bay between the upright and the right side. Its middle is 918,
    // so 718..736 is mirrored to 1100..1118.
    EXPECT_THAT(divider({"[159] 1071 OK", upright, right, "100,0"}), ElementsAre(at(718), at(1100)));
    // A drag beyond the middle stops there: 618 - 9 = 609. Divider and twin would coincide, so one
    // board is expected.
    EXPECT_THAT(divider({"[159] OK", right, left, "900,0"}), ElementsAre(at(609)));
    // A drag past the side stops at its inner face, 18, and the twin at 1218 - 18 = 1200.
    EXPECT_THAT(divider({"[159] OK", left, right, "-50,0"}), ElementsAre(at(18), at(1200)));
    // The middle of the bay from 18 to 600 is 309, less half the thickness gives 300. The next
    // command remembers 1070 and has the sides swapped.
    EXPECT_THAT(divider({"[159] 1070 OK", left, upright}), ElementsAre(at(300)));
    EXPECT_THAT(divider({"[159] OK", upright, left}), ElementsAre(at(300)));
}

// Its boards are read from their other faces, so the back seems to look to the rear.
TEST_F(Carcass, AMirroredCarcassIsFilledLikeAnyOther) {
    // Reflects the whole carcass at x = 0, so the inner face of the right side comes to -1218. A
    // divider 100 away from it starts at -1118.
    kiv_TransformArray(drawing().entities(), AcGeMatrix3d::mirroring(ucsToWorld({}), ucsMatrix() * kX));
    EXPECT_THAT(made({"VerBoard", top, floor, back, "[159] 1072 OK", right, "100"}),
                ElementsAre("-1118,0,78 -1100,540,1970"));
    EXPECT_THAT(made({"shelf", upright, left, back, "[160] 1072 OK", floor, "100"}),
                ElementsAre("-599.5,0,178 -18.5,540,196"));
    // Left and right are still meant as seen from the front: 1019=10 lengthens the end at -1243 to
    // -1253.
    EXPECT_THAT(made({"ct_top", right, left, "[200] 1017=20 1019=10 OK"}),
                ElementsAre("-1253,-20,2000 0,550,2018"));
}

TEST_F(Carcass, ADividerStandsBeforeABackWithMoreRoomBehindIt) {
    // Their front faces lie at 400 - 10 = 390 and 120 - 10 = 110. The second leaves far more depth
    // behind it than before it, yet the divider must stand in front.
    const QString backs[] = {slab({18, 400, 78}, kX * 1200, kZ * 1892, 10, 0),
                             slab({18, 120, 78}, kX * 1200, kZ * 1892, 10, 0)};
    const QStringList middle{"[159] 1070 OK", left, upright};
    EXPECT_THAT(made(QStringList{"VerBoard", top, floor, backs[0]} + middle),
                ElementsAre("300,0,78 318,390,1970"));
    EXPECT_THAT(made(QStringList{"VerBoard", top, floor, backs[1]} + middle),
                ElementsAre("300,0,78 318,110,1970"));
    // The same picks have to give the mirrored boxes, with unchanged depths.
    kiv_TransformArray(drawing().entities(), AcGeMatrix3d::mirroring(ucsToWorld({}), ucsMatrix() * kX));
    EXPECT_THAT(made(QStringList{"VerBoard", top, floor, backs[0]} + middle),
                ElementsAre("-318,0,78 -300,390,1970"));
    EXPECT_THAT(made(QStringList{"VerBoard", top, floor, backs[1]} + middle),
                ElementsAre("-318,0,78 -300,110,1970"));
}

// The new back looks to the front like any other, those of the mirror image to the rear, also once rebuilt.
TEST_F(Carcass, ADividerStandsBeforeTheNewBackOfAMirroredCarcassToo) {
    const QString shallow = slab({18, 60, 78}, kX * 1200, kZ * 1892, 10, 0),
                  deep = slab({18, 400, 78}, kX * 1200, kZ * 1892, 10, 0);
    // Only the boards drawn so far are reflected; the next one is drawn afterwards straight into
    // its place from -1218 to -18, so the drawing then holds both kinds.
    kiv_TransformArray(drawing().entities(), AcGeMatrix3d::mirroring(ucsToWorld({}), ucsMatrix() * kX));
    const QString added = slab({-1218, 150, 78}, kX * 1200, kZ * 1892, 10, 0);
    // The first round takes the boards as they were reflected, the second after UpdateBd has
    // rebuilt them. The expected depth is each back's position less its thickness of 10.
    for (const char* update : {"", "UpdateBd"}) {
        run(update);
        for (const auto& [wall, depth] : {std::pair(shallow, "50"), {deep, "390"}, {added, "140"}})
            EXPECT_THAT(made({"VerBoard", top, floor, wall, "[159] 1070 OK", left, upright}),
                        ElementsAre("-318,0,78 -300," + std::string(depth) + ",1970"))
                << update;
    }
}

TEST_F(Carcass, TheBackOfACarcassWithTwoFrontsSaysWhichIsMeant) {
    // Both backs fill the same space from 350 to 360 and differ just in the direction of their
    // normals. That alone decides whether the divider fills 0..350 or 360..550.
    const QString facingFront = slab({18, 360, 78}, kX * 1200, kZ * 1892, 10, 0);
    const QString facingRear = slab({18, 360, 78}, kX * 1200, kZ * 1892, 10, 4);
    EXPECT_THAT(made({"VerBoard", top, floor, facingFront, "[159] 1070 OK", left, upright}),
                ElementsAre("300,0,78 318,350,1970"));
    EXPECT_THAT(made({"VerBoard", top, floor, facingRear, "[159] OK", upright, left}),
                ElementsAre("300,360,78 318,550,1970"));
}

TEST_F(Carcass, TheMarkIsOnTheFaceThatTheDividerTouches) {
    made({"VerBoard", top, floor, back, "[159] OK", "100,0"});
    const auto divider = newest();
    // With 490 before the back and 50 behind it, both ways of drawing it have to lead to the
    // front, unlike in the test above.
    for (int way : {0, 4}) {
        const QString setIn = slab({18, 500, 78}, kX * 1200, kZ * 1892, 10, way);
        AcGePoint3d marked;
        // Asks an existing divider for its data directly instead of through the command. The mark
        // has to be read within the lambda, before the temporary vectors are cleared; clearing
        // them keeps a mark of the first round out of the second.
        withAnswers(QStringList{top, floor, setIn, "[159] OK", "100,0"}.join('\n'), [&] {
            const TemporaryUcs world;
            if (divider->GetDataFromDlg() && !temporaryVectors().empty())
                marked = temporaryVectors().front().from;
            clearTemporaryVectors();
        });
        EXPECT_EQ(divider->L, 490);
        // The mark was taken in world coordinates and is turned back here, after the TemporaryUcs
        // has gone. It must lie on the back's front face, 500 - 10.
        EXPECT_NEAR(worldToUcs(marked).y, 490, 1e-6);
    }
}

TEST_F(Carcass, ADragSaysHowFarItHasComeAndFromWhere) {
    // The lines end with a pointer move and no click, so the distance is read while the drag goes
    // on. With a twin, 900 is cut to the most that half the width allows: 1200 / 2 - 9 = 591.
    const struct {
        QStringList lines;
        const char *from, *way;
    } cases[] = {
        {{"shelf", left, right, back, "[160] OK", "~712.5,30"}, "與右板底邊距", "1171=712.5"},
        {{"VerBoard", top, floor, back, "[159] OK", "~900,30"}, "與下板左端距", "1171=900.0"},
        {{"VerBoard", top, floor, back, "[159] 1074=on OK", left, right, "~900,30"},
         "與對稱左板內側距",
         "1171=591.0"},
    };
    for (const auto& [lines, from, way] : cases) {
        const std::string printed = run(lines.join('\n') + "\n[239] 1171?").toStdString();
        EXPECT_THAT(printed, testing::AllOf(testing::HasSubstr(from), testing::HasSubstr(way)));
    }
}

TEST_F(Carcass, AShelfThatIsItsOwnMirrorImageIsMadeOnce) {
    EXPECT_THAT(made({"shelf", left, right, back, "[160] 1076=on OK", left, right, "100,0"}),
                ElementsAre("18.5,0,100 1217.5,540,118"));
    // Mirroring the finished shelf must not put a second one in the same place either.
    EXPECT_THAT(made({"LR_Mirror", "$-1", left, right}), IsEmpty());
}

TEST_F(Carcass, TheBackTellsAShelfWhichSideIsTheLeftOne) {
    // This back lies behind the sides, from 550 to 555, so the shelf gets their full depth of 550.
    // The back set between the sides ends it at 540. In both cases the right side is picked first.
    const QString nailedOn = slab({0, 555, 0}, kX * 1243, kZ * 2000, 5, 0);
    EXPECT_THAT(made({"shelf", right, left, nailedOn, "[160] OK", "100,0"}),
                ElementsAre("18.5,0,100 1217.5,550,118"));
    EXPECT_THAT(made({"shelf", right, left, back, "[160] OK", "100,0"}),
                ElementsAre("18.5,0,100 1217.5,540,118"));
    // A carcass as shallow as a groove, picked in the right order
    const QString thinLeft = slab({0, 0, 0}, kY * 35, kZ * 2000, 18, 0);
    const QString thinRight = slab({1218, 0, 0}, kY * 35, kZ * 2000, 25, 0);
    const QString nailedClose = slab({0, 38, 0}, kX * 1243, kZ * 2000, 3, 0);
    EXPECT_THAT(made({"shelf", thinLeft, thinRight, nailedClose, "[160] OK", "100,0"}),
                ElementsAre("18.5,0,100 1217.5,35,118"));
}

TEST_F(Carcass, BoardsThatDoNotFitGiveNothing) {
    // A line is an entity that can be picked but isn't a board.
    const QString line = pick(draw("LINE\n0,0\n9,9\n<enter>"));
    // Some cases fail at the first picks and name no dialog; the others pass the dialog and fail
    // at a board picked after it.
    const QStringList cases[] = {
        {"rs_board", line},
        {"pt_top", left, floor},
        {"pt_top", left, left},
        {"in_floor", left, line},
        {"Ct_floor", back, right},
        {"LookBoard", left, right, back},
        {"shelf", left, right, floor},
        {"shelf", left, right, back, "[160] 1076=on OK", floor, top},
        {"shelf", left, right, back, "[160] 1076=off 1072 OK", upright},
        {"VerBoard", top, left, back},
        {"VerBoard", top, top, back},
        {"VerBoard", top, floor, floor},
        {"VerBoard", top, floor, back, "[159] 1070 OK", floor, top},
        {"VerBoard", top, floor, back, "[159] 1070 OK", left, left},
        {"VerBoard", top, floor, back, "[159] 1072 OK", back},
    };
    for (const QStringList& lines : cases) {
        SCOPED_TRACE(lines.join(' ').toStdString());
        // The same lines run again below with LIST after them, which shows that no prompt is left
        // waiting.
        EXPECT_THAT(made(lines), IsEmpty());
        // The command has ended: the next line is read as a new one.
        EXPECT_TRUE(run(lines.join('\n') + "\nLIST\n" + line).contains("AcDbLine"));
    }
    // A setback of 600 is more than the 540 from the front to the back, so the shelf has no depth
    // left.
    EXPECT_THAT(made({"shelf", left, right, back, "[160] 1071 1076=on 1017=600 OK", left, right, "5,5"}),
                IsEmpty());
}

TEST_F(Carcass, APersonHearsThatBoardsDoNotFit) {
    // The entities stand in the order of the constructor, so 0 is the left side and 3 the floor,
    // which can't carry a top together.
    const AcDbObjectIdArray boards = drawing().entities();
    Person person({Person::click(boards[0]), Person::click(boards[3])});
    runCommand("pt_top");
    EXPECT_THAT(person.heard, testing::HasSubstr("圍不成"));
}

TEST_F(Carcass, ARightSideFollowsTheLeftOnesAxes) {
    // The typed -400 is the near face, and the thickness of 25 grows to the right from there to
    // -375.
    EXPECT_THAT(made({"rs_board", left, "-400", "[130] OK"}), ElementsAre("-400,0,0 -375,500,2000"));
}

TEST_F(Carcass, ComputedSizesFollowWhatIsTyped) {
    // Front and back setbacks shorten the depth: 550 - 20 = 530, then less 7.5 gives 522.5. The
    // "x" is no number and leaves the result as it was.
    EXPECT_EQ(
        shown({"in_top", left, right, "[243] 1011? 1003? 1017=20 1003? 1018=x 1003? 1018=7.5 1003? OK"}),
        "1011=1200 1003=550.0 1003=530.0 1003=530.0 1003=522.5");
    // The first line has no OK, so the second goes on in the same dialog. The overhangs add up to
    // 1243 + 7 = 1250 and then 1260, the depth to 550 + 50 = 600.
    EXPECT_EQ(shown({"ct_top", left, right, "[200] 1019=7 1018=50 1011? 1003? 1054=彎形大班台 1011? 1003?",
                     "[200] 1020=10 1011? 1054=橢圓形 1003? OK"}),
              "1011=1250 1003=600 1011=3081.7 1003=1342.0 1011=1260 1003=600");
    // The half covering rail gains 9 at each end, 1200 + 18 = 1218. Choosing the inset one takes
    // that back and resets 1018 to 0.
    EXPECT_EQ(shown({"LookBoard", left, right, top,
                     "[164] 1111? 1054=半掩式 1018=9 1019=9 1011? 1054=嵌入式 1011? 1018? OK"}),
              "1111=30 1011=1218.0 1011=1200.0 1018=0");
    // The gap counts at both ends: 1200 - 2 * 0.5 = 1199, and 1200 - 2 * 3 = 1194 after the
    // change.
    EXPECT_EQ(shown({"shelf", left, right, back, "[160] 1011? 1264=3 1017=20 1011? 1003? OK"}),
              "1011=1199.0 1011=1194.0 1003=520.0");
    EXPECT_EQ(shown({"VerBoard", top, floor, back, "[159] 1003? 1017=15 1011? OK"}), "1003=1892 1011=525.0");

    // The next dialogs work with what these have stored.
    EXPECT_EQ(shown({"in_top", left, right, "[243] 1003?"}), "1003=522.5");
    // The floor keeps values of its own: the setbacks typed for the top don't shorten it.
    EXPECT_EQ(shown({"in_floor", left, right, "[242] 1003? 1028?"}), "1003=550.0 1028=60");
    // The remembered overhangs are added to the newly picked width: 618 + 7 + 10 = 635.
    EXPECT_EQ(shown({"ct_top", left, upright, "[200] 1011? 1054?"}), "1011=635 1054=橢圓形");
    EXPECT_EQ(shown({"shelf", left, upright, back, "[160] 1011? 1003?"}), "1011=576.0 1003=520.0");
    EXPECT_EQ(shown({"VerBoard", top, floor, back, "[159] 1011?"}), "1011=525.0");
}

TEST_F(Carcass, AFlushTopLeavesItsSizesForTheNextSide) {
    // Side boards and flush tops share stored sizes. The top replaces length and width by what it
    // measures, keeps the thickness of 16, and its results are what the next side board starts
    // with.
    run("LS_Board\n[130] 1011=300 1003=700 1004=16 OK");
    EXPECT_EQ(shown({"pt_top", left, right, "[130] 1011? 1003? 1004? OK"}), "1011=1243 1003=550 1004=16");
    EXPECT_EQ(shown({"LS_Board", "[130] 1011? 1003?"}), "1011=1243 1003=550");
}

TEST_F(Carcass, StoredChoicesThatDoNotExistDoNoHarm) {
    // 17 stands for a choice that the dialogs don't have. The commands must still build a board;
    // the first two are also checked for their usual boxes.
    kiv_W("CCT_Top", "m_board_style", 17);
    for (const char* section : {"CLookBoardDlg", "CShelfBdDlg", "CVerDivideDlg"})
        kiv_W(section, "m_FixStyle", 17);
    EXPECT_THAT(made({"ct_top", left, right, "[200] OK"}), ElementsAre("0,0,2000 1243,550,2018"));
    EXPECT_THAT(made({"LookBoard", left, right, top, "[164] OK"}), ElementsAre("18,0,1910 1218,22,1970"));
    EXPECT_EQ(made({"shelf", left, right, back, "[160] OK", "100,0"}).size(), 1u);
    EXPECT_EQ(made({"VerBoard", top, floor, back, "[159] OK", "100,0"}).size(), 1u);
}

TEST_F(Carcass, ARenamedBoardKeepsItsLayerAndNamesTheNextOne) {
    // Each case splits a command into the lines before its dialog and those after it, so that
    // further steps can be put in between. The key is where the name is stored in the section
    // called after the class.
    const struct {
        QStringList before;
        QString dialog;
        QStringList after;
        QString className, layer, key;
        int colour;
    } cases[] = {
        {{"LS_Board"}, "[130]", {"0,0"}, "LeftSideBoard", "左旁板", "m_sPartName", 6},
        {{"rs_board", left, "90"}, "[130]", {}, "RightSideBoard", "右旁板", "m_sPartName", 6},
        {{"pt_top", left, right}, "[130]", {}, "PT_TopBoard", "頂板", "PartName", 130},
        {{"pt_floor", left, right}, "[130]", {}, "PT_FloorBoard", "底板", "PartName", 130},
        {{"in_top", left, right}, "[243]", {}, "IN_TopBoard", "頂板", "m_sPartName", 130},
        {{"in_floor", left, right}, "[242]", {}, "IN_FloorBoard", "底板", "m_sPartName", 130},
        {{"ct_top", left, right}, "[200]", {}, "CT_TopBoard", "頂板", "m_sPartName", 130},
        {{"Ct_floor", left, right}, "[185]", {}, "CT_FloorBoard", "底板", "m_sPartName", 130},
        {{"LookBoard", left, right, top}, "[164]", {}, "LookBoard", "望板", "m_sPartName", 6},
        {{"shelf", left, right, back}, "[160]", {"9,9"}, "ShelfBoard", "橫擱板", "m_sPartName", 0},
        {{"VerBoard", top, floor, back}, "[159]", {"9,9"}, "VerDivideBoard", "立隔板", "m_sPartName", 0},
    };
    for (const auto& [before, dialog, after, className, layer, key, colour] : cases) {
        SCOPED_TRACE(className.toStdString());
        const auto build = [&](const QStringList& steps) {
            // + binds more tightly than <<, so the steps are joined to a copy of the opening
            // lines, and the dialog's OK and the closing lines follow.
            run((before + steps << dialog + " OK" << after).join('\n'));
            return newest();
        };
        EXPECT_EQ(build({})->name, layer);
        // The inner dialog changes name and part number. The layer has to stay the usual one, and
        // the last build shows that the new name is used again.
        const auto board = build({dialog + " 1505", "[679] 1058=新" + layer + " 1136=A-2 OK"});
        EXPECT_EQ(board->ClassName(), className);
        EXPECT_EQ(board->partNo, "A-2");
        EXPECT_EQ(board->Layer(), layer);
        EXPECT_EQ(board->colorIndex(), colour);
        EXPECT_EQ(build({})->name, "新" + layer);
        QString stored;
        EXPECT_TRUE(kiv_R(className, key, stored));
    }
    run("leftright\n[161] OK\n0,0");
    // The pair takes the names that the first two cases stored separately for left and right
    // sides.
    EXPECT_EQ(newest(1)->name + newest()->name, "新左旁板新右旁板");
}

// Answers for the edge dialogs: the outer one opens the inner one with 1003 and is closed after
// it.
const QStringList kRoundedEdge{"[1589] 1003", "[1590] 1012=1 1013=2 OK", "[1589] OK"};
// This kind takes its profile from outside the dialogs, so kEdgeFromLibrary has to follow once the
// board's own questions are answered.
const QStringList kOwnEdge{"[1589] 1003", "[1590] 1010=自定義 1012=1 1013=2 OK", "[1589] OK"};
const QStringList kEdgeFromLibrary{"D", "[LibraryDialog] 1001=雙斜邊6x18.dwg OK"};

// at() throws if the board has no band, so a missing band fails the test instead of being read.
bool bandDirection(const Board& board) { return board.sealEdge.segments.at(0).Profile()->direction; }

TEST_F(Carcass, TheBandsOfAPairOfUprightsMirrorEachOther) {
    perform(QStringList{"leftright", "[161] 1077"} << kRoundedEdge << "[161] OK"
                                                   << "0,0");
    EXPECT_NE(bandDirection(*newest(1)), bandDirection(*newest()));
    perform(QStringList{"VerBoard", top, floor, back, "[159] 1074=on 1073"} << kRoundedEdge << "[159] OK"
                                                                            << left << right << "100,0");
    EXPECT_NE(bandDirection(*newest(1)), bandDirection(*newest()));
    // The two shelves keep the same band direction, unlike the uprights and dividers above.
    perform(QStringList{"shelf", left, upright, back, "[160] 1076=on 1075"}
            << kOwnEdge << "[160] OK" << left << right << "100,0" << kEdgeFromLibrary);
    EXPECT_EQ(bandDirection(*newest(1)), bandDirection(*newest()));
    // The shelf is 599.5 - 18.5 = 581 long. Each chamfer takes 3 * 3 / 2 from the cross section,
    // together 9.
    EXPECT_NEAR(volumeOf(newest()->id), 581 * (540 * 18 - 9), 1); // less two chamfers of 3
    // Six boards of the carcass and three pairs; the profile from the library must leave nothing
    // of its own behind.
    EXPECT_EQ(drawing().entities().size(), 12u);
}

TEST_F(Carcass, AnOverhangingTopTakesItsOutline) {
    // Builds one top and returns its face area, the volume divided by the usual thickness of 18.
    // Whatever the outline, p0 must stay at the carcass's upper left front corner.
    const auto area = [&](const QStringList& rest) {
        EXPECT_EQ(made(QStringList{"ct_top", left, right} + rest).size(), 1u);
        EXPECT_EQ(text(worldToUcs(newest()->p0)), "0,0,2000");
        return volumeOf(newest()->id) / 18;
    };
    EXPECT_NEAR(area({"[200] 1054=圓形 OK"}), kPi * 1243 * 1243 / 4, 1);
    EXPECT_NEAR(area({"[200] 1054=橢圓形 OK"}), kPi * 1243 * 550 / 4, 1);
    // Each rounded corner of radius 20 loses a square of 20 * 20 less a quarter circle, which
    // makes (4 - pi) * 20 * 20 for all four.
    EXPECT_NEAR(area({"[200] 1054=方形四角倒圓 OK"}), 1243 * 550 - (4 - kPi) * 20 * 20, 1);
    area({"[200] 1054=彎形大班台 OK"});
    EXPECT_NEAR(newest()->L, 3081.7, 0.1);
    // The outline is drawn in world coordinates far from the carcass. The top must take its shape
    // but not its place. UCS P brings back the coordinate system that the other checks need.
    const QString triangle = pick(draw("UCS\nW\nPLINE\n5000,0,300\n5900,0\n5000,400\nClose\nUCS\nP"));
    EXPECT_NEAR(area({"[200] 1054=自定義外形 OK", triangle}), 900 * 400 / 2, 1);
    EXPECT_EQ(boxOf(newest()->id), "0,0,2000 900,400,2018");
    // Its edges can be banded once it has been chosen.
    EXPECT_NEAR(area(QStringList{"[200] 1065 OK", "D", "[LibraryDialog] 1001=L形檯面1600x1400.dwg OK"}
                     << kOwnEdge << kEdgeFromLibrary),
                1600 * 1400 - 1000 * 800, 1000);
}

// The plane halfway between the sides
void mirrorInCarcass(AcDbObjectId board, const AcGeVector3d& normal = kX) {
    // 618 is (18 + 1218) / 2. Another normal turns the plane about the same point.
    openAs<Board>(board)->Mirror_LeftRight(ucsToWorld({618, 0, 0}), ucsMatrix() * normal);
}

// Compares solids rather than stored values, so outlines, bands and cuts are all covered as far as
// they show in the boxes and the volume.
struct Mirroring : Carcass {
    // The boxes of a board's solids, also as seen in a mirror.
    static Boxes pieces(AcDbObjectId id, const AcGeMatrix3d& mirror = {}) {
        Boxes boxes;
        for (const auto& piece : AcDbObjectPointer<AcDbEntity>(id)->explode()) {
            AcDbExtents box;
            // An exploded board may hold other things than solids. The right factor acts first: it
            // brings the piece from world to carcass coordinates, where the mirror is defined.
            if (piece->isKindOf(AcDb3dSolid::GetThisClass()) &&
                piece->transformedCopy(mirror * ucsMatrix().inverse())->getGeomExtents(box))
                boxes.push_back(text(box.minPoint) + ' ' + text(box.maxPoint));
        }
        // The order of the pieces carries no meaning and may differ between a board and its copy.
        std::ranges::sort(boxes);
        return boxes;
    }

    static void expectMirrorImage(AcDbObjectId original) {
        const size_t entities = drawing().entities().size();
        const Boxes before = pieces(original);
        // Mirroring with normal kY must add nothing. The count below allows for one new board, the
        // one from the second call.
        mirrorInCarcass(original, kY);
        mirrorInCarcass(original);
        // Without a new entity, newest would open the original and compare it with itself, so the
        // test has to stop here.
        ASSERT_EQ(drawing().entities().size(), entities + 1);
        const auto copy = newest(), source = openAs<Board>(original);
        EXPECT_EQ(pieces(original), before);
        EXPECT_EQ(pieces(copy->id), pieces(original, AcGeMatrix3d::mirroring({618, 0, 0}, kX)));
        EXPECT_NEAR(volumeOf(copy->id), volumeOf(original), 1);
        // The copy must be an ordinary board that keeps the directions of its source's axes, not
        // one flagged as mirrored. It also must not take over the source's normalInterfereBds.
        EXPECT_FALSE(copy->IsMirrored());
        EXPECT_TRUE((copy->p1 - copy->p0).isCodirectionalTo(source->p1 - source->p0, {1e-6, 1e-6}));
        EXPECT_TRUE((copy->p3 - copy->p0).isCodirectionalTo(source->p3 - source->p0, {1e-6, 1e-6}));
        EXPECT_THAT(copy->normalInterfereBds, IsEmpty());
    }

    static QString lastPick() { return pick(drawing().lastEntity()); }
};

TEST_F(Mirroring, AShelfKeepsItsUpperFaceAndMirrorsOutlineBandAndCuts) {
    run((QStringList{"shelf", left, upright, back, "[160] 1075"} << kRoundedEdge << "[160] OK\n100,0")
            .join('\n'));
    const AcDbObjectId shelf = drawing().lastEntity();
    // The right edge slants from x = 318.5 at the front to 599.5 at the back, so the outline isn't
    // its own mirror image.
    const QString outline = pick(draw("PLINE\n18.5,0,178\n318.5,0\n599.5,540\n18.5,540\nClose"));
    run("ATTEDIT\n" + pick(shelf) + "\n<enter>\n[179] 1054=板樣式 1056\n[163] 1063=自定義外形 OK\n" +
        outline + "\n[179] Close");
    ASSERT_TRUE(openAs<Board>(shelf)->style == Kiv::Board_Style::Random);
    // Both reach over the slanted edge: anywhere else they would take away another volume.
    run("CIRCLE\n450,270,196\n40");
    // At y = 270 the slanted edge lies at x = 459, inside the circle's span from 410 to 490.
    run("MakeCave\n" + pick(shelf) + '\n' + lastPick() + "\n[379] 1137=off 1119=10 OK");
    run("PLINE\n100,100,196\n500,100\n<enter>");
    run("MillCave\n" + pick(shelf) + '\n' + lastPick() + "\nD\n[LibraryDialog] 1001=直刀6x8.dwg OK");
    run("SetNInterBds\n" + pick(shelf) + '\n' + back);
    const auto cut = openAs<Board>(shelf);
    // If one of the edits hadn't taken effect, a plainer shelf would pass the comparison below and
    // prove less.
    ASSERT_TRUE(cut->HaveCave() && cut->HaveMillCave() && !cut->normalInterfereBds.empty());
    expectMirrorImage(shelf);
}

TEST_F(Mirroring, AShelfHasItsRoundCornerAtTheOtherEnd) {
    run((QStringList{"shelf", left, upright, back, "[160] 1075"} << kRoundedEdge << "[160] OK\n100,0")
            .join('\n'));
    const auto shelf = newest();
    shelf->style = Kiv::Board_Style::FilletRect;
    // Four different values, so that a corner ending up at the wrong place changes the solid.
    shelf->styleData.filletRect.SetValue(200, 10, 20, 30);
    // The new style shows in the solid only after a rebuild.
    ASSERT_TRUE(shelf->Rebuild());
    expectMirrorImage(shelf->id);
}

TEST_F(Mirroring, ADividerHasItsMouldingOnTheOtherFace) {
    run((QStringList{"VerBoard", top, floor, back, "[159] 1073"} << kRoundedEdge << "[159] OK\n100,0")
            .join('\n'));
    const AcDbObjectId divider = drawing().lastEntity();
    // The divider fills x from 118 to 136, so this coordinate system lies on its right face and
    // the path is drawn there. UCS P returns to the former one.
    run("UCS\n3\n136,0,0\n136,1,0\n136,0,1\nPLINE\n100,200\n100,900\n<enter>\nUCS\nP");
    run("CreateDecoLine\n" + pick(divider) + '\n' + lastPick() + "\nD\n[LibraryDialog] 1001=凹圓線15.dwg OK");
    ASSERT_TRUE(openAs<Board>(divider)->HaveDecoLine());
    expectMirrorImage(divider);
    // Unlike a shelf's, a divider's band has to turn round with the mirroring.
    EXPECT_NE(bandDirection(*newest()), bandDirection(*openAs<Board>(divider)));
}

} // namespace
