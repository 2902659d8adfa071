/*
 * Checks the quotation for screens: what counts as the same product, how prices by the piece and
 * by the square metre come about, and what happens when a screen has no product. sold makes a
 * priced segment, the runs and units are drawn from such segments, and quote turns the items into
 * one line of text, with "refused" first if the count was broken off. Answers to the dialogs are
 * scripted.
 */
#include "kivoffice/screens/statistics/screen_quotation.h"

#include "kivoffice/screens/units/single_unit.h"
#include "platform/editor/selection.h"
#include "tests/kivoffice/screens/runs/drawn_runs.h"

namespace {

struct ScreenQuotation : Installed {
    // Numbers that the database doesn't know leave the stored products as they are.
    static ScrSegment sold(double width, const QString& type, const QString& standard, double price) {
        ScrSegment segment(width, 1355);
        segment.product = {.number = 900, .type = type, .standard = standard, .unitprice = price};
        return segment;
    }

    static std::string quote(const AcDbObjectIdArray& entities, const QString& answers) {
        std::vector<tagUnionQuoData> items;
        QStringList rows;
        withAnswers(answers, [&] {
            if (!GetFoldScreensQuotation(entities, items))
                rows << "refused";
        });
        for (const auto& [product, quantity] : items)
            rows << QString("%1 %2 %3 %4")
                        .arg(quantity)
                        .arg(product.type, product.standard)
                        .arg(product.unitprice);
        return rows.join("; ").toStdString();
    }
};

TEST_F(ScreenQuotation, EqualScreensAreCountedAndTheSizesOfAProductStayTogether) {
    // Upper and lower case make no difference to a product, but a price of 100.002 does. By the
    // piece the widths 1000 and 800.4 fall into one row. The gap and the plain line are not
    // counted.
    const AcDbObjectIdArray runs = {
        drawStraightRun({0, 0}, {1, 0}, {sold(1000, "A", "s", 100), {}, sold(1000, "B", "s", 100)}),
        drawPolyline(AcDbPolyline({{{0, 0}}, {{1, 0}}})),
        drawStraightRun({0, 0}, {1, 0}, {sold(800.4, "a", "S", 100), sold(1000, "a", "s", 100.002)})};
    EXPECT_EQ(quote(runs, "[602] OK"), "2 A s 100; 1 A s 100.002; 1 B s 100");
    // A run is 1355 + 145 = 1500 high, so 800.4 * 1500 is 1.2006 square metres and costs 120.06.
    // Widths now part the rows, but those of A still come before B, although B was met earlier
    // than the second run.
    EXPECT_EQ(
        quote(runs, "[602] 按平方米報價 OK"),
        "1 A 1000*1500*50 150; 1 A 800.4*1500*50 120.06; 1 A 1000*1500*50 150.003; 1 B 1000*1500*50 150");
    // The choices of this quotation are kept for the next one. Cancel there neither changes them
    // nor refuses the count: the price is still by the square metre, and the sizes are written the
    // other way round.
    quote(runs, "[602] 1188 OK");
    EXPECT_EQ(quote({runs[0]}, "[602] Cancel"), "1 A 1500*1000*50 150; 1 B 1500*1000*50 150");
}

TEST_F(ScreenQuotation, ASingleUnitIsSoldWithItsSideAllowance) {
    FoldScreen2 unit;
    ASSERT_TRUE(unit.InitData("619"));
    unit.sideAllow = 10;
    unit.segments = {sold(980, "A", "s", 100)};
    unit.segments[0].unit.endPt = {980, 0, 0};
    ASSERT_TRUE(unit.Rebuild());
    // The width is 980 + 2 * 10 = 1000 and the height 1355 + 173 = 1528, which makes 1.528 square
    // metres at 100.
    EXPECT_EQ(quote({unit.GetId()}, "[602] 按平方米報價 OK"), "1 A 1000*1528*50 152.8");
}

TEST_F(ScreenQuotation, AScreenThatIsLeftWithoutAProductEndsTheCount) {
    const AcDbObjectId priced = drawStraightRun({0, 0}, {1, 0}, {sold(1000, "A", "s", 100)}),
                       open = drawStraightRun({0, 0}, {1, 0}, {sold(1000, "A", "s", 100), {800, 1200}});
    // The second segment of the second run has no product. Leaving the design with Cancel or with
    // OK comes to the same as long as it still has none.
    EXPECT_EQ(quote({priced, open}, "[384] Cancel"), "refused");
    EXPECT_EQ(quote({priced, open}, "[384] OK\n[message] yes"), "refused");
    // A run of nothing but a gap asks no question and gives an empty quotation, which is not a
    // refusal.
    EXPECT_EQ(quote({drawStraightRun({0, 0}, {1, 0}, {{}})}, ""), "");
}

// What is selected would cover that it is lit.
TEST_F(ScreenQuotation, OfAllThatAreSelectedOnlyTheOneThatLacksAProductStandsOut) {
    // Notes what is lit and selected at the moment the quotation asks, since that can't be seen
    // once the call has returned. It gives no answer, so the count is refused.
    struct Onlooker : NobodyThere {
        std::optional<QString> nextAnswer() override {
            lit = AcDbDatabase::working().highlightedEntities();
            selected = selectedEntities();
            return {};
        }
        AcDbObjectIdArray lit, selected;
    };
    const AcDbObjectIdArray screens = {drawStraightRun({0, 0}, {1, 0}, {sold(1000, "A", "s", 100)}),
                                       drawStraightRun({0, 0}, {1, 0}, {{800, 1200}})};
    changeSelection(screens, false);
    Onlooker onlooker;
    std::vector<tagUnionQuoData> items;
    EXPECT_FALSE(GetFoldScreensQuotation(screens, items));
    EXPECT_EQ(onlooker.lit, AcDbObjectIdArray{screens[1]});
    EXPECT_EQ(onlooker.selected, AcDbObjectIdArray());
}

} // namespace
