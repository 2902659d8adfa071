/*
 * Checks the column titles of the report forms: what kiv_ReadExcelFormTitle gives for a form, and
 * how the ExcelFormDef dialog changes the file behind it. The tests write kivdat/formtitle1.dat,
 * run the dialog with scripted answers, and then read the titles or the raw lines back.
 */
#include "kivedit/reports/steps/form_titles.h"

#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

struct ExcelForms : Installed {
    enum { Price, Procedure, MatList, CabPrice };

    const QString quotation = "類別,型號,編碼,規格,功能,單位,數量,單價,金額";
};

TEST_F(ExcelForms, TheFileGivesWhatItCanAndTheRestIsBuiltIn) {
    // Keys match in any letter case, and the two procedure lines add up to 甲,乙,丙. Price keeps its
    // empty inner title but loses the trailing one, and matlist without titles falls back to the
    // built-in ones.
    write("kivdat/formtitle1.dat", "Procedure, 甲,乙\nother,x\n\nprice,a,,b,\nprocedure,丙\nmatlist\n");
    EXPECT_EQ(kiv_ReadExcelFormTitle(Procedure), "甲,乙,丙");
    EXPECT_FALSE(withAnswers("", [&] {
                     EXPECT_EQ(kiv_ReadExcelFormTitle(Price), "a,,b");
                 }).contains("formtitle1.dat")); // a line of another release is no damage
    EXPECT_TRUE(kiv_ReadExcelFormTitle(MatList).startsWith("序號,部件名稱"));
    EXPECT_EQ(kiv_ReadExcelFormTitle(7), "");
    QFile::remove(path("kivdat/formtitle1.dat"));
    EXPECT_TRUE(withAnswers("", [&] {
                    EXPECT_EQ(kiv_ReadExcelFormTitle(CabPrice), quotation);
                }).contains("找不到文件"));
}

TEST_F(ExcelForms, ChangesOfSeveralFormsAreKeptByOkOnly) {
    write("kivdat/formtitle1.dat", "price,a,b,c\nprocedure,p\ncabprice,q\n");
    // Price goes from a,b,c to b,c,z. The refused second c selects the one already there, so 刪除
    // removes it; Z is then appended and moved up, which gives b,Z,z.
    const QString changes = "ExcelFormDef\n[1607] 下移 下移 修改\n[修改] 標題欄=z OK\n"
                            "[1607] 增加\n[增加] 標題欄=c OK\n[1607] 刪除\n[message] yes\n"
                            "[1607] 增加\n[增加] 標題欄=Z OK\n[1607] 上移\n"
                            "[1607] 報表名稱=工藝流程表 刪除\n[message] yes\n"
                            "[1607] 報表名稱=櫥柜報價 恢復\n[message] yes\n[1607] ";
    EXPECT_TRUE(run(changes + "Cancel").contains("已經有相同的標題!"));
    EXPECT_EQ(kiv_ReadExcelFormTitle(Price), "a,b,c");
    run(changes + "OK");
    const QStringList lines = QString(read("kivdat/formtitle1.dat")).split('\n');
    EXPECT_EQ(lines[Price], "price,b,Z,z");
    // Lines stand in the order of the enum, so a form without titles still takes up its line.
    EXPECT_EQ(lines[Procedure], "");
    EXPECT_EQ(lines[CabPrice], "cabprice," + quotation);
}

TEST_F(ExcelForms, ACommaInATitleShiftsNoOther) {
    write("kivdat/formtitle1.dat", "price,單價,總價\n");
    // Commas part the titles in the file, so a typed one is stored full-width.
    run("ExcelFormDef\n[1607] 修改\n[修改] 標題欄=\"單價,含稅\" OK\n[1607] OK");
    EXPECT_EQ(kiv_ReadExcelFormTitle(Price), "單價，含稅,總價");
}

TEST_F(ExcelForms, AFailedSaveKeepsTheDialogOpen) {
    const FullDisk disk(10);
    EXPECT_TRUE(run("ExcelFormDef\n[1607] 下移 OK\n[1607] Cancel").contains("無法生成文件"));
}
