#include "kivadd/model/board/resize.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/system_parameters.h"
#include "kivhardware/connectors/bias_line.h"
#include "kivhardware/model/drawing_fittings.h"
#include "tests/kivhardware/connectors/fitted_boards.h"

TEST_F(FittedBoards, AnEccentricDrillsHousingAndBoltFromTheChosenFace) {
    const struct {
        bool side, middle;
        const char *housing, *bolt, *inSide, *extents;
    } cases[] = {
        {true, false, "2 at 566,50,18 to 0,0,-1 15x12.5", "1 at 600,50,10 to -1,0,0 8x34",
         "1 at 600,50,10 to 1,0,0 10x11", "558.5,42.5,5.5 611,57.5,18"},
        {false, false, "2 at 566,50,0 to 0,0,1 15x12.5", "1 at 600,50,8 to -1,0,0 8x34",
         "1 at 600,50,8 to 1,0,0 10x11", "558.5,42.5,0 611,57.5,12.5"},
        {false, true, "2 at 566,50,0 to 0,0,1 15x13.5", "1 at 600,50,9 to -1,0,0 8x34",
         "1 at 600,50,9 to 1,0,0 10x11", "558.5,42.5,0 611,57.5,13.5"},
    };
    for (const auto& c : cases) {
        for (bool alongEdge : {false, true}) {
            BiasConnector fitting;
            fitting.middle = c.middle;
            const AcDbObjectIdArray ids = {shelf.id, side.id};
            ASSERT_TRUE(alongEdge ? fitting.PrePareHWData(kEccentric, ids, &shelf, {600, 0, 0}, {600, 400, 0},
                                                          c.side, 50)
                                  : fitting.PrePareHWData(kEccentric, ids, &shelf, 2, c.side, 50));
            ASSERT_TRUE(fitting.Place() && fitting.Rebuild());
            EXPECT_THAT(described(holesIn(shelf.id)), ElementsAre(c.housing, c.bolt));
            EXPECT_THAT(described(holesIn(side.id)), ElementsAre(c.inSide));
            EXPECT_EQ(cornersOf(fitting.id), c.extents);
            AcDbDatabase::working().erase(fitting.id);
        }
    }
    EXPECT_FALSE(BiasConnector().PrePareHWData(kEccentric, {}, &shelf, 5, true, 50));
}

TEST_F(FittedBoards, ADowelGoesIntoBothBoardsAtItsOffset) {
    const AcDbObjectId dowel = addDowel(82);
    EXPECT_THAT(described(holesIn(shelf.id)), ElementsAre("1 at 600,82,11 to -1,0,0 8x20"));
    EXPECT_THAT(described(holesIn(side.id)), ElementsAre("1 at 600,82,11 to 1,0,0 8x12"));
    EXPECT_EQ(cornersOf(dowel), "580,78,7 612,86,15");
    EXPECT_TRUE(kiv_IsBiasDowel(dowel));
    EXPECT_FALSE(kiv_IsBiasDowel(shelf.id));
}

TEST_F(FittedBoards, AStraightConnectorSharesItsRodBetweenThePieces) {
    buildBoard(side, 400, 400, {600, 0, 0}, {1, 0, 0}, {0, 1, 0});
    BiasLine2 fitting;
    const auto place = [&](bool evenly, double rod) {
        return fitting.PrePareHWData({"直線雙頭偏心件", "ZX-68", "15x68"}, {shelf.id, side.id}, {600, 50, 0},
                                     {-1, 0, 0}, {0, 0, 1}, evenly, rod) &&
               fitting.Rebuild();
    };
    ASSERT_TRUE(place(true, 20));
    EXPECT_EQ(described(holesIn(shelf.id)).at(0), "2 at 566,50,0 to 0,0,1 15x13.5");
    ASSERT_TRUE(place(false, 20));
    EXPECT_FALSE(place(false, 68));
    EXPECT_THAT(described(holesIn(shelf.id)),
                ElementsAre("2 at 580,50,0 to 0,0,1 15x13.5", "1 at 600,50,9 to -1,0,0 8x20"));
    EXPECT_THAT(described(holesIn(side.id)),
                ElementsAre("2 at 648,50,0 to 0,0,1 15x13.5", "1 at 600,50,9 to 1,0,0 8x48"));
}

