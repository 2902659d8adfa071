#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

class ProcessSheet : public Installed {
protected:
    ProcessSheet() {
        systemParameters().CubeHtol = 3;
        systemParameters().LineHtol = 1;
    }
    ~ProcessSheet() override { systemParameters() = {}; }

    static tagEdgeMat timber(int from, int to) { return {{"實木", "松木方", "", "木方", "20"}, from, to}; }

    static void addFrameBoard() {
        const auto board =
            openAs<Board>(addSolidBoard({.name = "門", .layers = {fibreboard(), fibreboard()}}));
        const tagFrameBoardTemp strip{.length = 600, .width = 40, .label = "松木方 SP"};
        board->frameLayers = {{.strips = {strip, strip}, .thickness = 12}};
        board->Rebuild();
    }

    // Of all boards, which then leave the drawing.
    std::string stepLines(const QString& scheme) const {
        run("BdProcedure\nall\n[724] 方案=" + scheme + " OK\n[file] cancel\nERASE\nall");
        return QString(read("drive_c/procedure.txt")).split("\r\n").mid(3).join('\n').toStdString();
    }
    void installScheme(const QStringList& steps) const {
        write("kivdat/ProcMode.Dat", ("\nown^" + steps.join("^\nown^") + "^\n").toUtf8());
    }
};

TEST_F(ProcessSheet, APlainBoardIsCutSandedAndDrilledWithItsSidesAsDrawn) {
    addSolidBoard({.name = "側板,左", .code = "01", .L = 400, .W = 600});
    addSolidBoard({.name = "側板,左", .code = "01", .L = 400, .W = 600});
    EXPECT_EQ(stepLines("標准方案"), "1,側板，左,01,開料,420x620x18,2,刨花板 PB,,\n"
                                     ",,,一次精截,400x600x18,2,,,\n"
                                     ",,,修邊,400x600x18,2,,,\n"
                                     ",,,砂光,400x600x18,2,,,\n"
                                     ",,,鑽孔,400x600x18,2,,按圖加工,\n"
                                     ",,,試裝,,,,,\n");
    const QStringList lines = QString(read("drive_c/procedure.txt")).split("\r\n");
    EXPECT_EQ(lines[0], "null");
    EXPECT_TRUE(lines[1].startsWith("序號,零件名稱,零件代號,工序名稱,"));
    EXPECT_EQ(lines[2], path("kivdat/custom.txt"));

    const QStringList rows = rowsOfWorkbook(lastOpenedFile());
    ASSERT_EQ(rows.size(), 8);
    EXPECT_TRUE(rows[1].endsWith("|實得分|簽名"));
    EXPECT_EQ(rows[2], "#1|側板，左|01|開料|420x620x18|#2|刨花板 PB");
    EXPECT_EQ(rows[7], "|||試裝");
}

TEST_F(ProcessSheet, AFaceGetsItsExtrasOnLengthAndWidthAsDrawn) {
    addSolidBoard({.L = 400, .W = 600, .layers = {veneer(), chipboard()}});
    EXPECT_NE(stepLines("標准方案").find(",開料,420x610x0.5,1,白橡木皮 VO,"), std::string::npos);
}

TEST_F(ProcessSheet, LayersBandsAndFacesAddTheirSteps) {
    tagBoardMat face = veneer();
    face.allowance = {1, 2, 4, 8};
    addSolidBoard({.code = "B",
                   .H = 25,
                   .layers = {face, fibreboard(), chipboard(), fibreboard(), face},
                   .bands = {tape(0, 1), timber(1, 2), tape(2, 3)}});
    EXPECT_EQ(stepLines("標准方案"), "1,板,B,開料,600x416x3,2,中密度纖維板 MDF,,\n"
                                     ",,B,,600x416x18,1,刨花板 PB,,\n"
                                     ",,,冷壓,600x416x25,1,,,\n"
                                     ",,,一次精截,580x396x25,1,,,\n"
                                     ",,,開料,640x29x3,2,白色PVC封邊帶 EW,,\n"
                                     ",,,,440x29x23,1,松木方,,\n"
                                     ",,,鑲木方封邊,603x402x25,1,,,\n"
                                     ",,,修邊,603x402x25,1,,,\n"
                                     ",,,砂光,603x402x25,1,,,\n"
                                     ",,,開料,630x415x0.5,2,白橡木皮 VO,,\n"
                                     ",,,熱壓,603x402x25,1,,,\n"
                                     ",,,二次精截,600x400x25,1,,,\n"
                                     ",,,鑽孔,600x400x25,1,,按圖加工,\n"
                                     ",,,鏤邊,600x400x25,1,,,\n"
                                     ",,,試裝,,,,,\n");
}

