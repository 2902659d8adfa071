#include "kivadd/model/part_factory.h"
#include "kivadd/shell/text_files.h"
#include "partvault/catalogue/catalogue.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/full_disk.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

namespace {

const QString kAllOnce = "PriceList\nall\n<enter>\n";
const QString kToTheEnd = "\n[617] OK\n[file] cancel";
const QByteArray kAssignmentHead = "Paint & Glue DataVersion=1\n";

class PriceList : public Installed {
protected:
    // Between the titles and the two sections that are always there.
    static QString listed() {
        QStringList lines;
        kiv_ReadStringFile("C:\\Price.lst", lines);
        return lines.mid(2, lines.size() - 4).join('\n');
    }

    static QString customLine(const QString& answers) {
        return "LINE\n0,0\n100,0\n<enter>\nCtmPropAssign\n$-1\n[431] " + answers + " OK\n";
    }
};

TEST_F(PriceList, ReachesTheWorkbookWithTheSumOfAllPrices) {
    addSolidBoard({.name = "側板,左", .code = "007", .bands = {tape(0, 1)}});
    addSolidBoard({.name = "背板", .H = 3, .layers = {fibreboard()}});
    run(customLine("1139=燈 1131=#3 1009=12.5") + "PriceList\nall\n2\n[621] OK" + kToTheEnd);
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).mid(2).join('\n'),
              "#1|側板，左|007|600x400x18|#2|刨花板|PB|#18|刨花板|#0.24|平方米|#2|#40|#1|#19.2\n"
              "|||||白色PVC封邊帶|EW|#2|封邊帶|#0.6|米|#2|#2.2|#1|#2.64\n"
              "|||||熱熔膠|J01||膠水|#0.0108|平方米|#2|#3|#1|#0.07|#21.91\n"
              "#2|背板||600x400x3|#2|中密度纖維板|MDF|#3|纖維板|#0.24|平方米|#2|#14|#1|#6.72|#6.72\n"
              "3 外購件\n"
              "#4|燈||||||||||#2|#12.5||#25|#25\n"
              "5 低值\n"
              "6 包裝\n"
              "合計|||||||||||||||#53.63");
}

// Each board costs 0.01 m2 x 14.4 = 0.144.
TEST_F(PriceList, TheSumIsThatOfThePrintedPrices) {
    tagBoardMat layer = fibreboard();
    layer.price = 14.4;
    for (const char* name : {"A", "B", "C"})
        addSolidBoard({.name = name, .L = 100, .W = 100, .layers = {layer}});
    run(kAllOnce + "[621] OK" + kToTheEnd);
    const QStringList rows = rowsOfWorkbook(lastOpenedFile());
    EXPECT_EQ(rows.filter("|#0.14").size(), 3);
    EXPECT_EQ(rows.last(), "合計|||||||||||||||#0.42");
}

// Two skins of 0.72 m2. The frame covers 0.1376 m2, is 20 thick and is glued on both sides. The lipping is
// 3.6 m x 26 x 6.
TEST_F(PriceList, AHollowTopWithALippingCostsTheSameWhenMirrored) {
    write("kivdat/PGlueSet.dat", kAssignmentHead + "人造板之間使用的膠水^萬能膠^J03^膠水^^1^5^^\n"
                                                   "所有封邊木方使用的膠水^白乳膠^J02^膠水^^1^2^^\n");
    const tagEdgeMat lipping{{"", "白橡木方", "SO", "木方", "6", 1.2, 9500}};
    const auto top = openAs<Board>(addSolidBoard(
        {.L = 1200, .W = 600, .H = 26, .layers = {fibreboard(), fibreboard()}, .bands = {lipping}}));
    const tagFrameBoardTemp rail{.length = 1200, .width = 40, .label = "松木方 SP"},
        stile{.length = 520, .width = 40, .label = "松木方 SP"};
    kiv_SetFrameData(*top, {{.strips = {rail, stile, rail, stile}, .thickness = 20}});
    for (const QString before : {"", "MIRROR\nall\n0,0\n1,2\nY\n"}) {
        run(before + kAllOnce + "[621] OK" + kToTheEnd);
        EXPECT_EQ(listed(), "1,板,,1200x600x26,1,中密度纖維板,MDF,3,纖維板,1.44000,平方米,1,14,1,20.160,,\n"
                            " , , , , ,松木方,SP,20,木方,0.00275,立方米,1,2400,1,6.605, \n"
                            " , , , , ,白橡木方,SO,6,木方,0.00056,立方米,1,9500,1.2,6.402, \n"
                            " , , , , ,萬能膠,J03,,膠水,0.2752,平方米,1,5,1,1.376, \n"
                            " , , , , ,白乳膠,J02,,膠水,0.0936,平方米,1,2,1,0.187,34.73");
    }
}

