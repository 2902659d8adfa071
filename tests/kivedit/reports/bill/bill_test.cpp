#include "kivedit/reports/bill/detail_output.h"

#include "kivadd/shell/system_parameters.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivhardware/accessories/assembly_fitting.h"
#include "kivhardware/drilling/free_hole.h"
#include "platform/drawing/text_entities.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/full_disk.h"
#include "tests/support/person.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

static std::vector<std::string> described(const DetailItems& rows) {
    std::vector<std::string> lines;
    for (const tagDetailItem& row : rows) {
        const QStringList fields{row.code, row.name, QString::number(row.count) + row.unit, row.material,
                                 row.price ? "$" + QString::number(row.price) : ""};
        lines.push_back(fields.join(' ').simplified().toStdString());
    }
    return lines;
}

struct Bill : Installed {
    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

    static DetailLists gathered(int batch, DetailKinds kinds = {}) {
        DetailLists lists;
        GatherDetailItems(drawing().entities(), batch, lists, kinds);
        return lists;
    }

    static void addFoot(const tagHwLabel& label) {
        AsseHw foot;
        ASSERT_TRUE(foot.PrePareHWData({"調整腳", "TZ-100", "H100"}, {}, {}, 0) && foot.Rebuild());
        foot.SetLabel(label);
        ASSERT_TRUE(foot.setXData(foot.PrepareXData()));
    }

    static void addCustom(const QString& name, int category, double price) {
        KIV_CustomObj part;
        part.id = drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{1, 0, 0}));
        part.name = name;
        part.category = category;
        part.autoVolumeArea = part.autoPrice = false;
        part.price = price;
        ASSERT_TRUE(part.Rebuild());
    }

    // No table, a workbook that isn't kept.
    const QString toWorkbook = "DetailTable\n[392] 1036=on OK\nall\n[617] OK\n<esc>\n[file] cancel\n";
    QString handOff() const { return read("drive_c/detail.lst"); }
};

TEST_F(Bill, BoardsAreOneRowOnlyWhenNameCodeSizeAndLayersAreTheSame) {
    for (const SampleBoard& board :
         {SampleBoard{.code = "B2"},
          {.code = "a1"},
          {.layers = {veneer()}},
          {.code = "A1"},
          {.code = "B2", .layers = {veneer(), chipboard(), fibreboard()}},
          {.code = "B2", .layers = {fibreboard(), chipboard(), veneer()}}, // mirrored
          {.code = "B2", .layers = {fibreboard()}},
          {.code = "a1", .L = 601}})
        addSolidBoard(board);
    DetailLists lists = gathered(3);
    MergeDetailItems(lists);
    EXPECT_THAT(described(lists.boards),
                ElementsAre("a1 板 3 刨花板", "A1 板 3 刨花板", "a1 板 3 刨花板", "B2 板 3 刨花板",
                            "B2 板 6 刨花板", "B2 板 3 中密度纖維板", "板 3"));
    EXPECT_EQ(lists.boards[2].specs, "601x400x18");
}

TEST_F(Bill, AFittingThatTheCatalogueTakesApartGivesWayToItsComponents) {
    const AcDbObjectId board = addSolidBoard({});
    addFoot({"腳墊組", "JD-50", "M8-D50"});
    addFoot({"調整腳", "TZ-100", "H100"});
    addFoot({"腳墊組", "JD-50", "M8-D50"});
    addFoot({"外來的", "X", ""});
    HoleHardWare hole;
    ASSERT_TRUE(hole.PrePareHwData({board}, 5, {.x = 50, .y = 50, .radius = 4, .depth = 9}) &&
                hole.Rebuild());

    EXPECT_THAT(described(gathered(3).fittings),
                ElementsAre("TZ-100 調整腳 3 $2.5", "X 外來的 3", "LG-0840 螺杆 6 $0.4",
                            "JD-5008 腳墊 6 $0.7", "ML-3516 木螺釘 24 $0.03"));
    EXPECT_EQ(gathered(500000000).fittings.back().count, std::numeric_limits<int>::max());
    EXPECT_TRUE(gathered(3, {.boards = false, .fittings = false}).empty());
}

