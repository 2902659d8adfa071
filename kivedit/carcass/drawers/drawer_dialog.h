#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivedit/carcass/drawers/drawer_data.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivparam/units/param_unit.h"

// How the drawers fill an opening. The design of their box, or the library's unit that stands for it, is
// behind a button.
class CMakeDrawerDlg : public RememberingDialog {
public:
    explicit CMakeDrawerDlg(const Opening& opening);
    void onInit() override;
    void onOk() override;

    Covers covers{-2, -2, -2, -2};
    double m_left_in = 0; // of a front that covers nothing
    int m_make_num = 1;
    double m_face_clear = 2;  // between two fronts
    double m_left_clear = 13; // between box and carcass, for the runners
    double m_right_clear = 13;

    DrawerData m_Drawer; // holds the sizes of one front too
    tagBoardStyleData m_StyleData;
    bool m_callunit = false;
    Param_Unit m_Param;

protected:
    Remembered remembered() override;

private:
    double drawerCount() const;
    double depthFor(const DrawerData& box) const;
    double heightFor(const DrawerData& box) const;
    double sunken(const DrawerData& box) const;
    DrawerData fitted() const;
    bool isTyped(double DrawerData::*size) const;
    void showFront();
    void showCount();
    void showKindOfBox();
    void designBox();

    Opening opening;
    std::vector<double DrawerData::*> typed; // by the user, in this dialog
    bool m_make_several = false;
    double m_FaceWidth = 0;
    double m_FaceHeight = 0;
    double m_Face_H = 18;
};