TEST_F(FittedBoards, HolesStayWhereTheyBelongWhateverIsDoneToTheCabinet) {
    using Matrix = AcGeMatrix3d;
    const Matrix mirror = Matrix::mirroring({1000, 0, 0}, {1, 0, 0});
    const struct {
        const char* script;
        Matrix moved;
    } cases[] = {
        {"MOVE\nall\n0,0,0\n10,20,30", Matrix::translation({10, 20, 30})},
        {"COPY\nall\n0,0,0\n0,1000,0", Matrix::translation({0, 1000, 0})},
        {"ROTATE\nall\n0,0\n90", Matrix::rotation(fullTurn / 4, {0, 0, 1})},
        {"MIRROR\nall\n1000,0\n1000,10\nY", mirror},
        {"MIRROR\nall\n1000,0\n1000,10\nN", mirror},
        {"UCS\n3\n0,0,0\n1,0,0\n0,0,1\nMIRROR\nall\n0,0\n10,0\nN", Matrix::mirroring({}, {0, 0, 1})},
    };
    const QString file = path("cabinet.dxf");
    for (bool realModel : {false, true}) {
        for (const auto& [script, moved] : cases) {
            SCOPED_TRACE(script + std::string(realModel ? " real" : " schematic"));
            QFile::remove(file);
            startAgain();
            addEccentric(50, realModel);
            addDowel(82);
            const Holes inShelf = holesIn(shelf.id), inSide = holesIn(side.id);
            ASSERT_EQ(inShelf.size() + inSide.size(), 5);

            run(script);
            const auto fromEnd = [](int place) { return AcDbDatabase::working().entities().end()[place]; };
            const std::string shown = cornersOf(fromEnd(-2));
            for (const QString& then :
                 QStringList{"", "SAVEAS\n" + file + "\nNEW\nOPEN\n" + file, "UpdateHw", "UpdateBd"}) {
                SCOPED_TRACE(then.toStdString());
                run(then);
                EXPECT_EQ(described(holesIn(fromEnd(-4))), described(inShelf, moved));
                EXPECT_EQ(described(holesIn(fromEnd(-3))), described(inSide, moved));
                EXPECT_EQ(cornersOf(fromEnd(-2)), shown);
                EXPECT_EQ(holesIn(AcDbDatabase::working().entities().front()).size(),
                          3); // none of the copy's
            }
        }
    }
}

TEST_F(FittedBoards, ACopiedShelfDrillsTheSideOnlyWhileItStandsAgainstIt) {
    addDowel(82);
    run("COPY\n$1\n0,0,0\n0,0,300\nCOPY\n$1\n0,0,0\n0,1000,0\nMIRROR\n$1\n0,0\n0,10\nN");
    EXPECT_THAT(described(holesIn(side.id)),
                ElementsAre("1 at 600,82,11 to 1,0,0 8x12", "1 at 600,82,311 to 1,0,0 8x12"));
    EXPECT_THAT(described(holesIn(AcDbDatabase::working().entities().end()[-2])),
                ElementsAre("1 at -600,82,11 to 1,0,0 8x20"));
}

TEST_F(FittedBoards, EachInsertedCabinetHasItsOwnHolesWhenItIsTakenApart) {
    addDowel(82);
    const QString file = path("cabinet.dwg");
    run("WBLOCK\n" + file + "\n<enter>\n0,0\nall");
    const struct {
        QString script;
        const char* hole;
    } cases[] = {
        {"INSERT\n*" + file + "\n0,1000\n1\n0", "1 at 600,1082,11 to 1,0,0 8x12"},
        {"INSERT\n" + file + "\n0,2000\n1\n1\n0\nEXPLODE\n$-1", "1 at 600,2082,11 to 1,0,0 8x12"},
        {"INSERT\n*cabinet\n0,0\n1\n90", "1 at -82,600,11 to 0,1,0 8x12"},
    };
    for (const auto& [script, hole] : cases) {
        run(script);
        EXPECT_THAT(described(holesIn(AcDbDatabase::working().entities().end()[-2])), ElementsAre(hole));
    }
}

