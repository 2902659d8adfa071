#pragma once

#include "kivedit/carcass/steps/builder_dialog.h"

// The three sizes of a side board, or the thickness of a flush top or floor, whose other sizes the caller
// gives. All of them share one memory, so a side board is offered the sizes of the last top.
class CBoardDlg : public BuilderDialog {
public:
    explicit CBoardDlg(const QString& kind); // the board's class, in any capitals
    void onInit() override;

    double L = 500;
    double W = 2000;
    double H = 25;

private:
    Remembered remembered() override { return {"CBoardDlg", {{"m_L", L}, {"m_W", W}, {"m_H", H}}}; }

    bool sizeGiven = false;
};
