#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/groups.h"
#include "tests/kivedit/tools/reshape/turned_room.h"
#include "tests/support/person.h"

#include <gmock/gmock.h>

#include <numeric>

namespace {

tagOneSegEdgeData strip(int from, int to, double width = 2) {
    tagOneSegEdgeData band{from, to, kSealStrip};
    band.styles.style6.width = width;
    return band;
}

// "0-1 strip 2, 1-2 mitre 45 top"
std::string bandsOf(AcDbObjectId id) {
    QStringList bands;
    const auto board = openAs<Board>(id);
    for (const tagOneSegEdgeData& band : board->sealEdge.segments) {
        const SealStyle5& mitre = band.styles.style5;
        bands << QString("%1-%2 ").arg(band.from).arg(band.to) +
                     (band.kind == kSealStrip
                          ? "strip " + kiv_FtoS(band.styles.style6.width, 1)
                          : "mitre " + kiv_FtoS(mitre.Ang, 1) + (mitre.direction ? " top" : " bottom"));
    }
    bands.sort();
    return bands.join(", ").toStdString();
}

struct Reshaping : TurnedRoom {
    static AcDbObjectId shelf(const std::vector<tagOneSegEdgeData>& bands = {}) {
        return board({}, kX * 1000, kY * 600, kThick, [&](Board& b) { b.sealEdge.segments = bands; });
    }
    // Its face towards the shelf's origin meets the floor at x and leans so far for each step upwards.
    static AcDbObjectId leaningAt(double x, double lean) {
        const AcGeVector3d up{lean, 0, 1};
        return board(AcGePoint3d{x, -50, 0} - up * 100, kY * 700, up * 300);
    }
    static AcDbObjectId drawnBoard(const QString& outline, const std::function<void(Board&)>& dress = {}) {
        AcDbObjectId line = draw(outline);
        kiv_TransformById(line, ucsMatrix().inverse());
        const AcDbObjectId made = board({}, kX * 1000, kY * 600, kThick, [&](Board& b) {
            b.style = Kiv::Board_Style::Random;
            b.styleData.random.SetValue(line, false);
            if (dress)
                dress(b);
        });
        kiv_DeleteObj(line);
        return made;
    }
    static void changeEnd(const QString& command, AcDbObjectId boundary, AcDbObjectId id,
                          const AcGePoint3d& at = {500, 300, 18}) {
        // The command works in the world's system.
        perform({command, pick(boundary), pick(id) + " @" + text(ucsToWorld(at)).c_str()}, true);
    }
    // Gives the second piece; null when there is none.
    static AcDbObjectId breakUp(AcDbObjectId id, AcDbObjectId divider, const QString& gap = "<enter>") {
        const size_t count = drawing().entities().size();
        perform({"BoardBreak", pick(id), pick(divider), gap});
        EXPECT_LE(drawing().entities().size(), count + 1);
        return drawing().entities().size() > count ? drawing().lastEntity() : AcDbObjectId();
    }
};

TEST_F(Reshaping, EndsGoToTheNearFaceOfASquareBoundary) {
    const struct {
        const char* command;
        double side;
        AcGePoint3d picked;
        double from, to;
    } cases[] = {
        {"BoardTrim", 400, {900, 300, 18}, 0, 400},       {"BoardTrim", 400, {100, 300, 18}, 418, 1000},
        {"BoardTrim", 990, {100, 300, 18}, 0, 990},       {"BoardTrim", -10, {900, 300, 18}, 8, 1000},
        {"BoardTrim", 982, {100, 300, 18}, 0, 982},       {"BoardTrim", 0, {900, 300, 18}, 18, 1000},
        {"BoardTrim", 1000, {100, 300, 18}, 0, 1000},     {"BoardTrim", -18, {900, 300, 18}, 0, 1000},
        {"BoardExtend", 1100, {100, 300, 18}, 0, 1100},   {"BoardExtend", -118, {900, 300, 18}, -100, 1000},
        {"BoardExtend", 400, {900, 300, 18}, 0, 1000},    {"BoardExtend", 990, {900, 300, 18}, 0, 1000},
        {"BoardTrim", 0.05, {900, 300, 18}, 18.05, 1000}, {"BoardTrim", 981.95, {100, 300, 18}, 0, 981.95},
    };
    for (const auto& c : cases) {
        const AcDbObjectId id = shelf();
        changeEnd(c.command, sideAt(c.side), id, c.picked);
        EXPECT_EQ(boxOf(id), text({c.from, 0, 0}) + ' ' + text({c.to, 600, 18})) << c.command << c.side;
    }
}

TEST_F(Reshaping, APersonHearsWhyABoardStaysAsItIs) {
    const AcDbObjectId id = shelf(), lying = board({0, 0, 300}, kX * 1000, kY * 600);
    const std::tuple<const char*, AcDbObjectId, const char*> cases[] = {
        {"BoardExtend", sideAt(900), "修剪板件"},    {"BoardExtend", sideAt(-9), "修剪板件"},
        {"BoardExtend", sideAt(1000), "已經到邊界"}, {"BoardTrim", sideAt(1200), "延伸板件"},
        {"BoardTrim", lying, "不對著邊界"},
    };
    for (const auto& [command, boundary, reason] : cases) {
        Person person({Person::click(boundary), Person::click(id, ucsToWorld({500, 300, 18}))});
        runCommand(command);
        EXPECT_THAT(person.heard, testing::HasSubstr(reason)) << command;
    }
}

TEST_F(Reshaping, ASlantedBoundaryGivesAMitreWhoseLongerFaceReachesIt) {
    const struct {
        const char* command;
        double x, lean;
        AcGePoint3d picked;
        const char *box, *bands;
    } cases[] = {
        {"BoardTrim", 400, 1, {900, 300, 18}, "0,0,0 418,600,18", "1-2 mitre 45 top"},
        {"BoardTrim", 400, -1, {900, 300, 18}, "0,0,0 400,600,18", "1-2 mitre 45 bottom"},
        {"BoardTrim", 400, 0.75, {100, 300, 18}, "422.5,0,0 1000,600,18", "3-0 mitre 53.1 bottom"},
        {"BoardExtend", 1100, 1, {100, 300, 18}, "0,0,0 1118,600,18", "1-2 mitre 45 top"},
        {"BoardExtend", 990, 1, {100, 300, 18}, "0,0,0 1008,600,18", "1-2 mitre 45 top"}, // a corner is in it
        {"BoardTrim", 990, 1, {100, 300, 18}, "0,0,0 1000,600,18", ""},
        {"BoardExtend", -30, 0.75, {900, 300, 18}, "-7.5,0,0 1000,600,18", "3-0 mitre 53.1 bottom"},
        // Only a corner stands out behind the boundary: it goes, wherever the pick is.
        {"BoardTrim", 970, 0.75, {100, 300, 18}, "0,0,0 983.5,600,18", "1-2 mitre 53.1 top"},
        {"BoardTrim", -5, 0.75, {900, 300, 18}, "17.5,0,0 1000,600,18", "3-0 mitre 53.1 bottom"},
        {"BoardExtend", 970, 0.75, {100, 300, 18}, "0,0,0 1000,600,18", ""},
        {"BoardTrim", 400, 0.01, {900, 300, 18}, "0,0,0 400.18,600,18", ""}, // as good as square
        {"BoardTrim", 500, 40, {900, 300, 18}, "0,0,0 1000,600,18", ""},     // nearly parallel
    };
    for (const auto& c : cases) {
        const AcDbObjectId id = shelf();
        changeEnd(c.command, leaningAt(c.x, c.lean), id, c.picked);
        EXPECT_EQ(boxOf(id), c.box) << c.command << c.x << ' ' << c.lean;
        EXPECT_EQ(bandsOf(id), c.bands) << c.command << c.x << ' ' << c.lean;
    }
}

// The flag of the band is of use only if the solid leans the way of the boundary.
TEST_F(Reshaping, AMitreInTheWidthLeansWithItsBoundary) {
    const AcDbObjectId id = board({0, 600, 0}, -kY * 600, kX * 1000);
    changeEnd("BoardTrim", leaningAt(400, 1), id, {900, 300, 18});
    EXPECT_EQ(bandsOf(id), "2-3 mitre 45 top");
    AcGePoint3d corner;
    ASSERT_TRUE(acedOsnap({418, 0, 18}, "end", corner));
    EXPECT_EQ(text(corner), "418,0,18");
    EXPECT_NEAR(volumeOf(id), 409 * 600 * kThick, 1);
}

TEST_F(Reshaping, OnlyTheSawnEndLosesItsBand) {
    const AcDbObjectId trimmed = shelf({strip(0, 0)}), extended = shelf({strip(0, 0)});
    changeEnd("BoardTrim", sideAt(400), trimmed, {900, 300, 18});
    changeEnd("BoardExtend", sideAt(1100), extended);
    EXPECT_EQ(bandsOf(trimmed), "0-1 strip 2, 2-0 strip 2");
    EXPECT_EQ(bandsOf(extended), "0-0 strip 2");
}

TEST_F(Reshaping, PlainTapeStaysOnASawnEndAndTheMaterialOfAProfileGoes) {
    const AcDbObjectId askew = board({700, 0, -500}, kY * 600, kZ * 1000 + kX * 200); // first cut to a slant
    for (bool hasProfile : {false, true}) {
        const AcDbObjectId id = board({}, kX * 1000, kY * 600, kThick, [&](Board& b) {
            b.edgeMats = {tagEdgeMat{}}; // all round
            b.edgeMats[0].name = "PVC";
            if (hasProfile)
                b.sealEdge.segments = {strip(0, 0)};
        });
        if (!hasProfile)
            changeEnd("BoardTrim", askew, id, {950, 300, 18});
        changeEnd("BoardTrim", sideAt(400), id, {600, 300, 18});
        std::vector<double> lengths;
        ASSERT_TRUE(openAs<Board>(id)->GetEdgeMatLengthArray(lengths));
        EXPECT_NEAR(std::reduce(lengths.begin(), lengths.end()), hasProfile ? 1400 : 2000, 1e-6);
    }
}

TEST_F(Reshaping, ALineInPlanBoundsUprightBoardsOnly) {
    const AcDbObjectId wall = board({0, 18, 0}, kX * 1000, kZ * 600), lying = shelf();
    const AcDbObjectId line = draw("LINE\n700,0\n800,100\n<enter>");
    changeEnd("BoardTrim", line, lying, {900, 300, 18});
    EXPECT_EQ(boxOf(lying), "0,0,0 1000,600,18");
    changeEnd("BoardTrim", line, wall, {900, 0, 300});
    EXPECT_EQ(boxOf(wall), "0,0,0 718,18,600");
    EXPECT_FALSE(run("BoardTrim\n" + pick(draw("CIRCLE\n300,0\n50"))).contains("點取板"));
}

TEST_F(Reshaping, ABoardWithASizeOfItsOwnStaysInPlace) {
    const AcDbObjectId id = drawnBoard("RECTANG\n0,0\n1000,600"), side = sideAt(400);
    changeEnd("BoardTrim", side, id, {100, 300, 18});
    perform({"MoveFace", pick(side), "N", "N", "N", "N", "Y", pick(id), "N", "N", "N", "Y", "0"});
    EXPECT_EQ(boxOf(id), "0,0,0 1000,600,18");
}

TEST_F(Reshaping, MoveFaceChangesOneSizeAndNeverToNothing) {
    const AcDbObjectId base = board({0, 0, -100}, kX * 1000, kY * 600); // its top is at -82
    const struct {
        int baseFace, face;
        const char *distance, *box;
    } cases[] = {
        {5, 5, "90", "0,0,0 1000,600,8"},      {5, 5, "80", "0,0,0 1000,600,18"},
        {5, 6, "92", "0,0,10 1000,600,18"},    {1, 1, "30", "0,-30,0 1000,600,18"},
        {1, 3, "-500", "0,0,0 1000,500,18"},   {2, 2, "50", "0,0,0 1050,600,18"},
        {2, 4, "-900", "100,0,0 1000,600,18"},
    };
    const auto face = [](int number) { return QStringList(number - 1, "N") << "Y"; };
    for (const auto& c : cases) {
        const AcDbObjectId id = shelf();
        perform(QStringList{"MoveFace", pick(base)} << face(c.baseFace) << pick(id) << face(c.face)
                                                    << c.distance);
        EXPECT_EQ(boxOf(id), c.box) << c.face << ' ' << c.distance;
    }
    EXPECT_TRUE(
        perform({"MoveFace", pick(base), "Y", pick(shelf()), "N", "Y"}).contains("兩面不平行，不能改距離!"));
}

TEST_F(Reshaping, ThePickedDirectionTellsWhichSizesAreDragged) {
    const std::pair<const char*, const char*> cases[] = {{"1100,300", "0,0,0 800,600,18"},
                                                         {"-5,900", "0,0,0 800,600,18"},
                                                         {"500,-5", "0,0,0 1000,450,18"},
                                                         {"500,300", "0,0,0 800,450,18"}};
    for (const auto& [direction, box] : cases) {
        const AcDbObjectId id = shelf();
        perform({"ScaleXY", pick(id), "~0,-1", direction, "800,450"});
        EXPECT_EQ(boxOf(id), box) << direction;
    }
    const AcDbObjectId id = shelf();
    perform({"ScaleH", pick(id), "-7,0"});
    EXPECT_EQ(boxOf(id), "0,0,-7 1000,600,18");
}

TEST_F(Reshaping, PiecesKeepBandsMaterialsAndLooks) {
    const AcDbObjectId id = board({}, kX * 1000, kY * 600, kThick, [](Board& b) {
        b.name = "層板";
        b.sealEdge.segments = {strip(0, 1, 3), strip(1, 0)};
        b.boardMats.resize(1);
        b.edgeMats.resize(2);
        b.edgeMats[0].to = b.edgeMats[1].from = 1;
        b.edgeMats[1].bandThickness = 2;
    });
    kiv_SetObjColor(id, 4);
    const AcDbObjectId second = breakUp(id, sideAt(391), "1");
    ASSERT_FALSE(second.isNull());
    EXPECT_EQ(boxOf(id), "410,0,0 1000,600,18");
    EXPECT_EQ(boxOf(second), "0,0,0 390,600,18");
    EXPECT_EQ(bandsOf(id), "0-1 strip 3, 1-3 strip 2");
    EXPECT_EQ(bandsOf(second), "0-2 strip 2, 2-3 strip 3");

    const auto piece = openAs<GeneralBoard>(second);
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->name, "層板");
    EXPECT_EQ(piece->colorIndex(), 4);
    EXPECT_EQ(piece->boardMats.size(), 1u);
    EXPECT_EQ(drawing().groupsOf(second).size(), 1u);
    std::vector<double> lengths;
    ASSERT_TRUE(piece->GetEdgeMatLengthArray(lengths));
    EXPECT_NEAR(lengths.at(0), 990, 5);
    EXPECT_NEAR(lengths.at(1), 390, 5);
    EXPECT_EQ(piece->edgeMats[0].bandThickness, 2);
}

