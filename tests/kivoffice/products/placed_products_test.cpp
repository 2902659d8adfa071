/*
 * Checks how placed drawings are matched with products for a quotation. An entity may carry a
 * product number in its extended data; without one, a drawing's sole product is taken, and
 * otherwise a dialog asks and stores the answer on the entity. Equal products are then merged into
 * items with a quantity. Scripts answer the dialogs, and a question that stays without an answer
 * makes the quotation fail.
 */
#include "kivoffice/products/placed_products.h"

#include "kivoffice/database/product_database.h"
#include "platform/drawing/entity.h"
#include "platform/editor/output.h"
#include "tests/support/test_root.h"

#include <QRegularExpression>

namespace {

// 辦公桌1400 has the products 1 and 2, 職員椅 has 7, 會客椅 has none.
struct PlacedProducts : Installed {
    static AcDbObjectId place(const QString& drawing) {
        run("LIBINSERT\n辦公家具\\" + drawing + "\n5000,0\n0");
        return AcDbDatabase::working().entities().back();
    }
    static AcDbObjectId placeDesk() { return place("辦公桌\\辦公桌1400"); }

    static int numberOf(AcDbObjectId entity) {
        int number = -1;
        kiv_ReadQuoXdata(entity, number);
        return number;
    }

    // "2x7" for two of product 7.
    QString quoteAll(const QString& answers = {}) {
        // Runs over the whole drawing and keeps what was printed, so that a test can count the
        // questions.
        QStringList found;
        printed = withAnswers(answers, [&] {
            std::vector<tagUnionQuoData> items;
            if (!kiv_GetAllFittingsQuotation1(AcDbDatabase::working().entities(), items))
                found << "failed";
            for (const tagUnionQuoData& item : items)
                found << QString("%1x%2").arg(item.quantity).arg(item.product.number);
        });
        return found.join(' ');
    }

    QString printed;
};

} // namespace

TEST(UnionOfProducts, OnlyWhatTheCustomerSeesKeepsThemApart) {
    // 1 and 3 merge: case is ignored, and a price difference of 1e-11 counts as rounding. A cent
    // more or another class keeps products apart. The merged item keeps the record that came
    // first.
    const std::vector<tagUnionQuoData> items = UnionQuotationData({
        {.number = 1, .name = "Desk", .unitprice = 10, .colorpic = "first"},
        {.number = 2, .name = "Desk", .unitprice = 10.01},
        {.number = 3, .name = "DESK", .unitprice = 10 + 1e-11, .colorpic = "other"},
        {.number = 4, .name = "Desk", .unitprice = 10, .productClass = "used"},
    });
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(items[0].quantity, 2);
    EXPECT_EQ(items[0].product.colorpic, "first");
    EXPECT_EQ(items[2].product.number, 4);
}

TEST_F(PlacedProducts, ADrawingWithOneProductNeedsNoQuestion) {
    run("LINE\n0,0\n9,9\n<enter>");
    EXPECT_EQ(quoteAll(), "");
    const AcDbObjectId chair = place("辦公椅\\職員椅");
    run("MIRROR\n$-1\n0,0\n0,1\nN");
    EXPECT_EQ(quoteAll(), "2x7");
    EXPECT_EQ(numberOf(chair), -1);
}

TEST_F(PlacedProducts, EachOpenOneIsAskedForOnce) {
    const AcDbObjectId first = placeDesk(), second = placeDesk();
    // The first answer is stored although the second desk is cancelled, so the next run asks just
    // once.
    EXPECT_EQ(quoteAll("[769] 產品:2 OK\n[769] Cancel"), "failed");
    EXPECT_EQ(numberOf(first), 2);
    EXPECT_EQ(numberOf(second), -1);
    EXPECT_EQ(quoteAll("[769] 產品:1 OK"), "1x2 1x1");
    EXPECT_EQ(printed.count("還未指定報價數據"), 1);

    // The first desk's number now leads nowhere, so it is asked for again; product 1 then serves
    // both desks, 2x1.
    DeleteQuoDataInDb(2);
    EXPECT_EQ(quoteAll("[769] OK"), "2x1");
    EXPECT_EQ(numberOf(first), 1);
}

TEST_F(PlacedProducts, AProductThatIsAddedOnTheWayServesTheFollowingOnes) {
    place("辦公椅\\會客椅");
    place("辦公椅\\會客椅");
    // Adding an empty product reveals the current number; the one added in the dialog gets the
    // next.
    QuotationData before;
    ASSERT_TRUE(AddOneQuoDataToDb(before));
    EXPECT_EQ(quoteAll("[769] 1054@@5,5 menu:32771\n[538] 名稱=會客椅 單位=張 類型=辦公椅 OK\n[769] OK"),
              "2x" + QString::number(before.number + 1));
    EXPECT_EQ(printed.count("還未指定報價數據"), 1);
}