TEST_F(Bill, EqualRowsJoinBeforePairsAreCounted) {
    const auto fitting = [](const char* name, int count, const char* kind) {
        return tagDetailItem{.name = name, .count = count, .price = 7, .className = kind};
    };
    const int most = std::numeric_limits<int>::max();
    DetailLists lists;
    lists.fittings = {fitting("滑道", 3, "DRAWERSLIDE"),    fitting("托", 4, "ClothesRodHolder"),
                      fitting("滑道", 3, "DrawerSlide"),    fitting("輪", 5, "DoorSlideWheel"),
                      fitting("單輪", 1, "DoorSlideWheel"), fitting("軌", 5, "DoorSlide")};
    lists.purchased = {fitting("a", 1, ""), fitting("A", most, ""), fitting("a", 2, ""), fitting("A", 9, "")};
    EXPECT_EQ(withAnswers("", [&] { MergeDetailItems(lists); }).count("只不成對"), 1) << "of the wheels";
    EXPECT_THAT(described(lists.fittings),
                ElementsAre("滑道 3付 $14", "托 2對 $14", "輪 2付 $14", "單輪 1付 $14", "軌 5 $7"));
    EXPECT_THAT(described(lists.purchased), ElementsAre("a 3 $7", "A 2147483647 $7"));
}

TEST_F(Bill, DifferentPricesShareARowOnlyWhereNoPriceIsShown) {
    for (const double price : {1234.56, 1234.57, 1234.56})
        addCustom("燈", CustomPartData::Purchased, price);
    for (const bool showPrices : {false, true}) {
        DetailLists lists{.showPrices = showPrices};
        GatherDetailItems(drawing().entities(), 2, lists);
        FileCustomItems(lists);
        lists.fittings = {{.name = "鉤", .count = 1, .price = 2}, {.name = "鉤", .count = 4, .price = 3}};
        MergeDetailItems(lists);
        std::vector<int> counts;
        for (const DetailItems& rows : {lists.purchased, lists.fittings}) {
            for (const tagDetailItem& row : rows)
                counts.push_back(row.count);
        }
        EXPECT_EQ(counts, showPrices ? (std::vector{4, 2, 1, 4}) : (std::vector{6, 5}));
    }
}

TEST_F(Bill, CustomPartsJoinTheListOfTheirCategory) {
    addCustom("燈", CustomPartData::Purchased, 30);
    addCustom("鉤", CustomPartData::Fitting, 2);
    addCustom("腿", CustomPartData::BoardLike, 9);
    addCustom("燈\n", CustomPartData::Purchased, 30); // as earlier releases stored a pasted name
    DetailLists lists = gathered(2);
    FileCustomItems(lists);
    EXPECT_THAT(described(lists.boards), ElementsAre("腿 2 $9"));
    EXPECT_THAT(described(lists.fittings), ElementsAre("鉤 2 $2"));
    EXPECT_THAT(described(lists.purchased), ElementsAre("燈 4 $30"));
}

TEST_F(Bill, TheTableStandsAboveThePointWithItsHeaderLowestAndGoesWithOneUndo) {
    write("kivdat/DetailDef.txt", "序號,10\n名稱\n備注,30\n代號,5,5\n數量, 20\n");
    addSolidBoard({});
    run("UCS\n3\n100,100,0\n200,300,0\n0,300,50");
    const AcGePoint3d origin = ucsToWorld({});
    run("DetailTable\n[392] 1012=4 1118=1 OK\nall\n[617] OK\n1000,100");
    QStringList drawn;
    for (AcDbObjectId id : drawing().entities()) {
        const auto at = [](const AcGePoint3d& p) { return QString("%1,%2").arg(p.x).arg(p.y); };
        if (const AcDbObjectPointer<AcDbLine> line(id); line && line->layer() == "2d")
            drawn << at(line->startPoint) + '-' + at(line->endPoint);
        if (const AcDbObjectPointer<AcDbText> text(id); text && text->layer() == "2d")
            drawn << text->textString + '@' + at(text->alignmentPoint);
    }
    EXPECT_EQ(drawn.join(' ').toStdString(),
              "940,135-1000,135 940,159-940,135 950,159-950,135 980,159-980,135 1000,159-1000,135 "
              "940,143-1000,143 940,151-1000,151 940,159-1000,159 "
              "序號@945,138 備注@965,138 數量@990,138 1@945,146 4@990,146");
    EXPECT_EQ(ucsToWorld({}), origin);
    run("U");
    EXPECT_EQ(drawing().entities().size(), 1);
}

