/*
 * Checks the list of boards typed without a drawing: its file, through readBoardFile and
 * writeBoardFile, and the ReportNoDwg dialog with the reports made from it. The dialog tests run a
 * script that fills or opens a list and edits it, then look at the printed text and at the board
 * names in the files. The dialog carries its list from one run to the next in
 * user/CReportNoDwgDlg.tdd, so a test that needs an empty start removes that file.
 */
#include "kivedit/reports/typed_boards/board_file.h"

#include "platform/editor/archive.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

#include <gmock/gmock.h>

// The scripts count rows from 1, so 板件:1,2 means both boards of two, and a board added to them is
// row 3. The member file has to stand before opening, which is built from it, as members are
// initialised in the order of declaration.
struct Generator : Installed {
    const QString file = path("boards.dat");
    const TypedBoards two = {{{{{}, {chipboard()}, {tape(0, 1)}}, "側板", "A1"}, 700.25, 500, 18, 3},
                             {{{{}, {fibreboard()}, {}}, "背板", "A2"}, 700, 600, 3, 1}};
    const QString opening = "ReportNoDwg\n[166] 打開\n[file] " + file + '\n';
    const QString adding = "[166] 增加\n[167] 名稱=新 OK\n";

    // The state that readBoardFile returns is ignored, so a damaged file gives the names that
    // could still be read.
    static QString namesIn(const QString& file) {
        TypedBoards boards;
        readBoardFile(file, boards);
        QStringList names;
        for (const VirtualBd& board : boards)
            names << board.name;
        return names.join(' ');
    }

    // The type of each argument settles which bytes are written, so a whole number meant as a
    // double must be spelt 400.0 and a text must be a QString.
    static QByteArray bytes(auto... values) {
        Archive archive;
        archive(values...);
        return archive.content();
    }
};

TEST_F(Generator, TheFileHasTheLayoutOfOlderReleases) {
    using S = QString;
    const QByteArray boards =
        bytes(1, 1, 1, S("門"), S("D"), 700.25, 400.0, 18.0) +
        bytes(1, S("g"), S("n"), S("c"), S("面材"), S("0.5"), 1.2, 58.0, S("r"), 1.0, 2.0, 3.0, 4.0) +
        bytes(1, S("G"), S("N"), S("C"), S("封邊帶"), S("2"), 1.1, 2.2, S("R"), 1, 3, 0, 1.5, 1, 22.0, 5.0,
              6.0) +
        bytes(7);
    // The hex escape ends before R, which is no hex digit; 0x14 is 20, the length of the heading.
    // Reading accepts the heading in other letter case, while writing puts it as a QString with
    // its own capitals.
    write("boards.dat", "\x14REPORTNODWG datafile" + boards); // as an 8-bit text
    TypedBoards list;
    ASSERT_EQ(readBoardFile(file, list), BoardFileState::Read);
    const tagBoardMat& layer = list.at(0).boardMats.at(0);
    const tagEdgeMat& band = list[0].edgeMats.at(0);
    EXPECT_EQ(std::tuple(list[0].length, list[0].width, list[0].quantity), std::tuple(700.25, 400, 7));
    EXPECT_EQ(std::tuple(layer.name, layer.m_type, layer.factor, layer.price, layer.allowance[3]),
              std::tuple(S("n"), S("面材"), 1.2, 58, 4));
    // The band is 1.5 thick, not the 2 of its material text, and its height is the 18 passed in,
    // not the stored 22.
    EXPECT_EQ(
        std::tuple(band.from, band.to, band.thicknessOfBand(), band.heightOfBand(18), band.endAllowance),
        std::tuple(1, 3, 1.5, 18, 6));
    ASSERT_TRUE(writeBoardFile(file, list));
    EXPECT_EQ(read("boards.dat"), bytes(S("ReportNoDwg DataFile")) + boards);
}

TEST_F(Generator, BoardsThatGetTheMaterialOfAnotherAreNamed) {
    writeBoardFile(file, two);
    // The back is 3 thick and gets the material of the side, which is 18. The second round finds
    // both boards alike, so each message still appears only once.
    const QString assigning = "[166] 1054:1,2 1236\n[152] 1194=off Next\n[153] Finish\n";
    const QString printed = run(opening + assigning + assigning + "[166] Cancel\n[message?] yes");
    EXPECT_EQ(printed.count("背板: 材料加起來厚 18，板厚 3。"), 1) << printed.toStdString();
    EXPECT_EQ(printed.count("現在都換成一樣的了"), 1) << printed.toStdString(); // then they are alike
}