TEST_F(FittedBoards, AFittingWhoseBoardWasErasedNamesNoStrangerInAnotherDrawing) {
    addDowel(82);
    const QString file = path("shelf.dwg");
    run("ERASE\n$2\nWBLOCK\n" + file + "\n<enter>\n0,0\nall");
    startAgain(); // the new side has the handle of the erased one
    run("INSERT\n*" + file + "\n0,0\n1\n0");
    EXPECT_THAT(side.GetHardWare(), IsEmpty());
    EXPECT_EQ(holesIn(AcDbDatabase::working().entities().end()[-2]).size(), 1);
}

TEST_F(FittedBoards, TheRowsNameTheFaceThatTheCamIsInAlsoAfterAMirror) {
    const auto rows = [](AcDbObjectId fitting) {
        QStringList rows, flags;
        openAs<HardWare>(fitting)->GetModifyableStyle(rows, flags);
        return rows.join('\n').toStdString();
    };
    for (const char* script :
         {"biasDowel_CF\n$1\n$2", "MIRROR\nall\n0,0\n0,10\nY", "MIRROR\nall\n0,0\n0,10\nY\nUpdateBd"}) {
        SCOPED_TRACE(script);
        startAgain();
        const AcDbObjectId turned = addEccentric(50);
        run(script);
        ASSERT_TRUE(shelf.FromObjectId(shelf.id));
        const auto aboveFace6 = [&](int hole) {
            return (holesIn(shelf.id).at(hole).centre - shelf.p0).dotProduct((shelf.p3 - shelf.p0).normal());
        };
        EXPECT_NEAR(aboveFace6(0), 0, 1e-6);
        EXPECT_THAT(rows(turned), HasSubstr("偏心輪位于\t反面"));

        EXPECT_THAT(rows(addEccentric(350)), HasSubstr("偏心輪位于\t正面"));
        run("ATTEDIT\n$4\n[179] 1054=偏心輪位于 復制\n$3\n[179] OK");
        EXPECT_NEAR(aboveFace6(0), 18, 1e-6);
    }
}

TEST_F(FittedBoards, ABoardKnowsItsFittingsThroughErasingUndoAndChangeOfBoards) {
    const AcDbObjectId first = addEccentric(50);
    EXPECT_THAT(side.GetHardWare(), ElementsAre(first));
    const AcDbObjectId second = addDowel(82);
    EXPECT_THAT(kiv_Get2BoardHardWares(shelf, side), ElementsAre(first, second));
    run("EraseHW\n$3");
    EXPECT_THAT(side.GetHardWare(), ElementsAre(second));
    run("U");
    EXPECT_THAT(side.GetHardWare(), ElementsAre(first, second));

    withAnswers("", [&] {
        const auto fitting = openAs<HardWare>(first);
        fitting->SetBoardIdArray({shelf.id});
        fitting->Rebuild();
    });
    EXPECT_THAT(side.GetHardWare(), ElementsAre(second));
    run("Erase2BdHW\n$1\n$2");
    EXPECT_THAT(shelf.GetHardWare(), ElementsAre(first));
    run("U\nU");
    EXPECT_THAT(side.GetHardWare(), ElementsAre(first, second));
    run("Erase1BdHW\n$2");
    EXPECT_THAT(AcDbDatabase::working().entities(), ElementsAre(shelf.id, side.id));
}

