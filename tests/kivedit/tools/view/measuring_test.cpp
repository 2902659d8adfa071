#include "kivadd/shell/system_parameters.h"
#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "tests/kivedit/tools/placed_cabinet.h"
#include "tests/support/person.h"

#include <QApplication>

namespace {

using Measuring = PlacedCabinet;

// Picks a board and notes what is drawn while the command waits for Return, and whether the window of results
// was open before.
struct Onlooker : InputSource {
    explicit Onlooker(AcDbObjectId board) : board(board) {
        setInputSource(this);
        setDialogDriver(nullptr);
    }
    ~Onlooker() override {
        setInputSource(nullptr);
        setDialogDriver(usual);
    }
    void print(const QString&) override {}
    InputAnswer ask(const InputRequest& request) override {
        if (request.kind != InputRequest::Text) {
            hadWindow = std::ranges::any_of(QApplication::topLevelWidgets(), [](const QWidget* window) {
                return window->isVisible() && window->windowTitle() == "動態信息顯示";
            });
            return {.kind = InputAnswer::Entities, .entities = {board}};
        }
        seen = temporaryVectors();
        return {.kind = InputAnswer::Enter};
    }

    AcDbObjectId board;
    std::vector<TemporaryVector> seen;
    bool hadWindow = false;
    DialogDriver* const usual = dialogDriver();
};

TEST_F(Measuring, WhoeverPicksTheSameBoardTwiceIsAskedForAnother) {
    Person person({Person::click(entity(1)), Person::click(entity(1)), Person::click(entity(2))});
    runCommand("dist_in");
    EXPECT_THAT(person.heard, HasSubstr("這塊板已經選過"));
    EXPECT_THAT(person.heard, HasSubstr("兩塊板的距離: 764"));
}

TEST_F(Measuring, TheWindowOfResultsOpensBeforeTheQuestion) {
    ensureApplication();
    Onlooker user(entity(4));
    runCommand("GetPosFace");
    EXPECT_FALSE(user.hadWindow);
    runCommand("BdArea");
    EXPECT_TRUE(user.hadWindow);
}

TEST_F(Measuring, TheFaceAndTheEdgeNumbersShowOnTheBoardUntilReturn) {
    systemParameters().Arrow_Size = 60;
    systemParameters().EdgeNo_Size = 75; // 51 wide, 25 from the edge
    const struct {
        const char* command;
        int colour;
        AcGePoint3d lower, upper; // in the cabinet's own coordinates
    } cases[] = {
        {"GetPosFace", 5, {18, 0, 600}, {782, 300, 600}},
        {"GetPosFace", 3, {390, 140, 600}, {410, 160, 700}},
        {"GetEdge", 2, {-58, -100, 582}, {858, 400, 582}},
    };
    for (const auto& [command, colour, lower, upper] : cases) {
        Onlooker user(entity(4));
        runCommand(command);
        AcDbExtents box;
        for (const TemporaryVector& line : user.seen) {
            if (line.colour == colour) {
                box.addPoint(place().inverse() * line.from);
                box.addPoint(place().inverse() * line.to);
            }
        }
        EXPECT_LT(box.minPoint.distanceTo(lower) + box.maxPoint.distanceTo(upper), 1e-6) << colour;
        expectNothingLeftOver();
    }
}

TEST_F(Measuring, ResultsStandInTheMessageWindow) {
    addBoard("斜板", {}, 400, 300, {0, 0, 700}, {0.5, 0, std::sqrt(0.75)}, kY);
    addBoard("並排板", {}, 764, 300, {18, 400, 5}, kX, kY); // 5 higher than the bottom
    // Faces are offered in the order top, bottom, edges.
    const std::pair<const char*, const char*> cases[] = {
        {"Board_dim\n$3", "764x300x18"},
        {"BdArea\n$3", "底板面積: 0.22920 平方米"},
        {"BdCircum\n$3", "底板周長: 2.128 米"},
        {"dist_in\n$1\n$2", "兩塊板內側距: 764.0"},
        {"dist_center\n$2\n$1", "兩塊板中心距: 782.0"},
        {"dist_out\n$3\n$4", "兩塊板外側距: 600.0"},
        {"dist_center\n$3\n$6", "兩塊板中心距: 5.0"},
        {"dist_out\n$6\n$3", "兩塊板外側距: 23.0"},
        {"dist_center\n$3\n$3", "兩塊板中心距: 0.0"},
        {"dist_in\n$1\n$3", "兩塊板不平行!!"},
        {"facedist\n$1\nY\n$1\nN\nY", "兩面的距離：18.0"},
        {"facedist\n$2\nY\n$3\nN\nN\nN\nY", "兩面的距離：18.0"},
        {"facedist\n$1\nN\nY\n$2\nY", "兩面的距離：800.0"},
        {"facedist\n$1\nY\n$3\nY", "兩面不平行!"},
        {"FacesAngle\n$1\nY\n$3\nN\nN\nY", "兩面的夾角：90 度"},
        {"FacesAngle\n$3\nY\n$5\nY", "兩面的夾角：60 度 或 120 度"},
        {"FacesAngle\n$1\nY\n$2\nY", "兩面的夾角：0 度 或 180 度"},
    };
    for (int round = 0; round < 2; ++round) {
        for (const auto& [script, message] : cases) {
            EXPECT_THAT(printed(script), testing::EndsWith(std::string("[動態信息顯示] ") + message + '\n'));
            expectNothingLeftOver();
        }
        saveAndOpen();
    }
    EXPECT_THAT(printed("dist_in\n$1\n$2"), HasSubstr("兩塊板的距離: 764.000000"));
}

TEST_F(Measuring, ACancelOrAWrongPickSaysNothing) {
    run("LINE\n0,0\n100,0\n<enter>");
    for (const char* script :
         {"BdArea\n$5", "Board_dim\n<esc>", "dist_in\n$1\n$5", "dist_out\n$1\n<esc>", "facedist\n$1\n<esc>",
          "facedist\n$1\nY\n<esc>", "FacesAngle\n$1\nY\n$2\n<esc>", "GetEdge\n$5", "GetPosFace\n$1\n<esc>",
          "BoardUcs\n$1\nY\n<esc>"}) {
        EXPECT_THAT(printed(script), Not(HasSubstr("[動態信息顯示]"))) << script;
        expectNothingLeftOver();
    }
}

TEST_F(Measuring, BoardUcsLeavesTheCoordinateSystemOnTheFaceUntilItIsUndone) {
    const auto offTheCorner = [] {
        return ucsToWorld({764, 300, 0}).distanceTo(place() * AcGePoint3d{782, 300, 600});
    };
    run("LINE\n0,0\n100,0\n<enter>\nBoardUcs\n$4\nY\n0,0");
    EXPECT_LT(offTheCorner(), 1e-6);
    run("U");
    EXPECT_EQ(drawing().entities().size(), 5u);
    expectNothingLeftOver();
    run("REDO");
    EXPECT_LT(offTheCorner(), 1e-6);
}

} // namespace
