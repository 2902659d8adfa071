// Two windows keep the same list. What one has saved while the other was at it isn't lost.

#include "kivadd/shell/list_merge.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <QProcess>

namespace {

// A list of words: the first letter is the key, the rest the content.
std::vector<ListEntry> entries(const QString& words) {
    // The word a2 becomes key a with content 2, so a1 and a2 are two states of the same entry.
    std::vector<ListEntry> list;
    for (const QString& word : words.split(' ', Qt::SkipEmptyParts))
        list.push_back({word.left(1), word.mid(1).toUtf8()});
    return list;
}

class MergedList : public TestRoot {};

TEST_F(MergedList, EachKeepsWhatHeHasChanged) {
    // The order of my list wins, and entries new in theirs follow their neighbour: with mine c1 a1
    // b1 and theirs a1 b2 c1 d1, d1 comes behind c1 and the changed b2 is taken over, giving c1 d1
    // a1 b2. A question is due when both sides changed an entry differently, or one changed what
    // the other deleted. Yes keeps my state, no takes theirs.
    const struct {
        const char *atStart, *mine, *theirs, *merged, *answer = "";
    } cases[] = {
        {"a1 b1 c1", "a2 b1 c1", "a1 b1 c1", "a2 b1 c1"},
        {"a1 b1 c1", "a1 b1 c1", "a1 b2", "a1 b2"},
        {"a1 b1 c1", "a2 b1 c1", "a1 b1 c2", "a2 b1 c2"},
        {"a1 b1 c1", "b1 c1", "a1 b1", "b1"},
        {"a1 b1", "a1 x1 b1", "a1 b1 y1", "a1 x1 b1 y1"},
        {"a1 b1 c1", "c1 a1 b1", "a1 b2 c1 d1", "c1 d1 a1 b2"},
        {"a1 b1", "a2 b1", "a2 b1 c1", "a2 b1 c1"},
        {"a1 a2 b1", "a1 a3 b1", "a1 a2 b1 c1", "a1 a3 b1 c1"},
        {"", "a1", "b1", "a1 b1"},
        {"a1 b1", "a2 b1", "a3 b1", "a2 b1", "[message] yes"},
        {"a1 b1", "a2 b1", "a3 b1", "a3 b1", "[message] no"},
        {"a1 b1", "a2 b1", "b1", "a2 b1", "[message] yes"},
        {"a1 b1", "b1", "a2 b1", "a2 b1", "[message] no"},
    };
    for (const auto& c : cases) {
        QStringList merged;
        const std::vector<ListEntry> mine = entries(c.mine), theirs = entries(c.theirs);
        const QString said = withAnswers(c.answer, [&] {
            for (const size_t place : mergedPlaces(entries(c.atStart), mine, theirs)) {
                // The places count through my list and then on through theirs: with three entries
                // of mine, place 4 is the second of theirs.
                const ListEntry& entry = place < mine.size() ? mine[place] : theirs[place - mine.size()];
                merged << entry.key + entry.content;
            }
        });
        EXPECT_EQ(merged.join(' ').toStdString(), c.merged)
            << c.atStart << " | " << c.mine << " | " << c.theirs;
        // The question must come in the cases that bring an answer and stay away in all others, so
        // a needless question fails too.
        EXPECT_EQ(said.contains("另一個視窗"), *c.answer != 0) << said.toStdString();
    }
}

// Answers a command's dialogs. The other window saves just before the last answer.
class SlowUser : public DialogDriver {
public:
    SlowUser(const QStringList& lines, std::function<void()> otherSaves)
        : lines(lines), otherSaves(std::move(otherSaves)) {
        // The former driver is already stored in its member by now, because members are
        // initialized before the constructor's body runs. The destructor puts it back.
        setDialogDriver(this);
    }
    ~SlowUser() override { setDialogDriver(before); }

