/*
 * Places library furniture with the LIBINSERT command and scripted answers, then checks where it
 * lands, which block it uses and what mark it carries. Table ends dock to the side of a desk, sofa
 * sections continue a row, and other furniture takes a point and an angle. The rounds of a loop
 * share one test's drawing, so they begin with NEW, undo what they placed or build on what is
 * there. Dwg2d lives in system parameters that outlast a test, which is why the fixture resets it.
 */
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/system_parameters.h"
#include "kivoffice/placing/library_plugins.h"
#include "platform/editor/variables.h"
#include "tests/support/test_root.h"

namespace {

class Placing : public Installed {
protected:
    ~Placing() override { systemParameters().Dwg2d = false; }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

    // The answers stand between semicolons.
    static QString place(const QString& name, QString answers) {
        return run("LIBINSERT\n辦公家具\\" + name + '\n' + answers.replace(';', '\n'));
    }

    // "x,y,z x,y,z", in whole millimetres.
    static std::string boxOf(AcDbObjectId id) {
        AcDbExtents box;
        if (const AcDbObjectPointer<AcDbEntity> entity(id); !entity || !entity->getGeomExtents(box))
            return "nothing";
        const auto text = [](const AcGePoint3d& p) {
            return QString("%1,%2,%3").arg(qRound(p.x)).arg(qRound(p.y)).arg(qRound(p.z));
        };
        return (text(box.minPoint) + ' ' + text(box.maxPoint)).toStdString();
    }

    static Normal_Data markOfLast() {
        Normal_Data mark;
        EXPECT_TRUE(ZQ_getNormalData(drawing().lastEntity(), mark));
        return mark;
    }

    static QString blockOfLast() {
        QString name;
        kiv_GetDwgBlockName(drawing().lastEntity(), name);
        return name;
    }

    void copyDrawing(const QString& from, const QString& to) const {
        QDir().mkpath(QFileInfo(path("LIB/" + to)).path());
        write("LIB/" + to, read("LIB/" + from));
    }
};

TEST_F(Placing, ATableEndFacesAwayFromItsDeskHoweverThatStands) {
    // The desk fills 0 to 1400 by 0 to 700. A point on its short side docks the end flush, from x
    // 1400 to 2100; one on its long side centres it, 700 plus or minus 350, so from 350 to 1050.
    // In the last row the end is centred on the middle of the line, y 350, and not on the picked y
    // 100.
    const struct {
        const char *desk, *then, *answers, *box;
    } cases[] = {
        {"0,0;0", "", "1400,100,750;<enter>", "1400,0,0 2100,700,750"},
        {"0,0;0", "", "0,600,0;<enter>", "-700,0,0 0,700,750"},
        {"0,0;0", "", "100,700,750;<enter>", "350,700,0 1050,1400,750"},
        {"0,0;0", "", "100,0,750;<enter>", "350,-700,0 1050,0,750"},
        {"5000,0,3000;90", "", "4900,1400,3750;<enter>", "4300,1400,3000 5000,2100,3750"},
        {"0,0;0", "MIRROR\n$1\n0,0\n0,1\nY", "-1400,100,750;<enter>", "-2100,0,0 -1400,700,750"},
        {"0,0;0", "UCS\n3\n300,0\n300,1\n0,0", "1400,100,750;<enter>", "1400,0,0 2100,700,750"},
        {"9000,0;0", "Primitive_Box\n0,0,3725\n1400,700\n25\nPrimitive_Box\n20,20,3000\n25,600\n725",
         "1400,100,3750;<enter>", "1400,0,3000 2100,700,3750"}, // made of boards, on the upper floor
        // No block there: the direction is asked for, and nothing is mirrored.
        {"0,0;0", "", "3000,0;3000,10", "2650,0,0 3350,700,750"},
        {"0,0;0", "LINE\n3000,0\n3000,700\n<enter>", "3000,100;3100,350", "3000,0,0 3700,700,750"},
    };
    for (const auto& each : cases) {
        run("NEW");
        place("辦公桌\\辦公桌1400", each.desk);
        run(each.then);
        const QString printed = place("桌端\\扇形桌端700", each.answers);
        EXPECT_EQ(boxOf(drawing().lastEntity()), each.box) << printed.toStdString();
        // The mark keeps $: in place of the install root and drops the suffix, so it does not
        // depend on where the library is installed.
        EXPECT_EQ(markOfLast().drawingName, "$:\\LIB\\辦公家具\\桌端\\扇形桌端700");
    }
}

TEST_F(Placing, EachSpaceBarTurnsAListedTableEndOver) {
    place("辦公桌\\辦公桌1400", "0,0;0");
    // Two spaces cancel out, the inputs ~5,5 and x between them neither flip nor finish, and a
    // point such as 9,9 finishes like enter.
    for (const auto& [keys, isMirrored] : {std::pair{"<enter>", false},
                                           {"<space>;<enter>", true},
                                           {"<space>;~5,5;x;<space>;<enter>", false},
                                           {"<space>;9,9", true}}) {
        place("桌端\\扇形桌端700", QString("1400,100,750;") + keys);
        ASSERT_EQ(drawing().entities().size(), 2u) << keys;
        // The box is the same either way, so the sign of the determinant has to tell a mirrored
        // end.
        EXPECT_EQ(boxOf(drawing().lastEntity()), "1400,0,0 2100,700,750");
        EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(drawing().lastEntity())->blockTransform().det() < 0,
                  isMirrored)
            << keys;
        EXPECT_EQ(markOfLast().handle, drawing().lastEntity().handle());
        run("U");
        ASSERT_EQ(drawing().entities().size(), 1u);
    }
    EXPECT_FALSE(place("桌端\\半圓桌端700", "1400,100,750").contains("空格鍵"));
    // The list is read anew at the insertion, and the blank after the comma does not count.
    write("kivdat/LibraryModels.ini", "MirrorableTables=a1, 半圓桌端700\n");
    EXPECT_TRUE(place("桌端\\半圓桌端700", "0,100,750").contains("空格鍵"));
}

