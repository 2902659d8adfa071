// Every data file, damaged in every way: the commands that need it name it, and no save costs what it held.

#include "kivadd/shell/messages.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <QRandomGenerator>
#include <QRegularExpression>

namespace {

// One way of spoiling a file: make gets the sound content and returns what is to stand in its
// place. An empty array leaves an empty file, which is not the same as no file.
struct Damage {
    QString name;
    std::optional<QByteArray> (*make)(const QByteArray& sound); // none: the file is gone
};

// The fixed seed gives the same bytes on every run, so a failure can be repeated.
QByteArray rubbish() {
    QByteArray bytes(4000, '\0');
    QRandomGenerator numbers(5);
    std::ranges::generate(bytes, [&] { return char(numbers.bounded(256)); });
    return bytes;
}

// The first two leave nothing that could be lost. Of the others, two keep the sound first half,
// one is noise throughout, and the letter is readable text that holds no records.
const Damage kDamages[] = {
    {"missing", [](const QByteArray&) { return std::optional<QByteArray>(); }},
    {"empty", [](const QByteArray&) { return std::optional(QByteArray()); }},
    {"cut", [](const QByteArray& sound) { return std::optional(sound.left(sound.size() / 2)); }},
    {"rubbish", [](const QByteArray&) { return std::optional(rubbish()); }},
    {"half rubbish",
     [](const QByteArray& sound) { return std::optional(sound.left(sound.size() / 2) + rubbish()); }},
    {"letter", [](const QByteArray&) { return std::optional(QByteArray("親愛的先生:\n你好!\n再見!\n")); }},
};

// harmless names the damages after which the program may stay silent about the file; a row without
// any demands a message for each of them. A file read at the start needs a restart before its
// damage can show, and its commands may then be empty.
struct DataFile {
    QString name;
    QString commands;     // show what it holds, and save a change
    QStringList harmless; // damages that leave a file as the program or the user might make it
    bool isReadAtStart = false;
};

// A text that was cut may end with a whole record.
const DataFile kDataFiles[] = {
    {"material.pri", "MatPrice\n[530] 庫名管理\n[622] 新建庫\n[原材料庫名] 庫名=新 OK\n[622] OK\n[530] 入庫\n"
                     "[535] 名稱=板 代號=Q1 類型=膠合板 厚度(mm)=18 OK\n[530] OK"},
    {"CurMat.lib", "CurrentMat\n[626] 從原材料庫中選擇\n[530] 材料:1 OK\n[626] OK"},
    {"GlueUnit.dat", "PaintGlueUnit\n[678] 單位=#2 OK"},
    {"PGlueSet.dat",
     "GeneralBd\n[162] OK\n0,0\nBoardMat\n$-1\n<enter>\n[152] 增加\n[154] 1060=纖維板 1141:7 OK\n[152] Next\n"
     "[153] Finish\nPriceList\n$-1\n<enter>\n[621] OK\n[617] OK\n[file] cancel"},
    {"ToBuyPrt.lib", "ToBuyPartsLib\n[616] 類型管理\n[619] 增加\n[外購件類型] 類型=燈 OK\n[619] OK\n"
                     "[616] 入庫\n[618] 名稱=燈 代號=L1 OK\n[616] OK"},
    {"ProcMode.Dat",
     "ProcessMode\n[724] 方案管理\n[741] 新方案\n[工藝編制方案] 方案=新 OK\n[741] OK\n"
     "[724] 增加工序\n[一道工序的數據] 工序號=1 工序名稱=選 OK\n[724] OK",
     {"cut"}},
    {"custom.txt", "ProcessTerm\n[106] 內容=新 增加 OK"},
    {"DetailDef.txt", "DetailDef\n[142] 增加\n[參數設置] 項目=備注 寬度=30 OK\n[142] OK", {"cut"}},
    {"formtitle1.dat", "ExcelFormDef\n[1607] 標題=零件名稱 刪除\n[message] yes\n[1607] OK", {"cut"}},
    {"RrMat.txt", "RrMat\n[565] 增加新圖層\n[180] 1136=Frame OK\n[565] OK\n[message] yes", {"cut", "letter"}},
    {"PartName.txt",
     "GeneralBd\n[162] 1505\n[679] 1001\n[245] 1010\n[零件名稱] 1136=新 OK\n[245] OK",
     {"cut", "letter"}},
    {"FsStyle.dat", "FsStyleno\n[521] 增加\n[534] 款式=9.9 OK\n[521] OK", {"cut"}},
    {"FsColoum.dat", "FsStyCol\n[542] 屏風款式=0.7 增加\n[543] 柱樣式=T形柱 OK\n[542] OK", {"cut"}},
    {"TV_Product.dat", "CabAsseDlg\n[182] 增加\n[183] 型號=Z1 名稱=拉手 OK\n[182] OK"},
    {"KitDesign.dat", "DelCab\n[114] OK", {"empty", "cut"}},
    {"BiasDef1.dat", "BiasDef\n[1601] +\n[布置方案] 方案=新 OK\n[1601] OK", {"empty"}},
    {"KivBackUp.txt", "BackUp\n[1599] Cancel", {"cut"}},
    {"ParamUnitLib.dat", "ParamUnit\n[605] OK", {"empty"}, true},
    {"KivParaSet.dat", "SetPara\n[系統參數設定] Dwg2d=on OK", {"missing", "empty", "cut"}, true},
    {"hardwarev482.mdb", "HWLIB\n[129] Close", {"missing"}, true},
    {"Quotation.mdb", "QuoDataLib\n[539] OK", {}, true},
    {"UserArx.dat", "", {"cut", "letter"}, true},
};

// Works on an installed copy, whose files the tests may overwrite, and runs the commands of one
// data file at a time.
class DataFiles : public Installed {
protected:
    static QString use(const DataFile& file) {
        // What the restart prints is part of the result, because a file read at the start may be
        // named there and not by the commands.
        QString printed = file.isReadAtStart ? restart() : QString();
        QTextStream out(&printed);
        QString commands = file.commands;
        QTextStream script(&commands);
        // The false lets the script end with answers unused.
        runScript(script, out, false); // a file that is refused leaves answers over
        return printed;
    }

