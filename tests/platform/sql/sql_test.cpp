/*
 * Tests the database layer on a real file that the fixture makes anew, with one table that has a
 * column of each kind in use. Values go in through insertRow, updateRow or a typed field and are
 * read back through a record set, so that both directions are covered. Other tests open a second
 * connection to the same file, damage or replace the file, or provoke errors and look at the text
 * that withAnswers collects.
 */
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/sql/record_set.h"
#include "platform/sql/sql_script.h"

#include "tests/support/test_root.h"

#include <QDateTime>
#include <QDeadlineTimer>

namespace {

class SqlTest : public TestRoot {
protected:
    // The table is made in a callback and the file is opened only afterwards, by the same function
    // that the tests use.
    SqlTest() {
        EXPECT_TRUE(createDatabaseFile(file, [](CDatabase& made) {
            return made.execute("CREATE TABLE [五金] (Id INTEGER PRIMARY KEY AUTOINCREMENT, [名稱] TEXT, "
                                "[價格] DOUBLE, [數量] INTEGER, [通孔] BIT, [日期] DATETIME, bmp BLOB)");
        }));
        EXPECT_TRUE(OpenOdbcDatabase(file, database));
    }

    int count() { return CDBRecordset(database, "SELECT Id FROM [五金]").GetRecordCount(); }

    bool hasChanged() { // since the last time
        const qint64 now = database.revision();
        // Each call also moves the mark, so two calls in a row answer differently, and a test
        // calls it once just to start afresh.
        return std::exchange(seen, now) != now;
    }