// Materials chosen on two days, between which their prices changed
TEST_F(PriceList, EqualBoardsHaveRowsOfTheirOwnWhileTheirOldPricesCount) {
    const auto at = [](double price, auto material, double factor = 1) {
        material.price = price;
        material.factor = factor;
        return material;
    };
    const tagBoardMat old = at(50, veneer()), base = chipboard();
    addSolidBoard({.layers = {old, base, veneer()}});
    addSolidBoard({.layers = {veneer(), base, old}}); // turned over
    addSolidBoard({.layers = {veneer(), base, veneer()}});
    addSolidBoard({.layers = {veneer(), at(40, base, 1.25), veneer()}});
    addSolidBoard({.layers = {veneer(), at(40.001, base), veneer()}}); // prints the same
    addSolidBoard({.name = "邊", .bands = {tape(0, 1)}});
    addSolidBoard({.name = "邊", .bands = {at(0, tape(0, 1))}});
    addSolidBoard({.name = "角", .bands = {tape(0, 2)}});
    addSolidBoard({.name = "角", .bands = {tape(0, 1), tape(1, 2)}}); // one after the other
    addSolidBoard({.name = "角", .bands = {at(0, tape(0, 1)), tape(1, 2)}});
    addSolidBoard({.name = "角", .bands = {tape(0, 1), at(0, tape(1, 2))}});
    const QString line = "LINE\n0,0\n100,0\n<enter>\n", addVeneer = "[733] 選擇\n[626] 1054=白橡木皮 OK\n",
                  stool = "CtmPropAssign\n$-1\n[431] 1139=凳 1006=1 1313=1 材料\n" + addVeneer,
                  done = "[733] OK\n[431] OK\n";
    run(line + stool + done + "MatPrice\n[530] 1193=面材 材料=白橡木皮 修改\n[535] 1019=60 OK\n[530] OK\n" +
        stool + done + line + stool + addVeneer + done);
    const auto counts = [] {
        QStringList parts;
        for (const QString& line : listed().split('\n')) {
            if (!line.startsWith(' '))
                parts += line.section(',', 1, 1) + line.section(',', 4, 4);
        }
        return parts.join(' ').toStdString();
    };
    const QString note =
        "白橡木皮 VO 0.5, 刨花板 PB 18, 白色PVC封邊帶 EW 2: 價格或折算系數和原材料庫現在的不一樣";
    EXPECT_EQ(run(kAllOnce + "[621] 1089=off OK" + kToTheEnd).count(note), 1);
    EXPECT_EQ(counts(), "板2 板2 板1 邊1 邊1 角2 角1 角1 凳1 凳1");
    EXPECT_TRUE(listed().contains(
        "平方米,1,58,1,58.000,,\n , , , , ,白橡木皮,VO,0.5,面材,1,平方米,1,60,1,60,118.00"));
    EXPECT_EQ(run(kAllOnce + "[621] 1089=on OK" + kToTheEnd).count("原材料庫現在"), 0);
    EXPECT_EQ(counts(), "板5 邊2 角4 凳2");
}