    // Looks through every file whose name begins with that of the data file, so a copy under a
    // longer name counts as well. The content may stand anywhere inside it.
    bool isKept(const QString& name, const QByteArray& content) const {
        const QStringList copies = QDir(path("kivdat")).entryList({name + '*'}, QDir::Files);
        return std::ranges::any_of(copies,
                                   [&](auto& copy) { return read("kivdat/" + copy).contains(content); });
    }
};

TEST_F(DataFiles, ADamagedOneIsNamedAndKept) {
    for (const DataFile& file : kDataFiles) {
        const QString place = "kivdat/" + file.name;
        // Read before any damage is done. Each damage starts from this content, and it is written
        // back before the next file's turn.
        const QByteArray sound = read(place);
        for (const Damage& damage : kDamages) {
            const std::optional<QByteArray> damaged = damage.make(sound);
            // Removed in every case, so that for a missing file nothing is written afterwards.
            QFile::remove(path(place));
            if (damaged)
                write(place, *damaged);
            const QString printed = use(file);
            SCOPED_TRACE((file.name + ", " + damage.name + ":\n" + printed).toStdString());
            const bool isNamed = printed.contains(file.name);
            // Silence is accepted only for a damage that the row lists as harmless.
            EXPECT_TRUE(isNamed || file.harmless.contains(damage.name));
            // If the file was named, its damaged content must still be found on disk, even though
            // the commands have saved a change since. Missing and empty files had nothing to keep.
            EXPECT_TRUE(!isNamed || !damaged || damaged->isEmpty() || isKept(file.name, *damaged));
        }
        QFile::remove(path(place));
        write(place, sound);
    }
}

// The drawing is a stranger's, and so is what lies beside it.
class StrangersFolder : public DataFiles {
protected:
    // Saves the drawing into a folder of its own and makes that the current directory, so that a
    // relative file name would lead there.
    StrangersFolder() {
        QDir(path("")).mkpath("order");
        run("SAVEAS\n" + path("order/order.dxf"));
        QDir::setCurrent(path("order"));
    }
    ~StrangersFolder() override { QDir::setCurrent(usualFolder); }

