#include "kivoffice/quotation/quotation_workbook.h"
#include "tests/support/test_root.h"

namespace {

const QStringList kQuotedItems{"1F^Hall^3^N1^=1+1^T^S^C^M^10.1^wide^^個", "1F^Hall^7^N2^b^T^S^C^M^0.3^^^米",
                               "2F^Hall^1^N3^c^T^S^C^M^100^^^"};

QStringList sheetFor(const QString& options) {
    const Workbook book = quotationWorkbook(QStringList{"quoto1.xlt", options} + kQuotedItems);
    QStringList titles, rows;
    for (const Workbook::Column& column : book.columns)
        titles << column.title;
    for (Workbook::Row row : book.rows) {
        if (row.kind == Workbook::Row::Sum)
            row.cells.removeAll(QString());
        rows << row.cells.join('|');
    }
    return QStringList{titles.join('|')} + rows;
}

} // namespace

using QuotationWorkbook = Installed;

TEST_F(QuotationWorkbook, AShownDiscountComesOffTheSum) {
    EXPECT_EQ(
        sheetFor("yes^0.855^100^100^yes^yes"),
        (QStringList{"編碼|名稱|型號|規格|顏色|材料|數量|單位|單價|金額", "1F Hall",
                     "N1|=1+1|T|S|C|M|3|個|10.1|30.3", "描述: wide", "N2|b|T|S|C|M|7|米|0.3|2.1", "2F Hall",
                     "N3|c|T|S|C|M|1||100|100", "合計|132.40", "折扣 0.855|-19.20", "折后合計|113.20"}));
}

// 8.585 and 0.255 are rounded up before they are multiplied: 132.40 by 0.85 would be 112.54.
TEST_F(QuotationWorkbook, AHiddenDiscountIsInThePricesWhichStillAddUp) {
    EXPECT_EQ(sheetFor("no^0.85^100^100^no^no"),
              (QStringList{"名稱|型號|規格|顏色|材料|數量|單位|單價|金額", "1F Hall",
                           "=1+1|T|S|C|M|3|個|8.59|25.77", "描述: wide", "b|T|S|C|M|7|米|0.26|1.82",
                           "2F Hall", "c|T|S|C|M|1||85|85", "合計|112.59"}));
}

TEST_F(QuotationWorkbook, PicturesGetAColumnOfTheChosenSize) {
    const Workbook book = quotationWorkbook(
        {"quoto1.xlt", "yes^1^160^90^yes^no", "1F^A^1^N^a^T^S^C^M^1^^辦公家具\\辦公椅\\職員椅.jpg^個"});
    EXPECT_EQ(book.pictureSize, QSize(160, 90));
    EXPECT_EQ(book.columns[1].content, Workbook::Picture);
    EXPECT_EQ(book.rows[1].cells[1], path("LIB/辦公家具/辦公椅/職員椅.jpg"));
}
