/*
 * Checks what screens keep and pass on once they are in the drawing: their own cover shapes,
 * copied sizes, products and the numbers shown beside their faces. The helpers build a screen,
 * forget the object and reopen it by its id, so a test sees what was stored and not what was left
 * in memory. Prompts are answered through withAnswers. Covers are compared by volume, which
 * turning and mirroring leave as it is.
 */
#include "kivadd/model/attribute_editor.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivoffice/database/product_database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/sql/connection.h"
#include "tests/kivoffice/screens/model/built_screens.h"

namespace {

class ScreenBase : public Installed {
protected:
    // EXPECT is used because a fatal assertion can't leave a function that returns a value.
    template <class Screen> static AcDbObjectId built() {
        Screen screen;
        standOnXAxis(screen, {ScrLay(1000, ScrLay::Wood)});
        EXPECT_TRUE(screen.Rebuild());
        return screen.id;
    }
    static std::unique_ptr<FoldScreenBase> open(AcDbObjectId id) { return openAs<FoldScreenBase>(id); }
    static QString pick(AcDbObjectId id) { return "$#" + id.handle(); }
    static double cover(AcDbObjectId id) { return Pieces(id, "屏風外蓋").volume; }

    // The answer "all" offers every screen in the drawing as a target, so it is up to the copying
    // to pass over those that a row doesn't suit.
    static void copy(AcDbObjectId from, const QStringList& rows) {
        AcDbObjectIdArray targets;
        withAnswers("all", [&] { open(from)->AttribCopy(targets, rows); });
    }
    static void modifyCover(AcDbObjectId screen, const QString& answers) {
        withAnswers(answers, [&] { open(screen)->AttribModify("外蓋樣式\t"); });
    }
    // A roof, scaled to 18 by 45: its centre lies 6 outside the path.
    static AcDbObjectId drawRoof() { return drawOutline({{{0, 50}}, {{10, 0}}, {{10, 100}}}, true); }
    // The triangle's area, 18 * 45 / 2 = 405, times the way of its centre: two uprights of 1115
    // and 1000 across. Each of the two mitred corners lengthens both sides that meet there by 6,
    // which makes 4 * 6.
    static constexpr double kUnderRoof = 405 * (2 * 1115 + 1000 + 4 * 6);
};

TEST_F(ScreenBase, ItsOwnCoverSurvivesBesideWoodGrainWhereverItIsTurned) {
    const AcDbObjectId screen = built<FoldScreen>(), roof = drawRoof();
    const double builtIn = cover(screen);
    // Giving up at the prompt must leave the built-in cover, type 0, in place.
    modifyCover(screen, "<esc>");
    EXPECT_EQ(open(screen)->outCoverType, 0);
    modifyCover(screen, pick(roof));
    EXPECT_NEAR(cover(screen), kUnderRoof, 0.01);
    // From here on the screen has to manage with its own copy of the outline.
    AcDbDatabase::working().erase(roof);

    // The count is compared after the loop, to show that turning, mirroring and rebuilding leave
    // no stray entities in model space.
    const size_t entities = kiv_RetrieveBlock(AcDbDatabase::working().modelSpace()).size();
    for (const QString& command : {QString("ROTATE\n%1\n0,0\n90"), QString("MIRROR\n%1\n0,0\n100,30\nY")}) {
        run(command.arg(pick(screen)));
        // The second round starts from what the first one stored, so an error that adds up would
        // show.
        for (int again = 0; again < 2; ++again)
            ASSERT_TRUE(open(screen)->Rebuild());
        EXPECT_NEAR(cover(screen), kUnderRoof, 0.01);
    }
    EXPECT_EQ(kiv_RetrieveBlock(AcDbDatabase::working().modelSpace()).size(), entities);

    withAnswers("5000,5000", [&] { open(screen)->AttribExtract("外蓋樣式\t自定義"); });
    AcDbExtents box;
    AcDbObjectPointer<AcDbEntity>(AcDbDatabase::working().lastEntity())->getGeomExtents(box);
    // The outline comes back in the size it was drawn, 10 by 100, with its middle at the point
    // given: 5000 - 5 and 5000 - 50.
    EXPECT_EQ(box.minPoint, (AcGePoint3d{4995, 4950, 0}));

    modifyCover(screen, "2");
    EXPECT_NEAR(cover(screen), builtIn, 0.01);
}

TEST_F(ScreenBase, SizesOfAFamilyAreCopiedOnlyWithinIt) {
    const AcDbObjectId regular = built<FoldScreen>(), frame = built<FoldScreen1>(),
                       other = built<FoldScreen1>();
    open(frame)->SetInnerCoverThick(33, true);
    // The first row reaches the regular screen too, while the second changes just the other screen
    // of the frame series.
    copy(frame, {"屏風厚\t60", "頂鋁厚\t33"});
    EXPECT_EQ(open(regular)->H, 60);
    EXPECT_EQ(open(regular)->innerCoverThick, 15);
    EXPECT_EQ(open(other)->innerCoverThick, 33);

    // The copy above made it 60, but kUnderRoof holds for a cover 45 wide, which goes with 50.
    open(regular)->SetH(50, true);
    modifyCover(regular, pick(drawRoof()));
    const AcDbObjectId second = built<FoldScreen>();
    copy(regular, {"外蓋樣式\t自定義", "連接件厚\t15"});
    EXPECT_EQ(open(other)->innerCoverThick, 15);
    // With the source gone, the second screen can be rebuilt only if it got a cover shape of its
    // own.
    AcDbDatabase::working().erase(regular);
    ASSERT_TRUE(open(second)->Rebuild());
    EXPECT_NEAR(cover(second), kUnderRoof, 0.01);
}

TEST_F(ScreenBase, ProductsComeFromTheDatabaseAsLongAsItHasThem) {
    QuotationData product{.name = "布屏", .type = "A-1", .unitprice = 100, .productClass = "屏風單元"};
    ASSERT_TRUE(AddOneQuoDataToDb(product));
    FoldScreen screen;
    standOnXAxis(screen, {ScrLay(1000)});
    // The copies are made before the product is set, so the first and last segments have none and
    // their price stays 0.
    screen.segments.resize(3, screen.segments[0]);
    screen.segNumPerDir = {3};
    screen.segments[1].product = product;
    ASSERT_TRUE(screen.Rebuild());
    // Opens the screen anew for each price, since that is when the database is consulted.
    const auto price = [&](int segment) { return open(screen.id)->segments[segment].product.unitprice; };

    product.unitprice = 120;
    ASSERT_TRUE(UpdateQuoDataInDb(product));
    EXPECT_EQ((std::array{price(0), price(1), price(2)}), (std::array{0.0, 120.0, 0.0}));
    CDatabase elsewhere; // has another product under that number
    ASSERT_TRUE(OpenOdbcDatabase(path("kivdat/Quotation.mdb"), elsewhere));
    ASSERT_TRUE(
        elsewhere.execute("UPDATE ProductInfo SET kiv_origin = 'other' WHERE number = ?", {product.number}));
    // The number now belongs to a product of another origin, so the price stored with the screen,
    // 100, is used.
    EXPECT_EQ(price(1), 100);
    // Rebuilding while the number is taken must not lose the tie to the product: once the origin
    // is back, 120 is found again.
    ASSERT_TRUE(open(screen.id)->Rebuild());
    ASSERT_TRUE(elsewhere.execute("UPDATE ProductInfo SET kiv_origin = ? WHERE number = ?",
                                  {product.origin, product.number}));
    EXPECT_EQ(price(1), 120);
    ASSERT_TRUE(DeleteQuoDataInDb(product.number));
    EXPECT_TRUE(open(screen.id)->segments[1].product == screen.segments[1].product);

    // A record that breaks off before its end has to read as no product at all.
    ResbufList cut = AcDbObjectPointer<AcDbEntity>(screen.id)->xData("FS_QUODATA");
    cut.erase(cut.end() - 5, cut.end());
    screen.setXData(cut);
    EXPECT_EQ(price(1), 0);

    screen.segments[1].product.SetEmpty();
    ASSERT_TRUE(screen.Rebuild());
    EXPECT_FALSE(AcDbObjectPointer<AcDbEntity>(screen.id)->hasXData("FS_QUODATA"));
}

TEST_F(ScreenBase, AnInstalledProductMayBeMadeTheUsersOwn) {
    std::unique_ptr<QuotationData> sample, current;
    ASSERT_TRUE(kiv_ReadQuoDatabyId(16, sample));
    QuotationData changed = *sample;
    changed.name = "高隔間";
    changed.type = "G-20";
    changed.unitprice = 3100;
    ASSERT_TRUE(UpdateQuoDataInDb(changed));
    // The old sample still finds the changed product, although name, type and price differ.
    // Another class under the same number, as below, is not accepted.
    ASSERT_TRUE(readStoredProduct(*sample, current));
    EXPECT_EQ(current->unitprice, 3100);
    sample->productClass = "廚柜單元"; // what an earlier release stored under this number
    EXPECT_FALSE(readStoredProduct(*sample, current));
}

TEST_F(ScreenBase, FaceNumbersStandBesideTheirFacesInAnyCoordinateSystem) {
    const AcDbObjectId screen = built<FoldScreen>();
    run("UCS\n3\n300,700,50\n300,800,50\n0,700,50");
    // Makes sure that the UCS took effect, as the test would prove nothing in world coordinates.
    ASSERT_NE(ucsToWorld({}), AcGePoint3d{});
    clearTemporaryVectors();
    open(screen)->DisPlayFace1Face2();
    // The first three strokes belong to face 1 and the other nine to face 2.
    ASSERT_EQ(temporaryVectors().size(), 3u + 9);
    EXPECT_TRUE(temporaryVectors()[1].to.isEqualTo({500, -325, 0}, {1e-6}));
    EXPECT_TRUE(temporaryVectors().back().to.isEqualTo({568, 125, 0}, {1e-6}));
}

TEST_F(ScreenBase, FaceNumbersGoAlongWithANewDesign) {
    const auto screen = open(built<FoldScreen>());
    CAttributeDlg editor;
    for (const double width : {1000, 800}) {
        screen->segments.front().width = width;
        screen->PrepareDataForAttrib(editor);
        // Still twelve after the second design, so the earlier numbers were removed before the new
        // ones were drawn.
        ASSERT_EQ(temporaryVectors().size(), 3u + 9);
        EXPECT_NEAR(temporaryVectors()[1].to.x, width / 2, 1e-6);
    }
}

// It turns left about the origin, so face 1 is on its outside.
TEST_F(ScreenBase, FaceNumbersOfAnArcStandBesideItsMiddle) {
    FoldScreen screen;
    // A bulge is the tangent of a quarter of the angle: tan 22.5 = sqrt 2 - 1 gives a quarter
    // circle, here of radius 1000 about the origin.
    screen.InitUnitsData(drawOutline({{{1000, 0}, std::numbers::sqrt2 - 1}, {{0, 1000}}}));
    ASSERT_TRUE(screen.Rebuild());
    clearTemporaryVectors();
    screen.DisPlayFace1Face2();
    ASSERT_EQ(temporaryVectors().size(), 3u + 9);
    for (size_t i = 0; i < temporaryVectors().size(); ++i) {
        const AcGePoint3d from = temporaryVectors()[i].from;
        EXPECT_EQ(from.distanceTo({}) > 1000, i < 3) << i;
        // The middle of the arc lies at 45 degrees. The 0.15 leaves room for the width of the
        // digits.
        EXPECT_NEAR(acutAngle({}, from), fullTurn / 8, 0.15);
    }
}

} // namespace
