#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/accessories/handle.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/drilling/board_slots.h"
#include "partvault/catalogue/catalogue.h"
#include "partvault/manager/hand_off.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

namespace {

class Accessories : public Installed {
protected:
    Accessories() { setInstallLabel({}); }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

    // The thickness follows from the other two axes.
    static AcDbObjectId board(const AcGePoint3d& origin, const AcGeVector3d& length,
                              const AcGeVector3d& width) {
        Board made;
        made.SetValue(length.length(), width.length(), kThick, origin, origin + length, origin + width,
                      origin + length.crossProduct(width).normal());
        EXPECT_TRUE(made.Rebuild());
        kiv_MakeAGroup({made.id});
        return made.id;
    }

    static QString textOf(const AcGeVector3d& v) {
        return kiv_FtoS(v.x, 2) + ',' + kiv_FtoS(v.y, 2) + ',' + kiv_FtoS(v.z, 2);
    }

    // Each as "kind mouth > way to the bottom, diameter or opposite corner".
    static std::string holesOf(AcDbObjectId id) {
        const auto asked = openAs<Board>(id);
        asked->GetHoles();
        QStringList lines;
        for (const tagHole& hole : asked->holes)
            lines << QString::number(hole.kind) + ' ' + textOf(hole.centre - AcGePoint3d()) + " > " +
                         textOf((hole.axisPoint - hole.centre).normal() * hole.depth) + ' ' +
                         (hole.IsRound() ? 'd' + kiv_FtoS(2 * hole.radius, 2)
                                         : textOf(hole.corner3 - AcGePoint3d()));
        return lines.join("; ").toStdString();
    }

    // x from 0 to 400, z from 0 to 700; its back is at y = 0, its front at y = -18.
    static AcDbObjectId door() { return board({}, kX * 400, kZ * 700); }
    static AcDbObjectId sideAt(double x) { return board({x, 0, 0}, kY * 500, kZ * 700); }
};

TEST_F(Accessories, HingeCupLiesTowardsTheBoardThatCarriesTheDoor) {
    const struct {
        AcGePoint3d origin;
        AcGeVector3d length, width;
        const char* cup;
    } carriers[] = {
        {{0, 0, 0}, kY * 500, kZ * 700, "1 21.5,0,600 > 0,-12,0 d35"},      // left: from the far end
        {{400, -18, 0}, kY * 500, kZ * 700, "1 378.5,0,600 > 0,-12,0 d35"}, // right, the door inset
        {{0, 0, 682}, kX * 400, kY * 500, "1 100,0,678.5 > 0,-12,0 d35"},   // a flap: from the origin
        {{0, -518, 0}, kX * 400, kY * 500, "1 100,-18,21.5 > 0,12,0 d35"},  // in front of face 5
        {{0, 500, 0}, kX * 400, kZ * 700, ""},                              // parallel
    };
    for (const auto& [origin, length, width, cup] : carriers) {
        const AcDbObjectId leaf = door(), carrier = board(origin, length, width);
        kiv_HingeFix({"鉸鏈", "JL-35", "35杯 110度"}, {leaf, carrier}, 100);
        EXPECT_EQ(holesOf(leaf), cup);
        EXPECT_EQ(holesOf(carrier), "");
        EXPECT_EQ(drawing().groupsOf(drawing().lastEntity()), drawing().groupsOf(carrier));
    }
}

// So other programs may write it.
TEST_F(Accessories, AListWithoutItemsOfItsClassMayEndBeforeItsName) {
    kiv_HingeFix({"鉸鏈", "JL-35", "35杯 110度"}, {door(), board({}, kY * 500, kZ * 700)}, 100);
    const AcDbObjectId hinge = drawing().lastEntity();
    ResbufList list = openAs<HardWare>(hinge)->PrepareXData();
    list.erase(std::ranges::find(list, resbuf(XCode::Text, "Hinge")), list.end());
    AcDbObjectPointer<AcDbEntity>(hinge, AcDb::kForWrite)->setXData(list);
    EXPECT_TRUE(openAs<HardWare>(hinge));
}

TEST_F(Accessories, HingesAndHandleGoWithAMirroredDoor) {
    const AcDbObjectId leaf = door();
    sideAt(0);
    const QString said = run(
        "HingeFix\n$1\n$2\n701\n<enter>\n<enter>\n350\n<enter>\nHandleFix\n$1\n<enter>\n<enter>\n<enter>\n");
    EXPECT_TRUE(said.contains("數值必須在 0 與 700 之間"));
    run("MIRROR\n$1\n0,0\n0,1\nY\nUpdateBd\nUpdateHw\n");
    EXPECT_EQ(holesOf(leaf),
              "1 -21.5,0,600 > 0,-12,0 d35; 1 -21.5,0,100 > 0,-12,0 d35; 1 -21.5,0,350 > 0,-12,0 d35; "
              "0 -360,-18,302 > 0,18,0 d5; 0 -360,-18,398 > 0,18,0 d5");
}

TEST_F(Accessories, EachCommandSaysHowManyItPlacesAndWhatWasThere) {
    door(), sideAt(0);
    const QString hinges = "HingeFix\n$1\n$2\n<enter>\n<enter>\n<enter>\n";
    EXPECT_TRUE(run(hinges).contains("\n布置了 2 個五金件\n"));
    EXPECT_TRUE(run("HandleFix\n$1\n<enter>\n<enter>\n<enter>\n").contains("\n布置了 1 個五金件\n"));
    EXPECT_TRUE(run(hinges).contains("\n布置了 2 個五金件，此處原有的 2 個同類五金件仍在\n"));
}

TEST_F(Accessories, ACancelledCommandPlacesNothing) {
    door(), sideAt(0), board({18, 0, 300}, kX * 364, kY * 500);
    for (const char* script : {"HingeFix\n$1\n$2\n100\n600\n", "HandleFix\n$1\n50\n50\n",
                               "ShelfFix\n$3\n$2\n37\n463\n<enter>\n1\n1\n",
                               "RandomHole\n$1\nY\nC\nB\n10\n9\n4\n", "AsseHwFix\n"}) {
        run(script + QString("<esc>\n"));
        EXPECT_EQ(drawing().entities().size(), 3u) << script;
    }
}

TEST_F(Accessories, KitchenDoorsGetTheFirstHandleAlongTheirWidth) {
    tagHwLabel label;
    ASSERT_TRUE(kiv_GetFirstHandle(label));
    const AcDbObjectId leaf = door(), handle = kiv_AddHandle(leaf, 30, 610, label);
    EXPECT_EQ(holesOf(leaf), "0 30,-18,562 > 0,18,0 d5; 0 30,-18,658 > 0,18,0 d5");
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(handle)->layer(), "拉手");
    EXPECT_EQ(drawing().groupsOf(handle), drawing().groupsOf(leaf));
    EXPECT_TRUE(kiv_AddHandle(leaf, 30, 90, {"拉手", "none", ""}).isNull());
    const auto thicker = openAs<Board>(leaf);
    thicker->H = 25;
    EXPECT_TRUE(thicker->Rebuild());
    run("UpdateHw\n");
    EXPECT_EQ(holesOf(leaf), "0 30,-25,562 > 0,25,0 d5; 0 30,-25,658 > 0,25,0 d5");
}

