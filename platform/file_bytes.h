#pragma once

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

#include <optional>

// None unless the file is read whole.
inline std::optional<QByteArray> bytesOfFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    return file.error() == QFile::NoError ? std::optional(bytes) : std::nullopt;
}

// The old file stays until the new one is safe on the disk.
inline bool replaceBytesOfFile(const QString& path, const QByteArray& bytes) {
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() && file.flush() &&
           file.commit(); // which doesn't see that the last block failed
}

// Another one when somebody has written the file meanwhile; empty when there is none.
inline QString stampOfFile(const QString& path) {
    const QFileInfo file(path);
    return file.exists()
               ? QStringLiteral("%1/%2").arg(file.size()).arg(file.lastModified().toMSecsSinceEpoch())
               : QString();
}