// The drawing's board costs 40 for the square metre; the library has renamed it, or has it in another
// thickness.
TEST_F(PriceList, AMaterialThatTheLibraryHasNoLongerIsNamed) {
    tagBoardMat former = chipboard(), thinner = chipboard();
    former.name = "舊刨花板";
    thinner.thickness = "17";
    tagEdgeMat band = tape(0, 1), narrower = tape(0, 1);
    band.code = "OLD"; // of which the user hears before he is asked about paint and glue
    narrower.thickness = "0.4";
    addSolidBoard({.name = "A", .layers = {former}, .bands = {band}});
    addSolidBoard({.name = "B", .layers = {former}, .bands = {narrower}});
    addSolidBoard({.name = "C", .layers = {thinner}});
    addSolidBoard({.name = "D"});
    run(customLine("1139=燈 1131=#1 自動計算價格=off 1009=12.5"));
    const QString note =
        "舊刨花板 PB 18, 白色PVC封邊帶 EW 0.4, 刨花板 PB 17: 原材料庫裡已經沒有，按以前記下的價格算。";
    const QString said = run(kAllOnce + "[621] 1089=off OK" + kToTheEnd);
    EXPECT_EQ(said.count(note), 1) << said.toStdString();
    EXPECT_FALSE(run(kAllOnce + "[621] 1089=on OK" + kToTheEnd).contains("已經沒有")) << "each is named";
}

// It asks nothing, so the tick of the last list counts.
TEST_F(PriceList, AListWithoutBoardsTellsThatItTakesTheNewestPrices) {
    addSolidBoard({});
    run("LINE\n0,0\n100,0\n<enter>\nCtmPropAssign\n$-1\n[431] 1139=凳 1006=1 1313=1 材料\n[733] 選擇\n"
        "[626] 1054=白橡木皮 OK\n[733] OK\n[431] OK");
    const auto told = [](const QString& tick) {
        run("PriceList\n$1\n<enter>\n[621] 1089=" + tick + " OK" + kToTheEnd);
        return run("PriceList\n$2\n<enter>" + kToTheEnd).contains("白橡木皮 VO: 按原材料庫現在的價格算");
    };
    EXPECT_FALSE(told("on")) << "they are the same";
    run("MatPrice\n[530] 1193=面材 材料=白橡木皮 修改\n[535] 1019=60 OK\n[530] OK");
    EXPECT_TRUE(told("on"));
    EXPECT_TRUE(listed().contains("平方米,1,60,1,60"));
    EXPECT_FALSE(told("off"));
    EXPECT_TRUE(listed().contains("平方米,1,58,1,58"));
}

// The library keeps two decimals, and so every later list will reckon with those.
TEST_F(PriceList, AGlueChosenOnTheWayHasThePriceThatIsStored) {
    addSolidBoard({.layers = {fibreboard(), fibreboard()}});
    run(kAllOnce + "[621] 選擇膠水\n[626] 1010\n[530] 1193=油漆與膠水 材料=萬能膠 修改\n[535] 1019=0.025 OK\n"
                   "[530] OK\n[626] OK\n[621] OK\n[617] OK\n[file] cancel");
    const QString first = listed();
    EXPECT_TRUE(first.contains("萬能膠"));
    run(kAllOnce + "[621] OK" + kToTheEnd);
    EXPECT_EQ(listed(), first);
}

TEST_F(PriceList, CustomPartsGoByTheirCategoryAndNoBoardsMeansNoOptions) {
    const QString leg = customLine("1139=腳 1260=60x60 1524=off 1009=30");
    run(customLine("1139=燈 1131=#3 1009=12.5") + leg + customLine("1139=掛鉤 1136=H1 1131=#2 1009=0.125") +
        leg + "PriceList\nall\n3" + kToTheEnd);
    EXPECT_EQ(listed(), "1,腳,,60x60,6,,,,,1.00000,,6,30,1,180.000,,\n"
                        "2,五金配件,,,,,,,,,,,,,,,\n"
                        "3,掛鉤,H1,,,,,,,,,3,0.12,,0.38,,\n"
                        "4,外購件,,,,,,,,,,,,,,,\n"
                        "5,燈,,,,,,,,,,3,12.50,,37.50,,");
}

