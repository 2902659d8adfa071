/*
 * Drives the product dialogs with scripts and checks what they print, return and store. A script
 * line names a dialog by number or title, then sets fields, presses buttons or calls a menu entry;
 * the next line may go to the same dialog, still open after a refusal. CQuotationOneDlg chooses a
 * drawing's product and leads on to editing products and accessories. Products go to the database,
 * accessories to kivdat/Quo_Asse.dat. Handlers registered by a test refer to its locals, so they
 * are taken out before it ends.
 */
#include "kivoffice/database/product_database.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivoffice/products/one_product_dialog.h"
#include "kivoffice/products/product_browser.h"
#include "kivoffice/products/product_dialog.h"
#include "kivoffice/products/screen_options_dialog.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

struct ProductDialogs : Installed {
    ProductDialogs() {
        one.drawingName = R"(/KIV/LIB\辦公桌\辦公桌1400)";
        one.choiceRequired = true;
    }

    std::string answer(Dialog& dialog, const QString& lines) {
        return withAnswers(lines, [&] { result = dialog.exec(); }).toStdString();
    }
    // A number that is not in the database gives an empty record with number 0, which is how the
    // tests recognise a deletion.
    static QuotationData stored(int number) {
        std::unique_ptr<QuotationData> product;
        return kiv_ReadQuoDatabyId(number, product) ? *product : QuotationData();
    }

    CQuotationOneDlg one;
    int result = 0;
};

// Opens the accessories of product 1, the first row; what follows goes to dialog 189 unless
// another module has taken over.
const QString kEditAccessories = "[769] 產品:1@@ menu:32775\n";

// The fields are owner, quantity, width, depth, height, product number, code, name, type, size,
// colour, unit, price, material, note, drawing and class.
QByteArray accessoryLine(int owner, const QByteArray& name) {
    return QByteArray::number(owner) + "^2^w^d^h^14^code^" + name +
           "^type^size^red^set^1.5^oak^note^dwg^class^^^\n";
}

} // namespace

TEST_F(ProductDialogs, AKitchenUnitIsChosenFromItsClassAlone) {
    DeleteQuoClassInDb(kCabinetClass); // the samples
    QuotationData chosen{.name = "untouched"};
    bool taken = true;
    const auto choose = [&] { taken = kiv_SelectCabQuoData("k2", "b60", chosen); };
    EXPECT_TRUE(withAnswers("[539] OK\n[539] Cancel", choose).contains("必須選擇一項!"));
    EXPECT_FALSE(taken);
    EXPECT_EQ(chosen.name, "untouched");

    std::vector<QuotationData> units;
    // K2 is neither the first nor the last row, so OK takes it only if k2 and b60 preselect it
    // without regard to case. AddQuoDataToDb fills in the numbers in units.
    for (const char* code : {"K3", "K2", "K1", "K0"})
        units.push_back({.cpbm = code, .type = "B60", .productClass = kCabinetClass});
    AddQuoDataToDb(units);
    withAnswers("[539] OK", choose);
    EXPECT_TRUE(taken);
    EXPECT_EQ(chosen.number, units[1].number);
}

TEST_F(ProductDialogs, ASortedListChangesAndDeletesTheRowThatIsShown) {
    run("QuoDataLib\n[539] 產品類型=辦公桌 產品^編碼 產品:1 刪除\n[message] yes\n"
        "[539] 產品=D2401!\n[538] 單價=1 OK\n[539] Cancel");
    EXPECT_EQ(stored(6).number, 0);
    EXPECT_EQ(stored(4).unitprice, 1);
}

