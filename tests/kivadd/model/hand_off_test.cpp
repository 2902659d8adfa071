#include "kivadd/model/hand_off.h"

#include "kivadd/shell/messages.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/full_disk.h"
#include "tests/support/person.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

struct HandOffs : Installed {
    HandOffs() { registerStandIn(list); }

    QString report(const QString& answers) {
        return withAnswers(answers, [&] {
            if (list.write({commaLine({"側板,左", "A1"}), "b"}))
                list.finish();
        });
    }
    static Workbook oneColumn(const QStringList& lines) { return {"試驗表", lines}; }

    const HandOff list{{"trial.xls", "C:\\Trial.lst", oneColumn}, "試驗表"};
};

TEST_F(HandOffs, TheWorkbookGoesWhereTheUserSaysAndIntoTheRegister) {
    run("SAVEAS\n" + path("a.dxf"));
    const QString before = QDir::currentPath();
    QDir::setCurrent(folder.path());
    EXPECT_TRUE(report("[file] 清單").contains("已生成 " + path("清單.xlsx")));
    QDir::setCurrent(before);
    EXPECT_EQ(QString(read("drive_c/Trial.lst")), path("清單.xlsx") + "\r\n側板，左,A1\r\nb\r\n");
    EXPECT_EQ(QString(read("kivdat/KivDocument.dat")),
              path("a.dxf").toUpper() + ",試驗表," + path("清單.xlsx\n"));
    EXPECT_EQ(lastOpenedFile(), path("清單.xlsx"));
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).mid(0, 3), QStringList({"試驗表", "側板，左,A1", "b"}));
}

TEST_F(HandOffs, ANameThatWasGivenHoldsWhereTheDrawingGetsNone) {
    EXPECT_TRUE(report("[file] " + path("kitchen1") + "\n[file] cancel").contains("還未存盤"));
    EXPECT_EQ(lastOpenedFile(), path("kitchen1.xlsx"));
    EXPECT_FALSE(QString(read("kivdat/KivDocument.dat")).contains("kitchen1"));
}

TEST_F(HandOffs, OnlyWhoKeepsTheWorkbookNamesADrawingWithoutAName) {
    const Person person({});
    Script windows({"[file] cancel", "[file] " + path("list"), "[file] " + path("a.dxf")});
    ASSERT_TRUE(list.write({"a"}));
    list.finish();
    EXPECT_EQ(windows.lines.size(), 2);
    ASSERT_TRUE(list.write({"a"}));
    list.finish();
    EXPECT_EQ(QString(read("kivdat/KivDocument.dat")),
              path("a.dxf").toUpper() + ",試驗表," + path("list.xlsx\n"));
    EXPECT_EQ(lastOpenedFile(), path("list.xlsx"));
}

TEST_F(HandOffs, AWorkbookHoldsItsOwnListAlsoWhenAnotherWindowWritesThatFileMeanwhile) {
    const Person person({});
    Script windows({"[file] cancel"});
    windows.meanwhile = [this] { write("drive_c/Trial.lst", "null\r\ntheirs\r\n"); };
    ASSERT_TRUE(list.write({"mine"}));
    list.finish();
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).value(1), "mine");
    EXPECT_EQ(read("drive_c/Trial.lst"), "null\r\nmine\r\n");
}

TEST_F(HandOffs, ARegisterThatCannotBeWrittenKeepsNoWorkbookFromItsPlace) {
    run("SAVEAS\n" + path("a.dxf"));
    QFile::remove(path("kivdat/KivDocument.dat"));
    QDir().mkdir(path("kivdat/KivDocument.dat"));
    EXPECT_TRUE(report("[file] " + path("list")).contains("無法生成文件 KivDocument.dat"));
    EXPECT_EQ(lastOpenedFile(), path("list.xlsx"));
}

TEST_F(HandOffs, AWorkbookThatIsNotKeptIsANewFileEachTime) {
    report("[file] Cancel");
    const QString first = lastOpenedFile();
    report("[file] Cancel");
    EXPECT_TRUE(read("drive_c/Trial.lst").startsWith("null\r\n"));
    EXPECT_NE(lastOpenedFile(), first);
    EXPECT_EQ(QDir(temporaryFolder.path()).entryList(QDir::Files | QDir::Dirs | QDir::NoDotAndDotDot).size(),
              2);
}

TEST_F(HandOffs, AnInstalledTemplateTakesThePlaceOfOurWorkbook) {
    write("kivdat/trial.xls", "macros");
    run("SAVEAS\n" + path("a.dxf"));
    report("[file] " + path("清單12.26"));
    EXPECT_EQ(lastOpenedFile(), path("kivdat/trial.xls"));
    EXPECT_TRUE(QString(read("drive_c/Trial.lst")).startsWith(path("清單12.26.xls\r\n")));
    EXPECT_TRUE(QDir(folder.path()).entryList({"清單*"}).isEmpty());
}

TEST_F(HandOffs, WhatCannotBeWrittenIsSaidAndNothingIsOpened) {
    const size_t calls = recordedCalls().size();
    const auto open = [] { kiv_InvokeExcel("trial.xls", false); };
    write("drive_c/Trial.lst", "序號,名稱\r\n");
    EXPECT_TRUE(withAnswers("", open).contains("第一行不是保存的位置"));
    write("drive_c/Trial.lst", path("no/such.xlsx").toUtf8());
    EXPECT_TRUE(withAnswers("", open).contains("無法生成文件"));
    run("SAVEAS\n" + path("a.dxf"));
    QDir().mkdir(path("taken.xlsx"));
    report("[file] " + path("taken.xlsx") + "\n[message?] yes");
    EXPECT_EQ(read("kivdat/KivDocument.dat"), "");
    write("drive_c/Trial.lst", "null");
    {
        const FullDisk disk(100);
        EXPECT_TRUE(withAnswers("", open).contains("無法生成文件"));
    }
    EXPECT_TRUE(QDir(temporaryFolder.path()).isEmpty());
    QFile::remove(path("drive_c/Trial.lst"));
    QDir().mkdir(path("drive_c/Trial.lst"));
    EXPECT_TRUE(report("").contains("無法生成文件"));
    EXPECT_EQ(recordedCalls().size(), calls);
}
