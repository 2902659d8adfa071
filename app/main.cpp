#include "platform/editor/input.h"
#include "platform/editor/modules.h"
#include "platform/editor/paths.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QFile>
#include <QTextStream>

namespace {

// Makes the folder what a new installation is: modules reachable in arx/, the data files that are missing.
void prepareRoot(const QString& folder) {
    QDir().mkpath(folder + QStringLiteral("/kivdat"));
    QFile::link(QStringLiteral(KIV_MODULE_DIR), folder + QStringLiteral("/arx"));
    const QDir data(QStringLiteral(KIV_DATA_DIR));
    for (const QString& name : data.entryList(QDir::Files))
        QFile::copy(data.filePath(name), folder + QStringLiteral("/kivdat/") + name);  // never replaces a file
    setInstallRoot(folder);
}

bool readAll(const QString& name, QString& text) {
    QFile file(name);
    bool opened = name == QLatin1String("-") ? file.open(stdin, QIODevice::ReadOnly) : file.open(QIODevice::ReadOnly);
    if (opened)
        text = QString::fromUtf8(file.readAll());
    return opened;
}

}  // namespace

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    QCommandLineParser arguments;
    arguments.addOption({QStringLiteral("root"), QStringLiteral("Keeps settings and data files in DIR."),
                         QStringLiteral("DIR"), QDir::homePath() + QStringLiteral("/.local/share/kiv")});
    arguments.addOption({QStringLiteral("script"), QStringLiteral("Runs FILE without a window; - is the input."),
                         QStringLiteral("FILE")});
    arguments.addPositionalArgument(QStringLiteral("drawing"), QStringLiteral("The drawing to open."));
    arguments.addHelpOption();
    arguments.process(application);

    prepareRoot(QDir(arguments.value(QStringLiteral("root"))).absolutePath());
    acedArxLoad(QStringLiteral("kivadd.arx"));
    QString script;
    if (!readAll(arguments.value(QStringLiteral("script")), script))
        return 1;
    QTextStream out(stdout);
    return runScript(script, out);
}
