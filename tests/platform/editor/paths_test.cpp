/*
 * Checks how old names with drive letters, backslashes and the wrong case lead to real files, in a
 * folder tree that the fixture lays out and makes the install root. nativePath answers even for a
 * file that doesn't exist, while acedFindFile wants a real file and otherwise leaves its result
 * alone.
 */
#include "platform/editor/paths.h"

#include "tests/platform/editor/editor_test.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

namespace {

class PathsTest : public EditorTest {
protected:
    PathsTest() {
        setInstallRoot(folder.path());
        for (const char* name : {"kivdat/KivTips.txt", "drive_c/Detail.lst", "LIB/外形庫/A 1.dxf"}) {
            const QString path = folder.filePath(name);
            QDir().mkpath(QFileInfo(path).path());
            QFile file(path);
            file.open(QFile::WriteOnly);
        }
    }
    QTemporaryDir folder;
};

TEST_F(PathsTest, OldNamesLeadToFiles) {
    const struct {
        const char *name, *path;
    } cases[] = {
        {"C:\\detail.lst", "drive_c/Detail.lst"},
        {"c:/DETAIL.LST", "drive_c/Detail.lst"},
        {"c:\\new\\Price.lst", "drive_c/new/Price.lst"},
        {"%/KIVDAT\\kivtips.TXT", "kivdat/KivTips.txt"},
    };
    // The percent sign stands for the temporary folder, whose name is known only now. Where
    // nothing exists, as with new/Price.lst, the spelling is kept.
    for (const auto& c : cases)
        EXPECT_EQ(nativePath(QString(c.name).replace("%", folder.path())), folder.filePath(c.path)) << c.name;
}

TEST_F(PathsTest, FindsFilesOnTheSearchPath) {
    QString path;
    EXPECT_TRUE(acedFindFile("kivtips.txt", path));
    EXPECT_EQ(path, folder.filePath("kivdat/KivTips.txt"));
    EXPECT_TRUE(acedFindFile("外形庫\\a 1.DXF", path));
    EXPECT_EQ(path, folder.filePath("LIB/外形庫/A 1.dxf"));
    // A folder isn't a file, and a full name isn't looked for elsewhere: KivTips.txt lies in
    // kivdat, not on drive C.
    path = "old";
    for (const char* name : {"", "  ", "外形庫", "missing.txt", "C:\\KivTips.txt", "/"})
        EXPECT_FALSE(acedFindFile(name, path)) << name;
    EXPECT_EQ(path, "old");
}

TEST_F(PathsTest, TheDrawingsFolderIsSearchedFirst) {
    QTemporaryDir project;
    // The copy is in lower case, so the path that comes back tells which of the two files was
    // found.
    QFile(folder.filePath("kivdat/KivTips.txt")).copy(project.filePath("kivtips.txt"));
    drawing().setFileName(project.filePath("a.dxf"));
    QString path;
    EXPECT_TRUE(acedFindFile("KivTips.txt", path));
    EXPECT_EQ(path, project.filePath("kivtips.txt"));
}

} // namespace
