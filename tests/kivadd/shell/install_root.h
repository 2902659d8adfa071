#pragma once

#include "platform/editor/modules.h"
#include "tests/support/test_root.h"

extern "C" Q_DECL_IMPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code);

// An installation without data for each test, with only the core module started in it.
class InstallRoot : public TestRoot {
protected:
    InstallRoot() { acrxEntryPoint(AcRx::kInitAppMsg, 0); }
    ~InstallRoot() override { acrxEntryPoint(AcRx::kUnloadAppMsg, 0); }
};
