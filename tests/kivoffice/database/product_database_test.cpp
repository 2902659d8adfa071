#include "kivoffice/database/product_database.h"

#include "platform/sql/record_set.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <latch>
#include <thread>

using testing::ElementsAre;

namespace {

struct ProductDatabase : Installed {
    // A second connection, as another program would have it. The tests count on from the first 15 samples.
    ProductDatabase() {
        OpenOdbcDatabase(path("kivdat/Quotation.mdb"), other);
        other.execute("DELETE FROM ProductInfo WHERE number > 15");
        other.execute("UPDATE MaxNum SET MaxNumber = 15");
    }

    static std::vector<QuotationData> products(QuoQueryKind kind, const QString& text = {}, int number = 0) {
        std::vector<QuotationData> rows;
        ReadQuoDataFromDb(kind, text, number, rows);
        return rows;
    }
    static QuotationData product(int number) { return products(QuoQueryKind::OfNumber, {}, number).at(0); }
    static std::vector<int> numbers(QuoQueryKind kind, const QString& text = {}) {
        std::vector<int> found;
        for (const QuotationData& row : products(kind, text))
            found.push_back(row.number);
        return found;
    }

    QString stored(const QString& query) { return CDBRecordset(other, query).GetField(0).GetAsString(); }
    void keepOnlyNumber(int last) {
        other.execute("DELETE FROM ProductInfo");
        other.execute("UPDATE MaxNum SET MaxNumber = ?", {last});
    }
    void refuse(const QString& change) {
        other.execute("CREATE TRIGGER Refusal BEFORE " + change + " BEGIN SELECT RAISE(ABORT, 'no'); END");
    }

    CDatabase other;
};

const QByteArray kOlderProducts = "桌^T1^120x60^NULL^張^99.5^木^好^DESK^辦公桌^7^\n"
                                  "十項^T2^1^2^3^4^5^6^7^8\n"
                                  " ^null^^^個^3^^^^配件^8.9\n";

} // namespace

TEST(BlockName, IsTheFileOfAPath) {
    const std::pair<const char*, const char*> cases[] = {
        {R"(D:\LIB\DESK\a1.dwg)", "A1"}, {"/opt/kiv/LIB/桌/b.DWG.bak", "B"},
        {R"(/opt/LIB\x\c)", "C"},        {R"(x\.dwg)", ".DWG"},
        {"a1.dwg", "untouched"},         {R"(\a1.dwg)", "untouched"},
        {R"(D:\LIB\)", "untouched"},     {"", "untouched"}};
    for (const auto& [path, expected] : cases) {
        QString name = "untouched";
        EXPECT_EQ(kiv_ExtractBlknameFromPathName(path, name), QString(expected) != "untouched") << path;
        EXPECT_EQ(name, expected) << path;
    }
}

TEST_F(ProductDatabase, EveryFieldIsThereAfterANewStart) {
    QuotationData full{0,      "code",     "name",   "type",    "size",  "colour", "unit",
                       12.345, "material", "it's ?", "drawing", "class", "a.jpg",  "b.jpg"};
    ASSERT_TRUE(AddOneQuoDataToDb(full));
    full.number = 3;
    ASSERT_TRUE(UpdateQuoDataInDb(full));
    restart();
    for (const int number : {3, 16}) {
        EXPECT_TRUE(product(number) == full);
        EXPECT_EQ(product(number).colorpic + product(number).framepic, "a.jpgb.jpg");
    }
    EXPECT_EQ(product(4).name, "會議桌");
}

TEST_F(ProductDatabase, EmptyTextsAreMarkedAndLongOnesCut) {
    QuotationData bare{.name = "null", .unit = QString(30, 'x'), .colorpic = "NuLL"};
    ASSERT_TRUE(AddOneQuoDataToDb(bare));
    EXPECT_EQ(stored("SELECT [type] || cpbm || color || '.' FROM ProductInfo WHERE number = 16"),
              "nullnull.");
    EXPECT_TRUE((product(16) == QuotationData{.name = "null", .unit = QString(19, 'x')}));
    EXPECT_EQ(product(16).colorpic, "");
    EXPECT_THAT(numbers(QuoQueryKind::OfClass, {}), ElementsAre(16));
}

