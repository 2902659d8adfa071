#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivedit/carcass/doors/frame_door_dialogs.h"
#include "kivedit/carcass/steps/opening.h"

// Asks how a hinged door is to fill an opening. Its width and height follow from the covers.
class CRotateDoorDlg : public RememberingDialog {
public:
    enum Direction : int { Left, Right, Double, Up, Down };

    explicit CRotateDoorDlg(const Opening& opening);
    void onInit() override;

    Kiv::Board_Style boardStyle() const;
    bool isFrameDoor() const;             // of glass in a frame, not a board
    Kiv::DoorOpenStyle openStyle() const; // of the first leaf
    Kiv::DoorFixStyle fixStyle() const { return Kiv::DoorFixStyle(m_PosStyle + 1); }

    double m_L = 0; // of one leaf
    double m_W = 0;
    double m_H = 18;
    int m_DoorStyle = 0; // a plain board, then those with a handle, then the frame door
    int m_open_dir = Left;
    int m_PosStyle = 0;
    Covers covers{-1, -1, -1, -1};
    double m_face_clear = 2; // between two leaves
    double m_left_in = 0;    // of an inset door, behind the front of the left board
    tagBoardStyleData m_StyleData;
    FrameDoorData m_FrameDoor;

private:
    Remembered remembered() override;
    void keepHingesFree(int cover);
    void showConsequences();
    void editStyle();

    const Opening opening;
    CRotDoorStyle3Dlg m_Style3Dlg; // shown again, it has what was chosen for glass and cross rails
};
