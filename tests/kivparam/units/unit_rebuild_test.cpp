/*
 * Builds a parametric cabinet in the drawing and checks the boards, holes, fittings and groups
 * that come out. Each test alters the sample unit, lets Rebuild work out its expressions and looks
 * at the boards it hands back, in the order of their recipes. A recipe may stand on an earlier
 * one, and hardware schemes place fittings along an edge where two boards meet. Holes are compared
 * by the centres of their mouths, so the expected numbers can be derived from the sample's 600 x
 * 400 x 700.
 */
#include "kivadd/model/board/resize.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivparam/api/param_api.h"
#include "tests/kivparam/units/sample_unit.h"

namespace {

using Kind = tagParamUnitHw::HWTYPE;

const tagHwLabel kPin = {"擱板銷", "GB-05", "5x16"}, kHinge = {"鉸鏈", "JL-35", "35杯 110度"};

class UnitRebuild : public Installed {
protected:
    UnitRebuild() { unit.PlaceAt({}, {1, 0, 0}, {0, 1, 0}); }

    // Rebuild returns true even when boards or the whole unit are refused, so a failure shows in
    // the messages and in the boards that are absent.
    std::string build() {
        return withAnswers("", [&] { EXPECT_TRUE(unit.Rebuild(boards)); }).toStdString();
    }

    // Along the edge with which the shelf ends against the side: from the back (y = 400) to the front.
    void joinShelf(const std::vector<tagParamUnitHw>& fittings) {
        // Boards 2 and 1, from vertex 3 to vertex 0, measured from the start, on side 1. The sole
        // case has no condition and therefore holds.
        unit.hardwareSchemes = {{"層板", {2, 1}, 3, 0, false, 1, {{"通用", {}, fittings}}}};
    }
    ParamUnitHwFix& scheme() { return unit.hardwareSchemes.front(); }

    static Texts mouthsIn(AcDbObjectId board) {
        Texts mouths;
        for (const tagHole& hole : holesIn(board))
            mouths.push_back(coordinates(hole.centre).toStdString());
        return mouths;
    }

    static AcDbObjectIdArray groupsOf(AcDbObjectId entity) {
        AcDbObjectIdArray groups;
        kiv_GetOneObject_AllGroups(entity, groups);
        return groups;
    }
    static AcDbObjectId firstFittingOf(AcDbObjectId board) {
        return openAs<Board>(board)->GetHardWare().at(0);
    }

    // The 9 is the distance across the shelf's thickness: 100 + 9 gives the height 109 in the
    // expected holes.
    static tagParamUnitHw dowelAfter(double spacing) { return {Kind::Dowel, kDowel, spacing, {}, {}, {"9"}}; }
    // The stored 11 takes effect when rules are given but none holds. With an empty list the
    // fitting shares the length that the others leave.
    static tagParamUnitHw dowelBy(const std::vector<tagDistRule>& rules) {
        return {Kind::Dowel, kDowel, 11, "key", rules, {"9"}};
    }

