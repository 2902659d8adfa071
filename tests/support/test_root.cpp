#include "tests/support/test_root.h"

#include "platform/editor/installation.h"
#include "platform/editor/modules.h"
#include "platform/editor/ucs.h"
#include "platform/editor/variables.h"
#include "tests/support/built_files.h"

#include <QRegularExpression>

TestRoot::TestRoot() {
    QDir(folder.path()).mkpath("kivdat");
    QDir(folder.path()).mkpath("user");
    setInstallRoot(folder.path());
    qputenv("TMPDIR", QFile::encodeName(temporaryFolder.path()));
}

TestRoot::~TestRoot() { qputenv("TMPDIR", QFile::encodeName(usualTemporaryFolder)); }

void TestRoot::write(const QString& name, const QByteArray& content) const {
    QFile file(path(name));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
}

QByteArray TestRoot::read(const QString& name) const {
    QFile file(path(name));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : "(no file)";
}

// A wrong answer is a fault of the test; what a command couldn't make is for the test to look at.
QString TestRoot::run(const QString& script) {
    static const QRegularExpression wrongAnswer("^第 \\d+ 行:", QRegularExpression::MultilineOption);
    QString printed;
    QTextStream out(&printed);
    runScript(script, out);
    EXPECT_FALSE(printed.contains(wrongAnswer)) << printed.toStdString();
    return printed;
}

QString TestRoot::withAnswers(const QString& answers, std::function<void()> work) {
    addCommand("Test", "TestWork", std::move(work));
    const QString printed = run("TestWork\n" + answers);
    removeGroup("Test");
    return printed;
}

Installed::Installed() {
    EXPECT_TRUE(prepareRoot(folder.path(), dataFolder(), moduleFolder()));
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
    resetUcs();
    acedSetVar("pickstyle", 1);
    restart();
}

Installed::~Installed() { unloadModules(); }

QString Installed::restart() {
    QString none, printed;
    QTextStream script(&none), out(&printed);
    runScript(script, out, false, [] {
        unloadModules();
        return acedArxLoad("kivadd.arx");
    });
    return printed;
}
