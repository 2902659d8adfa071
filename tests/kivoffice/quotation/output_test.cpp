#include "platform/drawing/curve_entities.h"
#include "platform/drawing/text_entities.h"
#include "tests/kivoffice/quotation/statistics.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/full_disk.h"
#include "tests/support/person.h"
#include "tests/support/workbooks.h"

#include <QtMath>

namespace {

const QString kFurnList = "c:\\furnlist.txt";

struct Output : Statistics {
    static QString output(const QString& answers) { return run("OutputQuoData\n[129] " + answers); }
    static QString toWorkbook(const QString& options) {
        return output(options + " 1008\n[file] cancel\n[129] Cancel");
    }

    void storeThreeAreas() const {
        store({line("1F^A^1", "a"), line("1F^B^2", "b"), line("2F^C^3", "c"), line("1F^A^4", "d")});
    }
};

QString pointText(const AcGePoint3d& p) {
    return QString("%1,%2,%3").arg(qRound(p.x)).arg(qRound(p.y)).arg(qRound(p.z));
}

QStringList drawnLinesAndTexts() {
    QStringList drawn;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        if (const AcDbObjectPointer<AcDbLine> line(id); line)
            drawn << pointText(line->startPoint) + " " + pointText(line->endPoint);
        if (const AcDbObjectPointer<AcDbText> text(id); text)
            drawn << QString("%1 %2 h%3 %4°")
                         .arg(text->textString,
                              pointText(text->isDefaultAlignment() ? text->position : text->alignmentPoint))
                         .arg(text->height)
                         .arg(qRound(qRadiansToDegrees(text->rotation)));
    }
    return drawn;
}

} // namespace

TEST_F(Output, SavingFollowsTheLists) {
    const QString a = "1F^A^1^a", b = "1F^B^2^b", c = "2F^C^3^c", d = "1F^A^4^d";
    const std::pair<QString, QStringList> cases[] = {
        {"樓層上移 區域上移 OK", {a, d, b, c}},
        {"樓層下移 樓層下移 區域下移 OK", {c, b, a, d}},
        {"區域=B 區域上移 刪除區域\n[message] yes\n[129] OK", {a, d, c}},
        {"刪除樓層\n[message] no\n[129] 刪除樓層\n[message] yes\n[129] 區域下移 OK", {c}},
        {"樓層=2F 刪除區域\n[message] yes\n[129] 刪除區域 1247 區域上移 OK", {a, d, b}},
        {"1247\n[135] 產品:1 刪除\n[message] yes\n[135] OK\n[129] OK", {d, b, c}},
        {"1247\n[135] 產品:1 刪除\n[message] yes\n[135] Cancel\n[129] OK", {a, d, b, c}},
        {"樓層下移 Cancel", {a, b, c, d}},
        {"樓層下移 1009\n[message] no\n[1606] Cancel", {a, b, c, d}},
        {"樓層下移 1009\n[message] yes\n[1606] Cancel", {c, a, d, b}},
    };
    for (const auto& [answers, expected] : cases) {
        storeThreeAreas();
        output(answers);
        EXPECT_EQ(briefly(file), expected) << answers.toStdString();
    }
}

TEST_F(Output, ARefusedFileGivesNothingAndIsNeverWrittenOver) {
    write("project.txt", "Dear Sir\n1F^A^1\n");
    const QString printed = output("1008\n[129] 1009\n[129] 1007\n[129] OK");
    EXPECT_TRUE(printed.contains("文件格式不對!"));
    EXPECT_EQ(printed.count("無數據!"), 3);
    EXPECT_EQ(read("project.txt"), "Dear Sir\n1F^A^1\n");
}

TEST_F(Output, AFailedWriteIsToldAndTheDialogStays) {
    storeThreeAreas();
    const QByteArray before = read("project.txt");
    const FullDisk disk(50);
    const QString printed =
        output("樓層下移 OK\n[129] 1008\n[129] 1007\n[file] " + path("other.txt") + "\n[129] Cancel");
    EXPECT_EQ(printed.count("無法生成文件"), 2);
    EXPECT_TRUE(printed.contains("轉換數據出錯!"));
    EXPECT_EQ(read("project.txt"), before);
}

