#include "platform/editor/commands.h"

#include "platform/dialogs/driver.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/cancelled_dialogs.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/input.h"
#include "platform/editor/module_calls.h"
#include "platform/editor/output.h"
#include "platform/editor/point_text.h"
#include "platform/editor/ucs.h"
#include "platform/editor/warnings.h"
#include "platform/text_encoding.h"

#include <QCoreApplication>
#include <QScopeGuard>

#include <deque>

namespace {

struct LispFunction {
    QString name; // with its "C:"
    int code;
    QString module;
    MenuEntry menu;
};

// A command on its way, with the answers that it was sent with.
struct RunningCommand {
    std::vector<CommandArgument> answers;
    bool sent = false;
    size_t next = 0;
    bool isPaused = false; // the user gives the answer
    bool failed = false;
    QStringList warnings; // that it has shown
    QString name;
    AcDbObjectIdArray picked;
};

std::deque<RunningCommand> running; // innermost last
int commandsBegun = 0;              // by the user, without those that they run
std::deque<QString> posted;
std::vector<LispFunction> lispFunctions;
std::vector<Menu> menus;
std::vector<QString> calls;
InputSource nobody;
InputSource* source = &nobody;
bool hasMoved = false; // the pointer, with the last answer

// A person has cancelled a question, and with it the running command: it asks and shows nothing more. Only a
// dialog that he had left for that question comes back; when he has chosen another command, only one that
// would lose his input.
struct Leaving : CancelledDialogs {
    explicit Leaving(bool forAnother) : forAnother(forAnother) {}
    void comesBack(bool hasUnsaved) override;

    const bool forAnother;
};
std::optional<Leaving> leaving;
bool escapeSkips = false;

void Leaving::comesBack(bool hasUnsaved) {
    if (!forAnother || hasUnsaved)
        leaving.reset();
}

std::vector<Command>& commandTable() {
    static std::vector<Command> table = drawingCommands();
    return table;
}

std::function<void()> findCommand(const QString& name) {
    for (const Command& command : commandTable()) {
        if (sameText(command.name, name))
            return command.run;
    }
    for (const LispFunction& function : lispFunctions) {
        if (sameText(function.name, "C:" + name))
            return [function] { callModule(function.module, AcRx::kInvkSubrMsg, function.code); };
    }
    return {};
}

// These walk through the steps of the drawing's history and so can't be steps themselves.
bool isHistoryCommand(const QString& name) {
    return sameText(name, "U") || sameText(name, "UNDO") || sameText(name, "REDO");
}

// A coordinate system that a typed command leaves behind belongs to its step. Otherwise "U" would pass over
// such a command and take back the work before it.
void runTyped(const std::function<void()>& handler) {
    const AcGeMatrix3d current = ucsMatrix(), noted = AcDbDatabase::working().userSystem();
    handler();
    AcDbDatabase& drawing = AcDbDatabase::working(); // it may be another one now
    if (ucsMatrix() != current)
        drawing.setUserSystem(ucsMatrix());
    else if (drawing.userSystem() != noted)
        setUcs(drawing.userSystem());
}

// One command is one step of the history, whatever other commands it runs.
bool run(const QString& name, RunningCommand command) {
    const std::function<void()> handler = findCommand(name);
    if (!handler)
        return false;
    const bool outermost = running.empty();
    const bool isStep = outermost && !isHistoryCommand(name);
    if (outermost) {
        ++commandsBegun;
        offerSelection();
    }
    if (isStep)
        AcDbDatabase::working().beginUndoStep(name);
    const bool typed = outermost && !command.sent;
    command.name = name;
    running.push_back(std::move(command));
    typed ? runTyped(handler) : handler();
    if (outermost)
        leaving.reset();
    const RunningCommand ended = std::move(running.back());
    running.pop_back();
    if (isStep)
        AcDbDatabase::working().endUndoStep();
    if (outermost) {
        forgetTracking();
        endSelection();
        runPostedCommands();
    }
    const bool answeredAll =
        std::all_of(ended.answers.begin() + ended.next, ended.answers.end(),
                    [](const CommandArgument& a) { return a == CommandArgument(QString()); });
    return !ended.failed && answeredAll;
}

// The running command, when a handler sent it.
RunningCommand* sentCommand() { return !running.empty() && running.back().sent ? &running.back() : nullptr; }

InputAnswer toAnswer(const CommandArgument& argument) {
    InputAnswer answer;
    if (auto text = std::get_if<QString>(&argument)) {
        answer.kind = text->isEmpty() ? InputAnswer::Enter : InputAnswer::Text;
        answer.text = *text;
    } else if (auto point = std::get_if<AcGePoint3d>(&argument)) {
        answer.kind = InputAnswer::Point;
        answer.point = *point;
        answer.hasPoint = true;
    } else if (auto number = std::get_if<double>(&argument)) {
        answer.kind = InputAnswer::Text;
        answer.text = QString::number(*number, 'g', 17);
    } else {
        answer.kind = InputAnswer::Entities;
        if (auto entity = std::get_if<AcDbObjectId>(&argument))
            answer.entities = {*entity};
        else
            answer.entities = std::get<AcDbObjectIdArray>(argument);
    }
    return answer;
}

} // namespace