TEST_F(FittedBoards, HiddenFittingsComeBackToTheirLayersAndKeepTheirHoles) {
    const AcDbObjectId eccentric = addEccentric(50), dowel = addDowel(82);
    openAs<HardWare>(eccentric)->setLayer("Cams");
    run("HideHw\n$1 $3\nHideHw\nall\nUpdateHw");
    EXPECT_TRUE(AcDbDatabase::working().isLayerFrozen("HardwareHidden"));
    EXPECT_EQ(shelf.Layer(), "Board");
    EXPECT_EQ(holesIn(shelf.id).size(), 3);
    EXPECT_THAT(withAnswers("", [] { EXPECT_TRUE(kiv_AnyHardwareHide(true)); }).toStdString(),
                HasSubstr("有五金件還被隱藏!"));
    run("DisplayHw");
    EXPECT_FALSE(kiv_AnyHardwareHide(true));
    EXPECT_EQ(openAs<HardWare>(eccentric)->Layer(), "Cams");
    EXPECT_EQ(openAs<HardWare>(dowel)->Layer(), "HardWare");

    // An earlier release has hidden it with its board.
    kiv_RecordPrevLay(dowel, "HardWare");
    kiv_SetObjLayer(dowel, "BoardHidden", true);
    EXPECT_TRUE(kiv_AnyHardwareHide(false));
    run("DisplayHw");
    EXPECT_EQ(openAs<HardWare>(dowel)->Layer(), "HardWare");
}

TEST_F(FittedBoards, AChangeOfTheCatalogueShowsAfterAnUpdate) {
    const AcDbObjectId dowel = addDowel(82);
    changeCatalogue("UPDATE Dowel SET h1 = 25, [價格] = 2");
    EXPECT_EQ(cornersOf(dowel), "580,78,7 612,86,15");
    AcDbDatabase::working().addLayer("Notes");
    AcDbDatabase::working().setCurrentLayer("Notes");
    run("UpdateHw");
    AcDbDatabase::working().setCurrentLayer("0");
    kiv_FreezeLayer("Notes", true); // takes nothing of the fitting with it
    EXPECT_EQ(cornersOf(dowel), "575,78,7 612,86,15");
    double price = 0;
    openAs<HardWare>(dowel)->GetPrice(price);
    EXPECT_EQ(price, 2);
}

