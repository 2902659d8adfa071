#include "app/main_window.h"
#include "platform/editor/input.h"
#include "platform/editor/modules.h"
#include "platform/editor/paths.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QTextStream>

#include <cerrno>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Makes the folder what a new installation is: modules reachable in arx/, the data files that are missing.
// False when nothing can be written there.
bool prepareRoot(const QString& folder) {
    for (const char* part : {"kivdat", "user", "HwDwg", "LIB", "drive_c"})
        QDir().mkpath(folder + '/' + part);
    const QString modules = folder + "/arx";
    if (QFile::symLinkTarget(modules) != KIV_MODULE_DIR) {
        QFile::remove(modules);
        QFile::link(KIV_MODULE_DIR, modules);
    }
    const QDir data(KIV_DATA_DIR);
    for (QDirIterator files(data.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QString name = data.relativeFilePath(files.next());
        const QString place = folder + (name.startsWith("LIB/") ? "/" : "/kivdat/") + name;
        QDir().mkpath(QFileInfo(place).path());
        QFile::copy(data.filePath(name), place); // never replaces a file
    }
    setInstallRoot(folder);
    return QFileInfo(modules).isDir();
}

// Without a login session Qt would miss a folder of it and say so at every start.
void replaceMissingSession() {
    const QByteArray folder = QFile::encodeName(QDir::tempPath() + "/kiv-" + QString::number(getuid()));
    if (!qEnvironmentVariableIsSet("XDG_RUNTIME_DIR") && (mkdir(folder, 0700) == 0 || errno == EEXIST))
        qputenv("XDG_RUNTIME_DIR", folder);
}

int runScriptFile(const QString& name) {
    QFile file(name);
    const bool isInput = name == "-";
    if (!(isInput ? file.open(stdin, QIODevice::ReadOnly) : file.open(QIODevice::ReadOnly))) {
        QTextStream(stderr) << name << ": " << file.errorString() << '\n';
        return 1;
    }
    QTextStream script(&file), out(stdout);
    return runScript(script, out, isInput && isatty(STDIN_FILENO));
}

void describe(QCommandLineParser& options) {
    options.addOptions(
        {{"root", "Keeps settings and data files in DIR.", "DIR", QDir::homePath() + "/.local/share/kiv"},
         {"photo", "Saves a picture of the window with the drawing in FILE.", "FILE"},
         {"script", "Runs the commands of FILE without a window; - is the standard input.", "FILE"}});
    options.addPositionalArgument("drawing", "The drawing to open.", "[drawing]");
    options.addHelpOption();
}

// Qt has to know where it draws before there is an application. False when there is no such place.
bool chooseScreen(bool needsWindow) {
    if (!needsWindow)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    else if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "xcb"); // the drawing is shown through X, in a Wayland session too
    return qgetenv("QT_QPA_PLATFORM") != "xcb" || !qEnvironmentVariableIsEmpty("DISPLAY");
}

} // namespace

int main(int argc, char** argv) {
    QCommandLineParser options;
    describe(options);
    QStringList arguments;
    for (int i = 0; i < argc; ++i)
        arguments << QString::fromLocal8Bit(argv[i]);
    const bool understood = options.parse(arguments);
    const bool hasScript = options.isSet("script");
    if (!chooseScreen(understood && !hasScript && !options.isSet("help"))) {
        QTextStream(stderr) << "There is no display; --script FILE works without one.\n";
        return 1;
    }
    replaceMissingSession();
    QApplication application(argc, argv);
    options.process(arguments); // answers --help and wrong options

    const QString root = QDir(options.value("root")).absolutePath();
    if (!prepareRoot(root)) {
        QTextStream(stderr) << root << " can't be written.\n";
        return 1;
    }
    const QStringList drawings = options.positionalArguments();
    const auto load = [&] {
        const bool isOpen = drawings.isEmpty() || openDrawing(drawings.first());
        acedArxLoad("kivadd.arx");
        return isOpen;
    };
    int status = 1;
    if (!hasScript)
        status = runWindow(load, options.value("photo"));
    else if (load())
        status = runScriptFile(options.value("script"));
    unloadModules();
    return status;
}