TEST_F(Output, TheOptionsReachTheListAndAreRemembered) {
    store({line("1F^A^2", "a")});
    output("圖片寬=80.5 顯示圖片=off 不顯示空描述=on 折扣=0.8555 隱藏折扣=on OK");
    toWorkbook({});
    EXPECT_EQ(linesOf(kFurnList),
              (QStringList{"null", "quoto2.xlt", "no^0.856^81^100^no^no", "1F^A^2^N7^a^T^S^C^M^12.5^^^個"}));
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).last(), "合計||||||||#21.4");
    toWorkbook("顯示圖片=on 折扣=1 隱藏折扣=off 輸出編碼項=on");
    EXPECT_EQ(linesOf(kFurnList).mid(1, 2), (QStringList{"quoto1.xlt", "yes^1^81^100^yes^yes"}));
}

TEST_F(Output, OptionsThatMakeNoQuotationAreRefused) {
    store({line("1F^A^2", "a")});
    for (const QString option : {"折扣=-0.5", "折扣=0", "圖片寬=0", "圖片高=-3"}) {
        EXPECT_TRUE(output(option + " 1008\n[129] Cancel").contains("之間的數字")) << option.toStdString();
        EXPECT_TRUE(linesOf(kFurnList).isEmpty());
    }
    toWorkbook("折扣=4.4 隱藏折扣=on 圖片寬=1200"); // in another currency
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).last(), "合計||||||||#110");
}

TEST_F(Output, AFactorWithMoreDecimalsThanCountIsToldOnceForEachWorkbook) {
    store({line("1F^A^2", "a")});
    for (const QString factor : {"1", "0.85", "0.855", "31.746", "2.50000"})
        EXPECT_FALSE(toWorkbook("折扣=" + factor).contains("三位小數")) << factor.toStdString();
    const QString printed = toWorkbook("折扣=0.0315 隱藏折扣=on");
    EXPECT_EQ(printed.count("折扣只算三位小數，這份報價單按 0.032 計算。"), 1);
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).last(), "合計||||||||#0.8"); // 12.5 * 0.032 twice
    EXPECT_FALSE(output("折扣=0.0315 1009\n[message] no\n[1606] Cancel").contains("三位小數")); // no prices
}

TEST_F(Output, WithoutPicturesThereIsRoomForDescriptionsIfTheUserWants) {
    store({line("1F^A^2", "a")});
    const std::pair<QString, int> cases[] = {
        {"顯示圖片=off 不顯示空描述=off", 1}, {"顯示圖片=off 不顯示空描述=on", 0}, {"顯示圖片=on", 0}};
    for (const auto& [options, rooms] : cases) {
        toWorkbook(options);
        EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).filter("描述:").size(), rooms) << options.toStdString();
    }
}

TEST_F(Output, PicturesAreFoundAgainInOurLibrary) {
    const QString theirs = "D:\\KIV\\LIB\\辦公家具\\辦公椅\\", ours = path("LIB/辦公家具/辦公椅/"),
                  relative = "辦公家具\\辦公椅\\會客椅.jpg";
    store({line("1F^A^1", "a", theirs + "職員椅.JPG^" + theirs + "KivXk_職員椅.jpg"),
           line("1F^A^1", "b", relative + '^' + theirs + "會客椅.jpg"),
           line("1F^A^1", "c", theirs + "none.jpg^")});
    const std::pair<QString, QStringList> cases[] = {
        {"顯示圖片=off", {"", "", ""}},
        {"線框圖片", {ours + "KivXk_職員椅.jpg", ours + "KivXk_會客椅.jpg", ""}},
        {"彩色圖片", {ours + "職員椅.jpg", relative, ""}},
    };
    for (const auto& [options, expected] : cases) {
        toWorkbook(options);
        QStringList pictures;
        for (const QString& item : linesOf(kFurnList).mid(3))
            pictures << item.section('^', 11, 11);
        EXPECT_EQ(pictures, expected);
    }
    EXPECT_EQ(partOfWorkbook(lastOpenedFile(), "xl/drawings/drawing1.xml").count("<xdr:pic>"), 2);
}

