#include "platform/editor/modules.h"
#include "tests/support/built_files.h"

#include "platform/editor/paths.h"
#include "tests/platform/editor/editor_test.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

using ModulesTest = EditorTest;

// The list of modules may hold anything; starting goes on with its next line.
TEST_F(ModulesTest, WhatIsNoModuleIsRefused) {
    QTemporaryDir root;
    QDir(root.path()).mkpath("arx");
    setInstallRoot(root.path());
    QFile text(root.filePath("arx/notes.arx"));
    text.open(QFile::WriteOnly);
    text.write("no library");
    text.close();
    // A library, but without an entry point.
    QFile::link(platformFile(), root.filePath("arx/other.arx"));
    for (const char* name : {"", "  ", "missing.arx", "notes.arx", "other.arx", "arx"})
        EXPECT_FALSE(acedArxLoad(name)) << name;
}

} // namespace
