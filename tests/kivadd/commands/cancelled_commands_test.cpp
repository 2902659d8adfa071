#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/editor/ucs.h"
#include "platform/editor/variables.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/built_files.h"
#include "tests/support/describe.h"
#include "tests/support/person.h"
#include "tests/support/test_root.h"

#include <QRegularExpression>

// Whoever starts a command by mistake, or changes his mind halfway, finds everything as it was, at once.

namespace {

// Answers so many questions as somebody who tries a command out, and cancels the rest.
class Trial : public InputSource, public DialogDriver {
public:
    explicit Trial(int answers) : left(answers) {
        setInputSource(this);
        setDialogDriver(this);
    }
    ~Trial() override {
        setInputSource(nullptr);
        setDialogDriver(nullptr);
    }

    InputAnswer ask(const InputRequest& request) override {
        EXPECT_FALSE(escaped) << "it asks on";
        print(request.prompt);
        // The object snap is the user's own, but where he opens something: that is an angle or a way.
        static const QStringList opening = {"openBd", "OpenDrawer"};
        if (request.isPlace) {
            EXPECT_EQ(acedGetVar("osmode").toInt() == 0, opening.contains(runningCommand()))
                << shown.toStdString();
        }
        escaped = !mayAnswer();
        if (escaped)
            return {};
        const AcDbObjectIdArray entities = AcDbDatabase::working().entities();
        const bool isPick = request.kind == InputRequest::Entity || request.kind == InputRequest::Selection;
        InputAnswer answer{.kind = InputAnswer::Enter, .endsSelection = true};
        if (isPick && !entities.empty()) {
            answer.kind = InputAnswer::Entities;
            answer.entities = {entities[left % entities.size()]};
        } else if (request.kind == InputRequest::Point || request.kind == InputRequest::Track) {
            answer.kind = InputAnswer::Point;
            answer.point = AcGePoint3d(100 * left, 50 * left * left, 0);
            answer.hasPoint = true;
        }
        return answer;
    }

    // Who asks is only told when an answer is meant for another.
    std::optional<QString> nextAnswer() override {
        static const QRegularExpression dialog("^對話框 (?:\\d+ )?(\\S+)「");
        const QString refused = std::exchange(refusal, {});
        if (refused.isEmpty())
            return "[nobody]";
        if (!mayAnswer())
            return std::nullopt;
        const QString name = dialog.match(refused).captured(1);
        return name.isEmpty() ? "[message] yes" : '[' + name + "] OK";
    }
    void fail(const QString& reason) override { refusal = reason; }
    void print(const QString& text) override { shown += text.trimmed() + '\n'; }
    void tell(const QString& text) override { print(text); }
    bool isScript() const override { return false; }

    bool cancelled = false;
    QString shown;

private:
    bool mayAnswer() {
        cancelled = cancelled || left == 0;
        return !cancelled && left-- > 0;
    }

    int left;
    bool escaped = false; // a question, and with it the command
    QString refusal;
};

const AcGeMatrix3d kEarlierSystem = AcGeMatrix3d::translation(AcGeVector3d(10, 20, 30));
const AcGeMatrix3d kSystem = kEarlierSystem * AcGeMatrix3d::rotation(0.5, AcGeVector3d(1, 2, 3));
const std::map<QString, int> kVariables = {
    {"osmode", 37}, {"orthomode", 1}, {"pickstyle", 0}, {"dispsilh", 0}};

void prepare() {
    runCommand("REGENALL"); // darkens what a check has lit
    for (const auto& [name, value] : kVariables)
        acedSetVar(name, value);
    resetUcs();
    setUcs(kEarlierSystem);
    setUcs(kSystem);
}

void expectOwnSettings() {
    for (const auto& [name, value] : kVariables)
        EXPECT_EQ(acedGetVar(name).toInt(), value) << name.toStdString();
    EXPECT_EQ(ucsMatrix(), kSystem);
    EXPECT_TRUE(restorePreviousUcs() && ucsMatrix() == kEarlierSystem) << "the system before is another one";
}

std::string drawn() {
    std::string text;
    std::vector<std::string> lines = describe(AcDbDatabase::working());
    lines.erase(lines.begin() + 2); // the registered applications: U leaves them
    for (const std::string& line : lines)
        text += line + '\n';
    return text;
}

struct CancelledCommands : Installed {
    ~CancelledCommands() override { AcDbDatabase::working().onChanged = {}; }