// The other one saves while the dialog of the product is open here.
TEST_F(ProductDialogs, TwoWindowsChangeDifferentFieldsOfAProduct) {
    QuotationData others = stored(4);
    others.unitprice = 4000;
    // Button 1543 calls this handler, so the other save falls between opening the dialog and
    // pressing OK. Returning false means that no picture is chosen. others is captured by
    // reference, so the new prices below take effect.
    kiv_RegPicFileOpenDlg([&](const QString&, QString&) {
        UpdateQuoDataInDb(others);
        return false;
    });
    const QString open = "QuoDataLib\n[539] 產品類型=辦公桌 產品=D2401!\n[538] 1543 ";
    run(open + "顏色=紅 OK\n[539] Cancel");
    EXPECT_EQ(std::pair(stored(4).unitprice, stored(4).color), std::pair(4000., QString("紅")));

    others.unitprice = 4100;
    EXPECT_THAT(run(open + "單價=4200 OK\n[message] no\n[539] Cancel").toStdString(),
                HasSubstr("單價」同時在另一個視窗中修改了"));
    EXPECT_EQ(stored(4).unitprice, 4100);

    others.unitprice = 4300;
    // Deleting asks a second time because the product has changed since the list showed it.
    run(open + "Cancel\n[539] 刪除\n[message] yes\n[message] no\n[539] Cancel");
    EXPECT_EQ(stored(4).unitprice, 4300);
    kiv_RegPicFileOpenDlg(nullptr);
}

TEST_F(ProductDialogs, AChangedProductStaysInAClassWithATooLongName) {
    run("QuoDataLib\n[539] 產品類型=文件柜 類型管理\n[622] 修改\n[產品類型] 類型=" + QString(70, 'x') +
        " OK\n[622] OK\n[539] 修改\n[538] OK\n[539] OK");
    std::vector<QuotationData> rows;
    // The class name of 70 characters is stored as 59; the product edited under it must get the
    // same 59, or it would fall out of the class.
    ReadQuoDataFromDb(QuoQueryKind::OfClass, QString(59, 'x'), 0, rows);
    EXPECT_EQ(rows.size(), 2u);
}

TEST_F(ProductDialogs, AProductNeedsNameClassAndUnitAndNoSeparator) {
    const QuotationData sound{.number = 7, .name = "桌", .unit = "Set", .productClass = "辦公桌"};
    // A refused entry leaves the dialog open, and cancelling then gives back the product
    // unchanged. The accessories file separates its fields with ^, so a text that contains it
    // would shift them.
    for (const QString wrong : {"名稱=\" \"", "類型=\"\"", "單價=abc", "編碼=a^b", "說明=^", "類型=a^"}) {
        QuotationData product = sound;
        withAnswers("[538] " + wrong + " OK\n[538] Cancel", [&] { EXPECT_FALSE(kiv_FsQuoDataDlg(product)); });
        EXPECT_TRUE(product == sound) << wrong.toStdString();
    }
    CFsQuoDataDlg dialog;
    answer(dialog, "[538] 名稱=桌 類型=新的 OK\n[538] 單位=只 規格=" + QString(70, 's') + " OK");
    EXPECT_EQ(dialog.record.standard.size(), 59);

    dialog.record = sound;
    answer(dialog, "[538] OK");
    EXPECT_TRUE(dialog.record == sound);
    EXPECT_EQ(dialog.rows(1198).mid(17), (QStringList{"只", "Set"}));
    EXPECT_EQ(dialog.rows(1012).count("新的"), 1);
    EXPECT_EQ(dialog.rows(1012).count("辦公桌"), 1);
}

TEST_F(ProductDialogs, WhereATextIsCutIsToldOnceItIsStored) {
    // The limit is 199 UTF-16 units. 195 + 3 makes 198, and 𠮷 takes two, so the cut falls before
    // it and not through its middle.
    const QString whole = QString(195, 'x') + "abc𠮷end", kept = QString(195, 'x') + "abc";
    CFsQuoDataDlg dialog;
    dialog.record = {.name = "桌", .unit = "張", .productClass = "辦公桌"};
    const std::string told = answer(dialog, "[538] 說明=" + whole + " 規格=" + QString(60, 's') +
                                                " 名稱=\"\" OK\n[538] 名稱=桌 OK");
    EXPECT_THAT(told, HasSubstr("文字太長，只存前 59 個字，到「…ssssssssss」為止。\n"
                                "文字太長，只存前 199 個字，到「…xxxxxxxabc」為止。"));
    EXPECT_EQ(QString::fromStdString(told).count("太長"), 2) << "not while the name was missing";
    EXPECT_EQ(dialog.record.explain, kept);
    EXPECT_THAT(answer(dialog, "[538] OK"), Not(HasSubstr("太長")));
    // Trailing blanks go before the length is measured: 199 of the 201 characters remain.
    EXPECT_THAT(answer(dialog, "[538] 說明=\"" + QString(199, 'x') + "  \" OK"), Not(HasSubstr("太長")));
}

