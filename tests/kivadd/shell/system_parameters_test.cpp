/*
 * Drives the parameter sheet through scripted answers and compares three places that must agree:
 * the parameters in memory, the file they are saved in and what other dialogs do with them. A
 * Script has to exist before the command that opens the sheet, because it supplies the answers and
 * keeps what was printed.
 */
#include "kivadd/shell/system_parameters.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include <QWidget>

class SystemParameters : public InstallRoot {
protected:
    // The parameters outlive a test, so each test starts by setting them back to their defaults.
    SystemParameters() { systemParameters() = {}; }

    // The lines of the file with this text in them.
    QStringList lines(const QString& text) const {
        return QString::fromUtf8(read("kivdat/KivParaSet.dat")).split('\n').filter(text);
    }
};

TEST_F(SystemParameters, AreChangedInTheSheetAndReadAgain) {
    Script script({"[CSetSheet] BdLtol=20.25 BdCodeSort=優先級居中 AllBdSpecsType4=on Move_Follow=off OK"});
    runCommand("SetPara");
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(lines("%%"), QStringList({"%%BdTolPage%%", "%%CabPage%%", "%%BoardStaticsPage%%",
                                        "%%BdSpecsPage%%", "%%OtherPage%%"}));
    EXPECT_EQ(lines("=").size(), 35);

    // Without this reset the values would still be in memory from the sheet, and the test would
    // pass even if nothing were read from the file.
    systemParameters() = {};
    readSystemParameters();
    tagParamSet read;
    kiv_GetParamSetData(read);
    EXPECT_EQ(read.BdLtol, 20.3); // one decimal is kept
    EXPECT_EQ(read.BdCodeSort, 2);
    EXPECT_EQ(read.AllBdSpecsType, 4);
    EXPECT_FALSE(read.Move_Follow);
    EXPECT_TRUE(read.Dist_Follow);
}

TEST_F(SystemParameters, DialogsShowTipsWhileTheUserWantsThem) {
    struct DoorDialog : Dialog {
        DoorDialog() : Dialog(1) { edit(7).tip("門板的厚度"); }
    };
    const std::pair<const char*, const char*> cases[] = {{"off", ""}, {"on", "門板的厚度"}};
    for (const auto& [wanted, tip] : cases) {
        Script script({QString("[CSetSheet] ShowTip=%1 OK").arg(wanted)});
        runCommand("SetPara");
        // The dialog is made after the command has changed the setting, once for each value.
        DoorDialog dialog;
        dialog.exec();
        EXPECT_EQ(dialog.widget(7)->toolTip(), tip);
    }
}

TEST_F(SystemParameters, CancelledSheetChangesNothing) {
    Script script({"[CSetSheet] Cab_Group=on Cancel"});
    // This other command opens the same sheet. The missing file afterwards shows that Cancel
    // doesn't even write the defaults.
    runCommand("Cab_SetPara");
    EXPECT_FALSE(systemParameters().Cab_Group);
    EXPECT_EQ(read("kivdat/KivParaSet.dat"), "(no file)");
}

TEST_F(SystemParameters, RefusesWhatMakesNoSense) {
    // One run of the command uses up all three answers, because a refused OK leaves the sheet
    // open. 3001 is one too many, then two sort orders claim the highest priority, which makes the
    // two printed messages. The third OK goes through with the 3000 and the code order entered
    // before.
    Script script({"[CSetSheet] Assemble_Ratio=3001 OK",
                   "[CSetSheet] Assemble_Ratio=3000 BdCodeSort=優先級最高 BdNameSort=優先級最高 OK",
                   "[CSetSheet] BdNameSort=不排序 OK"});
    runCommand("SetPara");
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(script.printed.size(), 2) << script.printed.join('\n').toStdString();
    EXPECT_EQ(systemParameters().Assemble_Ratio, 3000);
    EXPECT_EQ(systemParameters().BdCodeSort, 1);
}

TEST_F(SystemParameters, OnlyWellFormedLinesOfTheFileCount) {
    // A line without a value or with a second equals sign leaves the default, here 40 and 20. A
    // value that is no number counts as 0, and of two lines with the same key the later one wins.
    write("kivdat/KivParaSet.dat",
          "BdLtol=5\n\"BdWtol\"=6\n\"CubeLtol\"=\n\"SkinLtol\"=7=8\n%%NoSuchPage%%\n"
          "\"ShowTip\"=0\n\"OfAnotherRelease\"=1\n\"Arrow_Size\"=1\n\"Arrow_Size\"=2\n\"LineLtol\"=many\n");
    const Script user({});
    readSystemParameters();
    EXPECT_TRUE(user.printed.isEmpty()) << user.printed.join('\n').toStdString(); // it is no damage
    const tagParamSet& p = systemParameters();
    EXPECT_EQ(p.BdLtol, 20); // a key without its quote
    EXPECT_EQ(p.BdWtol, 6);
    EXPECT_EQ(p.CubeLtol, 40);
    EXPECT_EQ(p.SkinLtol, 20);
    EXPECT_FALSE(p.ShowTip);
    EXPECT_EQ(p.Arrow_Size, 2);
    EXPECT_EQ(p.LineLtol, 0);
}
