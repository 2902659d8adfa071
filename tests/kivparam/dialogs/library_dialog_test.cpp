/*
 * Works through the library dialog, number 605, and those it opens, and compares what is printed
 * and stored with what is expected. Edits gather in the open dialog and reach the library file on
 * saving, so most tests look at the file before and after. UnitChoice opens the same dialog on
 * behalf of a caller that wants one unit back. The last test covers the bitmap class that shows
 * the pictures.
 */
#include "tests/kivparam/dialogs/library_fixture.h"
#include "tests/support/full_disk.h"

#include <QImage>
#include <QPainter>
#include <QWidget>

namespace {

using KivParamUnit::CallType;
using testing::HasSubstr;

const std::string kKitchenAndDrawer = "櫥柜/雙門吊柜 櫥柜/雙門地柜 抽屜/抽屜盒";
const std::string kAllInstalled = "Cabinet/開放層架 Cabinet/單門柜 " + kKitchenAndDrawer;

TEST_F(UnitLibrary, KeepsChangesWhenSavedAndDropsThemOnCancel) {
    const QString copy = "[605] 復制\n[180] 新名稱=", types = "[605] 類型管理\n[690] ";
    // Names are trimmed, and a copy with a taken or blank name is refused. With the last unit of a
    // type gone, the buttons must do nothing. Renaming a type to one that exists joins the two.
    const struct {
        QString answers;
        std::string names;
    } cases[] = {
        {copy + "\" 書架 \" OK", kAllInstalled + " Cabinet/書架"},
        {copy + "單門柜 OK\n" + copy + "\" \" OK", kAllInstalled},
        {copy + "書架 OK\n[605] 刪除\n[message] yes", kAllInstalled}, // the copy was selected
        {"[605] 刪除\n[message] no", kAllInstalled},
        {"[605] 刪除\n[message] yes\n[605] 刪除\n[message] yes\n[605] 刪除 修改 復制 圖形生成",
         kKitchenAndDrawer},
        {"[605] 1139=開放層架!\n[1545] 部件名稱=書架 Next Next Next Finish",
         "Cabinet/書架 Cabinet/單門柜 " + kKitchenAndDrawer},
        {"[605] 修改\n[1545] 部件名稱=書架 Next Cancel", kAllInstalled},
        {types + "修改\n[180] 類型=柜 OK\n[690] OK", "柜/開放層架 柜/單門柜 " + kKitchenAndDrawer},
        {types + "修改\n[180] 類型=抽屜 OK\n[690] OK", "抽屜/開放層架 抽屜/單門柜 " + kKitchenAndDrawer},
        {types + "刪除\n[message] yes\n[690] OK", kKitchenAndDrawer},
        {types + "刪除\n[message] yes\n[690] Cancel", kAllInstalled},
    };
    const QByteArray installed = read(file);
    for (const auto& [answers, names] : cases) {
        SCOPED_TRACE(answers.toStdString());
        // The case before has saved its changes. The second run needs no such reset, as the first
        // has just been shown to leave the file alone.
        write(file, installed);
        inLibrary(answers + "\n[605] Cancel");
        EXPECT_TRUE(read(file) == installed);
        inLibrary(answers + "\n[605] 存盤退出");
        EXPECT_EQ(storedNames(), names);
    }
}

TEST_F(UnitLibrary, AUnitThatIsNotSavedYetIsDroppedOnlyAfterAQuestion) {
    // Answering no returns to the wizard on the page it was on, 1546, and later to the main
    // dialog, so the new unit survives both attempts to leave.
    const QString design = "[605] 修改\n[1545] 部件名稱=書架 Next Cancel\n[message] no\n"
                           "[1546] Next Next Finish\n[605] Cancel\n[message] no\n[605] ";
    inLibrary(design + "保存 Cancel");
    EXPECT_THAT(storedNames(), HasSubstr("Cabinet/書架"));
}

TEST_F(UnitLibrary, OffersATypeWithoutUnitsUntilItIsOpenedAgain) {
    // BED counts as the Bed that is already there, hence 4 rows for three installed types and one
    // new. Types are stored through their units, so an empty one is gone at the next opening.
    EXPECT_THAT(
        inLibrary("[605] 類型管理\n[690] 新增類型\n[180] 類型=Bed OK\n[690] 新增類型\n[180] 類型=BED OK\n"
                  "[690] 類型? OK\n[605] 部件類型? 部件名稱? OK"),
        testing::AllOf(HasSubstr("4 行\n> Bed\n  Cabinet"), HasSubstr("部件類型=Bed"), HasSubstr("0 行")));
    EXPECT_THAT(inLibrary("[605] 類型管理\n[690] 類型? Cancel"), HasSubstr("3 行"));
}

TEST_F(UnitLibrary, ImportsNamesakesUnderAMarkAndReachesEachOfThem) {
    const QByteArray installed = read(file);
    changeStored([](std::vector<Param_Unit>& units) {
        units.resize(2);
        units[0].type = "CABINET";
        units[1].type = "Bed";
    });
    write("other.dat", read(file));
    write("empty.dat", "");
    write("wrong.dat", "no library");
    write(file, installed);
    QString imports = "[605] 類型管理\n";
    for (const char* name : {"other.dat", "empty.dat", "wrong.dat", "missing.dat", "other.dat"})
        imports += "[690] 導入\n[file] " + path(name) + "\n";
    // CABINET/開放層架 clashes with the installed unit on both imports and gets the same mark twice,
    // while Bed/單門柜 clashes on the second import alone. Row 4 is the later of the two equal names;
    // the order left in the file shows that this one was deleted and not the first match.
    const std::string printed =
        inLibrary(imports + "[690] OK\n[605] 部件名稱? 1139:4 刪除\n[message] yes\n[605] OK");
    EXPECT_THAT(printed, HasSubstr("文件格式不對!"));
    EXPECT_THAT(printed, HasSubstr("找不到文件 " + path("missing.dat").toStdString()));
    EXPECT_THAT(printed, HasSubstr("單門柜\n  開放層架\n  開放層架**1\n  開放層架**1\n"));
    EXPECT_EQ(storedNames(), kAllInstalled + " CABINET/開放層架**1 Bed/單門柜 Bed/單門柜**1");
}

TEST_F(UnitLibrary, StaysOpenAndLeavesAFileThatItCouldNotRead) {
    // Both contents are made before the loop starts, so the shortened one is cut from the good
    // file and not from what the first pass wrote.
    for (const QByteArray& content : {QByteArray("no library"), read(file).chopped(9)}) {
        write(file, content);
        EXPECT_THAT(run("ParamUnit\n[605] 保存 存盤退出 部件名稱? Cancel\n").toStdString(),
                    HasSubstr("文件格式不對!"));
        EXPECT_TRUE(read(file) == content);
    }
}

TEST_F(UnitLibrary, StaysOpenWhenTheDiskIsFull) {
    const QByteArray before = read(file);
    const FullDisk disk(100);
    // That the names can still be asked for after the failed save shows the dialog open, with the
    // change in it. The old file must survive whole, so writing straight over it would not do.
    const std::string printed = inLibrary("[605] 刪除\n[message] yes\n[605] 存盤退出 部件名稱? Cancel");
    EXPECT_THAT(printed, HasSubstr("無法生成文件 "));
    EXPECT_TRUE(read(file) == before);
}

TEST_F(UnitLibrary, DoesNotSaveTheValuesOfOneBuild) {
    const QByteArray before = read(file);
    // The value is used for this build and must not slip into the library with the save that
    // follows.
    inLibrary(
        "[605] 圖形生成\n[608] 參數值修改\n[180] 參數值=900 OK\n[608] OK\n0,0,0\n<enter>\n[605] 存盤退出");
    EXPECT_TRUE(read(file) == before);
}

class UnitChoice : public UnitLibrary {
protected:
    // The member unit goes in as the caller's choice and comes back as the dialog's, so a test can
    // set it beforehand and inspect it afterwards.
    std::string choose(CallType caller, const QString& answers) {
        return withAnswers(answers + "\n",
                           [&] {
                               CParamUnitLibDlg dialog(caller);
                               dialog.chosen = unit;
                               result = dialog.exec();
                               unit = dialog.chosen;
                               EXPECT_FALSE(dialog.isVisible(Dialog::OK) || dialog.isVisible(1325));
                           })
            .toStdString();
    }

