/*
 * Checks how expressions over named parameters are worked out, and how units and conditions use
 * them. Evaluation forgives slips, since stored units may hold them, while the check for typed
 * expressions refuses them. Messages are caught by running the code inside withAnswers.
 */
#include "kivparam/units/param_unit.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using Expressions = TestRoot;

TEST_F(Expressions, HaveTheirValues) {
    // The odd names test the lookup: 0 stays a number despite its parameter, but 1e3 and 1.5.2 are
    // found as names. Values are rounded to two decimals before use: 300.456 becomes 300.46, and
    // doubled gives 600.92, not 600.91.
    const ParamList parameters = {{"W", 600}, {"W1", 18}, {"odd", 300.456}, {"N", -3},
                                  {"", 7},    {"0", 9},   {"板 厚", 25},    {"1.5.2", 4},
                                  {"w", 1},   {"1e3", 2}, {"18MM", 17.5}};
    const std::pair<QString, double> cases[] = {
        // Names: whole, in any case, the first of two, and never a number
        {"W-W1", 582},
        {" w - w1 ", 582},
        {"ODD*2", 600.92},
        {"板 厚*2", 50},
        {"100+0", 100},
        {"1.5.2", 4},
        {"1E3", 2},
        {"W-18mm", 582.5},
        {"W-16 mm", 584}, // which none bears
        // Order, and rounding at every parenthesis
        {"2*(3+4)-1", 13},
        {"((1+2)*3)", 9},
        {"10-4-3", 3},
        {"24/4/2", 3},
        {"2+3*4", 14},
        {"10/3", 3.33},
        {"10/3*3", 10},
        {"(10/3)*3", 9.99},
        {".5+5.", 5.5},
        // Signs
        {"-5+3", -2},
        {"5-(2-5)", 8},
        {"4*(2-5)", -12},
        {"-(2-5)", 3},
        {"12/N", -4},
        {"5 - N", 8},
        {"2*-N", 6},
        {"N*N", 9},
        {"- 5 * + 2", -10},
        {"1-(1-(1-2))", -1},
        // Division by zero, and numbers beyond all bounds
        {"5/0", 0},
        {"7+5/(W-600)*2", 7},
        {"0/0+1", 1},
        {QString(200, u'9') + '*' + QString(200, u'9'), 0},
        // Slips that stored units may hold
        {"(W-36))", 564},
        {"(W-36))/2", 282},
        {"(3+4", 4},
        {"3+4)", 7},
        {"3)*2", 6},
        {"5*", 5},
        {"5+", 5},
        {"*5", 0},
        {".", 0},
        {"1+()", 1}};
    // The output must equal that of an empty run, so neither slips nor divisions by zero are
    // reported. Expressions without any operand have no value at all, which differs from 0.
    const QString printed = withAnswers("", [&] {
        for (const auto& [expression, value] : cases)
            EXPECT_EQ(valueOf(parameters, expression), value) << expression.toStdString();
        for (const QString empty : {"", "+", "(-)"})
            EXPECT_EQ(valueOf(parameters, empty), std::nullopt);
    });
    EXPECT_EQ(printed, withAnswers("", [] {}));
}

TEST_F(Expressions, LackNothingWhereTheyAreTyped) {
    // Several of these have a value in the test above, such as (W-36)) with 564. No parameters are
    // passed, so only the form is judged and not whether a name exists.
    for (const QString slip : {"2(18+2)", "3*(20+50", "(3+4", "3+4)", "3)*2", ")3(", "(1)(2)", "(1) W",
                               "W (2)", "(W-36))", "(H-K-18)/", "W- ", "(W-)/2", "H*/2", "(*K)"})
        EXPECT_FALSE(isComplete(slip)) << slip.toStdString();
    for (const QString sound : {"", "-(2-5)", "((1+2)*3)", "板 厚*2", "5 - N", "1+()", "-W", "2*-W", "5 "})
        EXPECT_TRUE(isComplete(sound)) << sound.toStdString();
}

TEST_F(Expressions, TheFirstUnknownNameIsReportedAndLeavesTheSizesAlone) {
    Param_Unit unit;
    unit.parameters = {{"L", 500}};
    unit.length = "L", unit.width = "L/2", unit.height = "L+X-Y";
    double L = 1, W = 2, H = 3;
    // Y is unknown too, but only X may be reported. Length and width could be worked out, yet no
    // size is written unless all three can be.
    const QString printed = withAnswers("", [&] { EXPECT_FALSE(unit.GetDimension(L, W, H)); });
    EXPECT_THAT(printed.toStdString(), testing::HasSubstr("表達式L+X-Y中含有無效參數X\n"));
    EXPECT_EQ(printed.count("表達式"), 1);
    EXPECT_EQ(std::tuple(L, W, H), std::tuple(1, 2, 3));

    unit.height = "L+1";
    EXPECT_TRUE(unit.GetDimension(L, W, H));
    EXPECT_EQ(std::tuple(L, W, H), std::tuple(500, 250, 501));
}

TEST_F(Expressions, ConditionsHoldBelowAtAndAboveTheirValue) {
    const std::pair<QString, QString> cases[] = {{">", "--+"},  {"<", "+--"},  {"=", "-+-"}, {">=", "-++"},
                                                 {"<=", "++-"}, {"!=", "+-+"}, {"<>", "+++"}};
    // The signs stand for 699.99, 700 and 700.01 in turn. The unknown relation <> holds for each
    // of them, and the condition on "other", which names no parameter, is passed over; otherwise
    // every result would be a minus.
    for (const auto& [relation, expected] : cases) {
        QString holds;
        for (double height : {699.99, 700.0, 700.01})
            holds += MatchDimZones({{"other", "=", 1}, {"h", relation, 700}}, {{"H", height}}) ? '+' : '-';
        EXPECT_EQ(holds, expected) << relation.toStdString();
    }
}