TEST_F(Reshaping, PiecesWithFourStraightEdgesTakeNewSizes) {
    const AcDbObjectId id = shelf(), left = breakUp(id, sideAt(400));
    changeEnd("BoardTrim", sideAt(300), left, {350, 300, 18});
    EXPECT_EQ(boxOf(left), "0,0,0 300,600,18");
    changeEnd("BoardExtend", sideAt(1100), id, {700, 300, 18});
    EXPECT_EQ(boxOf(id), "418,0,0 1100,600,18");
    perform({"ScaleXY", pick(id), "~0,-1", "300,900", "600,450"});
    EXPECT_EQ(boxOf(id), "418,0,0 1100,450,18");

    // A slanted cut keeps its slant.
    const AcDbObjectId whole = shelf();
    const AcDbObjectId slanted = breakUp(whole, draw("PLINE\n500,-60\n720,720\n<enter>"));
    ASSERT_FALSE(slanted.isNull());
    const double area = volumeOf(slanted) / kThick;
    changeEnd("BoardTrim", sideAt(82), slanted, {50, 300, 18});
    EXPECT_NEAR(volumeOf(slanted) / kThick, area - 100 * 600, 1);

    // It also goes on along the same line where the end gets higher or lower by it.
    const AcDbObjectId above = shelf(), below = breakUp(above, draw("PLINE\n-100,180\n1100,420\n<enter>"));
    for (const auto& [command, end, height] :
         {std::tuple{"BoardTrim", 800, 360}, {"BoardExtend", 1100, 420}}) {
        for (AcDbObjectId id : {above, below})
            changeEnd(command, sideAt(end), id, {950, 300, 18});
        EXPECT_EQ(boxOf(below), text({0, 0, 0}) + ' ' + text({1.0 * end, 1.0 * height, 18}));
        EXPECT_EQ(boxOf(above), text({0, 200, 0}) + ' ' + text({1.0 * end, 600, 18}));
        EXPECT_NEAR(volumeOf(below) / kThick, end * (200 + height) / 2, 1);
        EXPECT_NEAR(volumeOf(above) / kThick, end * (1000 - height) / 2, 1);
    }
    perform({"ScaleXY", pick(below), "~0,-1", "1200,300", "900,300"});
    EXPECT_NEAR(volumeOf(below) / kThick, 900 * (200 + 380) / 2, 1);
    const auto copy = [&](AcDbObjectId from, const QString& rows, AcDbObjectId to) {
        run("ATTEDIT\n" + pick(from) + "\n<enter>\n[179] 1054=" + rows + " 復制\n" + pick(to) + "\n[179] OK");
    };
    const AcDbObjectId falling = shelf();
    breakUp(falling, draw("PLINE\n-100,420\n1100,180\n<enter>"));
    copy(below, "長(L),寬(W)", falling);
    EXPECT_NEAR(volumeOf(falling) / kThick, 900 * (200 + 380) / 2, 1);
    copy(above, "長(L)", below);
    EXPECT_EQ(boxOf(below), "0,0,0 1100,420,18");
    EXPECT_NEAR(volumeOf(below) / kThick, 1100 * (200 + 420) / 2, 1);
    // With a slanted end, the dragged width changes the length.
    const AcDbObjectId leaning = breakUp(shelf(), draw("PLINE\n470,-90\n730,690\n<enter>"));
    perform({"ScaleXY", pick(leaning), "~0,-1", "300,300", "-100,450"});
    EXPECT_EQ(boxOf(leaning), "-100,0,0 650,450,18");

    // A new outline is taken at its own size, and keeps its slant too.
    const QString edit = "ATTEDIT\n" + pick(slanted) + "\n<enter>\n[179] 1054=%1 修改\n%2\n[179] OK";
    const AcDbObjectId line = draw("PLINE\n0,0\n400,0\n300,500\n0,500\nC");
    run(edit.arg("板外形線", pick(line)));
    EXPECT_NEAR(volumeOf(slanted) / kThick, 350 * 500, 1);
    run(edit.arg("寬(W)", "[244] 寬=400 OK"));
    EXPECT_NEAR(volumeOf(slanted) / kThick, 360 * 400, 1);
}

