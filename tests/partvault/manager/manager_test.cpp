#include "partvault/catalogue/catalogue.h"
#include "partvault/catalogue/readers.h"
#include "partvault/manager/hand_off.h"
#include "partvault/manager/item_picker.h"
#include "partvault/manager/kind_pictures.h"
#include "platform/host/drawing_preview.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QImage>
#include <QPainter>
#include <QWidget>

namespace {

class ManagerTest : public Installed {
protected:
    static std::string shows(const QString& script) { return run(script).toStdString(); }
    static void sql(const QString& statement) { ASSERT_TRUE(hwDatabase().execute(statement)); }
    static QString valueOf(const QString& query) {
        return CDBRecordset(hwDatabase(), query).GetField(0).GetAsString();
    }

    static QWidget* managerWindow() {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->windowTitle() == valueOf("SELECT Title FROM HwSetting"))
                return window;
        return nullptr;
    }

    void writePicture(const QString& name, QSize size) const {
        QImage picture(size, QImage::Format_RGB32);
        picture.fill(Qt::magenta);
        ASSERT_TRUE(picture.save(path(name)));
    }

    // Where the window shows that picture.
    static QRect pictureOnScreen() {
        const QImage screen = managerWindow()->grab().toImage();
        QRect covered;
        for (int y = 0; y < screen.height(); y++)
            for (int x = 0; x < screen.width(); x++)
                if (screen.pixel(x, y) == qRgb(255, 0, 255))
                    covered |= QRect(x, y, 1, 1);
        return covered;
    }
};

using testing::HasSubstr;
using testing::Not;

TEST_F(ManagerTest, InstallingMinimisesTheWindowAndStartsTheCommandOfTheKindShown) {
    sql("UPDATE HwMain SET Command = ' TestFix ' WHERE tablename = 'Lock'");
    sql("INSERT INTO Lock ([名稱], [代號], [規格]) VALUES ('鎖', 'S-1', 'D19'), ('鎖', 'S-2', 'D22')");
    sql("UPDATE HwSetting SET FixReturn = 1");
    tagHwLabel item{"x", "x", "x"};
    bool returns = true;
    hwlib_GetFixedHwInfo(item, returns);
    EXPECT_EQ(item.m_partname + item.m_partno + item.m_styleno, "");
    EXPECT_FALSE(returns);

    addCommand("Test", "TestFix", [&] {
        EXPECT_TRUE(managerWindow()->isMinimized());
        hwlib_GetFixedHwInfo(item, returns);
        hwlib_ShowHwLibDlg();
    });
    const std::string printed = shows("HWLIB\n[129] 1008=鎖 1008=螺釘 1009:2@@ menu? menu:40002\n<esc>");
    removeGroup("Test");
    EXPECT_THAT(printed, HasSubstr("| 安裝五金件... | (按邊安裝五金件...)"));
    EXPECT_THAT(printed, HasSubstr("按<Return>鍵返回..."));
    EXPECT_EQ(item.m_partname + item.m_partno + item.m_styleno, "鎖S-2D22");
    EXPECT_TRUE(returns);
    EXPECT_FALSE(managerWindow()->isMinimized());
}

TEST_F(ManagerTest, InstallingByAnEdgeStartsTheOtherFormOfTheCommand) {
    sql("UPDATE HwMain SET Command = 'bl2fix' WHERE tablename = 'Dowel'");
    int started = 0;
    removeGroup("KivCommand"); // makes room for the stand-in
    addCommand("Test", "BL2Fix_edge", [&] { started++; });
    run("HWLIB\n[129] 1008=圓榫 1009:1@@ menu:40009");
    removeGroup("Test");
    EXPECT_EQ(started, 1);
}

TEST_F(ManagerTest, WhatANewInstallationOffersToInstallAsksWhereToPutIt) {
    int offers = 0;
    for (CDBRecordset node(hwDatabase(), "SELECT name FROM HwMain WHERE Command <> ''"); !node.IsEOF();
         node.MoveNext()) {
        const QString menu = "HWLIB\n[129] 1008=" + node["name"].GetAsString() + " 1009:1@@ ";
        const bool hasEdgeForm = !run(menu + "menu?").contains("(按邊安裝五金件...)");
        for (const QString& entry : QStringList{"menu:40002", "menu:40009"}.first(hasEdgeForm ? 2 : 1)) {
            const QString afterwards = run(menu + entry).section("最小化", 1);
            EXPECT_THAT(afterwards.toStdString(), testing::ContainsRegex("請選擇|插入點"))
                << (menu + entry).toStdString();
            offers++;
        }
    }
    EXPECT_GE(offers, 12);
}