TEST_F(ProductDatabase, NoNumberComesTwice) {
    keepOnlyNumber(41);
    other.execute("INSERT INTO MaxNum VALUES (5)");
    std::vector<QuotationData> three(3);
    ASSERT_TRUE(AddQuoDataToDb(three));
    EXPECT_EQ(three.back().number, 44);
    EXPECT_TRUE(DeleteQuoDataInDb(44));
    EXPECT_FALSE(DeleteQuoDataInDb(44));
    EXPECT_FALSE(UpdateQuoDataInDb(three.back()));
    restart();
    ASSERT_TRUE(AddOneQuoDataToDb(three.back()));
    EXPECT_THAT(numbers(QuoQueryKind::All), ElementsAre(42, 43, 45));
    EXPECT_EQ(stored("SELECT SUM(MaxNumber) FROM MaxNum"), "50");
}

TEST_F(ProductDatabase, AddingWaitsForAnotherProgramAndGoesOnBehindItsNumbers) {
    std::latch writing(1);
    const std::jthread program([&] {
        CDatabase its;
        OpenOdbcDatabase(path("kivdat/Quotation.mdb"), its);
        SqlTransaction whole(its);
        its.execute("INSERT INTO ProductInfo (number) VALUES (16)"); // and leaves the counter at 15
        writing.count_down();
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        whole.commit();
    });
    writing.wait();
    QuotationData one;
    EXPECT_TRUE(AddOneQuoDataToDb(one));
    EXPECT_EQ(one.number, 17);
}

TEST_F(ProductDatabase, EveryProductOfATableFromElsewhereCanBeReached) {
    other.execute("DROP TABLE ProductInfo");
    other.execute("CREATE TABLE ProductInfo (number INTEGER, class TEXT, dwgname TEXT, [explain] TEXT)");
    other.execute("INSERT INTO ProductInfo VALUES (1, 'Desk', 'a1', 'two\r\nlines'), (2, 'DESK', '', ''), "
                  "(3, NULL, '', '')");
    restart();
    EXPECT_THAT(numbers(QuoQueryKind::OfClass, "Desk"), ElementsAre(1, 2));
    EXPECT_THAT(numbers(QuoQueryKind::OfClass, ""), ElementsAre(3));
    EXPECT_THAT(numbers(QuoQueryKind::OfDrawing, "/lib/a1.dwg"), ElementsAre(1));
    EXPECT_EQ(product(1).explain, "two lines");

    EXPECT_TRUE(RenameQuoClassInDb("", "椅"));
    EXPECT_TRUE(DeleteQuoClassInDb("Desk"));
    EXPECT_EQ(stored("SELECT GROUP_CONCAT(class) FROM ProductInfo"), "椅");
}

TEST_F(ProductDatabase, AddingStoresAllOrNothing) {
    for (const char* refused : {"INSERT ON ProductInfo WHEN NEW.number = 17", "UPDATE ON MaxNum"}) {
        refuse(refused);
        std::vector<QuotationData> two(2);
        EXPECT_FALSE(AddQuoDataToDb(two)) << refused;
        EXPECT_EQ(two.front().number, 0);
        EXPECT_EQ(stored("SELECT MAX(number) || ' ' || MaxNumber FROM ProductInfo, MaxNum"), "15 15");
        other.execute("DROP TRIGGER Refusal");
    }
    other.execute("DELETE FROM MaxNum");
    QuotationData one;
    EXPECT_FALSE(AddOneQuoDataToDb(one));
}

TEST_F(ProductDatabase, ProductsAreFoundByDrawingTypeAndCode) {
    std::vector<QuotationData> more = {{.cpbm = "k1",
                                        .type = "od-16",
                                        .dwgname = R"(/ROOT/LIB\桌\辦公桌1400)",
                                        .productClass = kCabinetClass},
                                       {.dwgname = "a1"}};
    ASSERT_TRUE(AddQuoDataToDb(more));
    EXPECT_THAT(numbers(QuoQueryKind::OfDrawing, R"(/root/lib\桌\辦公桌1400)"), ElementsAre(1, 2, 16));
    EXPECT_THAT(numbers(QuoQueryKind::OfDrawing, "辦公桌1400"), ElementsAre(1, 2));
    EXPECT_THAT(numbers(QuoQueryKind::OfDrawing, "/lib/A1.dwg"), ElementsAre(17));
    EXPECT_THAT(numbers(QuoQueryKind::OfType, "OD-16"), ElementsAre(3, 16));

    QuotationData cabinet;
    EXPECT_FALSE(kiv_ReadCabDataFromDB("D1601", "OD-16", cabinet));
    EXPECT_TRUE(kiv_ReadCabDataFromDB("K1", "OD-16", cabinet));
    EXPECT_EQ(cabinet.number, 16);

    std::unique_ptr<QuotationData> found;
    ASSERT_TRUE(kiv_ReadQuoDatabyId(7, found));
    EXPECT_EQ(found->name, "職員椅");
    EXPECT_FALSE(kiv_ReadQuoDatabyId(99, found));
    EXPECT_FALSE(found);
}

