#include "kivcabinet/editor/run_editor_dialog.h"
#include "kivcabinet/model/run_geometry.h"

#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

// Round a corner of the room: 3000 to the east, then 2000 to the south. The first segment runs through, which
// leaves the second 2000 - 550 - 48 = 1402.
template <class Run = GroundKitchenCabinet>
Run cornerRun(const std::vector<double>& first = {}, const std::vector<double>& second = {}) {
    Run run;
    run.outline = {{0, 0, 0}, {3000, 0, 0}, {3000, -2000, 0}};
    run.depths = {550, 550};
    run.corners.resize(1);
    for (const int segment : {0, 1})
        for (const double width : segment == 0 ? first : second) {
            CabinetCell& cell = run.cells.emplace_back();
            cell.kind = CabinetCell::Boards;
            cell.segment = segment;
            cell.width = width;
            cell.depth = 550;
        }
    return run;
}

// "1:800 2:600"
std::string widthsOf(const KitchenCabinet& run) {
    QStringList cells;
    for (const CabinetCell& cell : run.cells)
        cells << QString("%1:%2").arg(cell.segment + 1).arg(kiv_FtoS(cell.width, 2));
    return cells.join(' ').toStdString();
}

// Clicks into the preview, which shows that run at 3000 to 584 pixels.
const QString kAt400 = "預覽@106,99", kAt1200 = "預覽@262,99", kAt2900 = "預覽@592,99";
const QString kSecondSegment = "預覽@558,200", kFloor = "預覽@100,300";
const QString kMenu = " 預覽@@9,9 menu";

struct RunEditor : Installed {
    std::string edit(auto& run, const QString& answers, CCabinetSetDlg::Form form = CCabinetSetDlg::Design) {
        return withAnswers(answers, [&] { code = CCabinetSetDlg(run, form).exec(); }).toStdString();
    }
    int code = 0;
};

using testing::HasSubstr;
using testing::Not;

} // namespace

TEST(RunEditing, CellsThatCrossTheEndAreCutOrGo) {
    const struct {
        std::vector<double> widths;
        bool overfull;
        const char* left;
    } cases[] = {
        {{800, 602.4}, false, ""},
        {{800, 602.6}, true, "2:800 2:602"},
        {{800, 501, 300}, true, "2:800 2:501 2:101"},
        {{800, 502, 300}, true, "2:800 2:502"},
        {{800, 550, 300, 40}, true, "2:800 2:550"}, // the last would fit, but stood behind the end
        {{1352, 50, 300}, true, "2:1352 2:50"},
        {{2000, 500}, true, "2:1402"},
    };
    for (const auto& [widths, overfull, left] : cases) {
        GroundKitchenCabinet run = cornerRun({3000}, widths);
        SCOPED_TRACE(widthsOf(run));
        ASSERT_EQ(overfullSegments(run), overfull ? std::vector{1} : std::vector<int>());
        if (overfull) {
            truncateCells(run, 1);
            EXPECT_EQ(widthsOf(run), std::string("1:3000 ") + left);
        }
    }
}