TEST_F(Reshaping, APickBreaksItsGroupUnlessTheUserHasSwitchedGroupsOff) {
    const AcDbObjectId id = shelf(), other = board({0, 0, 100}, kX * 1000, kY * 600), saw = sideAt(400);
    kiv_MakeKivGroup({id, other}, "櫃", true);
    kiv_SetObjLabelByAppName(id, kImportedQuotationData); // that of the whole cabinet
    perform({"BoardBreak", pick(id), pick(saw), "<enter>"});
    EXPECT_NE(boxOf(other), "0,0,100 1000,600,118");
    run("U\nSETVAR\npickstyle\n0");
    const AcDbObjectId second = breakUp(id, saw);
    EXPECT_EQ(boxOf(other), "0,0,100 1000,600,118");
    EXPECT_EQ(drawing().groupsOf(second).size(), 2u);
    EXPECT_EQ(drawing().entitiesWithXData(kImportedQuotationData), AcDbObjectIdArray{id});
}

TEST_F(Reshaping, EachPieceHasTheHolesThatReachIt) {
    const AcDbObjectId id = shelf();
    const auto whole = openAs<Board>(id);
    const auto drill = [&](const AcGePoint3d& at, const AcGeVector3d& out, double radius, double depth) {
        const AcGePoint3d centre = ucsToWorld(at), outside = ucsToWorld(at + out);
        whole->editCaves().push_back(
            {{ArcShape{centre, outside - centre, radius}}, 0, depth == 0, depth, centre, outside});
    };
    drill({200, 300, 18}, kZ, 20, 0);
    drill({409, 450, 18}, kZ, 50, 0); // in the cut
    drill({0, 100, 9}, -kX, 4, 30);
    drill({0, 200, 9}, -kX, 2, 518); // 100 beyond the cut
    ASSERT_TRUE(whole->Rebuild());

    const AcDbObjectId left = breakUp(id, sideAt(400));
    ASSERT_FALSE(left.isNull());
    const double halfHole = (2500 * std::acos(9.0 / 50) - 9 * std::sqrt(2500 - 81)) * kThick;
    EXPECT_NEAR(volumeOf(id), 582 * 600 * kThick - halfHole - kPi * 4 * 100, 1);
    EXPECT_NEAR(volumeOf(left), 400 * 600 * kThick - halfHole - kPi * (400 * kThick + 16 * 30 + 4 * 400), 1);
    const auto right = openAs<Board>(id);
    EXPECT_EQ(right->storedCaves().size(), 2u);
}

