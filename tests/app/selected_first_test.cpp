#include "platform/editor/selection.h"
#include "platform/editor/variables.h"
#include "tests/support/describe.h"
#include "tests/support/test_root.h"

#include <QRegularExpression>

namespace {

// Somebody at the window who cancels every question and dialog.
struct Canceller : InputSource {
    Canceller() { setInputSource(this); }
    ~Canceller() override { setInputSource(nullptr); }
    InputAnswer ask(const InputRequest& request) override {
        asked.push_back(request.kind);
        return {};
    }
    void print(const QString& text) override { printed += text; }
    bool isScript() const override { return false; }

    // How many entities the command took without asking for them.
    int taken() const {
        static const QRegularExpression count("選取了 (\\d+) 個物體");
        return count.match(printed).captured(1).toInt();
    }
    bool asksForSelection() const { return !asked.empty() && asked.front() == InputRequest::Selection; }

    std::vector<InputRequest::Kind> asked;
    QString printed;
};

using SelectedFirst = Installed;

// A cabinet of two boards in one group, picked by a click on one of them, and a line beside it. What a
// command can't use isn't taken: it asks, and so it does when nothing is selected any more.
TEST_F(SelectedFirst, IsTakenAsFarAsTheCommandCanUseIt) {
    run("leftright\n[左右旁板] OK\n0,0\nmakegroup\n$-1 $-2\nLINE\n2000,0\n2000,500\n<enter>");
    const AcDbObjectIdArray entities = AcDbDatabase::working().entities();
    struct {
        const char* command;
        int ofCabinet, ofLine;
    } const cases[] = {
        {"ERASE", 2, 1},       {"MOVE", 2, 1},          {"CHPROP", 2, 1},       {"makegroup", 2, 1},
        {"DeGroup", 2, 1},     {"BoardNameCode", 2, 0}, {"TMark", 2, 0},        {"HideBoard", 2, 0},
        {"CheckFix", 2, 0},    {"MatList", 2, 0},       {"PriceList", 2, 0},    {"CreateQuoReport", 2, 0},
        {"SetSldLine", 1, 1},  {"BoardBreak", 1, 0},    {"Par_Justify1", 1, 0}, {"Adjust_InnerDist", 1, 0},
        {"AttachToBd", 0, 1},  {"EraseHW", 0, 0},       {"UniteDim", 0, 0},     {"FsFix", 0, 0},
        {"FsBuild2d3d", 0, 0}, {"Product2dTo3d", 0, 0}, {"HideAttdef", 0, 0},
    };
    acedSetVar("pickstyle", 1);
    for (const auto& [command, ofCabinet, ofLine] : cases) {
        SCOPED_TRACE(command);
        const auto use = [&](const AcDbObjectIdArray& clicked, int expected) {
            const std::vector<std::string> before = describe(AcDbDatabase::working());
            if (!clicked.empty())
                changeSelection(clicked, false);
            {
                Canceller person;
                EXPECT_TRUE(runCommand(command));
                EXPECT_EQ(person.taken(), expected);
                EXPECT_EQ(person.asksForSelection(), expected == 0);
            }
            EXPECT_TRUE(selectedEntities().empty());
            if (describe(AcDbDatabase::working()) != before)
                run("U");
            EXPECT_EQ(describe(AcDbDatabase::working()), before);
        };
        use({entities.front()}, ofCabinet);
        use({}, 0);
        use({entities.back()}, ofLine);
    }
}

} // namespace
