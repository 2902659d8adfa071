/*
 * Runs the library drawing functions in a test installation: finding a drawing file by its path,
 * telling the names and pictures of a placed drawing, choosing a kitchen unit, and converting
 * between 2D and 3D. Each test sets its scene with files, product rows or typed commands, calls
 * the function or command and compares the result. Output parameters are checked after refusals
 * too, where the earlier value has to survive.
 */
#include "kivoffice/library_drawings/library_drawings.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivoffice/database/product_database.h"
#include "tests/support/test_root.h"

namespace {

class LibraryDrawings : public Installed {
protected:
    static AcDbObjectId place(const QString& name) {
        run("LIBINSERT\n辦公家具\\" + name + "\n0,0\n0");
        return AcDbDatabase::working().lastEntity();
    }

    // ASSERT_TRUE needs a function that returns nothing, and on failure it leaves this helper, not
    // the test that called it.
    static void addProduct(QuotationData product) { ASSERT_TRUE(AddOneQuoDataToDb(product)); }
};

TEST_F(LibraryDrawings, ADrawingIsFoundByItsPlaceWhereverItsNameComesFrom) {
    // The root has a lib above LIB and another below it. In /var/lib/old/LIB/Desks/b2.dwg, cutting
    // at the first lib would search for old/LIB/Desks/b2.dwg and find nothing.
    const QString root = path("var/lib/kiv"), file = root + "/LIB/Desks/lib/a1.dwg";
    QDir().mkpath(QFileInfo(file).path());
    write("var/lib/kiv/LIB/Desks/lib/a1.dwg", "x");
    write("var/lib/kiv/LIB/Desks/b2.dwg", "x");
    setInstallRoot(root);
    const struct {
        QString given, found;
    } cases[] = {{file, file},
                 {"$:\\LIB\\DESKS\\LIB\\A1.DWG", file},
                 {root.toUpper() + "/LIB\\DESKS\\LIB\\A1.DWG", root.toUpper() + "/LIB\\DESKS\\LIB\\A1.DWG"},
                 {" D:\\Old\\Lib\\desks\\B2.dwg ", root + "/LIB/Desks/b2.dwg"},
                 {"/var/lib/old/LIB/Desks/b2.dwg", root + "/LIB/Desks/b2.dwg"},
                 {"$:\\LIB\\DESKS\\C3.DWG", {}},
                 {root + "/Desks/b2.dwg", {}}};
    // A path that already works stays as typed, even in upper case; the others come back in the
    // file's real spelling, and a failed lookup must not touch the name.
    for (const auto& [given, found] : cases) {
        QString name = given;
        EXPECT_EQ(kiv_GetActualDwgNameWithPath(name), !found.isEmpty()) << given.toStdString();
        EXPECT_EQ(name.toStdString(), (found.isEmpty() ? given : found).toStdString());
    }
}

TEST_F(LibraryDrawings, APlacedDrawingKnowsItsNamesAndPictures) {
    const AcDbObjectId desk = place("辦公桌\\辦公桌1600");
    QString text;
    EXPECT_TRUE(kiv_GetLibDwgBlockName(desk, text));
    EXPECT_EQ(text, "辦公桌1600");
    EXPECT_TRUE(kiv_GetLibDwgNameInTxt(desk, text));
    EXPECT_EQ(text, path("LIB\\辦公家具\\辦公桌\\辦公桌1600"));
    // QString(text) copies the input, because the same call writes its result to text.
    EXPECT_TRUE(GetQuoPicturePath(QString(text), true, text));
    EXPECT_EQ(text, path("LIB/辦公家具/辦公桌/KivXk_辦公桌1600.jpg"));
    EXPECT_TRUE(QFile::exists(text));

    run("POINT\n0,0");
    const AcDbObjectId point = AcDbDatabase::working().lastEntity();
    EXPECT_FALSE(kiv_GetLibDwgNameInTxt(point, text));

    const AcDbObjectId chair = place("辦公椅\\會客椅");
    EXPECT_FALSE(kiv_ReplaceBlockId(chair, point));
    EXPECT_FALSE(kiv_ReplaceBlockId(point, chair));
    EXPECT_TRUE(kiv_ReplaceBlockId(chair, desk));
    kiv_GetDwgBlockName(chair, text);
    EXPECT_EQ(text, "辦公桌1600");
}

TEST_F(LibraryDrawings, OnlyADrawingsOnlyProductNamesItsPicture) {
    write("kivdat/photo.jpg", "x");
    addProduct({.dwgname = "MARKER", .colorpic = "Null"});
    addProduct({.dwgname = "FOUND", .colorpic = "PHOTO.JPG", .framepic = "D:\\pictures\\frame.bmp"});
    addProduct({.dwgname = path("LIB\\A\\FULL"), .colorpic = "/gone/full.jpg"});
    addProduct({.dwgname = "TWO", .colorpic = "photo.jpg"});
    addProduct({.dwgname = "TWO", .colorpic = "photo.jpg"});
    // Null counts as no picture, and a picture that is missing gives only its file name, which is
    // put beside the drawing: /gone/full.jpg becomes LIB/A/full.jpg. TWO has two products, so
    // neither speaks for the drawing and the drawing's own name is used.
    const struct {
        const char* drawing;
        bool frame;
        const char* picture;
    } cases[] = {{"marker.dwg", false, "LIB/A/MARKER.jpg"}, {"marker", true, "LIB/A/KivXk_MARKER.jpg"},
                 {"found", false, "kivdat/photo.jpg"},      {"found", true, "LIB/A/frame.bmp"},
                 {"full.dwg", false, "LIB/A/full.jpg"},     {"two", false, "LIB/A/TWO.jpg"}};
    QString picture;
    for (const auto& each : cases) {
        EXPECT_TRUE(GetQuoPicturePath(QString("D:\\old\\lib\\a\\") + each.drawing, each.frame, picture));
        EXPECT_EQ(picture.toStdString(), path(each.picture).toStdString());
    }
    EXPECT_FALSE(GetQuoPicturePath("D:\\elsewhere\\two", false, picture));
}

TEST_F(LibraryDrawings, AKitchenUnitComesWithItsSizesAndItsProduct) {
    const QString folder = path("LIB/家具設計圖庫/櫥柜/");
    QDir().mkpath(folder);
    // bare.dwg is saved before the size attributes exist; sold.dwg and unsold.dwg both have them
    // and differ in whether a product names them.
    run("POINT\n0,0\nSAVEAS\n" + folder + "bare.dwg");
    for (const char* size : {"length\n0,0\n9\n0\n600", "width\n0,0\n9\n0\n550", "height\n0,0\n9\n0\n720"})
        run(QString("ATTDEF\n") + size);
    run("SAVEAS\n" + folder + "sold.dwg\nSAVEAS\n" + folder + "unsold.dwg");
    addProduct({.cpbm = "K1", .type = "G60", .dwgname = "SOLD"});

    QString file, type, code;
    double length = 0, width = 0, height = 0;
    const auto choose = [&](const QString& name, bool isTaken) {
        return withAnswers("[櫥柜] 圖形=" + name + " OK", [&] {
            EXPECT_EQ(kiv_SelectCabDwgFromLib(file, length, width, height, type, code), isTaken);
        });
    };
    choose("sold.dwg", true);
    EXPECT_EQ(file, folder + "sold.dwg");
    EXPECT_EQ(std::tuple(length, width, height, type, code), std::tuple(600, 550, 720, "G60", "K1"));
    choose("unsold.dwg", true);
    EXPECT_EQ(type + code, "");
    EXPECT_TRUE(choose("bare.dwg", false).contains("此模型沒有給定<寬/深/高>信息!"));
    // The refused drawing leaves the previous choice standing.
    EXPECT_EQ(file, folder + "unsold.dwg");
}

TEST_F(LibraryDrawings, ConvertingLeavesOtherFurnitureAloneAndPurgesInOneStep) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    place("辦公桌\\辦公桌1600");
    const QString before = run("LIST\nall");
    for (const char* command : {"Product3dTo2d\nall", "Product2dTo3d\nall"}) {
        // Added outside the command, so the single U below takes back the purge and not the block
        // itself.
        const AcDbObjectId unused = drawing.addBlock("*U");
        run(command);
        EXPECT_TRUE(unused.isErased());
        EXPECT_EQ(run("LIST\nall"), before);
        run("U");
        EXPECT_FALSE(unused.isErased());
    }
}

} // namespace
