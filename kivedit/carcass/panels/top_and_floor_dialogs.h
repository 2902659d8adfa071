#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivedit/carcass/steps/builder_dialog.h"

// A top or a floor between the sides. The caller gives its length and the depth of the sides.
class ClampedDialog : public BuilderDialog {
public:
    void onInit() override;

    double L = 0, W = 0, H = 18;
    double baseDepth = 0;
    double front = 0, back = 0; // behind the edges of the sides
    double fromEnd = 0;         // from their upper or lower end

protected:
    using BuilderDialog::BuilderDialog;
    void layOut(int pictureNumber, const QString& fromEndLabel, int edgeButtonId);

private:
    Remembered remembered() override;
    void showDepth();
};

struct CIn_TopBdDlg : ClampedDialog {
    CIn_TopBdDlg();
};

struct CIn_FloorDlg : ClampedDialog {
    CIn_FloorDlg();
};

// A top or a floor that reaches beyond the sides. The caller gives their outer width and their depth.
class OverhangDialog : public BuilderDialog {
public:
    void onInit() override;

    double L = 0, W = 0, H = 18;
    double baseWidth = 0, baseDepth = 0;
    double front = 0, back = 0, left = 0, right = 0;

protected:
    using BuilderDialog::BuilderDialog;
    Control fields();
    std::vector<StoredValue> storedSizes();
    virtual void showSize();
    virtual bool isRound() const { return false; } // as deep as it is wide

private:
    void showWidth();
    void showDepth();
};

class CCT_Top : public OverhangDialog {
public:
    CCT_Top();
    Kiv::Board_Style boardStyle() const;

    tagBoardStyleData styleData;

private:
    BoardOutline outline(double L, double W, double H) override;
    Remembered remembered() override;
    void showSize() override;
    bool isRound() const override;
    void editStyle();

    int styleIndex = 0;
};

class CCtFloorDlg : public OverhangDialog {
public:
    CCtFloorDlg();

private:
    Remembered remembered() override { return {"CCtFloorDlg", storedSizes()}; }
};