    Param_Unit unit = sampleUnit();
    AcDbObjectIdArray boards;
};

TEST_F(UnitRebuild, BoardsStandInTheirThreeOrientationsAndOnOneAnother) {
    unit.boards[0].boardMats = {{{.name = "橡木"}}};
    unit.boards[0].edgeMats = {{{.name = "PVC"}, 3, 0}};
    unit.boards[0].sealEdge.segments[3].kind = 1;
    unit.boards[1].style = Kiv::Board_Style::FilletRect;
    unit.boards[1].styleData.filletRect.SetValue(5, 6, 7, 8);
    unit.boards[2].colour = 30;
    EXPECT_THAT(build(), Not(HasSubstr("message")));
    // The shelf is W-T = 582 wide from 18 on, and the door's thickness goes to negative y, in
    // front of the cabinet.
    ASSERT_THAT(cornersOfAll(boards),
                ElementsAre("0,0,0 18,400,700", "18,0,100 600,400,118", "0,-18,0 600,0,700"));
    const auto side = openAs<GeneralBoard>(boards[0]), shelf = openAs<GeneralBoard>(boards[1]);
    EXPECT_EQ(side->name + side->partNo + side->boardMats.at(0).name + side->edgeMats.at(0).name,
              "板1B1橡木PVC");
    EXPECT_TRUE(side->sealEdge.HaveSealEdge());
    EXPECT_EQ(shelf->styleData.filletRect.radius3, 7);
    EXPECT_EQ(shelf->colorIndex(), 130);
    EXPECT_EQ(openAs<Board>(boards[2])->colorIndex(), 30);

    // The edge that the material window marks as the front looks that way. A door has none.
    EXPECT_LT(side->face(unit.boards[0].outline().front)->out.y, 0);
    EXPECT_LT(shelf->face(unit.boards[1].outline().front)->out.y, 0);
    EXPECT_EQ(unit.boards[2].outline().front, 0);
}

TEST_F(UnitRebuild, ATurnedUnitTakesItsAxisAndFittingsAlongWhateverTheUsersSystem) {
    unit.boards[2].motion = Kiv::MobileStyle::Turns;
    unit.boards[2].axis1 = {"0", "0", "T"}, unit.boards[2].axis2 = {"0", "H", "T"};
    joinShelf({dowelAfter(50)});
    setParam(unit.parameters, "w", 800);
    // Local x runs along world y and local y along negative world x, so a point x,y,z lands at
    // 1000-y, 2000+x, 50+z. The hole 18,350,109 thus becomes 650,2018,159. The axis of length 5
    // must not stretch anything.
    unit.PlaceAt({1000, 2000, 50}, {0, 5, 0}, {-1, 0, 0});
    run("UCS\n3\n7,8,9\n@0,1\n@0,0,1");
    build();
    ASSERT_THAT(cornersOfAll(boards), ElementsAre("600,2000,50 1000,2018,750", "600,2018,150 1000,2800,168",
                                                  "1000,2000,50 1018,2800,750"));
    const auto door = openAs<GeneralBoard>(boards[2]);
    EXPECT_EQ(door->mobileStyle, Kiv::MobileStyle::Turns);
    EXPECT_EQ(coordinates(door->axis1) + ' ' + coordinates(door->axis2), "1018,2000,50 1018,2000,750");
    EXPECT_THAT(mouthsIn(boards[0]), ElementsAre("650,2018,159"));
    run("U");
    EXPECT_FALSE(openAs<Board>(boards[0]));
}

TEST_F(UnitRebuild, ABoardThatCantBeBuiltCostsOnlyItselfAndThoseWithoutABase) {
    // The last member lists the part numbers that remain. A base must come earlier in the list, so
    // base 3 fails for the shelf. A side without a place takes the shelf with it; one that merely
    // lacks a size doesn't. An empty message matches any output. A bad axis costs the board its
    // motion, not its existence.
    const struct {
        std::function<void(std::vector<Param_Board>&)> spoil;
        std::string message, built;
    } cases[] = {
        {[](auto& b) { b[1].width = "D+X"; }, "表達式D+X中含有無效參數X", "B1B3"},
        {[](auto& b) { b[1].basePoint.z = ""; }, "", "B1B3"},
        {[](auto& b) { b[1].baseBoard = 3; }, "板的基准板沒有生成,當前板也無法生成!", "B1B3"},
        {[](auto& b) { b[0].basePoint.x = "X"; }, "板的基准板沒有生成,當前板也無法生成!", "B3"},
        {[](auto& b) { b[0].length = "D/0"; }, "無法生成", "B2B3"}, // the side has a place, though no size
        {[](auto& b) { b[1].length = "T-W"; }, "無法生成", "B1B3"},
        {[](auto& b) { b[1].length = "1000000*1000000*1000000*1000000"; }, "無法生成", "B1B3"},
        {[](auto& b) { b[1].basePoint.z = "1000000*1000000"; }, "無法生成", "B1B3"},
        {[](auto& b) { b[2].motion = Kiv::MobileStyle::Slides, b[2].axis1.x = "X"; }, "無效參數X", "B1B2B3"},
    };
    for (const auto& [spoil, message, built] : cases) {
        unit = sampleUnit();
        spoil(unit.boards);
        EXPECT_THAT(build(), HasSubstr(message));
        QString codes;
        for (AcDbObjectId id : boards) {
            const auto board = openAs<Board>(id);
            codes += board->partNo;
            EXPECT_EQ(board->mobileStyle, Kiv::MobileStyle::Fixed);
        }
        EXPECT_EQ(codes.toStdString(), built);
    }
}

TEST_F(UnitRebuild, AUnitWhoseAxesSpanNoPlaneIsRefused) {
    unit.PlaceAt({}, {1, 0, 0}, {-1, 0, 0});
    EXPECT_THAT(build(), HasSubstr("無法生成 小柜"));
    EXPECT_THAT(boards, IsEmpty());
}

TEST_F(UnitRebuild, OfTwoBoardsWithOneSerialTheFirstCounts) {
    // The second board 1 stands at x = 600; a shelf resting on it would begin at 618 and not at
    // 18.
    unit.boards.insert(unit.boards.begin() + 1,
                       recipe(1, Param_Board::LikeSide, {"D", "H", "T"}, 0, {"W", "0", "0"}));
    unit.boards[1].name = "右";
    joinShelf({dowelAfter(50)});
    build();
    EXPECT_EQ(cornersOf(boards.at(2)), "18,0,100 600,400,118");
    EXPECT_THAT(mouthsIn(boards[0]), ElementsAre("18,350,109"));

    QString name, code;
    EXPECT_TRUE(Param_Unit::GetBoardNameBySerial(unit, 1, name, code));
    EXPECT_EQ(name, "板1");
    // The serials of the first "count" boards, each once, after a 0: two boards with serial 1 give
    // 0,1. A count outside the list gives 0 alone.
    const std::pair<int, std::vector<int>> bases[] = {{2, {0, 1}}, {4, {0, 1, 2, 3}}, {5, {0}}, {-1, {0}}};
    for (std::vector<int> serials; const auto& [count, expected] : bases) {
        unit.GetSerialNoArray(count, serials);
        EXPECT_EQ(serials, expected);
    }
}

TEST_F(UnitRebuild, TheAssemblyRecordsOfTheFirstCaseThatHoldsReachTheFirstBoardBuilt) {
    const std::vector<tagParamUnitAsse> wide = {{"腳", "J1", "100", 2.5, 4, "個", "注", -5}, {"桿"}};
    // W is 600, so "<" 600 fails and the case without conditions is taken.
    unit.assemblyCases = {{"窄", {{"W", "<", 600}}, {{"不要"}}}, {"其它", {}, wide}};
    // Without thickness the side isn't built, which makes the shelf the first board and the bearer
    // of the records.
    unit.boards[0].thickness = "0";
    build();
    ASSERT_EQ(boards.size(), 2u);
    std::vector<tagParamUnitAsse> records;
    kiv_GetUnitAsseByBoardId(boards[0], records);
    EXPECT_EQ(records, wide);
    EXPECT_EQ(openAs<Board>(boards[0])->colorIndex(), 1);
    EXPECT_THAT(
        run("LIST\n$1").toStdString(),
        HasSubstr("data ParamUnitAsse\n    1070 1\n    1070 2\n    1000 腳\n    1000 J1\n    1000 100\n"
                  "    1040 2.5\n    1070 4\n    1000 個\n    1000 注\n    1070 -5\n"));
    kiv_GetUnitAsseByBoardId(boards[1], records);
    EXPECT_THAT(records, IsEmpty());
    EXPECT_EQ(openAs<Board>(boards[1])->colorIndex(), 130);
}

TEST_F(UnitRebuild, SpacingsAreStoredWorkedOutByRulesOrShared) {
    // FixL is the edge's length, 400. Three sharing dowels get 400 / 3 = 133.33 each; between a 50
    // and a 60 the share is 400 - 50 - 60 = 290, which leads from 350 to 60.
    const tagParamUnitHw sharing = dowelBy({});
    // Fails because 400 isn't greater than 400. Followed by FixL/4+T it gives way to 118 and a
    // hole at 282; alone it leaves the stored 11, hence 339. A rule with an unknown name gives no
    // distance, and the second hole stays at 350.
    const tagDistRule never = {{{"FixL", ">", 400}}, "1"};
    const struct {
        std::vector<tagParamUnitHw> row;
        bool fromEnd;
        Texts mouths;
        std::string message;
    } cases[] = {
        {{dowelAfter(50), dowelAfter(32)}, false, {"18,350,109", "18,318,109"}},
        {{sharing, sharing, sharing}, false, {"18,266.67,109", "18,133.33,109", "18,0,109"}},
        {{sharing, sharing, sharing}, true, {"18,133.33,109", "18,266.67,109", "18,400,109"}},
        // A kind that places nothing still takes its room.
        {{dowelAfter(50), sharing, {Kind::DrawerSlide, {}, 60}}, false, {"18,350,109", "18,60,109"}},
        {{dowelBy({never, {{}, "FixL/4+T"}})}, false, {"18,282,109"}},
        {{dowelAfter(50), dowelBy({{{}, "X"}})}, false, {"18,350,109", "18,350,109"}, "無效參數X"},
        {{dowelAfter(50), dowelBy({never})},
         false,
         {"18,350,109", "18,339,109"},
         "布置方案為:層板,尺寸方案為:通用 的第2個五金件:圓榫 "},
        {{{Kind::Dowel, {"圓榫", "沒有", ""}, 20}, dowelAfter(30)}, false, {"18,350,109"}},
    };
    for (const auto& [row, fromEnd, mouths, message] : cases) {
        joinShelf(row);
        scheme().fromEnd = fromEnd;
        EXPECT_THAT(build(), HasSubstr(message));
        EXPECT_EQ(mouthsIn(boards.at(0)), mouths);
        // What the rules work out mustn't be written back into the recipe.
        EXPECT_EQ(scheme().cases[0].fittings.back().spacing, row.back().spacing);
    }
}

// 50 from both ends and one in the middle, on a shelf that gets 100 deeper.
TEST_F(UnitRebuild, ARowFollowsItsExpressionsWhenItsBoardsGetAnotherSize) {
    // 400/2-50 = 150 gives 350, 200 and 50; at a depth of 500 the same expression gives 200, hence
    // 450, 250 and 50.
    const tagParamUnitHw byHalf = dowelBy({{{}, "FixL/2-50"}});
    joinShelf({dowelAfter(50), byHalf, byHalf});
    build();
    EXPECT_THAT(mouthsIn(boards.at(0)), ElementsAre("18,350,109", "18,200,109", "18,50,109"));
    withAnswers("", [&] {
        // The depth is the length of the side but the width of the shelf, and both have to grow.
        for (const auto& [number, sizeOf] : {std::pair(0, &lengthOf), {1, &widthOf}}) {
            const auto board = openAs<Board>(boards[number]);
            Resize deeper = sizeOf(*board);
            deeper.wanted = 500;
            deeper.atOrigin = 0;
            rebuildWith(*board, {deeper});
        }
    });
    run("UpdateHw");
    EXPECT_THAT(mouthsIn(boards[0]), ElementsAre("18,450,109", "18,250,109", "18,50,109"));
}

TEST_F(UnitRebuild, TheCaseFollowsTheEdgeAndDowelsRunInLineWithConnectors) {
    joinShelf({dowelAfter(50), {Kind::BiasConnector, kEccentric, 32}});
    // The first case that holds is used, so this one has to precede the unconditional one. At an
    // edge of 250 it applies and gives 250 - 100 = 150.
    scheme().cases.insert(scheme().cases.begin(), {"淺", {{"fixl", "<", 300}}, {dowelAfter(100)}});
    build();
    // Beside a connector the dowels leave their own 9 and take the connector's line, at 110 here
    // and at 108 on the other side.
    EXPECT_THAT(mouthsIn(boards[0]), testing::UnorderedElementsAre("18,350,110", "18,318,110"));
    EXPECT_EQ(groupsOf(firstFittingOf(boards[0])), groupsOf(boards[1]));
    scheme().side = 0;
    build();
    EXPECT_THAT(mouthsIn(boards[0]), testing::UnorderedElementsAre("18,350,108", "18,318,108"));
    setParam(unit.parameters, "D", 250);
    build();
    EXPECT_THAT(mouthsIn(boards[0]), ElementsAre("18,150,109"));
}

TEST_F(UnitRebuild, ShelfPinsAndHingesBelongToTheSecondBoard) {
    // The position texts of a pin are read as pins above, pins below and the step, 32 if absent:
    // "1" adds 129.5 to 97.5, and "0", "1", "50" adds 47.5.
    joinShelf({{Kind::ShelfDowel, kPin, 37},
               {Kind::ShelfDowel, kPin, 100, {}, {}, {"1"}},
               {Kind::ShelfDowel, kPin, 100, {}, {}, {"0", "1", "50"}}});
    unit.hardwareSchemes.push_back({"門", {3, 1}, 3, 0, false, 0, {{"", {}, {{Kind::Hinge, kHinge, 100}}}}});
    build();
    EXPECT_THAT(mouthsIn(boards[0]),
                ElementsAre("18,363,97.5", "18,263,97.5", "18,263,129.5", "18,163,47.5", "18,163,97.5"));
    EXPECT_THAT(mouthsIn(boards[2]), ElementsAre("21.5,0,600"));
    EXPECT_EQ(groupsOf(firstFittingOf(boards[1])), groupsOf(boards[0]));
    EXPECT_EQ(groupsOf(firstFittingOf(boards[2])), groupsOf(boards[0]));

    // At a right side the edge runs upwards, and so does the distance.
    unit.boards[0].basePoint.x = "W-T";
    unit.hardwareSchemes = {{"門", {3, 1}, 1, 2, false, 0, {{"", {}, {{Kind::Hinge, kHinge, 100}}}}}};
    build();
    EXPECT_THAT(mouthsIn(boards[2]), ElementsAre("578.5,0,100"));
}

TEST_F(UnitRebuild, ASchemeWithoutItsEdgeOrItsTwoBoardsPlacesNothing) {
    const struct {
        std::vector<int> serials;
        int start, end;
        bool keepsOwnFixL;
    } cases[] = {{{2, 1}, 3, 5, true},
                 {{2, 1}, -1, 0, true},
                 {{8, 9}, 3, 0, true},
                 {{2, 9}, 3, 0, false},
                 {{2, 1, 3}, 3, 0, false}};
    for (const auto& [serials, start, end, keepsOwnFixL] : cases) {
        unit = sampleUnit();
        // A scheme uses the name FixL itself: once the edge can be measured, as in the last two
        // cases, the unit's own fixl is gone afterwards and four parameters remain.
        unit.parameters.push_back({"fixl", 1});
        joinShelf({dowelAfter(50)});
        scheme().boards = serials, scheme().startVertex = start, scheme().endVertex = end;
        build();
        EXPECT_THAT(mouthsIn(boards[1]), IsEmpty());
        EXPECT_EQ(unit.parameters.size(), keepsOwnFixL ? 5u : 4u);
    }
}

TEST_F(UnitRebuild, AGroupedUnitMovesWithFittingsOfEveryKindAndItsOpenDoorShutsAtTheNewPlace) {
    joinShelf({{Kind::ShelfDowel, kPin, 37}, dowelAfter(50), {Kind::BiasConnector, kEccentric, 32}});
    unit.hardwareSchemes.push_back({"門", {3, 1}, 3, 0, false, 0, {{"", {}, {{Kind::Hinge, kHinge, 100}}}}});
    unit.boards[2].motion = Kiv::MobileStyle::Turns;
    unit.boards[2].axis1 = {"0", "H", "0"}, unit.boards[2].axis2 = {"0", "0", "0"};
    unit.grouping = true;
    const auto parts = [&] {
        AcDbObjectIdArray all = openAs<Board>(boards.at(1))->GetHardWare();
        all.push_back(firstFittingOf(boards.at(2)));
        all.insert(all.end(), boards.begin(), boards.end());
        return cornersOfAll(all);
    };
    unit.PlaceAt({1000, 0, 0}, {1, 0, 0}, {0, 1, 0});
    build();
    const Texts builtThere = parts();
    ASSERT_EQ(builtThere.size(), 7u);
    run("ERASE\nall");

    unit.PlaceAt({}, {1, 0, 0}, {0, 1, 0});
    build();
    // The door's axis points downwards, and a turn of 90 about it swings the door to negative y.
    run("openBd\n$3\n90\n<enter>");
    EXPECT_EQ(cornersOf(boards[2]), "-18,-600,0 0,0,700");
    // Only the door is picked; the group takes the other parts along, and closing must use the
    // axis as moved with them.
    run("MOVE\n$3\n0,0,0\n1000,0,0\nResotreAll");
    EXPECT_EQ(parts(), builtThere);
}

TEST_F(UnitRebuild, AGroupedUnitHandsOverItsPartsAndItsAxis) {
    // Static, because a lambda without captures can't reach an ordinary local variable of the
    // test.
    static QString handed;
    kiv_cbrMakeUnit([](const AcDbObjectIdArray& parts, const AcGePoint3d& from, const AcGePoint3d& to,
                       Kiv::MobileStyle motion) {
        handed = QString("%1 parts, motion %2 ").arg(parts.size()).arg(int(motion)) + coordinates(from) +
                 ' ' + coordinates(to);
    });
    unit.PlaceAt({1000, 0, 0}, {0, 1, 0}, {-1, 0, 0});
    unit.motion = Kiv::MobileStyle::Slides;
    unit.axis1 = {"0", "0", "T"}, unit.axis2 = {"0", "-D", "T"};
    build();
    EXPECT_EQ(handed, "");
    unit.grouping = true;
    build();
    EXPECT_EQ(handed, "3 parts, motion 2 1000,0,18 1400,0,18");
    // An axis of no length has no direction, so the unit is handed over with motion 0 and zero
    // points.
    unit.axis2 = unit.axis1;
    build();
    EXPECT_EQ(handed, "3 parts, motion 0 0,0,0 0,0,0");
}

} // namespace
