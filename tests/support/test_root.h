#pragma once

#include "platform/dialogs/dialog.h"
#include "platform/dialogs/driver.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/editor/paths.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTextStream>

// Cancels what opens outside of a script, so that no test waits for a person.
struct NobodyThere : DialogDriver {
    NobodyThere() { setDialogDriver(this); }
    ~NobodyThere() override { setDialogDriver(nullptr); }
    std::optional<QString> nextAnswer() override { return std::nullopt; }
    void tell(const QString&) override {}
    void fail(const QString& reason) override { ADD_FAILURE() << reason.toStdString(); }
};

// An empty install root for each test, its files, and scripts that run in it.
class TestRoot : public testing::Test {
protected:
    TestRoot();
    ~TestRoot() override;

    QString path(const QString& name) const { return folder.filePath(name); }
    void write(const QString& name, const QByteArray& content) const;
    QByteArray read(const QString& name) const;

    static QString run(const QString& script); // gives what it prints
    // Does the work as a command whose questions these lines answer.
    static QString withAnswers(const QString& answers, std::function<void()> work);

    QTemporaryDir folder;
    QTemporaryDir temporaryFolder; // the program's, so that its workbooks go with the test
    const QString usualTemporaryFolder = QDir::tempPath();
    NobodyThere nobody;
    Dialog anyDialog; // brings the application object that windows need
};

// The program as a new user has it: all data installed, all modules started, an empty drawing. Only what a
// test changes in systemParameters() it has to put back itself.
class Installed : public TestRoot {
protected:
    Installed();
    ~Installed() override;

    static QString restart(); // unloads the modules and loads them again; gives what they print
};