TEST_F(Accessories, PinsLieBelowTheShelfWhicheverWayUpItIs) {
    const AcDbObjectId upright = sideAt(0);
    board({19, 0, 300}, kX * 362, kY * 500); // with 1 mm of play
    run("ShelfFix\n$2\n$1\n<enter>\n<enter>\n<enter>\n0\n0\n");
    EXPECT_EQ(holesOf(upright), "1 18,37,297.5 > -8,0,0 d5; 1 18,463,297.5 > -8,0,0 d5");

    const AcDbObjectId other = sideAt(1000);
    board({600, 0, 318}, kY * 500, kX * 400); // face 5 looks down
    run("ShelfFix\n$-1\n$-2\n50\n400\n<enter>\n1\n0\n<enter>\n");
    EXPECT_EQ(holesOf(other), "1 1000,50,297.5 > 8,0,0 d5; 1 1000,50,329.5 > 8,0,0 d5; 1 1000,400,297.5 > "
                              "8,0,0 d5; 1 1000,400,329.5 > 8,0,0 d5");
}

TEST_F(Accessories, FreeHolesOfEveryKind) {
    const struct {
        const char *answers, *hole;
    } cases[] = {
        {"N/N/N/N/Y/<enter>/<enter>/100/50/4/10", "1 100,50,18 > 0,0,-10 d8"},
        {"N/Y/C/T/100/9/3", "0 600,100,9 > -600,0,0 d6"},
        {"N/N/N/N/N/Y/R/B/10/20/30/40/19/5", "3 10,20,0 > 0,0,5 40,60,0"}, // 19 is too deep
        {"N/N/N/N/Y/R/T/10/20/30/40", "4 10,20,18 > 0,0,-18 40,60,18"},
    };
    for (const auto& [answers, hole] : cases) {
        const AcDbObjectId drilled = board({}, kX * 600, kY * 400);
        run("RandomHole\n$-1\n" + QString(answers).replace('/', '\n') + '\n');
        EXPECT_EQ(holesOf(drilled), hole);
    }
}