TEST_F(PlacedProducts, OnlyTheSoleProductOfADrawingBringsItsOwnPicture) {
    write("own.jpg", "picture");
    for (const int number : {2, 7}) {
        std::unique_ptr<QuotationData> product;
        ASSERT_TRUE(kiv_ReadQuoDatabyId(number, product));
        product->colorpic = path("own.jpg");
        UpdateQuoDataInDb(*product);
    }
    const AcDbObjectId desk = placeDesk(), chair = place("辦公椅\\職員椅");
    // Two products share the desk's drawing, so without this number a dialog would ask, and no
    // script answers here.
    kiv_WriteQuoXdata(desk, 2);
    std::vector<tagUnionQuoData> items;
    ASSERT_TRUE(kiv_GetAllFittingsQuotation1({desk, chair}, items));
    EXPECT_EQ(items.at(0).product.colorpic, path("LIB/辦公家具/辦公桌/辦公桌1400.jpg"));
    EXPECT_EQ(items.at(1).product.colorpic, path("own.jpg"));
    EXPECT_EQ(items.at(1).product.framepic, path("LIB/辦公家具/辦公椅/KivXk_職員椅.jpg"));
}

TEST_F(PlacedProducts, TheOneThatIsAskedForIsMarkedWhereItStands) {
    struct Onlooker : NobodyThere {
        // Called while the dialog waits for input, when marker and highlighting can be seen;
        // giving no answer then ends the quotation.
        std::optional<QString> nextAnswer() override {
            marker = temporaryVectors();
            lit = AcDbDatabase::working().highlightedEntities();
            return {};
        }
        std::vector<TemporaryVector> marker;
        AcDbObjectIdArray lit;
    };
    const AcDbObjectId desk = placeDesk();
    // With the coordinate system moved and turned, a marker placed by its coordinates would miss
    // the desk at 5000,0,0.
    run("UCS\n3\n100,0,0\n100,1,0\n99,0,0");
    Onlooker onlooker;
    std::vector<tagUnionQuoData> items;
    EXPECT_FALSE(kiv_GetAllFittingsQuotation1({desk}, items));

    EXPECT_EQ(onlooker.lit, AcDbObjectIdArray{desk});
    EXPECT_EQ(onlooker.marker.size(), 12u);
    for (const TemporaryVector& side : onlooker.marker)
        EXPECT_NEAR(side.from.distanceTo({5000, 0, 0}), 1000, 1e-6);
    EXPECT_TRUE(temporaryVectors().empty());
    EXPECT_TRUE(AcDbDatabase::working().highlightedEntities().empty());
}

TEST_F(PlacedProducts, AChoiceIsCopiedOnlyToTheSameDrawing) {
    const AcDbObjectId desk = placeDesk(), other = placeDesk(), chair = place("辦公椅\\職員椅");
    // The copy is offered to $2 and $3, but the chair is another drawing and is skipped. The
    // Cancel afterwards leaves the first desk itself without a number.
    run("ATTEDIT\n$1\n[769] 產品:2 產品:2@@ menu:32774\n$2 $3\n[769] Cancel");
    EXPECT_EQ((std::vector{numberOf(desk), numberOf(other), numberOf(chair)}), (std::vector{-1, 2, -1}));
    run("ModifyQuoData\n$2\n[769] OK"); // opens on its present product
    EXPECT_EQ(numberOf(other), 2);
    run("ModifyQuoData\n$2\n[769] 產品:1 OK\nU");
    EXPECT_EQ(numberOf(other), 2);
}

TEST_F(PlacedProducts, ACabinetMayStayOutOfTheQuotation) {
    run("LINE\n0,0\n9,9\n<enter>");
    const AcDbObjectId cabinet = AcDbDatabase::working().entities().back();
    // The rows build on each other: the last has no answers and must find the number 2 that the
    // row before it stored.
    const struct {
        QString answers;
        bool quoted;
        int number;
    } cases[] = {{"[193] Close", true, 0},
                 {"[193] 此產品不參與報價 OK", false, 0},
                 {"[193] OK\n[769] Cancel", true, 0},
                 {"[193] OK\n[769] 產品:2 OK", true, 2},
                 {"", true, 2}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.answers.toStdString());
        withAnswers(expected.answers, [&] {
            QuotationData product;
            bool quoted = true;
            EXPECT_EQ(kiv_GetCabinetDwgQuoData("辦公桌1400", cabinet, product, quoted), expected.number != 0);
            EXPECT_EQ(quoted, expected.quoted);
            EXPECT_EQ(product.number, expected.number);
        });
    }
    const QString menu = withAnswers("[769] 產品:1 產品:1@@ menu?\n[769] OK",
                                     [&] { kiv_ModifyCabinetQuoData("辦公桌1400", cabinet); });
    EXPECT_TRUE(menu.contains(QRegularExpression(R"([\[(][^\n|]*復制到)"))) << menu.toStdString();
    EXPECT_EQ(numberOf(cabinet), 1);
}

TEST_F(PlacedProducts, AListWithoutANumberCountsAsNone) {
    const AcDbObjectId chair = place("辦公椅\\職員椅");
    // The list holds a short and no usable product number, so the chair falls back on its sole
    // product 7. A stored 0 is not taken as none: the quotation then fails.
    AcDbObjectPointer<AcDbEntity>(chair, AcDb::kForWrite)
        ->setXData({{XCode::Application, kProductNumberApp}, {XCode::Short, 1}});
    EXPECT_EQ(quoteAll(), "1x7");
    kiv_WriteQuoXdata(chair, 0);
    EXPECT_EQ(quoteAll(), "failed");
}
