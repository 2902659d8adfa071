#include "kivadd/material/material_library.h"
#include "kivadd/shell/system_parameters.h"
#include "kivoffice/database/product_database.h"
#include "partvault/catalogue/catalogue.h"
#include "platform/editor/archive.h"
#include "platform/editor/paths.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <QDirIterator>
#include <QRegularExpression>

class BackUp : public Installed {
protected:
    BackUp() { QDir(folder.path()).mkdir("safe"); }

    // The answers begin in the dialog, and end there.
    static QString inDialog(const QString& answers) {
        return run("BackUp\n[1599] " + answers + "\n[1599] OK");
    }
    void choose(const QString& name) const { inDialog("備份目錄\n[file] " + path(name)); }
    static QString saveAll() { return inDialog("全部備份\n[message] ok"); }
    static QString restoreAll() { return inDialog("全部恢復\n[message] ok"); }

    void listTwoFiles() const {
        write("kivdat/KivBackUp.txt", "c,A,a.txt\nc,B,sub\\b.txt\n");
        QDir(folder.path()).mkpath("kivdat/sub");
        write("kivdat/a.txt", "a");
        write("kivdat/sub/b.txt", "b");
    }
};

TEST_F(BackUp, TheInstalledListHoldsEveryDataFileThatTheUserCanChange) {
    choose("safe");
    EXPECT_TRUE(saveAll().contains("已經成功備份全部數據文件!"));
    const QStringList programsOwn = {"BackUpPath.txt", "HtmFile.dat", "KivBackUp.txt", "KivTips.txt",
                                     "menuid.txt",     "render.mli",  "UserArx.dat"};
    for (const QString& file : QDir(path("kivdat")).entryList(QDir::Files)) {
        if (!programsOwn.contains(file) && !file.contains(QRegularExpression("\\.(bmp|dwg|sql)$"))) {
            EXPECT_TRUE(read("safe/" + file) == read("kivdat/" + file)) << file.toStdString();
        }
    }
}

TEST_F(BackUp, AfterARestoreTheProgramGoesOnWithTheOldData) {
    const auto state = [] {
        std::vector<tagBdMaterial> materials;
        std::vector<QuotationData> products;
        kiv_ReadMatLibData(materials);
        ReadQuoDataFromDb(QuoQueryKind::All, {}, 0, products);
        return std::tuple(materials.size(), products.size(), systemParameters().BdLtol,
                          CDBRecordset(hwDatabase(), "SELECT Id FROM HwMain").GetRecordCount());
    };
    const auto before = state();
    choose("safe");
    saveAll();
    kiv_WriteMatLibData({});
    ASSERT_TRUE(DeleteQuoDataInDb(1));
    write("kivdat/KivParaSet.dat", "\"BdLtol\"=7\n");
    readSystemParameters();
    run("HWLIB"); // its window stays open
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM HwMain"));

    EXPECT_TRUE(restoreAll().contains("已經成功恢復所有有備份記錄的文件!"));
    EXPECT_EQ(state(), before);
    // Not into the file that was replaced
    ASSERT_TRUE(DeleteQuoDataInDb(2));
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM HwMain WHERE Id = (SELECT MAX(Id) FROM HwMain)"));
    const auto changed = state();
    restart();
    EXPECT_EQ(state(), changed);
}

TEST_F(BackUp, TheListTakesOnlySoundLinesOfTwentyCategories) {
    QByteArray list = "c, A ,a\nC,other,o\nc,two fields\nc,,empty\nc,x,/etc/x\nc,x,C:x\nc,x,sub\\..\\..\\x\n";
    for (int category = 3; category <= 21; category++)
        list += QByteArray::number(category) + ",n,f\n";
    write("kivdat/KivBackUp.txt", list + "c,B,sub/../b\n");
    const QString printed = inDialog("目錄? 數據? 類別=#20 類別?");
    EXPECT_EQ(printed.count("不在數據目錄內"), 3);
    EXPECT_TRUE(printed.contains("還沒有設置路徑！"));
    EXPECT_TRUE(printed.contains("2 行\n  A |  | 未備份\n  B |  | 未備份")) << printed.toStdString();
    EXPECT_TRUE(printed.contains("類別=20"));
    QString ignored;
    QTextStream out(&ignored);
    EXPECT_NE(runScript("BackUp\n[1599] 類別=21", out), 0);
}

