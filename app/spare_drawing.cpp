#include "app/spare_drawing.h"

#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <QDir>
#include <QLockFile>
#include <QSaveFile>

#include <csignal>
#include <sys/wait.h>

namespace {

QString placeOf(int number, const char* ending) {
    return installRoot() + "/recovery/" + QString::number(number) + ending;
}

std::shared_ptr<QLockFile> lockOf(int number) {
    auto lock = std::make_shared<QLockFile>(placeOf(number, ".lock"));
    lock->setStaleLockTime(0); // however long the window has been open
    return lock->tryLock() ? lock : nullptr;
}

void removeCopy(int number) {
    const QDir folder(installRoot() + "/recovery");
    // The second are those whose writing was broken off.
    for (const QString& name :
         folder.entryList({QStringLiteral("%1.dxf").arg(number), QStringLiteral("%1.dxf.*").arg(number),
                           QStringLiteral("%1.txt").arg(number)}))
        QFile::remove(folder.filePath(name));
}

} // namespace

SpareDrawing::~SpareDrawing() { endWriting(true); }

bool SpareDrawing::keep() {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    endWriting(false);
    if (writing > 0)
        return false;
    if (!drawing.isModified())
        return true;
    QDir().mkpath(installRoot() + "/recovery");
    for (int next = 1; !lock; ++next) {
        constexpr int kMost = 1000;
        if (next > kMost)
            return false; // the folder can't be written
        if (!QFile::exists(placeOf(next, ".dxf")) && (lock = lockOf(next)))
            number = next;
    }
    QSaveFile owner(placeOf(number, ".txt"));
    if (owner.open(QIODevice::WriteOnly) &&
        owner.write((drawing.fileName() + '\n' + drawing.fileStamp()).toUtf8()) >= 0 && owner.commit())
        writing = drawing.saveCopyAside(placeOf(number, ".dxf"));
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
    for (const QFileInfo& copy : QDir(installRoot() + "/recovery").entryInfoList({"*.dxf"}, QDir::Files)) {
        const int number = copy.baseName().toInt();
        const std::shared_ptr<QLockFile> lock = lockOf(number);
        const QStringList owner =
            QString::fromUtf8(bytesOfFile(placeOf(number, ".txt")).value_or(QByteArray())).split('\n');
        if (lock)
            all.push_back({number, owner.first(), owner.value(1), copy.lastModified(), lock});
    }
    return all;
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