// The shelf is 600 x 400 x 18 and ends at x = 600, where the side stands. Its row keeps to the front, at y =
// 0.
TEST_F(FittedBoards, AnUpdateFollowsEveryChangeOfTheBoards) {
    constexpr double origin = 1, farEnd = 0;
    const auto resize = [](Board& board, Resize (*size)(const FurnitureBoard&), double to, double end) {
        Resize change = size(board);
        change.wanted = to;
        change.atOrigin = end;
        rebuildWith(board, {change});
    };
    const std::string found = "重新定位", lost = "無法定位 ";
    const struct {
        const char* name;
        std::function<void(Board& shelf, Board& side)> change;
        std::string says;
        Texts inShelf, inSide;
    } cases[] = {
        {"nothing",
         [](Board&, Board&) {},
         "",
         {"2 at 566,50,18 to 0,0,-1 15x12.5", "1 at 600,50,10 to -1,0,0 8x34",
          "1 at 600,82,11 to -1,0,0 8x20"},
         {"1 at 600,50,10 to 1,0,0 10x11", "1 at 600,82,11 to 1,0,0 8x12"}},
        {"thicker on top",
         [&](Board& shelf, Board&) { resize(shelf, thicknessOf, 25, farEnd); },
         found,
         {"2 at 566,50,25 to 0,0,-1 15x12.5", "1 at 600,50,17 to -1,0,0 8x34",
          "1 at 600,82,18 to -1,0,0 8x20"},
         {"1 at 600,50,17 to 1,0,0 10x11", "1 at 600,82,18 to 1,0,0 8x12"}},
        {"thinner from below",
         [&](Board& shelf, Board&) { resize(shelf, thicknessOf, 16, origin); },
         found,
         {"2 at 566,50,18 to 0,0,-1 15x12.5", "1 at 600,50,10 to -1,0,0 8x34",
          "1 at 600,82,11 to -1,0,0 8x20"},
         {"1 at 600,50,10 to 1,0,0 10x11", "1 at 600,82,11 to 1,0,0 8x12"}},
        {"shorter, and the side follows",
         [&](Board& shelf, Board& side) {
             resize(shelf, lengthOf, 500, farEnd);
             side.setFrame(side.movedBy({-100, 0, 0}));
             side.Rebuild();
         },
         found,
         {"2 at 466,50,18 to 0,0,-1 15x12.5", "1 at 500,50,10 to -1,0,0 8x34",
          "1 at 500,82,11 to -1,0,0 8x20"},
         {"1 at 500,50,10 to 1,0,0 10x11", "1 at 500,82,11 to 1,0,0 8x12"}},
        {"deeper in front",
         [&](Board& shelf, Board& side) {
             resize(shelf, widthOf, 440, origin);
             resize(side, lengthOf, 440, origin);
         },
         found,
         {"2 at 566,10,18 to 0,0,-1 15x12.5", "1 at 600,10,10 to -1,0,0 8x34",
          "1 at 600,42,11 to -1,0,0 8x20"},
         {"1 at 600,10,10 to 1,0,0 10x11", "1 at 600,42,11 to 1,0,0 8x12"}},
        {"deeper behind",
         [&](Board& shelf, Board&) { resize(shelf, widthOf, 440, farEnd); },
         "",
         {"2 at 566,50,18 to 0,0,-1 15x12.5", "1 at 600,50,10 to -1,0,0 8x34",
          "1 at 600,82,11 to -1,0,0 8x20"},
         {"1 at 600,50,10 to 1,0,0 10x11", "1 at 600,82,11 to 1,0,0 8x12"}},
        {"too narrow for the dowel",
         [&](Board& shelf, Board&) { resize(shelf, widthOf, 70, farEnd); },
         lost + "1 個: 層板與側板，超出板邊",
         {"2 at 566,50,18 to 0,0,-1 15x12.5", "1 at 600,50,10 to -1,0,0 8x34"},
         {"1 at 600,50,10 to 1,0,0 10x11"}},
        {"the side is gone from the joint",
         [&](Board&, Board& side) {
             side.setFrame(side.movedBy({30, 0, 0}));
             side.Rebuild();
         },
         lost + "2 個: 層板與側板，兩板已不相接",
         {},
         {}},
        {"the side is erased",
         [](Board&, Board& side) { AcDbDatabase::working().erase(side.id); },
         "刪除了 2 個五金件，它們的板已不在圖中",
         {},
         {}},
        {"a side too thin for the bolt",
         [&](Board&, Board& side) { resize(side, thicknessOf, 9, farEnd); },
         lost + "2 個: 層板與側板",
         {},
         {}},
        {"the shelf moved alone along the side",
         [&](Board& shelf, Board&) {
             shelf.setFrame(shelf.movedBy({0, 20, 0}));
             shelf.Rebuild();
         },
         found,
         {"2 at 566,70,18 to 0,0,-1 15x12.5", "1 at 600,70,10 to -1,0,0 8x34",
          "1 at 600,102,11 to -1,0,0 8x20"},
         {"1 at 600,70,10 to 1,0,0 10x11", "1 at 600,102,11 to 1,0,0 8x12"}},
        {"the user has moved both fittings",
         [](Board&, Board&) { run("SETVAR\npickstyle\n0\nMOVE\n$3 $4\n0,0\n0,20"); },
         "",
         {"2 at 566,70,18 to 0,0,-1 15x12.5", "1 at 600,70,10 to -1,0,0 8x34",
          "1 at 600,102,11 to -1,0,0 8x20"},
         {"1 at 600,70,10 to 1,0,0 10x11", "1 at 600,102,11 to 1,0,0 8x12"}},
        {"both fittings went ahead of the shelf",
         [](Board&, Board&) { run("SETVAR\npickstyle\n0\nMOVE\n$3 $4\n0,0\n0,20\nMOVE\n$1\n0,0\n0,20"); },
         "",
         {"2 at 566,70,18 to 0,0,-1 15x12.5", "1 at 600,70,10 to -1,0,0 8x34",
          "1 at 600,102,11 to -1,0,0 8x20"},
         {"1 at 600,70,10 to 1,0,0 10x11", "1 at 600,102,11 to 1,0,0 8x12"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        startAgain();
        shelf.SetName("層板", true);
        side.SetName("側板", true);
        addEccentric(50);
        addDowel(82);
        withAnswers("", [&] { c.change(*openAs<Board>(shelf.id), *openAs<Board>(side.id)); });
        const std::string said = printed("UpdateHw");
        EXPECT_THAT(said, HasSubstr(c.says));
        EXPECT_EQ(said.find(found) != said.npos, c.says == found);
        EXPECT_EQ(said.find(lost) != said.npos, c.says.starts_with(lost));
        EXPECT_EQ(described(holesIn(shelf.id)), c.inShelf);
        EXPECT_EQ(described(holesIn(side.id)), c.inSide);
    }
}

TEST_F(FittedBoards, AFittingOnAnInnerEdgeStaysThere) {
    run("NEW\nPLINE\n0,0\n600,0\n600,200\n300,200\n300,400\n0,400\nClose\n"
        "GeneralBd\n[通用板] 樣式=自定義外形 厚=18 OK\n$1\n$shape = -1\n"
        "GeneralBd\n[通用板] 樣式=方形 豎放 長=200 寬=500 厚=18 旋轉角=90 OK\n300,200,-100\n$side = -1\n"
        "BiasDowelFix_edge\n$shape\n$side\nN\nN\nN\nY\n<enter>\n<enter>\n"
        "[165] 只布置偏心件 數量=1 自動計算=on OK");
    const auto hole = [] { return described(holesIn(AcDbDatabase::working().entities().end()[-2])); };
    EXPECT_THAT(hole(), ElementsAre("1 at 300,300,9 to 1,0,0 10x11"));
    EXPECT_THAT(printed("UpdateHw"), testing::EndsWith("更新了 1 個五金件\n"));
    EXPECT_THAT(hole(), ElementsAre("1 at 300,300,9 to 1,0,0 10x11"));
}

TEST_F(FittedBoards, AFittingWithoutItsItemStaysAndSaysWhyItHasNoHoles) {
    const AcDbObjectId eccentric = addEccentric(50);
    addEccentric(350);
    addDowel(82);
    const std::string before = cornersOf(eccentric);
    double offset = 0;
    EXPECT_TRUE(kiv_GetBiasOffset({"偏心件", "px-16", "15X12.5"}, offset));
    changeCatalogue("DELETE FROM BiasConnector");
    EXPECT_FALSE(kiv_GetBiasOffset(kEccentric, offset));
    EXPECT_EQ(offset, 8);

    EXPECT_THAT(printed("UpdateHw"), HasSubstr("更新了 1 個五金件\n無法更新 2 個: 偏心件 PX-16 15x12.5"));
    EXPECT_EQ(cornersOf(eccentric), before);
    for (int command = 0; command < 2; ++command) {
        const QString said =
            withAnswers("", [&] { EXPECT_EQ(holesIn(side.id).size() + holesIn(shelf.id).size(), 2); });
        EXPECT_EQ(said.count("請確認在偏心件庫中是否有 代號為PX-16, 規格為15x12.5 的五金件!"), 1);
    }
}

TEST_F(FittedBoards, TheRealModelSitsInTheHousingAndComesApart) {
    systemParameters().m_bHwSimple = false;
    EXPECT_TRUE(BiasConnector().realModel);
    systemParameters().m_bHwSimple = true;

    const AcDbObjectId eccentric = addEccentric(50);
    const AcDbObjectIdArray entities = AcDbDatabase::working().entities();
    const auto edit = [](const char* row) {
        return printed(QString("ATTEDIT\n$3\n[179] 1054=%1 修改\n[179] OK").arg(row));
    };
    constexpr char apart[] = "拆裝狀態", model[] = "模型樣式", face[] = "偏心輪位于";
    edit(model);
    EXPECT_EQ(cornersOf(eccentric), "558.5,42.5,4 611,57.5,18");
    edit(face);
    EXPECT_EQ(cornersOf(eccentric), "558.5,42.5,0 611,57.5,14");
    edit(apart);
    EXPECT_LT(extentsOf(eccentric).minPoint.z, -20);
    EXPECT_THAT(edit(model), HasSubstr("不能修改!"));
    edit(apart);
    edit(model);
    EXPECT_EQ(cornersOf(eccentric), "558.5,42.5,0 611,57.5,12.5");
    EXPECT_EQ(AcDbDatabase::working().entities(), entities);

    changeCatalogue("UPDATE BiasConnector SET [模型名] = 'gone.dwg'");
    run("HardwareLib\n[129] Close"); // reads the setting that asks for a warning
    const std::string warnings = edit(apart);
    EXPECT_THAT(warnings, HasSubstr("找不到 偏心件 PX-16 15x12.5 所使用的拆裝模型文件"));
    EXPECT_THAT(warnings, HasSubstr("所使用的模型文件 gone.dwg"));
    EXPECT_FALSE(openAs<HardWare>(eccentric)->takenApart);
    EXPECT_EQ(cornersOf(eccentric), "558.5,42.5,0 611,57.5,14"); // the usual model stands in

    edit(model);
    ASSERT_TRUE(QFile::remove(path("HwDwg/Hw$$_Bias01.dwg")));
    EXPECT_THAT(edit(model), HasSubstr("不能修改!"));
    EXPECT_EQ(cornersOf(eccentric), "558.5,42.5,0 611,57.5,12.5");
}

TEST_F(FittedBoards, RowsAreCopiedToFittingsOfTheSameKindOnly) {
    addEccentric(50);
    const AcDbObjectId other = addEccentric(350), dowel = addDowel(82);
    run("ATTEDIT\n$3\n[179] 1054=零件規格 修改\n[選擇五金件] 1141=偏心件|PX-18!\n"
        "[179] 1054=位于板厚中間 修改\n[179] 1054=偏心輪位于 修改\n"
        "[179] 1054=零件規格,位于板厚中間 復制\nall\n[179] OK");
    const auto copied = openAs<BiasConnector>(other);
    EXPECT_EQ(copied->partNo, "PX-18");
    EXPECT_TRUE(copied->middle);
    EXPECT_TRUE(copied->side);
    EXPECT_EQ(openAs<HardWare>(dowel)->partNo, "YS-0830");
}

TEST_F(FittedBoards, ShortListsAreRefusedAndThoseOfTheOldestReleasesOnlyListed) {
    const AcDbObjectId eccentric = addEccentric(50);
    const AcDbObjectPointer<AcDbEntity> entity(eccentric, AcDb::kForWrite);
    ResbufList list = openAs<HardWare>(eccentric)->PrepareXData();
    list.erase(std::ranges::find(list, resbuf(XCode::Text, "BiasConnector")), list.end());
    entity->setXData(list);
    EXPECT_FALSE(openAs<HardWare>(eccentric));

    list.erase(std::ranges::find(list, resbuf(XCode::Text, "DataAfterV3")), list.end());
    entity->setXData(list);
    const auto old = openAs<HardWare>(eccentric);
    ASSERT_TRUE(old);
    EXPECT_EQ(old->GetSpecs(), "15x12.5");
    EXPECT_FALSE(old->Rebuild());
    EXPECT_THAT(holesIn(shelf.id), IsEmpty());
}

// Others read these items one by one, so they stay where they are.
TEST_F(FittedBoards, AFittingsListBeginsAsAllReleasesKnowIt) {
    const AcDbObjectId eccentric = addEccentric(50);
    const ResbufList list = AcDbObjectPointer<AcDbEntity>(eccentric)->xData("KIV_FURPART");
    EXPECT_THAT(ResbufList(list.begin() + 6, list.begin() + 26),
                testing::ElementsAreArray(ResbufList{{1000, "HardWare"},
                                                     {1000, "15x12.5"},
                                                     {1070, 2},
                                                     {1005, shelf.id.handle()},
                                                     {1005, side.id.handle()},
                                                     {1000, "DataAfterV3"},
                                                     {1070, 3},
                                                     {1070, 1},
                                                     {1011, AcGePoint3d{600, 50, 0}},
                                                     {1011, AcGePoint3d{600, 150, 0}},
                                                     {1011, AcGePoint3d{600, 50, 100}},
                                                     {1011, AcGePoint3d{700, 50, 0}},
                                                     {1070, 0},
                                                     {1070, 0},
                                                     {1042, 0.0},
                                                     {1000, "BiasConnector"},
                                                     {1070, 1},
                                                     {1070, 0},
                                                     {1070, 1},
                                                     {1042, 18.0}}));
}

TEST_F(FittedBoards, FittingsOfEarlierReleasesAreRead) {
    const AcDbObjectId dowel = addDowel(82);
    const auto today = openAs<HardWare>(dowel);
    const std::vector<std::string> holes = described(holesIn(side.id));
    const ResbufList first = today->PrepareXData(), whole = today->PartList();
    // One release stored the board's corners in front of the class's items.
    const auto placement = std::ranges::find(first, resbuf(XCode::Text, "DataAfterV3")) - first.begin();
    ResbufList withBoard = first;
    withBoard[placement + 1] = resbuf(XCode::Short, 4);
    withBoard.insert(withBoard.begin() + placement + 10, {whole[first.size() + 2], whole[first.size() + 6]});

    const auto upToBoard = [&](ResbufList list) {
        list.erase(list.begin() + first.size() + 8, list.end());
        return list;
    };
    for (const auto& [list, knowsBoard] : {std::pair(first, false), {withBoard, true}}) {
        SCOPED_TRACE(knowsBoard);
        AcDbObjectPointer<AcDbEntity>(dowel, AcDb::kForWrite)->setXData(list);
        const auto read = openAs<HardWare>(dowel);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->PrepareXData(), first);
        EXPECT_EQ(upToBoard(read->PartList()) == upToBoard(whole), knowsBoard);
        EXPECT_EQ(described(holesIn(side.id)), holes);
    }
}

// Dowels in a later release, which has come to store two more members, each in one of the two ways.
class LaterDowel : public Dowel {
public:
    KIV_CLASS(LaterDowel, Dowel)
    LaterDowel() { alsoStore("painted", {XCode::Short, &painted}); }

    bool glued = true, painted = true;

protected:
    void OwnItems(ItemExchange& items) override {
        Dowel::OwnItems(items);
        items(glued);
    }
};

TEST_F(FittedBoards, ReleasesReadFittingsOfWhichTheOtherStoresMore) {
    const AcDbObjectId dowel = addDowel(82);
    const auto earlier = openAs<Dowel>(dowel);
    LaterDowel later;
    ASSERT_TRUE(later.FromObjectId(dowel));
    EXPECT_TRUE(later.glued && later.painted);
    EXPECT_EQ(later.offset, earlier->offset);

    later.glued = later.painted = false;
    later.setXData(later.PartList());
    Dowel again;
    ASSERT_TRUE(again.FromObjectId(dowel));
    EXPECT_EQ(again.PrepareXData().size(), earlier->PrepareXData().size());
    EXPECT_EQ(again.offset, earlier->offset);
    ASSERT_TRUE(later.FromObjectId(dowel));
    EXPECT_FALSE(later.glued || later.painted);
}

TEST_F(FittedBoards, TheCamOfAnEdgeLiesInsideADrawnOutlineAlsoWhenItIsMirrored) {
    for (const char* corners : {"0,0\n600,0\n0,400", "0,0\n0,400\n600,0"}) {
        for (const char* then : {"", "MIRROR\nall\n0,0\n0,10\nY", "MIRROR\nall\n0,0\n0,10\nY\nUpdateBd"}) {
            SCOPED_TRACE(corners + std::string(" then ") + then);
            run(QString("NEW\nPLINE\n%1\nClose\nGeneralBd\n[通用板] 樣式=自定義外形 厚=18 OK\n$1\n%2")
                    .arg(corners, then));
            const auto board = openAs<Board>(AcDbDatabase::working().lastEntity());
            std::vector<AcGePoint3d> outline;
            ASSERT_TRUE(board && board->GetRealRandomContourVertex(outline));
            for (size_t edge = 1; edge < outline.size(); ++edge) {
                BiasConnector fitting;
                fitting.PrePareHWData(kEccentric, {board->id}, board.get(), outline[edge - 1], outline[edge],
                                      true, 200);
                Holes holes;
                ASSERT_TRUE(fitting.GetHardWareHolePoints(board->id, holes));
                const double x = holes[0].centre.x * (*then ? -1 : 1), y = holes[0].centre.y;
                EXPECT_TRUE(x > 0 && y > 0 && x / 600 + y / 400 < 1) << x << ',' << y;
            }
        }
    }
}
