/*
 * Drives the commands for doors of glass in a frame through scripted dialog answers and picks, and
 * checks the drawing that results. The fixture's builder returns the door's entities in a fixed
 * order: the key entity, the left, right, upper and lower pieces, the panes from the top down,
 * then the cross rails. The list of boxes leaves the key entity out, so an index there is one less
 * than the entity's. Boxes are read in the coordinates of `place`, which changes for a turned or
 * mirrored carcass. Dialog answers are kept from one door to the next within a test.
 */
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/hooks.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/frame_door_dialogs.h"
#include "tests/kivedit/carcass/doors/doorway.h"

namespace {

class FramedDoor : public Doorway {
protected:
    // 800 x 1000, flush with the front; the answers are for its style dialog.
    AcDbObjectIdArray framed(const QString& style, const QString& door = {}) {
        // A cover of 0 instead of the usual -1 takes away the gap of 1 at the four sides, so the
        // door reaches from 18 to 818 and from 18 to 1018. What `door` holds is answered in the
        // door dialog, before 1036 leads on to the style.
        return hinged("左掩=0 右掩=0 上掩=0 下掩=0 門樣式=玻璃框架門 " + door + " 1036\n[1564] " + style +
                      " OK\n[138]");
    }
    // The group comes back through the argument; the answer of kiv_IsFrameDoor is not looked at
    // here.
    static AcDbObjectId groupOf(AcDbObjectId member) {
        AcDbObjectId group;
        AcGeVector3d direction;
        kiv_IsFrameDoor(member, false, group, direction);
        return group;
    }
    static AcDbObjectIdArray membersWith(AcDbObjectId member) {
        return AcDbObjectPointer<AcDbGroup>(groupOf(member))->entities();
    }
    // Reads the design back from the drawing and not from an object kept since the door was built,
    // so the stored list is tested too. A failed ASSERT_TRUE leaves just the lambda: the change
    // and Rebuild are skipped then, but the test goes on.
    static void rebuild(AcDbObjectId member, const std::function<void(FrameDoorData&)>& change) {
        withAnswers("", [&] {
            FrameDoor door;
            ASSERT_TRUE(door.FromObjectId(groupOf(member)));
            change(door.design);
            EXPECT_TRUE(door.Rebuild());
        });
    }
};

TEST_F(FramedDoor, TheJointSaysWhichPiecesRunThrough) {
    // The glass goes 6 into the pieces around it: they leave 68 to 748 and 88 to 978 open, so the
    // pane reaches from 62 to 754 and from 82 to 984. It is the same for the three joints, as the
    // widths typed for the first door are kept.
    const char* const pane = "62,6,82 754,12,984";
    EXPECT_THAT(boxes(framed("1212=50 1215=70 1213=40 1214=70")),
                ElementsAre("18,0,18 68,18,1018", "748,0,18 818,18,1018", "68,0,978 748,18,1018",
                            "68,0,18 748,18,88", pane));
    EXPECT_THAT(boxes(framed("1211=#2")), ElementsAre("18,0,88 68,18,978", "748,0,88 818,18,978",
                                                      "18,0,978 818,18,1018", "18,0,18 818,18,88", pane));
    const AcDbObjectIdArray mitred = framed("1211=#3");
    EXPECT_THAT(boxes(mitred), ElementsAre("18,0,18 68,18,1018", "748,0,18 818,18,1018",
                                           "18,0,978 818,18,1018", "18,0,18 818,18,88", pane));
    EXPECT_EQ(membersWith(mitred[0]), mitred); // no outline stays behind
    // The boxes of mitred pieces overlap in the corners and do not tell whether these are cut. The
    // volumes do: together they must fill 800 x 1000 less the opening of 680 x 890 exactly once.
    double volume = 0;
    for (size_t piece = 1; piece <= 4; ++piece)
        volume += AcDbObjectPointer<AcDb3dSolid>(kiv_RetrieveBlock(mitred[piece]).front())->volume();
    EXPECT_NEAR(volume, (800 * 1000 - 680 * 890) * kThick, 1e-3);
    expectNothingLeftOver();
}

TEST_F(FramedDoor, CrossRailsDivideTheGlassOrLieOnIt) {
    // Drops the four frame pieces, leaving the panes and after them the rails.
    const auto filling = [this](const QString& style) {
        const std::vector<std::string> all = boxes(framed(style));
        return std::vector(all.begin() + 4, all.end());
    };
    // The frame leaves 880 of height open. Two rails of 50 leave 780, or 260 for each of three
    // panes: the upper one shows from 698 to 958 and, going 6 into its neighbours, reaches from
    // 692 to 964.
    EXPECT_THAT(filling("1020\n[487] 1118=2 OK\n[1564]"),
                ElementsAre("72,6,692 764,12,964", "72,6,382 764,12,654", "72,6,72 764,12,344",
                            "78,0,648 758,18,698", "78,0,338 758,18,388"));
    // The single rail is 30 wide and lies 200 below the upper piece: 958 - 200 = 758. The glass
    // now goes in by 1 at the left, 2 at the right, 3 above and 4 below, hence 78 - 1 = 77 and 758
    // + 2 = 760.
    EXPECT_THAT(filling("1020\n[487] 1118=1 1048=off 1229=200 1228=30 OK\n[1564] 1019\n"
                        "[477] 1036=off 1099=2 1035=off 1122=1 1181=2 1124=3 1123=4 OK\n[1564]"),
                ElementsAre("77,9.5,754 760,15.5,961", "77,9.5,74 760,15.5,731", "78,0,728 758,18,758"));
    // With 1231 on, the glass is one pane and the rail lies in front of it, from 0 to 11 in depth
    // while the pane begins at 11.5. The other values are still those of the door before.
    EXPECT_THAT(filling("1019\n[477] 1231=on OK\n[1564]"),
                ElementsAre("77,11.5,74 760,17.5,961", "78,0,728 758,11,758"));
}

TEST_F(FramedDoor, ItsMembersHaveTheirNamesAndPanesKnowTheirNeighbours) {
    const AcDbObjectIdArray door = framed("1217=22 1020\n[487] 1118=1 OK\n[1564]");
    QStringList members;
    for (AcDbObjectId id : door) {
        if (const auto board = openAs<Board>(id)) {
            members << board->name + board->Layer() + QString::number(board->colorIndex());
            EXPECT_EQ(board->upperHandle, door[0].handle());
        }
    }
    EXPECT_EQ(members.join(' '),
              "左邊框門板2 右邊框門板2 上邊框門板2 下邊框門板2 玻璃玻璃7 玻璃玻璃7 橫擋門板2");
    // Neighbours are listed left, right, above, below. For the upper pane the rail, door[7], is
    // the one below; for the lower pane it is the one above.
    EXPECT_THAT(openAs<Board>(door[5])->normalInterfereBds, ElementsAre(door[1], door[2], door[3], door[7]));
    EXPECT_THAT(openAs<Board>(door[6])->normalInterfereBds, ElementsAre(door[1], door[2], door[7], door[4]));
    // Just the upper piece was given 22, yet the thickness behind 800 x 1000 is 22 too: it goes by
    // the thickest piece.
    EXPECT_EQ(
        stored(door[0], "FrameDoor"),
        "FrameDoor 2 0 800 1000 22 60 60 60 60 18 18 22 18 0 1 1 1 1 50 1 415 1 7.5 6 1 0.5 1 6 6 6 6 0 0");
}

TEST_F(FramedDoor, TheSecondLeafHasLeftAndRightExchanged) {
    AcDbObjectIdArray all = framed("1212=40 1216=20 1019\n[477] 1122=8 OK\n[1564]", "開向=雙開");
    all.push_back(left);
    std::vector<FrameDoorData> doors;
    // Takes the members of frame doors out of the list it is given and leaves the rest, here the
    // carcass side.
    kiv_GetFrameDoorData(all, doors);
    EXPECT_THAT(all, ElementsAre(left));
    ASSERT_EQ(doors.size(), 2u);
    const FrameDoorData& second = doors[1];
    // The gap of 2 between the leaves is taken off first: (800 - 2) / 2 = 399 for each, so the
    // second begins at 18 + 399 + 2 = 419.
    EXPECT_EQ(text(place.inverse() * second.frame.p0), "419,18,18");
    EXPECT_THAT(
        (std::array{second.frame.L, second.widths.right, second.thicknesses.right, second.glass.embeds.left}),
        ElementsAre(399, 40, 20, 8));
    // One undo takes both leaves away, back to the four boards of the carcass.
    run("U");
    EXPECT_EQ(drawing().entities().size(), 4u);
}

TEST_F(FramedDoor, OneThatFailsHalfwayGetsNoSecondLeafAndIsUndoneAsOne) {
    // A leaf is 399 wide, too little for sides of 300 + 300 with glass between them. As the rails
    // run through here, the four pieces themselves can still be made, and it is the pane that
    // fails.
    EXPECT_EQ(boxes(framed("1211=#2 1212=300 1215=300", "開向=雙開")).size(), 4u);
    EXPECT_THAT(said, HasSubstr("無法生成 玻璃"));
    run("U");
    EXPECT_EQ(drawing().entities().size(), 4u);
}

TEST_F(FramedDoor, ItSwingsWithItsFittingsAndComesBackAlsoAsAMirrorImage) {
    AcDbObjectIdArray door = framed("1211=#3 1212=80 1020\n[487] 1118=1 OK\n[1564]");
    std::ranges::copy(added("HingeFix\n" + pick(door[1]) + pick(left) +
                            "<enter>\n<enter>\n<enter>\nHandleFix\n" + pick(door[2]) +
                            "30\n<enter>\n<enter>"),
                      std::back_inserter(door));
    const std::vector<std::string> whenShut = boxes(door);
    // Seven boxes of the door (four pieces, two panes, a rail), two hinges and a handle.
    ASSERT_EQ(whenShut.size(), 10u);
    groupAll();
    // Any member moves the whole door, and the angles add up: -60 and -30 make the -90 by which
    // `place` is turned below.
    open(door[5], "-60");
    open(door[2], "-30");
    // Looking from a carcass turned about the hinges as far as the door, everything must seem
    // shut.
    const AcGeMatrix3d carcass =
        std::exchange(place, place * AcGeMatrix3d::rotation(-kPi / 2, kZ, {18, 0, 0}));
    EXPECT_EQ(boxes(door), whenShut);
    place = carcass;

    AcDbObjectIdArray image = mirrorFurniture();
    // Without the four carcass boards the images have the same indices as the entities in `door`.
    image.erase(image.begin(), image.begin() + 4);
    open(image[1], "10");
    shut(image[1]);
    EXPECT_EQ(boxes(image), whenShut);
    AcDbObjectId group;
    AcGeVector3d front;
    EXPECT_TRUE(kiv_IsFrameDoor(image[3], true, group, front));
    EXPECT_TRUE(front.isCodirectionalTo(place * -kY));
    expectNothingLeftOver();

    open(image[1], "90");
    // Rebuilt while it stands open, the door must still find its way back, fittings included.
    rebuild(image[1], [](FrameDoorData&) {});
    shut(image[1]);
    EXPECT_EQ(boxes(image), whenShut);
}

TEST_F(FramedDoor, AFlapIsShutForTheFittingModuleWhichGetsThePieceAtTheHinges) {
    framed("", "開向=下翻 安裝方式=半掩門");
    saveAndOpen();
    // The ids from before the drawing was saved are not used again; the door is found through its
    // last entity.
    const AcDbObjectIdArray door = membersWith(drawing().lastEntity());
    open(door[5], "90");
    // The upper piece lies 940 to 1000 above the hinges at the lower front edge. Swung down by 90
    // degrees, these heights become depths in front of the carcass.
    EXPECT_EQ(box(door[3]), "78,-1000,18 758,-940,36");
    // The pane is handed in. The call exchanges it for the lower piece, where a flap that opens
    // downwards has its hinges, and shuts the door.
    AcDbObjectId entity = door[5];
    bool isDoor = false;
    auto fixing = Kiv::DoorFixStyle::Inset;
    withAnswers("", [&] { kiv_CheckDoor(entity, isDoor, fixing); });
    EXPECT_TRUE(isDoor && entity == door[4] && fixing == Kiv::DoorFixStyle::HalfOverlay);
    EXPECT_EQ(box(door[3]), "78,0,958 758,18,1018");
}

// The user moves the pieces one by one when the carcass has got another size.
TEST_F(FramedDoor, ItTurnsAboutThePieceAtItsHingesWhereverThatIsNow) {
    // The left piece, moved by -100, lies from -82 to -22 and turns about its outer front edge at
    // -82, so its width of 60 goes to the front. In the third case the right piece is pushed past
    // the middle of the door, to 108 to 168, and must still turn about its right edge.
    const struct {
        const char* direction;
        int angle;
        size_t piece;
        AcGeVector3d way;
        const char *shut, *open;
    } cases[] = {
        {"左開", -90, 1, -kX * 100, "-82,0,18 -22,18,1018", "-82,-60,18 -64,0,1018"},
        {"右開", 90, 2, kX * 100, "858,0,18 918,18,1018", "900,-60,18 918,0,1018"},
        {"右開", 90, 2, -kX * 650, "108,0,18 168,18,1018", "150,-60,18 168,0,1018"},
        {"上翻", -90, 3, kZ * 100, "78,0,1058 758,18,1118", "78,-60,1100 758,0,1118"},
        {"下翻", 90, 4, -kZ * 100, "78,0,-82 758,18,-22", "78,-60,-82 758,0,-64"},
    };
    std::vector<size_t> places;
    for (const auto& at : cases) {
        // The piece's place in the drawing is kept rather than its id, since it also serves for
        // the images and after saving. The key entity takes the first place, so `piece` counts
        // from it.
        places.push_back(drawing().entities().size() + at.piece);
        framed("", QString("開向=") + at.direction);
    }
    const AcGeMatrix3d original = place;
    const size_t images = drawing().entities().size();
    mirrorFurniture();
    saveAndOpen();
    const auto expectAll = [&](size_t first, int hand) {
        for (size_t i = 0; i < std::size(cases); ++i) {
            const AcDbObjectId piece = drawing().entities().at(first + places[i]);
            withAnswers("",
                        [&] { kiv_TransformById(piece, AcGeMatrix3d::translation(place * cases[i].way)); });
            EXPECT_EQ(box(piece), cases[i].shut) << i;
            // The second round shows that shutting leaves the axis fit for opening again.
            for (int times = 0; times < 2; ++times) {
                open(piece, QString::number(hand * cases[i].angle));
                EXPECT_EQ(box(piece), cases[i].open) << i;
                shut(piece);
                EXPECT_EQ(box(piece), cases[i].shut) << i;
            }
        }
    };
    // The images come first, while `place` still belongs to them.
    expectAll(images, -1);
    place = original;
    expectAll(0, 1);
}

TEST_F(FramedDoor, HingesGoIntoTheFrameThoughTheGlassIsPicked) {
    const AcDbObjectIdArray door = framed("", "開向=右開");
    // The door has to be shut before it takes its hinges: they are found 100 from its ends, at
    // 1018 - 100 and 18 + 100, in the side piece and not in the glass.
    open(door[5], "100");
    EXPECT_THAT(boxes(added("HingeFix\n" + pick(door[5]) + pick(right) + "<enter>\n<enter>\n<enter>")),
                ElementsAre(testing::StartsWith("818,18,918 "), testing::StartsWith("818,18,118 ")));
    expectNothingLeftOver();
}

TEST_F(FramedDoor, ACancelledStyleIsNotBuiltButOfferedAgain) {
    const QString cancelled = "門樣式=玻璃框架門 1036\n[1564] 1020\n[487] 1118=1 OK\n[1564] Cancel\n[138]";
    // Five boxes are a frame with one pane, without the rail that was typed. The second door opens
    // the style dialog again and confirms it unchanged: the rail is there, with a second pane.
    EXPECT_EQ(boxes(hinged(cancelled)).size(), 5u);
    EXPECT_EQ(boxes(hinged(cancelled + " 1036\n[1564] OK\n[138]")).size(), 7u);
}

TEST_F(FramedDoor, RebuildingLeavesNothingDouble) {
    const AcDbObjectId key = framed("1020\n[487] 1118=1 OK\n[1564]").at(0);
    const AcDbObjectId furniture = groupAll();
    const size_t entities = drawing().entities().size();
    // A rail brings itself and one more pane, and more than three are not made, so 9 gives 5 + 2 *
    // 3 = 11 boxes. The last value is the first one again, to compare the number of entities.
    for (const int rails : {1, 9, 0, 1}) {
        rebuild(key, [&](FrameDoorData& design) { design.rails.count = rails; });
        EXPECT_EQ(boxes(membersWith(key)).size(), 5u + 2 * std::min(rails, 3));
        EXPECT_EQ(membersWith(key).size() + 4, drawing().entities().size());
        EXPECT_EQ(AcDbObjectPointer<AcDbGroup>(furniture)->entities().size(), drawing().entities().size());
    }
    EXPECT_EQ(drawing().entities().size(), entities);
    EXPECT_EQ(drawing().groupsOf(key).size(), 2u);
}

TEST_F(FramedDoor, OlderAndForeignListsAreRead) {
    // A count of 40 from the settings is cut down to three rails: four pieces, four panes and
    // three rails.
    kiv_W("CRotDoorStyle3Dlg", "Style3Dlg.m_DivideNum", 40);
    const AcDbObjectId key = framed("1216=25").at(0);
    EXPECT_EQ(boxes(membersWith(key)).size(), 11u);

    // Without version and thicknesses, and with five rails
    ResbufList list = AcDbObjectPointer<AcDbEntity>(key)->xData("KIV_FURPART");
    // Counts from the name of the list. The edits go from the back to the front, so that the
    // places still to be changed do not shift.
    const auto at = [&](int place) {
        return std::ranges::find(list, resbuf(XCode::Text, "FrameDoor")) + place;
    };
    *at(25) = {XCode::Short, 5};
    list.insert(at(28), 2, {XCode::Distance, 10.0});
    list.erase(at(10), at(14));
    list.erase(at(1));
    FrameDoor door;
    AcDbObjectPointer<AcDbEntity>(key, AcDb::kForWrite)->setXData(list);
    ASSERT_TRUE(door.FromObjectId(groupOf(key)));
    // Only the left piece was made 25 thick; without thicknesses of their own the pieces take that
    // of the whole door.
    EXPECT_EQ(door.design.thicknesses.bottom, 25);
    EXPECT_EQ(door.design.rails.count, 3);
    EXPECT_EQ(door.design.glass.thickness, 6);

    // With one of its pieces gone, the group is no longer read as a door.
    drawing().erase(door.pieces[1]);
    EXPECT_FALSE(door.FromObjectId(groupOf(key)));
}

TEST_F(FramedDoor, TheFittingsDialogOffersTheKindThatSuitsTheJoint) {
    // Both dialogs run in one script, but only the first is given a rod length, and each must
    // offer its own fitting.
    CFrameDoorHwDlg straight({}, FrameJoint::RailsThrough), angled({}, FrameJoint::Mitred);
    const QString shown = withAnswers("[478] 1178? 1036=off 1127=30 OK\n[478] OK", [&] {
        straight.exec();
        angled.exec();
    });
    EXPECT_THAT(shown.toStdString(), HasSubstr("連接杆在左右邊框中的長度"));
    EXPECT_EQ(straight.fittings.rodLength, 30);
    EXPECT_NE(straight.fittings.item.m_partno, angled.fittings.item.m_partno);
}

} // namespace
