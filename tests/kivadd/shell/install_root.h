#pragma once

#include "platform/editor/paths.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

// A fresh installation for each test.
class InstallRoot : public testing::Test {
protected:
    InstallRoot() {
        QDir(folder.path()).mkpath("kivdat");
        QDir(folder.path()).mkpath("user");
        setInstallRoot(folder.path());
    }

    QString path(const QString& name) const { return folder.filePath(name); }

    void write(const QString& name, const QByteArray& content) const {
        QFile file(path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
    }

    QByteArray read(const QString& name) const {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(no file)";
    }

    QTemporaryDir folder;
};
