/*
 * Plays installs and updates in a throwaway folder: put writes the release's files under data/ and
 * the user's under root/, start runs prepareRoot over both, and installed reads back what the root
 * then holds. An update needs put, start, put, start, since the second start can tell what has
 * changed only by what the first one laid down.
 */
#include "app/record_lists.h"
#include "platform/editor/paths.h"

#include <gtest/gtest.h>
#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>

#include <utime.h>

namespace {

class Installation : public testing::Test {
protected:
    // The install root belongs to the whole process. It is put back before folder is destroyed, so
    // the tests that follow don't get a root that is gone.
    ~Installation() override { setInstallRoot(rootBefore); }

    void start() const {
        ASSERT_TRUE(
            prepareRoot(folder.filePath("root"), folder.filePath("data"), folder.path(), kRecordLists));
    }

    // Every file is a minute younger than the one before.
    void put(const QString& name, const QByteArray& bytes) {
        QFile file(folder.filePath(name));
        QDir().mkpath(QFileInfo(file).path());
        // Unbuffered, so that the bytes are in the file before its time is set; a flush at closing
        // would stamp it with the present.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
        file.write(bytes);
        file.setFileTime(QDateTime::fromSecsSinceEpoch(60 * ++minutes), QFile::FileModificationTime);
    }

    std::string installed(const QString& name) const {
        QFile file(folder.filePath("root/" + name));
        return file.open(QIODevice::ReadOnly) ? file.readAll().toStdString() : "missing";
    }