TEST_F(ProductDatabase, ClassesAreListedOnceAndTheirNamesAreOnlyValues) {
    keepOnlyNumber(0);
    const QString sly = "x' OR '1'='1";
    std::vector<QuotationData> rows;
    for (const QString& name : {QString("X"), kScreenClass, QString(), QString("x"), sly})
        rows.push_back({.productClass = name});
    ASSERT_TRUE(AddQuoDataToDb(rows));
    QStringList classes;
    GetQuoClassList(classes);
    EXPECT_EQ(classes.join('|').toLower(), "廚柜單元|屏風單元|x||" + sly.toLower());

    EXPECT_TRUE(DeleteQuoClassInDb(sly));
    EXPECT_TRUE(RenameQuoClassInDb("X", sly));
    EXPECT_THAT(numbers(QuoQueryKind::OfClass, sly), ElementsAre(1, 4));
    EXPECT_THAT(numbers(QuoQueryKind::All), ElementsAre(1, 2, 3, 4));
}

TEST_F(ProductDatabase, APriceGoesByItsColumnAndAMissingColumnIsLeftOut) {
    for (const auto& [type, expected] :
         {std::pair{"DOUBLE", "12.75"}, {"TEXT", "12.750000"}, {"INTEGER", "12"}, {"BLOB", ""}}) {
        other.execute("DROP TABLE ProductInfo");
        other.execute(
            QString("CREATE TABLE ProductInfo (number INTEGER, name TEXT, unitprice %1)").arg(type));
        other.execute("INSERT INTO ProductInfo (number) VALUES (1)");
        restart();
        EXPECT_TRUE(UpdateQuoDataInDb({.number = 1, .name = "桌", .color = "紅", .unitprice = 12.75}));
        EXPECT_EQ(stored("SELECT CAST(unitprice AS TEXT) FROM ProductInfo"), expected) << type;
        EXPECT_TRUE((product(1) == QuotationData{.name = "桌", .unitprice = QString(expected).toDouble()}));
    }
}

TEST_F(ProductDatabase, ANewReleaseBringsItsSamplesOnce) {
    const QString codes = "SELECT GROUP_CONCAT([number] || cpbm, ' ') FROM ProductInfo WHERE [number] > 15";
    const struct {
        const char *change, *expected;
    } cases[] = {
        {"DELETE FROM ProductInfo WHERE [number] < 15",
         "16P1201 17P1501 18P1502 19K0101 20K0201 21K0102 22K0103 23K0202 24K0301 25K0302"},
        // The user's own ones keep their numbers, and a drawing that has a product doesn't get a second one.
        {"INSERT INTO ProductInfo ([number], cpbm, dwgname) VALUES (16, 'mine', '/old/LIB\\X\\雙門地柜800'), "
         "(18, 'K0101', '')",
         "16mine 18K0101 19P1201 20P1501 21P1502 22K0201 23K0103 24K0202 25K0301 26K0302"},
        // This release had 20, and the user has deleted the screens.
        {"UPDATE MaxNum SET MaxNumber = 20", "21K0102 22K0103 23K0202 24K0301 25K0302"},
        {"INSERT INTO ProductInfo ([number], cpbm) VALUES (3, 'changed'), (25, 'K0302')", "25K0302"},
        {"UPDATE ProductInfo SET cpbm = 'from elsewhere', name = ''", ""}};
    for (const auto& [change, expected] : cases) {
        SCOPED_TRACE(change);
        other.execute("PRAGMA user_version = 0");
        other.execute("UPDATE MaxNum SET MaxNumber = 15");
        other.execute("DELETE FROM ProductInfo WHERE [number] > 15 OR [number] = 3");
        other.execute(change);
        for (int start = 0; start < 2; ++start) {
            restart();
            EXPECT_EQ(stored(codes), expected);
        }
    }
    EXPECT_EQ(stored("PRAGMA user_version"), "25");
}

