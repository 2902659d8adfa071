/*
 * Plays scripted sessions of the dialogs for the material library, the current materials and the
 * units of paint and glue, then compares the files byte by byte. The fixture writes all three
 * files before each test. They depend on each other: current materials are chosen from the
 * library, a changed price is carried over to them, and grams are kept for materials that the
 * library has. Much of the checking is therefore about what must stay as it was after a refusal, a
 * Cancel, a failed write or an unreadable library.
 */
#include "kivadd/material/material_library.h"
#include "kivadd/shell/hooks.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <QRegularExpression>

namespace {

const QByteArray kLibraryHead = "Material Libary DataVersion=2\n";
const QByteArray kCurrentHead = "Current Material DataVersion=1\n";
const QByteArray kAsh = "Boards^Ash^A^膠合板^18^1^80^^\n", kBirch = "Boards^Birch^B^刨花板^9^1^40^^\n",
                 kCedar = "Boards^Cedar^C^纖維板^25^1^60^^\n", kDeal = "Boards^Deal^D^木方^100^1^2400^^\n",
                 kOil = "Paints^Oil^O^油漆^^1^12^^\n";
const QByteArray kAll = kLibraryHead + kAsh + kBirch + kCedar + kDeal + kOil;

class MaterialEditing : public Installed {
protected:
    MaterialEditing() {
        write("kivdat/material.pri", kAll);
        write("kivdat/CurMat.lib", kCurrentHead + kAsh + kOil);
        // OIL differs from the library's Oil only in case and must still be found. Gone is in no
        // library.
        write("kivdat/GlueUnit.dat", "Paint & Glue Unit DataVersion=1\n元/平方米\n元/平方米\n"
                                     "OIL^O^油漆^^150^\nGone^G^膠水^^90^\n");
    }

    QByteArray library() const { return read("kivdat/material.pri"); }
    QByteArray current() const { return read("kivdat/CurMat.lib"); }