TEST_F(Placing, SofaSectionsFollowEachOtherAndBendsCloseARing) {
    // Each space adds a section. Four straight ones of 560 end at 2240; four quarter turns, or
    // eight of 45 degrees, come back to the start. The outer bend turns about (-912, 0), so its
    // second section starts near (-267, 645); the inner one turns about (751, 0), and its second
    // starts near (220, 531).
    const struct {
        const char* model;
        int spaces;
        AcGePoint3d second, behindTheLast;
    } cases[] = {{"直沙發", 3, {0, 560, 0}, {0, 2240, 0}},
                 {"轉角沙發", 3, {315, 315, 0}, {}},
                 {"外弧沙發", 7, {-912 + 912 / std::sqrt(2), 912 / std::sqrt(2), 0}, {}},
                 {"內弧沙發", 7, {751 - 751 / std::sqrt(2), 751 / std::sqrt(2), 0}, {}}};
    const auto positionOf = [](AcDbObjectId id) {
        return AcDbObjectPointer<AcDbBlockReference>(id)->position;
    };
    for (const auto& [model, spaces, second, behindTheLast] : cases) {
        SCOPED_TRACE(model);
        run("NEW");
        place(QString("沙發\\") + model, "0,0;90;" + QString("<space>;").repeated(spaces) + "<enter>");
        ASSERT_EQ(drawing().entities().size(), spaces + 1u);
        EXPECT_LT(positionOf(drawing().entities()[1]).distanceTo(second), 1e-6);
        place("沙發\\直沙發", "<enter>"); // goes on without a question
        ASSERT_EQ(drawing().entities().size(), spaces + 2u);
        EXPECT_LT(positionOf(drawing().lastEntity()).distanceTo(behindTheLast), 1e-6);
        run("U\nU");
        EXPECT_TRUE(drawing().entities().empty());
    }
}

TEST_F(Placing, AMirroredRowOfSofasGoesOnMirrored) {
    place("沙發\\轉角沙發", "0,0;0;<enter>");
    run("MIRROR\n$1\n0,0\n0,100\nY");
    // The row grows downwards by 560 a section: from -315 to -875, then to -1435.
    for (const char* box : {"-630,-875,0 0,-315,720", "-630,-1435,0 0,-875,720"}) {
        place("沙發\\直沙發", "<enter>");
        EXPECT_EQ(boxOf(drawing().lastEntity()), box);
        EXPECT_LT(AcDbObjectPointer<AcDbBlockReference>(drawing().lastEntity())->blockTransform().det(), 0);
    }
}

