#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/settings_store.h"
#include "tests/kivadd/shell/install_root.h"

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
    EXPECT_EQ(read("user/CDlg.tdd"), "name=側板\ncount=12\nsize=-600.125\non=1\n"
                                     "hinge.m_partname=鉸鏈\nhinge.m_partno=H-1\nhinge.m_styleno=35mm\n");
}

TEST_F(SettingsStore, KeepsWhatItDoesNotFind) {
    write("user/CDlg.tdd", "hinge.m_partname=new\nhinge.m_partno=new\n");
    QString text = "as it was";
    double number = 7;
    tagHwLabel label{"old", "old", "old"};
    EXPECT_FALSE(kiv_R("CDlg", "other", text) || kiv_R("NoFile", "key", number) ||
                 kiv_R("CDlg", "hinge", label));
    EXPECT_EQ(text, "as it was");
    EXPECT_EQ(number, 7);
    EXPECT_EQ(label.m_partno, "new"); // what is there is filled in
    EXPECT_EQ(label.m_styleno, "old");
}

TEST_F(SettingsStore, ReadsLinesAsUsersEditThem) {
    write("user/CDlg.tdd", "bare\nempty=\n  spaced  =  a b \r\nsum=1=2\ntwice=first\ntwice=second\nlast=end");
    const char* cases[][2] = {{"bare", ""}, {"empty", ""},      {"SPACED", "a b"},
                              {"sum", "1"}, {"twice", "first"}, {"last", "end"}};
    for (const auto& [key, expected] : cases) {
        QString text = "?";
        EXPECT_TRUE(kiv_R("CDlg", key, text)) << key;
        EXPECT_EQ(text, expected) << key;
    }
}

TEST_F(SettingsStore, ReplacesTheFirstLineOfAKeyAndLeavesTheOthers) {
    write("user/CDlg.tdd", "; a note\nWidth=1\nheight=2\nwidth=3\n");
    kiv_W("CDlg", "WIDTH", 4);
    EXPECT_EQ(read("user/CDlg.tdd"), "; a note\nWIDTH=4\nheight=2\nwidth=3\n");
}

TEST_F(SettingsStore, LosesNothingOnAFullDisk) {
    const QByteArray before = "name=" + QByteArray(5000, 'x') + "\n";
    write("user/CDlg.tdd", before);
    rlimit unlimited{}, full{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    full = {1000, unlimited.rlim_max};
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    kiv_W("CDlg", "count", 1);
    setrlimit(RLIMIT_FSIZE, &unlimited);
    EXPECT_EQ(read("user/CDlg.tdd"), before);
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
    const auto readOnly = QFile::ReadOwner | QFile::ExeOwner | QFile::ReadOther | QFile::ExeOther;
    QFile::setPermissions(folder.path(), readOnly);

    write("user/CDlg.tdd", "name=a\n");
    QFile::setPermissions(path("user"), readOnly);
    asOrdinaryUser([] { kiv_W("CDlg", "name", "b"); });
    EXPECT_EQ(read("user/CDlg.tdd"), "name=a\n");

    // The folder can be written to, but the old file can't be read.
    QFile::setPermissions(path("user"), readOnly | QFile::WriteOwner | QFile::WriteOther);
    QFile::setPermissions(path("user/CDlg.tdd"), {});
    asOrdinaryUser([] { kiv_W("CDlg", "other", "b"); });
    QFile::setPermissions(path("user/CDlg.tdd"), QFile::ReadOwner);
    EXPECT_EQ(read("user/CDlg.tdd"), "name=a\n");
    QFile::setPermissions(folder.path(), readOnly | QFile::WriteOwner);
}