TEST_F(Reshaping, GroovesAndUnitedSolidsAreNotDoubled) {
    const AcDbObjectId id = shelf();
    const auto whole = openAs<Board>(id);
    const AcGeMatrix3d place = kiv_GetUcsMatrix(ucsToWorld({}), ucsToWorld({1, 0, 0}), ucsToWorld({0, 1, 0}));
    for (const auto& [y, end] : {std::pair(100.0, 900.0), {300.0, 300.0}}) {
        tagMillCaveData groove{.facePoint = ucsToWorld({0, 0, 18}),
                               .dirPoint = ucsToWorld({0, 0, 100}),
                               .section = {polygonThrough({{-5, -4}, {5, -4}, {5, 1}, {-5, 1}}, true)}};
        groove.path = {polygonThrough({{100, y}, {end, y}}, false)};
        groove.path.transformBy(place);
        whole->editMillCaves().push_back(groove);
    }
    KivPrimitive knob;
    knob.operation = KivPrimitive::Unite;
    knob.radius = 15;
    for (AcGePoint3d* point : {&knob.p0, &knob.p1, &knob.p2, &knob.p3})
        *point = ucsToWorld(*point + AcGeVector3d{200, 500, 18});
    whole->AppendPrimitive(knob);
    ASSERT_TRUE(whole->Rebuild());

    const AcDbObjectId left = breakUp(id, sideAt(400));
    ASSERT_FALSE(left.isNull());
    EXPECT_NEAR(volumeOf(id), 582 * 600 * kThick - 482 * 40, 1);
    EXPECT_NEAR(volumeOf(left), 400 * 600 * kThick - 500 * 40 + kPi * 2 / 3 * 15 * 15 * 15, 1);
    const auto right = openAs<Board>(id);
    EXPECT_EQ(right->storedMillCaves().size(), 1u);
}

