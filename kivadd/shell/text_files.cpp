#include "kivadd/shell/text_files.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/spare_copy.h"
#include "platform/text_encoding.h"

#include <QFileInfo>
#include <QLockFile>

#include <algorithm>
#include <memory>

bool kiv_GetKivPath(QString& root) {
    root = installRoot() + '/';
    return root != "/";
}

bool kiv_ReadStringFile(const QString& name, QStringList& lines, bool upperCase, bool warn) {
    lines.clear();
    QString path;
    if (!findInstalledFile(name, path)) {
        if (warn)
            kiv_CannotFindFile(name);
        return false;
    }
    if (!readLines(path, lines)) {
        if (warn)
            cannotReadFile(name);
        return false;
    }
    if (upperCase)
        for (QString& line : lines)
            line = line.toUpper();
    return true;
}

static QString placeToWrite(const QString& name) {
    QString path;
    if (findInstalledFile(name, path))
        return path;
    if (staysInFolder(name))
        return installRoot() + "/kivdat/" + name;
    return isFullPath(name) ? nativePath(name) : QString();
}

static int turnsTaken = 0; // one within another
static std::unique_ptr<QLockFile> writingLock;

WritingTurn::WritingTurn() {
    constexpr int kLongestWait = 10'000;
    if (turnsTaken++ > 0)
        return;
    writingLock = std::make_unique<QLockFile>(installRoot() + "/kivdat/.writing");
    writingLock->tryLock(kLongestWait);
}

WritingTurn::~WritingTurn() {
    if (--turnsTaken == 0)
        writingLock.reset();
}

bool writeDataFile(const QString& name, const QByteArray& content, bool warn) {
    const bool written = replaceBytesOfFile(placeToWrite(name), content);
    if (!written && warn)
        acedAlert("無法生成文件 " + name);
    return written;
}

// A sign for which a list would look damaged gives way to a blank.
static QString textLine(QString line) {
    if (!isTextLine(line))
        std::ranges::replace_if(
            line, [](QChar sign) { return !isTextLine(sign); }, ' ');
    return line;
}

bool kiv_WriteStringFile(const QString& name, const QStringList& lines, bool warn, LineEnd end) {
    QByteArray content;
    for (const QString& line : lines)
        content += textLine(line).toUtf8() + (end == LineEnd::CrLf ? "\r\n" : "\n");
    return writeDataFile(name, content, warn);
}

bool keepUnreadFile(const QString& name) {
    QString path, copy;
    if (!findInstalledFile(name, path) || QFileInfo(path).size() == 0)
        return true;
    const bool kept = keepSpareCopy(path, copy);
    if (kept)
        messageBox("原文件已保留為 " + copy);
    else
        acedAlert("無法生成文件 " + copy);
    return kept;
}

// In the Traditional Chinese code page the second byte of a character may look like a delimiter: that of 回
// is ^.
static bool completesCharacter(const QByteArray& bytes, char next) {
    constexpr uchar kLowestFirst = 0x81, kLowestSecond = 0x40;
    qsizetype end = 0;
    while (end < bytes.size())
        end += uchar(bytes[end]) >= kLowestFirst ? 2 : 1;
    return end > bytes.size() && uchar(next) >= kLowestSecond && !bytes.isValidUtf8();
}

bool kiv_ReadString(QIODevice& file, QString& field, QChar delimiter) {
    constexpr int longestField = 123;
    char c = 0;
    while (file.getChar(&c) && QLatin1Char(c) != delimiter) {
    }
    QByteArray bytes;
    while (file.getChar(&c) && (QLatin1Char(c) != delimiter || completesCharacter(bytes, c)))
        bytes += c;
    field = decodeText(bytes).left(longestField);
    return !field.isEmpty();
}
