/*
 * Checks how texts get from files into lists, fields and numbers and back again. Whole files are
 * read and written as lines, single fields are taken from an open device one after the other, and
 * the last tests cover the number and separator helpers, which need no files. A bare file name is
 * looked up in the installation's folders, while a full path is used as it stands.
 */
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"
#include "tests/kivadd/shell/install_root.h"

#include <QBuffer>

class TextFiles : public InstallRoot {};

TEST_F(TextFiles, ReadsEveryKindOfLineAndCodePage) {
    const std::pair<QByteArray, QStringList> cases[] = {
        {"", {}},
        {"a", {"a"}},
        {"a\r\n\r\nb\n", {"a", "", "b"}},
        {"板件\n", {"板件"}},
        {"\xef\xbb\xbf板件\n", {"板件"}},
        {"\xaa\x4f\xa5\xf3\n", {"板件"}}, // Traditional Chinese code page
    };
    for (const auto& [content, expected] : cases) {
        write("kivdat/list.txt", content);
        // The old entry shows that reading replaces the list, even with nothing, instead of adding
        // to it.
        QStringList lines = {"old"};
        EXPECT_TRUE(kiv_ReadStringFile("list.txt", lines));
        EXPECT_EQ(lines, expected) << content.toHex().toStdString();
    }
    QStringList lines = {"old"};
    EXPECT_FALSE(kiv_ReadStringFile("missing.txt", lines));
    EXPECT_TRUE(lines.isEmpty());
}

TEST_F(TextFiles, WritesWhereTheFileIsOrWhereNewOnesGo) {
    write("user/known.txt", "old\n");
    // The file is found in the user folder and is rewritten there. A name that is found nowhere
    // goes to kivdat, as the next case shows.
    EXPECT_TRUE(kiv_WriteStringFile("known.txt", {"new"}));
    EXPECT_EQ(read("user/known.txt"), "new\n");

    EXPECT_TRUE(kiv_WriteStringFile("unknown.txt", {"板件", ""}));
    EXPECT_EQ(read("kivdat/unknown.txt"), "板件\n\n");

    EXPECT_TRUE(kiv_WriteStringFile(path("there.txt"), {}));
    EXPECT_EQ(read("there.txt"), "");
    EXPECT_FALSE(kiv_WriteStringFile(path("no/such/folder.txt"), {"x"}));
}

// From a name in a drawing, say. A dialog takes none of them.
TEST_F(TextFiles, NoSignMakesAListLookDamaged) {
    const RecordFile list{.name = "list.txt"};
    write("kivdat/list.txt", "舊\n");
    // The replacement sign, the control character and the line break each become a space, since a
    // line break would split one entry into two when read again. The tab and the two Unicode
    // separators survive, so they must not end a line on reading.
    EXPECT_TRUE(list.write({"燈\uFFFD1\x01\t2", "兩\n行", "A\u2028B\u0085C"}));
    EXPECT_EQ(list.read(), QStringList({"燈 1 \t2", "兩 行", "A\u2028B\u0085C"}));
}

TEST_F(TextFiles, FieldsStandBetweenDelimiters) {
    QBuffer file;
    // Whatever stands before the first delimiter is skipped. An empty field gives false just as
    // the end of the data does, so false alone doesn't tell a caller that nothing follows. Of the
    // 200 letters 123 are kept, but the rest is consumed up to the closing delimiter.
    file.setData("x\"abc\" \"\" \"" + QByteArray(200, 'y') + "\" \"end\"");
    file.open(QIODevice::ReadOnly);
    QString field;
    EXPECT_TRUE(kiv_ReadString(file, field, '"'));
    EXPECT_EQ(field, "abc");
    EXPECT_FALSE(kiv_ReadString(file, field, '"'));
    EXPECT_EQ(field, "");
    EXPECT_TRUE(kiv_ReadString(file, field, '"'));
    EXPECT_EQ(field, QString(123, 'y'));
    EXPECT_TRUE(kiv_ReadString(file, field, '"')); // a field that was cut doesn't shift the next
    EXPECT_EQ(field, "end");
    EXPECT_FALSE(kiv_ReadString(file, field, '"'));
}

