/*
 * Works on the accessory list through its dialog and compares the saved file byte by byte. Each
 * test starts from three products written by the fixture, one line for each. Changes live in the
 * dialog until the OK on the list writes them, so the tests look at the file after the whole run.
 */
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

namespace {

struct AccessoryList : Installed {
    const QString file = "kivdat/TV_Product.dat";
    // Thirteen fields, each closed by a comma, the last of them empty here. The first is the
    // category, the second the code, the third the model and the twelfth the price.
    const QByteArray handle = "櫥柜拉手,A,H1,拉手,1,2,3,,銀,鋁,套,8,,\n";
    const QByteArray door = "櫥柜門板,B,D1,門板,,18,,s,白,木,平方米,180,備注,\n";
    const QByteArray foreign = "水槽,C,S1,水槽,,,,,,,個,0,,\n";

    AccessoryList() { write(file, handle + door + foreign); }
    static QString edit(const QString& answers) { return run("CabAsseDlg\n" + answers); }
};

} // namespace

TEST_F(AccessoryList, OnlyLinesOfThirteenFieldsAreProducts) {
    // Without its last comma the handle has only twelve fields, as its thirteenth is empty, and is
    // dropped. The door without it still has thirteen, since its note is filled, and blanks around
    // the line don't matter. The added x makes fourteen.
    write(file, handle.chopped(2) + '\n' + handle + " " + door.chopped(2) + " \r\n" + door.chopped(1) +
                    "x,\n" + foreign);
    edit("[182] OK");
    EXPECT_EQ(read(file), handle + door + foreign);
}

TEST_F(AccessoryList, AProductIsAddedWithWideCommasAndIsThereNextTime) {
    // The first two OKs are refused, one for lack of a name and one for a blank model. The comma
    // typed in the description is saved as a wide one, or it would start another field.
    edit("[182] 配件類型=櫥柜抽屜 增加\n[183] 型號=T1 OK 型號=\" \" 名稱=抽屜 OK 型號=T1 單位=米 說明=a,b "
         "OK\n[182] OK");
    EXPECT_EQ(read(file), handle + door + foreign + "櫥柜抽屜,,T1,抽屜,,,,,,,米,0,a，b,\n");
    const QString shown = edit("[182] 配件類型=櫥柜抽屜 配件? 配件:1 修改\n[183] 1046?");
    EXPECT_TRUE(shown.contains("T1 | 抽屜") && shown.contains("元/米") && !shown.contains("H1"))
        << shown.toStdString();
}

TEST_F(AccessoryList, AChangedProductStandsLastAndDiffersFromThoseOfAllCategories) {
    // B with D1 is the pair of a product in another category and is refused. A with H1 is the
    // product's own pair and must not count as a duplicate.
    const QString shown =
        edit("[182] 修改 配件:1 修改\n[183] 編碼=B 型號=D1 OK 編碼=A 型號=H1 價格=9 OK\n[182] OK");
    EXPECT_EQ(shown.count("與當前數據庫中的數據相同，請修改編碼或型號！"), 1);
    EXPECT_EQ(read(file), door + foreign + QByteArray(handle).replace(",8,", ",9,"));
}

TEST_F(AccessoryList, DeletingTakesAYesAndAnOk) {
    // The first deletion has nothing selected and so brings up no question.
    const QString ask = "[182] 刪除 配件類型=櫥柜門板 配件:1 刪除\n";
    edit(ask + "[message] no\n[182] OK");
    edit(ask + "[message] yes\n[182] Cancel");
    EXPECT_EQ(read(file), handle + door + foreign);
    edit(ask + "[message] yes\n[182] OK");
    EXPECT_EQ(read(file), handle + foreign);
}

TEST_F(AccessoryList, AnEmptiedOneIsNotADamagedOne) {
    write(file, door);
    edit("[182] 配件類型=櫥柜門板 配件:1 刪除\n[message] yes\n[182] OK");
    const QString shown = edit("[182] 配件? 增加\n[183] 型號=M 名稱=N OK\n[182] OK");
    EXPECT_TRUE(shown.contains("0 行") && !shown.contains("未能完整讀出")) << shown.toStdString();
    EXPECT_EQ(read(file), "櫥柜拉手,,M,N,,,,,,,個,0,,\n");
}

TEST_F(AccessoryList, AMissingFileIsMade) {
    QFile::remove(path(file));
    EXPECT_TRUE(edit("[182] 增加\n[183] 型號=M 名稱=N OK\n[182] OK").contains("找不到文件 "));
    EXPECT_EQ(read(file), "櫥柜拉手,,M,N,,,,,,,個,0,,\n");
}

TEST_F(AccessoryList, AFailedSaveKeepsTheFileAndTheChanges) {
    // The fixture has written its file before the disk fills up. After the failed OK the list is
    // still open and can be asked for its contents.
    const FullDisk disk(20);
    const QString shown = edit("[182] 增加\n[183] 型號=New 名稱=N OK\n[182] OK 配件?");
    EXPECT_TRUE(shown.contains("無法生成文件 ") && shown.contains("| New |")) << shown.toStdString();
    EXPECT_EQ(read(file), handle + door + foreign);
}