TEST_F(RunEditor, CellsAreAddedInsertedChangedAndDeleted) {
    GroundKitchenCabinet run = cornerRun({800});
    const std::string shown =
        edit(run, "[439] OK 段=2 深度=600" + kMenu +
                      ":40001\n"
                      "[438] 1001=系統缺省單元 1037? 1006? 單元寬度=450 柜門開向=右開 OK\n"
                      "[439] " +
                      kAt400 + kMenu +
                      ":40010\n[438] 1001? 單元寬度=900 OK\n"
                      "[439] " +
                      kAt1200 + " 1150?" + kMenu +
                      ":40009\n[438] 1037? 單元寬度=700 單元高度=500 OK\n"
                      "[439]" +
                      kMenu +
                      ":40001\n[438] OK\n"
                      "[439] " +
                      kAt400 + kMenu + ":40004\n[message] yes\n[439] 1150? OK");
    for (const char* text : {"第2段柜體中無任何柜單元!", "1037=1402", "1006=815", "1001=系統缺省單元",
                             "800 x 550 x 670", "1037=2100", "沒有選擇任何單元!"})
        EXPECT_THAT(shown, HasSubstr(text));
    EXPECT_EQ(code, Dialog::OK);
    ASSERT_EQ(widthsOf(run), "1:700 2:450 1:800");
    EXPECT_EQ(run.cells[0].height, 500);
    EXPECT_TRUE(run.cells[2].origin.isEqualTo({700, -550, 0}));

    const CabinetCell& turned = run.cells[1];
    EXPECT_EQ(std::tuple(turned.doorStyle, turned.doorSide), std::tuple(1, 1));
    EXPECT_TRUE(turned.origin.isEqualTo({2400, -598, 0}));
    EXPECT_TRUE(turned.widthPoint.isEqualTo({2400, -1048, 0}));
    EXPECT_TRUE(turned.depthPoint.isEqualTo({3000, -598, 0}));
}

TEST_F(RunEditor, TheMenuOffersWhatFitsThePick) {
    const auto menuAfter = [this](const QString& steps, CCabinetSetDlg::Form form = CCabinetSetDlg::Design) {
        GroundKitchenCabinet run = cornerRun({800});
        const QString shown = QString::fromStdString(edit(run, "[439] " + steps + kMenu + "?", form));
        QStringList offered;
        for (const QString entry : {"添加", "插入", "修改", "刪除", "指定型號", "選擇配件", "價格系數"})
            if (shown.contains(entry) && !shown.contains(entry + ')') && !shown.contains(entry + ']'))
                offered << entry;
        return offered.join(' ').toStdString();
    };
    EXPECT_EQ(menuAfter(kAt400), "添加 插入 修改 刪除 指定型號 價格系數");
    EXPECT_EQ(menuAfter(kAt400 + ' ' + kFloor), "添加");
    EXPECT_EQ(menuAfter(kAt400 + ' ' + kSecondSegment), "添加");
    EXPECT_EQ(menuAfter(kAt400 + " 深度=0"), "");
    EXPECT_EQ(menuAfter(kAt400, CCabinetSetDlg::AssignModels), "指定型號 價格系數");
}

TEST_F(RunEditor, TheRestOfASegmentIsLeftEmptyAndAFullOneTakesNoMore) {
    GroundKitchenCabinet run = cornerRun({2950}, {1401.95});
    EXPECT_THAT(
        edit(run, "[439]" + kMenu + ":40001\n[438] OK\n[439] " + kSecondSegment + kMenu + ":40001 OK"),
        HasSubstr("第2段無多余空間安排新的柜單元."));
    ASSERT_EQ(widthsOf(run), "1:2950 2:1401.95 1:50");
    EXPECT_EQ(std::tuple(run.cells[2].kind, run.cells[2].doorStyle), std::tuple(-1, 0));
}

TEST_F(RunEditor, ACellIsChangedWithinItsOwnSegmentWhicheverTheListShows) {
    GroundKitchenCabinet run = cornerRun({2900}, {400});
    EXPECT_THAT(edit(run, "[439] " + kAt400 + " 段=2" + kMenu + ":40009\n[438] 1037?"),
                HasSubstr("1037=3000"));
}