TEST_F(ProductDatabase, BothOlderFilesAreImportedOnce) {
    keepOnlyNumber(20);
    write("kivdat/FsQuoDat.lib", kOlderProducts);
    write("kivdat/FsQuoDat.lib.bak", "still older");
    write("kivdat/kitUnitData.lib",
          "\"B60\" ^ Base ^ ^600x560^ ^1200.5^ ^one door^\r\n ^櫃門^ end ^no remark^\n"
          "\"W40\" ^^ ^400^ ^800^\n\"cut off\"");
    for (int read = 0; read < 2; ++read)
        EXPECT_THAT(numbers(QuoQueryKind::All), ElementsAre(21, 22, 23, 24));
    EXPECT_TRUE((product(21) ==
                 QuotationData{0, "", "桌", "T1", "120x60", "", "張", 99.5, "木", "好", "DESK", "辦公桌"}));
    EXPECT_TRUE(
        (product(22) == QuotationData{.name = "配件", .unit = "個", .unitprice = 3, .productClass = "配件"}));
    EXPECT_TRUE((product(23) == QuotationData{.name = "Base",
                                              .type = "B60",
                                              .standard = "600x560",
                                              .unitprice = 1200.5,
                                              .explain = "one door,櫃門",
                                              .productClass = kCabinetClass}));
    EXPECT_TRUE((product(24) == QuotationData{.name = kCabinetClass,
                                              .type = "W40",
                                              .standard = "400",
                                              .unitprice = 800,
                                              .productClass = kCabinetClass}));
    EXPECT_EQ(read("kivdat/FsQuoDat.lib.bak"), kOlderProducts);
    EXPECT_TRUE(QFile::exists(path("kivdat/kitUnitData.lib.bak")));
}

TEST_F(ProductDatabase, CabinetUnitsInTheTraditionalCodePageKeepTheirNames) {
    // The second byte of 回 is the delimiter, and 蘆 alone would pass for UTF-8.
    write("kivdat/kitUnitData.lib", "\"B60\" ^\xA6\x5E\xC2\x64^ ^600^ ^1200^ ^\xC4\xAA^\r\n");
    EXPECT_TRUE((product(16) == QuotationData{.name = "回櫃",
                                              .type = "B60",
                                              .standard = "600",
                                              .unitprice = 1200,
                                              .explain = "蘆",
                                              .productClass = kCabinetClass}));
}

TEST_F(ProductDatabase, AnOlderFileStaysUntilItsProductsAreStored) {
    write("kivdat/FsQuoDat.lib", kOlderProducts);
    refuse("UPDATE ON MaxNum");
    EXPECT_EQ(products(QuoQueryKind::All).size(), 15u);
    EXPECT_EQ(read("kivdat/FsQuoDat.lib"), kOlderProducts);
    other.execute("DROP TRIGGER Refusal");
    restart();
    EXPECT_EQ(products(QuoQueryKind::All).size(), 17u);
}

TEST_F(ProductDatabase, AnOlderFileThatCannotBeSetAsideIsNotImportedAtEveryRead) {
    write("kivdat/FsQuoDat.lib", kOlderProducts);
    QDir().mkpath(path("kivdat/FsQuoDat.lib.bak"));
    EXPECT_TRUE(withAnswers("", [] { products(QuoQueryKind::All); }).contains("無法改名"));
    EXPECT_EQ(products(QuoQueryKind::All).size(), 17u);
}

TEST_F(ProductDatabase, WithoutItsFileTheModuleSaysSoAndChangesNothing) {
    QFile::remove(path("kivdat/Quotation.mdb"));
    write("kivdat/FsQuoDat.lib", kOlderProducts);
    EXPECT_TRUE(restart().contains("找不到文件 Quotation.mdb"));
    const QString printed = run("QuoDataLib\n[539] 產品? 增加\n[538] 名稱=桌 單位=張 OK\n[539] 產品? OK");
    EXPECT_EQ(printed.count("產品: 0 行"), 2);
    EXPECT_TRUE(printed.contains("無法寫入產品資料庫"));
    EXPECT_FALSE(QFile::exists(path("kivdat/Quotation.mdb")));
    EXPECT_EQ(read("kivdat/FsQuoDat.lib"), kOlderProducts);
}

TEST_F(ProductDatabase, SamplesReplaceALostDatabaseOnlyWhenTheUserAsksForThem) {
    const QString mark = path("user/QuoDatabase.tdd");
    ASSERT_TRUE(QFile::remove(mark)); // as if the database had been brought along
    restart();
    QFile::remove(path("kivdat/Quotation.mdb"));
    EXPECT_TRUE(restart().contains(mark));
    EXPECT_TRUE(products(QuoQueryKind::All).empty());
    QFile::remove(mark);
    restart();
    EXPECT_EQ(product(4).name, "會議桌");
}
