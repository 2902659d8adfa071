#pragma once

#include "kivedit/carcass/steps/builder_dialog.h"

// What is asked of shelves and dividers alike. Their depth is what the set-back leaves of the room's.
struct PartitionDialog : BuilderDialog {
    double L = 0, W = 0, H = 18;
    double front = 0;
    int makeTwo = 0;
    int placing = 0;

protected:
    using BuilderDialog::BuilderDialog;
    Control twinBox(int id);
    Control draggedButton();
    Control fromBoardButton();
};

struct CShelfBdDlg : PartitionDialog {
    enum Placing { Dragged, FromBoard };

    CShelfBdDlg(double innerWidth, double innerDepth);
    void onInit() override;

    double clear = 0.5; // at either end

private:
    Remembered remembered() override;
    void showSize();

    const double innerWidth, innerDepth;
};

struct CVerDivideDlg : PartitionDialog {
    enum Placing { Middle, Dragged, FromBoard };

    CVerDivideDlg(double innerDepth, double innerHeight);
    void onInit() override;

private:
    Remembered remembered() override;
    void showDepth();
    void showPlacing();

    const double innerDepth;
};
