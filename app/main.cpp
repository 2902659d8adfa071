#include "app/main_window.h"
#include "app/record_lists.h"
#include "platform/editor/input.h"
#include "platform/editor/modules.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDebug>
#include <QDir>
#include <QFile>
#include <QIcon>
#include <QImageReader>
#include <QTextStream>

#include <cerrno>
#include <clocale>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Without a login session Qt would miss a folder of it and say so at every start, and take / for the home.
void replaceMissingSession() {
    const passwd* const user = getpwuid(getuid());
    if (qEnvironmentVariableIsEmpty("HOME") && user)
        qputenv("HOME", user->pw_dir);
    const QByteArray folder = QFile::encodeName(QDir::tempPath() + "/kiv-" + QString::number(getuid()));
    if (!qEnvironmentVariableIsSet("XDG_RUNTIME_DIR") && (mkdir(folder, 0700) == 0 || errno == EEXIST))
        qputenv("XDG_RUNTIME_DIR", folder);
}

int runScriptFile(const QString& name, const std::function<bool()>& load) {
    QFile file(name);
    const bool isInput = name == "-";
    if (!(isInput ? file.open(stdin, QIODevice::ReadOnly) : file.open(QIODevice::ReadOnly))) {
        QTextStream(stderr) << name << ": " << file.errorString() << '\n';
        return 1;
    }
    QTextStream script(&file), out(stdout);
    return runScript(script, out, isInput && isatty(STDIN_FILENO), load, unloadModules);
}

void describe(QCommandLineParser& options) {
    options.addOptions(
        {{"root", "Keeps settings and data files in DIR.", "DIR", QDir::homePath() + "/.local/share/kiv"},
         {"photo", "Saves a picture of the window with the drawing in FILE.", "FILE"},
         {"script", "Runs the commands of FILE without a window; - is the standard input.", "FILE"}});
    QCommandLineOption session("session", {}, "ID"); // for Qt, when a login brings back what ran before
    session.setFlags(QCommandLineOption::HiddenFromHelp);
    options.addOption(session);
    options.setSingleDashWordOptionMode(QCommandLineParser::ParseAsLongOptions);
    options.addPositionalArgument("drawing", "The drawing to open.", "[drawing]");
    options.addHelpOption();
}

// Qt has to know where it draws before there is an application. The drawing is shown through X, in a Wayland
// session too, whatever the user has told his other programs. False when there is no such place.
bool chooseScreen(bool needsWindow) {
    qputenv("QT_QPA_PLATFORM", needsWindow ? "xcb" : "offscreen");
    return !needsWindow || !qEnvironmentVariableIsEmpty("DISPLAY");
}

// Where the screen can't be reached Qt says so in its own way, and aborts.
QStringList saidByQt;
void noteStart(QtMsgType kind, const QMessageLogContext&, const QString& text) {
    if (kind != QtFatalMsg) {
        if (!text.startsWith("Detected locale")) // Qt helps itself where none is set
            saidByQt << text;
        return;
    }
    QTextStream(stderr) << "The window can't be opened: " << saidByQt.value(0, text) << ".\n"
                        << "--script FILE works without a display.\n";
    _exit(1);
}

} // namespace

int main(int argc, char** argv) {
    QCommandLineParser options;
    replaceMissingSession();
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
    const QtMessageHandler usual = qInstallMessageHandler(noteStart);
    QApplication application(argc, argv);
    QApplication::setWindowIcon(QIcon(":/kiv.svg"));
    QImageReader::setAllocationLimit(1024); // megabytes, for large photos and scans
    qInstallMessageHandler(usual);
    for (const QString& text : saidByQt)
        qWarning().noquote() << text;
    std::setlocale(LC_NUMERIC, "C"); // the workbook library would write the user's decimal comma
    options.process(arguments);      // answers --help and wrong options
    if (hasScript && options.isSet("photo")) {
        QTextStream(stderr)
            << "A script has no window: let it save the drawing, and use --photo with that.\n";
        return 1;
    }

    const QString root = QDir(options.value("root")).absolutePath();
    const QDir program(QApplication::applicationDirPath());
    if (!prepareRoot(root, QDir::cleanPath(program.filePath(KIV_DATA)), program.filePath("arx"),
                     kRecordLists)) {
        QTextStream(stderr) << root << " can't be written; --root DIR names another folder.\n";
        return 1;
    }
    const QStringList drawings = options.positionalArguments();
    const auto load = [] { acedArxLoad("kivadd.arx"); };
    const auto open = [&] { return drawings.isEmpty() || openDrawing(drawings.first()); };
    if (hasScript)
        return runScriptFile(options.value("script"), [&] { return load(), open(); });
    const int status = runWindow(load, open, options.value("photo"));
    unloadModules();
    return status;
}
