/*
 * Checks the settings kept as key=value lines in files under user. kiv_W stores a value and kiv_R
 * gives it back, returning whether it was found and otherwise leaving the variable alone.
 * RememberingDialog builds on the same files: it fills its members when it is run and stores them
 * on OK. The last tests make writing fail and expect the old file to survive unchanged.
 */
#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/settings_store.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include <csignal>
#include <sys/resource.h>
#include <unistd.h>

class SettingsStore : public InstallRoot {};

TEST_F(SettingsStore, GivesBackWhatWasStored) {
    kiv_W("CDlg", "name", "側板");
    kiv_W("CDlg", "count", 12);
    kiv_W("CDlg", "size", -600.125);
    kiv_W("CDlg", "on", true);
    kiv_W("CDlg", "hinge", tagHwLabel{"鉸鏈", "H-1", "35mm"});

    QString name;
    int count = 0;
    double size = 0;
    bool on = false;
    tagHwLabel hinge;
    EXPECT_TRUE(kiv_R("CDlg", "name", name) && kiv_R("CDlg", "count", count) && kiv_R("CDlg", "size", size) &&
                kiv_R("CDlg", "on", on) && kiv_R("CDlg", "hinge", hinge));
    EXPECT_EQ(name, "側板");
    EXPECT_EQ(count, 12);
    EXPECT_EQ(size, -600.125);
    EXPECT_TRUE(on);
    EXPECT_EQ(hinge.m_partname + hinge.m_partno + hinge.m_styleno, "鉸鏈H-135mm");
    // New keys are appended in the order of writing. A bool becomes 1, and a label takes three
    // lines, one for each of its parts.
    EXPECT_EQ(read("user/CDlg.tdd"), "name=側板\ncount=12\nsize=-600.125\non=1\n"
                                     "hinge.m_partname=鉸鏈\nhinge.m_partno=H-1\nhinge.m_styleno=35mm\n");
}

TEST_F(SettingsStore, KeepsWhatItDoesNotFind) {
    write("user/CDlg.tdd", "hinge.m_partname=new\nhinge.m_partno=new\n");
    QString text = "as it was";
    double number = 7;
    tagHwLabel label{"old", "old", "old"};
    // The reads are joined by ||, so the later ones run just because the earlier ones return
    // false. A label with two of its three lines present counts as not found, though those two are
    // taken over.
    EXPECT_FALSE(kiv_R("CDlg", "other", text) || kiv_R("NoFile", "key", number) ||
                 kiv_R("CDlg", "hinge", label));
    EXPECT_EQ(text, "as it was");
    EXPECT_EQ(number, 7);
    EXPECT_EQ(label.m_partno, "new"); // what is there is filled in
    EXPECT_EQ(label.m_styleno, "old");
}

TEST_F(SettingsStore, ReadsLinesAsUsersEditThem) {
    // A line is split at its first =, so sum has the value 1=2. Blanks and the carriage return
    // around key and value are dropped, case doesn't matter, and the first of two equal keys wins.
    // A line without = is a key with an empty value, and the last line needs no line end.
    write("user/CDlg.tdd", "bare\nempty=\n  spaced  =  a b \r\nsum=1=2\ntwice=first\ntwice=second\nlast=end");
    const char* cases[][2] = {{"bare", ""},   {"empty", ""},      {"SPACED", "a b"},
                              {"sum", "1=2"}, {"twice", "first"}, {"last", "end"}};
    for (const auto& [key, expected] : cases) {
        // Starts with a mark, so that an empty value that was read differs from none.
        QString text = "?";
        EXPECT_TRUE(kiv_R("CDlg", key, text)) << key;
        EXPECT_EQ(text, expected) << key;
    }
}

TEST_F(SettingsStore, ReplacesTheFirstLineOfAKeyAndLeavesTheOthers) {
    write("user/CDlg.tdd", "; a note\nWidth=1\nheight=2\nwidth=3\n");
    // Reading takes the first of equal keys, so that is the line to replace. The key gets its new
    // spelling.
    kiv_W("CDlg", "WIDTH", 4);
    EXPECT_EQ(read("user/CDlg.tdd"), "; a note\nWIDTH=4\nheight=2\nwidth=3\n");
}

namespace {

// A dialog with a control for some of its members; side and hinge have none but are remembered all
// the same. The list in remembered() refers to the members themselves, so reading through it
// changes the dialog.
struct CHingedDoorDlg : RememberingDialog {
    enum class Side { Left, Right, Top };
    QString name = "門";
    int count = 2;
    double gap = 1.5;
    bool glass = false;
    Side side = Side::Left;
    tagHwLabel hinge;

    CHingedDoorDlg() : RememberingDialog(900) {
        row(edit(1001, name), edit(1002, count), edit(1003, gap).range(0, 10), check(1004, "玻璃", glass));
        buttons(ok(), cancel());
    }

    Remembered remembered() override {
        return {"CDlg",
                {{"name", name},
                 {"count", count},
                 {"gap", gap},
                 {"glass", glass},
                 {"side", side},
                 {"hinge", hinge}}};
    }
};

} // namespace

