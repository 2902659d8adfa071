#include "app/spare_drawing.h"

#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <QDir>

#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <future>
#include <map>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

QString placeOf(int number, const char* ending) {
    return installRoot() + "/recovery/" + QString::number(number) + ending;
}

// Null while somebody else holds it. It ends with its holder and needs no room on a full disk. The file
// stays, since another window may be about to lock it.
std::shared_ptr<QFile> lockOf(int number, const char* ending = ".lock") {
    const auto file = std::make_shared<QFile>(placeOf(number, ending));
    const bool isFree = file->open(QIODevice::ReadWrite) &&
                        (flock(file->handle(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK);
    return isFree ? file : nullptr;
}

void removeCopy(int number) {
    const QDir folder(installRoot() + "/recovery");
    // The second are those whose writing was broken off.
    for (const QString& name :
         folder.entryList({QStringLiteral("%1.dxf").arg(number), QStringLiteral("%1.dxf.*").arg(number),
                           QStringLiteral("%1.txt").arg(number)}))
        QFile::remove(folder.filePath(name));
}

// Whatever becomes of the window. If this process held anything of it, a crash would leave the window on the
// screen and its lock taken; it keeps the one that tells that it is at work.
[[noreturn]] void writeCopy(const QString& path, int lock) {
    constexpr int kLowPriority = 10, kLongestSeconds = 600, kOnlyOne = 3;
    const int nowhere = open("/dev/null", O_RDWR);
    for (int standard : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        dup2(nowhere, standard);
    dup2(lock, kOnlyOne);
    close_range(kOnlyOne + 1, ~0U, 0);
    setsid(); // the end of the terminal is no reason to stop
    nice(kLowPriority);
    alarm(kLongestSeconds);
    // While the window's process exits, this thread has lost what it needs for that.
    auto isWritten = std::async(std::launch::async, [&] { return AcDbDatabase::working().saveCopy(path); });
    _exit(isWritten.get() ? 0 : 1);
}

bool isBeingWritten(int number) { return !lockOf(number, ".txt"); }

// The numbers of windows that are gone.
std::map<int, std::shared_ptr<QFile>> abandoned() {
    std::map<int, std::shared_ptr<QFile>> numbers;
    for (const QFileInfo& owner : QDir(installRoot() + "/recovery").entryInfoList({"*.txt"}, QDir::Files)) {
        const int number = owner.baseName().toInt();
        if (const std::shared_ptr<QFile> lock = lockOf(number))
            numbers[number] = lock;
    }
    return numbers;
}

} // namespace

SpareDrawing::~SpareDrawing() { endWriting(true); }

bool SpareDrawing::keep(bool isLast) {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    endWriting(isLast);
    if (writing > 0)
        return false;
    if (!drawing.isModified())
        return true;
    QDir().mkpath(installRoot() + "/recovery");
    for (int next = 1; !lock; ++next) {
        constexpr int kMost = 1000;
        if (next > kMost)
            return false; // the folder can't be written
        if (!QFile::exists(placeOf(next, ".txt")) && (lock = lockOf(next)))
            number = next;
    }
    const QByteArray owner = (drawing.fileName() + '\n' + drawing.fileStamp()).toUtf8();
    if (!replaceBytesOfFile(placeOf(number, ".txt"), owner))
        return false;
    const std::shared_ptr<QFile> atWork = lockOf(number, ".txt");
    writing = atWork ? fork() : -1;
    if (writing == 0)
        writeCopy(placeOf(number, ".dxf"), atWork->handle());
    return writing > 0;
}

void SpareDrawing::endWriting(bool waits) {
    if (writing > 0 && waitpid(writing, nullptr, waits ? 0 : WNOHANG) != 0)
        writing = -1;
}

void SpareDrawing::discard() {
    if (!lock)
        return;
    if (writing > 0)
        kill(writing, SIGKILL);
    endWriting(true);
    removeCopy(number);
    lock.reset();
}

std::vector<SpareDrawing::Lost> SpareDrawing::lost() {
    std::vector<Lost> all;
    for (const auto& [number, lock] : abandoned()) {
        const QFileInfo copy(placeOf(number, ".dxf"));
        const QStringList owner =
            QString::fromUtf8(bytesOfFile(placeOf(number, ".txt")).value_or(QByteArray())).split('\n');
        if (isBeingWritten(number))
            continue;
        if (copy.exists())
            all.push_back({number, owner.first(), owner.value(1), copy.lastModified(), lock});
        else
            removeCopy(number); // the first one wasn't finished
    }
    return all;
}

bool SpareDrawing::isLostWorkWritten() {
    return std::ranges::any_of(abandoned(), [](const auto& window) { return isBeingWritten(window.first); });
}

void SpareDrawing::remove(const Lost& lost) { removeCopy(lost.number); }

bool SpareDrawing::restore(const Lost& lost) {
    if (!openDrawing(placeOf(lost.number, ".dxf")))
        return false;
    AcDbDatabase::working().standFor(lost.file, lost.stamp);
    discard();
    number = lost.number;
    lock = lost.lock;
    return true;
}