TEST_F(Reshaping, FittingsGoWithThePieceThatHoldsThem) {
    const AcDbObjectId id = shelf(), side = sideAt(-18);
    for (AcDbObjectId joined : {side, sideAt(1000)})
        run(QStringList{"BiasDowelFix", pick(id), pick(joined), "<enter>", "<enter>",
                        "[偏心連接件 + 圓榫 定位] OK"}
                .join('\n'));
    const AcDbObjectIdArray all = openAs<Board>(id)->GetHardWare(),
                            atSide = openAs<Board>(side)->GetHardWare();
    ASSERT_FALSE(atSide.empty());

    const AcDbObjectId left = breakUp(id, sideAt(400));
    ASSERT_FALSE(left.isNull());
    EXPECT_EQ(openAs<Board>(left)->GetHardWare(), atSide);
    EXPECT_EQ(openAs<Board>(side)->GetHardWare(), atSide);
    EXPECT_EQ(openAs<Board>(id)->GetHardWare().size(), all.size() - atSide.size());
    EXPECT_EQ(drawing().groupsOf(atSide[0]), drawing().groupsOf(left));
}

TEST_F(Reshaping, APolylineCutsWithACopyOfItself) {
    const AcDbObjectId id = shelf({strip(0, 0)});
    const AcDbObjectId line = draw("PLINE\n300,-50,77\n300,200\n700,200\n700,650\n<enter>");
    kiv_SetObjColor(line, 1);
    const QString before = run("LIST\n" + pick(line));
    const AcDbObjectId second = breakUp(id, line);
    ASSERT_FALSE(second.isNull());
    EXPECT_NEAR(volumeOf(id), (700 * 200 + 300 * 400) * kThick, 1);
    EXPECT_NEAR(volumeOf(second), (300 * 200 + 700 * 400) * kThick, 1);
    EXPECT_EQ(bandsOf(second), "0-3 strip 2");
    EXPECT_EQ(run("LIST\n" + pick(line)), before);
}

