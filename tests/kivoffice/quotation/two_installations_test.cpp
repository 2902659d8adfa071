#include "kivoffice/products/placed_products.h"

#include "kivoffice/database/product_database.h"
#include "platform/editor/installation.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

namespace {

// Two colleagues each sell the library's visitor's chair, which has no installed product. It is the first
// product of their own, so both have the same number for it.
class TwoInstallations : public Installed {
protected:
    TwoInstallations() {
        for (const auto& [colleague, price] : {std::pair{"a", "900"}, {"b", "1100"}}) {
            goTo(colleague);
            run("NEW\nLIBINSERT\n辦公家具\\辦公椅\\會客椅\n0,0\n0\nCOPY\n$-1\n0,0\n900,0\nModifyQuoData\n$1\n"
                "[769] 1054@@5,5 menu:32771\n[538] 名稱=會客椅 單位=張 類型=辦公椅 單價=" +
                QString(price) + " OK\n[769] OK\nCOPY\n$1\n0,0\n0,900\nSAVEAS\n" + drawing(colleague));
        }
    }

    void goTo(const QString& colleague) {
        QDir().mkpath(path("shared"));
        ASSERT_TRUE(prepareRoot(path(colleague), dataFolder(), moduleFolder()));
        restart();
    }

    QString drawing(const QString& colleague) const { return path("shared/" + colleague + ".dxf"); }

    // The price of the three chairs, or that the user is asked. The second has no number of a product.
    QString quote(const QString& colleague, const QString& answers = {}) {
        run("OPEN\n" + drawing(colleague));
        std::vector<tagUnionQuoData> items;
        bool known = false;
        withAnswers(answers,
                    [&] { known = kiv_GetAllFittingsQuotation1(AcDbDatabase::working().entities(), items); });
        return known ? QString("%1x%2").arg(items.at(0).quantity).arg(items.at(0).product.unitprice) : "asks";
    }
    QString quoteBoth() { return quote("a") + ' ' + quote("b"); }

    void backUp(const QString& buttons) const {
        run("BackUp\n[1599] 備份目錄\n[file] " + path("shared") + "\n[1599] " + buttons +
            "\n[message] ok\n[1599] OK");
    }
};

TEST_F(TwoInstallations, QuoteEachOthersDrawingsRightlyOrAsk) {
    EXPECT_EQ(quoteBoth(), "asks 3x1100");
    EXPECT_EQ(quote("a", "[769] OK\n[769] OK"), "3x1100");
    goTo("a");
    EXPECT_EQ(quoteBoth(), "3x900 asks");
    QuotationData second{.dwgname = "會客椅"};
    ASSERT_TRUE(AddOneQuoDataToDb(second)); // leaves the copied chair open
    EXPECT_EQ(quote("a"), "asks");
}

TEST_F(TwoInstallations, TakeOverEachOthersProducts) {
    goTo("a");
    backUp("全部備份");
    goTo("b");
    backUp("全部恢復");
    EXPECT_EQ(quoteBoth(), "3x900 asks");

    // The drawing finds its products to choose from, though their names begin with another's path.
    const QString printed =
        run("OPEN\n" + drawing("b") + "\nModifyQuoData\n$1\n[769] 產品? 產品:1@@ menu:32774\n$3\n[769] OK");
    EXPECT_TRUE(printed.contains("產品: 1 行")) << printed.toStdString();
    EXPECT_FALSE(printed.contains("LIB\\")) << printed.toStdString();
    run("SAVE");
    EXPECT_EQ(quote("b"), "3x900");
    goTo("a");
    EXPECT_EQ(quote("b"), "3x900");
}

TEST_F(TwoInstallations, AskAfterTheDatabaseWasStartedAfresh) {
    QFile::remove(path("b/kivdat/Quotation.mdb"));
    QFile::remove(path("b/user/QuoDatabase.tdd"));
    restart();
    QuotationData other{.name = "螺絲包", .unitprice = 5};
    ASSERT_TRUE(AddOneQuoDataToDb(other));
    EXPECT_EQ(quoteBoth(), "asks asks");
}

} // namespace
