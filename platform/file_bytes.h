#pragma once

#include <QFile>

#include <optional>

// None unless the file is read whole.
inline std::optional<QByteArray> bytesOfFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    return file.error() == QFile::NoError ? std::optional(bytes) : std::nullopt;
}