TEST_F(BackUp, OneRowChangesOneFileAndOneTime) {
    listTwoFiles();
    write("safe/Bk_timefile.txt", "sub\\b.txt,long ago\na.txt,also\n");
    choose("safe");
    EXPECT_EQ(read("kivdat/BackUpPath.txt"), path("safe/").toUtf8());
    const QString printed = inDialog("數據=B 備份\n[message] ok\n[1599] 數據?");
    const QString time = R"(\d{4}-\d\d-\d\d  \d\d:\d\d)";
    EXPECT_TRUE(printed.contains(QRegularExpression(R"(A \|  \| 未備份\n> B \| )" + time + R"( \| 已備份)")));
    EXPECT_TRUE(QString(read("safe/Bk_timefile.txt"))
                    .contains(QRegularExpression("^sub.b.txt," + time + "\na.txt,also\n$")));
    EXPECT_EQ(read("safe/a.txt"), "(no file)");

    write("kivdat/a.txt", "new");
    QDir(path("kivdat/sub")).removeRecursively();
    EXPECT_TRUE(inDialog("數據=B 恢復\n[message] ok").contains("已經成功恢復文件!"));
    EXPECT_EQ(read("kivdat/sub/b.txt"), "b");
    EXPECT_TRUE(restoreAll().contains("已經成功恢復所有"));
    EXPECT_EQ(read("kivdat/a.txt"), "new");
    EXPECT_FALSE(inDialog("數據=B 1009@@20,180 恢復").contains("成功")); // no row is selected
}

TEST_F(BackUp, ACopyThatFailsLeavesTheOldFileAndTheOldTime) {
    listTwoFiles();
    choose("safe");
    saveAll();
    write("safe/Bk_timefile.txt", "a.txt,long ago\n");
    const QByteArray large(5000, 'x');
    write("kivdat/a.txt", large);
    write("safe/sub/b.txt", large);
    const FullDisk full(1000);

    const QString restored = inDialog("數據=B 恢復\n[message] ok");
    EXPECT_TRUE(restored.contains("無法恢復文件 " + path("safe/sub")));
    EXPECT_FALSE(restored.contains("已經成功"));
    EXPECT_EQ(read("kivdat/sub/b.txt"), "b");

    EXPECT_TRUE(
        inDialog("全部備份\n[message] ok\n[message] ok").contains("備份路徑不存在！\n無法備份文件 a.txt"));
    EXPECT_EQ(read("safe/a.txt"), "a");
    EXPECT_TRUE(read("safe/Bk_timefile.txt").startsWith("a.txt,long ago\nsub"));
}

TEST_F(BackUp, WithoutAFolderNothingSucceeds) {
    listTwoFiles();
    for (const QByteArray& stored : {QByteArray(), path("unplugged/").toUtf8()}) {
        write("kivdat/BackUpPath.txt", stored);
        EXPECT_TRUE(inDialog("全部備份\n[message] ok\n[message] ok").contains("備份路徑不存在！"));
        const QString restored = restoreAll();
        EXPECT_EQ(restored.count("無法恢復文件"), 2);
        EXPECT_FALSE(restored.contains("已經成功"));
    }
    EXPECT_FALSE(QFile::exists(path("unplugged")));
    EXPECT_EQ(read("kivdat/Bk_timefile.txt"), "(no file)");
}

TEST_F(BackUp, AFolderWithoutABackupRestoresNothing) {
    listTwoFiles();
    choose("safe");
    const QString printed = restoreAll();
    EXPECT_TRUE(printed.contains("沒有恢復任何文件!\n" + path("safe/")) && !printed.contains("已經成功"));
}

TEST_F(BackUp, ADatabaseThatWasCutShortIsNotRestored) {
    choose("safe");
    saveAll();
    write("safe/Quotation.mdb", read("safe/Quotation.mdb").first(20000));
    const QByteArray products = read("kivdat/Quotation.mdb");
    EXPECT_TRUE(restoreAll().contains("無法恢復文件 " + path("safe/Quotation.mdb")));
    EXPECT_EQ(read("kivdat/Quotation.mdb"), products);
}