    QStringList filesBeside() const { return QDir(path("order")).entryList(QDir::Files); }

private:
    // Initialised before the constructor's body changes the directory, so the destructor can
    // return to the folder that was current before.
    const QString usualFolder = QDir::currentPath();
};

TEST_F(StrangersFolder, NoDataFileIsTakenFromIt) {
    const QByteArray letter = "親愛的先生:\n你好!\n再見!\n";
    for (const DataFile& file : kDataFiles) {
        SCOPED_TRACE(file.name.toStdString());
        const QByteArray sound = read("kivdat/" + file.name);
        // Runs the file's commands and returns both what was printed and what was saved, then
        // restores the sound content so that each run starts from the same state.
        const auto work = [&] {
            // These names differ from run to run and would spoil the comparison of the printed
            // texts.
            static const QRegularExpression randomName("[A-Za-z]{6}\\.xlsx");
            const QString printed = use(file).remove(randomName);
            const QByteArray changed = read("kivdat/" + file.name);
            write("kivdat/" + file.name, sound);
            return std::pair(printed.toStdString(), changed.toStdString());
        };
        work(); // the dialogs remember what was typed
        // The result without a file of that name beside the drawing. With the letter there, the
        // output and the saved file have to be exactly the same, and the letter itself must stay
        // untouched.
        const auto alone = work();
        write("order/" + file.name, letter);
        EXPECT_EQ(work(), alone);
        EXPECT_EQ(read("order/" + file.name), letter);
    }
    // The drawing and one letter for each data file: the commands have left nothing else there.
    EXPECT_EQ(filesBeside().size(), 1 + std::ssize(kDataFiles));
}

TEST_F(StrangersFolder, NoTemplateCommandOrOlderLibraryIsTakenFromIt) {
    const QStringList templates = {"detail.xls",  "detail_Inch.xls", "pmq.xls",
                                   "matlist.xls", "process.xls",     "quoto.xls",
                                   "cabinet.xls", "cl_matlist.xls",  "quoto_vtrl.xls"};
    // Places a file under each name that the program might look for, all with a content that none
    // of them would really have.
    for (const QString& name : templates + QStringList{"DetailCmd.txt", "FsQuoDat.lib", "kitUnitData.lib",
                                                       "Hardware.mdb", "quoto1.xlt", "vantrel.ver"})
        write("order/" + name, "QUIT\n");
    // Taken after the files are written, so the comparison at the end finds any file that was
    // added or removed.
    const QStringList before = filesBeside();
    for (const QString& name : templates)
        withAnswers({}, [&] { kiv_InvokeExcel(name, false); });
    // The text expected in the output shows that the table was really made, so the checks below do
    // not pass merely because nothing ran.
    EXPECT_TRUE(
        run("GeneralBd\n[162] OK\n0,0\nDetailTable\n[392] 1036=on OK\nall\n[617] OK\n<esc>\n[file] cancel\n"
            "QuoDataLib\n[539] OK\nHWLIB\n[129] Close")
            .contains("已生成"));
    // No recorded call may carry a path into the drawing's folder.
    for (const QString& call : recordedCalls())
        EXPECT_FALSE(call.contains("/order/")) << call.toStdString();
    EXPECT_EQ(filesBeside(), before);
}

// A list of names that came from elsewhere lies in the installation itself.
TEST_F(StrangersFolder, NoStoredNameLeadsOutOfTheDataFolder) {
    // Three ways out of the data folder: upwards with slashes, upwards with backslashes, and an
    // absolute path.
    for (const QString& name :
         {QString("../order/profile"), QString("..\\order\\profile"), path("order/profile")}) {
        write("kivdat/CurMatFile.txt", name.toUtf8());
        run("CurrentMat\n[626] OK");
        EXPECT_FALSE(QFile::exists(path("order/profile"))) << name.toStdString();
    }
    // The same folder is allowed when the user names it in the file dialog; the name is given
    // without an extension, and .lib is added to it.
    run("CurrentMat\n[626] 另存為\n[file] " + path("order/mine") + "\n[626] OK");
    EXPECT_TRUE(QFile::exists(path("order/mine.lib")));
}

// A new file needs a line above.
TEST(InstalledData, EveryListIsTriedDamaged) {
    const QStringList others = {
        "HtmFile.dat",                                   // a topic without a page is said
        "CurMatFile.txt",                                // names another file
        "KivDocument.dat", "Quo_Asse.dat", "menuid.txt", // begin empty
        "KivTips.txt",     "render.mli",                 // any text will do
    };
    // Goes through the data folder itself, so a file of these types that is neither in kDataFiles
    // nor excused above makes the test fail. The .mdb files are not covered by the patterns.
    for (const QString& name :
         QDir(dataFolder()).entryList({"*.dat", "*.txt", "*.lib", "*.pri", "*.mli"}, QDir::Files))
        EXPECT_TRUE(others.contains(name) ||
                    std::ranges::find(kDataFiles, name, &DataFile::name) != std::end(kDataFiles))
            << name.toStdString();
}

} // namespace