TEST_F(ProductDialogs, OnlyAPictureThatExistsIsTaken) {
    write("kivdat/a.jpg", "picture");
    CFsQuoDataDlg dialog;
    dialog.record = stored(14); // has no pictures
    answer(dialog, "[538] 1543\n[file] " + path("kivdat/a.jpg") + "\n[538] OK");
    // On this visit the colour picture is offered a missing file, which is refused. The empty
    // frame picture is offered a.jpg, which is accepted as a bare name because kivdat has it.
    kiv_RegPicFileOpenDlg([](const QString& present, QString& chosen) {
        chosen = present.isEmpty() ? "a.jpg" : "missing.jpg";
        return true;
    });
    answer(dialog, "[538] 1543 1544 OK");
    kiv_RegPicFileOpenDlg(nullptr);
    EXPECT_EQ(dialog.record.colorpic, path("kivdat/a.jpg"));
    EXPECT_EQ(dialog.record.framepic, "a.jpg");
}

TEST_F(ProductDialogs, ThePresentProductIsOfferedWithItsDrawingsPictures) {
    one.defaultColourPicture = "colour.jpg";
    one.defaultFramePicture = "frame.jpg";
    // Product 7 belongs to another drawing, so the desk falls back on its first product, 1.
    for (const auto& [present, offered] : {std::pair{2, 2}, {7, 1}}) {
        QuotationData plain = stored(offered);
        plain.colorpic = plain.framepic = QString();
        UpdateQuoDataInDb(plain);
        one.productNumber = present;
        EXPECT_THAT(answer(one, "[769] 產品:" + QString::number(offered) + "@@ menu?\n[769] Cancel"),
                    HasSubstr("(復制到...)"));
        answer(one, "[769] OK");
        EXPECT_EQ(one.productNumber, offered);
        // The default pictures go into the chosen copy and not into the database.
        EXPECT_EQ(one.chosen.colorpic + one.chosen.framepic, "colour.jpgframe.jpg");
        EXPECT_EQ(stored(offered).colorpic, "");
    }
    one.mode = CQuotationOneDlg::Mode::AttributeEditing;
    answer(one, "[769] 產品:2@@ menu:32774");
    EXPECT_EQ(result, CQuotationOneDlg::kCopyTo);
    EXPECT_EQ(one.chosen.color, "胡桃木");
}

TEST_F(ProductDialogs, ADrawingWithoutAProductGetsOneOnTheSpot) {
    one.drawingName = "會客椅";
    // The first OK is refused for lack of a product. The second product starts as a copy of row 1,
    // which is why it is red though no colour is typed for it; it then gets its price, and row 1
    // is deleted.
    EXPECT_THAT(answer(one, "[769] OK\n"
                            "[769] 產品@@20,40 menu:32771\n[538] 名稱=椅 單位=張 類型=辦公椅 顏色=紅 OK\n"
                            "[769] 產品:1@@ menu:32771\n[538] OK\n"
                            "[769] 產品:2@@ menu:32772\n[538] 單價=900 OK\n"
                            "[769] 產品:1@@ menu:32773\n[message] yes\n[769] OK"),
                HasSubstr("必須選擇一項!"));
    EXPECT_EQ(stored(*one.productNumber - 1).number, 0); // the one that was deleted
    EXPECT_TRUE(stored(*one.productNumber) == one.chosen);
    EXPECT_EQ(one.chosen.dwgname + one.chosen.color + QString::number(one.chosen.unitprice), "會客椅紅900");
}