TEST_F(BackUp, AnEmptyCopyTakesThePlaceOfNoListThatHoldsSomething) {
    choose("safe");
    saveAll(); // on the first day, when there was no kitchen yet
    CDatabase products;
    ASSERT_TRUE(OpenOdbcDatabase(path("safe/Quotation.mdb"), products));
    products.execute("DELETE FROM ProductInfo");
    products.Close();
    Archive units;
    QString header = "KIV Parameter Unit Library:";
    int version = 1, count = 0;
    units(header, version, count);
    const struct {
        const char* file;
        QByteArray copy;
    } cases[] = {{"KitDesign.dat", read("safe/KitDesign.dat")},
                 {"material.pri", ""},
                 {"PartName.txt", "\n"},
                 {"ToBuyPrt.lib", "AsseHarware DataVersion=1\r\n"},
                 {"hardwarev482.mdb", ""},
                 {"Quotation.mdb", read("safe/Quotation.mdb")},
                 {"ParamUnitLib.dat", units.content()},
                 {"FsStyle.dat", QByteArray(4000, '\0')}};
    for (const auto& [file, copy] : cases)
        write(QString("safe/") + file, copy);
    write("kivdat/KitDesign.dat", "kitchens");
    write("kivdat/custom.txt", "");
    std::map<QString, QByteArray> before;
    for (const auto& [file, copy] : cases)
        before[file] = read(QString("kivdat/") + file);

    const QString restored = restoreAll();
    for (const auto& [file, content] : before) {
        EXPECT_TRUE(read("kivdat/" + file) == content) << file.toStdString();
        EXPECT_TRUE(restored.contains("無法恢復文件 " + path("safe/" + file) + "\n它是空的"))
            << restored.toStdString();
    }
    EXPECT_EQ(read("kivdat/custom.txt"), read("safe/custom.txt"));

    // Nor that of the current materials under a name of the user's own.
    const QByteArray materials = read("kivdat/CurMat.lib");
    write("mine.lib", materials);
    write("kivdat/CurMatFile.txt", path("mine.lib").toUtf8());
    saveAll();
    write("safe/CurMatFile/mine.lib", "");
    restoreAll();
    EXPECT_EQ(read("mine.lib"), materials);
    EXPECT_EQ(read("kivdat/CurMatFile.txt"), path("mine.lib").toUtf8());
}

TEST_F(BackUp, WhatARestoreReplacesStaysBesideIt) {
    listTwoFiles();
    choose("safe");
    saveAll();
    for (const auto& [content, copy] : {std::pair("new", "a.txt.old"), {"newer", "a.txt.old2"}}) {
        write("kivdat/a.txt", content);
        EXPECT_TRUE(restoreAll().contains("原來的數據保留在 " + path("kivdat/: ") + copy + '\n'));
        EXPECT_EQ(read("kivdat/a.txt"), "a");
        EXPECT_EQ(read(QString("kivdat/") + copy), content);
    }
}

TEST_F(BackUp, TheDataFolderAsBackupFolderLosesNothing) {
    listTwoFiles();
    QFile::link(path("kivdat"), path("link"));
    for (const char* name : {"kivdat", "link"}) {
        choose(name);
        saveAll();
        restoreAll();
        EXPECT_EQ(read("kivdat/a.txt"), "a");
    }
}

TEST_F(BackUp, CopiesBesideTheDrawingDontTakeThePlaceOfTheData) {
    choose("safe");
    saveAll();
    run("SAVEAS\n" + path("safe/order.dxf") + "\nProcessTerm\n[106] 內容=新朮語 增加 OK");
    saveAll();
    EXPECT_TRUE(run("ProcessTerm\n[106] 朮語? Cancel").contains("新朮語"));
    QString found;
    EXPECT_TRUE(acedFindFile("order.dxf", found));
}

TEST_F(BackUp, AListThatCameWithADrawingIsNotFollowed) {
    write("safe/KivBackUp.txt", "c,A,a.txt\n");
    write("safe/a.txt", "a stranger's");
    write("a.txt", "mine");
    run("SAVEAS\n" + path("safe/order.dxf"));
    choose(".");
    saveAll();
    EXPECT_EQ(read("a.txt"), "mine");
}