TEST_F(PriceList, WhatIsAttachedToPartDrawingsCountsForEachOfThem) {
    addSolidBoard({.name = "立體"});
    addPartDrawing({.name = "門"}, {}, {{.name = "拉手", .count = 2, .price = 8}});
    addPartDrawing({.name = "門"}, {}, {{.name = "拉手", .count = 2, .price = 8}},
                   {{.name = "鏡", .count = 1}});
    run("PriceList\n[253] 2d OK\n[248] 全選 OK\n5\n[621] OK" + kToTheEnd);
    EXPECT_EQ(listed(), "1,門,,600x400x18,10,刨花板,PB,18,刨花板,0.24000,平方米,10,40,1,96.000,,\n"
                        "2,五金配件,,,,,,,,,,,,,,,\n"
                        "3,拉手,,,,,,,,,,4,8.00,,32.00,,\n"
                        "4,外購件,,,,,,,,,,,,,,,\n"
                        "5,鏡,,,,,,,,,,1,0.00,,0.00,,");
}

// A colleague's catalogue may lack the hinge, or have it at another price.
TEST_F(PriceList, AFittingKeepsThePriceThatTheDrawingKnows) {
    run("GeneralBd\n[162] 1011=400 1003=700 1004=18 OK\n0,0\n"
        "GeneralBd\n[162] 豎放 旋轉角=90 1011=700 1003=500 1004=18 OK\n0,0,18\n"
        "HingeFix\n$1\n$2\n<enter>\n<enter>\n<enter>\nSAVEAS\n" +
        path("door.dxf"));
    const auto hinges = [this](const QString& change) {
        EXPECT_TRUE(hwDatabase().execute(change));
        const QString said = run("OPEN\n" + path("door.dxf") +
                                 "\nSETVAR\npickstyle\n0\nPriceList\n$3 $4\n<enter>" + kToTheEnd);
        return said.section("請注意五金件的價格:", 1).section('\n', 1, 1) + '/' +
               listed().section(',', -3, -3);
    };
    EXPECT_EQ(hinges("UPDATE Hinge SET [價格] = 4.5"), "/9.00");
    EXPECT_EQ(hinges("UPDATE Hinge SET [價格] = 5"),
              "[鉸鏈 JL-35 35杯 110度] 圖上的價格是 4.5，按五金件庫的 5 統計/10.00");
    EXPECT_EQ(hinges("DELETE FROM Hinge"),
              "[鉸鏈 JL-35 35杯 110度] 五金件庫中沒有，按圖上的價格 4.5 統計/9.00");
}

// Earlier releases stored none.
TEST_F(PriceList, AFittingWithoutAPriceDoesNotTakeThatOfItsLikes) {
    run("GeneralBd\n[162] 1011=400 1003=700 1004=18 OK\n0,0\n"
        "GeneralBd\n[162] 豎放 旋轉角=90 1011=700 1003=500 1004=18 OK\n0,0,18\n");
    for (const char* price : {"0", "4.5"}) {
        EXPECT_TRUE(hwDatabase().execute(QString("UPDATE Hinge SET [價格] = ") + price));
        run("HingeFix\n$1\n$2\n<enter>\n<enter>\n<enter>");
    }
    EXPECT_TRUE(hwDatabase().execute("DELETE FROM Hinge"));
    const QString said = run("SETVAR\npickstyle\n0\nPriceList\n$3 $4 $5 $6\n<enter>" + kToTheEnd);
    EXPECT_TRUE(said.contains("五金件庫中沒有，圖上也沒有價格，按 0 統計\n")) << said.toStdString();
    EXPECT_EQ(listed().section(',', -3, -3), "9.00");
}

TEST_F(PriceList, WhatTheFilesLackIsSaidOnceInEachRun) {
    write("kivdat/GlueUnit.dat", "Paint & Glue Unit DataVersion=1\n元/克\n元/克\n");
    const tagBoardMat teak{{"", "Teak", "T", "膠合板", "18", 1, 100}};
    for (const char* name : {"A", "B", "C"})
        addSolidBoard({.name = name, .layers = {teak}, .bands = {tape(0, 0)}});
    for (int i = 0; i < 2; ++i) {
        const QString said = run(kAllOnce + "[621] 1089=on OK" + kToTheEnd);
        EXPECT_EQ(said.count("在原材料庫中找不到材料[Teak T 18]"), 1);
        EXPECT_EQ(said.count("否則輸出結果將為0克!"), 1);
        EXPECT_EQ(listed().count("0.24000,平方米,1,100,1,24.000"), 3);
        EXPECT_EQ(listed().count("膠水,0,克"), 3);
    }
}