TEST_F(Generator, AFileThatWasNotReadWholeIsNeverSavedOver) {
    writeBoardFile(file, two);
    const QByteArray whole = read("boards.dat");
    // The four bytes from 48 on hold the count of boards. With 2000000000 the data runs out after
    // two boards; with 1 the second board is left over, which counts as damage too.
    const auto withCount = [&](int count) { return QByteArray(whole).replace(48, 4, bytes(count)); };
    const struct {
        QByteArray content;
        QString message, saved;
    } cases[] = {
        {"Dear Sir", "文件格式不對!", "新"},
        {whole.chopped(9), "文件已損壞", "側板 新"},
        {withCount(2000000000), "文件已損壞", "側板 背板 新"},
        {withCount(1), "文件已損壞", "側板 新"},
        {whole.chopped(4) + bytes(2000000000), "文件已損壞", "側板 新"}, // a quantity
    };
    for (const auto& [content, message, saved] : cases) {
        // The list kept from the round before would otherwise come up again, and an old new.dat
        // could pass for the one of this round.
        QFile::remove(path("user/CReportNoDwgDlg.tdd"));
        QFile::remove(path("new.dat"));
        write("boards.dat", content);
        // OK asks for a file here instead of saving to the opened one. Giving the old name and
        // answering yes still does not overwrite it, and the next answer has to name another file.
        const QString printed =
            run(opening + adding + "[166] OK\n[file] " + file + "\n[message] yes\n[file] " + path("new"));
        EXPECT_TRUE(printed.contains(message)) << printed.toStdString();
        EXPECT_EQ(read("boards.dat"), content);
        EXPECT_EQ(namesIn(path("new.dat")).toStdString(), saved.toStdString());
    }
}

TEST_F(Generator, AFailedSaveIsSaidAndKeepsTheListOpenAndTheBillIsMadeAllTheSame) {
    writeBoardFile(file, two);
    const FullDisk disk(200);
    const QString printed =
        run(opening + adding + "[166] OK\n[166] 零件明細表\n[169] OK\n[617] OK\n<esc>\n[166] 板件? Cancel");
    // Once for OK and once for the bill, which tries to save before it is made.
    EXPECT_EQ(printed.count("無法生成文件 " + file), 2);
    EXPECT_TRUE(printed.contains("3 | 新")) << printed.toStdString();
    EXPECT_EQ(namesIn(file), "側板 背板");
}

TEST_F(Generator, TheBillLeavesTheListAsItWasAlsoWhenItIsNotSaved) {
    writeBoardFile(file, two);
    // The missing nine bytes cost the second board, so 側板 and 新 are left and 新 is row 2, before
    // the bill and after it.
    write("boards.dat", read("boards.dat").chopped(9));
    const QString printed = run(
        opening + adding + "[166] 零件明細表\n[169] OK\n[file] cancel\n[617] OK\n<esc>\n[166] 板件? Cancel");
    EXPECT_TRUE(printed.contains("2 | 新")) << printed.toStdString();
}

TEST_F(Generator, ANewListStaysOpenUntilItIsSavedOrGivenUp) {
    const QString printed =
        run("ReportNoDwg\n" + adding + "[166] OK\n[file] cancel\n[166] 板件? OK\n[file] " + file);
    EXPECT_TRUE(printed.contains("1 | 新")) << printed.toStdString();
    EXPECT_EQ(namesIn(file), "新");
    QFile::remove(path("user/CReportNoDwgDlg.tdd"));
    run("ReportNoDwg\n[166] OK\n[file] cancel"); // an empty one
}

TEST_F(Generator, TypedBoardsAreLeftOnlyAfterAQuestion) {
    // The answer no keeps the dialog and its board. Once 另存為 has saved the list, the last Cancel
    // asks nothing more.
    for (const QString leave : {"Cancel", "Close", "打開"}) {
        QFile::remove(file);
        run("ReportNoDwg\n" + adding + "[166] " + leave + "\n[message] no\n[166] 另存為\n[file] " + file +
            "\n[166] Cancel");
        EXPECT_EQ(namesIn(file), "新") << leave.toStdString();
    }
}

