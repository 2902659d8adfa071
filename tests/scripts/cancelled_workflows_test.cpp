#include "platform/editor/output.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <QThreadPool>

#include <iostream>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

// Esc ends a command at each question of the workflows, and leaves what was there before it.

namespace {

// Work on each answer at once, so that what was done before the Esc stays.
const QStringList kStepwise = {"LINE",         "PLINE",       "LAYER",           "CHPROP",      "PEDIT",
                               "OFFSET",       "DeGroup",     "BoardTrim",       "BoardExtend", "openBd",
                               "closeBd",      "OpenDrawer",  "CloseDrawer",     "Assemble",    "DetailTable",
                               "ATTEDIT",      "ParamUnit",   "cpDiasDowel",     "LIBINSERT",   "FsDeskBdFix",
                               "AddEndColoum", "ReportNoDwg", "CreateQuoReport", "FoldScr2"};

// Has pressed Esc and leaves each dialog that comes back.
struct Person : InputSource, DialogDriver {
    Person() {
        setInputSource(this);
        setDialogDriver(this);
    }
    InputAnswer ask(const InputRequest& request) override {
        asked += request.prompt;
        return {};
    }
    bool isScript() const override { return false; }
    std::optional<QString> nextAnswer() override { return {}; }
    void print(const QString&) override {}
    void tell(const QString&) override {}
    void fail(const QString&) override {}

    QString asked;
};

// On one core the solids get no threads of their own.
void stayOnOneCore() {
    cpu_set_t core;
    CPU_ZERO(&core);
    CPU_SET(sched_getcpu(), &core);
    ASSERT_EQ(sched_setaffinity(0, sizeof core, &core), 0);
}

// Gives a script its lines, one by one. At each question the process splits, and its copy presses Esc there.
class Interrupted : public QIODevice {
public:
    explicit Interrupted(const QByteArray& script) : lines(script.split('\n')) {
        open(ReadOnly | Unbuffered);
    }
    bool isSequential() const override { return true; }

protected:
    qint64 readData(char* data, qint64) override {
        if (person)
            endCopy();
        if (next == lines.size())
            return 0;
        QByteArray line = lines[next++].trimmed();
        if (!isCommandActive()) {
            stepBefore = AcDbDatabase::working().undoName();
            firstLine = next;
        }
        const bool isAnswer = !line.isEmpty() && !line.contains(" = ") && !strchr("#?[", line[0]);
        if (isCommandActive() && isAnswer && isNew() && split())
            line = "<esc>";
        return qstrlen(qstrcpy(data, (line + '\n').constData()));
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    // Many workflows bring the same question of a command.
    bool isNew() const {
        static QStringList known;
        const QString question = runningCommand() + QString::number(next - firstLine);
        const bool isKnown = known.contains(question);
        known += question;
        return !isKnown;
    }

    // True in the copy. That has only the thread which splits, and would wait for others for ever.
    bool split() {
        QThreadPool::globalInstance()->waitForDone(); // which ends its threads
        const pid_t copy = fork();
        if (copy == 0) {
            constexpr unsigned kLongest = 60; // seconds
            alarm(kLongest);
            command = runningCommand();
            person.emplace();
            return true;
        }
        int status = -1;
        waitpid(copy, &status, 0);
        EXPECT_EQ(status, 0) << runningCommand().toStdString() << ", line " << next;
        return false;
    }

    [[noreturn]] void endCopy() const {
        const QString step = AcDbDatabase::working().undoName();
        const bool isStep = step != stepBefore && !kStepwise.contains(command);
        if (!person->asked.isEmpty())
            std::cout << "After Esc it asks " << person->asked.toStdString() << std::endl;
        if (isStep)
            std::cout << "After Esc U takes back " << step.toStdString() << std::endl;
        _exit(isStep || !person->asked.isEmpty());
    }

    const QList<QByteArray> lines;
    qsizetype next = 0, firstLine = 0;
    QString stepBefore; // the command: what U would take back
    QString command;
    std::optional<Person> person; // in the copy
};

} // namespace

TEST_F(Installed, EscEndsACommandAtEachOfItsQuestions) {
    stayOnOneCore();
    const QString usualFolder = QDir::currentPath();
    for (const char* place : {"/../samples", "/../tests/scripts"}) {
        const QDir scripts(dataFolder() + place);
        for (const QString& script : scripts.entryList({"*.kiv"})) {
            SCOPED_TRACE(script.toStdString());
            QFile file(scripts.filePath(script));
            ASSERT_TRUE(file.open(QIODevice::ReadOnly));
            const QString drawing = script.chopped(3) + "dxf";
            QFile::copy(scripts.filePath(drawing), path(drawing));
            QDir::setCurrent(folder.path());
            Interrupted lines(file.readAll());
            QTextStream input(&lines);
            QString printed;
            QTextStream out(&printed);
            runCommand("NEW");
            runScript(input, out);
            QDir::setCurrent(usualFolder);
        }
    }
}