TEST_F(RunEditor, AnotherCornerAsksOnceAboutCellsThatNoLongerFit) {
    GroundKitchenCabinet run = cornerRun({800, 800, 1000, 400}, {800});
    edit(run, "[439] 后段跨前段\n[message] no\n[439] " + kAt400 + " 1002");
    EXPECT_EQ(code, CCabinetSetDlg::BACK);
    EXPECT_EQ(widthsOf(run), "1:800 1:800 1:1000 1:400 2:800");
    EXPECT_EQ(run.corners[0].kind, tagKitchenCabinetCorner::LaterRunsThrough);

    // The picked cell is among those that go.
    run.corners[0].kind = tagKitchenCabinetCorner::EarlierRunsThrough;
    run.cells[2].model = "KG-100";
    run.cells[2].priceFactor = 1.1;
    const std::string shown = edit(run, "[439] " + kAt2900 + " 轉角處為空\n[message] yes\n[439] 1150? OK");
    EXPECT_THAT(shown, HasSubstr("第 1 段的柜單元長度超出!"));
    EXPECT_THAT(shown, HasSubstr("沒有選擇任何單元!"));
    EXPECT_THAT(shown, HasSubstr("KG-100 寬 850, 價格系數仍是 1.1"));
    EXPECT_EQ(widthsOf(run), "1:800 1:800 1:850 2:800");
}

TEST_F(RunEditor, ALibraryUnitBehindTheOtherSegmentIsToldOnce) {
    GroundKitchenCabinet run = cornerRun({750, 1602}, {800});
    run.cells[1].kind = CabinetCell::Standard;
    const auto warnings = [&](const QString& steps) {
        return QString::fromStdString(edit(run, "[439] " + steps)).count("門會被另一段擋住");
    };
    EXPECT_EQ(warnings("后段跨前段 1002"), 0); // the segment ends beside the crossing one
    run.corners[0].kind = tagKitchenCabinetCorner::EarlierRunsThrough;
    run.cells[0].width = 1000; // now it reaches behind it
    EXPECT_EQ(warnings("深度=560 段=2 深度=560 段=1 1002"), 1);
}

TEST_F(RunEditor, ACornerCanBeRunThroughAtAnyAngle) {
    for (const AcGePoint3d& end : {AcGePoint3d(3070, -2000, 0), {4500, -1500, 0}, {2500, -2000, 0}}) {
        GroundKitchenCabinet run = cornerRun({800}, {800});
        run.outline[2] = end;
        const std::string shown = edit(run, "[439] 后段跨前段 1031? 前段跨后段 1030? 1002");
        EXPECT_THAT(shown, HasSubstr("1031=on"));
        EXPECT_THAT(shown, HasSubstr("1030=on"));
        EXPECT_THAT(shown, Not(HasSubstr("message")));
    }
}

TEST_F(RunEditor, ADepthIsCheckedWhenItHasBeenTypedWhole) {
    GroundKitchenCabinet run = cornerRun({800}, {800, 600});
    edit(run, "[439] 深度=6550 深度=650 OK\n[message] yes");
    EXPECT_EQ(code, Dialog::OK);
    EXPECT_EQ(widthsOf(run), "1:800 2:800 2:502");
    EXPECT_EQ(std::tuple(run.depths[0], run.cells[0].depth, run.cells[1].depth), std::tuple(650, 650, 550));
}

TEST_F(RunEditor, ARunIsNotFinishedWithCellsBehindTheWall) {
    GroundKitchenCabinet run = cornerRun({800}, {800});
    EXPECT_THAT(edit(run, "[439] 段=2 深度=-550 OK"), HasSubstr("第2段柜體深度不能小于零!"));
    EXPECT_EQ(code, Dialog::CANCEL);
    EXPECT_THAT(edit(run, "[439] 段=2 深度=600,5 OK"), HasSubstr("<深度>不能是 600,5"));
    EXPECT_EQ(code, Dialog::CANCEL);
    edit(run, "[439] OK", CCabinetSetDlg::AssignModels); // where the depth can't be mended
    EXPECT_EQ(code, Dialog::OK);
}

TEST_F(RunEditor, ACellIsOfferedItsOwnModel) {
    auto wall = cornerRun<WallKitchenCabinet>({800}, {800});
    wall.cells[0].model = "WD-80";
    wall.cells[0].productCode = "K0202";
    edit(wall, "[439] " + kAt400 + kMenu + ":40011\n[539] OK\n[439] OK");
    EXPECT_EQ(wall.cells[0].model, "WD-80");
}