    const QString rootBefore = installRoot();
    QTemporaryDir folder;
    int minutes = 0;
};

// The top folder decides: help/LIB goes into kivdat with the rest of help, though LIB itself
// stands beside it.
TEST_F(Installation, LibrariesAndCatalogueFilesStandBesideTheData) {
    for (const QString name : {"LIB/刀/a.dwg", "HwBmp/DrillBmp/b.bmp", "HwDwg/c.dwg",
                               "KivOnLine/pictures/e.png", "help/LIB/d.htm"})
        put("data/" + name, "x");
    start();
    for (const char* name : {"LIB/刀/a.dwg", "HwBmp/DrillBmp/b.bmp", "HwDwg/c.dwg",
                             "KivOnLine/pictures/e.png", "kivdat/help/LIB/d.htm"})
        EXPECT_EQ(installed(name), "x") << name;
}

TEST_F(Installation, AnUnchangedFileFollowsTheProgramAndAChangedOneStays) {
    for (const QString name : {"same", "changed", "deleted"})
        put("data/" + name, "one");
    start();
    put("root/kivdat/changed", "own");
    QFile::remove(folder.filePath("root/kivdat/deleted"));
    // Each text has three letters, so comparing sizes would notice nothing. The second round shows
    // that the first one also renewed what counts as delivered: same is still unchanged after its
    // update to two.
    for (const char* release : {"two", "six"}) {
        put("data/same", release);
        put("data/changed", release);
        start();
        EXPECT_EQ(installed("kivdat/same"), release);
        EXPECT_EQ(installed("kivdat/changed"), "own");
        EXPECT_EQ(installed("kivdat/deleted"), "one");
    }
}

TEST_F(Installation, AChangedListOfModulesLearnsOnlyWhatIsNew) {
    put("data/UserArx.dat", "a.arx\nb.arx\n");
    start();
    // The user has dropped a.arx, which stays away because the list before already had it. C.ARX
    // is the new c.arx in another case, so only d.arx is added, after the line end that the user's
    // last line lacks.
    put("root/kivdat/UserArx.dat", "b.arx\r\nC.ARX\r\nown.arx");
    put("data/UserArx.dat", "a.arx\nb.arx\nc.arx\nd.arx\n");
    start();
    EXPECT_EQ(installed("kivdat/UserArx.dat"), "b.arx\r\nC.ARX\r\nown.arx\nd.arx\n");
}

// Only what both lists name is offered.
TEST_F(Installation, NoReleaseTakesAMaterialAwayWhicheverListTheUserHasChanged) {
    const QByteArray header = "Version=2\n", steel = "g^不鏽鋼板^S^金屬^1^1^260^^\n",
                     steelOnce = "g^不銹鋼板^S^金屬^1^1^260^^\n", oak = "g^橡木^O^面材^1^1^80^^\n",
                     ash = "g^梣木^A^面材^1^1^90^^\n", own = "g^橡木^O^面材^1^1^85^^\n";
    // before is the release at the first start, users what the user leaves, now the next release.
    // In the first row oak is gone from the release and comes back behind ash. The two spellings
    // of steel count as one material: an unchanged list takes the new spelling, a changed one
    // keeps its own, and neither gets both.
    const struct {
        QByteArray before, users, now, updated;
    } cases[] = {
        {steel + oak, steel + oak, steel + ash, steel + ash + oak},
        {steel + oak, steel + own, steel + oak + ash, steel + own + ash},
        {steel + oak, own, steel + oak + ash, own + ash}, // steel was taken out
        {steelOnce + oak, steelOnce + oak, steel + oak, steel + oak},
        {steelOnce + oak, steelOnce + own, steel + oak, steelOnce + own},
        {oak, "\xbe\xf5\xa4\xec", oak + ash, "\xbe\xf5\xa4\xec"}, // of another code page
    };
    for (const auto& [before, users, now, updated] : cases) {
        put("data/material.pri", header + before);
        start();
        put("root/kivdat/material.pri", header + users);
        put("data/material.pri", header + now);
        start();
        EXPECT_EQ(installed("kivdat/material.pri"), (header + updated).toStdString());
        QFile::remove(folder.filePath("root/kivdat/material.pri"));
    }
}

TEST_F(Installation, OneOfTheFirstReleaseIsBroughtUpToDate) {
    // No start has run here before, so nothing tells what was delivered. This text gives way to
    // the new one all the same, while own counts as the user's work.
    put("root/kivdat/CurMatFile.txt", "CurMat.lib\n");
    put("root/kivdat/PartName.txt", "own\n");
    put("root/kivdat/userarx.dat", "own.arx\n");
    for (const QString name : {"CurMatFile.txt", "PartName.txt", "UserArx.dat"})
        put("data/" + name, "new\n");
    start();
    EXPECT_EQ(installed("kivdat/CurMatFile.txt"), "new\n");
    EXPECT_EQ(installed("kivdat/PartName.txt"), "own\n");
    EXPECT_EQ(installed("kivdat/userarx.dat"), "own.arx\nnew\n");
    EXPECT_EQ(installed("kivdat/UserArx.dat"), "missing") << "it would hide the user's list";
}

TEST_F(Installation, WhatAKilledProgramWasWritingIsClearedAwayADayLater) {
    // A dot and six letters don't make litter yet: four spellings of backup have to stay.
    const QStringList litter = {"kivdat/FsColoum.dat.aXbYcZ", "user/CShelfDlg.tdd.QwErTy",
                                "kivdat/hardwarev482.mdb.PkqzVV/draft"},
                      others = {"kivdat/FsColoum.dat.backup", "kivdat/FsColoum.dat.BACKUP",
                                "kivdat/FsColoum.dat.Backup", "kivdat/FsColoum.dat.BackUp",
                                "kivdat/FsColoum.dat",        "kivdat/aXbYcZ"};
    for (const QString& name : litter + others)
        put("root/" + name, "x");
    // Writing draft gave its folder the present time, which would keep it for another day.
    utimbuf longAgo{0, 0};
    ASSERT_EQ(utime(qPrintable(folder.filePath("root/kivdat/hardwarev482.mdb.PkqzVV")), &longAgo), 0);
    QFile now(folder.filePath("root/kivdat/material.pri.aXbYcZ")); // another program is at it
    ASSERT_TRUE(now.open(QIODevice::WriteOnly));
    start();
    for (const QString& name : litter)
        EXPECT_EQ(installed(name), "missing") << name.toStdString();
    for (const QString& name : others)
        EXPECT_EQ(installed(name), "x") << name.toStdString();
    EXPECT_TRUE(now.exists());
}

} // namespace