    std::optional<QString> nextAnswer() override {
        // One line left means that the final OK is due. The command has by then read the old file
        // and is about to write, so the other window's save falls exactly in between. As the line
        // is taken right after, this happens once.
        if (lines.size() == 1)
            otherSaves();
        return lines.isEmpty() ? std::nullopt : std::optional(lines.takeFirst());
    }
    void tell(const QString& text) override { EXPECT_FALSE(text.contains("窗口")) << text.toStdString(); }
    void fail(const QString& reason) override { ADD_FAILURE() << reason.toStdString(); }

private:
    DialogDriver* const before = dialogDriver();
    QStringList lines;
    std::function<void()> otherSaves;
};

struct SharedList {
    QString file, command, answers; // with % for what is entered and @ for the file's path
    // The two must differ, or both windows would make the same change and there would be nothing
    // to join.
    QString one = "甲", other = "乙";
};

// Each row ends with the OK that saves, because SlowUser lets the other window save before the
// last line. Some rows delete an entry instead of adding one, and for those the named entries have
// to be in the list from the beginning. Two rows share GlueUnit.dat, one changing an amount and
// the other the unit of a type.
const SharedList kSharedLists[] = {
    {"material.pri", "MatPrice", "[530] 入庫\n[535] 名稱=% 代號=% 類型=膠合板 厚度(mm)=18 OK\n[530] OK"},
    {"CurMat.lib", "CurrentMat", "[626] 材料=% 刪除\n[message] yes\n[626] OK", "聚氨酯底漆", "聚氨酯面漆"},
    {"ToBuyPrt.lib", "ToBuyPartsLib", "[616] 入庫\n[618] 名稱=% 代號=% OK\n[616] OK"},
    {"ProcMode.Dat", "ProcessMode",
     "[724] 方案管理\n[741] 新方案\n[工藝編制方案] 方案=% OK\n[741] OK\n"
     "[724] 增加工序\n[一道工序的數據] 工序號=1 工序名稱=選 OK\n[724] OK"},
    {"custom.txt", "ProcessTerm", "[106] 內容=% 增加\n[106] OK"},
    {"DetailDef.txt", "DetailDef", "[142] 增加\n[參數設置] 項目=% 寬度=30 OK\n[142] OK"},
    {"formtitle1.dat", "ExcelFormDef", "[1607] 報表名稱=% 標題=序號 刪除\n[message] yes\n[1607] OK",
     "工藝流程表", "投料明細表"},
    {"FsStyle.dat", "FsStyleno", "[521] 增加\n[534] 款式=% OK\n[521] OK", "8.8", "9.9"},
    {"FsColoum.dat", "FsStyCol", "[542] 屏風款式=0.7 增加\n[543] 柱樣式=% 圖形文件=a.dwg OK\n[542] OK",
     "T形柱", "星形柱"},
    {"TV_Product.dat", "CabAsseDlg", "[182] 增加\n[183] 型號=% 名稱=拉手 OK\n[182] OK"},
    {"BiasDef1.dat", "BiasDef", "[1601] +\n[布置方案] 方案=% OK\n[1601] OK"},
    {"ParamUnitLib.dat", "ParamUnit", "[605] 復制\n[復制參數化部件] 新名稱=% OK\n[605] OK"},
    {"GlueUnit.dat", "PaintGlueUnit", "[678] 材料:% 克數\n[CPartNoDlg] 克數=12345 OK\n[678] OK", "1", "2"},
    {"GlueUnit.dat", "PaintGlueUnit", "[678] 類型=% 單位=元/克 OK", "油漆", "膠水"},
    {"boards.dat", "ReportNoDwg", "[166] 打開\n[file] @\n[166] 增加\n[167] 名稱=% OK\n[166] OK"},
    {"areas.txt", "CreateQuoReport1",
     "[388] 瀏覽\n[file] @\n[388] 樓層=1F 區域=% OK\n[135] 選擇\n[539] 產品類型=配件 產品:1 OK\n"
     "[產品數量] 數量=2 OK\n[135] OK"},
};

class TwoWindows : public Installed {
protected:
    void work(const SharedList& list, const QString& entered, const std::function<void()>& otherSaves) const {
        withAnswers({}, [&] {
            // The entered text goes in before the path, so a percent sign in the path would stay
            // as it is.
            const QString answers =
                QString(list.answers).replace('%', entered).replace('@', path("kivdat/" + list.file));
            const SlowUser user(answers.split('\n'), otherSaves);
            acedCommand(list.command);
        });
    }
};

TEST_F(TwoWindows, LoseNothingOfTheSameList) {
    // The last two rows open their files by path, so both files are prepared here: this one by
    // hand, the other by the program itself.
    write("kivdat/areas.txt", "QuotationData Version=1\r\n");
    run("ReportNoDwg\n[166] 增加\n[167] 名稱=前 OK\n[166] OK\n[file] " + path("kivdat/boards.dat"));
    for (const SharedList& list : kSharedLists) {
        SCOPED_TRACE(list.file.toStdString());
        const QString file = "kivdat/" + list.file;
        const QByteArray atStart = read(file);
        work(list, list.one, [] {});
        const QByteArray withOne = read(file);
        write(file, atStart);
        work(list, list.other, [] {});
        const QByteArray withOther = read(file);
        // Each change is first made alone on the same starting file. Equal results would mean that
        // the answers had no effect or the same one, and the comparison below would prove nothing.
        ASSERT_TRUE(withOne != withOther);

        write(file, atStart);
        // Writing the finished file of the other window stands in for its save while this command
        // is still open.
        work(list, list.one, [&] { write(file, withOther); });
        const QByteArray joined = read(file);
        EXPECT_TRUE(joined != withOne && joined != withOther);
        // Both changes are in the file once: a start of 100 bytes that grows to 110 in one window
        // and to 120 in the other must end at 130. The sum also holds for deletions, where the
        // differences are negative.
        EXPECT_EQ(joined.size(), withOne.size() + withOther.size() - atStart.size());
        // A later row with the same file must not find the entries of this one.
        write(file, atStart);
    }
}

// The very first start, several times at the same moment, and each adds a material.
TEST_F(MergedList, ProgramsThatStartAndSaveTogetherAllSucceed) {
    for (int round = 0; round < 3; ++round) {
        const QString root = path(QString("root%1").arg(round));
        std::vector<std::unique_ptr<QProcess>> programs;
        // All four are started and given their commands before the first is waited for, so that
        // their starts and saves can overlap.
        for (const QString name : {"甲", "乙", "丙", "丁"}) {
            QProcess& program = *programs.emplace_back(std::make_unique<QProcess>());
            // Errors land in the same text as the normal output, so the exact comparison below
            // catches them too.
            program.setProcessChannelMode(QProcess::MergedChannels);
            program.start(programFile(), {"--root", root, "--script", "-"});
            program.write(
                QString("MatPrice\n[530] 入庫\n[535] 名稱=%1 代號=%1 類型=膠合板 厚度(mm)=18 OK\n[530] OK\n")
                    .arg(name)
                    .toUtf8());
            // The commands come through standard input, and closing it tells the program that no
            // more will follow.
            program.closeWriteChannel();
        }
        for (const auto& program : programs) {
            ASSERT_TRUE(program->waitForFinished(60'000));
            // The whole output is compared, so even a harmless warning or a question about the
            // other programs' changes fails the test.
            EXPECT_EQ(QString(program->readAll()).toStdString(),
                      "五金件庫管理程序加載成功!\n命令: MatPrice\n");
        }
        // A save that overwrote another program's would leave its name missing here.
        for (const char* name : {"甲", "乙", "丙", "丁"})
            EXPECT_TRUE(read(QString("root%1/kivdat/material.pri").arg(round)).contains(name)) << name;
    }
}

} // namespace
