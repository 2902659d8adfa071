/*
 * Writes small tables to an xlsx file and checks what is read back, either as rows of text or as
 * the XML inside. A test fills book and calls written(), which saves it and returns a string for
 * each row, with cells joined by | and numbers marked with #. The title comes first, then any
 * notes, the column titles and the rows. What such strings cannot show, like page breaks and
 * pictures, is looked up in the XML once written() has made the file.
 */
#include "platform/host/workbook.h"

#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

#include <QImage>
#include <QRegularExpression>

struct Workbooks : TestRoot {
    using enum Workbook::Content;

    QStringList written() {
        EXPECT_TRUE(writeWorkbook(book, file));
        return rowsOfWorkbook(file);
    }

    Workbook book{"清單"};
    const QString file = path("清單.xlsx");
};

TEST_F(Workbooks, OnlyPlainNumbersInNumberColumnsBecomeNumbers) {
    book.setColumns({"代號", "數量", "價格"}, {Text, Number, Money});
    // "007" keeps its zeros because its column is text. In number columns "=A1", "1e3" and "nan"
    // stay text, and a blank gives an empty cell.
    book.rows = {{{"007", "3", "-12.50"}}, {{"=1+1", "=A1", "1e3"}}, {{"12", " ", "nan"}}};
    EXPECT_EQ(written(),
              QStringList({"清單", "代號|數量|價格 (元)", "007|#3|#-12.5", "=1+1|=A1|1e3", "12||nan"}));
    EXPECT_FALSE(partOfWorkbook(file).contains("<f>"));
}

TEST_F(Workbooks, AnyTextLeavesTheFileReadableAndKeepsItsEnd) {
    // The length 7 is needed because the text has a null in it. "_x1200_" would be read as an
    // escaped character, so its first underscore is escaped itself. Excel allows 32767 characters
    // in a cell; the cell after the long one must survive the cut.
    book.rows = {{{QString::fromUtf16(u"a\0b\1c\uFFFFd", 7), "A_x1200_B", QString(40000, u'板'), "end"}}};
    EXPECT_EQ(written().last(), "a b c d|A_x005F_x1200_B|" + QString(32767, u'板') + "|end");
}

TEST_F(Workbooks, NoCellIsLostWhenTheUserHasChosenFewerTitles) {
    book.notes = {"批量: 2"};
    book.setColumns({"甲"}, {Text, Text, Money});
    book.rows = {{{"一樓", "大廳"}, Workbook::Row::Heading}, {{"a", "b", "4", "d"}}, {{"e"}}};
    // The sum goes to column 2, counted from 0, and 4.004 is stored as 4.
    book.addSum("合計", 2, 4.004);
    EXPECT_EQ(written(), QStringList({"清單", "批量: 2", "甲", "一樓 大廳", "a|b|#4|d", "e", "合計||#4"}));
}

TEST_F(Workbooks, AWideTableIsPrintedAcrossOnePageWithItsTitlesOnEach) {
    book.setColumns({"甲", "乙", "丙", "丁"}, {});
    book.rows = {{QStringList(4, QString(15, u'板'))}};
    written();
    const QByteArray sheet = partOfWorkbook(file);
    // There are no notes, so row 2 holds the column titles: it stays in view when scrolling and is
    // repeated on each page. A fitToHeight of 0 leaves the number of pages open.
    for (const char* setting : {"orientation=\"landscape\"", "paperSize=\"9\"", "fitToHeight=\"0\"",
                                "ySplit=\"2\"", "width=\"33.", "&amp;P"})
        EXPECT_TRUE(sheet.contains(setting)) << setting;
    EXPECT_TRUE(partOfWorkbook(file, "xl/workbook.xml").contains("!$2:$2"));
}

TEST_F(Workbooks, APictureIsStoredOnceAndAFileThatIsNoneLeavesItsCellEmpty) {
    QImage picture(900, 300, QImage::Format_RGB32);
    picture.fill(Qt::red);
    picture.save(path("a.bmp"));
    write("b.jpg", "no picture");
    // Excel refuses tab names of more than 31 characters or with any of : [ ] / in them, so this
    // title cannot be used there as it is.
    book.title = "a title that is too long for a tab: [1/2]";
    book.pictureSize = {120, 80};
    book.setColumns({"圖", "名"}, {Picture});
    for (const char* name : {"a.bmp", "b.jpg", "c.jpg", "a.bmp"})
        book.rows.push_back({{path(name), name}});
    EXPECT_EQ(written().mid(2), QStringList({"|a.bmp", "|b.jpg", "|c.jpg", "|a.bmp"}));
    const QByteArray pictures = partOfWorkbook(file, "xl/drawings/drawing1.xml");
    EXPECT_EQ(pictures.count("<a:ext cx=\"1143000\" cy=\"762000\"/>"), 2) << pictures.data(); // 9525 a pixel
    // The same picture stands in two cells but shares one stored image, so there is no second one.
    EXPECT_EQ(partOfWorkbook(file, "xl/media/image2*"), "");
}

TEST_F(Workbooks, APageEndsBetweenNumberedItems) {
    book.setColumns({"序號", "工序"}, {Number});
    // Items are 25 rows long, and a blank number continues the item above. With the title and
    // head, the second item begins in row 28, so the break comes after row 27.
    for (int row = 0; row < 50; row++)
        book.rows.push_back({{row % 25 ? " " : "1", "開料"}});
    written();
    EXPECT_TRUE(partOfWorkbook(file).contains("manualBreakCount=\"1\"><brk id=\"27\""));

    // Twenty columns, each 47 pixels wide, shrink to 74 %: 54 rows and the head are as high as the page.
    book.setColumns({"序號"}, std::vector<Workbook::Content>(20, Number));
    book.rows.clear();
    for (int row = 0; row < 54; row++)
        book.rows.push_back({{row % 27 ? " " : "1"}});
    written();
    EXPECT_FALSE(partOfWorkbook(file).contains("<brk"));
}

TEST_F(Workbooks, AFailedWriteLeavesTheOldFile) {
    write("清單.xlsx", "old");
    book.rows.assign(2000, {{"板"}});
    const FullDisk disk(3000);
    EXPECT_FALSE(writeWorkbook(book, file));
    EXPECT_EQ(read("清單.xlsx"), "old");
}

TEST_F(Workbooks, APageBeginsWithAHeadingOrAnItemAndEndsWithNoHeading) {
    book.setColumns({"甲"}, {});
    for (int area = 0; area < 100; ++area) {
        book.rows.push_back({{"heading"}, Workbook::Row::Heading});
        for (int item = 0; item <= area % 3; ++item)
            book.rows.insert(book.rows.end(), {{{"item"}}, {{"remark"}, Workbook::Row::Remark}});
    }
    const QStringList rows = written();
    int top = 0;
    for (const auto& found : QRegularExpression(R"(<brk id="(\d+))").globalMatch(partOfWorkbook(file))) {
        const int row = found.captured(1).toInt();
        // A break id is the number of the last row on its page. As the list counts from 0,
        // rows[row - 1] ends that page and rows[row] begins the next.
        EXPECT_TRUE(rows[row - 1] != "heading" && rows[row] != "remark") << row;
        // The exchange hands back the previous break while storing this one, so the difference is
        // the number of rows on the page.
        EXPECT_LE(row - std::exchange(top, row), 42); // of 17 points each
    }
    // There are 500 rows: 199 items with their remarks, 100 headings, the title and the head. The
    // last break must therefore come after row 458, which also fails if no break was found at all.
    EXPECT_GT(top, rows.size() - 42);
}