bool acedCommand(const QString& name, const std::vector<CommandArgument>& answers) {
    return run(name, {.answers = answers, .sent = true});
}

bool runCommand(const QString& line) {
    const QString name = line.trimmed();
    if (!findCommand(name))
        return false;
    run(name, {});
    return true;
}

void acedPostCommand(const QString& line) {
    posted.push_back(line);
    if (qApp)
        QMetaObject::invokeMethod(qApp, runPostedCommands, Qt::QueuedConnection);
}

void runPostedCommands() {
    while (running.empty() && !posted.empty()) {
        const QString line = posted.front();
        posted.pop_front();
        if (!runCommand(line))
            reportFault(QString("沒有命令「%1」。").arg(line.trimmed()));
    }
}

void addMenu(const QString& title, const QStringList& sections) {
    auto menu = std::ranges::find(menus, title, &Menu::title);
    if (menu == menus.end())
        menu = menus.insert(menu, {title, {}});
    // A later module gives a section that it names again its place among its own.
    menu->sections.removeIf([&](const QString& section) { return sections.contains(section); });
    menu->sections += sections;
}

std::vector<Menu> registeredMenus() { return menus; }

bool addCommand(const QString& group, const QString& name, std::function<void()> handler,
                const MenuEntry& menu) {
    if (name.isEmpty() || !handler)
        return false;
    for (const Command& command : commandTable()) {
        if (sameText(command.name, name))
            return false;
    }
    commandTable().push_back({group, name, std::move(handler), menu});
    return true;
}

void removeGroup(const QString& group) {
    std::erase_if(commandTable(), [&](const Command& command) { return sameText(command.group, group); });
}

std::vector<Command> registeredCommands() {
    std::vector<Command> commands = commandTable();
    for (const LispFunction& function : lispFunctions) {
        const QString name = function.name.mid(2);
        if (!function.menu.text.isEmpty())
            commands.push_back({{}, name, findCommand(name), function.menu});
    }
    return commands;
}

QStringList commandNames() {
    QStringList names;
    for (const Command& command : commandTable())
        names << command.name;
    for (const LispFunction& function : lispFunctions)
        names << function.name.mid(2);
    return names;
}

bool isCommandActive() { return !running.empty(); }

void leaveCommand() { leaving.emplace(true); }

bool isCancelled() { return leaving.has_value(); }

EscapeSkips::EscapeSkips() { escapeSkips = true; }
EscapeSkips::~EscapeSkips() { escapeSkips = false; }

bool FreshLook::isDue() {
    constexpr std::chrono::milliseconds kMoment(100); // nobody gets to another program and back in that
    const auto now = std::chrono::steady_clock::now();
    if (isCommandActive() && command == commandsBegun && now - time < kMoment)
        return false;
    command = commandsBegun;
    time = now;
    return true;
}