TEST_F(ProductDialogs, AccessoriesAreChosenChangedAndComeBack) {
    // Quantity 0 and the ^ in the depth are refused before the third try passes. Dialog 189 saves
    // at its own OK, so the later Cancel of 769 takes nothing back. The price 10.456 is stored as
    // 10.46 for this accessory and leaves product 15 at 185.5.
    const std::string printed = answer(
        one, kEditAccessories + "[189] 產品@@20,40 menu:32778\n[539] 產品類型=配件 OK\n[191] OK\n"
                                "[189] 產品:1@@ menu:32778\n[539] 產品:2 OK\n"
                                "[191] 數量=0 OK\n[191] 數量=3 深=1^2 OK\n[191] 深=60 高=100 OK\n"
                                "[189] 產品:1@@ menu:32780\n[message] yes\n"
                                "[189] 產品:1@@ menu:32779\n[538] 單價=10.456 OK\n"
                                "[189] 產品:1@@ menu:32772\n[191] 1011=1400 OK\n[189] OK\n[769] Cancel");
    EXPECT_THAT(printed, HasSubstr("所有項都不允許含 ^ 符號!"));
    EXPECT_EQ(read("kivdat/Quo_Asse.dat").toStdString(),
              "1^3^1400^60^100^15^A0002^走線槽^CT-10^100x60^銀色^米^10.46^鋁合金^^^配件^^^\n");
    EXPECT_EQ(stored(15).unitprice, 185.5);
    EXPECT_THAT(
        answer(one, kEditAccessories + "[189] 產品? Cancel"),
        HasSubstr("3 | 1400 | 60 | 100 | A0002 | 走線槽 | CT-10 | 100x60 | 米 | 10.46 | 銀色 | 鋁合金"));
}

TEST_F(ProductDialogs, TheAccessoriesOfOtherProductsAndForeignLinesStay) {
    const QByteArray others = accessoryLine(3, "a") + "1^not an accessory^\n" + accessoryLine(9, "b");
    const QByteArray own = accessoryLine(1, "c") + accessoryLine(1, "d");
    write("kivdat/Quo_Asse.dat", own + others);
    answer(one, kEditAccessories + "[189] 產品:1@@ menu:32780\n[message] yes\n[189] Cancel");
    // Cancel keeps both accessories, but they move behind the other lines. The line that begins
    // with 1 without being an accessory stays where it was.
    EXPECT_EQ(read("kivdat/Quo_Asse.dat"), others + own);

    const FullDisk full(20);
    EXPECT_THAT(answer(one, kEditAccessories + "[189] OK"), HasSubstr("無法生成文件 Quo_Asse.dat"));
    EXPECT_EQ(read("kivdat/Quo_Asse.dat"), others + own);
}

TEST_F(ProductDialogs, AnotherModuleCanTakeOverTheAccessories) {
    QString asked;
    kiv_Reg_Tav_SelectCabAsseFromDlg(
        [&](const QString& code, const QString& type) { asked = code + ' ' + type; });
    // The handler replaces dialog 189, so the script goes straight on in 769.
    answer(one, kEditAccessories + "[769] OK");
    kiv_Reg_Tav_SelectCabAsseFromDlg(nullptr);
    EXPECT_EQ(asked, "D1401 OD-14");
}

TEST_F(ProductDialogs, AScreensSizeFormMattersOnlyByTheSquareMetre) {
    // Both are built before the first is answered, so the second has to read the options when it
    // opens.
    CFsQuoOptionDlg first, second;
    answer(first, "[602] Close");
    EXPECT_FALSE(first.isEnabled(1188));
    answer(first, "[602] 按平方米報價 1188 OK");
    answer(second, "[602] Close");
    EXPECT_TRUE(second.isEnabled(1188));
    EXPECT_EQ(std::pair(second.m_ByUnit, second.m_WxH), std::pair(0, 0));
}