TEST_F(ProcessSheet, AHollowCoreListsItsStripsInBothKindsOfScheme) {
    addFrameBoard();
    addFrameBoard();
    EXPECT_TRUE(stepLines("標准方案")
                    .starts_with("1,門,,開料,620x420x3,4,中密度纖維板 MDF,,\n"
                                 ",,,,600x40x12,4,松木方 SP,,\n"
                                 ",,,釘架冷壓,620x420x18,2,,,\n"
                                 ",,,一次精截,"));
    installScheme({"鋸^標准^開料^自動計算^^^順紋^無條件", "其它^標准^鑽孔^自動計算^^^^無條件"});
    addFrameBoard();
    EXPECT_EQ(stepLines("own"), "1,門,,,600x400x18,1,,,\n"
                                ",,,鋸,620x420x3,2,中密度纖維板 MDF,順紋,\n"
                                ",,,,600x40x12,2,松木方 SP,,\n");
}

TEST_F(ProcessSheet, AStepHasTheSizeOfItsForm) {
    const std::pair<QString, std::string> forms[] = {
        {"人造板淨尺寸^", "596x396x18"},
        {"人造板毛料尺寸^", "616x416x18"},
        {"封邊后的毛料尺寸^", "602x402x18"},
        {"規格尺寸^", "600x400x18"},
        {"公式尺寸^20*10*-0.5", "620x410x17.5"},
        {"公式尺寸^20*10", ""},
        {"直接給定尺寸^2,5", "2，5"},
        {"自動計算^1*1*1", ""},
    };
    for (const auto& [form, size] : forms) {
        installScheme({"做^自定義^^" + form + "^膠^平^無條件"});
        addSolidBoard({.bands = {tape(0, 0)}});
        EXPECT_EQ(stepLines("own"), "1,板,,,600x400x18,1,,,\n,,,做," + size + ",1,膠,平,\n");
    }
}

TEST_F(ProcessSheet, AStepStandsOnlyWhereItsConditionHolds) {
    QStringList steps;
    for (const QString condition : {"有空心骨架", "有封邊", "有封邊木方", "有封邊線條", "有面材",
                                    "人造板至少有兩層", "有開孔", "有銑槽", "別的"})
        steps << condition + "^自定義^^規格尺寸^^^^" + condition;
    installScheme(steps);
    const auto worked = [](const char* script) {
        addSolidBoard({});
        run(QString("CIRCLE\n300,200,18\n25\n") + script);
    };
    const std::pair<std::function<void()>, QStringList> boards[] = {
        {[] { addSolidBoard({}); }, {}},
        {[] { addSolidBoard({.bands = {tape(0, 1)}}); }, {"有封邊", "有封邊線條"}},
        {[] { addSolidBoard({.bands = {timber(0, 1)}}); }, {"有封邊", "有封邊木方"}},
        {[] {
             addSolidBoard({.layers = {veneer(), chipboard()}});
         },
         {"有面材"}},
        {addFrameBoard, {"有空心骨架", "人造板至少有兩層"}},
        {[&] { worked("MakeCave\n$1\n$-1\n[379] 1137=on OK"); }, {"有開孔"}},
        {[&] { worked("MillCave\n$1\n$-1\nD\n[LibraryDialog] 1001=直刀6x8.dwg OK"); }, {"有銑槽"}},
    };
    for (const auto& [add, expected] : boards) {
        add();
        QStringList found;
        for (const QString& line : QString::fromStdString(stepLines("own")).trimmed().split('\n').mid(1))
            found << line.section(',', 3, 3);
        EXPECT_EQ(found.join(' ').toStdString(), expected.join(' ').toStdString());
    }
}

TEST_F(ProcessSheet, NothingIsWrittenWhenSomethingIsMissingOrCancelled) {
    addSolidBoard({});
    addSolidBoard({.layers = {veneer()}});
    EXPECT_TRUE(run("BdProcedure\nall").contains("有板沒有指定基材!"));
    run("BdProcedure\n$1\n[724] Cancel");
    QFile::rename(path("kivdat/custom.txt"), path("away"));
    EXPECT_TRUE(run("BdProcedure\n$1").contains("找不到文件 custom.txt"));
    QFile::rename(path("away"), path("kivdat/custom.txt"));
    EXPECT_EQ(read("drive_c/procedure.txt"), "(no file)");
    QDir(path("drive_c")).removeRecursively();
    EXPECT_TRUE(run("BdProcedure\n$1\n[724] OK").contains("無法生成文件"));
}
