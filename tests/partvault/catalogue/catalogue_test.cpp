/*
 * Checks the hardware catalogue, a database in which HwMain lists item tables with their kinds.
 * The tests insert or change rows directly and then read through the program's own functions, by
 * label or by kind. Reading can gather more than the item's row: names for codes come through
 * Hwdef, drawings from HwDwg, and parts lists from Explode and Addition, joined by table name and
 * MainId. Some tests restart the program to see what it does with a new, an edited, a damaged or a
 * shared database file.
 */
#include "partvault/catalogue/readers.h"

#include "tests/partvault/catalogue_rows.h"
#include "tests/support/test_root.h"

#include <QImage>

namespace {

const QString kCatalogue = "kivdat/hardwarev482.mdb";
const tagHwLabel kDowel = {"圓榫", "YS-0830", "8x30"};

class CatalogueTest : public Installed {
protected:
    static int add(const QString& table, const tagHwLabel& label, SqlRow rest = {}) {
        rest.insert(rest.end(),
                    {{"名稱", label.m_partname}, {"代號", label.m_partno}, {"規格", label.m_styleno}});
        return hwDatabase().insertRow(table, rest).value();
    }

    // The table has d1 as its sole measure, so a member such as h1 has no column to come from and
    // must stay 0.
    static void addTable(const QString& table, const QString& kind) {
        hwDatabase().execute("CREATE TABLE " + sqlName(table) +
                             " (Id INTEGER PRIMARY KEY, [名稱], [代號], [規格], d1 DOUBLE)");
        hwDatabase().insertRow("HwMain", {{"tablename", table}, {"classname", kind}});
    }
};

TEST_F(CatalogueTest, ANewInstallationHasEveryKindAndItemsToBeginWith) {
    EXPECT_EQ(restart().trimmed(), "五金件庫管理程序加載成功!");
    const QStringList stocked = {"BiasConnector", "Dowel", "BiasAng1",  "BiasAng2",   "BiasLine2",
                                 "AsseHw",        "Hinge", "FURHandle", "ShelfDowel", "DrawerSlide"};
    EXPECT_EQ(catalogueRows("SELECT COUNT(DISTINCT classname), COUNT(DISTINCT name) FROM HwMain"), "46 46");
    for (CDBRecordset node(hwDatabase(), "SELECT * FROM HwMain"); !node.IsEOF(); node.MoveNext()) {
        const QString kind = node["classname"].GetAsString();
        SCOPED_TRACE(kind.toStdString());
        // Ids count from 1 without gaps in a new catalogue, so the Id of the added row equals the
        // number of items read. It is above 2 when at least two items were there before.
        const int id = add(node["tablename"].GetAsString(), {"new"});
        std::vector<HwCommonData> items;
        ReadHwLibData(kind, items);
        EXPECT_EQ(int(items.size()), id);
        EXPECT_TRUE(id > 2 || !stocked.contains(kind));
        const QString diagram = node["DrillBmp"].GetAsString();
        if (!diagram.isEmpty() || !node["Command"].GetAsString().isEmpty()) {
            EXPECT_FALSE(QImage(path("HwBmp/DrillBmp/" + diagram)).isNull());
        }
    }
}

TEST_F(CatalogueTest, TheUsersCatalogueStaysAndNoIdIsGivenTwice) {
    const int id = add("Dowel", {"mine"});
    // The emptied table mustn't be stocked again at the start, and the next Id goes on from the
    // deleted ones. Parts lists refer to items by Id, so a reused one would give a new item the
    // old item's parts.
    hwDatabase().execute("DELETE FROM Dowel");
    restart();
    EXPECT_EQ(catalogueRows("SELECT Id FROM Dowel"), "");
    EXPECT_EQ(add("Dowel", {"next"}), id + 1);
}

TEST_F(CatalogueTest, WithADamagedCatalogueTheProgramStartsSaysSoAndChangesNothing) {
    const QByteArray sound = read(kCatalogue);
    createDatabaseFile(path("foreign.mdb"),
                       [](CDatabase& made) { return made.execute("CREATE TABLE a (b)"); });
    // No content at all, a mere piece of text, half a database, and a sound database without the
    // catalogue's tables.
    for (const QByteArray& damaged :
         {QByteArray(), QByteArray("Standard Jet DB"), sound.left(sound.size() / 2), read("foreign.mdb")}) {
        write(kCatalogue, damaged);
        const QStringList files = QDir(path("kivdat")).entryList();
        const QString said = restart();
        EXPECT_TRUE(said.contains("連接數據庫失敗,請確定 " + path(kCatalogue) + " 是否存在!"))
            << said.toStdString();
        EXPECT_TRUE(said.contains("五金件庫管理程序加載失敗，請檢查支持文件!"));
        DowelData dowel;
        std::vector<AsseHwData1> parts;
        EXPECT_FALSE(ReadHwLibData(kDowel, dowel) || ReadHwDivideAsseInfo(true, kDowel, parts));
        hwlib_UpdateDwgName("Dowel", kDowel, "a.dwg");
        EXPECT_EQ(read(kCatalogue), damaged);
        EXPECT_EQ(QDir(path("kivdat")).entryList(), files);
    }
}

TEST_F(CatalogueTest, ASettingNamesASharedCatalogueAndNoneIsMadeInItsPlace) {
    write("user/Database.ini", "Catalogue=" + path("shared.mdb").toUtf8());
    const QByteArray own = read(kCatalogue);
    // The named file is missing, which must be an error and not lead to a new file or back to the
    // own catalogue.
    EXPECT_TRUE(restart().contains("加載失敗"));
    EXPECT_EQ(read("shared.mdb"), "(no file)");
    write("shared.mdb", own);
    restart();
    add("Lock", {"鎖"});
    EXPECT_NE(read("shared.mdb"), own);
    EXPECT_EQ(read(kCatalogue), own);
}

TEST_F(CatalogueTest, ColumnsArriveInTheirMembers) {
    // L1, L2, L, l3 and of check that similar column names don't get mixed up. The maker of 120
    // characters is held to 99.
    add("Hinge", {"h", {}, "A"},
        {{"價格", 2.5},
         {"來源", 3},
         {"生產廠家", QString(120, u'廠')},
         {"L1", 100},
         {"L2", 50},
         {"L", 7},
         {"l3", 8.5},
         {"開方形通孔", 1},
         {"of", 4}});
    HingeData hinge;
    ASSERT_TRUE(ReadHwLibData({"H", "", "a"}, hinge)); // NULL is empty, and case doesn't count
    EXPECT_EQ(std::tuple(hinge.price, hinge.source, hinge.maker.size()), std::tuple(2.5, 3, 99));
    EXPECT_EQ(std::tuple(hinge.L1, hinge.L2, hinge.L, hinge.l3, hinge.of, hinge.d1),
              std::tuple(100, 50, 7, 8.5, 4, 0));
    EXPECT_TRUE(hinge.squareOpening && !hinge.cupsOnBothSides);
    EXPECT_FALSE(ReadHwLibData({"h", "x", "A"}, hinge));
    // The label has to be compared as a value; taken as part of the SQL, this text would match.
    EXPECT_FALSE(ReadHwLibData({"h", "", "' OR ''='"}, hinge));
    // A failed read leaves the item as it was.
    EXPECT_EQ(hinge.L1, 100);
}

TEST_F(CatalogueTest, CodesAreReadAsTheirNames) {
    // "2" has a name in its list. The others have none and pass through unchanged, the empty one
    // included.
    for (const char* code : {"2", "7", "", "1 OR 1"})
        add("Degree90", {}, {{"銷數量", code}});
    std::vector<Degree90Data> items;
    ReadHwLibData(items);
    QStringList names;
    for (const Degree90Data& item : items)
        names << item.pinCount;
    EXPECT_EQ(names.join('|'), "雙銷|7||1 OR 1");
}

// The queries of the code lists may come from anywhere.
TEST_F(CatalogueTest, ACodeListCanOnlyBeRead) {
    const QString outside = path("made.db");
    for (const QString& query :
         {QString("VACUUM INTO '%1'").arg(outside), QString("ATTACH '%1' AS made").arg(outside),
          QString("DELETE FROM Dowel WHERE 1 = 1"),
          QString("WITH a AS (SELECT 1) DELETE FROM Dowel WHERE 1 = 1"),
          QString("SELECT 1 AS Code, 2 AS Name) AS a; VACUUM INTO '%1' --").arg(outside),
          QString(
              "SELECT hex(FTS3_TOKENIZER('mine', x'0011223344556677')) AS Name, 1 AS Code WHERE 1 = 1")}) {
        SCOPED_TRACE(query.toStdString());
        // Without a WHERE each code list gets the query, so the one for the wheel's holes is sure
        // to have it.
        hwDatabase().execute("UPDATE Hwdef SET sSQL = ?", {query});
        QString text = "as it was";
        TranslateHwCode(hwDatabase(), "Wheel", "孔數量", "1", text);
        EXPECT_EQ(text, "as it was");
        EXPECT_FALSE(QFile::exists(outside));
        EXPECT_EQ(catalogueRows("SELECT COUNT(*) FROM Dowel"), "3");
    }
    // A trailing comment or semicolon is allowed, and the columns Name and Code are found by name,
    // so their order in the query doesn't matter.
    for (const QString query : {"SELECT * FROM HwCode WHERE List = 2 -- holes",
                                "SELECT Name, Code FROM HwCode WHERE List = 2 ; "}) {
        hwDatabase().execute("UPDATE Hwdef SET sSQL = ?", {query});
        QString text;
        TranslateHwCode(hwDatabase(), "Wheel", "孔數量", "3", text);
        EXPECT_EQ(text, "三孔") << query.toStdString();
    }
}

TEST_F(CatalogueTest, AChangeIsSeenAtOnceWhoeverMadeIt) {
    CDatabase other;
    ASSERT_TRUE(OpenHwDb(other));
    DowelData dowel;
    // The read before each write gives a cached copy the chance to go stale; h1 + 1 makes sure the
    // new value differs.
    for (CDatabase* writer : {&hwDatabase(), &other}) {
        ASSERT_TRUE(ReadHwLibData(kDowel, dowel));
        const double deeper = dowel.h1 + 1;
        writer->updateRow("Dowel", 1, {{"h1", deeper}});
        EXPECT_TRUE(ReadHwLibData(kDowel, dowel) && dowel.h1 == deeper);
    }
    other.deleteRow("Dowel", 1);
    EXPECT_FALSE(ReadHwLibData(kDowel, dowel));
    add("Dowel", kDowel);
    EXPECT_TRUE(ReadHwLibData(kDowel, dowel));
}

TEST_F(CatalogueTest, ALongLabelIsFoundByWhatItsRecordSays) {
    // 𠀀 takes two UTF-16 units, 59 and 60. The name comes back with 58, cut before the pair and
    // not through it. The shortened label has to find the record again.
    const QString name = QString(58, u'名') + "𠀀名", size(40, 'x');
    add("Lock",
        {heldToLabelWidth("名稱", name), heldToLabelWidth("代號", size), heldToLabelWidth("規格", size)});
    std::vector<LockData> locks;
    ReadHwLibData(locks);
    ASSERT_EQ(locks.size(), 1u);
    EXPECT_EQ(locks[0].name + locks[0].code, QString(58, u'名') + QString(29, 'x'));
    EXPECT_TRUE(ReadHwLibData(locks[0].label(), locks[0]));
}

TEST_F(CatalogueTest, AnItemHasItsOwnDrawingOrOneOfItsKinds) {
    add("Lock", {"plain"});
    add("Lock", {"own"}, {{"模型名", " B.dwg "}});
    const auto drawingsOf = [](const QString& name) {
        LockData lock;
        ReadHwLibData({name}, lock);
        return (lock.model + '|' + lock.BomDwg).toStdString();
    };
    EXPECT_EQ(drawingsOf("plain"), "|");
    // LOCK and b.dwg differ in case from Lock and B.dwg and still count, and the blanks around
    // bom.dwg are trimmed.
    hwDatabase().execute(
        "INSERT INTO HwDwg VALUES ('LOCK', 'b.dwg', 0, ' bom.dwg '), ('Lock', 'a.dwg', 0, 'x')");
    // Without a default a.dwg is taken, though it was inserted second; a drawing found this way
    // brings no BomDwg.
    EXPECT_EQ(drawingsOf("plain"), "a.dwg|");
    EXPECT_EQ(drawingsOf("own"), "B.dwg|bom.dwg");
    hwDatabase().execute("UPDATE HwDwg SET [Default] = 1 WHERE DwgName = 'b.dwg'");
    EXPECT_EQ(drawingsOf("plain"), "b.dwg|");

    hwlib_UpdateDwgName("Lock", {"own"}, "c.dwg");
    // The second call mustn't add another row to HwDwg. The new row isn't a default, so "plain"
    // keeps b.dwg.
    hwlib_UpdateDwgName("Lock", {"own"}, "c.dwg");
    EXPECT_EQ(drawingsOf("own") + drawingsOf("plain"), "c.dwg|b.dwg|");
    EXPECT_EQ(catalogueRows("SELECT ClassName, [Default] FROM HwDwg WHERE DwgName = 'c.dwg'"), "Lock 0");
}

TEST_F(CatalogueTest, WithAKindTheFirstTableWinsAndWithoutOneTheLast) {
    addTable("More dowels", "DOWEL");
    hwDatabase().insertRow("HwMain", {{"name", "a node without a table"}});
    // Id 1 is also the Id of kDowel in the Dowel table, so TableName alone decides which item a
    // parts row belongs to.
    ASSERT_EQ(add("More dowels", kDowel, {{"d1", 99}}), 1);
    add("Explode", {"of the first"}, {{"MainId", 1}, {"TableName", "DOWEL"}, {"數量", 2}});
    add("Explode", {"of the last"}, {{"MainId", 1}, {"TableName", "MORE DOWELS"}});
    add("Addition", {"glue"}, {{"MainId", 1}, {"TableName", "MORE DOWELS"}});

    DowelData dowel;
    EXPECT_TRUE(ReadHwLibData(kDowel, dowel) && dowel.d1 == 8);
    std::vector<DowelData> all;
    ReadHwLibData(all);
    EXPECT_TRUE(all.size() == 4 && all.back().d1 == 99 && all.back().h1 == 0);

    std::vector<AsseHwData1> explode, addition;
    ASSERT_TRUE(ReadHwDivideAsseInfo("Dowel", kDowel, explode, addition));
    EXPECT_TRUE(explode.size() == 1 && explode[0].name == "of the first" && explode[0].quantity == 2 &&
                addition.empty());
    ASSERT_TRUE(ReadHwDivideAsseInfo(kDowel, explode, addition));
    EXPECT_TRUE(explode.size() == 1 && explode[0].name == "of the last" && addition.size() == 1);
    EXPECT_TRUE(ReadHwDivideAsseInfo(false, kDowel, explode) && explode.at(0).name == "glue");
    // A miss has to empty both vectors, which still hold earlier results.
    EXPECT_FALSE(ReadHwDivideAsseInfo("Hinge", kDowel, explode, addition));
    EXPECT_TRUE(explode.empty() && addition.empty());
}

// A copy that another program has made tells capitals apart.
TEST_F(CatalogueTest, ATableIsKnownWhateverTheCapitalsOfItsName) {
    const tagHwLabel label = {"輪", "L-1", "50"};
    const int wheel = add("Wheel", label, {{"孔數量", 4}});
    add("Explode", {"screw"}, {{"MainId", wheel}, {"TableName", "WHEEL"}});
    add("Addition", {"glue"}, {{"MainId", wheel}, {"TableName", "wheel"}});
    for (const QString table : {"Explode", "Addition", "Hwdef"}) {
        // CREATE TABLE AS SELECT copies the rows but no column collations, so in the copy a plain
        // comparison tells WHEEL from Wheel.
        hwDatabase().execute("CREATE TABLE Copy AS SELECT * FROM " + table);
        hwDatabase().execute("DROP TABLE " + table);
        hwDatabase().execute("ALTER TABLE Copy RENAME TO " + table);
    }
    std::vector<AsseHwData1> explode, addition;
    ASSERT_TRUE(ReadHwDivideAsseInfo("Wheel", label, explode, addition));
    EXPECT_TRUE(explode.size() == 1 && explode[0].name == "screw");
    EXPECT_TRUE(addition.size() == 1 && addition[0].name == "glue");
    QString holes;
    TranslateHwCode(hwDatabase(), "Wheel", "孔數量", "4", holes);
    EXPECT_EQ(holes, "四孔");
}

TEST_F(CatalogueTest, AMissingTableAndAnUnknownKindAreReported) {
    // Gadget is registered in HwMain, but the reader has no item type for it, so it is reported;
    // Unheard is in no HwMain row and gives no such message.
    addTable("Gadget", "Gadget");
    addTable("Spare", "Dowel");
    add("Spare", kDowel);
    hwDatabase().execute("DROP TABLE Dowel");
    std::vector<HwCommonData> items;
    EXPECT_TRUE(withAnswers("", [&] { ReadHwLibData("Dowel", items); }).contains("no such table"));
    // The lost Dowel table is reported, but Spare, of the same kind, is still read.
    EXPECT_EQ(items.size(), 1u);
    EXPECT_TRUE(withAnswers("", [&] { ReadHwLibData("Gadget", items); }).contains("忘記處理的部分"));
    EXPECT_FALSE(withAnswers("", [&] { ReadHwLibData("Unheard", items); }).contains("忘記處理的部分"));
}

} // namespace