    const QString file = path("目錄.mdb");
    CDatabase database;
    qint64 seen = 0;
};

TEST_F(SqlTest, WhatIsTypedComesBackInTheFormOfItsColumn) {
    // The number is cut and not rounded for the INTEGER column, and 1e30 stops at the largest int.
    // A text keeps its form and yields the number it begins with: \"1,250 元\" gives 1 as an int,
    // which stops at the comma, but 1250 as a double.
    const struct {
        const char *column, *typed, *shown;
        int whole;
        double real;
    } cases[] = {
        {"價格", "12.0", "12", 12, 12},
        {"價格", "0.25", "0.25", 0, 0.25},
        {"價格", "-2.5元", "-2.5", -2, -2.5},
        {"數量", "3.9", "3", 3, 3},
        {"數量", "1e30", "2147483647", 2147483647, 2147483647},
        {"通孔", "2", "是", 1, 1},
        {"通孔", "0", "否", 0, 0},
        {"名稱", " 8.5x30", " 8.5x30", 8, 8.5},
        {"名稱", "1,250 元", "1,250 元", 1, 1250},
        {"名稱", "'); DROP TABLE [五金]; --", "'); DROP TABLE [五金]; --", 0, 0},
    };
    const int id = database.insertRow("五金", {}).value();
    for (const auto& [column, typed, shown, whole, real] : cases) {
        SCOPED_TRACE(typed);
        CDBRecordset row(database, "select * from [五金]");
        CDBField field = row[column];
        // The field knows its column's type and converts the typed text, so it must come from a
        // record set of this table.
        field.SetFromString(typed);
        ASSERT_TRUE(database.updateRow("五金", id, {{column, field.value()}}));
        // Reads the row anew, so that the comparison is with what was stored and not with the
        // field in memory. For the last text this also shows that the table still exists.
        row.OpenSql("select * from [五金]");
        EXPECT_EQ(row[column].GetAsString(), shown);
        EXPECT_EQ(row[column].GetAsInt(), whole);
        EXPECT_EQ(row[column].GetAsDouble(), real);
    }
}

// SQLite keeps it as a text.
TEST_F(SqlTest, WhatAnotherProgramWroteIntoAColumnOfNumbersCountsIfItIsOneClearNumber) {
    // Grouping commas, full width digits and a unit behind the number are accepted. A comma in the
    // wrong place as in \"12,50\", words in front, a range or a second point make it 0 rather than
    // a guess.
    const std::pair<const char*, double> cases[] = {
        {"1,250", 1250},  {"1250元", 1250}, {"１，２５０元", 1250}, {"1,250.50 元", 1250.5},
        {"1250.-", 1250}, {"NT$ 1,250", 0}, {"-2.5元", -2.5},       {"", 0},
        {"12,50", 0},     {"1.250,00", 0},  {"1 250", 0},           {"1.2.5", 0},
        {"約1250", 0},    {"1250-1300", 0}, {"1.2萬元", 0},         {"詢價", 0}};
    for (const auto& [written, number] : cases) {
        SCOPED_TRACE(written);
        // The text goes in directly, without a field that would convert it first.
        const int id = database.insertRow("五金", {{"價格", written}, {"數量", written}}).value();
        const CDBRecordset row(database, "SELECT * FROM [五金] WHERE Id = ?", {id});
        EXPECT_EQ(row["價格"].GetAsDouble(), number);
        // An unclear text is shown as 0, even an empty one, whereas a null shows as nothing.
        EXPECT_EQ(row["價格"].GetAsString(), QString::number(number));
        EXPECT_EQ(row["數量"].GetAsInt(), int(number));
        // Reading as a number leaves the stored text as it was.
        EXPECT_EQ(row["價格"].value(), written);
    }
}

TEST_F(SqlTest, ADateSurvivesBeingShownAndTypedAgain) {
    database.insertRow("五金", {{"日期", "2024-02-29T13:05:09"}});
    // The field is a copy and must outlive the temporary record set it comes from.
    CDBField field = CDBRecordset(database, "SELECT * FROM [五金]")["日期"];
    field.SetFromString(field.GetAsString());
    EXPECT_EQ(field.value().toDateTime(), QDateTime({2024, 2, 29}, {13, 5, 9}));
}

TEST_F(SqlTest, ColumnsAreFoundByNameAndWhatIsMissingIsNull) {
    database.insertRow("五金", {{"名稱", "鉸鏈"}});
    CDBRecordset row(database, "SELECT [名稱] AS Name, Id AS name, [通孔], [價格] FROM [五金]");
    // Names are compared without regard to case, so the second \"name\" would be hidden behind the
    // first and gets a number.
    EXPECT_EQ(row.GetFieldName(1), "NAME2");
    EXPECT_EQ(row["nAME"].GetAsString(), "鉸鏈");
    EXPECT_EQ(row["name2"].GetAsInt(), 1);
    EXPECT_TRUE(row.IsBitField("通孔") && row.IsTextField("name") && !row.IsTextField("價格"));
    // A null bit, a null number and a column that doesn't exist all read as empty text.
    EXPECT_EQ(row["通孔"].GetAsString() + row["價格"].GetAsString() + row["none"].GetAsString(), "");
    row.MoveNext();
    EXPECT_TRUE(row.IsEOF() && row["Name"].isNull());
}

TEST_F(SqlTest, OnlyASoundFileIsOpenedAndNoneIsMadeOrChanged) {
    const QByteArray sound = read("目錄.mdb");
    QByteArray holed = sound;
    // Damages the file behind its header, which stays valid, so looking at the header alone
    // wouldn't find it.
    holed.replace(4096, 64, QByteArray(64, '\xff'));
    // The case without a file has to come first, since the others write other.mdb and leave it
    // there.
    for (const QByteArray& content :
         {QByteArray("(no file)"), QByteArray(), QByteArray(5000, 'x'), sound.left(5000), holed}) {
        if (content != "(no file)")
            write("other.mdb", content);
        const QString said =
            withAnswers("", [&] { EXPECT_FALSE(OpenOdbcDatabase(path("other.mdb"), database)); });
        EXPECT_TRUE(said.contains("other.mdb")) << said.toStdString();
        // The failed attempt also closes the good file that was open before.
        EXPECT_FALSE(database.IsOpen());
        EXPECT_EQ(read("other.mdb"), content);
    }
    // A query on the closed database gives no rows and says nothing: its output equals that of
    // doing nothing.
    EXPECT_EQ(withAnswers("", [&] { EXPECT_EQ(count(), 0); }), withAnswers("", [] {}));
}

TEST_F(SqlTest, AFailedStatementSaysWhereItCameFromAndHasNoRows) {
    database.insertRow("五金", {});
    CDBRecordset rows(database, "SELECT * FROM [五金]");
    // The record set already holds a row, which must be gone after the failure.
    const QString said = withAnswers("", [&] { EXPECT_FALSE(rows.OpenSql("SELECT [孔徑] FROM [五金]")); });
    EXPECT_TRUE(said.contains("孔徑") && said.contains("in file[sql_test.cpp][Line ")) << said.toStdString();
    EXPECT_TRUE(rows.IsEOF());
}

TEST_F(SqlTest, NoErrorBoxShowsThePassword) {
    // SQLite's own message contains this word, so the password would show up unless the text is
    // masked.
    qputenv("KIV_DB_PASSWORD", "database"); // a word of the complaint
    write("user/Database.ini", "Driver=QSQLITE\nUser=sa\n");
    const QString said =
        withAnswers("", [&] { EXPECT_FALSE(OpenOdbcDatabase("/nowhere/SERVER.MDB", database)); });
    // The variable belongs to the whole process and would reach the tests that follow.
    qunsetenv("KIV_DB_PASSWORD");
    EXPECT_TRUE(said.contains("***") && !said.contains("database")) << said.toStdString();
}

TEST_F(SqlTest, AnyNameCanBeThatOfATable) {
    // Holds a closing bracket, quotes and a semicolon, which would end the name early if it
    // weren't quoted properly. The column's question mark could likewise be taken for a parameter.
    const QString name = "a] \"b\"; DROP TABLE [五金";
    ASSERT_TRUE(database.execute("CREATE TABLE " + sqlName(name) + " (Id INTEGER PRIMARY KEY, [x?] BIT)"));
    EXPECT_EQ(database.insertRow(name, {{"x?", 1}}), 1);
    EXPECT_EQ(CDBRecordset(database, "SELECT * FROM " + sqlName(name))["x?"].GetAsString(), "是");
    EXPECT_TRUE(database.tables().contains("五金"));
}

TEST_F(SqlTest, TheRevisionFollowsEveryChangeAndAnOpenResultBlocksNobody) {
    CDatabase other;
    ASSERT_TRUE(OpenOdbcDatabase(file, other));
    // Sets the mark, so that only the inserts below count.
    hasChanged();
    database.insertRow("五金", {});
    database.insertRow("五金", {});
    EXPECT_TRUE(hasChanged());
    // Stays open and unread to the end while the other connection deletes. A read lock held by it
    // would make that fail.
    const CDBRecordset halfRead(database, "SELECT * FROM [五金]");
    EXPECT_FALSE(hasChanged());
    EXPECT_TRUE(other.deleteRow("五金", 1));
    EXPECT_TRUE(hasChanged());
    {
        // Ends without a commit, so the deletion is undone when the block closes. Both the
        // deletion and its undoing change the revision, and of the two rows only the one deleted
        // by the other connection is missing.
        SqlTransaction abandoned(database);
        database.deleteRow("五金", 2);
        EXPECT_TRUE(hasChanged());
    }
    EXPECT_TRUE(hasChanged());
    EXPECT_EQ(count(), 1);
}

// Somebody who lacks an item in the middle of a command adds it in another window and goes on.
TEST_F(SqlTest, ACommandSeesWhatOthersChangeMeanwhile) {
    CDatabase other;
    ASSERT_TRUE(OpenOdbcDatabase(file, other));
    // Waits up to ten seconds, as a change by another connection may be noticed with a delay.
    // False means that time ran out.
    const auto seesChange = [&] {
        const QDeadlineTimer longEnough(10'000);
        while (!hasChanged() && !longEnough.hasExpired())
            ;
        return !longEnough.hasExpired();
    };
    addCommand("test", "LOOK", [&] {
        EXPECT_TRUE(hasChanged()); // since the command before
        other.insertRow("五金", {});
        EXPECT_TRUE(seesChange());
        database.insertRow("五金", {});
        EXPECT_TRUE(hasChanged());
        EXPECT_FALSE(hasChanged());
        // Left for the second run, whose first check must find it.
        other.insertRow("五金", {});
    });
    runCommand("LOOK");
    runCommand("LOOK");
    // The command refers to local variables of this test, so it mustn't outlive them.
    removeGroup("test");
}

// As when another window restores a backup.
TEST_F(SqlTest, TheFileThatTakesAnothersPlaceIsReadAndWritten) {
    // Copied while the table is still empty, so a count of 0 later proves that the backup is being
    // read.
    QFile::copy(file, path("backup"));
    database.insertRow("五金", {});
    EXPECT_EQ(count(), 1);
    // QFile::rename doesn't overwrite, so the old file has to go first. The database stays open
    // all the while.
    QFile::remove(file);
    QFile::rename(path("backup"), file);
    EXPECT_TRUE(hasChanged());
    EXPECT_EQ(count(), 0);
    EXPECT_TRUE(database.insertRow("五金", {}));
    // A second connection finds the new row, so it went into the file now at this path and not
    // into the removed one.
    CDatabase other;
    ASSERT_TRUE(OpenOdbcDatabase(file, other));
    EXPECT_EQ(CDBRecordset(other, "SELECT Id FROM [五金]").GetRecordCount(), 1);
}

TEST_F(SqlTest, AFileGoesIntoAFieldAndOutAgain) {
    // The length is given because the bytes contain zeros, at which the text would otherwise end.
    const QByteArray picture("BM\0\xff\0 pixels", 12);
    write("in.bmp", picture);
    CDBField field(CDBField::Type::Binary);
    EXPECT_TRUE(field.SetFromString(path("in.bmp")));
    // The failure must leave the picture read before in the field, as that is what gets stored
    // next.
    EXPECT_FALSE(field.SetFromString(path("missing.bmp")));
    database.insertRow("五金", {{"bmp", field.value()}});
    EXPECT_TRUE(
        CDBRecordset(database, "SELECT bmp FROM [五金]").SaveLongBinaryToFile("bmp", path("out.bmp")));
    // There is no such row. The file written just before must survive the attempt, which the last
    // line checks.
    EXPECT_FALSE(CDBRecordset(database, "SELECT bmp FROM [五金] WHERE Id = 9")
                     .SaveLongBinaryToFile("bmp", path("out.bmp")));
    EXPECT_EQ(read("out.bmp"), picture);
}

TEST_F(SqlTest, ANewFileIsWholeOrAbsentAndReplacesNone) {
    const QByteArray before = read("目錄.mdb");
    const QStringList entries = QDir(folder.path()).entryList();
    EXPECT_FALSE(
        createDatabaseFile(file, [](CDatabase& made) { return made.execute("CREATE TABLE a (b)"); }));
    // The table is made, but the callback reports failure, so the new file must not remain.
    EXPECT_FALSE(createDatabaseFile(path("new.mdb"),
                                    [](CDatabase& made) { return !made.execute("CREATE TABLE a (b)"); }));
    EXPECT_FALSE(createDatabaseFromScript(path("new.mdb"), {"-- cut short"}));
    EXPECT_EQ(read("目錄.mdb"), before);
    // The same entries as before also means that no temporary file is left behind.
    EXPECT_EQ(QDir(folder.path()).entryList(), entries);
}

} // namespace
