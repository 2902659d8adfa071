/*
 * Checks how library drawings are found, chosen, offered to plug-ins and marked, and how outline
 * points, arcs and attribute editors behave. Each test has a temporary folder as its install root,
 * and the drawings it needs are saved there first. Answers come in two ways: Script holds those
 * for dialogs that are called directly, while run() takes a command with its answers on the lines
 * below. Plug-ins and editors are handed over by registration calls, so callbacks that refer to a
 * test's locals are cleared before that test ends.
 */
#include "platform/host/host.h"

#include "platform/editor/paths.h"
#include "platform/geometry/curves.h"
#include "tests/platform/dialogs/script.h"
#include "tests/platform/editor/editor_test.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

class HostTest : public EditorTest {
protected:
    // The member root is already built when this body runs, so its path is valid here.
    HostTest() { setInstallRoot(root.path()); }

    // The folder is relative to the root, and missing parents are made too. A failed ASSERT leaves
    // only this helper, not the test that called it.
    void saveLibraryDrawing(const QString& folder, const QString& name) {
        ASSERT_TRUE(QDir(root.path()).mkpath(folder));
        AcDbDatabase library;
        library.append(std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 0}, AcGePoint3d{100, 50, 0}));
        ASSERT_TRUE(library.save(root.filePath(folder + '/' + name)));
    }

    QTemporaryDir root;
};

TEST_F(HostTest, ADrawingChosenFromALibraryIsFoundByTheNameThatIsStored) {
    saveLibraryDrawing("LIB/家具設計圖庫/封邊庫", "圓邊.dwg");
    saveLibraryDrawing("LIB/家具設計圖庫/封邊庫", "斜邊.dxf");
    QString folder, item;
    ASSERT_TRUE(ZQ_GetFolderId("家具設計圖庫", "封邊庫", 1, folder));
    {
        Script person({"[LibraryDialog] 1001=斜邊.dxf OK"});
        ASSERT_TRUE(ZQ_SelectLibrary(folder, item)) << person.failure.toStdString();
    }
    QStringList data;
    ASSERT_TRUE(ZQ_LibraryGetObjData(item, data));
    // The stored name has $: in place of the root, backslashes, and no extension.
    const QString stored = "$:\\LIB\\家具設計圖庫\\封邊庫\\斜邊";
    EXPECT_TRUE(data.contains("DWGNAME|" + stored));
    QString path;
    // Asked for as .DWG, the drawing is still found, although only a .dxf of that name is on disk.
    EXPECT_TRUE(QORFindCDFile(stored + ".DWG", path));
    EXPECT_EQ(path, root.filePath("LIB/家具設計圖庫/封邊庫/斜邊.dxf"));
}

TEST_F(HostTest, NothingIsChosenFromALibraryThatIsEmptyMissingOrCancelled) {
    QString folder, item;
    EXPECT_FALSE(ZQ_GetFolderId("家具設計圖庫", "外形庫", 1, folder));
    QDir(root.path()).mkpath("LIB/家具設計圖庫/外形庫");
    ASSERT_TRUE(ZQ_GetFolderId("家具設計圖庫", "外形庫", 1, folder));
    Script person({"[LibraryDialog] Cancel"});
    EXPECT_FALSE(ZQ_SelectLibrary(folder, item));
    // Now the folder holds a drawing, so this refusal comes from Cancel and not from an empty
    // library.
    saveLibraryDrawing(folder, "a.dwg");
    EXPECT_FALSE(ZQ_SelectLibrary(folder, item));
    EXPECT_TRUE(item.isEmpty());
}

QStringList offers; // which plug-in was offered what type

// Each pair of name and answer makes a function of its own, which can be registered without
// captures; that is why the record of offers lies outside the test.
template <char name, LibraryInsert answer> LibraryInsert plugin(const ZqStringArray& item) {
    // Dropping the 8 letters of PROGTYPE keeps the bar: "PROGTYPE|INSERT2D" offered to 'a' is
    // noted as "a|INSERT2D". Without such an entry only the name is noted.
    offers << name + item.filter("PROGTYPE|").value(0).mid(8);
    return answer;
}

