#include "tests/kivoffice/quotation/statistics.h"
#include "tests/support/full_disk.h"

namespace {

const QString kPassFailed = "當前區域統計失敗，請重新統計此區域!";

struct Pass : Statistics {
    // Two chairs and a line, counted into the project's file.
    QString countChairs(const QString& answers) const {
        return run("NEW\nLIBINSERT\n辦公家具\\辦公椅\\職員椅\n0,0\n0\nCOPY\n$1\n0,0\n900,0\nLINE\n0,0\n9,9\n<"
                   "enter>\nSAVEAS\n" +
                   path("plan.dxf") + "\nCreateQuoReport\nall\n[388] 瀏覽\n[file] " + file + "\n" + answers);
    }
};

} // namespace

TEST_F(Pass, AnAreaThatIsCountedAgainKeepsOrDropsItsItems) {
    const QString old = "1F^Hall^5^old", other = "1F^Shop^1^other", chairs = "1F^Hall^2^職員椅";
    const std::pair<QString, QStringList> cases[] = {
        {"[message] yes\n[135] OK\n[1605] 退出", {other, old, chairs}},
        {"[message] no\n[135] OK\n[1605] 退出", {other, chairs}},
        {"[message] cancel", {old, other}},
        {"[message] no\n[135] Cancel", {old, other}},
    };
    for (const auto& [answers, expected] : cases) {
        SCOPED_TRACE(answers.toStdString());
        store({line("1F^Hall^5", "old"), line("1F^Shop^1", "other")});
        const QString printed = countChairs("[388] 樓層=1F 區域=Hall OK\n" + answers);
        EXPECT_EQ(briefly(file), expected);
        EXPECT_EQ(printed.contains(kPassFailed), !expected.contains(chairs));
    }
}

TEST_F(Pass, ChairsThatAreThereTwiceAreToldUntilTheyAreDeleted) {
    store({line("1F^Hall^5", "sofa"), line("1F^Hall^1", "lamp")});
    const QString keep = "[388] 樓層=1F 區域=Hall OK\n[message] yes\n[135] ";
    const QString remove = " 刪除\n[message] yes\n[135] 1055? ";
    // Then again, with one more and with two boards, which are told as well.
    const QString printed = countChairs(
        keep +
        "OK\n[1605] 退出\nleftright\n[左右旁板] OK\n0,0\nCOPY\n$1\n0,0\n0,900\nCreateQuoReport\nall\n" +
        "[388] 瀏覽\n[file] " + file + '\n' + keep + "1055? 1054:4!\n[產品數量] 數量=4 OK\n" +
        "[135] 1054:1" + remove + "1054:2" + remove + "OK\n[1605] 退出");
    EXPECT_TRUE(printed.contains("1055=前3行是以前統計的"));
    EXPECT_TRUE(printed.contains("1055=前2行是以前統計的"));
    EXPECT_TRUE(printed.contains("1055=有2件板件"));
    EXPECT_EQ(briefly(file), (QStringList{"1F^Hall^1^lamp", "1F^Hall^4^職員椅"}));
}

TEST_F(Pass, TheFileIsNamedAfterTheDrawingWhichIsSavedFirst) {
    const QString printed = run("LIBINSERT\n辦公家具\\辦公椅\\職員椅\n0,0\n0\nCreateQuoReport\nall\n[file] " +
                                path("Plan") + "\n[388] 樓層=1F 區域=A OK\n[135] OK\n[1605] 退出");
    EXPECT_TRUE(printed.contains("當前圖形還未存盤命名"));
    EXPECT_TRUE(QFile::exists(path("Plan.dxf")));
    EXPECT_EQ(briefly(path("PLAN.txt")), QStringList{"1F^A^1^職員椅"});
}

TEST_F(Pass, TheNextAreaGoesWhereTheLastOneWent) {
    const QString other = path("other.txt"), next = "[135] OK\n[1605] 繼續統計下一區域\n$1\n[388] ";
    countChairs("[388] 樓層=1F 區域=A OK\n" + next + "區域=B OK\n" + next + "瀏覽\n[file] " + other +
                "\n[388] 區域=C OK\n" + next + "區域=D OK\n[135] OK\n[1605] 退出");
    EXPECT_EQ(briefly(file), (QStringList{"1F^A^2^職員椅", "1F^B^1^職員椅"}));
    EXPECT_EQ(briefly(other), (QStringList{"1F^C^1^職員椅", "1F^D^1^職員椅"}));
    EXPECT_FALSE(QFile::exists(path("PLAN.txt")));
}

TEST_F(Pass, FurnitureInBlocksIsNamedAndBentBoardsAreNoProducts) {
    const QString place = path("place.dxf"), insert = "INSERT\n" + place + "\n0,0\n1\n1\n0\n",
                  count = "SAVEAS\n" + path("plan.dxf") +
                          "\n[message?] yes\nCreateQuoReport\nall\n[388] 樓層=1F 區域=A OK\n[135] ";
    QString printed = run("LIBINSERT\n辦公家具\\辦公椅\\職員椅\n0,0\n0\nSAVEAS\n" + place + "\nNEW\n" +
                          insert + insert + count + "Cancel");
    EXPECT_TRUE(printed.contains("\n有 2 個圖塊中的家具沒有計入報價"));
    printed = run("NEW\nLINE\n0,0\n9,9\n<enter>\nSAVEAS\n" + place + "\n[message?] yes\nNEW\n" + insert +
                  "PLINE\n0,3000\n1000,3000\n<enter>\nCreateCurveBd\n$-1\n[696] 1003=700 1004=18 OK\n" +
                  count + "1055? Cancel");
    EXPECT_FALSE(printed.contains("沒有計入報價"));
    EXPECT_TRUE(printed.contains("有1件板件"));
    printed = run("SAVEAS\n" + path("desk.dxf") + "\nNEW\nINSERT\n" + path("desk.dxf") + "\n0,0\n1\n1\n0\n" +
                  count + "Cancel");
    EXPECT_TRUE(printed.contains("有 1 個圖塊中的家具沒有計入報價"));
}

