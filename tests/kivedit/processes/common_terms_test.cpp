/*
 * Checks how four lists of terms are stored in custom.txt and edited in the ProcessTerm dialog.
 * Each list is a line with its count followed by that many lines, in UTF-16 with the low byte
 * first. Line ends take three bytes, 0D 0A 00, because a 0D goes before every byte 0A, even one
 * inside a character.
 */
#include "kivedit/processes/common_terms.h"
#include "tests/support/test_root.h"

class CommonTerms : public Installed {
protected:
    static CustomTerms stored() {
        CustomTerms terms;
        ReadCustomTerms(terms);
        return terms;
    }
    // For texts whose characters hold no byte 0A.
    void writeLines(const QByteArray& ascii) const {
        QByteArray bytes;
        for (const char c : ascii)
            bytes += (c == '\n' ? QByteArray("\r\n") : QByteArray(1, c)) + '\0';
        write("kivdat/custom.txt", bytes);
    }
};

TEST_F(CommonTerms, BytesThatLookLikeLineEndsComeBack) {
    // 上 is 0A 4E, 級 is 1A 7D, and U+0A0D is a whole line end of 8-bit text.
    const CustomTerms terms = {{{"上級"}, {}, {"", "\u0a0d"}, {}}};
    // 上 is thus written as 0D 0A 4E. Reading must take the extra 0D out again and must not stop at
    // the 1A in 級, which ends a file in text mode.
    WriteCustomTerms(terms);
    EXPECT_EQ(read("kivdat/custom.txt").toHex(), "31000d0a00"
                                                 "0d0a4e1a7d0d0a00"
                                                 "30000d0a00"
                                                 "32000d0a00"
                                                 "0d0a00"
                                                 "0d0d0a0d0a00"
                                                 "30000d0a00");
    EXPECT_EQ(stored(), terms);
}

TEST_F(CommonTerms, CountsAreBelievedOnlyAsFarAsTheFileCouldHoldThem) {
    // A count of 3 with one line left is filled up with empty terms, but 2000000000 yields just
    // the two that exist. Negative counts and words give an empty list, and "1 term" counts as 1.
    // A carriage return ends a line together with the character after it, here a dot.
    const std::pair<QByteArray, CustomTerms> cases[] = {
        {"1\na\n3\nb\n", {{{"a"}, {"b", "", ""}}}},
        {"2000000000\na\nb\n", {{{"a", "b"}}}},
        {"-1\nx\n1 term\na", {{{}, {}, {"a"}}}},
        {"2\r.a\r.b\r.", {{{"a", "b"}}}},
        {"", {}},
    };
    for (const auto& [lines, terms] : cases) {
        writeLines(lines);
        EXPECT_EQ(stored(), terms) << lines.constData();
    }
}

TEST_F(CommonTerms, EachTabKeepsWhatWasDoneInIt) {
    WriteCustomTerms({{{"a", "b", "c"}, {"only"}}});
    // Deleting c leaves b in the text field, so adding gives a second b. Deleting and changing in
    // the emptied second list do nothing, and the text "only" is still there to be added to the
    // fourth.
    run("ProcessTerm\n[106] 朮語=c 刪除 增加 朮語=a 內容=\" x \" 修改 類別=工序名稱 刪除 刪除 修改 "
        "類別=工藝要求 增加 OK");
    const CustomTerms changed = {{{" x ", "b", "b"}, {}, {}, {"only"}}};
    EXPECT_EQ(stored(), changed);
    run("ProcessTerm\n[106] 刪除 Cancel");
    EXPECT_EQ(stored(), changed);
}

TEST_F(CommonTerms, AMissingFileIsNamedAndNotMade) {
    QFile::remove(path("kivdat/custom.txt"));
    // Reported once when reading and once when saving.
    EXPECT_EQ(run("ProcessTerm\n[106] 內容=a 增加 OK").count("找不到文件 custom.txt"), 2);
    EXPECT_EQ(read("kivdat/custom.txt"), "(no file)");
}

TEST_F(CommonTerms, AFileInAnotherEncodingIsKeptWhenItIsReplaced) {
    // The usual file is replaced without a backup; only the 8-bit file below is kept as one, byte
    // for byte.
    run("ProcessTerm\n[106] OK");
    EXPECT_EQ(read("kivdat/custom.txt.bak"), "(no file)");
    write("kivdat/custom.txt", "1\n側板\n0\n0\n0\n");
    run("ProcessTerm\n[106] OK");
    EXPECT_EQ(read("kivdat/custom.txt.bak"), "1\n側板\n0\n0\n0\n");
}