TEST_F(SettingsStore, ADialogOpensWithTheValuesOfItsLastOk) {
    write("user/CDlg.tdd", "; a note\ncount=3\n");
    // The first dialog takes count 3 from the file, not its default 2. In the second, 11 is beyond
    // the range of 0 to 10, so its OK doesn't close it; Cancel does, and the 9 is not stored. The
    // third presses OK without a change.
    Script script(
        {"[900] 1001=玻璃門 1003=2.25 1004=on OK", "[900] 1002=9 1003=11 OK", "[900] Cancel", "[900] OK"});
    // All three are made before the first one stores anything, so the last can know those values
    // only if they are read when it runs.
    CHingedDoorDlg first, refused, next;
    first.side = CHingedDoorDlg::Side::Top;
    first.hinge = {"鉸鏈", "H-1", "35mm"};
    EXPECT_EQ(first.exec(), Dialog::OK);
    EXPECT_EQ(refused.exec(), Dialog::CANCEL);
    const QByteArray stored = "; a note\ncount=3\nname=玻璃門\ngap=2.25\nglass=1\nside=2\n"
                              "hinge.m_partname=鉸鏈\nhinge.m_partno=H-1\nhinge.m_styleno=35mm\n";
    EXPECT_EQ(read("user/CDlg.tdd"), stored);

    // Had the controls not taken what was read, OK would bring the defaults back.
    EXPECT_EQ(next.exec(), Dialog::OK);
    EXPECT_EQ(read("user/CDlg.tdd"), stored);
    EXPECT_EQ(script.failure, "");
}

TEST_F(SettingsStore, AListLeavesWhatIsPresetOrNotStored) {
    write("user/CDlg.tdd", "count=3\ngap=4\nside=1\nhinge.m_partno=H-1\n");
    CHingedDoorDlg door;
    // Members to be skipped are named by address. The result is false because name has no line,
    // yet the keys after it are still read; count and hinge keep their presets although the file
    // has lines for them.
    EXPECT_FALSE(door.remembered().readExcept({&door.count, &door.hinge}));
    EXPECT_EQ(door.name, "門");
    EXPECT_EQ(door.count, 2);
    EXPECT_EQ(door.hinge.m_partno, "");
    EXPECT_EQ(door.gap, 4); // it follows a key that is missing
    EXPECT_EQ(door.side, CHingedDoorDlg::Side::Right);
}

TEST_F(SettingsStore, LosesNothingOnAFullDisk) {
    const QByteArray before = "name=" + QByteArray(5000, 'x') + "\n";
    write("user/CDlg.tdd", before);
    rlimit unlimited{}, full{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // A limit on file size acts as the full disk: the old contents are 5006 bytes, so writing them
    // again with another line must fail at 1000.
    full = {1000, unlimited.rlim_max};
    // Going over the limit sends this signal, which would end the process by default. Ignored, it
    // leaves the write to fail with an error.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    kiv_W("CDlg", "count", 1);
    // Lifted before the checks, so that the limit doesn't hit the files of the test run itself.
    setrlimit(RLIMIT_FSIZE, &unlimited);
    EXPECT_EQ(read("user/CDlg.tdd"), before);
    // No half-written file may be left beside the old one either.
    EXPECT_EQ(QDir(path("user")).entryList(QDir::Files), QStringList("CDlg.tdd"));
}

// Runs as somebody to whom permissions apply.
template <class Work> static void asOrdinaryUser(const Work& work) {
    constexpr uid_t nobody = 65534;
    const uid_t me = geteuid();
    ASSERT_EQ(seteuid(me ? me : nobody), 0);
    work();
    ASSERT_EQ(seteuid(me), 0);
}

TEST_F(SettingsStore, LosesNothingWithoutPermission) {
    // The bits for others let the substitute user reach the folder; the bits for the owner hold
    // where the tests run as an ordinary user.
    const auto readOnly = QFile::ReadOwner | QFile::ExeOwner | QFile::ReadOther | QFile::ExeOther;
    QFile::setPermissions(folder.path(), readOnly);

    write("user/CDlg.tdd", "name=a\n");
    QFile::setPermissions(path("user"), readOnly);
    asOrdinaryUser([] { kiv_W("CDlg", "name", "b"); });
    EXPECT_EQ(read("user/CDlg.tdd"), "name=a\n");

    // The folder can be written to, but the old file can't be read.
    QFile::setPermissions(path("user"), readOnly | QFile::WriteOwner | QFile::WriteOther);
    // Putting a new file in place would be possible here, but its other lines can't be read and
    // would be lost, so nothing may be written.
    QFile::setPermissions(path("user/CDlg.tdd"), {});
    asOrdinaryUser([] { kiv_W("CDlg", "other", "b"); });
    // Made readable again for the check below, and the folder writable at the end so that it can
    // be cleared away.
    QFile::setPermissions(path("user/CDlg.tdd"), QFile::ReadOwner);
    EXPECT_EQ(read("user/CDlg.tdd"), "name=a\n");
    QFile::setPermissions(folder.path(), readOnly | QFile::WriteOwner);
}