    // A question that nobody can cancel would be asked for ever; the later ones are like those before.
    static constexpr int kMostAnswers = 6;
    // One changes the drawing for another, one brings back what this test has undone.
    const QStringList notTried = {"NEW", "REDO"};
    // Work on each answer at once, so that a cancel only ends them. One U takes all back.
    const QStringList stepwise = {"LINE",        "PLINE",      "LAYER",       "DeGroup",  "BoardTrim",
                                  "BoardExtend", "OpenDrawer", "CloseDrawer", "Assemble", "DetailTable"};

    void expectNoTrace() {
        AcDbDatabase& drawing = AcDbDatabase::working();
        prepare();
        const std::string before = drawn();
        bool touched = false; // or there is nothing to compare
        drawing.onChanged = [&](const AcDbObjectIdArray& changed) { touched |= !changed.empty(); };
        for (const QString& command : commandNames()) {
            bool cancelled = !notTried.contains(command);
            for (int answers = 0; cancelled && answers < kMostAnswers; answers++) {
                prepare();
                const size_t groups = drawing.groups().size();
                Trial user(answers);
                ASSERT_TRUE(runCommand(command));
                cancelled = user.cancelled;
                SCOPED_TRACE(command.toStdString() + " with " + std::to_string(answers) + " answers:\n" +
                             user.shown.toStdString());
                if (cancelled) {
                    if (command != "UCS") // which notes one more earlier system each time
                        expectOwnSettings();
                    EXPECT_TRUE(drawing.highlightedEntities().empty()) << "something is still lit";
                }
                if (command != "SetGroupMode" && drawing.groups().size() <= groups) {
                    EXPECT_EQ(acedGetVar("pickstyle"), kVariables.at("pickstyle")) << "without a new group";
                }
                const bool isStep = drawing.undo();
                const bool mayBeStep = !cancelled || (answers > 0 && stepwise.contains(command));
                EXPECT_TRUE(mayBeStep || !isStep) << "U has something to take back";
                EXPECT_FALSE(drawing.undo()) << "one U isn't enough";
                if (std::exchange(touched, false)) {
                    ASSERT_EQ(drawn(), before);
                }
            }
        }
    }
};

} // namespace

TEST_F(CancelledCommands, LeaveNoTraceInAnEmptyDrawing) { expectNoTrace(); }

TEST_F(CancelledCommands, LeaveNoTraceInAWardrobe) {
    QFile sample(dataFolder() + "/../samples/wardrobe.kiv");
    ASSERT_TRUE(sample.open(QIODevice::ReadOnly));
    const QString usualFolder = QDir::currentPath();
    QDir::setCurrent(folder.path());
    run(sample.readAll() + "\nSAVEAS\nmade.dxf\nOPEN\nmade.dxf\n");
    expectNoTrace();
    QDir::setCurrent(usualFolder);
}

TEST_F(Installed, ADialogThatWasLeftForACancelledQuestionComesBack) {
    struct Form : Dialog {
        explicit Form(bool hasInput) : Dialog(0, "表"), hasInput(hasInput) {}
        bool hasUnsaved() const override { return hasInput; }
        const bool hasInput;
    };
    struct Leaver : Person {
        explicit Leaver(bool forAnother) : Person({}), forAnother(forAnother) {}
        InputAnswer ask(const InputRequest& request) override {
            if (forAnother)
                leaveCommand();
            return Person::ask(request);
        }
        const bool forAnother; // command, which he chooses instead of an answer
    };
    for (const auto& [forAnother, hasInput, comesBack] :
         {std::tuple(false, false, true), {true, false, false}, {true, true, true}}) {
        const Leaver person(forAnother);
        const Script hand({"[表] OK", "[表] OK"});
        Form form(hasInput);
        addCommand("Test", "Fill", [&] {
            form.exec();
            QString text;
            acedGetString("\n字:", text);
            EXPECT_TRUE(isCancelled());
            EXPECT_EQ(form.exec() == Dialog::OK, comesBack);
        });
        runCommand("Fill");
        removeGroup("Test");
        EXPECT_FALSE(isCancelled());
    }
}
