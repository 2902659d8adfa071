#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/material/material_dialogs.h"

#include <set>

// Everything that the user says of a new general board. When it closes with PickSize, the caller lets him
// pick length and width in the drawing and shows the same dialog again.
class KIVADD_API CGenBoardDlg : public BoardDesignDialog {
public:
    enum { PickSize = 109 };

    CGenBoardDlg();
    void onInit() override;

    bool picked = false; // length and width come from the drawing, not from the settings
    std::set<int> typed; // the fields of the two that the user has filled in
    double H = 18;
    double L = 1000;
    double W = 1000;
    int style = 0; // entry of the style list
    Kiv::Board_Style boardStyle() const;
    double ang = 0;   // degrees
    int vertical = 0; // 0 lying, 1 upright
    tagBoardStyleData styleData;

private:
    BoardOutline outline(double L, double W, double H) override;
    Remembered remembered() override;
    void showStyle();

    QStringList typedSize; // length and width, while the style's stand in their place
};