TEST_F(ManagerTest, TheItemsTitleTellsWhichKindsAreNotDrawn) {
    const QString printed = run("HWLIB\n[129] 1008=抽屜滑道 ItemsTitle? 1008=拉手 ItemsTitle?");
    EXPECT_EQ(printed.count("不畫在圖上"), 1) << printed.toStdString();
    EXPECT_EQ(printed.count("右鍵：安裝"), 1) << printed.toStdString();
}

TEST_F(ManagerTest, DescriptionPictureModelAndSettingsAreBackAfterANewStart) {
    writePicture("photo.bmp", {40, 20});
    write("own.dwg", "");
    run(QString(R"(HWLIB
                   [129] 1009:2 1001=#2 1003="it's ""good""" 1009:2@@ menu:40006
                   [file] %1
                   [129] 1009:2@@ menu:40008
                   [file] %2
                   [129] 1009:3@@ menu:40008
                   [file] %2
                   [129] 1008@@5,5000 menu:40001
                   [103] 1004=我的五金 1005=on 1006=on 1008=off OK
                   [我的五金] 1008@@5,5000 menu:40001
                   [103] 1004=不要 Cancel)")
            .arg(path("photo.bmp"), path("own.dwg")));
    restart();

    const std::string printed = shows("HWLIB\n[我的五金] 1009:2 1001=#3 1007? 1001=#2 1003?");
    EXPECT_THAT(printed, HasSubstr("1003=it's \"good\"\n"));
    EXPECT_THAT(printed, HasSubstr("1007=" + path("own.dwg").toStdString()));
    EXPECT_EQ(pictureOnScreen().size(), QSize(40, 20));
    EXPECT_TRUE(managerWindow()->isMaximized());
    EXPECT_FALSE(hwlib_alertWhenCannotFindDwg());
    EXPECT_EQ(valueOf("SELECT count(*) FROM HwDwg WHERE DwgName LIKE '%own.dwg'"), "1");

    EXPECT_THAT(shows("[129] 1009:1 1003? 1001=#3 1007?"),
                testing::AllOf(Not(HasSubstr("good")), Not(HasSubstr("own"))));
    run(QString("[129] 1007=%1").arg(path("own.dwg")));
    EXPECT_EQ(valueOf("SELECT count(*) FROM BiasConnector WHERE [模型名] LIKE '%own.dwg'"), "3");
}

TEST_F(ManagerTest, TheCatalogueTakesAnySizeButNoneThatIsLessThanNothing) {
    const struct {
        const char *library, *column, *refused, *taken;
    } cases[] = {
        {"偏心件", "d1", "-15 0", "150"}, {"偏心件", "h1", "-1 \"\"", "135"},
        {"偏心件", "of", "-9", "0"},      {"鉸鏈", "開啟角度", "-110", "1100"},
        {"擱板銷", "d2", "-5", "0"},      {"擱板銷", "of1", "上", "-90"}, // in the shelf
        {"拉手", "孔徑", "-65", "65"},    {"拉手", "價格", "-6", "60000"},
    };
    for (const auto& [library, column, refused, taken] : cases) {
        SCOPED_TRACE(std::string(library) + ' ' + column);
        const QString type = QString("HWLIB\n[129] 1008=%1 1009:1/%2=").arg(library, column);
        for (const QString& value : QString(refused).split(' '))
            EXPECT_THAT(shows(type + value), HasSubstr(std::string("<") + column + ">"));
        EXPECT_THAT(shows(type + taken), Not(HasSubstr("<")));
    }
    run("HWLIB\n[129] 1008=偏心件 1009:1/來源=國產 1009:1/來源=進口");
    EXPECT_EQ(valueOf("SELECT d1 || ' ' || h1 || ' ' || [of] || ' ' || [來源] FROM BiasConnector"),
              "150.0 135.0 0.0 1");
}