TEST_F(HostTest, ADrawingIsOfferedWithItsFoldersTypeUntilAPluginKnowsIt) {
    saveLibraryDrawing("LIB/office/desks", "a1.dwg");
    saveLibraryDrawing("LIB/office/sofas", "s1.dwg");
    saveLibraryDrawing("outside", "x.dwg");
    QFile type(root.filePath("LIB/office/sofas/ProgType.TXT"));
    ASSERT_TRUE(type.open(QIODevice::WriteOnly));
    // The byte order mark, the blank and the line end must not become part of the type. The desks
    // folder has no such file and gets INSERT2D.
    type.write("\xEF\xBB\xBFSOFAINS1 \r\n");
    type.close();
    ZQ_registerPluginLibrary({"A", plugin<'x', LibraryInsert::Handled>});
    ZQ_registerPluginLibrary({"B", plugin<'b', LibraryInsert::NothingInserted>});
    ZQ_registerPluginLibrary({"C", plugin<'c', LibraryInsert::Handled>});
    // Registering A again replaces its function but keeps its place before B, so 'x' is never
    // noted. C is not asked either, because B's NothingInserted already ends the search.
    ZQ_registerPluginLibrary({"A", plugin<'a', LibraryInsert::OtherType>});
    // The order of the cases matters: the third gives no folder and relies on the one chosen in
    // the second. The last two name a drawing that does not exist and one that exists outside the
    // library; both fail before a plug-in is asked.
    const struct {
        const char *answers, *offered;
        int status = 0;
    } cases[] = {{"OFFICE\\Desks\\A1", "a|INSERT2D b|INSERT2D"},
                 {"<enter>\n[圖庫] 目錄=office\\sofas OK", "a|SOFAINS1 b|SOFAINS1"},
                 {"<enter>\n[圖庫] OK", "a|SOFAINS1 b|SOFAINS1"}, // where it was left
                 {"<enter>\n[圖庫] Cancel", ""},
                 {"office\\desks\\a2", "", 1},
                 {"..\\outside\\x", "", 1}};
    for (const auto& [answers, offered, status] : cases) {
        offers.clear();
        EXPECT_EQ(run(QString("LIBINSERT\n") + answers), status);
        EXPECT_EQ(offers.join(' ').toStdString(), offered) << answers;
    }
}

TEST_F(HostTest, TheMarkOfALibraryDrawingIsReadBackAndADamagedOneIsNone) {
    const AcDbObjectId part =
        drawing().append(std::make_unique<AcDbCircle>(AcGePoint3d(), AcGeVector3d::kZAxis, 5));
    Normal_Data mark{"鉸鏈", "2A", 1.5, "H01", "$:\\LIB\\A\\B\\C", true}, read;
    EXPECT_FALSE(ZQ_getNormalData(part, read));
    ASSERT_TRUE(ZQ_setNormalData(part, mark));
    ASSERT_TRUE(ZQ_getNormalData(part, read));
    EXPECT_EQ(read.drawingName, mark.drawingName);
    EXPECT_EQ(read.objectId, "H01");
    EXPECT_TRUE(read.flag);

    AcDbObjectPointer<AcDbEntity> entity(part, AcDb::kForWrite);
    // Only the first four entries are kept, so the mark is cut short rather than absent. It must
    // then count as no mark, not as a half-filled one.
    ResbufList damaged = *entity->allXData().begin()->second;
    damaged.erase(damaged.begin() + 4, damaged.end());
    entity->setXData(damaged);
    EXPECT_FALSE(ZQ_getNormalData(part, read));
}

TEST_F(HostTest, PointsAlongAClosedOutlineEndWhereTheyBegan) {
    // Bulge 1 makes a half circle of radius 25 about (100, 25). Divided in 2, it adds its middle
    // (125, 25); straight edges add only their ends, and the elevation becomes z.
    AcDbPolyline outline({{{0, 0}, 0}, {{100, 0}, 1}, {{100, 50}, 0}, {{0, 50}, 0}}, true);
    outline.elevation = 18;
    const std::vector<AcGePoint3d> points = ZQ_getPlinePoints(outline, 2);
    const std::vector<AcGePoint3d> expected = {{0, 0, 18},    {100, 0, 18}, {125, 25, 18},
                                               {100, 50, 18}, {0, 50, 18},  {0, 0, 18}};
    EXPECT_EQ(points, expected);
}

TEST_F(HostTest, APointLiesOnAnArcBetweenItsEndsOnly) {
    const AcGePoint3d center{10, 10, 0}, start{20, 10, 0}, end{10, 20, 0};
    // The root of 50 is 7.07, so the first point lies at 45 degrees on the circle of radius 10.
    // Its mirror image at 135 degrees is on the circle too, but past the end of the arc.
    const double half = std::sqrt(50.0);
    EXPECT_TRUE(PointOnArc({10 + half, 10 + half, 0}, center, start, end));
    EXPECT_TRUE(PointOnArc(end, center, start, end));
    EXPECT_FALSE(PointOnArc({10 - half, 10 + half, 0}, center, start, end));
    EXPECT_FALSE(PointOnArc({12, 12, 0}, center, start, end));
}

TEST_F(HostTest, ACommandOpensTheAttributeEditorOfThePickedPart) {
    AcDbObjectId edited;
    ZQ_setPrimitive3([&](AcDbObjectId part) {
        edited = part;
        return true;
    });
    const AcDbObjectId part =
        drawing().append(std::make_unique<AcDbCircle>(AcGePoint3d(), AcGeVector3d::kZAxis, 5));
    EXPECT_EQ(run("ATTEDIT\n$-1"), 0);
    EXPECT_EQ(edited, part);
    // The callback refers to a local variable, so it must not outlive the test. With no editor
    // left, the call reports false.
    ZQ_setPrimitive3({});
    EXPECT_FALSE(editAttributes(part));

    AcDbObjectId quoted;
    ZQ_setFurnitureAttribDataEditor([&](AcDbObjectId entity) { quoted = entity; });
    EXPECT_FALSE(editAttributes(part));
    // Even an empty mark is enough for the second editor to take the part, which it refused a
    // moment ago without one.
    ZQ_setNormalData(part, {});
    EXPECT_EQ(run("ATTEDIT\n$-1"), 0);
    EXPECT_EQ(quoted, part);
    ZQ_setFurnitureAttribDataEditor({});
}

} // namespace
