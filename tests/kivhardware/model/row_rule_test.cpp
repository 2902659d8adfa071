#include "kivhardware/model/older_fittings.h"
#include "kivhardware/model/standard_layout.h"

#include <gmock/gmock.h>

#include <numeric>

namespace {

using testing::DoubleNear;
using testing::ElementsAre;
using testing::Pointwise;

std::vector<double> placesOf(const std::vector<LayoutRow>& rows) {
    std::vector<double> places;
    for (double measured = 0; const LayoutRow& row : rows)
        places.push_back(measured += row.increment);
    return places;
}

// On another length, from what the fittings store.
std::vector<double> placesBy(const std::vector<RowRule>& rules, double length) {
    std::vector<double> places;
    for (const RowRule& rule : rules)
        places.push_back(RowRule(rule.text()).place(length).value_or(-1));
    return places;
}

TEST(RowRule, AnAutomaticRowBecomesTheOneOfTheNewLength) {
    for (const LayoutStyle style :
         {LayoutStyle::EccentricsAndDowels, LayoutStyle::Eccentrics, LayoutStyle::Dowels}) {
        for (int count = 1; count <= 5; ++count) {
            std::vector<RowRule> rules, ofCopy;
            for (const LayoutRow& row : automaticRows(style, count, 560, 9)) {
                rules.push_back(row.rule);
                ofCopy.push_back(
                    row.rule.movedTo(*row.rule.place(560) - 20, 535, 560)); // 20 in front, 5 behind
            }
            for (const double length : {300.0, 447.5, 560.0, 2040.0}) {
                SCOPED_TRACE(testing::Message() << count << " in style " << int(style) << " on " << length);
                std::vector<double> expected = placesOf(automaticRows(style, count, length, 9));
                EXPECT_THAT(placesBy(rules, length), Pointwise(testing::DoubleEq(), expected));
                for (double& place : expected)
                    place -= 20;
                EXPECT_THAT(placesBy(ofCopy, length - 25), Pointwise(DoubleNear(1e-6), expected));
            }
            EXPECT_EQ(rules.front().place(50).has_value(),
                      count == 1 && style != LayoutStyle::EccentricsAndDowels);
        }
    }
}

// A copy on a joint that is 25 shorter has the last cam 31 from its end, then 20, then at less than that.
TEST(RowRule, ACopiedRowGetsItsOwnLineWhereItWouldEndTooNear) {
    std::vector<RowRule> ofCopy;
    for (const LayoutRow& row : automaticRows(LayoutStyle::Eccentrics, 3, 560, 9))
        ofCopy.push_back(row.rule.movedTo(*row.rule.place(560), 535, 560));
    EXPECT_THAT(placesBy(ofCopy, 535), ElementsAre(56, 280, 504));
    EXPECT_THAT(placesBy(ofCopy, 577), ElementsAre(45, 301, 557));
    EXPECT_THAT(placesBy(ofCopy, 575), ElementsAre(63.5, 287.5, 511.5));
    for (RowRule& rule : ofCopy) // copied again from there
        rule = rule.movedTo(*rule.place(575), 600, 575);
    EXPECT_THAT(placesBy(ofCopy, 600), ElementsAre(44, 300, 556));
}

// What the fittings of earlier releases tell only by their places.
TEST(RowRule, IsReadFromWhereTheFittingsStand) {
    const std::vector<double> automatic = {58, 90, 250, 410, 442}; // on 500
    const struct {
        const char* name;
        std::vector<Row> rows; // the first is read
        double longer;
        std::vector<double> expected; // none: measured from one end
    } cases[] = {
        {"automatic", {{automatic, 500}}, 600, {44, 76, 300, 524, 556}},
        {"one erased", {{{58, 250, 410, 442}, 500}}, 600, {44, 300, 524, 556}},
        {"one added", {{{58, 90, 150, 250, 410, 442}, 500}}, 600, {44, 76, 150, 300, 524, 556}},
        {"a copy on a shorter board", {{automatic, 475}}, 585, {49, 81, 305, 529, 561}},
        {"a copy that lacks the last",
         {{{58, 90, 250, 410}, 475}, {automatic, 500}},
         585,
         {49, 81, 305, 529}},
        {"two on a rail", {{{44, 76}, 120}}, 300, {54, 246}},
        {"typed, the same from both ends",
         {{{100, 132, 250, 368, 400}, 500}},
         600,
         {100, 132, 300, 468, 500}},
        {"a copy of that", {{{100, 250, 400}, 480}, {{400, 100, 250}, 500}}, 580, {100, 300, 500}},
        {"a copy that lacks one", {{{100, 400}, 480}, {{400, 100, 250}, 500}}, 580, {100, 500}},
        {"measured", {{{50, 82, 300}, 500}}, 600, {}},
        {"measured, two", {{{37, 357}, 400}}, 500, {}},
    };
    for (const auto& [name, rows, longer, expected] : cases) {
        SCOPED_TRACE(name);
        const std::optional<std::vector<RowRule>> rules = readRules(rows).front();
        ASSERT_EQ(rules.has_value(), !expected.empty());
        if (rules) {
            EXPECT_THAT(placesBy(*rules, rows[0].length), Pointwise(DoubleNear(1e-6), rows[0].places));
            EXPECT_THAT(placesBy(*rules, longer), Pointwise(DoubleNear(0.11), expected));
        }
    }
}

} // namespace