TEST_F(Reshaping, ALineMayEndAtTheEdges) {
    const QString rectangle = "RECTANG\n0,0\n1000,600",
                  legs = "PLINE\n0,0\n1000,0\n1000,600\n700,600\n700,200\n300,200\n300,600\n0,600\nC";
    const struct {
        QString outline, line;
        double area;
    } cases[] = {
        {rectangle, "300,0\n500,600", 400 * 600},
        {rectangle, "0,0\n1000,600", 500 * 600},
        {rectangle, "300,0.004\n500,599.996", 400 * 600},
        {legs, "1000,500\n300.004,500", 300 * 100}, // to the other leg, but not into it
    };
    for (const auto& c : cases) {
        const AcDbObjectId id = drawnBoard(c.outline);
        const double whole = volumeOf(id);
        const AcDbObjectId second = breakUp(id, draw("PLINE\n" + c.line + "\n<enter>"));
        ASSERT_FALSE(second.isNull()) << c.line.toStdString();
        EXPECT_NEAR(std::min(volumeOf(id), volumeOf(second)), c.area * kThick, 20) << c.line.toStdString();
        EXPECT_NEAR(volumeOf(id) + volumeOf(second), whole, 1) << c.line.toStdString();
    }
}

TEST_F(Reshaping, ACurvedBoardCutsWhereItStandsNow) {
    AcDbObjectId arc = drawing().append(std::make_unique<AcDbArc>(AcGePoint3d{}, kZ, 300, -0.5, 2));
    const AcDbObjectId divider = kiv_MakeCurveBoard("彎板", 200, 18, arc), id = shelf();
    kiv_DeleteObj(arc);
    kiv_TransformById(divider, ucsMatrix());
    const AcDbObjectId corner = breakUp(id, divider, "1");
    ASSERT_FALSE(corner.isNull());
    EXPECT_NEAR(volumeOf(corner), kPi / 4 * 290 * 290 * kThick, 1);
    EXPECT_NEAR(volumeOf(id), (1000 * 600 - kPi / 4 * 310 * 310) * kThick, 1);
}