TEST_F(Bill, TheWorkbookKeepsCodesAsTextsAndACommaInItsColumn) {
    addSolidBoard({.name = "門,左", .code = "007"});
    addCustom("=1+1", CustomPartData::Purchased, 1);
    run(toWorkbook);
    EXPECT_EQ(handOff(),
              "null\r\n序號,代號,名稱,規格,數量,材料\r\n1,007,門，左,600x400x18,1,刨花板\r\n2,,=1+1,,1,\r\n");
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).join('\n').toStdString(),
              "明細表\n序號|代號|名稱|規格 (mm)|數量|材料\n#1|007|門，左|600x400x18|#1|刨花板\n#2||=1+1||#1");
}

TEST_F(Bill, ACommandOfTheUsersOwnTakesThePlaceOfTheWorkbook) {
    addSolidBoard({});
    write("kivdat/DetailCmd.txt", "MyReport\nNEW\n");
    QString seen;
    addCommand("Test", "MyReport", [&] { seen = handOff(); });
    const QString opened = lastOpenedFile();
    run(toWorkbook);
    removeGroup("Test");
    EXPECT_TRUE(seen.startsWith("null\r\n序號"));
    EXPECT_EQ(lastOpenedFile(), opened);
    EXPECT_EQ(drawing().entities().size(), 1);
}

TEST_F(Bill, WhatKeepsItFromBeingWrittenIsSaid) {
    addSolidBoard({});
    const QString start = "DetailTable\n[392] 1036=on OK\nall\n[617] OK\n";
    QDir(folder.path()).mkpath("drive_c/detail.lst");
    EXPECT_TRUE(run(start + "<esc>").contains("無法生成文件"));
    QFile::remove(path("kivdat/DetailDef.txt"));
    EXPECT_EQ(run(start).count("找不到文件 DetailDef.txt"), 1);
}

TEST_F(Bill, PartDrawingsGoToTheWorkbookAloneAndWhatIsAttachedToThemCountsAsItStands) {
    const AcDbObjectId source = addSolidBoard({.name = "立體"});
    addPartDrawing({.name = "平面"}, source, {{.name = "拉手", .count = 2}}, {{.name = "玻璃", .count = 1}});
    systemParameters().AskForSelect2D = true;
    run("DetailTable\n[253] 1004 OK\n[392] 1012=3 OK\n[248] 全選 OK\n[617] OK\n[file] cancel");
    EXPECT_EQ(handOff().section("\r\n", 2), "1,,平面,600x400x18,3,刨花板\r\n2,,拉手,,2,\r\n3,,玻璃,,1,\r\n");
    EXPECT_EQ(drawing().entities().size(), 2);

    run(QString(toWorkbook).replace("DetailTable\n", "DetailTable\n[253] 3d OK\n"));
    EXPECT_EQ(handOff().section("\r\n", 2), "1,,立體,600x400x18,3,刨花板\r\n2,,拉手,,2,\r\n3,,玻璃,,1,\r\n");
}

TEST_F(Bill, EscapeAtItsPlaceSkipsOnlyTheTable) {
    addSolidBoard({});
    addCommand("Test", "Bill", [] { OutputDetailTable(gathered(1), {.excel = true}); });
    const Person person({});
    const Script windows({"[617] OK", "[file] " + path("list")});
    runCommand("Bill");
    removeGroup("Test");
    EXPECT_EQ(handOff().section("\r\n", 0, 0), path("list.xlsx"));
    EXPECT_EQ(drawing().entities().size(), 1);
}

