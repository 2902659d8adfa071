#include "partvault/conversion/conversion.h"

#include "tests/partvault/catalogue_rows.h"
#include "tests/support/test_root.h"

namespace {

// A record of an old library file.
struct Old {
    Old(int size, const QString& name, const QString& code = {}, const QString& specification = {})
        : bytes(size, 0) {
        text(0, name).text(200, code).text(400, specification);
    }

    Old& put(int offset, const void* value, int size) {
        bytes.replace(offset, size, static_cast<const char*>(value), size);
        return *this;
    }
    Old& real(int offset, double value) { return put(offset, &value, 8); }
    Old& integer(int offset, qint32 value) { return put(offset, &value, 4); }
    Old& text(int offset, const QString& value) { return put(offset, value.utf16(), 2 * int(value.size())); }

    QByteArray bytes;
};

class ConversionTest : public Installed {
protected:
    ConversionTest() { write("kivdat/BiasData.lib", Old(1072, "舊偏心件", "B1", "15").bytes); }

    static QString convert(bool expected = true, const QString& answer = "yes") {
        return withAnswers("[message] " + answer,
                           [&] { EXPECT_EQ(ConvertLegacyHardwareLibrary(), expected); });
    }
    static QString migrate() { return withAnswers("", MigrateHardwareDatabases); }

    bool has(const QString& name) const { return QFile::exists(path("kivdat/" + name)); }