QString runningCommand() { return running.empty() ? QString() : running.front().name; }

AcDbObjectIdArray pickedEntities() { return running.empty() ? AcDbObjectIdArray() : running.front().picked; }

static bool isNewToCommand(const QString& text) {
    if (running.empty())
        return true;
    QStringList& shown = running.front().warnings;
    if (shown.contains(text))
        return false;
    shown += text;
    return true;
}

void warnOnce(const QString& text) {
    if (isNewToCommand(text))
        messageBox(text);
}

void tellOnce(const QString& text) {
    if (isNewToCommand(text))
        tell(text);
}

void acedDefun(const QString& name, int code, const MenuEntry& menu) {
    acedUndef(name, code);
    lispFunctions.push_back({name, code, callingModule(), menu});
}

void acedUndef(const QString& name, int) {
    std::erase_if(lispFunctions, [&](const LispFunction& function) { return sameText(function.name, name); });
}

bool acedInvoke(const std::vector<CommandArgument>& call) {
    QStringList texts;
    for (const CommandArgument& argument : call) {
        const InputAnswer answer = toAnswer(argument);
        QString text = answer.text;
        if (answer.kind == InputAnswer::Point)
            text = pointText(answer.point);
        for (AcDbObjectId entity : answer.entities)
            text += QLatin1Char('#') + entity.handle();
        texts << text;
    }
    recordCall(texts.join(QLatin1Char(' ')));
    return false;
}

void recordCall(const QString& call) { calls.push_back(call); }
std::vector<QString> recordedCalls() { return calls; }

void acedMenuCmd(const QString& text) {
    recordCall(text);
    source->changeMenu(text);
}

void setInputSource(InputSource* next) { source = next ? next : &nobody; }
InputSource& inputSource() { return *source; }

void workUnheard(const std::function<void()>& work) {
    struct Nobody : InputSource, DialogDriver {
        void print(const QString&) override {}
        std::optional<QString> nextAnswer() override { return {}; }
        void tell(const QString&) override {}
        void fail(const QString&) override {}
    } deaf;
    const auto hearAgain = qScopeGuard([listener = source, driver = dialogDriver(), heard = running] {
        source = listener;
        setDialogDriver(driver);
        running = heard;
    });
    source = &deaf;
    setDialogDriver(&deaf);
    running = {{.sent = true}}; // one without answers
    work();
}

InputAnswer nextAnswer(const InputRequest& request) {
    hasMoved = false;
    RunningCommand* sent = sentCommand();
    if (sent) {
        const bool atEnd = sent->failed || sent->next == sent->answers.size();
        sent->failed = atEnd;
        if (atEnd)
            return {};
        const CommandArgument& argument = sent->answers[sent->next++];
        sent->isPaused = argument == CommandArgument(kPause);
        if (!sent->isPaused)
            return toAnswer(argument);
    }
    withdrawSelection();
    const InputAnswer answer = leaving ? InputAnswer() : source->ask(request);
    if (answer.kind == InputAnswer::Escape && !leaving && !escapeSkips && !running.empty() &&
        !source->isScript())
        leaving.emplace(false);
    hasMoved = answer.moveOnly;
    if (!running.empty() && !answer.moveOnly)
        std::ranges::copy(answer.entities, std::back_inserter(running.front().picked));
    if (sent && answer.kind == InputAnswer::Escape)
        sent->failed = true;
    else if (sent && answer.moveOnly)
        --sent->next; // the pointer is still on its way
    return answer;
}

bool isPointerMoving() { return hasMoved; }

void rejectAnswer(const QString& reason) {
    RunningCommand* sent = sentCommand();
    if (sent && !sent->isPaused) {
        source->tell(reason);
        return failCommand();
    }
    if (sent)
        --sent->next; // the pause goes on until an answer fits
    source->reject(reason);
}

void failCommand() {
    if (!running.empty())
        running.back().failed = true;
}

bool isSentCommand() { return sentCommand(); }

bool isAnsweredByHand() { return !source->isScript() && !isSentCommand(); }