TEST_F(PriceList, MaterialsOfAnotherInstallationMayHaveTheirPaintThere) {
    const tagBoardMat walnut{{"", "自有胡桃", "WN", "面材", "0.5", 1, 77}};
    const tagEdgeMat band{{"", "自有封邊", "WB", "封邊帶", "1", 1, 3}};
    addSolidBoard({.layers = {walnut, fibreboard(), veneer()}, .bands = {band, tape(1, 2)}});
    EXPECT_TRUE(
        run(kAllOnce + "[621] OK" + kToTheEnd).contains("原材料庫中沒有: 自有胡桃 WN, 自有封邊 WB\n"));
}

TEST_F(PriceList, NobodyIsAskedAboutTapeThatIsOnlyOnGluedEnds) {
    const tagBdMaterial band{"", "自有封邊", "WB", "封邊帶", "1", 1, 3};
    addSolidBoard({.bands = {{band, 1, 2}}});
    const auto upright = openAs<Board>(addSolidBoard({.bands = {{band, 3, 0}}}));
    upright->setFrame(BoardFrame::at({600, 0, 0}, kZ, kY, -kX, 500, 400, 18));
    withAnswers("", [&] { upright->Rebuild(); });
    const QString ask = kAllOnce + "[621] Cancel";
    EXPECT_TRUE(run(ask).contains("WB"));
    EXPECT_FALSE(run("BdInter\n$1\n$2\n" + ask).contains("WB"));
}

TEST_F(PriceList, EachStyleOffersItsTargets) {
    const tagBoardMat pine{{"", "松", "P", "木方", "18"}};
    addSolidBoard({.layers = {veneer(), pine, veneer()}, .bands = {tape(0, 0)}});
    for (const auto& [style, targets] : {
             std::pair{1501, QStringList{"所有面材", "人造板之間", "所有封邊木方", "所有封邊帶"}},
             {1502, {"人造板之間", "所有封邊木方", "所有封邊帶", "白橡木皮 VO"}},
             {1503, {"人造板之間", "白橡木皮 VO", "松 P", "白色PVC封邊帶 EW"}},
         }) {
        for (int i = 0; i < targets.size(); ++i)
            EXPECT_TRUE(run(kAllOnce + QString("[621] %1 1498=#%2 1498? Cancel").arg(style).arg(i + 1))
                            .contains("1498=" + targets[i] + "使用的膠水"))
                << style << ' ' << i;
    }
}

TEST_F(PriceList, AnAssignmentIsKeptWholeAndBesideThoseOfOtherStyles) {
    const QByteArray other = "所有面材使用的膠水^白乳膠^J02^膠水^^1^2^^\n";
    write("kivdat/PGlueSet.dat", kAssignmentHead + other);
    tagBoardMat face = veneer();
    face.name = QString(70, u'長');
    addSolidBoard({.layers = {face, chipboard()}});
    const QString choosing = kAllOnce + "[621] 1497=#4 選擇油漆\n[626] 材料=水性木器漆 OK\n";

    run(choosing + "[621] Cancel");
    EXPECT_EQ(read("kivdat/PGlueSet.dat"), kAssignmentHead + other);
    EXPECT_EQ(read("drive_c/Price.lst").count('\n'), 1); // the titles

    run(choosing + "[621] OK" + kToTheEnd);
    run(kAllOnce + "[621] OK" + kToTheEnd);
    EXPECT_TRUE(listed().endsWith("水性木器漆,Q03,,油漆,0.24,平方米,1,24,1,5.76,29.28"));
    EXPECT_TRUE(read("kivdat/PGlueSet.dat").startsWith(kAssignmentHead + other));
}

TEST_F(PriceList, AListThatCannotBeMadeOpensNoWorkbook) {
    addSolidBoard({});
    const QString opened = lastOpenedFile();
    {
        const FullDisk full(200); // room for the titles alone
        EXPECT_TRUE(run(kAllOnce + "[621] OK\n[617] OK").contains("無法生成文件 C:\\Price.lst"));
    }
    addSolidBoard({.layers = {veneer()}});
    EXPECT_TRUE(run(kAllOnce).contains("有板沒有指定基材!"));
    EXPECT_EQ(lastOpenedFile(), opened);
}

} // namespace
