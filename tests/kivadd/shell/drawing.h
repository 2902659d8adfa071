#pragma once

#include "tests/kivadd/shell/install_root.h"

// A fresh drawing for each test.
class Drawing : public InstallRoot {
protected:
    Drawing() {
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        acrxEntryPoint(AcRx::kLoadDwgMsg, 0);
    }
};