TEST_F(ManagerTest, AnItemIsDeletedAfterAQuestionThatOlderScriptsNeedNotAnswer) {
    const QString remove = "HWLIB\n[129] 1009:1@@ menu:32772\n";
    EXPECT_THAT(shows(remove + "[message] no"), HasSubstr("偏心件 PX-18 15x13.5"));
    EXPECT_EQ(valueOf("SELECT count(*) FROM BiasConnector"), "3");
    run(remove + "[message] yes");
    EXPECT_EQ(valueOf("SELECT count(*) FROM BiasConnector"), "2");
    run(remove);
    EXPECT_EQ(valueOf("SELECT count(*) FROM BiasConnector"), "1");
}

TEST_F(ManagerTest, TheModelOfAnAssemblyStaysItsOwnAndAKindWithoutModelsTakesNone) {
    write("own.dwg", "");
    EXPECT_THAT(shows("HWLIB\n[129] 1008=附加五金件庫 1009:1@@ menu:40008\n[file] " + path("own.dwg") +
                      "\n[129] 1001=#3 1007?"),
                HasSubstr("1007=" + path("own.dwg").toStdString()));
    EXPECT_EQ(valueOf("SELECT count(*) FROM HwDwg WHERE DwgName LIKE '%own.dwg'"), "0");

    const std::string printed = shows("[129] 1008=圓榫 1007? 1009:1@@ menu?");
    EXPECT_THAT(printed, HasSubstr("1007=不使用模型,系統自動繪制"));
    EXPECT_THAT(printed, HasSubstr("(選擇自制DWG模型...) | (從圖庫中選擇DWG模型...)"));
}

TEST_F(ManagerTest, AModelFromTheLibraryOfDrawingsIsShownAsASolid) {
    const QString name = "LIB/一般圖庫/家具設計圖庫/方腳40x100.dwg";
    run("HWLIB\n[129] 1008=附加五金件庫 1009:1@@ menu:40007\n[家具設計圖庫] 1001=方腳40x100.dwg OK");
    EXPECT_EQ(valueOf("SELECT [模型名] FROM AsseHw WHERE Id = 1"), path(name));

    QImage picture(100, 100, QImage::Format_RGB32);
    QPainter painter(&picture);
    DrawingPreview(path(name)).paint(painter, picture.size());
    EXPECT_EQ(picture.pixelColor(2, 2), Qt::white);
    EXPECT_NE(picture.pixelColor(50, 50), Qt::white);
}

TEST_F(ManagerTest, ALargePictureIsShrunkAndAnUnreadableOneIsReportedOnce) {
    QDir(folder.path()).mkpath("HwBmp");
    writePicture("HwBmp/wide.png", {3000, 1000});
    write("HwBmp/broken.jpg", "no picture");
    sql("UPDATE BiasConnector SET [圖片] = CASE Id WHEN 1 THEN 'WIDE.png' WHEN 2 THEN 'broken.jpg' ELSE "
        "'gone.jpg' END");
    run("HWLIB\n[129] 1001=#2");
    const QRect shown = pictureOnScreen();
    EXPECT_GT(shown.width(), 200);
    EXPECT_NEAR(shown.width(), 3 * shown.height(), 3);

    EXPECT_EQ(run("[129] 1009:2 1009:2/價格=1 1009:3"), "從流中裝載圖像失敗！\n");
    EXPECT_TRUE(pictureOnScreen().isEmpty());
}

TEST_F(ManagerTest, WithADamagedCatalogueNoWindowOpensAndNoFileChanges) {
    hwDatabase().Close();
    write("kivdat/hardwarev482.mdb", "this is no database, though it is long enough to be taken for one");
    const QByteArray before = read("kivdat/hardwarev482.mdb");
    restart();
    EXPECT_THAT(shows("HWLIB"), HasSubstr("連接數據庫失敗"));
    EXPECT_FALSE(answerOpenWindow("[129] Close"));
    EXPECT_EQ(read("kivdat/hardwarev482.mdb"), before);
}

TEST_F(ManagerTest, AKindWhoseTableIsMissingShowsNothingAndOffersNothing) {
    sql("DROP TABLE Lock");
    const std::string printed = shows("HWLIB\n[129] 1008=鎖 1009? 1009@@20,40 1008=圓榫 1009?");
    EXPECT_THAT(printed, HasSubstr("Lock"));
    EXPECT_THAT(printed, HasSubstr("1009: 0 行"));
    EXPECT_THAT(printed, HasSubstr("> 圓榫"));
}

