#pragma once

#include "tests/kivadd/shell/install_root.h"

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"

#include <QTextStream>

// A fresh drawing for each test, and scripts that work in it.
class Drawing : public InstallRoot {
protected:
    Drawing() {
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        acrxEntryPoint(AcRx::kLoadDwgMsg, 0);
    }

    static QString run(const QString& script) {
        QString printed;
        QTextStream out(&printed);
        EXPECT_EQ(runScript(script, out), 0) << printed.toStdString();
        return printed;
    }

    // Does the work as a command whose questions these lines answer.
    static void withAnswers(const QString& answers, std::function<void()> work) {
        addCommand("Test", "TestWork", std::move(work));
        run("TestWork\n" + answers);
        removeGroup("Test");
    }
};
