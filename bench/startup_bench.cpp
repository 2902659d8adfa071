// Starting the program, running an empty script and ending, against a process that only loads the same
// libraries.
//     bench/startup_bench          (the program stands in the folder above)

#include <benchmark/benchmark.h>

#include <QDir>
#include <QLibraryInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <cstdio>
#include <dlfcn.h>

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

void run(benchmark::State& state, const QString& program, const QStringList& arguments) {
    for (auto _ : state) {
        if (QProcess::execute(program, arguments) != 0)
            state.SkipWithError("it didn't end well");
    }
}

void loadLibraries(benchmark::State& state) {
    QStringList libraries = librariesOf(folder + "/../kiv");
    for (const QFileInfo& module : QDir(folder + "/../arx").entryInfoList({"*.arx"}))
        libraries << module.filePath();
    libraries << QLibraryInfo::path(QLibraryInfo::PluginsPath) + "/sqldrivers/libqsqlite.so";
    run(state, folder + "/startup_bench", QStringList{"--load"} + libraries);
}

void runEmptyScript(benchmark::State& state) {
    QTemporaryDir root;
    const QStringList arguments = {"--root", root.path(), "--script", "/dev/null"};
    QProcess::execute(folder + "/../kiv", arguments); // the first start installs the data and the catalogue
    run(state, folder + "/../kiv", arguments);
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

BENCHMARK(loadLibraries)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(runEmptyScript)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char** argv) {
    if (argc > 1 && QByteArray(argv[1]) == "--load")
        return load(argv + 2);
    folder = QFileInfo(QString::fromLocal8Bit(argv[0])).absolutePath();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