TEST_F(RunEditor, WhoeverGivesACellAModelOfSeveralProductsIsTold) {
    QuotationData other{
        .cpbm = "K0103", .name = "高柜", .type = "bw-60", .unit = "台", .productClass = "廚柜單元"};
    ASSERT_TRUE(AddOneQuoDataToDb(other));
    GroundKitchenCabinet run = cornerRun();
    const auto warnings = [&](const QString& answers) {
        const QString shown = QString::fromStdString(edit(run, "[439] " + answers + "\n[439] OK"));
        return shown.count("有 2 個產品的編碼和型號都相同, 報價只按其中第一個 \"抽屜地柜\" 計算");
    };
    const QString add = kMenu + ":40001\n[438] ", change = kAt400 + kMenu + ":40009\n[438] ",
                  assign = kAt400 + kMenu + ":40011\n[539] ";
    EXPECT_EQ(warnings(add + "1001=標准單元 選擇\n[櫥柜] 圖形=抽屜地柜600.dwg OK\n[438] OK"), 1);
    EXPECT_EQ(warnings(add + "OK"), 1) << "the next is like the last";
    EXPECT_EQ(warnings(add + "單元類型=單元空置 單元寬度=100 OK"), 0);
    EXPECT_EQ(warnings(change + "單元寬度=500 OK"), 0);
    EXPECT_EQ(warnings(assign + "產品=K0101 OK"), 0);
    EXPECT_EQ(warnings(assign + "產品=高柜 OK"), 1);
    ASSERT_EQ(run.cells.size(), 3u);
    EXPECT_EQ(run.cells[0].model, "bw-60");
}

TEST_F(RunEditor, AssigningModelsCostsNoCell) {
    GroundKitchenCabinet run = cornerRun({2000, 2000}, {1500, 500});
    const std::string shown = edit(run,
                                   "[439] " + kAt400 + kMenu +
                                       ":40011\n[539] 產品=K0101 OK\n"
                                       "[439]" +
                                       kMenu + ":32772\n[價格系數] 系數=1.25 OK\n[439]" + kMenu +
                                       ":32772\n[價格系數] 系數=-1 OK\n[價格系數] 系數=90 OK\n[439] OK",
                                   CCabinetSetDlg::AssignModels);
    EXPECT_THAT(shown, Not(HasSubstr("超出")));
    EXPECT_EQ(code, Dialog::OK);
    EXPECT_EQ(widthsOf(run), "1:2000 1:2000 2:1500 2:500");
    const CabinetCell& cell = run.cells[0];
    EXPECT_EQ(std::tuple(cell.model, cell.productCode, cell.priceFactor), std::tuple("KG-80", "K0101", 90));

    CCabinetSetDlg dialog(run, CCabinetSetDlg::AssignModels);
    dialog.exec();
    for (const int control : {1002, 1021, 1016, 1020, 1030, 1031})
        EXPECT_FALSE(dialog.isEnabled(control)) << control;
}

TEST_F(RunEditor, APriceFactorThatStaysIsTold) {
    GroundKitchenCabinet run = cornerRun({800});
    const auto isTold = [&](const QString& answers) {
        return QString::fromStdString(edit(run, "[439] " + kAt400 + kMenu + answers + " OK\n[439] OK"))
            .contains("價格系數仍是 0.75");
    };
    run.cells[0].model = "KG-80";
    EXPECT_FALSE(isTold(":40009\n[438] 單元寬度=600"));
    run.cells[0].priceFactor = 0.75;
    EXPECT_FALSE(isTold(":40009\n[438] 單元高度=600"));
    EXPECT_TRUE(isTold(":40009\n[438] 單元寬度=700"));
    EXPECT_TRUE(isTold(":40011\n[539] 產品=K0102"));
    EXPECT_FALSE(isTold(":40011\n[539] 產品=K0102"));
}

