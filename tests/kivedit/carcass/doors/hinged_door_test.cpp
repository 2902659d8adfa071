/*
 * Tests doors that turn, whether built by the door dialog or as plain boards with an axis: where
 * they lie, how they open and shut, and what becomes of them when mirrored, copied, resized,
 * edited or given fittings. A test scripts answers and picks, then compares boxes in the
 * coordinates of `place`, so the same expected text serves for a carcass, its mirror image and a
 * tilted one. Mirroring moves `place` to the image, and tests that go on with the original put it
 * back. The carcass boards come first in the drawing, as upper, lower, left, right, so the next
 * door is entity 4.
 */
#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/settings_store.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "platform/drawing/curve_entities.h"
#include "tests/kivedit/carcass/doors/doorway.h"
#include "tests/support/person.h"

#include <QRegularExpression>

namespace {

class HingedDoor : public Doorway {
protected:
    // The opening reaches from 18 to 818 and from 18 to 1018; a door set into it keeps a gap of 1
    // on each side and is 18 thick, with its front at 0.
    static constexpr char kInset[] = "19,0,19 817,18,1017";

    // `row` carries its own sign and is put straight behind 1054: "=開向" finds a row by its text,
    // ":4" by its number. `answers` must lead back to dialog 179, which is then closed with OK.
    static void edit(AcDbObjectId door, const QString& row, const QString& answers) {
        run("ATTEDIT\n" + pick(door) + QString("<enter>\n[179] 1054%1 %2\n[179] OK").arg(row, answers));
    }
    // As the units of the library have them: a plain board with an axis where its recipe says.
    AcDbObjectId turningBoard(const AcGePoint3d& from, const AcGePoint3d& to) const {
        GeneralBoard door;
        // The frame begins on the back at 18 and its normal points to the front, so with a
        // thickness of 18 the board fills the same box as kInset.
        door.setFrame(BoardFrame::at(place * AcGePoint3d{19, 18, 19}, place * kX, place * kZ, place * -kY,
                                     798, 998, 18));
        door.SetMobileAxis(Kiv::MobileStyle::Turns, place * from, place * to);
        withAnswers("", [&] { door.Rebuild(); });
        return door.id;
    }
    // One end of a board comes this much nearer to the other.
    void shorten(AcDbObjectId id, const AcGeVector3d& end, double by) const {
        // Looks for the axis of the board, length or width, that runs along `end`. If that axis
        // points away from the end, the origin lies there and has to move along, or the opposite
        // end would move instead: for -kX and 298 it goes from 19 to 317 while the length falls
        // from 798 to 500. A mirrored board can have its axes the other way round, hence the test
        // of the direction.
        const auto board = openAs<Board>(id);
        const AcGeVector3d way = place * end;
        for (const auto& [axis, size] :
             {std::pair(board->length(), &Board::L), std::pair(board->width(), &Board::W)}) {
            if (!axis.isParallelTo(way, kAligned))
                continue;
            if (!axis.isCodirectionalTo(way, kAligned))
                board->setFrame(board->movedBy(axis * by));
            (*board).*size -= by;
        }
        withAnswers("", [&] { board->Rebuild(); });
    }
    // Returns the two hinges first and the handle last. The hinges go on the left side, so the
    // door must open there.
    AcDbObjectIdArray addHingesAndHandle(AcDbObjectId door) {
        return added("HingeFix\n" + pick(door) + pick(left) + "<enter>\n<enter>\n<enter>\nHandleFix\n" +
                     pick(door) + "<enter>\n<enter>\n<enter>");
    }
};

TEST_F(HingedDoor, TheCoversPlaceIt) {
    // The front of each board lies elsewhere, so that it shows which one the door lies against.
    withAnswers("", [this] {
        // The fronts lie at 0 for the left board, 5 for the right, 10 for the upper and 15 for the
        // lower one.
        right = addBoard({818, 5, 0}, kY * 495, kZ * 1036);
        upper = addBoard({18, 10, 1018}, kX * 800, kY * 490);
        lower = addBoard({18, 15, 0}, kX * 800, kY * 485);
    });
    // Answers are kept from row to row, so the covers add up. A door that covers something lies
    // against the foremost of the boards it covers: with only the lower one covered its back is at
    // 15, with the upper one too at 10, then at 5 and at last at 0. The height follows from the
    // covers as well: 18 - 10 = 8 below and 1018 + 12 = 1030 above. The last row types nothing and
    // must give the same door again.
    const std::pair<const char*, const char*> cases[] = {
        {"", kInset},
        {"左縮進=7 1004=20 上掩=-2.26", "19,7,19 817,27,1015.7"},
        {"安裝方式=掩門 1004=18 上掩=-1 下掩=10", "19,-3,8 817,15,1017"},
        {"上掩=12", "19,-8,8 817,10,1030"},
        {"右掩=9", "19,-13,8 827,5,1030"},
        {"左掩=16", "2,-18,8 827,0,1030"},
        {"", "2,-18,8 827,0,1030"},
    };
    for (const auto& [answers, expected] : cases)
        EXPECT_THAT(boxes(hinged(answers)), ElementsAre(expected)) << answers;
    expectNothingLeftOver();
}

TEST_F(HingedDoor, RailsOnEdgeFrameAnOpeningToo) {
    withAnswers("", [this] {
        // This rail takes up 20 to 2 in depth, so its front is at 2. The door that covers it by 10
        // has its back there and ends at 900 + 10.
        upper = addBoard({18, 20, 900}, kX * 800, kZ * 100);
        lower = addBoard({818, 2, 0}, -kX * 800, kZ * 80);
    });
    EXPECT_THAT(boxes(hinged("")), ElementsAre("19,0,81 817,18,899"));
    EXPECT_THAT(boxes(hinged("上掩=10")), ElementsAre("19,-16,81 817,2,910"));
}

TEST_F(HingedDoor, TheBackTellsWhichSideIsTheLeftOne) {
    withAnswers("", [this] { addBoard({18, 490, 18}, kX * 800, kZ * 1000, "背板"); });
    // The sides are now picked in the wrong order. The board named 背板 at the back shows from where
    // the carcass is looked at, so the door still hangs on the side at 0, which is called `right`
    // from here on.
    std::swap(left, right);
    const AcDbObjectId door = hinged("").at(0);
    EXPECT_EQ(box(door), kInset);
    // `text` holds the handle of the board on which the door hangs.
    EXPECT_EQ(openAs<Board>(door)->text, right.handle());
    EXPECT_THAT(
        boxes(added("shift_door\n" + pickOpening() + "[177] 1001@@5,5 menu:32792\n[402] OK\n[177] OK")),
        ElementsAre("18,10,22 418,28,1014"));
    EXPECT_EQ(box(added("drawer\n" + pickOpening() + "[181] OK").at(1)), "20,0,20 816,18,1016");
}

TEST_F(HingedDoor, AFrontDrawnByHandIsNotTakenForTheBack) {
    // Lies where a front would be and has no name. Were it taken for the back, left and right
    // would be exchanged.
    withAnswers("", [this] { addBoard({18, 0, 18}, kX * 800, kZ * 1000); });
    EXPECT_THAT(boxes(hinged("")), ElementsAre(kInset));
}

TEST_F(HingedDoor, DoorsAreBuiltIntoAMirroredCarcassToo) {
    const AcDbObjectIdArray images = mirrorFurniture();
    // What was the left side lies on the right in the image, so the two are picked the other way
    // round: images.at(3) comes from the right board and is the left one now.
    std::tie(upper, lower, right, left) = std::tie(images.at(0), images.at(1), images.at(2), images.at(3));
    const AcDbObjectId door = hinged("").at(0);
    EXPECT_EQ(box(door), kInset);
    open(door, "-90");
    // Opens to the left as usual, which is at 817 in the mirrored coordinates.
    EXPECT_EQ(box(door), "799,-798,19 817,0,1017");
    EXPECT_THAT(
        boxes(added("shift_door\n" + pickOpening() + "[177] 1001@@5,5 menu:32792\n[402] OK\n[177] OK")),
        ElementsAre("418,10,22 818,28,1014"));
}

TEST_F(HingedDoor, ItHasItsNameLayerColourAndList) {
    const auto door = openAs<Board>(hinged("安裝方式=半掩門 開向=上翻").at(0));
    EXPECT_EQ(door->name + door->Layer(), "旋轉門門板");
    EXPECT_EQ(door->colorIndex(), 2);
    EXPECT_EQ(door->text, upper.handle());
    // The direction comes first, then the way it is fixed: 3 for 上翻 and 3 for 半掩門. Elsewhere in
    // these tests 1 and 2 stand for left and right, and for inset and overlaid.
    EXPECT_EQ(stored(door->id, "DoorBoard"), "DoorBoard Rotate_DoorBoard 3 3 0");
    QStringList rows, flags;
    door->GetModifyableStyle(rows, flags);
    EXPECT_THAT(rows, testing::IsSupersetOf({QString("安裝方式\t半掩門"), QString("開向\t上翻")}));
}

TEST_F(HingedDoor, TheSecondLeafIsTheMirrorImageOfTheFirst) {
    // These styles are not the same above and below or left and right, so a second leaf that was
    // merely moved or turned would show.
    const std::pair<const char*, const char*> styles[] = {
        {"帶上摳手 1036\n[141] 1040=30 OK\n[138]", "278 100"},
        {"帶下摳手", "108 100"},
        {"帶摳手帶玻璃 1036\n[201] 1042=50 OK\n[138]", "108 100"},
    };
    for (const auto& [style, handle] : styles) {
        const AcDbObjectIdArray leaves =
            hinged(QString("開向=雙開 安裝方式=掩門 左掩=9 右掩=9 門樣式=") + style);
        // From 9 to 827 there are 818; less the gap of 2 that leaves 408 for each leaf.
        ASSERT_THAT(boxes(leaves), ElementsAre("9,-18,19 417,0,1017", "419,-18,19 827,0,1017"));
        EXPECT_THAT(stored(leaves[1], "DoorBoard"), HasSubstr(handle));
        EXPECT_EQ(stored(leaves[1], "Rotate_DoorBoard"), "Rotate_DoorBoard 2 2 0");
        EXPECT_EQ(openAs<Board>(leaves[1])->text, right.handle());
        const std::vector<int> first = spread(leaves[0]);
        // Mirrored about 418, the middle of the gap, the coordinates make the second leaf look
        // like the first if it is its exact image.
        const AcGeMatrix3d unmirrored =
            std::exchange(place, place * AcGeMatrix3d::mirroring({418, 0, 0}, kX));
        EXPECT_EQ(spread(leaves[1]), first) << style;
        place = unmirrored;
        // One undo must take back both leaves.
        EXPECT_THAT(added("U"), testing::IsEmpty());
        EXPECT_EQ(drawing().entities().size(), 4u);
    }
}

TEST_F(HingedDoor, HangsOnNoBoardWhereItDoesNotTurn) {
    // The person first picks a board away from the axis, is told so and asked again, then picks
    // the right one. That `next` has reached the end of the answers shows that the third pick was
    // really asked for.
    const auto expectHinges = [](AcDbObjectId door, AcDbObjectId wrong, AcDbObjectId fit) {
        const Person person({Person::click(door), Person::click(wrong), Person::click(fit)});
        runCommand("HingeFix");
        EXPECT_THAT(person.heard, HasSubstr("不在門轉動的一邊"));
        EXPECT_EQ(person.next, person.answers.size());
    };
    const QString framed = "門樣式=玻璃框架門 1036\n[1564] 1020\n[487] 1118=1 OK\n[1564] OK\n[138] 開向=";
    const std::tuple<QString, AcDbObjectId, AcDbObjectId> cases[] = {
        {"門樣式=方板 開向=左開", right, left},
        {"開向=右開", upper, right},
        {"開向=上翻", lower, upper},
        {"開向=下翻", left, lower},
        {"開向=雙開", left, right},
        {framed + "左開", right, left},
        {framed + "上翻", lower, upper},
    };
    for (const auto& [opening, wrong, fit] : cases) {
        SCOPED_TRACE(opening.toStdString());
        const AcDbObjectIdArray door = hinged(opening); // a framed one begins with its key entity
        // With 雙開 this is the second leaf, which hangs on the right side. A plain single door is
        // the only entity.
        expectHinges(door.at(door.size() > 1 ? 1 : 0), wrong, fit);
    }
    // This board has no opening direction from the dialog, only an axis at 817, and that must be
    // enough to tell the sides.
    expectHinges(turningBoard({817, 0, 19}, {817, 0, 1017}), left, right);

    const AcDbObjectId door = hinged("門樣式=方板 開向=左開").front();
    // After the change the axis is on the other side, so the board that suited the door before is
    // now the wrong one.
    edit(door, "=開向", "1056\n[389] 1110=右開 OK");
    open(door, "50");
    expectHinges(door, left, right);
    EXPECT_TRUE(added("HingeFix\n" + pick(door) + pick(left) + "100\n<enter>\n<enter>").empty());
    EXPECT_THAT(said, HasSubstr("不在門轉動的一邊"));
    EXPECT_TRUE(added("HingeFix\n" + pick(right) + pick(door) + "100\n<enter>\n<enter>").empty()); // swapped
    const AcDbObjectIdArray images = mirrorFurniture();
    expectHinges(images.back(), images.at(2), images.at(3));
}

TEST_F(HingedDoor, TheDialogFollowsWhatIsTyped) {
    // Width and height follow the covers: 800 - 1 + 5 = 804 and 1000 - 1 + 4 = 1003. With two
    // leaves the width is that of one: (804 - 2) / 2 = 401. A gap of -3 is not taken, and 2 is
    // shown instead.
    hinged("左掩=5 左掩? 右掩=5 右掩? 1011? 開向=上翻 上掩=4 1003? 安裝方式=掩門 安裝方式=嵌門 1003? "
           "開向=雙開 門板間隙=-3 門板間隙? 1011? 1002\n[241] 1028? 1029? 1033? OK\n[138]");
    // Keeps the lines that answer a question and strips them up to the last equals sign, leaving
    // the bare values in the order asked.
    const QStringList shown =
        QString::fromStdString(said).split('\n').filter("=").replaceInStrings(QRegularExpression(".*="), "");
    EXPECT_EQ(shown.join(' ').toStdString(), "-1 5 804.0 1003.0 998.0 2 401.0 1000.0 800.0 18.0");
}

TEST_F(HingedDoor, SettingsThatNameNoEntryGiveThePlainDoor) {
    // 77 is beyond the end of the three lists; the door then opens to the left and is set in, as
    // the two ones in its stored list say.
    for (const char* key : {"m_DoorStyle", "m_open_dir", "m_PosStyle"})
        kiv_W("CRotateDoorDlg", key, 77);
    EXPECT_EQ(stored(hinged("").at(0), "DoorBoard"), "DoorBoard Rotate_DoorBoard 1 1 0");
}

TEST_F(HingedDoor, AWrongPickOrACancelBuildsNothing) {
    const AcDbObjectId line = added("LINE\n0,0\n1,1\n<enter>").at(0);
    const QString levels = pick(upper) + pick(lower), sides = pick(left) + pick(right);
    for (const QString command : {"inlay_door\n", "shift_door\n"}) {
        // In turn: given up after one pick, a line in place of a side, a level in place of a side,
        // sides in place of levels, the levels in the wrong order, and a cancelled dialog.
        for (const QString& answers :
             {pick(upper) + "<esc>", levels + pick(line), levels + pick(left) + pick(lower), sides + sides,
              pick(lower) + pick(upper) + sides,
              levels + sides + (command == "inlay_door\n" ? "[138]" : "[177]") + " Cancel"}) {
            // An empty result is not enough, as a command could also leave something behind that
            // it made for its own use.
            EXPECT_THAT(added(command + answers), testing::IsEmpty()) << answers.toStdString();
            expectNothingLeftOver();
        }
    }
}

TEST_F(HingedDoor, OpenedTwiceItTurnsAboutItsHingesAndComesBack) {
    const struct {
        const char* direction;
        int half;
        const char* open;
    } cases[] = {
        {"左開", -45, "19,-798,19 37,0,1017"},
        {"右開", 45, "799,-798,19 817,0,1017"},
        {"上翻", -45, "19,-998,999 817,0,1017"},
        {"下翻", 45, "19,-998,19 817,0,37"},
    };
    for (const auto& [direction, half, opened] : cases) {
        const AcDbObjectId door = hinged(QString("開向=") + direction).at(0);
        groupAll();
        // The turns add up to twice `half`: for the left door -45, nothing for the escape, then
        // -90, +90 and -45 make -90. An angle is thus counted from where the door stands and not
        // from where it was shut.
        open(door, QString::number(half));
        open(door, "<esc>");
        for (int more : {2 * half, -2 * half, half}) // back again by a part of the way
            open(door, QString::number(more));
        EXPECT_EQ(box(door), opened);
        // Though the carcass is in one group with the door, it must stay where it is.
        EXPECT_EQ(box(left), "0,0,0 18,500,1036");
        shut(door);
        EXPECT_EQ(box(door), kInset);
        expectNothingLeftOver();
    }
}

// 798 wide and 998 high; a fitting's box begins with its middle.
TEST_F(HingedDoor, ItsHandleGoesWhereTheHandTakesIt) {
    // The handle sits 40 from the edge opposite the hinges and in the middle of the other
    // direction: 817 - 40 = 777 for a door that opens to the left, 19 + 40 = 59 above the lower
    // edge for one that opens upwards.
    const std::pair<const char*, const char*> cases[] = {
        {"左開", "777,0,518 "}, {"右開", "59,0,518 "}, {"上翻", "418,0,59 "}, {"下翻", "418,0,977 "}};
    const auto addHandle = [&](AcDbObjectId door) {
        return box(added("HandleFix\n" + pick(door) + "<enter>\n<enter>\n<enter>").at(0));
    };
    for (const auto& [direction, middle] : cases) {
        const AcDbObjectId door = hinged(QString("開向=") + direction).at(0);
        EXPECT_THAT(addHandle(door), testing::StartsWith(middle)) << direction;
        const AcDbObjectIdArray all = drawing().entities();
        // The images come in the order of the drawing, so the door's place there also finds its
        // image.
        const size_t number = std::ranges::find(all, door) - all.begin();
        const AcGeMatrix3d original = place;
        EXPECT_THAT(addHandle(mirrorFurniture().at(number)), testing::StartsWith(middle)) << direction;
        place = original;
    }
    const AcDbObjectIdArray framed = hinged("開向=上翻 門樣式=玻璃框架門"); // its lower piece is 60 wide
    // In a frame the handle goes to the middle of the piece: from 19 to 79 that is 49, and not 59
    // as on a plain door.
    EXPECT_THAT(addHandle(framed.at(4)), testing::StartsWith("418,0,49 "));
}

TEST_F(HingedDoor, ItShutsInACarcassThatWasTiltedSavedAndOpenedMeanwhile) {
    open(hinged("").at(0), "-100");
    const AcGeMatrix3d tilt = AcGeMatrix3d::rotation(2.5, {1, 2, 3}, {500, 0, 0});
    // The open door is moved together with its carcass, so its axis and the way back have to turn
    // with it. `place` takes the same tilt, which lets the box be compared with the usual one.
    withAnswers("", [&] { kiv_TransformArray(drawing().entities(), tilt); });
    place = tilt * place;
    saveAndOpen();
    // After the drawing has been opened again the door is looked up anew, as its last entity.
    shut(drawing().lastEntity());
    EXPECT_EQ(box(drawing().lastEntity()), kInset);
}

TEST_F(HingedDoor, MirroredWhileOpenItKeepsItsFrontItsHandleAndItsWayBack) {
    const struct {
        // In the mirror image left and right change places, in the list (1 becomes 2 and 2 becomes
        // 1) as well as in the sign of the angle. A door that opens upwards keeps both.
        const char *direction, *angle, *imageAngle, *imageList;
    } cases[] = {
        {"左開", "-70", "70", "2 1 0"}, {"右開", "70", "-70", "1 1 0"}, {"上翻", "-70", "-70", "3 1 0"}};
    for (const auto& [direction, angle, imageAngle, imageList] : cases) {
        const AcDbObjectId door =
            hinged(QString("門樣式=帶上摳手 1036\n[141] 1040=30 1038=60 OK\n[138] 開向=") + direction).at(0);
        const std::vector<int> whenShut = spread(door);
        open(door, angle);
        const std::vector<int> whenOpen = spread(door);
        const AcGeMatrix3d original = place;
        const AcDbObjectId image = mirrorFurniture().back();
        shut(image);
        EXPECT_EQ(box(image), kInset);
        // As `place` is mirrored too, the image must have the same shape in it as the original
        // had, with the handle where it was.
        EXPECT_EQ(spread(image), whenShut) << direction;
        EXPECT_EQ(stored(image, "Rotate_DoorBoard"), std::string("Rotate_DoorBoard ") + imageList);
        open(image, imageAngle);
        EXPECT_EQ(spread(image), whenOpen) << direction;
        place = original;
    }
}

TEST_F(HingedDoor, AMirroredOneKeepsItsBandsAndItsDrawnOutlineAndLeavesNoLineBehind) {
    const AcDbObjectId door = hinged("").at(0);
    for (const bool drawn : {false, true}) {
        withAnswers("", [&] {
            const auto board = openAs<Board>(door);
            AcDbObjectId line;
            if (drawn) {
                // The rectangle of the door with its upper right corner cut off, so that a wrongly
                // mirrored outline cannot pass for the right one.
                kiv_addToModelSpace(
                    line, kiv_MakeAcDbPolyline({{0, 0}, {798, 0}, {798, 500}, {400, 998}, {0, 998}}, true),
                    true);
                board->style = Kiv::Board_Style::Random;
                board->styleData.random.SetValue(line, false);
            }
            // The band, 10 wide, is on the edge from corner 1 to corner 2, which is on one side
            // only.
            board->sealEdge.segments = {{.from = 1, .to = 2, .kind = kSealStrip, .styles = {}, .joint = {}}};
            board->sealEdge.segments[0].styles.style6.width = 10;
            EXPECT_TRUE(board->Rebuild());
            // The line was only needed to hand over the outline. Without a drawn outline the id is
            // still null here.
            kiv_DeleteObj(line);
        });
        const std::vector<int> core = spread(door);
        const AcGeMatrix3d original = place;
        // Stays 4 in the second round too, as the carcass and the door remain the first five
        // entities.
        const AcDbObjectId image = mirrorFurniture().at(4);
        const size_t count = drawing().entities().size();
        // Merely reading a mirrored board must not add anything to the drawing.
        withAnswers("", [&] { EXPECT_TRUE(openAs<Board>(image)); });
        EXPECT_EQ(drawing().entities().size(), count);
        // Turns the image into a board of its own, which is no longer a mirrored one but has the
        // same shape.
        run("UpdateBd");
        EXPECT_FALSE(openAs<Board>(image)->IsMirrored());
        EXPECT_EQ(spread(image), core) << drawn;
        EXPECT_EQ(drawing().entities().size(), count);
        place = original;
    }
}

TEST_F(HingedDoor, ItsCopyForTheOtherSideIsShutAndOfTheOtherHand) {
    // A right cover of -401 ends the door at 818 - 401 = 417, so it fills the left half and leaves
    // room for its counterpart.
    const AcDbObjectId door = hinged("右掩=-401 門樣式=帶下摳手").at(0);
    withAnswers("", [&] {
        const auto board = openAs<Board>(door);
        auto hole = kiv_MakeRect(100, 200);
        // Stands the rectangle upright on the front of the door: its x runs along the width, its y
        // upwards and its normal to the front.
        hole->transformBy(place * AcGeMatrix3d().setCoordSystem({50, 0, 300}, kX, kZ, -kY));
        AcDbObjectId line = drawing().append(std::move(hole));
        kiv_MakeCaveOnBoard(door, {line});
    });
    const std::vector<int> core = spread(door);
    open(door, "-30");
    // The door is open by 30 degrees. The command shuts it and makes the copy from the shut one,
    // so both boxes are those of shut doors.
    const AcDbObjectIdArray copy = added("LR_Mirror\n" + pick(door) + pick(left) + pick(right));
    ASSERT_THAT(boxes(copy), ElementsAre("419,0,19 817,18,1017"));
    EXPECT_EQ(box(door), "19,0,19 417,18,1017");
    EXPECT_TRUE(openAs<Board>(copy[0])->HaveCave());
    open(copy[0], "90");
    EXPECT_EQ(box(copy[0]), "799,-398,19 817,0,1017");
    shut(copy[0]);
    // Given the lower and the upper board in place of two sides, the command makes nothing.
    EXPECT_THAT(added("LR_Mirror\n" + pick(door) + pick(lower) + pick(upper)), testing::IsEmpty());
    // Mirrored about 418, halfway between the sides, the copy must look like the door, with its
    // hole and its handle.
    place = place * AcGeMatrix3d::mirroring({418, 0, 0}, kX);
    EXPECT_EQ(spread(copy[0]), core);
}

TEST_F(HingedDoor, HingesAndHandleSwingWithIt) {
    const AcDbObjectId door = hinged("").at(0);
    const AcDbObjectIdArray fittings = addHingesAndHandle(door);
    const std::vector<std::string> whenShut = boxes(fittings);
    ASSERT_EQ(whenShut.size(), 3u);
    open(door, "-90");
    // The coordinates are turned about the hinge edge at 19 just as far as the door, so hinges and
    // handle must seem to be where they were when it was shut.
    const AcGeMatrix3d carcass =
        std::exchange(place, place * AcGeMatrix3d::rotation(-kPi / 2, kZ, {19, 0, 0}));
    EXPECT_EQ(boxes(fittings), whenShut);
    place = carcass;

    const AcDbObjectIdArray images = mirrorFurniture();
    // The image was made of an open door. Shutting it has to bring the mirrored fittings back too;
    // they follow the door, which is entity 4.
    shut(images.at(4));
    EXPECT_EQ(boxes({images.begin() + 5, images.end()}), whenShut);
}

TEST_F(HingedDoor, AnOpenOneIsShutToTakeItsHinges) {
    const std::vector<std::string> expected = boxes(addHingesAndHandle(hinged("").at(0)));
    // Beyond a right angle the door stands behind the plane of the side's front edge when seen
    // from the opening, so a second angle is tried.
    for (const char* angle : {"-90", "-120"}) {
        const AcDbObjectId door = hinged("").at(0);
        open(door, angle);
        EXPECT_EQ(boxes(addHingesAndHandle(door)), expected) << angle;
        EXPECT_EQ(box(door), kInset);
    }
}

TEST_F(HingedDoor, ANewDirectionShutsItAndTakesItsHingesOff) {
    const AcDbObjectId door = hinged("").at(0), other = hinged("").at(0);
    const AcDbObjectIdArray fittings = addHingesAndHandle(door);
    open(door, "-90");
    // Confirming the dialog without a change must neither shut the door nor touch its fittings.
    edit(door, "=開向", "1056\n[389] OK");
    EXPECT_EQ(boxes(fittings).size(), 3u);
    EXPECT_NE(box(door), kInset);

    edit(door, "=開向", "1056\n[389] 1110=下翻 OK");
    EXPECT_EQ(box(door), kInset);
    // Hinges belong to the edge they were on and go; the handle, the last of the three, stays.
    EXPECT_TRUE(fittings[0].isErased() && fittings[1].isErased() && !fittings[2].isErased());
    // Hands the direction on to the picked entities. The carcass side among them is no door; the
    // picks are trimmed so that they stand on one line.
    edit(door, "=開向", "1057\n" + pick(other).trimmed() + ' ' + pick(left).trimmed());
    for (AcDbObjectId flap : {door, other}) {
        open(flap, "90");
        EXPECT_EQ(box(flap), "19,-998,19 817,0,37");
    }
}

TEST_F(HingedDoor, ItsAxisStaysOnItsEdgeWhenItGetsAnotherSize) {
    const AcDbObjectId door = hinged("開向=右開").at(0);
    // Shortened while shut, the door keeps its left end, so the edge with the axis moves from 817
    // to 519. It must then turn about 519 and not about the old place.
    edit(door, "=寬(L)", "1056\n[244] 1011=500 1151=#1 OK");
    ASSERT_EQ(box(door), "19,0,19 519,18,1017");
    open(door, "90");
    EXPECT_EQ(box(door), "501,-500,19 519,0,1017");
}

// The last two have their axis on the back.
TEST_F(HingedDoor, TheAxisOfALibraryDoorGoesWithItsEdgeWhicheverEndMoves) {
    // Where the moved end is the one with the axis, the axis moves along: in the second case from
    // 19 to 317. In the sixth it lies on the back at 18 and goes to 519; the open door then
    // reaches from 519 to 537 and from 18 - 500 = -482 to 18.
    const struct {
        AcGePoint3d from, to;
        int angle;
        AcGeVector3d end;
        const char *shut, *open;
    } cases[] = {
        {{19, 0, 19}, {19, 0, 1017}, -90, kX, "19,0,19 519,18,1017", "19,-500,19 37,0,1017"},
        {{19, 0, 19}, {19, 0, 1017}, -90, -kX, "317,0,19 817,18,1017", "317,-500,19 335,0,1017"},
        {{19, 0, 1017}, {817, 0, 1017}, -90, kZ, "19,0,19 817,18,719", "19,-700,701 817,0,719"},
        {{19, 0, 1017}, {817, 0, 1017}, -90, -kZ, "19,0,317 817,18,1017", "19,-700,999 817,0,1017"},
        {{19, 0, 19}, {817, 0, 19}, 90, -kZ, "19,0,317 817,18,1017", "19,-700,317 817,0,335"},
        {{817, 18, 19}, {817, 18, 1017}, 90, kX, "19,0,19 519,18,1017", "519,-482,19 537,18,1017"},
        {{817, 18, 19}, {817, 18, 1017}, 90, -kX, "317,0,19 817,18,1017", "817,-482,19 835,18,1017"},
    };
    AcDbObjectIdArray doors;
    for (const auto& at : cases)
        doors.push_back(turningBoard(at.from, at.to));
    const auto expectAll = [&](const AcDbObjectIdArray& turning, int hand) {
        for (size_t i = 0; i < std::size(cases); ++i) {
            shorten(turning[i], cases[i].end, 298);
            EXPECT_EQ(box(turning[i]), cases[i].shut) << i;
            open(turning[i], QString::number(hand * cases[i].angle));
            EXPECT_EQ(box(turning[i]), cases[i].open) << i;
            shut(turning[i]);
            EXPECT_EQ(box(turning[i]), cases[i].shut) << i;
        }
    };
    const AcGeMatrix3d original = place;
    // The images are taken before anything is shortened, so that both sets start at full size.
    // They are gone through first, while `place` belongs to them.
    const AcDbObjectIdArray images = mirrorFurniture();
    expectAll({images.begin() + 4, images.end()}, -1);
    place = original;
    expectAll(doors, 1);
}

TEST_F(HingedDoor, ResizedWhileOpenItStaysAtItsHinges) {
    // Here the hinges hold the door: the one that opens to the right keeps its edge at 817 and
    // loses the left end, unlike one shortened while shut. In the last case the back stays at 18
    // and the front comes forward to 18 - 25 = -7, taking the axis with it, so the open door
    // reaches from -7 - 798 = -805 to -7.
    const struct {
        const char *direction, *angle, *row, *size, *shut, *open;
    } cases[] = {
        {"左開", "-90", ":4", "1011=500", "19,0,19 519,18,1017", "19,-500,19 37,0,1017"},
        {"右開", "90", ":4", "1011=500", "317,0,19 817,18,1017", "799,-500,19 817,0,1017"},
        {"右開", "90", ":5", "1003=900", "19,0,19 817,18,919", "799,-798,19 817,0,919"},
        {"上翻", "-90", ":5", "1003=900", "19,0,117 817,18,1017", "19,-900,999 817,0,1017"},
        {"右開", "90", ":6", "1004=25", "19,-7,19 817,18,1017", "792,-805,19 817,-7,1017"},
    };
    for (const auto& [direction, angle, row, size, whenShut, whenOpen] : cases) {
        const AcGePoint3d low{19, 0, 19}, high{817, 0, 1017};
        // The axis runs along the edge the dialog would choose for the same direction, so the
        // board without a dialog must give the same boxes.
        const AcGePoint3d from = direction == QString("右開")   ? AcGePoint3d{high.x, 0, low.z}
                                 : direction == QString("上翻") ? AcGePoint3d{low.x, 0, high.z}
                                                                : low;
        const AcGePoint3d to = direction == QString("左開") ? AcGePoint3d{low.x, 0, high.z} : high;
        for (const AcDbObjectId door : {hinged(QString("開向=") + direction).at(0), turningBoard(from, to)}) {
            const std::vector<std::string> fittings = boxes(addHingesAndHandle(door));
            open(door, angle);
            edit(door, row, QString("1056\n[244] %1 1151=#1 OK").arg(size));
            EXPECT_EQ(box(door), whenOpen) << direction << row;
            shut(door);
            EXPECT_EQ(box(door), whenShut) << direction << row;
            // The new size leaves the fittings where they were put.
            EXPECT_EQ(boxes(openAs<Board>(door)->GetHardWare()), fittings);
            open(door, angle);
            EXPECT_EQ(box(door), whenOpen) << direction << row;
        }
    }
}

TEST_F(HingedDoor, ACopyInACopiedCarcassNamesItsOwnSide) {
    hinged("");
    groupAll();
    // Only one board is picked, but through the group the whole carcass is copied, with the door
    // as its last entity.
    const AcDbObjectIdArray copies = added("COPY\n" + pick(upper) + "0,0\n3000,0");
    // The copied door must name the left side of its own carcass, the third entity of the copy,
    // and not that of the original.
    EXPECT_EQ(openAs<Board>(copies.back())->text, copies.at(2).handle());
    const AcDbObjectIdArray image = mirrorFurniture();
    EXPECT_EQ(openAs<Board>(image.at(4))->text, image.at(2).handle());
}

TEST_F(HingedDoor, TheFittingModuleLearnsHowItIsHungAndFindsItShut) {
    AcDbObjectId door = hinged("開向=右開 安裝方式=半掩門").at(0);
    open(door, "30");
    bool isDoor = false;
    // Start values that differ from the expected ones, so that a call that sets nothing would be
    // noticed.
    auto fixing = Kiv::DoorFixStyle::Inset;
    auto side = Kiv::DoorOpenStyle::Down;
    kiv_CheckDoor(left, isDoor, fixing);
    EXPECT_FALSE(isDoor || kiv_GetRotateDoorOpenDir(openAs<Board>(left).get(), side));
    // The door was opened by 30 degrees, and this call shuts it, as the box at the end shows.
    withAnswers("", [&] { kiv_CheckDoor(door, isDoor, fixing); });
    EXPECT_TRUE(isDoor && kiv_GetRotateDoorOpenDir(openAs<Board>(door).get(), side));
    EXPECT_EQ(fixing, Kiv::DoorFixStyle::HalfOverlay);
    EXPECT_EQ(side, Kiv::DoorOpenStyle::Right);
    EXPECT_EQ(box(door), kInset);
}

TEST_F(HingedDoor, AKitchenDoorHasRoundedUprightEdgesAndTurnsAboutItsFront) {
    AcDbObjectId door;
    const auto at = [this](double x, double y, double z) { return place * AcGePoint3d{x, y, z}; };
    withAnswers("", [&] {
        // Positions are handed over as points, also where they only give a direction from the
        // first one. The axis is given at a depth of 0, on the back of the board, which is 18
        // thick towards the front.
        door = kiv_MakeRotateBoard("廚柜門", 400, 700, 18, at(0, 0, 0), at(1, 0, 0), at(0, 0, 1),
                                   at(0, -1, 0), 1, at(400, 0, 0), at(400, 0, 1), {true, true, false, true});
    });
    const auto board = openAs<Board>(door);
    EXPECT_EQ(board->name, "廚柜門");
    EXPECT_EQ(stored(door, "Rotate_DoorBoard"), "Rotate_DoorBoard 2 2 0");
    ASSERT_EQ(board->sealEdge.segments.size(), 2u);
    // Corners count from 0 at the lower left, so the edges that begin at 1 and 3 are the upright
    // ones.
    EXPECT_EQ(board->sealEdge.segments[0].from, 1);
    EXPECT_EQ(board->sealEdge.segments[1].from, 3);
    open(door, "45");
    open(door, "45");
    // Turned about its front edge at (400, -18) and not about the line handed over: the thickness
    // goes from 400 - 18 = 382 to 400, the width from -18 - 400 = -418 to -18.
    EXPECT_EQ(box(door), "382,-418,0 400,-18,700");
}

TEST_F(HingedDoor, AListThatEndsEarlyIsNoDoor) {
    const AcDbObjectId door = hinged("門樣式=帶摳手帶玻璃").at(0);
    ResbufList list = AcDbObjectPointer<AcDbEntity>(door)->xData("KIV_FURPART");
    // Takes one entry at a time from the end, down to "Board", and each shortened list must be
    // refused. The loop relies on that entry being there, as it would otherwise run past the
    // front.
    while (list.back() != resbuf(XCode::Text, "Board")) {
        list.pop_back();
        AcDbObjectPointer<AcDbEntity>(door, AcDb::kForWrite)->setXData(list);
        EXPECT_FALSE(openAs<Board>(door)) << list.size();
    }
}

} // namespace