TEST_F(Placing, ARowOfSofasStartsAtTheEdgeOfOtherFurniture) {
    place("文件柜\\活動柜400", "0,0;0");
    // The point on the cabinet's edge gives the direction as well. The first section reaches from
    // x 400 to 960, the second from 960 to 1520, and the escape leaves them standing.
    place("沙發\\直沙發", "400,100,0;<space>;<esc>");
    EXPECT_EQ(boxOf(drawing().lastEntity()), "960,-65,0 1520,565,720");
}

TEST_F(Placing, ThePlanFormIsTakenWhereThereIsOne) {
    systemParameters().Dwg2d = true;
    copyDrawing("辦公家具/辦公桌/辦公桌1400.dwg", "辦公家具/a/desk1.4.dwg");
    copyDrawing("辦公家具/辦公桌/辦公桌1600.dwg", "辦公家具/b/desk1.4.dwg");
    copyDrawing("一般圖庫/家具設計圖庫/方腳40x100.dwg", "辦公家具/a/foot.dwg");
    // The dot in desk1.4 does not start a suffix. Both folders have a desk1.4, and Kiv2d_DESK1.4
    // is already taken by the 1400 one, so the one in b is inserted whole, 750 high. The foot has
    // no plan form and is inserted whole too.
    const struct {
        const char *name, *block, *box;
        bool isWhole;
    } cases[] = {{"a\\desk1.4", "Kiv2d_DESK1.4", "-700,0,0 0,1400,0", false},
                 {"A/DESK1.4.DWG", "Kiv2d_DESK1.4", "-700,0,0 0,1400,0", false},
                 {"b\\desk1.4", "desk1.4", "-700,0,0 0,1600,750", true}, // the name is another's
                 {"a\\foot", "foot", "-30,-30,-100 30,30,0", true}};
    for (const auto& each : cases) {
        place(each.name, "0,0;90");
        EXPECT_EQ(blockOfLast(), each.block);
        EXPECT_EQ(boxOf(drawing().lastEntity()), each.box);
        EXPECT_EQ(markOfLast().flag, each.isWhole) << each.name;
    }
    // The file changes under a name that the drawing has already used: the new insertion shows
    // 1600, while the one placed first keeps 1400.
    copyDrawing("辦公家具/辦公桌/辦公桌1600.dwg", "辦公家具/a/desk1.4.dwg");
    place(cases[0].name, "0,0;90");
    EXPECT_EQ(boxOf(drawing().lastEntity()), "-700,0,0 0,1600,0");
    EXPECT_EQ(boxOf(drawing().entities().front()), cases[0].box);
}

TEST_F(Placing, AnotherInstallationGoesOnWithTheBlocksOfADrawing) {
    const QString desk = "LIB/辦公家具/辦公桌/辦公桌1400.dwg", root = "var/lib/my kiv/";
    place("辦公桌\\辦公桌1400", "0,0;0");
    QDir().mkpath(QFileInfo(path(root + desk)).path());
    write(root + desk, read(desk));
    // The other root holds the same desk at the same place and, here, a longer desk with the same
    // file name in another folder. Only the first may go by the block already in the drawing.
    write(root + "LIB/辦公家具/辦公桌1400.dwg", read("LIB/辦公家具/辦公桌/辦公桌1600.dwg"));
    setInstallRoot(path(root));
    place("辦公桌\\辦公桌1400", "0,0;0");
    EXPECT_EQ(drawing().entities().size(), 2u);
    EXPECT_EQ(blockOfLast(), "辦公桌1400");
    place("辦公桌1400", "0,0;0"); // of another folder
    EXPECT_EQ(boxOf(drawing().lastEntity()), "0,0,0 1600,700,750");
}