TEST_F(RunEditor, AStoredDiagonalCornerShowsItsWidthUntilAnotherKindIsChosen) {
    GroundKitchenCabinet run = cornerRun();
    run.corners[0] = {tagKitchenCabinetCorner::Diagonal, 900};
    EXPECT_THAT(edit(run, "[439] 角柜寬? 角柜寬=850 1002"), HasSubstr("900"));
    EXPECT_EQ(run.corners[0], (tagKitchenCabinetCorner{tagKitchenCabinetCorner::Diagonal, 850}));
    CCabinetSetDlg dialog(run);
    withAnswers("[439] 前段跨后段", [&] { dialog.exec(); });
    EXPECT_FALSE(dialog.isVisible(1033));
}

TEST_F(RunEditor, TheCellDialogRefusesWhatCannotBeBuilt) {
    const std::pair<const char*, const char*> cases[] = {
        {"1001=系統缺省單元 單元寬度=3000.2", "單元寬度超出"},
        {"1001=系統缺省單元 單元寬度=-1", "單元寬度不能小于零"},
        {"1001=系統缺省單元 單元高度=-1", "單元高度必須大于零"},
        {"1001=系統缺省單元 單元高度=0", "單元高度必須大于零"},
        {"1001=系統缺省單元 單元高度=36", "放不下它的板件"},
        {"1001=系統缺省單元 單元寬度=30", "放不下它的板件"},
        {"1001=系統缺省單元 單元高度=x", "請輸入一個數字"},
        {"1001=單元空置 1001=標准單元", "未指定柜單元"},
    };
    for (const auto& [steps, message] : cases) {
        GroundKitchenCabinet run = cornerRun();
        EXPECT_THAT(edit(run, "[439]" + kMenu + ":40001\n[438] " + steps + " OK"), HasSubstr(message));
        EXPECT_EQ(widthsOf(run), "");
    }
    GroundKitchenCabinet run = cornerRun();
    edit(run, "[439]" + kMenu + ":40001\n[438] 1001=系統缺省單元 單元寬度=3000.05 OK");
    EXPECT_EQ(widthsOf(run), "1:3000.05");
}

TEST_F(RunEditor, CellsThatGrownBoardsNoLongerFitAreRefused) {
    GroundKitchenCabinet run = cornerRun();
    edit(run,
         "[439]" + kMenu + ":40001\n[438] 1001=系統缺省單元 OK\n[439] 段=2" + kMenu + ":40001\n[438] OK");
    EXPECT_THAT(edit(run, "[439] OK"), Not(HasSubstr("放不下")));
    run.details.pangban = 400;
    EXPECT_THAT(edit(run, "[439] OK"), HasSubstr("第1段柜體的單元太小"));
}

TEST_F(RunEditor, AParametricCellIsRepeatedButNotItsTop) {
    WallKitchenCabinet wall = cornerRun<WallKitchenCabinet>();
    const std::string shown = edit(
        wall,
        "[439]" + kMenu + ":40001\n[438] 1001=單元空置 單元寬度=800 OK\n[439]" + kMenu +
            ":40001\n"
            "[438] 1001=參數化單元 1006? 單元寬度=450 OK 選擇\n[605] 部件類型=櫥柜 繼續\n[608] OK\n[438] OK");
    EXPECT_THAT(shown, HasSubstr("1006=2200"));
    EXPECT_THAT(shown, HasSubstr("沒有選擇參數化柜單元"));
    ASSERT_EQ(widthsOf(wall), "1:800 1:450");
    EXPECT_EQ(wall.cells[1].topStyle, CabinetCell::ClosedTop);
    EXPECT_FALSE(wall.cells[1].parameters.empty());

    GroundKitchenCabinet ground = cornerRun();
    edit(ground, "[439] 段=2" + kMenu + ":40001\n[438] OK");
    ASSERT_EQ(widthsOf(ground), "2:800");
    EXPECT_EQ(ground.cells[0].topStyle, CabinetCell::OpenTop);
    EXPECT_EQ(std::tuple(ground.cells[0].unitName, ground.cells[0].parameters),
              std::tuple(wall.cells[1].unitName, wall.cells[1].parameters));
}

