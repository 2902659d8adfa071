/*
 * Drives the style list through its dialogs and compares the style file before and after.
 * setStyles writes the file, manage runs the command with scripted answers, and styles reads the
 * result, with bars for tabs both ways. The tests cover new and older lines, names that are taken
 * or hold a tab, and writing that fails.
 */
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

class StyleListTest : public Installed {
protected:
    const QString kFile = "kivdat/FsStyle.dat";

    // Lines are written here with bars for tabs.
    void setStyles(QByteArray lines) const { write(kFile, lines.replace('|', '\t')); }
    std::string styles() const { return read(kFile).replace('\t', '|').toStdString(); }
    static std::string manage(const QString& answers) { return run("FsStyleno\n" + answers).toStdString(); }
};

TEST_F(StyleListTest, ANewStyleBeginsWithTheSizesLastEdited) {
    // The stray line is no style and is gone after saving. The form stays open when 101 is
    // entered, so 6 goes into the same form. 12.25 is stored with one decimal as 12.3. The new
    // name loses its blanks, which also makes "619 " a name that is already taken.
    setStyles("常規系列|多單元同時設計|100|1|30|15|30|0|8|50|0\n"
              "stray\n"
              "619|單個單元設計|105|15|0|8|50|16|25|28|0|40|5|1|0\n");
    manage("[521] 1275:1 款式參數\n[537] 圓弧等分=101 OK 圓弧等分=6 連接件厚=12.25 加裝飾條=off OK\n"
           "[521] 1275=619 款式參數\n[516] 屏風厚=32 雙面板=on 側邊預留尺寸=10 OK\n"
           "[521] 增加\n[534] 1130=\" 薄型 \" OK\n"
           "[521] 增加\n[534] 1130=\"619 \" OK\n"
           "[521] OK");
    EXPECT_EQ(styles(), "常規系列|多單元同時設計|100|0|30|12.3|30|0|6|50|0\n"
                        "619|單個單元設計|105|15|0|8|32|16|25|28|1|40|5|1|10\n"
                        "薄型|多單元同時設計|105|15|0|8|32|16|25|28|1|40|5|1|10\n");
    EXPECT_THAT(manage("[521] 1275? Cancel"), HasSubstr("> 619"));
}

TEST_F(StyleListTest, AnOlderLineGetsNoOtherStylesAllowance) {
    setStyles("a|單個單元設計|105|15|0|8|50|16|25|28|0|40|5|1|10\n"
              "b|單個單元設計|90|15|0|8|50|16|25|28|0|40|5|1\n");
    // The line of b ends before its allowance. The form of a, with its 10, is opened first, so a
    // value left over from it would turn up in c, which takes its sizes from b.
    manage("[521] 1275:1 款式參數\n[516] Cancel\n[521] 1275=b!\n[534] 1130=c OK\n[521] OK");
    EXPECT_THAT(styles(), HasSubstr("\nc|單個單元設計|90|15|0|8|50|16|25|28|0|40|5|1|0\n"));
}

TEST_F(StyleListTest, ATabInAStoredNameIsABlank) {
    // The name itself holds a tab, so the line has one field too many; the sizes must still be
    // read from their own places.
    setStyles("a|b|單個單元設計|105|15|0|8|50|16|25|28|0|40|5|1|10\n");
    manage("[521] 1275:1 款式參數\n[516] 側邊預留尺寸=12 OK\n[521] OK");
    EXPECT_EQ(styles(), "a b|單個單元設計|105|15|0|8|50|16|25|28|0|40|5|1|12\n");
}

TEST_F(StyleListTest, BuiltInStylesAndTakenNamesStay) {
    const std::string shipped = styles();
    // The style added here is deleted again before OK, so the file has to come out as it was
    // shipped.
    const std::string printed = manage("[521] 1275:6! 增加\n[534] 1130=mine OK\n"
                                       "[521] 修改\n[534] 1130=3 OK\n" // begins "3.5"
                                       "[521] 1275? 1275=mine 刪除\n[message] yes\n[521] OK");
    EXPECT_THAT(printed, HasSubstr("> 3.5"));
    EXPECT_EQ(styles(), shipped);
}

TEST_F(StyleListTest, NothingIsWrittenOnCancelOrWithoutAFileAndAFailureIsTold) {
    const std::string shipped = styles();
    const QString add = "[521] 增加\n[534] 1130=mine OK\n";
    manage(add + "[521] Cancel");
    {
        const FullDisk full(10);
        // The failed OK leaves the dialog open, which is why Cancel must follow. The full disk
        // lasts to the end of the block, before the file is read again.
        EXPECT_THAT(manage(add + "[521] OK Cancel"), HasSubstr("無法生成文件"));
    }
    EXPECT_EQ(styles(), shipped);

    QFile::remove(path(kFile));
    EXPECT_THAT(manage(add + "[521] OK"), HasSubstr("找不到文件"));
    EXPECT_FALSE(QFile::exists(path(kFile)));
}

TEST_F(StyleListTest, AStyleCanBeChosenFromAFileThatCannotBeTidied) {
    // The note is no style line, so tidying would rewrite the file. On a full disk that has to
    // fail in silence, as the user only wants to choose a style.
    const std::string withNote = styles() + "a note\n";
    setStyles(withNote.c_str());
    {
        const FullDisk full(10);
        EXPECT_THAT(run("FoldScr2\n[521] 1275=619 OK\n<esc>").toStdString(),
                    testing::Not(HasSubstr("無法生成文件")));
    }
    EXPECT_EQ(styles(), withNote);
}

} // namespace
