#pragma once

#include "tests/kivadd/shell/install_root.h"

#include "platform/drawing/database.h"

#include <QTextStream>

// A fresh drawing for each test, and scripts that work in it.
class Drawing : public InstallRoot {
protected:
    Drawing() {
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        acrxEntryPoint(AcRx::kLoadDwgMsg, 0);
    }

    static QString run(const QString& script) {
        QString printed;
        QTextStream out(&printed);
        EXPECT_EQ(runScript(script, out), 0) << printed.toStdString();
        return printed;
    }
};
