// Starting the program with all modules, running an empty script and ending, against a process that only
// loads the same libraries.
//     bench/startup_bench          (the program stands in the folder above)

#include "bench/ratios.h"

#include <QDir>
#include <QLibraryInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <cmath>
#include <cstdio>
#include <dlfcn.h>
#include <sys/resource.h>

namespace {

QString folder;

QStringList librariesOf(const QString& program) {
    QProcess process;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("LD_TRACE_LOADED_OBJECTS", "1");
    process.setProcessEnvironment(environment);
    process.start(program, {});
    process.waitForFinished();
    QStringList libraries;
    auto paths = QRegularExpression("=> (/\\S+)").globalMatch(process.readAllStandardOutput());
    while (paths.hasNext())
        libraries << paths.next().captured(1);
    return libraries;
}

double childrensMilliseconds() {
    rusage used;
    getrusage(RUSAGE_CHILDREN, &used);
    return 1e3 * double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) +
           1e-3 * double(used.ru_utime.tv_usec + used.ru_stime.tv_usec);
}

double costOfRun(const QString& program, const QStringList& arguments) {
    const double before = childrensMilliseconds();
    QProcess process;
    process.setStandardOutputFile(QProcess::nullDevice());
    process.start(program, arguments);
    if (!process.waitForFinished() || process.exitCode() != 0)
        qFatal("%s didn't end well", qPrintable(program));
    return childrensMilliseconds() - before;
}

Costs startAgainstLoading() {
    const QString program = folder + "/../kiv";
    QStringList load = QStringList{"--load"} + librariesOf(program);
    for (const QFileInfo& module : QDir(folder + "/../arx").entryInfoList({"*.arx"}))
        load << module.filePath();
    load << QLibraryInfo::path(QLibraryInfo::PluginsPath) + "/sqldrivers/libqsqlite.so";

    const QTemporaryDir root;
    const QStringList start = {"--root", root.path(), "--script", "/dev/null"};
    costOfRun(program, start); // the first start installs the data and the catalogue
    Costs least{HUGE_VAL, HUGE_VAL};
    for (int i = 0; i < 30; ++i) { // in turns, so that both meet the machine's quiet moments
        least.ours = std::min(least.ours, costOfRun(program, start));
        least.yardstick = std::min(least.yardstick, costOfRun(folder + "/startup_bench", load));
    }
    return least;
}

int load(char** libraries) {
    for (; *libraries; ++libraries) {
        if (!dlopen(*libraries, RTLD_LAZY | RTLD_GLOBAL)) {
            std::puts(dlerror());
            return 1;
        }
    }
    return 0;
}

} // namespace

int main(int argc, char** argv) {
    if (argc > 1 && QByteArray(argv[1]) == "--load")
        return load(argv + 2);
    folder = QFileInfo(QString::fromLocal8Bit(argv[0])).absolutePath();
    addTarget("start/loading", 1.5, startAgainstLoading);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
