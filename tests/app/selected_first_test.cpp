#include "platform/editor/selection.h"
#include "platform/editor/variables.h"
#include "tests/support/describe.h"
#include "tests/support/test_root.h"

namespace {

// Somebody at the window who clicks at the first question, when that asks for a selection, and cancels the
// others and every dialog.
struct Person : InputSource {
    explicit Person(AcDbObjectIdArray clicks) : clicks(std::move(clicks)) { setInputSource(this); }
    ~Person() override { setInputSource(nullptr); }

    InputAnswer ask(const InputRequest& request) override {
        const bool isNew = std::exchange(prompt, request.prompt) != request.prompt;
        EXPECT_TRUE(!isNew || selectedEntities().empty() || request.kind != InputRequest::Selection)
            << "what an earlier question has selected is still shown";
        isAskedToSelect |= questions == 0 && request.kind == InputRequest::Selection;
        ++questions;
        if (!isAskedToSelect || clicks.empty() || questions > 2)
            return {};
        return questions == 1 ? InputAnswer{.kind = InputAnswer::Entities, .entities = clicks}
                              : InputAnswer{.kind = InputAnswer::Enter};
    }
    void print(const QString& text) override {
        if (text.contains("選取了"))
            taken = selectedEntities();
    }
    bool isScript() const override { return false; }

    const AcDbObjectIdArray clicks;
    QString prompt;
    AcDbObjectIdArray taken;
    bool isAskedToSelect = false;
    int questions = 0;
};

struct SelectedFirst : Installed {
    // A cabinet of two boards, one of which carries a line, and a line beside it.
    SelectedFirst() {
        run("leftright\n[左右旁板] OK\n0,0\nLINE\n9,9,9\n9,9,99\n<enter>\nAttachToBd\n$-1\n$1\n"
            "LINE\n2000,0\n2000,500\n<enter>");
    }

    struct Use {
        AcDbObjectIdArray taken;
        bool isAskedToSelect;
    };
    // What the command does is taken back.
    static Use use(const QString& command, const AcDbObjectIdArray& clickedBefore,
                   const AcDbObjectIdArray& clickedWhenAsked = {}) {
        AcDbDatabase& drawing = AcDbDatabase::working();
        const std::vector<std::string> before = described();
        Person person(clickedWhenAsked);
        for (AcDbObjectId id : clickedBefore)
            changeSelection({id}, false);
        EXPECT_TRUE(runCommand(command));
        EXPECT_TRUE(selectedEntities().empty());
        if (described() != before)
            drawing.undo();
        EXPECT_EQ(described(), before);
        return {person.taken, person.isAskedToSelect};
    }
    static std::vector<std::string> described() {
        std::vector<std::string> lines = describe(AcDbDatabase::working());
        lines.erase(lines.begin() + 2); // the registered applications: U leaves them
        return lines;
    }
    static AcDbObjectIdArray entities() { return AcDbDatabase::working().entities(); }
};

// The cabinet is one group. What a command can't use isn't taken: it asks, and so it does when nothing is
// selected any more.
TEST_F(SelectedFirst, IsTakenAsFarAsTheCommandCanUseIt) {
    run("makegroup\n$1 $2");
    const struct {
        const char* command;
        size_t ofCabinet, ofLine;
    } cases[] = {
        {"ERASE", 3, 1},
        {"MOVE", 3, 1},
        {"CHPROP", 3, 1},
        {"makegroup", 3, 1},
        {"DeGroup", 3, 1},
        {"SetSldLine", 3, 1},
        {"BoardNameCode", 2, 0},
        {"CheckFix", 2, 0},
        {"ShowHwHoles", 2, 0},
        {"BoardBreak", 2, 0},
        {"MatList", 2, 0},
        {"PriceList", 2, 0},
        {"CreateQuoReport", 2, 0},
        {"AttachToBd", 1, 1},
        // one board of a cabinet
        {"TMark", 1, 0},
        {"HideBoard", 1, 0},
        {"RevHideBoard", 1, 0},
        {"Par_Justify1", 1, 0},
        {"Adjust_InnerDist", 1, 0},
        {"EraseHW", 0, 0},
        {"UniteDim", 0, 0},
        {"FsBuild2d3d", 0, 0},
        {"Product2dTo3d", 0, 0},
        {"HideAttdef", 0, 0},
    };
    for (const auto& [command, ofCabinet, ofLine] : cases) {
        SCOPED_TRACE(command);
        const std::pair<AcDbObjectIdArray, size_t> selections[] = {
            {{entities().front()}, ofCabinet}, {{}, 0}, {{entities().back()}, ofLine}};
        for (const auto& [clicked, expected] : selections) {
            const Use made = use(command, clicked);
            EXPECT_EQ(made.taken.size(), expected);
            EXPECT_EQ(made.isAskedToSelect, expected == 0);
        }
    }
}

// Whether boards are grouped, and groups are picked as a whole or not; and the user finds that as he left it.
TEST_F(SelectedFirst, MeansTheSameAsWhatIsClickedWhenACommandAsks) {
    const QStringList notTried = {"NEW", "U", "UNDO", "REDO"}, switchGroupsOn = {"SetGroupMode", "makegroup"};
    size_t compared = 0;
    for (const char* grouping : {"", "makegroup\n$1 $2"}) {
        run(grouping);
        for (int pickstyle : {0, 1}) {
            for (const QString& command : commandNames()) {
                if (notTried.contains(command))
                    continue;
                for (AcDbObjectId clicked : {entities().front(), entities().back()}) {
                    SCOPED_TRACE(command.toStdString() + ' ' + grouping + ' ' + std::to_string(pickstyle));
                    acedSetVar("pickstyle", pickstyle);
                    const Use asked = use(command, {}, {clicked});
                    if (!switchGroupsOn.contains(command)) {
                        ASSERT_EQ(acedGetVar("pickstyle"), pickstyle);
                    }
                    acedSetVar("pickstyle", pickstyle);
                    if (!asked.isAskedToSelect)
                        break;
                    EXPECT_EQ(use(command, {clicked}).taken, asked.taken);
                    ++compared;
                }
            }
        }
    }
    EXPECT_GT(compared, 200u);
}

} // namespace
