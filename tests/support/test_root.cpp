#include "tests/support/test_root.h"

#include "platform/editor/installation.h"
#include "platform/editor/modules.h"
#include "platform/editor/ucs.h"
#include "tests/support/built_files.h"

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

QString TestRoot::run(const QString& script) {
    QString printed;
    QTextStream out(&printed);
    EXPECT_EQ(runScript(script, out), 0) << printed.toStdString();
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