TEST_F(Reshaping, BandsFindTheirEdgesOnEveryOutline) {
    const auto frontBand = [](Board& b) { b.sealEdge.segments = {strip(0, 1)}; };
    const AcDbObjectId clockwise = drawnBoard("PLINE\n0,0\n0,600\n1000,600\n1000,0\nC", frontBand);
    const AcDbObjectId stretched = drawnBoard("RECTANG\n0,0\n10,10", [&](Board& b) {
        frontBand(b);
        b.styleData.random.SameSize = false;
    });
    const AcDbObjectId mirrored = board({1000, 0, 0}, kX * 1000, kY * 600, kThick, frontBand);
    run("MIRROR\n" + pick(mirrored) + "\n1000,0\n1000,1\nY");
    const AcDbObjectId back = board({-50, 318, -100}, kX * 1100, kZ * 300);
    for (AcDbObjectId id : {clockwise, stretched, mirrored}) {
        const AcDbObjectId front = breakUp(id, back);
        ASSERT_FALSE(front.isNull());
        EXPECT_EQ(boxOf(front), "0,0,0 1000,300,18");
        EXPECT_EQ(bandsOf(front), "1-2 strip 2");
        EXPECT_EQ(bandsOf(id), "");
    }
}

TEST_F(Reshaping, RoundBoardsStayRound) {
    for (const auto style : {Kiv::Board_Style::Circle, Kiv::Board_Style::Ellipse}) {
        const AcDbObjectId id = board({}, kX * 600, kY * 600, kThick, [&](Board& b) {
            b.style = style;
            b.sealEdge.segments = {strip(0, 0)};
        });
        const AcDbObjectId half = breakUp(id, sideAt(291), "-9");
        ASSERT_FALSE(half.isNull());
        const double volume = kPi / 2 * 300 * 300 * kThick;
        EXPECT_NEAR(volumeOf(half), volume, style == Kiv::Board_Style::Circle ? 1 : volume / 500);
        EXPECT_NE(bandsOf(half), "");
    }
}

// What a board of the carcass or a door stores behind the items of every board, without its places.
ResbufList ownItems(AcDbObjectId id) {
    const auto board = openAs<Board>(id);
    ResbufList items = board->PrepareXData();
    items.erase(items.begin() + 5, items.begin() + board->Board::PrepareXData().size());
    std::erase_if(items, [](const resbuf& item) { return item.code == XCode::WorldPoint; });
    return items;
}