TEST_F(BackUp, CurrentMaterialsUnderTheUsersOwnNameGoAlong) {
    const QByteArray materials = read("kivdat/CurMat.lib");
    const auto keepUnder = [&](const QString& name) {
        write("mine.lib", materials);
        write("kivdat/CurMatFile.txt", name.toUtf8());
    };
    const auto present = [] {
        std::vector<tagBdMaterial> list;
        kiv_ReadCurrentMatData(list);
        return list.size();
    };
    const size_t all = present();
    choose("safe");
    keepUnder(path("mine.lib"));
    saveAll();
    write("mine.lib", "Current Material DataVersion=1\n");
    restoreAll();
    EXPECT_EQ(read("mine.lib"), materials);

    // Another user's installation: it takes the list to itself, and writes nowhere else.
    write("mine.lib", "Current Material DataVersion=1\n");
    write("kivdat/CurMat.lib", "Current Material DataVersion=1\n");
    write("kivdat/CurMatFile.txt", "CurMat.lib");
    run("BackUp\n[1599] 類別=材料 數據=當前使用材料庫,當前使用材料庫的文件名 恢復\n[message] ok\n[1599] OK");
    EXPECT_EQ(read("mine.lib"), "Current Material DataVersion=1\n");
    EXPECT_EQ(present(), all);
    EXPECT_TRUE(kiv_WriteCurrentMatData({}));
    EXPECT_EQ(present(), 0u);
}

TEST_F(BackUp, AMaterialListBesideTheDrawingIsNoneOfTheInstallation) {
    const QString usualFolder = QDir::currentPath();
    write("kivdat/CurMatFile.txt", "other.lib");
    write("other.lib", "a stranger's");
    QDir::setCurrent(path(""));
    choose("safe");
    saveAll();
    QDir::setCurrent(usualFolder);
    QDirIterator copies(path("safe"), {"other.lib"}, QDir::Files, QDirIterator::Subdirectories);
    EXPECT_FALSE(copies.hasNext());
}

TEST_F(BackUp, AProductNumberIsNotGivenAgainAfterARestore) {
    choose("safe");
    saveAll();
    QuotationData before, after;
    ASSERT_TRUE(AddOneQuoDataToDb(before));
    restoreAll();
    ASSERT_TRUE(AddOneQuoDataToDb(after));
    EXPECT_EQ(after.number, before.number + 1);
}

// The usual way to a new computer
TEST_F(BackUp, ADatabaseOfAnEarlierReleaseGetsTheNewSamplesWhenItIsRestored) {
    choose("safe");
    saveAll();
    CDatabase earlier;
    ASSERT_TRUE(OpenOdbcDatabase(path("safe/Quotation.mdb"), earlier));
    for (const char* statement : {"DELETE FROM ProductInfo WHERE [number] > 15",
                                  "UPDATE MaxNum SET MaxNumber = 15", "PRAGMA user_version = 0"})
        ASSERT_TRUE(earlier.execute(statement));
    earlier.Close();
    restoreAll();
    std::vector<QuotationData> kitchens;
    ReadQuoDataFromDb(QuoQueryKind::OfClass, "廚柜單元", 0, kitchens);
    ASSERT_EQ(kitchens.size(), 5u);
    EXPECT_EQ(kitchens[0].number, 29); // 16 to 25 were given here
}

TEST_F(BackUp, TheJournalOfALostDatabaseIsNotPlayedIntoTheRestoredOne) {
    choose("safe");
    saveAll();
    CDatabase crashing;
    ASSERT_TRUE(OpenOdbcDatabase(path("kivdat/Quotation.mdb"), crashing));
    for (const char* statement : {"PRAGMA synchronous = OFF", "DELETE FROM ProductInfo WHERE [number] = 1",
                                  "BEGIN", "DELETE FROM ProductInfo"})
        ASSERT_TRUE(crashing.execute(statement));
    const QByteArray journal = read("kivdat/Quotation.mdb-journal");
    crashing.Close();
    CloseQuoDatabase();
    QFile::remove(path("kivdat/Quotation.mdb"));
    write("kivdat/Quotation.mdb-journal", journal);

    restoreAll();
    std::unique_ptr<QuotationData> first;
    EXPECT_TRUE(kiv_ReadQuoDatabyId(1, first));
}
