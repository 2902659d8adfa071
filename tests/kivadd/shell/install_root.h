#pragma once

#include "platform/dialogs/dialog.h"
#include "platform/dialogs/driver.h"
#include "platform/editor/input.h"
#include "platform/editor/modules.h"
#include "platform/editor/paths.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

extern "C" Q_DECL_IMPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code);

// Cancels what opens outside of a script, so that no test waits for a person.
struct NobodyThere : DialogDriver {
    NobodyThere() { setDialogDriver(this); }
    ~NobodyThere() override { setDialogDriver(nullptr); }
    std::optional<QString> nextAnswer() override { return std::nullopt; }
    void print(const QString&) override {}
    void fail(const QString& reason) override { ADD_FAILURE() << reason.toStdString(); }
};

// A fresh installation for each test, with the core module started in it.
class InstallRoot : public testing::Test {
protected:
    InstallRoot() {
        QDir(folder.path()).mkpath("kivdat");
        QDir(folder.path()).mkpath("user");
        setInstallRoot(folder.path());
        acrxEntryPoint(AcRx::kInitAppMsg, 0);
    }

    ~InstallRoot() override { acrxEntryPoint(AcRx::kUnloadAppMsg, 0); }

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
    NobodyThere nobody;
    Dialog anyDialog; // brings the application object that windows need
};