// The last cell was another customer's, who had got 20 % off.
TEST_F(RunEditor, ANewCellTakesTheLastOnesModelOnlyWithItsUnit) {
    const QString choose = "選擇\n[605] 部件類型=櫥柜 部件名稱=%1 繼續\n[608] OK\n[438] ";
    const auto confirmed = [](const CabinetCell& given, bool isNew, const QString& steps) {
        CCabCellDlg dialog(given, isNew, 1000, {});
        withAnswers("[438] " + steps + "OK", [&] { dialog.exec(); });
        return dialog.cell;
    };
    const CabinetCell parametric = confirmed({.kind = CabinetCell::Parametric,
                                              .model = "BD-80",
                                              .productCode = "K0102",
                                              .priceFactor = 0.8,
                                              .accessories = {{{}, 2}}},
                                             false, choose.arg("雙門地柜"));
    CabinetCell standard = parametric;
    standard.kind = CabinetCell::Standard;
    standard.drawing = "unit.dwg";
    const struct {
        CabinetCell last;
        QString steps;
        bool keepsModel;
    } cases[] = {
        {parametric, "", true},
        {parametric, choose.arg("雙門地柜"), true},
        {parametric, choose.arg("雙門吊柜"), false},
        {parametric, "單元類型=系統缺省單元 ", false},
        {parametric, "單元類型=單元空置 ", false},
        {standard, "", true},
        {standard, "單元類型=系統缺省單元 ", false},
        {standard, "單元類型=參數化單元 ", false}, // which the standard one had been before
    };
    for (const auto& [last, steps, keepsModel] : cases) {
        SCOPED_TRACE(steps.toStdString());
        CabinetCell given = last;
        given.model = "BD-80";
        given.productCode = "K0102";
        confirmed(given, false, "");
        const CabinetCell cell = confirmed({.kind = last.kind}, true, steps);
        EXPECT_EQ(cell.model, keepsModel ? "BD-80" : kNoModel);
        EXPECT_EQ(cell.productCode, keepsModel ? "K0102" : "");
        EXPECT_EQ(cell.priceFactor, 1);
        EXPECT_TRUE(cell.accessories.empty());
    }
}

TEST_F(RunEditor, AStandardCellHasItsDrawingsSizesAndIsRepeated) {
    const QString folder = path("LIB/家具設計圖庫/櫥柜/");
    QDir().mkpath(folder);
    for (const char* size : {"length\n0,0\n9\n0\n600", "width\n0,0\n9\n0\n500", "height\n0,0\n9\n0\n720"})
        run(QString("ATTDEF\n") + size);
    run("SAVEAS\n" + folder + "unit.dwg");

    GroundKitchenCabinet ground = cornerRun();
    const std::string shown = edit(ground, "[439]" + kMenu +
                                               ":40001\n[438] 1001=標准單元 選擇\n[櫥柜] 圖形=unit.dwg OK\n"
                                               "[438] 1171? 1006? OK\n[439]" +
                                               kMenu + ":40001\n[438] OK\n[439] 1150?" + kMenu +
                                               ":40009\n[438] 1001=系統缺省單元 OK");
    for (const char* text : {"1171=UNIT", "1006=865", "unit.dwg", "600 x 550 x 720"})
        EXPECT_THAT(shown, HasSubstr(text));
    ASSERT_EQ(widthsOf(ground), "1:600 1:600");
    EXPECT_EQ(ground.cells[0].drawing, folder + "unit.dwg");
    EXPECT_EQ(ground.cells[0].model, kNoModel); // no product has this drawing
    EXPECT_EQ(ground.cells[1].drawing, "");
}

