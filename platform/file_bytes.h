#pragma once

#include <QDateTime>
#include <QFile>
#include <QFileInfo>

#include <optional>

// None unless the file is read whole.
inline std::optional<QByteArray> bytesOfFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    return file.error() == QFile::NoError ? std::optional(bytes) : std::nullopt;
}

// Another one when somebody has written the file meanwhile; empty when there is none.
inline QString stampOfFile(const QString& path) {
    const QFileInfo file(path);
    return file.exists()
               ? QStringLiteral("%1/%2").arg(file.size()).arg(file.lastModified().toMSecsSinceEpoch())
               : QString();
}