TEST_F(Reshaping, CarcassBoardsAndDoorsKeepTheirClassAndData) {
    run("Unit1\n[柜單元框架] 寬=800 深=500 高=900 OK\n0,0,0\n"
        "inlay_door\n$3\n$4\n$1\n$2\n[旋轉門] 開向=雙開 OK\n"
        "MIRROR\nall\n-100,0\n-100,1\nN");
    const AcDbObjectIdArray boards = drawing().entities();
    ASSERT_EQ(boards.size(), 16u);
    for (AcDbObjectId id : boards) {
        kiv_TransformById(id, ucsMatrix());
        const auto whole = openAs<Board>(id);
        SCOPED_TRACE(whole->ClassName().toStdString());
        const ResbufList items = ownItems(id);
        AcGeVector3d ex, ey, ez;
        whole->GetVector3d(ex, ey, ez);
        const auto across = [&](double x) {
            const AcGePoint3d at = whole->p0 + ex * x;
            return kiv_MakeBoard("", 100, 100, 10, at, at + ey, at + ez, at + ex, 0);
        };
        changeEnd("BoardExtend", across(-50), id);
        EXPECT_NEAR(openAs<Board>(id)->L, whole->L + 40, 1e-6);
        const AcDbObjectId second = breakUp(id, across(100));
        ASSERT_FALSE(second.isNull());
        EXPECT_NEAR(openAs<Board>(id)->L, whole->L - 110, 1e-6);
        EXPECT_NEAR(openAs<Board>(second)->L, 140, 1e-6);
        EXPECT_EQ(ownItems(id), items);
        EXPECT_EQ(ownItems(second), items);
    }
}

// A closet 836 wide and 1200 high in the world's system, with its front at y = 0: sides, top, floor and back.
struct ReshapingACloset : Reshaping {
    ReshapingACloset() { run("UCS\nW\nUnit1\n[柜單元框架] 寬=836 深=500 高=1200 OK\n0,0,0\nERASE\n$6"); }
};

TEST_F(ReshapingACloset, PiecesStayInTheirDrawerAndTheirCloset) {
    run("drawer\n$3\n$4\n$1\n$2\n[生成抽屜] OK\nmakegroup\nall\nOpenDrawer\n$7\n0,-300\n<esc>");
    AcDbObjectId divider = sideAt(400);
    perform({"BoardBreak", "all", pick(divider), "<enter>"});
    kiv_DeleteObj(divider);
    const AcDbObjectIdArray all = drawing().entities();
    ASSERT_EQ(all.size(),
              17u); // with a piece of top, floor and back, and of the drawer's front, back and floor
    const AcDbObjectId top = all[11], front = all[14];

    run("CloseDrawer\n" + pick(front) + "\n<esc>");
    EXPECT_EQ(boxOf(front), "20,0,20 400,18,1168");
    // Both pieces of the drawer's floor lie in grooves.
    EXPECT_TRUE(run("CHK_interfere\nall").contains("板與板之間無干涉"));

    run("MOVE\n$1\n0,0\n0,0,1000\nThickDrag\n" + pick(top) + "\n<enter>\nN\n5");
    EXPECT_EQ(boxOf(top), "0,0,2175 400,500,2205");
    EXPECT_EQ(boxOf(all[2]), "418,0,2170 836,500,2200");
    EXPECT_EQ(boxOf(front), "20,0,1020 400,18,2168");
}

TEST_F(ReshapingACloset, ThePiecesOfAnOpenDoorShutSideBySide) {
    run("inlay_door\n$3\n$4\n$1\n$2\n[旋轉門] 門樣式=方板 開向=左開 OK\nopenBd\n$6\n-90\n<esc>");
    const AcDbObjectId door = drawing().lastEntity();
    const AcDbObjectId atHinges = breakUp(door, board({0, -300, 0}, kX * 100, kZ * 100));
    run("ResotreAll");
    EXPECT_EQ(boxOf(atHinges), "19,0,19 319,18,1169");
    EXPECT_EQ(boxOf(door), "337,0,19 817,18,1169");
}

TEST_F(Reshaping, WhatIsNotCutThroughStaysWhole) {
    const AcDbObjectId id = shelf({strip(0, 0, 30)});
    const auto before = [&] { return run("LIST\n" + pick(id)); };
    const QString whole = before();
    const AcDbObjectId dividers[] = {
        shelf(),
        sideAt(982),
        sideAt(990),
        sideAt(10), // the second piece is narrower than its band
        draw("PLINE\n300,-50\n300,300\n<enter>"),
        draw("PLINE\n300,-50\n300,650\n500,650\n500,300\n<enter>"),
        draw("PLINE\n300,300\n300,650\n500,650\n500,300\n<enter>"),
    };
    for (AcDbObjectId divider : dividers)
        EXPECT_TRUE(breakUp(id, divider).isNull()) << boxOf(divider);
    EXPECT_EQ(before(), whole);
    EXPECT_TRUE(perform({"BoardBreak", pick(id), pick(draw("RECTANG\n300,-50\n500,650"))})
                    .contains("划分線必須是不封閉的復合線!"));
}

} // namespace