    // Whatever earlier tests have clicked, the rows then stand from A to Z.
    static QString sortedByName() {
        // A click on the heading reverses the order, which outlasts the dialog, and this probe is
        // itself a click. If Ash now comes before Deal, the next click would turn the rows round,
        // so two are needed; otherwise one is enough. Call it right before the session that uses
        // the clicks.
        const bool ashFirst =
            run("MatPrice\n[530] 1054^名稱 1054? Cancel").contains(QRegularExpression("Ash(.|\n)*Deal"));
        return ashFirst ? "1054^名稱 1054^名稱" : "1054^名稱";
    }
};

// A row's place in the sorted list isn't its place in the library. After three rows are deleted,
// the new price 66 must still reach Cedar, and the paint must stay.
TEST_F(MaterialEditing, ChangesReachTheRecordsOfTheSortedRows) {
    run("MatPrice\n[530] " + sortedByName() +
        " 1054=Ash,Birch,Deal 刪除\n[message] yes\n[530] 1054=Cedar!\n[535] 1019=66 OK\n[530] OK");
    EXPECT_EQ(library(), kLibraryHead + "Boards^Cedar^C^纖維板^25^1^66^^\n" + kOil);
}

// With two rows selected nothing is edited. Then the first row is given the name birch, code b and
// thickness 9.0, which count as Birch, B and 9; the change is refused and the list marks Birch.
TEST_F(MaterialEditing, AMaterialCannotBecomeAnother) {
    const QString said =
        run("MatPrice\n[530] " + sortedByName() +
            " 1054=Ash,Birch 修改 1054:1 修改\n[535] 1014=birch 1314=b 1135=9.0 OK\n[530] 1054? OK");
    EXPECT_TRUE(said.contains("請選擇而且只選擇一項!"));
    EXPECT_TRUE(said.contains("有相同的材料!"));
    EXPECT_TRUE(said.contains("> Birch"));
    EXPECT_EQ(library(), kAll);
}

// Thickness must be a number, not negative and at most 1000000000; the factor can't be 0 nor the
// price negative. The message names the field, and the dialog stays open until Cancel.
TEST_F(MaterialEditing, ValuesThatNoMaterialCanHaveAreRefusedByName) {
    const QString add = "MatPrice\n[530] 1193=Boards 入庫\n[535] 1014=Elm ";
    for (const auto& [values, field] : {std::pair{"1131=膠合板 1135=-18", "<厚度>不能是 -18"},
                                        {"1131=膠合板 1135=2000000000", "不大於 1000000000 的"},
                                        {"1131=膠合板 1135=l8", "<厚度>不能是 l8"},
                                        {"1131=膠合板 1135=18 1051=0", "<折算系數>不能是 0"},
                                        {"1131=膠合板 1135=18 1019=-80", "<價格>不能是 -80"}})
        EXPECT_TRUE(run(add + values + " OK Cancel\n[530] OK").contains(field)) << values;
    EXPECT_EQ(library(), kAll);
    // A valid entry goes to the end of the file, with an empty code and the factor 1 that nobody
    // typed.
    run(add + "1131=膠合板 1135=18 1019=80 OK\n[530] OK");
    EXPECT_EQ(library(), kAll + "Boards^Elm^^膠合板^18^1^80^^\n") << "it counts once";
}

// A thickness of -18 and a factor of 0 would be refused if typed, but changing only the note must
// neither be stopped by them nor correct them.
TEST_F(MaterialEditing, WhatAnOlderLibraryHoldsStays) {
    const QByteArray odd = "Boards^Elm^E^膠合板^-18^0^80^^\n";
    write("kivdat/material.pri", kLibraryHead + odd);
    run("MatPrice\n[530] 1054=Elm!\n[535] 備注=x OK\n[530] OK");
    EXPECT_EQ(library(), kLibraryHead + "Boards^Elm^E^膠合板^-18^0^80^x^\n");
}

TEST_F(MaterialEditing, AMaterialMayBeCurrentTwice) {
    run("CurrentMat\n[626] 1010\n[530] 1193=Boards 1054=Ash OK\n[626] OK");
    EXPECT_EQ(current(), kCurrentHead + kAsh + kOil + kAsh);
}

// BOARDS is refused because Boards exists, so the dialog returns and Finishes is taken. Deleting
// Boards takes its four materials along. All this reaches the file only with the OK of the outer
// dialog.
TEST_F(MaterialEditing, LibrariesAreRenamedAndDeletedWithTheirMaterials) {
    const QString changes = "MatPrice\n[530] 庫名管理\n[622] 1054=Paints 修改\n[CPartNoDlg] 庫名=BOARDS OK\n"
                            "[622] 修改\n[CPartNoDlg] 庫名=Finishes OK\n"
                            "[622] 1054=Boards 刪除\n[message] yes\n[622] OK\n";
    run(changes + "[530] Cancel");
    EXPECT_EQ(library(), kAll);
    run(changes + "[530] OK");
    EXPECT_EQ(library(), kLibraryHead + "Finishes^Oil^O^油漆^^1^12^^\n");
}

// The new price is copied to the current list, where Oil comes second. The grams don't depend on
// the price, so the entry for 150 is still found.
TEST_F(MaterialEditing, APaintMadeDearerStaysCurrentAndKeepsItsGrams) {
    run("MatPrice\n[530] 1193=Paints 修改\n[535] 1019=15 OK\n[530] OK");
    std::vector<tagBdMaterial> materials;
    kiv_ReadCurrentMatData(materials);
    ASSERT_EQ(materials.size(), 2u);
    EXPECT_EQ(materials[1].price, 15);
    double grams = 0;
    EXPECT_TRUE(kiv_GetPaintGlueEqualValue(materials[1], grams));
    EXPECT_EQ(grams, 150);
}

// The text "some" is stored unchecked. Saving also takes over the library's spelling, Oil for OIL,
// and drops Gone, which the library doesn't have.
TEST_F(MaterialEditing, GramsAreKeptAsTypedAndOnlyForMaterialsOfTheLibrary) {
    run("PaintGlueUnit\n[678] 1198=元/克 1054:1 1011\n[CPartNoDlg] 克數=some OK\n[678] OK");
    EXPECT_EQ(read("kivdat/GlueUnit.dat"),
              "Paint & Glue Unit DataVersion=1\n元/克\n元/平方米\nOil^O^油漆^^some^\n");
}

TEST_F(MaterialEditing, ADialogWhoseFileCannotBeWrittenKeepsItsChanges) {
    for (const auto& [changes, dialog, shown] : {
             std::tuple{"MatPrice\n[530] 1193=Paints 修改\n[535] 1019=15 OK\n", "[530]", "| 15 |"},
             {"CurrentMat\n[626] 清空\n[message] yes\n", "[626]", "0 行"},
             {"PaintGlueUnit\n[678] 1054:1 1011\n[CPartNoDlg] 克數=77 OK\n", "[678]", "| 77"},
         }) {
        QString said;
        {
            // Even the emptied current list needs 31 bytes for its heading, so none of the files
            // fits. The guard ends with the block, before the files are compared.
            const FullDisk full(10);
            // The first OK fails and leaves the dialog open, so the same dialog can print its
            // rows, with the change in them, before Cancel.
            said = run(QString("%1%2 OK\n%2 1054? Cancel").arg(changes, dialog));
        }
        EXPECT_TRUE(said.contains("無法生成文件") && said.contains(shown)) << said.toStdString();
    }
    EXPECT_EQ(library(), kAll);
    EXPECT_EQ(current(), kCurrentHead + kAsh + kOil);
}

// The library is one byte too long for the disk. That must not prevent the choice of Deal, which
// changes only the current list.
TEST_F(MaterialEditing, OneCanChooseFromALibraryThatCannotBeWritten) {
    {
        const FullDisk full(kAll.size() - 1); // the shorter list of current materials fits
        run("CurrentMat\n[626] 清空\n[message] yes\n[626] 1010\n[530] 1193=Boards 1054=Deal OK\n[626] OK");
    }
    EXPECT_EQ(current(), kCurrentHead + kDeal);
}

// Without a library nothing can be told to be missing from it, so Gone keeps its grams here and
// the current materials stay. The unit can still be changed, and the damaged file isn't
// overwritten.
TEST_F(MaterialEditing, ALibraryThatCannotBeReadCostsNeitherCurrentMaterialsNorGrams) {
    for (const QByteArray damaged : {"Dear Sir,\nthanks.\n", ""}) {
        write("kivdat/material.pri", damaged);
        const QString said =
            run("CurrentMat\n[626] 1010\n[530] OK\n[626] 保存 OK\nPaintGlueUnit\n[678] 1198=元/克 OK");
        EXPECT_TRUE(said.contains("當前材料庫保持不變"));
        EXPECT_EQ(library(), damaged);
        EXPECT_EQ(current(), kCurrentHead + kAsh + kOil);
        EXPECT_TRUE(
            read("kivdat/GlueUnit.dat").endsWith("元/克\n元/平方米\nOIL^O^油漆^^150^\nGone^G^膠水^^90^\n"));
    }
}

// Two empty thicknesses count as equal, so Oil with the same code is the same material.
TEST_F(MaterialEditing, APaintWithoutThicknessCannotBeEnteredTwice) {
    EXPECT_TRUE(run("MatPrice\n[530] 1193=Paints 入庫\n[535] 1014=Oil 1314=O 1131=油漆 OK\n[530] OK")
                    .contains("有相同的材料!"));
    EXPECT_EQ(library(), kAll);
}

// Saving over a file of another kind is refused even after the question about replacing it was
// answered with yes, and the current name stays. Opening it is allowed: it shows no rows, and OK
// leaves its text alone.
TEST_F(MaterialEditing, AForeignFileNeverBecomesTheSavedCurrentLibrary) {
    write("letter.lib", "Dear Sir,\nthanks.\n");
    const QString letter = "[file] " + path("letter.lib") + '\n';
    EXPECT_TRUE(run("CurrentMat\n[626] 另存為\n" + letter + "[message] yes\n[626] Cancel")
                    .contains("文件格式或版本不對!"));
    EXPECT_EQ(kiv_GetCurrentMatFileName(), "CurMat.lib");

    EXPECT_TRUE(run("CurrentMat\n[626] 打開\n" + letter + "[626] 1054? OK").contains("0 行"));
    EXPECT_EQ(kiv_GetCurrentMatFileName(), path("letter.lib"));
    EXPECT_EQ(read("letter.lib"), "Dear Sir,\nthanks.\n");
}

TEST_F(MaterialEditing, SavingUnderANewNameLeavesTheOldFileAndOutlastsCancel) {
    // Starts as true so that the false can only come from the dialog.
    bool confirmed = true;
    withAnswers("[626] 清空\n[message] yes\n[626] 另存為\n[file] " + path("none.lib") + "\n[626] Cancel",
                [&] { confirmed = kiv_ShowMatCurrentDlg(); });
    EXPECT_FALSE(confirmed);
    // Saving under another name takes effect at once. Cancel takes back neither the new name nor
    // the new file, which holds just the heading of the emptied list.
    EXPECT_EQ(kiv_GetCurrentMatFileName(), path("none.lib"));
    EXPECT_EQ(read("none.lib"), kCurrentHead);
    EXPECT_EQ(current(), kCurrentHead + kAsh + kOil);
}

} // namespace
