#pragma once

#include "platform/dialogs/driver.h"
#include "platform/editor/output.h"

// While it lives, no dialog waits for a person: each is cancelled, and messages go to the command line.
class CancelledDialogs : public DialogDriver {
public:
    CancelledDialogs() { setDialogDriver(this); }
    ~CancelledDialogs() override { setDialogDriver(earlier); }
    CancelledDialogs(const CancelledDialogs&) = delete;

    std::optional<QString> nextAnswer() override { return {}; }
    void tell(const QString& text) override { acutPrintf('\n' + text); }
    void fail(const QString&) override {}

private:
    DialogDriver* earlier = dialogDriver();
};