TEST_F(Placing, ACancelOrADamagedFileLeavesDrawingSnapAndCoordinatesAlone) {
    for (const char* folder : {"辦公桌", "桌端", "沙發"})
        write(QString("LIB/辦公家具/%1/damaged.dwg").arg(folder), "no drawing");
    // These values are not the defaults, so a reset to defaults would show as well as a forgotten
    // restore.
    run("POINT\n9000,0\nUCS\n3\n5,5\n5,6\n0,5\nSETVAR\nosmode\n3");
    const AcGeMatrix3d system = ucsMatrix();
    const size_t blocks = drawing().blocks().size();
    for (const auto& [name, answers] : {std::pair{"辦公桌\\辦公桌1400", "<esc>"},
                                        {"辦公桌\\辦公桌1400", "0,0;<esc>"},
                                        {"桌端\\半圓桌端700", "<esc>"},
                                        {"桌端\\半圓桌端700", "0,0;<esc>"},
                                        {"沙發\\直沙發", "0,0;<esc>"},
                                        {"辦公桌\\damaged", "0,0;0"},
                                        {"桌端\\damaged", "0,0;1,0"},
                                        {"沙發\\damaged", "0,0;0"}}) {
        // The insertion runs inside the trace's argument; without this line nothing would be
        // tested.
        SCOPED_TRACE(place(name, answers).toStdString());
        EXPECT_EQ(drawing().entities().size(), 1u);
        EXPECT_FALSE(kiv_IsLibDwg(drawing().lastEntity()));
        EXPECT_EQ(drawing().blocks().size(), blocks);
        EXPECT_EQ(acedGetVar("osmode").toInt(), 3);
        EXPECT_TRUE(ucsMatrix() == system);
    }
}

TEST_F(Placing, AHandlerSaysWhyItInsertedNothing) {
    const QString desk = "DWGNAME|$:\\LIB\\辦公家具\\辦公桌\\辦公桌1400";
    EXPECT_EQ(InsertRoundTableFromLib({desk, "PROGTYPE|INSERT2D"}), LibraryInsert::OtherType);
    EXPECT_EQ(InsertSofaFromLib({desk + "0", "progtype|sofains1"}), LibraryInsert::NothingInserted);
    withAnswers("<esc>", [&] {
        EXPECT_EQ(Insert2dBlockFromLib({desk, "PROGTYPE|INSERT2D"}), LibraryInsert::NothingInserted);
    });
    EXPECT_TRUE(drawing().entities().empty());
}

// The desk's two texts: on its top and in its plan symbol.
TEST_F(Placing, TheAttributeCommandsChangeThePickedFurnitureOnly) {
    place("辦公桌\\辦公桌1400", "0,0;0");
    place("辦公桌\\辦公桌1400", "0,2000;0");
    auto style = std::make_unique<AcDbTextStyleTableRecord>();
    style->name = "Labels";
    drawing().addRecord(std::move(style));
    const auto label = [](int desk) {
        // Hands out a copy, so the desk is closed again before the next command runs.
        return AcDbObjectPointer<AcDbBlockReference>(drawing().entities()[desk])->attributes.at(0);
    };
    run("HideAttdef\n$1");
    EXPECT_TRUE(label(0).invisible);
    EXPECT_FALSE(label(1).invisible);
    run("ShowAttdef\nall\nModifyAttTextHeight\n$1\n120\nModifyAttTextStyle\n$1\n[選擇字樣式] 1054=Labels OK");
    // Mirroring leaves the text running to the left, a negative cosine; UpdateAttDisp has to turn
    // it round.
    run("MIRROR\n$1\n0,0\n0,1\nY");
    EXPECT_LT(std::cos(label(0).rotation), 0);
    // Writing the drawing to DXF and opening it anew shows that the changes survive in the file.
    run("UpdateAttDisp\n$1\nSAVEAS\n" + path("a.dxf") + "\nNEW\nOPEN\n" + path("a.dxf"));
    EXPECT_FALSE(label(0).invisible);
    EXPECT_GT(std::cos(label(0).rotation), 0);
    EXPECT_EQ(label(0).height, 120);
    EXPECT_EQ(label(0).textStyle, "Labels");
    EXPECT_EQ(label(1).height, 80);
}

} // namespace