    Param_Unit unit;
    int result = 0;
};

TEST_F(UnitChoice, NeedsTheParametersThatTheCallerGives) {
    // These units have more than three parameters, so it is the names the caller fills in that are
    // lacking, not the number. The refusal leaves the dialog open, and Cancel is what ends it.
    const QString shelves = "[605] 部件類型=Cabinet 繼續 Cancel";
    EXPECT_THAT(choose(CallType::Drawer, shelves), HasSubstr("必須至少具有兩個參數"));
    EXPECT_THAT(choose(CallType::Cabinet, "[605] 部件類型=抽屜 繼續 Cancel"),
                HasSubstr("必須至少具有三個參數"));
    EXPECT_EQ(result, Dialog::CANCEL);
}

TEST_F(UnitChoice, BeginsAtTheCallersUnitAndStoresTheOtherValues) {
    // The small l must still count as the caller's length. The three sizes the caller gives are
    // left out of the list, which leaves the single row S. The empty value is refused and 250.5
    // stays; unlike in a plain build, it is stored in the library.
    changeStored([](std::vector<Param_Unit>& units) { units[3].parameters[0].name = "l"; });
    unit = stored()[3];
    const std::string printed =
        choose(CallType::Cabinet, "[605] 繼續\n[608] 1481? 描述? 參數值修改\n[180] 參數值=250.5 OK\n"
                                  "[608] 參數值修改\n[180] 參數值= OK\n[608] 確認");
    EXPECT_THAT(printed, HasSubstr("1 行\n> S | 340\n"));
    EXPECT_THAT(printed, HasSubstr("描述=層板離柜底的高度"));
    EXPECT_EQ(result, CParamUnitLibDlg::kBuild);
    EXPECT_EQ(unit.parameters[3].value, 250.5);
    EXPECT_EQ(stored()[3].parameters, unit.parameters);
    EXPECT_THAT(run("ParamUnit\n[605] 部件名稱? Cancel\n").toStdString(), HasSubstr("> 雙門地柜"));
}

TEST_F(UnitChoice, ADoubleClickOpensTheWizardOfTheUnit) {
    choose(CallType::Drawer,
           "[605] 部件類型=抽屜 1139=抽屜盒!\n[1545] 部件名稱=深抽屜 Next Next Next Finish\n"
           "[605] 繼續\n[608] 確認");
    EXPECT_EQ(result, CParamUnitLibDlg::kBuild);
    EXPECT_EQ(unit.name, "深抽屜");
}

TEST_F(UnitLibrary, UnfoldsThePictureOfTheSelectedUnitOrItsOwn) {
    // This picture has no file, so choosing the unit's type must bring up the dialog's own,
    // ParamUnit.bmp.
    changeStored([](std::vector<Param_Unit>& units) { units[1].picture = "lost.bmp"; });
    CParamUnitLibDlg dialog;
    const auto shows = [&](const QString& bitmap) {
        return dialog.widget(1162)->grab().toImage().convertToFormat(QImage::Format_RGB32) ==
               QImage(path("kivdat/" + bitmap));
    };
    dialog.show();
    const int folded = dialog.window()->width();
    answerOpenWindow("[605] 部件類型=抽屜 示意圖");
    EXPECT_GT(dialog.window()->width(), folded + 300);
    EXPECT_TRUE(shows("UnitDrawer.bmp"));
    answerOpenWindow("[605] 部件類型=Cabinet");
    EXPECT_TRUE(shows("ParamUnit.bmp"));
    answerOpenWindow("[605] 示意圖");
    EXPECT_EQ(dialog.window()->width(), folded);
}

TEST_F(TestRoot, APictureStaysWhenTheNextIsNoWholeBitmapOf24Bits) {
    const auto save = [&](const QString& name, QColor colour, QImage::Format format, const char* kind) {
        QImage image(5, 3, QImage::Format_RGB32);
        image.fill(colour);
        image.convertToFormat(format).save(path(name), kind);
        return read(name);
    };
    save("kivdat/red.bmp", Qt::red, QImage::Format_RGB32, "bmp");
    const QByteArray blue = save("blue.bmp", Qt::blue, QImage::Format_RGB32, "bmp");
    CDIB picture;
    ASSERT_TRUE(picture.Load("RED.BMP"));
    // In turn: nothing, a header cut short, a missing last byte, 32 bits per pixel at offset 28, a
    // width and height of 2147483647 whose product overflows, a bitmap with a palette, and a PNG
    // under a bitmap's name.
    for (const QByteArray& content :
         {QByteArray(), blue.left(40), blue.chopped(1), QByteArray(blue).replace(28, 1, "\x20"),
          QByteArray(blue).replace(18, 8, "\xff\xff\xff\x7f\xff\xff\xff\x7f"),
          save("few.bmp", Qt::blue, QImage::Format_Indexed8, "bmp"),
          save("png.bmp", Qt::blue, QImage::Format_RGB32, "png")}) {
        write("bad.bmp", content);
        EXPECT_FALSE(picture.Load(path("bad.bmp")));
    }
    QImage canvas(40, 40, QImage::Format_RGB32);
    canvas.fill(Qt::black);
    QPainter painter(&canvas);
    // The 5 by 3 picture is stretched to 10 by 30, so 19,39 is its last pixel and 20,39 lies just
    // outside. Red shows that the failed loads left the first picture in place.
    picture.Draw(painter, 10, 10, 10, 30);
    EXPECT_EQ(canvas.pixelColor(19, 39), QColor(Qt::red));
    EXPECT_EQ(canvas.pixelColor(20, 39), QColor(Qt::black));
}

} // namespace