// Its first corner is the origin, as that of many a first cabinet.
TEST_F(Accessories, PinsComeBackWithABoardThatWasMovedMeanwhile) {
    const QString longer = "ATTEDIT\n$%1\n<enter>\n[179] 1054=長(L) 修改\n[修改尺寸] 長=%2 OK\n[179] OK\n";
    const auto resize = [&](int length) { return longer.arg(1).arg(length) + longer.arg(2).arg(length); };
    run("GeneralBd\n[162] 樣式=方形 長=600 寬=400 厚=18 平放 OK\n0,0\n"
        "GeneralBd\n[162] 樣式=方形 長=600 寬=300 厚=18 豎放 OK\n0,418,-100\n"
        "ShelfFix\n$1\n$2\n<enter>\n<enter>\n<enter>\n<enter>\n<enter>\n" +
        resize(900) + "UpdateHw\nMOVE\nall\n0,0\n100,0\n" + resize(600) + "UpdateHw\n");
    const QString pins = run("HwCords\nall\n");
    EXPECT_TRUE(pins.contains(": 137,400,0") && pins.contains(": 663,400,0")) << pins.toStdString();
}

TEST_F(Accessories, ACommandTakesTheItemOfItsKindThatWasInstalledLast) {
    door(), sideAt(0);
    const QString hinges = "HingeFix\n$1\n$2\n<enter>\n<enter>\n<enter>\n";
    EXPECT_TRUE(run(hinges).contains("安裝: 鉸鏈 JL-35 "));
    setInstallLabel({"鉸鏈", "JL-35W", "35杯 165度"});
    setInstallLabel({"鉸鏈", "JL-26", "26杯 95度"});
    setInstallLabel({"拉手", "LS-128", "128"});
    EXPECT_TRUE(run(hinges).contains("安裝: 鉸鏈 JL-26 "));
    EXPECT_TRUE(run("HandleFix\n$1\n<enter>\n<enter>\n<enter>\n").contains("安裝: 拉手 LS-128 "));
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM Hinge WHERE [代號] = 'JL-26'"));
    EXPECT_TRUE(run(hinges).contains("安裝: 鉸鏈 JL-35W "));
}

TEST_F(Accessories, GroovesTakeTheInsertedBoardWithItsPlay) {
    const struct {
        double y, depth, margin;
        int face;
        const char* groove;
    } cases[] = {
        {100, 6, 0, 4, "3 18,100,300 > -6,0,0 18,400,318"},
        {100, 6, 1, 4, "3 18,99,299 > -7,0,0 18,401,319"},
        {350, 6, 0, 4, "3 18,350,300 > -6,0,0 18,500,318"}, // ends with the face
        {600, 6, 0, 4, ""},                                 // beside it
        {100, 0, 0, 4, ""},
        {100, 6, 0, 5, ""},
    };
    for (const auto& [y, depth, margin, face, groove] : cases) {
        const AcDbObjectId grooved = sideAt(0), shelf = board({18, y, 300}, kX * 400, kY * 300);
        const AcDbObjectId slot = kiv_MakeBoardSlot(shelf, grooved, face, depth, margin, margin, margin);
        EXPECT_EQ(holesOf(grooved), groove);
        EXPECT_EQ(drawing().groupsOf(slot), *groove ? drawing().groupsOf(shelf) : AcDbObjectIdArray());
    }
}

TEST_F(Accessories, AnAssemblyItemIsItsModelOrElseItsComponents) {
    setInstallLabel({"調整腳", "TZ-100", "H100"});
    run("AsseHwFix\n500,0,0\n");
    ASSERT_TRUE(openAs<HardWare>(drawing().lastEntity()));
    EXPECT_TRUE(run("LIST\n$1\n").contains("extents 470,-30,-100 530,30,0"));

    setInstallLabel({"腳墊組", "JD-50", "M8-D50"});
    EXPECT_TRUE(run("AsseHwFix\n0,0,0\n").contains("圖上只有 腳墊組 JD-50 M8-D50 的零件，清單不計入它們"));
    ASSERT_EQ(drawing().entities().size(), 3u);
    EXPECT_FALSE(openAs<HardWare>(drawing().lastEntity()));
    EXPECT_TRUE(run("LIST\n$3\n").contains("extents 175,-25,0 225,25,8"));

    QDir(path("HwDwg")).removeRecursively();
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
    EXPECT_TRUE(run("AsseHwFix\n0,0,0\n").contains("此五金件沒有對應的DWG圖形文件!"));
    EXPECT_TRUE(drawing().entities().empty());
}

} // namespace