TEST_F(RunEditor, ACellOfAnotherKindLosesItsDrawingOnly) {
    const CabinetCell standard{.model = "M", .productCode = "C", .priceFactor = 2, .drawing = "unit.dwg"};
    CabinetCell expected = standard;
    expected.kind = CabinetCell::Boards;
    expected.doorStyle = CabinetCell::TwoDoors;
    expected.drawing.clear();
    CCabCellDlg dialog(standard, false, 1000, {});
    withAnswers("[438] 1001=系統缺省單元 OK", [&] { dialog.exec(); });
    EXPECT_TRUE(dialog.cell == expected);
}

TEST_F(RunEditor, CellsMayStandOutButNotInAnotherSegment) {
    const struct {
        std::vector<double> first, second;
        int corner;
        const char* refusal;
    } cases[] = {
        {{3000}, {1000, 412}, tagKitchenCabinetCorner::EarlierRunsThrough, ""}, // 10 beyond the free end
        {{2500}, {1450}, tagKitchenCabinetCorner::LeftEmpty, ""},               // into the empty corner
        {{2440}, {2000}, tagKitchenCabinetCorner::LaterRunsThrough, "第1段的柜單元太長, 伸進了第2段!"},
    };
    for (const auto& [first, second, corner, refusal] : cases) {
        GroundKitchenCabinet run = cornerRun(first, second);
        run.corners[0].kind = corner;
        const std::string shown = edit(run, "[message] no\n[439] OK");
        EXPECT_THAT(shown, HasSubstr("是否需要自動截斷"));
        EXPECT_THAT(shown, HasSubstr(refusal));
        EXPECT_EQ(code, *refusal ? Dialog::CANCEL : Dialog::OK) << shown;
    }
}

TEST_F(RunEditor, DesignedCellsAreNotLostWithoutAQuestion) {
    const QString add = kMenu + ":40001\n[438] 1001=系統缺省單元 OK\n[439] ";
    GroundKitchenCabinet run = cornerRun();
    const GroundKitchenCabinet before = run;
    edit(run, "[439]" + add + "Cancel\n[message] no\n[439] 上一步");
    EXPECT_EQ(code, CCabinetSetDlg::BACK);
    const std::string shown = withAnswers("[439] Cancel\n[message] no\n[439] Cancel\n[message] yes", [&] {
                                  CCabinetSetDlg(run, CCabinetSetDlg::Design, &before).exec();
                              }).toStdString();
    EXPECT_THAT(shown, HasSubstr("放棄"));
}

TEST_F(RunEditor, TheDoorsFollowTheWidthWheneverThatChanges) {
    const struct {
        double room;
        const char* typed;
        int doors;
    } cases[] = {{800, "單元寬度=499", CabinetCell::OneDoor},
                 {800, "單元寬度=500", CabinetCell::TwoDoors},
                 {800, "柜門樣式=單開門 單元寬度=600", CabinetCell::TwoDoors},
                 {800, "單元寬度=600 柜門樣式=單開門", CabinetCell::OneDoor},
                 {800, "", CabinetCell::TwoDoors},
                 {99, "單元寬度=90", CabinetCell::NoDoor}};
    for (const auto& [room, typed, doors] : cases) {
        for (const bool isNew : {true, false}) {
            CCabCellDlg dialog({.kind = CabinetCell::Boards}, isNew, room, {});
            withAnswers(QString("[438] %1 OK").arg(typed), [&] { dialog.exec(); });
            EXPECT_EQ(dialog.cell.doorStyle, doors) << typed;
            EXPECT_EQ(dialog.isEnabled(1011), doors == CabinetCell::OneDoor) << typed;
        }
    }
}