TEST_F(ManagerTest, DecliningTheConversionLeavesTheWindowShut) {
    write("kivdat/BiasData.lib", "");
    run("HWLIB\n[message] no");
    EXPECT_FALSE(answerOpenWindow("[129] Close"));
}

TEST_F(ManagerTest, EachPartIsPickedByTheRelationOfThePartBefore) {
    sql("INSERT INTO Lock ([名稱], [規格]) VALUES ('鎖', 'L1')");
    sql("INSERT INTO Nail ([名稱], [規格]) VALUES ('釘', 'N1'), ('釘', 'N2'), ('釘', 'N3')");
    sql("INSERT INTO Lamp ([名稱], [規格]) VALUES ('燈', 'D1')");
    sql("INSERT INTO Wheel ([名稱], [規格]) VALUES ('輪', 'W1')");
    sql("INSERT INTO HwRelation VALUES ('LOCK', 'all', 'NAIL', 'N1'), ('LOCK', 'ALL', 'NAIL', 'N3'),"
        " ('NAIL', 'N3', 'LAMP', 'all'), ('LAMP', 'all', 'WHEEL', 'all')");
    run("HWLIB\n[129] 1008=鎖");
    // By the item's table; by a part that is named; by a part of a table; by the first part at last.
    for (const char* offered : {"2 行\n  釘 |  | N1", "1 行\n  燈", "1 行\n  輪", "1 行\n  燈"}) {
        const QString row = offered[0] == '2' ? "2" : "1";
        EXPECT_THAT(shows("[129] 1010@@5,5000 menu:32779\n[104] 1006? 1006:" + row + " OK"),
                    HasSubstr(offered));
    }
    std::vector<AsseHwData1> parts;
    ASSERT_TRUE(ReadHwDivideAsseInfo(true, {"鎖", "", "L1"}, parts));
    ASSERT_EQ(parts.size(), 4u);
    EXPECT_EQ(parts[0].specification + parts[1].specification + parts[2].specification, "N3D1W1");
}

TEST_F(ManagerTest, OtherModulesCanLetTheUserPickAnItem) {
    sql("INSERT INTO OutLet ([名稱], [規格], [價格]) VALUES ('線盒', 'D60', 2.5)");
    AsseHwData1 item;
    QString kind;
    withAnswers("[104] 1005=電線盒 1006:1 Cancel", [&] { EXPECT_FALSE(HwSelectAsseHw(item, kind)); });
    EXPECT_EQ(item.name + kind, "");
    withAnswers("[104] 1005=電線盒 1006:1 1007=100000 OK\n[104] 1007=6 OK",
                [&] { EXPECT_TRUE(HwSelectAsseHw(item, kind)); });
    EXPECT_EQ(kind + item.name + item.specification, "Outlet線盒D60");
    EXPECT_EQ(item.price, 2.5);
    EXPECT_EQ(item.quantity, 6);
}

TEST_F(ManagerTest, AKindsPictureIsStoredAndWrittenOutAgain) {
    write("long.bmp", QByteArray(300, 'a'));
    write("short.bmp", QByteArray("B\0M", 3));
    withAnswers(QString(R"([132] 1002 1001=鎖 1002
                           [file] %1/long.bmp
                           [132] 1002
                           [file] %1/short.bmp
                           [132] 1003
                           [file] %1/lock
                           [132] 1001=鉸鏈 1003
                           [file] %1/hinge
                           [132] OK)")
                    .arg(folder.path()),
                HardwareBmp);
    EXPECT_EQ(read("lock.bmp"), read("short.bmp"));
    EXPECT_EQ(read("hinge.bmp"), "");
    EXPECT_EQ(valueOf("SELECT tablename FROM HwMain WHERE length(bmp) = 3"), "Lock");
}

TEST_F(ManagerTest, AFileIsKeptWhenThePictureCannotBeRead) {
    write("old.bmp", "precious");
    sql("ALTER TABLE HwMain DROP COLUMN bmp");
    withAnswers("[132] 1001:1 1003\n[file] " + path("old.bmp") + "\n[message] yes\n[132] OK", HardwareBmp);
    EXPECT_EQ(read("old.bmp"), "precious");
}

} // namespace
