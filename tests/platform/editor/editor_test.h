#pragma once

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/editor/ucs.h"
#include "tests/support/entity_sizes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QTextStream>

// A new drawing for each test, and commands answered by script lines.
class EditorTest : public testing::Test {
protected:
    EditorTest() {
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        resetUcs();
    }
    ~EditorTest() override { removeGroup("test"); }

    int run(const QString& script) {
        printed.clear();
        QTextStream out(&printed);
        return runScript(script, out);
    }

    // Runs code as a command of its own, with the script's lines as its answers.
    int runInCommand(const std::function<void()>& code, const QString& answers = {}) {
        removeGroup("test");
        addCommand("test", "TESTCODE", code);
        return run("TESTCODE\n" + answers);
    }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

    QString printed;
};