TEST_F(Output, AnOrdinaryQuotationWithPicturesAndCodesStandsUpright) {
    store({"1F^A^10^4^半圓桌端^OD-14V^2400x1200x750^淺橡木^張^12800^三聚氰胺板^^D^K^"
           "辦公家具\\辦公桌\\會議桌2400.jpg^^D2401"});
    toWorkbook("輸出編碼項=on");
    EXPECT_TRUE(partOfWorkbook(lastOpenedFile(), "xl/worksheets/sheet1.xml").contains("portrait"));
}

TEST_F(Output, AnInstalledWorkbookNeedsItsTemplate) {
    store({line("1F^A^2", "a")});
    write("kivdat/quoto.xls", "macros");
    EXPECT_TRUE(output("1008\n[129] Cancel").contains("找不到文件 quoto1.xlt\n無數據!"));
    EXPECT_TRUE(linesOf(kFurnList).isEmpty());

    write("kivdat/quoto1.xlt", "sheet");
    toWorkbook({});
    EXPECT_EQ(linesOf(kFurnList).value(1), path("kivdat/quoto1.xlt"));
    EXPECT_EQ(lastOpenedFile(), path("kivdat/quoto.xls"));
}

TEST_F(Output, OneCustomerHasHisOwnSheet) {
    store({line("1F^A^2", "a")});
    for (const QString name : {"vantrel.ver", "quoto_vtrl.xlt", "quoto_vtrl.xls"})
        write("kivdat/" + name, "x");
    output("1008\n[file] cancel\n[message] yes\n[129] Cancel");
    EXPECT_EQ(linesOf(kFurnList).mid(0, 2), (QStringList{"null", path("kivdat/quoto_vtrl.xlt")}));
    EXPECT_EQ(lastOpenedFile(), path("kivdat/quoto_vtrl.xls"));
}

TEST_F(Output, TablesStandSideBySide) {
    storeThreeAreas();
    output("1009\n[message] no\n[1606] OK\n1000,2000,77");
    const QStringList drawn = drawnLinesAndTexts();
    EXPECT_EQ(drawn.size(), (11 + 16) + 2 * (10 + 11));
    EXPECT_THAT(drawn, testing::IsSupersetOf<QString>(
                           {"1000,2000,0 1400,2000,0", "1000,1920,0 1400,1920,0", "1050,1980,0 1050,1920,0",
                            "1400,2000,0 1400,1920,0", "1F A 1004,1984,0 h10 0°",
                            "產品名稱 1200,1964,0 h10 0°", "d 1154,1924,0 h10 0°", "4 1375,1924,0 h10 0°",
                            "1F B 1454,1984,0 h10 0°", "2F C 1904,1984,0 h10 0°"}));
    run("U");
    EXPECT_TRUE(drawnLinesAndTexts().isEmpty());
}

TEST_F(Output, TablesShowTheirOwnQuotationAlsoWhenAnotherWindowWritesOneMeanwhile) {
    store({line("1F^A^2", "mine")});
    const Person person(std::vector{InputAnswer{.kind = InputAnswer::Point}});
    Script dialogs({"[129] 1009", "[message] no", "[1606] OK"});
    dialogs.meanwhile = [this] { write("drive_c/furnlist.txt", "null\r\n\r\n\r\n1F^A^1^N8^theirs\r\n"); };
    runCommand("OutputQuoData");
    EXPECT_EQ(drawnLinesAndTexts().filter("mine").size(), 1);
}

TEST_F(Output, TablesFollowTheUsersCoordinateSystem) {
    store({line("1F^A^2", "a")});
    run("UCS\n3\n100,0,5\n100,1,5\n99,0,5");
    output("1009\n[message] no\n[1606] 1000=１０ 1001=x 行高=4 OK\n30,20");
    EXPECT_THAT(
        drawnLinesAndTexts(),
        testing::IsSupersetOf<QString>({"80,30,5 80,290,5", "1F A 84,30,5 h2 90°", "編碼 88,35,5 h2 90°"}));
}
