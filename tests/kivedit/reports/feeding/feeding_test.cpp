#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "platform/host/workbook.h"
#include "platform/text_encoding.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;

const QString kFeedingFile = "C:\\MatList.dat", kCustomerFile = "c:\\cl_matlist.dat";

struct Feeding : Installed {
    Feeding() { run("NEW"); }

    // Upright, with a band on its two long edges and veneer on both faces
    static AcDbObjectId addDoor() {
        tagBoardMat back = veneer();
        back.code = "VX", back.price = 30.5;
        return addSolidBoard({.name = "門,左",
                              .code = "D1",
                              .L = 400,
                              .W = 700,
                              .H = 19,
                              .layers = {veneer(), chipboard(), back},
                              .bands = {tape(1, 2), tape(3, 0)}});
    }

    // Two skins on three strips
    static void addHollowTop() {
        const auto top = openAs<Board>(addSolidBoard(
            {.name = "台面", .L = 1200, .W = 600, .H = 26, .layers = {fibreboard(), fibreboard()}}));
        const tagFrameBoardTemp rail{.length = 1200, .width = 40, .label = "松木方 SP"};
        kiv_SetFrameData(*top, {{.strips = {rail, {.length = 520, .width = 40, .label = "無此料"}, rail},
                                 .thickness = 20}});
    }

    static QStringList linesOf(const QString& name) {
        QString found;
        QStringList lines;
        if (acedFindFile(name, found))
            readLines(found, lines);
        return lines;
    }
    static std::string text(const QStringList& lines) { return lines.join('\n').toStdString(); }
    static std::string feedingRows(const QString& script = "MatList\nall\n5") {
        run(script);
        return text(linesOf(kFeedingFile).mid(2));
    }
};

TEST_F(Feeding, APlainBoardIsOneLine) {
    addSolidBoard({.name = "擱板", .code = "G", .L = 400, .W = 600.25});
    run("COPY\n$1\n0,0\n1000,0\nROTATE\n$2\n0,0\n30\nMIRROR\n$2\n0,0\n0,1\nN\nMatList\nall\n5");
    EXPECT_EQ(text(linesOf(kFeedingFile)),
              "null\n"
              "序號,部件名稱,部件代號,材料,毛料尺寸,精截尺寸,封邊尺寸,單件,批量,備注\n"
              "1,擱板,G,18mm刨花板 PB,620.3x420x18,600.3x400x18,600.3x400x18,3,,");
}

TEST_F(Feeding, TheWorkbookNamesTheBatchOfEveryBoard) {
    addSolidBoard({.code = "A"}), addSolidBoard({.code = "B", .bands = {tape(0, 1)}});
    run("MatList\nall\n5");
    const Workbook book = standInFor("matlist.xls")->read(linesOf(kFeedingFile).mid(1));
    QStringList batches;
    for (const Workbook::Row& row : book.rows)
        batches << row.cells[8];
    EXPECT_EQ(batches.join('|'), "5||||5");
}

TEST_F(Feeding, AVeneeredDoorGoesFromTheRoughSheetToItsBands) {
    addDoor(), addDoor();
    EXPECT_EQ(feedingRows(), "1,門，左,D1,18mm刨花板 PB,720x416x18,,,2,,\n"
                             ",,D1,0.5mm白橡木皮 VO,720x410x0.5,,,2,,\n"
                             ",,D1,0.5mm白橡木皮 VX,720x410x0.5,,,2,,\n"
                             ",,,,,700x396x19,,2,,\n"
                             ",封邊料,,白色PVC封邊帶 EW,740x23x2,,,4,,\n"
                             ",,,,,,700x400x19,2,5,");
}