TEST_F(Generator, TheNextOrderLeavesTheFileOfTheLastOneAsItWas) {
    writeBoardFile(file, two);
    const QString one = "[166] 刪除\n[message] yes\n", all = "[166] 清空\n[message] yes\n";
    const QString both = "[166] 板件:1,2 刪除\n[message] yes\n";
    // In each case neither board of the opened file is left when 新 is saved, whether they were
    // deleted before or after it was typed. The list then counts as a new order, so saving asks
    // for a name and gets next.dat.
    const struct {
        QString typed, saved;
    } cases[] = {
        {all + adding, "OK\n"},
        {both + adding, "保存\n"},
        {"[166] 板件:1\n" + one + "[166] 板件:1\n" + one + adding, "OK\n"},
        {all + adding, "零件明細表\n[169] OK\n"},
        {all + "[166] 增加\n[167] 名稱=誤 OK\n" + one + adding, "OK\n"},
        {adding + both, "OK\n"},
        {adding + "[166] 板件:1\n" + one + "[166] 板件:1\n" + one, "保存\n"},
    };
    for (const auto& [typed, saved] : cases) {
        SCOPED_TRACE((typed + saved).toStdString());
        run(opening + typed + "[166] " + saved + "[file] " + path("next"));
        EXPECT_EQ(namesIn(file), "側板 背板");
        EXPECT_EQ(namesIn(path("next.dat")), "新");
        QFile::remove(path("next.dat"));
    }
    // Who types nothing after it finds the last order again.
    run(opening + "[166] OK");
    // OK has just made boards.dat the last order. Emptied and left without a new board, the list
    // comes back whole, with 背板 as row 2.
    EXPECT_THAT(run("ReportNoDwg\n" + all + "[166] Cancel\nReportNoDwg\n[166] 板件? Cancel").toStdString(),
                testing::HasSubstr("2 | 背板"));
    // Nor does a board that was changed make another order of the list.
    run(opening + adding + "[166] 板件:2 修改\n[167] 名稱=改 OK\n[166] 板件:1\n" + one + "[166] OK");
    // 背板 was renamed and 側板 deleted, but the renamed board still counts as one of the file, so OK
    // saves there without asking for a name.
    EXPECT_EQ(namesIn(file), "改 新");
}

TEST_F(Generator, EmptyingTheListTellsWhenItsChangesAreInNoFile) {
    writeBoardFile(file, two);
    const QString emptying = "[166] 清空\n[message] no\n[166] Cancel";
    EXPECT_FALSE(run(opening + emptying).contains("還沒有保存"));
    EXPECT_TRUE(run(opening + adding + emptying).contains("還沒有保存。\n是否真要刪除?"));
}

TEST_F(Generator, NoReportLeavesItsBoardsInTheDrawingOrInItsFile) {
    writeBoardFile(file, two);
    for (const char* report :
         {"零件明細表\n[169] 輸出到Excel=on OK\n[617] OK\n<esc>", "投料明細表\n[169] OK",
          "原材料統計表\n[169] OK\n[CMatAssignPaintGlueDlg] OK\n[617] OK", "工藝流程表\n[724] OK"}) {
        SCOPED_TRACE(report);
        run("NEW\nLINE\n0,0\n1,0\n<enter>");
        // Counted after NEW, because the reports must bring the number back to this one and not to
        // zero.
        const size_t blocks = AcDbDatabase::working().blocks().size();
        run(opening + "[166] " + report + "\n[file] " + path("report.xlsx") + "\n[file] " +
            path("saved.dxf") + "\n[166] Cancel");
        EXPECT_TRUE(partOfWorkbook(path("report.xlsx")).contains("&amp;Lboards&amp;R")) << "its pages' head";
        // The removal succeeds only if this round made the file, and keeps it from passing for
        // that of the next report.
        EXPECT_TRUE(QFile::remove(path("report.xlsx")));
        const auto saved = AcDbDatabase::read(path("saved.dxf"));
        ASSERT_TRUE(saved && QFile::remove(path("saved.dxf")));
        // The drawing saved during the run is checked as well, since it could hold boards that are
        // gone again from the open one.
        for (const AcDbDatabase* drawing : {saved.get(), &AcDbDatabase::working()}) {
            EXPECT_EQ(drawing->entities().size(), 1);
            EXPECT_EQ(drawing->blocks().size(), blocks);
            EXPECT_TRUE(drawing->groups().empty() && drawing->findLayer("Board").isNull());
        }
    }
}

TEST_F(Generator, ADrawingThatWasSavedNeedsNoSavingAfterAReport) {
    writeBoardFile(file, two);
    // The coordinate system is set before the drawing is saved, so the report starts from an
    // unmodified drawing whose system is not the world's.
    run("UCS\n3\n5,6,7\n@0,1\n@0,0,1\nSAVEAS\n" + path("saved.dxf"));
    run(opening + "[166] 投料明細表\n[169] OK\n[file] cancel\n[166] OK");
    // Shows that the report was really made although its file prompt was cancelled.
    EXPECT_TRUE(read("drive_c/MatList.dat").contains("側板"));
    EXPECT_FALSE(AcDbDatabase::working().isModified());
}