TEST_F(Bill, OtherDrawingsAreCountedWithoutATraceAndOneThatIsNoneStopsAll) {
    addSolidBoard({.code = "A"});
    addFoot({"調整腳", "TZ-100", "H100"});
    run("SAVEAS\n" + path("other.dxf") + "\nNEW\nSAVEAS\n" + path("empty.dxf"));
    write("letter.dxf", "Dear Sir");
    const auto add = [&](const QString& name) {
        return "[392] 1010\n[file] " + path(name) + "\n[393] 1002=3 OK\n";
    };
    const auto blocks = drawing().blocks();
    const QStringList layers = drawing().layerNames();

    run("DetailTable\n[392] 1154=off 1035=on 1036=on\n" + add("other.dxf") +
        "[392] OK\n[617] OK\n<esc>\n[file] cancel");
    EXPECT_EQ(handOff().section("\r\n", 2), "1,A,板,600x400x18,3,刨花板\r\n2,TZ-100,調整腳,H100,3,\r\n");
    EXPECT_TRUE(drawing().entities().empty());
    EXPECT_EQ(drawing().blocks(), blocks);
    EXPECT_EQ(drawing().layerNames(), layers);

    QFile::remove(path("drive_c/detail.lst"));
    EXPECT_TRUE(run("DetailTable\n" + add("letter.dxf") + "[392] OK").contains("不能統計外部文件"));
    run("DetailTable\n" + add("empty.dxf") + "[392] OK");
    EXPECT_EQ(handOff(), "(no file)");
    // The list outlives the command, and so this test.
    run("DetailTable\n[392] 1042:1 1065 1065 1065 OK\n[617] OK");
}

TEST_F(Bill, ADrawingThatIsCountedTwiceIsNamedHoweverItIsWritten) {
    addSolidBoard({.code = "A"});
    run("SAVEAS\n" + path("other.dxf") + "\nSAVEAS\n" + path("hall.dxf"));
    QFile::link(path("hall.dxf"), path("link.dxf"));
    QFile::link(folder.path(), path("folder"));
    const struct {
        QStringList files;
        int warnings;
        const char* current = "on";
    } cases[] = {{{"other.dxf"}, 0},
                 {{"hall.dxf"}, 1},
                 {{"hall.dxf"}, 0, "off"},
                 {{"HALL.dxf"}, 1},
                 {{"link.dxf"}, 1},
                 {{"folder/hall.dxf"}, 1},
                 {{"other.dxf", "folder/other.dxf"}, 1}};
    for (const auto& [files, warnings, current] : cases) {
        QString script = QString("DetailTable\n[392] 1154=%1 1035=on 1036=off\n").arg(current);
        for (const QString& file : files)
            script += "[392] 1010\n[file] " + path(file) + "\n[393] 1002=1 OK\n";
        script += current == QString("on") ? "[392] OK\nall\n[617] OK\n<esc>" : "[392] OK\n[617] OK\n<esc>";
        EXPECT_EQ(run(script).count("重複統計"), warnings) << script.toStdString();
        run("DetailTable\n[392] 1042:1 1065 1065 1035=off 1154=on OK\n<esc>");
    }
}

TEST_F(Bill, ColumnsAreSavedAsTheListShowsThemAndNoNameStandsTwice) {
    write("kivdat/DetailDef.txt", "序號,10\n壞\n名稱,x\n數量,20\n");
    const QString changes = "DetailDef\n[142] 增加\n[140] 寬度=25 OK\n" // the first unused name
                            "[142] 上移 修改\n[140] 項目=序號 OK\n"     // selects that one
                            "[142] 刪除\n[message] yes\n[142] 增加\n[140] 項目=長,寬 寬度=9 OK\n"
                            "[142] 1478=名稱 修改\n[140] 寬度=40 OK\n[142] 下移 OK\n";
    {
        const FullDisk disk(10);
        EXPECT_TRUE(run(changes + "[142] Cancel").contains("無法生成文件"));
    }
    run(changes);
    EXPECT_EQ(read("kivdat/DetailDef.txt"), "代號,25\n名稱,40\n數量,20\n長，寬,9\n");
}