// Each is 2 shorter for the band on its free end, though it was banded all round, before the mitre or later.
TEST_F(Feeding, MitredEndsAreGluedAndGetNoBand) {
    const AcDbObjectId flat = addSolidBoard({.code = "A", .bands = {tape(0, 0)}});
    const auto upright = openAs<Board>(addSolidBoard({.code = "B", .L = 500, .bands = {tape(0, 0)}}));
    upright->setFrame(BoardFrame::at({600, 0, 0}, kZ, kY, -kX, 500, 400, 18));
    withAnswers("", [&] { upright->Rebuild(); });
    const std::string separate = feedingRows();
    EXPECT_THAT(separate, AllOf(HasSubstr("EW,2040x22x2,,,1"), HasSubstr("EW,1840x22x2,,,1")));
    run("BdInter\n$1\n$2");
    const std::string mitred = "1,板,A,18mm刨花板 PB,618x416x18,,,1,,\n"
                               ",,,,,598x396x18,,1,,\n"
                               ",封邊料,,白色PVC封邊帶 EW,640x22x2,,,1,,\n"
                               ",,,白色PVC封邊帶 EW,1040x22x2,,,1,,\n"
                               ",,,,,,600x400x18,1,5,\n"
                               "2,板,B,18mm刨花板 PB,518x416x18,,,1,,\n"
                               ",,,,,498x396x18,,1,,\n"
                               ",封邊料,,白色PVC封邊帶 EW,1440x22x2,,,1,,\n"
                               ",,,,,,500x400x18,1,5,";
    EXPECT_EQ(feedingRows(), mitred);
    EXPECT_THAT(run("CHK_interfere\nall\n").toStdString(), HasSubstr("無干涉"));
    for (AcDbObjectId id : {flat, upright->id}) {
        const auto board = openAs<Board>(id);
        board->SetMaterial({chipboard()}, {tape(0, 0)});
        withAnswers("", [&] { board->RebuildData(); });
    }
    EXPECT_EQ(feedingRows(), mitred);
    std::unique_ptr<Board> asked; // by a module that draws it
    ASSERT_TRUE(kiv_pd_GetBoardPtr(flat, asked));
    double length = 0, width = 0;
    asked->GetNetDim(length, width);
    EXPECT_EQ(length, 598);

    addPartDrawing({.name = "圖", .layers = {}}, flat);
    EXPECT_THAT(feedingRows("MatList\n[253] 2d OK\n[248] 全選 OK\n<enter>"), HasSubstr("598x396x18"));
    run("ATTEDIT\n$3\n[179] 1054=材料 修改\n[CMatStep1] Next\n[CMatStep2] Finish\n[179] OK\nERASE\n$3");
    for (const char* pulled : {"all", "$2"}) {
        run(QString("Assemble\n%1\n[message?] no\n%1\n[message?] yes").arg(pulled));
        EXPECT_EQ(feedingRows(), mitred) << "pulled apart only to be seen: " << pulled;
        run("AsmRestore\nall");
    }
    run("MOVE\n$2\n0,0\n0,1000");
    EXPECT_EQ(feedingRows(), separate) << "both ends are free again";
}

TEST_F(Feeding, LayersAndStripsAreFedOneByOne) {
    addHollowTop();
    tagBoardMat wrapped = veneer();
    wrapped.allowance = {1, 20, 3, 40};
    addSolidBoard({.code = "B", .H = 21, .layers = {chipboard(), fibreboard(), wrapped}});
    EXPECT_EQ(feedingRows(), "1,台面,,3mm中密度纖維板 MDF,1220x620x3,,,2,,\n"
                             ",骨料,,20mm松木方 SP,1200x40x20,,,2,,\n"
                             ",,,20mm無此料,520x40x20,,,1,,\n"
                             ",,,,,1200x600x26,1200x600x26,1,,\n"
                             "2,板,B,18mm刨花板 PB,620x420x18,,,1,,\n"
                             ",,B,3mm中密度纖維板 MDF,620x420x3,,,1,,\n"
                             ",,B,0.5mm白橡木皮 VO,680x414x0.5,,,1,,\n"
                             ",,,,,600x400x21,600x400x21,1,,");
}

TEST_F(Feeding, AVeneersAllowancesStayWithTheirEdgesWhenTheLongerSideComesFirst) {
    tagBoardMat wrapped = veneer();
    wrapped.allowance = {1, 20, 3, 40}; // 60 more of the 400, 4 more of the 600
    addSolidBoard({.L = 400, .W = 600, .layers = {chipboard(), wrapped}});
    EXPECT_THAT(feedingRows(), HasSubstr("VO,624x470x0.5,"));
}

TEST_F(Feeding, PartDrawingsAreFedInPlaceOfTheirBoards) {
    addPartDrawing({.name = "圖", .layers = {}}, addSolidBoard({.name = "體", .bands = {tape(0, 1)}}));
    // However they lie on their sheets
    run("COPY\n$2\n0,0\n0,3000\nROTATE\n$3\n0,0\n90\nCOPY\n$2\n0,0\n0,3000\nROTATE\n$4\n0,0\n30\n"
        "MIRROR\n$3\n0,0\n0,1\nN");
    EXPECT_EQ(feedingRows("MatList\n[253] 2d OK\n[248] 全選 OK\n<enter>"),
              "1,圖,,18mm刨花板 PB,620x418x18,,,4,,\n"
              ",,,,,600x398x18,,4,,\n"
              ",封邊料,,白色PVC封邊帶 EW,640x22x2,,,4,,\n"
              ",,,,,,600x400x18,4,1,");
    run("CL_MatList\nall\n[240] OK");
    EXPECT_THAT(text(linesOf(kCustomerFile)), AllOf(HasSubstr("體"), Not(HasSubstr("圖"))));
    EXPECT_THAT(feedingRows("MatList\n[253] 3d OK\nall\n1"), AllOf(HasSubstr("體"), Not(HasSubstr("圖"))));
}

