#pragma once

#include "platform/dialogs/dialog.h"

// How a board's specification text is made from its length, width and thickness. After OK `specs` is empty
// for the first five modes, "WxLxH" or another order for Expression, and the typed text for Direct.
class CBdSpecsTypeDlg : public Dialog {
public:
    enum Mode { Default, GrainFirst, GrainSecond, LongerFirst, ShorterFirst, Expression, Direct };

    CBdSpecsTypeDlg();

    QString specs;
    int mode = Default;
};