    void makeOldDatabase(const QString& name, const QStringList& statements) const {
        ASSERT_TRUE(createDatabaseFile(path(name), [&](CDatabase& old) {
            return old.execute("CREATE TABLE HwMain (tablename TEXT)") &&
                   std::ranges::all_of(statements, [&](const QString& sql) { return old.execute(sql); });
        }));
    }
};

TEST_F(ConversionTest, OldFilesAreDeclinedThenConvertedOnce) {
    write("kivdat/dowelDATA.lib", Old(1048, "a", "D1").integer(1044, 1).bytes +
                                      Old(1048, "b", "D2").integer(1044, 2).bytes + "short");
    const QByteArray before = read("kivdat/hardwarev482.mdb");
    EXPECT_TRUE(convert(false, "no").contains("您現在使用的是舊版的五金件庫"));
    EXPECT_TRUE(has("BiasData.lib") && read("kivdat/hardwarev482.mdb") == before);

    convert();
    EXPECT_EQ(catalogueRows("SELECT Id, [名稱], [代號] FROM Dowel"), "4 圓榫 D1; 5 b D2");
    EXPECT_EQ(catalogueRows("SELECT [名稱] FROM BiasConnector"), "舊偏心件");
    EXPECT_FALSE(has("BiasData.lib") || has("dowelDATA.lib"));
    // These had no file.
    EXPECT_EQ(catalogueRows("SELECT (SELECT COUNT(*) FROM Hinge), (SELECT COUNT(*) FROM Explode)"), "3 2");

    write("kivdat/DowelData.lib", Old(1048, "stray").bytes);
    EXPECT_TRUE(ConvertLegacyHardwareLibrary());
    EXPECT_TRUE(has("DowelData.lib"));
}

TEST_F(ConversionTest, TheItemsThatTheOldOnesReplaceStayInACopyBesideTheEarlierOnes) {
    write("kivdat/hardwarev482.mdb.bak", "earlier");
    hwDatabase().insertRow("BiasConnector", {{"名稱", "mine"}});
    EXPECT_TRUE(convert().contains("hardwarev482.mdb.bak2"));
    EXPECT_EQ(read("kivdat/hardwarev482.mdb.bak"), "earlier");
    CDatabase copy;
    QFile::rename(path("kivdat/hardwarev482.mdb.bak2"), path("copy.mdb"));
    ASSERT_TRUE(OpenOdbcDatabase(path("copy.mdb"), copy));
    EXPECT_EQ(CDBRecordset(copy, "SELECT Id FROM BiasConnector WHERE [名稱] = 'mine'").GetRecordCount(), 1);
}

TEST_F(ConversionTest, TheManagerOpensOnlyOnceTheOldFilesAreConverted) {
    makeOldDatabase("kivdat/HardwareV48.mdb", {"INSERT INTO HwMain VALUES ('BiasConnector')",
                                               "CREATE TABLE BiasConnector AS SELECT '舊庫的' AS [名稱]"});
    EXPECT_FALSE(run("HWLIB\n[message] no").contains("五金件庫管理]"));
    EXPECT_TRUE(has("BiasData.lib") && has("HardwareV48.mdb"));
    const QString shown = run("HWLIB\n[message] yes\n[129] 1009? Cancel");
    EXPECT_TRUE(shown.contains("舊偏心件") && shown.contains("舊庫的") && !shown.contains("PX-18"))
        << shown.toStdString();
}

// Each number is its own offset, so a row shows where its values came from.
TEST_F(ConversionTest, ColumnsComeFromTheirPlacesInTheOldRecords) {
    const struct {
        const char *table, *file;
        int size;
        std::vector<int> integers;
        const char *columns, *expected;
    } cases[] = {
        {"BiasConnector",
         "BiasData.lib",
         1072,
         {664},
         "d1, h1, d2, h2, d3, h3, [of]",
         "656 664 600 608 616 624 632 640 648"},
        {"BiasAng2", "BiasAng2Data.lib", 1096, {688}, "d1, h1, [of], d2, h2", "680 688 600 608 616 624 632"},
        {"ShelfDowel",
         "ShelfDowelData.lib",
         1072,
         {624, 664},
         "of1, [擱板開孔], [擱板孔方向], d2, of2",
         "656 664 616 是 0 632 648"},
        {"Hinge",
         "HingeData.lib",
         1120,
         {656, 704, 708},
         "L1, L2, C, [開孔12], l3, [開啟角度], L, [兩邊鉸杯]",
         "696 708 624 616 648 656 680 704 0 否"},
        {"DrawerSlide",
         "DrawerSlideData.lib",
         1096,
         {616, 672, 688},
         "[開孔數], L5, [滑道長], [安裝方式], L25",
         "680 688 616 656 664 672 0"},
        {"FURHandle",
         "HandleData.lib",
         1144,
         {616, 732},
         "[孔距], [開孔數量], [是否通孔], [孔深度]",
         "624 732 608 616 是 0"},
        {"CylinderScrew", "ScrewData.lib", 1064, {656}, "h2, L, d3, [OF]", "648 656 624 624 632 640"},
    };
    for (const auto& each : cases) {
        Old record(each.size, "圓柱螺母螺釘");
        for (int offset = 600; offset < each.integers.back(); offset += 8)
            record.real(offset, offset);
        for (int offset : each.integers)
            record.integer(offset, offset);
        write(QString("kivdat/") + each.file, record.text(each.integers.back() + 4, "廠").bytes);
    }
    convert();
    for (const auto& each : cases) {
        EXPECT_EQ(catalogueRows(
                      QString("SELECT [生產廠家], [價格], [來源], %1 FROM %2").arg(each.columns, each.table)),
                  std::string("廠 ") + each.expected);
    }
}

TEST_F(ConversionTest, KindsWithRulesOfTheirOwn) {
    hwDatabase().insertRow("ClothesRod", {{"名稱", "mine"}});
    write("kivdat/RodData.lib", Old(1016, "old").bytes);
    write("kivdat/ScrewData.lib",
          Old(1064, "自攻螺釘", "S").bytes + Old(1064, "別的", "X").bytes + Old(1064, "直釘", "N").bytes);
    write("kivdat/Degree90Data.lib",
          Old(1144, "a").text(600, "雙銷").bytes + Old(1144, "b").text(600, "九銷").bytes);
    write("kivdat/HandleData.lib", Old(1144, QString(100, 'n'), QString(100, 'c'), "s")
                                       .text(632, QString(50, 'x'))
                                       .integer(732, 'y')
                                       .bytes);
    convert();
    EXPECT_EQ(catalogueRows("SELECT [名稱] FROM ClothesRod"), "mine; old");
    EXPECT_EQ(catalogueRows("SELECT [代號] FROM Screw UNION ALL SELECT [代號] FROM Nail UNION ALL SELECT "
                            "[代號] FROM WoodScrew"),
              "S; N");
    EXPECT_EQ(catalogueRows("SELECT [名稱], [銷數量] FROM Degree90"), "a 2; b ");
    EXPECT_EQ(catalogueRows("SELECT LENGTH([名稱]), LENGTH([代號]), [規格], LENGTH([顏色]) FROM FURHandle"),
              "59 29 s 50");
}

TEST_F(ConversionTest, AssemblyListsAttachTheirPartsAndStay) {
    write("kivdat/AsseHwData.lib",
          " asseharware DataVersion=1 \r\nx^\xb8\x7d^F1^H80^1.5^2.9^m\r\nx^too^few\r\n"
          "x^no maker^F2^H90^2^0^\r\n");
    write("kivdat/HwDivide.dat",
          "AsseHw-F1-H80^bolt^b^M8^0.5^2.7\nAsseHw-F1-H80-x^no^b^M8^1^1\nAsseHw-F9-H80^no^b^M8^1^1\n"
          "Dowel; DROP TABLE Hinge-a-b^no^b^M8^1^1\nHwMain-a-b^no^b^M8^1^1\n");
    write("kivdat/HwAsse.dat", "BiasConnector-B1-15^cap^c^D15^0.1^1\nLock--L^key^k^K^1^2\n");
    hwDatabase().insertRow("Lock", {{"規格", "L"}});
    hwDatabase().insertRow("Explode", {{"名稱", "kept"}, {"TableName", "LOCK"}, {"MainId", 1}});
    EXPECT_FALSE(convert().contains("in file"));
    EXPECT_EQ(catalogueRows("SELECT Id, [名稱], [規格], [價格], [來源] FROM AsseHw"),
              "3 腳 H80 1.5 2; 4 no maker H90 2 0");
    EXPECT_EQ(catalogueRows("SELECT TableName, MainId, [名稱], [數量] FROM Explode"),
              "LOCK 1 kept ; ASSEHW 3 bolt 2");
    EXPECT_EQ(catalogueRows("SELECT TableName, MainId, [名稱] FROM Addition"),
              "BIASCONNECTOR 4 cap; LOCK 1 key");
    EXPECT_TRUE(has("HwDivide.dat") && has("HwAsse.dat") && !has("AsseHwData.lib"));

    write("kivdat/BiasData.lib", Old(1072, "again", "B1", "15").bytes);
    write("kivdat/AsseHwData.lib", "another format\nx^a^b^c^1^1^m\n");
    convert();
    EXPECT_EQ(catalogueRows("SELECT TableName, MainId, [名稱] FROM Addition"),
              "LOCK 1 key; BIASCONNECTOR 5 cap");
    EXPECT_EQ(catalogueRows("SELECT [名稱] FROM AsseHw"), "腳; no maker");
    EXPECT_TRUE(has("AsseHwData.lib"));
}

TEST_F(ConversionTest, WhenALaterTableFailsNothingIsLost) {
    write("kivdat/LampData.lib", Old(1040, "lamp").bytes);
    hwDatabase().execute("ALTER TABLE Lamp DROP COLUMN [孔徑]");
    EXPECT_TRUE(convert(false).contains("轉換失敗"));
    EXPECT_EQ(catalogueRows("SELECT [代號] FROM BiasConnector ORDER BY Id"), "PX-18; PX-16; PX-12");
    EXPECT_TRUE(has("BiasData.lib") && has("LampData.lib"));
}

TEST_F(ConversionTest, AnOldDatabaseIsTakenOverOnceIntoTheInstalledCatalogue) {
    makeOldDatabase(
        "user/Hardware.mdb",
        {"INSERT INTO HwMain VALUES ('lamp'), ('Lamp'), (NULL), ('Wheel')",
         "CREATE TABLE Lamp (ID INTEGER, [名稱] TEXT, [說明] TEXT, [開孔] BIT, [通孔] TEXT, [孔深] DOUBLE)",
         "INSERT INTO Lamp VALUES (70, '" + QString(70, 'n') + "', '是', -1, '否', 12.5)"});
    makeOldDatabase("kivdat/HardwareV481.mdb",
                    {"INSERT INTO HwMain VALUES ('Dowel')", "CREATE TABLE Dowel (Id INTEGER, [名稱] TEXT)",
                     "INSERT INTO Dowel VALUES (2, 'taken'), (3, 'deleted'), (9, 'free'), (4, 'free too')"});
    hwDatabase().deleteRow("Dowel", 3);
    const QByteArray stray = read("kivdat/hardwarev482.mdb");
    write("hardwarev482.mdb", stray);
    run("SAVEAS\n" + path("beside.dxf"));
    EXPECT_EQ(migrate(), migrate());
    EXPECT_EQ(catalogueRows("SELECT Id, LENGTH([名稱]), [說明], [開孔], [通孔], [孔深度] FROM Lamp"),
              "1 59 1 是 否 12.5");
    EXPECT_EQ(catalogueRows("SELECT Id, [名稱] FROM Dowel WHERE Id > 2"),
              "4 free too; 9 free; 10 taken; 11 deleted");
    EXPECT_TRUE(QFile::exists(path("user/Hardware_Bak.mdb")) && has("HardwareV481_Bak.mdb") &&
                !has("HardwareV481.mdb"));
    EXPECT_EQ(read("hardwarev482.mdb"), stray);
}

TEST_F(ConversionTest, DatabasesWhoseNamesAreInCapitalsAreFilesToo) {
    makeOldDatabase("kivdat/old.mdb",
                    {"INSERT INTO HwMain VALUES ('Lock')", "CREATE TABLE Lock AS SELECT 'a' AS [名稱]"});
    hwDatabase().Close();
    QFile::rename(path("kivdat/old.mdb"), path("kivdat/HARDWARE.MDB"));
    QFile::rename(path("kivdat/hardwarev482.mdb"), path("kivdat/HardwareV482.MDB"));
    restart();
    migrate();
    EXPECT_EQ(catalogueRows("SELECT [名稱] FROM Lock"), "a");
}

TEST_F(ConversionTest, AnOldNumberThatWouldExhaustTheCounterIsNotKept) {
    makeOldDatabase("kivdat/Hardware.mdb",
                    {"INSERT INTO HwMain VALUES ('Lock')", "CREATE TABLE Lock AS SELECT 2147483647 AS Id"});
    migrate();
    EXPECT_EQ(hwDatabase().insertRow("Lock", {}), 2);
}

TEST_F(ConversionTest, AnOldDatabaseThatCannotBeRenamedOrCopiedLeavesNoRows) {
    makeOldDatabase("kivdat/Hardware.mdb", {"INSERT INTO HwMain VALUES ('Lock'), ('Lamp')",
                                            "CREATE TABLE Lock AS SELECT 'a' AS [名稱]",
                                            "CREATE TABLE Lamp AS SELECT 'b' AS [名稱]"});
    write("kivdat/Hardware_Bak.mdb", "earlier");
    EXPECT_TRUE(migrate().contains("改名為 Hardware_Bak.mdb"));
    EXPECT_EQ(read("kivdat/Hardware_Bak.mdb"), "earlier");
    QFile::remove(path("kivdat/Hardware_Bak.mdb"));
    hwDatabase().execute(
        "CREATE TRIGGER refuse BEFORE INSERT ON Lamp BEGIN SELECT RAISE(ABORT, 'full'); END");
    EXPECT_TRUE(migrate().contains("無法復制"));
    EXPECT_EQ(catalogueRows("SELECT COUNT(*) FROM Lock"), "0");
    EXPECT_TRUE(has("Hardware.mdb"));
}

TEST_F(ConversionTest, WhatTheCatalogueHasNoPlaceForIsNamed) {
    makeOldDatabase("kivdat/Hardware.mdb",
                    {"INSERT INTO HwMain VALUES ('Lock; DROP TABLE Dowel'), ('Lock'), ('Hwdef'), ('Explode')",
                     "CREATE TABLE Explode AS SELECT 1 AS MainId, 'DOWEL' AS TableName",
                     "CREATE TABLE Hwdef AS SELECT 'DELETE FROM Dowel' AS sSQL",
                     "CREATE TABLE Lock AS SELECT 'a' AS [名稱], 1 AS [鑰匙數]"});
    const QString said = migrate();
    EXPECT_TRUE(said.contains("Lock; DROP TABLE Dowel") && said.contains("Lock.鑰匙數"))
        << said.toStdString();
    EXPECT_EQ(catalogueRows("SELECT [名稱], (SELECT COUNT(*) FROM Dowel) FROM Lock"), "a 3");
    EXPECT_EQ(catalogueRows("SELECT COUNT(*) FROM Hwdef WHERE sSQL LIKE 'DELETE%'"), "0");
    EXPECT_EQ(catalogueRows("SELECT COUNT(*) FROM Explode WHERE TableName = 'Dowel'"), "0");
}

} // namespace