TEST_F(TextFiles, FieldsAreDecodedLikeOtherTexts) {
    const std::pair<QByteArray, QString> cases[] = {
        {"地櫃", "地櫃"},
        {"櫃", "櫃"},
        {"\xA6\x61\xC2\x64", "地櫃"},
        {"\xA6^\xA6\x61", "回地"}, // with a byte that looks like the delimiter
        {QByteArray("櫃").repeated(200), QString("櫃").repeated(123)}};
    for (const auto& [bytes, text] : cases) {
        QBuffer file;
        // A single 櫃 is three bytes in UTF-8, so a reader that simply took bytes in pairs would
        // swallow the closing delimiter with the third. In the double-byte case the first ^ after
        // \xA6 belongs to the character and must not end the field. The limit of 123 counts
        // characters, not bytes.
        file.setData('^' + bytes + "^^next^");
        file.open(QIODevice::ReadOnly);
        QString field;
        EXPECT_TRUE(kiv_ReadString(file, field, '^'));
        EXPECT_EQ(field, text);
        EXPECT_TRUE(kiv_ReadString(file, field, '^'));
        EXPECT_EQ(field, "next");
    }
}

TEST(Texts, NumbersAreRoundedOnTheirPrintedForm) {
    // 20.25, 0.125 and 100.5 are exact halves in binary and go away from zero, where rounding to
    // even would give 20.2, 0.12 and 100. Trailing zeros are dropped, a result of zero has no
    // minus sign, and no more than six decimals are written even when ten are asked for.
    const struct {
        double value;
        int decimals;
        const char* text;
    } cases[] = {{1.0, 2, "1"},
                 {0.96, 1, "1"},
                 {9.96, 1, "10"},
                 {1.5, 3, "1.5"},
                 {-1.26, 1, "-1.3"},
                 {-1.24, 1, "-1.2"},
                 {2.345, 2, "2.35"},
                 {0.125, 2, "0.13"},
                 {100.5, 0, "101"},
                 {100, 0, "100"},
                 {20.25, 1, "20.3"},
                 {-0.04, 1, "0"},
                 {1.23456789, 10, "1.234568"},
                 {0.0000001, 10, "0"}};
    for (const auto& [value, decimals, text] : cases)
        EXPECT_EQ(kiv_FtoS(value, decimals), text) << value << " with " << decimals;
}

TEST(Texts, NumbersAreReadAsFarAsTheyGo) {
    // Reading stops at the first character that can't belong to the number, so a comma ends it and
    // "1,5" is 1. A text that doesn't begin with a number gives 0.
    const std::pair<const char*, double> cases[] = {{"18", 18},  {" +2.5mm", 2.5}, {"-.5", -0.5}, {"", 0},
                                                    {"板18", 0}, {"1e2", 100},     {"nan", 0},    {"1,5", 1}};
    for (const auto& [text, number] : cases)
        EXPECT_EQ(leadingNumber(text), number) << text;
    EXPECT_EQ(leadingInteger("12.9"), 12);
    EXPECT_EQ(leadingInteger("x"), 0);
}

TEST(Texts, AreDivided) {
    // An empty part is kept at the start and in the middle but dropped at the end. The same list
    // serves every case, so each call has to clear it.
    const std::pair<const char*, QStringList> divided[] = {
        {"", {}},          {"  ", {}},        {"a,,b", {"a", "", "b"}},
        {",a", {"", "a"}}, {"key,", {"key"}}, {" a , b ", {"a", "b"}}};
    QStringList parts;
    for (const auto& [text, expected] : divided) {
        kiv_StringDivide(text, ',', parts);
        EXPECT_EQ(parts, expected) << text;
    }
    // Here a run of separators counts as one, and those at the start yield nothing. A blank
    // between two separators is still a part, which trimming leaves empty.
    const std::pair<const char*, QStringList> separated[] = {
        {"", {}}, {" a,b;,c ", {"a", "b", "c"}}, {",,a, ,", {"a", ""}}};
    for (const auto& [text, expected] : separated) {
        kiv_StringSepreate(text, ",;", parts);
        EXPECT_EQ(parts, expected) << text;
    }
}