TEST_F(Feeding, NothingIsWrittenAfterACancelOrForABoardWithoutMaterial) {
    addSolidBoard({});
    run("MatList\nall\n<esc>\nCL_MatList\nall\n[240] Cancel");
    const AcDbObjectId bare = addSolidBoard({.layers = {}});
    EXPECT_EQ(run("MatList\nall\n1\nCL_MatList\nall").count("有板沒有指定基材!"), 2);
    EXPECT_THAT(AcDbDatabase::working().highlightedEntities(), testing::ElementsAre(bare));
    EXPECT_EQ(text(linesOf(kFeedingFile) + linesOf(kCustomerFile)), "");
}

TEST_F(Feeding, HiddenBoardsAreMentioned) {
    addSolidBoard({}), addSolidBoard({});
    EXPECT_EQ(run("HideBoard\n$1\nMatList\n<esc>\nCL_MatList\n<esc>").count("有板還被隱藏!"), 2);
}

TEST_F(Feeding, TheCustomersListHasPrices) {
    addDoor(), addDoor();
    addHollowTop();
    tagEdgeMat metal = tape(0, 0);
    metal.m_type = "金屬";
    addSolidBoard({.bands = {metal}});
    metal.price = 3; // on another day
    addSolidBoard({.bands = {metal}});
    run("CL_MatList\nall\n[240] 2440x1220 rate=1.08 OK");
    EXPECT_EQ(text(linesOf(kCustomerFile)),
              "null\n2440,1220\n1.080000\n"
              "實心板料,門，左,D1,18mm刨花板 PB,700,396,2,1,,40.00,0.5mm白橡木皮 VX,2,30.50\n"
              "封邊,門，左,D1,白色PVC封邊帶 EW,700,19,2,1,,2.20,NULL,NULL,NULL\n"
              "封邊,門，左,D1,白色PVC封邊帶 EW,700,19,2,1,,2.20,NULL,NULL,NULL\n"
              "空心板料,台面,,3mm中密度纖維板 MDF,1200,600,2,1,,14.00,,0,0.00\n"
              "骨料,台面,,20mm松木方 SP,1200,40,2,1,,2400.00,NULL,NULL,NULL\n"
              "骨料,台面,,20mm無此料,520,40,1,1,,0.00,NULL,NULL,NULL\n"
              "實心板料,板,,18mm刨花板 PB,596,396,1,1,,40.00,,0,0.00\n"
              "封邊,板,,白色PVC封邊帶 EW,0,0,1,1,,2.20,NULL,NULL,NULL\n"
              "實心板料,板,,18mm刨花板 PB,596,396,1,1,,40.00,,0,0.00\n"
              "封邊,板,,白色PVC封邊帶 EW,0,0,1,1,,3.00,NULL,NULL,NULL");
}

TEST_F(Feeding, TheCustomersListNamesWhatHasAnotherPriceNow) {
    tagBoardMat before = chipboard();
    before.price = 35;
    addSolidBoard({}), addSolidBoard({.layers = {before}});
    EXPECT_EQ(run("CL_MatList\nall\n[240] OK").count("按以前的單價"), 1);
}

TEST_F(Feeding, TheCustomersListCountsBothFacesAndNamesTheSecond) {
    addSolidBoard({.code = "1", .layers = {veneer(), chipboard(), veneer()}});
    addDoor();
    openAs<Board>(addDoor())->SetPartNo("D2", true);
    const auto other = openAs<Board>(AcDbDatabase::working().lastEntity());
    std::ranges::reverse(other->boardMats);
    other->Rebuild();
    run("CL_MatList\nall\n[240] rate=0 OK\n[240] rate=-1 OK\n[240] rate=x OK\n[240] rate=1 OK");
    QStringList faces;
    for (const QString& line : linesOf(kCustomerFile)) {
        if (line.startsWith("實心板料"))
            faces << line.section(',', -3);
    }
    EXPECT_EQ(text(faces), "0.5mm白橡木皮 VO,2,58.00\n0.5mm白橡木皮 VX,2,30.50\n0.5mm白橡木皮 VO,2,58.00");
}

TEST_F(Feeding, TheCustomersWorkbookIsTheSameWithATemplatesPathInTheFile) {
    addSolidBoard({.name = "NULL", .bands = {tape(0, 1)}});
    run("CL_MatList\nall\n[240] 2440x1220 rate=1.08 OK");
    for (bool withPath : {false, true}) {
        if (withPath)
            write("kivdat/cl_matlist.xlt", "x");
        run("CL_MatList\nall\n[240] OK");
        const QStringList lines = linesOf(kCustomerFile).mid(1);
        EXPECT_EQ(lines.front().endsWith("kivdat/cl_matlist.xlt"), withPath);
        const Workbook book = standInFor("cl_matlist.xls")->read(lines);
        EXPECT_EQ(text(book.notes), "大板尺寸: 2440x1220\n1圓人民幣 = 1.08 港元");
        ASSERT_EQ(book.rows.size(), 2u);
        EXPECT_EQ(book.rows[1].cells.join('|').toStdString(), "封邊|NULL||白色PVC封邊帶 EW|600|18|1|1||2.20");
    }
}

} // namespace