TEST_F(Pass, ByHandItBeginsANewFileAndTakesOnlyWholeQuantities) {
    const QString choose = "[135] 選擇\n[539] 產品類型=配件 產品:1 OK\n[產品數量] 數量=";
    run("CreateQuoReport1\n[388] 瀏覽\n[file] " + path("new") + "\n[388] 樓層=\" 1F \" 區域=A OK\n" + choose +
        "0 OK\n" + choose + "2.5 OK\n" + choose + "4 OK\n" + choose + "\" 6 \" OK\n" + choose + "8 OK\n" +
        "[135] 產品:1 刪除\n[message] yes\n[135] 產品:1!\n[產品數量] 數量=x OK\n"
        "[135] 產品:2!\n[產品數量] 數量=９ OK\n[135] OK\n[1605] 退出");
    EXPECT_EQ(briefly(path("new.txt")), (QStringList{"1F^A^6^鍵盤架", "1F^A^9^鍵盤架"}));
}

TEST_F(Pass, ByHandNothingIsAddedToAnotherCustomersQuotationWithoutAQuestion) {
    const QString give = "CreateQuoReport1\n[388] ",
                  done = "樓層=2F 區域=%1 OK\n[message?] yes\n[135] OK\n[1605] 退出\n",
                  saveAs = "SAVEAS\n" + path("%1.dxf") + '\n';
    const struct {
        QString before, way;
        bool asks;
    } steps[] = {
        {"", "", true}, // from before the start
        {"", "", false},
        {saveAs.arg("a"), "", false},
        {saveAs.arg("b"), "", true},
        {"NEW\n", "", true},
        {"NEW\n", "", true},
        {"OPEN\n" + path("a.dxf") + '\n', "瀏覽\n[file] " + file + "\n[388] ", false}, // he has chosen it
        {"NEW\nOPEN\n" + path("a.dxf") + '\n', "", false},
    };
    store({line("1F^Hall^5", "sofa")});
    run("NEW");
    for (int i = 0; const auto& [before, way, asks] : steps) {
        const QString printed = run(before + give + way + done.arg(++i));
        EXPECT_EQ(printed.contains(file + "\n這份報價裡已有別的圖形或以前統計的區域"), asks) << i;
    }
    const QString other = path("other.txt");
    run("NEW\n" + give + "樓層=2F 區域=C OK\n[message] no\n[388] 瀏覽\n[file] " + other +
        "\n[388] 樓層=2F 區域=C OK\n"
        "[135] 選擇\n[539] 產品類型=配件 產品:1 OK\n[產品數量] 數量=4 OK\n[135] OK\n[1605] 退出");
    EXPECT_EQ(briefly(file), QStringList{"1F^Hall^5^sofa"});
    EXPECT_EQ(briefly(other), QStringList{"2F^C^4^鍵盤架"});
}

// Its answer is for the question that it has always been asked.
TEST_F(Pass, AnOlderScriptStillCountsAnAreaAgain) {
    store({line("1F^Hall^5", "old"), line("1F^Shop^1", "other"), line("2F^Hall^1", "upstairs")});
    run("NEW\nCreateQuoReport1\n[388] 樓層=1F 區域=Hall OK\n[message] no\n[135] OK\n[1605] 退出");
    EXPECT_EQ(briefly(file), (QStringList{"1F^Shop^1^other", "2F^Hall^1^upstairs"}));
}

TEST_F(Pass, AFloorOffersItsAreas) {
    store({line("1F^Shop^1", "a"), line("1F^Hall^1", "b"), line("2F^Loft^1", "c")});
    const QString printed = run("CreateQuoReport1\n[388] 樓層=#2 區域=#1 區域? 樓層=#1 區域=#2 區域? Cancel");
    EXPECT_THAT(printed.toStdString(), testing::ContainsRegex("區域=Loft.*區域=Shop"));
}

TEST_F(Pass, FloorAndAreaMustBeGivenAndFitIntoALine) {
    const QString printed = run("CreateQuoReport1\n[388] 樓層=1F 區域=\" \" OK\n[388] 區域=a^b OK\n[388] "
                                "樓層=^ 區域=A OK\n[388] Cancel");
    EXPECT_EQ(printed.count("所有項都不允許含 ^ 符號!"), 2);
    EXPECT_FALSE(QFile::exists(file));
}

TEST_F(Pass, AFileOfAnotherKindIsKeptAsASpareCopy) {
    write("project.txt", "Dear Sir\n");
    EXPECT_TRUE(countChairs("[388] 樓層=1F 區域=A OK\n[135] OK\n[1605] 退出").contains("文件格式不對!"));
    EXPECT_EQ(read("project.txt.bak"), "Dear Sir\n");
    EXPECT_EQ(briefly(file), (QStringList{"Dear Sir^", "1F^A^2^職員椅"}));
}

TEST_F(Pass, AFullDiskFailsItAndLeavesTheFile) {
    store(QStringList(100, line("1F^Hall^5", "old")));
    const FullDisk disk(1000);
    const QString printed = run("CreateQuoReport1\n[388] 樓層=1F 區域=B OK\n[135] OK");
    EXPECT_TRUE(printed.contains("無法生成文件") && printed.contains(kPassFailed));
    EXPECT_EQ(briefly(file).size(), 100);
}
