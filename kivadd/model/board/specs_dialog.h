#pragma once

#include "kivadd/export.h"
#include "platform/dialogs/dialog.h"

// How a board's specification text is made from its length, width and thickness. After OK `specs` is empty
// for the first five modes, "WxLxH" or another order for Expression, and the typed text for Direct.
class KIVADD_API CBdSpecsTypeDlg : public Dialog {
public:
    enum Mode { Default, GrainFirst, GrainSecond, LongerFirst, ShorterFirst, Expression, Direct };

    static const QStringList modeNames;

    CBdSpecsTypeDlg();
    void onInit() override;
    void onOk() override;

    QString specs;
    int mode = Default;

private:
    void showEnabled();

    QString typed;
    int order[3] = {0, 1, 2}; // of length, width and thickness
};
